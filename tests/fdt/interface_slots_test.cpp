// Frames and DTMs of different makers call each other by position: whoever shifts a method table breaks
// them without a word from the compiler.

#include <gtest/gtest.h>

#include "fdt/fdt.h"
#include "tests/slot.h"

// Compares the position of chosen methods in their tables with the number in each row. Positions
// count from zero, and the three methods of IUnknown and the four of IDispatch take 0 to 6, so the
// first method that an interface adds to IDispatch stands at 7.
TEST(FdtInterfaces, MethodsStandAtTheirPositions) {
    // A method moves when something is added or removed before it, so a row near the end of an
    // interface also guards the number of methods above it. The numbers are a binary contract:
    // when a row fails, it is the interface that has to be put back, not the number.
    const SlotRow rows[] = {
        SLOT(7, IDtm, Environment),
        SLOT(12, IDtm, PrepareToReleaseCommunication),
        SLOT(16, IDtm, GetFunctions),
        SLOT(18, IDtm, PrivateDialogEnabled),
        SLOT(8, IDtm2, SystemGuiLabel),
        SLOT(7, IDtmInformation, GetInformation),
        SLOT(7, IDtmInformation2, GetDeviceIdentificationInformation),
        SLOT(8, IDtmActiveXInformation, GetActiveXProgId),
        SLOT(7, IDtmDocumentation, GetDocumentation),
        SLOT(8, IDtmActiveXControl, PrepareToRelease),
        SLOT(10, IFdtEvents, OnUnlockDataSet),

        SLOT(8, IDtmParameter, SetParameters),
        SLOT(9, IDtmOnlineParameter, UploadRequest),
        SLOT(10, IDtmDiagnosis, ReleaseCompare),
        SLOT(8, IDtmOnlineDiagnosis, GetDeviceStatus),
        SLOT(8, IDtmImportExport, Export),
        SLOT(10, IDtmSingleDeviceDataAccess, WriteRequest),
        SLOT(9, IDtmSingleInstanceDataAccess, Write),

        SLOT(10, IFdtContainer, GetXmlSchemaPath),
        SLOT(12, IDtmEvents, OnApplicationClosed),
        SLOT(20, IDtmEvents, OnInvokedFunctionFinished),
        SLOT(7, IDtmStateEvents, OnStateChanged),
        SLOT(8, IFdtActiveX, CloseActiveXControlRequest),
        SLOT(7, IFdtDialog, UserDialog),
        SLOT(10, IDtmSingleDeviceDataAccessEvents, OnWriteResponse),
        SLOT(9, IDtmAuditTrailEvents, OnEndTransaction),
        SLOT(8, IFdtTopology, GetChildNodes),
        SLOT(11, IFdtTopology, GetDtmForSystemTag),
        SLOT(14, IFdtTopology, ReleaseDtmForSystemTag),

        SLOT(10, IFdtCommunicationEvents, OnTransactionResponse),
        SLOT(7, IFdtCommunicationEvents2, OnConnectResponse2),
        SLOT(11, IFdtCommunication, GetSupportedProtocols),

        SLOT(7, IDtmChannel, GetChannels),
        SLOT(9, IFdtChannel, SetChannelParameters),
        SLOT(9, IFdtChannelCollection, GetEnumerator),
        SLOT(12, IFdtChannelCollectionOwner, Remove),
        SLOT(7, IMinimalProcessChannel, Init),
    };
    // EXPECT lets the loop go on, so one run lists every method that has moved. One more method at
    // the start of IDtmEvents would show up in both of its rows.
    for (const SlotRow& row : rows) EXPECT_EQ(row.slot, row.expected) << row.method;
}
