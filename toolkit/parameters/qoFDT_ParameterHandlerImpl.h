#pragma once

// The parameters of a DTM object or process channel, served to everybody: reading and writing, checks,
// relations between parameters, notices to the open pages, storage.
//
// A change of a stored value runs in this order: audit entry, before-set action, value, data-set state,
// after-set action, notice to the pages, change mark, relations. Any of these may change other parameters,
// read from the device and so let everything else in; the handler keeps no record across a call out.
//
// The object fills the collection with AddDefinitions when it is constructed. A process channel uses this
// class as it is; the DTM object derives from CqoFDT_OnlineParameterImpl, which adds the transfers of whole
// lists.

#include <span>

#include "toolkit/include/PageMessages.h"
#include "toolkit/include/interfaces/Communication.h"
#include "toolkit/include/interfaces/Parameters.h"
#include "toolkit/parameters/MemberReferences.h"
#include "toolkit/parameters/ParamDictionary.h"
#include "toolkit/parameters/ParameterOwner.h"

enum DataSetState : USHORT {
    DATASET_DEFAULT = 0,
    DATASET_VALID_MODIFIED = 1,
    DATASET_INVALID_MODIFIED = 2,
    DATASET_ALL_LOADED = 3,
};

// Which values a relation looks at, and which the pages are told of.
enum EvaluationMode : DWORD {
    EVALUATE_STORED = 1,
    EVALUATE_DISPLAY = 2,
};

// An action for the members of a parameter list.
using ConditionalAction = HRESULT (*)(IqoFdtParameterHandler4* handler, IqoFdtCommunicationClient4* client,
                                      VARIANT id, void* context);
struct SVariantQuad {
    DWORD operations = 0;  // CONDITION_ bits: both masks must share one with the action's code
    CComVariant list;      // a list below CqoFDT_ParameterHandlerImpl::m_vConditionalLists
    DWORD moments = 0;
    ConditionalAction action = nullptr;
};
enum ConditionBits : DWORD {
    CONDITION_READ = 0x1,
    CONDITION_WRITE = 0x2,
    CONDITION_SET = 0x4,
    CONDITION_BEFORE = 0x10,
    CONDITION_AFTER = 0x20,
    CONDITION_TRANSACTION = 0x40,
};

class CqoFDT_ParameterHandlerImpl : public virtual ParameterOwner,
                                    public virtual ParameterDocuments,
                                    public IDispatchImpl<IqoFdtParameterHandler4>,
                                    public IDispatchImpl<IqoFdtParameterInfo>,
                                    public IDispatchImpl<IqoFdtParameterValidation>,
                                    public IDispatchImpl<IqoFdtParametersImportExport> {
public:
    BEGIN_COM_MAP(CqoFDT_ParameterHandlerImpl)
    COM_INTERFACE_ENTRY(IqoFdtParameterHandler4)
    COM_INTERFACE_ENTRY(IqoFdtParameterInfo)
    COM_INTERFACE_ENTRY(IqoFdtParameterValidation)
    COM_INTERFACE_ENTRY(IqoFdtParametersImportExport)
    END_COM_MAP()

    CqoFDT_ParameterHandlerImpl() = default;
    CqoFDT_ParameterHandlerImpl(const CqoFDT_ParameterHandlerImpl&) = delete;

    // Parts that transfer many parameters count here for the time of their work (ScopedCount).
    int m_deviceReadsOff = 0;  // relations read nothing from the device
    int m_relationsOff = 0;
    int m_takesNews = 0;               // of another DTM of the device: what changes is stored already
    bool m_transferCancelled = false;  // by the user; no progress is shown any more

    // Filled by a device class that needs them.
    MemberReferences m_memberReferences{*this};
    std::vector<SVariantQuad> m_conditionalActions;
    CComVariant m_vConditionalLists;  // the parent of their lists; VT_EMPTY: the top

    // --- The collection ---

    // For reading in place: valid until the next call out.
    const CParamCollection& Parameters() const { return m_parameters; }
    // Adds the parameters that are not there yet, and reports what is wrong with the definitions.
    void AddDefinitions(const ParamDictionary& dictionary);
    HRESULT CopyParamCollection(const CParamCollection* source);
    // Replaces the records that both have.
    HRESULT CopyValuesFrom(const CParamCollection* source);

    // The id behind a VARIANT: of a text the parameter with this text id, else the number that it holds.
    HRESULT ResolveId(const VARIANT& id, DWORD* number);
    // The other form: the number of a text id, the text id of a number. VT_EMPTY when there is none.
    HRESULT GetParIDFromVariant(const VARIANT& id, VARIANT* other);

    // --- Changes ---

    // How values are set, from the interface and by relations (userChange 1) and from documents (0). The
    // device class reacts to changes here, after calling SetParameterValueChecked.
    virtual HRESULT OnParameterChanged(DWORD id, const VARIANT& value, DWORD userChange) {
        return SetParameterValueChecked(id, value, userChange);
    }
    // The conversion to the data type and the relations decide the result.
    HRESULT SetParameterValueChecked(DWORD id, const VARIANT& value, DWORD userChange);
    HRESULT SetDisplayValue(DWORD id, const VARIANT& value);
    // A new connection: whatever is shown may have changed in the device (PA_CURRENT).
    void ForgetWhatIsCurrent();
    // Checks the value again and takes these bits of the result into the status.
    HRESULT SetParameterStatus(DWORD id, DWORD bits);
    HRESULT SetDataSetState(USHORT state);
    USHORT GetDataSetState() const { return m_dataSetState; }

    // Runs what belongs to this moment of a parameter: member references, the record's action, actions of
    // lists. Kinds 1 to 6 are those of ParamActionKind, 7 and 8 stand before and after a transaction.
    HRESULT RunParamAction(DWORD id, DWORD kind);

    // --- Notices; S_OK without open pages ---

    HRESULT SendActiveXMessage(DWORD message, const VARIANT& data);
    HRESULT SendActiveXParamMessage(DWORD message, const VARIANT& id, const VARIANT& value);
    // For the parameter and those paired with it.
    HRESULT UpdateValueAndNotify(DWORD message, DWORD id, const VARIANT& value);
    HRESULT PutAttributeAndNotify(DWORD id, const VARIANT& value, DWORD evaluationMode);

    // Reports every five percent; done = 0 ends the display. ResetProgress starts a new transfer.
    void ShowProgressPercentValue(LONG done, LONG total, BSTR text);
    // The device did not tell the value: it is nobody's until it is set.
    void MarkNotTold(DWORD id);
    void ResetProgress() { m_nextPercent = 0; }

    // --- Relations ---

    // Collects relations between true and false, each kind and target once, and runs them at the outermost
    // false.
    HRESULT SetDelayRelCheck(bool delay);
    HRESULT RelationCheckForAllParams(DWORD evaluationMode);
    // Runs the "relation(" list of the text. once: what ran since the last RelationCheckForAllParams is left
    // out.
    HRESULT PerformRelationActions(DWORD sourceId, std::u16string_view text, bool once, DWORD evaluationMode);

    // --- IqoFdtParameterHandler4 ---

    HRESULT ReadDeviceParameter(VARIANT id, VARIANT_BOOL* success) override;
    HRESULT WriteDeviceParameter(VARIANT id, VARIANT value, VARIANT_BOOL* success) override;
    HRESULT GetParameterInfo(VARIANT id, VARIANT* value, BSTR* name, VARTYPE* type, VARIANT* minimum,
                             VARIANT* maximum, VARIANT* defaultValue, VARIANT* status) override;
    HRESULT OnDevParResponse(VARIANT_BOOL success, VARIANT id, VARIANT value, BSTR error) override;
    HRESULT GetParamAddress(VARIANT id, VARIANT* address) override;
    HRESULT PutParameterInfo(VARIANT id, VARIANT* value, VARIANT* status) override;
    HRESULT GetParameterValue(VARIANT id, VARIANT* value) override;
    HRESULT SetParameterValue(VARIANT id, VARIANT value) override;
    HRESULT PutParameterAddress(VARIANT id, VARIANT address) override;
    HRESULT GetParameterMode(VARIANT id, VARIANT* mode) override;
    HRESULT InitNewParameterHandler(VARIANT_BOOL* done) override;
    HRESULT LoadParameterHandler(IUnknown* stream, VARIANT_BOOL* done) override;
    HRESULT SaveParameterHandler(IUnknown* stream, VARIANT_BOOL* done) override;
    HRESULT UploadDeviceParameter(BSTR request, VARIANT_BOOL* success) override;
    HRESULT DownloadDeviceParameter(BSTR request, VARIANT_BOOL* success) override;
    HRESULT CancelRequestDeviceParameter(VARIANT_BOOL* done) override;
    HRESULT BlockingReadDeviceParameter(VARIANT id, VARIANT_BOOL* success) override;
    HRESULT BlockingWriteDeviceParameter(VARIANT id, VARIANT value, VARIANT_BOOL* success) override;
    HRESULT GetParameterInfoById(ULONG id, VARIANT* value, BSTR* name, VARTYPE* type, VARIANT* minimum,
                                 VARIANT* maximum, VARIANT* defaultValue, DWORD* status) override;
    HRESULT PutParameterInfoById(ULONG id, const VARIANT* value, const DWORD* status) override;
    HRESULT GetParameterCount(LONG* count) override;
    HRESULT GetParameterIdByIndex(LONG index, ULONG* id) override;
    HRESULT FormatParameterValue(VARIANT id, VARIANT value, BSTR* text) override;
    HRESULT PerformGeneralRelationActions(ULONG id, DWORD which, DWORD evaluationMode) override;
    HRESULT PerformUpdateRelationActions(ULONG id, BSTR expression) override;
    HRESULT PutParameterStatus(ULONG id, DWORD status) override;

    bool RelCheckValidity_Wrapper(ULONG sourceId, ULONG targetId, DWORD mode, BOOL* handled) override;
    BYTE RelCheckHandling_Wrapper(ULONG sourceId, ULONG targetId, DWORD mode, BOOL* handled) override;
    HRESULT RelCheckEnumeration_Wrapper(ULONG sourceId, ULONG targetId, DWORD mode, VARIANT* list) override;
    HRESULT RelCheckValue_Wrapper(ULONG sourceId, ULONG targetId, DWORD mode, VARIANT* value) override;
    HRESULT RelCheckDefaultValue_Wrapper(ULONG sourceId, ULONG targetId, DWORD mode, VARIANT* value) override;
    HRESULT RelCheckMaxValue_Wrapper(ULONG sourceId, ULONG targetId, DWORD mode, VARIANT* value) override;
    HRESULT RelCheckMinValue_Wrapper(ULONG sourceId, ULONG targetId, DWORD mode, VARIANT* value) override;
    HRESULT RelCheckUnitString_Wrapper(ULONG sourceId, ULONG targetId, DWORD mode, BSTR* text) override;
    HRESULT RelCheckUnitScaling_Wrapper(ULONG sourceId, ULONG targetId, DWORD mode, VARIANT* value) override;
    HRESULT RelCheckOffset_Wrapper(ULONG sourceId, ULONG targetId, DWORD mode, VARIANT* value) override;
    HRESULT RelCheckMultiplier_Wrapper(ULONG sourceId, ULONG targetId, DWORD mode, VARIANT* value) override;

    HRESULT AddParamRefPair(VARIANT a, VARIANT b) override;
    HRESULT RemoveParamRefPair(VARIANT a) override;
    HRESULT GetRefParam(VARIANT a, VARIANT* partner) override;

    HRESULT SetParamValue(ULONG id, VARIANT value) override;
    HRESULT GetParamValue(ULONG id, VARIANT* value) override;
    HRESULT SetParamAttributes(ULONG id, DWORD flags, const ParInfo& info) override;
    HRESULT GetParamAttributes(ULONG id, DWORD flags, ParInfo* info) override;
    HRESULT AddParameter(const ParInfo& info) override;
    HRESULT DeleteParameter(ULONG id) override;
    HRESULT Clear() override;
    HRESULT Count(LONG* count) override;
    HRESULT GetItemById(ULONG id, ParInfo* info) override;
    HRESULT Item(LONG index, ParInfo* info) override;
    HRESULT GetParamCallback(ULONG id, DWORD kind, IqoFdtParameterHandler4* handler) override;
    LONG GetIndexById(ULONG id) override;
    bool Exists(ULONG id) override;

    // --- IqoFdtParameterInfo ---

    HRESULT GetParameterCount(VARIANT* count) override;
    HRESULT GetParameterIdByIndex(VARIANT index, VARIANT* id) override;
    HRESULT GetParameterAttribute(VARIANT id, VARIANT attribute, VARIANT* value) override;
    HRESULT PutParameterAttribute(VARIANT id, VARIANT attribute, VARIANT value) override;

    // --- IqoFdtParameterValidation ---

    HRESULT ValidateParameter(VARIANT id, VARIANT value, DWORD* status) override;
    HRESULT SetValidateParameter(VARIANT id, VARIANT value, VARIANT_BOOL* success) override;

    // --- IqoFdtParametersImportExport ---

    HRESULT PutParamValuesToXML(BSTR* document) override;
    HRESULT GetParamValuesFromXML(BSTR document) override;

    // S_OK and false on a process channel.
    HRESULT GetOnline(bool* online);

protected:
    ~CqoFDT_ParameterHandlerImpl() = default;

    // Whether the data set may hold the value. The device class knows more of some.
    virtual HRESULT ValidateValue(const ParInfo& info, const VARIANT& value, bool* valid);

    // The body of an interface method that calls out: even the release of the object may happen meanwhile.
    template <class Body>
    HRESULT Held(Body body) {
        const CComPtr<IUnknown> self(GetControllingUnknown());
        return Guarded(body);
    }

    // Bits of the status word.
    HRESULT ChangeStatus(DWORD id, DWORD clear, DWORD set);

private:
    void ChangeNotTold(DWORD id, bool isMarked);

    // A relation that waits, or that ran already.
    struct PendingRelation {
        DWORD target;
        DWORD source;
        DWORD evaluationMode;
    };
    struct Relation {
        DWORD kind;
        DWORD target;
    };

    // Resolves the id and runs body(DWORD id); for the interface methods.
    template <class Body>
    HRESULT ForParameter(const VARIANT& id, Body body) {
        return Held([&] {
            DWORD number = NO_PARAMETER;
            const HRESULT result = ResolveId(id, &number);
            if (FAILED(result)) return result;
            return number == NO_PARAMETER ? E_INVALIDARG : body(number);
        });
    }
    template <class Client>
    HRESULT ReadFromDevice(const VARIANT& id, VARIANT_BOOL* success,
                           HRESULT (Client::*read)(VARIANT, VARIANT_BOOL*));
    HRESULT StoreInsteadOfWriting(DWORD id, const VARIANT& value, bool writeLater);
    HRESULT InvokeCondAccAction(DWORD id, DWORD code, void* context);
    HRESULT FindCondAccAction(DWORD id, DWORD code, SVariantQuad* found);

    void StoreChangedValue(DWORD id, const ParInfo& before, const VARIANT& value, bool userChange);
    void AuditParameterChange(const ParInfo& before, const VARIANT& value);

    bool ValidateParValueDatatype(const ParInfo& info, const VARIANT& value);
    bool EqualsStored(const ParInfo& info, const VARIANT& value);

    HRESULT RunRelations(DWORD sourceId, std::span<const Relation> relations, bool once,
                         DWORD evaluationMode);
    HRESULT RunRelation(const Relation& relation, DWORD sourceId, DWORD evaluationMode);
    bool AddPending(const Relation& relation, DWORD sourceId, DWORD evaluationMode);
    HRESULT ReadTarget(DWORD target);
    HRESULT CallValidityRelCheck(DWORD source, DWORD target, DWORD mode);
    HRESULT CallHandlingRelCheck(DWORD source, DWORD target, DWORD mode);
    HRESULT CallEnumerationRelCheck(DWORD source, DWORD target, DWORD mode);
    HRESULT CallValueRelCheck(DWORD source, DWORD target, DWORD mode);
    HRESULT CallUnitRelCheck(DWORD source, DWORD target, DWORD mode);
    HRESULT CheckAndNotify(DWORD target, const VARIANT& value, DWORD mode);
    HRESULT PutStatusBit(DWORD target, DWORD bit, bool set);
    HRESULT GetSourceValue(DWORD source, DWORD mode, VARIANT* value);

    CParamCollection m_parameters;
    std::vector<std::pair<CComVariant, CComVariant>> m_partners;  // both directions
    USHORT m_dataSetState = DATASET_DEFAULT;
    LONG m_nextPercent = 0;

    std::array<std::vector<PendingRelation>, 15> m_pending;  // by kind
    LONG m_delayCount = 0;
    bool m_delayed = false;
    bool m_flushing = false;
};
