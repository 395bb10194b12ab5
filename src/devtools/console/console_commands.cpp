/*
 * Defines the commands of the developers' console, from the table kCommands to the code behind
 * each entry. An entry has a name, its words, a help text, an optional function that lists
 * accepted values, and either a plain function or a routine. Plain functions mostly send a request
 * with Ask() and return at once; routines can wait, for the server or for a screen. Routines that
 * depend on the player's records call Refresh() first, so that they see what earlier commands have
 * changed. Wrong input ends a command with an ExpectedFailure.
 */
#include "devtools/console/console_commands.h"

#include <algorithm>

#include "content/catalogue/arena.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/items.h"
#include "content/catalogue/monsters.h"
#include "content/tables/battles_data_table.h"
#include "content/tables/chapters_data_table.h"
#include "content/tables/nodes_data_table.h"
#include "content/types/object_type.h"
#include "data/layer/data_layer.h"
#include "data/messages/battles.h"
#include "data/messages/cheats.h"
#include "data/messages/player.h"
#include "data/records/user_pvp_data.h"
#include "data/rules/lookup.h"
#include "devtools/arena_opponent.h"
#include "devtools/console/debug_console.h"
#include "devtools/developer_mode.h"
#include "devtools/straight_to_battle.h"
#include "devtools/straight_to_screen.h"
#include "engine/core/scene.h"
#include "map/chapter_map.h"
#include "map/map_manager.h"
#include "navigation/state_manager.h"
#include "online/orvane_accounts.h"
#include "tutorial/tutorial_system.h"

using engine::Routine;
using engine::Until;

namespace game {
namespace {

using Words = ConsoleWords;
using Texts = std::vector<std::string>;

// Sends a request without waiting for its reply. Code that needs the result must wait for the
// server itself, as WinBattle() does.
template <class M>
void Ask(typename M::CMsg request) {
    // Some messages have no UserID field. The check happens at compile time, so those can be sent
    // with the same function.
    if constexpr (requires { request.UserID; }) request.UserID = OrvaneAccounts::UserID();
    Dispatcher::Send(std::move(request));
}

// Meant for Until() after ChangeState(), which only begins the change. The routine goes on when
// the new screen is there.
bool IsScreenOpen() {
    return !StateManager::IsChangingState();
}

// ---- Values that commands accept ----

template <class E>
Texts NamesOf() {
    // The names come from the enum itself, so a value added there is accepted here without further
    // work.
    Texts names;
    for (const E value : engine::EnumValues<E>()) names.emplace_back(engine::EnumName(value));
    return names;
}

Texts Kinds() {
    Texts kinds;
    // The numbers run from 1 up to and including NewGachaTicket. A kind with a higher number is
    // offered only if this bound is raised.
    for (int kind = 1; kind <= ZXObjectType::NewGachaTicket; ++kind)
        if (ZXObjectType::IsCurrency(kind) || kind == ZXObjectType::Key || kind == ZXObjectType::Booster)
            kinds.emplace_back(ZXObjectType::ToString(kind));
    return kinds;
}

// Turns a typed word into the number of its kind. Upper and lower case don't matter, and the
// failure message lists all accepted words.
int KindOf(const std::string& word) {
    const Texts kinds = Kinds();
    const auto found =
        std::ranges::find_if(kinds, [&](const std::string& kind) { return engine::EqualIgnoringCase(kind, word); });
    if (found == kinds.end()) throw engine::ExpectedFailure("'" + word + "' isn't one of: " + engine::Join(kinds, " "));
    // Passes on the spelling from the list, not the typed one, so FromString() gets exactly what
    // ToString() has produced.
    return ZXObjectType::FromString(*found);
}

Texts Monsters() {
    Texts names;
    // Offers the same field, MonsterID, that MonsterOf() compares with. Both must use the same
    // one, or an offered name would be refused.
    for (const auto& [pid, species] : ContentLayer::GetTableContents<ContentMonsterData>())
        names.push_back(species->MonsterID);
    return names;
}

// Finds a species by its MonsterID, whatever the case of its letters. It throws rather than return
// nothing, so callers can use the result unchecked.
const ContentMonsterData& MonsterOf(const std::string& name) {
    const auto* species = UtilityMethods::FirstRecord<ContentMonsterData>(
        [&](const ContentMonsterData& species) { return engine::EqualIgnoringCase(species.MonsterID, name); });
    if (!species) throw engine::ExpectedFailure("There is no creature '" + name + "'.");
    return *species;
}

Texts Screens() {
    Texts names;
    // Only screens that need no preparation are listed. OpenScreen() accepts nothing else, so a
    // battle, for example, has to be started with its own command if it isn't in this list.
    for (const State::Type screen : State::Type::Tags())
        if (OpensAnytime(screen)) names.emplace_back(screen.Name());
    return names;
}

Texts Tutorials() {
    Texts names;
    // Lists the IDs under which the lessons are stored, which are also what FinishTutorials()
    // looks up.
    for (const auto& [id, tutorial] : TutorialSystem::Instance()->Tutorials) names.push_back(id);
    return names;
}

Texts Commands() {
    return DebugConsole::Instance()->CommandNames();
}

// ---- Commands that need more than a line of code ----

void GoToLevel(const Words& words) {
    const int now = DataLayer::Instance()->UserGameData->lvl;
    // The request wants the number of levels to add, not the level to reach. At level 12, "level
    // 20" sends 8, while "level 5" sends 0, because levels can't be taken away this way.
    Ask<MCheatPlayerLevel>({.Levels = std::max(words.Number(0) - now, 0)});
}

// Until the first lesson is done, the server resets the player at each start, whatever the other records say. So a new
// player needs this command before all others.
void FinishTutorials(const Words& words) {
    const auto& tutorials = TutorialSystem::Instance()->Tutorials;
    const TutorialData* exception = words.Count() > 0 ? tutorials.Find(words.Text(0)) : nullptr;
    // An unknown name fails here, before the first request is sent. A typing error therefore
    // doesn't mark any lesson as done.
    if (words.Count() > 0 && !exception) throw engine::ExpectedFailure("There is no lesson '" + words.Text(0) + "'.");
    // Besides the named lesson, the one in its RequiredNotComplete has to stay open, since the
    // named lesson requires that it isn't complete. If lesson 7 names 4 there, 7 and 4 are both
    // left out. Index 0 is exempt from this second rule: if lesson 7 has 0 there, only 7 is left
    // out.
    const auto must_stay_open = [&](int index) {
        return exception && (index == exception->Index || (index > 0 && index == exception->RequiredNotComplete));
    };
    // Sends one request for each lesson, including those that are done already.
    for (const auto& [id, tutorial] : tutorials)
        if (!must_stay_open(tutorial.Index)) Ask<MTutorialComplete>({.TutorialIndex = tutorial.Index});
}

// Fewer trophies alone don't move a player to a lower league, so the arena is reset first.
void GoToLeague(const Words& words) {
    const LeagueCategory wanted = words.One<LeagueCategory>(0);
    const auto* league = UtilityMethods::FirstRecord<ContentLeagueData>(
        [&](const ContentLeagueData& league) { return league.GetLeagueCategory() == wanted; });
    if (!league) throw engine::ExpectedFailure("There is no such league.");
    // There is no profile until the player has been to the arena. The reset below is then sent in
    // any case, and the count starts from 0.
    const auto profile = DataLayer::Instance()->PvPData;
    int trophies = profile ? *profile->Trophies : 0;
    // The request adds trophies, so the difference is what counts. With 1200 trophies, a league
    // that begins at 1500 needs 300 more. For one that begins at 800, the arena is reset first,
    // and then all 800 are added. The local count is set to 0 by hand, because the reset has only
    // been sent and the profile still holds the old number.
    if (!profile || league->MinTrophies < trophies) {
        Ask<MCheatPvP>({});
        trophies = 0;
    }
    Ask<MCheatPvPTrophies>({.Trophies = league->MinTrophies - trophies});
}

// Reads the battle from the first word, where all commands that take a battle have it. An unknown
// battle belongs to no chapter, which the table reports as a negative number.
int BattleOf(const Words& words) {
    const int battle = words.Number(0);
    if (BattlesDataTable::Instance()->GetBattleChapter(battle) < 0)
        throw engine::ExpectedFailure("There is no such battle.");
    return battle;
}

void GiveMonster(const Words& words) {
    const ContentMonsterData& species = MonsterOf(words.Text(0));
    // The number is the third word, so it can only be given together with a grade. Without it, one
    // creature is requested.
    const int count = words.Number(2, 1);
    if (count < 1 || count > 999) throw engine::ExpectedFailure("The number must be from 1 to 999.");
    // The server is asked by InterfaceName and rarity, not by the MonsterID that was typed.
    // Without a second word the grade is MAX, which here stands for every grade, as the command's
    // help says.
    Ask<MCheatGetMonsters>({.Name = species.InterfaceName,
                            .Rarity = species.Rarity,
                            .Grade = words.Count() > 1 ? words.One<MonsterGrade>(1) : MonsterGrade::MAX,
                            .Count = count});
}

// The words are taken by value, as in the other routines. A reference could point to nothing once
// the routine has been suspended and its caller has gone on.
Routine WinBattle(Words words) {
    // The tier is read before Refresh(), so a misspelt one fails without a reload.
    const auto tier = words.Count() > 1 ? words.One<BattleTier>(1) : BattleTier::Normal;
    co_await DebugConsole::Instance()->Refresh();
    const int battle = BattleOf(words);
    co_await ChooseBattle(battle, tier);
    // Sends the rating from the battle's own table entry, as the request wants the one that the
    // player would see.
    const int rating = BattlesDataTable::Instance()->GetEntry(battle)->Rating();
    Ask<MCheatSkipBattle>(
        {.BattleID = battle, .DifficultyTier = tier, .IsMainPathBattle = true, .UserDisplayedRating = rating});
    // The records on the server have changed only when it has dealt with the request. After that,
    // ExpectChanges() notes that the client's copy is out of date, and the next Refresh() can
    // fetch the new state.
    co_await Until([] { return !Dispatcher::Instance()->IsServerBusy(); });
    DebugConsole::Instance()->ExpectChanges();
}

// The game can't go from one fight directly into another. Besides, only one chapter's battles are loaded at a time:
// with another chapter loaded, winning the running fight would bring nothing.
Routine LeaveFight() {
    // Outside a fight this returns at once, so callers needn't check where the player is.
    const State::Type place = StateManager::CurrentMajorState();
    if (place != State::Battle() && place != State::BattlePvP()) co_return;
    StateManager::ChangeState<State::Map>();
    // Waits for the map, because the caller changes the state again soon after.
    co_await Until(IsScreenOpen);
}

Routine Fight(Words words) {
    const auto tier = words.Count() > 1 ? words.One<BattleTier>(1) : BattleTier::Normal;
    // Earlier commands on the same line may have changed the records. In "battle 9; fight 9", this
    // loads the won battles before battle 9 is chosen.
    co_await DebugConsole::Instance()->Refresh();
    const int battle = BattleOf(words);
    // The order matters: the fight is left first, and only then is the new battle chosen, which
    // may need the battles of another chapter.
    co_await LeaveFight();
    co_await ChooseBattle(battle, tier);
    TutorialSystem::Instance()->Leave();  // a running lesson of the map would continue, and lead away from the fight
    StateManager::ChangeState<State::Battle>();
    Ask<MBattleEnter>({.BattleID = battle, .Difficulty = tier});
    // Ends when the fight is on the screen, so the next command on the line finds it there.
    co_await Until(IsScreenOpen);
}

Routine FightInArena(Words words) {
    co_await DebugConsole::Instance()->Refresh();
    // Must be read after Refresh(), since a reload can bring a profile that didn't exist before,
    // or different trophies.
    const auto profile = DataLayer::Instance()->PvPData;
    if (!profile)
        throw engine::ExpectedFailure("The player hasn't been to the arena yet. Run this first: open PvPArena");
    co_await LeaveFight();
    FillArenaTeams();
    // Without a number, the rival fits the player's trophies, one step for every 25 of them: 1000
    // trophies lead to rival 40. "duel 0" picks the weakest instead.
    MeetRival(words.Number(0, profile->Trophies / 25), profile->RoundsInFight());
    TutorialSystem::Instance()->Leave();
    // Has to be set before ChangeState(), so that this change of screen already uses the arena's
    // transition.
    StateManager::Instance()->TransitionType = ScreenTransitionType::Arena;
    StateManager::ChangeState<State::BattlePvP>();
    co_await Until(IsScreenOpen);
}

// If the console is open, the reply shows a pop-up. No record changes, so the game needn't reload.
Routine AskForRegion(Words) {
    co_await DebugConsole::Instance()->Refresh();
    Ask<MPvPFindRegion>({});
}

Routine OpenScreen(Words words) {
    const Texts screens = Screens();
    const auto screen = std::ranges::find_if(
        screens, [&](const std::string& name) { return engine::EqualIgnoringCase(name, words.Text(0)); });
    // Fails before Refresh(), so a wrong name costs no reload. The message lists the screens that
    // do work.
    if (screen == screens.end())
        throw engine::ExpectedFailure("There is no such screen, only " + engine::Join(screens, ", "));
    co_await DebugConsole::Instance()->Refresh();
    // Looks the state up by the name from the list, which has the right case even if the typed
    // word hasn't.
    StateManager::ChangeState(State::Type::Find(*screen));
    co_await Until(IsScreenOpen);
}

// Shows this scene in place of the first chapter's map, until the game reloads.
Routine ShowLand(Words words) {
    const std::string scene = words.Text(0);
    // Has to come before the chapter is changed, because a reload would undo the change.
    co_await DebugConsole::Instance()->Refresh();
    ChaptersDataTable& chapters = *ChaptersDataTable::Instance();
    ChapterData& first = *chapters.Data[0];
    // A full copy, since both the scene and the bundle are overwritten below and must come back if
    // loading fails.
    const ChapterData before = first;
    first.SceneName = scene;
    // The bundle belongs to the chapter's own scene, so its name mustn't stay with the new one.
    first.BundleName.clear();
    MapManager& map = *MapManager::Instance();
    // Makes the first node of chapter 0 the target, so that the map shows the chapter whose record
    // was changed, wherever the player is in the story.
    map.SetTargetNode(chapters.FirstNodeOfChapter(0)->PID, false);
    StateManager::ChangeState<State::Map>();
    co_await Until(IsScreenOpen);
    // C++ allows no co_await inside a catch block. The exception is therefore kept here, and the
    // map is restored after the block.
    std::exception_ptr failure;
    try {
        // The record alone changes nothing on the screen. If the map is open already, it has to be
        // loaded again to pick up the new scene name.
        co_await map.Start(map.Reload());
    } catch (const std::exception&) {
        failure = std::current_exception();
    }
    if (failure) {  // restores the map of the story
        first = before;
        co_await map.Start(map.Reload());
    }
    // Points the camera at the target node of whichever map is loaded now, the new one or the
    // restored one.
    if (map.LoadedChapter()) map.LoadedChapter()->UpdateNodeCamera(map.GetTargetNode(), {});
    // Passes the failure on only after the old map is back, so the console can still report it.
    if (failure) std::rethrow_exception(failure);
}

Routine ShowScene(Words words) {
    co_await DebugConsole::Instance()->Refresh();
    co_await engine::Scene::Load(words.Text(0));
}

Routine Wait(Words words) {
    co_await DebugConsole::Instance()->Rest(float(words.Number(0)));
}

Routine StartAfresh(Words) {
    // Claims that something has changed, although no request was sent. This makes Refresh() reload
    // the game.
    DebugConsole::Instance()->ExpectChanges();
    co_await DebugConsole::Instance()->Refresh();
}

void MoveTime(const Words& words) {
    // The days count from today and don't add up. After "day 3", "day 5" leaves the clock five
    // days ahead, and "back" is the same as 0.
    DeveloperMode::MoveTime(words.Is(0, "back") ? 0 : words.Number(0));
}

Routine Help(Words words) {
    DebugConsole& console = *DebugConsole::Instance();
    if (words.Count() == 0) {
        // Writes the names in rows of nine, in the order of the table. With 20 commands the rows
        // have 9, 9 and 2 names. The last row needs the std::min, because first() must not ask for
        // more entries than are left.
        for (size_t i = 0; i < ConsoleCommand::All().size(); i += 9) {
            Texts names;
            for (const ConsoleCommand& command :
                 ConsoleCommand::All().subspan(i).first(std::min<size_t>(9, ConsoleCommand::All().size() - i)))
                names.emplace_back(command.name);
            console.Write(engine::Join(names, "  "));
        }
        console.Write(
            "help NAME explains a command, and so does typing it. A line can have several, with ; between them.");
        console.Write("F2 shows the frame rate, F3 the game's clock, F4 the memory in use.");
        co_return;
    }
    // Find() ignores case and returns null for an unknown name, which becomes a readable failure
    // here.
    const ConsoleCommand* command = ConsoleCommand::Find(words.Text(0));
    if (!command) throw engine::ExpectedFailure("There is no command '" + words.Text(0) + "'.");
    console.Write(std::string(command->name) + " " + std::string(command->words) + "   " + std::string(command->help));
}

// ---- Goals to reset, or to bring close to completion ----

struct Goal {
    // The word that selects this goal. It has to be unique within its table, because AskFor()
    // takes the first match.
    std::string_view name;
    // A plain function pointer, so the lambdas in the tables must not capture anything. This also
    // lets the tables be constexpr.
    void (*ask)();
};

// Goals for "fresh". An entry added here is accepted, offered and named in the failure message
// without other changes.
constexpr Goal kFresh[] = {
    {"daily", [] { Ask<MCheatResetQuest>({.Type = QuestGroupType::Daily}); }},
    {"weekly", [] { Ask<MCheatResetQuest>({.Type = QuestGroupType::Weekly}); }},
    {"season", [] { Ask<MCheatResetSeasonalEvents>({}); }},
    {"challenge", [] { Ask<MCheatResetChallengeEvents>({}); }},
    {"calendars", [] { Ask<MCheatResetLoginCalendars>({}); }},
    {"arena", [] { Ask<MCheatPvP>({}); }},
    {"player", [] { Ask<MCheatResetUser>({}); }},
};
// Goals for "almost". A word can be in both tables with a different request: "daily" resets the
// quests in kFresh, and nearly completes them here.
constexpr Goal kAlmost[] = {
    {"daily", [] { Ask<MCheatQuestAlmostComplete>({.Type = QuestGroupType::Daily}); }},
    {"weekly", [] { Ask<MCheatQuestAlmostComplete>({.Type = QuestGroupType::Weekly}); }},
    {"challenge", [] { Ask<MCheatChallengeAlmostComplete>({}); }},
    {"level", [] { Ask<MCheatUserAlmostLevelUp>({}); }},
};

// The table is a template argument, not a parameter. So GoalNames<kAlmost> takes no arguments and
// fits into kCommands like the other functions that list values.
template <const auto& goals>
Texts GoalNames() {
    Texts names;
    for (const Goal& goal : goals) names.emplace_back(goal.name);
    return names;
}
// Looks up the first word in the given table and sends that goal's request. The failure message
// draws on the same table, so the two can't disagree.
template <const auto& goals>
void AskFor(const Words& words) {
    for (const Goal& goal : goals)
        if (words.Is(0, goal.name)) return goal.ask();
    throw engine::ExpectedFailure("Expected one of: " + engine::Join(GoalNames<goals>(), " "));
}

// ---- The list of commands ----

constexpr ConsoleCommand kCommands[] = {
    {"help", "[NAME]", "lists the commands, or explains this one", Commands, nullptr, Help},

    {"lessons", "[NAME]", "marks all lessons as done, or all but this one; a new player needs this first", Tutorials,
     FinishTutorials},
    {"level", "N", "raises the player to this level, with the rewards of each level", nullptr, GoToLevel},
    {"battle", "N", "wins all battles of the story before this one; on the map its number is N + 1", nullptr,
     [](const Words& words) { Ask<MCheatUnlockNode>({.NodeIndex = BattleOf(words)}); }},
    {"fight", "N [TIER]", "starts this battle; on the map its number is N + 1", nullptr, nullptr, Fight},
    {"win", "N [TIER]", "wins this battle without fighting it; on the map its number is N + 1", nullptr, nullptr,
     WinBattle},
    {"part", "[open]", "wins the part of the chapter where the player is; open: all but its last battle", nullptr,
     [](const Words& words) { Ask<MCheatNextCavern>({.LeaveLastNodeLocked = words.Is(0, "open")}); }},
    {"chapter", "[open]", "wins the whole chapter where the player is; open: all but its last battle", nullptr,
     [](const Words& words) { Ask<MCheatNextChapter>({.LeaveLastNodeLocked = words.Is(0, "open")}); }},
    {"story", "", "wins all battles of the story", nullptr, [](const Words&) { Ask<MCheatAllCaverns>({}); }},
    {"day", "N", "moves the clock N days ahead; back: to today", nullptr, MoveTime},

    {"league", "NAME", "moves the player to this league of the arena", NamesOf<LeagueCategory>, GoToLeague},
    {"trophies", "N", "adds N trophies; a negative number takes them away", nullptr,
     [](const Words& words) { Ask<MCheatPvPTrophies>({.Trophies = words.Number(0)}); }},
    {"season", "N", "adds N trophies of the season", nullptr,
     [](const Words& words) { Ask<MCheatAddSeasonTrophies>({.SeasonTrophies = words.Number(0)}); }},
    {"rivals", "", "adds invented players to the leaderboards", nullptr,
     [](const Words&) { Ask<MCheatAddFakeSeasonPlayers>({}); }},
    {"duel", "[N]",
     "starts a fight in the arena, against the invented player N: 0 has the fewest trophies, 95 the most", nullptr,
     nullptr, FightInArena},
    {"region", "", "shows the region that the server has found for the player", nullptr, nullptr, AskForRegion},

    {"everything", "", "gives a lot of coins, gems, stones, runes and tokens", nullptr,
     [](const Words&) { Ask<MCheatCurrency>({}); }},
    {"broke", "", "takes all coins and gems away", nullptr, [](const Words&) { Ask<MCheatCurrency>({.Reset = true}); }},
    {"give", "KIND [N] [PID]", "gives coins, gems, keys and the like", Kinds,
     [](const Words& words) {
         // A missing number or PID is sent as -1. With "give KIND 500", the amount is 500 and the
         // ObjectId is -1.
         Ask<MCheatCurrency>({.Currency = KindOf(words.Text(0)),
                              .Amount = words.Number(1, -1),
                              .ObjectId = words.Count() > 2 ? int(words.PID(2)) : -1});
     }},
    {"stones", "ELEMENT N", "gives mana stones of this element", NamesOf<ElementType>,
     [](const Words& words) {
         // The element comes first and the number second, and unlike "give", this has no default
         // for the number.
         Ask<MCheatAddManaStone>({.ElementType = words.One<ElementType>(0), .Amount = words.Number(1)});
     }},
    {"runes", "TYPE N", "gives N runes of each rarity; none: takes all runes away", NamesOf<RuneType>,
     [](const Words& words) {
         // Must be checked before the word is read as a RuneType, because "none" is meant as a
         // command of its own and not as a type.
         if (words.Is(0, "none")) return Ask<MCheatRune>({.Reset = true});
         Ask<MCheatRune>({.Type = words.One<RuneType>(0), .Amount = words.Number(1)});
     }},
    {"eggs", "", "gives ten eggs of each kind", nullptr, [](const Words&) { Ask<MCheatEggs>({}); }},
    {"nest", "", "gives one more nest", nullptr, [](const Words&) { Ask<MCheatIncubator>({}); }},
    {"stash", "", "adds rewards to the stash, and a letter", nullptr,
     [](const Words&) { Ask<MCheatPendingRewards>({}); }},

    {"creature", "NAME [GRADE] [N]", "gives this creature, in every grade unless one is named", Monsters, GiveMonster},
    {"creatures", "[bosses]", "gives one creature of each species; bosses: one of each boss", nullptr,
     [](const Words& words) { Ask<MCheatAllMonsters>({.Bosses = words.Is(0, "bosses")}); }},
    {"food", "[good]", "gives creatures to use up in upgrades: common ones; good: copies of the player's rarer ones",
     nullptr, [](const Words& words) { Ask<MCheatMaterialMonsters>({.Quality = words.Is(0, "good")}); }},
    {"grown", "", "raises all creatures to the highest grade and level", nullptr,
     [](const Words&) { Ask<MCheatMonstersMaxLevel>({}); }},
    {"shiny", "", "makes about half of the creatures shiny", nullptr, [](const Words&) { Ask<MCheatPlus>({}); }},

    {"almost", "WHAT", "almost completes quests, the challenge event or the level", GoalNames<kAlmost>,
     AskFor<kAlmost>},
    {"done", "", "completes all tasks of the challenge event", nullptr,
     [](const Words&) { Ask<MCheatChallengeAlmostComplete>({.complete = true}); }},
    {"fresh", "WHAT", "resets quests, events, calendars, the arena or the player", GoalNames<kFresh>, AskFor<kFresh>},
    {"cohort", "NAME GROUP", "puts the player into this group of a cohort", nullptr,
     [](const Words& words) { Ask<MCheatCohort>({.Cohort = words.Text(0), .CohortGroup = words.Text(1)}); }},
    {"unsubscribe", "PID", "ends a daily subscription", nullptr,
     [](const Words& words) { Ask<MCheatFinishDailySubscription>({.DailySubscriptionPID = words.PID(0)}); }},

    {"keep", "NAME", "saves the player's present state under this name", nullptr,
     [](const Words& words) { Ask<MCheatCacheCurrentSave>({.SaveId = words.Text(0)}); }},
    {"back", "NAME", "returns to the state that was saved under this name", nullptr,
     [](const Words& words) { Ask<MCheatLoadCachedSave>({.SaveId = words.Text(0)}); }},
    {"kept", "[PART]", "lists the saved states, or those with this part in their name", nullptr,
     [](const Words& words) { Ask<MCheatGetCachedSaveList>({.Filter = words.Text(0, "")}); }},
    {"forget", "NAME", "deletes the state that was saved under this name", nullptr,
     [](const Words& words) { Ask<MCheatDeleteCachedSave>({.SaveId = words.Text(0)}); }},

    {"open", "SCREEN", "opens this screen", Screens, nullptr, OpenScreen},
    {"land", "SCENE", "shows this scene in place of the first chapter's map; path has all parts that no chapter has",
     nullptr, nullptr, ShowLand},
    {"scene", "NAME", "opens a developers' scene over the current screen, for example spoils", nullptr, nullptr,
     ShowScene},
    {"wait", "N", "waits N seconds before the next command", nullptr, nullptr, Wait},
    {"again", "", "reloads the game", nullptr, nullptr, StartAfresh},
};

}  // namespace

// The table is static, so the span and pointers into it stay valid as long as the program runs.
// Its order is the one in which "help" lists the names.
std::span<const ConsoleCommand> ConsoleCommand::All() {
    return kCommands;
}

// Returns a pointer into the table, or null if no command has this name. Callers have to check for
// null, as Help() does. Case is ignored, so names that differ only in case would hide one another.
const ConsoleCommand* ConsoleCommand::Find(std::string_view name) {
    const auto found = std::ranges::find_if(
        kCommands, [&](const ConsoleCommand& command) { return engine::EqualIgnoringCase(command.name, name); });
    return found == std::end(kCommands) ? nullptr : found;
}

}  // namespace game
