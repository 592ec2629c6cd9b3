#pragma once

// A simulated device is a table: cells that hold what it remembers, and commands that read and write them.
//
// Cells have names of two parts, as "pressure.upperRange". A command that serves several subjects (measured
// values, points, modules) names only one part, ".upperRange" or "percent."; its selector gives the other.

#include <string>
#include <string_view>
#include <vector>

#include "platform/automation/types.h"

namespace transmitters {

// How a cell's bytes are meant. Numbers travel with the most significant byte first.
struct Format {
    enum Kind : BYTE {
        Whole,     // unsigned
        Real,      // IEEE single
        Quantity,  // IEEE single, told and taken in the unit that the subject has at the time
        Unit,      // code of an engineering unit; takes only units of the same kind
        Packed,    // four characters in three bytes
        Ascii,
        Date,  // day, month, year less 1900
        Bytes,
    } kind;
    BYTE length;
    bool isDifference = false;  // of two quantities: one kelvin is one degree Celsius
};

constexpr Format U8{Format::Whole, 1}, U16{Format::Whole, 2}, U24{Format::Whole, 3}, U32{Format::Whole, 4};
constexpr Format Real{Format::Real, 4}, Quantity{Format::Quantity, 4}, Difference{Format::Quantity, 4, true};
constexpr Format Unit{Format::Unit, 1}, Date{Format::Date, 3};
constexpr Format Packed(BYTE length) {
    return {Format::Packed, length};
}
constexpr Format Ascii(BYTE length) {
    return {Format::Ascii, length};
}
constexpr Format Bytes(BYTE length) {
    return {Format::Bytes, length};
}

struct Cell {
    std::string name;
    Format format;
    std::string factory;    // its value when it leaves the factory, as people write it
    bool lifelong = false;  // a factory reset leaves it alone
};

struct Field {
    BYTE offset;
    const char* cell;  // null: always `fixed`, and other bytes are refused
    BYTE fixed = 0;
};
constexpr const char* Fixed = nullptr;

struct Selector {
    std::vector<BYTE> request;  // what the request begins with
    std::string subject;
};

// The name of the field's cell.
std::string CellOf(const Field& field, const Selector& selector);

enum class Service : BYTE {
    Read,     // answers the fields
    Write,    // stores the fields and answers the request; the configuration has changed
    Operate,  // as Write, without being a change of the configuration
};

// What a command does before its fields are stored (Actions.h). Another response code than 0 refuses it.
struct Call;
using Action = BYTE (*)(Call&);

constexpr BYTE kSubjectsUnit = 0xFF;

struct Command {
    BYTE number;
    Service service;
    BYTE length;  // of a read's answer; the least that another request must have
    std::vector<Field> fields;
    std::vector<Selector> selectors = {};  // none: serves every request

    struct Details {
        Action act = nullptr;  // what the device does beyond storing the fields
        BYTE echo = 0;         // where an answer repeats the selector
        BYTE repeat = 0;  // the answer has that many bytes, with all the fields, for each byte of the request
        BYTE unit = kSubjectsUnit;  // where a request names the unit of its quantities
    } details = {};
};

class Memory;

// A measured value. It needs the cells ".unit", ".value", ".status", ".simulated", ".min", ".max" and
// ".measured", which is what the sensor shows on average; at the loop ".upperRange", ".lowerRange",
// ".upperLimit" and ".lowerLimit", too.
struct Sensor {
    std::string subject;
    double swing;  // how far the value moves to both sides, in the units of ToBase
    int seconds;   // for one swing there and back
    // A value that the device works out of those before needs no ".measured". Answers in the units of ToBase.
    double (*derived)(const Memory&) = nullptr;
};

struct DeviceTable {
    std::vector<Cell> cells;
    std::vector<Command> commands;
    std::vector<Sensor> sensors;  // the cell "loop.quantity" says which of them drives the loop current
};

// What is wrong with a table, one line a fault: unknown cells, fields outside their command, double names.
std::vector<std::string> FaultsOf(const DeviceTable& table);

}  // namespace transmitters
