#pragma once
// The large visual effects of a battle, and the animation names and sounds of creature models. A battle without
// graphics has none of these, so check CombatVisualFXSystem::IsNull() first.

#include <functional>
#include <string>
#include <vector>

#include "bodies/figure.h"
#include "content/types/combat_words.h"
#include "content/types/physical_material_type.h"
#include "content/types/vocabulary.h"
#include "core/base/singleton.h"
#include "engine/anim/particles.h"
#include "engine/anim/skeleton.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace game {

class AudioObject;
enum class SoundEvent;

// Each effect is a template: a skeleton, whose clips are played, with its lights and particles. If the template is in a
// bundle, both have the same name. The two sides of a battle share one copy of each effect.
class CombatVisualFXSystem final : public MonoSingleton<CombatVisualFXSystem> {
public:
    // ---- The dark bars with the name of a special ----
    engine::Ref<engine::Object> BlackBars;
    std::vector<engine::Color> ElementColors;  // in the order of ElementType; the last, for Inert, also for the Keeper
    engine::Color ProtagonistOutlineColor;
    std::vector<engine::Sprite> ElementIcons;  // in the same order as ElementColors
    engine::Ref<engine::Image> GlowTop, GlowBottom, FuzzyLinesTop, FuzzyLinesBottom, ElementIcon;
    engine::Ref<engine::Particles> ParticleDebris;
    engine::Ref<engine::Text> SpecialTitle;
    engine::Ref<bodies::Figure> SpecialFigure;  // the creature or Keeper that uses the special
    void ShowBlackBars(ElementType element, const std::string& specialName, const std::string& figure = "",
                       bool looks_left = true);
    void HideBlackBars();

    // ---- Effects. Playing or showing one that isn't loaded does nothing, and returns at once ----
    engine::OrderedMap<std::string, engine::Ref<engine::Object>> LoadedEffects;  // null: still loading
    engine::Routine LoadBattleEffectAsync(std::string effectName, CombatOrientation orientation);
    void LoadBattleEffectAsyncFireAndForget(std::string effectName, CombatOrientation orientation);
    engine::Object* GetEffect(const std::string& effectName, CombatOrientation orientation);  // also activates it
    engine::Skeleton* GetEffectSkeletonAnimation(const std::string& effectName, CombatOrientation orientation);
    void HookIntoAnimationEvents(const std::string& effectName, CombatOrientation orientation,
                                 const engine::Component* listener, std::function<void(engine::ClipEvent)> onEvent);

    // Plays an effect on one side of the battle, or below `parent`. An `offset` of 0 doesn't change its local
    // position.
    void PlayBattleEffect(std::string combatEffectName, std::string animName, CombatOrientation orientation,
                          engine::Vec3 offset, float layer, bool loop, bool disableOnComplete);
    void PlayBattleEffect(std::string combatEffectName, std::string animName, CombatOrientation orientation,
                          engine::Ref<engine::Object> parent, engine::Vec3 offset, float layer, bool flip, bool loop,
                          bool disableOnComplete);
    engine::Routine PlayBattleEffectCoroutine(std::string combatEffectName, std::string animName,
                                              CombatOrientation orientation, engine::Vec3 offset, float layer,
                                              bool disableOnComplete);
    engine::Routine PlayBattleEffectCoroutine(std::string combatEffectName, std::string animName,
                                              CombatOrientation orientation, engine::Ref<engine::Object> parent,
                                              engine::Vec3 offset, float layer, bool disableOnComplete);
    void SetEffectVisibility(bool visible);  // hides all active effects, or shows them again
    void ShowEffect(const std::string& effectName, bool show, CombatOrientation orientation);

    DESCRIBE(CombatVisualFXSystem, base(Component),
             fields(ElementColors, BlackBars, ProtagonistOutlineColor, ElementIcons, GlowTop, GlowBottom, FuzzyLinesTop,
                    FuzzyLinesBottom, ElementIcon, ParticleDebris, SpecialTitle, SpecialFigure))

private:
    void OnSingletonDestroy() override;
    engine::Routine Reserve(std::string effectName);
    engine::Skeleton* PutOnStage(const std::string& effectName, engine::Object* parent, engine::Vec3 offset,
                                 float layer, bool flip);
    engine::Routine PlayToItsEnd(std::string effectName, engine::Ref<engine::Skeleton> effect, std::string animation,
                                 bool loop, bool disableOnComplete);

    std::vector<engine::Ref<engine::Object>> hidden_;  // effects hidden while a special begins, until it strikes
    // Number of times that each effect was played. Only the latest call may hide the effect at its end.
    engine::OrderedMap<std::string, int> plays_;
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
                *GoingVictorious = nullptr;  // owned by the audio table
    std::string SFXRoot;
    PhysicalMaterialType type = PhysicalMaterialType::Default;
    void Initialise();  // finds and loads the sounds
    SoundEvent Hit() const;

    void OnDestroy() override;

    DESCRIBE(CombatSoundData, base(Component), fields(SFXRoot, type))
};

// The gleam and the sparkle of a shiny creature. In a battle, they only show while the creature is idle.
class PlusMonsterVFXController final : public engine::Component {
public:
    engine::Ref<engine::Particles> PlusParticles;  // null: those on the same object

    void SetupReferences();
    void EnablePlusMode(bool enabled);       // whether a light glides over the creature
    void EnablePlusParticles(bool enabled);  // when disabled, flying particles still live out their time

    void OnStart() override;

    DESCRIBE(PlusMonsterVFXController, base(Component), optional(PlusParticles))
};

}  // namespace game
