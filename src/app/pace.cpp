#include "app/pace.h"

#include "board/system/drop_collection_system.h"
#include "combat/system/combat_system_base.h"
#include "core/state/state_manager.h"
#include "engine/core/clock.h"
#include "engine/ui/input.h"
#include "start/splash_screen.h"
#include "tutorial/dialogue/dialogue_system.h"
#include "tutorial/dialogue/statement.h"

namespace app {
namespace {

constexpr int kStepsOfLoading = 8;   // for one picture
constexpr double kRestBegins = 10;   // seconds: longer than an egg takes to hatch
constexpr double kSleepBegins = 22;  // nobody has looked for a while
constexpr int kLeftOutAtRest = 2;    // pictures, before the next one is shown
constexpr int kLeftOutAsleep = 5;

double PicturesApart() {
    return 1.0 / engine::Clock::TargetFrameRate();
}

// And doesn't just wait for a tap.
bool IsSomebodySpeaking() {
    if (game::DialogueSystem::IsNull() || !game::DialogueSystem::Instance()->IsRunning()) return false;
    const game::Statement* statement = game::DialogueSystem::Instance()->CurrentStatement();
    return !statement || !statement->WaitingForInput;
}

// And the board doesn't just wait for the player's move; in a lesson a hand shows him how. When the board has gone,
// only the result is left to look at.
bool IsFighting() {
    const game::DropCollectionSystem* board = game::DropCollectionSystem::TypedInstance();
    if (!board || game::CombatSystemBase::IsNull() || game::CombatSystemBase::Instance()->Paused) return false;
    return !board->IsMoveAwaited() || !board->IsAtRest() || board->AutoPlay ||
           game::DialogueSystem::IsTutorialRunning();
}

bool SomethingGoesOn() {
    return !engine::Input::IsQuiet() || game::SplashScreen::IsShown() || game::StateManager::IsNull() ||
           game::StateManager::IsChangingState() || IsFighting() || IsSomebodySpeaking();
}

}  // namespace

void Pace::Watch() {
    is_loading_ = game::SplashScreen::IsIntroducing();
    if (SomethingGoesOn()) busy_at_ = engine::Clock::RealNow();
}

double Pace::Frame() const {
    return is_loading_ ? PicturesApart() / kStepsOfLoading : PicturesApart();
}

bool Pace::IsPictureDue() {
    const double now = engine::Clock::RealNow();
    constexpr double kNearly = 0.99;
    if (is_loading_ && now - shown_at_ < PicturesApart() * kNearly) return false;
    const double rest = now - busy_at_;
    if (rest > kRestBegins && left_out_ < (rest > kSleepBegins ? kLeftOutAsleep : kLeftOutAtRest)) {
        ++left_out_;
        return false;
    }
    left_out_ = 0;
    shown_at_ = now;
    ++pictures_;
    return true;
}

}  // namespace app
