/*
 * Takes one DTM object from creation to release and turns its refusals into exceptions. Most steps
 * go through Do, which first lets an ending transfer or connection finish. Work that the DTM ends
 * later is a request followed by WaitFor: Tell files the result under its invoke id or the notice
 * under its method name, and WaitFor takes it out. An instance gets its data by InitNew or Load,
 * then its environment and configuration, and a line only after that; the line is given back
 * before the release.
 */
#include "frame/Instance.h"

#include <algorithm>
#include <charconv>

#include "frame/DataBag.h"
#include "frame/Documents.h"
#include "frame/Frame.h"
#include "frame/Later.h"

namespace {

constexpr DWORD kLongestSilence = 120000;  // milliseconds without any news
// For a DTM that goes offline. A call from inside one of its own would wait for itself.
constexpr DWORD kLongestEnd = 10000;
constexpr char16_t kTypeName[] = u"fdt:VersionInformation/@name";

CComPtr<IStream> StreamOf(std::span<const BYTE> data) {
    CComPtr<IStream> stream;
    if (FAILED(CreateStreamOnHGlobal(nullptr, TRUE, &stream)) ||
        FAILED(WriteAll(stream, data.data(), static_cast<ULONG>(data.size()))))
        throw std::bad_alloc();
    // Writing leaves the position behind the data, where a reader would find nothing.
    stream->Seek({0}, STREAM_SEEK_SET, nullptr);
    return stream;
}

Bytes BytesOf(IStream* stream) {
    STATSTG status{};
    stream->Stat(&status, STATFLAG_NONAME);
    Bytes data(status.cbSize.QuadPart);
    // The DTM's writing has moved the position to the end. If reading fails, the result is empty,
    // not half filled.
    stream->Seek({0}, STREAM_SEEK_SET, nullptr);
    if (FAILED(ReadAll(stream, data.data(), static_cast<ULONG>(data.size())))) data.clear();
    return data;
}

}  // namespace

Instance::Instance(Frame& frame, std::string name, std::string systemTag, std::string progId)
    : name(std::move(name)),
      systemTag(std::move(systemTag)),
      progId(std::move(progId)),
      locale(frame.locale),
      m_frame(frame),
      m_transcript(frame.transcript) {
    CLSID clsid;
    if (FAILED(CLSIDFromProgID(ToUtf16(this->progId).c_str(), &clsid)))
        throw Refused("no DTM \"" + this->progId + "\" is registered: \"register\" its library first");
    const auto call = m_transcript->Begin('>', this->name + " CoCreateInstance(\"" + this->progId + "\")");
    const HRESULT result = m_dtm.CoCreateInstance(clsid);
    m_transcript->End(call, DescribeResult(result));
    if (FAILED(result)) throw Refused("the DTM object cannot be created: " + DescribeResult(result));
    // The channel gets a way to look up the device, not the device itself, so one that is plugged
    // in later can be found. The frame is captured by reference and has to outlive these lookups.
    channel = Channel::Create(this->name, m_transcript,
                              [&frame, tag = this->systemTag] { return frame.DeviceOf(tag); });
}

Instance::~Instance() {
    if (channel) channel->Close();
}

void Instance::Refuse(const std::string& why) const {
    throw Refused(name + ": " + why);
}

void Instance::RefuseCall(const char* method, const Answer& answer) const {
    std::string why = method;
    why += " answered ";
    why += answer.Describe();
    Refuse(why);
}

// --- Life cycle -------------------------------------------------------------------------------------------

void Instance::InitNew() {
    if (m_frame.switches.keepsStreams)
        Do(DTM_METHOD(IPersistStreamInit, InitNew));
    else
        Do(DTM_METHOD(IPersistPropertyBag, InitNew));
}

void Instance::Load(std::span<const BYTE> data) {
    if (m_frame.switches.keepsStreams)
        Do(DTM_METHOD(IPersistStreamInit, Load), StreamOf(data).p);
    else
        Do(DTM_METHOD(IPersistPropertyBag, Load), static_cast<IPropertyBag*>(DataBag::Create(data)),
           static_cast<IErrorLog*>(nullptr));
    // Reached only when the DTM has accepted the data; after a refusal the former data set and
    // flag still hold.
    dataSet.assign(data.begin(), data.end());
    hasSettings = true;
}

Bytes Instance::Save() {
    if (m_frame.switches.keepsStreams) {
        const CComPtr<IStream> stream = StreamOf({});
        Do(DTM_METHOD(IPersistStreamInit, Save), stream.p, BOOL{TRUE});
        dataSet = BytesOf(stream);
    } else {
        const CComPtr<DataBag> bag = DataBag::Create();
        // The flags clear the DTM's mark of unsaved changes and ask for all properties, not just
        // changed ones, as the bag starts empty.
        Do(DTM_METHOD(IPersistPropertyBag, Save), static_cast<IPropertyBag*>(bag), BOOL{TRUE}, BOOL{TRUE});
        dataSet = bag->Data();
    }
    return dataSet;
}

void Instance::SaveIfPossible() {
    try {
        Save();
    } catch (const Refused&) {  // it is in no state to be saved: what was saved last counts
    }
}

bool Instance::IsInProject() {
    // When the DTM refuses to save, the comparison uses the data set that was saved last.
    SaveIfPossible();
    return dataSet == dataSetInProject;
}

void Instance::SaveSoon() {
    // One timer is enough for many requests. It holds the instance weakly, because the instance
    // may be removed before the timer runs.
    if (std::exchange(m_saveAsked, true)) return;
    RunLater(0, [self = weak_from_this()] {
        if (const auto instance = self.lock()) instance->SaveIfAsked();
    });
}

void Instance::SaveIfAsked() {
    // Both the timer and Frame::Serve come here, and the first takes the request. The flag falls
    // before saving, so that a request made during the save counts as a new one.
    if (!std::exchange(m_saveAsked, false)) return;
    if (m_frame.switches.savesOnRequest) SaveIfPossible();
    // Windows upload and download, too: the data set tells it, no notice does. All DTMs of the device have
    // its values then.
    auto all = m_frame.Siblings(*this);
    all.push_back(shared_from_this());
    if (std::ranges::all_of(all, [](const auto& each) { return each->hasSettings; })) return;
    // Call instead of Do, so that a refusal by the DTM is not thrown from here. The question is
    // skipped once all instances of the device have settings.
    const std::string document = Call(DTM_METHOD(IDtmParameter, GetParameters), CComBSTR()).Text();
    if (document.find("dataSetState=\"allDataLoaded\"") == document.npos) return;
    for (const auto& each : all) each->hasSettings = true;
}

void Instance::Environment() {
    // It cannot be made in the constructor, where shared_from_this does not work yet. Later calls
    // hand out the same container.
    if (!m_container) m_container = Container::Create(shared_from_this());
    IFdtContainer* container = m_container;
    if (m_frame.switches.newerFrame)
        Do(DTM_METHOD(IDtm2, Environment2), Tag(), container, FrameVersionDocument(true));
    else
        Do(DTM_METHOD(IDtm, Environment), Tag(), container);
}

std::vector<CComPtr<IXMLDOMNode>> Instance::TypeElements() {
    return SelectNodes(
        ParseDocument(Do(DTM_METHOD(IDtmInformation, GetInformation)).text, "the DTM's information"),
        u"//fdt:DtmDeviceType");
}

std::vector<std::string> Instance::DeviceTypes() {
    std::vector<std::string> names;
    for (const auto& type : TypeElements()) names.push_back(SelectText(type, kTypeName));
    return names;
}

CComBSTR Instance::DeviceType(const std::string& type) {
    const auto types = TypeElements();
    // from_chars leaves the number alone when there are no digits, so a plain name keeps 0, which
    // fits no position. "2" fits at i = 1, the second type; empty text starts with 1 and takes the
    // first.
    size_t number = type.empty() ? 1 : 0;
    std::from_chars(type.data(), type.data() + type.size(), number);
    std::string known;
    for (size_t i = 0; i < types.size(); ++i) {
        const std::string name = SelectText(types[i], kTypeName);
        if (i + 1 == number || ToUpper(name) == ToUpper(type)) return DeviceTypeDocument(XmlOf(types[i]));
        known += (known.empty() ? "\"" : ", \"") + name + "\"";
    }
    Refuse("the DTM has no device type \"" + type + "\"; it has " + known);
}

void Instance::ChooseDeviceType(const std::string& type) {
    Do(DTM_METHOD(IDtm, InitNew), DeviceType(type));
}

void Instance::Configure(const std::string& userLevel) {
    Do(DTM_METHOD(IDtm, Config), UserDocument(userLevel));
    Do(DTM_METHOD(IDtm, SetLanguage), language);
}

void Instance::SetCommunication() {
    // Set before the DTM gets the channel, since it may call the channel from within
    // SetCommunication.
    channel->newerFrame = m_frame.switches.newerFrame;
    Do(DTM_METHOD(IDtm, SetCommunication), static_cast<IFdtCommunication*>(channel));
    m_communicating = true;
}

void Instance::ReleaseCommunication() {
    // An old notice would end the wait below at once. It must go before the call, because the new
    // one may arrive while the call is still running.
    m_news.erase("OnPreparedToReleaseCommunication");
    Do(DTM_METHOD(IDtm, PrepareToReleaseCommunication));
    WaitFor("OnPreparedToReleaseCommunication");
    Do(DTM_METHOD(IDtm, ReleaseCommunication));
    // If a step above throws, the flag stays and the instance still counts as connected.
    m_communicating = false;
}

void Instance::PrepareToRelease() {
    m_news.erase("OnPreparedToRelease");
    Do(DTM_METHOD(IDtm, PrepareToRelease));
    WaitFor("OnPreparedToRelease");
}

void Instance::Delete() {
    Do(DTM_METHOD(IDtm, PrepareToDelete));
    PrepareToRelease();
}

void Instance::Abandon() {
    channel->ClearFaults();
    try {
        // The line goes first. If the DTM refuses that, the exception skips PrepareToRelease as
        // well.
        if (m_communicating) ReleaseCommunication();
        PrepareToRelease();
    } catch (const std::exception&) {  // it was not in a state to be released; nobody is left to care
    }
}

// --- Work with the device ---------------------------------------------------------------------------------

std::string Instance::TextInDocument(const char16_t* query) {
    const Answer answer = Call(DTM_METHOD(IDtmParameter, GetParameters), CComBSTR());
    // A DTM without a document is no error here, but one that is not well formed makes
    // ParseDocument throw.
    if (!answer.Done() || !answer.text.Length()) return {};
    return SelectText(ParseDocument(answer.text, "the data set's document"), query);
}

std::string Instance::ChosenDeviceType() {
    return TextInDocument(u"//fdt:DtmDeviceType/fdt:VersionInformation/@name");
}

std::string Instance::AddressAdvice() {
    const auto device = m_frame.DeviceOf(systemTag);
    if (!device) return {};
    const std::string address = std::to_string(device->PollingAddress());
    const std::string asked = TextInDocument(u"FDT/DtmDevice/BusInformation/SlaveAddress/@slaveAddress");
    // Without an address in the document there is no advice. With the device at 3 and "0" in the
    // document, the text names both and suggests setting 3.
    return asked.empty() || asked == address
               ? ""
               : "this device has address " + address + ", the DTM asks for " + asked +
                     ": \"set PollAddress " + address + "\" brings them together";
}

std::string Instance::State() const {
    // The order matters: an instance that is online usually has its line too, and "online" says
    // more.
    return online ? "online" : m_communicating ? "connected" : "offline";
}

std::vector<Function> Instance::Functions() {
    const Answer answer = Do(DTM_METHOD(IDtm, GetFunctions), OperationPhaseDocument("notSupported"));
    std::vector<Function> functions;
    // Entries are found at any depth. One without Status/@enabled gives empty text, which differs
    // from "0", and so counts as enabled.
    for (const auto& function :
         SelectNodes(ParseDocument(answer.text, "the function list"), u"//*[@functionId]"))
        functions.push_back({SelectText(function, u"@functionId"), SelectText(function, u"@fdt:name"),
                             SelectText(function, u"Status/@enabled") != "0",
                             SelectText(function, u"appId:ApplicationId/@applicationId")});
    return functions;
}

CComBSTR Instance::NewInvokeId(const char* purpose) {
    // The counter never restarts within an instance, so a late answer to an old request cannot
    // pass for a new one. The first upload of "T1" gets "T1-upload-1" if no request came before.
    return CComBSTR(name + "-" + purpose + "-" + std::to_string(++m_requests));
}

std::string Instance::WaitFor(const std::string& key, const std::string& left) {
    // Messages are served during the wait, and one of them may remove this instance from the
    // frame.
    const auto alive = shared_from_this();
    for (;;) {
        // News is looked for before the cancel flag, so an answer that is already there wins over
        // a cancel. Taking it out keeps it from answering a later wait.
        const auto found = m_news.extract(key);
        if (found) return found.mapped();
        if (m_frame.cancelled) Refuse("cancelled" + left);
        // The time limits one silence, not the whole wait: any news starts it again.
        if (!m_transcript->WaitForNews(kLongestSilence)) Refuse("there is no answer to \"" + key + "\"");
    }
}

void Instance::WaitWhileEnding() {
    const auto alive = shared_from_this();
    const DWORD begin = GetTickCount();
    const auto busy = [this] { return goingOffline || (m_ending && locked); };
    // Each round waits only for what is left: after 4000 milliseconds, at most 6000 more.
    for (DWORD passed = 0; busy() && passed < kLongestEnd; passed = GetTickCount() - begin)
        m_transcript->WaitForNews(kLongestEnd - passed);
    // Cleared even when time ran out, so that the next call does not wait for the same transfer
    // again.
    m_ending = false;
}

void Instance::Transfer(const Request& request, const char* what, const std::string& left) {
    // Stored before the request goes out, because Cancel may come while the DTM is still inside
    // that call.
    m_transfer = NewInvokeId(what);
    // A copy, since Cancel empties m_transfer while the wait below still needs the id.
    const std::string id = ToUtf8(m_transfer.View());
    // Empties m_transfer on every way out, exceptions included, so that a later Cancel does not
    // name a finished transfer.
    const struct Ended {
        ~Ended() { transfer.Empty(); }
        CComBSTR& transfer;
    } ended{m_transfer};
    Do(request, CComBSTR(id), CComBSTR());
    // A transfer that succeeds in spite of a cancel counts as done.
    if (WaitFor(id, left) == "TRUE") return;
    Refuse(m_frame.cancelled ? "cancelled" + left : std::string("the ") + what + " has failed");
}

void Instance::Upload() {
    Transfer(DTM_METHOD(IDtmOnlineParameter, UploadRequest), "upload");
}

void Instance::Download() {
    Transfer(DTM_METHOD(IDtmOnlineParameter, DownloadRequest), "download",
             ": the device may have a part of the new values");
}

void Instance::Cancel() {
    // Taking the id out makes a second Cancel find none, so it falls through to interrupting the
    // line.
    const CComBSTR transfer = std::exchange(m_transfer, {});
    // Call instead of Do, which would first wait for an ending. If the DTM refuses to cancel,
    // m_ending stays false and the line may be interrupted instead.
    m_ending = transfer.Length() && Call(DTM_METHOD(IDtmOnlineParameter, CancelAction), transfer).Done();
    if (m_ending) {
        m_frame.windows.ShowProgress(name, "", 0, false);
        channel->RefuseConnections();
    } else if (!channel->Awaited().empty() || m_transcript->InCall()) {
        // Reached only while the channel awaits something or a call is running; an idle instance
        // keeps its line.
        channel->Interrupt();
    }
}
