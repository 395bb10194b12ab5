/*
 * Builds a small fight for testing combat effects, with two teams facing each other and no battle
 * running by itself. The team, flow and battle classes fill in their abstract bases with empty
 * bodies, so turns pass only when a test asks for them. The Sparring constructor fills the
 * modifier table if needed, creates both teams and links them. After that,
 * CheckApplicationConditions decides from the active team and the creature on the field whom a
 * modifier reaches.
 */
#include "combat/effects/sparring.h"

namespace game {
namespace {

// Its routines finish as soon as they are started, and it never decides to use a special. Members
// and the current combatant therefore stay as MakeTeam set them, unless a test changes them.
class SparringTeam final : public TeamBase {
public:
    engine::Routine Initialise() override { co_return; }
    engine::Routine PopulateTeam() override { co_return; }
    engine::Routine PopulateTeamAtRound(int) override { co_return; }
    engine::Routine PreparationCoroutine() override { co_return; }
    engine::Routine AttackCoroutine() override { co_return; }
    engine::Routine AddTeamMember(std::shared_ptr<MonsterData>, int, bool) override { co_return; }
    void ClearTeam() override {}
    void RemoveTeamMember(CombatantBase*) override {}
    void SetFirstCombatant() override {}
    void AnchorTeamMembers(std::vector<engine::Ref<CombatantBase>>) override {}
    void EnableTagging(bool) override {}
    void DisableTagging() override {}
    void AssignTagTabToCombatant(CombatTagTab*, CombatantBase*) override {}
    engine::Routine MakeTagDecision() override { co_return; }
    bool MakeSpecialDecision(CombatantBase*) override { return false; }

    DESCRIBE(SparringTeam, base(TeamBase))
};

// Running the sequence does nothing. The flow serves to hold the two teams and their order.
class SparringFlow final : public CombatFlowBase {
public:
    engine::Routine Initialise() override { co_return; }
    void RunBattleSequence() override {}
    engine::Routine RunBattleSequenceCoroutine() override { co_return; }

    DESCRIBE(SparringFlow, base(CombatFlowBase))

protected:
    void RegisterLeftTeamInternal(TeamBase*) override {}
    void RegisterRightTeamInternal(TeamBase*) override {}
};

// Both anchors are null, so nothing in a sparring fight may depend on a place on the screen.
class SparringBattle final : public CombatSystemBase {
public:
    void BeginCombatSequence(IGameController*) override {}
    void HandleCollectionReward(const RewardData&) override {}
    engine::Object* GetLeftAnchor() const override { return nullptr; }
    engine::Object* GetRightAnchor() const override { return nullptr; }

    DESCRIBE(SparringBattle, base(CombatSystemBase))
};

template <class T>
T* Make(const char* name) {
    return engine::Object::Create(name)->Add<T>();
}

// Fills the caller's members with new creatures and returns the team that lists them. The same
// pointers stand in both places, so a test can change a creature through friends or enemies and
// the team sees it.
TeamBase* MakeTeam(CombatOrientation side, Sparring::Team& members) {
    TeamBase* team = Make<SparringTeam>("Team");
    team->Orientation = side;
    // The reference to the pointer matters: with a plain copy, the new creatures would never reach
    // the caller's array.
    for (SparringPartner*& member : members) {
        member = Make<SparringPartner>("Creature");
        // Every creature gets data and a record of its own, so putting a rune on one of them
        // leaves the others without it.
        member->MonsterData = std::make_shared<MonsterData>();
        member->MonsterData->InitData = std::make_shared<MonsterInitData>();
        member->MonsterData->Health = 1000;
        member->Attack = 100;
        member->SpecialRequired = 40;
        member->Accuracy = 100;
        member->Team = team;
        team->Combatants.push_back(member);
    }
    // The first member is the one on the field, and the rest count as offscreen.
    team->CurrentCombatant = members[0];
    return team;
}

// Large matches and cascades can strengthen Heal and OrbAttack. Of several Damage modifiers all act.
constexpr const char* kModifiers = R"({"DataList":[
    {"PID":1,"TypeName":"Attack","PhaseName":"TurnStart"},
    {"PID":2,"TypeName":"Damage","PhaseName":"TurnEnd","StackTypeName":"All"},
    {"PID":3,"TypeName":"PureDamage"}, {"PID":4,"TypeName":"AttackBasedDamage"},
    {"PID":5,"TypeName":"Heal","AllowRuntimeValueModification":true}, {"PID":6,"TypeName":"MaxHealth"},
    {"PID":7,"TypeName":"Shield"}, {"PID":8,"TypeName":"SpecialMeter"},
    {"PID":9,"TypeName":"Stun","PhaseName":"TurnStart","InstantApplicationFX":"fx_table"},
    {"PID":10,"TypeName":"Confuse","PhaseName":"TurnStart"}, {"PID":11,"TypeName":"Fear","PhaseName":"TurnStart"},
    {"PID":12,"TypeName":"OrbAttack","AllowRuntimeValueModification":true}, {"PID":13,"TypeName":"Accuracy"},
    {"PID":14,"TypeName":"Ability"}, {"PID":15,"TypeName":"Cleanse"}, {"PID":16,"TypeName":"ProtagonistDamage"},
    {"PID":17,"TypeName":"OnHitEffect","PhaseName":"OnHit"},
    {"PID":18,"TypeName":"FireBlockBoost","PhaseName":"CollectionProcess"},
    {"PID":19,"TypeName":"WaterBlockChance","PhaseName":"CollectionSpawn"}
]})";

}  // namespace

// Scopes are seen from the active team, not from this creature's own. While the friends are
// active, the second enemy is reached by OpposingTeam and OffscreenOpponents, but not by Opponent,
// which needs the creature on the field. Scopes without a case here, such as DropCollection, reach
// no creature.
bool SparringPartner::CheckApplicationConditions(ModifierScope scope) {
    const TeamBase* team = CombatEffectResolver::ActiveTeam();
    const bool ours = Team == team, on_field = Team->CurrentCombatant == this;
    switch (scope) {
        case ModifierScope::Self:
            return ours && on_field;
        case ModifierScope::Team:
            return ours;
        case ModifierScope::OffscreenTeam:
            return ours && !on_field;
        case ModifierScope::Opponent:
            return !ours && on_field;
        case ModifierScope::OpposingTeam:
            return !ours;
        case ModifierScope::OffscreenOpponents:
            return !ours && !on_field;
        default:
            return false;
    }
}

Sparring::Sparring() {
    // The table is a shared instance that can outlast one fight, so it is filled only when nothing
    // has loaded it yet.
    if (!CombatModifiersDataTable::Instance()->IsLoaded) CombatModifiersDataTable::Instance()->Fill(kModifiers);
    auto* battle = Make<SparringBattle>("Battle");
    // The flow sits on the same object as the battle, and both the battle and this fight point to
    // it.
    battle->CombatFlow = flow = battle->GetObject()->Add<SparringFlow>();
    flow->LeftTeam = MakeTeam(CombatOrientation::Left, friends);
    flow->RightTeam = MakeTeam(CombatOrientation::Right, enemies);
    flow->TeamOrder = {flow->LeftTeam, flow->RightTeam};
    // Each link goes one way, so teams and front creatures are set in both directions.
    flow->LeftTeam->SetOpposingTeam(flow->RightTeam);
    flow->RightTeam->SetOpposingTeam(flow->LeftTeam);
    friends[0]->SetOpponent(enemies[0]);
    enemies[0]->SetOpponent(friends[0]);
    CombatSystemBase::Instance();
}

// Takes the entries without the surrounding list, separated by commas if there are several, and
// wraps them into a complete document. Finish follows each addition, so callers need not call it
// themselves.
void Sparring::Effects(std::string_view json) {
    CombatEffectsDataTable::Instance()->Add(R"({"Effects":[)" + std::string(json) + "]}");
    CombatEffectsDataTable::Instance()->Finish();
}

}  // namespace game
