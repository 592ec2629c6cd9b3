#pragma once

// How windows look is the view's matter. A window that draws itself answers WM_GETDRAWING with a list of
// things to paint; views paint it, tests read it.

#include <string>
#include <vector>

#include "platform/window/window.h"

using COLORREF = DWORD;  // 0x00BBGGRR
constexpr COLORREF RGB(int red, int green, int blue) {
    return static_cast<COLORREF>(red | green << 8 | blue << 16);
}

enum class TextPlace { Left, Center, Right };

// A filled rectangle, a line between the corners, or a text inside the rectangle.
struct DrawItem {
    enum class Kind { Rectangle, Line, Text } kind;
    RECT place;
    COLORREF colour;
    std::u16string text = {};
    TextPlace align = TextPlace::Left;
    int height = 11;  // of the letters
    bool bold = false;
    int blinkTime = 0;  // milliseconds for which people see it and do not see it in turn; 0: always
};
using DrawList = std::vector<DrawItem>;

inline constexpr UINT WM_GETDRAWING = 0xBF10;  // lParam: DrawList* to add to
PLATFORM_API DrawList DrawingOf(HWND window);

inline constexpr int COLOR_BTNFACE = 15;
PLATFORM_API COLORREF GetSysColor(int index);

// --- Pictures -------------------------------------------------------------------------------------------
// Handles from a table;
// what is gone stays gone.

using HGDIOBJ = struct GdiObject*;
using HBITMAP = HGDIOBJ;
using HICON = HGDIOBJ;
using HIMAGELIST = HGDIOBJ;
PLATFORM_API BOOL DeleteObject(HGDIOBJ object);

// Rows from the top, each pixel 0xAARRGGBB.
struct Picture {
    int width = 0;
    int height = 0;
    std::vector<std::uint32_t> pixels;
};
// Null when there is no such picture. An image list has several.
PLATFORM_API const Picture* PictureOf(HGDIOBJ object, int index = 0);

// Pictures among a library's resources are drawn as text, one line a row and one character a pixel: "." shows
// what lies behind, K black, W white, g grey, l light grey, R red, G green, B blue, Y yellow.
inline constexpr WORD RT_BITMAP = 2;
inline constexpr WORD RT_ICON = 3;
inline constexpr UINT IMAGE_BITMAP = 0;
inline constexpr UINT IMAGE_ICON = 1;
inline constexpr UINT LR_LOADFROMFILE = 0x0010;
// From the module's resources, or with LR_LOADFROMFILE from a BMP file; null on failure. A size of 0 takes
// the picture's own.
PLATFORM_API HGDIOBJ LoadImageA(HINSTANCE module, LPCSTR name, UINT type, int width, int height, UINT flags);
PLATFORM_API HICON LoadIconA(HINSTANCE module, LPCSTR name);
PLATFORM_API BOOL DestroyIcon(HICON icon);

inline constexpr UINT ILC_MASK = 0x0001;
inline constexpr UINT ILC_COLOR4 = 0x0004;
PLATFORM_API HIMAGELIST ImageList_Create(int width, int height, UINT flags, int count, int grow);
PLATFORM_API int ImageList_AddIcon(HIMAGELIST list, HICON icon);  // its index; -1 on failure
PLATFORM_API BOOL ImageList_Destroy(HIMAGELIST list);
