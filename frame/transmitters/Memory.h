#pragma once

// What a simulated device remembers: cells by name, each with the bytes that travel on the line.

#include <map>
#include <span>

#include "frame/transmitters/DeviceTable.h"

namespace transmitters {

// Unknown names throw std::invalid_argument, with a text for the user.
class Memory {
public:
    // In factory state. `cells` must outlive the memory.
    explicit Memory(const std::vector<Cell>& cells);

    // The factory's values; a full restore touches the lifelong cells, too.
    void Restore(bool full);

    bool Has(std::string_view name) const { return m_cells.contains(name); }

    // A quantity is told in its subject's present unit, and taken in `unit` (0: the subject's).
    std::vector<BYTE> Read(std::string_view name) const;
    void Write(std::string_view name, std::span<const BYTE> bytes, BYTE unit = 0);

    size_t LengthOf(std::string_view name) const { return At(name).bytes.size(); }
    // False for a unit that cannot measure what the cell's present unit measures.
    bool Takes(std::string_view name, BYTE unit) const;

    double Number(std::string_view name) const;
    void SetNumber(std::string_view name, double value);

    // As people write it: 12.5, PUMP 3, 2021-05-28, 00FF. Throws std::invalid_argument for a text that is no
    // value of the cell.
    std::string Text(std::string_view name) const;
    void SetText(std::string_view name, std::string_view text);

    // "name = text", one line for each cell whose name contains `part`.
    std::string List(std::string_view part) const;

    // The code in ".unit" beside the cell; 0 when there is none.
    BYTE UnitOf(std::string_view name) const;

private:
    struct Stored {
        const Cell* cell;
        std::vector<BYTE> bytes;
        BYTE unit = 0;  // a quantity's, as it was written: it is converted when it is read, so that it keeps
                        // its last digit when units change back and forth
    };
    const Stored& At(std::string_view name) const;
    Stored& At(std::string_view name);

    std::map<std::string, Stored, std::less<>> m_cells;
};

}  // namespace transmitters
