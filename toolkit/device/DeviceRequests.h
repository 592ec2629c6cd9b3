#pragma once

// The requests of the device tables: what a command carries, what has to be sent for a value, a page, a
// refresh or a whole transfer. Pure functions; request data are hexadecimal text.

#include <optional>
#include <set>
#include <string>
#include <vector>

#include "toolkit/device/DeviceRules.h"
#include "toolkit/include/DeviceDescription.h"

struct CarriedParameters {
    std::vector<DWORD> parameters;
    DWORD refresh = 0;  // pages that subscribed to this id are to hear of the answer; 0: none
};

// What the command carries this time. data: the answer of a read command, the request data of a write
// command; they name the device variable, table point or module that is meant. Data too short for that carry
// nothing.
CarriedParameters CarriedBy(const DeviceDescription& device, const tables::Command& command,
                            std::span<const BYTE> data, tables::Variants variant);

// The request data with which its command reads or writes this very parameter; nothing when any will do.
std::optional<std::string> RequestFor(const DeviceDescription& device, DWORD parameter,
                                      tables::Service service, tables::Variants variant);

// Whether the device tells this very parameter when it is asked for it, and not only beside others.
bool CanBeAskedFor(const DeviceDescription& device, DWORD parameter, tables::Variants variant);

// One exchange to make: put the data into the command's request parameter, then read or write its trigger.
struct Exchange {
    const tables::Command* command;
    std::optional<std::string> data;  // nothing: the request parameter stays as it is
    BYTE tag;                         // tells it from other reads of the same command
};

std::vector<DWORD> CarriedBy(const DeviceDescription& device, const Exchange& exchange,
                             tables::Variants variant);

// Whatever a download may write, under any conditions.
std::set<DWORD> WrittenByDownloads(const DeviceDescription& device, tables::Variants variant);

// Whether somebody has entered the two values of a range (`ends`); false for a row without any.
bool HasDifferentEnds(const tables::Request& row, const CParamCollection& dataSet);

// Start values in the data set that a download leaves to the device, unless somebody has told them. They look
// the same either way: only marks say whether somebody has (PS_NOT_TOLD), and earlier versions had none.
std::set<DWORD> StartValuesLeftToDevice(const DeviceDescription& device, const CParamCollection& dataSet,
                                        bool isNew = false);

// Whether the device tells the value but takes it from no download: a record, a module's date, or what it
// tells once more under a second name. Nobody can enter it, since it would never get there.
bool IsSaidByDeviceAlone(const DeviceDescription& device, DWORD parameter, tables::Variants variant);

// The exchanges of a row as things stand; none when it does not count now.
std::vector<Exchange> ExchangesOf(const DeviceDescription& device, const tables::Request& row,
                                  tables::Service service, const DataSetView& view, bool shown);

// The parameters that an upload reads or a download writes to exchange their commands, in order.
std::vector<DWORD> TransferList(const DeviceDescription& device, tables::Service service);

// What an upload exchanges for one of them; possibly nothing. Any other trigger gives one plain exchange.
std::vector<Exchange> UploadOf(const DeviceDescription& device, DWORD trigger, const DataSetView& view);

// What to read for an id that pages subscribed to; empty when it is a parameter that is read as itself.
std::vector<Exchange> RefreshOf(const DeviceDescription& device, DWORD id, const DataSetView& view);

// Whether answers are reported under the id. If not, its read is made once a subscription.
bool IsReported(const DeviceDescription& device, DWORD id);

// The string resource that tells what the device answered; 0 when the table has no text for it.
UINT ResponseTextOf(const tables::DeviceTables& tables, BYTE command, BYTE responseCode);
