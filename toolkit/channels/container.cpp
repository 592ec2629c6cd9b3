// The list of channels, and what the DTM object asks of all of them.

#include "toolkit/channels/qoFDT_ChannelContainerImpl.h"

#include <algorithm>

#include "fdt/frame.h"
#include "toolkit/channels/Collection.h"
#include "toolkit/include/DtmProfile.h"
#include "toolkit/include/PageMessages.h"
#include "toolkit/include/interfaces/Dtm.h"
#include "toolkit/include/interfaces/Parameters.h"
#include "toolkit/xml/qoFDT_XmlFunctions.h"

using Container = CqoFDT_ChannelContainerImpl;

namespace {
// Bits of a channel's status: 0 is an unknown channel, 1 one without DTMs below it, and 3 one that
// has some. Only a status of exactly 1 allows removal.
constexpr DWORD kExists = 1;
constexpr DWORD kHasChildren = 2;
}  // namespace

// --- The list -------------------------------------------------------------------------------------------

Container::SChannelInfo* Container::Find(BSTR name) {
    // The result points into m_channels, so it must not be used after an insertion or removal.
    for (SChannelInfo& channel : m_channels)
        if (channel.name.View() == ViewOf(name)) return &channel;
    return nullptr;
}

HRESULT Container::EmptyList() {
    // The old channels are held here until the function returns, so anything their release calls
    // back into finds a new collection and no half-cleared list.
    const std::vector<SChannelInfo> before = std::exchange(m_channels, {});
    m_MinimalProcessChannels.clear();
    m_pCollection.Release();
    return CreateChannelCollection(&m_pCollection);
}

HRESULT Container::Insert(SChannelInfo channel) {
    // A known name gives S_FALSE, which FAILED does not catch; a caller that needs a new channel
    // must compare with S_OK.
    if (Find(channel.name)) return S_FALSE;
    if (!m_pCollection) return E_FAIL;
    // Minimal channels have no class of their own to create, so the toolkit supplies their object.
    const HRESULT created = channel.IsMinimal() ? CreateMinimalChannel(&channel.object)
                                                : channel.object.CoCreateInstance(channel.classId);
    if (FAILED(created)) return created;
    const CComQIPtr<IFdtChannel> object(channel.object);
    if (!object) return E_FAIL;
    // The collection comes first and m_channels last, so an object that cannot be created or added
    // never shows up in m_channels.
    const HRESULT added = m_pCollection->Add(object, CComVariant(channel.name));
    if (FAILED(added)) return added;
    m_channels.push_back(std::move(channel));
    return S_OK;
}

HRESULT Container::Remove(BSTR name) {
    const SChannelInfo* channel = Find(name);
    if (!channel) return S_FALSE;
    if (!m_pCollection) return E_FAIL;
    const SChannelInfo removed = *channel;  // released when the lists are whole again
    // If the collection refuses, m_channels is left as it was. The collection has a list of its
    // own, so the pointer into m_channels still holds for the erase below.
    const HRESULT result = m_pCollection->Remove(CComVariant(removed.name));
    if (FAILED(result)) return result;
    m_channels.erase(m_channels.begin() + (channel - m_channels.data()));
    return S_OK;
}

void Container::MarkChanged() {
    // The storage object is optional; the container's own flag is set with or without it.
    if (const auto storage = Neighbour<IqoFdtStorageState>(); storage) storage->SetStorageState(1);
    m_channelsChanged = true;
}

// --- Life of the channels -------------------------------------------------------------------------------

HRESULT Container::InitNewChannelContainer(VARIANT_BOOL* done) {
    if (!done) return E_POINTER;
    return Guarded([&] {
        *done = VARIANT_FALSE;
        // Starts from nothing, so calling this again replaces the channels instead of adding to
        // them. On a failure the result stays VARIANT_FALSE.
        HRESULT result = EmptyList();
        if (FAILED(result)) return result;
        for (const ChannelDefinition& definition : Profile().channels) {
            result = Insert({CComBSTR(definition.name), Profile().channelClass, CComBSTR(definition.document),
                             0, CComBSTR(definition.information), nullptr});
            if (FAILED(result)) return result;
            if (const CComQIPtr<IPersistStreamInit> stored(m_channels.back().object); stored)
                stored->InitNew();
        }
        *done = VARIANT_TRUE;
        return S_OK;
    });
}

HRESULT Container::CreateChannels(VARIANT_BOOL* done) {
    if (!done) return E_POINTER;
    return Guarded([&] {
        // Walks a copy, as the other loops that call into channels do. A channel may call back and
        // change m_channels, which would invalidate the iteration, and the copy also keeps each
        // object alive during its call.
        for (const SChannelInfo& channel : std::vector(m_channels)) {
            if (channel.IsMinimal()) continue;
            bool attached = false;
            // A channel that cannot be attached is passed over, so one of them does not keep the
            // rest from starting.
            if (FAILED(AttachChannel(channel, &attached)) || !attached) continue;
            const CComQIPtr<IqoFdtProcessChannel4> described(channel.object);
            // The profile's document goes only to channels that were not stored, and only if there
            // is a document or an index to give.
            if (described && !channel.isStored && (channel.document || channel.index))
                described->SetChannelDocument(channel.document, CComVariant(channel.index));
        }
        *done = VARIANT_TRUE;
        return S_OK;
    });
}

// Success alone does not mean attached: S_OK with attached false means that the object is no base
// channel or that no DTM is there. Callers have to look at both. The DTM and the container are set
// before the id and the language, and a failed step keeps the later ones from running.
HRESULT Container::AttachChannel(const SChannelInfo& channel, bool* attached) {
    *attached = false;
    if (channel.name.Length() == 0) return E_INVALIDARG;
    const CComQIPtr<IqoFdtBaseChannel> base(channel.object);
    const auto dtm = Neighbour<IqoFdtBaseDTM>();
    if (!base || !dtm) return S_OK;
    base->SetDtm(GetControllingUnknown());
    if (Frame()) base->SetContainer(Frame());
    HRESULT result = base->SetChannelId(channel.name);
    LCID language = 0;
    if (SUCCEEDED(result)) result = dtm->GetCurLanguageId(&language);
    if (SUCCEEDED(result))
        result = base->ChannelMessage(CComVariant(AXM_LANGUAGE), CComVariant(static_cast<LONG>(language)));
    *attached = SUCCEEDED(result);
    return result;
}

HRESULT Container::ReleaseChannels(VARIANT_BOOL* released) {
    if (!released) return E_POINTER;
    *released = VARIANT_FALSE;
    // Every base channel must agree before anything is dropped. On a refusal the lists stay
    // untouched, and with no channels at all the answer is yes.
    const HRESULT result = DisableCommunication(released);
    if (FAILED(result) || !*released) return result;
    // Keeps the channels until both other lists are cleared, so that their release comes last.
    const std::vector<SChannelInfo> before = std::exchange(m_channels, {});
    m_MinimalProcessChannels.clear();
    m_pCollection.Release();
    return S_OK;
}

HRESULT Container::EnableCommunication() {
    return Guarded([&]() -> HRESULT {
        if (State() < dsRUNNING || !m_pCollection) return E_UNEXPECTED;
        int asked = 0, ready = 0;
        for (const SChannelInfo& channel : std::vector(m_channels)) {
            const CComQIPtr<IqoFdtBaseChannel> base(channel.object);
            if (!base) continue;
            ++asked;
            // A channel counts as ready only if it both accepts the call and answers the request
            // that follows.
            if (SUCCEEDED(base->EnableCommunication()) &&
                SUCCEEDED(base->ChannelRequest(CComVariant(AXM_COMMUNICATION_ENABLED), CComVariant())))
                ++ready;
        }
        // One ready channel is enough: three asked and one ready is S_OK, three asked and none
        // ready is E_FAIL. With nobody to ask it is S_OK too.
        return asked && !ready ? E_FAIL : S_OK;
    });
}

HRESULT Container::DisableCommunication(VARIANT_BOOL* mayEnd) {
    if (!mayEnd) return E_POINTER;
    return Guarded([&]() -> HRESULT {
        *mayEnd = VARIANT_FALSE;
        for (const SChannelInfo& channel : std::vector(m_channels)) {
            const CComQIPtr<IqoFdtBaseChannel> base(channel.object);
            if (!base) continue;
            VARIANT_BOOL agrees = VARIANT_FALSE;
            const HRESULT result = base->DisableCommunication(&agrees);
            if (FAILED(result)) return result;
            // The first refusal ends the round, so channels later in the list are not asked, while
            // earlier ones have already agreed.
            if (!agrees) return E_UNEXPECTED;
        }
        *mayEnd = VARIANT_TRUE;
        return S_OK;
    });
}

HRESULT Container::Broadcast(VARIANT id, VARIANT data) {
    return Guarded([&] {
        // The answers are not looked at, so a channel that fails does not stop the message from
        // reaching the others.
        for (const SChannelInfo& channel : std::vector(m_channels))
            if (const CComQIPtr<IqoFdtBaseChannel> base(channel.object); base) base->ChannelMessage(id, data);
        return S_OK;
    });
}

// --- Finding and changing them --------------------------------------------------------------------------

HRESULT Container::GetChannels(IUnknown** channels) {
    // Before the DTM runs the answer is S_FALSE and the output is not written, so callers must not
    // rely on SUCCEEDED alone.
    if (State() < dsRUNNING) return S_FALSE;
    if (!channels) return E_POINTER;
    if (!m_pCollection) return E_UNEXPECTED;
    return m_pCollection->QueryInterface(__uuidof(IFdtChannelCollection), reinterpret_cast<void**>(channels));
}

HRESULT Container::GetChannel(BSTR name, IUnknown** channel) {
    if (!name || !channel) return E_POINTER;
    *channel = nullptr;
    if (!m_pCollection) return E_UNEXPECTED;
    const SChannelInfo* found = Find(name);
    // CopyTo adds a reference, which belongs to the caller.
    return found ? found->object.CopyTo(channel) : E_FAIL;
}

HRESULT Container::GetChannelCount(VARIANT* count) {
    return count ? CComVariant(static_cast<DWORD>(m_channels.size())).Detach(count) : E_POINTER;
}

HRESULT Container::GetChannelStatus(BSTR name, VARIANT* status) {
    if (!status) return E_POINTER;
    return Guarded([&] {
        DWORD bits = 0;
        const HRESULT result = GetStatus(name, &bits);
        return FAILED(result) ? result : CComVariant(bits).Detach(status);
    });
}

// Bits: the channel exists; the frame has other DTMs below it.
HRESULT Container::GetStatus(BSTR name, DWORD* status) {
    *status = 0;
    // An unknown name is no error: the status is 0 and the frame is not asked.
    if (!Find(name)) return S_OK;
    const CComQIPtr<IFdtTopology> topology(Frame());
    const auto dtm = Neighbour<IqoFdtBaseDTM>();
    if (!topology || !dtm) return E_POINTER;
    CComBSTR tag, children;
    HRESULT result = dtm->GetSystemTag(&tag);
    if (FAILED(result)) return result;
    // The frame knows a channel by the DTM's tag and its name, so tag T1 and channel A give T1/A.
    CComBSTR path = tag;
    path += u"/";
    path += ViewOf(name);
    result = topology->GetChildNodes(tag, path, &children);
    if (FAILED(result)) return result;
    const CComPtr<IXMLDOMDocument2> document = LoadXMLDocument(children);
    if (!document) return E_FAIL;
    *status = kExists;
    // The status is set only once the frame's answer could be read; any error before that leaves
    // it at 0. A single entry in the list is enough for the second bit, which makes the status 3.
    if (XmlNodeExists(document, u"FDT/DtmChildList/DtmSystemTagList/*")) *status |= kHasChildren;
    return S_OK;
}

HRESULT Container::InsertChannel(BSTR name, BSTR classId, VARIANT_BOOL* inserted) {
    if (!inserted) return E_POINTER;
    // The flag asks for the change to be marked for storage, which the base method does only when
    // the insertion has worked.
    return Guarded([&] { return InsertChannelBase(name, classId, true, inserted); });
}

HRESULT Container::RemoveChannel(BSTR name, VARIANT_BOOL* removed) {
    if (!removed) return E_POINTER;
    return Guarded([&] { return RemoveChannelBase(name, true, removed); });
}

HRESULT Container::InsertChannelBase(BSTR name, BSTR classId, bool mark, VARIANT_BOOL* inserted) {
    *inserted = VARIANT_FALSE;
    if (Find(name)) return S_FALSE;
    // Text that is no class id gets an error of its own, apart from the E_FAIL for a wrong state
    // or class.
    const auto clsid = GuidFromText(ViewOf(classId));
    if (!clsid) return CO_E_CLASSSTRING;
    const LONG state = State();
    // Documents from outside name classes too, and a data set with others could not be loaded again.
    if (state <= dsUP || *clsid != Profile().channelClass) return E_FAIL;
    HRESULT result = Insert({CComBSTR(ViewOf(name)), *clsid, {}, 0, {}, nullptr});
    // S_FALSE is turned into an error here too, since the code below takes the last element to be
    // the new channel.
    if (result != S_OK) return E_FAIL;
    // Below dsRUNNING the channel is only listed, not attached; CreateChannels attaches whatever
    // the list holds.
    if (state >= dsRUNNING) {
        // A copy, because attaching calls into the channel and a reference into m_channels might
        // not survive that.
        const SChannelInfo channel = m_channels.back();
        bool attached = false;
        result = AttachChannel(channel, &attached);
        if (FAILED(result)) return result;
        if (!attached) return S_OK;
        if (mark) MarkChanged();
    }
    *inserted = VARIANT_TRUE;
    return S_OK;
}

HRESULT Container::RemoveChannelBase(BSTR name, bool mark, VARIANT_BOOL* removed) {
    *removed = VARIANT_FALSE;
    DWORD status = 0;
    HRESULT result = GetStatus(name, &status);
    if (FAILED(result)) return result;
    // Looked up only after GetStatus, which calls out to the frame; a pointer taken before that
    // could be stale.
    const SChannelInfo* channel = Find(name);
    // Status 0 is an unknown channel and 3 one with DTMs below it, which would lose their parent.
    // These and minimal channels stay, and S_FALSE says so.
    if (status != kExists || !channel || channel->IsMinimal()) return S_FALSE;
    result = Remove(name);
    if (FAILED(result)) return result;
    if (mark) MarkChanged();
    *removed = VARIANT_TRUE;
    return S_OK;
}

HRESULT Container::PrepareXmlChannelRefs(BSTR* references) {
    if (!references) return E_POINTER;
    *references = nullptr;
    return Guarded([&] {
        // Without channels there is no element at all: the output stays null and the call
        // succeeds.
        if (m_channels.empty()) return S_OK;
        std::u16string text = u"<fdt:ChannelReferences> ";
        for (const SChannelInfo& channel : m_channels) {
            text += u"<fdt:ChannelReference idref = \"";
            // The name stands inside a quoted attribute, where a raw quote or ampersand would
            // break the document.
            AppendXmlEscaped(text, channel.name.View());
            text += u"\" />";
        }
        *references = CComBSTR(text + u"</fdt:ChannelReferences>").Detach();
        return S_OK;
    });
}
