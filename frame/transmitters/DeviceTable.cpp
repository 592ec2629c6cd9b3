/*
 * Checks the table of a simulated device for mistakes and puts together the cell names that its
 * commands use. FaultsOf builds a Check, whose constructor first collects all cells with their
 * lengths and then looks up what sensors, loop, device and commands need. Faults are gathered as
 * text instead of stopping at the first. CellOf joins field and selector into the name that is
 * looked up.
 */
#include "frame/transmitters/DeviceTable.h"

#include <map>

namespace transmitters {
namespace {

// Its loop and its status work without a row of their own (Process.h, TableTransmitter.h).
constexpr const char* kCellsOfEveryDevice[] = {
    "loop.quantity",  "loop.lowerLimit",   "loop.upperLimit",     "loop.transferFunction", "loop.percent",
    "loop.current",   "loop.mode",         "loop.fixed",          "loop.saturated",        "status.device",
    "status.changes", "status.additional", "status.acknowledged",
};

class Check {
public:
    explicit Check(const DeviceTable& table) {
        for (const Cell& cell : table.cells) {
            // A second cell of the same name is reported, and the length of the first stays in
            // use.
            if (!m_cells.emplace(cell.name, cell.format.length).second) Report(cell.name, "is there twice");
        }
        for (const Sensor& sensor : table.sensors) {
            for (const char* part : {".unit", ".value", ".status", ".simulated", ".min", ".max"})
                LengthOf(sensor.subject + part, "a sensor");
            if (!sensor.derived) LengthOf(sensor.subject + ".measured", "a sensor");
        }
        if (table.sensors.empty()) Report("the loop", "has no sensor that drives it");
        // The first sensor stands for the loop here. The test for an empty list guards the index;
        // that case is reported above.
        for (const char* part : {".upperRange", ".lowerRange", ".upperLimit", ".lowerLimit"})
            if (!table.sensors.empty()) LengthOf(table.sensors[0].subject + part, "the loop");
        for (const char* cell : kCellsOfEveryDevice) LengthOf(cell, "every device");
        for (const Command& command : table.commands) CheckFields(command);
    }

    std::vector<std::string> faults;

private:
    void CheckFields(const Command& command) {
        const std::string name = "command " + std::to_string(command.number);
        std::vector<Selector> selectors = command.selectors;
        // A command without selectors gets an empty one, so that its fields are checked once all
        // the same.
        if (selectors.empty()) selectors.emplace_back();
        for (const Selector& selector : selectors) {
            for (const Field& field : command.fields) {
                // A fixed field has no cell and takes one byte.
                const size_t length = field.cell ? LengthOf(CellOf(field, selector), name) : 1;
                // In a command of length 9, four bytes at offset 5 end at 9 and fit; at offset 6
                // they end at 10 and are reported. Repeated answers may be longer by one
                // repetition.
                if (field.offset + length > size_t{command.length} + command.details.repeat)
                    Report(name, "is too short for its byte " + std::to_string(field.offset));
            }
        }
    }

    size_t LengthOf(const std::string& cell, const std::string& user) {
        const auto found = m_cells.find(cell);
        if (found != m_cells.end()) return found->second;
        Report(user, "needs a cell " + cell);
        // Length 0 keeps an unknown cell from normally being reported a second time as too long.
        return 0;
    }

    void Report(const std::string& what, const std::string& fault) { faults.push_back(what + " " + fault); }

    std::map<std::string, size_t> m_cells;
};

}  // namespace

std::string CellOf(const Field& field, const Selector& selector) {
    // The place of the dot decides: ".upperRange" with the subject "pressure" gives
    // "pressure.upperRange", "percent." gives "percent.pressure", and a full name stays. The field
    // must have a cell, so callers test for null first.
    const std::string name = field.cell;
    return name.front() == '.'  ? selector.subject + name
           : name.back() == '.' ? name + selector.subject
                                : name;
}

std::vector<std::string> FaultsOf(const DeviceTable& table) {
    return Check(table).faults;
}

}  // namespace transmitters
