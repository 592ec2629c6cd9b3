#pragma once

// What a HART connection asks of its protocol: how the DTM's parameters become commands, and answers become
// parameters. CqoFDT_HartProtocolImpl is the one that all libraries use.

#include <vector>

#include "toolkit/include/qoFDT_BaseProtocolImpl.h"
#include "toolkit/include/qoFDT_HartRecords.h"

class HartProtocol : public CqoFDT_BaseProtocolImpl {
public:
    // From the device's connection parameters.
    virtual HRESULT PrepareConnectRequest(HARTConnectRequestInfo* request) = 0;

    // The command that reads or writes a parameter. Fails when the device has none. A write command carries
    // other parameters too: their display values, or with `stored` their stored ones.
    virtual HRESULT ReadRequest(const VARIANT& paramId, HARTTransactRequestInfo* request) = 0;
    virtual HRESULT WriteRequest(const VARIANT& paramId, const VARIANT& value, bool stored,
                                 HARTTransactRequestInfo* request) = 0;

    // The commands that transfer a list of parameters, in their order. mode -1 writes the data set's values,
    // else display values are written.
    virtual HRESULT UploadRequests(const VARIANT& listId, std::vector<HARTTransactRequestInfo>* requests) = 0;
    virtual HRESULT DownloadRequests(const VARIANT& listId, LONG mode,
                                     std::vector<HARTTransactRequestInfo>* requests) = 0;

    // Takes an answer. `response` is null when there was none: the frame refused the request, it did not
    // answer in time, or its document could not be read. The parameters that the answer carries are told
    // their values (or the failure), and their ids added to `received` (may be null).
    virtual CommandOutcome DistributeResponse(const HARTTransactRequestInfo& request,
                                              const HARTTransactResponseInfo* response,
                                              std::vector<DWORD>* received) = 0;
    // The same without touching the parameters: hands out the value of the parameter that was asked for;
    // VT_EMPTY after a write that the device answered without data.
    virtual CommandOutcome ExtractResponse(const HARTTransactRequestInfo& request,
                                           const HARTTransactResponseInfo* response, VARIANT* value) = 0;

    // What device methods and pages judge their last command by. Both functions above store it; whoever
    // waited for an answer while others came in stores that of his own again.
    virtual void StoreResponseCode(const CommandOutcome& outcome) = 0;
};
