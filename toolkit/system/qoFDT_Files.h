#pragma once

// Where a library finds its own files, and its texts from files and resources. Paths may be web addresses
// too.

#include <string>

#include "platform/platform.h"

// The full path of the library that carries this copy of the toolkit.
std::string GetModulePath();

// Up to and with the last "/" or "\"; null without one.
CComBSTR FolderOfPath(const OLECHAR* path);
// Behind the last "/" or "\"; null when nothing is there.
CComBSTR FileNameOfPath(const OLECHAR* path);
// The last "." of a file name, else the closing zero; null for null.
const char* FindExtension(const char* path);

bool IsUrlOrAbsolutePath(const OLECHAR* path);
// A relative path counts from the library's folder.
CComBSTR MakeAbsolutePath(const OLECHAR* path);
// The same; with searchModuleFolder a file that is not there is taken from the library's folder.
CComBSTR ResolveDocumentPath(const OLECHAR* path, bool searchModuleFolder);

// False for a folder.
bool FileExists(const OLECHAR* path);
// The first file of that name (wildcards allowed) in the folder, else in the folders below it. S_FALSE when
// there is none.
HRESULT FindFileInFolderTree(const OLECHAR* folder, const OLECHAR* fileName, BSTR* path);

// The UTF-8 text of a file, up to its first zero.
HRESULT ReadFileToBstr(const OLECHAR* path, BSTR* text);
// The text of an HTML resource; E_FAIL when it is missing or empty.
HRESULT GetHtmlResource(WORD id, BSTR* text, HMODULE module);
