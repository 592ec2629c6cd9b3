// DTMs side by side in one frame, used, disturbed and released at random moments, also in the middle of each
// other's calls. At the end each of them must work as if nothing had been, and leave nothing behind.
//
//     RANDOM_USE_SEED=7        plays one run again, as far as the threads let it
//     RANDOM_USE_STEPS=20000   makes it longer
//     RANDOM_USE_TRANSCRIPT=x  writes down in a file what happens between frame, DTMs and devices

#include <random>

#include "frame/Documents.h"
#include "frame/Frame.h"
#include "frame/Later.h"
#include "tests/dn7/device_fixture.h"
#include "tests/toolkit/fixtures/Setting.h"
#include "tests/toolkit/fixtures/StandInPage.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/thread/DtmThreadEvents.h"

namespace {

// With two DTMs for each tag this makes two devices, so DTMs also compete for the same device.
constexpr int kDtms = 4;
constexpr int kDeepest = 5;  // calls inside calls

// One DTM, from its creation to its release.
struct Player : std::enable_shared_from_this<Player> {
    // Empty from the making of the player until Start has added the DTM to the project; actions
    // that come in between must leave such a player alone.
    std::shared_ptr<Instance> instance;
    std::map<std::string, CComPtr<StandInPage>> pages;  // open, by invoke id

    // Asks the DTM for the interface at each use, so the player itself keeps no interface of it.
    template <class Interface>
    CComQIPtr<Interface> As() const {
        return CComQIPtr<Interface>(instance->GetDtm());
    }
    LONG State() const {
        LONG state = dsNOTHING;
        As<IqoFdtBaseDTM>()->GetDTMState(&state);
        return state;
    }
};

// What is still owed for an accepted transfer. If it was not cancelled and its DTM stayed, exactly
// one notice of its end must come; otherwise one may come or none.
struct Transfer {
    bool cancelled = false;
    bool lastsToTheEnd = true;  // its DTM was not released meanwhile
    int notices = 0;
};

// Plays both the user of the frame and chance. Messages, questions, page reactions, device answers
// and timers all lead to Act, which picks a DTM and an action, so new calls begin inside calls
// that are still running. The parts share the random numbers, the remaining steps and the list of
// players. Once steps is 0 nothing new begins, and the test can check what is left.
class RandomUse : public Dn7Test, public FrameUser {
protected:
    RandomUse() {
        if (const char* path = getenv("RANDOM_USE_TRANSCRIPT")) project.transcript->WriteTo(path);
        // Notices are counted from the transcript, so one that arrives before Ask has entered its
        // transfer is counted too.
        project.transcript->ShowWith([this](const std::string& line) { CountNotice(line); });
    }

    // --- Chance ---

    unsigned Below(unsigned limit) { return std::uniform_int_distribution<unsigned>(0, limit - 1)(random); }
    bool OneIn(unsigned n) { return Below(n) == 0; }
    template <class List>
    auto& AnyOf(List& list) {
        // The list must not be empty: Below(0) would draw from the whole range of unsigned,
        // because 0 - 1 wraps round.
        return *std::next(std::begin(list), Below(static_cast<unsigned>(std::size(list))));
    }

    // --- The person in front of the frame, who does something else in the middle ---

    void ShowProgress(const std::string&, const std::string&, int, bool) override { Interrupt(); }
    void ShowError(const std::string&, const std::string&) override { Interrupt(); }
    std::string Ask(const std::string& instance, const std::string&) override {
        Interrupt();
        // While steps remain, one question in four is refused; afterwards the answer is always
        // yes, so chance cannot hold up the end of the test. Before a yes the pages of that DTM
        // are closed. The loop runs over a copy of the list, since an action that comes in between
        // may replace a player.
        if (steps && OneIn(4)) return "buttonNo";
        // The question may be whether its user interfaces are to be closed.
        for (const auto& player : std::vector(players))
            if (player->instance && player->instance->name == instance) CloseAll(*player);
        return "buttonYes";
    }

    // --- User interfaces ---

    void Open(Player& player, const CComBSTR& functionCall) {
        const CComPtr<StandInPage> page = StandInPage::Create();
        const CComBSTR id = player.instance->NewInvokeId("page");
        const std::string name = ToUtf8(id.View());
        page->functionCall = functionCall;
        page->liveValues = {{10446, 500 + Below(3000)}, {10155, 500 + Below(3000)}};
        // The player holds the page and the page holds this function, so a strong pointer to the
        // player would keep both alive for ever. If the player is gone, only the interruption
        // remains.
        page->react = [this, weak = player.weak_from_this(), name] {
            const auto owner = weak.lock();
            if (owner && steps && OneIn(40)) Close(*owner, name);
            Interrupt();
        };
        // Each page holds the DTM online once, and Close gives that hold back. It is taken before
        // the page is entered in the map, so a Close in the middle of Open has something to
        // release.
        player.As<IDtmOnlineHold>()->HoldOnline();
        player.pages[name] = page;  // from here on it can be closed
        player.As<IqoFdtActiveXManagement>()->SetActiveX(id, CComQIPtr<IqoFdtActiveX4>(page), 0);
        player.As<IqoFdtDtmEvents>()->OnDtmEvent(CComVariant(DWORD{ETM_GO_ONLINE}), CComVariant(DWORD{0}));
        player.As<IqoFdtDtmEvents>()->OnDtmEvent(CComVariant(DWORD{ETM_ONLINEPARAMACTION}),
                                                 CComVariant(DWORD{AnyOf(dn7::Tables().menu).id}));
    }
    void Close(Player& player, const std::string& id) {
        // The page leaves the map before the first call to the DTM. If a call inside closes the
        // same page again, it finds nothing, and the hold is released only once.
        const auto page = player.pages.extract(id);
        if (!page) return;
        // The page must not start further actions while it is being released.
        page.mapped()->react = nullptr;
        player.As<IqoFdtActiveXManagement>()->ReleaseActiveX(CComBSTR(id));
        player.As<IDtmOnlineHold>()->ReleaseOnline();
        player.As<IqoFdtDtmEvents>()->OnDtmEvent(CComVariant(DWORD{ETM_GO_OFFLINE}), CComVariant());
    }

    void CloseAll(Player& player) {
        while (!player.pages.empty()) Close(player, std::string(player.pages.begin()->first));
    }

    // --- Steps ---

    void Ask(Player& player, bool upload) {
        const CComBSTR id = player.instance->NewInvokeId("transfer");
        const ::Answer answer =
            upload ? player.instance->Call(DTM_METHOD(IDtmOnlineParameter, UploadRequest), id, CComBSTR())
                   : player.instance->Call(DTM_METHOD(IDtmOnlineParameter, DownloadRequest), id, CComBSTR());
        // Only an accepted request is entered; a refused one owes no notice.
        if (answer.Done()) transfers[ToUtf8(id.View())];
    }
    void Cancel(Player& player) {
        if (transfers.empty()) return;
        // Takes one of the last five in the order of the ids as text. With two transfers Below
        // gives 0 or 1, which is the last or the one before it. The iterator stays valid through
        // the call, because entries are added to the map but never erased.
        const auto chosen = std::prev(transfers.end(), 1 + Below(std::min<unsigned>(transfers.size(), 5)));
        const CComBSTR id(chosen->first);
        // It may have ended a moment ago, or belong to another DTM. After a refusal its end must still be
        // told.
        if (player.instance->Call(DTM_METHOD(IDtmOnlineParameter, CancelAction), id).Done())
            chosen->second.cancelled = true;
    }
    void DisturbLine(Player& player) {
        constexpr LineFault kFaults[] = {LineFault::Refuse,  LineFault::Drop,           LineFault::Twice,
                                         LineFault::Reverse, LineFault::WrongReference, LineFault::Garble,
                                         LineFault::Abort};
        // Faults are cleared first, so a new disturbance takes the place of the old one instead of
        // adding to it. The time for an exchange becomes 0, 200 or 400.
        Channel& line = *player.instance->channel;
        line.ClearFaults();
        line.timePerExchange = Below(3) * 200;
        line.answersLater = OneIn(2);
        if (OneIn(2)) line.SetFault(AnyOf(kFaults), 1 + Below(10));
        if (OneIn(8)) line.connect = static_cast<LineAnswer>(Below(4));
        if (OneIn(8)) line.disconnect = static_cast<LineAnswer>(Below(4));
        if (OneIn(4)) line.AbortAll();
    }
    void CompareWithAnother(Player& player) {
        player.instance->Call(DTM_METHOD(IDtmDiagnosis, InitCompare),
                              CComBSTR(AnyOf(players)->instance->systemTag));
        player.instance->Call(DTM_METHOD(IDtmDiagnosis, Compare));
        // One comparison in four is left open, so later calls also meet a DTM that was never told
        // to end it.
        if (!OneIn(4)) player.instance->Call(DTM_METHOD(IDtmDiagnosis, ReleaseCompare));
    }
    void Change(Player& player) {
        constexpr DWORD kDamping = 298;
        // The result is not looked at, since the DTM may refuse the change in the state it is in.
        player.As<IqoFdtParameterHandler4>()->SetParameterValue(CComVariant(kDamping),
                                                                CComVariant(static_cast<float>(Below(100))));
    }
    void Release(Player& player) {
        // A DTM that refuses stays in its place and is used further.
        if (player.instance->Call(DTM_METHOD(IDtm, PrepareToRelease)).Done()) Replace(player);
    }
    // A new DTM takes the place of one that was released.
    void Replace(Player& player) {
        const auto place =
            std::ranges::find_if(players, [&](const auto& each) { return each.get() == &player; });
        // The call before may have let in another action that released the same player; then it
        // has been replaced already and must not be removed a second time.
        if (place == players.end()) return;
        const std::string tag = player.instance->systemTag;
        // The DTM may go without telling the end of its transfers, so from now on a missing notice
        // is allowed. The dash keeps P1 from matching the ids of P10.
        for (auto& [id, transfer] : transfers)
            if (id.starts_with(player.instance->name + "-")) transfer.lastsToTheEnd = false;
        project.Remove(*player.instance);
        // The new player takes the place while its instance is still empty, and Act passes over it
        // until Start has filled it.
        const auto next = std::make_shared<Player>();
        *place = next;
        Start(*next, tag);
    }
    void Start(Player& player, const std::string& tag) {
        // The number grows with each DTM and is never used again, so the invoke ids of a released
        // DTM cannot be taken for those of its successor.
        project.Add("P" + std::to_string(++created), tag, "TervinDn7DTM.Tervin_Dn7");
        player.instance = project.Instances().back();
        player.instance->InitNew();
        player.instance->Environment();
        player.instance->ChooseDeviceType("");
        player.instance->Configure("maintenance");
    }

    struct Action {
        unsigned weight;
        void (*act)(RandomUse& test, Player& player);
    };
    static const Action kActions[];

    void Act();
    void Interrupt() {
        // Most occasions pass without an action; otherwise each device answer would bring further
        // calls, which bring further answers.
        if (OneIn(20)) Act();
    }
    // Timers run in every wait of the frame's thread.
    void ActLater() {
        // The next timer is set before acting, so the chain goes on even while this action waits
        // inside a call. When steps is 0 the timer sets no other and the chain ends.
        RunLater(Below(2000), [this] {
            if (steps == 0) return;
            ActLater();
            Act();
        });
    }

    void CountNotice(const std::string& line) {
        for (const char* notice : {"IDtmEvents.OnUploadFinished(\"", "IDtmEvents.OnDownloadFinished(\""}) {
            const size_t place = line.find(notice);
            if (place == line.npos) continue;
            const size_t start = place + strlen(notice);
            // The id is the text between the quotes: a line with OnUploadFinished("P1-x" counts
            // one for P1-x.
            ++notices[line.substr(start, line.find('"', start) - start)];
        }
    }

    // A device whose answers give everybody time to do something else.
    class BusyDevice : public Transmitter {
    public:
        explicit BusyDevice(RandomUse& test) : m_test(test) {}
        HartAnswer Execute(BYTE command, std::span<const BYTE> request) override {
            // Comes before the answer, so the action falls into the time in which a DTM is waiting
            // for this device.
            m_test.Interrupt();
            return m_device->Execute(command, request);
        }
        std::string Configure(std::span<const std::string> words) override {
            return m_device->Configure(words);
        }

    private:
        RandomUse& m_test;
        const std::unique_ptr<Transmitter> m_device = MakeTransmitter("Dn7");
    };

    std::mt19937 random;
    unsigned steps = 0;  // still to do
    int depth = 0;
    int created = 0;
    std::map<std::string, Transfer> transfers;  // accepted ones, by invoke id
    std::map<std::string, int> notices;         // of their ends
    std::vector<std::shared_ptr<Player>> players;
    // Declared last and so destroyed first, while the members that its callbacks use still exist.
    Frame project{*this};
};

// The weights are shares of their sum, 133. Setting the communication has the largest, 20 against
// 8 for releasing it, so that DTMs which lost their connection soon get one again.
const RandomUse::Action RandomUse::kActions[] = {
    {10, [](RandomUse& test, Player& player) { test.Ask(player, true); }},
    {10, [](RandomUse& test, Player& player) { test.Ask(player, false); }},
    {10, [](RandomUse& test, Player& player) { test.Cancel(player); }},
    {8, [](RandomUse& test, Player& player) { test.DisturbLine(player); }},
    {6, [](RandomUse& test, Player& player) { test.Change(player); }},
    {4, [](RandomUse& test, Player& player) { test.CompareWithAnother(player); }},
    {12,
     [](RandomUse& test, Player& player) {
         const auto id = test.AnyOf(dn7::Tables().functions).id;
         test.Open(player, FunctionCallDocument(std::to_string(id)));
     }},
    {12,
     [](RandomUse& test, Player& player) {
         if (!player.pages.empty()) test.Close(player, std::string(test.AnyOf(player.pages).first));
     }},
    {4, [](RandomUse&, Player& player) { player.instance->Call(DTM_METHOD(IDtmOnlineDiagnosis, Compare)); }},
    {4, [](RandomUse&,
           Player& player) { player.instance->Call(DTM_METHOD(IDtmOnlineDiagnosis, GetDeviceStatus)); }},
    {4,
     [](RandomUse&, Player& player) {
         player.instance->Call(DTM_METHOD(IDtmSingleDeviceDataAccess, ReadRequest),
                               player.instance->NewInvokeId("read"), ItemSelectionDocument("298"));
     }},
    {2,
     [](RandomUse&, Player& player) {
         player.instance->Call(DTM_METHOD(IDtmSingleDeviceDataAccess, ItemListRequest),
                               player.instance->NewInvokeId("list"));
     }},
    {4, [](RandomUse&, Player& player) { player.instance->Save(); }},
    {2,
     [](RandomUse&, Player& player) {
         player.instance->Call(DTM_METHOD(IDtm, GetFunctions), OperationPhaseDocument("notSupported"));
     }},
    {2,
     [](RandomUse& test, Player& player) {
         player.instance->Call(DTM_METHOD(IDtm, SetLanguage), test.OneIn(2) ? 1031 : 1033);
     }},
    {20, [](RandomUse&, Player& player) { player.instance->SetCommunication(); }},
    {4, [](RandomUse&,
           Player& player) { player.instance->Call(DTM_METHOD(IDtm, PrepareToReleaseCommunication)); }},
    {8, [](RandomUse&, Player& player) { player.instance->Call(DTM_METHOD(IDtm, ReleaseCommunication)); }},
    {6, [](RandomUse& test, Player& player) { test.Release(player); }},
    {1, [](RandomUse&, Player& player) { player.instance->Call(DTM_METHOD(IDtm, PrepareToDelete)); }},
};

void RandomUse::Act() {
    // The limit of depth keeps the stack bounded. A call turned away here uses up no step.
    if (steps == 0 || depth >= kDeepest) return;
    --steps;
    // The old depth comes back when the action throws, too.
    const ScopedValue deeper(depth, depth + 1);
    // A copy of the pointer, because the action itself or one inside it may put another player in
    // this place.
    const std::shared_ptr<Player> player = AnyOf(players);
    if (!player->instance) return;  // is being created
    // Keeps the instance until the action has returned, even if it is removed from the project
    // meanwhile.
    const std::shared_ptr<Instance> alive = player->instance;
    unsigned all = 0;
    for (const Action& action : kActions) all += action.weight;
    unsigned chosen = Below(all);
    const Action* action = kActions;
    // Takes off one weight after another until the rest falls within an action's share: 35 becomes
    // 25, 15 and 5, which is below 8, the weight of DisturbLine. As the number is below the sum,
    // the loop stops within the table.
    for (; chosen >= action->weight; ++action) chosen -= action->weight;
    try {
        action->act(*this, *player);
    } catch (const std::exception&) {  // a DTM that was disturbed while it was created
    }
}

}  // namespace

TEST_F(RandomUse, LeavesEveryDtmUsableAndNoneBehind) {
    const unsigned seed = Setting("RANDOM_USE_SEED", 1);
    SCOPED_TRACE("RANDOM_USE_SEED=" + std::to_string(seed));
    std::cout << "RANDOM_USE_SEED=" << seed << std::endl;
    random.seed(seed);
    for (int i = 0; i < kDtms; ++i) {
        const std::string tag = "PT " + std::to_string(i / 2);  // two DTMs for each device
        project.Plug(tag, std::make_shared<BusyDevice>(*this));
        players.push_back(std::make_shared<Player>());
        // No steps have been given out yet, so these first DTMs are created undisturbed.
        Start(*players.back(), tag);
    }

    PlatformClock::SetSpeed(200);
    const ScopeExit normalSpeed([] { PlatformClock::SetSpeed(1); });
    steps = Setting("RANDOM_USE_STEPS", 150);
    // Two chains of timers, so that one can act while an action of the other is still waiting.
    for (int i = 0; i < 2; ++i) ActLater();
    // At this outermost level Act always uses up a step, so the loop comes to an end; serving the
    // frame in between lets timers and answers in.
    while (steps) {
        Act();
        project.Serve(1 + Below(1000));
    }

    // Nobody disturbs any more, and the DTMs end what they have begun.
    PlatformClock::SetSpeed(20);
    // All lines are mended before the first page is closed, since closing already calls the DTMs.
    for (const auto& player : players) player->instance->channel->ClearFaults();
    for (const auto& player : players) CloseAll(*player);
    // Goes on until a whole wait passes without a new line in the transcript.
    while (project.transcript->WaitForNews(20000)) {
    }
    // An exception is noted as a failure of that DTM, and the others still get their turn.
    const auto each = [&](void (*act)(Player&)) {
        for (const auto& player : players) {
            SCOPED_TRACE(player->instance->name + " in state " + std::to_string(player->State()));
            try {
                act(*player);
            } catch (const std::exception& error) {
                ADD_FAILURE() << error.what();
            }
        }
    };
    // Comes before the counting, so that notices sent while the communication is released are
    // included.
    each([](Player& player) {
        if (player.State() >= dsCOMMUNICATIONSET) player.instance->ReleaseCommunication();
    });
    for (const auto& [id, transfer] : transfers) {
        // A cancelled transfer may bring 0 or 1 notices, an undisturbed one exactly 1; two are
        // wrong for either.
        const int expected = transfer.cancelled || !transfer.lastsToTheEnd ? 0 : 1;
        EXPECT_GE(notices[id], expected) << id;
        EXPECT_LE(notices[id], 1) << id;
    }
    each([](Player& player) {
        if (player.State() != dsCONFIGURED) return;  // the frame has asked for its end
        player.instance->SetCommunication();
        player.instance->Upload();
        player.instance->Download();
        player.instance->Save();  // gives the lock to the device's other DTM
        player.instance->ReleaseCommunication();
    });
    each([](Player& player) { player.instance->PrepareToRelease(); });
    for (const auto& player : players) project.Remove(*player->instance);
    // The players still hold their instances after the project has let go of them, and the check
    // below would find these.
    players.clear();

    EXPECT_TRUE(IsNothingLeft());
}
