#pragma once
// Runs the nests, where eggs rest until they hatch, and their screen. On other screens, too, it notices when an egg is
// ready, and lights a badge.
//
// Tutorials can refer to an egg in the basket by name: "EggButton-572465059" has the egg's PID in it.

#include <map>

#include "content/types/states.h"
#include "content/types/vocabulary.h"
#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "data/layer/reward_receiver.h"
#include "data/messages/monsters.h"
#include "engine/core/event.h"
#include "navigation/state_handlers.h"
#include "online/clock/timer_manager.h"

namespace game {

class Incubator;
class IncubatorContent;
class MonsterData;
class PlayerIncubatorData;

class IncubatorSystem final
    : public ListenerHandlerSingleton<
          IncubatorSystem, IMessageHandler<MBeginIncubation, MsgSender::Server>,
          IMessageHandler<MEndIncubation, MsgSender::Server>, IMessageHandler<MSkipIncubation, MsgSender::Server>,
          IMessageHandler<MInstantHatching, MsgSender::Server>,
          IMessageHandler<MIncubationHatchery2xBooster, MsgSender::Server>,
          IMessageHandler<MSellEggs, MsgSender::Server>, IStateHandler<State::Incubation>,
          IStateDataHandler<State::Incubation>, IRewardHandler<RewardIncubator, RewardEgg>> {
public:
    struct EggArgs {
        unsigned EggPID = 0;
    };
    engine::Event<const EggArgs&> EggSelectedEvent;
    engine::Event<> SkipIncubationTappedEvent;

    static constexpr int kMostIncubators = 6;  // in total, with those that were bought

    engine::Ref<IncubatorContent> Content;  // null while the screen isn't loaded
    bool Initialised = false;
    static std::shared_ptr<PlayerIncubatorData> GetFreeIncubator();  // null if there is an egg in every nest
    static bool HasHatchableEgg();
    static bool HasEggForFreeIncubator();  // there is an egg in the basket, and a free nest

    // ---- Pages ----
    int CurrentPageIndex = 0;
    void PopulateIncubators();
    void PopulateIncubator(std::shared_ptr<PlayerIncubatorData> data, Incubator& widget);
    void UpdatePages();
    void PreviousPage() { TurnPage(-1); }
    void NextPage() { TurnPage(1); }
    void ScrollToTop();

    // ---- Eggs ----
    void EggSelected(unsigned eggPID);
    void EggSellSelected(unsigned eggPID);
    bool EggSellMode = false;
    void GotoSellMode();
    void LeaveSellMode();
    void UpdateSellEggProjection();

    void IncubatorFinished(std::shared_ptr<PlayerIncubatorData> data);
    void OnBoosterActivate(BoosterType type) { TellBooster(type, true); }
    void OnBoosterDeactivate(BoosterType type) { TellBooster(type, false); }

    engine::Routine LoadStateData() override;
    engine::Routine UnloadStateData() override;
    void OnEnterState(State::Incubation, State::Type previousState) override;
    void OnExitState(State::Incubation, State::Type nextState) override;
    void OnRewardReceived(const RewardData& reward) override;

    DESCRIBE(IncubatorSystem, base(engine::Component))

private:
    void OnAwake() override;
    engine::Routine Initialise();
    engine::Routine Handle(MBeginIncubation::SMsg reply) override;
    engine::Routine Handle(MEndIncubation::SMsg reply) override;
    engine::Routine Handle(MSkipIncubation::SMsg reply) override;
    engine::Routine Handle(MInstantHatching::SMsg reply) override;
    engine::Routine Handle(MIncubationHatchery2xBooster::SMsg reply) override;
    engine::Routine Handle(MSellEggs::SMsg reply) override;

    void TurnPage(int by);
    void TellBooster(BoosterType type, bool begins);
    void Follow(const std::shared_ptr<PlayerIncubatorData>& data);
    Incubator* Refresh(int incubatorID);
    static std::shared_ptr<MonsterData> Hatched(const std::string& monster);
    static void ShowHatching(std::shared_ptr<MonsterData> monster, unsigned eggPID);

    std::map<int, TimerManager::TimerHandle> timers_;  // by nest id; each runs until the egg there is ready
};

}  // namespace game
