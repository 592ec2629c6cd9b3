#pragma once

// One-shot jobs on another thread: notices to the frame that must not block the caller, and calls into the
// DTM object from outside the current call. Nobody waits for a worker.

#include <memory>
#include <mutex>
#include <optional>

#include "fdt/frame.h"
#include "toolkit/include/DeviceWork.h"
#include "toolkit/include/interfaces/Dtm.h"
#include "toolkit/thread/PieceOfWork.h"

class CWorker {
public:
    virtual ~CWorker() = default;
    // Runs once, on the worker's thread, with pointers that are valid there.
    virtual void Execute(IFdtContainer* frame, IqoFdtBaseDTM* dtm) = 0;
};

// The thread for the workers of one object. It stays for a while after a job, since a transfer has hundreds
// of notices. No job waits for another: while the thread is busy, the next one gets a new thread.
class WorkerThread {
public:
    WorkerThread() = default;
    WorkerThread(const WorkerThread&) = delete;
    WorkerThread& operator=(const WorkerThread&) = delete;
    ~WorkerThread();  // what was started still runs

    // Starts the job; the worker is deleted afterwards, also when it could not be started. `frame` must
    // answer IFdtContainer and `dtm` IqoFdtBaseDTM, else E_FAIL.
    HRESULT Execute(IUnknown* frame, IUnknown* dtm, std::unique_ptr<CWorker> worker);

private:
    struct Job;
    class Desk;
    void Leave();
    std::shared_ptr<Desk> m_desk;  // of the thread that takes the next job
};

// The same with a thread for this job alone.
HRESULT ExecuteWorkerThread(IUnknown* frame, IUnknown* dtm, std::unique_ptr<CWorker> worker);

// What the frame's progress display shows. One text at a time is on its way to the frame, so that they arrive
// in order. Those that come meanwhile are left out, but the end of the display follows. Nobody waits for
// that: the frame may have called from inside the notice before.
class ProgressTexts {
public:
    struct Text {
        CComBSTR text;
        SHORT percent;
        SHORT mode;  // 0: the end
    };
    // True when a worker has to take it to the frame.
    bool Add(const Text& text) {
        const std::lock_guard lock(m_mutex);
        if (m_isBusy && text.mode == 0) m_end = text;
        return !std::exchange(m_isBusy, true);
    }
    // What that worker has to tell afterwards.
    std::optional<Text> Next() {
        const std::lock_guard lock(m_mutex);
        m_isBusy = m_end.has_value();
        return std::exchange(m_end, std::nullopt);
    }

private:
    std::mutex m_mutex;
    bool m_isBusy = false;
    std::optional<Text> m_end;
};

class CProgressMessageWorker : public CWorker {
public:
    CProgressMessageWorker(std::shared_ptr<ProgressTexts> texts, const ProgressTexts::Text& first)
        : m_texts(std::move(texts)), m_first(first) {}
    ~CProgressMessageWorker() override {
        if (!m_first) return;
        while (m_texts->Next()) {  // it could not be started
        }
    }
    void Execute(IFdtContainer* frame, IqoFdtBaseDTM* dtm) override;

private:
    const std::shared_ptr<ProgressTexts> m_texts;
    std::optional<ProgressTexts::Text> m_first;
};

// A state transition for frames of FDT 1.2.1. Sets the event when the frame has been told.
class COnStateChangedWorker : public CWorker {
public:
    COnStateChangedWorker(BSTR document, HANDLE done) : m_document(document), m_done(done) {}
    void Execute(IFdtContainer* frame, IqoFdtBaseDTM* dtm) override;

private:
    CComBSTR m_document;
    HANDLE m_done;
};

// Tells the open pages that a state was reached.
class CActiveXMessageWorker : public CWorker {
public:
    explicit CActiveXMessageWorker(DWORD value) : m_value(value) {}
    void Execute(IFdtContainer* frame, IqoFdtBaseDTM* dtm) override;

private:
    DWORD m_value;
};

// Sends the DTM object one of its own events.
class CStateReachedWorker : public CWorker {
public:
    CStateReachedWorker(const CComVariant& code, const CComVariant& data) : m_code(code), m_data(data) {}
    void Execute(IFdtContainer* frame, IqoFdtBaseDTM* dtm) override;

private:
    CComVariant m_code;
    CComVariant m_data;
};

// Waits for a piece of work in its place.
class DeviceWorker : public CWorker {
public:
    explicit DeviceWorker(std::shared_ptr<PieceOfWork> work) : m_work(std::move(work)) {}
    void Execute(IFdtContainer*, IqoFdtBaseDTM* dtm) override { RunWork(dtm, m_work); }

private:
    const std::shared_ptr<PieceOfWork> m_work;
};

// An answer to a request of the frame for data items.
template <HRESULT (IDtmSingleDeviceDataAccessEvents::*answer)(BSTR invokeId, BSTR document)>
class ItemAnswerWorker : public CWorker {
public:
    ItemAnswerWorker(BSTR invokeId, BSTR document) : m_invokeId(invokeId), m_document(document) {}
    void Execute(IFdtContainer* frame, IqoFdtBaseDTM*) override {
        const CComQIPtr<IDtmSingleDeviceDataAccessEvents> events(frame);
        if (events) (events.p->*answer)(m_invokeId, m_document);
    }

private:
    CComBSTR m_invokeId;
    CComBSTR m_document;
};
using COnItemListResponseWorker = ItemAnswerWorker<&IDtmSingleDeviceDataAccessEvents::OnItemListResponse>;
using COnItemReadResponseWorker = ItemAnswerWorker<&IDtmSingleDeviceDataAccessEvents::OnReadResponse>;
