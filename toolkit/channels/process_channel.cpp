/*
 * Implements a process channel whose properties are parameters in a table, filled with defaults on
 * creation and described to the frame as an XML document. It has to be set up first: SetDtm
 * supplies the DTM and its system tag, SetChannelId the id, SetContainer the schema folder. The
 * frame's path and parameter calls are answered only while the DTM is running. The document is
 * built on demand and kept in m_document until SetChannelParameters or Load empties it. Events,
 * texts, audit entries and modified marks go out through m_pDtm.
 */
#include "toolkit/include/qoFDT_HartProcessChannel.h"

#include "toolkit/include/DeviceWork.h"
#include "toolkit/include/DtmEvents.h"
#include "toolkit/include/DtmProfile.h"
#include "toolkit/include/PageMessages.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/ToolkitMessages.h"
#include "toolkit/include/interfaces/Dtm.h"
#include "toolkit/values/qoFDT_Records.h"
#include "toolkit/values/qoFDT_TypeNames.h"
#include "toolkit/xml/qoFDT_XmlFunctions.h"

using Channel = CqoFDT_HartProcessChannelImpl;

namespace {

// The ids also select the translated texts, as parId in the path that Translation_UpdateParameter
// builds, so renumbering would lead to other texts.
enum ChannelParameter : DWORD {
    TAG = 1,
    PROTECTED = 2,
    FRAME_TAG = 3,
    SIGNAL_TYPE = 4,
    ID = 5,
    DATA_TYPE = 6,
    BYTE_LENGTH = 7,
    SLOT = 8,
    MODULE = 9,
};

struct ParameterRow {
    DWORD id;
    const char16_t* name;
    CComVariant value;
};
// The C++ type of each default fixes the type of the parameter: LONG{1} makes BYTE_LENGTH a VT_I4
// and false makes PROTECTED a VT_BOOL. GetChannelElement insists on these types, so a default of
// another type would make it fail.
const ParameterRow kParameters[] = {
    {TAG, u"Channel Tag", u"Process Channel Tag"},
    {PROTECTED, u"Protected by channel assignment", false},
    {FRAME_TAG, u"Frame Application Tag", u"Frame Application Tag"},
    {SIGNAL_TYPE, u"SignalType", u"input"},
    {ID, u"Id", u""},
    {DATA_TYPE, u"DataType", u"binary"},
    {BYTE_LENGTH, u"ByteLen", LONG{1}},
    {SLOT, u"SlotInd", USHORT{0}},
    {MODULE, u"ModuleInfo", u""},
};

// Both limits of the range: numbers, or for the process value the channels that hold them.
std::u16string Content(bool isProcessValue) {
    const char16_t* lower = isProcessValue ? u"<fdt:ChannelReference idref=\"PV_LOWER_RANGE_VALUE\"/>"
                                           : u"<fdt:NumberData number=\"0\"/>";
    const char16_t* upper = isProcessValue ? u"<fdt:ChannelReference idref=\"PV_UPPER_RANGE_VALUE\"/>"
                                           : u"<fdt:NumberData number=\"255\"/>";
    return FormatText(
        u"    <ReadCommand commandNumber=\"1\">       <Reply>          <fdt:ChannelReference "
        u"idref=\"PV_UNIT\"/>"
        u"         <fdt:ChannelReference idref=\"PV\"/>       </Reply>     </ReadCommand>     <fdt:Ranges>"
        u"       <fdt:Range>         <fdt:LowerRange>            %s          </fdt:LowerRange>"
        u"          <fdt:UpperRange>            %s          </fdt:UpperRange>        </fdt:Range>     "
        u"</fdt:Ranges> ",
        lower, upper);
}

}  // namespace

// ATL calls this once while the object is being created, before anyone else can reach it, so the
// later methods can count on the table.
HRESULT Channel::FinalConstruct() {
    for (const ParameterRow& row : kParameters) {
        ParInfo info;
        info.m_dwId = row.id;
        info.m_bsName = row.name;
        info.m_bsStrId = row.name;
        info.m_vtDataType = row.value.vt;
        info.m_dwAux1 = 2;
        // Default, current and displayed value start out equal.
        info.m_vDefaultValue = info.m_vValue = info.m_vDisplayValue = row.value;
        // Limits get the type of the value and that type's empty content: 0 for BYTE_LENGTH and
        // SLOT, an empty text for the strings. A VT_BOOL row gets no limits.
        if (row.value.vt != VT_BOOL) {
            CComVariant none;
            none.ChangeType(row.value.vt);
            info.m_vMinValue = info.m_vMaxValue = none;
        }
        AddParameter(info);
    }
    return S_OK;
}

// Inside an aggregate the outer object stands for the channel. Otherwise the inner cast picks one
// of several interface bases, since a direct cast to IUnknown would be ambiguous.
IUnknown* Channel::GetControllingUnknown() {
    return m_pOuterUnknown ? m_pOuterUnknown
                           : static_cast<IUnknown*>(static_cast<IqoFdtProcessChannel4*>(this));
}

// Texts are the DTM's.
HRESULT Channel::AnswerTranslation(void* object, REFIID iid, void** out, DWORD_PTR) {
    // The pointer handed out belongs to the DTM and not to this object. Before SetDtm there is
    // nobody to ask, and the answer is E_NOINTERFACE.
    auto* self = static_cast<Channel*>(object);
    return self->m_pDtm ? self->m_pDtm->QueryInterface(iid, out) : E_NOINTERFACE;
}

std::span<const char16_t* const> Channel::SchemaFiles() const {
    // Has to be static: the span only points at the array, which must outlive the call.
    static constexpr const char16_t* kFiles[] = {u"DTMInformationSchema.xml", u"DTMParameterSchema.xml",
                                                 u"FDTDataTypesSchema.xml", u"FDTApplicationIdSchema.xml",
                                                 u"DTMProtocolsSchema.xml"};
    return kFiles;
}

// A failed read is not reported but leaves the value VT_EMPTY, so callers have to check or convert
// the type before they use it.
CComVariant Channel::Value(DWORD id) {
    CComVariant value;
    GetParamValue(id, &value);
    return value;
}

HRESULT Channel::SetValue(DWORD id, const CComVariant& value) {
    return SetParameterValue(CComVariant(id), value);
}

// --- The channel's description --------------------------------------------------------------------------

HRESULT Channel::SetChannelDocument(BSTR text, VARIANT index) {
    // Takes over the attributes that GetChannelElement writes, by the same names. An index that
    // does not convert to VT_UI4 is refused before the text is looked at. Text that does not load
    // as XML leaves the parameters alone and still gives S_OK.
    return Held([&] {
        CComVariant number;
        const HRESULT result = number.ChangeType(VT_UI4, &index);
        if (FAILED(result)) return result;
        const CComPtr<IXMLDOMDocument2> document = LoadXMLDocument(text);
        if (!document) return S_OK;
        DelaySaveRequests(true);
        // Releases the delay on every way out, exceptions included. Without it the DTM would be
        // left with save requests held back.
        const ScopeExit release([&] { DelaySaveRequests(false); });
        constexpr std::pair<DWORD, const OLECHAR*> kTexts[] = {
            {TAG, u"FDT/FDTChannel/@fdt:tag"},
            {ID, u"FDT/FDTChannel/@fdt:id"},
            {DATA_TYPE, u"FDT/FDTChannel/@fdt:dataType"},
            {SIGNAL_TYPE, u"FDT/FDTChannel/@fdt:signalType"}};
        CComBSTR value;
        // An attribute that is missing keeps the parameter at its present value.
        for (const auto& [id, path] : kTexts)
            if (SUCCEEDED(GetXmlNodeText(&value, document, path))) SetValue(id, CComVariant(value));
        // Only the text "1" means protected; "0" and also "true" give false.
        if (SUCCEEDED(GetXmlNodeText(&value, document, u"FDT/FDTChannel/@protectedByChannelAssignment")))
            SetValue(PROTECTED, CComVariant(value == u"1"));
        LONG length = 0;
        if (SUCCEEDED(GetXmlNodeInt(&length, document, u"FDT/FDTChannel/@byteLength")))
            SetValue(BYTE_LENGTH, CComVariant(length));
        return S_OK;
    });
}

// The slot starts out as a USHORT, hence the conversion. index is written only if that succeeds.
HRESULT Channel::GetSlotIndex(LONG* index) {
    if (!index) return E_POINTER;
    CComVariant slot = Value(SLOT);
    const HRESULT result = slot.ChangeType(VT_I4);
    if (SUCCEEDED(result)) *index = slot.lVal;
    return result;
}

HRESULT Channel::SetSlotIndex(LONG index) {
    return SetValue(SLOT, CComVariant(index));
}

HRESULT Channel::GetModuleInfo(LONG, BSTR* info) {
    if (!info) return E_POINTER;
    CComVariant module = Value(MODULE);
    const HRESULT result = module.ChangeType(VT_BSTR);
    // Hands out a copy that the caller has to free, as module frees its own text at the end of the
    // method.
    if (SUCCEEDED(result)) *info = CComBSTR(ViewOf(module.bstrVal)).Detach();
    return result;
}

HRESULT Channel::SetModuleInfo(LONG, BSTR info) {
    return SetValue(MODULE, CComVariant(CComBSTR(ViewOf(info))));
}

// GetChannelParameters puts this text unescaped into the root element, so it has to be a complete,
// well-formed attribute. The caller frees it.
HRESULT Channel::GetSchemaNamespace(BSTR* attribute) {
    if (!attribute) return E_INVALIDARG;
    *attribute = SysAllocString(u"xmlns=\"x-schema:FDTHARTChannelParameterSchema.xml\"");
    return S_OK;
}

// With the defaults this gives the tag "Process Channel Tag", an empty id, protection 0, data type
// "binary", length 1 and signal "input". The range runs from 0 to 255, because only the id "PV"
// selects the references to other channels.
HRESULT Channel::GetChannelElement(BSTR* element) {
    if (!element) return E_INVALIDARG;
    return Guarded([&]() -> HRESULT {
        const CComVariant tag = Value(TAG), id = Value(ID), isProtected = Value(PROTECTED),
                          type = Value(DATA_TYPE), length = Value(BYTE_LENGTH), signal = Value(SIGNAL_TYPE);
        // The types are checked first because the format call reads the union members directly.
        // Texts are escaped, as a quotation mark would end the attribute. The flag is turned into
        // 1 or 0, since VARIANT_TRUE is -1 and would print as 4294967295 with %u.
        if (tag.vt != VT_BSTR || id.vt != VT_BSTR || type.vt != VT_BSTR || signal.vt != VT_BSTR ||
            isProtected.vt != VT_BOOL || length.vt != VT_I4)
            return E_UNEXPECTED;
        *element =
            CComBSTR(
                FormatText(
                    u"\t<FDTChannel fdt:tag=\"%s\" fdt:id=\"%s\" protectedByChannelAssignment=\"%u\"\t\t\t\t"
                    u"fdt:dataType=\"%s\" byteLength=\"%d\" fdt:signalType=\"%s\">%s\t</FDTChannel>",
                    XmlEscaped(tag.bstrVal).c_str(), XmlEscaped(id.bstrVal).c_str(),
                    isProtected.boolVal ? 1 : 0, XmlEscaped(type.bstrVal).c_str(), length.lVal,
                    XmlEscaped(signal.bstrVal).c_str(), Content(ViewOf(id.bstrVal) == u"PV").c_str()))
                .Detach();
        return S_OK;
    });
}

HRESULT Channel::GetFdtTypeNameForVariantType(VARTYPE type, BSTR* name) {
    // The leading colons select the free function; without them the method would call itself.
    return ::GetFdtTypeNameForVariantType(type, name);
}

// --- For the frame --------------------------------------------------------------------------------------

// S_OK while the DTM is running.
HRESULT Channel::CheckDtmState() {
    // Failures mean that the DTM is missing or lacks the interface; S_FALSE means that it is not
    // running or did not tell its state. Callers return anything but S_OK unchanged, without
    // having written a result.
    if (!m_pDtm) return E_FAIL;
    const CComQIPtr<IqoFdtBaseDTM> dtm(m_pDtm);
    if (!dtm) return E_NOINTERFACE;
    LONG state = dsNOTHING;
    return SUCCEEDED(dtm->GetDTMState(&state)) && state >= dsRUNNING ? S_OK : S_FALSE;
}

HRESULT Channel::GetChannelPath(BSTR* path) {
    if (!path) return E_INVALIDARG;
    const HRESULT state = CheckDtmState();
    if (state != S_OK) return state;
    return FromFrame([&] {
        // Works on a copy, because the additions must not end up in m_systemTag.
        CComBSTR whole = m_systemTag;
        whole += u"/";
        whole += m_channelId.View();
        *path = whole.Detach();
        return S_OK;
    });
}

HRESULT Channel::GetChannelParameters(BSTR, BSTR, BSTR* document) {
    if (!document) return E_INVALIDARG;
    const HRESULT state = CheckDtmState();
    if (state != S_OK) return state;
    return FromFrame([&] {
        // Built only while the kept text is empty; later calls get a copy of it. A failure in one
        // of the parts keeps nothing, so the next call tries again.
        if (m_document.Length() == 0) {
            CComBSTR schema, element;
            HRESULT result = GetSchemaNamespace(&schema);
            if (SUCCEEDED(result)) result = GetChannelElement(&element);
            if (FAILED(result)) return result;
            const ChannelVersion& version = Profile().channelVersion;
            m_document = CComBSTR(FormatText(
                u"<?xml version=\"1.0\"?>\n<FDT %s\n     xmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\">\n"
                u"    <FDTChannelType>\n    <fdt:VersionInformation\n        name=\"%s\"\n        "
                u"vendor=\"%s\"\n"
                u"        version=\"%d.%d\"\n        date=\"%s\"/>\n    </FDTChannelType>\n%s\n</FDT>",
                schema.m_str, version.name, version.vendor, version.major, version.minor, version.date,
                element.m_str));
        }
        *document = m_document.Copy();
        return S_OK;
    });
}

HRESULT Channel::SetChannelParameters(BSTR, BSTR, BSTR text, VARIANT_BOOL* result) {
    if (!result) return E_INVALIDARG;
    *result = VARIANT_FALSE;
    const HRESULT state = CheckDtmState();
    if (state != S_OK) return state;
    // Setting parameters and reporting errors call out to the DTM, which could drop its last
    // reference to the channel; this one keeps the object alive until the method returns.
    const CComPtr<IUnknown> alive(GetControllingUnknown());
    return FromFrame([&] {
        const CComPtr<IXMLDOMDocument2> document = LoadXMLDocument(text);
        CComBSTR frameTag, isProtected, tag;
        // All that is required is read before anything changes.
        if (!document ||
            FAILED(GetXmlNodeText(&isProtected, document, u"FDT/FDTChannel/@protectedByChannelAssignment")) ||
            FAILED(GetXmlNodeText(&tag, document, u"FDT/FDTChannel/@fdt:tag"))) {
            // The caller learns of the refusal through S_FALSE and a false result, the user's text
            // goes to the DTM as an error event.
            ReportParameterError(ToUtf8(GetToolkitMessage(m_pDtm, 5001).View()));
            return S_FALSE;
        }
        // The frame's tag is optional: if it is missing, the old one stays and the call still
        // succeeds.
        if (SUCCEEDED(GetXmlNodeText(&frameTag, document, u"FDT/FDTChannel/@frameApplicationTag")))
            SetValue(FRAME_TAG, CComVariant(frameTag));
        SetValue(PROTECTED, CComVariant(isProtected == u"1"));
        SetValue(TAG, CComVariant(tag));
        // The kept document still shows the old tag and protection, so the next
        // GetChannelParameters has to build it anew.
        m_document.Empty();
        *result = VARIANT_TRUE;
        return S_OK;
    });
}

// --- For the channel container --------------------------------------------------------------------------

HRESULT Channel::GetChannelState(VARIANT* activeConnections) {
    // Reports zero connections, which fits DisableCommunication agreeing at once.
    return activeConnections ? CComVariant(DWORD{0}).Detach(activeConnections) : E_POINTER;
}

// The system tag is fetched here and kept, and GetChannelPath builds on that copy.
HRESULT Channel::SetDtm(IUnknown* dtm) {
    m_pDtm = CComQIPtr<IDtm>(dtm);
    if (!m_pDtm) return E_NOINTERFACE;
    const CComQIPtr<IqoFdtBaseDTM> base(dtm);
    return base ? base->GetSystemTag(&m_systemTag) : E_FAIL;
}

HRESULT Channel::SetContainer(IUnknown* container) {
    m_pContainer = CComQIPtr<IFdtContainer>(container);
    if (!m_pContainer) return E_NOINTERFACE;
    // The schema folder is known only to the container, so the cache is filled here.
    return Guarded([&] {
        CComBSTR folder;
        const HRESULT result = m_pContainer->GetXmlSchemaPath(&folder);
        return FAILED(result) ? result : InitializeSchemaCache(folder);
    });
}

HRESULT Channel::SetChannelId(BSTR channelId) {
    return Guarded([&] {
        m_channelId = CComBSTR(ViewOf(channelId));
        return S_OK;
    });
}

HRESULT Channel::DisableCommunication(VARIANT_BOOL* mayEnd) {
    if (!mayEnd) return E_POINTER;
    *mayEnd = VARIANT_TRUE;
    return S_OK;
}

// Language, user level and frame version are passed on through SendActiveXMessage. The question
// for the DTM is answered here and goes no further, and an unknown message gets S_FALSE.
HRESULT Channel::ChannelMessage(VARIANT id, VARIANT data) {
    return Held([&]() -> HRESULT {
        CComVariant message, number;
        HRESULT result = message.ChangeType(VT_UI4, &id);
        if (FAILED(result)) return result;
        switch (message.ulVal) {
            case AXM_LANGUAGE:
                if (SUCCEEDED(number.ChangeType(VT_UI4, &data))) m_languageId = number.ulVal;
                // Runs before the message is passed on, so that its receivers find the names
                // already translated. If the data holds no number, the previous language is
                // applied again.
                OnLanguageChanged(m_languageId);
                break;
            case AXM_WHO_IS_THE_DTM:
                // Only a by-reference IUnknown variant has room for the answer; with any other
                // type nothing is written. The pointer carries a reference that the asker must
                // release.
                if (data.vt != (VT_BYREF | VT_UNKNOWN)) return S_OK;
                if (!m_pDtm) return E_FAIL;
                return m_pDtm->QueryInterface(IID_IUnknown, reinterpret_cast<void**>(data.ppunkVal));
            case AXM_USER_LEVEL:
                break;
            case AXM_FRAME_VERSION:
                // The number itself is not used here; the conversion keeps a version that is no
                // number from being passed on.
                result = number.ChangeType(VT_I4, &data);
                if (FAILED(result)) return result;
                break;
            default:
                return S_FALSE;
        }
        SendActiveXMessage(message.ulVal, data);
        return S_OK;
    });
}

HRESULT Channel::InitNewChannelData(VARIANT_BOOL* done) {
    if (!done) return E_POINTER;
    *done = VARIANT_TRUE;
    return S_OK;
}

// The channel adds no data of its own, so the stream is left where it is. Should this ever read
// something, SaveChannelData must write the same amount, or the version that follows is read from
// the wrong place.
HRESULT Channel::LoadChannelData(IStream*, VARIANT_BOOL* done) {
    return InitNewChannelData(done);
}

HRESULT Channel::SaveChannelData(IStream*, VARIANT_BOOL* done) {
    return InitNewChannelData(done);
}

HRESULT Channel::GetString(TextOrResource source, BSTR* text) {
    const CComQIPtr<IqoFdtBaseDTM> dtm(m_pDtm);
    return dtm ? dtm->GetString(source, text) : E_FAIL;
}

HRESULT Channel::GetLCID(LCID* languageId) {
    if (!languageId) return E_POINTER;
    *languageId = m_languageId;
    return S_OK;
}

HRESULT Channel::GetDtmSystemTag(BSTR* systemTag) {
    return m_systemTag.CopyTo(systemTag);
}

// On true the caller owns a reference and has to release it.
bool Channel::GetDtm(IDtm** dtm) {
    return dtm && m_pDtm && SUCCEEDED(m_pDtm.CopyTo(dtm));
}

// Success codes are reduced to S_OK. Without a DTM the event is lost, which the helpers below
// accept by ignoring the result.
HRESULT Channel::SendDtmEvent(ULONG event, VARIANT data) {
    const CComQIPtr<IqoFdtDtmEvents> events(m_pDtm);
    if (!events) return E_FAIL;
    const HRESULT result = events->OnDtmEvent(CComVariant(event), data);
    return FAILED(result) ? result : S_OK;
}

// --- What the parameter handler asks --------------------------------------------------------------------

void Channel::ReportParameterError(const std::string& text) {
    SendDtmEvent(EVENT_ERROR, CComVariant(std::string_view(text)));
}

void Channel::AddAuditEvent(BSTR name, BSTR oldValue, BSTR newValue) {
    if (const CComQIPtr<IqoFdtAuditTrail> audit(m_pDtm); audit)
        audit->AddVariableEvent(nullptr, name, oldValue, newValue);
}

void Channel::DelaySaveRequests(bool delay) {
    SendDtmEvent(EVENT_SAVE_DELAY, CComVariant(delay));
}

// The second mark sets the flag that PutChannelsToXml asks for; without it the changed parameters
// would be missing from the document for other instances.
void Channel::MarkDataSetModified() {
    if (const CComQIPtr<IqoFdtStorageState> storage(m_pDtm); storage) storage->SetStorageState(1);
    if (const CComQIPtr<IqoFdtChannelPersist> channels(m_pDtm); channels)
        channels->SetChannelsTransient(VARIANT_TRUE);
}

void Channel::ShowProgress(BSTR text, SHORT percent, bool show) {
    SProgressEvent progress;
    progress.m_bsText = CComBSTR(ViewOf(text));
    progress.m_nPercent = percent;
    progress.m_bShow = show;
    // An event carries a single VARIANT, so the record is packed into one; if that fails, no event
    // is sent.
    CComVariant packed;
    if (progress.ToVariant(&packed)) SendDtmEvent(EVENT_PROGRESS_RECORD, packed);
}

// --- Storage --------------------------------------------------------------------------------------------

HRESULT Channel::InitNew() {
    VARIANT_BOOL done = VARIANT_FALSE;
    HRESULT result = InitNewParameterHandler(&done);
    if (FAILED(result) || !done) return FAILED(result) ? result : S_FALSE;
    result = InitNewChannelData(&done);
    if (FAILED(result) || !done) return E_FAIL;
    m_bRequiresSave = true;
    return S_OK;
}

// Reads in the order in which Save writes: parameters, channel data, version. The two have to be
// changed together.
HRESULT Channel::Load(IStream* stream) {
    if (!stream) return E_POINTER;
    return Guarded([&]() -> HRESULT {
        VARIANT_BOOL done = VARIANT_FALSE;
        HRESULT result = LoadParameterHandler(stream, &done);
        if (FAILED(result) || !done) return FAILED(result) ? result : S_FALSE;
        result = LoadChannelData(stream, &done);
        if (FAILED(result) || !done) return FAILED(result) ? result : E_FAIL;
        DWORD version = 0;
        // Older versions are accepted; a higher one comes from a format that this code does not
        // know and is refused.
        if (FAILED(ReadAll(stream, &version, sizeof version)) || version > kPropertyStreamVersion)
            return E_FAIL;
        // A document built from the previous values would no longer match the loaded ones.
        m_document.Empty();
        m_bRequiresSave = false;
        return S_OK;
    });
}

HRESULT Channel::Save(IStream* stream, BOOL clearDirty) {
    if (!stream) return E_POINTER;
    return Guarded([&]() -> HRESULT {
        VARIANT_BOOL done = VARIANT_FALSE;
        HRESULT result = SaveParameterHandler(stream, &done);
        if (FAILED(result) || !done) return FAILED(result) ? result : S_FALSE;
        result = SaveChannelData(stream, &done);
        if (FAILED(result) || !done) return FAILED(result) ? result : E_FAIL;
        result = WriteAll(stream, &kPropertyStreamVersion, sizeof kPropertyStreamVersion);
        // The mark stays if a write failed or the caller only wants a copy, so that the changes
        // are still known to be unsaved.
        if (SUCCEEDED(result) && clearDirty) m_bRequiresSave = false;
        return result;
    });
}

HRESULT Channel::GetSizeMax(ULARGE_INTEGER* size) {
    if (!size) return E_POINTER;
    size->QuadPart = sizeof kPropertyStreamVersion;
    return S_OK;
}

// --- Language -------------------------------------------------------------------------------------------

HRESULT Channel::OnLanguageChanged(LCID) {
    return Held([&] {
        LONG count = 0;
        // count stays 0 if this fails, and no parameter is touched.
        Count(&count);
        for (LONG i = 0; i < count; ++i) Translation_UpdateParameter(i);
        return S_OK;
    });
}

HRESULT Channel::Translation_UpdateParameter(LONG index) {
    const CComQIPtr<IqoFdtTranslation> translation(m_pDtm);
    ULONG id = 0;
    // The loop counts positions while the texts are filed under ids, so the position is translated
    // into the id first.
    if (!translation || FAILED(GetParameterIdByIndex(index, &id))) return S_FALSE;
    constexpr std::pair<DWORD, const char16_t*> kTexts[] = {{PA_NAME, u"Name"},
                                                            {PA_DESCRIPTION, u"Description"}};
    for (const auto& [attribute, element] : kTexts) {
        // For id 4 and the name, the path ends in Parameter[@parId="4"]/Name.
        const CComBSTR path(FormatText(
            u"localization/ChannelList/Channel/ParameterList/Parameter[@parId=\"%d\"]/%s", id, element));
        CComBSTR text;
        VARIANT_BOOL found = VARIANT_FALSE;
        // Where no translation is found, the parameter keeps the text it has.
        if (SUCCEEDED(translation->Translate(path, &text, &found)) && found)
            PutParameterAttribute(CComVariant(id), CComVariant(attribute), CComVariant(text));
    }
    return S_OK;
}
