// Defeats in story battles: which team has lost, revives, and the ways on.

#include "battle/battle_loader.h"
#include "battle/results/defeat_screen.h"
#include "battle/story_battle_test.h"
#include "combat/hud/battle_controls.h"
#include "combat/hud/combat_tag_tab.h"
#include "content/config/client_config.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "content/types/object_type.h"
#include "content/types/states.h"
#include "data/monsters/monster_collection.h"
#include "data/records/user_currency_data.h"
#include "engine/platform/http.h"
#include "engine/scene/template.h"
#include "engine/ui/finger.h"
#include "map/map_manager.h"
#include "monsters/progression/enhance_system.h"

namespace game {
namespace {

class DefeatTest : public StoryBattleTest {
protected:
    static int Gems() { return DataLayer::Instance()->UserCurrencyData->GetCurrency(ZXObjectType::HardCurrency, 0); }
};

TEST_F(DefeatTest, TeamDefeatedDuringItsOwnMoveHasLost) {
    Enter(1);
    // The move isn't ended here, unlike in most of the tests below. The defeat has to be noticed
    // while the player could still act.
    KnockOut(Ours());
    ASSERT_TRUE(RunUntil(&IsLost));
    Press("Revive");
    EXPECT_TRUE(RunUntil([] { return !IsLost() && IsPlayersMove(); }));
    EXPECT_FALSE(Ours().FullScreenTagTabObject->ActiveSelf()) << "after a revive, nobody has to be replaced";
}

TEST_F(DefeatTest, DefeatOfBothTeamsInTheLastRoundIsAVictory) {
    Enter(1);
    KnockOut(Ours());
    KnockOut(Theirs());
    EndMove();
    // Waiting for either outcome makes a wrong defeat fail at the checks below, instead of only
    // running out of time.
    ASSERT_TRUE(RunUntil([] { return IsLost() || IsWon(); }));
    EXPECT_TRUE(IsWon());
    EXPECT_FALSE(IsLost());
}

TEST_F(DefeatTest, DefeatOfBothTeamsBeforeTheLastRoundIsADefeat) {
    Enter(2);
    // Remembered before the defeat, so that the check below proves that the revive was paid for
    // exactly once.
    const int gems = Gems();
    KnockOut(Ours());
    KnockOut(Theirs());
    EndMove();
    ASSERT_TRUE(RunUntil(&IsLost));
    // Although both teams fell, the fight has moved on to the next round, and the defeat is
    // declared there.
    EXPECT_EQ(Fight().CurrentRoundIndex, 1);
    for (const auto& combatant : Theirs().Combatants) combatant->Attack = 0;  // the enemies begin this round
    Press("Revive");
    ASSERT_TRUE(RunUntil(&IsPlayersMove));
    EXPECT_EQ(Gems(), gems - Global::GConfig->ReviveCost);
    EXPECT_EQ(Fight().RevivesUsed, 1);
    EXPECT_FALSE(Ours().FullScreenTagTabObject->ActiveSelf());
    KnockOut(Theirs());
    EndMove();
    EXPECT_TRUE(RunUntil(&IsWon));
}

// Poison also works on teammates that aren't on the field.
TEST_F(DefeatTest, TeamDefeatedWhileAReplacementIsChosenCanBeRevived) {
    Enter(1);
    for (const auto& combatant : Theirs().Combatants) combatant->Attack = 0;
    // Only the creature on the field falls at first, so the game asks for a replacement. The rest
    // of the team falls while that request is still open.
    Ours().CurrentCombatant->SetCurrentHealth(0);
    EndMove();
    // The request is kept at hand because it has to be checked again after the revive, which must
    // close it.
    const engine::Ref<engine::Object> request = Ours().FullScreenTagTabObject;
    ASSERT_TRUE(RunUntil([&] { return request->ActiveSelf(); }));
    KnockOut(Ours());
    ASSERT_TRUE(RunUntil(&IsLost));
    Press("Revive");
    EXPECT_TRUE(RunUntil(&IsPlayersMove));
    EXPECT_FALSE(request->ActiveSelf());

    const engine::Ref<CombatantBase> last = Ours().CurrentCombatant;
    // The order matters: if the creature on the field fell first, there would still be teammates
    // to replace it, and the request would rightly appear.
    for (const auto& combatant : Ours().Combatants)
        if (combatant != last) combatant->SetCurrentHealth(0);
    last->SetCurrentHealth(0);
    EXPECT_FALSE(request->ActiveSelf()) << "nobody is left who could replace the last creature";
    EXPECT_TRUE(RunUntil(&IsLost));
}

TEST_F(DefeatTest, ReviveHidesTheDefeatBannerAndResetsTheSpeed) {
    Enter(1);
    for (const auto& combatant : Theirs().Combatants) combatant->Attack = 0;
    Press("Speed");
    EXPECT_EQ(engine::Clock::Scale(), 2);
    KnockOut(Ours());
    // No frame has run since the knockout, so the banner has to appear at once.
    EXPECT_TRUE(Ours().KOBanner->Showing);
    EndMove();
    ASSERT_TRUE(RunUntil(&IsLost));
    Press("Revive");
    ASSERT_TRUE(RunUntil([] { return !IsLost(); }));
    EXPECT_FALSE(Ours().KOBanner->Showing);
    EXPECT_TRUE(RunUntil([] { return Fight().CanPause(); }));
    EXPECT_TRUE(RunUntil(&IsPlayersMove));
    // The speed is kept in three places: the toggle, the setting of the fight and the scale of the
    // clock. After a revive they must agree.
    EXPECT_FALSE(Fight().SpeedUpToggle->IsOn() || Fight().SpeedUpEnable()) << "a revive resets the speed";
    EXPECT_EQ(engine::Clock::Scale(), 1);
}

TEST_F(DefeatTest, RevivedCreatureHasKeptItsSpecialCharge) {
    Enter(1);
    for (const auto& combatant : Theirs().Combatants) combatant->Attack = 0;
    // This creature is charged, falls and is then replaced, so at the time of the defeat it isn't
    // on the field. The revive has to restore it there, too, which is why its tab is checked and
    // not the display of the creature in front.
    const engine::Ref<CombatantBase> first = Ours().CurrentCombatant;
    first->SetCurrentSpecial(first->SpecialRequired);
    first->SetCurrentHealth(0);
    // The fall has to be over before the teammate is tagged in, so that the test doesn't depend on
    // what happens when both overlap.
    ASSERT_TRUE(RunUntil([&] { return !first->IsGoingKO; }));
    Ours().TagMember(1, false);
    ASSERT_TRUE(RunUntil([&] { return Ours().CurrentCombatant != first && !Ours().IsSwitching(); }));
    KnockOut(Ours());
    EndMove();
    ASSERT_TRUE(RunUntil(&IsLost));
    Press("Revive");
    ASSERT_TRUE(RunUntil(&IsPlayersMove));
    EXPECT_EQ(first->TagTab->Special->Current(), first->SpecialRequired);
    EXPECT_TRUE(first->TagTab->SpecialReady->ActiveSelf());
    EXPECT_FALSE(first->TagTab->KnockedOut->ActiveSelf());
}

TEST_F(DefeatTest, ReviveIsNotPossibleWithoutGems) {
    Enter(1);
    DataLayer::Instance()->UserCurrencyData->HardCurrency = 0;
    KnockOut(Ours());
    EndMove();
    ASSERT_TRUE(RunUntil(&IsLost));
    Press("Revive");
    // Gives the press time to have an effect. Without this, the checks below would pass even if
    // the revive came a little later.
    RunUntilCalm();
    EXPECT_TRUE(IsLost());
    EXPECT_EQ(Fight().RevivesUsed, 0);
    // A player who can't pay must still be able to leave.
    Fight().LoseExitMap();
    EXPECT_TRUE(RunUntil(&IsOnMap));
}

TEST_F(DefeatTest, ReviveWithoutConnectionHappensWhenItIsBack) {
    Enter(1);
    for (const auto& combatant : Theirs().Combatants) combatant->Attack = 0;
    const int gems = Gems();
    KnockOut(Ours());
    EndMove();
    // Waits for the button itself and not just for the defeat, so that the connection is lost only
    // when the revive can be requested.
    ASSERT_TRUE(RunUntil([] { return engine::Finger::CanTap(engine::Object::Find("Revive")); }));
    engine::SetNetworkReachable(false);
    Press("Revive");
    // While the revive waits for the connection, nothing may be paid and the battle must stay
    // lost.
    engine::Loop::RunFrames(3000);
    EXPECT_TRUE(IsLost());
    EXPECT_EQ(Gems(), gems);
    engine::SetNetworkReachable(true);
    // The button isn't pressed again. The revive that was requested offline has to go through by
    // itself, and be paid and counted once.
    EXPECT_TRUE(RunUntil(&IsPlayersMove));
    EXPECT_EQ(Gems(), gems - Global::GConfig->ReviveCost);
    EXPECT_EQ(Fight().RevivesUsed, 1);
}

TEST_F(DefeatTest, BattleCanBeRetriedRightAfterADefeat) {
    Enter(1);
    // As the move isn't ended, this also covers leaving the defeat screen in the middle of the
    // player's own move.
    KnockOut(Ours());
    ASSERT_TRUE(RunUntil(&IsLost));
    Press("Again");
    EXPECT_TRUE(
        RunUntil([] { return StateManager::IsState<State::BattleSelect>() && !StateManager::IsChangingState(); }));
}

TEST_F(DefeatTest, DefeatCanLeadToAnEarlierBattle) {
    StartGame();
    EnterBattle();
    ASSERT_TRUE(RunUntil(IsPlayersMove));
    BattlesDataTable& battles = *BattlesDataTable::Instance();
    // The battles looked up below must be loaded first. The handle becomes false when loading has
    // finished.
    const engine::TaskHandle loads = battles.LoadGroupForChapter(1);
    ASSERT_TRUE(RunUntil([&] { return !loads; }));
    // Fixed here so that the expected places don't depend on the configuration. A beginner is led
    // back by this number: from 4 to 0, from 9 to 5 and from 14 to 10. Others are led back at most
    // as far: 4 stays 4, and 9 leads to 7.
    Global::CConfig->LoseNodeRedirectCount = 4;
    for (const bool is_beginner : {true, false}) {
        // The medal for battle 6 is what makes the difference between a beginner and other players
        // here.
        DataLayer::Instance()->UserGameData->BattleProgressT1.SetBattleMedal(
            6, is_beginner ? MedalQuality::Incomplete : MedalQuality::Gold);
        for (const auto& [lost, beginners, others] : {std::tuple{4, 0, 4}, {9, 5, 7}, {14, 10, 10}}) {
            Fight().BattleData = battles.GetEntry(lost);
            ASSERT_TRUE(Fight().BattleData) << lost;
            EXPECT_EQ(Fight().EasierNode(), is_beginner ? beginners : others) << lost;
        }
    }
    // The loops end with lost battle 14 and a player who is no beginner, so this is 10. The map
    // has to head for the same place.
    const int earlier = Fight().EasierNode();
    KnockOut(Ours());
    Press("Easier");
    ASSERT_TRUE(RunUntil(&IsOnMap));
    EXPECT_EQ(MapManager::Instance()->GetTargetNode(), earlier);
}

// At the first places of each difficulty, the way back would end at the lost battle, or at one that isn't won yet.
TEST_F(DefeatTest, EarlierBattleIsOfferedOnlyIfThereIsOne) {
    Enter(1);
    UserData& user = *DataLayer::Instance()->UserGameData;
    BattlesDataTable& battles = *BattlesDataTable::Instance();
    // The cases below need battles of both chapters, so the second group is added to the first.
    for (const int chapter : {0, 1}) {
        const engine::TaskHandle loads = battles.LoadGroupAdditive(battles.BuildChapterGroupName(chapter));
        ASSERT_TRUE(RunUntil([&] { return !loads; }));
    }
    constexpr int kSide = 1002;
    using enum BattleTier;
    // The player keeps the victories at normal difficulty until the hard battles are done.
    for (const auto& [difficulty, won, lost, is_offered] : {std::tuple{Hard, 1, 1, false},
                                                            {Hard, 6, kSide, false},
                                                            {Hard, 8, 8, true},
                                                            {Hard, 9, kSide, true},
                                                            {Normal, 0, 0, false},
                                                            {Normal, 1, 1, true},
                                                            {Normal, 7, 7, false},
                                                            {Normal, 8, 8, true}}) {
        (difficulty == Normal ? user.BattleProgressT1 : user.BattleProgressT2) = {};
        // Marks the battles from 0 to won - 1. With 7 and 7, for example, battles 0 to 6 are won,
        // and the player has just lost the first one that isn't.
        for (int battle = 0; battle < won; ++battle)
            user.SetBattleProgressBit(battle, difficulty, true, MedalQuality::Gold);
        // The difficulty is held both by the player's data and by the loader, and the two have to
        // match in each case.
        user.SetCurrentBattleTier(difficulty);
        BattleLoader::Instance()->DifficultyTier = difficulty;
        Fight().BattleData = battles.GetEntry(lost);
        ASSERT_TRUE(Fight().BattleData) << lost;
        // Each case gets a new screen, so that nothing an earlier one has removed or hidden can
        // affect it.
        auto* screen = engine::Copy(engine::Template::Load("battle/defeat"))->Get<DefeatScreen>();
        screen->Initialise("", "", *Fight().BattleData);
        // A way that isn't offered leaves an empty reference, so there is no object whose state
        // could be asked.
        EXPECT_EQ(bool(screen->EasierWay), is_offered) << engine::EnumName(difficulty) << " " << lost;
    }
}

// One case: the level of the first creature, how many more of its species the player owns, and the
// stones added for its element. At level 6 the stones decide. At level 10 a thousand stones don't
// help without others of the species, while six of those are enough without any added stones.
struct Growth {
    int level, helpers, stones;
    bool is_offered;
};
class GrowthAfterDefeatTest : public DefeatTest, public ::testing::WithParamInterface<Growth> {};
// At level 10, the creature needs a promotion, and for that the help of others.
INSTANTIATE_TEST_SUITE_P(All, GrowthAfterDefeatTest,
                         ::testing::Values(Growth{6, 0, 0, false}, Growth{6, 0, 1'000, true},
                                           Growth{10, 0, 1'000, false}, Growth{10, 6, 0, true}));

TEST_P(GrowthAfterDefeatTest, RaisingIsOfferedOnlyIfACreatureCanGrow) {
    player = TestPlayer();
    for (int battle = 0; battle < 20; ++battle)
        player.user->SetBattleProgressBit(battle, BattleTier::Normal, true, MedalQuality::Gold);
    // The loop runs once more than there are helpers, because the fighting creature comes first:
    // six helpers make seven creatures.
    for (int count = 0; count <= GetParam().helpers; ++count) player.AddMonster(0, GetParam().level);
    player.AddMonster(1, 6);  // lacks a few stones
    // Creatures are numbered in the order they were added, so helpers + 1 is the one added last: 7
    // with six helpers, 1 with none. The helpers stay out of the team, and -1 leaves the third
    // place empty.
    player.user->UserTeamData.Teams = {{{0, GetParam().helpers + 1, -1}}};
    player.purse->SoftCurrency = 1'000;
    Enter(1);
    // Stones belong to an element, so they have to be those of the creature on the field.
    const unsigned stones = ContentManaStoneData::GetManaStonePID(Ours().CurrentCombatant->MonsterData->Element);
    DataLayer::Instance()->UserCurrencyData->AddSubCurrency<ContentManaStoneData>(stones, GetParam().stones);
    Fight().ShowDefeatScreen();
    EXPECT_EQ(Fight().DefeatScreenComponent->EnhanceWay->ActiveSelf(), GetParam().is_offered);
    if (!GetParam().is_offered) return;
    Fight().LoseExitEnhance();
    // It isn't enough that the screen opens. The creature it has selected must be one that can be
    // raised right now.
    EXPECT_TRUE(EnhanceSystem::Instance()->TargetMonster->CanGrowNow()) << "the player came to raise a creature";
}

TEST_F(DefeatTest, AnotherTeamIsOfferedOnlyIfThePlayerHasOtherCreatures) {
    player = TestPlayer();
    // Three of the four creatures are in the team. Without number 3 there is nobody left to form
    // another team with.
    for (const unsigned species : {0u, 1u, 2u, 3u}) player.AddMonster(species);
    player.user->UserTeamData.Teams = {{{0, 1, 2}}};
    Enter(1);
    const auto is_offered = [] {
        auto* screen = engine::Copy(engine::Template::Load("battle/defeat"))->Get<DefeatScreen>();
        screen->Initialise("", "", *Fight().BattleData);
        return bool(screen->TeamWay);
    };
    EXPECT_TRUE(is_offered());
    MonsterCollection::Instance()->RemoveMonsterData(3);
    EXPECT_FALSE(is_offered());
}

}  // namespace
}  // namespace game
