// The collection in which a DTM keeps its channels and hands them to the frame.

#include <algorithm>
#include <vector>

#include "fdt/channels.h"
#include "toolkit/channels/Collection.h"

namespace {

// The pointer holds a reference, so a channel lives at least as long as a collection or an
// enumerator lists it.
struct Item {
    CComBSTR name;
    CComPtr<IFdtChannel> channel;
};

// Walks the channels that the collection held when it was made.
class Enumerator : public CComObjectRootEx<CComSingleThreadModel>, public IEnumVARIANT {
public:
    BEGIN_COM_MAP(Enumerator)
    COM_INTERFACE_ENTRY(IEnumVARIANT)
    END_COM_MAP()

    HRESULT Next(ULONG count, VARIANT* items, ULONG* fetched) override {
        // With three items and the position at 2, a call for five hands out one, sets fetched to 1
        // and returns S_FALSE. Each VARIANT handed out carries a reference that the caller must
        // release.
        if (!items) return E_POINTER;
        ULONG done = 0;
        for (; done < count && m_position < m_items.size(); ++done, ++m_position)
            CComVariant(static_cast<IDispatch*>(m_items[m_position].channel)).Detach(&items[done]);
        if (fetched) *fetched = done;
        return done == count ? S_OK : S_FALSE;
    }
    HRESULT Skip(ULONG count) override {
        // The position never passes the size, so this cannot wrap below zero. Skipping more than
        // is left stops at the end and returns S_FALSE.
        const size_t left = m_items.size() - m_position;
        m_position += std::min<size_t>(count, left);
        return count <= left ? S_OK : S_FALSE;
    }
    HRESULT Reset() override {
        m_position = 0;
        return S_OK;
    }
    HRESULT Clone(IEnumVARIANT** copy) override { return Create(m_items, m_position, copy); }

    static HRESULT Create(const std::vector<Item>& items, size_t position, IEnumVARIANT** out) {
        if (!out) return E_POINTER;
        CComObject<Enumerator>* object = nullptr;
        const HRESULT result = CComObject<Enumerator>::CreateInstance(&object);
        if (FAILED(result)) return result;
        // The items are copied, so a later Add or Remove in the collection does not disturb a walk
        // in progress.
        object->m_items = items;
        object->m_position = position;
        // A new object starts without references; the smart pointer takes the first one, which
        // also frees the object should CopyTo fail.
        return CComPtr<IEnumVARIANT>(object).CopyTo(out);
    }

private:
    std::vector<Item> m_items;
    size_t m_position = 0;
};

// One object serves the DTM, which adds and removes, and the frame, which reads. Both interfaces
// derive from IDispatch, so the map has to name the one through which IDispatch is answered.
class Collection : public CComObjectRootEx<CComSingleThreadModel>,
                   public IDispatchImpl<IFdtChannelCollection>,
                   public IDispatchImpl<IFdtChannelCollectionOwner> {
public:
    BEGIN_COM_MAP(Collection)
    COM_INTERFACE_ENTRY(IFdtChannelCollection)
    COM_INTERFACE_ENTRY2(IDispatch, IFdtChannelCollection)
    COM_INTERFACE_ENTRY(IFdtChannelCollectionOwner)
    END_COM_MAP()

    // The frame's view has numbers from 1, the DTM's names; each takes both.
    HRESULT GetItem(VARIANT key, IUnknown** channel) override {
        if (!channel) return E_POINTER;
        *channel = nullptr;
        const Item* item = nullptr;
        CComVariant number;
        // A string is taken as a name even if it consists of digits. Other types are converted to
        // a number, so 1 gives the first item, while 0 and anything above the count give
        // E_INVALIDARG.
        if (key.vt == VT_BSTR) {
            item = Find(key);
        } else if (SUCCEEDED(number.ChangeType(VT_I4, &key)) && number.lVal >= 1 &&
                   static_cast<size_t>(number.lVal) <= m_items.size()) {
            item = &m_items[number.lVal - 1];
        }
        if (!item) return E_INVALIDARG;
        return item->channel->QueryInterface(IID_IUnknown, reinterpret_cast<void**>(channel));
    }
    HRESULT GetCount(LONG* count) override {
        if (!count) return E_POINTER;
        *count = static_cast<LONG>(m_items.size());
        return S_OK;
    }
    HRESULT GetEnumerator(IUnknown** enumerator) override {
        if (!enumerator) return E_POINTER;
        CComPtr<IEnumVARIANT> object;
        // On failure the pointer stays empty, so the caller receives null together with the error.
        const HRESULT result = Enumerator::Create(m_items, 0, &object);
        *enumerator = object.Detach();
        return result;
    }
    HRESULT Add(IFdtChannel* channel, VARIANT name) override {
        // Names are unique, so Find has one answer, and null channels are refused, so GetItem can
        // use the pointer without a check.
        if (!channel || name.vt != VT_BSTR || Find(name)) return E_INVALIDARG;
        m_items.push_back({CComBSTR(ViewOf(name.bstrVal)), channel});
        return S_OK;
    }
    HRESULT Remove(VARIANT name) override {
        const Item* item = Find(name);
        if (!item) return E_INVALIDARG;
        const Item removed = *item;  // released when the list is whole again
        // Find returns a pointer into the vector, and its distance from the start is the index to
        // erase.
        m_items.erase(m_items.begin() + (item - m_items.data()));
        return S_OK;
    }

private:
    // The result points into the list and is valid only until the list next changes. Names must
    // match exactly.
    const Item* Find(const VARIANT& name) const {
        if (name.vt != VT_BSTR) return nullptr;
        for (const Item& item : m_items)
            if (item.name.View() == ViewOf(name.bstrVal)) return &item;
        return nullptr;
    }

    std::vector<Item> m_items;
};

}  // namespace

HRESULT CreateChannelCollection(IFdtChannelCollectionOwner** collection) {
    return CreateComObject<Collection>(nullptr, __uuidof(IFdtChannelCollectionOwner),
                                       reinterpret_cast<void**>(collection));
}
