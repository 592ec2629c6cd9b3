#pragma once

// The displays that pages and their frame host as controls: bars, status bits, the device's identity, the
// status line and curves. They stand in a library of their own and are created by class id. All of it runs on
// the thread of the windows.
//
// Calls are made by position: a method that nobody calls keeps its place. Settings without a meaning here are
// taken and answer S_OK.

#include "platform/platform.h"

struct IqoFdtParameterHandler4;
struct IqoFdtTranslation;

inline constexpr CLSID CLSID_BarDisplay = MakeGuid("9B125238-2F7E-468C-8737-EB4423374ED6");
inline constexpr CLSID CLSID_StatusDisplay = MakeGuid("79DF37CD-F384-4A18-BB1A-4962132E6011");
inline constexpr CLSID CLSID_IdentificationDisplay = MakeGuid("793DE791-E17D-47C1-8D08-88CA6F8E168D");
inline constexpr CLSID CLSID_StatusControl = MakeGuid("0B53A1FA-A4F0-41E2-87CA-D310C439F236");
inline constexpr CLSID CLSID_YtChart = MakeGuid("0FB00C42-41BD-4C75-AA3A-CA7C0CAEF887");
inline constexpr CLSID CLSID_MessageMediator = MakeGuid("FD8910A2-138C-42D2-8681-81E4DB8A6439");

// clang-format off
#define UNUSED_SLOT(slot) virtual HRESULT Unused##slot() { return E_NOTIMPL; }
#define UNUSED_SLOTS(tens) \
    UNUSED_SLOT(tens##0) UNUSED_SLOT(tens##1) UNUSED_SLOT(tens##2) UNUSED_SLOT(tens##3) UNUSED_SLOT(tens##4) \
    UNUSED_SLOT(tens##5) UNUSED_SLOT(tens##6) UNUSED_SLOT(tens##7) UNUSED_SLOT(tens##8) UNUSED_SLOT(tens##9)
// One more number that makes no difference for what is drawn.
#define SETTING_SLOT(slot) virtual HRESULT Setting##slot(BSTR /*name*/, LONG /*value*/) { return S_OK; }

// --- Parameters -------------------------------------------------------------------------------------------

// Requests of IqoFDTParamGroupDisplay: whether the parameter (its id) is invalid, which then takes the focus;
// and the set-up of a bar (1).
inline constexpr LONG kFocusInvalidParameter = 1;
inline constexpr LONG kSetUpBar = 3;

// A control that shows several parameters. A page binds each by its id to a name that tells the display what
// it is for, and then passes on values and status bits (4 invalid, 8 not available, 0x400 insecure). Values
// are kept by id, bound or not, until the connection ends.
// Implemented by the bar, the status display and the identification, called by pages and their frame.
struct IqoFDTParamGroupDisplay : IDispatch {
    virtual HRESULT Connect(IqoFdtParameterHandler4* dtm, VARIANT_BOOL* done) = 0;
    virtual HRESULT AddParameter(ULONG id, BSTR name, BSTR format, VARIANT_BOOL* done) = 0;
    UNUSED_SLOT(9)
    virtual HRESULT StartBinding(LONG* done) = 0;  // forgets names and formats, keeps the values
    virtual HRESULT ShowValue(ULONG id, VARIANT value) = 0;
    virtual HRESULT SetParameterStatus(ULONG id, ULONG status) = 0;
    virtual HRESULT GetValue(ULONG id, VARIANT* value) = 0;  // the last one shown; E_FAIL: none yet
    virtual HRESULT AttachPage(LONG controlId, IUnknown* page, VARIANT_BOOL* done) = 0;
    virtual HRESULT Request(LONG code, VARIANT data, VARIANT_BOOL* answer) = 0;
    virtual HRESULT ReleaseConnection(LONG* done) = 0;  // lets go of page and DTM, forgets everything
};
DECLARE_UUID(IqoFDTParamGroupDisplay, "D72D37EA-C244-4045-A3C8-E847B980845A");

// Colours are COLORREFs.
// Implemented by the bar, called by pages.
struct IqoFdtBarColors : IDispatch {
    UNUSED_SLOT(7) UNUSED_SLOT(8) UNUSED_SLOT(9)
    UNUSED_SLOT(10) UNUSED_SLOT(11) UNUSED_SLOT(12) UNUSED_SLOT(13)
    virtual HRESULT SetBarColor(ULONG color) = 0;
    UNUSED_SLOT(15) UNUSED_SLOT(16) UNUSED_SLOT(17)
    virtual HRESULT SetFrameColor(ULONG color) = 0;
};
DECLARE_UUID(IqoFdtBarColors, "6C7AE479-C9F2-49C0-B3CB-8B94F922C59E");

// --- The status line --------------------------------------------------------------------------------------

// Fields of the status line and their values. What a field was told before its set-up holds.
inline constexpr LONG kStatusDtmState = 1;       // 1 going online, 2 online, 3 going offline, 4 offline
inline constexpr LONG kStatusCyclicUpdate = 2;   // 1 on, 2 off
inline constexpr LONG kStatusMode = 3;           // 1 offline, 4 online, 5 mixed, 11 none; locked: 2, 8, 10
inline constexpr LONG kStatusDataSet = 4;        // 0 default, 1 modified, 2 invalid, 3 all loaded
inline constexpr LONG kStatusImmediateWrite = 6; // 1 yes, 2 no
inline constexpr LONG kStatusProgress = 1024;    // 0, 101 off; 1, 102 busy; a value with a text; else percent

// Implemented by the status line, called by the control that frames the pages.
struct IqoFdtStatusControl : IDispatch {
    virtual HRESULT AddField(LONG field, LONG kind) = 0;
    virtual HRESULT SetValueText(LONG field, LONG value, LONG, LONG, BSTR text, BSTR tip) = 0;
    virtual HRESULT SetStatus(LONG field, LONG value) = 0;
    virtual HRESULT SetBlinking(LONG field, LONG mode, LONG milliseconds, LONG) = 0;
    UNUSED_SLOT(11) UNUSED_SLOT(12) UNUSED_SLOT(13) UNUSED_SLOT(14)
    virtual HRESULT ShowField100(LONG) { return S_OK; }
    UNUSED_SLOT(16)
    virtual HRESULT ShowField200(LONG) { return S_OK; }
    UNUSED_SLOT(18)
    virtual HRESULT ShowField400(LONG) { return S_OK; }
    virtual HRESULT Translate(IqoFdtTranslation* translation, VARIANT_BOOL* done) = 0;
};
DECLARE_UUID(IqoFdtStatusControl, "36E19C13-A38D-4717-8C9E-CD327CEBCC78");

// --- Curves over time -------------------------------------------------------------------------------------
// Axes, grids and graphs have names. Calls for an unknown one do nothing, and adding one again changes
// nothing. The settings interfaces stand on the object that GetChartSettings gives.

inline constexpr LONG kValueAxis = 1;
inline constexpr LONG kTimeAxis = 3;

// Implemented by the chart, called by pages.
struct IqoYtChart : IDispatch {
    virtual HRESULT AddGraph(BSTR graph, BSTR timeAxis, BSTR valueAxis, LONG) = 0;
    UNUSED_SLOT(8)
    virtual HRESULT GetGraph(BSTR graph, IUnknown** object) = 0;  // S_FALSE and null for an unknown one
    virtual HRESULT GetChartSettings(IUnknown** object) = 0;
    virtual HRESULT AddAxis(BSTR axis, LONG kind) = 0;
    UNUSED_SLOT(12)
    virtual HRESULT AddGrid(BSTR grid, BSTR axis) = 0;
};
DECLARE_UUID(IqoYtChart, "4F5C537D-D5F8-4AC6-9AB2-3414A1DDFE21");

// Implemented by a chart's graph, called by pages.
struct IqoYtGraph : IDispatch {
    UNUSED_SLOT(7) UNUSED_SLOT(8)
    virtual HRESULT AddValue(VARIANT value) = 0;  // at this moment; what is no number makes a gap
};
DECLARE_UUID(IqoYtGraph, "75B3FB30-FB76-4276-A716-EF4979E07EB6");

struct IqoYtChartSettings : IDispatch {
    UNUSED_SLOT(7)
    virtual HRESULT SetBackColor(ULONG color) = 0;
    UNUSED_SLOT(9)
    virtual HRESULT SetPlotColor(ULONG color) = 0;
    UNUSED_SLOT(11)
    virtual HRESULT SetTimeSpan(DATE days) = 0;
    UNUSED_SLOT(13) UNUSED_SLOT(14) UNUSED_SLOT(15) UNUSED_SLOT(16) UNUSED_SLOT(17) UNUSED_SLOT(18)
    UNUSED_SLOT(19) UNUSED_SLOT(20) UNUSED_SLOT(21) UNUSED_SLOT(22) UNUSED_SLOT(23) UNUSED_SLOT(24)
    UNUSED_SLOT(25) UNUSED_SLOT(26)
    virtual HRESULT Setting27(LONG) { return S_OK; }
    virtual HRESULT Setting28(LONG) { return S_OK; }
};
DECLARE_UUID(IqoYtChartSettings, "DF498B58-60CB-4702-87C2-A86C5D0CFC7D");

// A value axis without both ends, or with ends that leave nothing between them, follows its curves.
struct IqoYtAxisSettings : IDispatch {
    UNUSED_SLOT(7) UNUSED_SLOT(8) UNUSED_SLOT(9)
    UNUSED_SLOTS(1)
    UNUSED_SLOT(20)
    SETTING_SLOT(21)
    UNUSED_SLOT(22) UNUSED_SLOT(23) UNUSED_SLOT(24)
    SETTING_SLOT(25)
    UNUSED_SLOT(26) UNUSED_SLOT(27) UNUSED_SLOT(28) UNUSED_SLOT(29) UNUSED_SLOT(30)
    virtual HRESULT SetAxisMaximum(BSTR axis, double value) = 0;
    UNUSED_SLOT(32)
    virtual HRESULT SetAxisMinimum(BSTR axis, double value) = 0;
    UNUSED_SLOT(34) UNUSED_SLOT(35) UNUSED_SLOT(36)
    SETTING_SLOT(37)
    UNUSED_SLOT(38)
    virtual HRESULT SetAxisTitle(BSTR axis, BSTR title) = 0;
    UNUSED_SLOT(40)
    virtual HRESULT SetAxisColor(BSTR axis, ULONG color) = 0;
    UNUSED_SLOT(42)
    virtual HRESULT SetTitleSize(BSTR axis, LONG pixels) = 0;
    UNUSED_SLOT(44) UNUSED_SLOT(45) UNUSED_SLOT(46)
    SETTING_SLOT(47)
    UNUSED_SLOT(48) UNUSED_SLOT(49) UNUSED_SLOT(50) UNUSED_SLOT(51) UNUSED_SLOT(52)
    virtual HRESULT SetScaleSize(BSTR axis, LONG pixels) = 0;
    UNUSED_SLOT(54) UNUSED_SLOT(55) UNUSED_SLOT(56) UNUSED_SLOT(57) UNUSED_SLOT(58) UNUSED_SLOT(59)
    UNUSED_SLOT(60) UNUSED_SLOT(61) UNUSED_SLOT(62)
    SETTING_SLOT(63)
    UNUSED_SLOT(64) UNUSED_SLOT(65) UNUSED_SLOT(66) UNUSED_SLOT(67) UNUSED_SLOT(68)
    virtual HRESULT SetAxisFontName(BSTR /*axis*/, BSTR /*name*/) { return S_OK; }  // the display has one font
};
DECLARE_UUID(IqoYtAxisSettings, "237C31F7-4DA6-40CF-8D3E-51617AA4C8DE");

struct IqoYtGridSettings : IDispatch {
    UNUSED_SLOT(7)
    virtual HRESULT ShowGrid(BSTR grid, LONG visible) = 0;
    UNUSED_SLOT(9)
    UNUSED_SLOTS(1)
    UNUSED_SLOT(20)
    SETTING_SLOT(21)
    UNUSED_SLOT(22)
    SETTING_SLOT(23)
    UNUSED_SLOT(24)
    SETTING_SLOT(25)
    UNUSED_SLOT(26) UNUSED_SLOT(27) UNUSED_SLOT(28)
    virtual HRESULT SetGridColor(BSTR grid, ULONG color) = 0;
    UNUSED_SLOT(30)
    SETTING_SLOT(31)
    UNUSED_SLOT(32)
    SETTING_SLOT(33)
    UNUSED_SLOT(34)
    SETTING_SLOT(35)
    UNUSED_SLOT(36) UNUSED_SLOT(37) UNUSED_SLOT(38)
    SETTING_SLOT(39)  // the colour of finer lines, which there are none of
};
DECLARE_UUID(IqoYtGridSettings, "1A5CF2B9-36BA-4A88-8585-0439A20C97C5");

struct IqoYtGraphSettings : IDispatch {
    UNUSED_SLOT(7) UNUSED_SLOT(8) UNUSED_SLOT(9)
    UNUSED_SLOTS(1)
    virtual HRESULT ShowGraph(BSTR graph, LONG visible) = 0;
    UNUSED_SLOT(21)
    virtual HRESULT SetGraphColor(BSTR graph, ULONG color) = 0;
};
DECLARE_UUID(IqoYtGraphSettings, "31552DCE-AB5A-4B22-920D-793671DDD746");

#undef SETTING_SLOT
#undef UNUSED_SLOTS
#undef UNUSED_SLOT
// clang-format on

// --- Messages of the thread -------------------------------------------------------------------------------

// Implemented by who connects with a message mediator.
struct _IMessageMediatorEvents : IDispatch {
    virtual HRESULT PreTranslateMessage(MSG* message) = 0;  // S_OK: done, nobody else gets it
};
DECLARE_UUID(_IMessageMediatorEvents, "142C893B-0426-11D5-9975-00105A3C305E");

// Between Start and Stop it offers each message of the thread to its connections, before all others.
// Called by the control that frames the pages.
struct IMessageMediator : IDispatch {
    virtual HRESULT Unused7() { return E_NOTIMPL; }
    virtual HRESULT Start() = 0;
    virtual HRESULT Stop() = 0;
};
DECLARE_UUID(IMessageMediator, "142C893A-0426-11D5-9975-00105A3C305E");
