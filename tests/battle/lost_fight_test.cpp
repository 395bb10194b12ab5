// The server is told what the player did in a lost battle, because quests count it.
#include "battle/battle_challenge.h"
#include "combat/system/tag_team_combat_flow.h"
#include "combat/system/tag_team_combat_system.h"
#include "combat/team/player_tag_team.h"
#include "content/tables/battle_table_entry.h"
#include "content/tables/battles_data_table.h"
#include "content/tables/challenges_data_table.h"
#include "data/messages/battles.h"
#include "game_test.h"

using namespace game;

// Records the messages that tell the server about a defeat.
class Defeats final : public ListenerHandlerComponent<IMessageHandler<MBattleDefeat, MsgSender::Client>> {
public:
    // Holds the requests in the order in which they arrive. The test waits until there is one and
    // then reads only the first.
    std::vector<MBattleDefeat::CMsg> Requests;

private:
    // The co_return makes this a coroutine, although it has nothing to wait for.
    engine::Routine Handle(MBattleDefeat::CMsg request) override {
        Requests.push_back(request);
        co_return;
    }
};

TEST_F(GameTest, DamageAndPatternsOfALostBattleAreReported) {
    player = TestPlayer::Experienced();
    StartGame();
    ASSERT_TRUE(RunUntil([] { return !BattlesDataTable::Instance()->Entries.Empty(); }));
    // The challenge hangs on the first battle of the table, hence the wait above: an empty table
    // has no first entry to read. It is generated before the battle is entered.
    ChallengeTableEntry& task = ChallengesDataTable::Instance()->Add(7778);
    task.BattlePID = BattlesDataTable::Instance()->Entries.begin()->second->PID;
    task.challenge_type = "Damage";
    task.challenge_value = 30;
    BattleChallenges::Instance()->GenerateBattleChallenge(task);
    EnterBattle();
    TagTeamCombatSystem& fight = *TagTeamCombatSystem::TypedInstance();
    CombatantBase& enemy = *fight.OpponentTeam->CurrentCombatant;
    // With 1000 health, the enemy outlasts the 30 damage registered below, so the battle can still
    // be lost. That 30 meets challenge_value exactly and must come back as the Value in the
    // report.
    enemy.SetHealthMax(1000);
    enemy.SetCurrentHealth(1000);
    enemy.RegisterHitDamage(30);
    for (int blow = 0; blow < 3; ++blow)
        enemy.TakeHit(fight.PlayerTeam->CurrentCombatant.Get(), 3, FlyingNumberType::BigHit);
    EXPECT_TRUE(BattleChallenges::Instance()->Challenges.Find(7778)->get()->IsComplete);
    fight.AddBoardEvent(BoardEvent::SquareStrike, 2);

    // The listener has to exist before the team falls, or it could miss the message.
    const auto& lost = *engine::Object::Create("Defeats", *engine::Scene::Boot())->Add<Defeats>();
    for (const auto& combatant : fight.PlayerTeam->Combatants) combatant->SetCurrentHealth(0);
    fight.TypedCombatFlow->ForceTeamLossCheck(fight.PlayerTeam.Get());
    Press("Leave");
    ASSERT_TRUE(RunUntil([&] { return !lost.Requests.empty(); }));
    ASSERT_EQ(lost.Requests[0].BoardEvents.size(), 1u);
    EXPECT_EQ(lost.Requests[0].BoardEvents[0].Count, 2);
    const auto& damage = lost.Requests[0].DamageTracked;
    const auto attack = std::ranges::find(damage, BattleScope::Attack, &BattleScopeWrapper::Scope);
    // Checked before the iterator is read, because end() mustn't be dereferenced.
    ASSERT_NE(attack, damage.end());
    EXPECT_EQ(attack->Value, 30);
}
