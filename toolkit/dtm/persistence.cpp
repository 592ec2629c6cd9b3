// The stored data set. Frames keep it for years, so its form does not change:
//
//     text record   the device type, an fdt:DtmDeviceType element
//     value         VT_BSTR: format version (IqoFdtBaseDTM::GetFormatVersionString). Its last digit, which
//                   nobody reads as a version, is 1 when the parameters are marked that nobody has told
//     parameters    parameters/storage.cpp
//     channels      channels/persistence.cpp
//     value         VT_UI4: the data-set state
//     device data   of the device class, mostly none
//
// Text records and values are those of qoFDT_VariantStream.h. In a property bag the whole stream is the
// property "DTM_DATA", a VT_ARRAY|VT_UI1. In a frame's own stream kPropertyStreamVersion follows.

#include "toolkit/dtm/qoFDT_PersistXXXImpl.h"
#include "toolkit/include/DeviceWork.h"
#include "toolkit/include/DtmProfile.h"
#include "toolkit/include/interfaces/Channels.h"
#include "toolkit/include/qoFDT_Variant.h"
#include "toolkit/values/qoFDT_ArrayElements.h"

using Persist = CqoFDT_PersistXXXImpl;

namespace {

// Stored sets are found under this name, so changing it would make them unreadable.
constexpr char16_t kProperty[] = u"DTM_DATA";
// Two characters, the digit and the closing brace, so that a digit 1 elsewhere in the version does
// not count.
constexpr std::u16string_view kMarked = u"1}";  // end of the version

// A part that does not answer TRUE ends the whole with S_FALSE. The flag is looked at after the call.
HRESULT Completed(HRESULT result, const VARIANT_BOOL& done) {
    // done comes by reference because the order in which arguments are evaluated is not fixed: a
    // copy could be taken before the call has set it. S_OK with VARIANT_FALSE gives S_FALSE, and a
    // failure passes through.
    return FAILED(result) || done ? result : S_FALSE;
}

// E_NOTIMPL for an empty stream: there is nothing to store.
HRESULT StreamToPropertyValue(IStream* stream, VARIANT* value) {
    STATSTG status{};
    HRESULT result = stream->Stat(&status, STATFLAG_NONAME);
    // Writing left the position at the end; the read below needs the start.
    if (SUCCEEDED(result)) result = stream->Seek({0}, STREAM_SEEK_SET, nullptr);
    if (FAILED(result)) return result;
    const auto size = static_cast<ULONG>(status.cbSize.QuadPart);
    if (size == 0) return E_NOTIMPL;
    CComVariant bytes;
    bytes.parray = SafeArrayCreateVector(VT_UI1, 0, size);
    if (!bytes.parray) return E_OUTOFMEMORY;
    // The type is set only once the array exists. From then on the variant's destructor frees the
    // array if the read fails.
    bytes.vt = VT_ARRAY | VT_UI1;
    result = ReadAll(stream, ArrayElements<BYTE>(bytes, VT_UI1).begin(), size);
    return FAILED(result) ? result : bytes.Detach(value);
}

// Takes nothing but a byte array. The caller gets a stream set to its start, and out is written
// only on success.
HRESULT PropertyValueToStream(const VARIANT& value, IStream** out) {
    if (value.vt != (VT_ARRAY | VT_UI1)) return E_FAIL;
    const ArrayElements<BYTE> bytes(value, VT_UI1);
    if (FAILED(bytes.Result())) return E_FAIL;
    CComPtr<IStream> stream;
    // TRUE lets the stream free its memory when it is released.
    HRESULT result = CreateStreamOnHGlobal(nullptr, TRUE, &stream);
    if (SUCCEEDED(result) && bytes.size())
        result = WriteAll(stream, bytes.begin(), static_cast<ULONG>(bytes.size()));
    if (SUCCEEDED(result)) result = stream->Seek({0}, STREAM_SEEK_SET, nullptr);
    if (SUCCEEDED(result)) *out = stream.Detach();
    return result;
}

}  // namespace

// --- The stream -----------------------------------------------------------------------------------------

HRESULT Persist::WriteDataSet(IStream* stream) {
    // The parts must go out in just the order in which ReadDataSet takes them. The first part that
    // does not finish ends the work, and what was written before it stays in the stream.
    const auto dtm = Neighbour<IqoFdtBaseDTM>();
    if (!dtm || !stream) return E_POINTER;
    CComBSTR deviceType, version;
    dtm->GetDeviceTypeText(&deviceType);
    HRESULT result = WriteBstrToStream(stream, deviceType);
    if (SUCCEEDED(result)) result = dtm->GetFormatVersionString(&version);
    if (FAILED(result)) return result;
    std::u16string text(version.View());
    // Overwrites the last two characters: a version that ends in 0} then ends in 1}, with its
    // length unchanged. The version must have at least two characters, or the subtraction wraps
    // round.
    text.replace(text.size() - kMarked.size(), kMarked.size(), kMarked);
    result = CFdtVariant(text.c_str()).WriteToStream(stream);
    if (FAILED(result)) return result;

    VARIANT_BOOL done = VARIANT_FALSE;
    result = Completed(ParameterHandler().SaveParameterHandler(stream, &done), done);
    if (result != S_OK) return result;
    // Without channels nothing is written in their place, so a set can be read only by an object
    // that has channels in the same way.
    if (const auto channels = Neighbour<IqoFdtChannelContainer4>(); channels) {
        result = Completed(channels->SaveChannelContainer(stream, &done), done);
        if (result != S_OK) return result;
    }
    result = CFdtVariant(DWORD{ParameterHandler().GetDataSetState()}).WriteToStream(stream);
    if (FAILED(result)) return result;
    done = VARIANT_FALSE;
    return Completed(dtm->SaveDeviceData(stream, &done), done);
}

// Fills the object part by part and does not roll back: after a failure the earlier parts are
// already changed. BeginDataSet clears them away for the next data set.
HRESULT Persist::ReadDataSet(IStream* stream) {
    const auto dtm = Neighbour<IqoFdtBaseDTM>();
    if (!dtm || !stream) return E_POINTER;
    CComBSTR deviceType;
    CFdtVariant version;
    HRESULT result = ReadBstrFromStream(stream, &deviceType);
    if (SUCCEEDED(result)) result = version.ReadFromStream(stream);
    if (FAILED(result)) return result;
    if (version.vt != VT_BSTR) return S_FALSE;
    DWORD format = 0, dataVersion = 0;
    result = dtm->AnalyzeFormatVersionString(version.bstrVal, &format, &dataVersion);
    if (FAILED(result)) return result;
    // Has to be known before the parameters are loaded, since the mark is about them.
    m_tellsWhatIsUntold = ViewOf(version.bstrVal).ends_with(kMarked);

    KeepDeviceType(deviceType);
    // A type with an index other than 0 has its own parameter collection, which must stand before
    // the stored values are read into it.
    if (const LONG index = dtm->GetDeviceTypeIndex(deviceType); index != 0) {
        result = dtm->ReInitDevTypeParamCollection(index);
        if (FAILED(result)) return result;
    }
    VARIANT_BOOL done = VARIANT_FALSE;
    result = Completed(ParameterHandler().LoadParameterHandler(stream, &done), done);
    if (result != S_OK) return result;
    if (const auto channels = Neighbour<IqoFdtChannelContainer4>(); channels) {
        result = Completed(channels->LoadChannelContainer(stream, &done), done);
        if (result != S_OK) return result;
    }
    CFdtVariant state;
    result = state.ReadFromStream(stream);
    if (SUCCEEDED(result)) result = state.ChangeType(VT_UI4);
    if (FAILED(result)) return result;
    // Tested before the cast to USHORT, which would turn 65536 into 0 and so hide a damaged value.
    if (state.ulVal > DATASET_ALL_LOADED) return E_FAIL;
    ParameterHandler().SetDataSetState(static_cast<USHORT>(state.ulVal));
    done = VARIANT_FALSE;
    return Completed(dtm->LoadDeviceData(stream, &done), done);
}

// Goes through the same parts as ReadDataSet in the same order, but lets each set itself up
// without a stream. The empty device type replaces that of an earlier data set.
HRESULT Persist::NewDataSet() {
    const auto dtm = Neighbour<IqoFdtBaseDTM>();
    if (!dtm) return E_POINTER;
    KeepDeviceType({});
    VARIANT_BOOL done = VARIANT_FALSE;
    HRESULT result = Completed(ParameterHandler().InitNewParameterHandler(&done), done);
    if (result != S_OK) return result;
    if (const auto channels = Neighbour<IqoFdtChannelContainer4>(); channels) {
        result = Completed(channels->InitNewChannelContainer(&done), done);
        if (result != S_OK) return result;
    }
    done = VARIANT_FALSE;
    return Completed(dtm->InitNewDeviceData(&done), done);
}

// --- For the object's parts -----------------------------------------------------------------------------

HRESULT Persist::LoadFromStream(IStream* stream) {
    return Guarded([&] {
        const HRESULT result = ReadDataSet(stream);
        // An incomplete set comes back as S_FALSE, which SUCCEEDED would let pass. Callers such as
        // Load for a stream test that way, so it becomes E_FAIL.
        if (result != S_OK) return FAILED(result) ? result : E_FAIL;
        SetStorageState(0);
        return S_OK;
    });
}

// Like loading, turns an incomplete set into E_FAIL and resets the storage state only when all
// parts are written.
HRESULT Persist::SaveToStream(IStream* stream) {
    return Guarded([&] {
        const HRESULT result = WriteDataSet(stream);
        if (result != S_OK) return FAILED(result) ? result : E_FAIL;
        SetStorageState(0);
        return S_OK;
    });
}

HRESULT Persist::LoadFromPropertyBag(IPropertyBag* bag, IErrorLog* errors) {
    if (!bag) return E_INVALIDARG;
    return Guarded([&] {
        CComVariant value;
        HRESULT result = bag->Read(kProperty, &value, errors);
        if (FAILED(result)) return result;
        CComPtr<IStream> stream;
        result = PropertyValueToStream(value, &stream);
        return FAILED(result) ? result : LoadFromStream(stream);
    });
}

HRESULT Persist::SaveToPropertyBag(IPropertyBag* bag) {
    if (!bag) return E_INVALIDARG;
    return Guarded([&] {
        CComPtr<IStream> stream;
        HRESULT result = CreateStreamOnHGlobal(nullptr, TRUE, &stream);
        // WriteDataSet and not SaveToStream, because the storage state may be reset only after the
        // bag has taken the value.
        if (SUCCEEDED(result)) result = WriteDataSet(stream);
        if (result != S_OK) return FAILED(result) ? result : E_FAIL;
        CComVariant value;
        result = StreamToPropertyValue(stream, &value);
        if (SUCCEEDED(result)) result = bag->Write(kProperty, &value);
        if (SUCCEEDED(result)) SetStorageState(0);
        return result;
    });
}

// --- For the frame --------------------------------------------------------------------------------------

HRESULT Persist::GetClassID(CLSID* out) {
    if (!out) return E_POINTER;
    *out = Profile().dtmClass;
    return S_OK;
}

HRESULT Persist::IsDirty() {
    // S_OK means that there is something to save; either flag is enough.
    return m_bRequiresSave || m_modified ? S_OK : S_FALSE;
}

HRESULT Persist::GetSizeMax(ULARGE_INTEGER* size) {
    if (!size) return E_POINTER;
    size->QuadPart = sizeof kPropertyStreamVersion;
    return S_OK;
}

// Starts a new data set, in a fresh object or in one that PrepareToRelease has left in dsZOMBIE.
// The resulting dsNEWCREATED is what the Environment calls wait for.
HRESULT Persist::InitNew() {
    if (State() != dsUP && State() != dsZOMBIE) return S_FALSE;
    const CComPtr<IUnknown> alive(GetControllingUnknown());
    return FromFrame([&] {
        if (FAILED(BeginDataSet(false)) || NewDataSet() != S_OK) return S_FALSE;
        // Cleared after the set is built, so that changes made while building it do not count as
        // the user's.
        m_modified = m_saveNeeded = false;
        // The new set is stored nowhere yet, so it counts as unsaved from the start.
        m_bRequiresSave = true;
        const auto dtm = Neighbour<IqoFdtBaseDTM>();
        return FAILED(dtm->UpdateDTMState(dsNEWCREATED)) ? S_FALSE : S_OK;
    });
}

// Shared course of both Load methods; read does the part that depends on the source. Anything but
// S_OK from it refuses the set and leaves the state alone. Success leads to dsEXISTINGCREATED,
// from which EnvPart2 initializes the stored device type.
template <class Read>
HRESULT Persist::LoadWith(Read read) {
    if (State() != dsUP && State() != dsZOMBIE) return S_FALSE;
    const CComPtr<IUnknown> alive(GetControllingUnknown());
    return FromFrame([&] {
        // What a damaged stream leaves behind goes when the next data set begins.
        if (FAILED(BeginDataSet(true)) || read() != S_OK) return S_FALSE;
        m_modified = m_saveNeeded = false;
        m_bRequiresSave = false;
        const auto dtm = Neighbour<IqoFdtBaseDTM>();
        return FAILED(dtm->UpdateDTMState(dsEXISTINGCREATED)) ? S_FALSE : S_OK;
    });
}

// Shared course of both Save methods. The frame sees S_FALSE for each failure, and the set then
// still counts as unsaved.
template <class Write>
HRESULT Persist::SaveWith(BOOL clearDirty, Write write) {
    if (!IsConfigured()) return S_FALSE;
    const CComPtr<IUnknown> alive(GetControllingUnknown());
    if (FromFrame(write) != S_OK) return S_FALSE;
    // A frame that only stores a copy passes FALSE, and the set goes on counting as unsaved.
    if (clearDirty) m_bRequiresSave = false;
    return S_OK;
}

HRESULT Persist::Load(IPropertyBag* bag, IErrorLog* errors) {
    return LoadWith([&] { return LoadFromPropertyBag(bag, errors); });
}

// The last argument has no use here, because the whole set is one property and there is nothing to
// choose from.
HRESULT Persist::Save(IPropertyBag* bag, BOOL clearDirty, BOOL) {
    return SaveWith(clearDirty, [&] { return SaveToPropertyBag(bag); });
}

HRESULT Persist::Load(IStream* stream) {
    return LoadWith([&] {
        HRESULT result = LoadFromStream(stream);
        DWORD version = 0;
        if (SUCCEEDED(result)) result = ReadAll(stream, &version, sizeof version);
        // An equal or older version passes; one that is higher by 1 already gives E_FAIL.
        return FAILED(result) || version <= kPropertyStreamVersion ? result : E_FAIL;
    });
}

// Uses WriteDataSet directly, so that the storage state is reset only when the version behind the
// set is written too.
HRESULT Persist::Save(IStream* stream, BOOL clearDirty) {
    return SaveWith(clearDirty, [&] {
        HRESULT result = WriteDataSet(stream);
        if (result == S_OK) result = WriteAll(stream, &kPropertyStreamVersion, sizeof kPropertyStreamVersion);
        if (result == S_OK) SetStorageState(0);
        return result;
    });
}
