// The arena at awkward moments, for example when a season ends while other windows are open, or when taps come too
// early.

#include "arena/arena_game_test.h"
#include "arena/leaderboard_view.h"
#include "arena/name_region_menu.h"
#include "arena/season_rewards.h"
#include "content/catalogue/arena.h"
#include "content/catalogue/content_layer.h"
#include "content/localisation/localise_count.h"
#include "core/curtain.h"
#include "core/input_gate.h"
#include "data/rules/arena_rules.h"
#include "engine/anim/animated.h"
#include "engine/core/clock.h"
#include "engine/platform/device.h"
#include "engine/ui/input.h"
#include "frame/nav_bar_view.h"
#include "services/functions.h"
#include "services/injected_fault.h"
#include "teams/team_panels.h"
#include "ui/popups/information_pop_up.h"

namespace game {

class ArenaMomentsTest : public ArenaGameTest {
protected:
    // Midnight at the end of the first season, fourteen days after its begin on 4 January. Later
    // seasons end at multiples of fourteen days from here.
    static inline const engine::DateTime kSeasonEnds = engine::DateTime::From(2027, 1, 18);

    // Reports a victory first, so that the season contains a battle of this player. It expects the
    // arena to be open in the first season.
    static void EndSeason() {
        EndFight(true);
        AdvanceTo(kSeasonEnds);
        engine::Loop::RunFrames(70);  // the season's timers run once a second
        ASSERT_TRUE(RunUntil(&IsFree));
        ASSERT_TRUE(Arena().SeasonFinishedReward);
    }
};

TEST_F(ArenaMomentsTest, PlayersWhoLeaveWhileASeasonEndsSeeItsEndOnReturn) {
    EnterArena(620);
    engine::DateTime midnight = kSeasonEnds;
    // Twenty moments are tried. Below 30, the player leaves and midnight follows after `moment`
    // frames; from 30 on, midnight comes first. At 6, the season ends 6 frames after the departure
    // begins; at 33, the departure begins 3 frames after midnight.
    for (int moment = 0; moment < 60; moment += 3) {  // the season ends just after the player leaves, or just before
        EndFight(true);
        // Goes to the last day and lets the timers run, so that the change of the day is finished
        // before the change of the season is tested.
        AdvanceTo(midnight.AddDays(-1));
        engine::Loop::RunFrames(70);
        ASSERT_TRUE(RunUntil(&IsInArena));
        const int before = Profile().SeasonIndex();
        if (moment < 30) StateManager::ChangeState<State::Map>();
        engine::Loop::RunFrames(moment % 30);
        AdvanceTo(midnight);
        engine::Loop::RunFrames(moment % 30);
        if (moment >= 30) StateManager::ChangeState<State::Map>();
        // The wait covers both the transition to the map and requests about the season that were
        // sent during it. A lost unlock would show here or in the two checks below.
        ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Map>() && IsFree(); })) << moment;
        engine::Loop::RunFrames(100);
        ASSERT_TRUE(RunUntil(&IsFree)) << moment;
        EXPECT_TRUE(EventSystemSingleton::Instance()->GlobalEventSystem->Enabled()) << moment;
        EXPECT_TRUE(engine::Object::Find("ToArena")) << moment << ": the bar must be back";
        Open<State::PvPArena>();
        ASSERT_TRUE(RunUntil([] { return IsFree() && Arena().SeasonFinishedReward; })) << moment;
        // One season must have ended, however the two events overlapped. A second count would make
        // this `before` + 2.
        EXPECT_EQ(Profile().SeasonIndex(), before + 1);
        ExpectServerInSync("left at moment " + std::to_string(moment));
        // Puts the arena back into its usual state, as if the rewards had been taken, so that the
        // next moment starts from the same screen.
        Arena().SeasonFinishedReward.reset();
        Arena().ShowBattleSection();
        midnight = midnight.AddDays(14);
    }
}

TEST_F(ArenaMomentsTest, PlayersWhoDropOutOfTheTopLeagueAreToldBeforeAndAfter) {
    EnterArena(2400);
    // The number of trophies that a player of the top league keeps, written as the game displays
    // it.
    const std::string left = WriteCount(1900);
    RunUntilCalm();
    TakePicture("at_the_top");
    EXPECT_EQ(Arena().GetObject()->Part<engine::Text>("Screen/League/Way/Words").Content(),
              Localise("LOC_ARENA_AT_THE_TOP", left));
    // The opponent's screen is open when the season ends, so the message must also reach a player
    // who isn't looking at the arena's main page.
    FindOpponent();
    EndSeason();
    // The victory in EndSeason added trophies to the 2400, yet the result is exactly 1900: the
    // season's end sets the count and doesn't subtract from it.
    EXPECT_EQ(Profile().Trophies, 1900);
    EXPECT_EQ(InformationPopUp::Instance()->GetObject()->Part<engine::Text>("Group/Root/Title").Content(),
              Localise("LOC_ARENA_SEASON_OVER_FALLEN", left));
    RunUntilCalm();
    TakePicture("fallen_from_the_top");
    // The reference is kept and read again after the second season, whose end must replace the
    // text.
    const auto& words = Arena().GetObject()->Part<engine::Text>("SeasonEnd/Panel/Words");
    EXPECT_EQ(words.Content(), Localise("LOC_ARENA_SEASON_OVER_FALLEN", left));
    Arena().SeasonFinishedReward.reset();
    Arena().ShowBattleSection();
    EndFight(true);
    // With about 1900 trophies the player is below the top league during this season, so the same
    // label must now show the ordinary message.
    AdvanceTo(kSeasonEnds.AddDays(14));
    ASSERT_TRUE(RunUntil([] { return Arena().SeasonFinishedReward && IsFree(); }));
    EXPECT_EQ(words.Content(), Localise("LOC_ARENA_SEASON_OVER")) << "players of other leagues don't drop";
}

TEST_F(ArenaMomentsTest, TheNextDayOfTheSeasonBeginsWhileTheMapIsOpen) {
    EnterArena(620);
    Open<State::Map>();
    // Reads the day anew on each call, because the record changes while the clock advances.
    const auto day = [] { return DataLayer::Instance()->GlobalSeasonLeaderboardData->Day; };
    const int first = day();
    // The visit begins on the third day of fourteen, so three nights stay within the season and
    // the day can simply count up.
    for (int nights = 1; nights <= 3; ++nights) {
        AdvanceTo(TimerManager::UtcNow().AddDays(1));
        engine::Loop::RunFrames(30);
        EXPECT_EQ(day(), first + nights);
    }
}

TEST_F(ArenaMomentsTest, TheFirstSeasonCanBeginWhileTheArenaIsOpen) {
    // One hour before the first season begins there is none yet, and the arena must open all the
    // same.
    EnterArena(620, engine::DateTime::From(2027, 1, 3, 23));
    EXPECT_FALSE(Profile().IsSeasonExist());
    AdvanceTo(engine::DateTime::From(2027, 1, 4, 0, 1));
    // The arena stays open, so the new season has to arrive through its timers and not through a
    // fresh visit.
    ASSERT_TRUE(RunUntil([] { return Profile().SeasonIndex() == 1 && IsFree(); }));
    EXPECT_TRUE(engine::Object::Find("ToBoards"));

    // The season's next day begins, although the player hasn't fought.
    AdvanceTo(engine::DateTime::From(2027, 1, 5, 0, 1));
    // The second day must be noted although no battle was reported on the first.
    ASSERT_TRUE(RunUntil([] { return Profile().SeasonData.LastDailyReceiveDay == 2 && IsFree(); }));
    ExpectServerInSync();
}

TEST_F(ArenaMomentsTest, EachRankHighlightsItsOwnRewards) {
    EnterArena(620);
    RankList& list = *Arena().Leaderboard->GetObject()->GetInChildren<RankList>(true);
    for (const auto& [pid, board] : ContentLayer::GetTableContents<ContentSeasonLeaderboardData>()) {
        list.Show(pid, 1);
        // Both ends of each range are tried, because a wrong comparison would show there first.
        // For a prize for ranks 4 to 10, both 4 and 10 must highlight the row that begins at 4.
        for (const RankReward& prize : board->RankRewards)
            for (const int place : {prize.MinRank, prize.MaxRank})
                EXPECT_EQ(list.Highlight(place)->minRank, prize.MinRank) << place;
    }
}

TEST_F(ArenaMomentsTest, TheEndOfASeasonClosesThePlayersProfile) {
    EnterArena(2500);
    FindOpponent();
    // Hides the opponent without forgetting them, so that the last check can tell whether the
    // season's end clears the battle data.
    Versus().Show(false);
    Press("Keeper");
    Arena().NameRegionMenu->OnClickAvatarSelectionButton();
    // The profile is open with its avatars when the season ends, two layers above the arena.
    EndSeason();
    EXPECT_FALSE(Arena().NameRegionMenu->GetObject()->ActiveSelf());
    EXPECT_EQ(Profile().Trophies, 1900) << "players must drop out of the top league";
    EXPECT_FALSE(PvPBattleData::Instance()->HaveBattleData(3)) << "an opponent from the top league must be forgotten";
}

TEST_F(ArenaMomentsTest, EscapeLeadsBackThroughThePreviousScreens) {
    StartGame();
    Open<State::Shop>();
    // Both states are converted to State::Type, because the elements of a braced list must share
    // one type. Together with the shop they form the history that Escape walks back: trophy road,
    // arena, shop.
    for (const State::Type place : {State::Type(State::PvPArena()), State::Type(State::TrophyRoad())}) {
        Open(place);
        RunUntilCalm();
    }
    const auto escape_to = [](State::Type place) {
        engine::Input::KeyDown(engine::Input::Key::Escape);
        // Waits for the expected place and for the end of the transition, since another Escape
        // during it would test something else.
        EXPECT_TRUE(RunUntil([&] { return StateManager::CurrentState() == place && !StateManager::IsChangingState(); }))
            << place.Name();
        RunUntilCalm();
    };
    escape_to(State::PvPArena());
    escape_to(State::Shop());
}

TEST_F(ArenaMomentsTest, TeamsOfUnusedRoundsChangeNeitherStrengthNorSuggestion) {
    EnterArena(450);  // a league whose battles have one round
    FindOpponent();
    Press("Suggest");
    // A copy, because Undo changes the team in place.
    const std::vector<int> suggested = Profile().PvPTeamData.GetTeamData(0)->Members;
    Press("Undo");
    // Read after Undo, so this is the strength of the player's own team.
    const std::string strength = TextOf("Strength");
    // The navigation bar and the test refer to the same new object, so the test can see when the
    // bar shows or hides it.
    const engine::Ref<engine::Object> purse = NavBarView::Instance()->GenericCorrencyObj =
        engine::Object::Create("Purse");
    // Puts the suggested creatures into the third team, which doesn't fight in this league. If
    // that team counted, the strength would change, or the creatures would be taken and missing
    // from the next suggestion.
    for (int slot = 0; slot < 3; ++slot) Profile().PvPTeamData.AddTeamMember(suggested[size_t(slot)], 2, slot, false);
    Versus().Show(false);
    EXPECT_FALSE(purse->ActiveSelf()) << "this currency is only shown beside an opponent";
    FindOpponent();
    EXPECT_TRUE(purse->ActiveSelf());
    EXPECT_EQ(TextOf("Strength"), strength);
    Press("Suggest");
    EXPECT_EQ(Profile().PvPTeamData.GetTeamData(0)->Members, suggested);
}

TEST_F(ArenaMomentsTest, ASecondTapDoesNotPayForAnotherOpponent) {
    EnterArena(620);
    FindOpponent();
    const int coins = Purse().SoftCurrency;
    // Tests run with a double-tap time of 0 so that they can tap quickly. Here the guard itself is
    // tested, so it is switched on and reset at the end.
    engine::Input::double_tap_time = 0.4;
    for (int taps = 1; taps <= 2; ++taps) {
        // The pause is longer than the double-tap time, so the following press counts as a new,
        // deliberate tap.
        engine::Loop::RunFrames(60);
        Press("Another");
        // Tries to tap again in each of the next ten frames. Attempts that the game refuses are
        // fine; what matters is that the price is paid once per pass.
        for (int frame = 0; frame < 10; ++frame) {
            engine::Finger::Tap("Another");
            engine::Loop::RunFrames(1);
        }
        EXPECT_EQ(coins - Purse().SoftCurrency, taps * Profile().RerollCost());
    }
    engine::Input::double_tap_time = 0;
}

TEST_F(ArenaMomentsTest, QuickTapsOnSearchDontStartTheBattle) {
    EnterArena(620);
    const auto* search = engine::RectTransform::Of(engine::Object::Find("Search"));
    const engine::Rect area = search->Area();
    // A fixed place on the screen instead of a button: after the search, the same finger meets
    // whatever the opponent's screen shows there.
    const engine::Vec2 where = search->OnScreen() * engine::Vec2{area.x + area.width / 2, area.y + area.height * 0.3f};
    engine::Input::double_tap_time = 0.4;
    const auto tap = [&] {
        engine::Input::Press(where);
        engine::Input::Release(where);
        engine::Loop::RunFrames(10);
    };
    // Keeps tapping until the opponent appears, with a limit so that a broken search can't loop
    // forever. Two more taps then follow in the same rhythm.
    for (int taps = 0; taps < 30 && !Versus().IsActive(); ++taps) tap();
    for (int taps = 0; taps < 2; ++taps) tap();
    EXPECT_TRUE(IsInArena() && Versus().IsActive());
    // Longer than the gap of 10 frames between the quick taps, so the next one must be accepted.
    engine::Loop::RunFrames(30);
    tap();
    engine::Input::double_tap_time = 0;
    EXPECT_TRUE(RunUntil([] { return StateManager::IsState<State::BattlePvP>(); }))
        << "after a pause, a tap starts the battle";
}

TEST_F(ArenaMomentsTest, AnEarlyTapAfterTheSearchDoesntStartTheBattle) {
    EnterArena(620);
    const engine::Vec2 where = *engine::Finger::FindPlace(engine::Object::Find("Search"));
    // Animations run at their normal speed here, because the test depends on how soon after the
    // opening of a screen the tap comes.
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    engine::Input::double_tap_time = 0.4;
    const auto tap = [&] {
        engine::Input::Press(where);
        engine::Input::Release(where);
        engine::Loop::RunFrames(10);
    };
    engine::Loop::RunFrames(30);
    tap();
    ASSERT_TRUE(RunUntil([] { return Versus().IsActive() && IsFree(); }));
    // This tap comes 12 frames after the opponent's screen is ready, however long the search took.
    // It must be ignored like the second half of a double tap.
    engine::Loop::RunFrames(12);
    tap();
    EXPECT_TRUE(IsInArena() && Versus().IsActive());
    engine::Loop::RunFrames(60);
    tap();
    engine::Input::double_tap_time = 0;
    // The hurry is global, so it is restored before the remaining wait and for later tests.
    engine::Animated::SetHurry(engine::Animated::Hurry::Everything);
    EXPECT_TRUE(RunUntil([] { return StateManager::IsState<State::BattlePvP>(); }))
        << "after a pause, a tap starts the battle";
}

TEST_F(ArenaMomentsTest, ALateReplyToACancelledSearchKeepsTheFoundOpponents) {
    EnterArena(620);
    Press("Search");
    Arena().OnCancelSearch();
    // One frame lies between the cancellation and the new search, so that they are separate events
    // and two requests are under way.
    engine::Loop::RunFrames(1);
    Press("Search");
    ASSERT_TRUE(RunUntil([] { return Versus().IsActive() && IsFree(); }));
    // Leaves time for the reply to the first request. It must not replace or empty the list that
    // the second one brought.
    engine::Loop::RunFrames(60);
    EXPECT_GT(PvPArenaSystem::Instance()->RequestedPlayers.size(), 10u)
        << "the list must stay: without it, the next opponent would be invented";
}

TEST_F(ArenaMomentsTest, NoOpponentAppearsAfterACancelledSearch) {
    EnterArena(620);
    // Delays replies until the end of the test, so that the search is still unanswered when the
    // player leaves and returns.
    const services::InjectedFault slow(services::Functions::Of(), {.delay = 3});
    Press("Search");
    Arena().OnCancelSearch();
    Open<State::Hub>();
    Open<State::PvPArena>();
    ASSERT_TRUE(RunUntil(&IsInArena));
    // Must outlast the delay of 3, otherwise the test would pass before the late reply arrives.
    engine::Loop::RunFrames(300);
    EXPECT_FALSE(Versus().IsActive());
}

TEST_F(ArenaMomentsTest, TheEndOfASeasonCancelsTheSearch) {
    EnterArena(620);
    EndFight(true);
    // One second before midnight, so that the search is sent in the old season and answered in the
    // new one.
    AdvanceTo(kSeasonEnds - engine::TimeSpan::FromSeconds(1));
    ASSERT_TRUE(RunUntil([] { return IsInArena() && IsFree(); }));
    {
        // The delay applies within this block. Two frames suffice to send the search, and the
        // requests for the new season then run at normal speed and overtake it.
        const services::InjectedFault slow(services::Functions::Of(), {.delay = 3});
        Press("Search");
        engine::Loop::RunFrames(2);
    }
    AdvanceTo(kSeasonEnds);
    ASSERT_TRUE(RunUntil([] { return IsFree() && Arena().SeasonFinishedReward; }));
    engine::Loop::RunFrames(300);
    EXPECT_FALSE(Versus().IsActive());
}

TEST_F(ArenaMomentsTest, TheOpponentStaysWhileTheTeamsAreEditedButNotAfterAVisitToTheTown) {
    EnterArena(620);
    FindOpponent();
    // The order matters: the first pass returns with the opponent still open, and the second needs
    // that to press the button for editing again.
    for (const bool goes_elsewhere : {false, true}) {
        Versus().OnClickEditTeamButton();
        ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::TeamBuildingPvP>() && IsFree(); }));
        if (goes_elsewhere) Open<State::Hub>();
        Open<State::PvPArena>();
        ASSERT_TRUE(RunUntil(&IsInArena));
        EXPECT_EQ(Versus().IsActive(), !goes_elsewhere);
    }
}

TEST_F(ArenaMomentsTest, WithTooFewCreaturesThePlayerCanReturnToALeagueWithOneTeam) {
    constexpr unsigned kAshpullet = 3;
    player = TestPlayer();
    // Four creatures fill one team of three but not the nine places of three teams.
    for (int i = 0; i < 4; ++i) player.AddMonster(kAshpullet);
    EnterArena(0);
    // Sets the league directly, although the player has no trophies, and then opens the arena
    // again so that it shows this league.
    Profile().CurrentLeaugePID = UtilityMethods::GetLeagueAt(620)->PID;  // its battles have three rounds
    Open<State::PvPArena>();
    ASSERT_TRUE(RunUntil(&IsInArena));
    Press("Search");
    RunUntilCalm();
    TakePicture("too_few");
    const engine::Object* way_down = engine::Object::Find("Down");
    // The question must appear over the arena. Opening the team screen would be useless, because
    // the player can't fill the teams.
    ASSERT_TRUE(way_down && StateManager::IsState<State::PvPArena>());
    EXPECT_TRUE(engine::Finger::CanTap(way_down->Child("Panel/Buttons/Confirm")))
        << "the player can return to a league with one team";
}

// The arena requests its season while the transition still covers the screen. The reply must not allow taps yet,
// because the screen isn't ready for them.
TEST_F(ArenaMomentsTest, NothingCanBeTappedUntilTheArenaIsOpen) {
    const auto takes_taps = [] { return EventSystemSingleton::Instance()->GlobalEventSystem->Enabled(); };
    StartGame();
    Open<State::Hub>();
    // Starts the transition without waiting for its end, so that the test can act while the
    // curtain is down.
    StateManager::ChangeState<State::PvPArena>();
    ASSERT_TRUE(RunUntil(&Curtain::IsAnyDown));
    // Imitates a request whose reply comes at once. Hiding the wait must not switch the input on
    // while the curtain still blocks it.
    ServerWait::Show();
    ServerWait::Hide();
    EXPECT_FALSE(takes_taps());
    ASSERT_TRUE(RunUntil(&IsInArena));
    EXPECT_TRUE(takes_taps());
}

// At the end of a battle, the player may still be tapping anywhere on the board to speed up the enemy.
TEST_F(ArenaMomentsTest, TapsFromTheBattleDontLeaveTheResults) {
    EnterArena(620);
    FindOpponent();
    BeginBattle();
    GiveUp();
    engine::Object& page = *Fight().PostBattleScreen->Root;
    // Hides the result again, so that the test decides at which tap it appears.
    page.SetActive(false);
    engine::Input::double_tap_time = 0.4;
    const engine::Vec2 screen = engine::Device().screen_size;
    for (int taps = 0; taps < 40; ++taps) {
        // Five taps come before the results and the others after them, without a break in the
        // rhythm.
        if (taps == 5) Fight().PostBattleScreen->ShowResults(0);
        // The columns repeat after 4 taps and the rows after 5, so 20 different places are hit.
        // Tap 7, for example, lands at 0.8 of the width and 0.2 of the height.
        const engine::Vec2 place = screen * engine::Vec2{0.2f + 0.2f * float(taps % 4), 0.1f + 0.05f * float(taps % 5)};
        engine::Input::Press(place);
        engine::Input::Release(place);
        // Waits by the clock and not by a number of frames, because the interval between taps is
        // what the guard measures.
        for (const double next = engine::Clock::RealNow() + 0.4; engine::Clock::RealNow() < next;) engine::Loop::Step();
    }
    EXPECT_TRUE(page.ActiveInHierarchy() && StateManager::IsState<State::BattlePvP>() && IsFree());
    // Three slower taps, a second apart. A guard that started again at each tap would keep the
    // button away for as long as the player taps.
    for (int taps = 0; taps < 3; ++taps) {
        engine::Input::Press(screen * engine::Vec2{0.5f, 0.1f});
        engine::Input::Release(screen * engine::Vec2{0.5f, 0.1f});
        for (const double next = engine::Clock::RealNow() + 1; engine::Clock::RealNow() < next;) engine::Loop::Step();
    }
    EXPECT_TRUE(engine::Finger::Tap("Home")) << "the button must appear although the player taps now and then";
    EXPECT_TRUE(RunUntil(&IsInArena));
    engine::Input::double_tap_time = 0;
}

}  // namespace game
