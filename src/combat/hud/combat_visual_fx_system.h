#pragma once
// The large effects of a battle, and what each creature's model is called and sounds like. A battle without pictures
// has none of these: ask CombatVisualFXSystem::IsNull() first.

#include <functional>
#include <string>
#include <vector>

#include "combat/physical_material_type.h"
#include "combat/vocabulary.h"
#include "core/base/singleton.h"
#include "data/vocabulary.h"
#include "engine/anim/skeleton.h"
#include "ui/sound_event.h"

namespace game {

class AudioObject;

class CombatVisualFXSystem final : public MonoSingleton<CombatVisualFXSystem> {
public:
    engine::Routine LoadBattleEffectAsync(std::string effectName, CombatOrientation orientation);
    void LoadBattleEffectAsyncFireAndForget(std::string effectName, CombatOrientation orientation);
    engine::Skeleton* GetEffectSkeletonAnimation(const std::string& effectName, CombatOrientation orientation);
    void PlayBattleEffect(std::string combatEffectName, std::string animName, CombatOrientation orientation,
                          engine::Vec3 offset, float layer, bool loop, bool disableOnComplete);
    engine::Routine PlayBattleEffectCoroutine(std::string combatEffectName, std::string animName,
                                              CombatOrientation orientation, engine::Vec3 offset, float layer,
                                              bool disableOnComplete);
    void ShowBlackBars(ElementType element, const std::string& title);
    void HideBlackBars();
    void SetEffectVisibility(bool visible);

    DESCRIBE(CombatVisualFXSystem)
};

struct AnimationEventOverride {
    std::string EventToOverride, NewEventName;
    DESCRIBE(AnimationEventOverride, fields(EventToOverride, NewEventName))
};

class CombatAnimationData final : public engine::Component {
public:
    std::string IdleAnimation = "idle", AttackAnimation = "att_regular", CriticalAttackAnimation = "att_critical",
                SpecialAttackAnimation = "att_special", HitAnimation = "hit", GoingKOAnimation = "going_ko",
                KOAnimation = "ko", GoingVictoriousAnimation = "going_victorious", VictoriousAnimation = "victorious",
                EnterComabtAnimation = "going_onscreen", ExitComabtAnimation = "going_offscreen",
                WoundedAnimation = "wounded";
    engine::Vec2 IdleRenderBounds = {1, 1};
    std::vector<AnimationEventOverride> EventOverrides;

    DESCRIBE(CombatAnimationData, base(Component),
             fields(IdleAnimation, AttackAnimation, CriticalAttackAnimation, SpecialAttackAnimation, HitAnimation,
                    GoingKOAnimation, KOAnimation, GoingVictoriousAnimation, VictoriousAnimation, EnterComabtAnimation,
                    ExitComabtAnimation, WoundedAnimation, IdleRenderBounds, EventOverrides))
};

class CombatSoundData final : public engine::Component {
public:
    AudioObject *AttackRegular = nullptr, *AttackCritical = nullptr, *AttackSpecial = nullptr, *GoingKO = nullptr,
                *GoingVictorious = nullptr;  // of the audio table
    std::string SFXRoot;
    PhysicalMaterialType type = PhysicalMaterialType::Default;
    void Initialise();
    SoundEvent Hit() const;

    DESCRIBE(CombatSoundData, base(Component), fields(SFXRoot, type))
};

class PlusMonsterVFXController final : public engine::Component {
public:
    void EnablePlusMode(bool enabled);
    void EnablePlusParticles(bool enabled);
    DESCRIBE(PlusMonsterVFXController, base(Component))
};

}  // namespace game
