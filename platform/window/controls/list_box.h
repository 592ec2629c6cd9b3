/*
 * Declares a list control whose texts, data and marks live in one ListItems, with the
 * LBS_MULTIPLESEL style read anew on each call to decide whether one item or several may be
 * marked.
 */
#pragma once

#include "platform/window/controls.h"
#include "platform/window/controls/list_items.h"
#include "platform/window/model.h"

class PLATFORM_API ListBox final : public Window {
public:
    ListBox() : Window(WindowKind::ListBox) {}

    const std::vector<ListItem>& Items() const { return m_items.All(); }
    bool Multiple() const { return Style() & LBS_MULTIPLESEL; }
    int Selection() const;  // the first selected item, -1 for none

    std::string DescribeState() const override;
    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;

private:
    LRESULT SelectOne(LONG index);
    LRESULT Mark(bool on, LONG index);
    void Pick(LONG index);

    ListItems m_items;
};
