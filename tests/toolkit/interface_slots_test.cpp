// Threads, other libraries and stored proxies call by position: whoever shifts a method table breaks them
// without a word from the compiler.

#include <gtest/gtest.h>

#include "tests/slot.h"
#include "toolkit/include/interfaces/Channels.h"
#include "toolkit/include/interfaces/Communication.h"
#include "toolkit/include/interfaces/Device.h"
#include "toolkit/include/interfaces/Displays.h"
#include "toolkit/include/interfaces/Dtm.h"
#include "toolkit/include/interfaces/Parameters.h"
#include "toolkit/include/interfaces/Threads.h"
#include "toolkit/include/interfaces/Translation.h"
#include "toolkit/include/interfaces/UserInterfaces.h"

// Slot numbers count from 0 in an interface's method table. IUnknown takes 0 to 2 and IDispatch 3
// to 6, so the first method that a dispatch interface adds stands at 7, as OnDtmEvent does in
// IqoFdtDtmEvents. A caller built against the old order, or a proxy, goes to the number and runs
// whatever method stands there now, with arguments meant for another. A row that fails after a
// change to a header therefore means that the binary contract is broken: put the method back in
// its place and leave the number in the row alone.
TEST(ToolkitInterfaces, MethodsStandAtTheirPositions) {
    using Dtm = IqoFdtBaseDTM;
    using Parameters = IqoFdtParameterHandler4;
    // The rows are samples, spread over the longer interfaces so that a shift shows where it
    // began. A method inserted in IqoFdtBaseDTM between LockDataSet at 40 and ReportError at 43
    // leaves the rows up to 40 as they are and moves 43, 49 and the later ones by one. A new
    // method can go behind the last one without moving a number, as long as no other interface
    // derives from this one. A position belongs to interface and method together: StopParamUpdate
    // is 7 in IDtmThread but 12 in IDtmDevice.
    const SlotRow rows[] = {
        SLOT(7, Dtm, UpdateDTMState),
        SLOT(8, Dtm, GetDTMState),
        SLOT(10, Dtm, GetCurLanguageId),
        SLOT(11, Dtm, GetSystemTag),
        SLOT(16, Dtm, SendProgress),
        SLOT(22, Dtm, GetString),
        SLOT(29, Dtm, SendProgressRecord),
        SLOT(35, Dtm, SetUploadCancel),
        SLOT(40, Dtm, LockDataSet),
        SLOT(43, Dtm, ReportError),
        SLOT(49, Dtm, TranslateBaseDtmMessage),
        SLOT(55, Dtm, GetFormatVersionString),
        SLOT(60, Dtm, CompareParListParameters),
        SLOT(64, Dtm, InitializeDeviceType),
        SLOT(69, Dtm, UpdateRefreshTimer),
        SLOT(74, Dtm, UnInitializeChannels),
        SLOT(80, Dtm, ApplyParameterDocument),
        SLOT(7, IqoFdtDtmEvents, OnDtmEvent),
        SLOT(12, IqoFdtStorageState, SaveToPropertyBag),
        SLOT(9, IqoFdtExtDocument, GetDeviceIcons),
        SLOT(10, IqoSdaHandler, ProcessCancelRequest),
        SLOT(11, IqoFdtAuditTrail, AddVariableEvent),

        SLOT(7, Parameters, ReadDeviceParameter),
        SLOT(13, Parameters, GetParameterValue),
        SLOT(14, Parameters, SetParameterValue),
        SLOT(19, Parameters, SaveParameterHandler),
        SLOT(23, Parameters, BlockingReadDeviceParameter),
        SLOT(26, Parameters, GetParameterInfoById),
        SLOT(30, Parameters, FormatParameterValue),
        SLOT(34, Parameters, RelCheckValidity_Wrapper),
        SLOT(44, Parameters, RelCheckMultiplier_Wrapper),
        SLOT(50, Parameters, SetParamAttributes),
        SLOT(56, Parameters, GetItemById),
        SLOT(60, Parameters, Exists),
        SLOT(10, IqoFdtParameterInfo, PutParameterAttribute),
        SLOT(8, IqoFdtParameterValidation, SetValidateParameter),
        SLOT(8, IqoFdtParametersImportExport, GetParamValuesFromXML),
        SLOT(9, IqoFdtOnlineParameter, CancelParamListTransfer),
        SLOT(11, IqoFdtOnlineParameter2, ProcessWriteParamIdList),
        SLOT(13, IqoFDTParamList, GetListMembers),
        SLOT(15, IqoFDTParamList, GetListAttributes),

        SLOT(9, IqoFdtCommunicationClient4, SendWriteRequest),
        SLOT(8, IqoFdtSyncCommunicationClient, SendBlockingWriteRequest),
        SLOT(8, IqoFdtDirectParameterAccess, DirectWriteDeviceParameter),
        SLOT(8, IqoFdtCommClientOnlineState, GoOffline),
        SLOT(9, IqoFdtCommClientParameterProtocol, GetParameterAddressInformation),
        SLOT(8, IqoFdtCommClientInfo, SetCommClientInfo),
        SLOT(7, IqoFDTGenericCommServiceEvents, OnServiceFinished),
        SLOT(10, IqoFDTGenericCommService, UnadviseEventSink),
        SLOT(7, IqoFDTGenericCommService2, QueueParameterListTransactions),
        SLOT(8, IqoFDTCommClientTransferParamList, WriteParameterListToDevice),
        SLOT(9, IqoFDTCommClientTransferParamList2, CancelAction),
        SLOT(13, IqoFdtConnectionManagement, ReleaseConnection),
        SLOT(8, IqoFDTConnectionObject, GetConnectionInformation),
        SLOT(9, IqoFdtConnectionObjectCallback, OnDisconnectResponse),
        SLOT(8, IqoFdtSubscriptions, Unsubscribe),
        SLOT(9, IqoFdtDeviceVerification, SetDeviceVerificationStatus),
        SLOT(11, IqoFdtHartServiceInterface, Transaction),

        SLOT(14, IqoFdtProcessChannel4, GetFdtTypeNameForVariantType),
        SLOT(13, IqoFdtBaseChannel, ChannelMessage),
        SLOT(22, IqoFdtBaseChannel, SendDtmEvent),
        SLOT(9, IqoFdtChannelContainer4, EnableCommunication),
        SLOT(16, IqoFdtChannelContainer4, PrepareXmlChannelRefs),
        SLOT(10, IqoFdtChannelManagement, GetChannelCount),
        SLOT(9, IqoFdtChannelPersist, SetChannelsTransient),
        SLOT(10, IqoFdtProcessChannelImpl, UpdateParameters),

        SLOT(12, IqoFdtTranslation, HasTranslationNode),
        SLOT(15, IqoFdtTranslation, AddFunctionTranslation),
        SLOT(9, IqoFdtDtmTranslation, OnSetLanguage),
        SLOT(7, IqoFdtTranslationEvent, OnLanguageChanged),
        SLOT(7, IqoFDT_AboutInformations, GetAboutFile),

        SLOT(11, IqoFdtActiveXContainer, FireActiveXMessage),
        SLOT(15, IqoFdtActiveXContainer, UserMessage),
        SLOT(8, IqoFdtActiveXManagement, ReleaseActiveX),
        SLOT(10, IqoFdtActiveX4, ActiveXMessage),
        SLOT(12, IqoFdtActiveX4, ActiveX_Release),
        SLOT(9, IqoFdtActiveXInfo, SetContainer),
        SLOT(8, IqoFdtPropertyPageControl, PrepareToRelease),
        SLOT(7, IqoFDTParamGroupDisplayEvent, OnDisplayEvent),

        SLOT(7, IqoFDTParamGroupDisplay, Connect),
        SLOT(10, IqoFDTParamGroupDisplay, StartBinding),
        SLOT(16, IqoFDTParamGroupDisplay, ReleaseConnection),
        SLOT(14, IqoFdtBarColors, SetBarColor),
        SLOT(18, IqoFdtBarColors, SetFrameColor),
        SLOT(9, IqoFdtStatusControl, SetStatus),
        SLOT(15, IqoFdtStatusControl, ShowField100),
        SLOT(20, IqoFdtStatusControl, Translate),
        SLOT(13, IqoYtChart, AddGrid),
        SLOT(9, IqoYtGraph, AddValue),
        SLOT(12, IqoYtChartSettings, SetTimeSpan),
        SLOT(28, IqoYtChartSettings, Setting28),
        SLOT(31, IqoYtAxisSettings, SetAxisMaximum),
        SLOT(41, IqoYtAxisSettings, SetAxisColor),
        SLOT(63, IqoYtAxisSettings, Setting63),
        SLOT(69, IqoYtAxisSettings, SetAxisFontName),
        SLOT(29, IqoYtGridSettings, SetGridColor),
        SLOT(39, IqoYtGridSettings, Setting39),
        SLOT(22, IqoYtGraphSettings, SetGraphColor),
        SLOT(7, _IMessageMediatorEvents, PreTranslateMessage),
        SLOT(9, IMessageMediator, Stop),

        SLOT(9, IqoFdtDtmThread, SetTimerInterval),
        SLOT(15, IqoFdtDtmThread, GoOffline),
        SLOT(7, IDtmThread, StopParamUpdate),
        SLOT(12, IDtmDevice, StopParamUpdate),
        SLOT(8, IOnlineParameterizeControl, SetTreeRoot),
    };
    // EXPECT lets the loop go on after a mismatch, so one run lists every row that moved, with its
    // method, the position found and the position wanted. Read them together: several rows of one
    // interface that are off by the same amount point to a single insertion or removal before the
    // first of them. For example, 44 for ReportError with 43 wanted and 50 for
    // TranslateBaseDtmMessage with 49 wanted mean one method more between 40 and 43. Neighbours
    // off in opposite directions point to methods that changed places.
    for (const SlotRow& row : rows) EXPECT_EQ(row.slot, row.expected) << row.method;
}
