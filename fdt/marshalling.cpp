// Which methods of the frame a DTM's own threads may call. They see the frame through proxies only.

#include "fdt/fdt.h"
#include "platform/com/marshal.h"

MARSHAL_INTERFACE(IFdtContainer);  // only asked for the others

MARSHAL_INTERFACE(IDtmEvents, &IDtmEvents::OnParameterChanged, &IDtmEvents::OnErrorMessage,
                  &IDtmEvents::OnProgress, &IDtmEvents::OnUploadFinished, &IDtmEvents::OnDownloadFinished,
                  &IDtmEvents::OnApplicationClosed, &IDtmEvents::OnFunctionChanged,
                  &IDtmEvents::OnChannelFunctionChanged, &IDtmEvents::OnPrint, &IDtmEvents::OnNavigation,
                  &IDtmEvents::OnOnlineStateChanged, &IDtmEvents::OnPreparedToRelease,
                  &IDtmEvents::OnPreparedToReleaseCommunication);

MARSHAL_INTERFACE(IDtmStateEvents, &IDtmStateEvents::OnStateChanged);

MARSHAL_INTERFACE(IDtmSingleDeviceDataAccessEvents, &IDtmSingleDeviceDataAccessEvents::OnItemListResponse,
                  &IDtmSingleDeviceDataAccessEvents::OnReadResponse);

// And of the DTM.
MARSHAL_INTERFACE(IDtm, &IDtm::GetFunctions);
