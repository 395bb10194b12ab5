// Teams of creatures from the content: their members, how these take over from each other, and how the AI decides that.

#include "combat/team/ai_tag_team.h"

#include "board/system/drop_collection_system.h"
#include "board/system/drop_controller.h"
#include "combat/combat_test.h"
#include "combat/effects/combat_effect_resolver.h"
#include "combat/hud/combat_tag_tab.h"
#include "combat/system/tag_team_combat_system.h"
#include "content/catalogue/items.h"
#include "content/catalogue/monsters.h"
#include "content/tables/battle_table_entry.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "data/messages/player.h"
#include "data/monsters/monster_factory.h"
#include "engine/scene/reference.h"
#include "engine/ui/image.h"

namespace game {

using engine::Object;

// Receives the lists of creatures that the player has met for the first time.
class Dex final : public ListenerHandlerComponent<IMessageHandler<MEncyclopediaUpdate, MsgSender::Client>> {
public:
    // Holds one list per message, in the order of arrival, so the tests can also count the
    // messages.
    std::vector<std::vector<int>> seen;
    engine::Routine Handle(MEncyclopediaUpdate::CMsg message) override {
        seen.push_back(message.MonsterPIDs);
        co_return;
    }
};

// Tests first call Own for each creature, then PutIntoTeam with the ids, and then Face if they
// need enemies. The order matters, because a team is built from creatures that are already stored,
// and Face connects the two teams after both have their members. SetValues and Decide then work on
// this finished battle.
class TagTeamTest : public CombatTest {
protected:
    void SetUp() override {
        CombatTest::SetUp();
        MonsterUpgradeDataTable& upgrades = *MonsterUpgradeDataTable::Instance();
        // The upgrade table is waited for here, so that no test creates a monster before it is
        // loaded.
        const engine::TaskHandle growth = upgrades.Start(upgrades.LoadData());
        ASSERT_TRUE(RunUntil([&] { return !growth; }));

        Object* system = Object::Create("Combat");
        battle = system->Add<TagTeamCombatSystem>();
        // The battle starts without rounds. Face and AddRound append them, and a test that changes
        // other battle data does so before Face, which loads the enemies.
        battle->BattleData = std::make_shared<BattleTableEntry>();
        ours = Object::Create("PlayerTeam", system)->Add<PlayerTagTeam>();
        theirs = Object::Create("EnemyTeam", system)->Add<AITagTeam>();
        theirs->Orientation = CombatOrientation::Right;
    }

    // The first match in the table is returned, so the same element gives the same species on each
    // call. Some tests rely on this when they expect two dark enemies to be one species.
    static unsigned Species(ElementType element) {
        for (const auto& [pid, species] : ContentLayer::GetTableContents<ContentMonsterData>())
            if (species->Element == element) return unsigned(pid);
        ADD_FAILURE() << "no species has this element";
        return 0;
    }

    // Gives the player a creature with this id.
    static void Own(int id, ElementType element) {
        auto stored = std::make_shared<MonsterInitData>();
        stored->mid = id;
        stored->tid = Species(element);
        stored->lvl = 10;
        DataLayer::Instance()->PlayerMonsters.Add(id, MonsterFactory::Instance()->GenerateMonsterData(stored));
    }
    // Replaces all stored teams with a single one. The numbers are the ids given to Own, and -1 is
    // an empty place.
    void PutIntoTeam(const std::vector<int>& members) {
        DataLayer::Instance()->UserGameData->UserTeamData.Teams = {{members}};
        ours->Start(ours->Initialise());
        ASSERT_TRUE(RunUntil([&] { return ours->Initialised; }));
    }
    // The new round must be the first one of the battle, because Initialise loads the enemies from
    // there. Each team then listens to the switches of the other, so that the opponents of both
    // creatures on the field stay correct after a switch.
    void Face(const std::vector<ElementType>& enemies) {
        AddRound(enemies);
        theirs->Start(theirs->Initialise());
        ASSERT_TRUE(RunUntil([&] { return theirs->Initialised; }));
        ours->SetOpposingTeam(theirs);
        theirs->SetOpposingTeam(ours);
        ours->TeamTaggedEvent.Add(theirs, &TagTeam::OpposingTeamTagOccured);
        theirs->TeamTaggedEvent.Add(ours, &TagTeam::OpposingTeamTagOccured);
    }
    // This only extends the battle data. The enemies of an added round don't exist until the team
    // is populated for that round.
    void AddRound(const std::vector<ElementType>& enemies) {
        BattleTableRoundEntry& round = battle->BattleData->Rounds.emplace_back();
        for (const ElementType element : enemies)
            round.MonstersInternal[0].push_back({.PID = int(Species(element)), .Level = 10});
    }
    // Sets the values that the AI's decisions depend on.
    static void SetValues(CombatantBase* member, int health, int attack, int health_max = 100) {
        member->InBattle = false;  // so that no healing or fall is shown
        // The maximum is set before the health, so the wanted health stands, whatever a new
        // maximum does to the old one.
        member->SetHealthMax(health_max);
        member->SetCurrentHealth(health);
        member->Attack = attack;
        // Being in battle is worked out again from the team, so the flag is right for both the
        // creature on the field and those that wait.
        member->InBattle = member->Team->CurrentCombatant == member;
    }
    // Lets the team decide whether to switch, and returns the place of the creature that is on the field afterwards.
    static int Decide(TagTeam* team) {
        // Tagging must be enabled first, because a decision has no effect while it is disabled.
        // The end of the test of the AI levels shows that.
        team->EnableTagging(false);
        const engine::TaskHandle decision = team->Start(team->MakeTagDecision());
        EXPECT_TRUE(RunUntil([&] { return !decision; }));
        return Front(team);
    }
    // An empty team gives 0, because the search then ends where it begins. A creature that isn't
    // in the team gives the number of members.
    static int Front(const TagTeam* team) {
        return int(std::ranges::find(team->Combatants, team->CurrentCombatant) - team->Combatants.begin());
    }

    TagTeamCombatSystem* battle = nullptr;
    PlayerTagTeam* ours = nullptr;
    AITagTeam* theirs = nullptr;
};

// ---- Members ----

TEST_F(TagTeamTest, MembersKeepTheOrderOfThePlayersTeam) {
    Own(7, ElementType::Fire);
    Own(12, ElementType::Water);
    // The order differs from that of the ids and of the calls to Own, so a team sorted by either
    // would fail here. The empty place is dropped, and creature 7 moves up to place 1.
    PutIntoTeam({12, -1, 7});
    ASSERT_EQ(ours->Combatants.size(), 2u);
    EXPECT_EQ(*ours->Combatants[0]->MonsterData->MUID, 12);
    EXPECT_EQ(*ours->Combatants[1]->MonsterData->MUID, 7);
    EXPECT_EQ(Front(ours), 0);
    EXPECT_TRUE(ours->Combatants[0]->InBattle && ours->Combatants[1]->InCurrentTeam);

    ours->Start(ours->Initialise());  // the second call does nothing
    EXPECT_EQ(ours->RoundCombatants.size(), 2u);
}

TEST_F(TagTeamTest, MemberCanJoinLaterAndAllCanFallAtOnce) {
    Own(0, ElementType::Earth);
    Own(1, ElementType::Water);
    PutIntoTeam({0});
    Face({ElementType::Fire});
    ours->Start(ours->AddTeamMember(DataLayer::Instance()->PlayerMonsters.Find(1), 0, true));
    ASSERT_TRUE(RunUntil([&] { return ours->Combatants.size() == 2; }));
    EXPECT_TRUE(ours->Combatants[1]->PlayerTeam);
    // The earth creature has a tenth of its health left and faces fire, while the water creature
    // is at full health and has the better element. So the forced decision has a clear result.
    SetValues(ours->Combatants[0], 10, 10);
    SetValues(ours->Combatants[1], 100, 10);
    ours->EnableTagging(false);
    // This returns no handle to wait for, so the test watches who is on the field instead.
    ours->ForceTagDecision();
    EXPECT_TRUE(RunUntil([&] { return Front(ours) == 1; }));
    ours->KillAll();
    EXPECT_TRUE(RunUntil([&] { return ours->GetActiveCombatantCount() == 0; }));
}

TEST_F(TagTeamTest, TabsMarkMembersWithAnAdvantageOverTheEnemy) {
    using enum ElementType;
    for (const auto& [id, element] : {std::pair(1, Fire), {2, Water}, {3, Earth}}) Own(id, element);
    PutIntoTeam({1, 2, 3});
    Face({Fire, Water, Earth});
    // The tabs are made by hand and need just the image, whose object is switched on or off as the
    // mark.
    for (const auto& member : ours->Combatants) {
        auto* tab = Object::Create("Tab")->Add<CombatTagTab>();
        tab->ElementAdvantage = Object::Create("Advantage", tab->GetObject())->Add<engine::Image>();
        member->TagTab = tab;
    }
    // Each string has one digit per member, in the order fire, water, earth. Against the fire
    // enemy, "010" means that only the water creature is marked.
    for (const auto& [enemy, strong] : {std::pair(0, "010"), {1, "001"}, {2, "100"}}) {
        theirs->CurrentCombatant = theirs->Combatants[size_t(enemy)];
        // The current enemy was replaced without an event, so setting the opposing team again is
        // what brings the marks up to date.
        ours->SetOpposingTeam(theirs);
        std::string marked;
        for (const auto& member : ours->Combatants)
            marked += member->TagTab->ElementAdvantage->GetObject()->ActiveSelf() ? '1' : '0';
        EXPECT_EQ(marked, strong) << enemy;
    }
}

TEST_F(TagTeamTest, EmptyTeamCausesNoError) {
    PutIntoTeam({-1, -1, -1});
    EXPECT_FALSE(ours->CurrentCombatant);
    EXPECT_EQ(ours->GetActiveCombatantCount(), 0);
    ours->AddInitialCombatEffects();
    // Front gives 0 for a team without members, so the real point is that the decision comes to an
    // end.
    EXPECT_EQ(Decide(ours), 0);
}

TEST_F(TagTeamTest, EachRoundBringsNewEnemies) {
    auto* dex = Object::Create("Dex")->Add<Dex>();
    Own(0, ElementType::Fire);
    PutIntoTeam({0});
    Face({ElementType::Dark, ElementType::Dark, ElementType::Light});
    // The second round is added after the enemies of the first were loaded, so it can't have
    // caused the message that is checked next.
    AddRound({ElementType::Water, ElementType::Dark});
    ASSERT_EQ(dex->seen.size(), 1u);
    // Three enemies of two species give two entries, because a species is reported once even if it
    // appears twice in a round.
    EXPECT_EQ(dex->seen[0], std::vector({int(Species(ElementType::Dark)), int(Species(ElementType::Light))}));

    // Clearing empties the list of members but keeps the current creature, which goes with
    // TearDown.
    theirs->ClearTeam();
    EXPECT_TRUE(theirs->Combatants.empty() && theirs->CurrentCombatant);
    theirs->TearDown();
    // Rounds count from 0, so this is the second one. Its creatures are only prepared in
    // RoundCombatants, and they join the team when LoadNextRoundCombatants is called.
    const engine::TaskHandle coming = theirs->Start(theirs->PopulateTeamAtRound(1));
    ASSERT_TRUE(RunUntil([&] { return !coming; }));
    EXPECT_EQ(theirs->RoundCombatants.size(), 2u);
    EXPECT_TRUE(theirs->Combatants.empty());
    ASSERT_EQ(dex->seen.size(), 2u);
    // Dark is missing here, because that species was already reported in the first round.
    EXPECT_EQ(dex->seen[1], std::vector({int(Species(ElementType::Water))}));

    theirs->LoadNextRoundCombatants(1);
    ASSERT_EQ(theirs->Combatants.size(), 2u);
    EXPECT_EQ(theirs->CurrentCombatant->CombatantElement, ElementType::Water);
    theirs->CurrentCombatant->TakeDamage(5, 1, FlyingNumberType::Basic, true, ElementType::None);
    ASSERT_FALSE(battle->ScopedDamageTotals.empty());  // damage to enemies of later rounds counts, too
    EXPECT_EQ(battle->ScopedDamageTotals[0].Value, 5);

    theirs->Start(theirs->PopulateTeamAtRound(2));  // there is no third round
    EXPECT_EQ(theirs->RoundCombatants.size(), 2u);
}

TEST_F(TagTeamTest, BattleDataScalesStrengthAndHealthOfEnemies) {
    Own(0, ElementType::Fire);
    PutIntoTeam({0});
    // The two values in each list differ, so the checks would notice if the second were used for
    // this enemy.
    battle->BattleData->EnemyStrength = {3, 1};
    battle->BattleData->EnemyHealth = {0.5f, 2};
    battle->BattleData->AICollectionLevel = {7, 8};
    Face({ElementType::Earth});
    const MonsterData& enemy = *theirs->CurrentCombatant->MonsterData;
    // Strength multiplies the rating, and health and attack follow from that tripled rating. The
    // factor for health comes on top, so 0.5 halves a health that is already raised, and rounding
    // may shift it by 1.
    const int rating = 3 * MonsterFactory::CalculateMonsterRating(*enemy.InitData),
              usual = MonsterFactory::CalculateHealth(*enemy.BaseData, *enemy.InitData, rating);
    EXPECT_EQ(enemy.Rating, rating) << "the enemy must have the rating that its card shows";
    EXPECT_EQ(enemy.AICollectionLevel, 7) << "the battle overrides the level of the species";
    EXPECT_NEAR(theirs->CurrentCombatant->HealthMax(), usual / 2, 1);
    EXPECT_EQ(theirs->CurrentCombatant->Attack,
              MonsterFactory::CalculateAttack(*enemy.BaseData, *enemy.InitData, rating));
}

TEST_F(TagTeamTest, RuneAffectsOnlyItsWearer) {
    DataLayer::Instance()->UserGameData->SetBattleProgressBit(1, BattleTier::Normal, true, MedalQuality::Gold);
    // Returns the first special charge rune of this rarity, or 0 if the content has none.
    const auto rune = [](ContentRarity rarity) {
        for (const auto& [pid, data] : ContentLayer::GetTableContents<ContentRuneData>())
            if (data->_Type == RuneType::RuneSpecialCharge && data->Rarity == rarity) return unsigned(pid);
        return 0u;
    };
    for (int id = 0; id < 3; ++id) Own(id, ElementType::Fire);
    const auto& monsters = DataLayer::Instance()->PlayerMonsters;
    // The runes are put into the stored data before the team is made from it. Creature 0 wears
    // none and serves for comparison.
    monsters.Find(1)->InitData->rune_1 = rune(ContentRarity::Common);
    monsters.Find(2)->InitData->rune_1 = rune(ContentRarity::Mythical);
    PutIntoTeam({0, 1, 2});
    for (const auto& member : ours->Combatants) {
        member->SpecialRequired = 100;
        member->CombatantCategory = MonsterCategory::Beast;  // the rune does more for spirits
        // Abilities of the species could add charge as well, so they are removed and the runes
        // remain as the source.
        member->MonsterData->AbilityCombatEffect = EffectType::Invalid;
    }
    ours->AddInitialCombatEffects();
    CombatEffectResolver::Instance()->ExecuteLifetimePhaseReapplication(ours->Combatants,
                                                                        ModifierLifetimePhase::TurnStart);
    std::vector<int> charges;
    for (const auto& member : ours->Combatants) charges.push_back(member->CurrentSpecial());
    // If a rune acted on the whole team, the creature without one would be charged too, and the
    // others would get the sum of both runes.
    EXPECT_EQ(charges, (std::vector{0, 3, 10}));
}

// ---- Switching ----

TEST_F(TagTeamTest, MembersSwitchOneAtATimeUnlessTheCurrentOneIsStunned) {
    for (int id = 0; id < 3; ++id) Own(id, ElementType::Fire);
    PutIntoTeam({0, 1, 2});
    Face({ElementType::Earth, ElementType::Water});
    auto* board = Object::Create("Board")->Add<DropCollectionSystem>();
    auto* input = board->GetObject()->Add<DropController>();
    board->InputController = input;
    std::vector<const CombatantBase*> called_in;
    // Each switch that is really announced adds one entry, so the size of the list tells accepted
    // calls from ignored ones.
    ours->TeamTaggedEvent.Add(ours,
                              [&](TagTeam*, const TagTeam::TeamTagEventArgs& e) { called_in.push_back(e.Combatant); });
    // Enables tagging again before each attempt, because an earlier switch can leave it disabled.
    // A refused call leaves nothing in progress, so the wait ends at once, and the extra frames
    // would reveal a switch that starts late.
    const auto tag = [&](int member) {
        ours->EnableTagging(false);
        ours->TagMember(member, false);
        EXPECT_TRUE(RunUntil([&] { return !ours->TagInProgress || member == Front(ours); }));
        engine::Loop::RunFrames(3);
        return Front(ours);
    };

    input->SetIsEnabled(true);
    ours->TagMember(1, false);
    ours->TagMember(2, false);  // ignored, because the first switch hasn't ended
    ASSERT_TRUE(RunUntil([&] { return !ours->TagInProgress; }));
    EXPECT_EQ(Front(ours), 1);
    EXPECT_EQ(called_in.size(), 1u);
    EXPECT_TRUE(input->IsEnabled());
    // The enemy learns of its new opponent through the event that Face has connected.
    EXPECT_EQ(ours->CurrentCombatant->Opponent, theirs->CurrentCombatant);
    EXPECT_EQ(theirs->CurrentCombatant->Opponent, ours->CurrentCombatant);
    EXPECT_FALSE(ours->Combatants[0]->Opponent || ours->Combatants[0]->InBattle);

    // The team has the places 0 to 2, so these two lie just outside of it on either side.
    for (const int nobody : {-1, 3}) ours->TagMember(nobody, false);
    EXPECT_EQ(called_in.size(), 1u);
    // Calling in the creature that is already there is accepted and announced, although nobody
    // changes places.
    EXPECT_EQ(tag(1), 1);  // already on the field
    EXPECT_EQ(called_in.size(), 2u);

    ours->CurrentCombatant->CanTag = false;
    ours->CurrentCombatant->IsStunned = true;
    EXPECT_EQ(tag(2), 1);
    EXPECT_EQ(called_in.size(), 2u);
    SetValues(ours->CurrentCombatant, 0, 1);  // a fallen creature can be replaced, even if it is stunned
    input->SetIsEnabled(false);               // as in the enemy's turn
    EXPECT_EQ(tag(2), 2);
    // A switch leaves the input as it found it: enabled after the first switch above, and still
    // disabled here.
    EXPECT_FALSE(input->IsEnabled());
}

TEST_F(TagTeamTest, SwitchWaitsUntilTheCreatureHasFallen) {
    for (int id = 0; id < 2; ++id) Own(id, ElementType::Fire);
    PutIntoTeam({0, 1});
    ours->CurrentCombatant->IsGoingKO = true;
    // A creature that is about to fall still counts as active while it has health.
    EXPECT_EQ(ours->GetActiveCombatantCount(), 2);
    ours->TagMember(1, false);
    engine::Loop::RunFrames(10);
    EXPECT_EQ(Front(ours), 0);
    // The call from before is still waiting and goes on as soon as the fall has ended, without a
    // second call.
    ours->CurrentCombatant->IsGoingKO = false;
    EXPECT_TRUE(RunUntil([&] { return Front(ours) == 1; }));
}

// Poison still acts on creatures that have left the field.
TEST_F(TagTeamTest, MemberThatFellWhileWaitingCantBeCalledIn) {
    for (int id = 0; id < 2; ++id) Own(id, ElementType::Fire);
    PutIntoTeam({0, 1});
    CombatantBase& bench = *ours->Combatants[1];
    auto* tab = Object::Create("Tab")->Add<CombatTagTab>();
    bench.SetCombatantTagTab(tab);
    // The damage exceeds any health, so the creature falls on the bench. Its tab must show this
    // although it isn't on the field.
    bench.TakeDamage(1e6, 1, FlyingNumberType::Poison, true, ElementType::None);
    EXPECT_TRUE(bench.IsKnockedOut() && tab->CombatantKnockedOut);
    ours->EnableTagging(false);
    ours->TagMember(1, false);
    engine::Loop::RunFrames(10);
    EXPECT_EQ(Front(ours), 0);
    // Reviving the creature must also reset the mark on its tab, or the player would still see it
    // as fallen.
    bench.Revive();
    EXPECT_FALSE(tab->CombatantKnockedOut);
}

TEST_F(TagTeamTest, SoundsOfATeamCanBeMuted) {
    // Muting comes first, so the second pass shows that the volume really returns to 1.
    for (const bool muted : {true, false}) {
        ours->MuteAllSounds(muted);
        EXPECT_EQ(ours->TeamAudioSource.Volume(), muted ? 0 : 1);
    }
}

// A battle can be left at any moment.
TEST_F(TagTeamTest, BattleCanBeLeftDuringASwitch) {
    for (int id = 0; id < 2; ++id) Own(id, ElementType::Fire);
    PutIntoTeam({0, 1});
    // The team is torn down in the same frame in which the switch begins. The frames after that
    // give the unfinished switch a chance to touch creatures that are gone.
    ours->TagMember(1, false);
    ours->TearDown();
    engine::Loop::RunFrames(10);
    EXPECT_FALSE(ours->CurrentCombatant);
}

// ---- Decisions of the AI ----

struct Member {
    ElementType element;
    // The maximum is 100 in these tests, so the health can be read as a percentage.
    int health, attack = 10;
    // Ready means that the special is fully charged, with 10 of 10. The other states leave it at
    // 0.
    enum State { Well, Feared, Stunned, Ready } state = Well;
};
// One row of the table below: a team of enemies, the AI level that it plays with, and the creature
// that must be on the field after a single decision.
struct Decision {
    const char* rule;
    int level;
    std::vector<Member> members;  // they face a fire creature; the first one is on the field
    int front;                    // place of the creature on the field afterwards
};

using enum ElementType;

TEST_F(TagTeamTest, EnemiesSwitchByTheRulesOfTheirAILevel) {
    // Many rows differ from another in one value, to show where a rule begins. With 50 of 100
    // health a creature stays at level 1, and with 49 it is replaced. Among two water creatures,
    // level 1 picks the one with 90 health over the one with 60 health and attack 99, and level 2
    // picks the other.
    const std::vector<Decision> decisions = {
        {"a creature that stands stays, however weak it is", 0, {{Earth, 1}, {Water, 100}}, 0},
        {"even a stunned creature can replace a fallen one", 0, {{Earth, 0}, {Earth, 9, 1, Member::Stunned}}, 1},
        {"a creature that is afraid is replaced", 0, {{Earth, 90, 1, Member::Feared}, {Earth, 0}, {Earth, 1}}, 2},
        {"a creature that is afraid stays if nobody else stands", 0, {{Earth, 90, 1, Member::Feared}, {Earth, 0}}, 0},
        {"an unknown level counts as the lowest", 7, {{Earth, 1}, {Water, 100}}, 0},
        {"a creature with half of its health stays", 1, {{Earth, 50}, {Water, 100}}, 0},
        {"the healthier creature with the best element takes over", 1, {{Earth, 49}, {Earth, 90}, {Water, 90}}, 2},
        {"with equal elements, the healthiest takes over", 1, {{Earth, 49}, {Water, 60, 99}, {Water, 90}}, 2},
        {"a creature stays if all others are less healthy", 1, {{Earth, 49}, {Water, 48}}, 0},
        {"a stunned creature can't take over", 1, {{Earth, 49}, {Water, 90, 1, Member::Stunned}, {Earth, 50}}, 2},
        {"even a healthy creature is replaced if it is afraid", 1, {{Earth, 90, 1, Member::Feared}, {Earth, 95}}, 1},
        {"a better attack counts more than health", 2, {{Earth, 49}, {Water, 90}, {Water, 60, 99}}, 2},
        {"a healthy creature is replaced by one with a better element", 3, {{Earth, 100}, {Water, 100}}, 1},
        {"a healthy creature with the best element stays", 3, {{Water, 100}, {Water, 100, 99}}, 0},
        {"a special counts more than attack", 3, {{Earth, 10}, {Water, 90, 99}, {Water, 80, 1, Member::Ready}}, 2},
    };
    Own(0, Fire);
    PutIntoTeam({0});
    for (const Decision& decision : decisions) {
        SCOPED_TRACE(decision.rule);
        std::vector<ElementType> elements;
        for (const Member& member : decision.members) elements.push_back(member.element);
        // Everything from the previous row must go. An old round would stay the first one and be
        // loaded again, and Initialise does nothing while Initialised is still set.
        battle->BattleData->Rounds.clear();
        battle->BattleData->ai_tagging_level = decision.level;
        theirs->ClearTeam();
        theirs->TearDown();
        theirs->Initialised = false;
        Face(elements);
        // The values are set after Face, because loading gives the creatures their own health and
        // attack.
        for (size_t i = 0; i < elements.size(); ++i) {
            CombatantBase& member = *theirs->Combatants[i];
            const Member& wanted = decision.members[i];
            SetValues(&member, wanted.health, wanted.attack);
            member.IsFeared = wanted.state == Member::Feared;
            member.IsStunned = wanted.state == Member::Stunned;
            member.SpecialRequired = 10;
            member.SetCurrentSpecial(wanted.state == Member::Ready ? 10 : 0);
        }
        EXPECT_EQ(Decide(theirs), decision.front);
    }
    // Healthy members are still waiting from the last row, so the frightened creature would be
    // replaced if tagging were enabled.
    theirs->DisableTagging();
    theirs->CurrentCombatant->IsFeared = true;
    const int front = Front(theirs);
    theirs->Start(theirs->MakeTagDecision());
    engine::Loop::RunFrames(5);
    EXPECT_EQ(Front(theirs), front);
}

TEST_F(TagTeamTest, AutoPlaySwitchesForThePlayer) {
    Own(0, Earth);  // takes extra damage from fire
    Own(1, Water);
    Own(2, Fire);
    PutIntoTeam({0, 1, 2});
    Face({Fire});
    // Brings the wanted creature onto the field, gives all three their health, and returns who is
    // there after the decision. The switch comes before the new values, because a creature with
    // health 0 couldn't be called in.
    const auto decide = [&](int front, std::array<int, 3> health, bool is_ready = false) {
        for (int i = 0; i < 3; ++i) {
            CombatantBase* member = ours->Combatants[size_t(i)];
            if (i == front && member != ours->CurrentCombatant) {
                ours->EnableTagging(false);
                ours->TagMember(i, false);
                EXPECT_TRUE(RunUntil([&] { return Front(ours) == i && !ours->TagInProgress; }));
            }
        }
        for (size_t i = 0; i < 3; ++i) {
            SetValues(ours->Combatants[i], health[i], 10);
            ours->Combatants[i]->SpecialRequired = 10;
            ours->Combatants[i]->SetCurrentSpecial(is_ready ? 10 : 0);
        }
        return Decide(ours);
    };
    EXPECT_EQ(decide(2, {100, 100, 100}), 2);        // healthy, and at no disadvantage
    // The limit is a quarter of the full health: 26 of 100 is enough to stay, and 25 is not.
    EXPECT_EQ(decide(2, {100, 100, 26}), 2);         // still healthy enough
    EXPECT_EQ(decide(2, {100, 100, 25}), 1);         // the one with the best element takes over
    EXPECT_EQ(decide(0, {100, 100, 100}), 1);        // at a disadvantage
    EXPECT_EQ(decide(0, {100, 100, 100}, true), 0);  // a creature with a charged special uses that first
    // Water would be the best choice, but it lacks one point of health. So the fire creature takes
    // over, which is at no disadvantage.
    EXPECT_EQ(decide(0, {100, 99, 100}), 2);         // only members with full health take over
    EXPECT_EQ(decide(0, {10, 99, 99}), 0);           // no other member has full health
    // Full health isn't required here, so 9 of 100 is enough for the last one standing.
    EXPECT_EQ(decide(0, {0, 0, 9}), 2);              // a fallen creature is replaced by any that stands
}

TEST_F(TagTeamTest, EnemiesAreFilteredByElement) {
    Own(0, Fire);
    PutIntoTeam({0});
    Face({Water, Earth, Light});
    TagTeam::Members all;
    // The filters take a list of plain pointers and return the matching ones, so the results can
    // be compared with places in this list: 0 is water, 1 is earth, 2 is light.
    for (const auto& member : theirs->Combatants) all.push_back(static_cast<TagTeamCombatant*>(member.Get()));
    EXPECT_EQ(theirs->GetCombatantsByStrongerElement(all), TagTeam::Members{all[0]});
    EXPECT_EQ(theirs->GetCombatantsByNeutralElement(all), TagTeam::Members{all[2]});
    EXPECT_EQ(theirs->GetCombatantsByWeakerElement(all), TagTeam::Members{all[0]});
}

TEST_F(TagTeamTest, EstimatesTheDamageOfASpecial) {
    Own(0, Earth);
    PutIntoTeam({0});
    Face({Water});  // in the story, the estimate uses the factor of the reverse attack, water on earth: one half
    // The current health and the maximum differ, so the results show which of them is used.
    SetValues(theirs->CurrentCombatant, 70, 1, 200);
    CombatantBase* combatant = ours->CurrentCombatant;
    combatant->Attack = 40;
    const auto modifier = [](const char* type, ModifierValueType value_type, float value) {
        return CombatModifierInstanceData{.Type = type, .ValueType = value_type, .Levels = {{.Value = value}}};
    };
    const auto hit = modifier("Damage", ModifierValueType::Number, 101);
    const auto part = modifier("Damage", ModifierValueType::Percentage, 50);
    const auto pure = modifier("PureDamage", ModifierValueType::Number, 0);
    const auto strong = modifier("AttackBasedDamage", ModifierValueType::Percentage, 200);
    const auto keeper = modifier("ProtagonistDamage", ModifierValueType::Number, 1);
    const auto damage = [&](const std::vector<CombatModifierInstanceData>& modifiers) {
        // The modifiers of the special are replaced in the shared table, so each call measures
        // just the given list.
        CombatEffectsDataTable::Instance()->CombatEffects[combatant->MonsterData->SpecialCombatEffect].Modifiers =
            modifiers;
        return ours->GetSpecialDamage(combatant);
    };
    // Half of 101 is 50.5, and the fraction is dropped.
    EXPECT_EQ(damage({hit}), 50);
    // The percentage refers to the maximum: 50 percent of 200 is 100, and the element halves that.
    // With the current health of 70, it would be far less.
    EXPECT_EQ(damage({part}), 50);
    EXPECT_EQ(damage({hit, pure}), 51);
    // The order of the modifiers must not matter, so this gives the same as the line before.
    EXPECT_EQ(damage({pure, hit}), 51);
    // 200 percent of the attack of 40 is 80, and the element halves it to 40. The enemy has 70
    // health left, so it would survive.
    EXPECT_EQ(damage({strong}), 40);
    EXPECT_FALSE(ours->CanKillOpponent(combatant));
    EXPECT_EQ(damage({hit, keeper}), 200);
    EXPECT_TRUE(ours->CanKillOpponent(combatant));
    // The effectiveness compares the damage with the health that is left. It is 0 if the damage is
    // exactly enough, and above 0 if some is wasted, here about 1.86.
    EXPECT_FLOAT_EQ(ours->GetSpecialEffectiveness(combatant), 200 / 70.0f - 1);
    combatant->MonsterData->SpecialCombatEffect = EffectType::Invalid;
    EXPECT_EQ(ours->GetSpecialDamage(combatant), 0);
}

}  // namespace game
