#pragma once

// Records that cross a COM call, a thread or a page message as one value: a VT_ARRAY|VT_VARIANT with an
// element for each field.

#include "platform/platform.h"

// A record derives from this, lists its fields once in SerializeMembers, in the order of the array, and can
// then be packed and unpacked:
//
//     bool SerializeMembers() override { return Serialize(m_dwParamId) && Serialize(m_dwInterval); }
//
// For a list write its length first and resize before the elements.
class CqoVAPacker {
public:
    virtual ~CqoVAPacker() = default;

    // False, and out as it was, when a field cannot be packed. out is cleared first.
    bool ToVariant(VARIANT* out);
    // False for a value that is no such array, lacks a field or holds one of another type; the fields before
    // it are then set already. Elements left over are ignored.
    bool FromVariant(const VARIANT& packed);

protected:
    virtual bool SerializeMembers() = 0;

    bool Serialize(SHORT& field);
    bool Serialize(LONG& field);
    bool Serialize(DWORD& field);
    bool Serialize(BYTE& field);
    bool Serialize(bool& field);
    bool Serialize(CComBSTR& field);     // unpacked up to its first zero; null stays null
    bool Serialize(CComVariant& field);  // any type
    bool Serialize(CqoVAPacker* record);

private:
    enum class Mode { Count, Pack, Unpack };

    bool Run(Mode mode, SAFEARRAY* array);
    bool Put(const VARIANT& element);
    bool Get(VARTYPE type, CComVariant* element);
    template <class Field>
    bool SerializeAs(VARTYPE type, Field VARIANT::*member, Field& field);

    Mode m_mode = Mode::Count;
    LONG m_index = 0;              // of the next field
    SAFEARRAY* m_array = nullptr;  // borrowed while SerializeMembers runs
};
