#pragma once

// Rows of text with columns that stand below each other.

#include <string>
#include <vector>

class Table {
public:
    void Add(std::vector<std::string> row) { m_rows.push_back({std::move(row), false}); }
    void AddTitle(std::string title) { m_rows.push_back({{std::move(title)}, true}); }
    bool Empty() const { return m_rows.empty(); }
    std::string Text() const;  // without a line end at its end

private:
    struct Row {
        std::vector<std::string> cells;
        bool title;  // counts for no column
    };
    std::vector<Row> m_rows;
};
