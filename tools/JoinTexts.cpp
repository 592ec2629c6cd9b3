// join_texts RESULT FILE...
//
// Makes the translation file of a library from the files that stand beside the code that owns the texts. Of
// two elements with the same name and attributes the one of the later file counts; those that only hold
// others are joined.

#include <fstream>
#include <iostream>
#include <map>

#include "platform/platform.h"

namespace {

using Elements = std::vector<CComPtr<IXMLDOMNode>>;

Elements ChildrenOf(IXMLDOMNode* element) {
    Elements children;
    CComPtr<IXMLDOMNodeList> list;
    CComPtr<IXMLDOMNode> child;
    for (element->selectNodes(CComBSTR(u"*"), &list); list->nextNode(&child) == S_OK; child.Release())
        children.push_back(child);
    return children;
}

std::string XmlOf(IXMLDOMNode* element) {
    CComBSTR xml;
    element->get_xml(&xml);
    return ToUtf8(xml.View());
}

// Up to the closing bracket
std::string StartOf(IXMLDOMNode* element) {
    const std::string xml = XmlOf(element);
    return xml.substr(0, xml.find_first_of("/>", xml.find_last_of('"', xml.find('>')) + 1));
}

bool IsText(IXMLDOMNode* element) {
    const Elements children = ChildrenOf(element);
    return children.empty() || StartOf(children.front()).starts_with("<locale");
}

void Join(IXMLDOMNode* into, IXMLDOMNode* from) {
    std::map<std::string, CComPtr<IXMLDOMNode>> known;
    for (const auto& child : ChildrenOf(into)) known[StartOf(child)] = child;
    for (const auto& child : ChildrenOf(from)) {
        const auto same = known.find(StartOf(child));
        if (same == known.end()) {
            into->appendChild(child, nullptr);
        } else if (IsText(child)) {
            into->replaceChild(child, same->second, nullptr);
        } else {
            Join(same->second, child);
        }
    }
}

// One line a text, so that people can read the result.
void Write(std::ostream& out, IXMLDOMNode* element, const std::string& indent) {
    if (IsText(element)) {
        out << indent << XmlOf(element) << '\n';
        return;
    }
    const std::string start = StartOf(element);
    out << indent << start << ">\n";
    for (const auto& child : ChildrenOf(element)) Write(out, child, indent + "    ");
    out << indent << "</" << start.substr(1, start.find(' ') - 1) << ">\n";
}

}  // namespace

int main(int count, char** arguments) {
    CoInitialize(nullptr);
    CComPtr<IXMLDOMElement> all;
    std::vector<CComPtr<IXMLDOMDocument2>> documents;
    for (int i = 2; i < count; ++i) {
        CComPtr<IXMLDOMDocument2>& document = documents.emplace_back();
        VARIANT_BOOL loaded = VARIANT_FALSE;
        CComPtr<IXMLDOMElement> root;
        if (FAILED(document.CoCreateInstance(CLSID_DOMDocument)) ||
            document->load(CComVariant(arguments[i]), &loaded) != S_OK ||
            document->get_documentElement(&root) != S_OK) {
            std::cerr << arguments[i] << " is no XML document\n";
            return 1;
        }
        if (all)
            Join(all, root);
        else
            all = root;
    }
    if (!all) return 1;
    std::ofstream result(arguments[1]);
    result << "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n";
    Write(result, all, "");
    return result.flush() ? 0 : 1;
}
