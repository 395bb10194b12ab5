#pragma once
// The large effects of a battle, and what each creature's model is called and sounds like. A battle without pictures
// has none of these: ask CombatVisualFXSystem::IsNull() first.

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

// Each effect is a template or a bundle of its own name: a skeleton whose clips are played, and whatever shines with
// it. There is one of each for both sides.
class CombatVisualFXSystem final : public MonoSingleton<CombatVisualFXSystem> {
public:
    // ---- The dark bars with the name of a special ----
    engine::Ref<engine::Object> BlackBars;
    std::vector<engine::Color> ElementColors;  // light, dark, fire, earth, water; last the Keeper's own
    engine::Color ProtagonistOutlineColor;
    std::vector<engine::Sprite> ElementIcons;  // the same
    engine::Ref<engine::Image> GlowTop, GlowBottom, FuzzyLinesTop, FuzzyLinesBottom, ElementIcon;
    engine::Ref<engine::Particles> ParticleDebris;
    engine::Ref<engine::Text> SpecialTitle;
    engine::Ref<bodies::Figure> SpecialFigure;  // who gives it
    void ShowBlackBars(ElementType element, const std::string& specialName, const std::string& who = "",
                       bool looks_left = true);
    void HideBlackBars();

    // ---- Effects. Without the name of one that is loaded nothing happens, and a wait ends at once ----
    engine::OrderedMap<std::string, engine::Ref<engine::Object>> LoadedEffects;  // none: on its way
    engine::Routine LoadBattleEffectAsync(std::string effectName, CombatOrientation orientation);
    void LoadBattleEffectAsyncFireAndForget(std::string effectName, CombatOrientation orientation);
    engine::Object* GetEffect(const std::string& effectName, CombatOrientation orientation);  // active from now on
    engine::Skeleton* GetEffectSkeletonAnimation(const std::string& effectName, CombatOrientation orientation);
    void HookIntoAnimationEvents(const std::string& effectName, CombatOrientation orientation,
                                 const engine::Component* listener, std::function<void(engine::ClipEvent)> onEvent);

    // On a side of the stage, or anywhere. No offset: where it was made to be.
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
    void SetEffectVisibility(bool visible);  // of all that play
    void ShowEffect(const std::string& effectName, bool show, CombatOrientation orientation);

    DESCRIBE(CombatVisualFXSystem, base(Component),
             fields(BlackBars, ElementColors, ProtagonistOutlineColor, ElementIcons, GlowTop, GlowBottom, FuzzyLinesTop,
                    FuzzyLinesBottom, ElementIcon, ParticleDebris, SpecialTitle, SpecialFigure))

private:
    void OnSingletonDestroy() override;
    engine::Routine Reserve(std::string effectName);
    engine::Skeleton* PutOnStage(const std::string& effectName, engine::Object* parent, engine::Vec3 offset,
                                 float layer, bool flip);
    engine::Routine PlayToItsEnd(std::string effectName, engine::Ref<engine::Skeleton> effect, std::string animation,
                                 bool loop, bool disableOnComplete);

    std::vector<engine::Ref<engine::Object>> hidden_;  // while a special has the stage
    engine::OrderedMap<std::string, int> plays_;       // counts them: who plays an effect anew also ends it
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
    void Initialise();  // finds and loads them
    SoundEvent Hit() const;

    void OnDestroy() override;

    DESCRIBE(CombatSoundData, base(Component), fields(SFXRoot, type))
};

// What a shiny creature has about it while it has nothing else to do.
class PlusMonsterVFXController final : public engine::Component {
public:
    engine::Ref<engine::Particles> PlusParticles;  // on the same object when none are set
    engine::Ref<engine::Object> Shimmer;           // a light behind it

    void SetupReferences();
    void EnablePlusMode(bool enabled);
    void EnablePlusParticles(bool enabled);  // those that fly die away

    void OnStart() override;

    DESCRIBE(PlusMonsterVFXController, base(Component), fields(PlusParticles, Shimmer))
};

}  // namespace game
