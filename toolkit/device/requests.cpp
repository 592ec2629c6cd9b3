#include "toolkit/device/DeviceRequests.h"

#include <algorithm>

#include "toolkit/include/qoFDT_Variant.h"
#include "toolkit/values/qoFDT_DeviceBytes.h"

using namespace tables;

namespace {

// One byte of a hexadecimal text.
BYTE ByteAt(std::string_view hex, size_t index) {
    return static_cast<BYTE>(std::stoul(std::string(hex.substr(2 * index, 2)), nullptr, 16));
}

std::string WithByteRaised(std::string hex, size_t index, DWORD by) {
    static constexpr char digits[] = "0123456789ABCDEF";
    const BYTE value = static_cast<BYTE>(ByteAt(hex, index) + by);
    hex[2 * index] = digits[value >> 4];
    hex[2 * index + 1] = digits[value & 15];
    return hex;
}

// The first selection that fits, but rather one for this variant. fits: how many steps above the selection's
// own data and ids, or -1.
struct Match {
    const Selection* selection = nullptr;
    DWORD step = 0;
};
template <class Fits>
Match BestSelection(const Command& command, Variants variant, Fits fits) {
    Match best;
    for (const Selection& selection : command.selections) {
        const LONG step = fits(selection);
        if (step < 0) continue;
        const bool own = selection.details.on.variants & variant;
        if (own || !best.selection) best = {&selection, static_cast<DWORD>(step)};
        if (own) break;
    }
    return best;
}

// Of a command that carries all its parameters at once.
std::vector<DWORD> MembersOf(const DeviceDescription& device, const Command& command, Variants variant) {
    std::vector<DWORD> members;
    for (const DeviceDescription::Parameter& parameter : device.Parameters()) {
        if (parameter.row->use & Internal) continue;
        if (device.AddressOf(parameter.id, command.service, variant).command == &command) {
            members.push_back(parameter.id);
        }
    }
    return members;
}

Exchange MakeExchange(const Command& command, const char* data, size_t step) {
    if (!data) return {&command, std::nullopt, 0};
    const size_t last = std::string_view(data).size() / 2 - 1;
    std::string text = WithByteRaised(data, last, static_cast<DWORD>(step));
    const BYTE tag = ByteAt(text, last);
    return {&command, std::move(text), tag};
}

}  // namespace

CarriedParameters CarriedBy(const DeviceDescription& device, const Command& command,
                            std::span<const BYTE> data, Variants variant) {
    if (command.selections.size() == 0) return {MembersOf(device, command, variant)};

    const Command::Details& details = command.details;
    const size_t position = command.service == Read ? details.answerByte : details.requestByte;
    const bool asked = command.selections.begin()->data != nullptr;
    if (asked && position >= data.size()) return {};

    const Match match = BestSelection(command, variant, [&](const Selection& selection) -> LONG {
        if (!selection.data) return 0;
        const LONG step = data[position] - ByteAt(selection.data, details.requestByte);
        return step < static_cast<LONG>(selection.details.count) ? step : -1;
    });

    CarriedParameters carried;
    if (match.selection) {
        ForEachId(match.selection->parameters,
                  [&](DWORD id) { carried.parameters.push_back(id + match.step); });
        carried.refresh = match.selection->details.refresh;
    }
    if (details.always) carried.parameters.push_back(details.always);
    return carried;
}

namespace {

// Of a command that carries the same parameters with any request data, but their values for one device
// variable. The upload asks for the right one; else the write address names it.
std::optional<std::string> VariableOf(const DeviceDescription& device, DWORD parameter, Service service,
                                      Variants variant) {
    const BYTE command = device.AddressOf(parameter, service, variant).command->number;
    for (const Request& row : device.Tables().upload) {
        if (service == Read && row.command == command && row.data && (row.when.variants & variant))
            return row.data;
    }
    const char* transaction = device.AddressOf(parameter, Write, variant).transaction;
    if (!transaction) return std::nullopt;
    return WithByteRaised("00", 0, std::stoul(transaction));
}

}  // namespace

std::optional<std::string> RequestFor(const DeviceDescription& device, DWORD parameter, Service service,
                                      Variants variant) {
    const Command* command = device.AddressOf(parameter, service, variant).command;
    if (!command) return std::nullopt;
    const auto isAsked = [](const Selection& selection) { return selection.data != nullptr; };
    if (std::none_of(command->selections.begin(), command->selections.end(), isAsked))
        return command->details.request ? VariableOf(device, parameter, service, variant) : std::nullopt;
    const Match match = BestSelection(*command, variant, [&](const Selection& selection) -> LONG {
        for (const DWORD id : selection.parameters) {
            if (parameter >= id && parameter < id + selection.details.count) {
                return static_cast<LONG>(parameter - id);
            }
        }
        return -1;
    });
    if (!match.selection || !match.selection->data) return std::nullopt;
    return WithByteRaised(match.selection->data, command->details.requestByte, match.step);
}

bool CanBeAskedFor(const DeviceDescription& device, DWORD parameter, Variants variant) {
    const Command* command = device.AddressOf(parameter, Read, variant).command;
    return command && (!command->details.request || RequestFor(device, parameter, Read, variant));
}

std::vector<DWORD> CarriedBy(const DeviceDescription& device, const Exchange& exchange, Variants variant) {
    const auto data = BytesOfHex(ToUtf16(exchange.data.value_or("")));
    return CarriedBy(device, *exchange.command, data.value_or(std::vector<BYTE>()), variant).parameters;
}

std::set<DWORD> WrittenByDownloads(const DeviceDescription& device, Variants variant) {
    std::set<DWORD> written;
    for (const Request& row : device.Tables().download) {
        const Command* command = device.FindCommand(row.command, Write);
        if (!command || !(row.when.variants & variant)) continue;
        for (DWORD step = 0; step < row.details.count; ++step) {
            const std::vector<DWORD> carried =
                CarriedBy(device, MakeExchange(*command, row.data, step), variant);
            written.insert(carried.begin(), carried.end());
        }
    }
    return written;
}

std::set<DWORD> StartValuesLeftToDevice(const DeviceDescription& device, const CParamCollection& dataSet,
                                        bool isNew) {
    CComVariant type;
    dataSet.GetParamValue(device.Tables().variantParameter, &type);
    const Variants variant =
        device.VariantOf(type.vt == VT_BSTR ? ViewOf(type.bstrVal) : std::u16string_view());
    std::set<DWORD> values;
    for (const Request& row : device.Tables().download) {
        const Command* command = device.FindCommand(row.command, Write);
        const bool isLeft = row.details.toldOnly || (row.details.unreadBefore && !isNew);
        if (!command || !isLeft || !(row.when.variants & variant) || HasDifferentEnds(row, dataSet)) continue;
        for (const DWORD id : CarriedBy(device, MakeExchange(*command, row.data, 0), variant)) {
            const ParInfo* info = dataSet.Find(id);
            if (info && info->m_dwKind == 1 && info->m_bDataSet &&
                VariantValuesEqual(*info->m_vValue.Get(), *info->m_vDefaultValue.Get()))
                values.insert(id);
        }
    }
    return values;
}

bool HasDifferentEnds(const Request& row, const CParamCollection& dataSet) {
    const auto& ends = row.details.ends;
    CComVariant first, last;
    return ends.size() && SUCCEEDED(dataSet.GetParamValue(*ends.begin(), &first)) &&
           SUCCEEDED(dataSet.GetParamValue(ends.end()[-1], &last)) && !VariantValuesEqual(first, last);
}

bool IsSaidByDeviceAlone(const DeviceDescription& device, DWORD parameter, Variants variant) {
    return device.AddressOf(parameter, Read, variant).command &&
           !WrittenByDownloads(device, variant).contains(parameter);
}

std::vector<Exchange> ExchangesOf(const DeviceDescription& device, const Request& row, Service service,
                                  const DataSetView& view, bool shown) {
    std::vector<Exchange> exchanges;
    const Command* command = device.FindCommand(row.command, service);
    if (!command || !Applies(row.when, view, shown)) return exchanges;

    DWORD count = row.details.count;
    if (row.details.countedBy) {
        count = std::min<DWORD>(count, std::max<LONG>(view.number(row.details.countedBy, shown), 0));
    }
    for (DWORD step = 0; step < count; ++step) {
        exchanges.push_back(MakeExchange(*command, row.data, step));
        if (row.details.tag >= 0) exchanges.back().tag = static_cast<BYTE>(row.details.tag);
    }
    return exchanges;
}

std::vector<DWORD> TransferList(const DeviceDescription& device, Service service) {
    std::vector<DWORD> triggers;
    for (const Request& row : service == Read ? device.Tables().upload : device.Tables().download) {
        const Command* command = device.FindCommand(row.command, service);
        if (command && command->trigger &&
            std::count(triggers.begin(), triggers.end(), command->trigger) == 0) {
            triggers.push_back(command->trigger);
        }
    }
    return triggers;
}

std::vector<Exchange> UploadOf(const DeviceDescription& device, DWORD trigger, const DataSetView& view) {
    std::vector<Exchange> exchanges;
    const Command* command = device.AddressOf(trigger, Read, view.variant).command;
    if (!command) return exchanges;

    bool listed = false;
    for (const Request& row : device.Tables().upload) {
        if (row.command != command->number) continue;
        listed = true;
        for (Exchange& exchange : ExchangesOf(device, row, Read, view, false)) {
            exchanges.push_back(std::move(exchange));
        }
    }
    if (!listed) exchanges.push_back(MakeExchange(*command, nullptr, 0));
    return exchanges;
}

std::vector<Exchange> RefreshOf(const DeviceDescription& device, DWORD id, const DataSetView& view) {
    std::vector<Exchange> exchanges;
    for (const Refresh& refresh : device.Tables().refreshes) {
        if (refresh.id != id) continue;
        for (const Request& row : refresh.requests) {
            for (Exchange& exchange : ExchangesOf(device, row, Read, view, false)) {
                exchanges.push_back(std::move(exchange));
            }
        }
        return exchanges;
    }
    for (const Command& command : device.Tables().commands) {
        const Match match = BestSelection(command, view.variant, [&](const Selection& selection) -> LONG {
            return selection.details.refresh == id ? 0 : -1;
        });
        if (match.selection) exchanges.push_back(MakeExchange(command, match.selection->data, 0));
        if (match.selection) break;
    }
    return exchanges;
}

bool IsReported(const DeviceDescription& device, DWORD id) {
    if (device.Find(id)) return true;
    for (const Command& command : device.Tables().commands) {
        for (const Selection& selection : command.selections) {
            if (selection.details.refresh == id) return true;
        }
    }
    return false;
}

UINT ResponseTextOf(const DeviceTables& tables, BYTE command, BYTE responseCode) {
    UINT general = 0;
    for (const ResponseText& row : tables.responseTexts) {
        if (row.code != responseCode) continue;
        if (std::count(row.commands.begin(), row.commands.end(), command) > 0) return row.text;
        if (row.commands.size() == 0) general = row.text;
    }
    return general;
}
