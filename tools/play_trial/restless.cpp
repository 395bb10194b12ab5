/*
 * Lets simulated players act at random in the real game, one per seed, and reports those who get
 * stuck or end with records or screens that don't match. PlayRestlessly() stores the settings in
 * `how` and runs Live() for each seed; Play() then sets the clock, starts the game, and calls
 * either DoSomething() again and again or Fight(). Almost everything waits through Run(), which
 * moves the game on frame by frame and throws HasLeft once the game is quitting. After the play,
 * FindsBack() must reach the map before records are compared with the server, and only then may
 * the game be restarted to compare its screens.
 */
#include "restless.h"

#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <functional>
#include <string>
#include <vector>

#include "battle/battle_loader.h"
#include "board/core/drop_game_board.h"
#include "board/system/drop_collection_system.h"
#include "combat/system/tag_team_combat_system.h"
#include "content/config/build_settings.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "content/tables/battles_data_table.h"
#include "content/tables/subchapters_data_table.h"
#include "content/types/states.h"
#include "copies.h"
#include "core/base/dispatcher.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/monster_data.h"
#include "data/records/user_currency_data.h"
#include "data/rules/feature_controller.h"
#include "devtools/background_work.h"
#include "devtools/beginner_bot.h"
#include "devtools/record_check.h"
#include "devtools/team_care.h"
#include "devtools/test_player.h"
#include "engine/base/date.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/core/loop.h"
#include "engine/platform/device.h"
#include "engine/platform/files.h"
#include "engine/platform/http.h"
#include "engine/platform/preferences.h"
#include "engine/ui/control.h"
#include "engine/ui/finger.h"
#include "engine/ui/input.h"
#include "navigation/state_manager.h"
#include "screens.h"
#include "shop/ads.h"
#include "start/fablecrest_orvane_accounts.h"
#include "start/game_base_loader.h"
#include "start/kernel.h"

using engine::Object;
using game::StateManager;
namespace State = game::State;

namespace trial {
namespace {

constexpr int kActions = 2500;             // of one player
constexpr int kActionsOfFighters = 12000;  // of a player who only fights
constexpr double kStuckTimeout = 300;      // seconds
// Names of objects that DoSomething() looks for. While one of them exists, the player goes back
// instead of choosing at random.
constexpr const char* kQuitMessages[] = {"Leaving", "End"};

// Set once, before any player starts, and only read after that.
Restlessness how;
// Counted by CheckPlace(). More than zero makes the player fail, even one who has quit the game.
int trespasses = 0;
// Together with `hours` and `played`, this moves the device clock that Play() installs. The three
// only grow, so the game's date never goes back.
int days = 0;       // days that have passed so far between starts of the game
int hours = 0;      // hours for which the game was open, but nobody played
double played = 0;  // seconds of play before the last start

// Thrown when the game has quit: some messages have no other button. There are no more frames after that.
struct HasLeft {};

// Tests the condition before each frame, so one that already holds costs no frame. Returns false
// after kStuckTimeout. The condition may act as well as test, as in EnterDuel(), because it is
// called once per frame.
bool Run(const std::function<bool()>& condition) {
    for (const double end = engine::Clock::RealNow() + kStuckTimeout; engine::Clock::RealNow() < end;) {
        if (engine::Loop::IsQuitting()) throw HasLeft();
        if (condition()) return true;
        game::WaitForBackgroundWork();
        engine::Loop::Step();
    }
    return false;
}
// Counts down inside the condition: with 3, it sees 3, 2, 1 and 0, so three frames pass. Zero
// passes none. The count must not be negative, since it would never meet 0 and the wait would last
// until the timeout.
void Wait(int frames) {
    Run([&] { return frames-- == 0; });
}

std::string Screen() {
    const State::Type screen = StateManager::CurrentState();
    return screen ? std::string(screen.Name()) : "no screen";
}
void Tell(const std::string& deed) {
    if (how.tells) std::printf("[%s] %s\n", Screen().c_str(), deed.c_str());
}

// ---- What a player does ----

// Returns a random button that can be tapped; null if there is none. Checking all of them first would take too long.
Object* ChooseButton() {
    std::vector<engine::Control*> buttons = Object::FindAll<engine::Control>();
    // Someone who fights story battles never picks a button for giving up here. In the arena, one
    // choice in eight leaves those buttons in.
    const bool stays = how.fights && (!how.duels || engine::RandomInt(0, 8) > 0);
    if (stays) std::erase_if(buttons, [](const auto* button) { return button->Name().starts_with("GiveUp"); });
    while (!buttons.empty()) {
        // The upper limit of RandomInt() is exclusive, so this is always a valid index. A button
        // that can't be tapped is erased below, which makes the loop end after at most one check
        // per button.
        const auto any = buttons.begin() + engine::RandomInt(0, int(buttons.size()));
        if (Object* button = (*any)->GetObject(); engine::Finger::CanTap(button)) return button;
        buttons.erase(any);
    }
    return nullptr;
}

void TapSomething() {
    // A Ref and not a plain pointer, because the first tap may destroy the button during the
    // frames that follow. The Ref is then empty, and the second tap is left out.
    const engine::Ref<Object> chosen = ChooseButton();
    if (!chosen) return;
    Tell("taps " + chosen->Path());
    engine::Finger::Tap(chosen.Get());
    // One tap in five is followed by another on the same button, 1 to 3 frames later, to catch
    // actions that can't bear being started twice.
    if (engine::RandomInt(0, 5) > 0) return;
    Wait(engine::RandomInt(1, 4));
    if (chosen && engine::Finger::Tap(chosen.Get())) Tell("and again");
}

void TouchAnywhere() {
    const engine::Vec2 screen = engine::Device().screen_size;
    engine::Vec2 place = {engine::RandomFloat(0, screen.x), engine::RandomFloat(0, screen.y)};
    const engine::Vec2 way = {engine::RandomFloat(-30, 30), engine::RandomFloat(-30, 30)};
    // Zero steps make a tap, and 1 to 7 make a drag in a straight line. Seven steps of 30 move the
    // finger by 210 along an axis; the place isn't kept within the screen, so a drag can end
    // beyond its edge.
    const int steps = engine::RandomInt(0, 8);
    Tell("touches " + std::to_string(int(place.x)) + ", " + std::to_string(int(place.y)));
    engine::Input::Press(place);
    for (int step = 0; step < steps; ++step) {
        engine::Input::WaitFrame();
        engine::Input::Move(place += way);
    }
    engine::Input::Release(place);
}

void GoBack() {
    Tell("goes back");
    engine::Input::KeyDown(engine::Input::Key::Escape);
}

// Reports a screen that the player has reached although the story hasn't opened it yet.
void CheckPlace() {
    static State::Type last;
    const State::Type now = StateManager::CurrentState();
    // Remembers the screen even if nothing is reported, so that staying on it counts once and not
    // after each action. Coming back to it later counts again.
    const bool is_new = now != std::exchange(last, now);
    if (!is_new || !StateManager::Instance()->GetRoot(now) || game::FeatureController::IsPlaceOpen(now)) return;
    std::printf("the player has reached %s, which isn't open yet\n", Screen().c_str());
    ++trespasses;
}

// The player leaves the game open in the middle of something, and comes back an hour to a month later.
void LeaveItOpen() {
    constexpr int kHours[] = {1, 8, 24, 24 * 7, 24 * 31};
    // No frame runs here. The clock simply shows a later time when the game next reads it, so
    // whatever is open has to cope with the jump.
    hours += kHours[engine::RandomInt(0, int(std::size(kHours)))];
    Tell("leaves the game open, now for " + std::to_string(hours) + " hours in total");
}

void DoSomething() {
    if (engine::RandomInt(0, 150) == 0) LeaveItOpen();
    const bool fights = !game::CombatSystemBase::IsNull();  // a fight isn't left for another screen
    // Outside fights, about one action in twelve leads back to the favourite screen if the player
    // has strayed from it. The action below still follows.
    if (how.favourite && !fights && !StateManager::IsChangingState() && StateManager::CurrentState() != how.favourite &&
        engine::RandomInt(0, 12) == 0) {
        Tell("goes to " + std::string(how.favourite.Name()));
        StateManager::ChangeState(how.favourite);
    }
    // Of 100 moods, 0 restores the network and 1 cuts it, 2 to 74 tap a button, 75 to 89 touch
    // anywhere, and 90 to 99 go back. Mood 0 also taps. Once cut, the network thus stays away for
    // about a hundred actions on average, unless a quit message restores it sooner.
    const int mood = engine::RandomInt(0, 100);
    const bool ends = std::ranges::any_of(kQuitMessages, [](const char* message) { return Object::Find(message); });
    if (ends || mood == 0) engine::SetNetworkReachable(true);
    if (ends || mood >= 90)
        GoBack();
    else if (mood == 1)
        engine::SetNetworkReachable(false);
    else if (mood >= 75)
        TouchAnywhere();
    else
        TapSomething();
    if (how.early && !StateManager::IsChangingState()) CheckPlace();
    // Battles and quit messages get up to 149 frames, and so does one other action in four. The
    // rest get at most 11, so that many actions fall into the middle of an animation or a request.
    const bool waits = ends || StateManager::IsState<State::Battle>() || engine::RandomInt(0, 4) == 0;
    Wait(engine::RandomInt(1, waits ? 150 : 12));
}

// ---- Players who only fight ----

// Starts a random battle with any three creatures.
engine::Routine EnterBattle() {
    const auto monsters = game::MonsterCollection::Instance()->GetMonstersList();
    if (game::UserTeamData* team = game::DataLayer::Instance()->UserGameData->UserTeamData.GetTeamData(0)) {
        // Takes every seventh creature, starting at a random one and wrapping around: of 10
        // creatures, starting at 8, those at 8, 5 and 2. The list must not be empty. The three
        // differ unless the number of creatures divides 14.
        const int first = engine::RandomInt(0, int(monsters.size()));
        team->Members.assign(3, -1);
        for (size_t i = 0; i < 3; ++i) team->Members[i] = monsters[(size_t(first) + i * 7) % monsters.size()]->MUID;
    }
    game::BattlesDataTable& battles = *game::BattlesDataTable::Instance();
    co_await battles.LoadGroupForChapter(engine::RandomInt(1, 7));
    // Without battles the screen doesn't change. Fight() notices after its next blow that there is
    // still no battle, and enters again with another random chapter from 1 to 6.
    if (battles.Entries.Empty()) co_return;
    const auto battle = battles.Entries.At(size_t(engine::RandomInt(0, int(battles.Entries.Size())))).second;
    Tell("goes into battle " + std::to_string(battle->PID));
    // Only a player with a hand, who plays to win, gets tiers 0 to 2; random blows stay on tier 0.
    const game::BattleTier road{how.hand ? engine::RandomInt(0, 3) : 0};
    game::BattleLoader::Instance()->SetBattleParameters(road, game::SubchaptersDataTable::GetSubSectionPID(battle->PID),
                                                        battle, {}, battle->Rating(), false);
    StateManager::ChangeState<State::Battle>();
}

// Starts a fight in the arena, through its screens as a player does.
bool EnterDuel() {
    // Fight() may have cut the network in the previous duel, and an opponent can't be found
    // without it.
    engine::SetNetworkReachable(true);
    if (!StateManager::IsState<State::PvPArena>()) StateManager::ChangeState<State::PvPArena>();
    Tell("looks for an opponent in the arena");
    // Works as a loop with one pass per frame: it taps at most one of the three buttons, and
    // returns true only when the duel's screen is there. If nothing could be tapped away from the
    // arena, it returns there and begins anew.
    return Run([] {
        if (StateManager::IsChangingState()) return false;
        if (StateManager::IsState<State::BattlePvP>()) return true;
        const bool taps = engine::Finger::Tap("Go") || engine::Finger::Tap("Search") ||
                          engine::Finger::Tap("Take");  // rewards at the end of a season
        if (StateManager::IsState<State::TeamBuildingPvP>()) game::team_care::FormArenaTeams();
        if (!taps && engine::RandomInt(0, 60) == 0) GoBack();  // something covers the buttons
        if (!taps && !StateManager::IsState<State::PvPArena>()) StateManager::ChangeState<State::PvPArena>();
        return false;
    });
}

// The checks for null come first because this is also asked during a reload or restart, when these
// objects may not exist yet.
bool HasBegun() {
    return !game::GameBaseLoader::IsNull() && game::GameBaseLoader::Instance()->Loaded && !StateManager::IsNull() &&
           !StateManager::IsChangingState() && StateManager::Instance()->HasScreen(StateManager::CurrentState());
}

// Reloads the game in the middle of something. Meanwhile, some days may pass.
bool StartAgain() {
    days += engine::RandomInt(0, 15);
    Tell("starts the game again on day " + std::to_string(days));
    // Becomes empty when the old loader is destroyed. Without that check at the end, HasBegun()
    // could be true at once for the game that is about to go away.
    const engine::Ref<game::GameBaseLoader> before = game::GameBaseLoader::Instance();
    before->ReloadGame();
    // Up to 89 frames pass before the network is restored, so a reload may also begin without a
    // connection.
    Wait(engine::RandomInt(1, 90));
    engine::SetNetworkReachable(true);
    return Run([&] { return !before && HasBegun(); });
}

bool IsFighting() {
    return how.duels ? StateManager::IsState<State::BattlePvP>() : StateManager::IsState<State::Battle>();
}

// Returns a text that keeps changing as long as a battle makes progress.
std::string Standing() {
    // Fight() compares this text with the one after the previous blow. Round, health and number of
    // blocks all count, so a blow that only clears blocks is progress too, and so is a change of
    // screen. Before the battle is initialised, the screen's name is all there is.
    std::string text = Screen();
    const auto* battle = game::CombatSystemBase::Existing();
    if (!IsFighting() || !battle || !battle->Initialised) return text;
    text += ", round " + std::to_string(battle->CurrentRoundIndex + 1) + ":";
    for (const game::TagTeam* team : {battle->LeftTeam(), battle->RightTeam()})
        for (const auto& combatant : team->Combatants)
            if (combatant) text += " " + std::to_string(combatant->CurrentHealth());
    const auto* board = game::DropCollectionSystem::TypedInstance();
    if (board && board->GameBoardInstance)
        text += ", " + std::to_string(board->GameBoardInstance->BoardItemCount()) + " blocks";
    return text;
}

// Plays to win, and sometimes pays to continue after a defeat.
void StrikeWell() {
    // Made at the first call and kept for all later battles. Strike() comes here only if a hand is
    // set, which this needs.
    static game::BeginnerBot player(*how.hand);
    const int gems = game::DataLayer::Instance()->UserCurrencyData->HardCurrency;
    const bool goes_on = gems >= game::Global::GConfig->ReviveCost && engine::RandomInt(0, 2) == 0;
    // If there is no button to revive, the tap fails and the bot makes its usual move, so this
    // needs no check for a defeat.
    if (!goes_on || !engine::Finger::Tap("Revive")) player.Play();
    Wait(engine::RandomInt(1, 20));
}

void Strike() {
    if (how.hand) return StrikeWell();
    // 65 blows in 100 aim at one of the columns 1 to 7. If that column can't be tapped, the player
    // goes back or taps a button, with equal chances, which also gets them out of messages and
    // result screens.
    const int mood = engine::RandomInt(0, 100);
    if (mood < 65) {
        const std::string column = "Column" + std::to_string(engine::RandomInt(1, 8));
        if (engine::Finger::Tap(column))
            Tell("taps " + column);
        else if (engine::RandomInt(0, 2) == 0)
            GoBack();
        else
            TapSomething();
    } else if (mood < 97) {
        TapSomething();
    } else {
        TouchAnywhere();
    }
    Wait(engine::RandomInt(1, mood % 5 == 0 ? 60 : 12));
}

// Returns false if a battle doesn't begin, or stops making progress.
bool Fight() {
    std::string standing;
    double changed_at = 0;
    int battles = 0;
    // Getting through all blows is a success, even in the middle of a battle; FindsBack() ends
    // that one.
    for (int blow = 0; blow < kActionsOfFighters; ++blow) {
        if (how.duels) {
            if (engine::RandomInt(0, 800) == 0 && !StartAgain()) return false;
            // Of 400 values, 0 cuts the network and 1 to 7 restore it, so it is rarely cut, and
            // then for some 57 blows on average if nothing else restores it.
            if (const int luck = engine::RandomInt(0, 400); luck < 8) engine::SetNetworkReachable(luck > 0);
        }
        if (!IsFighting() && !StateManager::IsChangingState()) {
            if (how.duels) {
                if (!EnterDuel()) return false;
            } else {
                // Waits for the routine as well as the change of screen: while it still loads the
                // chapter, no change has begun, and checking only that would go on too early.
                const engine::TaskHandle entering = StateManager::Instance()->Start(EnterBattle());
                if (!Run([&] { return !entering && !StateManager::IsChangingState(); })) return false;
            }
            ++battles;
        }
        Strike();
        const std::string now = Standing();
        // The first text always differs from the empty one, which sets the time for the first
        // check. From then on, the same text for kStuckTimeout seconds means that the battle is
        // stuck.
        if (now != standing) changed_at = engine::Clock::RealNow();
        standing = now;
        if (engine::Clock::RealNow() < changed_at + kStuckTimeout) continue;
        const auto story = how.duels ? nullptr : game::BattleLoader::Instance()->BattleEntry;
        std::printf("battle %d makes no progress: %s\n", story ? story->PID : -1, now.c_str());
        return false;
    }
    std::printf("%d battles in %d days\n", battles, days + 1);
    return true;
}

// ---- Checks at the end ----

bool FindsBack() {
    // Requests that were held up need the network to finish; otherwise the server could stay busy
    // and the player would seem stuck.
    engine::SetNetworkReachable(true);
    const auto is_idle = [] {
        return !StateManager::IsChangingState() && !game::Dispatcher::Instance()->IsServerBusy();
    };
    Wait(600);
    // Ends a fight that is still going on before the player leaves for the map.
    if (!game::CombatSystemBase::IsNull()) game::CombatSystemBase::Instance()->EndBattle();
    if (!Run(is_idle)) return false;
    if (!StateManager::IsState<State::Map>()) StateManager::ChangeState<State::Map>();
    return Run([&] { return StateManager::IsState<State::Map>() && is_idle(); });
}

// Returns whether client and server have the same records; prints the differences.
bool AgreesWithServer() {
    const auto comparison = game::CompareRecords();
    // A comparison that doesn't finish in time counts as a difference. The result is read only
    // once it is done.
    if (!Run([&] { return comparison.IsDone(); })) return false;
    for (const std::string& difference : comparison.Result()) std::puts(difference.c_str());
    return comparison.Result().empty();
}

void GoTo(State::Type screen) {
    StateManager::ChangeState(screen);
    Run([] { return !StateManager::IsChangingState() && !game::Dispatcher::Instance()->IsServerBusy(); });
    Wait(200);
}

bool ShowsTheSameAfterRestart() {
    // Otherwise the restart would change the screens: ads that found no connection are only retried at the start.
    game::Ads::Instance()->Initialise();
    const Words before = ReadScreens(GoTo);
    // Must come before the restart. After 500 seconds of play, the sum of `played` and the clock
    // is 0 + 500 before it and 500 + 0 after it; without this line, the device's time would jump
    // back by 500 seconds.
    played += engine::Clock::RealNow();  // the clock restarts at 0, too
    game::WaitForBackgroundWork();
    engine::Loop::Restart();
    return game::Kernel::Boot() && Run(HasBegun) && AreSame(before, ReadScreens(GoTo));
}

bool StartGame(int seed) {
    // Without any special mode, even seeds begin as new players and odd ones as experienced
    // players.
    const bool is_new = !how.fights && !how.favourite && !how.early && seed % 2 == 0;
    if (!is_new && how.as.empty()) {
        game::TestPlayer player = how.early ? OnTheWay(seed % 41) : game::TestPlayer::Experienced();
        // Seed 12 gets 2280 trophies, and seed 13 gets 2470 - 2400 = 70.
        if (how.duels) player.trophies = seed * 190 % 2400;  // so that the players are in different leagues
        const engine::Async<bool> start = player.StartGame();
        return Run([&] { return start.IsDone(); }) && start.Result();
    }
    // New players come here, and also those with copied files, whose records must not be replaced
    // by a test player's.
    engine::Preferences::SetInt("TermsAccepted", 1);
    return game::Kernel::Boot() && Run([] {
               if (auto* accounts = game::FablecrestOrvaneAccounts::TypedInstance()) accounts->HideStartupPrompt();
               return !game::GameBaseLoader::IsNull() && game::GameBaseLoader::Instance()->Loaded;
           });
}

bool Play(int seed) {
    engine::SetLogLevel(how.tells ? engine::LogLevel::Info : engine::LogLevel::Warning);
    if (!how.as.empty()) {
        constexpr auto kCopyOptions =
            std::filesystem::copy_options::recursive | std::filesystem::copy_options::overwrite_existing;
        // Has to happen before the game starts, since it reads the player's data from there.
        std::filesystem::copy(how.as, engine::PlayerData().Root(), kCopyOptions);
    }
    if (!engine::OpenPackage(ASSETS_FOLDER) || !game::OpenContent(CONTENT_FOLDER)) {
        std::puts("There is no content here: build it first, with ./play or ./test");
        return false;
    }
    // Those who only fight in the arena begin during one of its seasons.
    engine::DateTime start = how.duels ? engine::DateTime::From(2027, 1, 5, 18) : game::kTestStartTime;
    if (!how.as.empty()) start = how.on.AddDays(seed % 40);
    // Reads the counters at each call, so a change to them takes effect at once. Only `start` is
    // captured, as a copy, because the clock outlives this function's variables.
    engine::SetDeviceClock([start] {
        const double seconds = hours * 3600.0 + played + engine::Clock::RealNow();
        return start.AddDays(days) + engine::TimeSpan::FromSeconds(seconds);
    });
    // Seeded before the game starts, so that a seed which failed can be played again with the same
    // random numbers.
    engine::SeedSharedRandom(seed);
    if (!StartGame(seed)) {
        std::puts("the game doesn't start");
        return false;
    }
    if (how.fights && !Fight()) return false;
    for (int deed = 0; deed < kActions && !how.fights; ++deed) DoSomething();
    // Kept for the message below, because FindsBack() leaves this screen.
    const std::string last = Screen();
    const bool has_own_teams = how.fights && !how.duels;  // the server doesn't know these teams
    // Story fighters only have to reach the map. Duellists must also agree with the server, and
    // everyone else must find the same screens after a restart as well. The restart comes last
    // because it ends the running game.
    if (FindsBack())
        return has_own_teams || (trespasses == 0 && AgreesWithServer() && (how.fights || ShowsTheSameAfterRestart()));
    std::printf("the player is stuck in %s, after %s\n", Screen().c_str(), last.c_str());
    return false;
}

// Plays one player's game. Returns what went wrong; empty if nothing did.
std::string Live(int seed) {
    std::printf("--seed %d\n", seed);
    try {
        if (Play(seed)) return "";
    } catch (HasLeft) {
        std::puts("the player has quit the game");
        if (trespasses == 0) return "";
    }
    return "was stuck, or has lost something\n";
}

}  // namespace

game::TestPlayer OnTheWay(int battles) {
    constexpr int kFirstBattles[] = {0, 3, 15, 29, 43};  // of the chapters
    game::TestPlayer player = game::TestPlayer::Experienced();
    game::UserData& user = *(player.user = game::TestPlayer().user);
    // Finds the last chapter that begins at or before this battle. For 20, the first larger entry
    // is 29 at index 3, which gives chapter 2, subchapter 4 and level 11. For 0, it gives chapter
    // 0, and the subchapter is raised to 1. The number must not be negative.
    const auto chapter = std::ranges::upper_bound(kFirstBattles, battles) - std::begin(kFirstBattles) - 1;
    user.lvl = 1 + battles / 2;
    user.ccb = battles;
    user.CurrentChapterIndex = int(chapter);
    user.CurrentSubchapterIndex = std::max(int(chapter) * 2, 1);
    for (int battle = 0; battle < battles; ++battle)
        user.SetBattleProgressBit(battle, game::BattleTier::Normal, true, game::MedalQuality::Silver);
    for (const int tutorial : {45, 46, 50}) user.SetTutorialIncomplete(tutorial);  // those about the arena
    player.trophies = 0;
    return player;
}

int PlayRestlessly(int first, int players, const Restlessness& restlessness) {
    how = restlessness;
    std::setvbuf(stdout, nullptr, _IOLBF, 0);  // keeps the output in order with the game's log
    std::vector<std::function<std::string()>> lives;
    // The seed is captured by value, since the loop's variable is gone when the lives run. Live()
    // doesn't reset the counters above, so one player must not follow another in the same state.
    for (int seed = first; seed < first + players; ++seed) lives.push_back([seed] { return Live(seed); });
    // A single player's output is printed at once, since no other player's can get mixed with it.
    const auto fates = players == 1 ? std::vector{Copy(lives[0]).End()} : InCopies(lives, how.tells);
    int unlucky = 0;
    // The fates are in the order of the seeds: with `first` at 10, the entry at index 2 belongs to
    // seed 12. The result is the number of players who failed, and 0 if all went well.
    for (int i = 0; i < players; ++i) {
        if (fates[size_t(i)].empty()) continue;
        std::printf("--seed %d %s", first + i, fates[size_t(i)].c_str());
        ++unlucky;
    }
    return unlucky;
}

}  // namespace trial
