// The state of the connected device, as the frame asks for it.

#include <iterator>

#include "toolkit/include/CommonParameters.h"
#include "toolkit/include/DeviceWork.h"
#include "toolkit/include/TableDevice.h"
#include "toolkit/include/qoFDT_Log.h"
#include "toolkit/include/qoFDT_VariantConversion.h"

namespace {

// The position in this list is the flag number that GetDeviceStatus looks up: 0 gives ok, 2 gives
// error. kOk and kError below are such positions, so reordering the texts changes what is
// reported.
constexpr const char16_t* kStatusFlags[] = {u"ok", u"warning", u"error", u"invalid"};
constexpr LONG kOk = 0, kError = 2;

// A device that answers these is well, unless it says otherwise in the status byte of its answers.
constexpr BYTE kCommands[] = {0, 3};
// Tested as a single bit, so other bits in the status do not count: 0x41 & 0x80 is 0, 0xC1 & 0x80
// is not.
constexpr LONG kMalfunction = 0x80;

}  // namespace

// S_FALSE with a null text means that no status could be asked for. A check that ran and went
// badly still gives S_OK and a document, with the flag "error".
HRESULT TableDevice::GetDeviceStatus(BSTR* status) {
    if (!status) return E_POINTER;
    *status = nullptr;
    const CComPtr<IUnknown> alive(GetControllingUnknown());
    return FromFrame([&]() -> HRESULT {
        if (!MayChange() || State() < dsCOMMUNICATIONSET) return S_FALSE;
        const OnlineHold hold(*this);
        // The state is asked a second time because going online takes place in between and may
        // have changed it.
        if (!BringOnline() || State() < dsCOMMUNICATIONSET) return S_FALSE;
        // Starts as error, so a device that has communication set but did not reach dsONLINE is
        // reported as faulty rather than left out.
        LONG flag = kError;
        if (State() == dsONLINE && FAILED(InternalGetDeviceStatus(&flag))) flag = kError;
        if (flag < 0 || flag >= static_cast<LONG>(std::size(kStatusFlags))) return E_FAIL;
        *status =
            CComBSTR(FormatText(u"<?xml version=\"1.0\"?> <FDT xmlns=\"x-schema:DTMDeviceStatusSchema.xml\" "
                                u"\t\txmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\"> "
                                u"\t<DtmDeviceStatus fdt:statusFlag=\"%s\"/> </FDT> ",
                                kStatusFlags[flag]))
                .Detach();
        return S_OK;
    });
}

// The verdict is in the status alone: a timeout or a failed read returns S_OK and leaves kError
// there.
HRESULT TableDevice::InternalGetDeviceStatus(LONG* status) {
    if (!status) return E_POINTER;
    *status = kError;
    return Held([&] {
        WriteLogA("IDtmOnlineDiagnosis::GetDeviceStatus is called, wait until device check is finished");
        if (!WaitForCheck()) {
            if (m_check.IsAwaited()) WriteLogA("IDtmOnlineDiagnosis::GetDeviceStatus: timeout");
            return S_OK;
        }
        WriteLogA("IDtmOnlineDiagnosis::GetDeviceStatus: read parameters");
        *status = kOk;
        // The first failure sets kError, which also ends the loop. With two commands the progress
        // shown is 0 and then 50.
        for (size_t n = 0; n < std::size(kCommands) && *status == kOk; ++n) {
            SendProgress(nullptr, static_cast<SHORT>(n * 100 / std::size(kCommands)), VARIANT_TRUE);
            const tables::Command* command = Device().FindCommand(kCommands[n], tables::Read);
            if (command && ReadDevice(GetControllingUnknown(), command->trigger)) continue;
            *status = kError;
            if (command)
                WriteLogA(FormatText("IDtmOnlineDiagnosis::GetDeviceStatus: error on reading parameter %d",
                                     static_cast<int>(command->trigger))
                              .c_str());
        }
        SendProgress(nullptr, 0, VARIANT_FALSE);
        // Looked at after the reads, so that it sees the status that they stored. Both reads may
        // succeed and the result still be an error.
        if (WholeNumberOf(StoredValue(common::DeviceStatus)) & kMalfunction) *status = kError;
        WriteLogA("IDtmOnlineDiagnosis::GetDeviceStatus finished");
        return S_OK;
    });
}
