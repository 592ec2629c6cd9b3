#include "platform/system/shell.h"

#include <spawn.h>
#include <sys/wait.h>

#include <mutex>
#include <thread>

#include "platform/system/files.h"

extern char** environ;

namespace {

bool StartOpener(const std::string& path) {
    std::string program = "xdg-open";
    std::string argument = path;
    char* const arguments[] = {program.data(), argument.data(), nullptr};
    pid_t process;
    if (posix_spawnp(&process, program.c_str(), nullptr, nullptr, arguments, environ) != 0) return false;
    std::thread([process] { waitpid(process, nullptr, 0); }).detach();
    return true;
}

struct Opener {
    std::mutex lock;
    std::function<bool(const std::string&)> open = StartOpener;
};
Opener& TheOpener() {
    static Opener& opener = *new Opener;
    return opener;
}

HINSTANCE Answer(std::uintptr_t code) {
    return reinterpret_cast<HINSTANCE>(code);
}

}  // namespace

void SetShellOpener(std::function<bool(const std::string& path)> opener) {
    Opener& all = TheOpener();
    std::lock_guard guard(all.lock);
    all.open = opener ? std::move(opener) : StartOpener;
}

HINSTANCE ShellExecuteA(HWND, LPCSTR verb, LPCSTR path, LPCSTR, LPCSTR, int) {
    constexpr std::uintptr_t kStarted = 42;
    if (verb && std::string_view(verb) != "open") return Answer(ERROR_NO_ASSOCIATION);
    char whole[4096];
    const DWORD length = path && *path ? GetLongPathNameA(path, whole, sizeof whole) : 0;
    std::error_code error;
    if (length == 0 || length >= sizeof whole || !std::filesystem::is_regular_file(whole, error))
        return Answer(ERROR_FILE_NOT_FOUND);

    std::function<bool(const std::string&)> open;
    {
        Opener& all = TheOpener();
        std::lock_guard guard(all.lock);
        open = all.open;
    }
    return Answer(open(whole) ? kStarted : ERROR_NO_ASSOCIATION);
}
