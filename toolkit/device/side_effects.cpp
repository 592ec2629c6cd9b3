#include "toolkit/include/DeviceSideEffects.h"

#include "toolkit/device/DeviceRules.h"
#include "toolkit/include/EDD/EDD_Functions.h"
#include "toolkit/include/PageMessages.h"
#include "toolkit/include/interfaces/UserInterfaces.h"
#include "toolkit/include/qoFDT_Text.h"
#include "toolkit/include/qoFDT_ValueLists.h"
#include "toolkit/include/qoFDT_Variant.h"

using namespace tables;

namespace {

// Without display value the parameter keeps its stored one.
void Run(const SideEffect& row, IqoFdtParameterHandler4* handler) {
    CComVariant told, stored;
    CComBSTR trimmed;
    switch (row.effect) {
        case Effect::TrimText:
            told = GetOnlineValue(handler, row.target);
            if (told.vt == VT_BSTR && SUCCEEDED(TrimTrailingBlanks(told.bstrVal, &trimmed)))
                SetOnlineValueString(handler, trimmed, row.target);
            break;
        case Effect::StoreDisplayValue:
            told = GetOnlineValue(handler, row.target);
            if (told.vt != VT_EMPTY) handler->SetParameterValue(CFdtVariant(row.target), told);
            break;
        case Effect::Copy:
            if (SUCCEEDED(handler->GetParameterValue(CFdtVariant(row.source), &stored)) &&
                stored.vt != VT_EMPTY)
                SetBothValues(handler, stored, row.target);
            break;
        case Effect::CopyStored:
            if (SUCCEEDED(handler->GetParameterValue(CFdtVariant(row.source), &stored)) &&
                stored.vt != VT_EMPTY)
                handler->SetParameterValue(CFdtVariant(row.target), stored);
            break;
        case Effect::CopyShown:
            told = GetOnlineValue(handler, row.source);
            if (told.vt == VT_R4) SetOnlineValueFloat(handler, told.fltVal, row.target);
            break;
        case Effect::Clear:
            SetBothValues(handler, LONG{0}, row.target);
            break;
        case Effect::Run:
            row.run(handler);
            break;
    }
}

}  // namespace

bool Concerns(const SideEffect& row, const DeviceDescription& device, DWORD id, Variants variant) {
    if (row.parameter == id) return true;
    if (row.moment != ACTION_AFTER_READ && row.moment != ACTION_AFTER_WRITE) return false;
    const Service service = row.moment == ACTION_AFTER_READ ? Read : Write;
    const Command* command = device.AddressOf(id, service, variant).command;
    return command && command->trigger == row.parameter;
}

void RunSideEffects(const DeviceDescription& device, IqoFdtParameterHandler4* handler, DWORD id,
                    ParamActionKind moment) {
    const DataSetView view = ViewDataSet(device, handler);
    for (const SideEffect& row : device.Tables().sideEffects) {
        if (row.moment == moment && Concerns(row, device, id, view.variant) && Applies(row.when, view, false))
            Run(row, handler);
    }
}

void RefreshFloatParameters(const DeviceTables& tables, IqoFdtParameterHandler4* handler, bool online) {
    const CComQIPtr<IqoFdtActiveXContainer> pages(handler);
    ForEachId(tables.refreshedFloats, [&](DWORD id) {
        if (!online) {  // shown once more, not entered: it may be nobody's
            CComVariant stored, shown;
            if (pages && SUCCEEDED(handler->GetParameterValue(CFdtVariant(id), &stored)) &&
                stored.vt != VT_EMPTY && SUCCEEDED(PackVariantPair(CFdtVariant(id), stored, &shown)))
                pages->FireActiveXMessage(CFdtVariant(DWORD{AXM_VALUE_CHANGED}), shown);
        } else if (GetOnlineValue(handler, id).vt != VT_EMPTY) {  // else pages show the stored value
            SetOnlineValueFloat(handler, GetOnlineValueFloat(handler, id), id);
        }
    });
}
