// Each method that a frame calls, as a command of its own.

#include "frame/Documents.h"
#include "frame/Incoming.h"
#include "frame/channel/Channel.h"
#include "frame/commands/Command.h"

namespace {

// Documents are long: a word with one of these prefixes stands for one.
constexpr struct {
    // The first prefix that fits wins. No prefix here is the beginning of another, so the order of
    // the rows does not matter as long as that holds.
    std::string_view prefix;
    CComBSTR (*make)(std::string_view word);
} kDocuments[] = {
    {"user:", UserDocument},
    {"phase:", OperationPhaseDocument},
    {"function:", FunctionCallDocument},
    {"item:", ItemSelectionDocument},
    {"label:", SystemGuiLabelDocument},
    {"@", [](std::string_view path) { return CComBSTR(TextOfFile(std::string(path))); }},
};

// Makes the text for one argument: "null" gives a BSTR without a string, "function:12" hands "12"
// to FunctionCallDocument, "@a.xml" becomes what the file a.xml holds, and a word that fits none
// of these goes as it was typed.
CComBSTR TextArgument(const std::string& word) {
    if (word == "null") return {};
    for (const auto& document : kDocuments) {
        if (word.starts_with(document.prefix))
            return document.make(std::string_view(word).substr(document.prefix.size()));
    }
    return CComBSTR(word);
}

template <class Parameter>
auto Argument(const std::string& word) {
    // The branches may return different types, since only the chosen one is compiled for a given
    // Parameter. VARIANT_BOOL is a plain short in the Windows headers, so a parameter declared as
    // short is read as on or off too.
    if constexpr (std::is_same_v<Parameter, BSTR>)
        return TextArgument(word);
    else if constexpr (std::is_same_v<Parameter, VARIANT_BOOL>)
        return ToFlag(OnOrOff(word));
    else
        return NumberOf(word);
}

// BSTR is itself a pointer to characters. Without the exception, a method that ends with a text to
// pass in would lose that argument.
template <class Parameter>
inline constexpr bool isOut = std::is_pointer_v<Parameter> && !std::is_same_v<Parameter, BSTR>;

// A null string means that the answer carries no text, so it is described instead. An empty string
// that was allocated is not null and counts as text.
std::string TextOf(const Answer& answer) {
    return answer.text.m_str ? answer.Text() : answer.Describe();
}

// Takes one word for each argument but the last, which the DTM answers.
template <class Interface, class... Parameters>
std::string CallMethod(Session& session, Words words, const Method<Interface, Parameters...>& method) {
    using All = std::tuple<Parameters...>;
    // The bool counts as 1 when the last parameter is an out pointer: BSTR, BSTR, VARIANT_BOOL*
    // takes 3 - 1 = 2 words, and BSTR, BSTR takes 2 - 0 = 2. A method without parameters does not
    // compile here, as there is no last type to ask for.
    constexpr size_t count =
        sizeof...(Parameters) - isOut<std::tuple_element_t<sizeof...(Parameters) - 1, All>>;
    // Unfolds to one Argument call for each index below count, typed by the parameter in that
    // place. A word left out becomes "null", which for a text is a BSTR without a string; words
    // beyond count are passed over. The converted values are temporaries that live until the whole
    // return expression is done, so they outlast the call that uses them.
    return [&]<size_t... index>(std::index_sequence<index...>) {
        return TextOf(session.frame.Current().Do(
            method,
            Argument<std::tuple_element_t<index, All>>(index < words.size() ? words[index] : "null")...));
    }
    (std::make_index_sequence<count>());
}

// One step of the life cycle that hands over an object.
template <void (Instance::*step)()>
std::string Step(Session& session, Words) {
    (session.frame.Current().*step)();
    return {};
}

// DTMs leave the flag of this method as it is.
std::string TellOfLock(Session& session, Words words) {
    Instance& instance = session.frame.Current();
    // Both words go over as typed: "null" and the prefixes of kDocuments have no meaning here,
    // unlike in CallMethod. Both must be there, since neither index is checked.
    const Answer answer =
        instance.Call(DTM_METHOD(IFdtEvents, OnLockDataSet), CComBSTR(words[0]), CComBSTR(words[1]));
    // Only the result code decides. Anything but S_OK is refused, S_FALSE included, although COM
    // counts that as a success.
    if (answer.result != S_OK) instance.Refuse("IFdtEvents.OnLockDataSet answered " + answer.Describe());
    return answer.Describe();
}

// One row of the table: METHOD(IDtm, Config, ...) is named "IDtm.Config" and goes through
// CallMethod. How the words are converted follows from the parameter types of the method, so a
// change to the arguments text does not change the call.
#define METHOD(Interface, Name, arguments, help)                                                \
    {                                                                                           \
#Interface "." #Name, arguments, help,                                                  \
            [](Session & session,                                                               \
               Words words) { return CallMethod(session, words, DTM_METHOD(Interface, Name)); } \
    }

// clang-format off
constexpr Command kCommands[] = {
    {"IPersistPropertyBag.InitNew", "", "begin a new data set", Step<&Instance::InitNew>},
    {"IPersistPropertyBag.Load", "", "load the data set as last saved",
     [](Session& session, Words) {
         Instance& instance = session.frame.Current();
         instance.Load(Bytes(instance.dataSet));
         return std::string();
     }},
    {"IPersistPropertyBag.Save", "", "save the data set and keep it in memory",
     [](Session& session, Words) { return std::to_string(session.frame.Current().Save().size()) + " bytes"; }},
    {"IDtm.Environment", "", "hand over the frame, by Environment2 for FDT 1.2.1", Step<&Instance::Environment>},
    {"IDtm.InitNew", "[TYPE]", "choose a device type by name or number",
     [](Session& session, Words words) {
         // TYPE may be left out, so the size is asked before the first word is read.
         session.frame.Current().ChooseDeviceType(words.empty() ? "" : words[0]);
         return std::string();
     }},
    METHOD(IDtm, Config, "user:LEVEL", "observer, operator, maintenance or planningEngineer"),
    {"IDtm.SetCommunication", "", "hand over the channel", Step<&Instance::SetCommunication>},
    METHOD(IDtm, PrepareToRelease, "", "the answer is OnPreparedToRelease"),
    METHOD(IDtm, PrepareToReleaseCommunication, "", "the answer is OnPreparedToReleaseCommunication"),
    METHOD(IDtm, ReleaseCommunication, "", "take the channel back"),
    METHOD(IDtm, PrepareToDelete, "", "the device leaves the project"),
    METHOD(IDtm, SetLanguage, "NUMBER", "1033 English, 1031 German"),
    METHOD(IDtm, GetFunctions, "phase:PHASE", "the DTM's functions"),
    METHOD(IDtm, InvokeFunctionRequest, "INVOKEID function:ID", "start a function without user interface"),
    METHOD(IDtm, PrivateDialogEnabled, "on|off", "allow the DTM windows of its own"),
    METHOD(IDtm2, SystemGuiLabel, "label:TEXT", "the name of the device in the frame"),
    METHOD(IDtmInformation, GetInformation, "", "the DTM and its device types"),
    {"IDtmInformation2.GetDeviceIdentificationInformation", "[TYPE]", "how to recognise the devices of a type",
     [](Session& session, Words words) {
         // Not a METHOD row, because the typed word is no argument yet: DeviceType turns it into
         // one, and the protocol is added without being asked for.
         Instance& instance = session.frame.Current();
         return TextOf(instance.Do(DTM_METHOD(IDtmInformation2, GetDeviceIdentificationInformation),
                                   instance.DeviceType(words.empty() ? "" : words[0]), CComBSTR(kHartProtocol)));
     }},
    METHOD(IDtmActiveXInformation, GetActiveXGuid, "function:ID", "the control of a function"),
    METHOD(IDtmActiveXInformation, GetActiveXProgId, "function:ID", "the same by name"),
    METHOD(IDtmDocumentation, GetDocumentation, "function:ID", "a function, to be printed"),
    METHOD(IFdtEvents, OnChildParameterChanged, "TAG", "news of a device below"),
    METHOD(IFdtEvents, OnParameterChanged, "TAG @FILE", "another DTM of the device has changed values"),
    {"IFdtEvents.OnLockDataSet", "TAG USER", "another DTM of the device holds the lock", TellOfLock},
    METHOD(IFdtEvents, OnUnlockDataSet, "TAG USER", "it has given the lock back"),
    METHOD(IDtmParameter, GetParameters, "[PATH]", "the data set as a document"),
    METHOD(IDtmParameter, SetParameters, "PATH @FILE", "take values from such a document"),
    METHOD(IDtmOnlineParameter, UploadRequest, "INVOKEID [PATH]", "the answer is OnUploadFinished"),
    METHOD(IDtmOnlineParameter, DownloadRequest, "INVOKEID [PATH]", "the answer is OnDownloadFinished"),
    METHOD(IDtmOnlineParameter, CancelAction, "INVOKEID", "cancel an upload or download"),
    METHOD(IDtmDiagnosis, Verify, "", "check the data set"),
    METHOD(IDtmDiagnosis, InitCompare, "TAG", "begin to compare with another instance"),
    METHOD(IDtmDiagnosis, Compare, "", "compare the data sets"),
    METHOD(IDtmDiagnosis, ReleaseCompare, "", "end it"),
    METHOD(IDtmOnlineDiagnosis, Compare, "", "compare the data set with the device"),
    METHOD(IDtmOnlineDiagnosis, GetDeviceStatus, "", "the state of the device"),
    METHOD(IDtmSingleDeviceDataAccess, ItemListRequest, "INVOKEID", "the answer is OnItemListResponse"),
    METHOD(IDtmSingleDeviceDataAccess, ReadRequest, "INVOKEID item:ID", "the answer is OnReadResponse"),
    METHOD(IDtmSingleDeviceDataAccess, WriteRequest, "INVOKEID @FILE", "the answer is OnWriteResponse"),
    METHOD(IDtmSingleDeviceDataAccess, CancelRequest, "INVOKEID", "cancel one of these"),
    METHOD(IDtmSingleInstanceDataAccess, GetItemList, "", "the items of the data set"),
    METHOD(IDtmSingleInstanceDataAccess, Read, "item:ID", "the value of one"),
    METHOD(IDtmSingleInstanceDataAccess, Write, "@FILE", "change values"),
};
// clang-format on

}  // namespace

// The table is local to this file, so other files reach its commands through this object. A const
// at namespace scope is local as well unless an extern declaration comes first.
const CommandGroup kMethodCommands{"Single calls", kCommands};
