#pragma once

// The user interface of a DTM's offline and online parameterization: a tree of pages, the page that is shown,
// and OK, Cancel and Apply. A library derives it, gives it its class id and registers it:
//
//     class COnlineParameterize : public ParameterizationControl,
//                                 public CComCoClass<COnlineParameterize, &CLSID_OnlineParameterize> {
//     public:
//         COnlineParameterize() : ParameterizationControl(dn7::Profile(), dn7::PageClasses()) {}
//     };
//
// Pages show and check values and know what was changed. The control opens them, has them apply what they
// hold, and online sends the changes to the device. Its subjects stand in files of their own in
// toolkit/control. A page, the DTM and every wait may come back into the control, or close it: handlers that
// wait are marked busy, and what they need afterwards is looked up again.

#include <optional>
#include <set>
#include <vector>

#include "fdt/dtm.h"
#include "platform/window/control.h"
#include "platform/window/scroll_area.h"
#include "toolkit/control/Dialog.h"
#include "toolkit/control/DottedSplitter.h"
#include "toolkit/control/PageTree.h"
#include "toolkit/include/DeviceChange.h"
#include "toolkit/include/DeviceDescription.h"
#include "toolkit/include/DtmProfile.h"
#include "toolkit/include/PageTables.h"
#include "toolkit/include/interfaces/Device.h"
#include "toolkit/include/interfaces/Displays.h"
#include "toolkit/include/interfaces/Dtm.h"
#include "toolkit/include/interfaces/Parameters.h"
#include "toolkit/include/interfaces/Translation.h"
#include "toolkit/include/interfaces/UserInterfaces.h"

class ParameterizationControl : public CComObjectRootEx<CComSingleThreadModel>,
                                public IDispatchImpl<IOnlineParameterizeControl, OnlineParameterizeNames>,
                                public IDispatchImpl<IDeviceChanges>,
                                public IDispatchImpl<IDtmActiveXControl>,
                                public IDispatchImpl<IqoFdtActiveX4>,
                                public IDispatchImpl<IqoFdtActiveXInfo>,
                                public IDispatchImpl<IqoFdtTranslationEvent>,
                                public IDispatchImpl<_IMessageMediatorEvents>,
                                public IPropertyPageSite,
                                public ISpecifyPropertyPages,
                                public CComCompositeControl<ParameterizationControl> {
public:
    enum { IDD = IDD_PARAMETERIZATION };

    BEGIN_COM_MAP(ParameterizationControl)
    COM_INTERFACE_ENTRY_FUNC_BLIND(0, &AnswerIdentity)  // under the library's own id
    COM_INTERFACE_ENTRY(IDeviceChanges)
    COM_INTERFACE_ENTRY(IDtmActiveXControl)
    COM_INTERFACE_ENTRY(IqoFdtActiveX4)
    COM_INTERFACE_ENTRY(IqoFdtActiveXInfo)
    COM_INTERFACE_ENTRY(IqoFdtTranslationEvent)
    COM_INTERFACE_ENTRY(_IMessageMediatorEvents)
    COM_INTERFACE_ENTRY(IPropertyPageSite)
    COM_INTERFACE_ENTRY(ISpecifyPropertyPages)
    COM_INTERFACE_ENTRY_CHAIN(CControl)
    COM_INTERFACE_ENTRY_FUNC(__uuidof(IqoFdtTranslation), 0, &AnswerTranslation)  // the DTM's
    END_COM_MAP()

    BEGIN_MSG_MAP(ParameterizationControl)
    MESSAGE_HANDLER(WM_INITDIALOG, OnInitDialog)
    MESSAGE_HANDLER(WM_SIZE, OnSize)
    MESSAGE_HANDLER(WM_MOUSEACTIVATE, OnMouseActivate)
    MESSAGE_HANDLER(kCloseRequest, OnCloseRequest)
    MESSAGE_HANDLER(kRefreshStates, OnRefreshStates)
    MESSAGE_HANDLER(kGoOnline, OnGoOnline)
    COMMAND_HANDLER(IDOK, BN_CLICKED, OnButton)
    COMMAND_HANDLER(IDCANCEL, BN_CLICKED, OnButton)
    COMMAND_HANDLER(IDC_APPLY, BN_CLICKED, OnButton)
    NOTIFY_HANDLER(IDC_PAGE_TREE, TVN_SELCHANGING, OnSelecting)
    NOTIFY_HANDLER(IDC_PAGE_TREE, TVN_SELCHANGED, OnSelected)
    NOTIFY_HANDLER(IDC_PAGE_TREE, TVN_ITEMEXPANDED, OnExpanded)
    END_MSG_MAP()

    // IDtmActiveXControl
    HRESULT Init(BSTR invokeId, BSTR functionCall, IDtm* dtm, VARIANT_BOOL* result) override;
    HRESULT PrepareToRelease(VARIANT_BOOL* result) override;

    // IOnlineParameterizeControl
    HRESULT ChangedDataset(LONG command, LONG transaction, LONG member) override;
    HRESULT SetTreeRoot() override;
    // IDeviceChanges
    HRESULT TakeChange(ULONG parameter, VARIANT value, LONG unit) override;
    HRESULT GiveUpChange(ULONG parameter) override;

    // IqoFdtActiveX4. Frames open and close the control by IDtmActiveXControl.
    HRESULT SetDTMState(LONG state) override;
    HRESULT ErrorMsg(BSTR) override { return E_NOTIMPL; }
    HRESULT ErrorDevParResponse(VARIANT, BSTR, VARIANT) override { return S_OK; }
    HRESULT ActiveXMessage(VARIANT id, VARIANT data) override;
    HRESULT ActiveX_Initialize(IUnknown*, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT ActiveX_Release(VARIANT_BOOL*) override { return E_NOTIMPL; }

    // IqoFdtActiveXInfo
    HRESULT GetActiveXInformation(VARIANT kind, VARIANT* info) override;
    HRESULT SetActiveXInformation(VARIANT, VARIANT) override { return S_FALSE; }
    HRESULT SetContainer(IUnknown*) override { return S_OK; }

    // IqoFdtTranslationEvent
    HRESULT OnLanguageChanged(LCID languageId) override;

    // IPropertyPageSite, and the same call of IOleInPlaceActiveObject
    HRESULT OnStatusChange(DWORD flags) override;
    HRESULT GetLocaleID(LCID* locale) override;
    HRESULT GetPageContainer(IUnknown**) override { return E_NOTIMPL; }
    HRESULT TranslateAccelerator(MSG* message) override;

    // _IMessageMediatorEvents
    HRESULT PreTranslateMessage(MSG* message) override;

    // ISpecifyPropertyPages: those that the tree can show, by their numbers
    HRESULT GetPages(CAUUID* pages) override;

    // The frame has closed the window without asking.
    void OnFinalMessage(HWND window) override;

protected:
    // Both must outlive the object.
    ParameterizationControl(const DtmProfile& profile, std::span<const pages::PageEntry> pages);
    ~ParameterizationControl() = default;

private:
    static constexpr UINT kCloseRequest = 0x1600;
    static constexpr UINT kRefreshStates = 0x1601;
    static constexpr UINT kGoOnline = 0x1602;

    // --- Opening and closing (opening.cpp) ---

    // What one step has opened, its other half closes: when the control is released, and when a later step
    // fails.
    struct Step {
        HRESULT (ParameterizationControl::*open)();
        HRESULT (ParameterizationControl::*close)();
    };
    static const Step kSteps[];
    HRESULT Open();
    HRESULT Close();
    bool IsOpen() const { return m_openSteps > 0 && m_dtm; }
    bool IsOnline() const { return IsOpen() && m_state == dsONLINE; }
    const tables::DeviceTables& Tables() const { return m_profile.device().Tables(); }

    HRESULT Register();
    HRESULT Unregister();
    HRESULT ReadFunction();
    HRESULT ConnectDisplays();
    HRESULT DisconnectDisplays();
    HRESULT StartKeyboard();
    HRESULT StopKeyboard();
    HRESULT DisableFunction();
    HRESULT EnableFunction();
    HRESULT HoldDevice();
    HRESULT LetGoOfDevice();
    HRESULT CreatePages();
    HRESULT ReleasePages();
    HRESULT ShowFirstPage();
    HRESULT HideLastPage();
    HRESULT Nothing() { return S_OK; }

    // --- Pages and their tree (pages.cpp) ---

    struct Page {
        CComPtr<IPropertyPage> page;  // null: could not be created
        bool bound = false;           // knows the DTM and is registered there
    };
    IPropertyPage* PageAt(int number) const;  // null: there is none, or no more
    std::vector<CLSID> PageClasses() const;
    SIZE LargestPage() const;
    bool IsOffered(int number) const;
    bool BindPage(int number);
    void ShowPage(int number);
    void TakeContentSize();
    void ShowTree();
    void RefreshStates();  // of the tree's items, soon
    PageTree::State StateOf(int number) const;
    bool HasChanges() const;

    // --- Buttons (buttons.cpp) ---

    // Has all pages apply what they hold, and sends it to the device when online. False when something could
    // not be stored; the user has been told or sees the page.
    bool Store(bool closing);
    bool BringOnline();
    bool ApplyPages(int* refusing);  // ends with the page that refuses
    void ShowRefusingPage(int number);
    bool MayLoseChanges();  // asks the user, who may also store them now
    bool MayLeaveDifferences();
    void CloseSoon();
    void Apply();
    void ApplyAndClose();
    void Cancel();
    bool FocusButton(int id);
    void FocusPage();
    void EnableButtons();
    void SetDefaultButton();
    bool IsUsable(int id) const;

    // --- Changes for the device (writing.cpp) ---

    // One write command with all the changes that it carries.
    struct Write {
        LONG command;
        LONG transaction;  // -1: none
        std::vector<DeviceChange> changes;
    };
    void HoldBackCharacteristic();
    void EndOutOfForce();
    void BringIntoForce(std::vector<Write>& writes) const;
    bool MakeWayForPoints(std::vector<Write>& writes, bool* isThere);
    bool WriteAll(bool followUp);
    bool WriteOne(const Write& write, bool* isThere);
    void ReadFollowUps(const std::vector<Write>& writes);
    void AnnounceUnits(const std::vector<Write>& writes);
    void TellPages(const Write& write, bool accepted);

    // --- The DTM and the user (messages.cpp, status_line.cpp) ---

    HRESULT SendEvent(DWORD event, const CComVariant& data);
    LONG Ask(const CComBSTR& text, const CComBSTR& title, UINT style);  // MB_YESNO ...
    void TellTransactionError();
    CComPtr<IDtmDevice> Device() const;
    void WriteLogLine(const char* text) const;
    void GoOnlineAgain();
    void AskForReading();
    HRESULT OnParameterMessage(const VARIANT& data, bool stored);
    void TellDataSetState(bool changed);
    HRESULT ListParameters(VARIANT* list) const;

    void SetStatus(LONG field, LONG value);
    void ShowMode();
    void ShowReading(bool reading);
    void ShowTransfer();
    void ShowIdentification();
    void Translate();

    // --- Keyboard and layout (keyboard.cpp, layout.cpp) ---

    bool RefusesTyping(const MSG& message);
    bool HandleTab(MSG* message, bool back, bool control);
    bool PageHandles(MSG* message);
    void OnKeyHandled(const MSG& message);
    HRESULT DialogHandles(MSG* message);
    HWND FirstButton(bool back) const;

    LRESULT OnInitDialog(UINT, WPARAM, LPARAM, BOOL&);
    LRESULT OnSize(UINT, WPARAM, LPARAM, BOOL&);
    LRESULT OnMouseActivate(UINT, WPARAM, LPARAM, BOOL& handled);
    LRESULT OnCloseRequest(UINT, WPARAM, LPARAM, BOOL&);
    LRESULT OnRefreshStates(UINT, WPARAM, LPARAM, BOOL&);
    LRESULT OnGoOnline(UINT, WPARAM, LPARAM, BOOL&);
    LRESULT OnButton(WORD, WORD id, HWND, BOOL&);
    LRESULT OnSelecting(int, NMHDR* notice, BOOL&);
    LRESULT OnSelected(int, NMHDR* notice, BOOL&);
    LRESULT OnExpanded(int, NMHDR* notice, BOOL&);

    static HRESULT AnswerIdentity(void* object, REFIID iid, void** out, DWORD_PTR);
    static HRESULT AnswerTranslation(void* object, REFIID iid, void** out, DWORD_PTR);

    const DtmProfile& m_profile;
    const std::span<const pages::PageEntry> m_pageList;

    // What Init was given
    CComBSTR m_invokeId;  // empty until the control is open; one that was released cannot open again
    CComBSTR m_functionCall;
    CComPtr<IUnknown> m_dtmObject;
    CComPtr<IqoFdtParameterHandler4> m_dtm;
    LONG m_function = 0;

    size_t m_openSteps = 0;
    bool m_ready = false;    // all of them
    int m_busy = 0;          // what has not ended: buttons and release have to wait
    int m_toApply = 0;       // pages will be applied as they are then: nobody begins to type
    bool m_closing = false;  // OK or Cancel has asked the frame to close the control: nothing more to ask

    // What the DTM tells
    LONG m_state = 0;
    LCID m_language = 1033;
    bool m_dataSetLocked = true;  // for us; else nothing can be changed
    // Whose display values came since the start, for pages that open later.
    std::vector<DWORD> m_changedValues;

    DWORD m_mode = 2;  // 2: offline parameters, 4: online
    bool m_online = false;
    bool m_readingWanted = true;  // the device's values, as soon as the DTM is online
    bool m_deviceHeld = false;
    bool m_changedInDevice = false;
    bool m_changedInDataSet = false;

    std::vector<Page> m_pages;  // by page number
    int m_chosenPage = 0;
    int m_shownPage = PageTree::kNoPage;
    bool m_refreshPosted = false;
    std::vector<DeviceChange> m_taken;  // changes of which the page still has to name the command
    std::vector<Write> m_writes;        // in the order in which they are sent
    std::set<UINT> m_refusals;          // texts of what the device has answered instead
    // The characteristic that waits for its points, and those that the device has not accepted. Meanwhile the
    // output is linear. It is a change as what is typed.
    struct OutOfForce {
        Write function;
        std::set<DWORD> points;
    };
    std::optional<OutOfForce> m_outOfForce;

    PageTree m_tree;
    ScrollArea m_area;
    DottedSplitter m_splitter;
    CComPtr<IMessageMediator> m_mediator;
    DWORD m_mediatorConnection = 0;
    HWND m_refusing = nullptr;  // the field that refuses keys
    bool m_pageHasKey = false;
};
