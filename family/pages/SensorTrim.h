#pragma once

// The pages that trim the sensor at its lower and upper end.

#include "family/pages/PageCommands.h"
#include "toolkit/include/DevicePage.h"

class SensorTrim : public DevicePage {
protected:
    struct Point {
        const pages::PageDef& page;
        BYTE number;         // 1: lower, 2: upper
        DWORD range;         // the device's value, proposed to the user
        DWORD setpoint;      // what the user enters
        DWORD unit;          // of what is measured
        UINT done, notDone;  // texts
    };

    HRESULT DisplayParameterByID(DWORD id, const VARIANT& value) override;
    HRESULT RunButtonCommand(int control) override;

    virtual CommandOutcome Trim(const PageCommands& device, const Point& point, const EnteredValue& setpoint);
    virtual void ReadTrimPoints(const PageCommands& device, const Point& point);
    virtual bool AcknowledgesFailure(const Point&) const { return true; }

private:
    const Point& ThisPoint() const;

    CComVariant m_proposed;
    bool m_wasTrimmed = false;
};
