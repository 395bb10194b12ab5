// Effects: whom they reach, how they add up, and how long they last.

#include "board/system/drop_collection_system.h"
#include "combat/effects/combat_effect.h"
#include "combat/effects/sparring.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/items.h"
#include "engine/base/log.h"
#include "engine/core/engine_test.h"

namespace game {

using Phase = ModifierLifetimePhase;

// Gives each test a new fight in which it is the friends' turn. Tests describe effects as JSON
// rows, add them for the team whose turn it is, and then step through turn phases by hand with
// Sparring::Turn.
class EffectsTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        // The fight is built here and not with the fixture, because the engine has to be set up
        // first. The two pointers below refer to creatures of this fight and mustn't outlive it.
        fight.emplace();
        leader = fight->friends[0];
        enemy = fight->enemies[0];
    }

    // Adds an effect with one modifier, such as {"Type":"Attack", ...}. Without a "Scope", it is for the creature on
    // the field.
    static void Give(std::string modifier, float strength = 1) {
        // When an effect is defined twice the table keeps the first definition, so the old Shield
        // row has to go before a new one is read. Modifiers that were already added stay on their
        // creatures, which lets tests call this several times to stack them.
        CombatEffectsDataTable::Instance()->CombatEffects.Clear();
        // The scope is inserted right after the opening brace: {"Type":"Attack"} becomes
        // {"Scope":"self","Type":"Attack"}. The inserted text ends with a comma, so the modifier
        // must have at least one key of its own.
        if (modifier.find("\"Scope\"") == modifier.npos) modifier.insert(1, R"("Scope":"self",)");
        Sparring::Effects(R"({"EffectTypeName":"Shield","Modifiers":[)" + modifier + "]}");
        // Shield only serves as the carrier. What happens is decided by the modifier's own type,
        // and the strength is a multiplier that some types use.
        Sparring::Add(EffectType::Shield, 0, strength);
    }

    // Fills the table of runes with these rows.
    void MakeRunes(const std::string& rows) {
        ContentLayer::Instance()->AddTable<ContentRuneData>().PopulateTableInternal(R"({"DataList":[)" + rows + "]}",
                                                                                    "test");
    }

    std::optional<Sparring> fight;
    SparringPartner *leader, *enemy;
};

TEST_F(EffectsTest, ScopeDecidesWhichCreaturesAreAffected) {
    Sparring::Effects(R"({"EffectTypeName":"Stun","Modifiers":[{"Type":"Stun","Scope":"OpposingTeam","Levels":[{}]}]},
        {"EffectTypeName":"Fear","Modifiers":[{"Type":"Fear","Scope":"offscreenteam","Levels":[{}]},
                                              {"Type":"fear","Scope":"self","Levels":[{}]},
                                              {"Type":"Fear","Scope":"everybody","Levels":[{}]},
                                              {"Type":"Fear","Scope":"dropcollection","Levels":[{}]},
                                              {"Type":"Confuse","Scope":"opponent","Levels":[{}]}]})");
    // It is the friends' turn, so the opposing team are the enemies.
    Sparring::Add(EffectType::Stun);
    for (const SparringPartner* combatant : fight->enemies) EXPECT_TRUE(combatant->IsStunned && !combatant->CanTag);
    for (const SparringPartner* combatant : fight->friends) EXPECT_FALSE(combatant->IsStunned);

    fight->TakeTurns();
    // Modifiers with an unknown type or scope don't count, so a limit of 2 leaves out only the last one.
    Sparring::Add(EffectType::Fear, 0, 1, 2);
    EXPECT_TRUE(fight->enemies[1]->IsFeared && !fight->enemies[1]->CanAttack && fight->enemies[2]->IsFeared);
    // Type names must match exactly, so "fear" is unknown and the enemy on the field isn't
    // frightened, whereas scopes may be in small letters. The two modifiers that count towards the
    // limit are those for the offscreen team and for the board; Confuse would be the third.
    EXPECT_FALSE(enemy->IsFeared || leader->IsConfused);
    // Without the limit, the last modifier is applied too and reaches the friend on the field.
    Sparring::Add(EffectType::Fear);
    EXPECT_TRUE(leader->IsConfused);

    // With EffectsOf, a team can also add effects in the enemy's turn.
    const CombatEffectResolver::EffectsOf ours(leader->Team);
    Sparring::Add(EffectType::Fear);
    EXPECT_TRUE(fight->friends[1]->IsFeared && enemy->IsConfused);
}

TEST_F(EffectsTest, EachTypeOfModifierHasItsEffect) {
    leader->MonsterData->ProtagonistDamage = 30;
    // AttackBasedDamage uses the attack of the opponent, not of the creature that is hurt: 50 % of
    // 200 gives 100, and the number 5 gives 200 + 5 = 205.
    enemy->Attack = 200;
    leader->MonsterData->Level = 16;
    // Lists only what differs from the values that the loop below sets before each case, so an
    // empty text means that nothing happened. The numbers subtracted here (1, 50, 1000 and 500)
    // must be kept equal to those values.
    const auto state = [&] {
        std::string text;
        const auto add = [&](const char* what, float value) {
            if (value != 0) text += (text.empty() ? "" : ", ") + std::string(what) + " " + engine::ToText(value);
        };
        add("attack", float(leader->AttackAddModifier));
        add("ability", float(leader->AbilityAddModifier));
        add("ability x", leader->AbilityMultiplyModifier - 1);
        add("accuracy", leader->Accuracy - 50);
        add("max health", float(leader->HealthMax() - 1000));
        add("health", float(leader->CurrentHealth() - 500));
        add("shield", float(leader->CurrentShield()));
        for (const SparringPartner::Damage& damage : leader->damages) {
            add("damage", damage.amount);
            if (damage.number != FlyingNumberType::Basic) text += " " + std::string(engine::EnumName(damage.number));
            if (damage.ignores_element) text += " pure";
        }
        return text;
    };
    // Each effect has a strength of 1.5, but only some types use it. OrbAttack turns 10 into 15,
    // and healing 5 % of 1000 gives 50 x 1.5 = 75, while Attack and Ability ignore it.
    // Whole-number results drop the fraction: 7.9 becomes 7, and healing 5 x 1.5 = 7.5 also gives
    // 7. Accuracy stops at 0, so -70 takes away just the 50 that were there.
    const std::pair<const char*, const char*> cases[] = {
        {R"({"Type":"Attack","ValueTypeName":"Number","Levels":[{"Value":7.9}]})", "attack 7"},
        {R"({"Type":"Attack","ValueTypeName":"HealthMax","Levels":[{"Value":7}]})", ""},
        {R"({"Type":"OrbAttack","ValueTypeName":"Number","Levels":[{"Value":10}]})", "attack 15"},  // strength: 1.5
        {R"({"Type":"Ability","ValueTypeName":"Number","Levels":[{"Value":3}]})", "ability 3"},
        {R"({"Type":"Ability","ValueTypeName":"Percentage","Levels":[{"Value":50}]})", "ability x 0.5"},
        {R"({"Type":"Accuracy","ValueTypeName":"Percentage","Levels":[{"Value":25}]})", "accuracy 25"},
        {R"({"Type":"Accuracy","ValueTypeName":"Number","Levels":[{"Value":-70}]})", "accuracy -50"},
        {R"({"Type":"MaxHealth","ValueTypeName":"Percentage","Levels":[{"Value":20}]})", "max health 200"},
        {R"({"Type":"Heal","ValueTypeName":"Percentage","Levels":[{"Value":5}]})", "health 75"},
        {R"({"Type":"Heal","ValueTypeName":"Number","Levels":[{"Value":5}]})", "health 7"},
        {R"({"Type":"Shield","ValueTypeName":"Number","Levels":[{"Value":1}]})", "shield 620"},
        {R"({"Type":"Shield","ValueTypeName":"HealthMax","Levels":[{"Value":0.25}]})", "shield 250"},
        {R"({"Type":"Damage","ValueTypeName":"Percentage","Levels":[{"Value":10}]})", "damage 100"},
        {R"({"Type":"PureDamage","ValueTypeName":"Number","FlyingNumberTypeName":"Poison","Levels":[{"Value":8}]})",
         "damage 8 Poison pure"},
        {R"({"Type":"AttackBasedDamage","ValueTypeName":"Percentage","Levels":[{"Value":50}]})", "damage 100"},
        {R"({"Type":"AttackBasedDamage","ValueTypeName":"Number","Levels":[{"Value":5}]})", "damage 205"},
        {R"({"Type":"ProtagonistDamage","ValueTypeName":"Number","Levels":[{"Value":1}]})", "damage 300 pure"},
        {R"({"Type":"SpecialMeter","ValueTypeName":"Number","Levels":[{"Value":9}]})", ""},  // specials aren't unlocked
    };
    for (const auto& [modifier, change] : cases) {
        leader->AttackAddModifier = leader->AbilityAddModifier = 0;
        leader->AbilityMultiplyModifier = 1;
        leader->Accuracy = 50;
        leader->SetHealthMax(1000);
        leader->SetCurrentHealth(500);
        leader->SetCurrentShield(0);
        leader->damages.clear();
        Give(modifier, 1.5f);
        EXPECT_EQ(state(), change) << modifier;
        EXPECT_EQ(leader->CurrentSpecial(), 0);
    }
    // Percentages refer to the creature's base health: two bonuses of 20 % add 40 %.
    leader->SetHealthMax(1000);
    for (int times = 0; times < 2; ++times)
        Give(R"({"Type":"MaxHealth","ValueTypeName":"Percentage","Levels":[{"Value":20}]})");
    // Each bonus is 200, taken from the base of 1000. If the second one were based on the raised
    // value, the result would be 1440.
    EXPECT_EQ(leader->HealthMax(), 1400);
}

TEST_F(EffectsTest, ModifierHasTheValueAndTheChanceOfItsLevel) {
    Sparring::Effects(R"({"EffectTypeName":"Shield","Modifiers":[{"Type":"Attack","Scope":"self",
        "ValueTypeName":"Number","Levels":[{"Value":1},{"Value":10},{"Value":100,"ApplicationChance":40}]}]},
        {"EffectTypeName":"Heal","Modifiers":[{"Type":"Attack","Scope":"self","ValueTypeName":"Number"}]})");
    // Returns what one use at this level adds to the attack. The attack is set to 0 first, so
    // calls don't add up.
    const auto gain = [&](int level) {
        leader->AttackAddModifier = 0;
        Sparring::Add(EffectType::Shield, level);
        return leader->AttackAddModifier;
    };
    // Levels count from 0, and those outside the list use the nearest entry: -1 gives the first
    // value, 1 gives 10, and 7 below gives the third.
    EXPECT_EQ(gain(-1), 1);
    EXPECT_EQ(gain(1), 10);
    int hits = 0;
    // A hit gives 100 and a miss 0, so the division turns each try into 1 or 0. Between 350 and
    // 470 hits in 1000 tries are accepted.
    for (int i = 0; i < 1000; ++i) hits += gain(7) / 100;
    EXPECT_NEAR(hits, 410, 60);
    Sparring::Add(EffectType::Heal);  // without levels, it does nothing
    Sparring::Add(EffectType::Orb_Dark);
}

TEST_F(EffectsTest, ChangingAModifierLeavesLaterOnesAlone) {
    // Adds the effect once more and returns the modifier this has put at the end of the creature's
    // list. The lifetime in the definition matters, since the modifier has to stay in the list to
    // be found there.
    const auto newest = [&] {
        Sparring::Add(EffectType::Shield);
        return CombatEffectResolver::Instance()->GetAllCurrentLifetimeModifiers(leader).back();
    };
    Sparring::Effects(R"({"EffectTypeName":"Shield","Modifiers":[{"Type":"Attack","Scope":"self",
        "ValueTypeName":"Percentage","Levels":[{"Value":30,"Lifetime":3}]}]})");
    ICombatModifierBase* modifier = newest();
    EXPECT_FLOAT_EQ(modifier->Value(), 0.3f);
    modifier->SetUnderlyingValue(80);
    EXPECT_FLOAT_EQ(modifier->Value(), 0.8f);
    // The next modifier made from the same definition must still have 30. If the change to 80 had
    // reached the shared table, it would show up here and in later fights.
    EXPECT_FLOAT_EQ(newest()->UnderlyingValue(), 30);
}

TEST_F(EffectsTest, LastingModifierActsEveryTurnUntilItEnds) {
    Give(R"({"Type":"Attack","ValueTypeName":"Number","Levels":[{"Value":5,"Lifetime":3}]})");
    // An attack modifier with a lifetime does nothing when it is added. It acts at the beginning
    // of each turn, so the total grows by 5 to 10 and then 15.
    EXPECT_EQ(leader->AttackAddModifier, 0);
    for (int turn = 1; turn <= 3; ++turn) {
        EXPECT_EQ(CombatEffectResolver::Instance()->GetAllCurrentLifetimeModifiers(leader).size(), 1u);
        Sparring::Turn(leader);
        EXPECT_EQ(leader->AttackAddModifier, 5 * turn);
    }
    // The modifier is reported as over within its third turn, straight after acting for the last
    // time, and not at the start of a fourth.
    EXPECT_EQ(leader->heard, "added Attack, again Attack, again Attack, again Attack, over Attack");
    // A further beginning and end of a turn must leave the attack at 15: what the modifier gave
    // stays, but nothing is added.
    Sparring::Turn(leader);
    Sparring::Turn(leader, Phase::TurnEnd);
    EXPECT_EQ(leader->AttackAddModifier, 15);
    EXPECT_TRUE(CombatEffectResolver::Instance()->GetAllCurrentLifetimeModifiers(leader).empty());
}

TEST_F(EffectsTest, StackTypeDecidesWhetherTheHighestModifierOrAllAct) {
    // The highest value is in the middle, so a rule that took the first or the last modifier would
    // give 5 or 20 instead of 30.
    for (const char* value : {"5", "30", "20"})
        Give(R"({"Type":"Attack","ValueTypeName":"Number","Levels":[{"Lifetime":2,"Value":)" + std::string(value) +
             "}]}");
    for (const char* value : {"5", "30"})
        Give(R"({"Type":"Damage","ValueTypeName":"Number","Levels":[{"Lifetime":2,"Value":)" + std::string(value) +
             "}]}");
    Sparring::Turn(leader);
    EXPECT_EQ(leader->AttackAddModifier, 30);
    Sparring::Turn(leader, Phase::TurnEnd);
    // Damage acts at the end of a turn, and both modifiers count. The 30 comes first although it
    // was added second, so they act from the highest to the lowest.
    ASSERT_EQ(leader->damages.size(), 2u);
    EXPECT_EQ(leader->damages[0].amount, 30);

    leader->heard.clear();
    Sparring::Turn(leader, Phase::TurnEnd);
    // Both have a lifetime of 2, so this is their last turn. Each acts once more before either is
    // reported as over.
    EXPECT_EQ(leader->heard, "again Damage, again Damage, over Damage, over Damage");
}

TEST_F(EffectsTest, CleanseEndsAllButModifiersForTheWholeBattle) {
    Sparring::Effects(R"({"EffectTypeName":"Stun","Modifiers":[
        {"Type":"Stun","Scope":"self","Levels":[{"Lifetime":3}]},
        {"Type":"Attack","Scope":"self","ValueTypeName":"Number","Levels":[{"Lifetime":-1,"Value":9}]},
        {"Type":"Damage","Scope":"self","ValueTypeName":"Number","Levels":[{"Lifetime":3,"Value":9}]}]},
        {"EffectTypeName":"ConsumableCure","Modifiers":[{"Type":"Cleanse","Scope":"self","Levels":[{}]}]})");
    Sparring::Add(EffectType::Stun);
    Sparring::Add(EffectType::ConsumableCure);
    // The first cleanse comes before any turn has begun, so there is no attack to see yet. The
    // modifier with lifetime -1 is still waiting.
    EXPECT_EQ(leader->AttackAddModifier, 0);  // the attack modifier acts only when a turn begins
    Sparring::Add(EffectType::Stun);
    Sparring::Turn(leader);
    EXPECT_TRUE(leader->IsStunned);
    Sparring::Add(EffectType::ConsumableCure);
    EXPECT_FALSE(leader->IsStunned);
    Sparring::Turn(leader, Phase::TurnEnd);
    EXPECT_TRUE(leader->damages.empty());
    Sparring::Turn(leader);
    // Two turns have begun, each adding 9. The effect was added twice, so there are two such
    // modifiers, but for attack only the highest acts; if both did, the result would be 36.
    EXPECT_EQ(leader->AttackAddModifier, 18);  // the modifier for the whole battle has stayed
    // With both flags set, clearing also reaches the modifiers that last for the whole battle,
    // which Cleanse leaves alone. It takes 9 back from the attack.
    CombatEffectResolver::Instance()->ClearLifetimeModifiers(leader, Phase::Invalid, true, true);
    EXPECT_EQ(leader->AttackAddModifier, 9);
}

TEST_F(EffectsTest, EffectAddedByAHitActsFromTheNextHitOn) {
    Sparring::Effects(R"({"EffectTypeName":"LeaderAbilityStun","Modifiers":[
        {"Type":"OnHitEffect","Scope":"self","ValueTypeName":"String",
         "Levels":[{"Lifetime":-1,"Value":1,"StringValue":"Stun"}]}]},
        {"EffectTypeName":"Stun","Modifiers":[
        {"Type":"Damage","Scope":"opponent","ValueTypeName":"Number","Levels":[{"Value":1},{"Value":5}]},
        {"Type":"OnHitEffect","Scope":"self","ValueTypeName":"String",
         "Levels":[{"Lifetime":-1,"StringValue":"Stun"}]}]})");
    Sparring::Add(EffectType::LeaderAbilityStun);
    // The hit adds the effect named in StringValue at the level given by Value. Level 1 is the
    // second entry, hence a damage of 5. That effect brings another OnHitEffect for the same
    // creature.
    Sparring::Turn(leader, Phase::OnHit);
    ASSERT_EQ(enemy->damages.size(), 1u);  // the newly added modifier waits for the next hit
    EXPECT_EQ(enemy->damages[0].amount, 5);
    // The original modifier and the one it has added are both in the list. If the new one had
    // already acted in the same hit, there would be a second damage above, and each hit could set
    // off the next without end.
    EXPECT_EQ(CombatEffectResolver::Instance()->GetAllCurrentLifetimeModifiers(leader).size(), 2u);
}

TEST_F(EffectsTest, NewCreatureOnTheSameObjectHasNoOldModifiers) {
    Give(R"({"Type":"Attack","ValueTypeName":"Number","Levels":[{"Value":5,"Lifetime":-1}]})");
    engine::Object* object = leader->GetObject();
    // Only the creature is destroyed, while its object stays and receives a new one. Modifiers
    // must belong to the creature and not to the object, or the newcomer would inherit the bonus
    // of 5.
    leader->Destroy();
    engine::Loop::Step();
    auto* next = object->Add<SparringPartner>();
    EXPECT_TRUE(CombatEffectResolver::Instance()->GetAllCurrentLifetimeModifiers(next).empty());
    Sparring::Turn(next);
    EXPECT_EQ(next->AttackAddModifier, 0);
}

TEST_F(EffectsTest, EffectsOnAllEnemiesReachThoseOfLaterRounds) {
    for (int round = 0; round < 2; ++round) {  // as in the arena, where each round adds the effects again
        const CombatEffectResolver::EffectsOf ours(leader->Team);
        CombatEffectResolver::Instance()->ClearLifetimeModifiers(enemy, Phase::Invalid, true, true);
        Give(
            R"({"Type":"Attack","Scope":"opposingteam","ValueTypeName":"Number","Levels":[{"Value":-5,"Lifetime":-1}]})");
    }
    // This enemy joins after the effects were added. Being in the same team must be enough for
    // them to reach it.
    auto* next = engine::Object::Create("Next")->Add<SparringPartner>();
    next->Team = enemy->Team;
    fight->TakeTurns();
    for (int turn = 0; turn < 2; ++turn)
        for (SparringPartner* combatant : {enemy, next, leader}) Sparring::Turn(combatant);
    // Two turns at -5 each give -10. The effect was added in both rounds, so -20 would mean that
    // the repeated modifier counts twice.
    EXPECT_EQ(next->AttackAddModifier, -10);
    EXPECT_EQ(enemy->AttackAddModifier, -10);
    EXPECT_EQ(leader->AttackAddModifier, 0);
}

TEST_F(EffectsTest, ModifiersActOnlyWhileTheirConditionsHold) {
    for (SparringPartner* combatant : fight->friends) {
        combatant->CombatantElement = ElementType::Fire;
        combatant->MonsterData->Rarity = ContentRarity::Rare;
    }
    // One friend is rarer than the others. A team condition has to hold for each member, so "at
    // least Rare" is true for the team, but "more than Rare" is false because of the other two.
    fight->friends[2]->MonsterData->Rarity = ContentRarity::Mythical;
    leader->CombatantCategory = MonsterCategory::Spirit;
    enemy->CombatantElement = ElementType::Water;
    enemy->CombatantCategory = MonsterCategory::Beast;
    leader->InBattle = true;
    // Each row holds a condition's type, scope, operator and value, and whether it should hold.
    // "Leader" and "OpposingLeader" as a value stand for the element or category of that creature:
    // the friends' leader has Fire like itself, but the opposing one has Water.
    const std::tuple<const char*, const char*, const char*, const char*, bool> cases[] = {
        {"Element", "Self", "", "Fire", true},
        {"Element", "Self", "", "Water", false},
        {"Element", "Team", "", "Fire", true},
        {"Element", "Opponent", "", "Water", true},
        {"Element", "OpposingTeam", "", "Water", false},  // only one enemy has this element
        {"Element", "EnemyCurrent", "", "Water", true},
        {"Element", "Self", "", "Leader", true},
        {"Element", "Self", "", "OpposingLeader", false},
        {"Element", "All", "", "Fire", false},
        {"Element", "", "", "Water", true},  // ignored without a scope
        {"Category", "Leader", "", "Spirit", true},
        {"Category", "OpposingLeader", "", "Spirit", false},
        {"Rarity", "Team", "GreaterThanOrEqual", "Rare", true},
        {"Rarity", "Team", "GreaterThan", "Rare", false},
        {"Rarity", "Self", "Greater", "Rare", true},
        {"Rarity", "Self", "LessThan", "Legendary", true},
        {"Rarity", "Self", "NotEqual", "Rare", false},
        {"ActiveRarity", "Team", "GreaterThanOrEqual", "Rare", true},
        {"ActiveRarity", "Opponent", "", "Rare", false},
        {"CombatantActive", "Self", "", "", true},
        {"CombatantActive", "Opponent", "", "", false},
        {"Rune", "Self", "", "Power", false},
    };
    for (const auto& [type, scope, op, value, holds] : cases) {
        leader->AttackAddModifier = 0;
        Give(R"({"Type":"Attack","ValueTypeName":"Number","Levels":[{"Value":1,"Lifetime":2}],"Matches":[
            {"ModiferMatchType":")" +
             std::string(type) + R"(","ModifierMatchScope":")" + scope + R"(","ModifierMatchOperator":")" + op +
             R"(","ModifierMatchValue":")" + value + R"("}]})");
        Sparring::Turn(leader);
        EXPECT_EQ(leader->AttackAddModifier, holds ? 1 : 0) << type << " " << scope << " " << op << " " << value;
        // The modifier would last for another turn and act in the next case as well, so it is
        // removed. Together with the reset of the attack, this keeps the cases independent.
        CombatEffectResolver::Instance()->ClearLifetimeModifiers(leader, Phase::Invalid, true, false);
    }

    // An ActiveRarity condition holds only in turns of the team that the modifier came from.
    Give(R"({"Type":"Attack","ValueTypeName":"Number","Levels":[{"Value":1,"Lifetime":-1}],"Matches":[
        {"ModiferMatchType":"ActiveRarity","ModifierMatchScope":"Self","ModifierMatchValue":"Rare"}]})");
    leader->AttackAddModifier = 0;
    // Now it is the enemies' turn, so the modifier must rest although the leader's own turn phase
    // is run. It is still there and acts once the turn has gone back.
    fight->TakeTurns();
    Sparring::Turn(leader);
    EXPECT_EQ(leader->AttackAddModifier, 0);
    fight->TakeTurns();
    Sparring::Turn(leader);
    EXPECT_EQ(leader->AttackAddModifier, 1);
}

TEST_F(EffectsTest, EachRuneActsOnceAtTheLevelOfItsRarity) {
    MakeRunes(R"({"PID":1,"Type":"RuneSpecialEffect","EffectName":"RuneSpecialEffect","RarityString":"Uncommon"},
        {"PID":2,"Type":"RuneSpecialEffect","EffectName":"RuneSpecialEffect","RarityString":"Legendary"},
        {"PID":3,"Type":"RuneHealingSpawn","RarityString":"Mythical","AddEffectAtCombatStart":true})");
    const char* modifier = R"({"Type":"PureDamage","Scope":"opponent","ValueTypeName":"Number",
        "Levels":[{"Value":1},{"Value":2},{"Value":3},{"Value":4},{"Value":5}],"Matches":[
        {"ModiferMatchType":"Rune","ModifierMatchScope":"PlayerCurrent","ModifierMatchValue":"RuneSpecialEffect"}]})";
    Give(modifier);
    // The creature has no runes yet, so the condition fails and nothing happens. The same effect
    // is added again below, after the runes have been put in.
    EXPECT_TRUE(enemy->damages.empty());
    leader->MonsterData->InitData->rune_1 = 1u;
    leader->MonsterData->InitData->rune_2 = 2u;
    leader->MonsterData->InitData->rune_3 = 3u;
    Sparring::Add(EffectType::Shield);
    // Two of the three runes have the effect that the condition names, so the modifier acts twice.
    // The rune's rarity picks the level: Uncommon the second entry, with 2, and Legendary the
    // fourth, with 4.
    ASSERT_EQ(enemy->damages.size(), 2u);
    EXPECT_EQ(enemy->damages[0].amount, 2);
    EXPECT_EQ(enemy->damages[1].amount, 4);
    EXPECT_EQ(enemy->damages[1].number, FlyingNumberType::PowerRune);
}

TEST_F(EffectsTest, BonusOfTheBoardMakesBlocksStronger) {
    // The board isn't passed to any effect. It only has to exist for modifiers with the scope
    // "dropcollection" to find it.
    const auto* board = engine::Object::Create("Board")->Add<DropCollectionSystem>();
    Sparring::Effects(R"({"EffectTypeName":"Orb_Fire","Modifiers":[
        {"Type":"OrbAttack","Scope":"self","ValueTypeName":"Number","Levels":[{"Value":10}]}]},
        {"EffectTypeName":"RuneElementSpawn","Modifiers":[
        {"Type":"FireBlockBoost","Scope":"dropcollection","ValueTypeName":"Percentage","Levels":[{"Value":50}]},
        {"Type":"WaterBlockChance","Scope":"self","ValueTypeName":"Percentage","Levels":[{"Value":50}]},
        {"Type":"WaterBlockChance","Scope":"dropcollection","ValueTypeName":"Percentage","Levels":[{"Value":50}]}]})");
    CombatEffectDataReference block{.EffectType = EffectType::Orb_Fire, .EffectModifierValueMultiplier = 2};
    block.AddCombatEffect();
    EXPECT_EQ(leader->AttackAddModifier, 20);
    Sparring::Add(EffectType::RuneElementSpawn);
    // Only the modifier with the board's scope counts. If the one for the creature itself did too,
    // the chance would be 1 and not 0.5.
    EXPECT_EQ(board->BlockChanceModifiers[size_t(BlockType::Water)], 0.5f);
    block.AddCombatEffect();  // the multiplier is 1 again, and the board adds 0.5
    // The second block gives 10 x (1 + 0.5) = 15, on top of the 20 from before. A block's own
    // multiplier is used up by the first call, so it doesn't return here.
    EXPECT_EQ(leader->AttackAddModifier, 35);
    EXPECT_EQ(block.EffectModifierValueMultiplier, 1);
}

TEST_F(EffectsTest, EffectsIncludeTheModifiersOfChildEffects) {
    // The capture has to exist before the effects are read, because the messages are written while
    // the table is filled.
    engine::LogCapture log;
    Sparring::Effects(R"({"EffectTypeName":"StatusAll","ChildEffectNames":["Stun","Nothing","Fear"],
         "Matches":[{"ModiferMatchType":"Element"}],"Modifiers":[{"Type":"Attack","Scope":"self","Levels":[{}]}]},
        {"EffectTypeName":"Stun","ChildEffectNames":["Fear"],"Modifiers":[{"Type":"Stun","Scope":"self","Levels":[{}]}]},
        {"EffectTypeName":"Fear","Modifiers":[{"Type":"Fear","Scope":"self","Levels":[{}]}]},
        {"EffectTypeName":"Fear","Modifiers":[]}, {"EffectTypeName":"Sneeze"}, {},
        {"EffectTypeName":"Blind","ChildEffectNames":["Blind"]})");
    EXPECT_TRUE(log.Has("The effect Fear is defined twice: the first one is used"));
    EXPECT_TRUE(log.Has("The effect Blind contains itself"));
    // StatusAll, Stun, Fear and Blind remain. The second Fear, the unknown name and the empty row
    // don't add an entry, and Blind is kept although it names itself as a child.
    EXPECT_EQ(CombatEffectsDataTable::Instance()->CombatEffects.Size(), 4u);
    std::string types;
    for (const CombatModifierInstanceData& modifier :
         CombatEffectsDataTable::GetEffectData(EffectType::StatusAll)->Modifiers) {
        types += modifier.Type + " ";
        // Inherited modifiers are taken over as if they were StatusAll's own, with its type as
        // their owner and its conditions added.
        EXPECT_EQ(modifier.OwningEffectType, EffectType::StatusAll);
        EXPECT_EQ(modifier.Matches.size(), 1u);
    }
    // The effect's own modifiers come first, then those of each child in order, with the child's
    // children included. Fear appears twice, once through Stun and once directly, and the unknown
    // child "Nothing" is passed over.
    EXPECT_EQ(types, "Attack Stun Fear Fear ");
    // The condition of the parent mustn't reach the child's own entry, so Stun used alone is still
    // unconditional.
    EXPECT_TRUE(CombatEffectsDataTable::GetEffectData(EffectType::Stun)->Modifiers[0].Matches.empty());
}

TEST_F(EffectsTest, BattleReportsAddedEffectsOfBothTeams) {
    int ours = 0, theirs = 0;
    CombatSystemBase::Instance()->PlayerCombatEffectAddedEvent.Add(
        leader, [&](CombatSystemBase*, const CombatEffectEventArgs& args) {
            ours += args.Effect->Effect == EffectType::Shield;
        });
    CombatSystemBase::Instance()->EnemyCombatEffectAddedEvent.Add(
        leader, [&](CombatSystemBase*, const CombatEffectEventArgs&) { ++theirs; });
    Give(R"({"Type":"Stun","Levels":[{}]})");
    EXPECT_EQ(ours, 1);
    fight->TakeTurns();
    // The same effect now comes from the enemies, so only their event may fire: the first count
    // stays at 1 and the second rises to 1.
    Sparring::Add(EffectType::Shield);
    EXPECT_EQ(std::pair(ours, theirs), std::pair(1, 1));
}

}  // namespace game
