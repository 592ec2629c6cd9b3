/*
 * Talks with the user on a terminal: prints what DTMs and the frame have to say, shows progress
 * and reads lines, while the thread that waits for input goes on serving the calls of the DTMs.
 * Such calls can print or ask in the middle of a prompt, so a filled m_prompt is the shared sign
 * that a line is being read: Print then redraws the prompt below its text, progress is not drawn,
 * and Ask takes the default answer. Without an editor, lines come from ReadPlain and nobody is
 * asked.
 */
#include "frame/Console.h"

#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <clocale>
#include <csignal>
#include <cwchar>
#include <iostream>
#include <thread>

#include "frame/Documents.h"
#include "frame/Interrupt.h"
#include "frame/windows/Question.h"

namespace {

constexpr int kBarWidth = 30;
constexpr int kCommandsKept = 500;
// Back to the first column, then erase to the end of the line, so that the next text starts on an
// empty line.
constexpr char kClearLine[] = "\r\x1b[K";

// False after Ctrl-C. A thread of its own waits, so that this one can serve the DTMs.
bool ServeUntilInput() {
    if (!HasInput()) {
        const HANDLE ready = CreateEvent(nullptr, TRUE, FALSE, nullptr);
        std::thread waiter([&] {
            WaitForInput();
            SetEvent(ready);
        });
        while (!WaitWithMessagePump(ready, INFINITE)) {
        }
        // The waiter uses the handle by reference and signals it last, so the join has to come
        // before CloseHandle.
        waiter.join();
        CloseHandle(ready);
    }
    return !TakeInterrupt();
}

std::string QuestionOf(IXMLDOMNode* message) {
    std::string question;
    // Each line brings its own leading space, so callers put the result straight after a colon:
    // "Save" and "now?" give " Save now?".
    for (const auto& line : SelectNodes(message, u"//TextLine"))
        question += " " + SelectText(line, u"@fdt:string");
    return question;
}

}  // namespace

// Who writes the answers to a file or through "tee" sits at a terminal all the same.
Console::Console()
    : m_screen(isatty(STDOUT_FILENO)   ? &std::cout
               : isatty(STDERR_FILENO) ? &std::cerr
                                       : nullptr) {
    // From here on a set m_editor implies a set m_screen, which Print and Read rely on.
    if (!m_screen || !isatty(STDIN_FILENO)) return;
    std::setlocale(LC_CTYPE, "C.UTF-8");  // for the editor; the frame's own texts are always UTF-8
    m_editor = el_init("tervin_frame", stdin, m_screen == &std::cout ? stdout : stderr, stderr);
    if (!m_editor) return;
    m_history = history_init();
    HistEvent event;
    history(m_history, &event, H_SETSIZE, kCommandsKept);
    history(m_history, &event, H_SETUNIQUE, 1);
    el_set(m_editor, EL_CLIENTDATA, this);
    // el_set is variadic, so the plus turns the lambda into a plain function pointer. The prompt
    // it returns points into m_prompt, which must not change while el_gets runs.
    el_set(
        m_editor, EL_PROMPT, +[](EditLine* editor) {
            Console* console = nullptr;
            el_get(editor, EL_CLIENTDATA, &console);
            return console->m_prompt.data();
        });
    el_set(m_editor, EL_EDITOR, "emacs");
    el_set(m_editor, EL_HIST, history, m_history);
    el_set(m_editor, EL_GETCFN, &Console::ReadKey);
}

Console::~Console() {
    if (m_history) history_end(m_history);
    if (m_editor) el_end(m_editor);
}

// What goes through "tee" comes to the screen a little later, and has to stand there before what follows it.
void Console::LetTextArrive() const {
    if (m_screen != &std::cout) std::this_thread::sleep_for(std::chrono::milliseconds(20));
}

// What comes while the prompt waits takes its line, and the prompt moves down.
void Console::Print(const std::string& text) {
    ClearState();
    // Only Read with an editor fills m_prompt, so m_screen cannot be null here.
    if (!m_prompt.empty()) *m_screen << kClearLine << std::flush;
    // A failed stream stays failed, so the notice below comes with the first lost text only.
    const bool isRead = std::cout.good();
    std::cout << text << std::endl;
    if (m_editor && !std::cout) {
        if (isRead)
            std::cerr << "Answers no longer reach the log; \"tee -i\" goes on after Ctrl-C." << std::endl;
        std::cerr << text << std::endl;
    }
    if (m_prompt.empty()) return;
    LetTextArrive();
    el_set(m_editor, EL_REFRESH);
}

// --- The prompt -------------------------------------------------------------------------------------------

int Console::ReadKey(EditLine* editor, wchar_t* key) {
    // Returns 1 with a key, 0 at the end of the input, and -1 after Ctrl-C, which makes el_gets
    // return without a line.
    Console* console = nullptr;
    el_get(editor, EL_CLIENTDATA, &console);
    std::mbstate_t state{};
    for (;;) {
        char byte;
        if (!ServeUntilInput()) {
            // Typed text decides what Ctrl-C does: with some, Read starts over with a fresh
            // prompt; with none, it returns nothing.
            const LineInfo* typed = el_line(editor);
            console->m_discards = typed->lastchar > typed->buffer;
            return -1;
        }
        if (read(STDIN_FILENO, &byte, 1) != 1) return 0;
        // Bytes come one at a time, and state keeps the unfinished character. For "ä", 0xC3 gives
        // -2 and the loop reads on; 0xA4 completes it and gives 1. A NUL byte gives 0 and counts
        // as a key too.
        const size_t length = std::mbrtowc(key, &byte, 1, &state);
        if (length <= 1) return 1;
        if (length == static_cast<size_t>(-1)) state = {};  // no character: it is left out
    }
}

// Reads more only when m_input holds no complete line. From "a", a newline and "b" come "a", then
// "b" at the end of the input, then nothing.
std::optional<std::string> Console::ReadPlain() {
    for (;;) {
        const size_t end = m_input.find('\n');
        if (end != m_input.npos) {
            std::string line = m_input.substr(0, end);
            m_input.erase(0, end + 1);
            return line;
        }
        char part[4096];
        const ssize_t count = ServeUntilInput() ? read(STDIN_FILENO, part, sizeof part) : 0;
        if (count > 0)
            m_input.append(part, static_cast<size_t>(count));
        else
            return m_input.empty() ? std::nullopt : std::optional(std::exchange(m_input, {}));
    }
}

std::optional<std::string> Console::Read(const std::string& prompt, bool command) {
    ClearState();
    if (!m_editor) return ReadPlain();
    std::signal(SIGPIPE, SIG_IGN);  // Ctrl-C ends "tee", but not what somebody works with here
    LetTextArrive();
    m_prompt = prompt;
    std::optional<std::string> line;
    for (bool again = true; again;) {
        int length = 0;
        // ReadKey sets this during el_gets, so each round has to start with it reset.
        m_discards = false;
        el_set(m_editor, EL_PREP_TERM, 1);  // before the prompt invites to type
        const char* text = el_gets(m_editor, &length);
        again = m_discards;
        if (text && length > 0) line = std::string(text, static_cast<size_t>(length));
        if (!line) *m_screen << std::endl;
    }
    m_prompt.clear();
    if (!line) return line;
    if (line->ends_with('\n')) line->pop_back();
    HistEvent event;
    // The newline is gone by now. Blank lines and answers to questions stay out of the history.
    if (command && line->find_first_not_of(' ') != line->npos)
        history(m_history, &event, H_ENTER, line->c_str());
    return line;
}

bool Console::IsGone() const {
    // The editor exists only if the input was a terminal at the start, so one that is none now has
    // gone away.
    return m_editor && !isatty(STDIN_FILENO);
}

// One that comes while a line is read belongs to that.
bool Console::TakeCancel() const {
    // The order matters: while a prompt waits, TakeInterrupt is not called here and the interrupt
    // is left to ServeUntilInput.
    return m_prompt.empty() && TakeInterrupt();
}

// --- What DTMs tell ---------------------------------------------------------------------------------------

void Console::ShowState(const std::string& text) {
    if (!m_screen || !m_prompt.empty()) return;
    // Only the first state after printed text has to wait; later ones replace a line that already
    // stands there.
    if (!m_stateShown) LetTextArrive();
    *m_screen << kClearLine << text << std::flush;
    m_stateShown = true;
}

void Console::ClearState() {
    // Erases once per shown state, so that it cannot wipe text printed since.
    if (std::exchange(m_stateShown, false)) *m_screen << kClearLine << std::flush;
}

void Console::ShowProgress(const std::string& instance, const std::string& text, int percent, bool shown) {
    m_progress.clear();
    if (!shown) return ClearState();
    // Only the bar is limited: 50 gives 50 * 30 / 100 = 15 marks, and 120 fills all 30 while the
    // number still reads 120.
    const int filled = std::clamp(percent, 0, 100) * kBarWidth / 100;
    m_progress = instance + " [" + std::string(filled, '#') + std::string(kBarWidth - filled, ' ') + "] " +
                 std::to_string(percent) + " % " + text;
    // A waiting prompt keeps this from being drawn, but m_progress stays set for a later
    // ShowWaiting.
    ShowState(m_progress);
}

void Console::ShowWaiting(const std::string& text) {
    if (!text.empty() || !m_progress.empty())
        ShowState(m_progress + (m_progress.empty() || text.empty() ? "" : ", ") + text);
    else
        ClearState();
}

void Console::ShowError(const std::string& instance, const std::string& text) {
    Print(instance + " reports: " + text);
}

// Who leaves without an answer agrees to nothing.
std::string Console::Choose(const std::string& prompt, const std::vector<std::string>& buttons,
                            const std::string& byDefault, const std::string& asking) {
    for (;;) {
        const auto given = Read(prompt, false);
        if (!given) {
            // Ctrl-C or the end of the input picks Cancel before No; only a question with neither
            // falls back to its default. An empty line always takes the default.
            for (const char* button : {"buttonCancel", "buttonNo"})
                if (std::ranges::count(buttons, button)) return button;
        }
        if (!given || given->empty()) return byDefault;
        if (std::ranges::count(buttons, ButtonNamed(*given))) return ButtonNamed(*given);
        Print("\"" + *given + "\" is none of the answers. " + asking +
              " waits for one; commands come after it.");
    }
}

// With nobody to ask, the answer is yes. At the prompt Enter, Ctrl-C and the end of the input all
// mean no.
bool Console::Confirm(const std::string& question) {
    return !Interactive() ||
           Choose(question + " [y/N] ", {"buttonYes", "buttonNo"}, "buttonNo", "The frame") == "buttonYes";
}

// Nothing is read from here while a window waits.
void Console::ShowQuestion(const std::string& instance, IXMLDOMNode* message) {
    if (Interactive())
        Print(instance + " asks in its window:" + QuestionOf(message) + "\nCommands wait for the answer.");
}

std::string Console::Ask(const std::string& instance, const std::string& messageDocument) {
    const auto document = ParseDocument(CComBSTR(messageDocument), "the question");
    const std::string question = QuestionOf(document);
    const std::string answer = SelectText(document, u"//FDTUserMessage/@messageDefault");
    // While the prompt waits for a command, nobody can answer.
    const bool asks = Interactive() && m_prompt.empty();
    Print(instance + " asks:" + question + (asks ? "" : " (" + WordOf(answer) + ")"));
    // Read serves messages, so a question can arrive while it waits for a command or another
    // answer. A second Read inside the first would overwrite m_prompt, so the default is returned
    // instead.
    if (!asks) return answer;
    const std::vector<std::string> buttons = ButtonsOf(document);
    std::string names;
    for (const std::string& button : buttons) names += (names.empty() ? "" : ", ") + WordOf(button);
    return Choose(names + " [" + WordOf(answer) + "] ", buttons, answer, instance);
}
