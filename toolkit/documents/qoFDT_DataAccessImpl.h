#pragma once

// Single values for the frame. An item is a parameter, and its id that of the parameter.
//
// Values of the data set are answered at once (IDtmSingleInstanceDataAccess), those of the device later
// (IDtmSingleDeviceDataAccess): a request keeps the device online, goes through the DTM thread and comes back
// as a call of IqoSdaHandler, which exchanges the values and tells the frame.

#include <functional>

#include "fdt/dtm_data.h"
#include "fdt/frame.h"
#include "toolkit/dtm/DtmSession.h"
#include "toolkit/parameters/qoFDT_ParameterHandlerImpl.h"
#include "toolkit/thread/DtmThreadEvents.h"
#include "toolkit/xml/qoFDT_XMLHandlerImpl.h"

class CqoFDT_DataAccessImpl : public virtual DtmSession,
                              public virtual DtmThreadClient,
                              public virtual CqoFDTXMLHandlerImpl,
                              public IDispatchImpl<IDtmSingleDeviceDataAccess>,
                              public IDispatchImpl<IDtmSingleInstanceDataAccess>,
                              public IDispatchImpl<IqoSdaHandler> {
public:
    BEGIN_COM_MAP(CqoFDT_DataAccessImpl)
    COM_INTERFACE_ENTRY(IDtmSingleDeviceDataAccess)
    COM_INTERFACE_ENTRY(IDtmSingleInstanceDataAccess)
    COM_INTERFACE_ENTRY(IqoSdaHandler)
    END_COM_MAP()

    // IDtmSingleDeviceDataAccess
    HRESULT CancelRequest(BSTR invokeId, VARIANT_BOOL* result) override;
    HRESULT ItemListRequest(BSTR invokeId) override;
    HRESULT ReadRequest(BSTR invokeId, BSTR itemSelection) override;
    HRESULT WriteRequest(BSTR invokeId, BSTR itemList) override;
    // IDtmSingleInstanceDataAccess
    HRESULT GetItemList(BSTR* itemInformation) override;
    HRESULT Read(BSTR itemSelection, BSTR* itemList) override;
    HRESULT Write(BSTR itemList, BSTR* results) override;
    // IqoSdaHandler
    HRESULT ProcessItemListRequest(BSTR invokeId) override;
    HRESULT ProcessReadRequest(VARIANT request) override;
    HRESULT ProcessWriteRequest(VARIANT request) override;
    HRESULT ProcessCancelRequest(BSTR) override { return S_OK; }  // what has begun is finished

protected:
    ~CqoFDT_DataAccessImpl() = default;

    virtual CqoFDT_ParameterHandlerImpl& ParameterHandler() = 0;
    // Goes online when the DTM is not, and waits for the end of that; State() tells how it went. False when
    // it could not even be asked for.
    virtual bool BringOnline() = 0;
    // Whether the DTM is online with the right device; waits for the end of the check that follows a connect.
    virtual bool WaitForCheck() = 0;

private:
    // What the answer tells of one item.
    struct Item {
        bool good = true;
        std::u16string content;  // an element with the value or an error
        CComBSTR time;           // null: now
    };
    // Fills the item in; false leaves it out of the answer.
    using ItemWork = std::function<bool(IXMLDOMNode* requested, Item& item)>;
    HRESULT AnswerItems(BSTR request, const char16_t* query, const ItemWork& work, BSTR* document);

    CComBSTR DescribeItems(DWORD access);
    std::u16string BuildDtmItemInfo(const ParInfo& info);
    std::u16string DescribeUnit(const ParInfo& info);

    bool FindParameter(IXMLDOMNode* item, ParInfo* info);
    bool IsInDevice(DWORD id);
    bool IsValidForDevice(DWORD id, CComVariant value);  // in the unit that the device has
    bool StoreItem(IXMLDOMNode* requested, Item& item);

    HRESULT PostRequest(DWORD code, BSTR invokeId, BSTR items);
    // As ItemWork; connected: with the right device.
    using DeviceItemWork = bool (CqoFDT_DataAccessImpl::*)(IXMLDOMNode* requested, bool connected,
                                                           Item& item);
    using ItemAnswer =
        std::function<HRESULT(IDtmSingleDeviceDataAccessEvents* frame, BSTR invokeId, BSTR items)>;
    HRESULT ProcessRequest(const VARIANT& request, const char16_t* query, DeviceItemWork work,
                           const ItemAnswer& answer);
    bool ReadDeviceItem(IXMLDOMNode* requested, bool connected, Item& item);
    bool WriteDeviceItem(IXMLDOMNode* requested, bool connected, Item& item);
    std::u16string ReadFromDevice(DWORD id);
};
