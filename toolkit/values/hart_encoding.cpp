/*
 * Moves values between VARIANTs and runs of bits in a command's data. Writing encodes the value,
 * cuts it to the field and copies the bits in; reading copies the bits out and decodes them.
 * Packed ASCII takes the same way with four characters in three bytes. The public functions that
 * take a field check it with Fits first, because GetBits does not look at the result of its copy.
 * The last part walks an XML type description with running bit positions and reverses the bytes of
 * larger elements in place.
 */
#include "toolkit/values/qoFDT_HartEncoding.h"

#include <algorithm>

#include "toolkit/include/qoFDT_Text.h"
#include "toolkit/values/qoFDT_TypeNames.h"
#include "toolkit/xml/qoFDT_XmlFunctions.h"

namespace hart {
namespace {

// Hex text of more bytes than this cannot be turned back.
constexpr std::size_t kLongestValue = 256;

bool Fits(BitField field, std::span<const BYTE> data) {
    return field.End() <= ULONGLONG{8} * data.size();
}

// A value shorter than the field leaves the rest of the field as it was, since no more bits are
// copied than bytes holds.
HRESULT PutBits(std::span<const BYTE> bytes, BitField field, std::span<BYTE> data) {
    return CopyBits(data.data(), static_cast<DWORD>(data.size()), field.offset, field.length, bytes.data(),
                    static_cast<DWORD>(bytes.size()), 0);
}

// For a length that is no multiple of 8 the unused high bits of the last byte stay 0: 12 bits give
// two bytes, the second with at most its low four bits set.
std::vector<BYTE> GetBits(BitField field, std::span<const BYTE> data) {
    std::vector<BYTE> bytes(field.Bytes());
    CopyBits(bytes.data(), field.Bytes(), 0, field.length, data.data(), static_cast<DWORD>(data.size()),
             field.offset);
    return bytes;
}

// A value's bytes, no more than the field holds.
HRESULT EncodeForField(const VARIANT& value, DWORD fieldBytes, std::vector<BYTE>* bytes, DWORD flags) {
    const HRESULT hr = EncodeValue(value, bytes, flags);
    if (FAILED(hr) || bytes->size() <= fieldBytes) return hr;
    // Most significant byte first, 00 00 12 34 cut to two bytes has to become 12 34, so the tail
    // moves to the front. With flags the low part is taken to be in front already.
    const bool keepsFirst = value.vt == VT_BSTR || value.vt == (VT_ARRAY | VT_UI1) || flags != 0;
    if (!keepsFirst) std::copy(bytes->end() - fieldBytes, bytes->end(), bytes->begin());
    bytes->resize(fieldBytes);
    return hr;
}

// The 64 characters of packed ASCII are blank to "_".
bool IsPacked(char16_t c) {
    return c >= u' ' && c <= u'_';
}

BYTE PackedCode(char16_t c) {
    return static_cast<BYTE>((IsPacked(c) ? c : u'?') & 0x3F);
}

}  // namespace

HRESULT ValueToHexString(const VARIANT& value, DWORD bytes, BSTR* hex, DWORD flags) {
    if (!hex) return E_INVALIDARG;
    std::vector<BYTE> encoded;
    const HRESULT hr = EncodeForField(value, bytes, &encoded, flags);
    if (SUCCEEDED(hr)) *hex = CComBSTR(HexOf(encoded)).Detach();
    return hr;
}

HRESULT CopyValueIntoArray(const VARIANT& value, BitField field, std::span<BYTE> data, DWORD flags) {
    if (!Fits(field, data)) return E_INVALIDARG;
    std::vector<BYTE> bytes;
    const HRESULT hr = EncodeForField(value, field.Bytes(), &bytes, flags);
    if (FAILED(hr)) return hr;
    if (bytes.size() > kLongestValue) return E_INVALIDARG;
    // A value that gives no bytes leaves the data unchanged and still counts as success.
    return bytes.empty() ? S_OK : PutBits(bytes, field, data);
}

HRESULT ValueFromArray(BitField field, std::span<const BYTE> data, VARTYPE type, VARIANT* value,
                       DWORD flags) {
    if (!value || !Fits(field, data)) return E_INVALIDARG;
    if (field.length == 0) return E_FAIL;
    return DecodeValue(GetBits(field, data), type, value, flags);
}

bool IsPackable(std::u16string_view text) {
    return std::ranges::all_of(text, [](char16_t c) { return IsPacked(c) || (c >= u'a' && c <= u'z'); });
}

HRESULT CopyPackedAsciiValueIntoArray(const VARIANT& text, BitField field, std::span<BYTE> data) {
    if (text.vt != VT_BSTR || !Fits(field, data)) return E_INVALIDARG;
    std::u16string characters = ToUpper(ViewOf(text.bstrVal));
    // The length is rounded up to whole groups of four, which the loop below reads, and to at
    // least the places of the field: 6 bytes give 8 characters. What goes beyond the field is
    // packed too, but PutBits drops it.
    const std::size_t places = (field.Bytes() + 2) / 3 * 4;
    characters.resize(std::max((characters.size() + 3) / 4 * 4, places), u' ');

    std::vector<BYTE> packed;
    for (std::size_t i = 0; i < characters.size(); i += 4) {
        DWORD group = 0;
        // Four codes of six bits fill 24 bits with the first character on top: "ABCD" has the
        // codes 1, 2, 3, 4 and packs to 04 20 C4.
        for (std::size_t k = i; k < i + 4; ++k) group = group << 6 | PackedCode(characters[k]);
        for (const int shift : {16, 8, 0}) packed.push_back(static_cast<BYTE>(group >> shift));
    }
    return PutBits(packed, field, data);
}

HRESULT PackedAsciiFromArray(BitField field, std::span<const BYTE> data, VARIANT* text) {
    if (!text || !Fits(field, data)) return E_INVALIDARG;
    if (field.length == 0) return E_OUTOFMEMORY;
    std::vector<BYTE> packed = GetBits(field, data);
    // Counted before the padding below: 4 bytes hold one full group and 8 bits more, so 4 + 1 = 5
    // characters. Characters made of padding are cut off again at the end.
    const std::size_t count = packed.size() / 3 * 4 + packed.size() % 3;
    packed.resize((packed.size() + 2) / 3 * 3);
    std::u16string characters;
    for (std::size_t i = 0; i < packed.size(); i += 3) {
        const DWORD group = DWORD{packed[i]} << 16 | DWORD{packed[i + 1]} << 8 | packed[i + 2];
        for (const int shift : {18, 12, 6, 0}) {
            const DWORD code = group >> shift & 0x3F;
            // Undoes PackedCode, which kept the low six bits: codes from 20 hex up are the
            // characters themselves, while the lower ones lost 40 hex, so 01 is 'A' again.
            characters += static_cast<char16_t>(code & 0x20 ? code : code + 0x40);
        }
    }
    characters.resize(count);
    return CComVariant(std::u16string_view(characters)).Detach(text);
}

// --- Type information ----------------------------------------------------------------------------------

namespace {

enum class NodeKind { Struct, Array, Simple, Other };

NodeKind KindOf(IXMLDOMNode* node) {
    CComBSTR name;
    node->get_nodeName(&name);
    if (name == u"Struct") return NodeKind::Struct;
    if (name == u"Array") return NodeKind::Array;
    return name == u"Simple" ? NodeKind::Simple : NodeKind::Other;
}

ULONGLONG NumberOf(IXMLDOMNode* node, const OLECHAR* attribute, DWORD missing) {
    DWORD value = missing;
    GetXmlNodeULong(&value, node, attribute);
    return value;
}

std::vector<CComPtr<IXMLDOMNode>> ElementsBelow(IXMLDOMNode* node) {
    std::vector<CComPtr<IXMLDOMNode>> elements;
    CComPtr<IXMLDOMNodeList> list;
    if (node->selectNodes(CComBSTR(u"*"), &list) != S_OK) return elements;
    for (CComPtr<IXMLDOMNode> next; list->nextNode(&next) == S_OK && next;) elements.push_back(next);
    return elements;
}

// The size in bits; 0 when the description does not tell.
ULONGLONG SizeOf(IXMLDOMNode* node) {
    DWORD length = 0;
    if (SUCCEEDED(GetXmlNodeULong(&length, node, u"@bitLength"))) return length;
    const NodeKind kind = KindOf(node);
    if (kind != NodeKind::Struct && kind != NodeKind::Array) return 0;
    const auto children = ElementsBelow(node);
    if (children.empty()) return 0;
    // Without @bitLength the last child's end is the size, which needs children in ascending
    // order: a last child of 32 bits at 16 makes a structure of 48, and an array of four such
    // structures has 192.
    DWORD lastPosition = 0;
    if (FAILED(GetXmlNodeULong(&lastPosition, children.back(), u"@bitPosition")) && children.size() > 1)
        return 0;
    const ULONGLONG lastSize = SizeOf(children.back());
    if (lastSize == 0) return 0;
    return (lastPosition + lastSize) * (kind == NodeKind::Array ? NumberOf(node, u"@elementCount", 1) : 1);
}

HRESULT ApplyNode(IXMLDOMNode* node, ULONGLONG position, std::span<BYTE> data);

HRESULT ApplyStruct(IXMLDOMNode* node, ULONGLONG position, std::span<BYTE> data) {
    const auto children = ElementsBelow(node);
    if (children.empty()) return E_POINTER;
    // Positions inside a structure count from its start; some descriptions give them from the start of the
    // data.
    const ULONGLONG base = NumberOf(children[0], u"@bitPosition", 0) < position ? position : 0;
    for (const auto& child : children) {
        const HRESULT hr = ApplyNode(child, base + NumberOf(child, u"@bitPosition", 0), data);
        // The walk ends at the first failure; elements handled before it stay reversed.
        if (FAILED(hr)) return hr;
    }
    return S_OK;
}

HRESULT ApplyArray(IXMLDOMNode* node, ULONGLONG position, std::span<BYTE> data) {
    const auto children = ElementsBelow(node);
    // The one child describes every element; they lie size bits apart, so its size has to be
    // known.
    if (children.size() != 1) return E_UNEXPECTED;
    const ULONGLONG size = SizeOf(children[0]);
    if (size == 0) return E_UNEXPECTED;
    DWORD count = 0;
    HRESULT hr = GetXmlNodeULong(&count, node, u"@elementCount");
    for (DWORD i = 0; i < count && SUCCEEDED(hr); ++i) hr = ApplyNode(children[0], position + i * size, data);
    return hr;
}

HRESULT ApplySimple(IXMLDOMNode* node, ULONGLONG position, std::span<BYTE> data) {
    const ULONGLONG size = SizeOf(node);
    if (size == 0) return E_UNEXPECTED;
    if (position + size > ULONGLONG{8} * data.size()) return E_INVALIDARG;
    // Single bytes and odd bit lengths have no byte order to change and are left alone.
    if (size % 8 != 0 || size <= 8) return S_OK;
    const BitField field{static_cast<DWORD>(position), static_cast<DWORD>(size)};
    // Goes through bit copies, since an element need not begin at a byte boundary. 01 02 03 04
    // becomes 04 03 02 01.
    std::vector<BYTE> bytes = GetBits(field, data);
    std::reverse(bytes.begin(), bytes.end());
    return PutBits(bytes, field, data);
}

HRESULT ApplyNode(IXMLDOMNode* node, ULONGLONG position, std::span<BYTE> data) {
    // Also ends the walk through an array that claims more elements than there are data.
    if (position >= ULONGLONG{8} * data.size()) return E_INVALIDARG;
    switch (KindOf(node)) {
        case NodeKind::Struct:
            return ApplyStruct(node, position, data);
        case NodeKind::Array:
            return ApplyArray(node, position, data);
        case NodeKind::Simple:
            return ApplySimple(node, position, data);
        default:
            return S_OK;
    }
}

}  // namespace

HRESULT GetSimpleDataType(const OLECHAR* typeInformation, VARTYPE* type) {
    constexpr std::size_t shortestDescription = 6;
    if (!type) return E_INVALIDARG;
    *type = VT_EMPTY;
    // Too short a text fails here, before the parser is tried; a longer one that is no XML
    // succeeds with VT_EMPTY.
    if (ViewOfText(typeInformation).size() < shortestDescription) return E_FAIL;
    CComPtr<IXMLDOMDocument2> document;
    if (!TryCreateXmlDocument(CComBSTR(typeInformation), &document)) return S_OK;
    if (!XmlNodeExists(document, u"TypeInformation/Simple")) return E_FAIL;
    CComBSTR name;
    GetXmlNodeText(&name, document, u"TypeInformation/Simple/@type");
    StringToVarType(name, type);
    return S_OK;
}

HRESULT ApplyTypeInfo(const OLECHAR* typeInformation, std::span<BYTE> data) {
    if (data.empty()) return E_INVALIDARG;
    CComPtr<IXMLDOMDocument2> document;
    if (!TryCreateXmlDocument(CComBSTR(typeInformation), &document)) return E_POINTER;
    for (const OLECHAR* path :
         {u"TypeInformation/Struct", u"TypeInformation/Array", u"TypeInformation/Simple"}) {
        CComPtr<IXMLDOMNode> node;
        // Only the first kind found is applied, a structure before an array before a simple
        // element. Its own position, if given, is where the walk starts.
        if (document->selectSingleNode(CComBSTR(path), &node) != S_OK) continue;
        return ApplyNode(node, NumberOf(node, u"@bitPosition", 0), data);
    }
    return E_POINTER;
}

}  // namespace hart
