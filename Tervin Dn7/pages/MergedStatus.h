#pragma once

// Pages with the device's status. One of the shown bytes has bits that the device reports in another one.

#include "toolkit/include/DevicePage.h"

namespace dn7 {

class MergedStatus : public DevicePage {
protected:
    HRESULT DisplayParameterByID(DWORD id, const VARIANT& value) override;
};

}  // namespace dn7
