// How documents show the values of a device.

#include "toolkit/device/DeviceRules.h"
#include "toolkit/include/EDD/EDD_Functions.h"
#include "toolkit/include/TableDevice.h"
#include "toolkit/include/ToolkitMessages.h"
#include "toolkit/include/ValueText.h"
#include "toolkit/include/qoFDT_VariantConversion.h"
#include "toolkit/values/qoFDT_ArrayElements.h"
#include "toolkit/xml/qoFDT_XmlFunctions.h"

using namespace tables;

namespace {

constexpr UINT kHoursText = 948;

}  // namespace

// Floats, hours and dates are written here, and other values go on to the base class. The type
// VT_R4 is tested first, so a float is shown with decimals even if its row asks for hours or a
// date.
HRESULT TableDevice::FormatParameterValue(VARIANT id, VARIANT value, BSTR* text) {
    if (!text) return E_INVALIDARG;
    return Guarded([&]() -> HRESULT {
        DWORD number = NO_PARAMETER;
        const HRESULT result = ResolveId(id, &number);
        if (FAILED(result)) return result;
        const DeviceDescription::Parameter* parameter = Device().Find(number);
        // An id that the description does not have gets default details, so its value can still be
        // formatted.
        const Parameter::Details details = parameter ? parameter->row->details : Parameter::Details{};
        std::u16string shown;
        if (value.vt == VT_R4) {
            TextForm form{.forDocument = true};
            // As pages show it
            const DWORD decimals =
                DecimalsFor(Tables(), number, ViewDataSet(Device(), this).variant).value_or(details.decimals);
            if (decimals > kMostDecimals)
                form.format = GetDecimalFormat(this, decimals, false).View();
            else
                form.decimals = static_cast<int>(decimals);
            shown = TextOfValue(value, form);
        } else if (details.shown == Shown::Hours) {
            const CComBSTR hours = LoadUserMessage(GetControllingUnknown(), kHoursText);
            shown = FormatText(u"%d %s", WholeNumberOf(value), XmlEscaped(hours).c_str());
        } else if (details.shown == Shown::HartDate) {
            const ArrayElements<BYTE> bytes(value, VT_UI1);
            if (FAILED(bytes.Result())) return S_OK;
            // Bytes that are missing count as 0. The bytes 5, 3 and 99 give "05-03-1999", and an
            // empty array gives "00-00-1900".
            const auto part = [&](size_t n) { return n < bytes.size() ? bytes[n] : 0; };
            shown = FormatText(u"%02d-%02d-%04d", part(0), part(1), part(2) + 1900);
        } else {
            return CqoFDT_OnlineParameterImpl::FormatParameterValue(id, value, text);
        }
        *text = CComBSTR(shown).Detach();
        return S_OK;
    });
}
