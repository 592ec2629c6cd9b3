#include "frame/Console.h"

#include <unistd.h>

#include <algorithm>
#include <iostream>
#include <thread>

#include "frame/Documents.h"

namespace {

constexpr int kBarWidth = 30;

}  // namespace

Console::Console() : m_terminal(isatty(STDOUT_FILENO)) {}

void Console::Print(const std::string& text) {
    ClearProgress();
    std::cout << text << std::endl;
}

// A thread of its own reads, so that this one can serve the DTMs.
std::optional<std::string> Console::Read() {
    if (isatty(STDIN_FILENO)) std::cout << "> " << std::flush;
    std::string line;
    bool read = false;
    const HANDLE done = CreateEvent(nullptr, TRUE, FALSE, nullptr);
    std::thread reader([&] {
        read = static_cast<bool>(std::getline(std::cin, line));
        SetEvent(done);
    });
    while (WaitServing(done, INFINITE) != WAIT_OBJECT_0) {
    }
    reader.join();
    CloseHandle(done);
    return read ? std::optional(line) : std::nullopt;
}

void Console::ClearProgress() {
    if (std::exchange(m_progressShown, false)) std::cout << "\r\x1b[K" << std::flush;
}

void Console::ShowProgress(const std::string& instance, const std::string& text, int percent, bool shown) {
    if (!m_terminal) return;
    if (!shown) return ClearProgress();
    const int filled = std::clamp(percent, 0, 100) * kBarWidth / 100;
    std::cout << "\r\x1b[K" << instance << " [" << std::string(filled, '#')
              << std::string(kBarWidth - filled, ' ') << "] " << percent << " % " << text << std::flush;
    m_progressShown = true;
}

void Console::ShowError(const std::string& instance, const std::string& text) {
    Print(instance + " reports: " + text);
}

std::string Console::Ask(const std::string& instance, const std::string& messageDocument) {
    const auto document = ParseDocument(CComBSTR(messageDocument), "the question");
    std::string question;
    for (const auto& line : SelectNodes(document, u"//TextLine"))
        question += " " + SelectText(line, u"@fdt:string");
    const std::string answer = SelectText(document, u"//FDTUserMessage/@messageDefault");
    Print(instance + " asks:" + question + " (" + answer + ")");
    return answer;
}

// The prompt has no windows.
bool Console::OpenUserInterface(Instance&, const std::string&) {
    return false;
}
bool Console::CloseUserInterface(Instance&, const std::string&) {
    return false;
}
