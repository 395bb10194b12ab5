#pragma once
// Applies effects to their recipients, and makes lasting modifiers act whenever their phase comes, such as the start of
// a turn. All effects of CombatEffectsDataTable go through here.
//
//   CombatEffectResolver::Instance()->AddCombatEffect(EffectType::Stun, 0, 1, -1);

#include <array>
#include <optional>
#include <span>
#include <unordered_map>
#include <vector>

#include "combat/effects/combat_modifier_stack.h"
#include "core/base/singleton.h"

namespace game {

class CombatantBase;

class CombatEffectResolver final : public MonoSingleton<CombatEffectResolver> {
public:
    // When this returns, modifiers without a duration have acted. Types that aren't in the table do nothing.
    // `maxModifiers`: applies only the first modifiers of the effect, up to this number; -1: all.
    void AddCombatEffect(EffectType effectType, int effectLevel, float valueModifier, int maxModifiers);
    void AddCombatEffect(const CombatEffectData& effectData, int effectLevel, float valueModifier, int maxModifiers);

    // Returns the team that effects come from: "self", "team" and "opponent" are seen from there. It is the team whose
    // turn it is, unless an EffectsOf exists. A team creates one while it adds its starting effects for a battle or a
    // round:
    //
    //   const CombatEffectResolver::EffectsOf ours(this);
    //
    // Starting effects that act on all enemies for the whole battle also reach enemies that join later. Creating an
    // EffectsOf ends the lasting starting effects that the same team added before.
    static TeamBase* ActiveTeam();
    static CombatantBase* ActiveCombatant();  // ActiveTeam()'s creature on the field, or the one whose runes are added
    class EffectsOf {
    public:
        explicit EffectsOf(TeamBase* team);
        ~EffectsOf();
        EffectsOf(const EffectsOf&) = delete;
        EffectsOf& operator=(const EffectsOf&) = delete;
        void ComeFrom(CombatantBase* member);  // "self" is this member in the effects that are added next

    private:
        engine::Ref<TeamBase> previous_team_;
    };
    static bool IsAddingStartEffects() { return bool(adding_team_); }
    // Applies starting effects that act on all enemies for the whole battle to creatures that have just joined. Without
    // this call, these effects would reach them only when their first turn begins.
    void ReachNewcomers(std::span<const engine::Ref<CombatantBase>> newcomers);

    // Makes the recipient's lasting modifiers of this phase act.
    void ExecuteLifetimePhaseReapplication(IComModifierRecipientBase* recipient, ModifierLifetimePhase phase);
    void ExecuteLifetimePhaseReapplication(std::span<const engine::Ref<CombatantBase>> recipients,
                                           ModifierLifetimePhase phase);
    // Returns the recipient's lasting modifiers whose lifetime isn't over, active or not.
    std::vector<ICombatModifierBase*> GetAllCurrentLifetimeModifiers(const IComModifierRecipientBase* recipient) const;
    // Like GetAllCurrentLifetimeModifiers(). In the turn of the creature's team, also returns those that end with this
    // turn.
    std::vector<ICombatModifierBase*> GetActiveModifiers(const CombatantBase& combatant) const;
    // ModifierLifetimePhase::Invalid means all phases.
    void ClearLifetimeModifiers(IComModifierRecipientBase* recipient, ModifierLifetimePhase phase,
                                bool includePersistent, bool removeModifierEffects);
    void ClearLifetimeModifiers(std::span<const engine::Ref<CombatantBase>> recipients, ModifierLifetimePhase phase,
                                bool includePersistent, bool removeModifierEffects);

    void RegisterCombatModifierRecipient(ModifierScope scope, IComModifierRecipientBase* recipient);
    // Also drops all lasting modifiers of the recipient.
    void UnregisterCombatModifierRecipient(ModifierScope scope, IComModifierRecipientBase* recipient);

    DESCRIBE(CombatEffectResolver)

private:
    using Stack = std::shared_ptr<CombatModifierStackBase>;
    using StacksByPhase = engine::OrderedMap<ModifierLifetimePhase, engine::OrderedMap<ModifierType, Stack>>;

    struct Standing {  // an effect on all enemies for the whole battle, kept for those that join later
        CombatModifierInstanceData record;
        int level;
        float value_modifier;
        engine::Ref<TeamBase> team;
        std::vector<engine::Life> reached;
    };

    // Returns false if the recipient doesn't accept the modifier.
    bool AddModifier(IComModifierRecipientBase& recipient, const CombatModifierInstanceData& record, int level,
                     float valueModifier);
    void ReachNewcomer(IComModifierRecipientBase& recipient);
    void EndStartEffects(const TeamBase* team);
    void AddModifierToLifetimeStack(IComModifierRecipientBase& recipient,
                                    std::shared_ptr<ICombatModifierBase> modifier);
    // Returns a copy, because a modifier may add new ones while it acts. Without a phase: the stacks of all phases.
    std::vector<Stack> StacksOf(const IComModifierRecipientBase* recipient,
                                std::optional<ModifierLifetimePhase> phase) const;

    static inline engine::Ref<TeamBase> adding_team_;
    static inline engine::Ref<CombatantBase> adding_member_;
    std::array<std::vector<engine::Ref<IComModifierRecipientBase>>, size_t(ModifierScope::DropCollection) + 1>
        ModifierRecipients;
    std::unordered_map<uint64_t, StacksByPhase> RecipientModifierLifetimeStacks;  // by the id of the recipient's Life
    std::vector<Standing> standing_;
    // Lasting modifiers among the starting effects of the teams.
    std::vector<std::weak_ptr<ICombatModifierBase>> start_modifiers_;
};

}  // namespace game
