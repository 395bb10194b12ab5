#pragma once
// The two houses, which argue about another question each month. Creatures that move into the player's house win points
// for it, and leave the player for good. At the end of the month, players who took part get a reward, and a better one
// if their house has won. The screen lies on top of the collection.

#include "content/types/states.h"
#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "data/messages/events.h"
#include "data/messages/monsters.h"
#include "engine/scene/reference.h"
#include "frame/auto_open_screen.h"
#include "navigation/state_handlers.h"
#include "online/clock/timer_manager.h"

namespace game {

class ConversionContent;
class MonsterData;

class ConversionSystem final
    : public ListenerHandlerSingleton<ConversionSystem, IMessageHandler<MFactionCheckSeasonRewards, MsgSender::Server>,
                                      IMessageHandler<MFactionAddedUpdate, MsgSender::Server>,
                                      IMessageHandler<MFactionChooseFaction, MsgSender::Server>,
                                      IMessageHandler<MConvertMonsters, MsgSender::Server>,
                                      IStateHandler<State::Conversion>, IStateDataHandler<State::Conversion>>,
      public IAutoOpenScreen {
public:
    using Monsters = std::vector<std::shared_ptr<MonsterData>>;

    // ---- Creatures that can move in ----
    static Monsters GetCandidates();  // the least valuable first, locked ones last
    static Monsters GetSelected();
    // Returns null if the creature can move in, or else the id of a text that says why it can't.
    static const char* WhyNot(const MonsterData& monster);
    void ToggleMonster(MonsterData& monster, const engine::Component* tile);
    struct Projection {
        int Reputation = 0, Tokens = 0;
    };
    static Projection Project(const Monsters& monsters);
    static void AskToDonate(const Monsters& monsters);  // opens a pop-up of the collection's screen
    void Donate(const Monsters& monsters, DonationOption option);

    // ---- The end of a month ----
    struct PendingSeasonRewards {
        bool Show = false, Won = false;
        std::string Chest, SeasonID;
        std::vector<RewardData> Rewards;
    };
    bool HasSeasonEndedWithParticipation() const;  // the player took part last month, but isn't paid yet
    void ShowConversionState();
    void ShowPendingReward();

    engine::Ref<ConversionContent> Content;  // null unless the screen is loaded

    bool AutoOpen() override;
    engine::Routine LoadStateData() override;
    engine::Routine UnloadStateData() override;
    void OnEnterState(State::Conversion, State::Type previousState) override;
    void OnExitState(State::Conversion, State::Type nextState) override;

    DESCRIBE(ConversionSystem, base(engine::Component))

private:
    engine::Routine Handle(MFactionCheckSeasonRewards::SMsg reply) override;
    engine::Routine Handle(MFactionAddedUpdate::SMsg push) override;
    engine::Routine Handle(MFactionChooseFaction::SMsg reply) override;
    engine::Routine Handle(MConvertMonsters::SMsg reply) override;
    engine::Routine CheckSeasonRewards();
    void CountDown();
    engine::Routine CheckSeasonRewardsThenShow();
    void Deselect();

    PendingSeasonRewards PendingRewards;
    bool WaitingForSeasonRewards = false;
    TimerManager::TimerHandle SeasonTimerHandle;
    std::string shown_season_;
    double shown_day_ = 0;
};

}  // namespace game
