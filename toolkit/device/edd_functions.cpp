#include "toolkit/include/EDD/EDD_Functions.h"

#include "platform/window/dialog.h"
#include "toolkit/include/DeviceTables.h"
#include "toolkit/include/DeviceWork.h"
#include "toolkit/include/DtmEvents.h"
#include "toolkit/include/PageMessages.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/ToolkitMessages.h"
#include "toolkit/include/interfaces/Communication.h"
#include "toolkit/include/interfaces/Dtm.h"
#include "toolkit/include/interfaces/UserInterfaces.h"
#include "toolkit/include/qoFDT_ValueLists.h"
#include "toolkit/include/qoFDT_Variant.h"
#include "toolkit/include/qoFDT_VariantConversion.h"
#include "toolkit/parameters/qoFDT_ParameterHandlerImpl.h"
#include "toolkit/values/qoFDT_Records.h"

namespace {

HRESULT SetParamValue(IqoFdtParameterHandler4* handler, const CComVariant& value, DWORD id) {
    return handler ? handler->SetParameterValue(CFdtVariant(id), value) : E_POINTER;
}

// False when there is none, or none of this type.
bool GetStored(IqoFdtParameterHandler4* handler, DWORD id, VARTYPE type, CComVariant* value) {
    return handler && SUCCEEDED(handler->GetParameterValue(CFdtVariant(id), value->Out())) &&
           SUCCEEDED(FdtVariantChangeType(value, value, type));
}

// Until the device has told the value, pages show the stored one.
bool GetShown(IqoFdtParameterHandler4* handler, DWORD id, VARTYPE type, CComVariant* value) {
    *value = GetOnlineValue(handler, id);
    if (value->vt == VT_EMPTY) return GetStored(handler, id, type, value);
    return handler && SUCCEEDED(FdtVariantChangeType(value, value, type));
}

HRESULT SetOnlineValue(IqoFdtParameterHandler4* handler, CComVariant value, DWORD id) {
    const CComQIPtr<IqoFdtParameterInfo> info(handler);
    if (!info) return E_POINTER;
    const CFdtVariant key(id);
    CComVariant type;
    HRESULT result = info->GetParameterAttribute(key, CFdtVariant(DWORD{PA_DATA_TYPE}), &type);
    // An empty text is no number here: the user has not typed one yet.
    if (SUCCEEDED(result)) {
        result = type.uiVal & VT_ARRAY ? FdtVariantChangeType(&value, &value, type.uiVal)
                                       : value.ChangeType(type.uiVal);
    }
    if (SUCCEEDED(result))
        result = info->PutParameterAttribute(key, CFdtVariant(DWORD{PA_DISPLAY_VALUE}), value);
    if (FAILED(result)) return result;

    const CComQIPtr<IqoFdtActiveXContainer> pages(handler);
    if (!pages) return E_POINTER;
    CComVariant change;
    result = PackVariantPair(key, value, &change);
    if (SUCCEEDED(result))
        result = pages->FireActiveXMessage(CComVariant(LONG{AXM_DISPLAY_VALUE_CHANGED}), change);
    return FAILED(result) ? result : S_OK;
}

LONG AskUser(IqoFdtParameterHandler4* handler, const CComBSTR& text, UINT style) {
    const CComQIPtr<IqoFdtActiveXContainer> container(handler);
    LONG answer = 0;
    if (container) container->UserMessage(text, CComBSTR(u""), CComVariant(style), &answer);
    return answer;
}

}  // namespace

// --- Stored values --------------------------------------------------------------------------------------

HRESULT SetParamValueFloat(IqoFdtParameterHandler4* handler, float value, DWORD id) {
    return SetParamValue(handler, CComVariant(value), id);
}

HRESULT SetParamValueInt(IqoFdtParameterHandler4* handler, LONG value, DWORD id) {
    return SetParamValue(handler, CComVariant(value), id);
}

HRESULT SetParamValueString(IqoFdtParameterHandler4* handler, const OLECHAR* value, DWORD id) {
    return SetParamValue(handler, CComVariant(value), id);
}

float GetParamValueFloat(IqoFdtParameterHandler4* handler, DWORD id) {
    CComVariant value;
    return GetStored(handler, id, VT_R4, &value) ? value.fltVal : 0;
}

LONG GetParamValueInt(IqoFdtParameterHandler4* handler, DWORD id) {
    CComVariant value;
    return GetStored(handler, id, VT_I4, &value) ? value.lVal : -1;
}

CComBSTR GetParamValueString(IqoFdtParameterHandler4* handler, DWORD id) {
    CComVariant value;
    return GetStored(handler, id, VT_BSTR, &value) ? CComBSTR(ViewOf(value.bstrVal)) : CComBSTR();
}

HRESULT ReadParamByte(IUnknown* dtm, DWORD id, BYTE* value) {
    const CComQIPtr<IqoFdtParameterHandler4> handler(dtm);
    if (!handler) return E_UNEXPECTED;
    CComVariant stored;
    const HRESULT result = handler->GetParameterValue(CFdtVariant(id), &stored);
    return SUCCEEDED(result) ? GetVariantByte(stored, value) : result;
}

HRESULT WriteParamLong(IUnknown* dtm, DWORD id, LONG value) {
    const CComQIPtr<IqoFdtParameterHandler4> handler(dtm);
    return handler ? SetParamValueInt(handler, value, id) : E_UNEXPECTED;
}

HRESULT GetVariantByte(const VARIANT& source, BYTE* value) {
    if (!value) return E_POINTER;
    CComVariant converted;
    const HRESULT result = FdtVariantChangeType(&converted, &source, VT_UI1);
    if (SUCCEEDED(result)) *value = converted.bVal;
    return result;
}

// --- Display values -------------------------------------------------------------------------------------

HRESULT SetOnlineValueFloat(IqoFdtParameterHandler4* handler, float value, DWORD id) {
    return SetOnlineValue(handler, CComVariant(value), id);
}

HRESULT SetOnlineValueInt(IqoFdtParameterHandler4* handler, LONG value, DWORD id) {
    return SetOnlineValue(handler, CComVariant(value), id);
}

HRESULT SetOnlineValueString(IqoFdtParameterHandler4* handler, const OLECHAR* value, DWORD id) {
    return SetOnlineValue(handler, CComVariant(value), id);
}

HRESULT SetBothValues(IqoFdtParameterHandler4* handler, const CComVariant& value, DWORD id) {
    const HRESULT stored = SetParamValue(handler, value, id);
    const HRESULT shown = SetOnlineValue(handler, value, id);
    return FAILED(stored) ? stored : shown;
}

CComVariant GetOnlineValue(IqoFdtParameterHandler4* handler, DWORD id) {
    const CComQIPtr<IqoFdtParameterInfo> info(handler);
    CComVariant value;
    if (info) info->GetParameterAttribute(CFdtVariant(id), CFdtVariant(DWORD{PA_DISPLAY_VALUE}), &value);
    return value;
}

float GetOnlineValueFloat(IqoFdtParameterHandler4* handler, DWORD id) {
    CComVariant value;
    return GetShown(handler, id, VT_R4, &value) ? value.fltVal : 0;
}

LONG GetOnlineValueInt(IqoFdtParameterHandler4* handler, DWORD id) {
    CComVariant value;
    return GetShown(handler, id, VT_I4, &value) ? value.lVal : -1;
}

CComBSTR GetOnlineValueString(IqoFdtParameterHandler4* handler, DWORD id) {
    CComVariant value;
    return GetShown(handler, id, VT_BSTR, &value) ? CComBSTR(ViewOf(value.bstrVal)) : CComBSTR();
}

CComBSTR GetDecimalFormat(IqoFdtParameterHandler4* handler, DWORD decimalsId, bool online) {
    const LONG decimals =
        online ? GetOnlineValueInt(handler, decimalsId) : GetParamValueInt(handler, decimalsId);
    const bool usable = decimals >= 0 && decimals <= tables::kMostDecimals;
    return CComBSTR(FormatText(u"%%.%df", usable ? decimals : 3));
}

HRESULT GetParameterUnitText(IqoFdtParameterHandler4* handler, DWORD id, bool online, BSTR* text) {
    if (!text) return E_POINTER;
    *text = nullptr;
    const CComQIPtr<IqoFdtParameterInfo> info(handler);
    if (!info) return E_NOINTERFACE;
    const auto read = [&](DWORD parameter, DWORD attribute, CComVariant* value) {
        return info->GetParameterAttribute(CFdtVariant(parameter), CFdtVariant(attribute), value->Out());
    };
    CComVariant unit;
    HRESULT result = read(id, PA_UNIT, &unit);
    if (FAILED(result)) return result;
    if (unit.vt == VT_EMPTY || (unit.vt == VT_BSTR && SysStringLen(unit.bstrVal) == 0)) return S_FALSE;
    if (unit.vt == VT_BSTR) return GetVariantBstrCopy(unit, text);
    if (unit.vt != VT_UI4) return S_OK;

    const DWORD unitId = unit.ulVal;
    CComVariant code, type, names;
    result = online ? read(unitId, PA_DISPLAY_VALUE, &code) : S_OK;
    if (SUCCEEDED(result) && code.vt == VT_EMPTY) result = read(unitId, PA_VALUE, &code);
    if (SUCCEEDED(result)) result = read(unitId, PA_VALUE_TYPE, &type);
    if (SUCCEEDED(result) && type.uiVal == VALTYPE_ENUMERATION) {
        result = read(unitId, PA_ENUM_RANGE, &names);
        CComVariant number;
        LONG index = 0;
        if (SUCCEEDED(result) && SUCCEEDED(FdtVariantChangeType(&number, &code, VT_I4)) &&
            FindEnumEntryByValue(names, number.lVal, &index, text))
            return S_OK;
    }
    if (SUCCEEDED(result)) result = FdtVariantChangeType(&code, &code, VT_BSTR);
    return SUCCEEDED(result) ? GetVariantBstrCopy(code, text) : result;
}

// --- The user -------------------------------------------------------------------------------------------

HRESULT ShowUserMessageBox(IqoFdtParameterHandler4* handler, UINT text) {
    if (!CComQIPtr<IqoFdtActiveXContainer>(handler)) return E_POINTER;
    AskUser(handler, LoadUserMessage(handler, text), MB_ICONINFORMATION);
    return S_OK;
}

LONG ShowUserMessage(IqoFdtParameterHandler4* handler, UINT text) {
    return ShowUserMessageText(handler, LoadUserMessage(handler, text));
}

LONG ShowUserMessageText(IqoFdtParameterHandler4* handler, const CComBSTR& text) {
    return AskUser(handler, text, MB_OK);
}

HRESULT ShowProgressCountdown(IqoFdtParameterHandler4* handler, LONG seconds, UINT text) {
    const CComQIPtr<IqoFdtDtmEvents> events(handler);
    if (!events) return E_FAIL;
    SqoFDT_ProgressMsgInfo progress;
    progress.m_bsText = LoadUserMessage(handler, text);
    const auto send = [&](LONG percent, SHORT mode) {
        progress.m_nPercent = percent;
        progress.m_nMode = mode;
        CComVariant record;
        if (progress.ToVariant(&record)) events->OnDtmEvent(CComVariant(EVENT_PROGRESS), record);
    };
    const ScopeExit end([&] { send(0, 0); });
    for (LONG second = 0; second < seconds; ++second) {
        send(100 * second / seconds, -1);
        Pause(1000);
    }
    return S_OK;
}
