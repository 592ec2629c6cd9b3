#pragma once

// The measuring range stands in the tree below the quantity that the device measures.

#include "Tervin Dn7/tables/Tables.h"
#include "toolkit/include/DevicePage.h"

namespace dn7 {

class RangePage : public DevicePage {
    const char16_t* TitleElement() const override {
        return Variant() & Dv7.variants ? u"/TitleOfDv7" : u"/Title";
    }
};

}  // namespace dn7
