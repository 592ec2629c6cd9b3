#pragma once

// A library's device tables, prepared for lookups by id. Made once per process and only read afterwards, so
// all DTM objects share it, on any thread.

#include <optional>
#include <string>
#include <vector>

#include "toolkit/include/DeviceTables.h"

class DeviceDescription {
public:
    // The tables must outlive the object and have no faults.
    explicit DeviceDescription(const tables::DeviceTables& tables);

    const tables::DeviceTables& Tables() const { return m_tables; }

    // The variant that a data set's device-type text stands for, compared exactly. Where no parameter holds
    // such a text, the only one there is.
    tables::Variants VariantOf(std::u16string_view text) const;
    // Null for an unknown one.
    const tables::Variant* RowOf(tables::Variants variant) const;

    struct Parameter {
        DWORD id;
        const tables::Parameter* row;  // shared by all parameters of a counted row
        std::u16string name;
        std::u16string address;    // the "AddressInformation" text; empty: no HART address
        std::u16string relations;  // "relation(...)"; empty: none
    };
    // In the order of their ids.
    const std::vector<Parameter>& Parameters() const { return m_parameters; }
    // Null when there is none.
    const Parameter* Find(DWORD id) const;

    // Texts that a variant has in place of those of the dictionary.
    struct Text {
        DWORD id;
        std::u16string text;
    };
    struct ReplacedTexts {
        std::vector<Text> addresses;
        std::vector<Text> relations;
    };
    const ReplacedTexts& ReplacedBy(tables::Variants variant) const;

    // Where a parameter lies in the data of the command that reads or writes it.
    struct Address {
        const tables::Command* command = nullptr;  // null: none in this direction
        const char* transaction = nullptr;
        BYTE commandLength = 0;
        BYTE byte = 0;
        BYTE bytes = 0;
        BYTE bit = 0;
        BYTE bits = 0;

        DWORD BitOffset() const { return 8u * byte + bit; }
        // Some bit fields name their byte, too.
        DWORD BitLength() const { return bits ? bits : 8u * bytes; }
        // The byte that tells in which unit the number is; nothing when none does.
        std::optional<BYTE> UnitByte() const;
    };
    const Address& AddressOf(DWORD id, tables::Service service, tables::Variants variant) const;

    // Null when the device has no such command.
    const tables::Command* FindCommand(BYTE number, tables::Service service) const;

private:
    struct Addresses {
        Address read, write;
    };
    // All addresses as one variant has them, beside m_parameters
    struct Layout {
        std::vector<Addresses> addresses;
        ReplacedTexts replaced;
    };

    void AddParameters();
    void AddAddresses(Layout& layout, std::span<const tables::Command> commands);
    Layout MakeLayout(const tables::Variant& variant);
    const Layout& LayoutOf(tables::Variants variant) const;
    size_t IndexOf(DWORD id) const;

    const tables::DeviceTables& m_tables;
    std::vector<Parameter> m_parameters;
    std::vector<Layout> m_layouts;  // of the dictionary, then of each variant
};

// Everything that is wrong with the tables, one line a fault: double ids, references to what does not exist,
// values outside their limits, addresses outside their command, requests that their command does not know.
std::vector<std::string> FaultsOf(const tables::DeviceTables& tables);
