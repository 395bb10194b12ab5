#pragma once
// The two houses and their question of the month. Whoever moves into the player's house counts as an argument; he
// leaves for good. At the end of a month both houses are paid, the one that was right better. The screen lies over the
// collection.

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
class MonsterInitData;
class Surprise;

class ConversionSystem final
    : public ListenerHandlerSingleton<ConversionSystem, IMessageHandler<MFactionCheckSeasonRewards, MsgSender::Server>,
                                      IMessageHandler<MFactionAddedUpdate, MsgSender::Server>,
                                      IMessageHandler<MFactionChooseFaction, MsgSender::Server>,
                                      IMessageHandler<MConvertMonsters, MsgSender::Server>,
                                      IStateHandler<State::Conversion>, IStateDataHandler<State::Conversion>>,
      public IAutoOpenScreen {
public:
    using Monsters = std::vector<std::shared_ptr<MonsterData>>;

    // ---- Who moves in ----
    static Monsters GetCandidates();  // those who are missed least come first
    static Monsters GetSelected();
    // Null: he may go. Else the text that says why he stays.
    static const char* WhyNot(const MonsterData& monster);
    void ToggleMonster(MonsterData& monster, const engine::Component* tile);
    struct Projection {
        int Reputation = 0, Tokens = 0;
    };
    static Projection Project(const Monsters& monsters);
    static void AskToDonate(const Monsters& monsters);  // on any screen with the collection
    void Donate(const Monsters& monsters, DonationOption option);

    // ---- The end of a month ----
    struct PendingSeasonRewards {
        bool Show = false, Won = false;
        std::string Chest, SeasonID;
        std::vector<RewardData> Rewards;
        std::shared_ptr<Surprise> Secret;  // until the player has opened the chest
    };
    bool HasSeasonEndedWithParticipation() const;  // the last one, and it isn't paid yet
    void ShowConversionState();
    void ShowPendingReward();

    engine::Ref<ConversionContent> Content;  // while it is loaded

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
