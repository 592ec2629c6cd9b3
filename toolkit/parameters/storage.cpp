// The parameters in the stored data set. Frames keep it for years, so its form does not change. All values
// have the form of CFdtVariant::WriteToStream:
//
//     VT_I4    number of parameters that follow: those that belong to the data set
//     for each, by ascending id:
//         VT_UI4   id
//         value    of the parameter's data type
//         VT_UI4   status word
//
// Parameters that the stream lacks keep their values, those that nobody knows any more are left out. Of the
// status only what outlives the session is written, so that a data set that was only loaded is stored as it
// was.

#include "toolkit/include/qoFDT_Variant.h"
#include "toolkit/include/qoFDT_VariantConversion.h"
#include "toolkit/parameters/qoFDT_ParameterHandlerImpl.h"

namespace {

void Check(HRESULT result) {
    if (FAILED(result)) _com_issue_error(result);
}

void Write(IStream* stream, const CFdtVariant& value) {
    Check(value.WriteToStream(stream));
}

// VT_EMPTY takes the value as it is.
CFdtVariant Read(IStream* stream, VARTYPE type) {
    CFdtVariant value;
    Check(value.ReadFromStream(stream));
    if (type != VT_EMPTY && value.vt != type) Check(FdtVariantChangeType(&value, &value, type));
    return value;
}

// The values of another session have not been compared with the device yet.
DWORD StoredStatus(const ParInfo& info) {
    const DWORD status = info.m_dwStatus & ~PS_CHANGED;
    return info.m_dwKind == 1 ? status | PS_NOT_READ : status;
}

}  // namespace

HRESULT CqoFDT_ParameterHandlerImpl::InitNewParameterHandler(VARIANT_BOOL* done) {
    if (!done) return E_INVALIDARG;
    *done = VARIANT_TRUE;
    return S_OK;
}

HRESULT CqoFDT_ParameterHandlerImpl::SaveParameterHandler(IUnknown* target, VARIANT_BOOL* done) {
    if (!done) return E_INVALIDARG;
    *done = VARIANT_FALSE;
    const CComQIPtr<IStream> stream(target);
    if (!stream) return E_INVALIDARG;
    return Held([&] {
        // The frame's stream may let calls in that change the collection.
        std::vector<ParInfo> stored;
        for (LONG index = 0; const ParInfo* own = m_parameters.At(index); ++index) {
            if (!own->m_bDataSet) continue;
            Check(m_parameters.GetParamAttributes(own->m_dwId, PA_KIND | PA_DATA_TYPE | PA_VALUE | PA_STATUS,
                                                  &stored.emplace_back()));
        }
        Write(stream, CFdtVariant(static_cast<LONG>(stored.size())));
        for (const ParInfo& info : stored) {
            Write(stream, CFdtVariant(info.m_dwId));
            CFdtVariant value(info.m_vValue);
            if (value.vt != info.m_vtDataType) Check(FdtVariantChangeType(&value, &value, info.m_vtDataType));
            Write(stream, value);
            Write(stream, CFdtVariant(StoredStatus(info)));
        }
        *done = VARIANT_TRUE;
        return S_OK;
    });
}

HRESULT CqoFDT_ParameterHandlerImpl::LoadParameterHandler(IUnknown* source, VARIANT_BOOL* done) {
    if (!done) return E_INVALIDARG;
    *done = VARIANT_FALSE;
    const CComQIPtr<IStream> stream(source);
    if (!stream) return E_INVALIDARG;
    return Held([&] {
        const LONG count = Read(stream, VT_I4).lVal;
        if (count < 0) return E_FAIL;
        std::vector<ParInfo> loaded;
        for (LONG i = 0; i < count; ++i) {
            ParInfo info;
            info.m_dwId = Read(stream, VT_UI4).ulVal;
            const ParInfo* known = m_parameters.FindHolder(info.m_dwId, PA_DATA_TYPE);
            info.m_vValue = Read(stream, known ? known->m_vtDataType : VARTYPE{VT_EMPTY});
            info.m_dwStatus = Read(stream, VT_UI4).ulVal;
            if (known) loaded.push_back(std::move(info));
        }
        // Only now, when all could be read.
        for (ParInfo& info : loaded) {
            const ParInfo* own = m_parameters.Find(info.m_dwId);
            if (own) info.m_dwKind = own->m_dwKind;
            info.m_dwStatus = StoredStatus(info);
            m_parameters.SetParamAttributes(info.m_dwId, PA_VALUE | PA_STATUS, info);
        }
        *done = VARIANT_TRUE;
        return S_OK;
    });
}
