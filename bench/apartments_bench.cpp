// What calls between apartments and their timers cost.

#include <sched.h>

#include <condition_variable>
#include <ctime>
#include <mutex>
#include <thread>

#include "bench/beside.h"
#include "platform/platform.h"

// Add adds to the caller's own sum through the pointer, so that sum shows at the end how many
// calls arrived.
struct IBenchTarget : IDispatch {
    virtual HRESULT Add(LONG number, LONG* total) = 0;
};
DECLARE_UUID(IBenchTarget, "0D0E5A5C-52A1-4E8B-8B1D-0F2C9B7A6E01");
MARSHAL_INTERFACE(IBenchTarget, &IBenchTarget::Add);

namespace {

class CBenchTarget : public CComObjectRootEx<CComSingleThreadModel>, public IDispatchImpl<IBenchTarget> {
public:
    BEGIN_COM_MAP(CBenchTarget)
    COM_INTERFACE_ENTRY(IBenchTarget)
    END_COM_MAP()
    HRESULT Add(LONG number, LONG* total) override {
        *total += number;
        return S_OK;
    }
};

// Which cores two threads run on changes the time to wake one another tenfold. So the caller stays on one
// core and those who answer, marshalled or bare, on another.
enum class Side { Caller, Answerer };
// Pins the calling thread to the first allowed core or, for the answerer, the second. With cores
// 2, 5 and 7 allowed these are 2 and 5; with one allowed core both sides share it.
void StayOn(Side side) {
    // Read once and kept, because threads inherit the mask of the thread that starts them. A fresh
    // reading after the caller is pinned would show one core and put both sides on it.
    static const cpu_set_t allowed = [] {
        cpu_set_t set;
        sched_getaffinity(0, sizeof set, &set);
        return set;
    }();
    int left = side == Side::Caller || CPU_COUNT(&allowed) == 1 ? 1 : 2;
    cpu_set_t one;
    CPU_ZERO(&one);
    for (int cpu = 0; left > 0; ++cpu)
        if (CPU_ISSET(cpu, &allowed) && --left == 0) CPU_SET(cpu, &one);
    sched_setaffinity(0, sizeof one, &one);
}

// Two threads that hand a turn to each other, each waiting on its own condition variable, and do nothing
// else.
class BareThread {
public:
    ~BareThread() {
        // Set before the last turn is passed, so the thread sees it on waking, answers once more
        // and leaves its loop. Without that round trip it would go on waiting and join would not
        // return.
        m_end = true;
        RoundTrip();
        m_thread.join();
    }
    void RoundTrip() {
        Pass(m_asked);
        Await(m_answered);
    }

private:
    struct Turn {
        std::mutex mutex;
        std::condition_variable condition;
        // Remembers a turn passed before the other side began to wait, so an early notify is not
        // lost and a spurious wakeup is not taken for a turn.
        bool mine = false;
    };
    static void Pass(Turn& turn) {
        {
            std::lock_guard lock(turn.mutex);
            turn.mine = true;
        }
        turn.condition.notify_one();
    }
    static void Await(Turn& turn) {
        std::unique_lock lock(turn.mutex);
        turn.condition.wait(lock, [&] { return turn.mine; });
        turn.mine = false;
    }
    void Answer() {
        StayOn(Side::Answerer);
        bool end = false;
        while (!end) {
            Await(m_asked);
            end = m_end;
            Pass(m_answered);
        }
    }

    Turn m_asked, m_answered;
    std::atomic<bool> m_end = false;
    // Declared last, because the thread starts at once and uses the turns and the flag.
    std::thread m_thread{[this] { Answer(); }};
};

struct ServingThread {
    IStream* stream = nullptr;
    HANDLE ready = CreateEvent(nullptr, TRUE, FALSE, nullptr);

    static DWORD Run(LPVOID self) {
        StayOn(Side::Answerer);
        CoInitialize(nullptr);
        {
            CComObject<CBenchTarget>* target;
            CComObject<CBenchTarget>::CreateInstance(&target);
            // CreateInstance leaves the reference count at zero, so this pointer takes the first
            // reference. The block ends before CoUninitialize, so it is given back while the
            // apartment is open.
            const CComPtr<IBenchTarget> held(target);
            auto& thread = *static_cast<ServingThread*>(self);
            CoMarshalInterThreadInterfaceInStream(__uuidof(IBenchTarget), held, &thread.stream);
            SetEvent(thread.ready);
            // Calls from the other apartment arrive through this thread's messages, so the loop
            // serves them until WM_QUIT.
            MSG message;
            while (GetMessageA(&message, nullptr, 0, 0)) DispatchMessageA(&message);
        }
        CoUninitialize();
        return 0;
    }
};

void MeasureCalls(benchmark::State& state) {
    constexpr int calls = 1000;
    StayOn(Side::Caller);
    CoInitialize(nullptr);
    ServingThread server;
    DWORD id;
    const HANDLE thread = CreateThread(nullptr, 0, &ServingThread::Run, &server, 0, &id);
    WaitForSingleObject(server.ready, INFINITE);
    CComPtr<IBenchTarget> target;
    CoGetInterfaceAndReleaseStream(server.stream, __uuidof(IBenchTarget), reinterpret_cast<void**>(&target));

    BareThread bare;
    LONG total = 0;
    RunBeside(
        state, 2,
        [&] {
            for (int i = 0; i < calls; ++i) target->Add(1, &total);
        },
        [&] {
            for (int i = 0; i < calls; ++i) bare.RoundTrip();
        });
    // Each call adds 1, so 50 iterations have to end at 50,000.
    if (total != state.iterations() * calls) state.SkipWithError("calls got lost");

    // The proxy goes while the server still handles messages. Only then does WM_QUIT end its loop,
    // and the wait keeps `server` on this stack until the thread has finished with it.
    target.Release();
    PostThreadMessageA(id, WM_QUIT, 0, 0);
    WaitForSingleObject(thread, INFINITE);
    CloseHandle(thread);
    CloseHandle(server.ready);
    CoUninitialize();
}
// On a thread of its own, so that the main thread keeps all its cores.
void MarshalledCall(benchmark::State& state) {
    std::thread([&] { MeasureCalls(state); }).join();
}
BENCHMARK(MarshalledCall)->Unit(benchmark::kMillisecond)->UseManualTime();

// Processor time of all threads together, so divided by the time passed it gives cores: 0.1 s used
// within 2 s is 0.05.
double ProcessTime() {
    return static_cast<double>(std::clock()) / CLOCKS_PER_SEC;
}

// How much of one core the timers of many idle apartments take.
void IdleApartments(benchmark::State& state) {
    static std::atomic<int> ticks;
    std::vector<std::pair<HANDLE, DWORD>> threads(static_cast<std::size_t>(state.range(0)));
    for (auto& [handle, id] : threads) {
        const auto run = [](LPVOID) -> DWORD {
            CoInitialize(nullptr);
            const UINT_PTR timer = SetTimer(nullptr, 0, 100, [](HWND, UINT, UINT_PTR, DWORD) { ++ticks; });
            MSG message;
            while (GetMessageA(&message, nullptr, 0, 0)) DispatchMessageA(&message);
            KillTimer(nullptr, timer);
            CoUninitialize();
            return 0;
        };
        handle = CreateThread(nullptr, 0, run, nullptr, 0, &id);
    }
    // Gives the threads time to start and set their timers, so that this work stays out of the
    // figures.
    Sleep(200);
    double used = 0, passed = 0;
    ticks = 0;
    for (auto _ : state) {
        const double before = ProcessTime();
        Sleep(2000);
        used += ProcessTime() - before;
        passed += 2;
    }
    state.counters["cores"] = used / passed;
    state.counters["limit"] = 0.1;
    // Shows that the timers did run: 500 apartments with a tick every 100 ms come to about 5000.
    state.counters["ticks_per_s"] = ticks / passed;
    for (const auto& [handle, id] : threads) {
        PostThreadMessageA(id, WM_QUIT, 0, 0);
        WaitForSingleObject(handle, INFINITE);
        CloseHandle(handle);
    }
}
BENCHMARK(IdleApartments)->Arg(500)->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
