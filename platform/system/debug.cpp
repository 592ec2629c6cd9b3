/*
 * Keeps a last error number for each thread and passes debug texts to one sink that the whole
 * process shares.
 */
#include "platform/system/debug.h"

#include <mutex>
#include <utility>

namespace {

thread_local DWORD lastError = ERROR_SUCCESS;

struct Output {
    std::mutex lock;
    DebugOutput sink;
};

// Never destroyed: threads may still write while the process ends.
Output& TheOutput() {
    static Output* output = new Output;
    return *output;
}

}  // namespace

DWORD GetLastError() {
    return lastError;
}

void SetLastError(DWORD error) {
    lastError = error;
}

void OutputDebugStringA(LPCSTR text) {
    Output& output = TheOutput();
    std::lock_guard guard(output.lock);
    // Called under the lock, so once SetDebugOutput returns, no thread is still inside the old
    // sink. The sink must not write debug texts itself.
    if (output.sink) output.sink(text ? text : "");
}

DebugOutput SetDebugOutput(DebugOutput sink) {
    Output& output = TheOutput();
    std::lock_guard guard(output.lock);
    return std::exchange(output.sink, std::move(sink));
}
