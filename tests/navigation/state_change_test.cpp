/*
 * Plays whole screen changes through StateManager and compares the log in story, line by line,
 * with the expected order of loading, leaving, entering and unloading. Test screens made with Add
 * and the small listeners between the tests write to that log, and Change returns the text that a
 * change has added. Tests that must act or look in the middle of a change call
 * StateManager::ChangeState instead and run the frames themselves. Screens, listeners and altered
 * definitions have to be in place before the change that is meant to notice them.
 */
#include <malloc.h>

#include "content/loader/data_loader.h"
#include "content/types/states.h"
#include "engine/base/log.h"
#include "engine/scene/template.h"
#include "online/server_connector.h"
#include "state_test.h"

class StateChangeTest : public StateTest {};

TEST_F(StateChangeTest, TheFirstScreenNeedsNoCurtain) {
    // Asking for the current state has to work without a manager, too, and then gives the empty
    // state. Once a screen has been added the state is Loading, which belongs to no major state.
    EXPECT_TRUE(StateManager::IsNull());
    EXPECT_EQ(StateManager::CurrentState(), State::Type());
    Add<State::Map>();
    EXPECT_TRUE(StateManager::IsState<State::Loading>());
    EXPECT_EQ(StateManager::CurrentMajorState(), State::Invalid());

    StateManager::ChangeState<State::Map>();
    // No frame has run since the call, so this first change must be complete when ChangeState
    // returns. A curtain would show up in the log as "covered" and "uncovered".
    EXPECT_FALSE(StateManager::IsChangingState());
    EXPECT_EQ(story,
              "load Map\n"
              "enter Map from Loading\n");
}

TEST_F(StateChangeTest, BattleUnloadsTheMapAndCanBeLeftForAMinorScreen) {
    Add<State::Map>();
    // A screen with frames set also logs when its loading ends, which gives the line "Battle is
    // loaded" below. The others log only the start.
    Add<State::Battle>()->frames = 3;
    Add<State::Shop>();
    Add<State::Quest>();
    Change<State::Map>();

    // The shop is loaded when it is opened for the first time, and then stays loaded until the battle.
    EXPECT_EQ(Change<State::Shop>(),
              "-- covered\n"
              "leave Map for Shop\n"
              "load Shop\n"
              "enter Shop from Map\n"
              "-- uncovered\n");
    // Previous isn't a screen itself but is resolved to the one before, here the map. Both screens
    // are loaded by now, so the change needs no curtain.
    EXPECT_EQ(Change<State::Previous>(),
              "leave Shop for Map\n"
              "enter Map from Shop\n");
    EXPECT_EQ(Change<State::Shop>(),
              "leave Map for Shop\n"
              "enter Shop from Map\n");

    // The battle is a major state of its own, so everything that was loaded goes first, in reverse
    // order: the shop came after the map and is unloaded before it. Only then does the battle
    // load.
    EXPECT_EQ(Change<State::Battle>(),
              "-- covered\n"
              "leave Shop for Battle\n"
              "unload Shop\n"
              "unload Map\n"
              "load Battle\n"
              "Battle is loaded\n"
              "enter Battle from Shop\n"
              "-- uncovered\n");
    EXPECT_TRUE(StateManager::IsChangingMajorState());

    // The argument names the major state to load beneath the quests. The map is loaded before them
    // but never entered, so there is no "enter Map" line.
    EXPECT_EQ(Change<State::Quest>(State::Map()),
              "-- covered\n"
              "leave Battle for Quest\n"
              "unload Battle\n"
              "load Map\n"
              "load Quest\n"
              "enter Quest from Battle\n"
              "-- uncovered\n");
    EXPECT_EQ(StateManager::CurrentMajorState(), State::Map());
    EXPECT_EQ(StateManager::PreviousState(), State::Map());  // "back" never leads to a battle
}

TEST_F(StateChangeTest, ScreenOfAnotherMajorStateLoadsWhatItDependsOn) {
    for (State::Type state : {State::Type(State::Quest()), State::Type(State::Gacha()), State::Type(State::Hatch())}) {
        // With the hub as their only parent, these screens are foreign to the map. When one is
        // opened from there, it is loaded for this visit, together with what it depends on.
        Definition(state).ParentStates = {State::Hub()};
        Definition(state).IndependentUntilFirstOpen = false;
    }
    Definition(State::Quest()).DependentOnStatesWhenIndependent = {State::Gacha(), State::Hatch()};
    Add<State::Map>();
    Add<State::Quest>();
    Add<State::Gacha>();
    Add<State::Hatch>();
    Change<State::Map>();

    EXPECT_EQ(Change<State::Quest>(),
              "-- covered\n"
              "leave Map for Quest\n"
              "load Gacha\n"
              "load Hatch\n"
              "load Quest\n"
              "enter Quest from Map\n"
              "-- uncovered\n");
    EXPECT_EQ(StateManager::CurrentMajorState(), State::Map());
    // What was loaded for the visit is unloaded in reverse order, so the quests go before the two
    // screens they depend on. The map has stayed loaded and is just entered again.
    EXPECT_EQ(Change<State::Map>(),
              "-- covered\n"
              "leave Quest for Map\n"
              "unload Quest\n"
              "unload Hatch\n"
              "unload Gacha\n"
              "enter Map from Quest\n"
              "-- uncovered\n");

    // The hub is the major state of all three screens, so they load together with it.
    Add<State::Hub>();
    EXPECT_EQ(Change<State::Quest>(State::Hub()),
              "-- covered\n"
              "leave Map for Quest\n"
              "unload Map\n"
              "load Hub\n"
              "load Gacha\n"
              "load Hatch\n"
              "load Quest\n"
              "enter Quest from Map\n"
              "-- uncovered\n");
}

TEST_F(StateChangeTest, BlockingScreensLoadFirstAndTheOthersInParallel) {
    // With this flag cleared, the four screens load together with their major state instead of
    // waiting until they are opened.
    for (State::Type state : {State::Type(State::Shop()), State::Type(State::Gacha()), State::Type(State::Quest()),
                              State::Type(State::WorldMap())})
        Definition(state).IndependentUntilFirstOpen = false;
    // Nothing else may start until a blocking screen has finished, so "WorldMap is loaded" has to
    // come before the next "load" line.
    Definition(State::WorldMap()).BlockingLoad = true;
    Definition(State::Shop()).DependentOnStatesWhenIndependent = {State::Quest()};
    Add<State::Shop>();
    Add<State::Gacha>()->frames = 3;
    Add<State::Quest>()->frames = 2;
    Add<State::WorldMap>()->frames = 2;
    // After the world map, the gacha (3 frames) and the quests (2 frames) start together. The
    // quests finish first, which lets the waiting shop start while the gacha is still loading.
    // Loading one after the other would put "Gacha is loaded" before "load Quest".
    EXPECT_EQ(Change<State::Map>(),
              "load WorldMap\n"
              "WorldMap is loaded\n"
              "load Gacha\n"
              "load Quest\n"
              "Quest is loaded\n"
              "load Shop\n"  // the shop depends on the quests
              "Gacha is loaded\n");
    // All these screens belong to both major states, so they stay loaded.
    EXPECT_EQ(Change<State::Hub>(), "-- covered\n-- uncovered\n");
}

namespace {

// Listens to the shop and to all states with opposite priorities, so one object checks the order
// in both groups. When the shop is left, it does whatever could upset a loop over the listeners:
// it destroys its object, adds another listener, asks for a further change and throws.
template <int priority>
class Ear : public ListenerHandlerComponent<IStateHandler<State::Shop>, IStateHandler<State::All>> {
public:
    int StateListenerPriority(State::Shop) const override { return priority; }
    int StateListenerPriority(State::All) const override { return -priority; }
    void OnEnterState(State::Shop, State::Type) override { Tell(Name() + " enters"); }
    void OnEnterState(State::All, State::Type) override { Tell(Name() + " hears of all"); }
    void OnExitState(State::Shop, State::Type) override {
        Tell(Name() + " leaves");
        // Name() is still used for the exception below, so the object has to remain usable until
        // the handler has ended.
        GetObject()->Destroy();
        // A priority of 9 is above those of the old listeners. If the newcomer joined the round in
        // progress, it would log a line of its own and create yet another one.
        Object::Create("newcomer")->Add<Ear<9>>();
        StateManager::ChangeState<State::Gacha>();  // ignored during a change
        throw std::runtime_error("a fault in " + Name());
    }
    void OnExitState(State::All, State::Type) override {}
};

}  // namespace

TEST_F(StateChangeTest, ListenersAreCalledInTheOrderOfTheirPriorities) {
    Object::Create("a")->Add<Ear<0>>();
    Object::Create("b")->Add<Ear<5>>();
    Object::Create("c")->Add<Ear<0>>();
    // A higher number is called earlier. For the shop, b has 5 and comes before a and c with 0;
    // for all states it has -5 and comes last. The tie between a and c is settled by the order in
    // which they were created. Listeners to all states are called before those of the shop.
    EXPECT_EQ(Change<State::Shop>(),
              "-- covered\n"
              "a hears of all\n"
              "c hears of all\n"
              "b hears of all\n"
              "b enters\n"
              "a enters\n"
              "c enters\n"
              "-- uncovered\n");

    // The listeners destroy themselves, throw, and add new ones. Even so, each of the old ones is called once.
    engine::LogCapture log;
    // The old screen is left within this call, so the log can be checked without running a frame.
    StateManager::ChangeState<State::Map>();
    // Three lines of 9 characters make 27, so the comparison ends after the last "leaves" and
    // ignores what follows.
    EXPECT_EQ(story.substr(0, 27), "b leaves\na leaves\nc leaves\n");
    EXPECT_TRUE(log.Has("a fault in c"));
    // The listeners have asked for the gacha in the meantime, but the target of the change is
    // still the map.
    EXPECT_TRUE(StateManager::IsNextState<State::Map>());
}

namespace {

// Logs as "(singleton) Crier" and not under the name of its object. The log therefore shows how
// many of them were called, but not which.
class Crier final : public ListenerHandlerSingleton<Crier, IStateHandler<State::Shop>> {
    void OnEnterState(State::Shop, State::Type) override { Tell(Name() + " hears it"); }
    DESCRIBE(Crier)
};

}  // namespace

namespace game {
SYSTEM(Crier)
}

TEST_F(StateChangeTest, OnlyTheFirstOfTwoSingletonsListens) {
    Object* first = Object::Create("first");
    first->Add<Crier>();
    Object* second = Object::Create("second");
    second->Add<Crier>();
    // Two objects carry a Crier, yet there is a single line: the second one must not be registered
    // as well.
    EXPECT_EQ(Change<State::Shop>(), "-- covered\n(singleton) Crier hears it\n-- uncovered\n");
    Change<State::Map>();
    // The second goes while the first is still registered, then the first follows. After that
    // nobody may be called, so the log holds nothing but the curtain.
    second->Destroy();
    Step();
    first->Destroy();
    Step();
    EXPECT_EQ(Change<State::Shop>(), "-- covered\n-- uncovered\n");
}

TEST_F(StateChangeTest, ListenerDestroyedWithoutACurrentManagerIsForgotten) {
    auto* map = Add<State::Map>();
    // Destroying this second manager leaves no current one, although the first was created
    // earlier. The map's screen is then destroyed while there is no current manager to sign off
    // from. If it were still remembered, the change at the end would call a destroyed screen and
    // log "load Map".
    Object::Create("A second one")->Add<StateManager>()->GetObject()->Destroy();
    Step();
    EXPECT_TRUE(StateManager::IsNull());
    map->GetObject()->Destroy();
    Step();
    EXPECT_EQ(Change<State::Map>(), "");
}

TEST_F(StateChangeTest, InvalidChangesAndChangesDuringAnotherOneAreIgnored) {
    Add<State::Map>();
    Add<State::Battle>()->frames = 2;
    Change<State::Map>();
    // Three requests that must do nothing: for the screen that is already open, for All, which is
    // no screen, and for a major state that is in fact a minor one.
    EXPECT_EQ(Change<State::Map>(), "");
    EXPECT_EQ(Change<State::All>(), "");
    EXPECT_EQ(Change<State::Shop>(State::Quest()), "");

    StateManager::ChangeState<State::Battle>();
    // The battle needs two frames to load, so this request arrives in the middle of the change.
    // The one after the next frame does as well. If either were kept for later, "Hub" would appear
    // in the log.
    StateManager::ChangeState<State::Hub>();
    Step();
    EXPECT_EQ(Change<State::Hub>().find("Hub"), std::string::npos);
    EXPECT_TRUE(StateManager::IsState<State::Battle>());
}

TEST_F(StateChangeTest, BackLeadsToThePreviousScreen) {
    Add<State::Map>();
    EXPECT_EQ(StateManager::PreviousState(), State::Map());
    Change<State::Map>();
    // With no earlier screen to return to, the way back falls back to the map, which is then
    // entered from itself.
    EXPECT_EQ(Change<State::Previous>(), "enter Map from Map\n");  // not to the loading screen
    Change<State::Shop>();
    Change<State::Gacha>();
    // Going back must not add the gacha to the way. Otherwise the second step back would lead from
    // the shop to the gacha again instead of to the map.
    Change<State::Previous>();
    EXPECT_TRUE(StateManager::IsState<State::Shop>());
    Change<State::Previous>();
    EXPECT_TRUE(StateManager::IsState<State::Map>());
    Change<State::LoginCalendar>();
    Change<State::Shop>();
    EXPECT_EQ(StateManager::PreviousState(), State::Map());  // "back" never leads to a calendar
}

// However often the player switches between two places, the way back contains each of them only once.
TEST_F(StateChangeTest, BackLeadsToEachPlaceOnce) {
    // Goes back until the map is reached and lists the places on the way, with a star for those
    // that have a page; a negative page means none. The map has to be on the way, or the loop
    // wouldn't end.
    const auto way_back = [] {
        std::string way;
        while (!StateManager::IsState<State::Map>()) {
            Change<State::Previous>();
            way += std::string(StateManager::CurrentState().Name()) + (StateManager::Page() < 0 ? "" : "*") + " ";
        }
        return way;
    };
    Add<State::Map>();
    Change<State::Map>();
    // Ends in the gacha after six changes. If each visit were kept, the way back would be "Shop
    // Gacha Shop Gacha Shop Map".
    for (int i = 0; i < 3; ++i) Change<State::Shop>(), Change<State::Gacha>();
    EXPECT_EQ(way_back(), "Shop Map ");

    Change<State::Enhance>();
    // The page belongs to the screen that is open, so it is set after the change. Enhance with
    // page 1 and Enhance with page 2 both stay on the way, with the shop between them.
    StateManager::SetPage(1);
    Change<State::Shop>();
    Change<State::Enhance>();
    StateManager::SetPage(2);
    Change<State::Gacha>();
    EXPECT_EQ(way_back(), "Enhance* Shop Enhance* Map ") << "the pages of two creatures count as two places";
}

namespace {

// A screen whose wish to reload is set by the test: true, false, or empty for a failure.
class Reloading final
    : public ListenerHandlerSingleton<Reloading, IStateDataHandler<State::Map>, IStateReloadHandler<State::Map>> {
public:
    engine::Routine LoadStateData() override { co_return; }
    engine::Routine UnloadStateData() override { co_return; }
    // value() throws std::bad_optional_access if the optional is empty. Reading it with * would be
    // undefined behaviour instead of a failure that can be tested.
    bool ShouldReload() override { return should.value(); }
    engine::Routine Reload() override {
        Tell("reload");
        co_return;
    }
    std::optional<bool> should = true;
    DESCRIBE(Reloading)
};

}  // namespace

namespace game {
SYSTEM(Reloading)
}

TEST_F(StateChangeTest, LoadedScreenCanAskToReload) {
    Reloading* map = Reloading::Instance();
    EXPECT_EQ(Change<State::Map>(), "");  // a screen that is loaded for the first time doesn't reload
    Change<State::TeamBuildingSelect>();
    // The map has stayed loaded, so this time it is asked. A reload takes place behind the
    // curtain, even though nothing has to be loaded or unloaded.
    EXPECT_EQ(Change<State::Map>(), "-- covered\nreload\n-- uncovered\n");
    Change<State::TeamBuildingSelect>();
    map->should = false;
    EXPECT_EQ(Change<State::Map>(), "");
    Change<State::TeamBuildingSelect>();
    map->should.reset();  // ShouldReload throws
    // A failing ShouldReload counts as a no: neither a reload nor a curtain.
    EXPECT_EQ(Change<State::Map>(), "");
}

TEST_F(StateChangeTest, NewDataStopsTheChangeBeforeTheNextScreenLoads) {
    std::ranges::find(definitions->MajorStateInfoList, State::Type(State::Map()), &MajorStateInfo::State)
        ->CheckNewDataOnExit = true;
    Add<State::Map>();
    Change<State::Map>();
    engine::Copy(engine::Template::Load("start/connection"));
    DataLoader::Instance()->PendingDataChanges = true;
    StateManager::ChangeState<State::Battle>();
    // The change is meant to get stuck, so the test runs a fixed number of frames instead of
    // waiting for its end. The current major state is still the map, as the battle was never
    // reached.
    engine::Loop::RunFrames(100);
    EXPECT_TRUE(StateManager::IsChangingState());
    EXPECT_EQ(StateManager::CurrentMajorState(), State::Map());
    EXPECT_TRUE(ServerConnector::Instance()->IsFatalErrorShown());
}

TEST_F(StateChangeTest, ScreenOpensEvenIfItsSystemsFailOrAreDestroyed) {
    // Fails one frame later, when the change is already waiting for it.
    struct Failing final : Screen<State::Shop> {
        engine::Routine LoadStateData() override {
            co_await engine::NextFrame();
            throw std::runtime_error("no shelves");
        }
    };
    // Without a co_await or co_return this function is no coroutine, so the exception leaves the
    // call itself and not the routine it would have returned.
    struct FailingAtOnce final : Screen<State::Shop> {
        engine::Routine LoadStateData() override { throw std::runtime_error("no key"); }
    };
    auto* gone = Add<State::Shop>();
    // Far more than the 100 frames allowed below, so the change can end in time only if it stops
    // waiting for a destroyed screen.
    gone->frames = 1000;
    Object::Create("Failing")->Add<Failing>();
    Object::Create("Failing at once")->Add<FailingAtOnce>();
    Add<State::Shop>();
    StateManager::ChangeState<State::Shop>();
    // The screen has to be destroyed while it is loading, so the test first waits until loading
    // has begun.
    RunUntil([] { return story.ends_with("load Shop\n"); });
    engine::LogCapture log;
    gone->GetObject()->Destroy();
    ASSERT_TRUE(RunUntil([] { return !StateManager::IsChangingState(); }, 100));
    EXPECT_TRUE(log.Has("no shelves"));
    EXPECT_TRUE(log.Has("no key"));
    // The two failing screens log no "load" line because they replace LoadStateData, so both lines
    // come from the ordinary ones. Three screens are entered: the two that failed and the one that
    // was neither destroyed nor faulty.
    EXPECT_EQ(story,
              "-- covered\n"
              "load Shop\n"
              "load Shop\n"
              "enter Shop from Loading\n"
              "enter Shop from Loading\n"
              "enter Shop from Loading\n"
              "-- uncovered\n");
}

TEST_F(StateChangeTest, AHundredReloadsLeakNoMemory) {
    // Builds the scene in code. Its objects are moved into it so that they are destroyed when it
    // is unloaded.
    engine::Scene::AddSource([](std::string_view name, engine::Scene& scene) {
        if (name != "Harbour") return false;
        Add<State::Map>()->GetObject()->MoveToScene(&scene);
        Screen<State::Shop>* shop = Add<State::Shop>();
        shop->GetObject()->MoveToScene(&scene);
        shop->frames = 5;
        return true;
    });
    size_t used = 0;
    for (int round = 0; round < 100; ++round) {
        const engine::Async<engine::Scene*> root = engine::Scene::Load("Harbour");
        ASSERT_TRUE(RunUntil([&] { return root.IsDone(); }));
        engine::Scene::SetActive(root.Result());
        // The manager has to go with the scene as well, so that the next round starts without one.
        StateManager::Instance()->GetObject()->MoveToScene(root.Result());
        Change<State::Map>();
        StateManager::ChangeState<State::Shop>();  // the game reloads during this change, or soon after it
        // Runs 0 to 39 frames, so the scene is unloaded at different stages. After 2 frames the
        // shop, which takes 5, is still loading; after 39 there has been far more time.
        engine::Loop::RunFrames(round % 40);

        engine::Scene::Unload(root.Result());
        engine::Loop::RunFrames(2);
        MonoSingletonBase::ClearAllSingletons();
        engine::Loop::ResetForReload();
        Step();
        EXPECT_TRUE(StateManager::IsNull());
        EXPECT_FALSE(StateManager::IsChangingState());
        // The bytes that are currently allocated through malloc. Round 50 is the baseline, because
        // by then every number of frames from 0 to 39 has occurred once. The limit covers all
        // later rounds together: a leak of 21 bytes per round would add up to 1029 by round 99 and
        // fail.
        const size_t now = mallinfo2().uordblks;
        if (round == 50) used = now;
        if (round > 50) EXPECT_LE(now, used + 1000) << round;
    }
}
