/*
 * Checks how battle challenges react to damage, defeats, collected blocks and the elements of a
 * team, without playing a battle. The fixture creates one fighter for each side, and its factory
 * turns a table entry into a challenge that is attached to both. The tests then raise the
 * fighters' events or call the challenge or the combat system directly, and read IsComplete and
 * AchievedValue. Challenges made in the same test share the two fighters, so a single hit or fall
 * reaches them all. The last test is about the table instead, and looks up challenges by their
 * battle.
 */
#include "battle/battle_challenge.h"

#include "combat/effects/combat_effect.h"
#include "combat/system/tag_team_combat_system.h"
#include "combat/team/tag_team_combatant.h"
#include "content/tables/challenges_data_table.h"
#include "game_test.h"

namespace game {
namespace {

class ChallengeTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        own = Fighter(true, ElementType::Water);
        enemy = Fighter(false, ElementType::Fire);
    }
    std::unique_ptr<BattleChallengeBase> Make(const std::string& type, int value) {
        ChallengeTableEntry entry;
        entry.PID = 7;
        entry.challenge_type = type;
        entry.challenge_value = value;
        auto challenge = BattleChallengeBase::Make(entry);
        // An unsupported type gives no challenge, which the callers can test for.
        if (!challenge) return nullptr;
        // This has to come before attaching, because the fighters' elements can decide a team
        // challenge right then, and a later assignment would overwrite the result.
        challenge->IsComplete = challenge->StartsComplete;  // as at the start of a battle
        for (CombatantBase* combatant : {own, enemy}) challenge->AttachToCombatant(combatant);
        return challenge;
    }
    CombatantBase* Fighter(bool of_player, ElementType element) {
        CombatantBase* fighter = engine::Object::CreateInactive("Fighter")->Add<TagTeamCombatant>();
        fighter->PlayerTeam = of_player;
        fighter->CombatantElement = element;
        return fighter;
    }
    // Raises only the event. The victim's health stays as it is, and each call counts as an attack
    // of its own.
    void Hit(CombatantBase* victim, int damage) { victim->CombatantHitEvent.Raise(victim, damage, ElementType::Fire); }
    void Fall(CombatantBase* combatant) { combatant->CombatantDeathEvent.Raise(combatant); }

    CombatantBase *own = nullptr, *enemy = nullptr;
};

TEST_F(ChallengeTest, DamageChallengesCountOneAttackOrTheWholeBattle) {
    const auto heavy = Make("Damage", 50), total = Make("BattleDamage", 50), untouched = Make("NoDamage", 0);
    Hit(enemy, 30);
    EXPECT_TRUE(untouched->IsComplete);
    Hit(own, 50);
    EXPECT_FALSE(untouched->IsComplete);
    EXPECT_FALSE(heavy->IsComplete || total->IsComplete) << "damage to the player's own creatures doesn't count";
    // The enemy has now taken 30 + 20 = 50, which meets the total, but the heaviest single attack
    // is still 30.
    Hit(enemy, 20);
    EXPECT_FALSE(heavy->IsComplete);
    EXPECT_TRUE(total->IsComplete);
    Hit(enemy, 50);
    EXPECT_TRUE(heavy->IsComplete);
    EXPECT_EQ(total->AchievedValue, 50) << "once the challenge is met, damage is no longer counted";
}

// The player sees the hits of an attack as one number.
TEST_F(ChallengeTest, HitsOfOneAttackAreAddedUp) {
    // Each attack registers its whole damage first and then lands three blows. Two attacks of 48
    // make 96 together, but neither reaches 50 alone. The attack of 51 does, and the achieved
    // value is that of the whole attack.
    const auto heavy = Make("Damage", 50);
    const auto attack = [&](float damage) {
        enemy->RegisterHitDamage(damage);
        for (int blow = 0; blow < 3; ++blow) enemy->TakeHit(own, 3, FlyingNumberType::BigHit);
    };
    attack(48);
    attack(48);
    EXPECT_FALSE(heavy->IsComplete);
    attack(51);
    EXPECT_TRUE(heavy->IsComplete);
    EXPECT_EQ(heavy->AchievedValue, 51);
}

TEST_F(ChallengeTest, TooManyDefeatedCreaturesFailTheChallenge) {
    // The value is the number of defeats that are still allowed: one for the medal, none for the
    // other. The fall of the enemy isn't counted, so the medal is lost only with the second fall
    // of the player's fighter.
    const auto medal = Make("Medal", 1), no_defeat = Make("NoKO", 0);
    Fall(enemy);
    Fall(own);
    EXPECT_TRUE(medal->IsComplete);
    EXPECT_FALSE(no_defeat->IsComplete);
    Fall(own);
    EXPECT_FALSE(medal->IsComplete);
    medal->ReviveReset();
    no_defeat->ReviveReset();
    EXPECT_TRUE(medal->IsComplete);
    EXPECT_FALSE(no_defeat->IsComplete) << "a revival doesn't make up for a defeated creature";
    Fall(own);
    EXPECT_TRUE(medal->IsComplete) << "after a revival the count starts again";

    // No fall is reported to these two. They learn of the one defeated creature only from the
    // final judgement, where 1 exceeds the limit of 0 but not that of 1.
    const auto judged_no_defeat = Make("NoKO", 0), judged_medal = Make("Medal", 1);
    for (const auto* challenge : {&judged_no_defeat, &judged_medal}) (*challenge)->JudgeVictory(1);
    EXPECT_FALSE(judged_no_defeat->IsComplete) << "a teammate that poison defeats must count, too";
    EXPECT_TRUE(judged_medal->IsComplete);
}

TEST_F(ChallengeTest, CollectedBlocksCountTowardsTheirChallenge) {
    // Blocks are reported to the combat system, not to the fighters, so the challenges need it in
    // addition to what Make has attached.
    auto* battle = engine::Object::Create("Battle")->Add<TagTeamCombatSystem>();
    const auto any = Make("Orbs", 4), fire = Make("FireOrbs", 2);
    any->Initiliase();
    fire->Initiliase();
    const auto collect = [&](std::initializer_list<EffectType> blocks) {
        for (const EffectType block : blocks) battle->OnPlayerCombatEffectAdded({.Effect = block});
    };
    // Three of these four are blocks, as healing doesn't count. The fire challenge isn't met yet,
    // so Orb_All doesn't pass for a second fire block.
    collect({EffectType::Orb_Fire, EffectType::Heal, EffectType::Orb_Water, EffectType::Orb_All});
    EXPECT_EQ(any->AchievedValue, 3);
    EXPECT_FALSE(any->IsComplete || fire->IsComplete);
    collect({EffectType::Orb_Fire});
    EXPECT_TRUE(any->IsComplete && fire->IsComplete);
}

TEST_F(ChallengeTest, OnlyThePlayersCreaturesMeetATeamChallenge) {
    EXPECT_TRUE(Make("TeamWater", 1)->IsComplete);
    EXPECT_FALSE(Make("TeamFire", 1)->IsComplete) << "the fire creature is an enemy";
    // Here the pointer itself is tested, not IsComplete: no challenge is made for these types.
    EXPECT_FALSE(Make("PickUpStar", 1));
    EXPECT_FALSE(Make("Nonsense", 1));
}

TEST_F(ChallengeTest, ChallengesAreFoundByTheirBattle) {
    // PID 9 stands before PID 4 on purpose, since the result for battle 3 must be sorted. Battle 8
    // has no entry and gets an empty list.
    ChallengesDataTable::Instance()->Fill(R"({"DataList":[
        {"PID":9,"BattlePID":3,"challenge_type":"NoKO"},
        {"PID":4,"BattlePID":3,"challenge_type":"WinBattle"},
        {"PID":5,"BattlePID":2,"challenge_type":"NoKO"}]})");
    SignIn();
    BattleChallenges& challenges = *BattleChallenges::Instance();
    // No frames are run afterwards, so the initialisation has to finish within this call.
    challenges.Start(challenges.Initialise());
    EXPECT_TRUE(challenges.Initialised);
    EXPECT_EQ(challenges.GetChallengePIDsForBattle(3), (std::vector{4, 9}));
    EXPECT_EQ(challenges.GetChallengePIDsForBattle(8), std::vector<int>());
}

}  // namespace
}  // namespace game
