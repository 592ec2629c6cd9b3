#pragma once

// The page that trims the current output step by step: the device gives 4 mA, then 20 mA, and the user enters
// what an ammeter shows. Whatever ends it, the output follows the measured value again.

#include "family/pages/PageCommands.h"
#include "toolkit/include/DevicePage.h"

class LoopTest : public DevicePage {
public:
    HRESULT ActiveX_Initialize(IUnknown* dtm, VARIANT_BOOL* done) override;
    HRESULT SetDTMState(LONG state) override;

protected:
    void OnShowWindow(bool shown) override;
    bool OnControlNotice(int control, WORD code) override;

    // The output follows the measured value again. The DTM may be on its way offline.
    virtual bool ReleaseCurrent(const PageCommands& device);
    // The trim has ended: the control shows its first page.
    virtual void LeavePage();

private:
    enum class Step { Start, At4, After4, At20, After20 };
    // One of the two currents.
    struct Point {
        float current;
        const char* request;  // for the reading of the device's own value
        DWORD ownValue;
        DWORD command, unit, measured;  // the trim
        Step step;
        UINT fixedText, afterText;
    };
    static const Point kLower, kUpper;

    void Next();
    void Fix(const Point& point);
    void Leave(const Point& point, Step next);
    void Transfer(const Point& point);
    // Ends the trim, at once also while a step waits for the device; that one then stops.
    void End(bool leaving);

    void ShowStart(UINT text);
    void ShowValues(bool show);
    void ShowText(UINT text);
    void ShowControl(int control, bool show);
    CComVariant EnteredCurrent();

    Step m_step = Step::Start;
    bool m_waits = false;  // a step, for the device
    bool m_fixed = false;  // the device may hold a current
    int m_run = 0;         // counts the trims: a step whose trim has ended does nothing more
};
