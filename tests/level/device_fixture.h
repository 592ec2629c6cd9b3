#pragma once

// A DTM of the Level library with a simulated transmitter on the line.

#include "Tervin Dq7 Level/Profile.h"
#include "Tervin Dq7 Level/tables/LevelTables.h"
#include "frame/Hex.h"
#include "frame/transmitters/Transmitter.h"
#include "tests/toolkit/fixtures/LibraryTest.h"

class LevelTest : public LibraryTest {
protected:
    static constexpr int kLevel = 0, kPressure = 1;  // places in the list of device types

    LevelTest() : LibraryTest("TervinDq7LvlDTM.so", CLSID_Tervin_Dq7_Level, level::Tables().texts) {}

    void PlugIn(int deviceType) override {
        transmitter = MakeTransmitter(deviceType == kLevel ? "Dq7-Level" : "Dq7-Pressure");
        Tell("constant");
    }
    // What the transmitter refuses is answered with its code.
    std::optional<std::string> Execute(int command, const std::string& data) override {
        const HartAnswer answer = transmitter->Execute(static_cast<BYTE>(command), BytesFromHex(data));
        if (!answer.answered) return {};
        channel->responseCodes[command] = answer.responseCode;
        return HexFromBytes(answer.data);
    }
    // "set table.points 5": words for the transmitter.
    std::string Tell(const std::string& line) {
        std::istringstream stream(line);
        const std::vector<std::string> words{std::istream_iterator<std::string>(stream), {}};
        return transmitter->Configure(words);
    }

    // "131 0230": a master other than the DTM sends it.
    void Command(const std::string& line) {
        const size_t blank = line.find(' ');
        const HartAnswer answer = transmitter->Execute(static_cast<BYTE>(std::stoi(line.substr(0, blank))),
                                                       BytesFromHex(line.substr(blank)));
        EXPECT_EQ(answer.responseCode, 0) << line;
    }

    // The data set goes to a new DTM object, which has the same device on the line.
    void Reopen() {
        const Bytes stored = dtm.Save();
        TearDown();
        channel->answer = [this](int command, const std::string& data) { return Answer(command, data); };
        parameters.Release();
        dtm.dtm.Release();
        ASSERT_TRUE(dtm.Create() && dtm.Load(stored) && dtm.Environment() && dtm.Config());
        parameters = dtm.As<IqoFdtParameterHandler4>();
        requests.clear();
        GoOnline();
    }

    bool Upload() { return Transfer(&IDtmOnlineParameter::UploadRequest, "OnUploadFinished"); }
    bool Download() { return Transfer(&IDtmOnlineParameter::DownloadRequest, "OnDownloadFinished"); }

    std::unique_ptr<Transmitter> transmitter;

private:
    bool Transfer(HRESULT (IDtmOnlineParameter::*request)(BSTR, BSTR, VARIANT_BOOL*), const char* end) {
        requests.clear();
        frame->Take();
        VARIANT_BOOL accepted = VARIANT_FALSE;
        const CComQIPtr<IDtmOnlineParameter> transfers(dtm.dtm);
        if ((transfers.p->*request)(CComBSTR(u"7"), nullptr, &accepted) != S_OK || !accepted) return false;
        return frame->WaitFor(std::string(end) + "(7, ", 60000) && frame->Has(std::string(end) + "(7, -1");
    }
};
