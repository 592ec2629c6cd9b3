/*
 * Gives document tests a base class that keeps COM initialised for the length of a test and wraps
 * the parser calls, so that a failed call becomes a gtest expectation and the test goes on with a
 * plain value. A test parses with Load, selects nodes with Find or Texts and reads them through
 * TextOf or XmlOf. ScratchRoot stands apart: it points PLATFORM_ROOT at a fresh folder, which a
 * test fills through Write before the code under test looks there.
 */
#pragma once

// Documents as tests use them: texts in UTF-8, failures as plain results.

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <string>
#include <vector>

#include "platform/platform.h"

class XmlTest : public testing::Test {
protected:
    // As a base class this is built first and destroyed last, so the COM members of a derived
    // fixture are created and released while COM is still initialised.
    XmlTest() { CoInitialize(nullptr); }
    ~XmlTest() override { CoUninitialize(); }

    static CComPtr<IXMLDOMDocument2> NewDocument() {
        CComPtr<IXMLDOMDocument2> document;
        EXPECT_EQ(document.CoCreateInstance(CLSID_DOMDocument), S_OK);
        return document;
    }

    static CComPtr<IXMLDOMDocument2> Load(std::string_view text) {
        const CComPtr<IXMLDOMDocument2> document = NewDocument();
        VARIANT_BOOL loaded = VARIANT_FALSE;
        EXPECT_EQ(document->loadXML(CComBSTR(text), &loaded), S_OK) << text;
        EXPECT_EQ(loaded, VARIANT_TRUE) << ReasonOf(document);
        return document;
    }

    static CComPtr<IXMLDOMNode> Find(IXMLDOMNode* start, std::string_view query) {
        CComPtr<IXMLDOMNode> found;
        const HRESULT result = start->selectSingleNode(CComBSTR(query), &found);
        // No match is an accepted outcome: the call gives S_FALSE and the caller gets null. Only a
        // result that disagrees with the pointer fails the test.
        EXPECT_EQ(result, found ? S_OK : S_FALSE) << query;
        return found;
    }

    // The texts of all matches.
    static std::vector<std::string> Texts(IXMLDOMNode* start, std::string_view query) {
        CComPtr<IXMLDOMNodeList> list;
        EXPECT_EQ(start->selectNodes(CComBSTR(query), &list), S_OK) << query;
        std::vector<std::string> texts;
        CComPtr<IXMLDOMNode> node;
        while (list && list->nextNode(&node) == S_OK) texts.push_back(TextOf(node));
        return texts;
    }

    static std::string TextOf(IXMLDOMNode* node) {
        CComBSTR text;
        // "(none)" tells a missing node or a failed call from a node whose text is empty, which
        // gives "".
        return node && node->get_text(&text) == S_OK ? ToUtf8(text.View()) : "(none)";
    }
    static std::string XmlOf(IXMLDOMNode* node) {
        CComBSTR xml;
        return node && node->get_xml(&xml) == S_OK ? ToUtf8(xml.View()) : "(none)";
    }
    static std::string ReasonOf(IXMLDOMDocument* document) {
        CComPtr<IXMLDOMParseError> error;
        CComBSTR reason;
        document->get_parseError(&error);
        error->get_reason(&reason);
        return ToUtf8(reason.View());
    }
};

// A folder that is the user's root, and gone with the test.
class ScratchRoot {
public:
    ScratchRoot() {
        std::string name = (std::filesystem::temp_directory_path() / "platform-test-XXXXXX").string();
        // mkdtemp replaces the six X in place, which is why the name is a mutable string.
        path = mkdtemp(name.data());
        setenv("PLATFORM_ROOT", path.c_str(), 1);
    }
    ~ScratchRoot() {
        unsetenv("PLATFORM_ROOT");
        std::error_code ignored;
        // The overload with an error code does not throw on a file system error, which a
        // destructor must not let out.
        std::filesystem::remove_all(path, ignored);
    }
    // A copy would remove the same folder and unset the variable while the other one still needs
    // both.
    ScratchRoot(const ScratchRoot&) = delete;

    void Write(const std::filesystem::path& name, std::string_view content) const {
        std::filesystem::create_directories((path / name).parent_path());
        std::ofstream(path / name, std::ios::binary) << content;
    }

    std::filesystem::path path;
};
