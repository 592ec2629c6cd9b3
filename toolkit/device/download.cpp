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

// The device is there, but what it told is of no use.
constexpr CommandOutcome kUseless{CommandOutcome::Refused, 0};

}  // namespace

std::vector<TableDevice::DownloadStep> TableDevice::DownloadSteps() {
    std::vector<DownloadStep> steps;
    const DataSetView view = View();
    for (const Request& row : Tables().download) {
        // Without their number nobody knows which points are in use.
        const ParInfo* count = Parameters().Find(row.details.countedBy);
        const bool isKnown = !count || !(count->m_dwStatus & PS_NOT_TOLD);
        for (const Exchange& exchange : ExchangesOf(Device(), row, tables::Write, view, false)) {
            DownloadStep& step = steps.emplace_back(DownloadStep{&row, exchange, {}, {}});
            std::vector<DWORD> hidden;  // the data set has none, but the device may
            for (const DWORD id : CarriedBy(Device(), exchange, view.variant)) {
                const ParInfo* info = Parameters().Find(id);
                const bool isSetting = info && !(info->m_dwStatus & PS_LOCKED) &&
                                       !(Device().Find(id)->row->use & (Internal | Transient)) &&
                                       Device().AddressOf(id, tables::Read, view.variant).command;
                const bool isTold = isKnown && isSetting && !(info->m_dwStatus & PS_NOT_TOLD);
                if (isSetting) (isTold ? step.settings : step.untold).push_back(id);
                if (info && info->m_dwStatus & PS_LOCKED && info->m_dwStatus & PS_READABLE)
                    hidden.push_back(id);
            }
            if (step.settings.size()) step.untold.insert(step.untold.end(), hidden.begin(), hidden.end());
        }
    }
    return steps;
}

bool TableDevice::IsEntered(const DownloadStep& step) const {
    return step.row->details.ends.size() == 0 || HasDifferentEnds(*step.row, Parameters());
}

std::u16string TableDevice::NamesOf(std::span<const DWORD> ids) {
    std::u16string names;
    for (const DWORD id : ids) {
        const ParInfo* info = Parameters().Find(id);
        // Commands also carry what only other device types have.
        if (!IsNamed(Tables(), id, View())) continue;
        if (info) names += (names.empty() ? u"" : u", ") + std::u16string(info->m_bsName.View());
    }
    return names;
}

void TableDevice::ReportParameters(UINT text, const std::u16string& names) {
    if (names.empty()) return;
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
        size_t n = 0;
        while (n < m_steps.size() && goesOn && !m_dtm.m_transferCancelled) {
            m_dtm.SendProgress(text, static_cast<SHORT>(n * 100 / m_steps.size()), VARIANT_TRUE);
            goesOn = Write(m_steps[n++]);
        }
        if (m_dtm.m_transferCancelled) n = m_steps.size();
        for (; n < m_steps.size(); ++n) {
            if (m_dtm.IsEntered(m_steps[n]))
                NoteNotWritten(m_steps[n], m_notWritten.back().reason);
            else
                NoteEqualEnds(m_steps[n]);
        }
        ReportNotWritten();
        if (m_isLinearForNow && MayBeLinear())
            m_dtm.ReportError("%ls", LoadUserMessage(m_dtm.GetControllingUnknown(), kLinearText).m_str);
        if (m_dtm.m_transferCancelled) return E_ABORT;
        m_dtm.ReportParameters(kEqualEndsText, m_dtm.NamesOf(m_notEntered));
        return m_notWritten.empty() ? S_OK : E_FAIL;
    }

private:
    static void AddNew(std::vector<DWORD>* list, std::span<const DWORD> ids) {
        for (const DWORD id : ids)
            if (std::ranges::find(*list, id) == list->end()) list->push_back(id);
    }

    void NoteNotWritten(const DownloadStep& step, const std::u16string& reason) {
        if (m_notWritten.empty() || m_notWritten.back().reason != reason) m_notWritten.push_back({reason});
        AddNew(&m_notWritten.back().settings, step.settings);
    }
    void NoteEqualEnds(const DownloadStep& step) {
        AddNew(&m_notEntered, step.row->details.ends);
        if (step.row->details.points) AddNew(&m_notEntered, step.settings);  // no other command writes them
    }
    void Fail(const DownloadStep& step, const CommandOutcome& outcome) {
        IUnknown* const dtm = m_dtm.GetControllingUnknown();
        CComBSTR reason;
        if (outcome.kind == CommandOutcome::Unanswered)
            reason = GetToolkitMessage(dtm, kNoAnswerMessage);
        else if (const BYTE command = step.exchange.command->number; outcome.code)
            reason = LoadUserMessage(dtm, ResponseTextOf(m_dtm.Tables(), command, outcome.code));
        NoteNotWritten(step, std::u16string(reason.View()));
    }
    void ReportNotWritten() {
        std::u16string all;
        for (const NotWritten& part : m_notWritten) {
            const std::u16string names = m_dtm.NamesOf(part.settings);
            if (names.empty()) continue;
            all += (all.empty() ? u"" : u"; ") + names;
            if (!part.reason.empty()) all += u" (" + part.reason + u")";
        }
        m_dtm.ReportParameters(kNotWrittenText, all);
    }

    Comparison Compare(const DownloadStep& step) {
        DeviceAnswers answers;
        return m_dtm.CompareWithDevice(step, answers);
    }
    bool UsesPoints(const DownloadStep& step) const {
        return step.exchange.command->number == m_dtm.Tables().afterPoints;
    }
    auto FindUse() const {
        return std::ranges::find_if(m_steps, [&](const DownloadStep& step) { return UsesPoints(step); });
    }
    bool IsOfTable(const DownloadStep& step) const { return step.row->details.points || UsesPoints(step); }
    // Also true when the device does not say.
    bool MayBeLinear() {
        DeviceAnswers answers;
        CComVariant function;
        return !m_dtm.ReadDeviceValue(FindUse()->settings[0], answers, &function) ||
               WholeNumberOf(function) == kLinear;
    }

    // Whether the data set has points in use and does not know all of them. With the device's own in their
    // places it would be a table that nobody has entered.
    bool LacksPointsInUse() const {
        const DataSetView view = m_dtm.View();
        const auto isLacking = [&](const DownloadStep& step) {
            return step.row->details.points && !step.untold.empty() &&
                   !IsEditable(m_dtm.Tables(), step.untold[0], view, false).value_or(true);
        };
        const auto use = FindUse();
        return use != m_steps.end() && !use->settings.empty() && std::ranges::any_of(m_steps, isLacking);
    }
    void FailTable(const CommandOutcome& outcome) {
        for (const DownloadStep& step : m_steps) {
            if (!IsOfTable(step)) continue;
            Fail(step, outcome);
            AddNew(&m_notWritten.back().settings, step.untold);
        }
    }
    // The device keeps its own, and the user hears of it when that is another one. False as for Write.
    bool LeaveTable() {
        DeviceAnswers answers;
        for (const DownloadStep& step : m_steps) {
            if (!IsOfTable(step)) continue;
            const Comparison comparison = m_dtm.CompareWithDevice(step, answers);
            if (comparison.outcome && comparison.isEqual) continue;
            FailTable(comparison.outcome ? kUseless : comparison.outcome);
            return comparison.outcome.kind != CommandOutcome::Unanswered;
        }
        return true;
    }

    // False when nothing more can be written; then this step is noted as not written.
    bool Write(const DownloadStep& step) {
        if (step.settings.empty() && step.untold.empty()) return true;
        if (!m_dtm.IsEntered(step)) {
            NoteEqualEnds(step);
            return true;
        }
        if (step.settings.empty()) return true;
        if (m_lacksPointsInUse && UsesPoints(step)) return LeaveTable();
        if (step.row->details.points) {
            if (m_lacksPointsInUse) return true;
            if (!m_pointsDiffer && !LookAtPoints(step)) return false;
            if (!*m_pointsDiffer) return true;
        }
        if (UsesPoints(step) || step.row->details.starts || !step.untold.empty()) {
            const Comparison comparison = Compare(step);
            if (!comparison.outcome) {
                Fail(step, comparison.outcome);
                return comparison.outcome.kind == CommandOutcome::Refused;
            }
            if (comparison.isEqual) {
                m_isLinearForNow &= !UsesPoints(step);
                return true;
            }
        }
        // The command would write over what nobody knows.
        const auto isTold = [&](DWORD id) { return bool(ReadDevice(m_dtm.GetControllingUnknown(), id)); };
        if (!std::ranges::all_of(step.untold, isTold)) {
            Fail(step, kUseless);
            return true;
        }
        CommandOutcome outcome = Send(step);
        if (outcome.kind == CommandOutcome::Unanswered && step.exchange.command->details.kept.size()) {
            // The device may only have refused to tell what goes back with the command.
            const CommandOutcome told = Compare(step).outcome;
            if (told.kind == CommandOutcome::Refused) outcome = told;
        }
        if (outcome && UsesPoints(step)) {  // it may find its points useless
            const Comparison comparison = Compare(step);
            if (!comparison.outcome || !comparison.isEqual) outcome = kUseless;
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
        const HRESULT result =
            m_dtm.DirectWriteDeviceParameter(CComVariant(trigger ? trigger : step.settings[0]),
                                             trigger ? CComVariant() : m_dtm.StoredValue(step.settings[0]));
        if (result == E_INVALIDARG) return kUseless;  // the device has told too little to make the request
        const CommandOutcome outcome = CommandOutcome::Of(result);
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
    // and its output becomes linear only when it takes none otherwise. False when they cannot be written;
    // then the first is noted.
    bool LookAtPoints(const DownloadStep& first) {
        DeviceAnswers answers;
        m_pointsDiffer = false;
        for (const DownloadStep& step : m_steps) {
            if (!step.row->details.points || *m_pointsDiffer) continue;
            const Comparison comparison = m_dtm.CompareWithDevice(step, answers);
            if (!comparison.outcome) {
                Fail(first, comparison.outcome);
                return false;
            }
            m_pointsDiffer = !comparison.isEqual;
        }
        const auto use = FindUse();
        if (!*m_pointsDiffer || use == m_steps.end()) return true;

        DataSetView device = m_dtm.View();
        device.number = [&](DWORD id, bool) {
            CComVariant value;
            m_dtm.ReadDeviceValue(id, answers, &value);
            return WholeNumberOf(value);
        };
        if (IsEditable(m_dtm.Tables(), first.settings[0], device, true).value_or(true)) {
            // A new device is linear before somebody gives it its characteristic.
            m_isLinearForNow = use->settings.size() && device.number(use->settings[0], true) == kLinear &&
                               WholeNumberOf(m_dtm.StoredValue(use->settings[0])) != kLinear;
            return true;
        }
        if (use->settings.empty()) {  // nobody could say what it was before
            FailTable(kUseless);
            return false;
        }
        if (m_dtm.m_transferCancelled) return false;  // while it was only compared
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
    const bool m_lacksPointsInUse = LacksPointsInUse();
    struct NotWritten {
        std::u16string reason;
        std::vector<DWORD> settings;
    };
    std::vector<NotWritten> m_notWritten;
    std::vector<DWORD> m_notEntered;
    std::optional<bool> m_pointsDiffer;
    bool m_isLinearForNow = false;  // until the stored transfer function is written
};

HRESULT TableDevice::WriteDataSet(BSTR) {
    return Download(*this).Run();
}
