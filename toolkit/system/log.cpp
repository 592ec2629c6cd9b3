/*
 * Writes time-stamped lines to a log file and to the debugger output. SetLogSettings swaps in a
 * new immutable settings object, and writers work on the one they picked up, without holding the
 * lock. BeginLogFile creates the folders and removes the old file; AppendLine creates the file but
 * no folders, and drops the line when it cannot open it.
 */
#include "toolkit/include/qoFDT_Log.h"

#include <atomic>
#include <memory>
#include <mutex>

namespace {

struct Log {
    // Lets callers find out that logging is off without taking a lock.
    std::atomic<bool> isEnabled = false;
    std::mutex settingsLock;
    std::shared_ptr<const LogSettings> settings = std::make_shared<LogSettings>();
    std::mutex fileLock;  // from opening to closing the file: lines stay whole and in order
    std::string begun;    // the file that this process has begun
};

Log& TheLog() {
    static Log log;
    return log;
}

std::shared_ptr<const LogSettings> CurrentSettings() {
    const std::lock_guard guard(TheLog().settingsLock);
    return TheLog().settings;
}

std::string FilePath(const LogSettings& settings) {
    return settings.folder.empty() ? std::string() : settings.folder + "\\" + settings.fileName;
}

void AppendLine(const std::string& path, const std::string& text) {
    const std::lock_guard guard(TheLog().fileLock);
    // With append access alone each write goes to the current end of the file, even if another
    // process writes to it too.
    const HANDLE file = CreateFileA(path.c_str(), FILE_APPEND_DATA, FILE_SHARE_READ | FILE_SHARE_WRITE,
                                    nullptr, OPEN_ALWAYS, FILE_ATTRIBUTE_NORMAL, nullptr);
    if (file == INVALID_HANDLE_VALUE) return;
    SYSTEMTIME now;
    GetLocalTime(&now);
    const std::string line =
        FormatText("%02u:%02u:%02u.%03u: ", now.wHour, now.wMinute, now.wSecond, now.wMilliseconds) + text +
        " \r\n";
    DWORD written = 0;
    WriteFile(file, line.data(), static_cast<DWORD>(line.size()), &written, nullptr);
    CloseHandle(file);
}

}  // namespace

void SetLogSettings(LogSettings settings) {
    // Read before the move below empties settings.
    const bool isEnabled = settings.enabled;
    auto shared = std::make_shared<const LogSettings>(std::move(settings));
    const std::lock_guard guard(TheLog().settingsLock);
    TheLog().settings = std::move(shared);
    TheLog().isEnabled = isEnabled;
}

void BeginLogFile() {
    const std::string folder = CurrentSettings()->folder, path = GetLogFilePath();
    const std::lock_guard guard(TheLog().fileLock);
    // Repeated calls with the same path end here, so lines already written survive.
    if (path.empty() || std::exchange(TheLog().begun, path) == path) return;
    // Creates each level in turn: for "C:\logs\dtm" these are "C:\", "C:\logs\" and "C:\logs\dtm".
    // Levels that exist just fail, which is ignored.
    for (size_t i = 1; i <= folder.size(); ++i)
        if (i == folder.size() || folder[i - 1] == '\\' || folder[i - 1] == '/')
            CreateDirectoryA(folder.substr(0, i).c_str(), nullptr);
    DeleteFileA(path.c_str());
}

bool IsLogEnabled() {
    return TheLog().isEnabled;
}

std::string GetLogFilePath() {
    return FilePath(*CurrentSettings());
}

void WriteLog(const OLECHAR* text) {
    // Tested here as well to spare the conversion when logging is off.
    if (IsLogEnabled()) WriteLogA(ToUtf8(text ? text : u"").c_str());
}

void WriteLogA(const char* utf8) {
    if (!IsLogEnabled()) return;
    const auto settings = CurrentSettings();
    const std::string text = utf8 ? utf8 : "";
    OutputDebugStringA((settings->debugPrefix + text).c_str());
    const std::string path = FilePath(*settings);
    if (!path.empty()) AppendLine(path, text);
}
