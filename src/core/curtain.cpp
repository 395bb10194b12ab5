#include "core/curtain.h"

#include <malloc.h>

#include "core/input_gate.h"
#include "engine/core/scene.h"
#include "engine/draw/paint_queue.h"
#include "engine/draw/picture_memory.h"
#include "engine/draw/sprite.h"
#include "engine/platform/device.h"
#include "engine/scene/reference.h"

namespace game {

using engine::Ref;
using engine::Routine;
using engine::Until;

namespace {

// The animation must make these calls. If a clip is missing, the engine makes them.
const engine::Expects<Curtain> kExpects{{"start", {"ScreenIntroComplete"}}, {"complete", {"ScreenOutroComplete"}}};

// Waits until the new screen has been drawn. Soon gives up, because a minimised or hidden window draws nothing.
Routine UntilDrawn() {
    constexpr float kDrawTimeout = 0.2f;  // seconds
    if (!engine::Device().has_window) co_return;
    co_await engine::UntilOrTimeout(
        kDrawTimeout, [next = engine::PaintQueue::Drawn() + 2] { return engine::PaintQueue::Drawn() >= next; });
}

// Painting leaves gaps between the pictures that stay in memory: in time a quarter of the game's memory. Returning them
// to the system takes up to 30 ms, so this is done while the curtain is closed.
void GiveBackGaps() {
    constexpr size_t kMaxFreeHeapBytes = 48 << 20;
    if (mallinfo2().fordblks > kMaxFreeHeapBytes) malloc_trim(0);
}

}  // namespace

void Curtain::Destroyed() {
    if (is_active_ && !EventSystemSingleton::IsNull()) EventSystemSingleton::SwitchInput(true);  // else input stays off
    ScreenIntroBeginEvent.Clear();
    ScreenIntroCompleteEvent.Clear();
    ScreenOutroCompleteEvent.Clear();
}

// The caller's task runs these two functions, so they may outlive the curtain.

Routine Curtain::StartIntro() {
    const Ref<Curtain> self = this;
    if (is_active_) co_return;
    down_ = this;
    ShowPictures();
    ScreenIntroBeginEvent.Raise();
    EventSystemSingleton::SwitchInput(false);
    is_active_ = intro_ = true;
    engine::Play(AnimatorComponent, "start", dynamic_cast<engine::Component*>(this));
    OnIntro();
    co_await Until([self] { return !self || !self->intro_; });
}

Routine Curtain::StartOutro() {
    const Ref<Curtain> self = this;
    outro_ = true;
    co_await Until([self] { return !self || !self->intro_; });  // let a running intro end: other code waits for that
    co_await UntilDrawn();                                      // drawing the new screen requests its pictures
    co_await Until([self] { return !self || engine::PaintQueue::Unfinished() == 0; });  // wait until these are painted
    if (!self) co_return;
    GiveBackGaps();
    engine::PaintQueue::NoteCurtainOpened();
    engine::Play(AnimatorComponent, "complete", dynamic_cast<engine::Component*>(this));
    OnOutro();
    engine::Sprite::FreeUnused();
    co_await engine::Scene::FreeUnusedAssets();
    co_await Until([self] { return !self || !self->outro_; });
    if (!self) co_return;
    is_active_ = false;
    EventSystemSingleton::SwitchInput(true);
}

void Curtain::ScreenIntroComplete() {
    ScreenIntroCompleteEvent.Raise();
    intro_ = false;
}

void Curtain::ScreenOutroComplete() {
    ScreenOutroCompleteEvent.Raise();
    OnOpen();
    outro_ = false;
}

}  // namespace game
