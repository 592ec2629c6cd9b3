// Which methods of the toolkit's interfaces cross between threads. Everything else is called on the object's
// own thread. What only some library's own interfaces need stands in that library.

#include "platform/com/marshal.h"
#include "toolkit/include/DeviceCommand.h"
#include "toolkit/include/DeviceWork.h"
#include "toolkit/include/interfaces/Channels.h"
#include "toolkit/include/interfaces/Communication.h"
#include "toolkit/include/interfaces/Dtm.h"
#include "toolkit/include/interfaces/Parameters.h"
#include "toolkit/include/interfaces/Threads.h"
#include "toolkit/include/interfaces/Translation.h"
#include "toolkit/include/interfaces/UserInterfaces.h"

// The DTM object, called by the DTM thread and the workers.
MARSHAL_INTERFACE(IqoFdtBaseDTM, &IqoFdtBaseDTM::UpdateDTMState, &IqoFdtBaseDTM::GetDTMState,
                  &IqoFdtBaseDTM::GetSystemTag);
MARSHAL_INTERFACE(IqoFdtDtmEvents, &IqoFdtDtmEvents::OnDtmEvent);
// Both halves of the hold have to cross: a thread that calls HoldOnline from outside the object's
// own must be able to give the hold back from there with ReleaseOnline.
MARSHAL_INTERFACE(IDtmOnlineHold, &IDtmOnlineHold::HoldOnline, &IDtmOnlineHold::ReleaseOnline);
MARSHAL_INTERFACE(IDtmWork, &IDtmWork::GoOnWithWork);
MARSHAL_INTERFACE(IDtmCommands, &IDtmCommands::ExchangeWithDevice, &IDtmCommands::ConnectDevice);
MARSHAL_INTERFACE(IqoSdaHandler, &IqoSdaHandler::ProcessItemListRequest, &IqoSdaHandler::ProcessReadRequest,
                  &IqoSdaHandler::ProcessWriteRequest, &IqoSdaHandler::ProcessCancelRequest);
// The cancelling method stands beside the two transfers, so that whoever starts one from another
// thread can also end it from there.
MARSHAL_INTERFACE(IqoFdtOnlineParameter, &IqoFdtOnlineParameter::DoReadParamListFromDevice,
                  &IqoFdtOnlineParameter::DoWriteParamListToDevice,
                  &IqoFdtOnlineParameter::CancelParamListTransfer);
// A further method of this interface that a worker is to call has to be added to this list first;
// until then its callers must be on the object's own thread. The HART protocol object keeps a
// pointer to this interface and to the next one, so the limit holds for its code too.
MARSHAL_INTERFACE(IqoFdtParameterHandler4, &IqoFdtParameterHandler4::ReadDeviceParameter,
                  &IqoFdtParameterHandler4::GetParameterValue, &IqoFdtParameterHandler4::SetParameterValue,
                  &IqoFdtParameterHandler4::UploadDeviceParameter,
                  &IqoFdtParameterHandler4::DownloadDeviceParameter,
                  &IqoFdtParameterHandler4::CancelRequestDeviceParameter,
                  &IqoFdtParameterHandler4::BlockingReadDeviceParameter);
// Only reading an attribute crosses. PutParameterAttribute, with which a page sets a display
// value, is not in the list and must be called on the object's own thread.
MARSHAL_INTERFACE(IqoFdtParameterInfo, &IqoFdtParameterInfo::GetParameterAttribute);
MARSHAL_INTERFACE(IqoFdtCommClientOnlineState, &IqoFdtCommClientOnlineState::GoOnline,
                  &IqoFdtCommClientOnlineState::GoOffline);
// Listed as a pair, like the hold above: who advises from another thread must be able to unadvise
// from there.
MARSHAL_INTERFACE(IqoFDTGenericCommService, &IqoFDTGenericCommService::AdviseEventSink,
                  &IqoFDTGenericCommService::UnadviseEventSink);
MARSHAL_INTERFACE(IqoFdtChannelContainer4, &IqoFdtChannelContainer4::DisableCommunication,
                  &IqoFdtChannelContainer4::EnableCommunication);
MARSHAL_INTERFACE(IqoFdtTranslation, &IqoFdtTranslation::Translate);
MARSHAL_INTERFACE(IqoFdtActiveXContainer, &IqoFdtActiveXContainer::FireActiveXMessage);

// The DTM thread's object, called by the DTM object and its connections.
MARSHAL_INTERFACE(IqoFdtDtmThread, &IqoFdtDtmThread::HandleEvent, &IqoFdtDtmThread::SetTimerInterval,
                  &IqoFdtDtmThread::HandleThreadMessage);
MARSHAL_INTERFACE(IDtmThread, &IDtmThread::StopParamUpdate);
MARSHAL_INTERFACE(IqoFDTGenericCommServiceEvents, &IqoFDTGenericCommServiceEvents::OnServiceFinished);
