// What happens when a value changes, and how the open pages learn of it.

#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/interfaces/UserInterfaces.h"
#include "toolkit/include/qoFDT_Text.h"
#include "toolkit/include/qoFDT_ValueLists.h"
#include "toolkit/include/qoFDT_Variant.h"
#include "toolkit/include/qoFDT_VariantConversion.h"
#include "toolkit/parameters/qoFDT_ParameterHandlerImpl.h"
#include "toolkit/values/qoFDT_TypeNames.h"

HRESULT CqoFDT_ParameterHandlerImpl::SetParameterValue(VARIANT id, VARIANT value) {
    return ForParameter(id, [&](DWORD number) {
        DelaySaveRequests(true);  // one change is one save, whatever follows from it
        const ScopeExit endDelay([&] { DelaySaveRequests(false); });
        SetDelayRelCheck(true);
        const ScopeExit runRelations([&] { SetDelayRelCheck(false); });
        const HRESULT result = OnParameterChanged(number, value, 1);
        return FAILED(result) ? result : S_OK;
    });
}

HRESULT CqoFDT_ParameterHandlerImpl::SetParameterValueChecked(DWORD id, const VARIANT& value,
                                                              DWORD userChange) {
    if (id == NO_PARAMETER) return E_INVALIDARG;
    ParInfo before;
    HRESULT result = m_parameters.GetParamAttributes(
        id, PA_KIND | PA_NAME | PA_DATA_TYPE | PA_VALUE | PA_STATUS | PA_DATA_SET, &before);
    if (FAILED(result)) return result;
    CComVariant converted;
    result = FdtVariantChangeType(&converted, &value, before.m_vtDataType);
    if (FAILED(result)) return result;
    if (before.m_dwStatus & PS_NOT_TOLD) ChangeNotTold(id, false);
    if (VariantValuesEqual(converted, before.m_vValue))
        return UpdateValueAndNotify(AXM_VALUE_CHANGED, id, converted);

    StoreChangedValue(id, before, converted, userChange != 0);
    result = PerformGeneralRelationActions(id, 3, EVALUATE_STORED);
    return FAILED(result) ? result : S_OK;
}

void CqoFDT_ParameterHandlerImpl::MarkNotTold(DWORD id) {
    const ParInfo* own = m_parameters.Find(id);
    if (own && !(own->m_dwStatus & PS_NOT_TOLD)) ChangeNotTold(id, true);
}

// The mark belongs to the value: other DTMs of the device hear of it, and it is stored.
void CqoFDT_ParameterHandlerImpl::ChangeNotTold(DWORD id, bool isMarked) {
    ChangeStatus(id, PS_NOT_TOLD, isMarked ? DWORD{PS_NOT_TOLD} : 0);
    if (m_takesNews) return;
    ChangeStatus(id, 0, PS_CHANGED);
    MarkDataSetModified();
}

// A failing action or notice does not undo the change, and the frame must be able to save in any case.
void CqoFDT_ParameterHandlerImpl::StoreChangedValue(DWORD id, const ParInfo& before, const VARIANT& value,
                                                    bool userChange) {
    const bool isStored = before.m_bDataSet;
    if (isStored) {
        AuditParameterChange(before, value);
        DelaySaveRequests(true);
    }
    const ScopeExit endDelay([&] {
        if (isStored) DelaySaveRequests(false);
    });
    RunParamAction(id, ACTION_BEFORE_SET);
    m_parameters.SetParamValue(id, value);
    SetParameterStatus(id, PS_INVALID);
    if (before.m_dwKind == 1) SetDataSetState(DATASET_VALID_MODIFIED);
    RunParamAction(id, ACTION_AFTER_SET);
    UpdateValueAndNotify(AXM_VALUE_CHANGED, id, value);
    if (userChange && !m_takesNews) {
        ChangeStatus(id, 0, PS_CHANGED);
        if (isStored) MarkDataSetModified();
    }
}

void CqoFDT_ParameterHandlerImpl::AuditParameterChange(const ParInfo& before, const VARIANT& value) {
    CComBSTR typeName, label, oldText, newText;
    VarTypeToString(value.vt, &typeName);
    FormatBstr(&label, u"%s (%s)", BSTR(before.m_bsName), BSTR(typeName));
    if (before.m_vValue->vt == VT_EMPTY)
        oldText = u"Not Initialized";
    else
        VariantToString(before.m_vValue.Get(), &oldText);
    VariantToString(&value, &newText);
    AddAuditEvent(label, oldText, newText);
}

HRESULT CqoFDT_ParameterHandlerImpl::SetDisplayValue(DWORD id, const VARIANT& value) {
    if (id == NO_PARAMETER) return E_INVALIDARG;
    ParInfo info;
    HRESULT result = m_parameters.GetParamAttributes(id, PA_DATA_TYPE, &info);
    if (FAILED(result)) return result;
    CComVariant converted;
    result = FdtVariantChangeType(&converted, &value, info.m_vtDataType);
    if (FAILED(result)) return result;
    info.m_vDisplayValue = converted;
    result = m_parameters.SetParamAttributes(id, PA_DISPLAY_VALUE, info);
    if (SUCCEEDED(result)) result = UpdateValueAndNotify(AXM_DISPLAY_VALUE_CHANGED, id, converted);
    if (SUCCEEDED(result)) result = PerformGeneralRelationActions(id, 3, EVALUATE_DISPLAY);
    return FAILED(result) ? result : S_OK;
}

HRESULT CqoFDT_ParameterHandlerImpl::SetDataSetState(USHORT state) {
    if (state != m_dataSetState && !m_takesNews) MarkDataSetModified();
    m_dataSetState = state;
    SendActiveXMessage(AXM_DATA_SET_STATE, CComVariant(state));
    return S_OK;
}

// --- Notices --------------------------------------------------------------------------------------------

HRESULT CqoFDT_ParameterHandlerImpl::SendActiveXMessage(DWORD message, const VARIANT& data) {
    const auto pages = Neighbour<IqoFdtActiveXContainer>();
    return pages ? pages->FireActiveXMessage(CFdtVariant(message), data) : S_OK;
}

HRESULT CqoFDT_ParameterHandlerImpl::SendActiveXParamMessage(DWORD message, const VARIANT& id,
                                                             const VARIANT& value) {
    CComVariant pair;
    const HRESULT result = PackVariantPair(id, value, &pair);
    return SUCCEEDED(result) ? SendActiveXMessage(message, pair) : result;
}

HRESULT CqoFDT_ParameterHandlerImpl::UpdateValueAndNotify(DWORD message, DWORD id, const VARIANT& value) {
    const CFdtVariant key(id);
    std::vector<CComVariant> partners;
    for (const auto& [parameter, partner] : m_partners) {
        if (parameter == key) partners.push_back(partner);
    }
    HRESULT result = SendActiveXParamMessage(message, key, value);
    for (const CComVariant& partner : partners) {
        const HRESULT sent = SendActiveXParamMessage(message, partner, value);
        if (FAILED(sent)) result = sent;
    }
    return result;
}

HRESULT CqoFDT_ParameterHandlerImpl::PutAttributeAndNotify(DWORD id, const VARIANT& value,
                                                           DWORD evaluationMode) {
    HRESULT result = S_OK;
    if (evaluationMode & EVALUATE_STORED) result = UpdateValueAndNotify(AXM_VALUE_CHANGED, id, value);
    if (evaluationMode & EVALUATE_DISPLAY)
        result = UpdateValueAndNotify(AXM_DISPLAY_VALUE_CHANGED, id, value);
    return result;
}

void CqoFDT_ParameterHandlerImpl::ShowProgressPercentValue(LONG done, LONG total, BSTR text) {
    if (done == 0 || total <= 0) {
        ShowProgress(text, 0, false);
        return;
    }
    const auto percent = static_cast<SHORT>(LONGLONG{done} * 100 / total);
    if (percent <= m_nextPercent) return;
    m_nextPercent += 5;
    if (!m_transferCancelled) ShowProgress(text, percent, true);
}
