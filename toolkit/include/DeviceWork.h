#pragma once

// Work that waits for a device without holding up the frame's thread.
//
// The DTM object lives on the frame's thread, together with those of all other devices. A piece of work that
// speaks with its device runs there on a fiber of its own. Its code is written as if it waited. When it has
// to, it leaves the frame's thread; the thread that has the work done waits in its place, and then has it go
// on.
//
// So the pieces of work of one DTM take turns, and do not end in the reverse order of their begin: what holds
// across a wait is counted (ScopedCount), never saved and restored.

#include <functional>
#include <memory>

#include "platform/platform.h"

// Runs on the frame's thread with the DTM object itself.
using DeviceTask = std::function<HRESULT(IUnknown* dtm)>;

class PieceOfWork;

// Implemented by the DTM object, called by RunWork and BeginWork.
struct IDtmWork : IDispatch {
    // Has the piece of work begin, or go on after its wait, until it waits or has ended.
    virtual HRESULT GoOnWithWork(ULONGLONG work) = 0;
    // Returns at once. A worker has the work go on until it has ended, and waits in its place.
    virtual HRESULT HaveWorkDone(std::shared_ptr<PieceOfWork> work) = 0;
    // Whether the DTM thread goes on only when the calling code has returned.
    virtual bool DoesThreadWaitForThis() = 0;
};
DECLARE_UUID(IDtmWork, "0C2AFC6C-BF44-437B-A28A-70923E8CEB06");

// On the DTM thread or a worker: answers the task's result when it has ended. Calls are served meanwhile, and
// nothing else. `dtm` is this thread's pointer.
HRESULT RunWork(IUnknown* dtm, DeviceTask task);

// The same for one method of the DTM object.
template <class Interface, class... Formal, class... Actual>
HRESULT CallAsWork(IUnknown* dtm, HRESULT (Interface::*method)(Formal...), Actual... arguments) {
    return RunWork(dtm, [=](IUnknown* object) {
        const CComQIPtr<Interface> target(object);
        return target ? (target.p->*method)(arguments...) : E_NOINTERFACE;
    });
}

// On the frame's thread, for what a person asks for. The task begins at once. Returns when it has ended or
// waits for the first time; then the rest follows by itself. The task holds what it needs until its end.
void BeginWork(IUnknown* dtm, DeviceTask task);

// What the frame asks for is part of no piece of work, even when it asks inside a call of one: that call must
// have returned before the work can leave this thread.
class OutsideWork {
public:
    OutsideWork();
    OutsideWork(const OutsideWork&) = delete;
    OutsideWork& operator=(const OutsideWork&) = delete;
    ~OutsideWork();

private:
    PieceOfWork* const m_interrupted;
};

// The body of each method that the frame calls.
template <class Body>
HRESULT FromFrame(Body body) {
    const OutsideWork outside;
    return Guarded(body);
}

// Whether the DTM's work goes on only when the calling code has returned, such as a transfer inside whose
// notice the frame has called. Who waits here for it waits for ever.
bool DoesWorkWaitForThis(IUnknown* dtm);

// How code on the frame's thread waits, whether it runs in such work or not: then calls, timers and window
// messages are served meanwhile. True when the handle was signalled.
bool WaitFor(HANDLE handle, DWORD milliseconds);
void Pause(DWORD milliseconds);
