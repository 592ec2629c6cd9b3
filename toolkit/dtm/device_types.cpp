// Making the object fit the device type that the frame chose: parameters, lists, channels.

#include <algorithm>

#include "toolkit/dtm/qoFDT_BaseDTMImpl.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/interfaces/Channels.h"
#include "toolkit/include/interfaces/Translation.h"
#include "toolkit/include/qoFDT_ValueLists.h"
#include "toolkit/values/qoFDT_ArrayElements.h"
#include "toolkit/xml/qoFDT_XmlFunctions.h"

using Dtm = CqoFDT_BaseDTMImpl;

namespace {
constexpr std::u16string_view kDialogCopy = u"_DIALOG_COPY";
}

HRESULT Dtm::GetDeviceTypeText(BSTR* deviceType) {
    return deviceType ? m_deviceType.CopyTo(deviceType) : E_INVALIDARG;
}

HRESULT Dtm::InitializeDeviceType(BOOL fromStoredData) {
    if (m_deviceType.Length() == 0) return E_UNEXPECTED;
    return Guarded([&] {
        const CComPtr<IUnknown> alive(GetControllingUnknown());
        HRESULT result = S_OK;
        if (const LONG index = GetDeviceTypeIndex(m_deviceType); index != 0 && !fromStoredData) {
            result = ReInitDevTypeParamCollection(index);
            const auto channels = Neighbour<IqoFdtProcessChannelImpl>();
            if (SUCCEEDED(result) && channels) result = channels->UpdateParameters();
            if (FAILED(result)) return result;
        }
        result = CopyListsForDialogs();
        if (FAILED(result)) return result;
        result = InitializeChannels();
        if (FAILED(result)) {
            ReportError("Could not initialize the channels: 0x%08X!", result);
            ReleaseFrame();
            return result;
        }
        OnDeviceTypeInitialized();
        CommunicationClient().UpdateParameterAddressLists();
        if (IsConfigured()) SetStorageState(1);
        return S_OK;
    });
}

// --- Parameters -----------------------------------------------------------------------------------------

HRESULT Dtm::ReInitDevTypeParamCollection(LONG deviceTypeIndex) {
    return m_deviceType.Length() ? MakeParameters(deviceTypeIndex) : E_UNEXPECTED;
}

HRESULT Dtm::MakeParameters(LONG deviceTypeIndex) {
    return Guarded([&] {
        CqoFDT_ParameterHandlerImpl& handler = ParameterHandler();
        const ParamDictionary& dictionary = Dictionary(deviceTypeIndex);
        LONG count = 0;
        dictionary.Parameters().Count(&count);
        if (count > 0) {
            handler.Clear();
            handler.AddDefinitions(dictionary);
            const ScopedCount readsOff(handler.m_deviceReadsOff);
            handler.RelationCheckForAllParams(EVALUATE_STORED);
            const HRESULT result = ValidateAllParameters();
            if (FAILED(result)) return result;
        }
        if (const auto texts = Neighbour<IqoFdtTranslationEvent>(); texts)
            texts->OnLanguageChanged(m_languageId);
        return S_OK;
    });
}

// --- Parameter lists ------------------------------------------------------------------------------------

// Dialogs work on copies of the lists.
HRESULT Dtm::CopyListsForDialogs() {
    const auto lists = Neighbour<IqoFDTParamList>();
    if (!lists) return S_OK;
    VARIANT_BOOL done = VARIANT_FALSE;
    lists->DeleteList(CComVariant(u"WORKING_COPY"), &done);
    CComVariant names;
    const HRESULT result = lists->GetLists(CComVariant(), names.Out(), &done);
    if (FAILED(result) || names.vt == VT_EMPTY) return result;
    const ArrayElements<VARIANT> elements(names, VT_VARIANT);
    for (const VARIANT& name : elements) {
        if (name.vt != VT_BSTR) return E_INVALIDARG;
        const std::u16string_view source = ViewOf(name.bstrVal);
        if (source.ends_with(kDialogCopy)) continue;
        const CComVariant copy(std::u16string_view(std::u16string(source).append(kDialogCopy)));
        lists->DeleteList(copy, &done);  // of an earlier device type
        const HRESULT copied = CopyParameterList(name, CComVariant(), copy);
        if (FAILED(copied)) return copied;
    }
    return S_OK;
}

HRESULT Dtm::CopyParameterList(VARIANT sourceName, VARIANT parentName, VARIANT targetName) {
    const auto lists = Neighbour<IqoFDTParamList>();
    if (!lists) return S_OK;
    return Guarded([&] {
        CComVariant source, target, keys, values, members, children;
        HRESULT result = source.ChangeType(VT_BSTR, &sourceName);
        if (SUCCEEDED(result)) result = target.ChangeType(VT_BSTR, &targetName);
        if (FAILED(result)) return result;
        if (SysStringLen(target.bstrVal) == 0)
            target =
                CComVariant(std::u16string_view(std::u16string(ViewOf(source.bstrVal)).append(u"_COPY")));

        for (const char16_t* key : {u"name", u"path", u"treegroup_id", u"memberRefs", u"type", u"devicetype"})
            AppendVariantToArray(CComVariant(key), &keys);
        VARIANT_BOOL done = VARIANT_FALSE;
        result = lists->GetListAttributes(source, keys, values.Out(), &done);
        if (result != S_OK) return result;
        {
            const ArrayElements<VARIANT> attributes(values, VT_VARIANT);
            const VARIANT& type = attributes[4];
            CComPtr<IXMLDOMDocument2> deviceType;
            CComBSTR name;
            if (type.vt == VT_BSTR && ViewOf(type.bstrVal) == u"base" &&
                TryCreateXmlDocument(m_deviceType, &deviceType) &&
                SUCCEEDED(
                    GetXmlNodeText(&name, deviceType, u"fdt:DtmDeviceType/fdt:VersionInformation/@name")))
                VariantCopy(&attributes[5], &static_cast<const VARIANT&>(CComVariant(name)));
        }
        result = lists->CreateList(target, parentName, keys, values, &done);
        if (result != S_OK) return result;
        result = lists->GetListMembers(source, members.Out(), &done);
        if (SUCCEEDED(result) && members.vt != VT_EMPTY) result = lists->AddToList(target, members, &done);
        if (SUCCEEDED(result)) result = lists->GetLists(source, children.Out(), &done);
        if (FAILED(result) || children.vt == VT_EMPTY) return result;
        for (const VARIANT& child : ArrayElements<VARIANT>(children, VT_VARIANT)) {
            result = CopyParameterList(child, target, CComVariant(u""));
            if (FAILED(result)) return result;
        }
        return S_OK;
    });
}
