#pragma once

// What pages do with the device when a button is pressed. Holds the DTM: the page may be closed while a
// command or the user is waited for, and what was begun must still be ended.

#include <string>

#include "toolkit/include/RunningInDevice.h"
#include "toolkit/include/TextIds.h"
#include "toolkit/include/interfaces/Parameters.h"

class PageCommands {
public:
    explicit PageCommands(IqoFdtParameterHandler4* dtm) : m_dtm(dtm) {}

    IqoFdtParameterHandler4* Dtm() const { return m_dtm; }
    void Set(DWORD parameter, const CComVariant& value) const;  // the value that the next command carries
    void SetShown(DWORD parameter, const CComVariant& value) const;
    CComVariant Shown(DWORD parameter) const;  // the stored value where the device has told none

    CommandOutcome Read(DWORD command, std::string_view request = {}) const;
    CommandOutcome Write(DWORD command, std::string_view request = {}) const;
    // With these values, whatever the device tells until then.
    CommandOutcome Write(DWORD command, std::span<const DeviceChange> values) const;

    // What the device reports of itself is read and written back.
    void AcknowledgeStatus() const;
    // Tells the user, and acknowledges the status that the failure has left in the device.
    void ReportFailure(UINT text, bool acknowledge = true) const;
    void Tell(UINT text) const;
    std::u16string Text(UINT text) const;  // in the user's language

private:
    const CComPtr<IqoFdtParameterHandler4> m_dtm;
};

// The text with its places filled: "%s" by the texts in their order, "%f" (also "%.2f") by the number, "%%"
// by "%". Everything else stays as it is, since translations are data.
std::u16string FillPlaces(std::u16string_view text, std::initializer_list<std::u16string_view> texts,
                          double number = 0);

// The output current stays at so many milliamperes.
RunningInDevice FixedCurrent(const PageCommands& device, const tables::DeviceTables& tables, float current);

// The float's four bytes as hexadecimal text, as requests have them.
std::string HexOfFloat(const CComVariant& value);
