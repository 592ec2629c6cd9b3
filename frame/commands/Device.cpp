// Work with the device and questions to the DTM.

#include "frame/DataAccess.h"
#include "frame/Documents.h"
#include "frame/Table.h"
#include "frame/commands/Command.h"
#include "frame/windows/Patience.h"

namespace {

constexpr char kNobodyAnswers[] = "nothing answers on this line: \"plug\" puts a device on it";

CComPtr<IXMLDOMDocument2> Ask(Instance& instance, const Answer& answer, const char* what) {
    if (!answer.text.Length()) instance.Refuse(std::string(what) + " is empty");
    return ParseDocument(answer.text, what);
}

std::string Compare(Session& session, Words) {
    Instance& instance = session.frame.Current();
    instance.NeedCommunication();
    const auto document =
        Ask(instance, instance.Do(DTM_METHOD(IDtmOnlineDiagnosis, Compare)), "the comparison");
    const std::string error = SelectText(document, u"//fdt:CommunicationError/@communicationError");
    if (session.frame.cancelled) instance.Refuse("cancelled");
    if (!error.empty()) instance.Refuse("the device could not be compared: " + DescribeError(error));
    return SelectText(document, u"//CompareResult/@statusFlag");
}

std::string CompareWith(Session& session, Words words) {
    Instance& instance = session.frame.Current();
    const auto other = session.frame.Find(words[0]);
    if (!other) throw Refused("there is no instance \"" + words[0] + "\"");
    if (other.get() == &instance) instance.Refuse("name another DTM than itself");
    instance.Do(DTM_METHOD(IDtmDiagnosis, InitCompare), CComBSTR(other->systemTag));
    const Answer answer = instance.Call(DTM_METHOD(IDtmDiagnosis, Compare));
    instance.Do(DTM_METHOD(IDtmDiagnosis, ReleaseCompare));
    if (answer.result != S_OK) instance.Refuse("the data sets could not be compared: " + answer.Describe());
    return answer.flag ? "equal" : "notEqual";
}

std::string Status(Session& session, Words) {
    Instance& instance = session.frame.Current();
    instance.NeedCommunication();
    return SelectText(
        Ask(instance, instance.Do(DTM_METHOD(IDtmOnlineDiagnosis, GetDeviceStatus)), "the device status"),
        u"FDT/DtmDeviceStatus/@fdt:statusFlag");
}

std::string Functions(Session& session, Words) {
    Table table;
    for (const Function& function : session.frame.Current().Functions())
        table.Add({function.id, function.name, function.enabled ? "" : "disabled", function.application});
    return table.Text();
}

std::string Channels(Session& session, Words) {
    Instance& instance = session.frame.Current();
    const Answer answer = instance.Do(DTM_METHOD(IDtmChannel, GetChannels));
    const CComQIPtr<IFdtChannelCollection> collection(answer.object);
    LONG count = 0;
    if (!collection || FAILED(collection->GetCount(&count))) instance.Refuse("it has no channel collection");
    Table table;
    table.Add({"channel", "type", "direction", "read by command"});
    for (LONG i = 1; i <= count; ++i) {
        CComPtr<IUnknown> item;
        collection->GetItem(CComVariant(i), &item);
        const Answer path =
            CallDtm(*session.frame.transcript, instance.name, item, DTM_METHOD(IFdtChannel, GetChannelPath));
        const Answer parameters =
            CallDtm(*session.frame.transcript, instance.name, item,
                    DTM_METHOD(IFdtChannel, GetChannelParameters), CComBSTR(), CComBSTR(kHartProtocol));
        if (!path.Done() || !parameters.Done()) instance.Refuse("a channel does not tell what it is");
        const auto document = ParseDocument(parameters.text, "the channel's document");
        table.Add({path.Text(), SelectText(document, u"//FDTChannel/@fdt:dataType"),
                   SelectText(document, u"//FDTChannel/@fdt:signalType"),
                   SelectText(document, u"//FDTChannel/ReadCommand/@commandNumber")});
    }
    return table.Text();
}

std::string Connect(Session& session, Words) {
    Instance& instance = session.frame.Current();
    if (instance.HasCommunication()) instance.Refuse("it has the line already");
    instance.SetCommunication();
    return session.frame.DeviceOf(instance.systemTag) ? instance.AddressAdvice() : kNobodyAnswers;
}

LONG LanguageOf(const std::string& word) {
    if (EqualIgnoringCase(word, "English")) return 1033;
    if (EqualIgnoringCase(word, "German") || EqualIgnoringCase(word, "Deutsch")) return 1031;
    if (word.find_first_not_of("0123456789") == word.npos) return NumberOf(word);
    throw std::invalid_argument("the languages are English and German");
}

std::string Disconnect(Session& session, Words) {
    Instance& instance = session.frame.Current();
    instance.NeedCommunication();
    WaitForClosed(session.frame, instance);
    instance.ReleaseCommunication();
    return {};
}

std::string Upload(Session& session, Words) {
    session.frame.Current().NeedCommunication();
    session.frame.Current().Upload();
    return {};
}

std::string Download(Session& session, Words) {
    Instance& instance = session.frame.Current();
    instance.NeedCommunication();
    if (!instance.hasSettings &&
        !Agrees(session,
                instance.name +
                    ": its data set was neither uploaded nor loaded, so the settings of the device are "
                    "replaced by defaults and by what you have set, except a few, such as the polling "
                    "address, that stay unless you have set them.",
                "Download it all the same?"))
        return "not downloaded";
    instance.Download();
    return {};
}

constexpr Command kCommands[] = {
    {"connect", "", "hand the line to the DTM; it goes online when it needs the device", Connect},
    {"disconnect", "", "take the line back", Disconnect},
    {"upload", "", "read the data set from the device", Upload},
    {"download", "", "write the data set to the device", Download},
    {"compare", "", "compare the data set with the device", Compare},
    {"compare-with", "NAME", "compare the data set with that of another DTM", CompareWith},
    {"status", "", "ask for the state of the device", Status},
    {"functions", "", "list the functions of the DTM", Functions},
    {"channels", "", "list its process values", Channels},
    {"lock", "", "tell the DTM that somebody else changes the data set",
     [](Session& session, Words) {
         Instance& instance = session.frame.Current();
         instance.Call(DTM_METHOD(IFdtEvents, OnLockDataSet), CComBSTR(instance.systemTag),
                       CComBSTR(u"somebody"));
         return std::string();
     }},
    {"unlock", "", "tell it that the data set is free again",
     [](Session& session, Words) {
         Instance& instance = session.frame.Current();
         instance.Do(DTM_METHOD(IFdtEvents, OnUnlockDataSet), CComBSTR(instance.systemTag),
                     CComBSTR(u"somebody"));
         return std::string();
     }},
    {"language", "LANGUAGE", "English or German, or a number as frames tell it",
     [](Session& session, Words words) {
         Instance& instance = session.frame.Current();
         const LONG language = LanguageOf(words[0]);
         // Numbers are written as texts are, also where the DTM shows them again.
         const LCID before = std::exchange(instance.locale, static_cast<LCID>(language));
         session.frame.FollowLocale();
         try {
             instance.Do(DTM_METHOD(IDtm, SetLanguage), language);
         } catch (...) {
             instance.locale = before;
             throw;
         }
         instance.language = language;
         instance.parameterIds.clear();  // the names have changed
         session.frame.windows.Translate(instance);
         return std::string();
     }},
};

}  // namespace

const CommandGroup kDeviceCommands{"Device", kCommands};
