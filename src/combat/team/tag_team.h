#pragma once
// A team of the story: one of its members fights, the others wait behind their tabs and can take over.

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
        CombatantBase* Combatant = nullptr;  // who was asked to come in
        bool FriendlingTag = false;
    };
    engine::Event<TagTeam*, const TeamTagEventArgs&> TeamTaggedEvent;

    bool TagInProgress = false;                               // also after one that was refused, until the next turn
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
    engine::Async<> AddTeamMemberAsync(std::shared_ptr<MonsterData> monsterData, int roundIndex, bool playerTeam);
    void LoadNextRoundCombatants(int RoundIndex);  // those who have come for it take the field
    void ClearTeam() override;
    void RemoveTeamMember(CombatantBase* Combatant) override;
    void SetFirstCombatant() override;
    void AnchorTeamMembers(std::vector<engine::Ref<CombatantBase>> CombatantsToAnchor) override;
    void EnableTagging(bool playTransitionInAnimation) override;
    void DisableTagging() override;
    void AssignTagTabToCombatant(CombatTagTab* tagTabBottom, CombatantBase* combatant) override;

    // The creature with its picture, before it belongs to anybody. Null when there is none, or no team any more.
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

    // ---- Decisions that the game takes for it: tag_decisions.cpp ----
    using Members = std::vector<TagTeamCombatant*>;
    // How much a blow of the second element does to the first: more than usual, as usual, or less.
    static bool IsElementStronger(ElementType checkAgainst, ElementType toCheck);
    static bool IsElementNeutral(ElementType checkAgainst, ElementType toCheck);
    static bool IsElementWeaker(ElementType checkAgainst, ElementType toCheck);
    Members GetCombatantsWithGreaterHealth(float percentageOfHealthThreshold) const;  // the healthiest first
    Members GetCombatantsWithFullHealth() const;
    Members FilterCombatantsOnElementType(const Members& potentialCombatants) const;  // the best against the opponent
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

    virtual void AddInitialCombatEffects() = 0;
    virtual void TeamMemberDied(CombatantBase* Combatant);
    virtual void HandleCombatantHit(CombatantBase* Combatant, int HitAmount, ElementType damageType) {}
    void ExitAllCombatants();
    void EnterCurrentCombant();
    void TearDown();
    int GetActiveCombatantCount() const;  // who stands, or is only just falling
    void KillAll();

    engine::SoundSource TeamAudioSource;
    void PlayCombatSound(std::shared_ptr<engine::SoundClip> sound);
    void MuteAllSounds(bool Mute);

    DESCRIBE(TagTeam, base(TeamBase), fields(PrimaryTagTab))

protected:
    void Welcome();                                                     // who fights in this round
    void AddAbilities(EffectType of_friendling = EffectType::Invalid);  // the leader's, and what runes give
    void SortMembers(const std::function<int(const MonsterData&)>& place);
    static Members WithElement(const Members& members, const std::function<bool(ElementType)>& fits);
    static Members BestAgainst(ElementType opposing, const Members& members);  // nobody, if all are weaker
    // What a special is worth against them, for its estimate.
    virtual float SpecialFactor(ElementType own, ElementType opposing) const { return ElementFactor(own, opposing); }
    float EstimateSpecial(EffectType special, const CombatantBase& combatant, bool protagonist_kills) const;
    ElementType OpposingElement() const;

private:
    void Admit(TagTeamCombatant* member, const std::shared_ptr<MonsterData>& monster, int round, bool is_players);
    bool IsHealthy() const;
    engine::Routine TagForHealth(bool by_attack);
    void MarkAdvantages();

    bool switching_ = false;
    engine::Ref<CombatantBase> coming_;  // or the last who did
};

}  // namespace game
