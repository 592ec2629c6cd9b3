// The device checks its table when it is to use it, and may change it. The data set keeps its own.

#include <algorithm>

#include "Tervin Dq7 Level/tables/LevelTables.h"
#include "Tervin Dq7 Level/tables/Tables.h"
#include "family/ParameterIds.h"
#include "toolkit/include/DeviceCommand.h"
#include "toolkit/include/DeviceWork.h"
#include "toolkit/include/EDD/EDD_Functions.h"
#include "toolkit/include/ToolkitMessages.h"

namespace level {
namespace {

constexpr DWORD kChecking = 2000;  // ms that the device needs

// Texts
constexpr UINT kErrorAtPointText = 6866, kErrorText = 6877, kUnknownErrorText = 6876;
constexpr UINT kReasonTexts[] = {0, 0, 6867, 6868, 6869};  // by the device's error code

void ReplaceFirst(std::u16string& text, std::u16string_view place, std::u16string_view content) {
    const size_t found = text.find(place);
    if (found != text.npos) text.replace(found, place.size(), content);
}

// Tells the user what the device found. It then has no table in force.
void CheckTable(IqoFdtParameterHandler4* dtm) {
    Pause(kChecking);
    if (!ReadDevice(dtm, ids::command_150, "03")) return;
    const LONG error = GetOnlineValueInt(dtm, ids::lastErrorCode);
    const LONG point = GetOnlineValueInt(dtm, ids::lastErrorPosition);
    if (error <= 0) return;

    const UINT reason = error < static_cast<LONG>(std::size(kReasonTexts)) ? kReasonTexts[error] : 0;
    std::u16string text(LoadUserMessage(dtm, point > 0 ? kErrorAtPointText : kErrorText).View());
    ReplaceFirst(text, u"%d", FormatText(u"%d", point));
    ReplaceFirst(text, u"%s", LoadUserMessage(dtm, reason ? reason : kUnknownErrorText).View());
    ShowUserMessageText(dtm, CComBSTR(text));
    ReadDevice(dtm, ids::command_15);
}

void ReadPoints(IqoFdtParameterHandler4* dtm) {
    if (!ReadDevice(dtm, ids::command_135, "00")) return;
    const LONG count = std::min<LONG>(GetOnlineValueInt(dtm, ids::varNoUserPoints), kPoints);
    for (LONG n = 1; n <= count; ++n) ReadDevice(dtm, ids::command_137, FormatText("%04X", n));
}

}  // namespace

HRESULT ReadTable(IqoFdtParameterHandler4* dtm) {
    if (GetParamValueString(dtm, ids::deviceType).View() != u"Pressure") {
        if (GetOnlineValueInt(dtm, ids::transfer_function) <= 0) return S_OK;
        CheckTable(dtm);
    }
    ReadPoints(dtm);
    return S_OK;
}

}  // namespace level
