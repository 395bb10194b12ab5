/*
 * Compares the children's places before and after a change, with the layout brought up to date
 * both times, and lets those that moved glide between the two. A child has its final position at
 * once, and just a shrinking offset shows it elsewhere. Fading out ends in such a change, or in
 * destroying the object.
 */
#include "engine/ui/rearrange.h"

#include "engine/anim/motion.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout.h"

namespace engine {
namespace {

constexpr float kFadeSeconds = 0.16f, kGlideSeconds = 0.28f;

// Things that are fading out take no taps.
void LetTapsThrough(Object& thing, bool through) {
    auto* group = thing.Get<CanvasGroup>();
    if (!group) group = thing.Add<CanvasGroup>();
    group->SetBlocksTaps(!through);
}

}  // namespace

void GlideFrom(Object* thing, Vec3 place) {
    if (!thing) return;
    // From y = 100 to a new place at y = 40, the offset begins at 60 and ends at 0.
    const Vec3 way = place - thing->LocalPosition();
    if (way == Vec3()) return;
    Motion::Act(thing, "glide", kGlideSeconds,
                [way](float done) { return Pose{.offset = way * (1 - Apply(Ease::InOut, done))}; });
}

void Rearrange(Object* group, const std::function<void()>& change) {
    if (!group) return change();
    Layout::Update();
    // Holds references, because change() may destroy children.
    std::vector<std::pair<Ref<Object>, Vec3>> before;
    for (Object* child : group->Children())
        if (child->ActiveSelf()) before.emplace_back(child, child->LocalPosition());
    change();
    Layout::Update();
    for (const auto& [child, place] : before)
        if (child && child->ActiveSelf()) GlideFrom(child, place);
}

Async<void> FadeOutRow(Ref<Object> row) {
    if (!row || !row->ActiveSelf()) co_return;
    LetTapsThrough(*row, true);
    co_await Motion::Fade(row, 0, Motion::Timing(kFadeSeconds).InRealTime());
    if (!row) co_return;
    Rearrange(row->Parent(), [&row] { row->SetActive(false); });
    // The row is hidden by now, so it can get back its opacity and taps unseen, ready to be shown
    // again.
    Motion::SetFade(row, 1);
    LetTapsThrough(*row, false);
}

Async<void> FadeAway(Ref<Object> thing) {
    if (!thing) co_return;
    LetTapsThrough(*thing, true);
    co_await Motion::Fade(thing, 0, Motion::Timing(kFadeSeconds).InRealTime());
    if (thing) thing->Destroy();
}

}  // namespace engine
