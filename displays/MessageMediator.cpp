// Offers the thread's messages to those who connect with it.

#include <algorithm>
#include <vector>

#include "platform/platform.h"
#include "platform/window/ole.h"
#include "toolkit/include/interfaces/Displays.h"

// Between Start and Stop the object is one of the thread's message filters and passes each message
// it gets to the connected sinks, in the order they connected, until one takes it. Connections are
// independent of that state: they can be made before Start and survive Stop. FinalRelease calls
// Stop, so a started object doesn't stay registered after its end.
class CMessageMediator : public CComObjectRootEx<CComSingleThreadModel>,
                         public CComCoClass<CMessageMediator, &CLSID_MessageMediator>,
                         public IDispatchImpl<IMessageMediator>,
                         public IConnectionPointContainer,
                         public IConnectionPoint,
                         public MessageFilter {
public:
    BEGIN_COM_MAP(CMessageMediator)
    COM_INTERFACE_ENTRY(IMessageMediator)
    COM_INTERFACE_ENTRY(IDispatch)
    COM_INTERFACE_ENTRY(IConnectionPointContainer)
    COM_INTERFACE_ENTRY(IConnectionPoint)
    END_COM_MAP()

    void FinalRelease() { Stop(); }

    // IMessageMediator
    HRESULT Start() override {
        // The flag keeps the filter from being added twice. Starts are not counted: one Stop ends
        // any number of them.
        if (!m_started) AddMessageFilter(*this, true);
        m_started = true;
        return S_OK;
    }
    HRESULT Stop() override {
        if (m_started) RemoveMessageFilter(*this);
        m_started = false;
        return S_OK;
    }

    // Its only connection point is the object itself.
    HRESULT FindConnectionPoint(REFIID id, IConnectionPoint** point) override {
        if (!point) return E_POINTER;
        *point = nullptr;
        if (id != __uuidof(_IMessageMediatorEvents)) return CONNECT_E_NOCONNECTION;
        // CopyTo gives the caller a reference of its own to this same object.
        return CComPtr<IConnectionPoint>(this).CopyTo(point);
    }
    HRESULT GetConnectionInterface(IID* id) override {
        if (!id) return E_POINTER;
        *id = __uuidof(_IMessageMediatorEvents);
        return S_OK;
    }
    HRESULT GetConnectionPointContainer(IConnectionPointContainer** container) override {
        return CComPtr<IConnectionPointContainer>(this).CopyTo(container);
    }
    HRESULT Advise(IUnknown* sink, DWORD* cookie) override {
        if (!sink || !cookie) return E_POINTER;
        *cookie = 0;
        // Asks the sink for the events' interface, so one without it is refused here and not at
        // the first message.
        const CComQIPtr<_IMessageMediatorEvents> events(sink);
        if (!events) return CONNECT_E_CANNOTCONNECT;
        return Guarded([&] {
            // The counter moves only after the entry is in, so if push_back throws, the cookie
            // stays 0 and no number is used up. Cookies start at 1, which leaves 0 to mean no
            // connection.
            m_connections.push_back({m_lastCookie + 1, events});
            *cookie = ++m_lastCookie;
            return S_OK;
        });
    }
    HRESULT Unadvise(DWORD cookie) override {
        const auto found = std::ranges::find(m_connections, cookie, &Connection::cookie);
        if (found == m_connections.end()) return CONNECT_E_NOCONNECTION;
        const CComPtr<_IMessageMediatorEvents> sink = found->sink;  // may end in its release, and look back
        m_connections.erase(found);
        return S_OK;
    }

    bool PreTranslateMessage(MSG& message) override {
        // A sink may release the last other reference to this object during its call; this one
        // keeps the members alive until the loop is done.
        const CComPtr<IMessageMediator> held(this);
        // Runs over a copy, because a sink that calls Advise or Unadvise changes m_connections and
        // would invalidate its iterators. A sink added meanwhile gets its first message next time.
        for (const auto connections = m_connections; const Connection& connection : connections) {
            // One of them may have stopped this or taken off another.
            if (!m_started) return false;
            if (!std::ranges::count(m_connections, connection.cookie, &Connection::cookie)) continue;
            // Only S_OK means the message was taken. S_FALSE and errors alike let the next sink
            // see it.
            if (connection.sink->PreTranslateMessage(&message) == S_OK) return true;
        }
        return false;
    }

private:
    static constexpr HRESULT CONNECT_E_NOCONNECTION = static_cast<HRESULT>(0x80040200);
    static constexpr HRESULT CONNECT_E_CANNOTCONNECT = static_cast<HRESULT>(0x80040202);

    struct Connection {
        DWORD cookie;
        CComPtr<_IMessageMediatorEvents> sink;
    };
    std::vector<Connection> m_connections;
    DWORD m_lastCookie = 0;
    bool m_started = false;
};

REGISTER_CLASS(CMessageMediator, .progId = "TervinDisplays.MessageMediator",
               .description = "MessageMediator Class");
