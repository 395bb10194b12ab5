// The screens of the arena, with the server and the content that ship. What the player wins or loses there must be
// counted exactly once, in the client's records as well as in the cloud.

#include "arena/arena_game_test.h"
#include "arena/leaderboard_view.h"
#include "arena/name_region_menu.h"
#include "board/system/drop_collection_system.h"
#include "combat/effects/combat_effect_resolver.h"
#include "content/catalogue/arena.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/monsters.h"
#include "content/localisation/localise_count.h"
#include "core/input_gate.h"
#include "data/monsters/monster_collection.h"
#include "data/rules/arena_rules.h"
#include "data/rules/filter_bits.h"
#include "data/rules/lookup.h"
#include "engine/base/contains.h"
#include "engine/base/random.h"
#include "engine/platform/device.h"
#include "engine/platform/http.h"
#include "engine/ui/input.h"
#include "engine/ui/scroll_view.h"
#include "meta/quests/quest.h"
#include "rewards/chests/chest_system.h"
#include "shop/nec_popups.h"
#include "tutorial/dialogue/dialogue_system.h"
#include "tutorial/tutorial_system.h"
#include "ui/popups/information_pop_up.h"
#include "ui/popups/tool_tip_manager.h"

namespace game {

class ArenaScreensTest : public ArenaGameTest {};

TEST_F(ArenaScreensTest, AVictoryPaysWhatWasPromised) {
    EnterArena(780);
    TakePicture("arena");
    EXPECT_TRUE(Profile().IsSeasonExist());
    FindOpponent();
    RunUntilCalm();
    TakePicture("versus");
    // Joins the names of the pictures in each round to one text per team. A set drops duplicates,
    // so three entries mean three different teams.
    for (const std::string side : {"Yours", "Theirs"}) {
        std::set<std::string> teams;
        for (const std::string round : {"1", "2", "3"}) {
            std::string pictures;
            for (const auto* image :
                 Versus().GetObject()->Child("Rounds/" + round + "/" + side)->GetAllInChildren<engine::Image>())
                pictures += image->Sprite().Name() + " ";
            teams.insert(pictures);
        }
        EXPECT_EQ(teams.size(), 3u) << side << ": each round must show a team of its own";
    }
    // Copied before the battle, because the records change when it begins and ends.
    const int trophies = Profile().Trophies, coins = Purse().SoftCurrency;
    const std::string promised = TextOf("Cups"), opponent = PvPBattleData::Instance()->PlayerName;
    EXPECT_EQ(BlankImages(), "") << "no picture may be missing before the battle";
    BeginBattle();
    EXPECT_EQ(BlankImages(), "") << "no picture may be missing in the battle";
    // The stake is stored while the battle runs, so the cloud is read repeatedly until it has
    // arrived. The value is negative because it is a change of the trophies.
    EXPECT_TRUE(RunUntil([] { return InCloud<UserPvPData>()->TrophyToLoseIfClose < 0; }))
        << "the cloud must know how many trophies are at stake";
    Win();
    TakePicture("victory");
    // The label before the battle has the form of a plus sign and a number, so the real gain is
    // written in the same way and compared as text.
    EXPECT_EQ("+" + std::to_string(Profile().Trophies - trophies), promised);
    const engine::Object* way = Fight().PostBattleScreen->Root->Child("Way");
    // The victory lifts the player from 780 into the next league, so the current league is already
    // the new one and its minimum is the goal that the bar shows.
    const ContentLeagueData& next = *UtilityMethods::GetLeagueData(Profile().CurrentLeaugePID);
    EXPECT_EQ(way->Part<engine::Text>("Bar/Label").Content(),
              std::to_string(Profile().Trophies) + " / " + std::to_string(next.MinTrophies));
    EXPECT_EQ(way->Part<engine::Image>("Next").Sprite(), PvPArenaSystem::Instance()->GetArenaSprite(next.LeagueName));
    EXPECT_EQ(Purse().SoftCurrency - coins, 160);
    // EXPECT_NE on two bools demands that exactly one of both objects is active, so neither a
    // blank nor a doubly marked reward passes.
    for (const auto* spoil : Fight().PostBattleScreen->Root->GetAllInChildren<ArenaBattleReward>())
        EXPECT_NE(spoil->GetObject()->Child("Halo")->ActiveSelf(), spoil->GetObject()->Child("Maxed")->ActiveSelf())
            << spoil->GetObject()->Name() << " must glow unless today brings no more of it";
    ExpectServerInSync("after a victory");

    Press("Home");  // shows the new league before the arena
    ASSERT_TRUE(engine::Object::FindFirst<LeagueUpgradeScreen>());
    RunUntilCalm();
    TakePicture("league");
    Press("Onwards");
    ASSERT_TRUE(RunUntil(&IsInArena));
    // A finished battle must use up its opponent, so that the next search brings somebody else.
    EXPECT_FALSE(PvPBattleData::Instance()->HaveBattleData(3));
    EXPECT_EQ(TextOf("Storey"), "The Stairs");
    // The coins of this victory also count towards the amount that the arena pays.
    EXPECT_TRUE(engine::Object::Find("Paid")->Part<engine::Text>("Coins/Count").Content().starts_with("160/"));
    FindOpponent();
    EXPECT_NE(PvPBattleData::Instance()->PlayerName, opponent) << "the same opponent must not come again so soon";

    Open<State::Quest>();
    Press("Deeds");
    EXPECT_EQ(TextsIn("Achievement"), "Let In I | Win a fight in the arena. | 1/1 | Take | 5");
}

// The effects of the first round's leader on the board must end with that round.
TEST_F(ArenaScreensTest, EachRoundHasOnlyTheEffectsOfItsOwnTeam) {
    EnterArena(620);
    // Gives the leader of each round, in slot 0, the same ability, so that a leftover from an
    // earlier round would show up as a second modifier.
    for (int round = 0; round < 3; ++round)
        Profile().PvPTeamData.GetTeamMemberData(round, 0)->AbilityCombatEffect =
            EffectType::LeaderAbilityIncreaseFireBlockChance;
    FindOpponent();
    BeginBattle();
    // Counts the modifiers for fire blocks that were created by the player's team, and leaves out
    // those of the opponent.
    const auto more_fire = [] {
        return std::ranges::count_if(
            CombatEffectResolver::Instance()->GetAllCurrentLifetimeModifiers(DropCollectionSystem::TypedInstance()),
            [](const ICombatModifierBase* modifier) {
                return modifier->InstanceEnumType == ModifierType::FireBlockChance &&
                       modifier->ActiveTeamOnCreation.Get() == Fight().LeftTeam();
            });
    };
    EXPECT_EQ(more_fire(), 1);
    for (const auto& enemy : Fight().RightTeam()->Combatants) enemy->SetCurrentHealth(0);
    Fight().ForceProcess();
    // Also waits until the enemies are there, because the index can change before the teams of the
    // new round are set up.
    ASSERT_TRUE(RunUntil([] { return Fight().CurrentRoundIndex == 1 && !Fight().RightTeam()->Combatants.empty(); }));
    engine::Loop::RunFrames(300);
    // The count must be 1 again and not 2: the first leader's effect is gone and the second
    // leader's has begun.
    EXPECT_EQ(more_fire(), 1);
}

TEST_F(ArenaScreensTest, LeaderboardsListThePlayerAfterABattle) {
    EnterArena(620);
    FindOpponent();
    BeginBattle();
    Win();
    Press("Home");
    ASSERT_TRUE(RunUntil(&IsInArena));
    // Waits for the player's own row, which shows that the ranks have been received and displayed.
    const auto open = [] {
        Press("ToBoards");
        ASSERT_TRUE(RunUntil([] { return IsFree() && engine::Object::Find("Own"); }));
        RunUntilCalm();
    };
    // The player is on another leaderboard than last time, and is told once.
    const auto& boards = ContentLayer::GetTableContents<ContentSeasonLeaderboardData>();
    // Pretends that the player was on the first leaderboard last time. This works as long as the
    // current one is a different one.
    Profile().LastSeasonLeaderoboardPID = boards.begin()->first;
    open();
    EXPECT_TRUE(engine::Object::Find("OtherBoard"));
    TakePicture("other_board");
    engine::Finger::Tap(engine::Object::Find("OtherBoard")->Child("Panel/Buttons/Confirm"));
    // Otherwise the message about an achievement would cover the title in the next pictures.
    ASSERT_TRUE(RunUntil([] { return !InformationPopUp::Instance()->IsShown(); }));
    Arena().Leaderboard->OnClickCancelButton();
    // The second visit must not show the message, since the first has recorded the new
    // leaderboard.
    open();
    EXPECT_FALSE(engine::Object::Find("OtherBoard"));
    TakePicture("boards");
    for (const char* tab : {"WorldTab", "RegionTab"}) {
        Press(tab);
        ASSERT_TRUE(RunUntil(&IsFree));
        RunUntilCalm();
        TakePicture(tab);
        EXPECT_FALSE(engine::Object::Find("AllRewards")) << "only the season gives rewards for ranks, not " << tab;
        // Tapping a row must explain the trophies. The tool tip is then closed so that it doesn't
        // cover the next tab.
        Press("board_row");
        RunUntilCalm();
        EXPECT_EQ(ToolTipManager::Instance()->CurrentToolTip->GetObject()->GetInChildren<engine::Text>()->Content(),
                  Localise("LOC_ARENA_TROPHY_INFO"));
        ToolTipManager::Instance()->CloseIfShowing();
        RunUntilCalm();
    }
    // Another player with the same avatar as the player is shown with a different one.
    auto& other = *engine::Object::Find("Boards")->GetInChildren<LeaderboardPlayer>();
    const auto face = [&] { return other.GetObject()->Part<engine::Image>("Face/Picture").Sprite(); };
    // First shows the player's own face in this row, to have a picture to compare with.
    other.SetPlayer({}, true, false);
    const engine::Sprite own = face();
    // Now the row belongs to somebody else with the same avatar, so it must show a picture, but
    // not the same one.
    other.SetPlayer({.Avatar = std::string(engine::EnumName(Profile().GetAvatar()))}, false, false);
    EXPECT_TRUE(face() && face() != own);
    // The player's own rank stays visible at the edge where it was scrolled out of view.
    const engine::Object* world = engine::Object::Find("Boards")->Child("Content/World");
    ASSERT_TRUE(world);
    Press("WorldTab");
    RunUntilCalm();
    // Position 0 is the end of the list and 1 its top. At the end, the player's rank lies above
    // the visible part and sticks to the upper edge; at the top it is the other way round.
    for (const float end : {0.0f, 1.0f}) {
        world->Part<engine::ScrollView>("Rest").SetNormalizedPosition({0, end});
        // The edges are updated as frames run, so the new position needs a few before it is
        // checked.
        engine::Loop::RunFrames(5);
        TakePicture(end == 0 ? "world_end" : "world_top");
        EXPECT_EQ(world->Child("OnTop")->ActiveSelf(), end == 0);
        EXPECT_EQ(world->Child("OnBottom")->ActiveSelf(), end == 1);
    }
    // Returns to the season, the one tab that has the button for rewards.
    Press("SeasonTab");
    Press("AllRewards");
    RunUntilCalm();
    TakePicture("rewards");
}

TEST_F(ArenaScreensTest, AnotherOpponentCostsThePriceOfTheLeague) {
    EnterArena(620);
    FindOpponent();
    // The expected balance. It is lowered by the price with each opponent and compared each time,
    // so an error shows at the opponent that caused it.
    int coins = Purse().SoftCurrency;
    const int price = Profile().RerollCost();
    // Skips all opponents that were found, so that a new search begins.
    const int found = int(PvPArenaSystem::Instance()->RequestedPlayers.size());
    // Runs once more than there are opponents in the list. With 12 found, the loop presses 13
    // times, and at least the last press needs a new search.
    for (int i = 0; i <= found; ++i) {
        const std::string before = PvPBattleData::Instance()->PlayerName;
        Press("Another");
        ASSERT_TRUE(RunUntil([&] { return PvPBattleData::Instance()->PlayerName != before && IsFree(); })) << i;
        // The subtraction within the assertion is done once, because the macro evaluates its
        // arguments a single time.
        ASSERT_EQ(Purse().SoftCurrency, coins -= price);
        EXPECT_TRUE(PvPBattleData::Instance()->HaveBattleData(3));
    }
    // Without a list, the next opponent needs a request, which gives the cancellation something to
    // call off.
    PvPArenaSystem::Instance()->ClearRequestedPlayers();
    Press("Another");
    Arena().OnCancelSearch();  // too late: the player still pays
    // Calling off the search must give the screen back at once, even though the payment is still
    // to come.
    EXPECT_TRUE(IsFree());
    ASSERT_TRUE(RunUntil([&] { return Purse().SoftCurrency == coins - price; }));
    ExpectServerInSync("after a search that was called off");
}

TEST_F(ArenaScreensTest, WithoutCoinsAnotherOpponentCostsGems) {
    // Emptied before the game starts, so that client and server agree from the beginning that
    // there are no coins.
    player.purse->SoftCurrency = 0;
    EnterArena(620);
    FindOpponent();
    // Returns the window that offers to pay with gems, or null if it didn't open.
    const auto offer = [] {
        Press("Another");
        RunUntilCalm();
        return engine::Object::FindFirst<NECPopupConvert>();
    };
    const std::string before = PvPBattleData::Instance()->PlayerName;
    const int gems = Purse().HardCurrency;
    // Two refusals come before the consent, because a refusal must leave the button usable and the
    // offer repeatable.
    for (const bool agrees : {false, false, true}) {
        NECPopupConvert* popup = offer();
        ASSERT_TRUE(popup);
        if (agrees)
            popup->OnConfirmClicked();
        else
            popup->OnCancel();
        RunUntilCalm();
    }
    ASSERT_TRUE(RunUntil([&] { return PvPBattleData::Instance()->PlayerName != before && IsFree(); }));
    RunUntilCalm();
    // The exchange covers the missing coins and they are spent at once, so none may remain. The
    // exact price in gems depends on the content, so the next line only requires that some were
    // paid.
    EXPECT_EQ(*Purse().SoftCurrency, 0);
    EXPECT_LT(*Purse().HardCurrency, gems);
    ExpectServerInSync("after buying another opponent with gems");
}

TEST_F(ArenaScreensTest, ASecondTapDoesntSearchOrPayAgain) {
    // The gap between the two taps in frames: at once, shortly after, and later in the transition,
    // each of which can meet a different state of the screen.
    for (const int frames : {0, 4, 11}) {
        // The arena is entered in the first pass. Later passes just forget the opponent and hide
        // their screen, which makes the search button available again.
        if (frames == 0) EnterArena(620);
        // With animations at normal speed, the button stays on the screen long enough for a second
        // tap to reach it.
        engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
        PvPBattleData::Instance()->ClearBattleData();
        Versus().Show(false);
        const auto twice = [&](const char* button) {
            Press(button);
            engine::Loop::RunFrames(frames);
            // The result is ignored on purpose: it doesn't matter whether the button refuses the
            // tap or the game disregards it.
            engine::Finger::Tap(button);
            ASSERT_TRUE(RunUntil([] { return Versus().IsActive() && IsFree(); })) << button << ", " << frames;
            engine::Loop::RunFrames(60);
        };
        twice("Search");
        // A second search could have emptied or replaced the list of opponents that the first one
        // brought.
        EXPECT_GT(PvPArenaSystem::Instance()->RequestedPlayers.size(), 10u) << frames;
        // Makes "Another" search on the server too, so that both kinds of request are tested with
        // a second tap.
        PvPArenaSystem::Instance()->ClearRequestedPlayers();
        const int coins = Purse().SoftCurrency;
        twice("Another");
        EXPECT_EQ(coins - Purse().SoftCurrency, Profile().RerollCost()) << frames;
        ExpectServerInSync("after a second tap");
    }
}

TEST_F(ArenaScreensTest, ASkippedOpponentStaysAwayAfterARestart) {
    EnterArena(620);
    FindOpponent();
    // The name is copied, because the battle data is overwritten by the next opponent.
    const std::string sent_away = PvPBattleData::Instance()->PlayerName;
    RunUntilCalm();
    Press("Another");
    ASSERT_TRUE(RunUntil([&] { return PvPBattleData::Instance()->PlayerName != sent_away && IsFree(); }));
    // After the restart, the client has to know from stored data who was sent away, as the list in
    // memory is gone.
    Restart();
    Open<State::PvPArena>();
    ASSERT_TRUE(RunUntil(&IsInArena));
    FindOpponent();
    EXPECT_NE(PvPBattleData::Instance()->PlayerName, sent_away);
}

TEST_F(ArenaScreensTest, ABattleThatCantBeginCostsNothing) {
    EnterArena(620);
    FindOpponent();
    // Opponents without creatures make it impossible to set up the battle after the state has
    // already changed.
    for (Team& team : PvPBattleData::Instance()->Teams) team.MonsterDataList.clear();
    Press("Go");
    // The game enters the battle and must then find its way back to the arena without help from
    // the player.
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::BattlePvP>(); }));
    ASSERT_TRUE(RunUntil(&IsInArena));
    EXPECT_EQ(Profile().Trophies, 620);
    ExpectServerInSync("after a battle that couldn't begin");
    Restart();
    // Checked again after a restart, because a stake that was stored at the start of the battle
    // and not taken back would be charged now.
    EXPECT_EQ(Profile().Trophies, 620);
}

TEST_F(ArenaScreensTest, PlayersCanReturnToTheLeagueBelow) {
    EnterArena(620);
    // A creature in the third place of the second team. That team no longer fights after the
    // descent.
    const int upstairs = Profile().PvPTeamData.GetTeamMember(1, 2);
    FindOpponent();
    Versus().Show(false);
    Press("AskHelp");
    RunUntilCalm();
    TakePicture("help");
    Press("WayDown");
    RunUntilCalm();
    TakePicture("down");
    Open<State::Map>();  // the player leaves without an answer
    Open<State::PvPArena>();
    // The open question must be gone after leaving, and leaving must not have counted as consent.
    EXPECT_FALSE(engine::Object::Find("Down"));
    Press("AskHelp");
    Press("WayDown");
    engine::Finger::Tap(engine::Object::Find("Down")->Child("Panel/Buttons/Confirm"));
    // The descent costs trophies: 620 become 400, which belongs to a league with one round.
    ASSERT_TRUE(RunUntil([] { return Profile().Trophies == 400 && IsFree(); }));
    EXPECT_EQ(Profile().RoundsInFight(), 1);
    // An opponent who was found for three rounds doesn't fit a battle with one.
    EXPECT_FALSE(PvPBattleData::Instance()->HaveBattleData(1));
    ExpectServerInSync("in the league below");
    // The creature must be free in two places: in the teams themselves and in the filter bits of
    // its own record, which the next check reads.
    EXPECT_FALSE(Profile().PvPTeamData.MonsterInAnyTeam(upstairs)) << "the members of the other teams must be free";
    EXPECT_EQ(
        MonsterCollection::Instance()->GetMonsterData(upstairs)->FilterBits & UtilityMethods::GetPvPTeamBitAsFilter(),
        0u);
}

TEST_F(ArenaScreensTest, SuggestedTeamsCanBeUndone) {
    EnterArena(450);  // a league whose battles have one round
    // The teams of the three rounds in one text, separated by "|".
    const std::string before = Profile().Teams;
    FindOpponent();
    Press("Suggest");
    EXPECT_NE(*Profile().Teams, before);
    // Compares everything from the first "|" on, so the suggestion may change the first team and
    // nothing else.
    EXPECT_EQ(Profile().Teams->substr(Profile().Teams->find('|')), before.substr(before.find('|')));
    ExpectServerInSync("with the suggested team");
    Press("Undo");
    EXPECT_EQ(*Profile().Teams, before);
    ExpectServerInSync("with the restored team");

    // Empties the first team, which is a special case for Undo: it has to restore gaps instead of
    // creatures.
    for (int slot = 0; slot < 3; ++slot) Profile().PvPTeamData.RemoveTeamMember(-1, 0, slot);
    const std::string nobody = Profile().Teams;
    // The teams were changed behind the screen's back, so it is shown again before a suggestion is
    // requested.
    Versus().Show(true);
    Press("Suggest");
    Press("Undo");
    EXPECT_EQ(*Profile().Teams, nobody);
    ExpectServerInSync("with the restored empty team");

    const std::string strength = TextOf("Strength");
    Press("Suggest");
    // Leaving without Undo accepts the suggestion.
    Press("Back");
    ASSERT_TRUE(RunUntil([] { return !Versus().IsActive(); }));
    // The strength was read while the team was empty, so an arena that didn't refresh its label
    // would still show the old text.
    EXPECT_NE(TextOf("Strength"), strength);
    EXPECT_EQ(TextOf("Strength"), WriteCount(PvPArenaSystem::GetTeamRating()))
        << "this must be the rating of the accepted team";
}

// A player who accepts suggestions against one opponent after the other doesn't lose the teams that they had formed
// themselves.
TEST_F(ArenaScreensTest, OwnTeamsCanBeRestoredAfterSeveralSuggestions) {
    EnterArena(620);  // a league whose battles have three rounds
    // Turns all enemies into the first species of the given element and shows the screen again, so
    // that the suggestion depends on a known element.
    const auto meet = [](ElementType element) {
        const auto* species = UtilityMethods::FirstRecord<ContentMonsterData>(
            [&](const ContentMonsterData& candidate) { return candidate.Element == element; });
        for (auto& team : PvPBattleData::Instance()->Teams)
            for (auto& enemy : team.MonsterDataList) enemy->tid = species->PID;
        Versus().Show(true);
    };
    TeamData& teams = Profile().PvPTeamData;
    // The members of the teams one after the other, with three places each. The place of slot s in
    // team t is 3 * t + s.
    const std::vector<int> own = teams.GetAllTeamMembers();
    FindOpponent();
    meet(ElementType::Fire);
    Press("Suggest");
    const std::vector<int> against_fire = teams.GetAllTeamMembers();
    // This opponent gets no suggestion. Showing them must not turn the team against fire into the
    // player's own.
    meet(ElementType::Light);
    meet(ElementType::Earth);
    Press("Suggest");
    // If both suggestions were equal, the test couldn't tell which teams Undo brings back.
    ASSERT_NE(teams.GetAllTeamMembers(), against_fire);
    Versus().Show(false);
    FindOpponent();
    meet(ElementType::Earth);
    // Must skip both suggestions and restore what the player had before the first, even though the
    // screen was closed and another opponent came in between.
    Press("Undo");
    EXPECT_EQ(teams.GetAllTeamMembers(), own);
    ExpectServerInSync("with the restored teams");

    // Teams that the player has changed after a suggestion also count as their own. Creatures that the player has lost
    // meanwhile aren't restored.
    Press("Suggest");
    const auto all = MonsterCollection::Instance()->GetMonstersList();
    // Looks for a creature that is in no team now and wasn't suggested against fire, so that the
    // next suggestion against fire will send it away.
    const auto unused = std::ranges::find_if(all, [&](const auto& monster) {
        return !teams.MonsterInAnyTeam(*monster->MUID) && !engine::Contains(against_fire, *monster->MUID);
    });
    ASSERT_NE(unused, all.end());
    const int leaving = (*unused)->MUID;
    // A change by hand after a suggestion. From here on, these teams are the ones that Undo must
    // restore.
    teams.AddTeamMember(leaving, 1, 2, false);
    const std::vector<int> changed = teams.GetAllTeamMembers();
    meet(ElementType::Fire);
    Press("Suggest");
    ASSERT_FALSE(teams.MonsterInAnyTeam(leaving));
    // The creature that the suggestion has put into the place of the one that leaves.
    const int instead = teams.GetTeamMember(1, 2);
    // Removed while the suggestion is active, so the teams to restore contain a creature that no
    // longer exists.
    MonsterCollection::Instance()->RemoveMonsterData(leaving);
    Press("Undo");
    std::vector<int> left = changed;
    // Place 5 is the third slot of the second team, 3 * 1 + 2. If its present creature belongs to
    // another place in the restored teams, it goes back there and leaves a gap, written as -1.
    // Otherwise it stays.
    left[5] = engine::Contains(changed, instead) ? -1 : instead;
    EXPECT_EQ(teams.GetAllTeamMembers(), left);
}

TEST_F(ArenaScreensTest, APromotionToThreeRoundsRequiresTheNewTeams) {
    // Few enough trophies for battles with one round, and enough that a single victory leads into
    // the league with three.
    EnterArena(595);
    ASSERT_EQ(Profile().RoundsInFight(), 1);
    EXPECT_TRUE(Profile().PvPTeamData.GetTeamMembers(1).empty())
        << "there must be no team for a round that doesn't exist";
    FindOpponent();
    BeginBattle();
    Win();
    Press("Home");
    ASSERT_TRUE(engine::Object::FindFirst<LeagueUpgradeScreen>());
    RunUntilCalm();
    Press("Onwards");
    ASSERT_TRUE(RunUntil(&IsInArena));
    // The second and third team are still empty, so the search must lead to the team screen
    // instead of an opponent.
    Press("Search");
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::TeamBuildingPvP>() && IsFree(); }));
    // Index 1 is the second team, the first one with a gap.
    EXPECT_EQ(Profile().PvPTeamData.CurrentTeamIndex, 1);
}

TEST_F(ArenaScreensTest, TheLeagueBarSaysOnTheScreenWhatComesNext) {
    // One trophy below the minimum of the next league, which also tests the singular in the text.
    EnterArena(799);
    Press("Way");
    ASSERT_TRUE(RunUntil([] { return ToolTipManager::Instance()->IsShowing; }));
    const engine::Object& tip = *ToolTipManager::Instance()->CurrentToolTip->GetObject();
    EXPECT_EQ(tip.GetInChildren<engine::Text>()->Content(), "One more trophy, and then: The Stairs.");
    const auto& bubble = tip.Part<engine::RectTransform>("Bubble");
    const engine::Rect screen{0, 0, engine::Device().screen_size.x, engine::Device().screen_size.y};
    // Tests whether the middle of the bubble lies on the screen after its position was converted
    // to screen coordinates.
    EXPECT_TRUE(screen.Contains(bubble.ScreenPoint(bubble.Area().Center())));
}

TEST_F(ArenaScreensTest, SearchingWithAnIncompleteTeamOpensThatTeam) {
    EnterArena(620);
    // Leaves a gap in the third slot of the second team, while the first team stays complete.
    Profile().PvPTeamData.RemoveTeamMember(Profile().PvPTeamData.GetTeamMember(1, 2), 1, 2);
    Press("Search");
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::TeamBuildingPvP>() && IsFree(); }));
    // The team with the gap must be selected, so that the player needn't look for it.
    EXPECT_EQ(Profile().PvPTeamData.CurrentTeamIndex, 1);
    RunUntilCalm();
    TakePicture("gap");
}

TEST_F(ArenaScreensTest, InLeaguesWithOneRoundTheFirstTeamIsEdited) {
    EnterArena(450);
    // Selects the third team, which has no battle in this league. The button must go back to the
    // first one instead of opening a team that is of no use.
    Profile().active_team = 2;
    Press("Change");
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::TeamBuildingPvP>() && IsFree(); }));
    EXPECT_EQ(Profile().active_team, 0);
    const int first = Profile().PvPTeamData.GetTeamMember(0, 0);
    RunUntilCalm();
    TakePicture("one_round");
    // The first team must be the one on display, not merely the one that the index names.
    EXPECT_TRUE(engine::Contains(Profile().PvPTeamData.GetCurrentTeamData()->Members, first));
}

TEST_F(ArenaScreensTest, DoorstopExplainsOnceThatTheArenaIsClosed) {
    player = TestPlayer();
    player.trophies = 0;
    // One level too low, so the arena is still closed.
    player.user->lvl = FeatureController::ArenaUnlockLevel - 1;
    for (int battle = 0; battle < 6; ++battle)
        player.user->SetBattleProgressBit(battle, BattleTier::Normal, true, MedalQuality(1));
    // Marks these tutorials as not yet seen. The first of them, 29, is the one whose end this test
    // waits for.
    for (const int tutorial : {29, 45, 46, 50}) player.user->SetTutorialIncomplete(tutorial);
    player.AddMonster(0);
    StartGame();
    Open<State::Hub>();
    DialogueSystem::AutoContinueDelay = -1;
    Press("ToArena");
    ASSERT_TRUE(RunUntil([] { return DialogueSystem::Instance()->IsRunning(); }));
    engine::Loop::RunFrames(90);
    TakePicture("doorstop_says_no");
    // The condition also acts: while a dialogue runs, each check presses the back button to move
    // it on. The wait ends when the tutorial is recorded as complete and nothing is running any
    // more.
    ASSERT_TRUE(RunUntil([] {
        if (DialogueSystem::Instance()->IsRunning()) DialogueSystem::Instance()->BackButtonPressed();
        return DataLayer::Instance()->UserGameData->IsTutorialComplete(29) &&
               !TutorialSystem::Instance()->TutorialRunning();
    }));
    // The same tap as before, but with the tutorial complete, so it must take the short way.
    Press("ToArena");
    RunUntilCalm();
    EXPECT_FALSE(DialogueSystem::Instance()->IsRunning()) << "the second tap only shows a tool tip";
    EXPECT_TRUE(StateManager::IsState<State::Hub>());
}

TEST_F(ArenaScreensTest, DoorstopLetsPlayersWithThreeCreaturesIn) {
    player = TestPlayer();
    // Exactly the required level, the lowest at which the arena must open.
    player.user->lvl = FeatureController::ArenaUnlockLevel;
    for (int battle = 0; battle < 12; ++battle)
        player.user->SetBattleProgressBit(battle, BattleTier::Normal, true, MedalQuality(1));
    for (const int tutorial : {45, 46, 50}) player.user->SetTutorialIncomplete(tutorial);
    // Three creatures are just enough for one team.
    for (const unsigned species : {0, 1, 2}) player.AddMonster(species);
    StartGame();
    // The first season has begun on this day, which the last check of this test needs.
    AdvanceTo(engine::DateTime::From(2027, 1, 6, 10));
    Open<State::Map>();
    Press("ToArena");
    ASSERT_TRUE(RunUntil([] { return DialogueSystem::Instance()->IsRunning(); })) << "Doorstop must welcome the player";
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::PvPArena>() && !StateManager::IsChangingState(); }));
    engine::Loop::RunFrames(60);
    TakePicture("doorstop");
    // Recorded as complete, so that the welcome isn't repeated at the next visit.
    EXPECT_TRUE(DataLayer::Instance()->UserGameData->IsTutorialComplete(45));
    // The welcome must not keep the arena from requesting the season.
    ASSERT_TRUE(RunUntil([] { return Profile().IsSeasonExist(); }));
}

TEST_F(ArenaScreensTest, DoorstopAlsoWelcomesPlayersWhoCameFromAQuest) {
    player = TestPlayer();
    player.trophies = 0;
    player.user->lvl = FeatureController::ArenaUnlockLevel;
    for (const int tutorial : {45, 46, 50}) player.user->SetTutorialIncomplete(tutorial);
    for (const unsigned species : {0, 1, 2}) player.AddMonster(species);
    StartGame();
    // Goes to the arena through a quest, past the button at which the other tests meet the
    // dialogue.
    OpenScreenOf(QuestType::ArenaBattle, BattleTier::Normal);
    ASSERT_TRUE(RunUntil([] { return DialogueSystem::Instance()->IsRunning(); }));
    EXPECT_TRUE(StateManager::IsState<State::PvPArena>());
    EXPECT_TRUE(DataLayer::Instance()->UserGameData->IsTutorialComplete(45));
}

TEST_F(ArenaScreensTest, OnlyAProfileWithAnAllowedNameIsStored) {
    EnterArena(620);
    Press("Keeper");
    NameRegionMenu& menu = *Arena().NameRegionMenu;
    menu.OnClickAvatarSelectionButton();
    RunUntilCalm();
    TakePicture("faces");
    // The menu was left in the middle of a choice. On return it must be closed, and then open with
    // its first page, where "Save" can be found.
    Open<State::Map>();  // the player leaves while the avatars are open
    Open<State::PvPArena>();
    EXPECT_FALSE(menu.GetObject()->ActiveSelf());
    Press("Keeper");
    EXPECT_TRUE(engine::Object::Find("Save"));
    menu.OnClickAvatarSelectionButton();
    // Takes the last avatar, which must be stored as "Mercury" below.
    engine::Object::FindAll<AvatarSelect>().back()->OnClickAvatarButton();
    menu.OnRegionChanged(int(Region::Germany));
    // The accepted name comes last, because a refused name leaves the menu open for the next
    // attempt. "Bo" is too short, and "<b>Berta" contains characters that aren't allowed.
    for (const char* name : {"Bo", "<b>Berta", "emmeline IV", "Berta"}) {
        menu.OnNameChanged(name);
        Press("Save");
        RunUntilCalm();
        EXPECT_EQ(menu.GetObject()->ActiveSelf(), std::string(name) != "Berta") << name;
    }
    // The profile is sent in the background, so reading the cloud earlier could return the old
    // one.
    ASSERT_TRUE(RunUntil([] { return !Dispatcher::Instance()->IsServerBusy(); }));
    const auto stored = InCloud<UserPvPData>();
    // Joins the three fields, so that one comparison covers name, region and avatar.
    EXPECT_EQ(*stored->Name + *stored->Region + *stored->Avatar, "BertaGermanyMercury");
    EXPECT_EQ(TextOf("Keeper"), "Berta");

    Press("Keeper");
    RunUntilCalm();
    TakePicture("profile");
    EXPECT_EQ(TextsIn("Profile"), "Who sits there? | Berta | Germany | Save");
    const engine::Object& region = *engine::Object::Find("Profile")->Child("Panel/Content/Page/Region");
    const engine::Bitmap& flag = region.Part<engine::Image>("Flag").Sprite().Content()->Pixels();
    // Reads the pixel in the middle column at a fraction of the height, counted from row 0.
    const auto color_at = [&](float down) { return flag.At(flag.width / 2, int(down * float(flag.height))); };
    const engine::Color top = color_at(0.3f), middle = color_at(0.45f), bottom = color_at(0.6f);
    // Little red means black, much red with little green means red, and much green in the last
    // sample means gold. A flag that is upside down would fail at the first sample.
    EXPECT_TRUE(top.r < 0.3f && middle.r > 0.6f && middle.g < 0.3f && bottom.g > 0.5f)
        << "the flag must be black, red and gold, from the top";
}

// A request that is pending while the connection is broken must be neither lost nor counted twice.
TEST_F(ArenaScreensTest, BrokenConnectionsNeitherLoseNorRepeatRequests) {
    EnterArena(900);
    // Cuts the connection for a number of frames while the game keeps running, and then restores
    // it.
    const auto away = [](int frames) {
        engine::SetNetworkReachable(false);
        engine::Loop::RunFrames(frames);
        engine::SetNetworkReachable(true);
    };
    // The number of frames between a press and the cut. At 0 the connection breaks at once; later
    // moments can hit a request or its reply on the way.
    for (const int moment : {0, 2, 8, 20}) {
        if (Versus().IsActive()) Versus().Show(false);
        // Forgets the opponent of the previous pass, so that the search really needs the server
        // again.
        PvPBattleData::Instance()->ClearBattleData();
        Press("Search");
        engine::Loop::RunFrames(moment);
        away(200);
        ASSERT_TRUE(RunUntil([] { return Versus().IsActive() && IsFree(); })) << moment;
        Press("Another");
        engine::Loop::RunFrames(moment);
        away(200);
        ASSERT_TRUE(RunUntil(&IsFree)) << moment;
        // If a payment was lost or repeated, the records of client and server would differ here.
        ExpectServerInSync("cut off, " + std::to_string(moment));
    }
    BeginBattle();
    Fight().EndBattle();
    // The cut comes directly after the end of the battle, when its result is due to be reported.
    away(400);
    ASSERT_TRUE(RunUntil(&IsResultShown));
    ExpectServerInSync("cut off at the end of a battle");
}

// The season ends during the player's only battle. That battle must give the reward for the last day, not for all
// fourteen.
TEST_F(ArenaScreensTest, ABattleThatLastsIntoTheNextSeasonCountsForTheLastDay) {
    EnterArena(620);
    ASSERT_EQ(Profile().SeasonIndex(), 1);
    FindOpponent();
    BeginBattle();
    // One minute into the second season, while the battle that began in the first is still
    // running.
    AdvanceTo(engine::DateTime::From(2027, 1, 18, 0, 1));
    // Fetches the new season during the battle, so that the client already knows the new day when
    // the result is reported. The handle becomes false when the task is finished.
    const engine::TaskHandle news = Fight().Start(DataLayer::Instance()->RefreshGlobalSeasonLeaderboardData());
    ASSERT_TRUE(RunUntil([&] { return !news; }));
    ASSERT_EQ(DataLayer::Instance()->GlobalSeasonLeaderboardData->Day, 1);
    GiveUp();
    // Day 14 is the last day of the old season. Day 1 would mean that the battle was counted for
    // the new one.
    EXPECT_EQ(Profile().SeasonData.LastDailyReceiveDay, 14);
    ExpectServerInSync("after midnight");
    Press("Home");
    ASSERT_TRUE(RunUntil([] { return IsInArena() && Arena().SeasonFinishedReward; }));
    // One reward for the single day on which the player fought. A reward for each day up to the
    // fourteenth would give more entries.
    ASSERT_EQ(Arena().SeasonFinishedReward->PendingDailyRewards.size(), 1u);
    EXPECT_EQ(Arena().SeasonFinishedReward->PendingDailyRewards[0].Quantity, 500);
    EXPECT_EQ(Profile().SeasonIndex(), 2);
}

TEST_F(ArenaScreensTest, ASeasonEndsOnceHoweverLongThePlayerWasAway) {
    EnterArena(620);
    FindOpponent();
    BeginBattle();
    Win();
    Press("Home");
    ASSERT_TRUE(RunUntil(&IsInArena));
    // On the next day the chest is full, even while the arena stays open.
    AdvanceTo(engine::DateTime::From(2027, 1, 7, 0, 1));
    // The arena hasn't been left, so the reward must arrive through the change of the day alone.
    ASSERT_TRUE(RunUntil([] { return !Profile().PendingDailyDaysRewards.empty(); }));
    ASSERT_TRUE(RunUntil(&IsFree));
    TakePicture("chest");
    const int coins = Purse().SoftCurrency;
    Press("Chest");
    ASSERT_TRUE(RunUntil([] { return Profile().PendingDailyDaysRewards.empty() && IsFree(); }));
    EXPECT_EQ(Purse().SoftCurrency - coins, 500);
    // The chest is empty now. The comparison with the server shows that a second tap doesn't pay
    // again.
    Press("Chest");  // only says how long the next one takes
    ExpectServerInSync("after a day");

    // Fourteen-day seasons from 4 January put this day into the fifth, which begins on 1 March.
    // Three whole seasons passed without the player.
    AdvanceTo(engine::DateTime::From(2027, 3, 2, 8));
    // The request for the new season fails at first and must be repeated once the network is back.
    engine::SetNetworkReachable(false);  // while the next season is due
    engine::Loop::RunFrames(200);
    engine::SetNetworkReachable(true);
    ASSERT_TRUE(RunUntil([] { return Arena().SeasonFinishedReward.has_value(); }));
    ASSERT_TRUE(RunUntil(&IsFree));
    RunUntilCalm();
    TakePicture("season_end");
    // The index jumps from 1 to 5, but there is one season's end to confirm and not four.
    EXPECT_EQ(Profile().SeasonIndex(), 5);
    EXPECT_EQ(TextOf("Place"), "Place 97") << "one victory isn't enough for a better rank";
    EXPECT_TRUE(ChestSystem::Instance()->GetChestIcon(Arena().SeasonFinishedReward->ChestName))
        << "the rewards must be in a chest";
    ExpectServerInSync("after a season");
    // Leaves without taking the rewards. They must still be offered on return, so that Escape has
    // something to take.
    Open<State::Map>();
    Open<State::PvPArena>();
    ASSERT_TRUE(RunUntil(&IsInArena));
    engine::Input::KeyDown(engine::Input::Key::Escape);
    ASSERT_TRUE(RunUntil([] { return !Arena().SeasonFinishedReward; })) << "Escape must take the rewards";
}

// The game can reload at any moment on the way into a battle or out of it. Nothing may count twice, and no screen may
// stay blocked.
TEST_F(ArenaScreensTest, AReloadAtAnyMomentCountsNothingTwice) {
    EnterArena(900);
    // Reloads and compares with the server before anything else happens, so a difference can be
    // traced to the interrupted step. Afterwards it returns to the arena.
    const auto start_again = [](const std::string& when) {
        Reload();
        EXPECT_TRUE(EventSystemSingleton::Instance()->GlobalEventSystem->Enabled()) << when;
        ExpectServerInSync(when);
        RunUntilCalm();  // the login calendar may open first
        ASSERT_TRUE(RunUntil(&IsFree));
        Open<State::PvPArena>();
        ASSERT_TRUE(RunUntil(&IsInArena)) << when;
    };
    for (int moment = 0; moment < 6; ++moment) {
        // Interrupts the search after 0, 4, 8 and up to 20 frames.
        Press("Search");
        engine::Loop::RunFrames(moment * 4);
        start_again("searching, " + std::to_string(moment));
    }
    FindOpponent();
    for (int moment = 0; moment < 4; ++moment) {
        // A reload may or may not keep the opponent, depending on how far the battle had come.
        if (!Versus().IsActive()) FindOpponent();
        const int trophies = Profile().Trophies;
        // Calculated before the battle, as it depends on the trophies of both sides at that time.
        // The value is negative, like the difference it is compared with.
        const int change = UtilityMethods::GetTrophyLoss(*UtilityMethods::GetLeagueData(Profile().CurrentLeaugePID),
                                                         trophies, PvPBattleData::Instance()->Trophies);
        Press("Go");
        // Reloads 0, 30, 60 and 90 frames after the press. Even at 0, the battle counts as lost,
        // and as lost once.
        engine::Loop::RunFrames(moment * 30);
        start_again("beginning a battle, " + std::to_string(moment));
        EXPECT_EQ(Profile().Trophies - trophies, change) << moment;
    }
    FindOpponent();
    BeginBattle();
    const int trophies = Profile().Trophies;
    Fight().EndBattle();
    ASSERT_TRUE(RunUntil(&IsResultShown));
    // Here the loss is a positive number. It must still be the same after the reload, which shows
    // that a reported result isn't charged again as an abandoned battle.
    const int lost = trophies - Profile().Trophies;
    EXPECT_GT(lost, 0);
    Press("Home");
    ASSERT_TRUE(RunUntil(&IsInArena));
    start_again("after the result");
    EXPECT_EQ(trophies - Profile().Trophies, lost);
}

// Years in the arena: victories, defeats, daily chests, and seasons that end while the player is there or away.
TEST_F(ArenaScreensTest, ClientAndServerAgreeForYears) {
    constexpr int kDays = 1000;
    const engine::DateTime begin = engine::DateTime::From(2027, 1, 6, 10);
    EnterArena(60, begin);
    // A fixed seed makes the years pass in the same way each time, so a failure can be repeated.
    engine::SeedSharedRandom(7);
    // Chooses an opponent within about 80 trophies of the player, but not below 0, and reports the
    // result without a real battle.
    const auto fight = [](bool wins) {
        PvPBattleData::Instance()->Trophies = std::max(Profile().Trophies + engine::RandomInt(-80, 80), 0);
        EndFight(wins);
    };
    int seasons = 0;
    // Skips a varying number of days, so some days pass without a visit.
    for (int day = 1; day <= kDays; day += engine::RandomInt(1, 4)) {
        // On some days the player goes to the map before the clock advances, so the day or season
        // changes while they are away.
        if (day % 5 == 0) Open<State::Map>();
        AdvanceTo(begin.AddDays(day));
        if (!StateManager::IsState<State::PvPArena>()) Open<State::PvPArena>();
        ASSERT_TRUE(RunUntil([] { return IsFree() && Profile().SeasonIndex() != 0; }));
        engine::Loop::RunFrames(70);  // the season's timers run once a second
        ASSERT_TRUE(RunUntil(&IsFree)) << day;
        seasons = std::max(seasons, Profile().SeasonIndex());
        // Clears the season's end as a player would, because the arena can't go on to its battles
        // before.
        if (Arena().SeasonFinishedReward) {
            Arena().SeasonFinishedReward.reset();
            Arena().ShowBattleSection();
        }
        if (!Profile().PendingDailyDaysRewards.empty()) {
            Arena().OnClickDailyChest();
            ASSERT_TRUE(RunUntil(&IsFree));
        }
        // About 62 of 100 battles are won, so the player rises through the leagues over time and
        // still suffers defeats.
        for (int fights = engine::RandomInt(0, 3); fights > 0; --fights) fight(engine::RandomInt(0, 100) < 62);
        // Compares on just some of the days to save time. A difference would remain in the records
        // and be noticed at a later comparison.
        if (day % 20 < 3) ExpectServerInSync("on day " + std::to_string(day));
        // Stops at the first failure, also one inside a helper, which by itself wouldn't end the
        // test.
        if (HasFailure()) return;
    }
    // A thousand days contain about 71 seasons of fourteen days. The lower limit leaves some room.
    EXPECT_GT(seasons, 65);
    ExpectServerInSync("at the end");
}

TEST(ArenaName, OnlyValidNamesAreAccepted) {
    // A name must pass both checks, since each of them looks for different faults.
    const auto is_fine = [](const char* name) {
        return NameRegionMenu::IsNameValid(name) && !NameRegionMenu::HaveAnySpecialCharacter(name);
    };
    // Length is counted in characters and not in bytes: "Jörg Ägidius" has 12 characters in 14
    // bytes of UTF-8 and is accepted, while "Thirteenchars" with 13 is refused below.
    for (const char* name : {"Anna", "Jörg Ägidius", " Anna ", "20270104", "Эмилия", "a_b-c d"}) {
        // Three separators are too many for a name: "a_b-c d" fails here as "a b c d" does below,
        // while one or two spaces pass.
        const bool has_few = std::string(name) != "a_b-c d";
        EXPECT_EQ(is_fine(name), has_few) << name;
    }
    // "  Ann  " has seven characters but three without the outer spaces, so those don't help to
    // reach the minimum of four.
    for (const char* name : {"", "Ann", "    ", "  Ann  ", "Thirteenchars", "Anna.", "<b>Anna", "a b c d"})
        EXPECT_FALSE(is_fine(name)) << name;
    using Words = std::vector<std::string>;
    // A name of digits gives one empty text, not an empty list.
    EXPECT_EQ(NameRegionMenu::GetStringsForProfanityCheck("12345678"), Words{""});
    // The digits split the name. The remaining "xy" is not returned for the check.
    EXPECT_EQ(NameRegionMenu::GetStringsForProfanityCheck("Anna1234xy"), Words{"Anna"});
}

}  // namespace game
