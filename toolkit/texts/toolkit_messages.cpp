/*
 * Finds the texts of messages by number and fills values into them. GetToolkitMessage and
 * LoadUserMessage ask the DTM object for a translation first, and fall back to the table here or
 * to the module's string table. EngineTexts hands out its table as it is, without a translation.
 * The placeholder functions work on a text that has already been looked up, so translated and
 * built-in texts are filled alike.
 */
#include "toolkit/include/ToolkitMessages.h"

#include "toolkit/include/interfaces/Translation.h"

namespace {

struct Message {
    LONG id;
    const char16_t* text;
};

// Ids must be unique, since the search stops at the first match. Each %s is filled by position, so
// a translation must keep the places in the same order: 2007 takes three values, the first of them
// the one that is out of range.
constexpr Message kMessages[] = {
    {1002, u"Upload Parameters"},
    {1004, u"Download Parameters"},
    {1005, u"Parameter changed in the device, do you want to load the changes to the DTM?"},
    {1006, u"Parameter changed in the DTM, do you want to store the changes to the device?"},
    {1007, u"Download parameters failed"},
    {1008, u"Upload parameters failed"},
    {1011, u"UnlockDataSet failed. Please clean up the database!"},
    {2001, u"An error occurred during IDtmParameter::SetParameters"},
    {2002, u"There are invalid parameters in the data set"},
    {2003, u"Error occured during lock of DTM data set"},
    {2005, u"The document belongs to another type of device. Nothing was taken from it."},
    {2006, u"Nothing was taken, because of \"%s\": %s"},
    {2007, u"%s is not within %s to %s"},
    {2008, u"%s is not one of the choices"},
    {2009, u"\"%s\" is no possible value"},
    {2010, u"\"%s\" is longer than %s characters"},
    {2011, u"\"%s\" has characters that the device lacks"},
    {2012, u"\"%s\" is no date such as 24.12.2026"},
    {2013, u"Not taken from the document: %s"},
    {2014, u"its unit was not taken"},
    {2015, u"Nothing was taken, because no value of the document fits this device."},
    {3001, u"There are active connections to the DTM.\nShall they be terminated now?"},
    {3002, u"DTM Warning"},
    {4001, u"Warning"},
    {4002, u"Apply changes?"},
    {5001, u"An error occurred during IFdtChannel::SetChannelParameters"},
    {6001, u"DTM is forced to shutdown. There are ActiveX open. Discard all changes?"},
    {6002, u"Release DTM"},
    {7002,
     u"The device verification between DTM and connected device failed.\n"
     u"Further online use of this DTM might lead to unexpected results!\n\n"
     u"Would you like to disconnect?\n\n"
     u"Information: \texpected \t<>\tread from device\n\n"},
    {7003, u"%s: read failed\n"},
    {7004, u"Error: Online Device Verification"},
    {7005, u"The device does not answer, or it is busy."},
    {7006, u"The frame's communication channel does not offer HART."},
    {7007, u"ConnectRequest fails"},
    {7008, u"ConnectResponse fails"},
    {8001,
     u"This could not be ended and may still run in the device:\n%s\n\n"
     u"The DTM ends it when it is connected with the device again."},
};

// Kept as narrow texts with their resource numbers. A literal split over two lines is joined
// without a separator, so the space at the break must stay in the first part.
constexpr ResourceString kEngineTexts[] = {
    // Communication
    {101, "Upload in Progress"},
    {102, "Parameters are currently read from device. Please wait."},
    {103, "Communication in progress"},
    {104, "Device Verification"},
    {865, "Online parameterization is open. Write the data set to the device?"},
    {960, "Upload table entries"},
    {970, "The device did not tell these values. A download leaves them alone until they are entered: %s"},
    {971, "Not written to the device: %s"},
    {972,
     "The device keeps its own values, because the ends of a range or the first two inputs of a table are "
     "equal in the data set: %s"},
    {973, "The current output is linear now, because the characteristic has not come into force."},

    // The frame
    {964, "Exporting data"},
    {965, "Importing data"},
    {966, "Functions"},

    // Device methods
    {835, "Please wait ..."},
    {840, "Error during HART transaction"},

    // Words within other texts
    {947, "Device Parameters"},
    {948, "Hours"},
    {949, "Error on HART command"},
    {950, "device status"},
    {951, "communication status"},
    {952, "command response"},
};

// Null without a translation.
CComBSTR Translate(IUnknown* dtm, const char16_t* pathFormat, LONG id) {
    // A null dtm, or an object that does not offer IqoFdtTranslation, leaves this null and counts
    // as having no translation.
    const CComQIPtr<IqoFdtTranslation> translation(dtm);
    CComBSTR text;
    VARIANT_BOOL found = VARIANT_FALSE;
    // The call can succeed without finding a text, so both the result code and found are tested.
    // The %d in pathFormat takes the id, which gives a path such as
    // localization/ToolkitMessages/Message[@id="1002"].
    if (!translation || FAILED(translation->Translate(CComBSTR(FormatText(pathFormat, id)), &text, &found)) ||
        !found)
        return {};
    return text;
}

}  // namespace

CComBSTR LoadUserMessage(IUnknown* dtm, UINT resource) {
    const CComBSTR text =
        Translate(dtm, u"localization/UserMessages/Message[@resId=\"%d\"]", static_cast<LONG>(resource));
    if (text) return text;
    // LoadStringA cuts a longer text to the buffer, which leaves 4095 characters and the closing
    // zero.
    char buffer[4096];
    LoadStringA(ThisModule().Instance(), resource, buffer, sizeof buffer);
    return CComBSTR(buffer);
}

std::span<const ResourceString> EngineTexts() {
    // The span refers to static storage and stays valid as long as the library is loaded.
    return kEngineTexts;
}

CComBSTR GetToolkitMessage(IUnknown* dtm, LONG id) {
    const CComBSTR text = Translate(dtm, u"localization/ToolkitMessages/Message[@id=\"%d\"]", id);
    if (text) return text;
    for (const Message& message : kMessages)
        if (message.id == id) return CComBSTR(message.text);
    // Null tells the caller that the number is unknown in both places.
    return {};
}

CComBSTR FillPlaceholder(const CComBSTR& text, std::u16string_view value) {
    return FillPlaceholders(text, {value});
}

CComBSTR FillPlaceholders(const CComBSTR& text, std::initializer_list<std::u16string_view> values) {
    std::u16string filled(text.View());
    // Marks where the search for the next placeholder starts.
    size_t place = 0;
    for (const std::u16string_view value : values) {
        place = filled.find(u"%s", place);
        // Values beyond the last placeholder are dropped; placeholders beyond the last value stay
        // in the text as %s.
        if (place == filled.npos) break;
        filled.replace(place, 2, value);
        // Steps over the inserted value, so a "%s" inside it is not filled by the next one. With
        // 7, 1 and 5, "%s is not within %s to %s" is filled at 0, 16 and 21 and becomes "7 is not
        // within 1 to 5".
        place += value.size();
    }
    return CComBSTR(filled);
}
