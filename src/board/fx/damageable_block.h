/*
 * Declares two ways to show damage. DamageableBlockVFXController animates from picture to picture
 * with three sets of parts, one for each kind of transition, and DamageStateDisplay replaces a
 * single picture at once. Both keep an index into their list of pictures and a destroyed flag,
 * which callers can read but which changes only through the methods for hits and resets.
 */
#pragma once
// Shows the damage of blocks that take several hits.

#include <array>
#include <vector>

#include "board/fx/block_transition.h"

namespace game {

class DamageableBlockVFXController final : public CollectionVFXController {
public:
    // Names the transition to play next, not the one on screen: after the first call the starting
    // set is visible, but the state is already Intermediate.
    enum class CoreState { Disabled, TransitionIn, Intermediate, TransitionOut };

    // Three transitions: the first picture appears, the next ones replace it in turn, and the last one disappears.
    engine::Ref<engine::Object> StartingFXRoot, IntermediateFXRoot, EndingFXRoot;
    // The animators, sprites and materials below belong together by prefix. Any of them may be
    // null, in which case that part of the transition is skipped.
    engine::Ref<engine::Animator> StartingAnimator, IntermediateAnimator, EndingAnimator;
    engine::Ref<engine::SpriteRenderer> StartingSprite, IntermediateSprite, EndingSprite;
    engine::Ref<BlockTransitionMaterialController> StartingMaterialSettings, IntermediateMaterialSettings,
        EndingMaterialSettings;
    std::vector<engine::Sprite> SpriteStages;  // at least two
    engine::Ref<engine::SpriteRenderer> ElementalBlockSprite;
    engine::Sprite CustomEndSprite;  // default: the picture of the block itself

    CoreState CurrentCoreState = CoreState::TransitionIn;
    // Index in SpriteStages of the picture that the next transition starts from. It matters in the
    // Intermediate and TransitionOut states, and must stay below the size of the list.
    int IntermediateStageIndex = 0;
    bool IsDestroyed() const { return is_destroyed_; }

    void PlayNextTransition();
    void SetStartStateInstant(int damageIndex);
    void OnAnimationEnd();
    void Reset();
    void SetVisible(bool visible);
    bool IsCollectionVFXActive() const override { return false; }

    DESCRIBE(DamageableBlockVFXController, base(CollectionVFXController),
             fields(StartingFXRoot, IntermediateFXRoot, EndingFXRoot, StartingAnimator, IntermediateAnimator,
                    EndingAnimator, StartingSprite, IntermediateSprite, EndingSprite, StartingMaterialSettings,
                    IntermediateMaterialSettings, EndingMaterialSettings, SpriteStages, ElementalBlockSprite,
                    CustomEndSprite),
             optional(CollectionParticles), method(PlayNextTransition, OnAnimationEnd, Reset))

private:
    // A short-lived view of one set of parts, built anew for each use. It holds plain pointers and
    // owns nothing, so it shouldn't be stored.
    struct Transition {
        engine::Animator* animator;
        engine::SpriteRenderer* sprite;
        BlockTransitionMaterialController* material;
        void Show(bool shown) const;
    };
    Transition Of(CoreState state) const;
    // `state` selects the set to play and `before` the set to hide; `from` and `to` are the
    // pictures that the material blends.
    void Play(CoreState state, CoreState before, const engine::Sprite& from, const engine::Sprite& to);
    engine::Sprite Last() const;

    bool is_destroyed_ = false;
};

// Shows a picture for each state of damage.
class DamageStateDisplay : public engine::Component {
public:
    engine::Ref<engine::SpriteRenderer> Display;
    std::vector<engine::Sprite> DamageStates;  // the undamaged picture comes first
    // Index into DamageStates. It stays on the last picture when the block is destroyed, so it
    // doesn't reveal the destruction; IsDestroyed does.
    int DamageState = 0;
    bool IsDestroyed() const { return is_destroyed_; }

    engine::Routine Damage();
    void ResetDamageDisplay();
    void SetSize(engine::Vec2 size);

    DESCRIBE(DamageStateDisplay, base(Component), fields(Display, DamageStates), method(ResetDamageDisplay))

private:
    void Show();
    bool is_destroyed_ = false;
};

// Adds no behaviour, but gives ice blocks a type of their own to register.
class IceBlock final : public DamageStateDisplay {
    DESCRIBE(IceBlock, base(DamageStateDisplay))
};

}  // namespace game
