#include "frame/transmitters/Memory.h"

#include <charconv>
#include <stdexcept>

#include "frame/transmitters/Encoding.h"
#include "frame/transmitters/Units.h"

namespace transmitters {

Memory::Memory(const std::vector<Cell>& cells) {
    for (const Cell& cell : cells) m_cells[cell.name] = {&cell, {}};
    Restore(true);
}

void Memory::Restore(bool full) {
    // Quantities last: their factory values are in the units of the factory.
    for (const bool quantities : {false, true}) {
        for (auto& [name, stored] : m_cells) {
            const Cell& cell = *stored.cell;
            if ((cell.format.kind == Format::Quantity) != quantities || (cell.lifelong && !full)) continue;
            stored.bytes = BytesFromText(cell.format, cell.factory);
            if (quantities) stored.unit = UnitOf(name);
        }
    }
}

std::vector<BYTE> Memory::Read(std::string_view name) const {
    const Stored& stored = At(name);
    if (stored.cell->format.kind != Format::Quantity || stored.unit == UnitOf(name)) return stored.bytes;
    return BytesFromReal(static_cast<float>(Number(name)));
}

void Memory::Write(std::string_view name, std::span<const BYTE> bytes, BYTE unit) {
    Stored& stored = At(name);
    stored.bytes.assign(bytes.begin(), bytes.end());
    if (stored.cell->format.kind == Format::Quantity) stored.unit = unit ? unit : UnitOf(name);
}

bool Memory::Takes(std::string_view name, BYTE unit) const {
    const Stored& stored = At(name);
    return stored.cell->format.kind != Format::Unit || SameKind(unit, stored.bytes[0]);
}

double Memory::Number(std::string_view name) const {
    const Stored& stored = At(name);
    switch (stored.cell->format.kind) {
        case Format::Real:
            return RealFromBytes(stored.bytes);
        case Format::Quantity: {
            const BYTE unit = UnitOf(name);
            const auto converted = [&](double one) { return FromBase(unit, ToBase(stored.unit, one)); };
            if (stored.unit == unit) return RealFromBytes(stored.bytes);
            // 0.6 bar, not the 0.60000002 that a float has for it, so that they are 60000 Pa.
            const std::string text = TextFromBytes(stored.cell->format, stored.bytes);
            double value = 0;
            std::from_chars(text.data(), text.data() + text.size(), value);
            return static_cast<float>(converted(value) -
                                      (stored.cell->format.isDifference ? converted(0) : 0));
        }
        default:
            return WholeFromBytes(stored.bytes);
    }
}

void Memory::SetNumber(std::string_view name, double value) {
    const Format& format = At(name).cell->format;
    const bool real = format.kind == Format::Real || format.kind == Format::Quantity;
    Write(name, real ? BytesFromReal(static_cast<float>(value))
                     : BytesFromWhole(static_cast<DWORD>(value), format.length));
}

std::string Memory::Text(std::string_view name) const {
    return TextFromBytes(At(name).cell->format, Read(name));
}

void Memory::SetText(std::string_view name, std::string_view text) {
    Write(name, BytesFromText(At(name).cell->format, text));
}

std::string Memory::List(std::string_view part) const {
    std::string lines;
    for (const auto& [name, stored] : m_cells) {
        if (name.find(part) != name.npos) lines += name + " = " + Text(name) + "\n";
    }
    return lines;
}

BYTE Memory::UnitOf(std::string_view name) const {
    const std::string unit = std::string(name.substr(0, name.find('.'))) + ".unit";
    const auto found = m_cells.find(unit);
    return found == m_cells.end() ? 0 : found->second.bytes[0];
}

const Memory::Stored& Memory::At(std::string_view name) const {
    const auto found = m_cells.find(name);
    if (found == m_cells.end())
        throw std::invalid_argument("the device has no cell \"" + std::string(name) + "\"");
    return found->second;
}

Memory::Stored& Memory::At(std::string_view name) {
    return const_cast<Stored&>(std::as_const(*this).At(name));
}

}  // namespace transmitters
