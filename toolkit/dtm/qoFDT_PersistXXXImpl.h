#pragma once

// The stored data set of a DTM object: one stream, which most frames keep as the property "DTM_DATA" of a
// property bag. persistence.cpp shows what is in it.
//
// It also knows whether the data set has changed since it was stored. The frame is then asked to save it, and
// told after the next store what has changed.

#include "toolkit/dtm/DtmSession.h"
#include "toolkit/parameters/qoFDT_ParameterHandlerImpl.h"
#include "toolkit/thread/DtmThreadEvents.h"

class CqoFDT_PersistXXXImpl : public virtual DtmSession,
                              public virtual DtmThreadClient,
                              public virtual ParameterOwner,
                              public virtual ParameterDocuments,
                              public IDispatchImpl<IqoFdtStorageState>,
                              public IPersistStreamInit,
                              public IPersistPropertyBag {
public:
    BEGIN_COM_MAP(CqoFDT_PersistXXXImpl)
    COM_INTERFACE_ENTRY(IPersistStreamInit)
    COM_INTERFACE_ENTRY(IPersistPropertyBag)
    COM_INTERFACE_ENTRY(IqoFdtStorageState)
    END_COM_MAP()

    // IqoFdtStorageState
    HRESULT SetStorageState(LONG state) override;
    HRESULT GetStorageState(LONG* state) override;
    HRESULT LoadFromStream(IStream* stream) override;
    HRESULT SaveToStream(IStream* stream) override;
    HRESULT LoadFromPropertyBag(IPropertyBag* bag, IErrorLog* errors) override;
    HRESULT SaveToPropertyBag(IPropertyBag* bag) override;
    // IPersistStreamInit, IPersistPropertyBag
    HRESULT GetClassID(CLSID* out) override;
    HRESULT IsDirty() override;
    HRESULT GetSizeMax(ULARGE_INTEGER* size) override;
    HRESULT InitNew() override;
    HRESULT Load(IStream* stream) override;
    HRESULT Save(IStream* stream, BOOL clearDirty) override;
    HRESULT Load(IPropertyBag* bag, IErrorLog* errors) override;
    HRESULT Save(IPropertyBag* bag, BOOL clearDirty, BOOL saveAll) override;

    // Between true and false the frame is not asked to save; after the outermost false once, when something
    // has changed since it was asked last. Calls nest.
    HRESULT SetDelaySaveRequest(bool delay);

    // ParameterOwner
    void DelaySaveRequests(bool delay) override { SetDelaySaveRequest(delay); }
    void MarkDataSetModified() override { SetStorageState(1); }

protected:
    ~CqoFDT_PersistXXXImpl() = default;

    virtual CqoFDT_ParameterHandlerImpl& ParameterHandler() = 0;
    // What the DTM object keeps of its device type.
    virtual void KeepDeviceType(const CComBSTR& deviceType) = 0;
    // A data set is about to be made or loaded: nothing of an earlier one may be left.
    virtual HRESULT BeginDataSet(bool fromStream) = 0;
    // Whether the loaded data set has marks for what nobody has told it; earlier versions stored none.
    bool TellsWhatIsUntold() const { return m_tellsWhatIsUntold; }

private:
    HRESULT NewDataSet();
    HRESULT WriteDataSet(IStream* stream);
    HRESULT ReadDataSet(IStream* stream);
    template <class Read>
    HRESULT LoadWith(Read read);
    template <class Write>
    HRESULT SaveWith(BOOL clearDirty, Write write);

    void RequestSave();
    void TellWhatChanged();
    void ClearChangeMarks();

    bool m_bRequiresSave = false;  // a new data set that was never stored
    bool m_modified = false;
    bool m_saveNeeded = false;  // since the frame was asked last
    LONG m_delayCount = 0;
    bool m_tellsWhatIsUntold = false;
};
