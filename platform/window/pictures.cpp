#include "platform/window/pictures.h"

#include <atomic>
#include <cstring>
#include <optional>

#include "platform/system/files.h"
#include "platform/system/resources.h"
#include "platform/window/desktop.h"

HGDIOBJ GraphicObjects::Add(std::vector<Picture> pictures) {
    static std::atomic<std::uintptr_t> last{0x1000};
    const auto handle = reinterpret_cast<HGDIOBJ>(++last);
    m_objects[handle] = std::move(pictures);
    return handle;
}

std::vector<Picture>* GraphicObjects::Find(HGDIOBJ object) {
    const auto found = m_objects.find(object);
    return found == m_objects.end() ? nullptr : &found->second;
}

namespace {

GraphicObjects& Objects() {
    return Desktop::Current().objects;
}

// --- Pictures drawn as text -----------------------------------------------------------------------------

std::uint32_t PixelOf(char letter) {
    switch (letter) {
        case 'K':
            return 0xFF000000;
        case 'W':
            return 0xFFFFFFFF;
        case 'g':
            return 0xFF808080;
        case 'l':
            return 0xFFC0C0C0;
        case 'R':
            return 0xFFD00000;
        case 'G':
            return 0xFF008000;
        case 'B':
            return 0xFF0000C0;
        case 'Y':
            return 0xFFE0C000;
        default:
            return 0;
    }
}

Picture ReadDrawnPicture(std::string_view text) {
    Picture picture;
    while (!text.empty()) {
        const std::size_t end = std::min(text.find('\n'), text.size());
        const std::string_view row = text.substr(0, end);
        if (!row.empty()) {
            if (picture.height == 0) picture.width = static_cast<int>(row.size());
            for (int x = 0; x < picture.width; ++x)
                picture.pixels.push_back(
                    static_cast<std::size_t>(x) < row.size() ? PixelOf(row[static_cast<std::size_t>(x)]) : 0);
            ++picture.height;
        }
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return picture;
}

// --- BMP files ------------------------------------------------------------------------------------------

constexpr int kLongestSide = 8192;
constexpr DWORD kLargestFile = 64u << 20;

std::optional<std::string> ReadWholeFile(LPCSTR path) {
    const HANDLE file = CreateFileA(path, GENERIC_READ, FILE_SHARE_READ, nullptr, OPEN_EXISTING, 0, nullptr);
    if (file == INVALID_HANDLE_VALUE) return std::nullopt;
    std::string bytes;
    const DWORD size = GetFileSize(file, nullptr);
    DWORD read = 0;
    bool good = size != INVALID_FILE_SIZE && size <= kLargestFile;
    if (good) {
        bytes.resize(size);
        good = ReadFile(file, bytes.data(), size, &read, nullptr) && read == size;
    }
    CloseHandle(file);
    return good ? std::optional(std::move(bytes)) : std::nullopt;
}

template <class T>
T Number(const std::string& bytes, std::size_t offset) {
    T value{};
    if (offset + sizeof value <= bytes.size()) std::memcpy(&value, bytes.data() + offset, sizeof value);
    return value;
}

// Uncompressed files of 1, 4, 8, 24 and 32 bits a pixel.
std::optional<Picture> ReadBmp(const std::string& bytes) {
    constexpr std::size_t kFileHeader = 14, kInfoHeader = 40;
    if (bytes.size() < kFileHeader + kInfoHeader || bytes.compare(0, 2, "BM") != 0) return std::nullopt;
    const auto pixels = Number<std::uint32_t>(bytes, 10);
    const auto header = Number<std::uint32_t>(bytes, 14);
    const auto width = Number<std::int32_t>(bytes, 18);
    const auto signedHeight = Number<std::int32_t>(bytes, 22);
    const auto bits = Number<std::uint16_t>(bytes, 28);
    const auto compression = Number<std::uint32_t>(bytes, 30);
    const bool known = bits == 1 || bits == 4 || bits == 8 || bits == 24 || bits == 32;
    if (!known || compression != 0 || header < kInfoHeader || header > bytes.size() || width <= 0 ||
        width > kLongestSide || signedHeight == 0 || signedHeight < -kLongestSide ||
        signedHeight > kLongestSide)
        return std::nullopt;

    const int height = signedHeight < 0 ? -signedHeight : signedHeight;
    const std::size_t rowSize = (static_cast<std::size_t>(width) * bits + 31) / 32 * 4;
    if (pixels > bytes.size() || bytes.size() - pixels < rowSize * static_cast<std::size_t>(height))
        return std::nullopt;

    Picture picture{width, height, {}};
    picture.pixels.reserve(static_cast<std::size_t>(width) * static_cast<std::size_t>(height));
    for (int y = 0; y < height; ++y) {
        const int stored = signedHeight > 0 ? height - 1 - y : y;  // usually the lowest row comes first
        const std::size_t row = pixels + rowSize * static_cast<std::size_t>(stored);
        for (int x = 0; x < width; ++x) {
            const std::size_t bit = static_cast<std::size_t>(x) * bits;
            std::size_t colour = row + bit / 8;
            if (bits <= 8) {
                const auto byte = static_cast<unsigned char>(bytes[colour]);
                const unsigned index = byte >> (8 - bits - bit % 8) & ((1u << bits) - 1);
                colour = kFileHeader + header + 4 * index;
                if (colour + 3 > pixels) return std::nullopt;  // outside of the palette
            }
            const auto part = [&](std::size_t i) {
                return static_cast<std::uint32_t>(static_cast<unsigned char>(bytes[colour + i]));
            };
            picture.pixels.push_back(0xFF000000 | part(2) << 16 | part(1) << 8 | part(0));
        }
    }
    return picture;
}

}  // namespace

const Picture* PictureOf(HGDIOBJ object, int index) {
    const auto* pictures = Objects().Find(object);
    if (!pictures || index < 0 || static_cast<std::size_t>(index) >= pictures->size()) return nullptr;
    return &(*pictures)[static_cast<std::size_t>(index)];
}

BOOL DeleteObject(HGDIOBJ object) {
    return Objects().Remove(object);
}

HGDIOBJ LoadImageA(HINSTANCE module, LPCSTR name, UINT type, int, int, UINT flags) {
    if (flags & LR_LOADFROMFILE) {
        const auto bytes = name && type == IMAGE_BITMAP ? ReadWholeFile(name) : std::nullopt;
        auto picture = bytes ? ReadBmp(*bytes) : std::nullopt;
        return picture ? Objects().Add({std::move(*picture)}) : nullptr;
    }
    const WORD resourceType = type == IMAGE_ICON ? RT_ICON : RT_BITMAP;
    const HRSRC resource = FindResourceA(module, name, MAKEINTRESOURCEA(resourceType));
    return resource ? Objects().Add({ReadDrawnPicture(resource->bytes)}) : nullptr;
}

HICON LoadIconA(HINSTANCE module, LPCSTR name) {
    return LoadImageA(module, name, IMAGE_ICON, 0, 0, 0);
}

BOOL DestroyIcon(HICON icon) {
    return DeleteObject(icon);
}

HIMAGELIST ImageList_Create(int, int, UINT, int, int) {
    return Objects().Add({});
}

int ImageList_AddIcon(HIMAGELIST handle, HICON icon) {
    auto* list = Objects().Find(handle);
    const Picture* picture = PictureOf(icon);
    if (!list || !picture) return -1;
    list->push_back(Picture(*picture));
    return static_cast<int>(list->size()) - 1;
}

BOOL ImageList_Destroy(HIMAGELIST list) {
    return DeleteObject(list);
}
