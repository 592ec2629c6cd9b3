/*
 * Turns a record into a one-dimensional array of variants and back by running the record's own
 * field list in one of three modes. Packing takes two passes: the first only counts the fields,
 * the second fills an array of that length. Unpacking takes one pass over the given array. Mode,
 * index and array live in the object between the field calls, and a pass stops at the first field
 * that fails.
 */
#include "toolkit/values/qoFDT_Serialization.h"

bool CqoVAPacker::Run(Mode mode, SAFEARRAY* array) {
    m_mode = mode;
    m_index = 0;
    m_array = array;
    return SerializeMembers();
}

bool CqoVAPacker::ToVariant(VARIANT* out) {
    // Counting touches no array, so null will do. Afterwards m_index is the length: 2 for a record
    // of two DWORDs.
    if (!out || !Run(Mode::Count, nullptr)) return false;
    CComVariant packed;
    packed.parray = SafeArrayCreateVector(VT_VARIANT, 0, static_cast<ULONG>(m_index));
    if (!packed.parray) return false;
    packed.vt = VT_ARRAY | VT_VARIANT;
    // out is replaced only after all fields are packed; until then packed owns the array and
    // destroys it on failure.
    return Run(Mode::Pack, packed.parray) && SUCCEEDED(packed.Detach(out));
}

bool CqoVAPacker::FromVariant(const VARIANT& packed) {
    return packed.vt == (VT_ARRAY | VT_VARIANT) && Run(Mode::Unpack, packed.parray);
}

// Takes over nothing: the array copies the element.
bool CqoVAPacker::Put(const VARIANT& element) {
    return SUCCEEDED(SafeArrayPutElement(m_array, &m_index, &element));
}

bool CqoVAPacker::Get(VARTYPE type, CComVariant* element) {
    VARIANT* target = element;
    // An index past the end fails here, which is how an array that is too short is noticed. Types
    // must match exactly: VT_I4 does not pass for VT_UI4.
    return SUCCEEDED(SafeArrayGetElement(m_array, &m_index, target)) && element->vt == type;
}

template <class Field>
bool CqoVAPacker::SerializeAs(VARTYPE type, Field VARIANT::*member, Field& field) {
    if (m_mode == Mode::Pack) {
        // A plain VARIANT, because it only borrows the field: a CComVariant would free a BSTR that
        // still belongs to the record.
        VARIANT element{};
        element.vt = type;
        element.*member = field;
        if (!Put(element)) return false;
    } else if (m_mode == Mode::Unpack) {
        CComVariant element;
        if (!Get(type, &element)) return false;
        field = element.*member;
    }
    ++m_index;
    return true;
}

bool CqoVAPacker::Serialize(SHORT& field) {
    return SerializeAs(VT_I2, &VARIANT::iVal, field);
}

bool CqoVAPacker::Serialize(LONG& field) {
    return SerializeAs(VT_I4, &VARIANT::lVal, field);
}

bool CqoVAPacker::Serialize(DWORD& field) {
    return SerializeAs(VT_UI4, &VARIANT::ulVal, field);
}

bool CqoVAPacker::Serialize(BYTE& field) {
    return SerializeAs(VT_UI1, &VARIANT::bVal, field);
}

bool CqoVAPacker::Serialize(bool& field) {
    // Counting and packing leave value alone, so the field gets its own value back below.
    VARIANT_BOOL value = field ? VARIANT_TRUE : VARIANT_FALSE;
    if (!SerializeAs(VT_BOOL, &VARIANT::boolVal, value)) return false;
    field = value != VARIANT_FALSE;
    return true;
}

bool CqoVAPacker::Serialize(CComBSTR& field) {
    if (m_mode == Mode::Unpack) {
        CComVariant element;
        if (!Get(VT_BSTR, &element)) return false;
        // Copies the text, since element frees its own at the end of the block. SerializeAs would
        // keep the bare pointer.
        field = element.bstrVal;
        ++m_index;
        return true;
    }
    return SerializeAs(VT_BSTR, &VARIANT::bstrVal, field.m_str);
}

bool CqoVAPacker::Serialize(CComVariant& field) {
    if (m_mode == Mode::Pack && !Put(field)) return false;
    if (m_mode == Mode::Unpack) {
        CComVariant element;
        VARIANT* target = &element;
        if (FAILED(SafeArrayGetElement(m_array, &m_index, target))) return false;
        field = std::move(element);
    }
    ++m_index;
    return true;
}

bool CqoVAPacker::Serialize(CqoVAPacker* record) {
    if (m_mode == Mode::Pack) {
        // The inner record runs with its own mode and index and takes one element here, however
        // many fields it has.
        CComVariant packed;
        if (!record->ToVariant(&packed) || !Put(packed)) return false;
    } else if (m_mode == Mode::Unpack) {
        CComVariant packed;
        if (!Get(VT_ARRAY | VT_VARIANT, &packed) || !record->FromVariant(packed)) return false;
    }
    ++m_index;
    return true;
}
