/*
 * Builds the XML texts that go to a DTM and takes apart those that come back. The builders put
 * text together, mostly through Document, which adds the root and its namespaces; values that
 * become attributes go through Escape, while arguments that are markup themselves go in unchanged.
 * On the way back ParseDocument throws on damaged text, whereas the Select functions and XmlOf
 * answer with nothing when there is nothing to find. Callers therefore check for emptiness, not
 * for errors.
 */
#include "frame/Documents.h"

#include <fstream>
#include <sstream>
#include <stdexcept>

namespace {

// The content is inserted as it is, so callers must escape their values first. It may use the
// prefix fdt, which is declared here on the root; elements without a prefix belong to the given
// schema.
CComBSTR Document(std::string_view schema, std::string_view content) {
    std::string text = "<?xml version=\"1.0\"?><FDT xmlns=\"x-schema:";
    text += schema;
    text += ".xml\" xmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\">";
    text += content;
    text += "</FDT>";
    return CComBSTR(text);
}

// The two versions differ in the release alone: 1.2.1 when newer, otherwise 1.2.0.
CComBSTR VersionDocument(const std::string& element, bool newer) {
    return CComBSTR("<?xml version=\"1.0\"?><FDT xmlns:fdtvers=\"FDTVersion\"><" + element +
                    "><fdtvers:FDTVersion major=\"1\" minor=\"2\" release=\"" + (newer ? "1" : "0") +
                    "\"/></" + element + "></FDT>");
}

}  // namespace

CComBSTR FrameVersionDocument(bool newer) {
    return VersionDocument("FrameVersion", newer);
}
CComBSTR ParentVersionDocument() {
    return VersionDocument("ParentVersion", true);
}

// Expects a complete element, not a text: escaping it would destroy the markup.
CComBSTR DeviceTypeDocument(std::string_view deviceTypeElement) {
    return Document("DTMInitSchema", deviceTypeElement);
}

CComBSTR UserDocument(std::string_view userLevel) {
    return Document("FDTUserInformationSchema",
                    "<FDTUserInformation userLevel=\"" + Escape(userLevel) + "\"/>");
}

// Not made with Document, because the phase is an attribute of the root itself.
CComBSTR OperationPhaseDocument(std::string_view phase) {
    return CComBSTR(
        "<?xml version=\"1.0\"?><FDT xmlns=\"x-schema:FDTOperationPhaseSchema.xml\" operationPhase=\"" +
        Escape(phase) + "\"/>");
}

CComBSTR FunctionCallDocument(std::string_view functionId) {
    return CComBSTR(
        "<?xml version=\"1.0\"?><FDT xmlns=\"x-schema:DTMFunctionCallSchema.xml\" "
        "xmlns:func=\"x-schema:DTMFunctionsSchema.xml\"><FDTFunctionCall func:functionId=\"" +
        Escape(functionId) + "\"/></FDT>");
}

CComBSTR DialogAnswerDocument(std::string_view button) {
    return Document("FDTUserMessageSchema", "<FDTUserMessage resultMessage=\"" + Escape(button) + "\"/>");
}

CComBSTR ItemSelectionDocument(std::string_view itemId) {
    return Document("DTMItemListSchema", "<DtmItemSelectionList><DtmItemSelection fdt:id=\"" +
                                             Escape(itemId) + "\"/></DtmItemSelectionList>");
}

// The variant is markup, as XmlOf gives it, and is not escaped; the number is. The fdt prefix
// inside it finds its declaration on the root from Document.
CComBSTR ItemListDocument(std::string_view itemId, std::string_view variant) {
    return Document("DTMItemListSchema", "<DtmItemList><DtmItem fdt:id=\"" + Escape(itemId) + "\">" +
                                             std::string(variant) + "</DtmItem></DtmItemList>");
}

CComBSTR NoChildrenDocument() {
    return CComBSTR(u"<?xml version=\"1.0\"?><FDT><DtmChildList><DtmSystemTagList/></DtmChildList></FDT>");
}

CComBSTR SystemGuiLabelDocument(std::string_view label) {
    return Document("DTMInitSchema", "<SystemGuiLabel fdt:systemGuiLabel=\"" + Escape(label) + "\"/>");
}

CComBSTR ProtocolsDocument(std::string_view protocolId) {
    return Document("DTMProtocolsSchema", "<fdt:BusCategories><fdt:BusCategory busCategory=\"" +
                                              Escape(protocolId) + "\"/></fdt:BusCategories>");
}

// The caller supplies well-formed markup and escapes the values in it.
CComBSTR HartDocument(std::string_view content) {
    return Document("FDTHARTCommunicationSchema", content);
}

std::string DescribeError(const std::string& name) {
    constexpr std::pair<std::string_view, const char*> kErrors[] = {
        {"abort", "the line was lost"},
        {"busy", "the device is busy"},
        {"dtmSpecific", "the device did not answer, or not as expected"},
        {"invalidValue", "it has no value"},
        {"noConnection", "there is no connection to the device"},
        {"noLock", "another DTM of the device has its data set locked"},
        {"noParallelServices", "the line is busy"},
        {"timeout", "the device did not answer in time"},
    };
    // Names are compared exactly, and an unknown one is returned unchanged, so a message still
    // shows what the DTM said.
    for (const auto& [known, text] : kErrors)
        if (name == known) return text;
    return name;
}

// Goes through the source once, so the ampersands it adds are not escaped again: a<b&c gives
// a&lt;b&amp;c. Apostrophes stay, which is why the result belongs between double quotes. Escape a
// value once only, or its entities will show up as text.
std::string Escape(std::string_view text) {
    std::string escaped;
    for (char c : text) {
        switch (c) {
            case '&':
                escaped += "&amp;";
                break;
            case '<':
                escaped += "&lt;";
                break;
            case '>':
                escaped += "&gt;";
                break;
            case '"':
                escaped += "&quot;";
                break;
            default:
                escaped += c;
        }
    }
    return escaped;
}

std::string TextOfFile(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    std::ostringstream content;
    // Inserting a buffer without characters sets the fail bit of content, so an empty file is
    // reported as unreadable too.
    if (file) content << file.rdbuf();
    if (!file || !content) throw std::runtime_error("the file \"" + path + "\" cannot be read");
    return content.str();
}

CComPtr<IXMLDOMDocument2> ParseDocument(BSTR text, std::string_view what) {
    CComPtr<IXMLDOMDocument2> document;
    VARIANT_BOOL loaded = VARIANT_FALSE;
    if (FAILED(document.CoCreateInstance(CLSID_DOMDocument)))
        throw std::runtime_error("no XML documents here");
    // Damaged text is no failed HRESULT: loadXML answers S_FALSE then, so FAILED would miss it.
    if (document->loadXML(text, &loaded) == S_OK && loaded) return document;
    CComPtr<IXMLDOMParseError> error;
    CComBSTR reason;
    LONG line = 0;
    if (document->get_parseError(&error) == S_OK) {
        error->get_reason(&reason);
        error->get_line(&line);
    }
    throw std::runtime_error(std::string(what) + " is damaged: line " + std::to_string(line) + ": " +
                             ToUtf8(reason.View()));
}

std::vector<CComPtr<IXMLDOMNode>> SelectNodes(IXMLDOMNode* node, const char16_t* query) {
    std::vector<CComPtr<IXMLDOMNode>> nodes;
    CComPtr<IXMLDOMNodeList> list;
    // A null node, a bad query and no match all give an empty list, so callers can loop without
    // checks.
    if (!node || FAILED(node->selectNodes(CComBSTR(query), &list)) || !list) return nodes;
    for (CComPtr<IXMLDOMNode> next; list->nextNode(&next) == S_OK && next;) nodes.push_back(next);
    return nodes;
}

std::string SelectText(IXMLDOMNode* node, const char16_t* query) {
    CComPtr<IXMLDOMNode> found;
    CComBSTR text;
    // An absent attribute and an empty one look the same to the caller. With several matches the
    // first in the document counts.
    if (!node || node->selectSingleNode(CComBSTR(query), &found) != S_OK || !found) return {};
    found->get_text(&text);
    return ToUtf8(text.View());
}

std::string XmlOf(IXMLDOMNode* node) {
    CComBSTR text;
    // Gives the node's own tag along with its content, unlike get_text, so the result can be put
    // into another document.
    if (node) node->get_xml(&text);
    return ToUtf8(text.View());
}
