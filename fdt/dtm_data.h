#pragma once

// What a DTM offers its frame: the data set and the device behind it.
//
// The rules of dtm.h hold here too. Invoke ids are the frame's; the DTM repeats them in its answer.

#include "platform/com/stream.h"
#include "platform/com/unknown.h"

// The whole data set as one document.
// Implemented by the DTM, called by the frame.
struct IDtmParameter : IDispatch {
    virtual HRESULT GetParameters(BSTR parameterPath, BSTR* document) = 0;
    virtual HRESULT SetParameters(BSTR parameterPath, BSTR document, VARIANT_BOOL* result) = 0;
};
DECLARE_UUID(IDtmParameter, "036D147D-387B-11D4-86E1-00E0987270B9");

// Transfers between data set and device. TRUE means accepted; the end is told through IDtmEvents.
// Implemented by the DTM, called by the frame.
struct IDtmOnlineParameter : IDispatch {
    virtual HRESULT CancelAction(BSTR invokeId, VARIANT_BOOL* result) = 0;
    virtual HRESULT DownloadRequest(BSTR invokeId, BSTR parameterPath, VARIANT_BOOL* result) = 0;
    virtual HRESULT UploadRequest(BSTR invokeId, BSTR parameterPath, VARIANT_BOOL* result) = 0;
};
DECLARE_UUID(IDtmOnlineParameter, "036D1483-387B-11D4-86E1-00E0987270B9");

// Checks the data set, alone and against that of another instance.
// Implemented by the DTM, called by the frame.
struct IDtmDiagnosis : IDispatch {
    virtual HRESULT Verify(VARIANT_BOOL* valid) = 0;
    virtual HRESULT InitCompare(BSTR systemTag, VARIANT_BOOL* result) = 0;
    virtual HRESULT Compare(VARIANT_BOOL* equal) = 0;
    virtual HRESULT ReleaseCompare(VARIANT_BOOL* result) = 0;
};
DECLARE_UUID(IDtmDiagnosis, "036D1476-387B-11D4-86E1-00E0987270B9");

// Checks against the connected device. The calls take as long as the device does.
// Implemented by the DTM, called by the frame.
struct IDtmOnlineDiagnosis : IDispatch {
    virtual HRESULT Compare(BSTR* result) = 0;
    virtual HRESULT GetDeviceStatus(BSTR* status) = 0;
};
DECLARE_UUID(IDtmOnlineDiagnosis, "036D1477-387B-11D4-86E1-00E0987270B9");

// Implemented by the DTM, called by the frame.
struct IDtmImportExport : IDispatch {
    virtual HRESULT Import(IStream* stream, VARIANT_BOOL* result) = 0;
    virtual HRESULT Export(IStream* stream, VARIANT_BOOL* result) = 0;
};
DECLARE_UUID(IDtmImportExport, "036D148E-387B-11D4-86E1-00E0987270B9");

// Single values of the device. The answers come through IDtmSingleDeviceDataAccessEvents.
// Implemented by the DTM, called by the frame.
struct IDtmSingleDeviceDataAccess : IDispatch {
    virtual HRESULT CancelRequest(BSTR invokeId, VARIANT_BOOL* result) = 0;
    virtual HRESULT ItemListRequest(BSTR invokeId) = 0;
    virtual HRESULT ReadRequest(BSTR invokeId, BSTR itemSelection) = 0;
    virtual HRESULT WriteRequest(BSTR invokeId, BSTR itemList) = 0;
};
DECLARE_UUID(IDtmSingleDeviceDataAccess, "D67240E4-664B-44B0-B692-A1D1ED3FB8F8");

// Single values of the data set, answered at once.
// Implemented by the DTM, called by the frame.
struct IDtmSingleInstanceDataAccess : IDispatch {
    virtual HRESULT GetItemList(BSTR* itemInformation) = 0;
    virtual HRESULT Read(BSTR itemSelection, BSTR* itemList) = 0;
    virtual HRESULT Write(BSTR itemList, BSTR* results) = 0;
};
DECLARE_UUID(IDtmSingleInstanceDataAccess, "84F9A19A-7E38-40B5-A311-60B14F30C258");
