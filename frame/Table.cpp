/*
 * Lays out rows of cells as plain text: one pass finds the widest cell of each column, a second
 * pads the cells to it.
 */
#include "frame/Table.h"

#include <algorithm>

namespace {

// Characters of a UTF-8 text, as many as it takes columns on a terminal.
size_t Width(const std::string& text) {
    return static_cast<size_t>(std::ranges::count_if(text, [](char c) { return (c & 0xC0) != 0x80; }));
}

}  // namespace

std::string Table::Text() const {
    std::vector<size_t> widths;
    for (const Row& row : m_rows) {
        if (row.title) continue;
        widths.resize(std::max(widths.size(), row.cells.size()));
        for (size_t i = 0; i < row.cells.size(); ++i) widths[i] = std::max(widths[i], Width(row.cells[i]));
    }
    std::string text;
    for (const Row& row : m_rows) {
        std::string line;
        for (size_t i = 0; i < row.cells.size(); ++i) {
            line += row.cells[i];
            // The last cell gets no padding, so a title, with its single cell, does not look into
            // widths.
            if (i + 1 < row.cells.size()) line += std::string(widths[i] - Width(row.cells[i]) + 2, ' ');
        }
        // A line of blanks becomes empty: find_last_not_of gives npos, and npos + 1 wraps to 0.
        line.erase(line.find_last_not_of(' ') + 1);
        text += (text.empty() ? "" : "\n") + line;
    }
    return text;
}
