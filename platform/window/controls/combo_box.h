#pragma once

#include "platform/window/controls.h"
#include "platform/window/controls/list_items.h"
#include "platform/window/model.h"

// A list that opens below its selected item. Its text is that of the selected item.
class PLATFORM_API ComboBox final : public Window {
public:
    ComboBox() : Window(WindowKind::ComboBox) {}

    const std::vector<ListItem>& Items() const { return m_items.All(); }
    int Selection() const { return m_selection; }
    bool Open() const { return m_open; }
    int Marked() const { return m_marked; }          // the item that Enter picks while the list is open
    int ListHeight() const { return m_listHeight; }  // closed part included
    bool Editable() const { return (Style() & CBS_DROPDOWNLIST) == CBS_DROPDOWN; }

    std::string DescribeState() const override;
    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;

private:
    LRESULT Select(LONG index);
    LRESULT Delete(LONG index);
    void SetOpen(bool open);  // by a person
    void Pick(int index);
    void Mark(int index);
    void OnKey(WPARAM key);
    void OnCharacter(char16_t character);
    int FindTyped() const;
    void MakeEditField();
    void OnEditField(WORD code);

    ListItems m_items;
    int m_selection = -1;
    int m_marked = -1;
    int m_listHeight = 0;
    bool m_open = false;
    std::u16string m_typed;  // of an item's name, until a pause
    DWORD m_lastTyped = 0;
    bool m_silent = false;  // a program fills the edit field
};
