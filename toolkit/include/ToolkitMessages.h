#pragma once

#include "platform/platform.h"

// A text that the toolkit shows: translated when the DTM object has a translation of it, else the built-in
// English one; null for an unknown id. "%s" in a text is a place to fill, not a format: translations are
// data.
CComBSTR GetToolkitMessage(IUnknown* dtm, LONG id);

// A text from the library's string table, translated when there is a translation.
CComBSTR LoadUserMessage(IUnknown* dtm, UINT resource);

// The strings that engines load. They stand behind the library's own table, so that none can be missing.
std::span<const ResourceString> EngineTexts();

// The text with the first "%s" replaced.
CComBSTR FillPlaceholder(const CComBSTR& text, std::u16string_view value);
// Each by the next value. What a person typed may hold "%s", too, and stays as it is.
CComBSTR FillPlaceholders(const CComBSTR& text, std::initializer_list<std::u16string_view> values);
