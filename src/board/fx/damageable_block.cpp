/*
 * Steps a block through its damage pictures, one transition for each call of PlayNextTransition.
 * CurrentCoreState names the transition that the next call will play, and IntermediateStageIndex
 * the picture it starts from. Each transition has its own animator, sprite and material, which Of
 * looks up and Play fills, starts and shows in place of the previous set. After the last
 * transition the block counts as destroyed, and further calls do nothing until Reset.
 * DamageStateDisplay is a simpler variant that just swaps one picture for each hit.
 */
#include "board/fx/damageable_block.h"

#include "engine/scene/reference.h"

namespace game {

REGISTER(DamageableBlockVFXController)
REGISTER(DamageStateDisplay)
REGISTER(IceBlock)

void DamageableBlockVFXController::Transition::Show(bool shown) const {
    if (sprite) sprite->SetEnabled(shown);
    if (material && material->LocalUnderlyingBlockSpriteRenderer)
        material->LocalUnderlyingBlockSpriteRenderer->SetEnabled(shown);
}

// Every state other than the first two gets the ending set, even Disabled, so callers must handle
// Disabled themselves.
DamageableBlockVFXController::Transition DamageableBlockVFXController::Of(CoreState state) const {
    if (state == CoreState::TransitionIn) return {StartingAnimator, StartingSprite, StartingMaterialSettings};
    if (state == CoreState::Intermediate)
        return {IntermediateAnimator, IntermediateSprite, IntermediateMaterialSettings};
    return {EndingAnimator, EndingSprite, EndingMaterialSettings};
}

engine::Sprite DamageableBlockVFXController::Last() const {
    if (CustomEndSprite) return CustomEndSprite;
    return ElementalBlockSprite ? ElementalBlockSprite->Sprite() : engine::Sprite();
}

void DamageableBlockVFXController::Play(CoreState state, CoreState before, const engine::Sprite& from,
                                        const engine::Sprite& to) {
    const Transition now = Of(state);
    // The material gets both pictures before the clip starts, so the clip doesn't begin with those
    // of an earlier transition.
    if (now.material) {
        now.material->StartSprite = from;
        now.material->EndSprite = to;
    }
    if (now.animator) {
        now.animator->SetEnabled(true);
        engine::Play(now.animator, "PlayAnim", this);  // the clip of the last transition calls OnAnimationEnd
    }
    // Hiding comes first, so the new set ends up visible even if both share a renderer.
    Of(before).Show(false);
    now.Show(true);
}

// With three stages, four calls play whole to 0, 0 to 1, 1 to 2, and 2 to the end picture. In
// general it takes one call more than there are stages.
void DamageableBlockVFXController::PlayNextTransition() {
    // With fewer than two stages, the intermediate step would read past the end of the list.
    if (SpriteStages.size() < 2 || is_destroyed_) return;
    const engine::Sprite whole = ElementalBlockSprite ? ElementalBlockSprite->Sprite() : engine::Sprite();
    if (ElementalBlockSprite) ElementalBlockSprite->SetEnabled(false);
    const size_t stage = size_t(IntermediateStageIndex);
    switch (CurrentCoreState) {
        case CoreState::TransitionIn:
            Play(CoreState::TransitionIn, CoreState::TransitionOut, whole, SpriteStages[0]);
            CurrentCoreState = CoreState::Intermediate;
            IntermediateStageIndex = 0;
            break;
        case CoreState::Intermediate:
            // stage + 1 is in range because the state leaves Intermediate as soon as the index
            // reaches the last picture. From the second intermediate step on, the starting set is
            // already hidden, and hiding it again changes nothing.
            Play(CoreState::Intermediate, CoreState::TransitionIn, SpriteStages[stage], SpriteStages[stage + 1]);
            ++IntermediateStageIndex;
            if (stage + 2 == SpriteStages.size()) CurrentCoreState = CoreState::TransitionOut;
            break;
        case CoreState::TransitionOut:
            Play(CoreState::TransitionOut, CoreState::Intermediate, SpriteStages[stage], Last());
            IntermediateStageIndex = 0;
            // Set when the last clip starts, not when it ends, so IsDestroyed is already true
            // while the clip plays.
            is_destroyed_ = true;
            break;
        case CoreState::Disabled:
            break;
    }
}

void DamageableBlockVFXController::SetStartStateInstant(int damageIndex) {
    const int count = int(SpriteStages.size());
    if (count == 0) return;
    // An index outside the list falls back to the first picture instead of the nearest one: with
    // three stages, both -1 and 5 give 0.
    const int index = damageIndex >= 0 && damageIndex < count ? damageIndex : 0;
    IntermediateStageIndex = index;
    CurrentCoreState = CoreState::Intermediate;
    const Transition now = Of(CoreState::Intermediate);
    if (now.material) {
        now.material->StartSprite = SpriteStages[size_t(index)];
        now.material->EndSprite = index + 1 < count ? SpriteStages[size_t(index) + 1] : Last();
    }
    if (now.animator) {
        now.animator->SetEnabled(true);
        now.animator->Trigger("Reset");
    }
    if (StartingSprite) StartingSprite->SetEnabled(false);
    now.Show(true);
    if (ElementalBlockSprite) ElementalBlockSprite->SetEnabled(false);
    // With three stages, index 2 makes the next call play the ending from picture 2, while index 1
    // stays Intermediate and goes on to picture 2.
    if (index + 1 >= count) CurrentCoreState = CoreState::TransitionOut;  // there is no next picture
}

// Swaps the ending set for the block's own picture. Without a CustomEndSprite the transition ends
// on that same picture, so the swap doesn't change what is seen.
void DamageableBlockVFXController::OnAnimationEnd() {
    Of(CoreState::TransitionOut).Show(false);
    if (ElementalBlockSprite) ElementalBlockSprite->SetEnabled(true);
}

void DamageableBlockVFXController::Reset() {
    is_destroyed_ = false;
    CurrentCoreState = CoreState::TransitionIn;
    IntermediateStageIndex = 0;
    for (const CoreState state : {CoreState::TransitionIn, CoreState::Intermediate, CoreState::TransitionOut})
        Of(state).Show(false);
}

void DamageableBlockVFXController::SetVisible(bool visible) {
    // Disabled is left out because Of would return the ending set for it.
    if (CurrentCoreState != CoreState::Disabled) Of(CurrentCoreState).Show(visible);
    if (ElementalBlockSprite) ElementalBlockSprite->SetEnabled(visible);
}

// ---- A picture for each state ----

void DamageStateDisplay::Show() {
    if (Display && !DamageStates.empty()) Display->SetSprite(DamageStates[size_t(DamageState)]);
}

// With three pictures, two hits show the second and third, and the third hit destroys the block
// without changing the picture. With one picture or none, the first hit destroys it.
engine::Routine DamageStateDisplay::Damage() {
    if (DamageState + 1 < int(DamageStates.size())) {
        ++DamageState;
        Show();
    } else {
        is_destroyed_ = true;
    }
    // Makes the function a coroutine, as its return type requires, although it waits for nothing.
    co_return;
}

void DamageStateDisplay::ResetDamageDisplay() {
    DamageState = 0;
    is_destroyed_ = false;
    Show();
}

void DamageStateDisplay::SetSize(engine::Vec2 size) {
    if (Display) Display->SetSize(size);
}

}  // namespace game
