/*
 * Checks the definitions of the states, both those that the game ships with and deliberately
 * altered ones. GameDefinitions loads the real ones once, and the tests that alter them work on a
 * copy. Table turns definitions into a StateTable for a level of device memory, and FindDeadlocks
 * rehearses the loading order on such a table to find screens that would wait for each other
 * forever.
 */
#include "navigation/state_info.h"

#include <gtest/gtest.h>

#include "content/types/states.h"
#include "engine/base/log.h"
#include "engine/data/formats.h"
#include "engine/platform/files.h"
#include "navigation/state_deadlocks.h"

using namespace game;

namespace {

// The static variable is initialised on the first call, so the package is opened and read once for
// all tests. It is opened first because the definitions are read from it.
const StateDefinitions& GameDefinitions() {
    static const StateDefinitions definitions = [] {
        EXPECT_TRUE(engine::OpenPackage(ASSETS_FOLDER));
        return StateDefinitions::Load();
    }();
    return definitions;
}

// The state must be in StateInfoList, since the result of the search isn't checked. Major states
// have a list of their own and can't be looked up here.
StateInfo& Find(StateDefinitions& definitions, State::Type state) {
    return *std::ranges::find(definitions.StateInfoList, state, &StateInfo::State);
}

// An empty text from BuildStateTable means that the definitions are complete. Wrong ones make the
// calling test fail here.
StateTable Table(const StateDefinitions& definitions, DeviceMemoryLevel level = DeviceMemoryLevel::Medium) {
    StateTable table;
    EXPECT_EQ(BuildStateTable(definitions, level, table), "");
    return table;
}

}  // namespace

TEST(StateInfoTest, TheGamesDefinitionsAreCompleteAndFreeOfDeadlocks) {
    // The parents of a state can differ between memory levels, and with them the order of loading,
    // so a deadlock may exist on one level only.
    for (DeviceMemoryLevel level : engine::EnumValues<DeviceMemoryLevel>()) {
        const StateTable table = Table(GameDefinitions(), level);
        EXPECT_EQ(table.Size(), 29u);
        EXPECT_EQ(FindDeadlocks(table), std::vector<std::string>());
    }
    const std::string joining = engine::Folder("docs", true).Read("joining.md").bytes;
    // The document has to mention each state in a table cell of its own, for example "| `Shop` |".
    // A mention in running text isn't enough.
    for (const auto& [state, info] : Table(GameDefinitions()))
        EXPECT_NE(joining.find("| `" + std::string(state.Name()) + "` |"), joining.npos) << state.Name();
}

TEST(StateInfoTest, DataFilesCanNameAStateInThreeWays) {
    // Find accepts the bare name, the name after "State.", and the latter followed by a comma and
    // more text. Upper and lower case matter, so "shop" isn't found.
    for (const char* name : {"Shop", "State.Shop", "State.Shop, Game, Version=1.0"})
        EXPECT_EQ(State::Type::Find(name), State::Shop()) << name;
    EXPECT_FALSE(State::Type::Find("shop"));
    EXPECT_EQ(State::Type().Name(), "");
    engine::LogCapture log;
    engine::FromAsset<MajorStateInfo>(R"({"State": "Market"})", "states.json");
    EXPECT_TRUE(log.Has("there is no state 'Market'"));
}

TEST(StateInfoTest, ParentsAndUnloadingDependOnTheMemoryLevel) {
    StateDefinitions definitions = GameDefinitions();
    Find(definitions, State::Shop()).ParentStates = {State::Hub()};
    // An empty list is not the same as no list: on the lowest level the shop has no parents at all
    // and is independent even of the hub, its parent on the other levels.
    Find(definitions, State::Shop()).ParentStatesVeryLow = StateInfo::States();
    // The first entry is the map. It is kept in memory from the level High upwards, so Medium
    // unloads it and VeryHigh doesn't.
    definitions.MajorStateInfoList[0].KeepInMemory = DeviceMemoryLevel::High;

    const StateTable medium = Table(definitions), low = Table(definitions, DeviceMemoryLevel::VeryLow);
    EXPECT_TRUE(medium.at(State::Shop()).HasParent(State::Hub()));
    EXPECT_TRUE(medium.at(State::Shop()).IsIndependentOf(State::Map()));
    EXPECT_TRUE(low.at(State::Shop()).IsIndependentOf(State::Hub()));
    EXPECT_EQ(medium.at(State::Map()).ChildStates.size(), 24u);
    EXPECT_FALSE(medium.at(State::Map()).PreventUnload);
    EXPECT_TRUE(Table(definitions, DeviceMemoryLevel::VeryHigh).at(State::Map()).PreventUnload);
}

TEST(StateInfoTest, WrongDefinitionsAreReported) {
    struct Case {
        const char* fault;
        // The lambdas capture nothing, so they convert to plain function pointers, which also
        // settles the type behind auto.
        void (*change)(StateDefinitions&);
    };
    for (const Case& test : {
             // BattleSelect is the first entry of the list. The other two cases overwrite an entry
             // and so lose a state as well, but the misplaced or doubled definition is what gets
             // reported.
             Case{"Missing StateInfo for: BattleSelect",
                  [](auto& all) { all.StateInfoList.erase(all.StateInfoList.begin()); }},
             Case{"Major state definitions should be in MajorStateInfoList, not StateInfoList",
                  [](auto& all) { all.StateInfoList[3].State = State::Map(); }},
             Case{"Two definitions for: Shop", [](auto& all) { all.StateInfoList[0].State = State::Shop(); }},
         }) {
        StateDefinitions definitions = GameDefinitions();
        test.change(definitions);
        StateTable table;
        EXPECT_EQ(BuildStateTable(definitions, DeviceMemoryLevel::Medium, table), test.fault);
    }
}

TEST(StateInfoTest, ScreensThatWouldWaitForeverAreReported) {
    struct Case {
        const char* fault;
        void (*change)(StateInfo& shop, StateInfo& quest);  // the shop depends on the quests
    };
    for (const Case& test : {
             Case{"", [](auto&, auto&) {}},
             Case{"Shop would never load with Map: it waits for Quest",  // which isn't loaded until it is opened
                  [](auto&, auto& quest) { quest.IndependentUntilFirstOpen = true; }},
             Case{"Shop would never load with Map: it waits for Quest",  // which is blocking as well, but comes later
                  [](auto& shop, auto& quest) { shop.BlockingLoad = quest.BlockingLoad = true; }},
             Case{"Shop would never load with Map: it waits for Quest",  // which needs a feature
                  [](auto&, auto& quest) { quest.RequiredFeatureForLoad = Feature::Quests; }},
             Case{"Shop would never load with Map: it waits for Quest",  // which waits for the shop
                  [](auto&, auto& quest) { quest.DependentOnStatesWhenIndependent = {State::Shop()}; }},
             Case{"Shop would never load over Map: it waits for Quest",
                  [](auto& shop, auto& quest) {
                      // Neither screen is loaded with the map now. When the shop is opened over
                      // it, the quests aren't fetched either, because they belong to the map and
                      // are expected to be there already.
                      shop.IndependentUntilFirstOpen = quest.IndependentUntilFirstOpen = true;
                  }},
             Case{"Shop would never load with Battle: it waits for Quest",
                  [](auto& shop, auto&) { shop.ParentStates = {State::Battle()}; }},
             Case{"",
                  [](auto& shop, auto& quest) {
                      // Both block again, but now the dependency is reversed. The swap hands the
                      // shop what the quests depended on, and the next line makes the quests wait
                      // for the shop. The shop comes first in the table, so it is loaded by the
                      // time they need it.
                      shop.BlockingLoad = quest.BlockingLoad = true;
                      std::swap(shop.DependentOnStatesWhenIndependent, quest.DependentOnStatesWhenIndependent);
                      quest.DependentOnStatesWhenIndependent = {State::Shop()};
                  }},
         }) {
        StateDefinitions definitions = GameDefinitions();
        StateInfo &shop = Find(definitions, State::Shop()), &quest = Find(definitions, State::Quest());
        // Every case starts with both screens loading together with their major state, so a fault
        // can come only from the change that follows.
        shop.IndependentUntilFirstOpen = quest.IndependentUntilFirstOpen = false;
        shop.DependentOnStatesWhenIndependent = {State::Quest()};
        test.change(shop, quest);
        const std::vector<std::string> faults = FindDeadlocks(Table(definitions));
        // One change can cause several faults. If the shop and the quests wait for each other,
        // both are reported, for each major state they belong to. The shop over or with the map
        // comes first, and only that one is compared.
        EXPECT_EQ(faults.empty() ? "" : faults.front(), test.fault);
    }
}
