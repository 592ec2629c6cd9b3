#pragma once

// The DTM object as its own parts see it: state, services towards the frame, data set, documents.
//
// All interfaces in this folder are called on the frame's thread. The DTM's other threads hold proxies,
// which carry the methods that marshalling.cpp lists. Positions in the tables are part of the contract:
// add nothing in between.

#include <span>

#include "platform/com/persist.h"
#include "platform/xml/dom.h"
#include "toolkit/texts/TextOrResource.h"
#include "toolkit/values/qoFDT_Records.h"

struct IFdtContainer;
struct ParInfo;

// Values of the life cycle, in the order of IqoFdtBaseDTM::GetDTMState.
enum DtmState : LONG {
    dsNOTHING = 0,
    dsUP = 1,
    dsDESTROYED = 2,
    dsZOMBIE = 3,
    dsNEWCREATED = 4,
    dsEXISTINGCREATED = 5,
    dsNEWENABLED = 6,
    dsRUNNING = 7,
    dsCONFIGURED = 8,
    dsCOMMUNICATIONSET = 9,
    dsGOINGONLINE = 10,
    dsGOINGOFFLINE = 11,
    dsONLINE = 12,
};

// Implemented by the DTM object, called by its parts, pages, connections, channels and threads. Methods that
// do not return an HRESULT, and those with references or C++ types, have no proxy.
struct IqoFdtBaseDTM : IDispatch {
    // Slots 7 to 11: state and identity.
    virtual HRESULT UpdateDTMState(LONG state) = 0;  // with all that a state change entails
    virtual HRESULT GetDTMState(LONG* state) = 0;
    virtual HRESULT Broadcast(VARIANT id, VARIANT data) = 0;  // to all channels and open pages
    virtual HRESULT GetCurLanguageId(LCID* languageId) = 0;
    virtual HRESULT GetSystemTag(BSTR* systemTag) = 0;

    // Slots 12 to 14: completes the information document; what the device class knows better.
    virtual HRESULT VerifySupportedLanguages(BSTR information, BSTR* completed) = 0;
    virtual HRESULT InternalGetDeviceStatus(LONG* status) = 0;  // 0 ok, 1 warning, 2 error, 3 invalid
    virtual HRESULT DtmDiagnosisVerify(VARIANT_BOOL* valid) = 0;

    // Slots 15 to 23: towards the frame, and the life cycle's steps.
    virtual HRESULT FlushDeferredErrorMessages() = 0;
    // Mode -1 shows the display, 0 ends it. One that shows is dropped while another is on its way.
    virtual HRESULT SendProgress(BSTR text, SHORT percent, SHORT mode) = 0;
    // What a client wants to be read again and again; replaces its last list, an empty one ends it.
    virtual HRESULT SetParameterUpdateList(BSTR clientId, std::span<const SParamUpdateInfo> entries) = 0;
    virtual HRESULT SetValueById(DWORD paramId, VARIANT value) = 0;
    virtual HRESULT GetDeviceTypes(BSTR information, BSTR* completed) = 0;  // may leave `completed` null
    virtual HRESULT EnvPart1(BSTR systemTag, IFdtContainer* container) = 0;
    virtual HRESULT EnvPart2(IFdtContainer* container) = 0;
    virtual HRESULT GetString(TextOrResource source, BSTR* text) = 0;
    virtual HRESULT SendStateTransition(LONG newState, LONG oldState) = 0;

    // Slots 24 to 39: what the events of IqoFdtDtmEvents ask for, with their data as it came.
    virtual HRESULT SendDataSetState(VARIANT clientId) = 0;  // and reads the client's update list
    virtual HRESULT UpdateParameterSubscription(VARIANT clientId, LONG kind) = 0;  // 2 ends it, else reads it
    virtual HRESULT ReportErrorText(VARIANT text) = 0;
    virtual HRESULT PostApplicationClosed(VARIANT invokeId) = 0;
    virtual HRESULT PostChannelFunctionChanged(VARIANT text) = 0;
    virtual HRESULT SendProgressRecord(VARIANT record) = 0;  // a packed SProgressEvent
    virtual HRESULT SendProgressArray(VARIANT array) = 0;    // VT_I2 percent, VT_BSTR text, VT_BOOL mode
    virtual HRESULT RequestUpload(VARIANT invokeId) = 0;
    virtual HRESULT RequestDownload(VARIANT invokeId) = 0;
    virtual HRESULT ApplyParameterArray(VARIANT pair) = 0;  // VT_BSTR text, any value
    virtual HRESULT EnableAuditTrailTransaction(VARIANT open) = 0;
    virtual HRESULT SetUploadCancel(VARIANT cancelled) = 0;
    virtual HRESULT UploadParameterList(VARIANT invokeId) = 0;  // the data set's upload list
    virtual HRESULT SendLockState() = 0;
    virtual bool HasProtocolAddress(const ParInfo& parameter, BSTR protocolId) = 0;
    virtual HRESULT SetDelaySave(VARIANT delay) = 0;

    // Slots 40 to 42: the frame's lock on the data set. Each lock with `count` needs its unlock; S_OK does
    // not mean locked.
    virtual HRESULT LockDataSet(LONG count) = 0;
    virtual HRESULT UnlockDataSet() = 0;
    virtual HRESULT ReleaseDataSet() = 0;

    // Slot 43: an error message to the frame, formatted as FormatText does. Texts from outside are
    // arguments, never the format.
    virtual void ReportError(const char* format, ...) = 0;

    // Slots 44 to 51.
    virtual bool CheckActiveConnections() = 0;  // whether communication may end; may ask the user
    virtual HRESULT OnStateReached(LONG event) = 0;
    virtual HRESULT InitNewDeviceData(VARIANT_BOOL* done) = 0;
    virtual HRESULT LoadDeviceData(IStream* stream, VARIANT_BOOL* done) = 0;
    virtual HRESULT SaveDeviceData(IStream* stream, VARIANT_BOOL* done) = 0;
    virtual HRESULT TranslateBaseDtmMessage(LONG messageId, BSTR* text) = 0;
    virtual LCID GetDefaultLanguageId() = 0;
    virtual HRESULT WriteAuditTrail(const char* display, const char* descriptor) = 0;

    // Slots 52 to 58: elements of exported variables, and the format version of the data set.
    virtual HRESULT AddDtmVariable(IXMLDOMDocument2* document, IXMLDOMNode* parent,
                                   const ParInfo& parameter) = 0;
    virtual HRESULT AddDtmValue(IXMLDOMDocument2* document, IXMLDOMNode* variable,
                                const ParInfo& parameter) = 0;
    virtual HRESULT AddDtmDisplay(IXMLDOMDocument2* document, IXMLDOMNode* value,
                                  const ParInfo& parameter) = 0;
    virtual HRESULT GetFormatVersionString(BSTR* text) = 0;
    virtual HRESULT AnalyzeFormatVersionString(BSTR text, DWORD* format, DWORD* dataVersion) = 0;
    virtual HRESULT GetDataFormatVersion(DWORD* dataVersion) = 0;
    virtual HRESULT Unused58() { return S_OK; }

    // Slots 59 to 65.
    virtual HRESULT FireSetDTMState() = 0;  // tells the open pages
    // Compares the device with the data set; `error` gets an element when the device did not answer.
    virtual HRESULT CompareParListParameters(BSTR* error, VARIANT_BOOL* equal) = 0;
    virtual HRESULT CheckConfigVariables(VARIANT listId, BSTR* error, VARIANT_BOOL* equal) = 0;
    // With its child lists. An empty target name: the source's with "_COPY". Parent: of the copy.
    virtual HRESULT CopyParameterList(VARIANT sourceName, VARIANT parentName, VARIANT targetName) = 0;
    virtual HRESULT ReInitDevTypeParamCollection(LONG deviceTypeIndex) = 0;
    virtual HRESULT InitializeDeviceType(BOOL fromStoredData) = 0;
    virtual HRESULT ReleaseChannelsAndDevice() = 0;

    // Slots 66 to 69: reactions to a state change; 69 runs before the new state is stored, the others after.
    virtual HRESULT UpdateOnlineStableEvent(LONG oldState, LONG newState) = 0;
    virtual HRESULT PostStateReached(LONG oldState, LONG newState) = 0;
    virtual HRESULT ReportOnlineState(LONG oldState, LONG newState) = 0;
    virtual HRESULT UpdateRefreshTimer(LONG oldState, LONG newState) = 0;

    // Slots 70 to 80: device types, channels, documents.
    virtual bool IsOwnDeviceType(IXMLDOMNode* deviceType) = 0;
    virtual LONG GetDeviceTypeIndex(BSTR deviceType) = 0;
    virtual HRESULT GetDeviceTypeText(BSTR* deviceType) = 0;
    virtual HRESULT InitializeChannels() = 0;
    virtual HRESULT UnInitializeChannels() = 0;
    virtual HRESULT GetIdentTemplatePathByNodeId(IXMLDOMNode* deviceType, BSTR protocolId, BSTR* path) = 0;
    virtual HRESULT GetIdentTemplatePathByName(IXMLDOMNode* deviceType, BSTR protocolId, BSTR* path) = 0;
    virtual HRESULT GetNodeXml(IXMLDOMNode* document, BSTR path, BSTR* xml) = 0;
    virtual HRESULT OnDeviceTypeInitialized() = 0;
    virtual HRESULT OnDeviceReleased() = 0;
    virtual HRESULT ApplyParameterDocument(IXMLDOMNode* document) = 0;
};
DECLARE_UUID(IqoFdtBaseDTM, "5BB187F0-E852-452E-B82D-2A98B6549F78");

// Events to the DTM: a code and data that depends on it. S_FALSE for a code that nobody handles.
// Implemented by the DTM object, called by pages, connections, channels and the DTM's threads.
struct IqoFdtDtmEvents : IDispatch {
    virtual HRESULT OnDtmEvent(VARIANT code, VARIANT data) = 0;
};
DECLARE_UUID(IqoFdtDtmEvents, "99A15750-EED8-4B97-B8CE-AC4E2DD0CF3B");

// The data set's storage: state 0 saved, 1 changed since.
// Implemented by the DTM object, called by its parts.
struct IqoFdtStorageState : IDispatch {
    virtual HRESULT SetStorageState(LONG state) = 0;
    virtual HRESULT GetStorageState(LONG* state) = 0;
    virtual HRESULT LoadFromStream(IStream* stream) = 0;
    virtual HRESULT SaveToStream(IStream* stream) = 0;
    virtual HRESULT LoadFromPropertyBag(IPropertyBag* bag, IErrorLog* errors) = 0;
    virtual HRESULT SaveToPropertyBag(IPropertyBag* bag) = 0;
};
DECLARE_UUID(IqoFdtStorageState, "EE506FD1-EE5F-435A-8DC9-0080F56DB1E7");

// Documents and pictures of a device type, as elements for the information document; null when none.
// Implemented by the DTM object, called by its parts.
struct IqoFdtExtDocument : IDispatch {
    virtual HRESULT GetDocuments(BSTR* elements, BSTR deviceTypeId) = 0;
    virtual HRESULT GetDeviceBitmaps(BSTR* elements, BSTR deviceTypeId) = 0;
    virtual HRESULT GetDeviceIcons(BSTR* elements, BSTR deviceTypeId) = 0;
};
DECLARE_UUID(IqoFdtExtDocument, "2D40B384-E622-4C40-B199-1A3D4BCD04D9");

// Does the work of IDtmSingleDeviceDataAccess. Requests are packed SqoFDT_InstanceDataRequest records.
// Implemented by the DTM object, called by the DTM thread.
struct IqoSdaHandler : IDispatch {
    virtual HRESULT ProcessItemListRequest(BSTR invokeId) = 0;
    virtual HRESULT ProcessReadRequest(VARIANT request) = 0;
    virtual HRESULT ProcessWriteRequest(VARIANT request) = 0;
    virtual HRESULT ProcessCancelRequest(BSTR invokeId) = 0;
};
DECLARE_UUID(IqoSdaHandler, "F5854484-E139-40E8-9DF1-803AC6D38793");

// Plain texts in, escaped on the way. Events are passed on while a transaction is open.
// Implemented by the DTM object, called by its parts.
struct IqoFdtAuditTrail : IDispatch {
    virtual HRESULT EnableTransaction(VARIANT_BOOL open, VARIANT_BOOL* done) = 0;
    virtual HRESULT AddEvent(BSTR document) = 0;
    virtual HRESULT AddDeviceStatusEvent(BSTR descriptor, VARIANT statusFlag, VARIANT statusIndex,
                                         BSTR statusName, BSTR statusDescriptor) = 0;
    virtual HRESULT AddFunctionEvent(BSTR descriptor, BSTR display) = 0;
    virtual HRESULT AddVariableEvent(BSTR descriptor, BSTR name, BSTR oldDisplay, BSTR newDisplay) = 0;
};
DECLARE_UUID(IqoFdtAuditTrail, "A8ECFA50-91E0-11D8-9180-00105AD83182");

// Who needs the device online says so, and the DTM goes offline a while after the last has let go. The count
// is parameter 10. Each change is one call, so that none is lost between reading and writing it.
// Implemented by the DTM object, called by its parts, its threads and pages. Each hold needs its release.
struct IDtmOnlineHold : IDispatch {
    virtual HRESULT HoldOnline() = 0;
    virtual HRESULT ReleaseOnline() = 0;
};
DECLARE_UUID(IDtmOnlineHold, "9499A1A9-F42A-4A18-8216-AB91F2ED7820");

// Parts of the frame's documents that a device class writes and reads itself. Optional: most have none.
// Implemented by the DTM object, called by its parts.
struct IDtmDocumentParts : IDispatch {
    virtual HRESULT Unused7() { return E_NOTIMPL; }
    virtual HRESULT SetImportedText(BSTR text) = 0;
    virtual HRESULT GetDocumentParts(BSTR* channelPart, BSTR* protocolPart) = 0;
};
DECLARE_UUID(IDtmDocumentParts, "35EEB492-A12D-458E-9821-E4FAC87CD347");
