// Questions to the user, asked by the frame. Styles and answers are those of a message box.

#include <algorithm>
#include <iterator>

#include "fdt/frame.h"
#include "platform/window/dialog.h"
#include "toolkit/functions/qoFDT_FunctionContainerImpl.h"
#include "toolkit/include/interfaces/Dtm.h"
#include "toolkit/xml/qoFDT_XmlFunctions.h"

namespace {

// Ties the number that the caller gets back to the name that stands for the same button in the XML
// sent to the frame and in its reply.
struct Button {
    LONG result;
    const char16_t* name;
};
constexpr Button kOk{IDOK, u"buttonOk"}, kCancel{IDCANCEL, u"buttonCancel"}, kAbort{IDABORT, u"buttonAbort"},
    kRetry{IDRETRY, u"buttonRetry"}, kIgnore{IDIGNORE, u"buttonIgnore"}, kYes{IDYES, u"buttonYes"},
    kNo{IDNO, u"buttonNo"};
// UserMessage looks up the name from the frame's reply here, so a button missing from this list
// would be answered with 0.
constexpr Button kButtons[] = {kOk, kCancel, kAbort, kRetry, kIgnore, kYes, kNo};

// By the low bits of the style: the buttons, and which is the default one when the style says first, second,
// third.
struct ButtonSet {
    const char16_t* name;
    Button defaults[3];
};
// The masked style is the index, so the rows must stay in the order of MB_OK (0) to MB_RETRYCANCEL
// (5). Sets with fewer than three buttons repeat their first one in the spare places.
constexpr ButtonSet kButtonSets[] = {
    {u"buttonsOk", {kOk, kOk, kOk}},
    {u"buttonsOkCancel", {kOk, kCancel, kOk}},
    {u"buttonsAbortRetryIgnore", {kAbort, kRetry, kIgnore}},
    {u"buttonsYesNoCancel", {kYes, kNo, kCancel}},
    {u"buttonsYesNo", {kYes, kNo, kYes}},
    {u"buttonsRetryCancel", {kRetry, kCancel, kRetry}},
};

// A style without an icon counts as information.
const char16_t* MessageType(DWORD style) {
    switch (style & MB_ICONMASK) {
        case MB_ICONSTOP:
            return u"messageStop";
        case MB_ICONQUESTION:
            return u"messageQuestion";
        case MB_ICONEXCLAMATION:
            return u"messageExclamation";
        default:
            return u"messageInformation";
    }
}

}  // namespace

HRESULT CqoFDT_FunctionContainerImpl::UserMessage(BSTR text, BSTR title, VARIANT style, LONG* answer) {
    if (!answer) return E_POINTER;
    return Guarded([&]() -> HRESULT {
        CComVariant bits;
        HRESULT result = bits.ChangeType(VT_UI4, &style);
        if (FAILED(result)) return result;
        const DWORD buttons = bits.ulVal & MB_TYPEMASK;
        // MB_DEFBUTTON2 (0x100) gives 1 and MB_DEFBUTTON3 (0x200) gives 2. Style 0x124 is thus a
        // question with the yes/no set (4) and place 1, so No is the default.
        const DWORD place = bits.ulVal >> 8 & 0xF;
        // A type without a row, such as 6, falls back to the OK set; a fourth default button falls
        // back to the first. The default is stored as the answer at once, so the S_FALSE exits
        // below leave the caller with it.
        const ButtonSet& set = kButtonSets[buttons < std::size(kButtonSets) ? buttons : 0];
        const Button& byDefault = set.defaults[place == 1 || place == 2 ? place : 0];
        *answer = byDefault.result;

        const CComQIPtr<IFdtDialog> frame(Frame());
        const auto dtm = Neighbour<IqoFdtBaseDTM>();
        CComBSTR tag, reply;
        if (!frame || !dtm || FAILED(dtm->GetSystemTag(&tag))) return S_FALSE;
        const CComBSTR message(FormatText(
            u"<?xml version=\"1.0\"?> <FDT \txmlns=\"x-schema:FDTUserMessageSchema.xml\" "
            u"\txmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\"> \t<FDTUserMessage \t\tmessageType=\"%s\" "
            u"\t\tmessageButtons=\"%s\" \t\tmessageDefault=\"%s\" \t\ttitle=\"%s\"> \t\t\t<TextLine "
            u"fdt:string=\"%s\"/> "
            u"\t</FDTUserMessage> </FDT>",
            MessageType(bits.ulVal), set.name, byDefault.name, XmlEscaped(title).c_str(),
            XmlEscaped(text).c_str()));
        if (FAILED(frame->UserDialog(tag, message, &reply))) return S_FALSE;

        const CComPtr<IXMLDOMDocument2> document = LoadXMLDocument(reply);
        CComBSTR chosen;
        if (!document || FAILED(GetXmlNodeText(&chosen, document, u".//@resultMessage"))) return S_FALSE;
        // A name that is not in the list still ends in S_OK, but with 0 instead of the default
        // button.
        const auto button =
            std::ranges::find_if(kButtons, [&](const Button& known) { return chosen == known.name; });
        *answer = button == std::end(kButtons) ? 0 : button->result;
        return S_OK;
    });
}
