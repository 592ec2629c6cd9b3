// Reading and writing items of the device for the frame.

#include "toolkit/device/DeviceRequests.h"
#include "toolkit/device/DeviceRules.h"
#include "toolkit/documents/DataItems.h"
#include "toolkit/documents/qoFDT_DataAccessImpl.h"
#include "toolkit/dtm/FdtMethod.h"
#include "toolkit/include/DeviceCommand.h"
#include "toolkit/include/DeviceDescription.h"
#include "toolkit/include/DtmProfile.h"
#include "toolkit/include/Measured.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/qoFDT_Variant.h"
#include "toolkit/include/qoFDT_VariantConversion.h"
#include "toolkit/parameters/IncomingValues.h"
#include "toolkit/thread/Workers.h"
#include "toolkit/values/qoFDT_Records.h"

using DataAccess = CqoFDT_DataAccessImpl;

HRESULT DataAccess::CancelRequest(BSTR invokeId, VARIANT_BOOL* result) {
    constexpr DtmStates kAllowed = StatesOf({dsCOMMUNICATIONSET, dsGOINGONLINE, dsONLINE});
    return FdtMethod(*this, result, {E_INVALIDARG, kAllowed, 2}, [&] {
        return SysStringLen(invokeId) ? SendThreadEvent(ETM_DEVDATA_CANCEL, CComVariant(invokeId)) : S_FALSE;
    });
}

HRESULT DataAccess::ReadRequest(BSTR invokeId, BSTR itemSelection) {
    return PostRequest(ETM_DEVDATA_READ, invokeId, itemSelection);
}

HRESULT DataAccess::WriteRequest(BSTR invokeId, BSTR itemList) {
    return PostRequest(ETM_DEVDATA_WRITE, invokeId, itemList);
}

HRESULT DataAccess::PostRequest(DWORD code, BSTR invokeId, BSTR items) {
    if (!SysStringLen(invokeId) || !SysStringLen(items) || !MayChange() || State() < dsCOMMUNICATIONSET)
        return S_FALSE;
    const CComPtr<IUnknown> alive(GetControllingUnknown());
    return FromFrame([&] {
        if (!LoadXMLDocument(items)) return S_FALSE;  // once accepted, a request has its answer
        SqoFDT_InstanceDataRequest request;
        request.m_bsInvokeId = CComBSTR(ViewOf(invokeId));
        request.m_bsItemList = CComBSTR(ViewOf(items));
        const auto holds = Neighbour<IDtmOnlineHold>();
        if (!holds || FAILED(holds->HoldOnline())) return S_FALSE;
        // Once the request is on its way, its end releases the device.
        bool posted = false;
        const ScopeExit release([&] {
            if (!posted) holds->ReleaseOnline();
        });
        if (!BringOnline() || State() < dsCOMMUNICATIONSET) return S_FALSE;
        CComVariant packed;
        if (!request.ToVariant(&packed)) return E_FAIL;
        const HRESULT result = SendThreadEvent(code, packed);
        posted = SUCCEEDED(result);
        return result;
    });
}

// --- Called by the DTM thread ---------------------------------------------------------------------------

HRESULT DataAccess::ProcessRequest(const VARIANT& packed, const char16_t* query, DeviceItemWork work,
                                   const ItemAnswer& answer) {
    const CComPtr<IUnknown> alive(GetControllingUnknown());
    const ScopeExit release([&] {
        if (const auto holds = Neighbour<IDtmOnlineHold>()) holds->ReleaseOnline();
    });
    return Guarded([&] {
        SqoFDT_InstanceDataRequest request;
        CComBSTR document;
        // Also when the frame has taken its channel back meanwhile: nothing is connected then.
        if (State() < dsCONFIGURED || !request.FromVariant(packed) || !request.m_bsItemList.Length())
            return S_FALSE;
        const bool connected = WaitForCheck();
        const ItemWork workOnDevice = [&](IXMLDOMNode* requested, Item& item) {
            return (this->*work)(requested, connected && State() == dsONLINE, item);
        };
        const HRESULT result = AnswerItems(request.m_bsItemList, query, workOnDevice, &document);
        const CComQIPtr<IDtmSingleDeviceDataAccessEvents> frame(Frame());
        return result == S_OK && frame ? answer(frame, request.m_bsInvokeId, document) : result;
    });
}

HRESULT DataAccess::ProcessReadRequest(VARIANT request) {
    return ProcessRequest(
        request, kSelections, &DataAccess::ReadDeviceItem, [this](auto* frame, BSTR invokeId, BSTR items) {
            if (!Profile().device().Tables().itemAnswersFromWorker)
                return frame->OnReadResponse(invokeId, items);
            return ExecuteWorkerThread(Frame(), GetControllingUnknown(),
                                       std::make_unique<COnItemReadResponseWorker>(invokeId, items));
        });
}

HRESULT DataAccess::ProcessWriteRequest(VARIANT request) {
    return ProcessRequest(
        request, kItems, &DataAccess::WriteDeviceItem,
        [](auto* frame, BSTR invokeId, BSTR items) { return frame->OnWriteResponse(invokeId, items); });
}

// Asks it for what decides on that: the data set may lack a module that is plugged in now.
bool DataAccess::IsInDevice(DWORD id) {
    const DeviceDescription& device = Profile().device();
    DataSetView view = ViewDataSet(device, &ParameterHandler());
    view.number = [&, told = std::move(view.number)](DWORD decisive, bool shown) {
        const auto commands = Neighbour<IDtmCommands>();
        CComVariant value;
        const bool isAnswered =
            shown && commands &&
            SUCCEEDED(commands->ExchangeWithDevice(decisive, IDtmCommands::Fetch, nullptr, &value));
        return isAnswered ? WholeNumberOf(value) : told(decisive, shown);
    };
    return IsAvailable(device.Tables(), id, view, true).value_or(true);
}

bool DataAccess::ReadDeviceItem(IXMLDOMNode* requested, bool connected, Item& item) {
    ParInfo info;
    const bool readable = FindParameter(requested, &info) && info.m_dwStatus & PS_READABLE && connected &&
                          IsInDevice(info.m_dwId);
    if (!connected) {
        item.good = false;
        item.content = kNoConnection;
    } else {
        item.good = !readable || !(info.m_dwStatus & PS_INVALID);
        item.content = readable ? ReadFromDevice(info.m_dwId) : kInvalidValue;
    }
    return true;
}

// A number counts in the unit that the device has now.
bool DataAccess::IsValidForDevice(DWORD id, CComVariant value) {
    const DeviceDescription& device = Profile().device();
    const auto info = Neighbour<IqoFdtParameterInfo>();
    const DWORD unit = UnitOf(info, id);
    const bool isTold = CanBeAskedFor(device, unit, ViewDataSet(device, &ParameterHandler()).variant);
    if (isTold && !ReadDevice(GetControllingUnknown(), unit)) return false;
    return ConvertToStoredUnit(device.Tables(), info, id, &value) &&
           IsPossibleValue(&ParameterHandler(), id, value);
}

// No item of this answer has a good quality, not even one that was written.
bool DataAccess::WriteDeviceItem(IXMLDOMNode* requested, bool connected, Item& item) {
    ParInfo info;
    CFdtVariant value;
    CComPtr<IXMLDOMNode> element;
    if (requested->selectSingleNode(CComBSTR(u"fdt:Variant"), &element) != S_OK ||
        value.FromFdtVariantXml(element) != S_OK)
        return false;
    const DeviceDescription& device = Profile().device();
    const tables::Variants variant = ViewDataSet(device, &ParameterHandler()).variant;
    const bool writable = FindParameter(requested, &info) && info.m_dwStatus & PS_WRITABLE &&
                          device.AddressOf(info.m_dwId, tables::Write, variant).command &&
                          SUCCEEDED(ConvertIncoming(value, info.m_vtDataType, &value)) && connected &&
                          IsValidForDevice(info.m_dwId, value) && IsInDevice(info.m_dwId);
    item.good = false;
    if (!connected) {
        item.content = kNoConnection;
        return true;
    }
    VARIANT_BOOL written = VARIANT_FALSE;
    if (writable) ParameterHandler().BlockingWriteDeviceParameter(CComVariant(info.m_dwId), value, &written);
    item.content = written ? ReadFromDevice(info.m_dwId) : kInvalidValue;
    return true;
}

// The value that the device answers, or an error.
std::u16string DataAccess::ReadFromDevice(DWORD id) {
    VARIANT_BOOL answered = VARIANT_FALSE;
    ParameterHandler().BlockingReadDeviceParameter(CComVariant(id), &answered);
    if (!answered) return kInvalidValue;
    const tables::DeviceState& state = Profile().device().Tables().deviceState;
    ParInfo info;
    ParameterHandler().GetParamAttributes(id == state.item ? state.status : id, PA_DISPLAY_VALUE, &info);
    if (id != state.item) return ItemContent(info.m_vDisplayValue);
    const LONG status = WholeNumberOf(info.m_vDisplayValue);
    if (status < 0) return kInvalidValue;
    BYTE shown = 0;
    for (const tables::DeviceState::Bit& bit : state.bits)
        if (status & bit.status) shown |= bit.state;
    return ItemContent(CComVariant(shown));
}
