// Live values: parameters that open pages want read again and again while the device is online.

#include "toolkit/device/DeviceRequests.h"
#include "toolkit/include/DeviceCommand.h"
#include "toolkit/include/interfaces/Parameters.h"
#include "toolkit/include/qoFDT_DtmThreadImpl.h"
#include "toolkit/thread/DtmThreadEvents.h"

using Thread = CqoFDT_DtmThreadImpl;

namespace {

// The object whose timer runs on this thread.
thread_local Thread* refreshing = nullptr;

}  // namespace

// Adding cannot fail for a known id: the table counts one more client for it. Removing or changing
// an id that is not in the table gives E_FAIL. Any code other than the add and remove codes is
// taken as a change.
HRESULT Thread::ChangeLiveValues(DWORD code, const VARIANT& data) {
    SParamUpdateInfo wish;
    if (!wish.FromVariant(data)) return E_FAIL;
    if (code == ETM_UPDATE_ADD) {
        m_ParamUpdateTable.Add(wish.m_dwParamId, wish.m_dwInterval);
        return S_OK;
    }
    const bool known = code == ETM_UPDATE_REMOVE
                           ? m_ParamUpdateTable.Remove(wish.m_dwParamId)
                           : m_ParamUpdateTable.Change(wish.m_dwParamId, wish.m_dwInterval);
    return known ? S_OK : E_FAIL;
}

HRESULT Thread::LiveValueAnswered(DWORD, const VARIANT& data) {
    CComVariant id;
    const HRESULT result = id.ChangeType(VT_UI4, &data);
    if (SUCCEEDED(result)) m_ParamUpdateTable.Answered(id.ulVal);
    return result;
}

HRESULT Thread::StopParamUpdate(LONG lMode) {
    // Zero and negative modes resume the refresh. The timer keeps running either way; OnTimer just
    // returns early.
    m_refreshSuspended = lMode > 0;
    return S_OK;
}

HRESULT Thread::SetTimerInterval(VARIANT milliseconds) {
    CComVariant interval;
    const HRESULT result = interval.ChangeType(VT_UI4, &milliseconds);
    if (FAILED(result)) return result;
    // The same interval again leaves the running timer alone, so repeated calls do not push its
    // next tick back.
    if (interval.ulVal == m_refreshInterval) return S_OK;
    // Clearing m_timer along with the timer matters: a WM_TIMER that is already queued then fails
    // the id check in TimerProcedure.
    if (m_timer) KillTimer(nullptr, std::exchange(m_timer, 0));
    m_refreshInterval = interval.ulVal;
    refreshing = nullptr;
    if (m_refreshInterval == 0) return S_OK;
    // Without a window the system chooses the timer id and posts the ticks to the calling thread's
    // queue. This must therefore run on the thread whose message loop is to deliver them, the same
    // one whose `refreshing` is set below.
    m_timer = SetTimer(nullptr, 0, m_refreshInterval, &TimerProcedure);
    m_lastTick = GetTickCount();
    refreshing = this;
    return S_OK;
}

void Thread::TimerProcedure(HWND, UINT, UINT_PTR id, DWORD) {
    if (!refreshing || refreshing->m_timer != id) return;  // a last tick of a timer that was stopped
    // Reads wait and let other calls in, which may drop the last outside reference or set
    // `refreshing` to null. The reference and the copied pointer last until the tick is done.
    const CComPtr<IDtmThread> alive(refreshing);
    Thread* thread = refreshing;
    // Unsigned subtraction survives the wrap of the tick count: from 0xFFFFFFF0 to 0x00000010 it
    // gives 0x20, that is 32 ms.
    const DWORD elapsed = GetTickCount() - thread->m_lastTick;
    // Moved on before the work starts, so a tick that arrives during a read counts just the time
    // since this one.
    thread->m_lastTick += elapsed;
    Guarded([&] {
        thread->OnTimer(elapsed);
        return S_OK;
    });
}

void Thread::OnTimer(DWORD elapsed) {
    // The time of a suspended tick is not handed to the table, so the countdowns stand still until
    // the refresh resumes.
    if (!m_pDtm || m_refreshSuspended) return;
    // Each read waits for the DTM object, and events that come in meanwhile may change the table.
    for (const DWORD id : m_ParamUpdateTable.Tick(elapsed)) {
        if (m_refreshSuspended) return;
        if (m_ParamUpdateTable.Contains(id)) ReadLiveValue(id);
    }
}

void Thread::ReadLiveValue(DWORD id) {
    const CComQIPtr<IqoFdtParameterHandler4> parameters(m_pDtm);
    const CComQIPtr<IDtmCommands> commands(m_pDtm);
    if (!parameters || !commands) return;
    const DeviceDescription& device = Profile().device();
    std::vector<Exchange> exchanges = RefreshOf(device, id, ViewDataSet(device, parameters));
    // Marked before anything is sent, because the answer may arrive while the read is still
    // waiting. Marking afterwards would undo that answer.
    m_ParamUpdateTable.Requested(id, exchanges.empty() || IsReported(device, id));

    const auto read = [&](DWORD parameter, const std::string& request) {
        return commands->ExchangeWithDevice(parameter, IDtmCommands::StartReading, CComBSTR(request),
                                            nullptr);
    };
    // Without exchanges the parameter itself is read with an empty request; otherwise the loop
    // sends each exchange under its command's trigger.
    HRESULT result = exchanges.empty() ? read(id, "") : S_OK;
    for (const Exchange& exchange : exchanges)
        result = read(exchange.command->trigger, exchange.data.value_or(""));
    // A failed request brings no answer to wait for, so the mark is removed and the parameter can
    // be read again when it is next due.
    if (FAILED(result)) m_ParamUpdateTable.Answered(id);
}
