// The data set's way into the device. The rows of the download table decide what is written, and the same
// rows what a compare reads back (compare.cpp).

#include <algorithm>

#include "toolkit/device/DeviceRules.h"
#include "toolkit/include/Measured.h"
#include "toolkit/include/TableDevice.h"
#include "toolkit/include/TextIds.h"
#include "toolkit/include/ToolkitMessages.h"
#include "toolkit/include/qoFDT_Variant.h"
#include "toolkit/include/qoFDT_VariantConversion.h"

using namespace tables;

namespace {

constexpr UINT kNotWrittenText = 971, kEqualEndsText = 972;

constexpr BYTE kLinear = 0;  // of every transfer function

}  // namespace

std::vector<TableDevice::DownloadStep> TableDevice::DownloadSteps() {
    std::vector<DownloadStep> steps;
    const DataSetView view = View();
    for (const Request& row : Tables().download) {
        for (const Exchange& exchange : ExchangesOf(Device(), row, tables::Write, view, false)) {
            DownloadStep& step = steps.emplace_back(DownloadStep{&row, exchange, {}, {}});
            for (const DWORD id : CarriedBy(Device(), exchange, view.variant)) {
                const ParInfo* info = Parameters().Find(id);
                // Points beyond those that a page shows are locked, but all that the data set uses count.
                const bool isThere = info && (row.details.points || !(info->m_dwStatus & PS_LOCKED));
                const bool isSetting = isThere && !(Device().Find(id)->row->use & (Internal | Transient)) &&
                                       Device().AddressOf(id, tables::Read, view.variant).command;
                if (isSetting) (info->m_dwStatus & PS_NOT_TOLD ? step.untold : step.settings).push_back(id);
            }
        }
    }
    return steps;
}

bool TableDevice::IsEntered(const DownloadStep& step) const {
    const auto& ends = step.row->details.ends;
    return ends.size() == 0 || !VariantValuesEqual(StoredValue(*ends.begin()), StoredValue(ends.end()[-1]));
}

void TableDevice::ReportParameters(UINT text, std::span<const DWORD> ids, UINT reason) {
    std::u16string names;
    for (const DWORD id : ids) {
        const ParInfo* info = Parameters().Find(id);
        // Commands also carry what only other device types have.
        if (!IsAvailable(Tables(), id, View(), false).value_or(true)) continue;
        if (info) names += (names.empty() ? u"" : u", ") + std::u16string(info->m_bsName.View());
    }
    if (names.empty()) return;
    if (reason)
        names += u" (" + std::u16string(LoadUserMessage(GetControllingUnknown(), reason).View()) + u")";
    const CComBSTR filled = FillPlaceholder(LoadUserMessage(GetControllingUnknown(), text), names);
    ReportError("%ls", filled.m_str);
}

// What the device refuses is told by name, and the rest is written all the same. Silence ends it.
class TableDevice::Download {
public:
    explicit Download(TableDevice& dtm) : m_dtm(dtm), m_steps(dtm.DownloadSteps()) {}

    HRESULT Run() {
        const CComBSTR text = LoadUserMessage(m_dtm.GetControllingUnknown(), kCommunicationText);
        bool goesOn = true;
        for (size_t n = 0; n < m_steps.size() && goesOn && !m_dtm.m_transferCancelled; ++n) {
            m_dtm.SendProgress(text, static_cast<SHORT>(n * 100 / m_steps.size()), VARIANT_TRUE);
            goesOn = Write(m_steps[n]);
        }
        if (m_isLinearForNow)
            m_dtm.ReportError("%ls", LoadUserMessage(m_dtm.GetControllingUnknown(), kLinearText).m_str);
        if (m_dtm.m_transferCancelled) return E_ABORT;
        m_dtm.ReportParameters(kEqualEndsText, m_notEntered);
        return goesOn && !m_hasFailed ? S_OK : E_FAIL;
    }

private:
    void Fail(const DownloadStep& step, const CommandOutcome& outcome = {}) {
        m_hasFailed = true;
        const UINT reason = outcome.kind == CommandOutcome::Refused && outcome.code
                                ? ResponseTextOf(m_dtm.Tables(), step.exchange.command->number, outcome.code)
                                : 0;
        m_dtm.ReportParameters(kNotWrittenText, step.settings, reason);
    }
    Match Compare(const DownloadStep& step) {
        DeviceAnswers answers;
        return m_dtm.CompareWithDevice(step, answers);
    }
    bool UsesPoints(const DownloadStep& step) const {
        return step.exchange.command->number == m_dtm.Tables().afterPoints;
    }

    // False when nothing more can be written.
    bool Write(const DownloadStep& step) {
        if (step.settings.empty()) return true;
        if (!m_dtm.IsEntered(step)) {
            for (const DWORD id : step.row->details.ends)
                if (std::ranges::find(m_notEntered, id) == m_notEntered.end()) m_notEntered.push_back(id);
            return true;
        }
        if (step.row->details.points) {
            if (!m_pointsDiffer && !LookAtPoints(step)) return false;
            if (!*m_pointsDiffer) return true;
        }
        if (UsesPoints(step) || !step.untold.empty()) {
            const Match match = Compare(step);
            if (match == Match::Equal && UsesPoints(step)) m_isLinearForNow = false;
            if (match != Match::Different) return match == Match::Equal;
        }
        // The command would write over what nobody knows.
        const auto isTold = [&](DWORD id) { return bool(ReadDevice(m_dtm.GetControllingUnknown(), id)); };
        if (!std::ranges::all_of(step.untold, isTold)) {
            Fail(step);
            return true;
        }
        CommandOutcome outcome = Send(step);
        if (outcome && UsesPoints(step)) {  // it may find its points useless
            if (Compare(step) != Match::Equal) outcome = {CommandOutcome::Refused, 0};
            m_isLinearForNow &= !outcome;
        }
        if (!outcome) Fail(step, outcome);
        return outcome || (outcome.kind == CommandOutcome::Refused && !step.row->details.points);
    }

    // With the values of the data set, which pages then show.
    CommandOutcome Send(const DownloadStep& step) {
        const Exchange& exchange = step.exchange;
        const DWORD trigger = exchange.command->trigger;
        if (exchange.data) m_dtm.HartProtocol().SetRequestData(*exchange.command, *exchange.data);
        if (trigger) m_dtm.RunParamAction(trigger, ACTION_BEFORE_WRITE);
        // A command without trigger carries a single value.
        const CommandOutcome outcome = CommandOutcome::Of(
            m_dtm.DirectWriteDeviceParameter(CComVariant(trigger ? trigger : step.settings[0]),
                                             trigger ? CComVariant() : m_dtm.StoredValue(step.settings[0])));
        if (!outcome) return outcome;
        for (const DWORD id : step.settings) {
            const CComVariant written = m_dtm.StoredValue(id);
            // What the device told in its old unit stays the same quantity.
            ConvertMeasuredValues(m_dtm.Tables(), &m_dtm, id, WholeNumberOf(m_dtm.DisplayValue(id)),
                                  WholeNumberOf(written), PA_DISPLAY_VALUE);
            m_dtm.OnDevParResponse(VARIANT_TRUE, CComVariant(id), written, nullptr);
        }
        if (trigger) m_dtm.RunParamAction(trigger, ACTION_AFTER_WRITE);
        return outcome;
    }

    // A loop in service must not jump for nothing: the points are written only when the device has others,
    // and its output becomes linear only when it takes none otherwise. False when it did not answer.
    bool LookAtPoints(const DownloadStep& first) {
        DeviceAnswers answers;
        m_pointsDiffer = false;
        for (const DownloadStep& step : m_steps) {
            if (!step.row->details.points || *m_pointsDiffer) continue;
            const Match match = m_dtm.CompareWithDevice(step, answers);
            if (match == Match::Unanswered) return false;
            m_pointsDiffer = match == Match::Different;
        }
        const auto use =
            std::ranges::find_if(m_steps, [&](const DownloadStep& step) { return UsesPoints(step); });
        if (!*m_pointsDiffer || use == m_steps.end()) return true;

        DataSetView device = m_dtm.View();
        device.number = [&](DWORD id, bool) {
            return WholeNumberOf(m_dtm.DeviceValue(id, answers).value_or(CComVariant()));
        };
        if (IsEditable(m_dtm.Tables(), first.settings[0], device, true).value_or(true)) {
            // A new device is linear before somebody gives it its characteristic.
            m_isLinearForNow = use->settings.size() && device.number(use->settings[0], true) == kLinear &&
                               WholeNumberOf(m_dtm.StoredValue(use->settings[0])) != kLinear;
            return true;
        }
        if (use->settings.empty()) {  // nobody could say what it was before
            Fail(first);
            m_pointsDiffer = false;
            return true;
        }
        CComVariant linear(kLinear);
        m_isLinearForNow = WholeNumberOf(m_dtm.StoredValue(use->settings[0])) != kLinear;
        const CommandOutcome outcome = CommandOutcome::Of(
            m_dtm.ExchangeWithDevice(use->settings[0], IDtmCommands::WriteAndWait, nullptr, &linear));
        if (outcome) return true;
        m_isLinearForNow &= outcome.kind == CommandOutcome::Unanswered;
        Fail(first, outcome);
        return false;
    }

    TableDevice& m_dtm;
    const std::vector<DownloadStep> m_steps;
    bool m_hasFailed = false;
    std::vector<DWORD> m_notEntered;
    std::optional<bool> m_pointsDiffer;
    bool m_isLinearForNow = false;  // until the stored transfer function is written
};

HRESULT TableDevice::WriteDataSet(BSTR) {
    return Download(*this).Run();
}
