#pragma once
// A team in a battle: one member fights, while the others wait behind their tabs and can take over.

#include <functional>

#include "combat/team/tag_team_combatant.h"
#include "combat/team/team_base.h"
#include "engine/audio/audio.h"
#include "engine/ui/rect_transform.h"

namespace game {

class TagTeam : public TeamBase {
public:
    struct TeamTagEventArgs {
        TeamBase* TaggingTeam = nullptr;
        CombatantBase* Combatant = nullptr;  // the member that was called in; the switch may have been refused
        bool FriendlingTag = false;
    };
    engine::Event<TagTeam*, const TeamTagEventArgs&> TeamTaggedEvent;

    // Stays true after a refused switch until tagging is enabled again, unless the creature on the field has fallen.
    bool TagInProgress = false;
    std::vector<engine::Ref<CombatantBase>> RoundCombatants;  // all members loaded since the last TearDown
    engine::Ref<CombatTagTab> PrimaryTagTab;                  // tab of the creature on the field; may be null
    engine::Ref<CombatTagTab> TagTabBottomPrefab;             // for waiting members; placed by the next three fields
    engine::Ref<engine::Object> TagTabsBottomAnchor;
    engine::Ref<engine::RectTransform> UICanvasTransform;  // the tabs of waiting members share half of its width
    float TagTabBottomSpacing = 20;

    TagTeam* OpposingTeam() const { return dynamic_cast<TagTeam*>(TeamBase::OpposingTeam()); }
    void SetOpposingTeam(TeamBase* team) override;
    void OpposingTeamTagOccured(TagTeam* sender, const TeamTagEventArgs& e);

    engine::Routine Initialise() override;
    engine::Routine PreparationCoroutine() override;
    engine::Routine AttackCoroutine() override;
    engine::Routine AddTeamMember(std::shared_ptr<MonsterData> MonsterData, int RoundIndex, bool PlayerTeam) override;
    engine::Async<> AddTeamMemberAsync(std::shared_ptr<MonsterData> monsterData, int roundIndex, bool playerTeam);
    void LoadNextRoundCombatants(int RoundIndex);  // makes the loaded members the team of this round
    void ClearTeam() override;
    void RemoveTeamMember(CombatantBase* Combatant) override;
    void SetFirstCombatant() override;
    void AnchorTeamMembers(std::vector<engine::Ref<CombatantBase>> CombatantsToAnchor) override;
    void EnableTagging(bool playTransitionInAnimation) override;
    void DisableTagging() override;
    void AssignTagTabToCombatant(CombatTagTab* tagTabBottom, CombatantBase* combatant) override;

    // Creates a creature, with its model if the battle has graphics, but doesn't add it to the team. Null if
    // `monsterData` is null, or if the battle was left meanwhile.
    engine::Async<engine::Ref<TagTeamCombatant>> GenerateTeamMemberAsync(std::shared_ptr<MonsterData> monsterData);
    engine::Routine GenerateTeamMember(std::shared_ptr<MonsterData> monsterData,
                                       std::function<void(TagTeamCombatant*)> callback);
    void AnchorCombatant(TagTeamCombatant* combatant);

    // ---- Tagging: tagging.cpp ----
    void CreateTagTabs();
    void TagMember(int combatantIndex, bool friendlingTag);
    void TagMember(CombatantBase* combatant, bool friendlingTag);
    virtual engine::Routine TagTeamMember(CombatantBase* combatant, bool friendlingTag);
    virtual engine::Routine SwitchTeamMemberCoroutine(CombatantBase* taggingInCombatant, bool friendlingTag);

    // ---- AI decisions: tag_decisions.cpp ----
    using Members = std::vector<TagTeamCombatant*>;
    // Whether an attack by the second element on the first does more damage than usual, the usual amount, or less.
    static bool IsElementStronger(ElementType checkAgainst, ElementType toCheck);
    static bool IsElementNeutral(ElementType checkAgainst, ElementType toCheck);
    static bool IsElementWeaker(ElementType checkAgainst, ElementType toCheck);
    Members GetCombatantsWithGreaterHealth(float percentageOfHealthThreshold) const;  // highest health first
    Members GetCombatantsWithFullHealth() const;
    // Returns those whose element is best against the opponent, or all if every one is weak.
    Members FilterCombatantsOnElementType(const Members& potentialCombatants) const;
    engine::Routine TaggingLevelZeroAI();
    engine::Routine TaggingLevelOneAI();
    engine::Routine TaggingLevelTwoAI();
    engine::Routine TaggingLevelThreeAI();
    float GetSpecialEffectiveness(CombatantBase* combatantToCheck);
    bool CanKillOpponent(CombatantBase* combatantToCheck);
    bool IsSwitching() const override { return switching_; }
    CombatantBase* NextInFront() const override { return switching_ && coming_ ? coming_ : CurrentCombatant; }
    engine::Routine MakeTagDecision() override;
    bool MakeSpecialDecision(CombatantBase* combatantToCheck) override;
    virtual float GetSpecialDamage(CombatantBase* combatantToCheck);

    // ---- During a battle: tag_team.cpp ----
    virtual void AddInitialCombatEffects() = 0;
    virtual void TeamMemberDied(CombatantBase* Combatant);
    virtual void HandleCombatantHit(CombatantBase* Combatant, int HitAmount, ElementType damageType) {}
    void ExitAllCombatants();
    void EnterCurrentCombant();
    void TearDown();
    int GetActiveCombatantCount() const;  // members that still stand, or are only just falling
    void KillAll();

    engine::SoundSource TeamAudioSource;
    void PlayCombatSound(std::shared_ptr<engine::SoundClip> sound);
    void MuteAllSounds(bool Mute);

    DESCRIBE(TagTeam, base(TeamBase), optional(PrimaryTagTab))

protected:
    void Welcome();  // sets InCurrentTeam for the members of this round, and listens to hits on them
    // Adds the starting effects of the leader, the friendling and the runes.
    void AddAbilities(EffectType of_friendling = EffectType::Invalid);
    void SortMembers(const std::function<int(const MonsterData&)>& place);
    static Members WithElement(const Members& members, const std::function<bool(ElementType)>& fits);
    static Members BestAgainst(ElementType opposing, const Members& members);  // empty if all are weaker
    // The element factor that EstimateSpecial applies: that of attacks on `own`, but in the arena, of attacks by it.
    virtual float SpecialFactor(ElementType own, ElementType opposing) const { return ElementFactor(own, opposing); }
    float EstimateSpecial(EffectType special, const CombatantBase& combatant, bool protagonist_kills) const;
    ElementType OpposingElement() const;

private:
    void Admit(TagTeamCombatant* member, const std::shared_ptr<MonsterData>& monster, int round, bool is_players);
    bool IsHealthy() const;
    engine::Routine TagForHealth(bool by_attack);
    void MarkAdvantages();

    bool switching_ = false;
    engine::Ref<CombatantBase> coming_;  // the member that is taking over, or the last one that did
};

}  // namespace game
