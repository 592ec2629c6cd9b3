// Is the connected device the one that the data set describes? Asked once the DTM is online.

#include "platform/window/dialog.h"
#include "toolkit/communication/qoFDT_GenericCommClientImpl.h"
#include "toolkit/include/DeviceWork.h"
#include "toolkit/include/DtmProfile.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/TextIds.h"
#include "toolkit/include/ToolkitMessages.h"
#include "toolkit/include/interfaces/Parameters.h"
#include "toolkit/include/interfaces/UserInterfaces.h"
#include "toolkit/include/qoFDT_ValueLists.h"
#include "toolkit/include/qoFDT_Variant.h"
#include "toolkit/include/qoFDT_VariantConversion.h"
#include "toolkit/parameters/ParamCollection.h"

using Client = CqoFDT_GenericCommClientImpl;

namespace {

constexpr DWORD kWaitForOther = 30000;  // ms

// An attribute as text; false when there is none.
bool ReadText(IqoFdtParameterInfo* info, const VARIANT& id, DWORD attribute, CComVariant* text) {
    CComVariant value;
    return SUCCEEDED(info->GetParameterAttribute(id, CComVariant(attribute), &value)) &&
           SUCCEEDED(FdtVariantChangeType(text, &value, VT_BSTR));
}

}  // namespace

HRESULT Client::VerifyDevice(VARIANT_BOOL* passed) {
    if (!passed) return E_INVALIDARG;
    *passed = VARIANT_FALSE;
    const HRESULT result = Guarded([&] { return DoDeviceVerification(); });
    SetEvent(m_hVerified);
    if (result == S_OK) *passed = VARIANT_TRUE;
    return result;
}

HRESULT Client::GetDeviceVerificationStatus(VARIANT* status, VARIANT_BOOL* success) {
    if (!success || !status) return E_INVALIDARG;
    if (FAILED(VariantClear(status))) return E_FAIL;
    status->vt = VT_UI4;
    status->ulVal = m_eDeviceVerificationStatus;
    *success = VARIANT_TRUE;
    return S_OK;
}

HRESULT Client::SetDeviceVerificationStatus(VARIANT status, VARIANT_BOOL* success) {
    if (!success || status.vt == VT_EMPTY) return E_INVALIDARG;
    *success = VARIANT_FALSE;
    CComVariant number;
    if (FAILED(FdtVariantChangeType(&number, &status, VT_UI4))) return E_FAIL;
    m_eDeviceVerificationStatus = number.ulVal;
    *success = VARIANT_TRUE;
    return S_OK;
}

HRESULT Client::DoDeviceVerification() {
    if (m_eDeviceVerificationStatus == VERIFICATION_RUNNING) WaitFor(m_hVerified, kWaitForOther);
    if (m_eDeviceVerificationStatus == VERIFICATION_PASSED) return S_OK;
    m_eDeviceVerificationStatus = VERIFICATION_RUNNING;
    ResetEvent(m_hVerified);
    // A check that ends with an exception has judged nothing.
    const ScopeExit ended([&] {
        if (m_eDeviceVerificationStatus == VERIFICATION_RUNNING)
            m_eDeviceVerificationStatus = VERIFICATION_UNKNOWN;
    });
    return VerifyByParameterList();
}

// Compares what the list "DeviceVerification\" of the connected protocol names. Without list nothing is
// wrong.
HRESULT Client::VerifyByParameterList() {
    const auto lists = Neighbour<IqoFDTParamList>();
    m_eDeviceVerificationStatus = VERIFICATION_PASSED;
    if (!lists) return E_NOINTERFACE;
    CComBSTR name(u"DeviceVerification\\");
    CComQIPtr<IqoFdtDirectParameterAccess> device;
    for (const SConnectionEntry& entry : m_connections) {
        if (!entry.IsUp()) continue;
        device = CComQIPtr<IqoFdtDirectParameterAccess>(entry.object);
        if (!device) continue;
        name += entry.protocolId.View();
        break;
    }
    if (!device) return S_OK;
    VARIANT_BOOL exists = VARIANT_FALSE, done = VARIANT_FALSE;
    lists->ListExists(CComVariant(name), &exists, &done);
    if (!exists) return S_OK;

    m_eDeviceVerificationStatus = VERIFICATION_RUNNING;
    CComVariant members;
    if (FAILED(GetListMembers(CComVariant(name), &members))) {
        m_eDeviceVerificationStatus = VERIFICATION_UNKNOWN;
        return E_FAIL;
    }
    if (members.vt == VT_EMPTY) {
        m_eDeviceVerificationStatus = VERIFICATION_PASSED;
        return S_OK;
    }
    return CompareDeviceParameters(members, device);
}

HRESULT Client::CompareDeviceParameters(const VARIANT& ids, IqoFdtDirectParameterAccess* device) {
    if (ids.vt != (VT_ARRAY | VT_VARIANT)) return E_UNEXPECTED;
    const auto info = Neighbour<IqoFdtParameterInfo>();
    const auto dtm = Neighbour<IqoFdtBaseDTM>();
    if (!info || !dtm) {
        m_eDeviceVerificationStatus = VERIFICATION_UNKNOWN;
        return E_NOINTERFACE;
    }
    const CComBSTR title = LoadUserMessage(dtm, kVerifyingText);
    std::u16string lines;
    {
        const ScopeExit endProgress([&] { dtm->SendProgress(title, 100, 0); });
        dtm->SendProgress(title, 0, -1);
        const CComBSTR failed = GetToolkitMessage(dtm, 7003);
        LONG count = 0, first = 0;
        GetVariantArrayBounds(&count, &first, ids);
        for (LONG i = 0; i < count; ++i) {
            dtm->SendProgress(title, static_cast<SHORT>(i * 100 / count), -1);
            CComVariant id, exists, name, expected, value;
            if (FAILED(GetVariantArrayElement(&id, ids, first + i)) ||
                FAILED(info->GetParameterAttribute(id, CComVariant(DWORD{PA_EXISTS}), &exists)) ||
                exists.vt != VT_BOOL || !exists.boolVal || !ReadText(info, id, PA_NAME, &name) ||
                !ReadText(info, id, PA_DEFAULT, &expected))
                continue;
            if (State() != dsONLINE) {
                m_eDeviceVerificationStatus = VERIFICATION_FAILED;
                return S_FALSE;
            }
            if (FAILED(device->DirectReadDeviceParameter(id, &value))) {
                lines += FillPlaceholder(failed, ViewOf(name.bstrVal)).View();
                lines += u"\n";
            } else if (SUCCEEDED(FdtVariantChangeType(&value, &value, VT_BSTR)) &&
                       !VariantValuesEqual(value, expected)) {
                lines +=
                    FormatText(u"%s: \t'%s' \t<>\t'%s'\n", name.bstrVal, expected.bstrVal, value.bstrVal);
            }
        }
    }
    if (lines.empty()) {
        m_eDeviceVerificationStatus = VERIFICATION_PASSED;
        return S_OK;
    }
    CComBSTR text = GetToolkitMessage(dtm, 7002);
    text += u"\n\n";
    text += lines;
    return AskToDisconnect(text);
}

// S_OK when the user wants to go on with this device.
HRESULT Client::AskToDisconnect(BSTR text) {
    if (State() == dsONLINE) {
        const CComBSTR title = GetToolkitMessage(GetControllingUnknown(), 7004);
        LONG answer = 0;
        if (const auto user = Neighbour<IqoFdtActiveXContainer>(); user)
            user->UserMessage(text, title, CComVariant(MB_YESNO | MB_ICONQUESTION | MB_DEFBUTTON2), &answer);
        if (answer != IDYES) {
            m_eDeviceVerificationStatus = VERIFICATION_PASSED;
            return S_OK;
        }
        SendThreadEvent(ETM_GO_OFFLINE, CComVariant());
    }
    m_eDeviceVerificationStatus = VERIFICATION_FAILED;
    return S_FALSE;
}
