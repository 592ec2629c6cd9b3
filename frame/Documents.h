#pragma once

// The documents that a frame writes, and what it reads from those of the DTM.

#include <string>
#include <string_view>
#include <vector>

#include "platform/platform.h"

CComBSTR FrameVersionDocument(bool newer);  // FDT 1.2.1, else 1.2
CComBSTR DeviceTypeDocument(std::string_view deviceTypeElement);
CComBSTR UserDocument(std::string_view userLevel);
CComBSTR OperationPhaseDocument(std::string_view phase);
CComBSTR FunctionCallDocument(std::string_view functionId);
CComBSTR DialogAnswerDocument(std::string_view button);
CComBSTR ItemSelectionDocument(std::string_view itemId);
// `variant` is the markup of one value.
CComBSTR ItemListDocument(std::string_view itemId, std::string_view variant);
CComBSTR NoChildrenDocument();
CComBSTR SystemGuiLabelDocument(std::string_view label);
CComBSTR ParentVersionDocument();                         // of the channel, always FDT 1.2.1
CComBSTR ProtocolsDocument(std::string_view protocolId);  // what the channel speaks
// `content` is markup in the schema of HART communication.
CComBSTR HartDocument(std::string_view content);

// For people: what FDT's name of an error means. Other texts stay as they are.
std::string DescribeError(const std::string& name);

// Markup characters as entities.
std::string Escape(std::string_view text);

// Throws std::runtime_error when it cannot be read.
std::string TextOfFile(const std::string& path);

// Throws std::runtime_error, with `what` to name the document, when it is not well formed.
CComPtr<IXMLDOMDocument2> ParseDocument(BSTR text, std::string_view what);

// The nodes that a query finds below `node`.
std::vector<CComPtr<IXMLDOMNode>> SelectNodes(IXMLDOMNode* node, const char16_t* query);
// The text of the first of them; empty when there is none.
std::string SelectText(IXMLDOMNode* node, const char16_t* query);
std::string XmlOf(IXMLDOMNode* node);
