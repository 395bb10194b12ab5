/*
 * Keeps obstacles in front of nodes and reports when they are passed. Init finds the node that a
 * blocker depends on, and IsNavBlocked reads its current state from there. An
 * InteractablePathBlocker waits for a tap after Activate; Clear then starts the animation, which
 * ends in OnAnimationComplete and Passed. An AnimatedPathBlocker instead checks IsNavBlocked in
 * each Update while it is Active.
 */
#include "map/props/path_blockers.h"

#include "core/input_gate.h"
#include "map/chapter_map.h"
#include "map/map_manager.h"
#include "map/map_tap_area.h"
#include "navigation/state_manager.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(InteractablePathBlocker, AnimatedPathBlocker)

void PathBlocker::Init() {
    const ChapterMap* chapter = MapManager::IsNull() ? nullptr : MapManager::Instance()->LoadedChapter();
    if (DependantNodePID == -1 || !chapter || !chapter->PersistentData) return;
    const auto* node = chapter->PersistentData->PersistentNodeData.Find(DependantNodePID);
    // An unknown PID gives null, which IsNavBlocked takes as not blocked.
    DependantNodeMetaData = node ? *node : nullptr;
}

// A way that a victory has just closed stays open until the player leaves the map.
bool PathBlocker::IsNavBlocked() const {
    return DependantNodeMetaData && !DependantNodeMetaData->IsNavigable() && !DependantNodeMetaData->NavStateChanged;
}

void PathBlocker::Show(UnlockableState state, const Animations& animations) {
    CurrentState = state;
    // The state's number is the index, so the order must be that of UnlockableState. The null
    // entry changes CurrentState but leaves the animator as it is.
    const char* const all[] = {animations.locked, nullptr, animations.passed, animations.breaking, animations.broken};
    if (const char* animation = all[size_t(state)]; animation && ObstacleAnimator) ObstacleAnimator->Play(animation);
}

// ---- Opened by a tap ----

const engine::Expects<InteractablePathBlocker> InteractablePathBlocker::expects{{"Opening", {"OnAnimationComplete"}}};

void InteractablePathBlocker::SetState(UnlockableState state) {
    Show(state, {"Closed", "Open", "Breaking", "Broken"});
    WaitForTap(state == UnlockableState::Active);
}

// While the obstacle doesn't wait for a tap, its tap area is off. Otherwise it would cover the node behind it.
void InteractablePathBlocker::WaitForTap(bool waits) {
    waits_for_tap_ = waits;
    if (Hint) Hint->SetActive(waits);
    if (auto* area = Get<MapTapArea>()) area->SetEnabled(waits);
}

void InteractablePathBlocker::OnEnable() {
    // Made only once, so that OnTapped is bound a single time however often the object is enabled.
    if (!tap_) {
        tap_ = std::make_unique<engine::TapGesture>();
        tap_->BindTo(GetObject());
        tap_->Changed.Add(this, &InteractablePathBlocker::OnTapped);
    }
    engine::Gestures::Add(*tap_);
}

void InteractablePathBlocker::OnDisable() {
    engine::Gestures::Remove(*tap_);
}

void InteractablePathBlocker::Activate(const NodePlacementData& node) {
    SetState(UnlockableState::Active);
    MapManager::Instance()->InteractableActivated(node);
    // Input has to be allowed again here, or the player couldn't give the tap that this state
    // waits for.
    EventSystemSingleton::AllowInput();
}

void InteractablePathBlocker::OnTapped(const engine::Gesture& gesture) {
    if (gesture.State() == engine::GestureState::Ended && StateManager::IsState<State::Map>()) Clear();
}

void InteractablePathBlocker::Clear() {
    // The flag is cleared before anything else happens, so a second tap during the animation can't
    // repeat the sound or tell the MapManager twice. SetState with Active makes the obstacle wait
    // again.
    if (!waits_for_tap_) return;
    WaitForTap(false);
    ZXAudioManager::PlayOneShot(SoundEvent::MapReveal);
    engine::Play(ObstacleAnimator, "Opening", this);
    MapManager::Instance()->InteractableTapped();
    if (LimitInputOnTap) EventSystemSingleton::LimitInput({}, &EventSystemSingleton::AllowInput);
}

// ---- Opening on its own ----

void AnimatedPathBlocker::SetState(UnlockableState state) {
    Show(state, {"Closed", "Open", "Opening", "Closed"});
}

void AnimatedPathBlocker::Activate(const NodePlacementData& node) {
    CurrentState = IsNavBlocked() ? UnlockableState::Active : UnlockableState::Passed;
    if (CurrentState == UnlockableState::Active) EventSystemSingleton::AllowInput();  // the player must win elsewhere
}

void AnimatedPathBlocker::Update() {
    // Goes only from Active to Passed. A node that becomes blocked later doesn't close the way
    // again.
    if (CurrentState == UnlockableState::Active && !IsNavBlocked()) CurrentState = UnlockableState::Passed;
}

void AnimatedPathBlocker::PlaySoundSecretDoorOpen() {
    ZXAudioManager::PlayOneShot(SoundEvent::AmbSeqSecretSiteOpen);
}

}  // namespace game
