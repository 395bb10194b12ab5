/*
 * Checks what single creatures do in a fight: damage, healing, states, falls, scopes, icons and
 * the timing of blows. A test places creatures with Friend, Enemy or Enter, pairs them with Face
 * where they have to fight, lets them act and compares their values, often with the text from
 * Told. The expected numbers rest on the values that Enter sets: attack 200, health 1000 and a
 * special that is full at 40. Without a model a blow takes effect within the call; with one it
 * waits for the animation, so those tests run the loop.
 */
#include "combat/effects/combat_effect_resolver.h"
#include "combat/team/tag_team_combatant.h"

#include "combat/combat_test.h"
#include "combat/effects/sparring.h"
#include "combat/hud/combat_tag_tab.h"
#include "combat/hud/flying_numbers.h"
#include "content/catalogue/items.h"
#include "content/catalogue/monsters.h"
#include "data/monsters/monster_factory.h"
#include "engine/scene/template.h"

namespace game {

using engine::Object;
using enum ElementType;

// Two creatures from the content face each other, with round numbers for their values.
class CombatantTest : public CombatTest {
protected:
    void SetUp() override {
        CombatTest::SetUp();
        fight.emplace();
        numbers = Object::Create("Numbers")->Add<FlyingNumbers>();
        for (int i = 0; i < 6; ++i) numbers->Numbers.push_back(Object::Create("Number")->Add<FlyingNumber>());
        CombatSystemBase::Instance()->RightNumberDisplay = numbers;  // also serves the left side, which has none
    }

    enum Look { Bare, Seen };  // without or with a model
    // `succeeds`: the ability of its class always works, otherwise never.
    TagTeamCombatant* Enter(TeamBase* team, ElementType element, MonsterClass kind = MonsterClass::Boss,
                            bool succeeds = false, Look look = Bare) {
        auto* combatant =
            engine::Copy(engine::Template::Load("battle/creature"), team->GetObject())->Get<TagTeamCombatant>();
        // The species is copied because its class is changed, which mustn't reach the table of the
        // content. The data gets a plain pointer to the copy, so all_species has to own it for as
        // long as the creature is used.
        auto species = std::make_unique<ContentMonsterData>(*Species(element));
        species->Class = kind;
        auto record = std::make_shared<MonsterInitData>();
        record->tid = species->PID;
        record->grd = int(MonsterGrade::B);
        const std::shared_ptr<MonsterData> data = MonsterFactory::Instance()->GenerateMonsterData(record);
        data->BaseData = all_species.emplace_back(std::move(species)).get();
        // These values replace those from the factory, so they have to be set after it and before
        // InitialiseCombatant receives the data. The element is set too because Species answers
        // Inert with the first species, whatever its element.
        data->Element = element;
        data->Attack = 200;
        data->Health = 1000;
        // A chance, to which the bool converts as 1 or 0.
        data->Ability = succeeds;
        data->SpecialRequired = 40;
        if (look == Seen) {
            const auto model = MonsterFactory::LoadMonsterModelForCombatAsync(data, combatant->GetObject());
            EXPECT_TRUE(RunUntil([&] { return model.IsDone(); }));
        }
        combatant->SetRenderer();
        combatant->Team = team;
        combatant->InitialiseCombatant(data, team->Orientation);
        combatant->InCurrentTeam = true;
        team->Combatants.emplace_back(combatant);
        return combatant;
    }
    // Makes the link in both directions and puts both on the field. Creatures that were entered
    // but aren't passed here stay on the bench.
    void Face(TagTeamCombatant* first, TagTeamCombatant* second) {
        for (auto [a, b] : {std::pair(first, second), {second, first}}) {
            a->SetOpponent(b);
            a->InBattle = true;
            a->Team->CurrentCombatant = a;
        }
    }
    // Starts the left team anew with this creature alone; further members are added with Enter.
    TagTeamCombatant* Friend(ElementType element, MonsterClass kind = MonsterClass::Boss, bool succeeds = false,
                             Look look = Bare) {
        return Enter(Fresh(fight->flow->LeftTeam), element, kind, succeeds, look);
    }
    TagTeamCombatant* Enemy(ElementType element, MonsterClass kind = MonsterClass::Boss, bool succeeds = false,
                            Look look = Bare) {
        return Enter(Fresh(fight->flow->RightTeam), element, kind, succeeds, look);
    }

    // Returns the numbers that were shown since the last call, such as "Critical 300, Heal 20".
    std::string Told() {
        std::string all;
        // The text follows the order of the slots, and reading a number frees its slot. Tests also
        // call this merely to discard the numbers that a preparation caused.
        for (const auto& number : numbers->Numbers) {
            if (!number->InUse) continue;
            all += (all.empty() ? "" : ", ") + std::string(engine::EnumName(number->CurrentType)) + " " +
                   std::to_string(number->Value);
            number->InUse = number->InCritUse = false;
            number->CurrentType = FlyingNumberType::Invalid;
            number->Value = 0;
        }
        return all;
    }

    std::optional<Sparring> fight;
    FlyingNumbers* numbers = nullptr;

private:
    static TeamBase* Fresh(TeamBase* team) {
        team->Combatants.clear();
        return team;
    }
    // Returns the first species of the element, or the first of all for Inert. Enter dereferences
    // the result, so the content needs a species for each element that is asked for.
    static const ContentMonsterData* Species(ElementType element) {
        for (const auto& [pid, species] : ContentLayer::GetTableContents<ContentMonsterData>())
            if (species->Element == element || element == Inert) return species;
        return nullptr;
    }
    std::vector<std::unique_ptr<ContentMonsterData>> all_species;
};

TEST_F(CombatantTest, DamageDependsOnElementsBlockingAndShield) {
    struct Case {
        ElementType attacker, defender;
        bool blocks;
        int shield, health_left, shield_left;
        const char* told;
    };
    // An attack of 200 is halved against a stronger element and doubled against a weaker one, and
    // a block halves it once more: 200 / 2 / 2 = 50 leaves 950. A shield of 120 takes 100 and
    // keeps 20, while one of 20 breaks and still leaves the health at 1000.
    for (const Case& blow : {
             Case{Fire, Water, false, 0, 900, 0, "ElementalWeak 100"},
             Case{Water, Fire, false, 0, 600, 0, "ElementalStrong 400"},
             Case{Light, Dark, false, 0, 600, 0, "ElementalStrong 400"},
             Case{Fire, Light, false, 0, 800, 0, "Basic 200"},
             Case{Inert, Fire, false, 0, 800, 0, "Basic 200"},  // neither strong nor weak
             Case{Fire, Inert, false, 0, 800, 0, "Basic 200"}, Case{Fire, Water, true, 0, 950, 0, "Blocked 50"},
             Case{Fire, Water, false, 120, 1000, 20, "ElementalWeak 100"},
             Case{Fire, Water, false, 20, 1000, 0, "ElementalWeak 100"},  // a breaking shield absorbs the whole blow
         }) {
        SCOPED_TRACE(std::string(engine::EnumName(blow.attacker)) + " hits " +
                     std::string(engine::EnumName(blow.defender)) + ": " + blow.told);
        TagTeamCombatant* attacker = Friend(blow.attacker);
        // Blocking is the ability of a tank, so `blocks` decides whether it works. New creatures
        // for each case start with full health.
        TagTeamCombatant* defender = Enemy(blow.defender, MonsterClass::Tank, blow.blocks);
        Face(attacker, defender);
        defender->SetCurrentShield(blow.shield);
        attacker->PerformAttack();
        EXPECT_EQ(defender->CurrentHealth(), blow.health_left);
        EXPECT_EQ(defender->CurrentShield(), blow.shield_left);
        EXPECT_EQ(defender->ShieldMax, blow.shield_left > 0 ? blow.shield : 0);
        EXPECT_EQ(Told(), blow.told);
    }
}

TEST_F(CombatantTest, ShieldShowsItsValueInPlaceOfTheHealth) {
    TagTeamCombatant* combatant = Friend(Fire);
    auto* tab = engine::Copy(engine::Template::Load("battle/front_tab"), combatant->GetObject())->Get<CombatTagTab>();
    combatant->SetCombatantTagTab(tab);
    // Joins the texts of the visible bars, so showing both at once would fail the comparison.
    const auto seen = [&] {
        std::string all;
        for (const AttributeBar* bar : {tab->Health.Get(), tab->Shield.Get()})
            if (bar->Value && bar->Value->GetObject()->ActiveInHierarchy()) all += bar->Value->Content();
        return all;
    };
    EXPECT_EQ(seen(), "1000/1000");
    combatant->SetCurrentShield(150);
    EXPECT_EQ(seen(), "150/150");
    combatant->SetCurrentShield(0);
    EXPECT_EQ(seen(), "1000/1000");
}

TEST_F(CombatantTest, FatalAttackIsntShownAsBlocked) {
    TagTeamCombatant *attacker = Friend(Fire), *tank = Enemy(Water, MonsterClass::Tank, true);
    Face(attacker, tank);
    // Of the 600 for the whole attack 150 remain, which land in three blows of 50. From 160 the
    // tank survives with 10; raising that to 120 shows a heal of 110, and then the third blow is
    // fatal.
    const auto attack = [&](int health) {
        tank->SetCurrentHealth(health);
        tank->RegisterHitDamage(600);  // halved because the target is water, and halved again by the block
        for (int blow = 0; blow < 3; ++blow) tank->TakeHit(attacker, 3, FlyingNumberType::BigHit);
        return Told();
    };
    EXPECT_EQ(attack(160), "Blocked 150");
    EXPECT_EQ(attack(120), "Heal 110, BigHit 150") << "earlier blows of a fatal attack aren't shown as blocked either";
}

// More numbers would overlap, so that 1331 and 114 could be read as 1114.
TEST_F(CombatantTest, RuneAddsOnlyOneNumberToASpecial) {
    TagTeamCombatant *wearer = Friend(Fire), *enemy = Enemy(Light);
    Face(wearer, enemy);
    wearer->CombatantCategory = MonsterCategory::Mechanical;  // the rune does more for this category
    for (const auto& [pid, rune] : ContentLayer::GetTableContents<ContentRuneData>())
        if (rune->_Type == RuneType::RuneSpecialEffect) wearer->MonsterData->InitData->rune_1 = pid;
    CombatEffectResolver::Instance()->AddCombatEffect(EffectType::SpecialDamageOne, 0, 1, -1);
    const std::string told = Told();
    // One comma means two numbers: one for the special and one for the rune.
    EXPECT_EQ(std::ranges::count(told, ','), 1) << told;
}

TEST_F(CombatantTest, DPSHitsCriticallyAndHealerHealsItsTeam) {
    TagTeamCombatant* enemy = Enemy(Inert);
    TagTeamCombatant* attacker = Friend(Fire, MonsterClass::DPS, true);
    Face(attacker, enemy);
    attacker->PerformAttack();
    EXPECT_EQ(Told(), "Critical 300");
    EXPECT_EQ(attacker->AttackAddModifier, 100);  // reset when its next turn begins

    // Friend starts a new team without the attacker. The healer and the one on the bench each get
    // half of the blow, 100 of 200, and the fallen one nothing. The share of the bench shows no
    // number.
    TagTeamCombatant* healer = Friend(Fire, MonsterClass::Healer, true);
    TagTeamCombatant* waits = Enter(healer->Team, Fire);
    TagTeamCombatant* fallen = Enter(healer->Team, Fire);
    Face(healer, enemy);
    for (TagTeamCombatant* member : {healer, waits}) member->SetCurrentHealth(500);
    fallen->SetCurrentHealth(0);
    enemy->SetCurrentShield(150);  // healing depends on the strength of the blow, not on what gets through
    healer->PerformAttack();
    EXPECT_EQ(healer->CurrentHealth(), 600);
    EXPECT_EQ(waits->CurrentHealth(), 600);
    EXPECT_EQ(fallen->CurrentHealth(), 0);
    EXPECT_EQ(Told(), "Basic 200, Drained 100");

    healer->Accuracy = -1;
    healer->PerformAttack();
    enemy->TakeDamage(100, 1, FlyingNumberType::Poison, true, None);
    EXPECT_EQ(healer->CurrentHealth(), 600);  // it heals only by its own blows
    healer->SetCurrentHealth(650);
    EXPECT_EQ(Told(), "Miss 0, Poison 100, Heal 50");

    healer->IsConfused = true;
    healer->PerformAttack();
    EXPECT_EQ(Told(), "Confused 200");
    // The confused healer hit itself for 200 and got nothing back: 650 - 200 = 450, and 700 is 250
    // more. With its usual healing of 100 this would show 150.
    healer->SetCurrentHealth(700);
    EXPECT_EQ(Told(), "Heal 250");
}

TEST_F(CombatantTest, CreatureThatCantAttackKeepsItsSpecial) {
    TagTeamCombatant *combatant = Friend(Water), *opponent = Enemy(Fire);
    Face(combatant, opponent);
    // Tries an attack with a full special. Whatever prevents it has to cancel the activation but
    // leave all 40 points for a later turn. The reset keeps one obstacle from reaching into the
    // next attempt.
    const auto attack = [&] {
        combatant->SetCurrentSpecial(40);
        combatant->SpecialActivated = true;
        combatant->PerformAttack();
        EXPECT_FALSE(combatant->SpecialActivated);
        EXPECT_EQ(combatant->CurrentSpecial(), 40);
        combatant->ResetModifiers();
    };
    combatant->IsStunned = true;
    attack();
    EXPECT_EQ(Told(), "Stunned 0");
    combatant->CanAttack = false;  // as when it is afraid
    attack();
    opponent->SetCurrentHealth(0);
    attack();
    EXPECT_EQ(Told(), "");

    opponent->SetCurrentHealth(1000);
    Told();
    combatant->IsConfused = true;
    // A confused creature hits itself. Water halves a blow from water too, so 200 becomes 100 and
    // 900 are left.
    combatant->PerformAttack();
    EXPECT_EQ(combatant->CurrentHealth(), 900);
    EXPECT_EQ(opponent->CurrentHealth(), 1000);
    EXPECT_EQ(Told(), "Confused 100");
}

TEST_F(CombatantTest, HealthScalesWithItsMaximumAndDoesntExceedIt) {
    TagTeamCombatant* combatant = Friend(Fire);
    combatant->SetCurrentHealth(500);
    // The share of the health is kept: 500 of 1000 becomes 600 of 1200. Later values are cut to
    // the maximum, health to 1200 and the special to 40.
    combatant->SetHealthMax(1200);
    EXPECT_EQ(combatant->CurrentHealth(), 600);
    combatant->SetCurrentHealth(5000);
    EXPECT_EQ(combatant->CurrentHealth(), 1200);
    combatant->SetCurrentSpecial(90);
    EXPECT_EQ(combatant->CurrentSpecial(), 40);

    combatant->Attack = 90;
    combatant->AddAttackPercentage(0.25f);
    EXPECT_EQ(combatant->CalculateFinalAttack(), 112);  // 22.5 is rounded to the even number
}

TEST_F(CombatantTest, StartingBonusOnHealthIsntShownAsHealing) {
    TagTeamCombatant* combatant = Friend(Fire);
    combatant->InBattle = true;
    {
        // The object lives just during the raise, which makes it an effect of the creature's own
        // team. Full health follows the maximum from 1000 to 1200, yet these 200 points mustn't
        // appear as a heal.
        const CombatEffectResolver::EffectsOf ours(combatant->Team);
        combatant->SetHealthMax(1200);
    }
    EXPECT_EQ(combatant->CurrentHealth(), 1200);
    EXPECT_EQ(Told(), "");
}

TEST_F(CombatantTest, FallIsReportedOnceAndOnlyOnTheField) {
    TagTeamCombatant *combatant = Friend(Fire), *opponent = Enemy(Fire);
    int falls = 0;
    combatant->CombatantDeathEvent.Add(combatant, [&](CombatantBase*) { ++falls; });
    combatant->SetCurrentHealth(0);
    EXPECT_EQ(falls, 0);

    combatant->Revive();
    Face(combatant, opponent);
    // The first blow is fatal, and the frames let the knockout finish. The later blows hit a
    // creature that is already down and mustn't report it again.
    for (int i = 0; i < 3; ++i) {
        combatant->TakeDamage(5000, 1, FlyingNumberType::Basic, false, None);
        engine::Loop::RunFrames(3);
    }
    EXPECT_EQ(falls, 1);
    EXPECT_TRUE(combatant->IsKnockedOut() && !combatant->IsGoingKO);
    combatant->IsStunned = combatant->IsFeared = true;
    combatant->CanTag = combatant->CanAttack = false;
    combatant->Revive();
    EXPECT_EQ(combatant->CurrentHealth(), 1000);
    EXPECT_FALSE(combatant->IsStunned || combatant->IsFeared);
    EXPECT_TRUE(combatant->CanTag && combatant->CanAttack);
    // A value below 0 counts as a fall too, and after Revive a fall is reported again.
    combatant->SetCurrentHealth(-1);
    EXPECT_EQ(falls, 2);
}

TEST_F(CombatantTest, ScopesReachTheRightCreatures) {
    TagTeamCombatant *front = Friend(Fire), *bench = Enter(front->Team, Fire);
    TagTeamCombatant *facing = Enemy(Fire), *behind = Enter(facing->Team, Fire);
    Face(front, facing);
    // The list has a fixed order, so the letters can be compared as text: small ones for the left
    // team, capitals for the right, f and F for the two on the field.
    const auto reached = [&](ModifierScope scope) {
        std::string letters;
        for (auto [combatant, letter] : {std::pair(front, 'f'), {bench, 'b'}, {facing, 'F'}, {behind, 'B'}})
            if (combatant->CheckApplicationConditions(scope)) letters += letter;
        return letters;
    };
    using enum ModifierScope;
    EXPECT_EQ(reached(Self), "f");
    EXPECT_EQ(reached(Team), "fb");
    EXPECT_EQ(reached(OffscreenTeam), "b");
    EXPECT_EQ(reached(Opponent), "F");
    EXPECT_EQ(reached(OpposingTeam), "FB");
    EXPECT_EQ(reached(OffscreenOpponents), "B");
    // The scopes are seen from the side whose turn it is. Now that is the right team, so its
    // opponent is the front creature of the left.
    fight->TakeTurns();
    EXPECT_EQ(reached(Opponent), "f");
    behind->SetCurrentHealth(0);
    facing->InCurrentTeam = false;
    EXPECT_EQ(reached(Team), "");
}

TEST_F(CombatantTest, IconStaysWhileAnyModifierOfItsTypeLasts) {
    TagTeamCombatant *combatant = Friend(Fire), *opponent = Enemy(Fire);
    Face(combatant, opponent);
    auto* tab = Object::Create("Tab")->Add<CombatTagTab>();
    tab->IconControl = engine::Copy(engine::Template::Load("battle/modifier_icons"), tab->GetObject())
                           ->Get<CombatModifierIconControl>();
    opponent->SetCombatantTagTab(tab);
    const auto is_weakened = [&] {
        return std::ranges::any_of(tab->IconControl->Icons, [](const engine::Ref<CombatModifierIcon>& icon) {
            return icon->IsActive && icon->Modifiers.front() == ModifierType::Attack;
        });
    };
    CombatEffectResolver& resolver = *CombatEffectResolver::Instance();
    // Both effects weaken the attack of the opponent and so share a type of icon. However soon the
    // first runs out, the second still needs the icon, which mustn't go with the first modifier
    // that ends.
    Sparring::Add(EffectType::DecreasePower);
    Sparring::Add(EffectType::LeaderAbilityDecreaseEnemyPower);  // lasts for the whole battle
    for (int turn = 0; turn < 4; ++turn) {
        resolver.ExecuteLifetimePhaseReapplication(opponent, ModifierLifetimePhase::TurnStart);
        EXPECT_TRUE(is_weakened()) << turn;
    }
    resolver.ClearLifetimeModifiers(opponent, ModifierLifetimePhase::Invalid, true, true);
    EXPECT_FALSE(is_weakened());
}

// ---- With a model, whose animations time the blows ----

TEST_F(CombatantTest, BlowsLandAtEventsOfTheAnimation) {
    for (const ElementType element : {Light, Dark, Fire, Earth, Water}) {
        SCOPED_TRACE(engine::EnumName(element));
        TagTeamCombatant* combatant = Friend(element, MonsterClass::Boss, false, Seen);
        TagTeamCombatant* opponent = Enemy(Inert, MonsterClass::Boss, false, Seen);
        Face(combatant, opponent);
        combatant->Attack = 100;
        combatant->PerformAttack();
        // The call just starts the animation, so no damage has been done yet.
        EXPECT_EQ(opponent->CurrentHealth(), 1000);
        EXPECT_TRUE(RunUntil([&] { return opponent->CurrentHealth() == 900; }));
        EXPECT_TRUE(RunUntil([&] { return combatant->MonsterSkeleton->Playing() == "idle"; }));
        Told();

        // With this many collected the next attack is a critical one of three blows. Each does 100
        // / 3 = 33, so 99 in all, and from 150 the opponent is left with 51, alive and still
        // wounded.
        combatant->BlockModifiersCollected = 10;
        opponent->SetCurrentHealth(150);
        EXPECT_TRUE(RunUntil([&] { return opponent->MonsterSkeleton->Playing() == "wounded"; }));
        combatant->PerformAttack();
        EXPECT_EQ(combatant->MonsterSkeleton->Playing(), "att_critical");
        EXPECT_TRUE(RunUntil([&] { return combatant->MonsterSkeleton->Playing() == "idle"; }));
        EXPECT_EQ(Told(), "BigHit 99");  // three blows of 33
        EXPECT_TRUE(RunUntil([&] { return opponent->MonsterSkeleton->Playing() == "wounded"; }));
        // The limit is a fifth of the maximum: 200 of 1000 still counts as wounded, 201 doesn't.
        opponent->SetCurrentHealth(200);
        EXPECT_EQ(opponent->MonsterSkeleton->Playing(), "wounded");
        opponent->SetCurrentHealth(201);
        EXPECT_EQ(opponent->MonsterSkeleton->Playing(), "idle");
        Told();
    }
}

TEST_F(CombatantTest, HealerStandsUprightAfterHealingItself) {
    TagTeamCombatant* healer = Friend(Fire, MonsterClass::Healer, true, Seen);
    Face(healer, Enemy(Inert, MonsterClass::Boss, false, Seen));
    // This is just at the limit for the wounded pose. Half of the blow of 200 comes back, and with
    // 300 the healer has to end its attack in idle, not in the pose it started from.
    healer->SetCurrentHealth(200);
    EXPECT_TRUE(RunUntil([&] { return healer->MonsterSkeleton->Playing() == "wounded"; }));
    healer->PerformAttack();
    EXPECT_TRUE(RunUntil([&] { return healer->MonsterSkeleton->Playing() == "idle"; }));
    EXPECT_GT(healer->CurrentHealth(), 200);
}

TEST_F(CombatantTest, AttackIsCutShortWhenTheOpponentFalls) {
    // The time is measured below, so the animations have to run at their own speed.
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    TagTeamCombatant* combatant = Friend(Fire, MonsterClass::Boss, false, Seen);
    TagTeamCombatant* opponent = Enemy(Inert, MonsterClass::Boss, false, Seen);
    Face(combatant, opponent);
    combatant->Attack = 100;
    combatant->BlockModifiersCollected = 10;
    // The first of the three blows does 33 and is already fatal, so the other two are left out and
    // add no number.
    opponent->SetCurrentHealth(30);
    combatant->PerformAttack();
    ASSERT_TRUE(RunUntil([&] { return opponent->IsKnockedOut(); }));
    const double fallen = engine::Clock::Now();
    EXPECT_EQ(Told(), "BigHit 99") << "the number shows the damage of the whole attack";
    EXPECT_TRUE(RunUntil([&] { return combatant->MonsterSkeleton->Playing() == "idle"; }));
    EXPECT_LT(engine::Clock::Now() - fallen, 1);
    EXPECT_EQ(Told(), "");
}

TEST_F(CombatantTest, OpponentIsHiddenDuringASpecial) {
    for (const auto& [pid, species] : ContentLayer::GetTableContents<ContentMonsterData>()) {
        SCOPED_TRACE(species->MonsterID);
        // The model is chosen by element alone, and the special of the listed species is then put
        // on it.
        TagTeamCombatant* combatant = Friend(species->Element, MonsterClass::Boss, false, Seen);
        TagTeamCombatant* opponent = Enemy(Inert, MonsterClass::Boss, false, Seen);
        Face(combatant, opponent);
        combatant->MonsterData->SpecialCombatEffect = engine::ParseEnum(species->SpecialID, EffectType::Invalid);
        int specials = 0;
        combatant->CombatantSpecialEvent.Add(combatant, [&](CombatantBase*) { ++specials; });
        combatant->SetCurrentSpecial(40);
        combatant->SpecialActivated = true;
        combatant->PerformAttack();
        EXPECT_EQ(combatant->CurrentSpecial(), 0);
        // The waits follow one another, so they also check the order: hidden first, then the event
        // of the special, then visible again.
        EXPECT_TRUE(RunUntil([&] { return opponent->Renderer->Alpha() == 0; }));
        EXPECT_TRUE(RunUntil([&] { return specials == 1; }));
        EXPECT_TRUE(RunUntil([&] { return opponent->Renderer->Alpha() == 1; }));
        bool winces = false;
        EXPECT_TRUE(RunUntil([&] {
            // The flinch may be over before the attacker is idle again, so it is looked for
            // throughout the wait.
            winces |= opponent->MonsterSkeleton->Playing() == "hit";
            return combatant->MonsterSkeleton->Playing() == "idle";
        }));
        EXPECT_NE(winces, species->SpecialID.starts_with("SpecialHeal"))
            << "the opponent flinches unless the special only heals";
        // Friend and Enemy just empty the lists of their teams, so the creatures with their models
        // are removed here before the next pair enters.
        combatant->GetObject()->Destroy();
        opponent->GetObject()->Destroy();
    }
}

}  // namespace game
