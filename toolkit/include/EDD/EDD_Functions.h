#pragma once

// What the code of a device (methods, rules, pages) works with: parameters by their id, messages to the user,
// pauses. The first argument is always the DTM object's parameter handler; all run on its thread, and those
// that ask the device or the user let everything in while they wait.
//
// Stored value: the one of the data set. Display value: what pages show and the device answered.
//
// Beside them: FormatBstr (qoFDT_Text.h), AppendVariantToArray and PackVariantPair (qoFDT_ValueLists.h),
// LoadUserMessage (ToolkitMessages.h) and Pause (DeviceWork.h).

#include "platform/platform.h"
#include "toolkit/include/interfaces/Parameters.h"

// --- Stored values --------------------------------------------------------------------------------------

// Set with checks, relations and notices. E_POINTER without a handler.
HRESULT SetParamValueFloat(IqoFdtParameterHandler4* handler, float value, DWORD id);
HRESULT SetParamValueInt(IqoFdtParameterHandler4* handler, LONG value, DWORD id);
HRESULT SetParamValueString(IqoFdtParameterHandler4* handler, const OLECHAR* value, DWORD id);

// Converted to the type asked for; 0, -1 or null when the value cannot be had.
float GetParamValueFloat(IqoFdtParameterHandler4* handler, DWORD id);
LONG GetParamValueInt(IqoFdtParameterHandler4* handler, DWORD id);
CComBSTR GetParamValueString(IqoFdtParameterHandler4* handler, DWORD id);

// For any interface of the DTM object; E_UNEXPECTED when it has no parameter handler. A value that is no byte
// leaves `value` as it was.
HRESULT ReadParamByte(IUnknown* dtm, DWORD id, BYTE* value);
HRESULT WriteParamLong(IUnknown* dtm, DWORD id, LONG value);
HRESULT GetVariantByte(const VARIANT& source, BYTE* value);

// --- Display values -------------------------------------------------------------------------------------

// Converted to the parameter's type and told to the open pages.
HRESULT SetOnlineValueFloat(IqoFdtParameterHandler4* handler, float value, DWORD id);
HRESULT SetOnlineValueInt(IqoFdtParameterHandler4* handler, LONG value, DWORD id);
HRESULT SetOnlineValueString(IqoFdtParameterHandler4* handler, const OLECHAR* value, DWORD id);

// Stored value and display value.
HRESULT SetBothValues(IqoFdtParameterHandler4* handler, const CComVariant& value, DWORD id);

// VT_EMPTY while the parameter has none.
CComVariant GetOnlineValue(IqoFdtParameterHandler4* handler, DWORD id);
// As above. While there is no display value, pages show the stored one, and so do these.
float GetOnlineValueFloat(IqoFdtParameterHandler4* handler, DWORD id);
LONG GetOnlineValueInt(IqoFdtParameterHandler4* handler, DWORD id);
CComBSTR GetOnlineValueString(IqoFdtParameterHandler4* handler, DWORD id);

// The printf format for numbers with as many decimals as the parameter says, "%.3f" when it does not.
CComBSTR GetDecimalFormat(IqoFdtParameterHandler4* handler, DWORD decimalsId, bool online);

// What stands behind the parameter's value: a fixed text, or the name of the unit that another parameter
// says (online: shows). S_FALSE and null when it has none.
HRESULT GetParameterUnitText(IqoFdtParameterHandler4* handler, DWORD id, bool online, BSTR* text);

// --- The user -------------------------------------------------------------------------------------------

// `text` is a text of the string table. Each returns when the user has answered.
HRESULT ShowUserMessageBox(IqoFdtParameterHandler4* handler, UINT text);  // as information
LONG ShowUserMessage(IqoFdtParameterHandler4* handler, UINT text);        // the answer; 0: nobody was asked
LONG ShowUserMessageText(IqoFdtParameterHandler4* handler, const CComBSTR& text);

// Shows the text with growing progress for so many seconds.
HRESULT ShowProgressCountdown(IqoFdtParameterHandler4* handler, LONG seconds, UINT text);
