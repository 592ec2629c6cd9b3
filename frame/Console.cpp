#include "frame/Console.h"

#include <unistd.h>

#include <algorithm>
#include <iostream>
#include <thread>

#include "frame/Documents.h"

namespace {

constexpr int kBarWidth = 30;
constexpr char kClearLine[] = "\r\x1b[K";

}  // namespace

Console::Console() : m_terminal(isatty(STDOUT_FILENO)), m_interactive(m_terminal && isatty(STDIN_FILENO)) {}

// What comes while the prompt waits takes its line, and the prompt moves down.
void Console::Print(const std::string& text) {
    ClearProgress();
    if (!m_prompt.empty()) std::cout << kClearLine;
    std::cout << text << std::endl << m_prompt << std::flush;
}

// A thread of its own reads, so that this one can serve the DTMs.
std::optional<std::string> Console::Read(const std::string& prompt) {
    m_prompt = m_interactive ? prompt : "";
    std::cout << m_prompt << std::flush;
    std::string line;
    bool read = false;
    const HANDLE done = CreateEvent(nullptr, TRUE, FALSE, nullptr);
    std::thread reader([&] {
        read = static_cast<bool>(std::getline(std::cin, line));
        SetEvent(done);
    });
    while (!WaitWithMessagePump(done, INFINITE)) {
    }
    reader.join();
    m_prompt.clear();
    CloseHandle(done);
    return read ? std::optional(line) : std::nullopt;
}

void Console::ClearProgress() {
    if (std::exchange(m_progressShown, false)) std::cout << kClearLine << std::flush;
}

void Console::ShowProgress(const std::string& instance, const std::string& text, int percent, bool shown) {
    if (!m_terminal) return;
    if (!shown) return ClearProgress();
    const int filled = std::clamp(percent, 0, 100) * kBarWidth / 100;
    std::cout << kClearLine << instance << " [" << std::string(filled, '#')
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
    Print(instance + " asks:" + question);
    // While the prompt waits for a command, nobody can answer.
    const bool asks = m_interactive && m_prompt.empty();
    const auto given = asks ? Read("buttonYes, buttonNo, ... [" + answer + "] ") : std::nullopt;
    return given && !given->empty() ? *given : answer;
}
