#pragma once

#include <optional>
#include <utility>

#include "platform/window/controls.h"
#include "platform/window/model.h"

// A single line that a person edits.
class PLATFORM_API Edit final : public Window {
public:
    Edit() : Window(WindowKind::Edit) {}

    bool ReadOnly() const { return Style() & ES_READONLY; }
    // The selection lies between the two, in any order; the caret is at the second.
    std::size_t Anchor() const { return m_anchor; }
    std::size_t Caret() const { return m_caret; }
    // Where the word around this place begins and ends; blanks part words.
    std::pair<std::size_t, std::size_t> WordAt(std::size_t place) const;

    void SetText(std::u16string text) override;
    std::string DescribeState() const override;
    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;

private:
    std::size_t SelectionStart() const { return std::min(m_anchor, m_caret); }
    std::size_t SelectionEnd() const { return std::max(m_anchor, m_caret); }
    void Select(std::size_t anchor, std::size_t caret);
    void MoveCaret(std::size_t caret, bool select);
    void Replace(std::size_t from, std::size_t to, std::u16string_view text);
    void TakeBack();
    std::size_t NextWord() const;
    std::size_t PreviousWord() const;
    void OnKey(WPARAM key);
    void OnCharacter(char16_t character);
    void Notify();

    std::size_t m_anchor = 0;
    std::size_t m_caret = 0;
    std::optional<std::u16string> m_before;  // the text before the last edit
    bool m_editing = false;                  // one edit lasts until the caret is moved
};

// Many lines that are only read.
class PLATFORM_API RichEdit final : public Window {
public:
    RichEdit() : Window(WindowKind::RichEdit) {}

    DWORD Background() const { return m_background; }  // COLORREF
    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;

private:
    DWORD m_background = 0x00FFFFFF;
};
