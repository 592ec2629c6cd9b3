// The pages: created with the control, bound to the DTM when they are needed, shown one at a time.

#include <algorithm>

#include "platform/window/property_page.h"
#include "toolkit/device/DeviceRules.h"
#include "toolkit/include/EDD/EDD_Functions.h"
#include "toolkit/include/PageInformation.h"
#include "toolkit/include/PageMessages.h"
#include "toolkit/include/ParameterizationControl.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/qoFDT_Log.h"
#include "toolkit/include/qoFDT_ValueLists.h"
#include "toolkit/parameters/qoFDT_ParameterHandlerImpl.h"

using Control = ParameterizationControl;

namespace {

// What a page tells of itself, while it is needed.
struct PageInfo : PROPPAGEINFO {
    explicit PageInfo(IPropertyPage* page) : PROPPAGEINFO{.cb = sizeof(PROPPAGEINFO)} {
        if (page) page->GetPageInfo(this);
    }
    PageInfo(const PageInfo&) = delete;
    PageInfo& operator=(const PageInfo&) = delete;
    ~PageInfo() { FreePageInfo(*this); }

    std::u16string Title() const { return pszTitle ? std::u16string(pszTitle) : std::u16string(); }
};

}  // namespace

IPropertyPage* Control::PageAt(int number) const {
    const auto place = static_cast<size_t>(number);
    return number >= 0 && place < m_pages.size() ? m_pages[place].page.p : nullptr;
}

std::vector<CLSID> Control::PageClasses() const {
    std::vector<CLSID> classes;
    for (const pages::PageEntry& entry : m_pageList) {
        for (const int position : {entry.position, entry.secondPosition}) {
            if (position < 0) continue;
            const auto place = static_cast<size_t>(position);
            if (place >= classes.size()) classes.resize(place + 1);
            classes[place] = GuidFromText(entry.classId).value();
        }
    }
    return classes;
}

// All pages get windows of this size, so that none ends before the others.
SIZE Control::LargestPage() const {
    SIZE largest{};
    for (const pages::PageEntry& entry : m_pageList) {
        largest.cx = std::max<LONG>(largest.cx, DialogX(entry.Width()));
        largest.cy = std::max<LONG>(largest.cy, DialogY(entry.Height()));
    }
    return largest;
}

HRESULT Control::GetPages(CAUUID* pages) {
    return Guarded([&] { return ListPages(PageClasses(), pages); });
}

// --- Their life -------------------------------------------------------------------------------------------

// One that cannot be created is left out.
HRESULT Control::CreatePages() {
    for (const CLSID& id : PageClasses()) {
        Page& made = m_pages.emplace_back();
        if (FAILED(made.page.CoCreateInstance(id))) continue;
        const CComPtr<IPropertyPage> page(made.page);
        page->SetPageSite(this);
        IUnknown* dtm = m_dtmObject;
        page->SetObjects(1, &dtm);
        if (const CComQIPtr<IDevicePage> devicePage(page); devicePage) devicePage->SetOnlineMode(m_online);
        // Lets it find its title in the user's language.
        VARIANT_BOOL done = VARIANT_FALSE;
        if (const CComQIPtr<IqoFdtPropertyPageControl> control(page); control)
            control->Init(nullptr, m_dtmObject, &done);
    }
    return S_OK;
}

HRESULT Control::ReleasePages() {
    for (const Page& each : std::exchange(m_pages, {})) {
        if (!each.page) continue;
        const CComQIPtr<IqoFdtPropertyPageControl> control(each.page);
        VARIANT_BOOL done = VARIANT_FALSE;
        if (control && each.bound) control->PrepareToRelease(&done);
        each.page->SetPageSite(nullptr);
        each.page->SetObjects(0, nullptr);
        each.page->Deactivate();
    }
    return S_OK;
}

// The page gets its window, registers itself with the DTM and shows the values.
bool Control::BindPage(int number) {
    const CComPtr<IPropertyPage> page(PageAt(number));
    if (!page) return false;
    if (m_pages[static_cast<size_t>(number)].bound) return true;
    const SIZE size = LargestPage();
    const RECT place{0, 0, size.cx, size.cy};
    page->Activate(m_area.Container(), &place, TRUE);
    const CComQIPtr<IqoFdtPropertyPageControl> control(page);
    VARIANT_BOOL done = VARIANT_FALSE;
    if (!control || FAILED(control->Init(m_functionCall, m_dtmObject, &done)) || !done) return false;
    if (PageAt(number) != page) {  // the control was released meanwhile
        control->PrepareToRelease(&done);
        return false;
    }
    m_pages[static_cast<size_t>(number)].bound = true;

    const CComQIPtr<IqoFdtActiveX4> events(page);
    if (!events) return true;
    events->ActiveXMessage(CComVariant(AXM_DATA_SET_LOCKED), CComVariant(m_dataSetLocked));
    for (const DWORD id : std::vector(m_changedValues)) {
        CComVariant change;
        PackVariantPair(CComVariant(id), CComVariant(), &change);
        events->ActiveXMessage(CComVariant(DWORD{AXM_DISPLAY_VALUE_CHANGED}), change);
    }
    return true;
}

// Offline all pages that are offered take part from the start: one tells the other of a new unit.
HRESULT Control::ShowFirstPage() {
    if (!m_tree.Window()) return S_FALSE;
    int bound = 0;
    for (int number = 0; number < static_cast<int>(m_pages.size()); ++number)
        if ((!m_online || bound == 0) && IsOffered(number)) bound += BindPage(number);
    if (bound == 0) return S_FALSE;
    ShowTree();
    ShowIdentification();
    Translate();
    AskForReading();
    ShowTransfer();
    SetFocus(FirstButton(false));
    return S_OK;
}

// A page may have something to end on the device when it is hidden.
HRESULT Control::HideLastPage() {
    const CComPtr<IPropertyPage> page(PageAt(std::exchange(m_shownPage, PageTree::kNoPage)));
    if (page) page->Show(SW_HIDE);
    return S_OK;
}

// --- Showing ----------------------------------------------------------------------------------------------

bool Control::IsOffered(int number) const {
    const DeviceDescription& device = m_profile.device();
    return IsMenuAvailableForDeviceType(device.Tables(), static_cast<DWORD>(number),
                                        ViewDataSet(device, m_dtm), m_online);
}

// Hiding a page may wait for the device, and the user choose another one meanwhile.
void Control::ShowPage(int number) {
    m_chosenPage = number;
    if (m_shownPage == number) return;  // the tree was built anew: showing it again would repeat its action
    const ScopedCount busy(m_busy);
    HideLastPage();
    if (m_chosenPage != number || !BindPage(number) || m_chosenPage != number) return;
    const CComPtr<IPropertyPage> page(PageAt(number));
    if (!page) return;
    m_shownPage = number;
    page->Show(SW_SHOW);
    if (m_shownPage == number) TakeContentSize();
    GoOnlineAgain();
}

// Some pages follow the size of the area, and then have another one themselves.
void Control::TakeContentSize() {
    const CComPtr<IPropertyPage> page(PageAt(m_shownPage));
    const CComQIPtr<IDevicePage> devicePage(page);
    if (!page) return;
    if (devicePage) devicePage->ResizePage();
    m_area.SetContentSize(PageInfo(page).size);
    if (devicePage) devicePage->ResizePage();
}

HRESULT Control::SetTreeRoot() {
    SendMessageA(m_tree.Window(), TVM_SELECTITEM, TVGN_CARET, 0);
    return S_OK;
}

// --- The tree ---------------------------------------------------------------------------------------------

void Control::ShowTree() {
    const DeviceDescription& device = m_profile.device();
    const DataSetView view = ViewDataSet(device, m_dtm);
    std::vector<PageTree::Entry> entries;
    for (int number = 0; number < static_cast<int>(m_pages.size()); ++number) {
        const CComPtr<IPropertyPage> page(PageAt(number));
        if (page && IsMenuAvailableForDeviceType(device.Tables(), static_cast<DWORD>(number), view, m_online))
            entries.push_back({number, PageInfo(page).Title()});
    }
    m_tree.Show(entries);
    if (!m_tree.Select(m_chosenPage)) m_tree.SelectFirst();
    RefreshStates();
}

// Pages tell of each parameter that changes, so it is done once for many of them.
void Control::RefreshStates() {
    if (!std::exchange(m_refreshPosted, true)) PostMessageA(m_hWnd, kRefreshStates, 0, 0);
}

LRESULT Control::OnRefreshStates(UINT, WPARAM, LPARAM, BOOL&) {
    m_refreshPosted = false;
    m_tree.ShowStates([this](int number) { return StateOf(number); });
    return 0;
}

PageTree::State Control::StateOf(int number) const {
    const CComQIPtr<IqoFdtActiveXInfo> info(PageAt(number));
    if (!info || !m_pages[static_cast<size_t>(number)].bound) return PageTree::Unchanged;
    CComVariant state;
    if (FAILED(info->GetActiveXInformation(CComVariant(kDataState), &state)) ||
        FAILED(state.ChangeType(VT_UI4)))
        return PageTree::Unchanged;
    return static_cast<PageTree::State>(std::min<ULONG>(state.ulVal, PageTree::Invalid));
}

bool Control::HasChanges() const {
    return m_outOfForce || std::ranges::any_of(m_pages, [](const Page& each) {
               return each.page && each.page->IsPageDirty() == S_OK;
           });
}

LRESULT Control::OnSelecting(int, NMHDR* notice, BOOL&) {
    m_tree.OnSelection(*reinterpret_cast<NMTREEVIEWA*>(notice), false);
    return FALSE;
}

// A folder has no page of its own: it shows the first one.
LRESULT Control::OnSelected(int, NMHDR* notice, BOOL&) {
    if (m_tree.IsBuilding() || !IsOpen()) return 0;
    m_tree.OnSelection(*reinterpret_cast<NMTREEVIEWA*>(notice), true);
    const int selected = m_tree.SelectedPage();
    const int number = selected == PageTree::kNoPage ? 0 : selected;
    ShowPage(number);
    if (!IsOpen() || m_chosenPage != number) return 0;
    if (m_online) SetParamValueInt(m_dtm, number, Tables().signals.currentPage);  // live values follow it
    if (IsLogEnabled()) WriteLogLine(("next page: " + ToUtf8(PageInfo(PageAt(number)).Title())).c_str());
    return 0;
}

LRESULT Control::OnExpanded(int, NMHDR* notice, BOOL&) {
    m_tree.OnExpanded(*reinterpret_cast<NMTREEVIEWA*>(notice));
    RefreshStates();
    return 0;
}
