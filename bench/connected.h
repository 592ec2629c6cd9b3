/*
 * Joins a DTM to a scripted channel whose requests a simulated transmitter answers, either inside
 * the request or after a set delay. The constructor configures the DTM, holds it online and only
 * then gives it the channel; `done` tells whether all three steps worked. The destructor goes the
 * other way and waits for the DTM's notice before it takes the channel back.
 */
#pragma once

#include "bench/bench_frame.h"
#include "frame/Hex.h"
#include "frame/Later.h"
#include "frame/transmitters/Transmitter.h"
#include "tests/toolkit/fixtures/ScriptedChannel.h"
#include "toolkit/include/interfaces/Dtm.h"

// A DTM that is online with a simulated Dn7.
struct Connected {
    Connected() : dtm(BenchFrame::Get().Instances(1).front()), channel(ScriptedChannel::Create()) {
        channel->answer = [this](int command, const std::string& data) -> std::optional<std::string> {
            ++exchanges;
            const std::string answer =
                HexFromBytes(device->Execute(static_cast<BYTE>(command), BytesFromHex(data)).data);
            if (!timePerExchange) return answer;
            RunLater(timePerExchange, [this, answer] {
                // Each delayed answer goes to the oldest waiting request, so answers keep the
                // order of the requests.
                const ScriptedChannel::Request request = channel->waiting.front();
                channel->waiting.erase(channel->waiting.begin());
                channel->Answer(request, answer);
            });
            // An empty result leaves the request waiting until the delayed call answers it.
            return {};
        };
        done = dtm.CreateConfigured() && dtm.As<IDtmOnlineHold>()->HoldOnline() == S_OK &&
               dtm.SetCommunication(channel);
    }
    ~Connected() {
        VARIANT_BOOL released = VARIANT_FALSE;
        dtm.dtm->PrepareToReleaseCommunication(&released);
        BenchFrame::Get().container->WaitFor("OnPreparedToReleaseCommunication");
        dtm.ReleaseCommunication();
        dtm.PrepareToRelease();
    }

    DtmInstance dtm;
    CComPtr<ScriptedChannel> channel;
    std::unique_ptr<Transmitter> device = MakeTransmitter("Dn7");
    int exchanges = 0;
    DWORD timePerExchange = 0;  // milliseconds; without it answers come inside the request
    bool done = false;
};
