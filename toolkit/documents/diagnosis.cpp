// The data set beside others: checked, compared with another instance, exported, imported, kept up to date.

#include "fdt/frame.h"
#include "toolkit/device/DeviceRequests.h"
#include "toolkit/documents/qoFDT_DtmDocumentsImpl.h"
#include "toolkit/include/CommonParameters.h"
#include "toolkit/include/DeviceWork.h"
#include "toolkit/include/DtmProfile.h"
#include "toolkit/include/PageMessages.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/TextIds.h"
#include "toolkit/include/ToolkitMessages.h"
#include "toolkit/include/interfaces/Channels.h"
#include "toolkit/include/qoFDT_Variant.h"

using Documents = CqoFDT_DtmDocumentsImpl;

namespace {
constexpr DWORD kImportedText = 103;  // a parameter that only some devices have
constexpr UINT kExportingText = 964, kImportingText = 965;
}  // namespace

// --- Diagnosis ------------------------------------------------------------------------------------------

HRESULT Documents::Verify(VARIANT_BOOL* valid) {
    if (!valid) return E_INVALIDARG;
    *valid = VARIANT_FALSE;
    const auto dtm = Neighbour<IqoFdtBaseDTM>();
    return IsConfigured() && dtm ? FromFrame([&] { return dtm->DtmDiagnosisVerify(valid); }) : S_FALSE;
}

HRESULT Documents::InitCompare(BSTR systemTag, VARIANT_BOOL* result) {
    if (!result) return E_INVALIDARG;
    *result = VARIANT_FALSE;
    if (!MayChange() || IsReleasing()) return S_FALSE;  // nobody would let go of the other one
    return FromFrame([&]() -> HRESULT {
        if (m_pCompared) return S_OK;
        const CComQIPtr<IFdtTopology> topology(Frame());
        if (!topology) return E_POINTER;
        CComPtr<IUnknown> other;
        const HRESULT found = topology->GetDtmForSystemTag(systemTag, &other);
        if (FAILED(found) || !other) return FAILED(found) ? found : S_OK;
        m_pCompared = CComQIPtr<IqoFdtParameterInfo>(other);
        if (!m_pCompared) {
            VARIANT_BOOL released = VARIANT_FALSE;
            return topology->ReleaseDtmForSystemTag(systemTag, &released);
        }
        m_comparedTag = CComBSTR(ViewOf(systemTag));
        *result = VARIANT_TRUE;
        return S_OK;
    });
}

// Equal means that both would make the same of a device.
HRESULT Documents::Compare(VARIANT_BOOL* equal) {
    if (!equal) return E_INVALIDARG;
    *equal = VARIANT_FALSE;
    if (!MayChange()) return S_FALSE;
    return FromFrame([&] {
        const CComPtr<IqoFdtParameterInfo> other = m_pCompared;
        if (!other) return S_OK;
        CComVariant otherCount;
        LONG count = 0;
        HRESULT result = other->GetParameterCount(&otherCount);
        if (SUCCEEDED(result)) result = otherCount.ChangeType(VT_I4);
        if (FAILED(result)) return result;
        ParameterHandler().Count(&count);
        if (count != otherCount.lVal) return S_OK;
        const DeviceDescription& device = Profile().device();
        std::set<DWORD> settings =
            WrittenByDownloads(device, ViewDataSet(device, &ParameterHandler()).variant);
        settings.insert(common::DeviceType);
        for (LONG i = 0; i < count; ++i) {
            ParInfo own;
            CComVariant otherId, otherValue, otherStatus;
            result = ParameterHandler().Item(i, &own);
            if (SUCCEEDED(result)) result = other->GetParameterIdByIndex(CComVariant(i), &otherId);
            if (SUCCEEDED(result)) result = otherId.ChangeType(VT_UI4);
            if (FAILED(result)) return result;
            if (otherId.ulVal != own.m_dwId) return S_OK;
            if (!own.m_bDataSet || own.m_dwStatus & PS_LOCKED || !settings.contains(own.m_dwId)) continue;
            result = other->GetParameterAttribute(otherId, CComVariant(PA_VALUE), &otherValue);
            if (SUCCEEDED(result))
                result = other->GetParameterAttribute(otherId, CComVariant(PA_STATUS), &otherStatus);
            if (SUCCEEDED(result)) result = otherStatus.ChangeType(VT_UI4);
            if (FAILED(result)) return result;
            // What nobody has told stays as the device has it.
            const DWORD untold = own.m_dwStatus & PS_NOT_TOLD;
            if (untold != (otherStatus.ulVal & PS_NOT_TOLD)) return S_OK;
            if (!untold && !VariantValuesEqual(*own.m_vValue.Get(), otherValue)) return S_OK;
        }
        *equal = VARIANT_TRUE;
        return S_OK;
    });
}

HRESULT Documents::ReleaseCompare(VARIANT_BOOL* result) {
    if (!result) return E_INVALIDARG;
    *result = VARIANT_FALSE;
    if (!MayChange()) return S_FALSE;
    return FromFrame([&]() -> HRESULT {
        if (!m_pCompared) return S_OK;
        const CComQIPtr<IFdtTopology> topology(Frame());
        if (!topology) return E_POINTER;
        const HRESULT released = topology->ReleaseDtmForSystemTag(m_comparedTag, result);
        if (*result) m_pCompared.Release();
        return released;
    });
}

void Documents::EndCompare() {
    VARIANT_BOOL released = VARIANT_FALSE;
    ReleaseCompare(&released);
    m_pCompared.Release();
}

// --- Export and import: one text in a stream ------------------------------------------------------------

HRESULT Documents::Export(IStream* stream, VARIANT_BOOL* result) {
    if (!result) return E_POINTER;
    *result = VARIANT_FALSE;
    if (!stream || State() != dsCONFIGURED || UserLevel() <= 1) return S_FALSE;
    const HRESULT exported = FromFrame([&] {
        CComBSTR values;
        const HRESULT written = ExportParamValuesAsXML(
            LoadUserMessage(GetControllingUnknown(), kExportingText), true, false, &values);
        if (FAILED(written)) return written;
        CComBSTR document(u"<?xml version=\"1.0\"?> \r\n");
        document += values.View();
        return WriteBstrToStream(stream, document);
    });
    if (FAILED(exported)) return S_FALSE;
    *result = VARIANT_TRUE;
    return S_OK;
}

HRESULT Documents::Import(IStream* stream, VARIANT_BOOL* result) {
    if (!result) return E_POINTER;
    *result = VARIANT_FALSE;
    if (!stream || State() != dsCONFIGURED || UserLevel() <= 1) return S_FALSE;
    return FromFrame([&]() -> HRESULT {
        const CComPtr<IUnknown> alive(GetControllingUnknown());
        CComBSTR document;
        if (FAILED(ReadBstrFromStream(stream, &document)) || !document) return S_FALSE;
        const auto dtm = Neighbour<IqoFdtBaseDTM>();
        const bool counted = dtm && SUCCEEDED(dtm->LockDataSet(TRUE));
        const ScopeExit unlock([&] {
            if (counted) dtm->UnlockDataSet();
        });
        if (!IsDataSetLocked()) {
            ParameterHandler().ReportParameterError(
                ToUtf8(GetToolkitMessage(GetControllingUnknown(), kLockFailed).View()));
            return S_FALSE;
        }
        ParameterHandler().DelaySaveRequests(true);
        const ScopeExit endDelay([&] { ParameterHandler().DelaySaveRequests(false); });
        const CComBSTR progress = LoadUserMessage(GetControllingUnknown(), kImportingText);
        if (ImportParamValuesAsXML(document, progress, 1) != S_OK) return S_FALSE;
        if (ParameterHandler().Exists(kImportedText)) {
            CComVariant text;
            ParameterHandler().GetParamValue(kImportedText, &text);
            if (text.vt != VT_BSTR) return E_INVALIDARG;
            const auto parts = Neighbour<IDtmDocumentParts>();
            if (parts && FAILED(parts->SetImportedText(text.bstrVal))) return S_FALSE;
        }
        *result = VARIANT_TRUE;
        return S_OK;
    });
}

// --- News of other instances ----------------------------------------------------------------------------

HRESULT Documents::OnParameterChanged(BSTR, BSTR text) {
    return FromFrame([&]() -> HRESULT {
        const CComPtr<IUnknown> alive(GetControllingUnknown());
        CComPtr<IXMLDOMDocument2> document;
        VARIANT_BOOL loaded = VARIANT_FALSE;
        const HRESULT result = LoadXMLDocument(text, document, &loaded);
        if (FAILED(result) || !loaded) return FAILED(result) ? result : S_FALSE;
        CComPtr<IXMLDOMNode> parameters, channels;
        CComBSTR xml;
        if (document->selectSingleNode(CComBSTR(u"OnParameterChangedDocument/PARAMETERS"), &parameters) ==
                S_OK &&
            (FAILED(parameters->get_xml(&xml)) || ImportParamValuesAsXML(xml, nullptr, 0) != S_OK))
            return S_FALSE;
        if (document->selectSingleNode(CComBSTR(u"OnParameterChangedDocument/ChannelCollection"),
                                       &channels) != S_OK)
            return S_OK;
        const auto container = Neighbour<IqoFdtChannelPersist>();
        if (!container || FAILED(channels->get_xml(&xml)) || FAILED(container->GetChannelsFromXml(xml)))
            return S_FALSE;
        return S_OK;
    });
}

HRESULT Documents::OnLockDataSet(BSTR, BSTR, VARIANT_BOOL*) {
    return FromFrame([&] {
        SetLockedElsewhere(true);
        return ParameterHandler().SendActiveXMessage(AXM_DATA_SET_LOCKED, CComVariant(false));
    });
}

HRESULT Documents::OnUnlockDataSet(BSTR, BSTR, VARIANT_BOOL* result) {
    if (!result) return E_POINTER;
    *result = VARIANT_FALSE;
    return FromFrame([&] {
        SetLockedElsewhere(false);
        const auto dtm = Neighbour<IqoFdtBaseDTM>();
        if (HasRunningFunction() && dtm) {
            // For those that run. They may end during these calls, and the lock with them.
            HRESULT answer = dtm->LockDataSet(TRUE);
            if (FAILED(answer)) return answer;
            const ScopeExit unlock([&] { dtm->UnlockDataSet(); });
            answer =
                ParameterHandler().SendActiveXMessage(AXM_DATA_SET_LOCKED, CComVariant(IsDataSetLocked()));
            if (FAILED(answer)) return answer;
        }
        *result = VARIANT_TRUE;
        return S_OK;
    });
}
