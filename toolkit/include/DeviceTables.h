#pragma once

// The types of a device's tables. A library describes its devices by rows of these types, in files of their
// own ("Tervin Dn7/tables"); the engines ask for them through DeviceDescription.
//
// A row gives its first columns by position and the rarer ones by name; what it leaves out is "none". All
// rows are constexpr. Texts are UTF-8 and live as long as the library.

#include <initializer_list>
#include <span>
#include <string_view>
#include <vector>

#include "toolkit/parameters/ParamCollection.h"

namespace tables {

// A number or a text, whichever the row gives.
struct NumberOrText {
    constexpr NumberOrText() = default;
    constexpr NumberOrText(int value) : number(value) {}
    constexpr NumberOrText(DWORD value) : number(value) {}
    constexpr NumberOrText(double value) : number(value) {}
    constexpr NumberOrText(const char* value) : text(value) {}

    double number = 0;
    const char* text = nullptr;
};

// Up to this a column of decimals is their number, above it the id of the parameter that tells them.
inline constexpr int kMostDecimals = 15;

// Parameters with consecutive ids, as the points of a characteristic have them; mostly a single one. 0 is a
// parameter that only other libraries have.
struct Ids {
    constexpr Ids(DWORD id, DWORD number = 1) : first(id), count(number) {}

    DWORD first;
    DWORD count;
};

constexpr bool Contains(std::initializer_list<Ids> list, DWORD id) {
    for (const Ids& ids : list)
        if (id >= ids.first && id - ids.first < ids.count) return true;
    return false;
}

template <class Action>
void ForEachId(std::initializer_list<Ids> list, Action action) {
    for (const Ids& ids : list) {
        for (DWORD n = 0; ids.first && n < ids.count; ++n) action(ids.first + n);
    }
}
template <class Action>
void ForEachId(std::initializer_list<DWORD> list, Action action) {
    for (const DWORD id : list) {
        if (id) action(id);
    }
}

// ---- When a row counts ----------------------------------------------------------------------------------

// A library serves up to two device types, its variants, with one dictionary. A text parameter says which one
// a data set is for; before the DTM is configured it is none of them.
enum Variants : BYTE {
    NoVariant = 0,
    FirstVariant = 1,
    SecondVariant = 2,
    UnknownVariant = 4,
    AnyVariant = 7,
};

// The parameter holds one of the values; with holds = false none of them. An unreadable one counts as -1.
struct Condition {
    DWORD parameter;
    std::initializer_list<LONG> values;
    bool holds = true;
    BYTE on = AnyVariant;  // the other variants ask nothing here
};

// On one of these variants, and when every condition is met.
struct When {
    BYTE variants = AnyVariant;
    std::initializer_list<Condition> conditions;
};

// ---- The parameter dictionary ---------------------------------------------------------------------------

// One entry of an enumeration, or one bit of a bit set, in the order in which they are shown.
struct Choice {
    LONG value;
    const char* text;
};
using Choices = std::initializer_list<Choice>;

inline constexpr VARTYPE ByteArray = VT_ARRAY | VT_UI1;

// What a parameter is for: the bits of its status word, and three bits beside them.
enum Use : DWORD {
    Editable = PS_MODIFIABLE,
    Locked = PS_LOCKED,
    Readable = PS_READABLE,
    Writable = PS_WRITABLE,
    Transferred = PS_TRANSFER,
    StatusBits = 0xFFFF,

    Internal = 0x10000,    // the DTM's own, no value of the device
    Transient = 0x20000,   // not stored with the data set
    Restricted = 0x40000,  // observers may not change it

    Setting = Readable | Writable | Editable,
    OwnState = Editable | Internal | Transient,
    BaseValue = Setting | Transferred | Internal | Restricted,
    // A parameter that stands for all data of a command: reading or writing it exchanges the command.
    ReadCommand = Readable | Transferred | Transient,
    WriteCommand = Readable | Writable | Transferred | Transient,
};

// Values that would say little as they stand.
enum class Shown : BYTE {
    AsIs,
    Hours,
    HartDate,  // three bytes: day, month, years since 1900
};

struct Parameter {
    struct Limits {
        double min, max;
    };
    struct Details {
        Choices choices;        // an enumeration
        Choices bits;           // a set of bits
        bool packed;            // a text in HART's packed ASCII
        Limits limits;          // equal: none. Of texts and byte arrays the length; packed: bytes, characters
        NumberOrText start;     // the default; a byte array as hexadecimal text
        const char* value;      // the first value, where it is not the default
        NumberOrText unit;      // a text, or the id of the parameter that holds the unit's code
        DWORD decimals = 3;     // of a VT_R4 when shown; or the parameter that tells them
        Shown shown;            // in documents
        DWORD count = 1;        // so many parameters; ids and the last number in the name count up
        double step;            // and numbers as start values by this
        DWORD items;            // 0x1000: an item of the single-device data access
        const char* structure;  // a transaction group: its fields and their first values, as XML or ""
    };

    DWORD id;
    const char* name;
    VARTYPE type;
    DWORD use;
    Details details;
};

// What a change of the source sets off on the targets, in the order of the rows.
enum RelationKind : DWORD {
    Availability = 2,  // asks DeviceTables::available
    Editability = 3,   // asks DeviceTables::editable
    UnitChange = 9,
    PageTree = 10,  // the targets are page numbers, offered or not from now on
};

struct Relation {
    DWORD source;
    RelationKind kind;
    std::initializer_list<DWORD> targets;
    DWORD count = 1;  // so many rounds, each with all ids one higher

    constexpr bool Has(DWORD target) const {
        for (const DWORD first : targets)
            if (first && target >= first && target - first < count) return true;
        return false;
    }
};

enum class Effect {
    TrimText,           // the shown text of the target loses its trailing blanks
    StoreDisplayValue,  // the display value of the target becomes its stored value
    Copy,               // the target takes the value of the source, stored and shown
    CopyStored,         // the stored one alone
    CopyShown,          // the shown one alone, which must be a number
    Clear,              // the target becomes 0, stored and shown
    Run,                // the library does it itself
};

// What happens to other parameters when a parameter is read, written or set.
struct SideEffect {
    DWORD parameter;
    ParamActionKind moment;
    Effect effect;
    DWORD target;
    DWORD source;
    When when;
    HRESULT (*run)(IqoFdtParameterHandler4* dtm);
};

// ---- HART commands --------------------------------------------------------------------------------------

enum Service : BYTE { Read, Write };

// The bytes of a command's data that belong to these parameters. Several share a place when the request says
// which of them is meant.
struct Field {
    struct Details {
        BYTE bit;                 // a bit field, counted from the least significant bit of the byte
        BYTE bits;                // its length, whatever the bytes say
        const char* transaction;  // the addresses name this transaction
        BYTE length;              // and this commandLength instead of the command's
    };

    BYTE byte;
    BYTE bytes;
    std::initializer_list<Ids> parameters;
    Details details;
};

// What a command carries when it is asked with this request data; the selecting byte alone decides. Without
// data: always.
struct Selection {
    struct Details {
        When on;          // the variant that is asked this way; the others' answers count all the same
        DWORD refresh;    // an answer is reported under this id, which pages subscribe to
        DWORD count = 1;  // so many selections; the selecting byte and the ids count up
    };

    const char* data;
    std::initializer_list<DWORD> parameters;
    Details details;
};

// A byte of a write request that no parameter fills: a constant, or the low byte of a parameter.
struct FilledByte {
    BYTE byte;
    BYTE value;
    DWORD parameter;
    When when;
};

// Bytes of a write request that no parameter fills either, but the device has something there: they go back
// as the read command tells them from that byte on.
struct KeptBytes {
    BYTE byte;
    BYTE bytes;
    BYTE readCommand;
    BYTE from;
};

// One direction of a HART command. Without selections it carries every parameter of its fields and its
// trigger; with them those of the selection that fits, and `always`.
struct Command {
    struct Details {
        BYTE length;               // "commandLength" of the write addresses
        DWORD request;             // parameter with the request data; of a write command with their beginning
        const char* fixedRequest;  // always this request data
        bool withoutData;          // always sent without data
        const char* transaction;   // of the trigger's address
        bool lengthFirst;          // the addresses name commandLength before the transaction
        DWORD always;              // carried with every selection, also an unknown one
        BYTE answerByte;           // this byte of the answer repeats the selecting byte of the request,
        BYTE requestByte;          // which is this one
        BYTE dataBytes;            // length of the data, where trigger and commandLength tell less
        std::initializer_list<FilledByte> filled;
        std::initializer_list<KeptBytes> kept;
        std::initializer_list<BYTE> units;  // these bytes tell in which unit the numbers behind them are
    };

    BYTE number;
    Service service;
    DWORD trigger;      // the parameter that stands for the whole command; 0: none
    BYTE triggerBytes;  // how many bytes it covers
    Details details;
    std::initializer_list<Field> fields;
    std::initializer_list<Selection> selections;
};

// One exchange of a command with its request data. Transfers, pages and refreshes are rows of requests.
struct Request {
    struct Details {
        DWORD count = 1;   // so many requests, the last byte of the data counting up,
        DWORD countedBy;   // but no more than this parameter says
        bool prepareOnly;  // only the request data are set
        short tag = -1;    // tells reads of one command apart; normally the last byte of the data

        // Of a download. Points of the characteristic: they are written only when the device has others.
        bool points;
        // It sets something going in the device, so this too is written only when the device has another.
        bool starts;
        // Writes only what somebody has told the data set: start values are no settings.
        bool toldOnly;
        // Uploads of earlier versions did not read this, so start values in their data sets are no settings.
        bool unreadBefore;
        // Two values that differ as soon as somebody has entered them. While they are equal the device keeps
        // its own, and the user is told.
        std::initializer_list<DWORD> ends;
    };

    BYTE command;
    const char* data;  // null: as the request parameter stands
    When when;
    Details details;
};

// An id that pages subscribe to, beyond those of the selections: several requests under one id, or one whose
// answer is reported under no id, so that it is made once a subscription.
struct Refresh {
    DWORD id;
    std::initializer_list<Request> requests;
};

// ---- Pages and rules ------------------------------------------------------------------------------------

// A page has two numbers, which are types of their own because they are easily mixed up: its id in the menu
// of the device description, also the code of its action, and its place among the pages of the control.
struct MenuId {
    constexpr MenuId(DWORD id) : value(id) {}
    constexpr operator DWORD() const { return value; }
    DWORD value;
};
struct PageNumber {
    constexpr PageNumber(DWORD number) : value(number) {}
    DWORD value;
};

// A page of the online parameterization, or an action of the DTM itself.
struct MenuEntry {
    MenuId id;
    const char* path;  // levels separated by "\"; null: none
    When offered;      // conditions look at shown values online, at stored ones offline
    bool onlineOnly;
    std::initializer_list<Request> reads;  // what it reads when it opens online
};

// When a page has written with this command, other values of the device have changed too and are read again.
struct FollowUp {
    BYTE command;
    std::initializer_list<LONG> transactions;  // of the address that was written; none: any
    std::initializer_list<Request> reads;
};

// Pages show these numbers with so many decimals, or with as many as the parameter tells.
struct Decimals {
    DWORD decimals;
    std::initializer_list<Ids> shown;
    BYTE variants = AnyVariant;
};

// When a page has stored another unit, the signal becomes 1 and 0 again.
struct UnitSignal {
    DWORD unit;
    DWORD signal;
};

// The rule holds for these parameters.
struct Rule {
    std::initializer_list<Ids> parameters;
    When when;
    DWORD countedBy;  // the n-th of the ids: this parameter is at least n
};

// ---- What differs between the variants ------------------------------------------------------------------

enum class Column {
    Value,       // stored value, at every configuration
    FirstValue,  // stored value of a new data set
    Default,
    Minimum,
    Maximum,
    Unit,
    Choices,
    Status,       // the whole status word
    ClearStatus,  // these bits of it
    ShowStored,   // the stored value becomes the display value
    Connected,    // display value from the moment that the DTM has a communication
};

struct Setup {
    DWORD parameter;
    Column column;
    NumberOrText value;
    Choices choices;
    DWORD count = 1;  // so many parameters with consecutive ids
};

// A heading of the printed documentation with its parameters. Deeper levels stand inside the heading before.
struct DocumentGroup {
    UINT title;  // string resource
    BYTE level;
    std::initializer_list<DWORD> parameters;
    When when;
    std::initializer_list<DWORD> points;  // follow, repeated for each point with all ids one higher,
    DWORD countedBy;                      // as many as this parameter says
    std::initializer_list<UINT> names;    // string resources that name the first point; the others' follow
};

struct Variant {
    const char* text;        // value of DeviceTables::variantParameter
    const char* deviceType;  // name in the frame's device-type document; null: any other name

    // What the connected device must answer, and what the user reads otherwise.
    std::initializer_list<Condition> identity;
    UINT wrongDeviceText;

    const char* picture;  // replaces the device's picture; null: stays

    std::span<const Setup> setup;         // in this order
    std::span<const Command> addresses;   // fields of parameters that have other addresses on this variant
    std::span<const Relation> relations;  // replace all rows of their sources
    std::span<const DocumentGroup> documentation;
};

// An enumeration whose texts are string resources.
struct NamedChoices {
    DWORD parameter;
    std::initializer_list<std::pair<LONG, UINT>> choices;
    When when;
};

// A function that the frame offers to the user.
struct Function {
    DWORD id;
    DWORD applicationId;  // FDT's number
    const char* name;     // also the label
    const char* help;
    bool enabled;  // from the start
    bool printable;
};

// What a button of the pages does with the device: asks the user, sets parameters, sends a command and reads
// what that has changed. The user is told when it failed, and of success where nothing else shows it.
struct Method {
    struct Preset {
        DWORD parameter;
        LONG value;
        // No setting: afterwards the parameter has what the device tells, or its old value.
        bool isOrder = false;
    };
    struct Details {
        When when;                              // the first row of the name that applies counts
        std::initializer_list<UINT> questions;  // each to be answered with OK
        std::initializer_list<Request> first;   // read before the command, which fails with them
        // Asks for OK to send it once more when the device has been changed since it was read.
        UINT changedText;
        UINT shownMeanwhile;                 // it runs while this text is shown,
        std::initializer_list<Request> end;  // and is ended by these commands; the last one decides
        bool followsPage;      // the page has sent the command: goes on only when that was accepted
        bool restarts;         // the device restarts, and everything is read again
        bool readsAnyway;      // also after a failure
        bool acknowledges;     // a failure leaves a status in the device, which is acknowledged
        UINT waitText;         // shown for the two seconds that the device needs afterwards
        bool changesSettings;  // the device has others than the data set afterwards
    };

    const char* name;
    std::initializer_list<Preset> presets;
    std::initializer_list<Request> command;  // one or, with followsPage, none
    std::initializer_list<Request> reads;
    UINT doneText;  // 0: none
    UINT failedText;
    Details details;
};

// What a response code of the device means, for these commands or, without any, for the others.
struct ResponseText {
    BYTE code;
    std::initializer_list<BYTE> commands;
    UINT text;  // string resource
};

// Parameters through which pages and engines speak to each other; 0: the library has none.
struct Signals {
    DWORD points;       // how many points the characteristic has
    DWORD shownPoints;  // so many are shown, and read from the device
    DWORD pointsRead;   // so many have been read from the device
    DWORD stopPoints;   // not 0: the reading of points ends
    DWORD forgetReads;  // 1: pages read again what was read before
    DWORD methodRuns;   // 1 while a method runs that asks the user
    DWORD currentPage;  // number of the page that is shown
};

// Before a transfer the command is read, and the target takes the value that it shows for the source.
struct Dependent {
    BYTE command;
    DWORD source;
    DWORD target;
};

// The item of the data access that plant overviews ask for. It is put together from a status byte: each of
// its bits that is set adds these bits of the state.
struct DeviceState {
    struct Bit {
        BYTE status;
        BYTE state;
    };

    DWORD item;
    DWORD status;
    std::initializer_list<Bit> bits;
};

// ---- All tables of a library ----------------------------------------------------------------------------

// The rows of one kind, joined from several tables: those that the transmitters share, then the library's
// own. Rows of a later table replace all earlier ones of the same key: a parameter's id, a command and its
// direction, the source of relations, a method's name. Rows of parameter 0, which the library does not have,
// are left out.
template <class Row>
class Joined {
public:
    Joined() = default;
    Joined(std::initializer_list<std::span<const Row>> tables);
    template <size_t Count>
    Joined(const Row (&table)[Count]) : Joined({std::span<const Row>(table)}) {}

    auto begin() const { return m_rows.begin(); }
    auto end() const { return m_rows.end(); }
    auto data() const { return m_rows.data(); }
    size_t size() const { return m_rows.size(); }
    const Row& operator[](size_t index) const { return m_rows[index]; }

private:
    std::vector<Row> m_rows;
};

struct DeviceTables {
    Joined<Parameter> parameters;
    Joined<Relation> relations;
    Joined<SideEffect> sideEffects;
    Joined<Command> commands;

    std::span<const Request> upload;  // in this order; its triggers are the list "UploadList"
    // Likewise "DownloadList". In an order that the device takes: units before what is measured in them,
    // points before their use. It also decides what a compare reads back, so an upload reads all that a
    // download writes.
    std::span<const Request> download;
    std::span<const Refresh> refreshes;

    std::span<const MenuEntry> menu;
    DWORD firstPage;  // menu id of page number 0
    std::span<const FollowUp> followUps;
    // This write command takes effect on the points of the characteristic, so it follows them.
    BYTE afterPoints;
    std::span<const Decimals> decimals;
    std::initializer_list<UnitSignal> unitSignals;
    std::initializer_list<DWORD> differences;  // of two temperatures: 25 °C more are 45 °F more
    std::span<const Rule> available;
    std::span<const Rule> named;     // what only other devices use is there, but texts leave it out
    std::span<const Rule> editable;  // for the targets of Editability

    Signals signals;
    std::initializer_list<Dependent> dependents;

    DWORD variantParameter;  // 0: there is only one variant
    std::span<const Variant> variants;
    std::initializer_list<NamedChoices> namedChoices;

    Joined<Method> methods;
    std::span<const Function> functions;
    Joined<ResourceString> texts;
    std::span<const ResourceData> documents;
    std::span<const ResponseText> responseTexts;
    // How the printed documentation begins. Places to fill: name of the device type, date, name, version,
    // its date, kind of device, heading, picture.
    std::string_view documentation;
    DeviceState deviceState;

    // The output follows the measured value again; the last command decides.
    std::initializer_list<Request> endOfFixedCurrent;

    std::initializer_list<DWORD> trimmedTexts;   // lose their trailing blanks after an upload
    std::initializer_list<Ids> refreshedFloats;  // set again when the decimals change

    // Where the libraries behave differently
    bool transfersReadIdentity;   // a transfer first reads command 0 and needs a device id
    bool downloadAsksUser;        // while the online parameterization is open
    bool itemAnswersFromWorker;   // else from the DTM thread
    bool floatsFollowEveryWrite;  // refreshedFloats after every write of a page, not only of decimals
    bool pagesInTabOrder;         // of the frame, else keys reach them only through the control
    std::initializer_list<BYTE> repeatingPages;  // read their values again at each showing
};

}  // namespace tables
