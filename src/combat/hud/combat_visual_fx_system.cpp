/*
 * Keeps one copy of each loaded battle effect under this system, stored by asset name in
 * LoadedEffects and inactive until it is played. A play looks the copy up, activates it, attaches
 * it to a creature's anchor or a given parent, runs one animation and usually hides it again.
 * Effects must be loaded beforehand, since playing an unknown name does nothing. The plays_
 * counters and the hidden_ list keep overlapping plays and temporary hiding from undoing each
 * other. The black bars for specials are separate and use none of this.
 */
#include "combat/hud/combat_visual_fx_system.h"

#include <algorithm>

#include "combat/system/combat_system_base.h"
#include "content/loader/data_loader.h"
#include "engine/scene/reference.h"
#include "engine/view/renderer.h"

namespace game {

using engine::Object;
using engine::Ref;

SYSTEM(CombatVisualFXSystem)

namespace {

// Returns the visible part of an effect: a renderer in the scene, or a graphic on a canvas.
engine::Component* Picture(const Object& effect) {
    if (auto* renderer = effect.GetInChildren<engine::Renderer>(true)) return renderer;
    return effect.GetInChildren<engine::Graphic>(true);
}

// A renderer takes the layer as its sorting order, so 1 and 5 differ. A graphic knows only two
// places: -1 puts it first among its siblings, while 0 and 5 both put it last.
void SetLayer(Object& effect, int layer) {
    if (auto* renderer = dynamic_cast<engine::Renderer*>(Picture(effect))) return renderer->SetSortingOrder(layer);
    effect.SetSiblingIndex(layer < 0 ? 0 : std::numeric_limits<int>::max());  // behind the creature, or in front of it
}

// Returns null outside of a fight. Every orientation except Left gets the right anchor.
Object* AnchorOf(CombatOrientation orientation) {
    if (CombatSystemBase::IsNull()) return nullptr;
    const CombatSystemBase& fight = *CombatSystemBase::Instance();
    return orientation == CombatOrientation::Left ? fight.GetLeftAnchor() : fight.GetRightAnchor();
}

}  // namespace

// ---- Loading ----

engine::Routine CombatVisualFXSystem::LoadBattleEffectAsync(std::string effectName, CombatOrientation orientation) {
    // A name that Reserve() is still loading counts as present, so the end of this routine doesn't
    // prove that the effect can be played yet.
    if (effectName.empty() || LoadedEffects.Contains(effectName)) co_return;
    const Ref<Object> original =
        co_await DataLoader::LoadAsync<Object>(effectName, effectName, AssetBundleLoadType::Cached);
    if (!original) co_return;
    Object* effect = Copy(original, GetObject());
    effect->SetActive(false);
    LoadedEffects[effectName] = effect;
}

void CombatVisualFXSystem::LoadBattleEffectAsyncFireAndForget(std::string effectName, CombatOrientation orientation) {
    // Runs on this system, so the caller needn't wait or stay alive.
    if (!effectName.empty() && !LoadedEffects.Contains(effectName)) Start(Reserve(std::move(effectName)));
}

engine::Routine CombatVisualFXSystem::Reserve(std::string effectName) {
    LoadedEffects[effectName] = nullptr;  // so that it isn't loaded twice
    const Ref<Object> original =
        co_await DataLoader::LoadAsync<Object>(effectName, effectName, AssetBundleLoadType::Cached);
    if (original) {
        Object* effect = Copy(original, GetObject());
        effect->SetActive(false);
        LoadedEffects[effectName] = effect;
    } else {
        // Removes the placeholder after a failed load, so that a later request can try again.
        LoadedEffects.Remove(effectName);
    }
}

void CombatVisualFXSystem::OnSingletonDestroy() {
    // The names are the keys under which the assets were loaded, so they must be returned before
    // the map is cleared.
    for (const auto& [name, effect] : LoadedEffects) DataLoader::ReturnAsset(name, true, true, false);
    LoadedEffects.Clear();
    MonoSingleton::OnSingletonDestroy();
}

// ---- Playing ----

Object* CombatVisualFXSystem::GetEffect(const std::string& effectName, CombatOrientation orientation) {
    // Looking an effect up also makes it visible, so don't use this merely to test whether it is
    // loaded. Since there is one copy for each name, callers of the same name share the object.
    const Ref<Object>* effect = LoadedEffects.Find(effectName);
    // The entry is null while Reserve() is still loading.
    if (!effect || !*effect) return nullptr;
    (*effect)->SetActive(true);
    return effect->Get();
}

engine::Skeleton* CombatVisualFXSystem::GetEffectSkeletonAnimation(const std::string& effectName,
                                                                   CombatOrientation orientation) {
    const Object* effect = GetEffect(effectName, orientation);
    return effect ? effect->GetInChildren<engine::Skeleton>(true) : nullptr;
}

void CombatVisualFXSystem::HookIntoAnimationEvents(const std::string& effectName, CombatOrientation orientation,
                                                   const engine::Component* listener,
                                                   std::function<void(engine::ClipEvent)> onEvent) {
    const Ref<Object>* effect = LoadedEffects.Find(effectName);  // GetEffect() would activate it
    if (engine::Skeleton* skeleton = effect && *effect ? (*effect)->GetInChildren<engine::Skeleton>(true) : nullptr)
        skeleton->event.Add(listener, std::move(onEvent));
}

// Returns null if the effect isn't loaded or lacks a skeleton or a visible part. Otherwise the
// shared copy moves to the new parent, even if an earlier play is still using it elsewhere.
engine::Skeleton* CombatVisualFXSystem::PutOnStage(const std::string& effectName, Object* parent, engine::Vec3 offset,
                                                   float layer, bool flip) {
    Object* effect = effectName.empty() ? nullptr : GetEffect(effectName, CombatOrientation::Invalid);
    engine::Skeleton* skeleton = effect ? effect->GetInChildren<engine::Skeleton>(true) : nullptr;
    engine::Component* picture = effect ? Picture(*effect) : nullptr;
    if (!skeleton || !picture) return nullptr;
    effect->SetParent(parent, engine::Keep::Local);
    if (offset != engine::Vec3()) effect->SetLocalPosition(offset);
    skeleton->SetMirrored(flip);
    // ShowEffect() may have switched the picture off during an earlier play.
    picture->SetEnabled(true);
    // The fraction is dropped: -0.5 becomes 0 and so counts as in front, while -1 is behind.
    SetLayer(*effect, int(layer));
    return skeleton;
}

engine::Routine CombatVisualFXSystem::PlayToItsEnd(std::string effectName, Ref<engine::Skeleton> effect,
                                                   std::string animation, bool loop, bool disableOnComplete) {
    // Numbers the plays of this effect. If play 2 starts before play 1 has ended, play 1 finds 2
    // in the counter when it resumes and leaves the effect visible for its successor.
    const int play = ++plays_[effectName];
    // If the skeleton lacks the animation there is nothing to wait for, and the effect may be
    // hidden at once.
    if (effect->Has(animation)) co_await effect->Set(animation, loop);
    // The effect may have been destroyed during the wait, so it is checked again.
    if (!disableOnComplete || !effect || play != plays_[effectName]) co_return;
    effect->GetObject()->SetActive(false);
    // An effect that ends while effects are hidden must leave the list, or
    // SetEffectVisibility(true) would bring it back.
    if (const Ref<Object>* loaded = LoadedEffects.Find(effectName)) std::erase(hidden_, *loaded);
}

void CombatVisualFXSystem::PlayBattleEffect(std::string combatEffectName, std::string animName,
                                            CombatOrientation orientation, engine::Vec3 offset, float layer, bool loop,
                                            bool disableOnComplete) {
    if (combatEffectName.empty()) return;
    // Effects on the left are mirrored. The overload with a parent lets the caller decide that
    // separately.
    PlayBattleEffect(std::move(combatEffectName), std::move(animName), orientation, AnchorOf(orientation), offset,
                     layer, orientation == CombatOrientation::Left, loop, disableOnComplete);
}

void CombatVisualFXSystem::PlayBattleEffect(std::string combatEffectName, std::string animName,
                                            CombatOrientation orientation, Ref<Object> parent, engine::Vec3 offset,
                                            float layer, bool flip, bool loop, bool disableOnComplete) {
    // Nothing is started if the effect can't be shown, so its play counter stays unchanged too.
    if (engine::Skeleton* effect = PutOnStage(combatEffectName, parent.Get(), offset, layer, flip))
        Start(PlayToItsEnd(std::move(combatEffectName), effect, std::move(animName), loop, disableOnComplete));
}

engine::Routine CombatVisualFXSystem::PlayBattleEffectCoroutine(std::string combatEffectName, std::string animName,
                                                                CombatOrientation orientation, engine::Vec3 offset,
                                                                float layer, bool disableOnComplete) {
    co_await PlayBattleEffectCoroutine(std::move(combatEffectName), std::move(animName), orientation,
                                       AnchorOf(orientation), offset, layer, disableOnComplete);
}

// Waits until the animation has ended, or returns at once if the effect can't be shown. The
// animation doesn't loop here, because the caller waits for its end.
engine::Routine CombatVisualFXSystem::PlayBattleEffectCoroutine(std::string combatEffectName, std::string animName,
                                                                CombatOrientation orientation, Ref<Object> parent,
                                                                engine::Vec3 offset, float layer,
                                                                bool disableOnComplete) {
    const bool flip = orientation == CombatOrientation::Left;
    if (engine::Skeleton* effect = PutOnStage(combatEffectName, parent.Get(), offset, layer, flip))
        // Start this on the system, not on the caller's component. That may be destroyed meanwhile, but the effect must
        // still be hidden at its end.
        co_await Start(
            PlayToItsEnd(std::move(combatEffectName), effect, std::move(animName), false, disableOnComplete));
}

void CombatVisualFXSystem::SetEffectVisibility(bool visible) {
    if (visible) {
        // Takes the list and leaves it empty, so the next hiding starts afresh. Effects destroyed
        // in the meantime are skipped.
        for (const Ref<Object>& effect : std::exchange(hidden_, {}))
            if (effect) effect->SetActive(true);
        return;
    }
    for (const auto& [name, effect] : LoadedEffects) {
        // This also makes a repeated call harmless: effects hidden by the first call are inactive
        // and aren't listed again. Null entries are still loading.
        if (!effect || !effect->ActiveSelf()) continue;  // an inactive effect must stay hidden afterwards
        hidden_.push_back(effect);
        effect->SetActive(false);
    }
}

// Switches the picture and not the object. Even with show false, GetEffect() activates the object,
// and the picture stays off until this method or PutOnStage() enables it.
void CombatVisualFXSystem::ShowEffect(const std::string& effectName, bool show, CombatOrientation orientation) {
    const Object* effect = GetEffect(effectName, orientation);
    if (engine::Component* picture = effect ? Picture(*effect) : nullptr) picture->SetEnabled(show);
}

// ---- The bars of a special ----

void CombatVisualFXSystem::ShowBlackBars(ElementType element, const std::string& specialName, const std::string& figure,
                                         bool looks_left) {
    if (!BlackBars) return;
    // Values outside the enum are pulled to its nearest end, so kind can index both lists. Those
    // follow the order of ElementType, unlike the colours of CombatTagTab.
    const size_t kind = size_t(std::clamp(int(element), 0, int(ElementType::Inert)));
    engine::Color colour = kind < ElementColors.size() ? ElementColors[kind] : engine::Color();
    if (SpecialTitle) SpecialTitle->SetContent(specialName);
    if (SpecialFigure) {
        SpecialFigure->SetCreature(figure);
        // The figure is mirrored when it has to look right.
        SpecialFigure->Get<engine::Skeleton>()->SetMirrored(!looks_left);
    }
    // With too few icons the previous sprite stays.
    if (ElementIcon && kind < ElementIcons.size()) ElementIcon->SetSprite(ElementIcons[kind]);
    for (const auto& lines : {FuzzyLinesBottom, FuzzyLinesTop})
        if (lines) lines->SetColor(colour);
    for (const auto& glow : {GlowBottom, GlowTop})
        if (glow) glow->SetColor({colour.r, colour.g, colour.b, 0.3f});
    if (ParticleDebris) ParticleDebris->color = colour;
    BlackBars->SetActive(true);
    if (SpecialFigure) SpecialFigure->Get<engine::Skeleton>()->Set("dare");
    // Changed only now, after the lines, glows and debris have taken the element's colour, so it
    // affects just the title.
    if (kind == size_t(ElementType::Inert)) colour = ProtagonistOutlineColor;
    if (!SpecialTitle) return;
    // Brightens the title's outline by doubling each channel up to the limit of 1: 0.3 becomes
    // 0.6, and 0.7 becomes 1.
    const auto twice = [](float part) { return engine::Clamp01(part * 2); };
    const engine::Color bright{twice(colour.r), twice(colour.g), twice(colour.b), twice(colour.a)};
    SpecialTitle->SetOutlineColor(bright);
    // The same bright colour at a fixed alpha, whatever the alpha of the element's colour.
    SpecialTitle->SetUnderlayColor({bright.r, bright.g, bright.b, 0.2f});
}

void CombatVisualFXSystem::HideBlackBars() {
    if (BlackBars) BlackBars->SetActive(false);
}

}  // namespace game
