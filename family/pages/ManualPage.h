#pragma once

// Opens the manual whenever it is shown; the page itself is empty.
//
//     constexpr Manual manuals[] = {{Dn7.variants, "german.pdf", "english.pdf"}};
//     ... .create = &OwnClass<ManualPageOf<manuals>>

#include "toolkit/include/DevicePage.h"

struct Manual {
    BYTE variants;
    const char *german, *english;  // files in the folder that the settings name
};

class ManualPage : public DevicePage {
protected:
    void OnShowWindow(bool shown) override;

private:
    virtual std::span<const Manual> Manuals() const = 0;
    std::string Path() const;  // empty: there is none
};

template <const auto& manuals>
class ManualPageOf : public ManualPage {
    std::span<const Manual> Manuals() const override { return manuals; }
};
