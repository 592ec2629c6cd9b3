// The frame's lock on the data set. It is asked for once, however many need it, and given back when the last
// has gone and the data set is stored.

#include "toolkit/dtm/qoFDT_BaseDTMImpl.h"
#include "toolkit/include/ToolkitMessages.h"

using Dtm = CqoFDT_BaseDTMImpl;

HRESULT Dtm::LockDataSet(LONG count) {
    const CComPtr<IFdtContainer> frame = m_pFrame;
    if (!frame || m_releasing) return E_POINTER;
    if (count) ++m_lockCount;
    m_unlockPending = false;
    if (m_dataSetLocked || m_lockedElsewhere) return S_OK;
    // Whoever comes in while the frame is asked counts on the same answer.
    m_dataSetLocked = true;
    VARIANT_BOOL locked = VARIANT_FALSE;
    frame->LockDataSet(m_systemTag, &locked);
    m_dataSetLocked = locked != VARIANT_FALSE;
    SendLockState();
    return S_OK;
}

HRESULT Dtm::UnlockDataSet() {
    if (m_lockCount == 0) return E_UNEXPECTED;
    --m_lockCount;
    m_unlockPending = m_lockCount == 0 && m_dataSetLocked;
    return ReleaseDataSet();
}

HRESULT Dtm::ReleaseDataSet() {
    const CComPtr<IFdtContainer> frame = m_pFrame;
    if (!frame) return E_POINTER;
    LONG modified = 0;
    GetStorageState(&modified);
    return m_unlockPending && m_lockCount == 0 && !modified ? GiveLockBack(frame) : S_OK;
}

HRESULT Dtm::GiveLockBack(const CComPtr<IFdtContainer>& frame) {
    m_dataSetLocked = false;
    m_unlockPending = false;
    return Guarded([&] {
        const CComPtr<IUnknown> alive(GetControllingUnknown());
        VARIANT_BOOL unlocked = VARIANT_FALSE;
        frame->UnlockDataSet(m_systemTag, &unlocked);
        if (unlocked) return S_OK;
        CComBSTR message = GetToolkitMessage(alive, 1011);
        if (message.Length() == 0) message = u"UnlockDataSet failed. Please clean up database.";
        if (const CComQIPtr<IDtmEvents> events(frame); events) events->OnErrorMessage(m_systemTag, message);
        return E_FAIL;
    });
}
