#pragma once

// Node lists and attribute maps.

#include <vector>

#include "platform/xml/node.h"

using NodeVector = std::vector<CComPtr<IXMLDOMNode>>;

HRESULT GiveNodeList(NodeVector nodes, IXMLDOMNodeList** out);

// The attributes of this element as they are at each call.
HRESULT GiveAttributeMap(XmlNode* element, IXMLDOMNamedNodeMap** out);
