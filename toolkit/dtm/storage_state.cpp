// Has the data set changed since it was stored? The frame is asked to save it, and told what changed once it
// has.

#include "fdt/frame.h"
#include "toolkit/dtm/qoFDT_PersistXXXImpl.h"
#include "toolkit/include/interfaces/Channels.h"

using Persist = CqoFDT_PersistXXXImpl;

HRESULT Persist::GetStorageState(LONG* state) {
    if (!state) return E_INVALIDARG;
    *state = m_modified ? 1 : 0;
    return S_OK;
}

// Before the DTM is configured nothing counts as a change.
HRESULT Persist::SetStorageState(LONG state) {
    if (!m_modified && !IsConfigured()) return S_OK;
    m_modified = state == 1;
    return Guarded([&] {
        const CComPtr<IUnknown> alive(GetControllingUnknown());
        m_saveNeeded = m_modified;
        if (m_modified) {
            if (m_delayCount == 0) RequestSave();
            return S_OK;
        }
        if (!Frame()) return S_OK;
        TellWhatChanged();
        const auto dtm = Neighbour<IqoFdtBaseDTM>();
        return dtm ? dtm->ReleaseDataSet() : S_OK;
    });
}

HRESULT Persist::SetDelaySaveRequest(bool delay) {
    if (delay) {
        ++m_delayCount;
    } else if (m_delayCount > 0 && --m_delayCount == 0 && m_saveNeeded) {
        RequestSave();
    }
    return S_OK;
}

void Persist::RequestSave() {
    const CComPtr<IFdtContainer> frame(Frame());
    const auto dtm = Neighbour<IqoFdtBaseDTM>();
    CComBSTR tag;
    if (State() < dsRUNNING || !frame || !dtm || FAILED(dtm->GetSystemTag(&tag))) return;
    m_saveNeeded = false;
    frame->SaveRequest(tag);
}

void Persist::TellWhatChanged() {
    CComBSTR parameters, changedChannels;
    const HRESULT exported = ExportParamValuesAsXML(nullptr, true, true, &parameters);
    const auto channels = Neighbour<IqoFdtChannelPersist>();
    if (channels) channels->PutChannelsToXml(&changedChannels);
    // Before the frame can change anything again
    ClearChangeMarks();
    if (channels) channels->SetChannelsTransient(VARIANT_FALSE);

    if (FAILED(exported) || parameters.Length() + changedChannels.Length() == 0) return;
    CComBSTR document(u"<?xml version=\"1.0\"?> \r\n<OnParameterChangedDocument> \r\n\t");
    document += parameters.View();
    document += changedChannels.View();
    document += u" \r\n</OnParameterChangedDocument> \r\n";
    SendThreadEvent(ETM_FRAMEEVENT_PARAMETERCHANGED, CComVariant(document));
}

void Persist::ClearChangeMarks() {
    CqoFDT_ParameterHandlerImpl& handler = ParameterHandler();
    for (LONG index = 0; const ParInfo* own = handler.Parameters().At(index); ++index) {
        if (!(own->m_dwStatus & PS_CHANGED)) continue;
        ParInfo info;
        info.m_dwStatus = own->m_dwStatus & ~PS_CHANGED;
        handler.SetParamAttributes(own->m_dwId, PA_STATUS, info);
    }
}
