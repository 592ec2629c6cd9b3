// What makes a script a test.

#include <chrono>

#include "frame/Script.h"
#include "frame/commands/Command.h"

namespace {

// "*" stands for any text.
bool Fits(std::string_view text, std::string_view pattern) {
    const size_t star = pattern.find('*');
    if (star == pattern.npos) return text == pattern;
    if (!text.starts_with(pattern.substr(0, star))) return false;
    const std::string_view rest = pattern.substr(star + 1);
    // Tries each length for the star, nothing included, as i may reach text.size(). For "a12b"
    // against "a*b" the rest "b" is held against "12b", "2b" and "b", and the last fits.
    for (size_t i = star; i <= text.size(); ++i) {
        if (Fits(text.substr(i), rest)) return true;
    }
    return false;
}

// What a window or a DTM shows may still be on its way from the device.
std::string Expect(Session& session, Words words) {
    constexpr DWORD kPause = 100;  // ms
    const auto last = std::chrono::steady_clock::now() + std::chrono::seconds(10);
    // lookedFor is empty unless the last command only looks, so a command that changes something
    // is not run again here.
    while (!Fits(session.result, words[0]) && !session.lookedFor.empty() && !session.frame.cancelled &&
           std::chrono::steady_clock::now() < last) {
        session.frame.Serve(kPause);
        // RunCommand may move newsFrom. Putting it back lets a later "wait" or "never" start where
        // it would have without the repeats.
        const size_t newsFrom = session.newsFrom;
        // A copy of the words, because the command that runs may replace lookedFor while they are
        // still in use.
        RunCommand(session, std::vector(session.lookedFor));
        session.newsFrom = newsFrom;
    }
    if (!Fits(session.result, words[0]))
        throw std::runtime_error("expected \"" + words[0] + "\", but the last answer is \"" + session.result +
                                 "\"");
    return {};
}

std::string Fails(Session& session, Words words) {
    try {
        RunCommand(session, words);
    } catch (const std::exception& error) {
        // The error text becomes the last answer, so an "expect" after it can check the wording.
        return session.result = error.what();
    }
    // Stands outside the try, or its own error would count as the failure that was wanted.
    throw std::runtime_error("\"" + words[0] + "\" should have failed");
}

std::string Wait(Session& session, Words words) {
    const DWORD limit = words.size() > 1 ? static_cast<DWORD>(RealNumberOf(words[1]) * 1000) : 60000;
    const DWORD begin = GetTickCount();
    for (;;) {
        const std::string line = session.frame.transcript->Find(session.newsFrom, words[0]);
        if (!line.empty()) return session.result = line;
        // The subtraction is unsigned and holds when the tick count wraps: from 0xFFFFFF00 to
        // 0x100 is 0x200, or 512 ms. The transcript is searched before the time is tested, so a
        // line that is already there counts even with a limit of 0.
        const DWORD passed = GetTickCount() - begin;
        if (session.frame.cancelled) throw std::runtime_error("cancelled");
        if (passed >= limit) throw std::runtime_error("\"" + words[0] + "\" has not come");
        session.frame.transcript->WaitForNews(limit - passed);
    }
}

// Looks once, at the transcript as it stands, and does not wait for more.
std::string Never(Session& session, Words words) {
    const std::string line = session.frame.transcript->Find(session.newsFrom, words[0]);
    if (!line.empty()) throw std::runtime_error("this should not have happened: " + line);
    return {};
}

std::string Pause(Session& session, Words words) {
    const DWORD time = static_cast<DWORD>(RealNumberOf(words[0]) * 1000), begin = GetTickCount();
    // Serves in slices of at most 500 ms, so that a cancel is seen between them: 1200 ms can go as
    // 500, 500 and 200.
    for (DWORD passed = 0; passed < time && !session.frame.cancelled; passed = GetTickCount() - begin)
        session.frame.Serve(std::min<DWORD>(time - passed, 500));  // Ctrl-C ends it
    return {};
}

constexpr Command kCommands[] = {
    {"say", "[TEXT ...]", "print a text",
     [](Session& session, Words words) {
         std::string text;
         for (const std::string& word : words) text += (text.empty() ? "" : " ") + word;
         session.print(text);
         return std::string();
     }},
    {"title", "TEXT", "print the title of what follows",
     [](Session& session, Words words) {
         session.print("\n" + words[0] + "\n" + std::string(words[0].size(), '-'));
         return std::string();
     }},
    {"expect", "TEXT", "fail unless the last answer is TEXT, or soon becomes it; * stands for anything",
     Expect},
    {"fails", "COMMAND [WORD ...]", "fail unless the command fails; its error is the answer", Fails},
    {"wait", "TEXT [SECONDS]", "wait until TEXT stands in the transcript since the last command", Wait},
    {"never", "TEXT", "fail when TEXT stands in the transcript since the last command", Never},
    {"pause", "SECONDS", "let the DTMs work", Pause},
    {"run", "FILE", "run the commands of a file",
     [](Session& session, Words words) {
         RunScriptFile(session, words[0]);
         return std::string();
     }},
    {"help", "[WORD|all]", "how to begin, and the usual commands; or all with WORD in their name or title",
     Help},
    {"quit", "", "release everything and end",
     [](Session& session, Words) {
         // Only sets the mark; whoever runs the commands has to look at it.
         session.ended = true;
         return std::string();
     }},
};

}  // namespace

const CommandGroup kScriptCommands{"Scripts", kCommands};
