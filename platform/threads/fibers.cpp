#include "platform/threads/fibers.h"

#include <cxxabi.h>
#include <sys/mman.h>
#include <ucontext.h>
#include <unistd.h>

#include <memory>
#include <utility>

#if defined(__SANITIZE_ADDRESS__)
#define FIBERS_FOR_ADDRESS_SANITIZER
#elif defined(__SANITIZE_THREAD__)
#define FIBERS_FOR_THREAD_SANITIZER
#elif defined(__has_feature)
#if __has_feature(address_sanitizer)
#define FIBERS_FOR_ADDRESS_SANITIZER
#elif __has_feature(thread_sanitizer)
#define FIBERS_FOR_THREAD_SANITIZER
#endif
#endif

#ifdef FIBERS_FOR_ADDRESS_SANITIZER
#include <sanitizer/common_interface_defs.h>
#include <sanitizer/lsan_interface.h>
#endif
#ifdef FIBERS_FOR_THREAD_SANITIZER
#include <sanitizer/tsan_interface.h>
#endif

namespace {

// As much as a thread has. The address sanitizer clears its marks of the whole stack at each switch, so more
// would make its runs slow.
constexpr std::size_t kUsualStack = 8 << 20;

// Memory for a stack, with a page below it that nobody may touch: an overflow ends the program at once.
class Stack {
public:
    explicit Stack(std::size_t size) {
        const auto page = static_cast<std::size_t>(sysconf(_SC_PAGESIZE));
        const std::size_t whole = (size + page - 1) / page * page + page;
        void* const memory = mmap(nullptr, whole, PROT_READ | PROT_WRITE,
                                  MAP_PRIVATE | MAP_ANONYMOUS | MAP_NORESERVE | MAP_STACK, -1, 0);
        if (memory == MAP_FAILED) return;
        mprotect(memory, page, PROT_NONE);
        m_memory = memory;
        m_whole = whole;
        m_page = page;
#ifdef FIBERS_FOR_ADDRESS_SANITIZER
        // What a fiber holds that waits at the program's end is no leak.
        __lsan_register_root_region(Bottom(), Size());
#endif
    }
    Stack(const Stack&) = delete;
    Stack& operator=(const Stack&) = delete;
    ~Stack() {
        if (!m_memory) return;
#ifdef FIBERS_FOR_ADDRESS_SANITIZER
        __lsan_unregister_root_region(Bottom(), Size());
#endif
        munmap(m_memory, m_whole);
    }

    void* Bottom() const { return m_memory ? static_cast<char*>(m_memory) + m_page : nullptr; }
    std::size_t Size() const { return m_whole - m_page; }

private:
    void* m_memory = nullptr;
    std::size_t m_whole = 0;
    std::size_t m_page = 0;
};

// The exceptions that a thread is handling are a stack too, so each fiber has its own. The compiler's
// support library keeps them in a record that begins like this.
struct Exceptions {
    void* caught = nullptr;
    unsigned int uncaught = 0;
};
Exceptions& ThreadExceptions() {
    return *reinterpret_cast<Exceptions*>(abi::__cxa_get_globals());
}

struct Fiber {
    LPVOID parameter = nullptr;
    LPFIBER_START_ROUTINE start = nullptr;
    std::unique_ptr<Stack> stack{};  // null: the thread's own
    ucontext_t context{};
    Exceptions exceptions{};
#ifdef FIBERS_FOR_ADDRESS_SANITIZER
    const void* bottom = nullptr;
    std::size_t size = 0;
    void* fakeStack = nullptr;
#endif
#ifdef FIBERS_FOR_THREAD_SANITIZER
    void* state = nullptr;
#endif
};

thread_local std::unique_ptr<Fiber> own;  // the thread's own stack, when it is a fiber
thread_local Fiber* running = nullptr;
thread_local Fiber* before = nullptr;  // the one that ran before the last switch

// First thing on the stack that was switched to.
void Arrive() {
    ThreadExceptions() = running->exceptions;
#ifdef FIBERS_FOR_ADDRESS_SANITIZER
    __sanitizer_finish_switch_fiber(running->fakeStack, &before->bottom, &before->size);
#endif
}

void Begin() {
    Arrive();
    running->start(running->parameter);
    std::terminate();
}

// getcontext may return twice, so nothing else stands beside it.
[[gnu::noinline]] void PrepareContext(ucontext_t& context, void* stack, std::size_t size) {
    getcontext(&context);
    context.uc_stack.ss_sp = stack;
    context.uc_stack.ss_size = size;
    context.uc_link = nullptr;
    makecontext(&context, &Begin, 0);
}

}  // namespace

LPVOID ConvertThreadToFiber(LPVOID parameter) {
    if (running) return nullptr;
    own = std::make_unique<Fiber>(Fiber{.parameter = parameter});
#ifdef FIBERS_FOR_THREAD_SANITIZER
    own->state = __tsan_get_current_fiber();
#endif
    return running = own.get();
}

BOOL IsThreadAFiber() {
    return running != nullptr;
}

LPVOID GetCurrentFiber() {
    return running;
}

LPVOID CreateFiber(std::size_t stackSize, LPFIBER_START_ROUTINE start, LPVOID parameter) {
    auto stack = std::make_unique<Stack>(stackSize ? stackSize : kUsualStack);
    if (!stack->Bottom()) return nullptr;
    auto fiber =
        std::make_unique<Fiber>(Fiber{.parameter = parameter, .start = start, .stack = std::move(stack)});
    PrepareContext(fiber->context, fiber->stack->Bottom(), fiber->stack->Size());
#ifdef FIBERS_FOR_ADDRESS_SANITIZER
    fiber->bottom = fiber->stack->Bottom();
    fiber->size = fiber->stack->Size();
#endif
#ifdef FIBERS_FOR_THREAD_SANITIZER
    fiber->state = __tsan_create_fiber(0);
#endif
    return fiber.release();
}

void DeleteFiber(LPVOID fiber) {
    const std::unique_ptr<Fiber> ended(static_cast<Fiber*>(fiber));
#ifdef FIBERS_FOR_THREAD_SANITIZER
    __tsan_destroy_fiber(ended->state);
#endif
}

void SwitchToFiber(LPVOID fiber) {
    Fiber* const from = running;
    Fiber* const to = static_cast<Fiber*>(fiber);
    from->exceptions = ThreadExceptions();
    before = from;
    running = to;
#ifdef FIBERS_FOR_ADDRESS_SANITIZER
    __sanitizer_start_switch_fiber(&from->fakeStack, to->bottom, to->size);
#endif
#ifdef FIBERS_FOR_THREAD_SANITIZER
    __tsan_switch_to_fiber(to->state, 0);
#endif
    swapcontext(&from->context, &to->context);
    Arrive();
}
