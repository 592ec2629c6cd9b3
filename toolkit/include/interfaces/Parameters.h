#pragma once

// The parameters of the DTM object or of a process channel. The rules of Dtm.h hold here too.
//
// A parameter is named by a VARIANT with its id (VT_UI4) or its text id (VT_BSTR). Unless said otherwise,
// "value" is the stored value of the data set; the display value is what pages show and the device answered.

#include "platform/com/unknown.h"

struct ParInfo;

// Implemented by the DTM object and each process channel, called by everybody. The methods from slot 25 on
// take plain C++ arguments and are called on the object's own thread only.
struct IqoFdtParameterHandler4 : IDispatch {
    // Slots 7 to 16. Read and Write start a device request; its answer arrives through OnDevParResponse.
    virtual HRESULT ReadDeviceParameter(VARIANT id, VARIANT_BOOL* success) = 0;
    virtual HRESULT WriteDeviceParameter(VARIANT id, VARIANT value, VARIANT_BOOL* success) = 0;
    virtual HRESULT GetParameterInfo(VARIANT id, VARIANT* value, BSTR* name, VARTYPE* type, VARIANT* minimum,
                                     VARIANT* maximum, VARIANT* defaultValue, VARIANT* status) = 0;
    virtual HRESULT OnDevParResponse(VARIANT_BOOL success, VARIANT id, VARIANT value, BSTR error) = 0;
    virtual HRESULT GetParamAddress(VARIANT id, VARIANT* address) = 0;
    virtual HRESULT PutParameterInfo(VARIANT id, VARIANT* value, VARIANT* status) = 0;  // null: unchanged
    virtual HRESULT GetParameterValue(VARIANT id, VARIANT* value) = 0;
    virtual HRESULT SetParameterValue(VARIANT id, VARIANT value) = 0;  // checked, with all that follows
    virtual HRESULT PutParameterAddress(VARIANT id, VARIANT address) = 0;
    virtual HRESULT GetParameterMode(VARIANT id, VARIANT* mode) = 0;  // VT_UI4: 0 internal, 1 of the device

    // Slots 17 to 19: storage.
    virtual HRESULT InitNewParameterHandler(VARIANT_BOOL* done) = 0;
    virtual HRESULT LoadParameterHandler(IUnknown* stream, VARIANT_BOOL* done) = 0;
    virtual HRESULT SaveParameterHandler(IUnknown* stream, VARIANT_BOOL* done) = 0;

    // Slots 20 to 24. The last two return when the device has answered.
    virtual HRESULT UploadDeviceParameter(BSTR request, VARIANT_BOOL* success) = 0;
    virtual HRESULT DownloadDeviceParameter(BSTR request, VARIANT_BOOL* success) = 0;
    virtual HRESULT CancelRequestDeviceParameter(VARIANT_BOOL* done) = 0;
    virtual HRESULT BlockingReadDeviceParameter(VARIANT id, VARIANT_BOOL* success) = 0;
    virtual HRESULT BlockingWriteDeviceParameter(VARIANT id, VARIANT value, VARIANT_BOOL* success) = 0;

    virtual HRESULT Unused25() { return E_NOTIMPL; }

    // Slots 26 to 33. Null pointers: not wanted, or unchanged.
    virtual HRESULT GetParameterInfoById(ULONG id, VARIANT* value, BSTR* name, VARTYPE* type,
                                         VARIANT* minimum, VARIANT* maximum, VARIANT* defaultValue,
                                         DWORD* status) = 0;
    virtual HRESULT PutParameterInfoById(ULONG id, const VARIANT* value, const DWORD* status) = 0;
    virtual HRESULT GetParameterCount(LONG* count) = 0;
    virtual HRESULT GetParameterIdByIndex(LONG index, ULONG* id) = 0;
    virtual HRESULT FormatParameterValue(VARIANT id, VARIANT value, BSTR* text) = 0;  // escaped for XML
    // `which`: bit 0 reads the "update(" list from the device, bit 1 runs the "relation(" list.
    virtual HRESULT PerformGeneralRelationActions(ULONG id, DWORD which, DWORD evaluationMode) = 0;
    virtual HRESULT PerformUpdateRelationActions(ULONG id, BSTR expression) = 0;
    virtual HRESULT PutParameterStatus(ULONG id, DWORD status) = 0;

    // Slots 34 to 44: what a relation makes of its target, for the device class to override. Evaluation mode
    // bit 0 asks for the stored value, bit 1 for the display value.
    virtual bool RelCheckValidity_Wrapper(ULONG sourceId, ULONG targetId, DWORD mode, BOOL* handled) = 0;
    virtual BYTE RelCheckHandling_Wrapper(ULONG sourceId, ULONG targetId, DWORD mode, BOOL* handled) = 0;
    virtual HRESULT RelCheckEnumeration_Wrapper(ULONG sourceId, ULONG targetId, DWORD mode,
                                                VARIANT* list) = 0;
    virtual HRESULT RelCheckValue_Wrapper(ULONG sourceId, ULONG targetId, DWORD mode, VARIANT* value) = 0;
    virtual HRESULT RelCheckDefaultValue_Wrapper(ULONG sourceId, ULONG targetId, DWORD mode,
                                                 VARIANT* value) = 0;
    virtual HRESULT RelCheckMaxValue_Wrapper(ULONG sourceId, ULONG targetId, DWORD mode, VARIANT* value) = 0;
    virtual HRESULT RelCheckMinValue_Wrapper(ULONG sourceId, ULONG targetId, DWORD mode, VARIANT* value) = 0;
    virtual HRESULT RelCheckUnitString_Wrapper(ULONG sourceId, ULONG targetId, DWORD mode, BSTR* text) = 0;
    virtual HRESULT RelCheckUnitScaling_Wrapper(ULONG sourceId, ULONG targetId, DWORD mode,
                                                VARIANT* value) = 0;
    virtual HRESULT RelCheckOffset_Wrapper(ULONG sourceId, ULONG targetId, DWORD mode, VARIANT* value) = 0;
    virtual HRESULT RelCheckMultiplier_Wrapper(ULONG sourceId, ULONG targetId, DWORD mode,
                                               VARIANT* value) = 0;

    // Slots 45 to 47: pairs of parameters, found from either side.
    virtual HRESULT AddParamRefPair(VARIANT a, VARIANT b) = 0;
    virtual HRESULT RemoveParamRefPair(VARIANT a) = 0;
    virtual HRESULT GetRefParam(VARIANT a, VARIANT* partner) = 0;

    // Slots 48 to 60: the collection itself, without check or notice. The flags select the attributes.
    virtual HRESULT SetParamValue(ULONG id, VARIANT value) = 0;
    virtual HRESULT GetParamValue(ULONG id, VARIANT* value) = 0;
    virtual HRESULT SetParamAttributes(ULONG id, DWORD flags, const ParInfo& info) = 0;
    virtual HRESULT GetParamAttributes(ULONG id, DWORD flags, ParInfo* info) = 0;
    virtual HRESULT AddParameter(const ParInfo& info) = 0;
    virtual HRESULT DeleteParameter(ULONG id) = 0;
    virtual HRESULT Clear() = 0;
    virtual HRESULT Count(LONG* count) = 0;
    virtual HRESULT GetItemById(ULONG id, ParInfo* info) = 0;
    virtual HRESULT Item(LONG index, ParInfo* info) = 0;
    virtual HRESULT GetParamCallback(ULONG id, DWORD kind, IqoFdtParameterHandler4* handler) = 0;
    virtual LONG GetIndexById(ULONG id) = 0;  // -1 when absent
    virtual bool Exists(ULONG id) = 0;
};
DECLARE_UUID(IqoFdtParameterHandler4, "DB1358ED-5FAF-4F19-8373-65D28CC8B9B4");

// Single attributes by flag (VT_UI4), or private properties by name (VT_BSTR).
// Implemented beside IqoFdtParameterHandler4, called by everybody, also by other DTMs that compare.
struct IqoFdtParameterInfo : IDispatch {
    virtual HRESULT GetParameterCount(VARIANT* count) = 0;
    virtual HRESULT GetParameterIdByIndex(VARIANT index, VARIANT* id) = 0;
    virtual HRESULT GetParameterAttribute(VARIANT id, VARIANT attribute, VARIANT* value) = 0;
    virtual HRESULT PutParameterAttribute(VARIANT id, VARIANT attribute, VARIANT value) = 0;
};
DECLARE_UUID(IqoFdtParameterInfo, "CE6184E6-3487-4976-8772-6CA65AEC8AE7");

// Implemented beside IqoFdtParameterHandler4, called by pages and the object's parts.
struct IqoFdtParameterValidation : IDispatch {
    virtual HRESULT ValidateParameter(VARIANT id, VARIANT value, DWORD* status) = 0;  // stores nothing
    virtual HRESULT SetValidateParameter(VARIANT id, VARIANT value, VARIANT_BOOL* success) = 0;
};
DECLARE_UUID(IqoFdtParameterValidation, "FB98A7A0-9CCD-11D8-918F-00105AD83182");

// Implemented beside IqoFdtParameterHandler4, called by the channel container.
struct IqoFdtParametersImportExport : IDispatch {
    virtual HRESULT PutParamValuesToXML(BSTR* document) = 0;
    virtual HRESULT GetParamValuesFromXML(BSTR document) = 0;
};
DECLARE_UUID(IqoFdtParametersImportExport, "41A61DEC-F2B4-4C75-95E9-01D277E7C9FB");

// Transfers of whole lists. A cancelled one returns E_ABORT.
// Implemented by the DTM object, called by the DTM thread.
struct IqoFdtOnlineParameter : IDispatch {
    virtual HRESULT DoReadParamListFromDevice(BSTR request, BSTR invokeId, VARIANT_BOOL* success) = 0;
    virtual HRESULT DoWriteParamListToDevice(BSTR request, BSTR invokeId, VARIANT_BOOL* success) = 0;
    virtual HRESULT CancelParamListTransfer(BSTR invokeId, VARIANT_BOOL* cancelled) = 0;
};
DECLARE_UUID(IqoFdtOnlineParameter, "7EBE92A7-A44C-47FC-AB93-957C56A64508");

// Implemented by the DTM object, called by its parts.
struct IqoFdtOnlineParameter2 : IqoFdtOnlineParameter {
    virtual HRESULT ProcessParamIdList(VARIANT listName, BSTR invokeId, LONG mode, VARIANT_BOOL* success) = 0;
    virtual HRESULT ProcessWriteParamIdList(VARIANT listName, BSTR invokeId, LONG mode,
                                            VARIANT_BOOL* success) = 0;
};
DECLARE_UUID(IqoFdtOnlineParameter2, "05E194CC-8829-4C7E-9DAB-9FBF94060F9A");

// Named lists of parameter ids. S_FALSE for a list that is not there. Members, keys and values are
// VT_ARRAY|VT_VARIANT; a list without members answers VT_EMPTY.
// Implemented by the DTM object, called by its parts and the connections.
struct IqoFDTParamList : IDispatch {
    virtual HRESULT CreateList(VARIANT id, VARIANT parentId, VARIANT keys, VARIANT values,
                               VARIANT_BOOL* created) = 0;
    virtual HRESULT DeleteList(VARIANT id, VARIANT_BOOL* deleted) = 0;  // and its children
    virtual HRESULT ListExists(VARIANT id, VARIANT_BOOL* exists, VARIANT_BOOL* done) = 0;
    virtual HRESULT GetLists(VARIANT parentId, VARIANT* ids, VARIANT_BOOL* done) = 0;
    virtual HRESULT AddToList(VARIANT id, VARIANT members, VARIANT_BOOL* done) = 0;
    virtual HRESULT RemoveFromList(VARIANT id, VARIANT members, VARIANT_BOOL* removed) = 0;
    virtual HRESULT GetListMembers(VARIANT id, VARIANT* members, VARIANT_BOOL* done) = 0;
    virtual HRESULT SetListAttributes(VARIANT id, VARIANT keys, VARIANT values, VARIANT_BOOL* done) = 0;
    virtual HRESULT GetListAttributes(VARIANT id, VARIANT keys, VARIANT* values, VARIANT_BOOL* done) = 0;
    virtual HRESULT Unused16() { return E_NOTIMPL; }
};
DECLARE_UUID(IqoFDTParamList, "684766E4-6DBE-45D4-ABD6-74C4DFD05B26");
