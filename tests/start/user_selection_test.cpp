/*
 * Checks the screen on which the player picks a character, a first creature or a house, from the
 * queued mode to the stored result. Most tests replace the server by one that writes each request
 * into the story and replies a frame later, so they can look at the screen both before and after
 * the reply. A mode has to be queued before the state changes to the selection. The last test runs
 * the whole game with content built without the screen's template, and expects a message instead.
 */
#include "start/user_selection.h"

#include "build.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/monsters.h"
#include "content/config/build_settings.h"
#include "core/input_gate.h"
#include "core/record/serialisable_data_list.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_collection.h"
#include "engine/scene/bundle.h"
#include "engine/ui/button.h"
#include "game_test.h"
#include "monsters/hatch_system.h"
#include "navigation/state_test.h"
#include "ui/popups/generic_popup_canvas.h"

namespace {

// A server that replies one frame later.
class Server final : public ListenerHandlerComponent<IMessageHandler<MUserSelection, MsgSender::Client>,
                                                     IMessageHandler<MMonsterSelection, MsgSender::Client>,
                                                     IMessageHandler<MFactionSelection, MsgSender::Client>> {
public:
    // The request is written into the story at once, and the reply follows after the next frame. A
    // test can therefore check the request right after the click, and needs a Step() before it
    // looks at the result.
    engine::Routine Handle(MUserSelection::CMsg request) override {
        Tell("character " + std::to_string(request.GenderIndex));
        co_await engine::NextFrame();
        // The reply doesn't depend on the index in the request, so it only shows that the client
        // stores what the server answers.
        Dispatcher::Send(MUserSelection::SMsg{.Gender = Gender::Female});
    }
    engine::Routine Handle(MMonsterSelection::CMsg request) override {
        Tell("creature " + std::to_string(request.MonsterIndex));
        co_await engine::NextFrame();
        // Only the species is set. The test later finds this creature under the id 0, which is
        // also the id in the team below.
        auto starter = std::make_shared<MonsterInitData>();
        starter->tid = 1;
        // Teams are separated by "|" and their places by commas, with -1 for an empty place. The
        // first team therefore becomes {0, -1, -1}.
        MMonsterSelection::SMsg reply{.StarterPID = 1, .Team = "0,-1,-1|-1,-1,-1|-1,-1,-1"};
        if (has_monster)
            reply.StartingMonsters.RewardMetaData = engine::ToJson(SerialisableDataList<MonsterInitData>({starter}));
        // The first list holds creature ids and the second one species. They match the creature
        // with id 5 and species 8 that a test adds beforehand.
        reply.MonstersRemoved = {5};
        reply.MonsterPIDsRemoved = {8};
        Dispatcher::Send(reply);
    }
    engine::Routine Handle(MFactionSelection::CMsg request) override {
        Tell("house " + std::to_string(request.FactionIndex));
        co_await engine::NextFrame();
        Dispatcher::Send(MFactionSelection::SMsg{.FactionPID = 1126841000});
    }
    // Read when the request arrives, so a test can still change it after SetUp().
    bool has_monster = true;
};

// Runs the selection state with a signed-in user and the server above, without the rest of the
// game.
class UserSelectionTest : public StateTest {
protected:
    void SetUp() override {
        StateTest::SetUp();
        bundle = engine::Bundle::Open(ASSETS_FOLDER "/content/bundles/SelectionCanvas");
        EventSystemSingleton::Instance();
        server = Object::Create("Server")->Add<Server>();
        user = &SignIn();
        // The species of the starter and of the creature that it replaces. Both need an entry in
        // the catalogue.
        for (unsigned species : {1, 8}) ContentLayer::Instance()->AddTable<ContentMonsterData>().Add(species);
        selection = UserSelection::Instance();
        // The tests begin on the map, which is also where hatching is expected to lead back to.
        Change<State::Map>();
    }
    // Opens the screen in the given mode. The mode is queued first, because the state reads it
    // when it opens. One option of each kind is then looked up: in Monster mode "Tindersnap" must
    // exist, while "She" and "Wintermoth" must not.
    void Visit(UserSelection::Mode mode) {
        selection->QueuedSelection = mode;
        Change<State::UserSelect>();
        Step();
        for (const auto& [option, choice] : {std::pair("She", UserSelection::Mode::Character),
                                             {"Tindersnap", UserSelection::Mode::Monster},
                                             {"Wintermoth", UserSelection::Mode::Faction}})
            EXPECT_EQ(Object::Find(option) != nullptr, choice == mode) << option << ": only one choice at a time";
    }
    // Clicks the button directly, without a finger or a position on the screen. The object must
    // exist and have a button, since neither is checked here.
    static void Press(const char* name) { Object::Find(name)->Get<engine::Button>()->Click(); }
    static bool IsInputLimited() { return EventSystemSingleton::Instance()->InputLimited; }

    std::shared_ptr<engine::Bundle> bundle;  // contains the selection screen
    Server* server = nullptr;
    UserSelection* selection = nullptr;
    UserData* user = nullptr;
};

}  // namespace

TEST_F(UserSelectionTest, ACharacterCanOnlyBeChosenOnce) {
    Visit(UserSelection::Mode::Character);
    EXPECT_EQ(Object::Find("Confirm"), nullptr) << "nothing is chosen yet, so there is nothing to confirm";
    Press("He");
    // The later choice counts. Choosing alone sends nothing, as the story below holds a single
    // request.
    Press("She");
    // The pointer is kept so that both clicks reach the same button within one frame, before the
    // server has replied.
    auto* confirm = Object::Find("Confirm")->Get<engine::Button>();
    confirm->Click();
    confirm->Click();
    EXPECT_EQ(story, "character 0\n");
    // Input stays limited while the reply is on its way, and is released once the reply has
    // arrived in the next step.
    EXPECT_TRUE(IsInputLimited());
    Step();
    EXPECT_EQ(user->gender, Gender::Female);
    EXPECT_FALSE(IsInputLimited());
}

TEST_F(UserSelectionTest, TheChosenCreatureReplacesAllOthersAndHatches) {
    // Id and species are those that the server's reply names as removed.
    auto old = std::make_shared<MonsterInitData>();
    old->mid = 5;
    old->tid = 8;
    MonsterCollection::Instance()->AddMonsterData(old);
    Visit(UserSelection::Mode::Monster);
    Press("Puddlewink");
    Press("Confirm");
    EXPECT_EQ(story, "creature 2\n");
    EXPECT_NE(Object::Find("Lake"), nullptr) << "the screen must stay until the transition covers it";
    // The change of state takes several frames, unlike the reply, so a single Step() isn't enough.
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Hatch>(); }));
    EXPECT_EQ(MonsterCollection::Instance()->GetMonsterData(5), nullptr);
    EXPECT_EQ(MonsterCollection::Instance()->GetMonsterData(0)->TID, 1u);
    // The owned species follow the reply too: 8 is cleared with the old creature, and 1 is set for
    // the new one.
    EXPECT_FALSE(user->encyclopediaOwned->GetBit(8));
    EXPECT_TRUE(user->encyclopediaOwned->GetBit(1));
    EXPECT_EQ(user->starter_pid, 1);
    EXPECT_EQ(user->UserTeamData.Teams.at(0).Members, (std::vector{0, -1, -1}));
    EXPECT_EQ(HatchSystem::Instance()->PendingMonsters.size(), 1u);
    EXPECT_EQ(HatchSystem::Instance()->SourceStateOverride, State::Map());
}

TEST_F(UserSelectionTest, WithoutACreatureInTheReplyThePlayerReturnsToTheMap) {
    // The reply still names a starter and a team, but carries no creature that could hatch.
    server->has_monster = false;
    Visit(UserSelection::Mode::Monster);
    Press("Thistlewig");
    Press("Confirm");
    EXPECT_TRUE(RunUntil([] { return StateManager::IsState<State::Map>(); }));
}

TEST_F(UserSelectionTest, TheChosenHouseIsStoredAndTheScreenIsUnloaded) {
    Visit(UserSelection::Mode::Faction);
    Press("Wintermoth");
    Press("Confirm");
    // The loading sign bridges the one frame between the request and the reply.
    EXPECT_NE(Object::Find("Loading"), nullptr);
    Step();
    EXPECT_EQ(Object::Find("Loading"), nullptr);
    EXPECT_EQ(user->faction, 1126841000u);
    // Leaving the state resets the queued mode and unloads the screen, so the next visit has to
    // queue a mode again.
    Change<State::Map>();
    EXPECT_EQ(selection->QueuedSelection, UserSelection::Mode::Invalid);
    EXPECT_EQ(Object::Find("SelectionCanvas"), nullptr);
}

// The whole game, with content that lacks the selection screen.
class MissingSelectionTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        // mkdtemp() creates the folder and replaces the six X in the path itself, so the path is
        // only valid from here on.
        ASSERT_TRUE(mkdtemp(path.data()));
        // Copies all assets, since the content refers to templates and sounds outside its folder.
        std::filesystem::copy(ASSETS_FOLDER, path + "/assets", std::filesystem::copy_options::recursive);
        const std::string sources = path + "/assets/content";
        const std::string templates = sources + "/bundles/SelectionCanvas/templates/";
        // The template is still built, but under another name, so looking for the selection screen
        // finds nothing.
        std::filesystem::rename(templates + "SelectionCanvas.json", templates + "Elsewhere.json");
        engine::Folder output(path + "/content");
        ASSERT_TRUE(builder::Build(engine::Folder(sources, true), *builder::LoadKeys(output, "keys.json"), output));
        // The new content has to be open before the test starts the game.
        ASSERT_TRUE(OpenContent(path + "/content"));
    }
    // The folder is removed last, because the game has its content open from there until it is
    // torn down.
    void TearDown() override {
        GameTest::TearDown();
        std::filesystem::remove_all(path);
    }
    std::string path = (std::filesystem::temp_directory_path() / "selection-XXXXXX").string();
};

TEST_F(MissingSelectionTest, TheMessageReturnsWhileTheScreenIsMissing) {
    StartGame();
    UserSelection::Instance()->QueuedSelection = UserSelection::Mode::Character;
    Open<State::UserSelect>();
    const auto is_told = [] { return GenericPopupCanvas::Instance()->IsShown(); };
    ASSERT_TRUE(RunUntil(is_told));
    // Lets the popup settle before the picture is taken.
    RunUntilCalm();
    TakePicture("selection_missing");
    GenericPopupCanvas::Instance()->Hide();
    EXPECT_TRUE(RunUntil(is_told)) << "the message must return while the screen is missing";
}
