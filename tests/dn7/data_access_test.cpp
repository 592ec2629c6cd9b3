// Single values of the data set and of the device, as the frame asks for them.

#include "tests/dn7/device_fixture.h"
#include "tests/fdt/schemas.h"

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// The parameter in which the DTM counts who holds it online. It is not given out as a data item:
// asked for as "10", it is answered with invalidValue.
constexpr DWORD kHolds = 10;

// <DtmItemSelection> or <DtmItem> elements as a request
CComBSTR RequestFor(const std::string& list, const std::string& items) {
    // Nothing is escaped here. Ids and values must come as they are to stand in the XML, so
    // "12&quot;&lt;" asks for the id 12"<.
    return CComBSTR(
        "<?xml version=\"1.0\"?><FDT xmlns=\"x-schema:DTMItemListSchema.xml\" "
        "xmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\"><" +
        list + ">" + items + "</" + list + "></FDT>");
}
CComBSTR Selection(std::initializer_list<const char*> ids) {
    std::string items;
    for (const char* id : ids) items += "<DtmItemSelection fdt:id=\"" + std::string(id) + "\"/>";
    return RequestFor("DtmItemSelectionList", items);
}
// The data is a whole element, such as <fdt:NumberData number="2.5"/>, and the type is written
// down without a check against it.
std::string NewValue(const char* id, const char* type, const char* data) {
    return "<DtmItem fdt:id=\"" + std::string(id) + "\"><fdt:Variant dataType=\"" + type + "\">" + data +
           "</fdt:Variant></DtmItem>";
}

}  // namespace

// Sends requests as XML and boils the answers down to short lines that can be compared. Answers of
// the data set come back from the call itself, those of the device later as a notice to the frame,
// which WaitForAnswer turns into a document for Items.
class DataAccess : public Dn7Test {
protected:
    // The items of an answer, which must be valid, as "id good value" or "id bad error".
    std::vector<std::string> Items(const CComBSTR& answer) {
        CComPtr<IXMLDOMDocument2> document;
        // An empty reason means that the document is valid. The check also hands out the loaded
        // document, which the query below needs.
        const std::string reason = m_schemas.Check(ToUtf8(answer.View()), &document);
        EXPECT_EQ(reason, "") << ToUtf8(answer.View());
        CComPtr<IXMLDOMNodeList> nodes;
        CComPtr<IXMLDOMNode> node;
        std::vector<std::string> items;
        document->selectNodes(CComBSTR(u"//DtmItem"), &nodes);
        while (nodes->nextNode(&node) == S_OK) {
            std::string item;
            // Three parts make up a line: the id, the quality, and either the value or the error.
            // The last query joins the places where these can stand, so "829 good a&b" and "298
            // bad noLock" come from the same code.
            for (const char16_t* query : {u"@fdt:id", u"Quality/@qualityBits",
                                          u"fdt:Variant/*/@*|ItemError/*/@itemErrorDescription|"
                                          u"ItemError/*/@communicationError"}) {
                CComPtr<IXMLDOMNode> part;
                CComBSTR text;
                if (node->selectSingleNode(CComBSTR(query), &part) == S_OK) part->get_text(&text);
                // The blank is added even if a part is missing, so a lacking value shows up as a
                // blank at the end of the line.
                item += (item.empty() ? "" : " ") + ToUtf8(text.View());
            }
            items.push_back(item);
        }
        return items;
    }
    // The document of the answer that the frame gets.
    CComBSTR WaitForAnswer(const std::string& notice) {
        const std::string start = notice + "(R1, ";
        EXPECT_TRUE(frame->WaitFor(start));
        // The first fitting notice counts. Besides the start, one character is cut off at the end,
        // the closing bracket of the notice.
        for (const std::string& line : frame->Notices())
            if (line.starts_with(start))
                return CComBSTR(line.substr(start.size(), line.size() - start.size() - 1));
        // Reached when no such notice has come. The expectation above has then already failed.
        return {};
    }
    // Requests take a hold for themselves, so a test compares this number with the holds that it
    // took itself.
    LONG Holds() { return GetParamValueInt(parameters, kHolds); }

    FdtSchemas m_schemas;
};

TEST_F(DataAccess, DescribesItems) {
    Configure();
    const auto instance = dtm.As<IDtmSingleInstanceDataAccess>();
    const auto info = dtm.As<IqoFdtParameterInfo>();
    for (const DWORD id : {286, 294, 298, 829})
        info->PutParameterAttribute(CComVariant(id), CComVariant(DWORD{PA_ACCESS}),
                                    CComVariant(DWORD{0x2000}));
    // All three characters mean something in XML, so the descriptor below must have them escaped.
    info->PutParameterAttribute(CComVariant(829), CComVariant(DWORD{PA_DESCRIPTION}), CComVariant(u"<\"&"));
    CComBSTR items;
    ASSERT_EQ(instance->GetItemList(&items), S_OK);
    EXPECT_EQ(m_schemas.Check(ToUtf8(items.View())), "");
    // Compared as raw text and not through the parser, because the escaping would no longer be
    // visible there.
    EXPECT_THAT(ToUtf8(items.View()),
                AllOf(HasSubstr("fdt:id=\"294\" fdt:name=\"Upper sensor limit\" fdt:dataType=\"float\""),
                      HasSubstr("<ItemReference fdt:idref=\"286\"/>"),
                      HasSubstr("<fdt:EnumeratorEntry index=\"0\" name=\"s\"/>"),
                      HasSubstr("<fdt:NumberData number=\"999.9\" />"),
                      HasSubstr("fdt:descriptor=\"&lt;&quot;&amp;\"")));

    // The call merely accepts the request. The list itself comes with the notice.
    ASSERT_EQ(dtm.As<IDtmSingleDeviceDataAccess>()->ItemListRequest(CComBSTR(u"R1")), S_OK);
    items = WaitForAnswer("OnItemListResponse");
    EXPECT_EQ(m_schemas.Check(ToUtf8(items.View())), "");
    // The expected text runs on to the end tag of the list, so the state of the device must be the
    // last item.
    EXPECT_THAT(
        ToUtf8(items.View()),
        HasSubstr("<DtmItemInfo fdt:id=\"10118\" fdt:name=\"DataAccess_DeviceState\" "
                  "fdt:dataType=\"hexString\" itemType=\"specific\"  fdt:writeAccess=\"1\">\n"
                  "<fdt:SemanticInformation semanticId=\"DeviceState\" applicationDomain=\"PACTware\"/>\n"
                  "<ItemKind itemKind=\"others\" />\n</DtmItemInfo>\n\t</DtmItemInfoList>"));
}

TEST_F(DataAccess, ReadsAndStoresValuesOfTheDataSet) {
    Configure();
    const auto instance = dtm.As<IDtmSingleInstanceDataAccess>();
    // The ampersand must survive the way into the document and out again.
    SetParamValueString(parameters, u"a&b", 829);
    parameters->PutParameterStatus(847, PS_READABLE | PS_INVALID);
    CComBSTR answer;
    // Each id gets an item in the order of the request, also those without a value. One bad id
    // must not cost the others their answer.
    ASSERT_EQ(instance->Read(Selection({"829", "847", "12&quot;&lt;", "99999", "10"}), &answer), S_OK);
    EXPECT_THAT(Items(answer), ElementsAre("829 good a&b", "847 bad 0", "12\"< good invalidValue",
                                           "99999 good invalidValue", "10 good invalidValue"));

    // Just the first item can be stored. The others have a number or text that is refused, an id
    // that does not exist, or no value at all. 298 comes three times, and each time must be
    // answered for itself.
    const CComBSTR values =
        RequestFor("DtmItemList", NewValue("298", "float", "<fdt:NumberData number=\"2.5\"/>") +
                                      NewValue("298", "float", "<fdt:NumberData number=\"-1\"/>") +
                                      NewValue("847", "float", "<fdt:NumberData number=\"30.5\"/>") +
                                      NewValue("897", "ascii", "<fdt:StringData string=\"x\"/>") +
                                      NewValue("846", "hexString", "<fdt:StringData string=\"2020\"/>") +
                                      NewValue("&amp;", "int", "<fdt:NumberData number=\"1\"/>") +
                                      "<DtmItem fdt:id=\"298\"/>");
    // Without the lock no item may be stored, not even the good one, and each answer has to name
    // the lock as the reason.
    frame->locksDataSet = false;
    // The address of a CComBSTR is that of its bare pointer. A string still in it would be
    // overwritten without being freed.
    answer.Empty();
    ASSERT_EQ(instance->Write(values, &answer), S_OK);
    EXPECT_THAT(Items(answer), testing::Each(testing::EndsWith(" bad noLock")));
    EXPECT_EQ(GetParamValueFloat(parameters, 298), 0);
    frame->locksDataSet = true;
    answer.Empty();
    ASSERT_EQ(instance->Write(values, &answer), S_OK);
    EXPECT_THAT(Items(answer), ElementsAre("298 good 2.5", "298 good invalidValue", "847 good invalidValue",
                                           "897 good invalidValue", "846 good invalidValue",
                                           "& bad invalidValue", "298 bad invalidValue"));
    // The value of the first item: the two later ones for 298 were refused and must leave it
    // alone.
    EXPECT_EQ(GetParamValueFloat(parameters, 298), 2.5f);
}

TEST_F(DataAccess, KeepsQuantitiesWhenTheirUnitChanges) {
    Configure();
    SetParamValueFloat(parameters, 5, 10266);  // bar
    CComBSTR answer;
    // The quantity stands before its unit in the request, yet its 100 is meant in the new unit.
    // Stored first and converted afterwards, it would become 100000.
    ASSERT_EQ(dtm.As<IDtmSingleInstanceDataAccess>()->Write(
                  RequestFor("DtmItemList", NewValue("10267", "float", "<fdt:NumberData number=\"100\"/>") +
                                                NewValue("286", "int", "<fdt:NumberData number=\"8\"/>")),
                  &answer),
              S_OK);
    EXPECT_THAT(Items(answer), ElementsAre("10267 good 100", "286 good 8"));
    // This one was not in the request, so it is converted: 5 bar are 5000 mbar.
    EXPECT_EQ(GetParamValueFloat(parameters, 10266), 5000);
    EXPECT_EQ(GetParamValueFloat(parameters, 10267), 100) << "mbar, as written";
}

TEST_F(DataAccess, ReadsValuesOfTheDevice) {
    Configure();
    ASSERT_TRUE(dtm.SetCommunication(channel));
    answers[48] = "0000000000001100000000000000";
    answers[16] = "000005";
    channel->responseCodes[13] = 6;
    const auto device = dtm.As<IDtmSingleDeviceDataAccess>();
    // Without a selection that can be read, the request is turned down at once.
    EXPECT_EQ(device->ReadRequest(CComBSTR(u"R1"), CComBSTR()), S_FALSE);
    EXPECT_EQ(device->ReadRequest(CComBSTR(u"R1"), CComBSTR(u"<FDT")), S_FALSE);  // nobody would answer it
    // From "communication set": the request brings the DTM online.
    ASSERT_EQ(device->ReadRequest(CComBSTR(u"R1"), Selection({"10118", "847", "826", "1&quot;", "10"})),
              S_OK);
    EXPECT_THAT(Items(WaitForAnswer("OnReadResponse")),
                ElementsAre("10118 good 5", "847 good 5", "826 good invalidValue", "1\" good invalidValue",
                            "10 good invalidValue"));
    // The hold that the request took to go online must be given back once it is answered.
    EXPECT_EQ(Holds(), 0);
}

// The check waits for the device, and the request comes in meanwhile: it is answered once the check has
// ended.
TEST_F(DataAccess, AnswersWhileTheDeviceIsBeingChecked) {
    Configure();
    answers[16] = "000005";
    bool asked = false;
    // A copy of the usual answers, which the new function falls back on for everything after the
    // first command.
    const auto answer = channel->answer;
    channel->answer = [&](int command, const std::string& data) -> std::optional<std::string> {
        // The exchange is true from the second command on. The first one issues the read request
        // from inside the check and returns nothing, so it stays in the list of waiting commands
        // until the test answers it.
        if (std::exchange(asked, true)) return answer(command, data);
        dtm.As<IDtmSingleDeviceDataAccess>()->ReadRequest(CComBSTR(u"R1"), Selection({"847"}));
        return {};
    };
    // Asked for before there is communication, so the DTM goes online as soon as the channel is
    // set.
    ASSERT_EQ(dtm.As<IDtmOnlineHold>()->HoldOnline(), S_OK);
    ASSERT_TRUE(dtm.SetCommunication(channel));
    while (channel->waiting.empty()) Pause(10);
    // Time for an answer that would come too early.
    Pause(100);
    EXPECT_FALSE(frame->Has("OnReadResponse"));
    // The identity is what the check was waiting for. With it the check ends, and the read request
    // gets its turn.
    channel->Answer(channel->waiting.back(), identity);
    EXPECT_THAT(Items(WaitForAnswer("OnReadResponse")), ElementsAre("847 good 5"));
    EXPECT_TRUE(asked);
}

TEST_F(DataAccess, WritesValuesToTheDevice) {
    Connect();
    // What the device returns when the value is read back after writing.
    answers[16] = "000007";
    const CComBSTR values =
        RequestFor("DtmItemList", NewValue("847", "int", "<fdt:NumberData number=\"7\"/>") +
                                      NewValue("351", "float", "<fdt:NumberData number=\"1000\"/>") +
                                      NewValue("847", "int", "<fdt:NumberData number=\"99999999\"/>") +
                                      NewValue("256", "ascii", "<fdt:StringData string=\"X\"/>") +
                                      "<DtmItem fdt:id=\"847\"/>");
    ASSERT_EQ(dtm.As<IDtmSingleDeviceDataAccess>()->WriteRequest(CComBSTR(u"R1"), values), S_OK);
    // The last word tells the items apart: 7 is the value read back, the others were refused
    // before anything was sent.
    EXPECT_THAT(
        Items(WaitForAnswer("OnWriteResponse")),
        ElementsAre("847 bad 7", "351 bad invalidValue", "847 bad invalidValue", "256 bad invalidValue"));
    // One write and one read back, for the first item alone. 7 goes out as three bytes, which hold
    // at most 16777215, so 99999999 could not be sent.
    EXPECT_THAT(requests, ElementsAre("19/000007", "16"));
    EXPECT_EQ(Holds(), 1) << "that of the test";
}

TEST_F(DataAccess, LeavesAForeignDeviceAlone) {
    Configure(kDv7);
    // The identity that the fixture gives a Dn7, while the DTM was configured as a Dv7.
    identity = "FE7FEA0507010108000000010505000700007F007F01";
    ASSERT_TRUE(dtm.SetCommunication(channel));
    const CComBSTR values =
        RequestFor("DtmItemList", NewValue("847", "int", "<fdt:NumberData number=\"7\"/>"));
    ASSERT_EQ(dtm.As<IDtmSingleDeviceDataAccess>()->WriteRequest(CComBSTR(u"R1"), values), S_OK);
    EXPECT_THAT(Items(WaitForAnswer("OnWriteResponse")), ElementsAre("847 bad noConnection"));
    // Command 0 asks who is there. Nothing else may reach a device of the wrong type, least of all
    // a write.
    EXPECT_THAT(requests, testing::Each("0"));
    // A request that fails has to give back its hold as well.
    EXPECT_EQ(Holds(), 0);
}

TEST_F(DataAccess, TellsTheStatusOfTheDevice) {
    Configure();
    const auto diagnosis = dtm.As<IDtmOnlineDiagnosis>();
    CComBSTR status;
    EXPECT_EQ(diagnosis->GetDeviceStatus(&status), S_FALSE) << "without communication";
    answers[3] = "41800000073F800000";
    ASSERT_TRUE(dtm.SetCommunication(channel));
    // The first round meets a device that answers, the second one that has fallen silent on
    // command 3. Silence is a status too: the call still succeeds, with a valid document that says
    // "error".
    for (const char* expected : {"ok", "error"}) {
        status.Empty();
        ASSERT_EQ(diagnosis->GetDeviceStatus(&status), S_OK);
        EXPECT_EQ(m_schemas.Check(ToUtf8(status.View())), "");
        EXPECT_THAT(ToUtf8(status.View()), HasSubstr("statusFlag=\"" + std::string(expected) + "\""));
        EXPECT_EQ(Holds(), 0);
        silent.insert(3);
        // The second round has to wait until the DTM gives up on the silent command, which the
        // faster clock shortens.
        PlatformClock::SetSpeed(100);
    }
    // The speed belongs to the whole process and would otherwise carry over to later tests.
    PlatformClock::SetSpeed(1);
}
