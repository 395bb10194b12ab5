#pragma once
// A team of the story: one of its members fights, the others wait behind their tabs and can take over.

#include <functional>

#include "combat/team/tag_team_combatant.h"
#include "combat/team/team_base.h"
#include "engine/ui/rect_transform.h"

namespace game {

class TagTeam : public TeamBase {
public:
    struct TeamTagEventArgs {
        TeamBase* TaggingTeam = nullptr;
        CombatantBase* Combatant = nullptr;  // who was asked to come in
        bool FriendlingTag = false;
    };
    engine::Event<TagTeam*, const TeamTagEventArgs&> TeamTaggedEvent;

    bool TagInProgress = false;
    std::vector<engine::Ref<CombatantBase>> RoundCombatants;  // everybody since the last TearDown
    engine::Ref<CombatTagTab> PrimaryTagTab;                  // of the one on the field; may be missing
    engine::Ref<CombatTagTab> TagTabBottomPrefab;             // for those who wait, as the next three
    engine::Ref<engine::Object> TagTabsBottomAnchor;
    engine::Ref<engine::RectTransform> UICanvasTransform;  // half of its width is theirs
    float TagTabBottomSpacing = 20;

    TagTeam* OpposingTeam() const { return dynamic_cast<TagTeam*>(TeamBase::OpposingTeam()); }
    void SetOpposingTeam(TeamBase* team) override;
    void OpposingTeamTagOccured(TagTeam* sender, const TeamTagEventArgs& e);

    engine::Routine Initialise() override;
    engine::Routine PreparationCoroutine() override;
    engine::Routine AttackCoroutine() override;
    engine::Routine AddTeamMember(std::shared_ptr<MonsterData> MonsterData, int RoundIndex, bool PlayerTeam) override;
    void ClearTeam() override;
    void RemoveTeamMember(CombatantBase* Combatant) override;
    void SetFirstCombatant() override;
    void AnchorTeamMembers(std::vector<engine::Ref<CombatantBase>> CombatantsToAnchor) override;
    void EnableTagging(bool playTransitionInAnimation) override;
    void DisableTagging() override;
    void AssignTagTabToCombatant(CombatTagTab* tagTabBottom, CombatantBase* combatant) override;

    // ---- Tagging ----
    void CreateTagTabs();
    void TagMember(int combatantIndex, bool friendlingTag);
    void TagMember(CombatantBase* combatant, bool friendlingTag);
    virtual engine::Routine TagTeamMember(CombatantBase* combatant, bool friendlingTag);
    virtual engine::Routine SwitchTeamMemberCoroutine(CombatantBase* taggingInCombatant, bool friendlingTag);

    // ---- Decisions that the game takes for it: tag_decisions.cpp ----
    using Members = std::vector<TagTeamCombatant*>;
    Members GetCombatantsWithGreaterHealth(float percentageOfHealthThreshold) const;  // the healthiest first
    Members GetCombatantsWithFullHealth() const;
    Members FilterCombatantsOnElementType(const Members& potentialCombatants) const;  // the best against the opponent
    engine::Routine TaggingLevelZeroAI();
    engine::Routine TaggingLevelOneAI();
    engine::Routine TaggingLevelTwoAI();
    engine::Routine TaggingLevelThreeAI();
    float GetSpecialEffectiveness(CombatantBase* combatantToCheck);
    bool CanKillOpponent(CombatantBase* combatantToCheck);
    virtual engine::Routine MakeTagDecision();
    virtual bool MakeSpecialDecision(CombatantBase* combatantToCheck);
    virtual float GetSpecialDamage(CombatantBase* combatantToCheck);

    virtual void AddInitialCombatEffects() = 0;
    virtual void TeamMemberDied(CombatantBase* Combatant) {}
    void ExitAllCombatants();
    void EnterCurrentCombant();
    void TearDown();
    int GetActiveCombatantCount() const;
    void KillAll();

    DESCRIBE(TagTeam, base(TeamBase), fields(PrimaryTagTab))

protected:
    void SortMembers(const std::function<int(const MonsterData&)>& place);
    float EstimateSpecial(EffectType special, const CombatantBase& combatant, bool protagonist_kills) const;
    ElementType OpposingElement() const;

private:
    engine::Routine TagForHealth(float threshold, bool by_attack);
    void MarkAdvantages();
};

}  // namespace game
