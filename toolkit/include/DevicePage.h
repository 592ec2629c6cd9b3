#pragma once

// A page of a device's user interface: a dialog whose controls show parameters. Its rows say which
// (PageTables.h), and one class runs them all. A page that does more derives from it,
//
//     class Squawk : public DevicePage {
//         HRESULT RunButtonCommand(int control) override;
//     };
//
// and its record names the class: .create = &OwnClass<Squawk>.
//
// Offline a page shows the data set. Online it shows what the device last answered, and a change of a value
// of the device goes to the control that frames the page, which sends it. Which of them holds is decided in
// two functions, ValidValue and BelongsToDevice.
//
// Everything runs on the thread of the windows. A call to the DTM, to the frame of the page or to the device
// may let anything in, also the page's own release: who goes on afterwards holds a reference. The entries
// stay where they are as long as the page lives.

#include <map>

#include "platform/window/drawing.h"
#include "platform/window/property_page.h"
#include "toolkit/device/DeviceRules.h"
#include "toolkit/include/DeviceDescription.h"
#include "toolkit/include/LibraryPages.h"
#include "toolkit/include/ValueText.h"
#include "toolkit/include/interfaces/Device.h"
#include "toolkit/include/interfaces/Displays.h"
#include "toolkit/include/interfaces/Dtm.h"
#include "toolkit/include/interfaces/Parameters.h"
#include "toolkit/include/interfaces/Translation.h"
#include "toolkit/include/interfaces/UserInterfaces.h"
#include "toolkit/pages/Tooltips.h"

// Status bits of a page's entries beside those of the parameters (ParamStatus).
inline constexpr DWORD ENTRY_WRITE_LOCKED = 0x80;      // could be changed, but not now
inline constexpr DWORD ENTRY_LIVE = 0x800;             // kept current by the cyclic update
inline constexpr DWORD ENTRY_COMMAND_INPUT = 0x10000;  // pages::Access::CommandInput

// What a page tells its site beside the platform's own codes (IPropertyPageSite::OnStatusChange).
enum PageNotice : DWORD {
    PN_SIZE_CHANGED = 0x8FFFFFFF,
    PN_READING_ENDED = 0x9FFFFFFF,
    PN_READING_BEGAN = 0xAFFFFFFF,
    PN_CYCLIC_UPDATE_ENDED = 0xBFFFFFFF,
    PN_CYCLIC_UPDATE_BEGAN = 0xCFFFFFFF,
    PN_WROTE_TO_DEVICE = 0xDFFFFFFF,  // other than by changes that the control sends
    PN_WROTE_TO_DATA_SET = 0xEFFFFFFF,
    PN_STATE_CHANGED = 0xFFFFFFFF,
};

class DevicePage : public CComObjectRootEx<CComSingleThreadModel>,
                   public IDispatchImpl<IDevicePage>,
                   public PropertyPage,
                   public IDispatchImpl<IqoFdtActiveX4>,
                   public IDispatchImpl<IqoFdtActiveXInfo>,
                   public IDispatchImpl<IqoFdtPropertyPageControl>,
                   public IDispatchImpl<IqoFDTParamGroupDisplayEvent>,
                   public IDispatchImpl<IqoFdtTranslationEvent> {
public:
    BEGIN_COM_MAP(DevicePage)
    COM_INTERFACE_ENTRY(IDevicePage)
    COM_INTERFACE_ENTRY2(IDispatch, IDevicePage)
    COM_INTERFACE_ENTRY(IPropertyPage)
    COM_INTERFACE_ENTRY(IqoFdtActiveX4)
    COM_INTERFACE_ENTRY(IqoFdtActiveXInfo)
    COM_INTERFACE_ENTRY(IqoFdtPropertyPageControl)
    COM_INTERFACE_ENTRY(IqoFDTParamGroupDisplayEvent)
    COM_INTERFACE_ENTRY(IqoFdtTranslationEvent)
    COM_INTERFACE_ENTRY_FUNC(__uuidof(IqoFdtTranslation), 0, &AnswerTranslation)  // the DTM's
    COM_INTERFACE_ENTRY_FUNC_BLIND(0, &AnswerOwnInterface)
    END_COM_MAP()

    BEGIN_MSG_MAP(DevicePage)
    MESSAGE_HANDLER(WM_SHOWWINDOW, OnShow)
    MESSAGE_HANDLER(WM_STYLECHANGING, OnStyleChanging)
    MESSAGE_HANDLER(WM_COMMAND, OnCommand)
    END_MSG_MAP()

    // Called once, before everything else.
    void Use(const PageModel& model);

    // IPropertyPage
    HRESULT Activate(HWND parent, const RECT* place, BOOL modal) override;
    HRESULT Deactivate() override;
    HRESULT GetPageInfo(PROPPAGEINFO* info) override;
    HRESULT Apply() override;
    HRESULT TranslateAccelerator(MSG* message) override;

    // IDevicePage
    HRESULT SetOnlineMode(LONG online) override;
    HRESULT ResizePage() override { return S_OK; }

    // IqoFdtPropertyPageControl
    HRESULT Init(BSTR functionCall, IUnknown* dtm, VARIANT_BOOL* done) override;
    HRESULT PrepareToRelease(VARIANT_BOOL* done) override;

    // IqoFdtActiveX4
    HRESULT SetDTMState(LONG state) override;
    HRESULT ErrorMsg(BSTR text) override;
    HRESULT ErrorDevParResponse(VARIANT paramId, BSTR error, VARIANT value) override;
    HRESULT ActiveXMessage(VARIANT id, VARIANT data) override;
    HRESULT ActiveX_Initialize(IUnknown* dtm, VARIANT_BOOL* done) override;
    HRESULT ActiveX_Release(VARIANT_BOOL* done) override;

    // IqoFdtActiveXInfo
    HRESULT GetActiveXInformation(VARIANT kind, VARIANT* info) override;
    HRESULT SetActiveXInformation(VARIANT, VARIANT) override { return S_FALSE; }
    HRESULT SetContainer(IUnknown* container) override { return container ? S_OK : S_FALSE; }

    // IqoFDTParamGroupDisplayEvent
    HRESULT OnDisplayEvent(LONG controlId, LONG event, VARIANT data) override;

    // IqoFdtTranslationEvent; 0 removes the tooltips
    HRESULT OnLanguageChanged(LCID languageId) override;

protected:
    // --- For pages of their own to override; the base does what every page needs ---

    // Shows, hides and places controls beyond what the conditions of the rows do: around each showing, and
    // when the page's values have been read.
    virtual void UpdatePageControls() {}
    // A click on a button without a device method.
    virtual HRESULT RunButtonCommand(int /*control*/) { return S_OK; }
    // Whether it makes sense now; whether the user may command the device is asked as well.
    virtual bool IsButtonUsable(int /*control*/) { return true; }
    virtual void OnShowWindow(bool shown);
    // A value arrives for a parameter, and for each of its entries.
    virtual HRESULT DisplayParameterByID(DWORD id, const VARIANT& value);
    virtual HRESULT DisplayParameterByIndex(size_t index, const VARIANT& value);
    // After the value was shown. The notice brings the one that the device has told. When the page only has
    // to look again, as after a unit was read, it brings another one or none.
    virtual void OnDisplayValueNotice(DWORD /*id*/, const VARIANT& /*value*/) {}
    // Puts the name of its unit beside each value of the parameter.
    virtual HRESULT DisplayUnitByID(DWORD id);
    // What the user entered, in the unit that is valid now. S_FALSE: nothing is chosen. E_FAIL: no value.
    virtual HRESULT ReadParameterDisplayByID(DWORD id, VARIANT* value);
    virtual HRESULT ReadParameterDisplayByIndex(size_t index, VARIANT* value);
    virtual HRESULT SetParameterStatusByIndex(size_t index, DWORD status);
    // A message of the DTM asks for the label of the parameter to be written anew.
    virtual HRESULT SetParameterLabelById(DWORD /*id*/) { return S_OK; }
    // A notice of a control, before the base looks at it. True: done.
    virtual bool OnControlNotice(int /*control*/, WORD /*code*/) { return false; }
    // Which of the data sets of its command carries the parameter to the device; -1: there is only one.
    virtual LONG TransactionOf(DWORD id) const;

    // --- What they work with ---

    static constexpr LONG kNoUnit = -1;

    struct Entry {
        DWORD Id() const { return row->id; }
        bool Has(DWORD bits) const { return (status & bits) == bits; }
        // Also while the parameter is not available, or cannot be changed by others.
        bool IsTyped() const { return typed != 0; }
        // To be applied: typed, and other than what counts.
        bool IsChanged() const {
            return IsTyped() && Has(PS_MODIFIED) && !Has(PS_LOCKED) && !IsCommandInput();
        }
        bool IsCommandInput() const { return status & ENTRY_COMMAND_INPUT; }

        const pages::ParamRow* row;
        DWORD status = 0;
        DWORD mask = 0;  // the status bits that may change
        // Not 0: a person has entered what the control holds, and it was neither taken over since nor given
        // up. Until then nothing that arrives replaces it or the unit beside it. Each change has a number of
        // its own.
        ULONG typed = 0;
        TextForm form;
        bool isDate = false;
        DWORD unitId = 0;     // the parameter with the unit's code; 0: the unit is a text, or there is none
        LONG unit = kNoUnit;  // the code of the unit whose name stands beside the value
        CComVariant shownValue;
        std::u16string shownText;  // what the control made of it
        DWORD updateRate = 0;      // ms between two readings; 0: not read in a cycle
        HWND statusIcon = nullptr;
    };
    static constexpr size_t kNone = static_cast<size_t>(-1);

    const PageModel& Model() const { return *m_model; }
    const tables::DeviceTables& Tables() const { return m_model->profile.device().Tables(); }
    IqoFdtParameterHandler4* Dtm() const { return m_dtm; }
    bool IsOnlineMode() const { return m_onlineMode; }
    bool IsDtmOnline() const { return m_state == dsONLINE; }
    HWND Control(int id) const { return id ? GetDlgItem(m_hWnd, id) : nullptr; }
    bool IsThere(int control) const;  // false while the condition of its row does not hold
    void SetText(int control, std::u16string_view text);
    // The page becomes as large as the area that shows it, but not smaller than it asks for.
    SIZE FillArea();

    std::vector<Entry>& Entries() { return m_entries; }
    size_t GetParamIndex(DWORD id) const;  // the first one; kNone when the page has none
    size_t GetIndexOfControl(int control) const;

    // The value that counts on this page: online what the device last answered, where it has, else the stored
    // one.
    CComVariant ValidValue(DWORD id) const;
    // In the unit that the page shows, which online is the device's.
    CComVariant StoredValue(DWORD id) const;
    // Whether a change of the parameter on this page is one for the device.
    bool BelongsToDevice(DWORD id) const;

    HRESULT GetParameterValue(DWORD id, VARIANT* value) const;        // the stored one
    HRESULT GetParameterOnlineValue(DWORD id, VARIANT* value) const;  // the display value
    HRESULT SetParameterValue(DWORD id, const VARIANT& value);        // with all that follows from it
    CComVariant GetAttribute(DWORD id, DWORD attribute) const;        // VT_EMPTY when it cannot be had
    CComBSTR GetUnitTextByID(DWORD id) const;
    std::u16string NameOfUnit(DWORD unitId, LONG code) const;
    int DecimalsOf(DWORD id) const;  // -1: as the entry's format says
    tables::Variants Variant() const;
    // The translation file's element with the title, below that of the page.
    virtual const char16_t* TitleElement() const { return u"/Title"; }
    virtual DataSetView ViewShownValues();                          // for conditions and rules
    CComPtr<IqoFDTParamGroupDisplay> DisplayIn(int control) const;  // null: it is none, or is missing

    // The entered value is checked, and the entry marked. False: it is none, or not allowed.
    bool ValidateValueByID(DWORD id);
    // Moves the focus to the first invalid entry; E_FAIL when there is one.
    HRESULT SelectInvalidParam();
    // Take the entered value; DeviceCommand.h then sends it. S_FALSE: it may not be changed, or is not
    // allowed.
    HRESULT SetParamToDataSet(DWORD id);
    HRESULT SetParamToDataSetCache(DWORD id);  // as display value

    HRESULT SetParameterStatusByID(DWORD id, DWORD status);
    // The same, but whether the parameter is there and can be changed follows from what the page shows.
    HRESULT JudgeStatusByID(DWORD id, DWORD status);
    // What was typed has been taken over, or is given up: the entry shows what counts, also from now on.
    void EndTyped(DWORD id);

    // What a button sends: the value as the field has it, and the unit beside it.
    struct EnteredValue {
        CComVariant value;
        LONG unit = kNoUnit;
        ULONG typed = 0;  // as in the entry
    };
    // Nothing: an entry of the page is wrong, and has the focus now.
    std::optional<EnteredValue> ReadEntered(DWORD id);
    // The device has taken it. What was typed since then stays.
    void EndEntered(DWORD id, const EnteredValue& entered);
    void UpdateWriteAccess();
    void UpdateButtons();
    void EnableControl(HWND control, bool enable);
    // Change the lists of the cyclic update; the second from its next start on.
    void SetDynamicParam(DWORD id, bool include);
    void SetCyclicParam(DWORD id, bool include);
    // Whether the page has its values read when it is shown online next.
    bool IsReadingWanted() const { return m_readingWanted; }
    void WantReading() { m_readingWanted = true; }
    void StartReading();

    HRESULT SendDtmMessage(DWORD event, const CComVariant& data);
    void TellSite(DWORD notice);

private:
    // --- Values (values.cpp) ---
    HRESULT InitDisplayFromDataSet(size_t index);
    void GetAllParamsFromDataSet();
    void ShowStoredValue(DWORD id);
    void ShowDisplayValue(DWORD id);
    void ShowValue(DWORD id, const CComVariant& value, bool offline);
    void WriteShownValue(Entry& entry);
    void FillChoices(size_t index);
    std::optional<CComVariant> ReadText(const Entry& entry) const;
    DWORD GetParamStatus(DWORD id);
    bool IsCharacteristic(DWORD id) const;
    bool IsEqualToDisplayValue(DWORD id, const VARIANT& value) const;
    HRESULT ConnectDisplays();
    void ReleaseDisplays();

    // --- Units (units.cpp) ---
    std::vector<DWORD> MeasuredIn(DWORD unitId) const;
    LONG UnitCode(DWORD unitId) const;
    LONG PresentUnit(const Entry& entry) const;
    bool IsCurrent(DWORD id) const;  // the device has told it since the last connection
    bool IsUnitMissing(const Entry& entry) const;
    void ReadMissingUnits();
    void OnUnitTold(DWORD unitId);
    bool Convert(DWORD id, LONG from, LONG to, CComVariant* value) const;
    void ConvertMeasured(DWORD unitId, LONG from, LONG to);
    void SendUnitPreview(const Entry& entry);
    void OnUnitPreview(const VARIANT& data);
    void OnUnitWritten(DWORD unitId);

    // --- Rows with a condition (layout.cpp) ---
    void PlaceRows();
    bool DecidesOnRows(DWORD id) const;
    bool AreRowsKnown() const;

    // --- Status (status.cpp) ---
    bool IsInvalid(const Entry& entry) const;  // not one that the device is still to tell
    void ShowStatusIcon(const Entry& entry);
    CComBSTR ObjectionTo(const Entry& entry) const;  // to what its control holds
    void PlaceStatusIcon(const Entry& entry);
    void SetStatusTooltip(const Entry& entry);
    void CreateStatusIcons();

    // --- Changes (changes.cpp, apply.cpp) ---
    void OnChangeParam(int control);
    void SetDefaultButton(HWND button, bool isDefault);
    void GiveUpTyped(HWND control);
    void TellGivenUp(DWORD id);
    void ShowWhetherDirty();
    HRESULT CheckEntered(DWORD id, CComVariant* value);
    HRESULT ApplyEntry(size_t index);
    HRESULT ApplyToDevice(DWORD id);
    void OnChangeEnded(DWORD id, bool accepted);
    // Who has begun to type goes on, also while the page waits for the device, or others have made the
    // parameter unchangeable meanwhile.
    bool CanTypeOn(const Entry& entry) const { return entry.IsTyped() && !m_locked && !m_readOnly; }
    bool IsApplied(const Entry& entry) const;  // as it is typed, and the device has not answered yet
    void RunFollowUps(const std::vector<DWORD>& applied);
    void ShowTakenTexts();

    // --- Reading and buttons (reading.cpp) ---
    void OnReadingEnded();
    void EnableCyclicUpdate(bool on);
    void ChangeUpdateRate(DWORD id, DWORD rate);
    bool IsButton(int control) const;
    bool WasRead() const { return IsDtmOnline() && !m_beingRead; }
    bool MayCommandDevice() const;
    void OnButton(int control);
    void RunButton(int control);

    // --- Messages of the DTM (messages.cpp) ---
    HRESULT OnParameterMessage(DWORD message, const VARIANT& data);
    HRESULT OnStatusChanged(size_t index, const VARIANT& change);
    void RefreshChoices(size_t index);

    // --- Texts (texts.cpp) ---
    CComBSTR Translate(const std::u16string& path) const;
    std::u16string TextPath() const;
    void TranslateControl(const pages::ControlName& name);
    void TranslateParameterControls();

    // --- Keyboard (keyboard.cpp) ---
    bool PreTranslateAccelerator(MSG* message);
    bool IsPageDialogMessage(MSG* message);
    bool FollowMnemonic(MSG* message);
    HWND ChildWithFocus() const;

    LRESULT OnShow(UINT, WPARAM shown, LPARAM, BOOL& handled);
    LRESULT OnStyleChanging(UINT, WPARAM, LPARAM, BOOL& handled);
    LRESULT OnCommand(UINT, WPARAM, LPARAM, BOOL& handled);

    HINSTANCE Module() const override { return ThisModule().Instance(); }
    int TemplateId() const override { return m_model->dialog.id; }

    static HRESULT AnswerTranslation(void* object, REFIID iid, void** out, DWORD_PTR);
    static HRESULT AnswerOwnInterface(void* object, REFIID iid, void** out, DWORD_PTR);

    const PageModel* m_model = nullptr;
    std::vector<Entry> m_entries;
    std::vector<DWORD> m_dynamic, m_cyclic;
    std::vector<int> m_leftOut;  // controls of rows whose condition does not hold
    struct Applied {
        DWORD id;
        EnteredValue entered;
        enum { OnItsWay, Accepted, NotAccepted } outcome = OnItsWay;
    };
    std::vector<Applied> m_applied;  // changes for the device, until the last one has ended

    CComBSTR m_invokeId;
    CComPtr<IUnknown> m_dtmObject;
    CComPtr<IqoFdtParameterHandler4> m_dtm;
    CComPtr<IqoFdtParameterInfo> m_info;
    bool m_registered = false;

    // What the DTM tells
    LONG m_state = 0;
    LCID m_language = 1033;
    CComBSTR m_pictureFolder;
    bool m_readOnly = true;  // the user is an observer
    bool m_locked = false;   // the data set is not ours

    bool m_onlineMode = false;
    bool m_writeAccess = true;  // entries and buttons can be used
    bool m_shown = false;
    bool m_displaying = false;    // the page itself fills its controls: no changes of the user
    int m_noNotices = 0;          // how often one notice at the end stands for many
    bool m_readingWanted = true;  // the values of the device, when the page is shown online
    bool m_beingRead = false;     // not all of them are there
    bool m_cyclicWanted = false;  // they have been read, so they are kept current
    int m_runningButton = 0;

    ULONG m_lastTyped = 0;
    HWND m_lastFocus = nullptr;
    HWND m_lockedFocus = nullptr;  // had the focus when it was disabled, and gets it back
    bool m_enteredByKeyboard = false;

    Tooltips m_tooltips;
    std::map<WORD, HICON> m_icons;  // by number among the library's pictures
};

// For PageDef::create and PageEntry::create.
template <class Page>
DevicePage* OwnClass() {
    CComObject<Page>* page = nullptr;
    return SUCCEEDED(CComObject<Page>::CreateInstance(&page)) ? page : nullptr;
}
