// Sends to the device what pages changed online. They have put the new values where they are shown, and have
// told the write command of each.

#include <algorithm>

#include "toolkit/device/DeviceRequests.h"
#include "toolkit/device/Measured.h"
#include "toolkit/include/DeviceCommand.h"
#include "toolkit/include/DtmEvents.h"
#include "toolkit/include/EDD/EDD_Functions.h"
#include "toolkit/include/ParameterizationControl.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/qoFDT_Log.h"

using Control = ParameterizationControl;
using namespace tables;

namespace {

constexpr LONG kPoints = 136, kPoint = 138;  // commands that write the characteristic

}  // namespace

// The device takes no points while the characteristic is in force, so they go before the command that puts it
// there.
HRESULT Control::ChangedDataset(LONG command, LONG transaction, LONG parameter) {
    return Guarded([&] {
        const auto isKnown = [&](const Change& change) {
            return change.command == command && change.transaction == transaction;
        };
        if (std::ranges::any_of(m_changes, isKnown)) return S_OK;
        auto place = m_changes.end();
        if (command == kPoints || command == kPoint)
            place = std::ranges::find(m_changes, Tables().afterPoints, &Change::command);
        m_changes.insert(place, {command, transaction, parameter});
        return S_OK;
    });
}

// Each exchange lets everything in: the list is the caller's own. Nothing is sent once the line is lost.
bool Control::WriteChanges(const std::vector<Change>& list, bool followUp) {
    const std::vector<Change> changes(list);
    const CComPtr<IDtmDevice> device = Device();
    if (!device) return false;
    std::vector<Change> written;
    {
        device->StopParamUpdate(TRUE);
        const ScopeExit resume([&] { device->StopParamUpdate(FALSE); });
        device->CallSetDelaySaveRequest(TRUE);
        const ScopeExit endDelay([&] { device->CallSetDelaySaveRequest(FALSE); });
        const ScopeExit endProgress([&] { ShowReading(false); });
        for (size_t i = 0; i < changes.size() && IsOnline(); ++i) {
            SetStatus(kStatusProgress, static_cast<LONG>(2 + 98 * i / changes.size()));
            if (WriteChange(changes[i])) written.push_back(changes[i]);
        }
        if (IsOnline()) WriteLogA("OnlineParameterize: all datasets written");
        if (followUp || written.size() < changes.size()) ReadFollowUps(written);
    }
    const bool complete = written.size() == changes.size();
    if (followUp || !complete) AnnounceUnits(changes);
    if (!complete && IsOpen()) TellTransactionError();
    return complete;
}

bool Control::WriteChange(const Change& change) {
    const Command* command = m_profile.device().FindCommand(static_cast<BYTE>(change.command), Write);
    if (!command) return false;
    std::string request;
    if (change.transaction >= 0)
        request = std::string(2 * command->details.requestByte, '0') +
                  FormatText("%02X", static_cast<int>(change.transaction));
    const auto parameter = static_cast<DWORD>(change.parameter);
    if (WriteDevice(m_dtm, parameter, request) && IsOnline()) return true;
    if (IsOnline()) ReadBack(parameter);
    return false;
}

// --- Reading again ----------------------------------------------------------------------------------------

// The device has refused the value: the page shows again what the device has. Of a unit, which it never had,
// the numbers that were converted to it come back.
void Control::ReadBack(DWORD parameter) {
    const CComPtr<IqoFdtParameterHandler4> dtm(m_dtm);
    const CComQIPtr<IqoFdtParameterInfo> info(dtm);
    const LONG refused = GetOnlineValueInt(dtm, parameter);
    if (!MeasuredIn(info, parameter).empty())
        info->PutParameterAttribute(CComVariant(parameter), CComVariant(DWORD{PA_DISPLAY_VALUE}), {});
    ReadDevice(dtm, parameter);
    ConvertMeasuredValues(Tables(), info, parameter, refused, GetOnlineValueInt(dtm, parameter),
                          PA_DISPLAY_VALUE);
}

// What else a change has changed in the device, each once.
void Control::ReadFollowUps(const std::vector<Change>& changes) {
    const DeviceDescription& device = m_profile.device();
    std::vector<std::pair<const Command*, std::optional<std::string>>> done;
    for (const FollowUp& row : device.Tables().followUps) {
        const auto causes = [&](const Change& change) {
            return change.command == row.command &&
                   (row.transactions.size() == 0 ||
                    std::ranges::find(row.transactions, change.transaction) != row.transactions.end());
        };
        if (std::ranges::none_of(changes, causes)) continue;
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
void Control::AnnounceUnits(const std::vector<Change>& changes) {
    if (!Tables().pagesFollowUnits) return;
    for (const Change& change : changes) {
        const auto isUnit = [&](const Relation& relation) {
            return relation.kind == UnitChange && relation.source == static_cast<DWORD>(change.parameter);
        };
        if (std::ranges::any_of(Tables().relations, isUnit))
            SendEvent(EVENT_UNIT_WRITTEN, CComVariant(change.parameter));
    }
}
