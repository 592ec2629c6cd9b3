// The protocol object's parameters, and the requests made of them.

#include <algorithm>
#include <set>

#include "toolkit/include/CommonParameters.h"
#include "toolkit/include/Measured.h"
#include "toolkit/include/qoFDT_HartProtocolImpl.h"
#include "toolkit/include/qoFDT_ValueLists.h"
#include "toolkit/include/qoFDT_VariantConversion.h"
#include "toolkit/parameters/IncomingValues.h"
#include "toolkit/values/qoFDT_ArrayElements.h"
#include "toolkit/values/qoFDT_HartEncoding.h"
#include "toolkit/xml/qoFDT_XmlFunctions.h"

using Protocol = CqoFDT_HartProtocolImpl;

// Takes from the DTM the interfaces for values and for attributes; both are held or neither. While
// they are held, another call changes nothing, even with another DTM, so ReleaseCommClientInfo has
// to come first. The device variant is worked out at once, because the command and the place of a
// parameter are looked up with it.
bool Protocol::SetCommClientInfo(IUnknown* dtm) {
    if (m_spPH) return true;
    m_spPH = CComQIPtr<IqoFdtParameterHandler4>(dtm);
    m_spInfo = CComQIPtr<IqoFdtParameterInfo>(dtm);
    if (!m_spPH || !m_spInfo) {
        ReleaseCommClientInfo();
        return false;
    }
    UpdateParameterAddressLists();
    return true;
}

void Protocol::ReleaseCommClientInfo() {
    m_spPH.Release();
    m_spInfo.Release();
}

// The addresses stand in the device's tables; which of them count depends on the device type.
HRESULT Protocol::UpdateParameterAddressLists() {
    if (!m_spPH) return E_NOINTERFACE;
    // This is the stored value, not the displayed one. If it is no text, VariantOf is asked with
    // an empty name.
    const CComVariant type = Value(Device().Tables().variantParameter, true);
    m_variant = Device().VariantOf(type.vt == VT_BSTR ? ViewOf(type.bstrVal) : std::u16string_view());
    return S_OK;
}

// --- Parameters -----------------------------------------------------------------------------------------

HRESULT Protocol::ResolveId(const VARIANT& paramId, DWORD* id) {
    // Accepts an id of any type that converts to a number, so the text "1025" works as well. *id
    // is written only on success, and success also tells the caller that m_spPH is there.
    if (!m_spPH) return E_POINTER;
    CComVariant number;
    const HRESULT result = number.ChangeType(VT_UI4, &paramId);
    if (SUCCEEDED(result)) *id = number.ulVal;
    return result;
}

// The DTM's own parameters have none, whatever place the tables give them in a command.
const tables::Command* Protocol::CommandOf(DWORD id, tables::Service service) const {
    const DeviceDescription::Parameter* parameter = Device().Find(id);
    if (!parameter || parameter->row->use & tables::Internal) return nullptr;
    return Device().AddressOf(id, service, m_variant).command;
}

// The DTM may be released while a page or an answer is worked off: from then on nothing has a value.
CComVariant Protocol::Attribute(DWORD id, DWORD attribute) {
    CComVariant value;
    if (m_spInfo) m_spInfo->GetParameterAttribute(CComVariant(id), CComVariant(attribute), &value);
    return value;
}

bool Protocol::HasStatus(DWORD id, DWORD bits) {
    // All the bits asked for must be set: for PS_LOCKED | PS_READABLE one of the two is not
    // enough. A parameter without a status has none of them.
    const CComVariant status = Attribute(id, PA_STATUS);
    return status.vt == VT_UI4 && (status.ulVal & bits) == bits;
}

// Not what nobody has told, nor what the data set lacks but the device may have.
bool Protocol::IsSetting(DWORD id) {
    return !HasStatus(id, PS_NOT_TOLD) && !HasStatus(id, PS_LOCKED | PS_READABLE);
}

// The display value may be missing; then the stored one counts.
CComVariant Protocol::Value(DWORD id, bool stored) {
    CComVariant value;
    if (!stored) value = Attribute(id, PA_DISPLAY_VALUE);
    if (value.vt == VT_EMPTY && m_spPH) m_spPH->GetParameterValue(CComVariant(id), &value);
    return value;
}

// Lets the conditions in the tables look at values as whole numbers. They ask for shown values
// where Value asks for stored ones, hence the negation. The lambda holds this, so the view must
// not outlive the object.
DataSetView Protocol::View() {
    return {m_variant, [this](DWORD id, bool shown) { return WholeNumberOf(Value(id, !shown)); }};
}

// --- Request data ---------------------------------------------------------------------------------------

// The request data of a command are a parameter, so that pages can prepare and see them.
void Protocol::SetRequestData(const tables::Command& command, std::string_view data) {
    const DWORD id = command.details.request;
    // 0 means that the command has no parameter for its request data.
    if (!id) return;
    const CComVariant type = Attribute(id, PA_DATA_TYPE);
    // For a numeric parameter the hex text becomes a number: "0A" is put as 10, and RequestData
    // makes "0A" of it again if it is kept as a single byte. Text, or data for a parameter of
    // unknown type, stays as it is.
    CComVariant value = type.vt == VT_UI2 && type.uiVal != VT_BSTR ? CComVariant(ReadNumber<LONG>(data, 16))
                                                                   : CComVariant(data);
    // Stored and displayed value are both set, so that either way of reading gives the same data.
    if (m_spPH) m_spPH->PutParameterInfo(CComVariant(id), &value, nullptr);
    if (m_spInfo) m_spInfo->PutParameterAttribute(CComVariant(id), CComVariant(PA_DISPLAY_VALUE), value);
}

// The request data as hex text: the fixed one from the tables, or else what SetRequestData or a
// page has put into the parameter. The width follows the type: 5 becomes "05" as VT_UI1 and "0005"
// as VT_UI2. Types not listed here count as no data.
std::u16string Protocol::RequestData(const tables::Command& command) {
    if (command.details.fixedRequest) return ToUtf16(command.details.fixedRequest);
    if (!command.details.request) return {};
    const CComVariant value = Value(command.details.request, true);
    switch (value.vt) {
        case VT_BSTR:
            return std::u16string(ViewOf(value.bstrVal));
        case VT_UI1:
            return FormatText(u"%02X", value.bVal);
        case VT_UI2:
            return FormatText(u"%04X", value.uiVal);
        default:
            return {};
    }
}

// --- Requests -------------------------------------------------------------------------------------------

hart::BitField Protocol::FieldOf(DWORD id, tables::Service service) const {
    const DeviceDescription::Address& address = Device().AddressOf(id, service, m_variant);
    // In bits, from the start of the command's data. Callers take a length of 0 for a parameter
    // without a place.
    return {address.BitOffset(), address.BitLength()};
}

HRESULT Protocol::ReadRequest(const VARIANT& paramId, HARTTransactRequestInfo* request) {
    DWORD id = 0;
    const HRESULT result = ResolveId(paramId, &id);
    if (FAILED(result)) return result;
    const tables::Command* command = CommandOf(id, tables::Read);
    if (!command) return E_POINTER;
    std::optional<std::string> data;
    // The trigger stands for the whole command and is read with the request data prepared before.
    // Any other parameter brings the data that ask for it.
    if (id != command->trigger) data = RequestFor(Device(), id, tables::Read, m_variant);
    MakeRead(id, *command, data, request);
    return S_OK;
}

// Given data go out as they are; without them RequestData supplies what is fixed or was prepared.
// A command marked withoutData gets none.
void Protocol::MakeRead(DWORD id, const tables::Command& command, const std::optional<std::string>& data,
                        HARTTransactRequestInfo* request) {
    request->m_commandNumber = command.number;
    if (!command.details.withoutData)
        request->m_bsData = data ? CComBSTR(std::string_view(*data)) : CComBSTR(RequestData(command));
    request->m_vParameterId = CComVariant(id);
    request->m_bRead = true;
}

HRESULT Protocol::WriteRequest(const VARIANT& paramId, const VARIANT& value, bool stored,
                               HARTTransactRequestInfo* request) {
    DWORD id = 0;
    const HRESULT result = ResolveId(paramId, &id);
    if (FAILED(result)) return result;
    const tables::Command* command = CommandOf(id, tables::Write);
    if (!command) {
        // No request goes out, so no answer can report the failure; the DTM is told here instead.
        // ResolveId has made sure that m_spPH is there.
        m_spPH->OnDevParResponse(VARIANT_FALSE, CComVariant(id), value,
                                 CComBSTR(u"unknown parameter address!"));
        return E_POINTER;
    }
    // Has to come before MakeWrite, which fetches the request data again through RequestData.
    PrepareWrite(id, *command);
    request->m_tellsFailure = !IsPackedChanges(value);
    return MakeWrite(id, *command, UnpackChanges(id, value), stored, request);
}

// The command must speak of this very parameter, whatever was written with it before.
void Protocol::PrepareWrite(DWORD id, const tables::Command& command) {
    // The trigger means the whole command, whose request data stay as they were prepared.
    if (id == command.trigger) return;
    if (const auto data = RequestFor(Device(), id, tables::Write, m_variant)) SetRequestData(command, *data);
}

// What a whole command prepares before it is written counts for a single value too, but with what is shown.
DWORD Protocol::SourceOf(DWORD neighbour, const tables::Command& command) {
    // The first row that applies with Copy or Clear decides. Copy takes the value from another
    // parameter. Clear gives kNothing, for which MakeWrite puts nothing into the data. Without
    // such a row the neighbour stands for itself.
    for (const tables::SideEffect& row : Device().Tables().sideEffects) {
        if (row.parameter != command.trigger || row.moment != ACTION_BEFORE_WRITE ||
            row.target != neighbour || !Applies(row.when, View(), false))
            continue;
        if (row.effect == tables::Effect::Copy) return row.source;
        if (row.effect == tables::Effect::Clear) return kNothing;
    }
    return neighbour;
}

// In the order in which they are placed. Some share their bytes, so single values that are to be written come
// last, and the bytes of the whole command before all others.
std::vector<Protocol::Part> Protocol::PartsOf(DWORD id, const tables::Command& command,
                                              std::span<const BYTE> request,
                                              const std::vector<DeviceChange>& changes) {
    const bool isWhole = id == command.trigger;
    const auto isChanged = [&](DWORD parameter) {
        return std::ranges::find(changes, parameter, &DeviceChange::parameter) != changes.end();
    };
    std::vector<Part> parts;
    for (const DWORD parameter : CarriedBy(Device(), command, request, m_variant).parameters) {
        // Changed values, and all those of a whole command, are their own source. SourceOf is
        // asked for the neighbours of a single value.
        const bool isAsItStands = isWhole || isChanged(parameter);
        parts.push_back({parameter, isAsItStands ? parameter : SourceOf(parameter, command)});
    }
    if (!isWhole) {
        // MakeWrite lets later parts overwrite earlier ones. If A, B, C and the trigger T are
        // carried and B is changed, the ranks give T, A, C, B; the stable sort keeps A before C.
        const auto rank = [&](const Part& part) {
            return isChanged(part.parameter) ? 2 : part.parameter == command.trigger ? 0 : 1;
        };
        std::ranges::stable_sort(parts, {}, rank);
    }
    return parts;
}

// A read before a write is possible only if a command carries the parameter, its status says
// readable, and the request data for it can be had.
bool Protocol::IsReadable(DWORD id) {
    return CommandOf(id, tables::Read) && HasStatus(id, PS_READABLE) &&
           CanBeAskedFor(Device(), id, m_variant);
}

// The unit as the device has told it, as a number. AreStill and ReadsBeforeWriting take a negative
// one for a unit that is not known yet.
LONG Protocol::ToldUnit(DWORD unit) {
    return WholeNumberOf(Attribute(unit, PA_DISPLAY_VALUE));
}

DWORD Protocol::UnitOf(DWORD id) {
    return ::UnitOf(m_spInfo, id);
}

// The command says in which unit its numbers are, or the device takes them in the one that it has. Both are
// the one that goes out with them, or else the one that the device has told last.
HRESULT Protocol::ConvertToUnitOfCommand(const std::vector<DeviceChange>& changes, DeviceChange* change) {
    const DWORD unit = UnitOf(change->parameter);
    // A parameter without a unit, or a change that names none, leaves the number as it is.
    if (!unit || change->unit < 0) return S_OK;
    const auto other = std::ranges::find(changes, unit, &DeviceChange::parameter);
    const LONG code = WholeNumberOf(other == changes.end() ? Value(unit, false) : other->value);
    const bool isDone =
        ConvertMeasuredValue(Device().Tables(), change->parameter, change->unit, code, &change->value);
    return isDone ? S_OK : E_INVALIDARG;
}

// Builds the data in layers: zeros, the bytes kept from an earlier answer, the fields in the order
// of PartsOf, the filled bytes, and the request data at the front. A later layer may overwrite an
// earlier one, so the order is part of the result. stored decides where values without a change
// come from: from the data set where it has a setting, or from what the device has told.
HRESULT Protocol::MakeWrite(DWORD id, const tables::Command& command, std::vector<DeviceChange> changes,
                            bool stored, HARTTransactRequestInfo* request) {
    // Comes first, because everything below takes the converted values, m_vValue included.
    for (DeviceChange& change : changes)
        if (const HRESULT result = ConvertToUnitOfCommand(changes, &change); FAILED(result)) return result;
    const auto changeOf = [&](DWORD parameter) {
        const auto change = std::ranges::find(changes, parameter, &DeviceChange::parameter);
        return change == changes.end() ? CComVariant() : change->value;
    };
    request->m_commandNumber = command.number;
    request->m_vParameterId = CComVariant(id);
    request->m_vValue = changeOf(id);
    request->m_bRead = false;
    request->m_bsData.Empty();
    // Such a command is complete with its number.
    if (command.details.withoutData) return S_OK;

    const std::optional<std::vector<BYTE>> beginning = BytesOfHex(RequestData(command));
    if (!beginning) return E_INVALIDARG;  // without it the command would write something else
    const std::vector<BYTE>& selector = *beginning;
    const std::vector<Part> parts = PartsOf(id, command, selector, changes);
    // The command would report success and leave the value out, or write a point that does not exist.
    const auto isCarried = [&](const DeviceChange& change) {
        return std::ranges::find(parts, change.parameter, &Part::parameter) != parts.end();
    };
    // A whole command is refused if it has selections but no parts. For single values, each change
    // must be among the parts.
    if (id == command.trigger ? parts.empty() && command.selections.size()
                              : !std::ranges::all_of(changes, isCarried))
        return E_INVALIDARG;

    // A parameter lies at the same place in every command that carries it.
    size_t length = std::max<size_t>(selector.size(), (command.details.length + 7) / 8);
    // Rounded up to whole bytes: a field that ends at bit 12 needs (12 + 7) / 8 = 2. Fields and
    // kept bytes are copied below without another look at the length, so both must be counted
    // here.
    for (const Part& part : parts)
        length = std::max<size_t>(length, (FieldOf(part.parameter, tables::Write).End() + 7) / 8);

    for (const tables::KeptBytes& kept : command.details.kept)
        length = std::max<size_t>(length, kept.byte + kept.bytes);

    // Starts as zeros, which is what goes out for places without a value.
    std::vector<BYTE> data(length);
    for (const tables::KeptBytes& kept : command.details.kept) {
        // The answer to the read command, as it was told last; ReadNeighbours has had it read
        // shortly before a single write. The tables must name a read command that exists.
        const CComVariant told = Value(Device().FindCommand(kept.readCommand, tables::Read)->trigger, false);
        // With from = 2 and bytes = 3 the answer must have at least 5 bytes. If it is missing or
        // too short the write is refused, because zeros would replace what the device holds.
        const ArrayElements<BYTE> bytes(told, VT_UI1);
        if (FAILED(bytes.Result()) || bytes.size() < size_t{kept.from} + kept.bytes) return E_INVALIDARG;
        std::copy_n(bytes.begin() + kept.from, kept.bytes, data.begin() + kept.byte);
    }
    // Both are needed: the caller wants stored values, and the data set has a setting for this
    // parameter.
    const auto isFromDataSet = [&](DWORD source) { return stored && IsSetting(source); };
    for (const auto& [parameter, source] : parts) {
        const hart::BitField field = FieldOf(parameter, tables::Write);
        if (field.length == 0 || source == kNothing) continue;
        CComVariant content = changeOf(parameter);
        // A changed value goes first. Otherwise the value comes from the source, which may be
        // another parameter.
        if (content.vt == VT_EMPTY) {
            content = Value(source, isFromDataSet(source));
            // What the device has told may go back with the unit of the data set.
            const DWORD unit = UnitOf(source);
            // Three things come together: the number is the device's, the unit is the data set's,
            // and that unit goes out in the same command. Unconverted, the number would then mean
            // something else.
            const bool hasOtherUnit = !isFromDataSet(source) && isFromDataSet(unit) &&
                                      std::ranges::find(parts, unit, &Part::source) != parts.end();
            if (hasOtherUnit && !ConvertMeasuredValue(Device().Tables(), source, ToldUnit(unit),
                                                      WholeNumberOf(Value(unit, true)), &content))
                return E_INVALIDARG;
        }
        // What the earlier layers have put there stays.
        if (content.vt == VT_EMPTY) continue;
        // The variant holds plain text either way, so the value type of the parameter has to tell
        // whether the device expects packed ASCII.
        const bool packed = content.vt == VT_BSTR &&
                            WholeNumberOf(Attribute(parameter, PA_VALUE_TYPE)) == VALTYPE_PACKED_ASCII;
        const HRESULT result = packed ? hart::CopyPackedAsciiValueIntoArray(content, field, data)
                                      : hart::CopyValueIntoArray(content, field, data);
        if (FAILED(result)) return result;
    }
    // These overwrite the fields. A filled byte beyond the end is left out; it does not lengthen
    // the command.
    for (const tables::FilledByte& filled : command.details.filled) {
        if (filled.byte >= data.size() || !Applies(filled.when, View(), !stored)) continue;
        data[filled.byte] = filled.parameter
                                ? static_cast<BYTE>(WholeNumberOf(Value(filled.parameter, stored)))
                                : filled.value;
    }
    // Comes last, so that the bytes which select what the command speaks of survive fields that
    // share them. They fit, as length is at least their number.
    std::ranges::copy(selector, data.begin());
    request->m_bsData = CComBSTR(HexOf(data));
    return S_OK;
}

// Whoever wrote them last: they are read each time.
std::vector<HARTTransactRequestInfo> Protocol::ReadsOfKeptBytes(const tables::Command& command) {
    std::vector<HARTTransactRequestInfo> reads;
    for (const tables::KeptBytes& kept : command.details.kept) {
        const tables::Command& source = *Device().FindCommand(kept.readCommand, tables::Read);
        // Of the same device variable, or of the only one.
        std::optional<std::string> data;
        // A source without a parameter for its request data gets none here; MakeRead then falls
        // back on RequestData.
        if (source.details.request)
            data = command.details.request ? ToUtf8(RequestData(command))
                                           : RequestFor(Device(), source.trigger, tables::Read, m_variant);
        MakeRead(source.trigger, source, data, &reads.emplace_back());
        // Names the parameter from which MakeWrite takes the kept bytes.
        reads.back().m_onlyFor = {source.trigger};
    }
    return reads;
}

// Numbers and the units in which they are measured come in different answers. So a unit is known first, and
// read once more behind the numbers.
Protocol::Neighbours Protocol::ReadsBeforeWriting(const VARIANT& paramId, const VARIANT& value, bool stored) {
    DWORD id = 0;
    const tables::Command* command =
        SUCCEEDED(ResolveId(paramId, &id)) ? CommandOf(id, tables::Write) : nullptr;
    // Nothing is read for an id without a write command; WriteRequest refuses it afterwards.
    if (!command || command->details.withoutData) return {};
    PrepareWrite(id, *command);
    // A whole command takes its parameters as they were prepared, so the kept bytes are all that
    // has to be read.
    if (id == command->trigger) return {ReadsOfKeptBytes(*command), {}};
    // Text that is no hex counts as empty here; MakeWrite refuses it later.
    const std::vector<BYTE> selector = BytesOfHex(RequestData(*command)).value_or(std::vector<BYTE>());
    const std::vector<DeviceChange> changes = UnpackChanges(id, value);

    std::vector<DWORD> sources;
    for (const auto& [parameter, source] : PartsOf(id, *command, selector, changes)) {
        const hart::BitField field = FieldOf(parameter, tables::Write);
        // Bits that a change covers completely need no value of their own. With a change from bit
        // 16 up to 24, a part from 16 up to 20 is replaced, while one from 16 up to 32 still has
        // to be known. A changed parameter covers itself.
        const bool isReplaced = std::ranges::any_of(changes, [&](const DeviceChange& change) {
            const hart::BitField own = FieldOf(change.parameter, tables::Write);
            return field.offset >= own.offset && field.End() <= own.End();
        });
        const bool isInDataSet = stored && IsSetting(source);
        if (!isReplaced && !isInDataSet) sources.push_back(source);
    }
    // A filled byte can take its value from a parameter, which then has to be up to date as well.
    for (const tables::FilledByte& filled : command->details.filled)
        if (filled.parameter && Applies(filled.when, View(), true)) sources.push_back(filled.parameter);

    std::vector<DWORD> units;  // that decide what is written
    // The list may hold the same unit several times, and 0 for a parameter without one; it serves
    // for looking up and is filtered by IsReadable.
    for (const DeviceChange& change : changes) units.push_back(UnitOf(change.parameter));
    for (const DWORD source : sources) units.push_back(UnitOf(source));
    const auto isUnit = [&](DWORD id) { return std::ranges::find(units, id) != units.end(); };
    // Units leave the sources because they are read separately, through readUnit. What cannot be
    // read has to go out as it was told last.
    std::erase_if(sources, [&](DWORD source) { return isUnit(source) || !IsReadable(source); });

    Neighbours neighbours;
    // Adds a read, or joins one with the same command and data, so that one exchange can serve
    // several parameters. m_onlyFor collects the parameters for which it is made, without
    // repeating any.
    const auto read = [&](DWORD parameter) {
        HARTTransactRequestInfo request;
        if (FAILED(ReadRequest(CComVariant(parameter), &request))) return;
        request.m_tellsFailure = !IsPackedChanges(value);
        const auto asksTheSame = [&](const HARTTransactRequestInfo& other) {
            return other.m_commandNumber == request.m_commandNumber && other.m_bsData == request.m_bsData;
        };
        const auto known = std::ranges::find_if(neighbours.reads, asksTheSame);
        HARTTransactRequestInfo& kept =
            known == neighbours.reads.end() ? neighbours.reads.emplace_back(request) : *known;
        if (std::ranges::find(kept.m_onlyFor, parameter) == kept.m_onlyFor.end())
            kept.m_onlyFor.push_back(parameter);
    };
    // The unit is noted as it is known now, before the read is sent. AreStill compares it after
    // the exchange and so notices a unit that has changed.
    const auto readUnit = [&](DWORD unit) {
        read(unit);
        neighbours.units.emplace_back(unit, ToldUnit(unit));
    };
    // Units that are not known yet are read first and alone. They are noted with their negative
    // number, which AreStill refuses, so ReadNeighbours calls again and gets the reads of the
    // numbers.
    for (const DWORD unit : units)
        if (IsReadable(unit) && ToldUnit(unit) < 0) readUnit(unit);
    if (!neighbours.reads.empty()) return neighbours;
    neighbours.reads = ReadsOfKeptBytes(*command);
    for (const DWORD source : sources) read(source);
    // Behind the numbers: if the device has changed its unit in between, the answer differs from
    // what was noted, and the round is repeated.
    for (const DWORD source : sources)
        if (const DWORD unit = UnitOf(source); IsReadable(unit)) readUnit(unit);
    return neighbours;
}

bool Protocol::AreStill(const std::vector<std::pair<DWORD, LONG>>& units) {
    // True for an empty list. A unit noted as negative fails even if it has not changed, because
    // the numbers have not been read yet in that round.
    return std::ranges::all_of(
        units, [&](const auto& unit) { return unit.second >= 0 && ToldUnit(unit.first) == unit.second; });
}

HRESULT Protocol::UploadRequests(const VARIANT& listId, std::vector<HARTTransactRequestInfo>* requests) {
    return ListRequests(listId, tables::Read, false, requests);
}

HRESULT Protocol::DownloadRequests(const VARIANT& listId, LONG mode,
                                   std::vector<HARTTransactRequestInfo>* requests) {
    // The low word of mode decides: 0 writes the displayed values, anything else the stored ones.
    // So 0x10000 counts as 0 and 0x10001 does not.
    return ListRequests(listId, tables::Write, (mode & 0xFFFF) != 0, requests);
}

// One request a command, in the order of the list; the command's other parameters travel with it. The data
// set's own lists ask some commands several times, for each table point, unit or module.
HRESULT Protocol::ListRequests(const VARIANT& listId, tables::Service service, bool stored,
                               std::vector<HARTTransactRequestInfo>* requests) {
    const CComQIPtr<IqoFDTParamList> lists(m_spPH);
    if (!lists) return E_NOINTERFACE;
    CComVariant members;
    VARIANT_BOOL found = VARIANT_FALSE;
    HRESULT result = lists->GetListMembers(listId, &members, &found);
    if (FAILED(result)) return result;
    if (!found) return E_FAIL;

    const std::u16string_view name = listId.vt == VT_BSTR ? ViewOf(listId.bstrVal) : std::u16string_view();
    const bool wholeDataSet = service == tables::Read && name.starts_with(u"UploadList");
    // While either of the two numbers is above 0, a member gets its request even if an equal one
    // was made before.
    const bool everyMember = WholeNumberOf(Value(common::UploadRuns, true)) > 0 ||
                             WholeNumberOf(Value(common::DownloadRuns, true)) > 0;
    const DWORD usable = service == tables::Read ? PS_READABLE : PS_WRITABLE;

    std::set<std::pair<const tables::Command*, std::optional<std::string>>> asked;
    LONG count = 0, first = 0;
    GetVariantArrayBounds(&count, &first, members);
    for (LONG i = first; i < first + count; ++i) {
        CComVariant member;
        result = GetVariantArrayElement(&member, members, i);
        // A member that is no number ends the whole list with an error. Requests made before it
        // stay in the vector, so callers have to look at the result first.
        if (SUCCEEDED(result)) result = member.ChangeType(VT_UI4);
        if (FAILED(result)) return result;
        const DWORD id = member.ulVal;
        const tables::Command* command = CommandOf(id, service);
        // Members without a command for this service, or whose status does not allow it, are
        // passed over without an error.
        if (!command || !HasStatus(id, usable)) continue;
        std::vector<Exchange> exchanges{{command, std::nullopt, 0}};
        // The trigger keeps its empty data. Other members of the same command count as different
        // requests if their data differ.
        if (id != command->trigger) exchanges[0].data = RequestFor(Device(), id, service, m_variant);
        // emplace notes the pair and tells whether it was new. Two members that share command and
        // data thus give one request, made for the first of them.
        if (!asked.emplace(command, exchanges[0].data).second && !everyMember) continue;

        // Replaces the single exchange by all those that the device description gives for this
        // member.
        if (wholeDataSet) exchanges = UploadOf(Device(), id, View());
        for (const Exchange& exchange : exchanges) {
            HARTTransactRequestInfo& request = requests->emplace_back();
            const bool isWhole = id == command->trigger;
            // MakeWrite and the pages take the request data from the parameter, so it has to be
            // set anew before each request is made. Data are not set for the read of a single
            // parameter, which brings them along.
            if (exchange.data && (isWhole || service == tables::Write))
                SetRequestData(*exchange.command, *exchange.data);
            if (service == tables::Read)
                MakeRead(id, *exchange.command, exchange.data, &request);
            else
                result = MakeWrite(id, *exchange.command, {{id, Value(id, stored)}}, stored, &request);
            if (FAILED(result)) return result;
        }
    }
    return S_OK;
}

// --- Connecting -----------------------------------------------------------------------------------------

HRESULT Protocol::PrepareConnectRequest(HARTConnectRequestInfo* request) {
    if (!m_spPH) return E_POINTER;
    const CComVariant address = Value(common::ShortAddress, true);
    const CComVariant tag = Value(common::Tag, true);
    const CComVariant longFrame = Value(common::LongFrameRequired, true);
    // The types are compared without conversion. If one of the three values is missing, no
    // connection can be prepared.
    if (address.vt != VT_UI1 || tag.vt != VT_BSTR || longFrame.vt != VT_BOOL) return E_FAIL;
    request->m_shortAddress = address.bVal;
    request->m_bsTag = CComBSTR(ViewOf(tag.bstrVal));
    request->m_longFrameRequired = longFrame.boolVal != VARIANT_FALSE;
    // For short frames the long address stays absent.
    if (!longFrame.boolVal) return S_OK;
    BYTE parts[5];
    // Five parameters with consecutive ids: manufacturer, device type and three address bytes.
    // They are all read before the long address is created, so a missing one does not leave it
    // half filled.
    for (DWORD i = 0; i < 5; ++i) {
        const CComVariant part = Value(common::LongAddress + i, true);
        if (part.vt != VT_UI1) return E_FAIL;
        parts[i] = part.bVal;
    }
    SqoFDT_HART_LongAddress& longAddress = request->m_longAddress.emplace();
    longAddress.m_byManufacturerId = parts[0];
    longAddress.m_byDeviceTypeId = parts[1];
    longAddress.m_byAddress1 = parts[2];
    longAddress.m_byAddress2 = parts[3];
    longAddress.m_byAddress3 = parts[4];
    return S_OK;
}

// The caller owns the text and has to free it. *found becomes true only together with the text, so
// on failure there is nothing to free.
HRESULT Protocol::GetSlaveAddressDocument(VARIANT_BOOL* found, BSTR* text) {
    if (!found || !text) return E_INVALIDARG;
    *found = VARIANT_FALSE;
    if (!m_spPH) return E_POINTER;
    const CComVariant address = Value(common::ShortAddress, true);
    if (address.vt != VT_UI1) return E_FAIL;
    *text = CComBSTR(FormatText(u"<SlaveAddress slaveAddress=\"%u\" />", address.bVal)).Detach();
    *found = VARIANT_TRUE;
    return S_OK;
}

// Takes the address as text from the document and stores it through IncomingValues. *accepted
// becomes true for S_OK alone; another success code is returned, but does not count as accepted.
HRESULT Protocol::SetSlaveAddress(VARIANT_BOOL* accepted, IUnknown* document) {
    if (!accepted || !document) return E_INVALIDARG;
    *accepted = VARIANT_FALSE;
    if (!m_spPH) return E_POINTER;
    const CComQIPtr<IXMLDOMDocument2> xml(document);
    if (!xml) return E_NOINTERFACE;
    CComBSTR address;
    HRESULT result =
        GetXmlNodeText(&address, xml, u"FDT/DtmDevice/BusInformation/SlaveAddress/@slaveAddress");
    if (FAILED(result)) return result;
    // The status of the parameter decides whether the address may be changed at all.
    if (!HasStatus(common::ShortAddress, PS_MODIFIABLE)) return E_ACCESSDENIED;
    IncomingValues values(m_spPH);
    values.Add(common::ShortAddress, CComVariant(address));
    result = values.Store();
    if (result == S_OK) *accepted = VARIANT_TRUE;
    return result;
}

// --- Values in answers ----------------------------------------------------------------------------------

bool Protocol::GetResponseValue(DWORD id, tables::Service service, std::span<const BYTE> data,
                                VARIANT* value) {
    const hart::BitField field = FieldOf(id, service);
    // An answer may be shorter than the command allows for. A field that ends at bit 40 needs 5
    // bytes; with 4 there are just 32 bits, and the parameter gets no value.
    if (field.length == 0 || field.End() > 8ull * data.size()) return false;
    const auto type = static_cast<VARTYPE>(WholeNumberOf(Attribute(id, PA_DATA_TYPE)));
    if (type == VT_BSTR && WholeNumberOf(Attribute(id, PA_VALUE_TYPE)) == VALTYPE_PACKED_ASCII)
        return SUCCEEDED(hart::PackedAsciiFromArray(field, data, value));

    const CComVariant typeInformation = Attribute(id, PA_TYPE_INFORMATION);
    // A simple type named in the type information goes before the data type of the parameter. A
    // text of five characters or fewer is not looked up.
    VARTYPE named = VT_EMPTY;
    if (typeInformation.vt == VT_BSTR && SysStringLen(typeInformation.bstrVal) > 5)
        hart::GetSimpleDataType(typeInformation.bstrVal, &named);
    if (FAILED(hart::ValueFromArray(field, data, named == VT_EMPTY ? type : named, value))) return false;
    // For an array of bytes the type information is applied in place. The array is locked while
    // its bytes are worked on, so the access has to be ended before the value is handed on.
    if (value->vt == (VT_ARRAY | VT_UI1) && typeInformation.vt == VT_BSTR &&
        SysStringLen(typeInformation.bstrVal)) {
        void* bytes = nullptr;
        if (FAILED(SafeArrayAccessData(value->parray, &bytes))) return false;
        hart::ApplyTypeInfo(typeInformation.bstrVal, {static_cast<BYTE*>(bytes), field.Bytes()});
        SafeArrayUnaccessData(value->parray);
    }
    return true;
}
