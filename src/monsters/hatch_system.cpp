#include "monsters/hatch_system.h"

#include <algorithm>

#include "core/input_gate.h"
#include "data/messages/rewards.h"
#include "monsters/hatch/egg_hatch.h"
#include "navigation/busy.h"
#include "navigation/state_manager.h"
#include "navigation/state_root_component.h"
#include "online/orvane_accounts.h"
#include "rewards/gacha/gacha_system.h"

using engine::Routine;

namespace game {

SYSTEM(HatchSystem)

namespace {

using Monster = std::shared_ptr<MonsterData>;

// The rarest creatures come first; among those of one rarity, the shiny ones.
void SortByWorth(std::vector<Monster>& monsters) {
    std::ranges::stable_sort(monsters, std::greater(), [](const Monster& monster) {
        return std::pair(*monster->Rarity, *monster->InitData->IsShiny);
    });
}

// Returns the map or the town, whichever lies below the present screen.
State::Type MapOrHub() {
    return StateManager::CurrentMajorState() == State::Map() ? State::Type(State::Map()) : State::Type(State::Hub());
}

}  // namespace

Routine HatchSystem::LoadStateData() {
    EggHatchRef = ScreenContent<EggHatch>(State::Hatch());
    if (EggHatchRef) EggHatchRef->GetObject()->SetActive(false);
    co_return;
}

Routine HatchSystem::UnloadStateData() {
    EggHatchRef = nullptr;
    co_return;
}

void HatchSystem::OnEnterState(State::Hatch, State::Type previousState) {
    SourceState = previousState;
    Start(HatchEgg(PendingMonsters, PendingEggPID));
}

void HatchSystem::OnExitState(State::Hatch, State::Type) {
    if (EggHatchRef) EggHatchRef->GetObject()->SetActive(false);
    PendingMonsters.clear();
    PendingEggPID = 0;
    Waiting = false;
    SourceStateOverride = State::Invalid();
    if (!GachaSystem::IsNull()) GachaSystem::Instance()->PendingGachaData = nullptr;
}

Routine HatchSystem::HatchEgg(std::vector<Monster> monsters, unsigned eggPID) {
    const bool in_tutorial = IsTutorialRunning();
    std::erase(monsters, nullptr);
    if (const engine::Ref<EggHatch> scene = EggHatchRef; scene && !monsters.empty()) {
        scene->GetObject()->SetActive(true);
        SortByWorth(monsters);
        // If the screen is closed during the show, the show is stopped, and this routine with it.
        co_await scene->Start(monsters.size() == 1 ? scene->HatchEgg(monsters.front(), eggPID)
                                                   : scene->HatchMega(monsters.front(), monsters, eggPID));
    }
    EventSystemSingleton::AllowInput();
    // The change to this screen may still be running, and ChangeState does nothing until it ends.
    co_await engine::Until([] { return !StateManager::IsChangingState(); });
    if (SourceStateOverride != State::Invalid())
        SourceState = std::exchange(SourceStateOverride, State::Type(State::Invalid()));
    if (StateManager::IsState<State::Hatch>()) Leave(in_tutorial);
}

void HatchSystem::Leave(bool in_tutorial) {
    State::Type target = SourceState;
    if (SourceState == State::Shop()) {
        MConfirmGacha::CMsg seen{.UserID = OrvaneAccounts::UserID()};
        for (const Monster& monster : PendingMonsters) seen.PIDs.push_back(monster->TID);
        Dispatcher::Send(std::move(seen));
    } else if (SourceState == State::Gacha()) {
        if (!in_tutorial && !IsTutorialRunning()) GachaSystem::Instance()->CheckRetainStateOnEnter();
    } else if (SourceState == State::ChallengeEvent() || SourceState == State::SeasonalEvent()) {
        target = MapOrHub();
    } else if (SourceState == State::TeamBuildingSelect()) {
        target = State::TeamBuildingDrafts();
    } else if (SourceState == State::LoginCalendar()) {
        // Return to the calendar where the player has just claimed the creature, although "back" never leads there.
        if (!StateManager::Instance()->IsStateIndependant<State::LoginCalendar>())
            return StateManager::ChangeState<State::LoginCalendar>();
        target = MapOrHub();
    }
    if (!target || target == State::Invalid() || target.IsDisallowedAsPrevious()) target = State::Previous();
    StateManager::ChangeState(target);
}

}  // namespace game
