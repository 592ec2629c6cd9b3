/*
 * Takes in a batch of values for parameters, judges them and stores them through the handler. Add
 * converts each value to its parameter's type and keeps its text for messages. Check then refuses
 * the whole batch at the first objection, while LeaveOutImpossible drops the entries objected to
 * and keeps the rest; both rest on Objections, which tries the values out in the data set. Store
 * calls Check itself unless the batch has already been settled by one of the two.
 */
#include "toolkit/parameters/IncomingValues.h"

#include <cmath>

#include "toolkit/include/CommonParameters.h"
#include "toolkit/include/DtmEvents.h"
#include "toolkit/include/Measured.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/ToolkitMessages.h"
#include "toolkit/include/ValueText.h"
#include "toolkit/include/interfaces/Dtm.h"
#include "toolkit/include/qoFDT_Variant.h"
#include "toolkit/include/qoFDT_VariantConversion.h"

namespace {

constexpr LONG kNothingTaken = 2006, kOutOfRange = 2007, kNoChoice = 2008, kNoValue = 2009, kTooLong = 2010,
               kNoCharacters = 2011, kLeftOut = 2013, kWithoutUnit = 2014;

}  // namespace

// Floating-point numbers take the way of texts, through their exact digits. Other values, and
// whatever shall become a text, go straight to FdtVariantChangeType.
HRESULT ConvertIncoming(const VARIANT& value, VARTYPE type, CComVariant* converted) {
    if (value.vt == VT_EMPTY) return E_FAIL;  // would be 0, as an empty text
    const bool isText = value.vt == VT_BSTR || value.vt == VT_R4 || value.vt == VT_R8;
    if (!isText || type == VT_BSTR) return FdtVariantChangeType(converted, &value, type);
    const std::u16string text = ExactTextOf(value);
    // Only an array type gets an empty text passed on; for other types it is no value.
    if (text.empty() && !(type & VT_ARRAY)) return E_FAIL;
    return ReadExactText(text, type, converted);
}

bool IsTransferRunning(IqoFdtParameterHandler4* dtm) {
    CComVariant progress;
    if (dtm) dtm->GetParamValue(common::Progress, &progress);
    return WholeNumberOf(progress) > 0;
}

bool IsPossibleValue(IqoFdtParameterHandler4* dtm, DWORD id, const VARIANT& value) {
    const CComQIPtr<IqoFdtParameterValidation> validation(dtm);
    ParInfo info;
    CComVariant number;  // too large for the parameter's type, it would become infinite
    const bool isReal = value.vt == VT_R4 || value.vt == VT_R8;
    // 1e39 fits a VT_R8 but not a VT_R4, which ends at about 3.4e38, so a conversion that succeeds
    // can still give infinity.
    if (isReal && SUCCEEDED(dtm->GetParamAttributes(id, PA_DATA_TYPE, &info)) && info.m_vtDataType == VT_R4 &&
        SUCCEEDED(FdtVariantChangeType(&number, &value, VT_R4)) && !std::isfinite(number.fltVal))
        return false;
    DWORD status = 0;
    // When the handler offers no validation or the call fails, the value counts as impossible.
    if (!validation || FAILED(validation->ValidateParameter(CComVariant(id), value, &status))) return false;
    return !(status & PS_INVALID);
}

bool IncomingValues::Knows(DWORD id) const {
    ParInfo info;
    return SUCCEEDED(m_dtm->GetParamAttributes(id, PA_DATA_SET, &info)) && info.m_bDataSet;
}

// A value that cannot be converted is not turned away here: its entry stays with VT_EMPTY, and
// ObjectionTo quotes its text later.
void IncomingValues::Add(DWORD id, const VARIANT& value, bool told) {
    ParInfo info;
    Entry entry{.id = id, .told = told};
    entry.text = CComBSTR(ExactTextOf(value));
    if (FAILED(m_dtm->GetParamAttributes(id, PA_DATA_TYPE, &info)) ||
        FAILED(ConvertIncoming(value, info.m_vtDataType, &entry.value)))
        entry.value.Clear();
    m_entries.push_back(std::move(entry));
    // The new entry may be the unit of one already judged, so the batch needs a new verdict.
    m_checked = false;
}

// Does not judge: the value has been refused before, and this only picks the sentence that fits
// the parameter.
CComBSTR ObjectionToText(IqoFdtParameterHandler4* dtm, const ParInfo& info, const ParLimits& limits,
                         std::u16string_view text) {
    const auto say = [&](LONG message, std::u16string_view second = {}, std::u16string_view third = {}) {
        return FillPlaceholders(GetToolkitMessage(dtm, message), {text, second, third});
    };
    const auto number = [](const CComVariant& limit) {
        return limit.vt == VT_R4 ? ExactNumberText(limit.fltVal, 0) : ExactTextOf(limit);
    };
    if (info.m_wValueType == VALTYPE_ENUMERATION || info.m_wValueType == VALTYPE_BITENUMERATION)
        return say(kNoChoice);
    if (info.m_vtDataType == VT_BSTR) {
        const LONG longest = LongestText(info);
        // A longest of 0 means no limit. With 8, a text of 10 characters is too long, while one of
        // 5 gets the sentence about its characters.
        const bool isTooLong = longest && static_cast<LONG>(text.size()) > longest;
        return isTooLong ? say(kTooLong, FormatText(u"%d", longest)) : say(kNoCharacters);
    }
    const bool isNumber = info.m_vtDataType != (VT_ARRAY | VT_UI1);
    // Equal limits, such as 0 and 0, describe no range that a message could name.
    if (!isNumber || VariantValuesEqual(limits.minimum, limits.maximum)) return say(kNoValue);
    if (text.empty()) text = u"\"\"";  // the sentence has no quotes of its own
    return say(kOutOfRange, number(limits.minimum), number(limits.maximum));
}

CComBSTR IncomingValues::ObjectionTo(const Entry& entry) const {
    // Comes first because a missing value is an objection even if a device told it or the
    // parameter is not writable. An empty result further down means no objection.
    if (entry.value.vt == VT_EMPTY)
        return FillPlaceholder(GetToolkitMessage(m_dtm, kNoValue), entry.text.View());
    ParInfo info;
    m_dtm->GetItemById(entry.id, &info);
    const bool isEntered = info.m_dwStatus & PS_WRITABLE && !entry.told;  // else only a device has told it
    // Some parameters begin with a value that nobody could choose, and exports of earlier versions hold it.
    const bool isFromTheStart = VariantValuesEqual(entry.value, info.m_vDefaultValue);
    if (!isEntered || isFromTheStart || IsPossibleValue(m_dtm, entry.id, entry.value)) return {};
    return ObjectionToText(m_dtm, info, LimitsOf(m_dtm, info), entry.text.View());
}

CComBSTR IncomingValues::NameOf(const Entry& entry) const {
    ParInfo info;
    m_dtm->GetParamAttributes(entry.id, PA_NAME, &info);
    return info.m_bsName.Get();
}

// Numbers are meant in the units that come with them, so all values stand in the data set while they are
// judged. Nobody sees that: no call leaves meanwhile.
std::map<size_t, CComBSTR> IncomingValues::Objections() const {
    // Runs parallel to m_entries; entries without a value keep their place here but are neither
    // set nor put back.
    std::vector<CComVariant> before(m_entries.size());
    const ScopeExit putBack([&] {
        // Backwards, for an id that occurs twice: with 5 stored and entries 7 and 9, before holds
        // 5 and 7, and only this order ends with 5.
        for (size_t n = m_entries.size(); n-- > 0;)
            if (m_entries[n].value.vt != VT_EMPTY) m_dtm->SetParamValue(m_entries[n].id, before[n]);
    });
    // All values go in before the first is judged, since a unit may come later in the list than
    // its number.
    for (size_t n = 0; n < m_entries.size(); ++n) {
        if (m_entries[n].value.vt == VT_EMPTY) continue;
        m_dtm->GetParamValue(m_entries[n].id, &before[n]);
        m_dtm->SetParamValue(m_entries[n].id, m_entries[n].value);
    }
    std::map<size_t, CComBSTR> objections;
    for (size_t n = 0; n < m_entries.size(); ++n)
        if (const CComBSTR objection = ObjectionTo(m_entries[n])) objections[n] = objection;
    return objections;
}

bool IncomingValues::Check() {
    const std::map<size_t, CComBSTR> objections = Objections();
    if (objections.empty()) return m_checked = true;
    // The map is ordered by place, so the user hears of the earliest entry objected to and of no
    // other.
    const auto& [place, objection] = *objections.begin();
    const CComBSTR message =
        FillPlaceholder(GetToolkitMessage(m_dtm, kNothingTaken), NameOf(m_entries[place]).View());
    if (const CComQIPtr<IqoFdtDtmEvents> user(m_dtm); user)
        user->OnDtmEvent(CComVariant(EVENT_ERROR), CComVariant(FillPlaceholder(message, objection.View())));
    return false;
}

// Returns a message that names what was dropped, or an empty one if nothing was. The dropped ids
// are added to those already in leftOut.
CComBSTR IncomingValues::LeaveOutImpossible(std::set<DWORD>* leftOut) {
    std::map<size_t, CComBSTR> objections = Objections();
    // Nobody knows what a number means without its unit.
    const CComQIPtr<IqoFdtParameterInfo> dtm(m_dtm);
    std::set<DWORD> dropped;
    for (const auto& [place, objection] : objections) dropped.insert(m_entries[place].id);
    // If the entry for a unit was refused, the numbers in that unit go too. try_emplace keeps the
    // reason of an entry that already has one of its own.
    for (size_t n = 0; n < m_entries.size(); ++n)
        if (dropped.contains(UnitOf(dtm, m_entries[n].id)))
            objections.try_emplace(n, GetToolkitMessage(m_dtm, kWithoutUnit));

    std::u16string names;
    // The places point into m_entries, so the names must be collected before anything is erased.
    for (const auto& [place, objection] : objections) {
        names += (names.empty() ? u"\"" : u"; \"") + std::u16string(NameOf(m_entries[place]).View()) +
                 u"\": " + std::u16string(objection.View());
        dropped.insert(m_entries[place].id);
    }
    // Goes by id, not by place: if one of two entries for a parameter is refused, both go.
    std::erase_if(m_entries, [&](const Entry& entry) { return dropped.contains(entry.id); });
    m_checked = true;
    leftOut->merge(dropped);
    return names.empty() ? CComBSTR() : FillPlaceholder(GetToolkitMessage(m_dtm, kLeftOut), names);
}

// Hands on the number stored now and the one about to replace it, so it belongs before Store;
// afterwards the two would be the same.
void IncomingValues::ConvertWhatTheyLack(const tables::DeviceTables& tables) const {
    const CComQIPtr<IqoFdtParameterInfo> dtm(m_dtm);
    for (const Entry& entry : m_entries) {
        CComVariant stored;
        m_dtm->GetParamValue(entry.id, &stored);
        ConvertMeasuredValues(tables, dtm, entry.id, WholeNumberOf(stored), WholeNumberOf(entry.value),
                              PA_VALUE);
    }
}

// S_FALSE means that Check refused and nothing was stored. It passes SUCCEEDED, so a caller has to
// compare with S_OK.
HRESULT IncomingValues::Store() {
    if (!m_checked && !Check()) return S_FALSE;
    HRESULT result = S_OK;
    for (const Entry& entry : m_entries) {
        const HRESULT stored = m_dtm->SetParameterValue(CComVariant(entry.id), entry.value);
        // A failure does not stop the entries behind it; the last one is returned.
        if (FAILED(stored)) result = stored;
    }
    return result;
}
