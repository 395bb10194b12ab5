// Defeats in story battles: which team has lost, revives, and the ways on.

#include "battle/story_battle_test.h"
#include "combat/hud/battle_controls.h"
#include "combat/hud/combat_tag_tab.h"
#include "content/config/client_config.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "content/types/object_type.h"
#include "content/types/states.h"
#include "data/records/user_currency_data.h"
#include "engine/platform/http.h"
#include "engine/ui/finger.h"

namespace game {
namespace {

class DefeatTest : public StoryBattleTest {
protected:
    static int Gems() { return DataLayer::Instance()->UserCurrencyData->GetCurrency(ZXObjectType::HardCurrency, 0); }
};

TEST_F(DefeatTest, TeamDefeatedDuringItsOwnMoveHasLost) {
    Enter(1);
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
    ASSERT_TRUE(RunUntil([] { return IsLost() || IsWon(); }));
    EXPECT_TRUE(IsWon());
    EXPECT_FALSE(IsLost());
}

TEST_F(DefeatTest, DefeatOfBothTeamsBeforeTheLastRoundIsADefeat) {
    Enter(2);
    const int gems = Gems();
    KnockOut(Ours());
    KnockOut(Theirs());
    EndMove();
    ASSERT_TRUE(RunUntil(&IsLost));
    EXPECT_EQ(Fight().CurrentRoundIndex, 1);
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
    for (const auto& creature : Theirs().Combatants) creature->Attack = 0;
    Ours().CurrentCombatant->SetCurrentHealth(0);
    EndMove();
    const engine::Ref<engine::Object> request = Ours().FullScreenTagTabObject;
    ASSERT_TRUE(RunUntil([&] { return request->ActiveSelf(); }));
    KnockOut(Ours());
    ASSERT_TRUE(RunUntil(&IsLost));
    Press("Revive");
    EXPECT_TRUE(RunUntil(&IsPlayersMove));
    EXPECT_FALSE(request->ActiveSelf());

    const engine::Ref<CombatantBase> last = Ours().CurrentCombatant;
    for (const auto& creature : Ours().Combatants)
        if (creature != last) creature->SetCurrentHealth(0);
    last->SetCurrentHealth(0);
    EXPECT_FALSE(request->ActiveSelf()) << "nobody is left who could replace the last creature";
    EXPECT_TRUE(RunUntil(&IsLost));
}

TEST_F(DefeatTest, ReviveHidesTheDefeatBannerAndResetsTheSpeed) {
    Enter(1);
    for (const auto& creature : Theirs().Combatants) creature->Attack = 0;
    Press("Speed");
    EXPECT_EQ(engine::Clock::Scale(), 2);
    KnockOut(Ours());
    EXPECT_TRUE(Ours().KOBanner->Showing);
    EndMove();
    ASSERT_TRUE(RunUntil(&IsLost));
    Press("Revive");
    ASSERT_TRUE(RunUntil([] { return !IsLost(); }));
    EXPECT_FALSE(Ours().KOBanner->Showing);
    EXPECT_TRUE(RunUntil([] { return Fight().CanPause(); }));
    EXPECT_TRUE(RunUntil(&IsPlayersMove));
    EXPECT_FALSE(Fight().SpeedUpToggle->IsOn() || Fight().SpeedUpEnable()) << "a revive resets the speed";
    EXPECT_EQ(engine::Clock::Scale(), 1);
}

TEST_F(DefeatTest, RevivedCreatureHasKeptItsSpecialCharge) {
    Enter(1);
    for (const auto& creature : Theirs().Combatants) creature->Attack = 0;
    const engine::Ref<CombatantBase> first = Ours().CurrentCombatant;
    first->SetCurrentSpecial(first->SpecialRequired);
    first->SetCurrentHealth(0);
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
    engine::Loop::RunFrames(200);
    EXPECT_TRUE(IsLost());
    EXPECT_EQ(Fight().RevivesUsed, 0);
    Fight().LoseExitMap();
    EXPECT_TRUE(RunUntil(&IsOnMap));
}

TEST_F(DefeatTest, ReviveWithoutConnectionHappensWhenItIsBack) {
    Enter(1);
    for (const auto& creature : Theirs().Combatants) creature->Attack = 0;
    const int gems = Gems();
    KnockOut(Ours());
    EndMove();
    ASSERT_TRUE(RunUntil([] { return engine::Finger::CanTap(engine::Object::Find("Revive")); }));
    engine::SetNetworkReachable(false);
    Press("Revive");
    engine::Loop::RunFrames(3000);
    EXPECT_TRUE(IsLost());
    EXPECT_EQ(Gems(), gems);
    engine::SetNetworkReachable(true);
    EXPECT_TRUE(RunUntil(&IsPlayersMove));
    EXPECT_EQ(Gems(), gems - Global::GConfig->ReviveCost);
    EXPECT_EQ(Fight().RevivesUsed, 1);
}

TEST_F(DefeatTest, BattleCanBeRetriedRightAfterADefeat) {
    Enter(1);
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
    const engine::TaskHandle loads = battles.LoadGroupForChapter(1);
    ASSERT_TRUE(RunUntil([&] { return !loads; }));
    Global::CConfig->LoseNodeRedirectCount = 4;
    for (const bool is_beginner : {true, false}) {
        DataLayer::Instance()->UserGameData->BattleProgressT1.SetBattleMedal(
            6, is_beginner ? MedalQuality::Incomplete : MedalQuality::Gold);
        for (const auto& [lost, beginners, others] : {std::tuple{4, 0, 4}, {9, 5, 7}, {14, 10, 10}}) {
            Fight().BattleData = battles.GetEntry(lost);
            ASSERT_TRUE(Fight().BattleData) << lost;
            EXPECT_EQ(Fight().EasierNode(), is_beginner ? beginners : others) << lost;
        }
    }
}

}  // namespace
}  // namespace game
