// Whether the connected device holds the values of the data set.

#include <algorithm>
#include <cmath>

#include "toolkit/include/DeviceWork.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/TableDevice.h"
#include "toolkit/include/qoFDT_Log.h"
#include "toolkit/include/qoFDT_Variant.h"
#include "toolkit/values/qoFDT_ArrayElements.h"

using namespace tables;

namespace {

// Milliseconds that each comparison waits before it looks at the state.
constexpr DWORD kSettlingTime = 5000;

// Far below what the devices measure
bool IsNearlyEqual(float a, float b) {
    // The relative part rules large numbers, the fixed one those below about 0.1. At 1000 a
    // difference of 0.01 is let through, while 0 and 0.0000005 are equal only thanks to kNothing.
    constexpr float kPart = 1e-5F, kNothing = 1e-6F;
    return std::abs(a - b) <= std::max(kPart * std::max(std::abs(a), std::abs(b)), kNothing);
}

// Only an element: the prefix fdt is declared by the document that Compare puts around it.
constexpr char16_t kNoAnswer[] = u"<fdt:CommunicationError communicationError=\"dtmSpecific\" tag=\"tag\"/>";

}  // namespace

// S_FALSE with a null result means that no comparison was possible. A device that does not answer
// still gives S_OK, with a document that holds the error element.
HRESULT TableDevice::Compare(BSTR* result) {
    if (!result) return E_INVALIDARG;
    *result = nullptr;
    const CComPtr<IUnknown> alive(GetControllingUnknown());
    return FromFrame([&]() -> HRESULT {
        Pause(kSettlingTime);
        if (!MayChange() || State() < dsCOMMUNICATIONSET) return S_FALSE;
        // Stands before BringOnline and lasts until the document is built, whichever way the
        // function is left.
        const OnlineHold hold(*this);
        // True here does not yet prove a connection. WaitForCheck below tests for the online state
        // and the right device.
        if (!BringOnline()) return S_FALSE;

        // Preset for the case that the check fails, as nothing is compared then.
        CComBSTR error(kNoAnswer);
        VARIANT_BOOL equal = VARIANT_FALSE;
        if (WaitForCheck()) {
            // The callee overwrites the pointer, so a string left in it would leak. Afterwards an
            // empty error means that the comparison has a result.
            error.Empty();
            const HRESULT compared = CompareParListParameters(&error, &equal);
            if (FAILED(compared)) return compared;
        }
        const std::u16string content = error.Length() ? std::u16string(error.View())
                                                      : FormatText(u"<CompareResult statusFlag=\"%s\"/> ",
                                                                   equal ? u"equal" : u"notEqual");
        *result =
            CComBSTR(FormatText(u"<?xml version=\"1.0\"?> <FDT xmlns=\"x-schema:DTMOnlineCompareSchema.xml\" "
                                u"\t\txmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\"> \t%s </FDT> ",
                                content.c_str()))
                .Detach();
        return S_OK;
    });
}

// Equal means that a download would change nothing. Ends with the first difference. error is an element for
// the document.
HRESULT TableDevice::CompareParListParameters(BSTR* error, VARIANT_BOOL* equal) {
    if (!error || !equal) return E_INVALIDARG;
    *equal = VARIANT_FALSE;
    return Held([&] {
        const ScopeExit endProgress([&] { SendProgress(nullptr, 0, VARIANT_FALSE); });
        // Comes before the steps, because it takes over into the data set what the device shows
        // for the dependent parameters.
        UpdateDependentParameters();
        const std::vector<DownloadStep> steps = DownloadSteps();
        // Kept for one comparison only, so that the next one asks the device anew.
        DeviceAnswers answers;
        for (size_t n = 0; n < steps.size(); ++n) {
            // With 4 steps this shows 0, 25, 50 and 75. The size cannot be zero inside the loop.
            SendProgress(nullptr, static_cast<SHORT>(n * 100 / steps.size()), VARIANT_TRUE);
            const Comparison comparison = CompareWithDevice(steps[n], answers);
            // A missing answer sets the error, a mere difference does not. Both leave equal false
            // and return S_OK.
            if (!comparison.outcome) *error = CComBSTR(kNoAnswer).Detach();
            if (!comparison.outcome || !comparison.isEqual) return S_OK;
        }
        *equal = VARIANT_TRUE;
        return S_OK;
    });
}

TableDevice::Comparison TableDevice::CompareWithDevice(const DownloadStep& step, DeviceAnswers& answers) {
    // A step that is not entered gives the same result as one whose settings all agree.
    if (!IsEntered(step)) return {};
    for (const DWORD id : step.settings) {
        CComVariant value;
        const CommandOutcome outcome = ReadDeviceValue(id, answers, &value);
        if (outcome && EqualsDataSet(id, value)) continue;
        WriteLogA(FormatText("IDtmOnlineDiagnosis::Compare: parameter %d is different between DTM and device",
                             static_cast<int>(id))
                      .c_str());
        // Reached by a failed read as well as by another value; the outcome tells the caller which
        // it was.
        return {outcome, false};
    }
    return {};
}

CommandOutcome TableDevice::ReadDeviceValue(DWORD id, DeviceAnswers& answers, CComVariant* value) {
    const CommandOutcome told{CommandOutcome::Accepted, 0};
    const Variants variant = View().variant;
    const Command* command = Device().AddressOf(id, tables::Read, variant).command;
    if (!command) return told;
    // The request belongs to the key, since one command may answer differently to other request
    // data.
    const std::pair key(command->number, RequestFor(Device(), id, tables::Read, variant).value_or(""));
    if (!answers.contains(key)) {
        CComVariant answer;
        // Fetches the whole answer through the command's trigger, not through id, so further
        // settings of the same command need no new exchange.
        const CommandOutcome outcome =
            CommandOutcome::Of(ExchangeWithDevice(command->trigger, Fetch, CComBSTR(key.second), &answer));
        // A failure is not kept, so a later call would ask again.
        if (!outcome) return outcome;
        answers[key] = answer;
    }
    const ArrayElements<BYTE> bytes(answers[key], VT_UI1);
    HartProtocol().GetResponseValue(id, tables::Read, bytes.Items(), value);
    return told;
}

// The device fills texts up with blanks, and knows only capitals in packed ones. It converts numbers to
// another unit by its own factors.
bool TableDevice::EqualsDataSet(DWORD id, const CComVariant& deviceValue) const {
    const CComVariant stored = StoredValue(id);
    // Numbers outside the tolerance go on to VariantValuesEqual below.
    if (stored.vt == VT_R4 && deviceValue.vt == VT_R4 && IsNearlyEqual(stored.fltVal, deviceValue.fltVal))
        return true;
    if (stored.vt != VT_BSTR || deviceValue.vt != VT_BSTR) return VariantValuesEqual(deviceValue, stored);
    const auto trimmed = [](const CComVariant& text) {
        const std::u16string_view all = ViewOf(text.bstrVal);
        // For a text of blanks only, find_last_not_of gives npos, and npos + 1 wraps to 0: the
        // view is empty. Blanks in front are kept.
        return all.substr(0, all.find_last_not_of(u' ') + 1);
    };
    const ParInfo* own = Parameters().Find(id);
    return own && own->m_wValueType == VALTYPE_PACKED_ASCII
               ? EqualIgnoringCase(trimmed(deviceValue), trimmed(stored))
               : trimmed(deviceValue) == trimmed(stored);
}
