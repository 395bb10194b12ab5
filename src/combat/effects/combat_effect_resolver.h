#pragma once
// The one way by which an effect reaches whom it is for, and by which lasting modifiers act again.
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
    // When it returns, all that acts at once has acted. An effect without a record does nothing. `maxModifiers`: only
    // the first ones; -1: all.
    void AddCombatEffect(EffectType effectType, int effectLevel, float valueModifier, int maxModifiers);
    void AddCombatEffect(const CombatEffectData& effectData, int effectLevel, float valueModifier, int maxModifiers);

    // From whom effects come, so who "self", "team" and "opponent" are: the team whose turn it is. A team that adds
    // those with which it starts a battle, or a round, says so as long as it does:
    //
    //   const CombatEffectResolver::EffectsOf ours(this);
    //
    // What they do to the opposing team for the whole battle also reaches enemies who join later. Those that it brought
    // to an earlier round end with that.
    static TeamBase* ActiveTeam();
    static CombatantBase* ActiveCombatant();  // its creature on the field, or whose rune is being added
    class EffectsOf {
    public:
        explicit EffectsOf(TeamBase* team);
        ~EffectsOf();
        EffectsOf(const EffectsOf&) = delete;
        EffectsOf& operator=(const EffectsOf&) = delete;
        void ComeFrom(CombatantBase* member);  // the next ones: "self" is this one

    private:
        engine::Ref<TeamBase> before_;
    };
    static bool IsTeamSettingOut() { return bool(adding_); }  // these are being added
    // Enemies who have joined get at once what lasts for the whole battle, else in their first turn.
    void ReachNewcomers(std::span<const engine::Ref<CombatantBase>> newcomers);

    void ExecuteLifetimePhaseReapplication(IComModifierRecipientBase* recipient, ModifierLifetimePhase phase);
    void ExecuteLifetimePhaseReapplication(std::span<const engine::Ref<CombatantBase>> recipients,
                                           ModifierLifetimePhase phase);
    // The lasting ones, active or not.
    std::vector<ICombatModifierBase*> GetAllCurrentLifetimeModifiers(const IComModifierRecipientBase* recipient) const;
    // These, and in its own turn also those that end with it.
    std::vector<ICombatModifierBase*> GetModifiersAtWork(const CombatantBase& combatant) const;
    // Invalid stands for all phases.
    void ClearLifetimeModifiers(IComModifierRecipientBase* recipient, ModifierLifetimePhase phase,
                                bool includePersistent, bool removeModifierEffects);
    void ClearLifetimeModifiers(std::span<const engine::Ref<CombatantBase>> recipients, ModifierLifetimePhase phase,
                                bool includePersistent, bool removeModifierEffects);

    void RegisterCombatModifierRecipient(ModifierScope scope, IComModifierRecipientBase* recipient);
    // Its lasting modifiers end with that.
    void UnregisterCombatModifierRecipient(ModifierScope scope, IComModifierRecipientBase* recipient);

    DESCRIBE(CombatEffectResolver)

private:
    using Stack = std::shared_ptr<CombatModifierStackBase>;
    using StacksByPhase = engine::OrderedMap<ModifierLifetimePhase, engine::OrderedMap<ModifierType, Stack>>;

    struct Standing {  // for enemies who join later
        CombatModifierInstanceData record;
        int level;
        float value_modifier;
        engine::Ref<TeamBase> team;
        std::vector<engine::Life> reached;
    };

    // False when the recipient doesn't take it.
    bool AddModifier(IComModifierRecipientBase& recipient, const CombatModifierInstanceData& record, int level,
                     float valueModifier);
    void ReachNewcomer(IComModifierRecipientBase& recipient);
    void EndBroughtBy(const TeamBase* team);
    void AddModifierToLifetimeStack(IComModifierRecipientBase& recipient,
                                    std::shared_ptr<ICombatModifierBase> modifier);
    // Copies, since a modifier that acts can bring new ones. Without a phase: of all.
    std::vector<Stack> StacksOf(const IComModifierRecipientBase* recipient,
                                std::optional<ModifierLifetimePhase> phase) const;

    static inline engine::Ref<TeamBase> adding_;
    static inline engine::Ref<CombatantBase> adding_for_;
    std::array<std::vector<engine::Ref<IComModifierRecipientBase>>, size_t(ModifierScope::DropCollection) + 1>
        ModifierRecipients;
    std::unordered_map<uint64_t, StacksByPhase> RecipientModifierLifetimeStacks;  // by the recipient's life
    std::vector<Standing> standing_;
    std::vector<std::weak_ptr<ICombatModifierBase>> brought_along_;  // lasting ones, with which a team began its round
};

}  // namespace game
