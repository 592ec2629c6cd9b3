// Channels in the data set, and in the document that tells other instances of a change.
//
// In the data set: a VT_I4 with the number of channels; for each its name, class id in braces, document,
// index (VT_UI4) and information; then for each its own data, in the same order.

#include "toolkit/channels/qoFDT_ChannelContainerImpl.h"
#include "toolkit/include/DtmProfile.h"
#include "toolkit/include/interfaces/Dtm.h"
#include "toolkit/include/interfaces/Parameters.h"
#include "toolkit/include/qoFDT_Variant.h"
#include "toolkit/parameters/ParamCollection.h"
#include "toolkit/values/qoFDT_VariantStream.h"
#include "toolkit/xml/qoFDT_XmlFunctions.h"

using Container = CqoFDT_ChannelContainerImpl;

// The first write that fails stops all later ones: the loop still runs through, but each step asks
// for SUCCEEDED first, and that first error is returned. LoadList reads the same fields in the
// same order, so a field added here has to be added there at the same place.
HRESULT Container::SaveList(IStream* stream) {
    HRESULT result = WriteVariantToStream(stream, CComVariant(static_cast<LONG>(m_channels.size())));
    for (const SChannelInfo& channel : m_channels) {
        if (SUCCEEDED(result)) result = WriteBstrToStream(stream, channel.name);
        if (SUCCEEDED(result))
            result = WriteBstrToStream(stream, CComBSTR(GuidToText(channel.classId, true)));
        if (SUCCEEDED(result)) result = WriteBstrToStream(stream, channel.document);
        if (SUCCEEDED(result)) result = WriteVariantToStream(stream, CComVariant(channel.index));
        if (SUCCEEDED(result)) result = WriteBstrToStream(stream, channel.information);
    }
    return result;
}

// Reads the list only and leaves the stream at the channels' own data, which LoadChannelContainer
// reads next. A count of 0 reads nothing more and is a success.
HRESULT Container::LoadList(IStream* stream) {
    CComVariant count;
    HRESULT result = ReadVariantFromStream(stream, &count);
    if (SUCCEEDED(result)) result = count.ChangeType(VT_I4);
    if (FAILED(result)) return result;
    for (LONG i = 0; i < count.lVal; ++i) {
        SChannelInfo channel;
        CComBSTR classId;
        CComVariant index;
        result = ReadBstrFromStream(stream, &channel.name);
        if (SUCCEEDED(result)) result = ReadBstrFromStream(stream, &classId);
        if (SUCCEEDED(result)) result = ReadBstrFromStream(stream, &channel.document);
        if (SUCCEEDED(result)) result = ReadVariantFromStream(stream, &index);
        if (SUCCEEDED(result)) result = index.ChangeType(VT_UI4);
        if (SUCCEEDED(result)) result = ReadBstrFromStream(stream, &channel.information);
        if (FAILED(result)) return result;
        // The result is empty for text that is no class id, so it has to be tested before the
        // comparison below reads it.
        const auto clsid = GuidFromText(classId.View());
        if (!clsid) return CO_E_CLASSSTRING;
        // Stored data must not choose what code runs.
        if (*clsid != Profile().channelClass && *clsid != CLSID_MinimalProcessChannel) return E_FAIL;
        channel.classId = *clsid;
        channel.index = index.ulVal;
        channel.isStored = true;
        result = Insert(std::move(channel));
        // A success code other than S_OK becomes E_FAIL. Let through, it would make the caller go
        // on to the channels' data with a list that does not match the stream.
        if (result != S_OK) return FAILED(result) ? result : E_FAIL;
    }
    return S_OK;
}

// Writes the list, then lets each channel append its own data. done turns true only after the last
// channel, so the caller can tell a complete stream from one that broke off.
HRESULT Container::SaveChannelContainer(IUnknown* target, VARIANT_BOOL* done) {
    if (!done) return E_POINTER;
    *done = VARIANT_FALSE;
    return Guarded([&]() -> HRESULT {
        const CComQIPtr<IStream> stream(target);
        if (!stream) return E_FAIL;
        HRESULT result = SaveList(stream);
        if (FAILED(result)) return result;
        // A channel that is stored by half would shift all that stands behind it.
        for (const SChannelInfo& channel : std::vector(m_channels)) {
            // A minimal channel offers no storage interface; its data is the record in
            // m_MinimalProcessChannels with the same id. packed stays VT_EMPTY when no record has
            // that id, and the save then fails.
            if (channel.IsMinimal()) {
                CComVariant packed;
                for (SMinProcChannel& record : m_MinimalProcessChannels)
                    if (record.bsChannelID == channel.name) record.ToVariant(&packed);
                result = packed.vt == VT_EMPTY ? E_FAIL : WriteVariantToStream(stream, packed);
            } else if (const CComQIPtr<IPersistStreamInit> object(channel.object); object) {
                // TRUE lets the channel drop its mark of unsaved changes. A channel without
                // IPersistStreamInit writes nothing, and loading skips it by the same test, so
                // both sides stay in step.
                result = object->Save(stream, TRUE);
            }
            // S_FALSE counts as a failure too: Save of the HART channel returns it when the
            // parameter handler did not finish.
            if (result != S_OK) return FAILED(result) ? result : E_FAIL;
        }
        *done = VARIANT_TRUE;
        return S_OK;
    });
}

// Replaces the present channels. The list has to be complete before any channel data is read,
// since the data goes straight into the objects that the list entries hold.
HRESULT Container::LoadChannelContainer(IUnknown* source, VARIANT_BOOL* done) {
    if (!done) return E_POINTER;
    *done = VARIANT_FALSE;
    return Guarded([&]() -> HRESULT {
        const CComQIPtr<IStream> stream(source);
        if (!stream) return E_FAIL;
        HRESULT result = EmptyList();
        if (SUCCEEDED(result)) result = LoadList(stream);
        if (FAILED(result)) return result;
        // Runs over a copy, so that a call into a channel that leads back to the container cannot
        // upset the loop by changing m_channels.
        for (const SChannelInfo& channel : std::vector(m_channels)) {
            if (channel.IsMinimal()) {
                CComVariant packed;
                SMinProcChannel record;
                result = ReadVariantFromStream(stream, &packed);
                if (FAILED(result)) return result;
                // The id inside the record must be that of the channel whose turn it is. A
                // mismatch means that list and data no longer run in parallel, and what follows
                // would reach the wrong channels.
                if (!record.FromVariant(packed) || !(record.bsChannelID == channel.name)) return E_FAIL;
                m_MinimalProcessChannels.push_back(record);
                const CComQIPtr<IMinimalProcessChannel> object(channel.object);
                // Hands over this container, to which the channel passes its calls together with
                // its id.
                result = object ? object->Init(channel.name, GetControllingUnknown()) : E_NOINTERFACE;
            } else if (const CComQIPtr<IPersistStreamInit> object(channel.object); object) {
                result = object->Load(stream);
            }
            if (result != S_OK) return FAILED(result) ? result : E_FAIL;
        }
        *done = VARIANT_TRUE;
        return S_OK;
    });
}

// --- The document of changes ----------------------------------------------------------------------------

HRESULT Container::SetChannelsTransient(VARIANT_BOOL changed) {
    // Any value but VARIANT_FALSE sets the flag, so 1 works as well as VARIANT_TRUE, which is -1.
    m_channelsChanged = changed != VARIANT_FALSE;
    return S_OK;
}

HRESULT Container::PutChannelsToXml(BSTR* fragment) {
    if (!fragment) return E_POINTER;
    return Guarded([&] {
        // Without a change the answer is S_OK and fragment is not written, so the caller has to
        // initialise it.
        if (!m_channelsChanged) return S_OK;
        // An empty list still yields the collection element; GetChannelsFromXml then finds nothing
        // listed and asks to remove each channel it has.
        std::u16string text = u"<ChannelCollection> ";
        for (const SChannelInfo& channel : std::vector(m_channels)) {
            CComBSTR parameters;
            if (const CComQIPtr<IqoFdtParametersImportExport> object(channel.object); object)
                object->PutParamValuesToXML(&parameters);
            text += u"<Channel name =\"";
            AppendXmlEscaped(text, channel.name.View());
            text += u"\" clsid =\"" + ToUtf16(GuidToText(channel.classId, true)) + u"\"> \r\n\t";
            text += parameters.View();
            text += u" </Channel> ";
        }
        *fragment = CComBSTR(text + u"</ChannelCollection> ").Detach();
        return S_OK;
    });
}

// Works in three passes: collect what is listed, remove what is not, then insert and fill. Removal
// goes first so that a channel whose class has changed can be inserted again under its old name.
HRESULT Container::GetChannelsFromXml(BSTR fragment) {
    return Guarded([&]() -> HRESULT {
        const CComPtr<IXMLDOMDocument2> document = LoadXMLDocument(fragment);
        if (!document) return E_FAIL;
        struct Listed {
            CComBSTR name, classId;
            CComPtr<IXMLDOMNode> element;
        };
        std::vector<Listed> listed;
        CComPtr<IXMLDOMNodeList> elements;
        const HRESULT result = document->selectNodes(CComBSTR(u"ChannelCollection/Channel"), &elements);
        if (FAILED(result)) return result;
        CComPtr<IXMLDOMNode> element;
        // nextNode answers S_FALSE at the end of the list, which SUCCEEDED would take for one more
        // element.
        while (elements->nextNode(&element) == S_OK) {
            Listed entry{{}, {}, element};
            if (SUCCEEDED(GetXmlNodeText(&entry.name, element, u"@name")) &&
                SUCCEEDED(GetXmlNodeText(&entry.classId, element, u"@clsid")))
                listed.push_back(entry);
        }

        // Name and class id must both match. If A is here with class X and the document lists A
        // with class Y, A is removed and then inserted with class Y.
        const auto isListed = [&](const SChannelInfo& channel) {
            for (const Listed& entry : listed)
                if (entry.name == channel.name && GuidFromText(entry.classId.View()) == channel.classId)
                    return true;
            return false;
        };
        for (const SChannelInfo& channel : std::vector(m_channels)) {
            VARIANT_BOOL removed = VARIANT_FALSE;
            if (!isListed(channel)) RemoveChannelBase(channel.name, false, &removed);
        }
        for (const Listed& entry : listed) {
            VARIANT_BOOL inserted = VARIANT_FALSE;
            InsertChannelBase(entry.name, entry.classId, false, &inserted);
            CComPtr<IXMLDOMNode> parameters;
            // Parameters are taken over only where InsertChannelBase reports an insertion. An
            // entry that fails is passed over and does not hold up the others.
            if (!inserted || entry.element->selectSingleNode(CComBSTR(u"PARAMETERS"), &parameters) != S_OK)
                continue;
            CComPtr<IUnknown> object;
            GetChannel(entry.name, &object);
            CComBSTR xml;
            const CComQIPtr<IqoFdtParametersImportExport> target(object);
            if (!target || FAILED(parameters->get_xml(&xml))) continue;
            // get_xml gives the bare element, so the declaration is put in front to make it a
            // document of its own.
            CComBSTR whole(u"<?xml version=\"1.0\"?> \r\n");
            whole += xml.View();
            target->GetParamValuesFromXML(whole);
        }
        return S_OK;
    });
}

// --- Minimal process channels ---------------------------------------------------------------------------

bool Container::AddMinimalProcessChannel(BSTR channelId, const VARIANT& paramId, const VARIANT& channelInfo,
                                         const VARIANT& additionalInfo) {
    // The parameter id becomes the channel's index, by which GetChannelParameters later looks up
    // the name. The text "12" ends up as index 12; an id that does not convert is refused before
    // anything is added.
    CComVariant index;
    if (Find(channelId) || FAILED(index.ChangeType(VT_UI4, &paramId))) return false;
    if (Insert({CComBSTR(ViewOf(channelId)), CLSID_MinimalProcessChannel, {}, index.ulVal, {}, nullptr}) !=
        S_OK)
        return false;
    // List entry and record belong together: saving fails for a minimal channel without a record,
    // and loading compares the two ids.
    SMinProcChannel record;
    record.bsChannelID = CComBSTR(ViewOf(channelId));
    record.vParamID = CComVariant(paramId);
    record.vChannelInfo = CComVariant(channelInfo);
    record.vAdditionalInfo = CComVariant(additionalInfo);
    m_MinimalProcessChannels.push_back(record);
    // Relies on Insert having put the new channel, with its object, at the end of the list.
    const CComQIPtr<IMinimalProcessChannel> object(m_channels.back().object);
    return object && SUCCEEDED(object->Init(channelId, GetControllingUnknown()));
}

// Joins system tag and id with a slash: "Pump1" and "CH2" give "Pump1/CH2". Below dsRUNNING the
// answer is S_FALSE and path is not written.
HRESULT Container::GetChannelPath(BSTR channelId, BSTR* path) {
    if (!path) return E_INVALIDARG;
    const auto dtm = Neighbour<IqoFdtBaseDTM>();
    if (!dtm) return E_NOINTERFACE;
    if (State() < dsRUNNING) return S_FALSE;
    return Guarded([&] {
        CComBSTR whole;
        const HRESULT result = dtm->GetSystemTag(&whole);
        if (FAILED(result)) return result;
        whole += u"/";
        whole += ViewOf(channelId);
        *path = whole.Detach();
        return S_OK;
    });
}

HRESULT Container::GetChannelParameters(BSTR channelId, BSTR, BSTR, BSTR* document) {
    if (!document) return E_INVALIDARG;
    if (State() < dsRUNNING) return S_FALSE;
    return Guarded([&]() -> HRESULT {
        const auto info = Neighbour<IqoFdtParameterInfo>();
        if (!info) return E_NOINTERFACE;
        const SChannelInfo* channel = Find(channelId);
        if (!channel) return E_INVALIDARG;
        CComVariant name;
        // The result is not checked, because a failed lookup leaves name without text, and "no
        // name" is used then, as it is for an empty name.
        info->GetParameterAttribute(CComVariant(channel->index), CComVariant(DWORD{PA_NAME}), &name);
        const bool named = name.vt == VT_BSTR && SysStringLen(name.bstrVal);
        std::u16string text =
            u"<?xml version=\"1.0\"?>\n<FDT xmlns=\"x-schema:FDTBasicChannelParameterSchema.xml\"\n"
            u"     xmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\">\n    <FDTChannelType>\n"
            u"        <fdt:VersionInformation\n            name=\"empty channel (unsupported protocol)\"\n"
            u"            vendor=\"Tesmo system\"\n            version=\"$Revision: 1 $\"\n"
            u"            date=\"2008-08-06\"/>\n    </FDTChannelType>\n    <FDTBasicChannel fdt:tag=\"";
        AppendXmlEscaped(text, named ? ViewOf(name.bstrVal) : u"no name");
        text += u"\" fdt:id=\"";
        AppendXmlEscaped(text, ViewOf(channelId));
        *document = CComBSTR(text + u"\" />\n</FDT>").Detach();
        return S_OK;
    });
}

// There is no channel protocol that could take the document.
HRESULT Container::SetChannelParameters(BSTR, BSTR, BSTR, BSTR, VARIANT_BOOL* done) {
    if (!done) return E_INVALIDARG;
    *done = VARIANT_FALSE;
    return S_FALSE;
}

// After the parameters were built anew for another device type.
HRESULT Container::UpdateParameters() {
    return Guarded([&] {
        // The loop needs a copy, as records are erased on the way. Protected records stay, along
        // with their channels.
        for (const SMinProcChannel& record : std::vector(m_MinimalProcessChannels)) {
            if (record.bProtected) continue;
            Remove(record.bsChannelID);
            std::erase_if(m_MinimalProcessChannels, [&](const SMinProcChannel& entry) {
                return entry.bsChannelID == record.bsChannelID;
            });
        }
        MarkChanged();
        return S_OK;
    });
}
