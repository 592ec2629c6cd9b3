#pragma once

// One DTM of the project, from its creation to its release.
//
// The steps and roads below do what a frame does and throw Refused when the DTM does not go along.

#include <map>
#include <set>

#include "frame/Call.h"
#include "frame/Container.h"
#include "frame/channel/Channel.h"

class Frame;

using Bytes = std::vector<BYTE>;

inline constexpr LONG kEnglish = 1033;
inline constexpr LONG kGerman = 1031;

struct Refused : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// An entry of the DTM's function menu.
struct Function {
    std::string id;
    std::string name;
    bool enabled;
    std::string application;
};

class Instance : public std::enable_shared_from_this<Instance> {
public:
    // Creates the DTM object. Several instances may serve the device with the same system tag.
    Instance(Frame& frame, std::string name, std::string systemTag, std::string progId);
    ~Instance();

    const std::string name;
    const std::string systemTag;
    const std::string progId;

    // --- Calls ---

    template <class MethodOfDtm, class... Arguments>
    Answer Call(const MethodOfDtm& method, const Arguments&... arguments) {
        return CallDtm(*m_transcript, name, CComPtr<IUnknown>(m_dtm), method, arguments...);
    }
    // The same, once the DTM has gone offline or ended a cancelled transfer; throws unless it is done.
    template <class MethodOfDtm, class... Arguments>
    Answer Do(const MethodOfDtm& method, const Arguments&... arguments) {
        WaitWhileEnding();
        Answer answer = Call(method, arguments...);
        if (!answer.Done()) RefuseCall(method.name, answer);
        return answer;
    }
    [[noreturn]] void Refuse(const std::string& why) const;

    // --- Life cycle ---

    void InitNew();
    void Load(std::span<const BYTE> dataSet);
    void Environment();
    // One of the DTM's device types as a document, by name or by number from 1 on; empty: the first.
    CComBSTR DeviceType(const std::string& type);
    std::vector<std::string> DeviceTypes();  // their names
    void ChooseDeviceType(const std::string& type);
    void Configure(const std::string& userLevel);
    void SetCommunication();
    void ReleaseCommunication();  // waits until the DTM is prepared
    Bytes Save();
    void SaveIfPossible();
    // Whether the project file holds the data set as it is now.
    bool IsInProject();
    void PrepareToRelease();  // waits until the DTM is prepared
    void Delete();
    // Ends it in whatever state it is; for the end of the program.
    void Abandon();

    bool HasCommunication() const { return m_communicating; }
    void NeedCommunication() const {
        if (!HasCommunication()) Refuse("it has no line: connect first");
    }

    // --- Work with the device ---

    // Each waits for its end and throws when the DTM tells of a failure.
    void Upload();
    void Download();
    // Lets a transfer end early. Who waits for the line otherwise, or is cancelled again, loses it.
    void Cancel();

    std::vector<Function> Functions();
    std::string ChosenDeviceType();  // its name; empty: none yet
    // What to do when the device on the line has another address than the DTM asks for; else empty.
    std::string AddressAdvice();
    // For people: "offline", "connected" (it may use the line), "online".
    std::string State() const;

    // A new id for a request, readable in the transcript.
    CComBSTR NewInvokeId(const char* purpose);
    // Waits, serving everybody, until the news with this key has come, and takes it. Throws when the DTM, the
    // line and the frame have been silent for two minutes. `left`: what one that is cancelled leaves behind.
    std::string WaitFor(const std::string& key, const std::string& left = "");

    // --- For the container ---

    Frame& GetFrame() const { return m_frame; }
    const CComPtr<IUnknown>& GetDtm() const { return m_dtm; }
    // Results by invoke id, notices by the name of the method.
    void Tell(const std::string& key, const std::string& value) { m_news[key] = value; }
    // The DTM asks to be saved: that happens when the frame is idle.
    void SaveSoon();
    void SaveIfAsked();

    CComPtr<Channel> channel;
    Bytes dataSet;              // as last saved
    Bytes dataSetInProject;     // as it stands in the project file
    bool hasSettings = false;   // it was loaded, or is the device's
    LONG language = kEnglish;   // that the user has chosen
    LCID locale;                // how numbers are written while people work with it
    bool locked = false;        // the frame has granted the lock of the data set
    bool online = false;        // the DTM has a connection to the device
    bool goingOffline = false;  // by itself; it refuses most calls until that is done
    bool mayTransfer = false;   // what a user interface has left to it by closing
    // By key and name, once they are known (DataAccess.cpp)
    std::map<std::string, std::set<std::string>> parameterIds;

private:
    using Request = Method<IDtmOnlineParameter, BSTR, BSTR, VARIANT_BOOL*>;
    void Transfer(const Request& request, const char* what, const std::string& left = "");
    std::vector<CComPtr<IXMLDOMNode>> TypeElements();
    std::string TextInDocument(const char16_t* query);  // of the data set; empty: none
    void WaitWhileEnding();
    [[noreturn]] void RefuseCall(const char* method, const Answer& answer) const;
    CComBSTR Tag() const { return CComBSTR(systemTag); }

    Frame& m_frame;
    std::shared_ptr<Transcript> m_transcript;
    CComPtr<Container> m_container;
    CComPtr<IUnknown> m_dtm;
    std::map<std::string, std::string> m_news;
    CComBSTR m_transfer;    // that runs and is not cancelled
    bool m_ending = false;  // it was cancelled, and the DTM still has the data set locked
    bool m_communicating = false;
    bool m_saveAsked = false;
    unsigned m_requests = 0;
};
