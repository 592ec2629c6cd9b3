#pragma once

// The functions that a DTM offers to the user, and the documents in which the frame hears of them and calls
// them.

#include <functional>
#include <optional>
#include <string>

#include "platform/platform.h"

enum class FunctionType : LONG {
    WithoutWindow = 1,
    WithWindow = 2,
    Standard = 3,
    Document = 4,
    GroupBegin = 5,
    GroupEnd = 6,
    StandardGroupBegin = 7,
    StandardGroupEnd = 8,
    Separator = 9,
};

enum FunctionStatus : BYTE {
    FUNCTION_ENABLED = 0x01,
    FUNCTION_HIDDEN = 0x02,
    FUNCTION_TOGGLE = 0x04,
    FUNCTION_CHECKED = 0x08,
    FUNCTION_WITHOUT_LOCK = 0x10,  // runs without the data set's lock
};

// One entry of the menu. Texts are UTF-8, and defaults: a translation replaces them.
struct FunctionRecord {
    FunctionType type = FunctionType::WithWindow;
    LONG applicationId = 0;  // FDT's number of a standard function
    LONG id = 0;
    std::string name, label, help, iconName;
    BYTE status = FUNCTION_ENABLED;
    DWORD userLevel = 1;                 // listed from this level on
    DWORD operationPhases = 0xFFFFFFFF;  // listed when these hold the current phase
    bool concealed = false;
    std::optional<CLSID> classId;
    std::function<HRESULT()> handler;  // of functions that the frame invokes
    std::string progId;                // of the user interface
    bool printable = false;
    bool resizable = true;
    std::string documentFile, programName, mimeType;
};

struct FunctionTexts {
    CComBSTR name, label, help;
};

// The entry's element. E_FAIL for an application id that FDT does not know.
HRESULT GetFuncListEntryString(const FunctionRecord& record, const FunctionTexts& texts,
                               const CComBSTR& documentFolder, std::u16string* element);

CComBSTR CreateFunctionCallDoc(LONG functionId);

// The bit of a phase by its name in FDT documents; nothing for an unknown one.
std::optional<DWORD> OperationPhaseFromText(std::u16string_view name);
