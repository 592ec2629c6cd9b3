// Questions to the user, asked by the frame. Styles and answers are those of a message box.

#include <algorithm>
#include <iterator>

#include "fdt/frame.h"
#include "toolkit/functions/qoFDT_FunctionContainerImpl.h"
#include "toolkit/include/interfaces/Dtm.h"
#include "toolkit/xml/qoFDT_XmlFunctions.h"

namespace {

struct Button {
    LONG result;
    const char16_t* name;
};
constexpr Button kOk{1, u"buttonOk"}, kCancel{2, u"buttonCancel"}, kAbort{3, u"buttonAbort"},
    kRetry{4, u"buttonRetry"}, kIgnore{5, u"buttonIgnore"}, kYes{6, u"buttonYes"}, kNo{7, u"buttonNo"};
constexpr Button kButtons[] = {kOk, kCancel, kAbort, kRetry, kIgnore, kYes, kNo};

// By the low bits of the style: the buttons, and which is the default one when the style says first, second,
// third.
struct ButtonSet {
    const char16_t* name;
    Button defaults[3];
};
constexpr ButtonSet kButtonSets[] = {
    {u"buttonsOk", {kOk, kOk, kOk}},
    {u"buttonsOkCancel", {kOk, kCancel, kOk}},
    {u"buttonsAbortRetryIgnore", {kAbort, kRetry, kIgnore}},
    {u"buttonsYesNoCancel", {kYes, kNo, kCancel}},
    {u"buttonsYesNo", {kYes, kNo, kYes}},
    {u"buttonsRetryCancel", {kRetry, kCancel, kRetry}},
};

const char16_t* MessageType(DWORD style) {
    switch (style & 0xF0) {
        case 0x10:
            return u"messageStop";
        case 0x20:
            return u"messageQuestion";
        case 0x30:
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
        const DWORD buttons = bits.ulVal & 0xF;
        const DWORD place = bits.ulVal >> 8 & 0xF;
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
        const auto button =
            std::ranges::find_if(kButtons, [&](const Button& known) { return chosen == known.name; });
        *answer = button == std::end(kButtons) ? 0 : button->result;
        return S_OK;
    });
}
