// Sends to the device what pages changed online. They have handed over each change and named its write
// command.

#include <algorithm>

#include "toolkit/device/DeviceRequests.h"
#include "toolkit/device/DeviceRules.h"
#include "toolkit/include/DeviceCommand.h"
#include "toolkit/include/DtmEvents.h"
#include "toolkit/include/EDD/EDD_Functions.h"
#include "toolkit/include/PageMessages.h"
#include "toolkit/include/ParameterizationControl.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/TextIds.h"
#include "toolkit/include/qoFDT_Log.h"
#include "toolkit/include/qoFDT_ValueLists.h"
#include "toolkit/include/qoFDT_VariantConversion.h"

using Control = ParameterizationControl;
using namespace tables;

namespace {

bool WritesPoints(const DeviceTables& tables, LONG command) {
    return std::ranges::any_of(
        tables.download, [&](const Request& row) { return row.details.points && row.command == command; });
}

bool IsOfCharacteristic(const DeviceTables& tables, LONG command) {
    return command == tables.afterPoints || WritesPoints(tables, command);
}

// The one that decides whether this point can be changed.
DWORD TransferFunction(const DeviceTables& tables, DWORD point, Variants variant) {
    for (const Rule& rule : tables.editable)
        for (const Condition& condition : rule.when.conditions)
            if (Contains(rule.parameters, point) && condition.on & variant) return condition.parameter;
    return 0;
}

}  // namespace

HRESULT Control::TakeChange(ULONG parameter, VARIANT value, LONG unit) {
    return Guarded([&] {
        m_taken.push_back({parameter, CComVariant(value), unit});
        return S_OK;
    });
}

// With one of its points the characteristic is given up: the device has another one there.
HRESULT Control::GiveUpChange(ULONG parameter) {
    if (m_outOfForce && m_outOfForce->points.contains(parameter)) EndOutOfForce();
    return S_OK;
}

void Control::EndOutOfForce() {
    m_outOfForce.reset();
    m_refusals.erase(kLinearText);
    OnStatusChange(PROPPAGESTATUS_CLEAN);
}

// The device takes no points while the characteristic is in force, so they go before the command that puts it
// there.
HRESULT Control::ChangedDataset(LONG command, LONG transaction, LONG parameter) {
    return Guarded([&] {
        DeviceChange change{static_cast<DWORD>(parameter)};
        const auto taken = std::ranges::find(m_taken, change.parameter, &DeviceChange::parameter);
        if (taken != m_taken.end()) {
            change = *taken;
            m_taken.erase(taken);
        }
        const auto isThis = [&](const Write& write) {
            return write.command == command && write.transaction == transaction;
        };
        auto place = std::ranges::find_if(m_writes, isThis);
        if (place == m_writes.end()) {
            if (WritesPoints(Tables(), command))
                place = std::ranges::find(m_writes, Tables().afterPoints, &Write::command);
            place = m_writes.insert(place, {command, transaction, {}});
        }
        std::erase_if(place->changes,
                      [&](const DeviceChange& old) { return old.parameter == change.parameter; });
        place->changes.push_back(change);
        return S_OK;
    });
}

// The page that could not be applied may have points of it, so the rest has to wait for them.
void Control::HoldBackCharacteristic() {
    for (const Write& write : std::exchange(m_writes, {})) {
        if (IsOfCharacteristic(Tables(), write.command))
            TellPages(write, false);
        else
            m_writes.push_back(write);
    }
}

// After the points, unless a person has chosen another one.
void Control::BringIntoForce(std::vector<Write>& writes) const {
    if (m_outOfForce &&
        std::ranges::find(writes, m_outOfForce->function.command, &Write::command) == writes.end())
        writes.push_back(m_outOfForce->function);
}

// The device takes no points while its characteristic is in force. Then the output becomes linear until all
// of them are there, as in a download. False when they cannot be written.
bool Control::MakeWayForPoints(std::vector<Write>& writes, bool* isThere) {
    const auto points = std::ranges::find_if(
        writes, [&](const Write& write) { return WritesPoints(Tables(), write.command); });
    if (points == writes.end()) return true;
    const DataSetView device = ViewDataSet(m_profile.device(), m_dtm);
    const DWORD point = points->changes[0].parameter;
    const auto takesPoints = [&] { return IsEditable(Tables(), point, device, true).value_or(true); };
    const DWORD function = TransferFunction(Tables(), point, device.variant);
    const CComQIPtr<IDtmCommands> commands(m_dtm);
    CComVariant told;
    if (!commands || FAILED(commands->ExchangeWithDevice(function, IDtmCommands::Fetch, nullptr, &told)))
        return false;
    const bool isKnown = WholeNumberOf(told) == GetOnlineValueInt(m_dtm, function);
    if (!isKnown && !ReadDevice(m_dtm, function)) return false;
    if (!takesPoints()) {
        const Write linear{Tables().afterPoints, -1, {{function, CComVariant(BYTE{0})}}};
        const bool isKnownNow = !WriteOne(linear, isThere) && *isThere && ReadDevice(m_dtm, function);
        if (isKnownNow && !takesPoints()) return false;                       // it has stayed in force
        m_outOfForce = {{Tables().afterPoints, -1, {{function, told}}}, {}};  // also when the answer was lost
    }
    if (!m_outOfForce) return true;
    for (const Write& write : writes)
        if (WritesPoints(Tables(), write.command))
            for (const DeviceChange& change : write.changes) m_outOfForce->points.insert(change.parameter);
    BringIntoForce(writes);
    if (!takesPoints()) return false;
    m_refusals.insert(kLinearText);
    return true;
}

// Each exchange lets everything in: the list is the caller's own. Nothing is sent once the line is lost. The
// pages keep what the device has not accepted, and the user hears of it once. The characteristic comes into
// force when all its points are in the device.
bool Control::WriteAll(bool followUp) {
    std::vector<Write> writes = std::exchange(m_writes, {});
    std::vector<Write> written;
    m_refusals.clear();
    {
        const ScopeExit endProgress([&] { ShowReading(false); });
        bool isThere = true, isWhole = MakeWayForPoints(writes, &isThere);
        for (size_t i = 0; i < writes.size(); ++i) {
            SetStatus(kStatusProgress, static_cast<LONG>(2 + 98 * i / writes.size()));
            const bool isOfCharacteristic = IsOfCharacteristic(Tables(), writes[i].command);
            const bool isAccepted =
                isThere && IsOnline() && (isWhole || !isOfCharacteristic) && WriteOne(writes[i], &isThere);
            if (isAccepted) written.push_back(writes[i]);
            if (isOfCharacteristic) isWhole = isAccepted;
            if (isAccepted && writes[i].command == Tables().afterPoints) EndOutOfForce();
            TellPages(writes[i], isAccepted);
        }
        if (IsOnline()) WriteLogA("OnlineParameterize: all datasets written");
        if (followUp || written.size() < writes.size()) ReadFollowUps(written);
    }
    const bool isComplete = written.size() == writes.size();
    if (followUp || !isComplete) AnnounceUnits(written);
    return isComplete;
}

// After a write that was not answered nobody knows what the device has, or whether it is still there.
bool Control::WriteOne(const Write& write, bool* isThere) {
    std::string request;
    const Command* command = m_profile.device().FindCommand(static_cast<BYTE>(write.command), tables::Write);
    if (!command) return false;
    if (write.transaction >= 0)
        request = std::string(2 * command->details.requestByte, '0') +
                  FormatText("%02X", static_cast<int>(write.transaction));
    const CommandOutcome outcome = ::WriteChanges(m_dtm, write.changes, request);
    if (outcome.kind == CommandOutcome::Refused)
        m_refusals.insert(ResponseTextOf(Tables(), command->number, outcome.code));
    const CComQIPtr<IDtmCommands> device(m_dtm);
    if (outcome.kind == CommandOutcome::Unanswered && IsOnline() && device) {
        const DWORD parameter = write.changes[0].parameter;
        CComVariant told;
        *isThere = SUCCEEDED(device->ExchangeWithDevice(parameter, IDtmCommands::Fetch, nullptr, &told));
        if (*isThere) ReadDevice(m_dtm, parameter);
    }
    return static_cast<bool>(outcome);
}

void Control::TellPages(const Write& write, bool accepted) {
    if (accepted) m_changedInDevice = true;
    for (const DeviceChange& change : write.changes) {
        if (accepted && m_outOfForce) m_outOfForce->points.erase(change.parameter);
        CComVariant ended;
        PackVariantPair(CComVariant(change.parameter), CComVariant(accepted), &ended);
        for (int number = 0; number < static_cast<int>(m_pages.size()); ++number) {
            const CComQIPtr<IqoFdtActiveX4> page(PageAt(number));
            if (page && m_pages[static_cast<size_t>(number)].bound)
                page->ActiveXMessage(CComVariant(DWORD{AXM_CHANGE_ENDED}), ended);
        }
    }
}

// --- Reading again ----------------------------------------------------------------------------------------

// What else a change has changed in the device, each once.
void Control::ReadFollowUps(const std::vector<Write>& writes) {
    const DeviceDescription& device = m_profile.device();
    std::vector<std::pair<const Command*, std::optional<std::string>>> done;
    for (const FollowUp& row : device.Tables().followUps) {
        const auto causes = [&](const Write& write) {
            return write.command == row.command &&
                   (row.transactions.size() == 0 ||
                    std::ranges::find(row.transactions, write.transaction) != row.transactions.end());
        };
        if (std::ranges::none_of(writes, causes)) continue;
        for (const Request& request : row.reads) {
            for (const Exchange& exchange :
                 ExchangesOf(device, request, Read, ViewDataSet(device, m_dtm), true)) {
                const std::pair key(exchange.command, exchange.data);
                if (std::ranges::find(done, key) != done.end()) continue;
                done.push_back(key);
                ReadDevice(m_dtm, exchange.command->trigger, exchange.data.value_or(""));
                if (!IsOnline()) return;
            }
        }
    }
}

// Pages show the unit's name beside the values that are measured in it, and read these again.
void Control::AnnounceUnits(const std::vector<Write>& writes) {
    const auto isUnit = [&](DWORD parameter) {
        return std::ranges::any_of(Tables().relations, [&](const Relation& relation) {
            return relation.kind == UnitChange && relation.source == parameter;
        });
    };
    for (const Write& write : writes)
        for (const DeviceChange& change : write.changes)
            if (isUnit(change.parameter)) SendEvent(EVENT_UNIT_WRITTEN, CComVariant(change.parameter));
}
