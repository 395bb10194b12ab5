/*
 * Adds to the shared tag team what a human player needs: a supporting friendling, a banner and a
 * question when a creature falls, and decisions for auto-play. SetFriendling has to come before
 * PopulateTeam, which reads the option and looks up the ability that AddInitialCombatEffects then
 * uses. The banner and the question object may be absent, so the code tests them before use.
 */
#pragma once
// The player's team in a battle. The arena has a derived class.

#include <optional>

#include "combat/team/friendling_option_data.h"
#include "combat/team/tag_team.h"

namespace game {

class KnockedOutBanner;

class PlayerTagTeam : public TagTeam {
public:
    std::optional<FriendlingOptionData> FriendlingData;
    // Stays Invalid unless PopulateTeam finds the friendling in the catalogue.
    EffectType FriendlingAbility = EffectType::Invalid;
    ElementType FriendlingElement = ElementType::None;
    engine::Ref<KnockedOutBanner> KOBanner;
    engine::Ref<engine::Object> FullScreenTagTabObject;  // asks who takes over from a fallen creature

    void SetFriendling(std::optional<FriendlingOptionData> friendlingOption) { FriendlingData = friendlingOption; }
    // Starts MakeTagDecision and returns without waiting for it.
    void ForceTagDecision();
    void AskForNext(bool asks);  // shows or hides the question who takes over
    void HandleCombatantHit(CombatantBase* Combatant, int HitAmount, ElementType damageType) override;

    engine::Routine PopulateTeam() override;
    engine::Routine PopulateTeamAtRound(int round) override;
    void EnableTagging(bool playTransitionInAnimation) override;
    void DisableTagging() override;
    void AssignTagTabToCombatant(CombatTagTab* tagTabBottom, CombatantBase* combatant) override;
    engine::Routine TagTeamMember(CombatantBase* combatant, bool friendlingTag) override;
    engine::Routine SwitchTeamMemberCoroutine(CombatantBase* taggingInCombatant, bool friendlingTag) override;
    engine::Routine MakeTagDecision() override;
    bool MakeSpecialDecision(CombatantBase* combatantToCheck) override;
    float GetSpecialDamage(CombatantBase* combatantToCheck) override;
    void AddInitialCombatEffects() override;
    void TeamMemberDied(CombatantBase* Combatant) override;

    DESCRIBE(PlayerTagTeam, base(TagTeam), optional(KOBanner, FullScreenTagTabObject))
};

}  // namespace game
