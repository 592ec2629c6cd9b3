#pragma once

// The page that corrects the error of the mounting position. The mode has a value that cannot be chosen: the
// device has it while it corrects.

#include "toolkit/include/DevicePage.h"

namespace level {

class MountingPosition : public DevicePage {
protected:
    HRESULT DisplayParameterByIndex(size_t index, const VARIANT& value) override;
};

}  // namespace level
