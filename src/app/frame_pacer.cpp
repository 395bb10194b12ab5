#include "app/frame_pacer.h"

#include <algorithm>
#include <chrono>
#include <ctime>
#include <thread>
#include <utility>

#include "board/system/drop_collection_system.h"
#include "combat/system/combat_system_base.h"
#include "content/types/state_type.h"
#include "devtools/background_work.h"
#include "engine/core/clock.h"
#include "engine/ui/input.h"
#include "navigation/busy.h"
#include "navigation/state_manager.h"
#include "start/splash_screen.h"
#include "tutorial/dialogue/dialogue_system.h"
#include "tutorial/dialogue/statement.h"

namespace app {
namespace {

constexpr double kLongestFrame = 0.25;  // seconds; otherwise the game would jump ahead after the machine has slept
constexpr int kStepsOfLoading = 8;      // while the name of the game appears: frames for each one that is shown
// Seconds without activity after which fewer frames are shown.
constexpr double kStillBegins = 4;
constexpr double kRestBegins = 10;   // longer than an egg takes to hatch
constexpr double kSleepBegins = 22;  // by now the player is probably looking elsewhere

double PicturesApart() {
    return 1.0 / engine::Clock::TargetFrameRate();
}

// True during a conversation, except while it waits for a tap.
bool IsDialogueAnimating() {
    if (!game::IsDialogueRunning()) return false;
    const game::Statement* statement = game::DialogueSystem::Instance()->CurrentStatement();
    return !statement || !statement->WaitingForInput;
}

// False in a pause, and once the board is gone, because only the result is left to look at. Also false while the board
// waits for the player's move, unless auto play is on, or a lesson is running, in which a hand shows the move.
bool IsFighting() {
    const game::DropCollectionSystem* board = game::DropCollectionSystem::TypedInstance();
    if (!board || game::CombatSystemBase::IsNull() || game::CombatSystemBase::Instance()->Paused) return false;
    return !board->IsMoveAwaited() || !board->IsAtRest() || board->AutoPlay || game::IsTutorialRunning();
}

bool SomethingGoesOn() {
    return engine::Input::HasPendingInput() || game::SplashScreen::IsShown() || game::StateManager::IsNull() ||
           game::StateManager::IsChangingState() || IsFighting() || IsDialogueAnimating();
}

// True on the map, in the town, and in a battle. On other screens an egg may hatch, or a wheel may turn.
bool OnlyLeavesMove() {
    return game::StateManager::IsState<game::State::Map>() || game::StateManager::IsState<game::State::Hub>() ||
           game::DropCollectionSystem::TypedInstance();
}

// Returns how many frames to skip before the next one is shown.
int FramesToSkip(double idle_seconds) {
    if (idle_seconds > kSleepBegins) return 5;
    if (idle_seconds > kRestBegins) return 2;
    return idle_seconds > kStillBegins && OnlyLeavesMove() ? 1 : 0;
}

}  // namespace

double FramePacer::Now() {
    timespec now;
    clock_gettime(CLOCK_BOOTTIME, &now);
    return double(now.tv_sec) + double(now.tv_nsec) * 1e-9;
}

double FramePacer::Wait(bool fast) {
    Watch();
    if (fast) {
        game::WaitForBackgroundWork();
        return PicturesApart();
    }
    // Don't catch up after a late frame: that would shorten the next ones.
    const double before = Now();
    due_ = std::max(due_ + Frame(), before);
    std::this_thread::sleep_for(std::chrono::duration<double>(due_ - before));
    const double now = Now(), since = now - std::exchange(last_, now), passed = std::min(since, kLongestFrame);
    engine::Clock::AddTimeWithoutFrames(since - passed);
    return passed;
}

void FramePacer::Watch() {
    is_loading_ = game::SplashScreen::IsIntroducing();
    if (SomethingGoesOn()) busy_at_ = engine::Clock::RealNow();
}

double FramePacer::Frame() const {
    return is_loading_ ? PicturesApart() / kStepsOfLoading : PicturesApart();
}

bool FramePacer::IsPictureDue() {
    const double now = engine::Clock::RealNow();
    constexpr double kMinPartOfInterval = 0.99;
    if (is_loading_ && now - shown_at_ < PicturesApart() * kMinPartOfInterval) return false;
    if (skipped_ < FramesToSkip(now - busy_at_)) {
        ++skipped_;
        return false;
    }
    skipped_ = 0;
    shown_at_ = now;
    ++pictures_;
    return true;
}

}  // namespace app
