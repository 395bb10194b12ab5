/*
 * Plays the effects for special shapes: a burst over a block, a highlight that callers can wait
 * for, and words that fly up. The first two are coroutines; the highlight waits on a flag that the
 * animation side clears. The words come from fixed lists of animators, where the Idle state marks
 * a free one. Two small components at the end refresh a tint and move a circling picture in every
 * frame.
 */
#include "board/fx/pattern_highlights.h"

#include <algorithm>

#include "engine/scene/reference.h"
#include "engine/ui/text.h"

namespace game {

REGISTER(SpecialPatternVFXController)
REGISTER(ShapeHighlightController)
REGISTER(ShapeHighlightEvent)
REGISTER(SpecialFlyingText)
REGISTER(SpecialFlyingTexts)
REGISTER(MeshFXColorPropertySetterAnimatable)
REGISTER(TransitionItemProxy)

engine::Routine SpecialPatternVFXController::PlayPatternVFX(engine::Ref<engine::SpriteRenderer> targetSpriteRenderer,
                                                            bool crossCenter) {
    if (!PatternAnimation) co_return;
    PatternAnimation->GetObject()->SetActive(true);
    // Set in both cases, so that a cross left over from an earlier pattern disappears when this
    // one has none.
    if (PatternVFXCross) PatternVFXCross->SetActive(crossCenter);
    // Both materials need the target before the stage starts, since they draw from its renderer.
    for (const auto& material : {FlashMaterialController, ExplosionMaterialController})
        if (material) material->ElementalSpriteRenderer = targetSpriteRenderer;
    co_await PatternAnimation->PlayNextStageAndWaitForCompletion(0, true);
    co_await engine::NextFrame();
    // Tested again because the animation may have been destroyed during the waits.
    if (PatternAnimation) PatternAnimation->GetObject()->SetActive(false);
}

engine::Routine ShapeHighlightController::PlayHighlight(float pace) {
    // Set before the clip starts, so that an end reported at once isn't overwritten, which would
    // leave the loop below waiting. Either AnimationComplete or ShapeHighlightEvent ends the loop.
    IsPlaying = true;
    if (HighlightAnimator) HighlightAnimator->speed = pace;
    engine::Play(HighlightAnimator, "Play", this);
    while (IsPlaying) co_await engine::NextFrame();
}

// Ends the wait in PlayHighlight even if the clip didn't get to call AnimationComplete. The
// controller is looked up once and then kept.
void ShapeHighlightEvent::OnStateEnter(engine::Animator& animator) {
    if (!Controller) Controller = animator.Get<ShapeHighlightController>();
    if (Controller) Controller->IsPlaying = false;
}

// ---- Words ----

// Moves the word a little towards the middle, and as far as needed to keep it on the screen.
void SpecialFlyingText::SetTextPosition() {
    if (!TextHolder) return;
    constexpr float kHalfScreen = 540, kPopUpScale = 1.2f;
    const auto* word = TextHolder->GetInChildren<engine::Text>();
    const float scale = TextHolder->LocalScale().x;
    // The distance the word's centre may move from the middle. A word 300 wide leaves 540 - 180 =
    // 360 at scale 1. The lower limit of 0 keeps the range valid for std::clamp when a word is
    // wider than the screen; such a word is centred.
    const float room = std::max(kHalfScreen - (word ? word->RenderedSize().x * kPopUpScale / 2 : 0), 0.0f) * scale;
    const float x = GetObject()->LocalPosition().x;
    // Subtracting x turns the target into an offset from this object. With a room of 360, x = 480
    // aims for 400, is held at 360 and gives -120; x = 120 aims for 100 and gives -20.
    TextHolder->SetLocalPosition({std::clamp(x * 5 / 6, -room, room) - x, 0, 0});
}

namespace {

// Plays and returns the first word that isn't playing yet; null if all are.
engine::Ref<engine::Animator> PlayFree(const std::vector<engine::Ref<engine::Animator>>& words, engine::Vec3 position) {
    const auto free = std::ranges::find_if(words, [](const auto& word) { return word && word->IsIn("Idle"); });
    if (free == words.end()) return nullptr;
    (*free)->GetObject()->SetPosition(position);
    (*free)->Trigger("Play");
    return *free;
}

// Hides these words before another one is shown: two at once would cover each other.
void Hide(const std::vector<engine::Ref<engine::Animator>>& words) {
    // Going back to Idle also makes the word free for PlayFree again.
    for (const auto& word : words)
        if (word && !word->IsIn("Idle")) word->Play("Idle");
}

}  // namespace

// Hides only words of the other kind, so several of this kind can be visible together. If none is
// free, FreeCross becomes null and no new word appears.
void SpecialFlyingTexts::PlayCrossCutFX(engine::Vec3 position) {
    Hide(SquareStrikeFXs);
    FreeCross = PlayFree(CrossCutFXs, position);
}

void SpecialFlyingTexts::PlaySquareStrikeFX(engine::Vec3 position) {
    Hide(CrossCutFXs);
    FreeSquare = PlayFree(SquareStrikeFXs, position);
}

// ---- Colour and motion ----

void MeshFXColorPropertySetterAnimatable::SetColor(engine::Color colour) {
    TintColor = colour;
    // Applies the colour now instead of at the next frame.
    Update();
}

void MeshFXColorPropertySetterAnimatable::Update() {
    auto* picture = Get<engine::Renderer>();
    if (!picture) return;
    // Starts from the overrides already set, so that writing the tint doesn't discard the others.
    engine::MaterialValues values = picture->Overrides();
    values.SetColor("_TintColor", TintColor);
    picture->SetOverrides(values);
}

void TransitionItemProxy::SetSprite(const engine::Sprite& sprite) {
    if (ProxyRenderer) ProxyRenderer->SetSprite(sprite);
}

void TransitionItemProxy::Update() {
    const float turn = -RotationSpeed * engine::Clock::Delta();
    engine::Object* object = GetObject();
    // Turning the local position around the parent's origin keeps the distance. At 100 degrees per
    // second and a frame of 0.02 s, turn is -2: the picture circles by -2 degrees and spins by
    // +18.
    object->SetLocalPosition(engine::Quaternion::Euler({0, 0, turn}) * object->LocalPosition());
    object->SetLocalAngles(object->LocalAngles() + engine::Vec3(0, 0, -9 * turn));  // it spins the other way
}

}  // namespace game
