// Connections: making them, taking them online and offline, and what they report.

#include <algorithm>

#include "toolkit/communication/qoFDT_GenericCommClientImpl.h"
#include "toolkit/include/DtmProfile.h"
#include "toolkit/include/ToolkitMessages.h"
#include "toolkit/include/qoFDT_ValueLists.h"
#include "toolkit/values/qoFDT_ArrayElements.h"
#include "toolkit/xml/qoFDT_XmlFunctions.h"

using Client = CqoFDT_GenericCommClientImpl;

namespace {
constexpr LONG kNoHartMessage = 7006;
}

// The event resets itself and starts unsignalled: a wait that succeeds uses the signal up, so the
// next wait needs a new one.
Client::CqoFDT_GenericCommClientImpl() : m_hVerified(CreateEvent(nullptr, FALSE, FALSE, nullptr)) {}

Client::~CqoFDT_GenericCommClientImpl() {
    CloseHandle(m_hVerified);
}

// --- The frame's channel and the protocols --------------------------------------------------------------

HRESULT Client::SetExternalCommunication(IUnknown* communication) {
    return Guarded([&]() -> HRESULT {
        // Connections of an earlier channel would go on using it, and hold this object.
        for (const SConnectionEntry& earlier : std::exchange(m_connections, {})) EndUse(earlier);
        // QueryInterface below writes straight into the raw pointer, so the old reference has to
        // go first or it would leak. If the query fails, the member stays null and GoOnline
        // answers E_POINTER.
        m_pCommunication.Release();
        if (!communication) {
            // Taking the channel away does not by itself undo the registration made below; that
            // happens only while this object is being released.
            if (IsReleasing()) HartProtocol().ReleaseCommClientInfo();
            return S_OK;
        }
        const HRESULT result = communication->QueryInterface(&m_pCommunication.p);
        if (FAILED(result)) return result;
        if (!m_pCommunication) return E_FAIL;
        HartProtocol().SetCommClientInfo(GetControllingUnknown());
        return S_OK;
    });
}

HRESULT Client::ReadFrameProtocols(std::vector<CComBSTR>* protocolIds) {
    // The local reference keeps the channel alive through the call, even if
    // SetExternalCommunication replaces the member meanwhile.
    const CComPtr<IFdtCommunication> communication = m_pCommunication;
    if (!communication) return E_POINTER;
    CComBSTR text;
    HRESULT result = communication->GetSupportedProtocols(&text);
    if (FAILED(result)) return result;
    const CComPtr<IXMLDOMDocument2> document = LoadXMLDocument(text);
    if (!document) return E_POINTER;
    CComPtr<IXMLDOMNodeList> categories;
    result = document->selectNodes(CComBSTR(u"FDT/fdt:BusCategories/fdt:BusCategory"), &categories);
    if (FAILED(result)) return result;
    CComPtr<IXMLDOMNode> category;
    while (categories->nextNode(&category) == S_OK) {
        CComBSTR id;
        result = GetXmlNodeText(&id, category, u"@busCategory");
        if (FAILED(result)) return result;
        // Ids are appended in document order and the vector is not cleared first. After an error
        // it may hold those read so far.
        protocolIds->push_back(id);
    }
    return S_OK;
}

HRESULT Client::UpdateParameterAddressLists() {
    HartProtocol().UpdateParameterAddressLists();
    return S_OK;
}

HRESULT Client::GetBusInformation(BSTR* element, VARIANT_BOOL* found) {
    if (!found || !element) return E_INVALIDARG;
    return Guarded([&]() -> HRESULT {
        *found = VARIANT_FALSE;
        HartProtocol().SetCommClientInfo(GetControllingUnknown());
        CComBSTR text;
        const HRESULT result = HartProtocol().GetSlaveAddressDocument(found, &text);
        if (FAILED(result)) return result;
        // Without an address the element is not written, and S_FALSE together with the flag tells
        // the caller so.
        if (!*found) return S_FALSE;
        CComBSTR whole(u"<BusInformation>");
        whole += text.View();
        whole += u"</BusInformation>";
        *element = whole.Detach();
        return S_OK;
    });
}

HRESULT Client::SetBusInformation(IUnknown* document, VARIANT_BOOL* accepted) {
    if (!document || !accepted) return E_INVALIDARG;
    return Guarded([&]() -> HRESULT {
        *accepted = VARIANT_FALSE;
        HartProtocol().SetCommClientInfo(GetControllingUnknown());
        const HRESULT result = HartProtocol().SetSlaveAddress(accepted, document);
        // A document that was understood but not accepted gives S_FALSE; errors pass through as
        // they are.
        return FAILED(result) ? result : *accepted ? S_OK : S_FALSE;
    });
}

// Only a DTM that speaks several protocols tells addresses here.
HRESULT Client::GetParameterAddressInformation(VARIANT, BSTR* text) {
    return text ? S_FALSE : E_INVALIDARG;
}

HRESULT Client::GetCommClientInfo(VARIANT key, VARIANT argument, VARIANT* result) {
    if (!result) return E_INVALIDARG;
    return Guarded([&]() -> HRESULT {
        if ((key.ulVal != 1 && key.ulVal != 2) || argument.vt != VT_UI4) return E_INVALIDARG;
        CComVariant list;
        // The answer is a zero-based array of one element, the argument itself: 42 comes back as
        // an array holding just 42.
        list.parray = SafeArrayCreateVector(VT_UI4, 0, 1);
        if (!list.parray) return E_FAIL;
        // The type is set only once the array exists. From here on the variant owns it and frees
        // it if storing the element fails; Detach then hands it to the caller.
        list.vt = VT_ARRAY | VT_UI4;
        LONG index = 0;
        if (FAILED(SafeArrayPutElement(list.parray, &index, &argument.ulVal))) return E_FAIL;
        return list.Detach(result);
    });
}

// HART has no settings of its own.
HRESULT Client::SetCommClientInfo(VARIANT, VARIANT, VARIANT) {
    return E_INVALIDARG;
}

// --- Online and offline ---------------------------------------------------------------------------------

HRESULT Client::GoOnline(VARIANT_BOOL* connected) {
    if (!connected) return E_INVALIDARG;
    return Guarded([&]() -> HRESULT {
        *connected = VARIANT_FALSE;
        if (!m_pCommunication) return E_POINTER;
        // The DTM must already have moved to dsGOINGONLINE; this method does not make that
        // transition itself.
        if (State() != dsGOINGONLINE) return E_FAIL;
        return ConnectOverFrameProtocols(connected);
    });
}

HRESULT Client::ConnectOverFrameProtocols(VARIANT_BOOL* connected) {
    std::vector<CComBSTR> offered;
    HRESULT result = ReadFrameProtocols(&offered);
    if (FAILED(result)) return result;
    const auto isOurs = [&](const CComBSTR& id) {
        return EqualIgnoringCase(id.View(), Profile().protocolId);
    };
    // The message is only a report. The loop below then finds no protocol of ours, and the method
    // ends with E_FAIL.
    if (const auto dtm = Neighbour<IqoFdtBaseDTM>(); dtm && std::ranges::none_of(offered, isOurs))
        dtm->ReportError("%ls", GetToolkitMessage(GetControllingUnknown(), kNoHartMessage).m_str);
    for (const CComBSTR& id : offered) {
        if (!isOurs(id)) continue;
        // Names are collected instead of pointers, because GoOnline can change m_connections and
        // leave pointers into it dangling.
        std::vector<CComBSTR> candidates;
        for (const SConnectionEntry& entry : m_connections)
            if (EqualIgnoringCase(entry.protocolId.View(), id.View()) && entry.link == Link::Down)
                candidates.push_back(entry.name);
        // A new connection is made only when no existing one of this protocol is down and can be
        // used again. CreateConnectionObject has already put it in the list, so the loop below
        // finds it by name.
        if (candidates.empty()) {
            SConnectionEntry created;
            result = CreateConnectionObject(&created);
            if (FAILED(result)) return result;
            candidates.push_back(created.name);
        }
        for (const CComBSTR& name : candidates) {
            SConnectionEntry* entry = FindConnection(name);
            if (!entry) continue;  // went during another's attempt
            const CComQIPtr<IqoFdtCommClientOnlineState> connection(entry->object);
            if (!connection) return E_NOINTERFACE;
            // Set before the call, since the answer may arrive while GoOnline is still running and
            // OnConnectResponse has to find the attempt under way.
            entry->link = Link::Connecting;
            // The first attempt that is accepted ends the search. The link becomes Up not here but
            // in SetConnectionState, when the answer arrives.
            if (SUCCEEDED(connection->GoOnline(connected)) && *connected) return S_OK;
            entry = FindConnection(name);
            // The entry is looked up anew because the list may have changed. Only an attempt still
            // marked Connecting falls back to Down, so a state set by an answer during the call is
            // not overwritten.
            if (entry && entry->link == Link::Connecting) entry->link = Link::Down;
        }
    }
    *connected = VARIANT_FALSE;
    return E_FAIL;
}

// The entries stay in the list, so that OnConnectResponse can recognise a late answer and end that
// connection. Until then GetConnection passes them over and SetConnectionState ignores them.
void Client::GiveUpConnecting() {
    for (SConnectionEntry& entry : m_connections)
        if (entry.link == Link::Connecting) entry.link = Link::GivenUp;
}

HRESULT Client::GoOffline(VARIANT_BOOL* done) {
    if (!done) return E_INVALIDARG;
    return Guarded([&]() -> HRESULT {
        *done = VARIANT_FALSE;
        if (State() != dsGOINGOFFLINE) return E_FAIL;
        for (const SConnectionEntry& entry : std::vector(m_connections)) {  // entries go meanwhile
            VARIANT_BOOL offline = VARIANT_FALSE;
            const HRESULT result = TakeOffline(entry.name, &offline);
            if (FAILED(result)) return result;
            // The first connection that refuses stops the loop. Those before it have already been
            // taken offline, and done stays false. An empty list counts as done.
            if (!offline) return S_FALSE;
        }
        *done = VARIANT_TRUE;
        return S_OK;
    });
}

// The connection leaves the list with the frame's answer, and gives its channel back.
HRESULT Client::TakeOffline(const CComBSTR& name, VARIANT_BOOL* done) {
    // The name must be the caller's own copy, not that of the listed entry: the entry can be
    // destroyed during GoOffline, and the name is needed again afterwards. A name no longer in the
    // list counts as done.
    SConnectionEntry* entry = FindConnection(name);
    *done = VARIANT_TRUE;
    if (!entry) return S_OK;
    const CComQIPtr<IqoFdtCommClientOnlineState> connection(entry->object);
    if (!connection) return E_NOINTERFACE;
    // Marked before the call, because OnDisconnectResponse may run inside it and removes only
    // entries that are leaving.
    entry->leaving = true;
    const HRESULT result = connection->GoOffline(done);
    entry = FindConnection(name);
    if (!entry) return result;
    if (entry->link == Link::Down) return RemoveConnection(name);  // there was nothing to disconnect
    // Still listed and not down, so the mark is taken back. A later disconnect then leaves the
    // entry in the list, where ConnectOverFrameProtocols can use it again.
    entry->leaving = false;
    return result;
}

HRESULT Client::CreateConnectionObject(SConnectionEntry* created) {
    SConnectionEntry entry;
    HRESULT result = entry.object.CoCreateInstance(Profile().connectionClass);
    if (FAILED(result)) return result;
    const CComQIPtr<IqoFDTConnectionObject> connection(entry.object);
    if (!connection) return E_NOINTERFACE;
    entry.protocolId = Profile().protocolId;
    // InitConnection supplies the name by which the connection later reports back. The entry joins
    // the list only after this succeeds, so a failure leaves no half-made connection behind.
    result = connection->InitConnection(entry.protocolId, GetControllingUnknown(), m_pCommunication,
                                        SchemaFolder(), &entry.name);
    if (FAILED(result)) return result;
    m_connections.push_back(entry);
    *created = entry;
    return S_OK;
}

HRESULT Client::SetConnectionState(BSTR name, bool connected) {
    SConnectionEntry* entry = FindConnection(name);
    if (!entry) return E_FAIL;
    if (entry->link == Link::GivenUp) return S_OK;  // the DTM's state no longer depends on it
    entry->link = connected ? Link::Up : Link::Down;
    const LONG state = State();
    // The DTM is already in the state this report leads to, so there is nothing to tell it. The
    // link has been updated all the same.
    if (state == (connected ? dsONLINE : dsCOMMUNICATIONSET)) return S_OK;
    const auto dtm = Neighbour<IqoFdtBaseDTM>();
    if (!dtm) return E_POINTER;
    // Evaluated afresh at each use, since UpdateDTMState can change the links. Of two connections
    // that are up, losing one still yields true, and the DTM stays online.
    const auto isConnected = [&] { return std::ranges::any_of(m_connections, &SConnectionEntry::IsUp); };
    if (isConnected()) {
        // While the DTM is going offline, a connection that is still up must not pull it back to
        // dsONLINE.
        if (state != dsONLINE && state != dsGOINGOFFLINE) dtm->UpdateDTMState(dsONLINE);
        // The frame may have lost it again during that call.
        if (State() == dsONLINE && !isConnected()) dtm->UpdateDTMState(dsCOMMUNICATIONSET);
    } else if (state == dsGOINGONLINE || state == dsGOINGOFFLINE || state == dsONLINE) {
        // The last connection is gone or the attempt failed. DTM states other than these three are
        // left alone.
        dtm->UpdateDTMState(dsCOMMUNICATIONSET);
    }
    return S_OK;
}

HRESULT Client::OnConnectionReleased(BSTR name) {
    return Guarded([&] {
        // The state comes first, because SetConnectionState needs the entry in the list.
        // OnConnectionRemoved runs only once the entry is really gone.
        HRESULT result = SetConnectionState(name, false);
        if (SUCCEEDED(result)) result = RemoveConnection(name);
        if (SUCCEEDED(result)) OnConnectionRemoved();
        return result;
    });
}

HRESULT Client::OnConnectResponse(BSTR name, VARIANT_BOOL connected, VARIANT, BSTR error) {
    return Guarded([&] {
        if (const SConnectionEntry* entry = FindConnection(name); entry && entry->link == Link::GivenUp) {
            VARIANT_BOOL done = VARIANT_FALSE;
            // A late success is disconnected again and a late refusal just removed. Neither
            // touches m_connectError nor calls OnConnected, so a newer attempt is not disturbed.
            return connected ? TakeOffline(CComBSTR(ViewOf(name)), &done) : RemoveConnection(name);
        }
        m_connectError = connected ? CComBSTR() : CComBSTR(ViewOf(error));
        // Runs for a refusal too, with the error text already stored, and before
        // SetConnectionState changes the link.
        OnConnected();
        return SetConnectionState(name, connected != VARIANT_FALSE);
    });
}

// Also when the frame answered with an error: the connection has ended all the same, and would stand in the
// way of the next one.
HRESULT Client::OnDisconnectResponse(BSTR name, VARIANT_BOOL, VARIANT, BSTR) {
    return Guarded([&] {
        const HRESULT result = SetConnectionState(name, false);
        if (FAILED(result)) return result;
        OnDisconnected();
        // Looked up only after OnDisconnected, as the earlier calls may have changed the list. An
        // entry that is not leaving stays for another attempt.
        const SConnectionEntry* entry = FindConnection(name);
        return entry && entry->leaving ? RemoveConnection(name) : S_OK;
    });
}

HRESULT Client::RemoveConnection(BSTR name) {
    SConnectionEntry* entry = FindConnection(name);
    if (!entry) return E_FAIL;
    const SConnectionEntry removed = *entry;  // released when the list is whole again
    // The entry goes before EndUse is called, so a report that comes back during that call no
    // longer finds it and cannot remove it twice.
    m_connections.erase(m_connections.begin() + (entry - m_connections.data()));
    EndUse(removed);
    return S_OK;
}

// Channel and connection hold each other until the channel has answered, which it may never do.
void Client::EndUse(const SConnectionEntry& connection) {
    if (const CComQIPtr<IqoFdtCommunicationClient4> client(connection.object); client)
        client->SetExternalCommunication(nullptr);
}

// --- Management -----------------------------------------------------------------------------------------

Client::SConnectionEntry* Client::FindConnection(BSTR name) {
    // Names are compared exactly, unlike protocol ids, where case does not matter. The pointer
    // holds only until the list changes, so look the entry up again after calls that may add or
    // remove one.
    for (SConnectionEntry& entry : m_connections)
        if (entry.name.View() == ViewOf(name)) return &entry;
    return nullptr;
}

HRESULT Client::GetConnectionCount(LONG* count) {
    if (!count) return E_INVALIDARG;
    *count = static_cast<LONG>(m_connections.size());
    return S_OK;
}

HRESULT Client::GetConnectionByIndex(LONG index, IUnknown** connection) {
    if (!connection || index < 0) return E_INVALIDARG;
    *connection = nullptr;
    if (static_cast<size_t>(index) >= m_connections.size()) return DISP_E_OVERFLOW;
    // Indexes follow the list and shift when an entry leaves: after the first is removed, the
    // former index 1 is index 0.
    return m_connections[index].object.CopyTo(connection);
}

HRESULT Client::GetConnectionByName(BSTR name, IUnknown** connection) {
    if (!connection) return E_INVALIDARG;
    *connection = nullptr;
    const SConnectionEntry* entry = FindConnection(name);
    return entry ? entry->object.CopyTo(connection) : E_FAIL;
}

CComVariant Client::NamesOf(bool (*wanted)(const SConnectionEntry&, BSTR), BSTR argument) const {
    CComVariant names;
    for (const SConnectionEntry& entry : m_connections) {
        if (!wanted(entry, argument)) continue;
        // Without a match the variant stays VT_EMPTY, which both callers turn into S_FALSE. An
        // error is thrown, as the return value has no room for a result code.
        const HRESULT result = AppendVariantToArray(CComVariant(entry.name), &names);
        if (FAILED(result)) AtlThrow(result);
    }
    return names;
}

HRESULT Client::GetConnectionNames(BSTR protocolId, VARIANT* names) {
    if (!names) return E_INVALIDARG;
    return Guarded([&] {
        const auto speaks = [](const SConnectionEntry& entry, BSTR id) {
            return EqualIgnoringCase(entry.protocolId.View(), ViewOf(id));
        };
        // NamesOf takes a plain function pointer, so the lambda cannot capture and the protocol
        // travels as the argument. Links are not considered: connections that are down are named
        // too.
        NamesOf(speaks, protocolId).Detach(names);
        return names->vt == VT_EMPTY ? S_FALSE : S_OK;
    });
}

HRESULT Client::GetConnectedConnectionNames(VARIANT* names) {
    if (!names) return E_INVALIDARG;
    return Guarded([&] {
        NamesOf([](const SConnectionEntry& entry, BSTR) { return entry.IsUp(); }, nullptr).Detach(names);
        return names->vt == VT_EMPTY ? S_FALSE : S_OK;
    });
}

HRESULT Client::CreateConnection(BSTR protocolId, BSTR* name) {
    if (!name) return E_INVALIDARG;
    return Guarded([&]() -> HRESULT {
        *name = nullptr;
        if (!m_pCommunication) return E_POINTER;
        // Only the protocol of the DTM's profile can be asked for, in upper or lower case. The new
        // connection is listed but not taken online.
        if (!EqualIgnoringCase(ViewOf(protocolId), Profile().protocolId)) return E_FAIL;
        SConnectionEntry created;
        const HRESULT result = CreateConnectionObject(&created);
        if (SUCCEEDED(result)) *name = created.name.Detach();
        return result;
    });
}

HRESULT Client::ReleaseConnection(BSTR name) {
    return Guarded([&]() -> HRESULT {
        const SConnectionEntry* entry = FindConnection(name);
        if (!entry) return E_INVALIDARG;
        // Without an established link there is no disconnect to wait for, and the entry goes at
        // once. This includes one whose attempt is still running.
        if (!entry->IsUp()) return RemoveConnection(name);
        VARIANT_BOOL done = VARIANT_FALSE;
        // The name is copied because TakeOffline uses it after the entry may have gone.
        return TakeOffline(CComBSTR(ViewOf(name)), &done);
    });
}
