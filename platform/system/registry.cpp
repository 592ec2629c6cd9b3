/*
 * Answers the registry calls from files. A call first turns its handle into a Key through KeyOf,
 * then encodes the names it was given and looks up how they are spelled on disk. Opening and
 * creating enter a new Key in a table shared by the process, whose number is the handle. Changes
 * are prepared or put aside under a scratch name and take effect by a rename while a WriteLock is
 * held.
 */
#include "platform/system/registry.h"

// The store is a folder tree under UserRoot()/registry: a key is a folder, a value a file "@name" in it
// ("@" alone is the default value) with the type's number on the first line and the data behind it.
// Readers take no lock, since values are replaced whole and keys vanish in one step. Writers, in all
// processes, queue at one lock file, so that no name comes into being twice with different case.

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <charconv>
#include <cstdio>
#include <cstring>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

#include "platform/system/files.h"
#include "platform/system/paths.h"
#include "platform/system/text.h"

namespace fs = std::filesystem;

namespace {

// Holds a path, not an open folder: when the key is deleted, its handle stays valid but lookups
// find nothing. The folder and access are set before the Key is shared; the lock guards subKeys.
struct Key {
    fs::path folder;
    REGSAM access = KEY_ALL_ACCESS;
    std::mutex lock;
    std::vector<std::string> subKeys;  // as listed when the enumeration last began
};

// Numbers are not used again, so a closed handle does not come to mean a later key. Counting
// starts at 1 because 0 would be a null handle.
struct OpenKeys {
    std::mutex lock;
    std::map<std::uintptr_t, std::shared_ptr<Key>> keys;
    std::uintptr_t next = 1;
};

// Not destroyed at exit, so that destructors of static objects and threads still running can close
// their keys.
OpenKeys& TheOpenKeys() {
    static OpenKeys* keys = new OpenKeys;
    return *keys;
}

fs::path StoreFolder() {
    return UserRoot() / "registry";
}

// File names must not hold "/", begin with "." (used for files in the making) or, as keys, with "@".
std::string FileNameOf(std::string_view name) {
    std::string encoded;
    for (std::size_t i = 0; i < name.size(); ++i) {
        const char c = name[i];
        // "%" is encoded too, or NameOf could not tell it from a code: "50%" becomes "50%25" and
        // "a/b" becomes "a%2Fb". "." and "@" matter only in front, so "a.b" stays as it is.
        if (c == '/' || c == '%' || (i == 0 && (c == '.' || c == '@'))) {
            char code[4];
            std::snprintf(code, sizeof code, "%%%02X", static_cast<unsigned char>(c));
            encoded += code;
        } else {
            encoded += c;
        }
    }
    return encoded;
}

std::string NameOf(std::string_view fileName) {
    std::string name;
    for (std::size_t i = 0; i < fileName.size(); ++i) {
        unsigned code = 0;
        // A "%" with fewer than two characters behind it is kept as it stands.
        if (fileName[i] == '%' && i + 2 < fileName.size() &&
            std::from_chars(&fileName[i + 1], &fileName[i + 3], code, 16).ec == std::errc()) {
            name += static_cast<char>(code);
            i += 2;
        } else {
            name += fileName[i];
        }
    }
    return name;
}

// Null and "" both give "@". A value called "@a" is stored as "@%40a".
std::string ValueFileName(LPCSTR valueName) {
    return "@" + FileNameOf(valueName ? valueName : "");
}

// Only "\" separates keys; a "/" belongs to the name and is encoded. Null or "" gives no parts,
// which means the key itself.
std::vector<std::string> PartsOf(LPCSTR subKey) {
    std::vector<std::string> parts = SplitPath(subKey ? subKey : "", '\\');
    for (std::string& part : parts) part = FileNameOf(part);
    return parts;
}

bool IsFolder(const fs::path& path) {
    std::error_code ignored;
    return fs::is_directory(path, ignored);
}

// The folder of an existing key, empty when it is missing.
fs::path FindKey(const fs::path& parent, const std::vector<std::string>& parts) {
    const fs::path folder = JoinIgnoringCase(parent, parts);
    // Without parts the parent is returned unchecked, so a predefined key can be opened before its
    // folder has been made.
    return parts.empty() || IsFolder(folder) ? folder : fs::path();
}

// Null for a handle that is not open. Predefined keys get a new Key at each call, so they follow
// UserRoot when it moves and have full access.
std::shared_ptr<Key> KeyOf(HKEY handle) {
    if (handle == HKEY_LOCAL_MACHINE || handle == HKEY_CLASSES_ROOT) {
        auto key = std::make_shared<Key>();
        key->folder = StoreFolder();
        // As DTM libraries write it: other spellings take a search.
        if (handle == HKEY_CLASSES_ROOT) key->folder = JoinIgnoringCase(key->folder, {"SOFTWARE", "Classes"});
        return key;
    }
    OpenKeys& open = TheOpenKeys();
    std::lock_guard guard(open.lock);
    const auto found = open.keys.find(reinterpret_cast<std::uintptr_t>(handle));
    // The shared pointer is copied under the lock, so a key closed by another thread lives on
    // until the call using it ends.
    return found == open.keys.end() ? nullptr : found->second;
}

HKEY Open(fs::path folder, REGSAM access) {
    auto key = std::make_shared<Key>();
    key->folder = std::move(folder);
    key->access = access;
    OpenKeys& open = TheOpenKeys();
    std::lock_guard guard(open.lock);
    // Entry and count change under one lock, so two threads cannot get the same number.
    open.keys.emplace(open.next, std::move(key));
    return reinterpret_cast<HKEY>(open.next++);
}

// Holds back all other writers, of this process too, as long as it lives.
class WriteLock {
public:
    // An flock belongs to the opened file, and each WriteLock opens its own; that is why it also
    // holds back threads of this process. For the same reason a second one in the same thread
    // would wait forever. Ask Error before writing: on failure the lock is not held.
    WriteLock() {
        std::error_code error;
        // The lock file lies in this folder, so the folder must come first. If it cannot be made,
        // the open below fails and gives the reason.
        fs::create_directories(StoreFolder(), error);
        m_file = open((StoreFolder() / ".lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0644);
        if (m_file < 0) {
            m_error = ErrorFromErrno(errno);
            return;
        }
        while (flock(m_file, LOCK_EX) != 0) {
            // A signal may interrupt the wait, which then starts again.
            if (errno == EINTR) continue;
            m_error = ErrorFromErrno(errno);
            return;
        }
    }
    ~WriteLock() {
        // Closing the file releases the lock.
        if (m_file >= 0) close(m_file);
    }
    WriteLock(const WriteLock&) = delete;
    WriteLock& operator=(const WriteLock&) = delete;

    DWORD Error() const { return m_error; }

private:
    int m_file = -1;
    DWORD m_error = ERROR_SUCCESS;
};

// A name that no other thread or process uses; files of such names are not part of the store.
fs::path ScratchName() {
    // The process number separates processes, the count separates threads. The name lies inside
    // the store so that a rename into place stays on one file system, where it is a single step.
    static std::atomic<unsigned> count{0};
    return StoreFolder() / (".new-" + std::to_string(getpid()) + "-" + std::to_string(++count));
}

std::optional<std::string> ReadWhole(const fs::path& path) {
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) return std::nullopt;
    std::string content;
    char buffer[1024];
    ssize_t size;
    // A value replaced during the loop does no harm: the open file keeps the old content to its
    // end.
    while ((size = read(file, buffer, sizeof buffer)) > 0)
        content.append(buffer, static_cast<std::size_t>(size));
    close(file);
    // A failed read gives nothing rather than the part read so far.
    if (size < 0) return std::nullopt;
    return content;
}

DWORD WriteWhole(const fs::path& path, std::string_view content) {
    // O_EXCL refuses a file that is already there instead of writing into it.
    const int file = open(path.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0644);
    if (file < 0) return ErrorFromErrno(errno);
    DWORD error = ERROR_SUCCESS;
    while (!content.empty() && error == ERROR_SUCCESS) {
        const ssize_t size = write(file, content.data(), content.size());
        if (size >= 0) {
            // A write may take only part of the data; the loop goes on with the rest.
            content.remove_prefix(static_cast<std::size_t>(size));
        } else if (errno != EINTR) {
            error = ErrorFromErrno(errno);
        }
    }
    // Closing can report a write that failed late. An earlier error is kept, as it is the cause.
    if (close(file) != 0 && error == ERROR_SUCCESS) error = ErrorFromErrno(errno);
    return error;
}

std::vector<std::string> ListSubKeys(const fs::path& folder) {
    std::vector<std::string> names;
    std::error_code error;
    for (fs::directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error)) {
        const std::string fileName = entry->path().filename();
        std::error_code ignored;
        // Values are plain files and drop out as such; the "." test drops deleted trees that are
        // still being removed.
        if (fileName[0] != '.' && entry->is_directory(ignored)) names.push_back(NameOf(fileName));
    }
    // Sorted as if case did not count, so "alpha" comes before "Beta".
    std::ranges::sort(names, {}, [](const std::string& name) { return ToUpper(name); });
    return names;
}

}  // namespace

// The access asked for is noted in the new Key, where RegSetValueExA looks at it. Without a subkey
// this gives a second handle to the same key, to be closed separately.
LONG RegOpenKeyExA(HKEY key, LPCSTR subKey, DWORD, REGSAM access, HKEY* result) {
    if (!result) return ERROR_INVALID_PARAMETER;
    *result = nullptr;
    const auto parent = KeyOf(key);
    if (!parent) return ERROR_INVALID_HANDLE;
    const auto parts = PartsOf(subKey);
    fs::path folder = FindKey(parent->folder, parts);
    if (folder.empty()) return ERROR_FILE_NOT_FOUND;
    *result = Open(std::move(folder), access);
    return ERROR_SUCCESS;
}

LONG RegCreateKeyExA(HKEY key, LPCSTR subKey, DWORD, LPSTR, DWORD, REGSAM access, void*, HKEY* result,
                     DWORD* disposition) {
    if (!result) return ERROR_INVALID_PARAMETER;
    *result = nullptr;
    const auto parent = KeyOf(key);
    if (!parent) return ERROR_INVALID_HANDLE;
    const auto parts = PartsOf(subKey);
    fs::path folder = parent->folder;
    for (const std::string& part : parts) folder /= part;
    // A key that exists in exactly this spelling is opened without waiting for writers.
    bool isNew = !IsFolder(folder);  // as it is written here
    if (isNew) {
        const WriteLock lock;
        if (lock.Error() != ERROR_SUCCESS) return static_cast<LONG>(lock.Error());
        // Asked again: another writer may have made the way to the predefined keys meanwhile.
        const auto again = KeyOf(key);
        if (!again) return ERROR_INVALID_HANDLE;
        // Searched under the lock, so existing folders keep their spelling: "Software\New" becomes
        // SOFTWARE/New when SOFTWARE is there. The key may turn out to exist after all, so isNew
        // is settled again.
        folder = JoinIgnoringCase(again->folder, parts);
        isNew = !IsFolder(folder);
        std::error_code error;
        fs::create_directories(folder, error);
        if (error) return static_cast<LONG>(ErrorFromErrno(error.value()));
    }
    if (disposition) *disposition = isNew ? REG_CREATED_NEW_KEY : REG_OPENED_EXISTING_KEY;
    *result = Open(std::move(folder), access);
    return ERROR_SUCCESS;
}

LONG RegCloseKey(HKEY key) {
    // Predefined keys are not in the table, so closing them changes nothing.
    if (key == HKEY_LOCAL_MACHINE || key == HKEY_CLASSES_ROOT) return ERROR_SUCCESS;
    OpenKeys& open = TheOpenKeys();
    std::lock_guard guard(open.lock);
    return open.keys.erase(reinterpret_cast<std::uintptr_t>(key)) ? ERROR_SUCCESS : ERROR_INVALID_HANDLE;
}

// Without data the call only reports type and size, so a caller can ask first and then bring a
// buffer.
LONG RegQueryValueExA(HKEY key, LPCSTR valueName, DWORD*, DWORD* type, BYTE* data, DWORD* size) {
    if (data && !size) return ERROR_INVALID_PARAMETER;
    const auto opened = KeyOf(key);
    if (!opened) return ERROR_INVALID_HANDLE;
    const std::string fileName = FindIgnoringCase(opened->folder, ValueFileName(valueName));
    if (fileName.empty()) return ERROR_FILE_NOT_FOUND;
    const auto content = ReadWhole(opened->folder / fileName);
    // Only the first line break counts; the data behind it may hold more of them.
    const std::size_t line = content ? content->find('\n') : std::string::npos;
    DWORD storedType = 0;
    if (line == std::string::npos ||
        std::from_chars(content->data(), content->data() + line, storedType).ec != std::errc()) {
        return ERROR_FILE_NOT_FOUND;  // deleted meanwhile, or damaged
    }
    const std::string_view stored = std::string_view(*content).substr(line + 1);
    // Read before *size is overwritten with the stored size.
    const DWORD room = size ? *size : 0;
    if (type) *type = storedType;
    if (size) *size = static_cast<DWORD>(stored.size());
    if (!data) return ERROR_SUCCESS;
    // Nothing is copied then: room 4 for 10 stored bytes gives ERROR_MORE_DATA and size 10.
    if (room < stored.size()) return ERROR_MORE_DATA;
    std::memcpy(data, stored.data(), stored.size());
    return ERROR_SUCCESS;
}

LONG RegSetValueExA(HKEY key, LPCSTR valueName, DWORD, DWORD type, const BYTE* data, DWORD size) {
    if (!data && size > 0) return ERROR_INVALID_PARAMETER;
    const auto opened = KeyOf(key);
    if (!opened) return ERROR_INVALID_HANDLE;
    if (!(opened->access & KEY_SET_VALUE)) return ERROR_ACCESS_DENIED;
    // The data follows byte for byte, with no closing zero added, so size must count one if it is
    // to be stored.
    std::string content = std::to_string(type) + "\n";
    if (size > 0) content.append(reinterpret_cast<const char*>(data), size);

    const WriteLock lock;
    if (lock.Error() != ERROR_SUCCESS) return static_cast<LONG>(lock.Error());
    std::string fileName = ValueFileName(valueName);
    // Looked up under the lock: otherwise two writers could both find nothing and create "@Name"
    // and "@name".
    if (const std::string found = FindIgnoringCase(opened->folder, fileName); !found.empty())
        fileName = found;
    const fs::path scratch = ScratchName();
    DWORD error = WriteWhole(scratch, content);
    // The rename replaces the value in one step, so a reader gets the old content or the new. It
    // fails when the key's folder has been deleted meanwhile.
    if (error == ERROR_SUCCESS && rename(scratch.c_str(), (opened->folder / fileName).c_str()) != 0) {
        error = ErrorFromErrno(errno);
    }
    if (error != ERROR_SUCCESS) unlink(scratch.c_str());
    return static_cast<LONG>(error);
}

LONG RegEnumKeyExA(HKEY key, DWORD index, LPSTR name, DWORD* nameSize, DWORD*, LPSTR, DWORD*, void*) {
    if (!name || !nameSize) return ERROR_INVALID_PARAMETER;
    const auto opened = KeyOf(key);
    if (!opened) return ERROR_INVALID_HANDLE;
    // Held to the end, since found refers into the list that another thread could replace.
    std::lock_guard guard(opened->lock);
    // The list is taken at index 0 and kept, so that keys made or deleted during the enumeration
    // do not shift the others. Predefined keys have no kept list and are listed at each call.
    if (index == 0 || opened->subKeys.empty()) opened->subKeys = ListSubKeys(opened->folder);
    if (index >= opened->subKeys.size()) return ERROR_NO_MORE_ITEMS;
    const std::string& found = opened->subKeys[index];
    // On entry the size includes the closing zero, on return it does not: "Alpha" needs 6 and
    // answers 5.
    if (*nameSize <= found.size()) return ERROR_MORE_DATA;
    std::memcpy(name, found.c_str(), found.size() + 1);
    *nameSize = static_cast<DWORD>(found.size());
    return ERROR_SUCCESS;
}

LONG RegDeleteTreeA(HKEY key, LPCSTR subKey) {
    const auto parent = KeyOf(key);
    if (!parent) return ERROR_INVALID_HANDLE;
    const auto parts = PartsOf(subKey);
    // The key itself cannot be deleted this way; a subkey must be named.
    if (parts.empty()) return ERROR_INVALID_PARAMETER;
    const fs::path scratch = ScratchName();
    {
        // Held for the search and the rename only. The rename takes the whole tree out of the
        // store at once, and the slower removal then keeps no writer waiting.
        const WriteLock lock;
        if (lock.Error() != ERROR_SUCCESS) return static_cast<LONG>(lock.Error());
        const fs::path folder = FindKey(parent->folder, parts);
        if (folder.empty()) return ERROR_FILE_NOT_FOUND;
        if (rename(folder.c_str(), scratch.c_str()) != 0) return static_cast<LONG>(ErrorFromErrno(errno));
    }
    std::error_code ignored;  // what is left behind is no part of the store any more
    fs::remove_all(scratch, ignored);
    return ERROR_SUCCESS;
}
