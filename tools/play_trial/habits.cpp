/*
 * Holds the table of visits that a simulated player makes apart from fights. Person::LookAround()
 * turns its rows into errands and runs the most overdue first. Person::Follow() then finds the way
 * to a row's screen and tries its buttons in the order given here. When a row was last done is
 * kept in the diary, not here, so the table stays constant.
 */
#include "habits.h"

#include "content/types/states.h"

namespace State = game::State;

namespace trial {

// The diary knows a row by its position: "did 4" is the fifth row. As the diary outlives the
// process, a row that is inserted or moved takes over the dates of another. Person also searches
// for the Incubation and Conversion rows by their screen and takes the first match, so the
// everyday Incubation row must stay above the one that comes every 8 days.
const std::vector<Habit>& Habits() {
    using enum game::BuildingType;
    // A row is due when (day + 1 - last) / every reaches 1, where last is 0 if it was never done
    // and days count from 0. With .every = 3 that is first on day 2, since 3 / 3 = 1. A name that
    // is repeated in .taps is tried once more each time, and a star picks at random, so the same
    // tile can be tapped twice.
    static const std::vector<Habit> habits = {
        {.screen = State::LoginCalendar(), .way = {"SheetIcon"}, .taps = {"Open"}},
        {.screen = State::DailyLogin(), .way = {"Shop", "Wheel"}, .taps = {"2", "Spin", "Again"}},
        {.screen = State::Hub(), .door = GeneratorFuel, .taps = {"Confirm"}},
        {.screen = State::Hub(), .door = GeneratorRunes, .taps = {"Confirm"}},
        {.screen = State::Hub(),
         .door = Inbox,
         .taps = {"TakeAll", "Letter", "Take", "Close", "Letter", "Delete", "Confirm", "Close", "Back"},
         .every = 3},
        {.screen = State::Hub(), .door = Stash, .taps = {"All", "Action", "Back"}},
        {.screen = State::Incubation(),
         .door = Hatchery,
         .taps = {"All", "Look", "Look", "EggButton*", "Into", "EggButton*", "Into", "Buy", "Confirm", "EggButton*",
                  "Into"}},
        {.screen = State::SeasonalEvent(),
         .way = {"SeasonalEventButtonController/Icon/round_button"},
         .taps = {"Use", "Use", "Use", "Use", "Call", "Confirm", "Cancel"}},
        {.screen = State::ChallengeEvent(),
         .way = {"ChallengeEventButtonController/Icon/round_button"},
         .taps = {"Fetch", "Fetch", "Fetch", "Call", "Door", "Confirm"}},
        {.screen = State::Upgrade(), .door = Upgrade, .taps = {"AtOnce", "Confirm"}, .every = 5},
        {.screen = State::Crafting(), .door = RuneCrafting, .taps = {"Craft", "Craft", "Craft"}, .every = 3},
        {.screen = State::TeamBuildingDrafts(),
         .door = TeamDrafts,
         .taps = {"Answer", "Choose", "Monster*", "Monster*", "Monster*", "Agree", "Now", "Confirm", "Lose"},
         .every = 2},
        {.screen = State::Conversion(),
         .door = Faction,
         .taps = {"Tile*",
                  "Tile*",
                  "Tile*",
                  "Tile*",
                  "Tile*",
                  "Tile*",
                  "Tile*",
                  "Tile*",
                  "Go",
                  "Confirm",
                  "Lose",
                  "Shelf",
                  "PaperTicket/Price",
                  "Confirm",
                  "ArmchairTickets/Price",
                  "Confirm",
                  "PaperTicket/Price",
                  "Confirm",
                  "GildedTicket/Price",
                  "Confirm"},
         .every = 3,
         .crowd = 120},
        {.screen = State::BoosterCollection(),
         .way = {"BoosterButton"},
         .taps = {"Booster*", "Confirm", "Booster*", "Confirm"},
         .every = 4},
        {.screen = State::TrophyRoad(), .way = {"ToArena", "ToRoad"}, .taps = {"Take", "Take", "Take"}, .every = 3},
        {.screen = State::PvPArena(),
         .way = {"ToArena"},
         .taps = {"Chest", "Take", "ToBoards", "WorldTab", "RegionTab", "SeasonTab", "Back", "Keeper", "Save"},
         .every = 3},
        {.screen = State::MonsterCollection(),
         .way = {"Creatures"},
         .taps = {"Monster*", "Info", "Lock", "Close"},
         .every = 5},
        // Things that are done only once in a while.
        {.screen = State::WorldMap(), .way = {"World"}, .taps = {"Back"}, .every = 6},
        {.screen = State::PvPArena(), .way = {"ToArena"}, .taps = {"AskHelp", "WayDown", "Confirm"}, .every = 45},
        {.screen = State::Incubation(),
         .door = Hatchery,
         .taps = {"Knock", "Hurry", "EggButton*", "AtOnce", "Sell", "EggButton*", "Buy", "Done"},
         .every = 8},
        {.screen = State::Shop(), .way = {"Shop"}, .taps = {"Keys", "Price", "Confirm"}, .every = 10},
        {.screen = State::Shop(), .way = {"Shop"}, .taps = {"Coins", "Price", "Confirm"}, .every = 10},
        {.screen = State::Map(),
         .way = {"Menu", "Settings"},
         .taps = {"Feedback", "Words", "Send", "Close", "Back"},
         .every = 25},
        // This must be the last habit, because it is repeated at the end of the evening: fights complete quests.
        {.screen = State::Quest(), .way = {"Lists"}, .taps = {"FetchAll", "Week", "FetchAll", "Deeds", "FetchAll"}},
    };
    // LookAround() keeps references to the rows and gets their positions by subtracting addresses,
    // so this must remain one lasting table and not become a copy.
    return habits;
}

}  // namespace trial
