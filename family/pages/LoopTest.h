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
    void UpdatePageControls() override;
    bool OnControlNotice(int control, WORD code) override;
    bool IsButtonUsable(int control) override;
    HRESULT RunButtonCommand(int control) override;

    // The trim is finished, cancelled or failed, and the page shows its start again.
    virtual void OnTrimEnded() {}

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
    // Also while a step waits for the device; that one then stops. False when the output may still be fixed;
    // the user has been told.
    bool End();
    void Finish();

    void ShowStart();
    void ShowValues(bool show);
    void ShowText(UINT text);
    void ShowControl(int control, bool show);
    CComVariant EnteredCurrent();

    Step m_step = Step::Start;
    int m_run = 0;  // counts the trims: a step whose trim has ended does nothing more
};
