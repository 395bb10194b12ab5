/*
 * Takes the server's replies to cheat requests and sees to it that each game state has the right
 * cheats. Small handler templates cover the usual reactions: do nothing, wait a frame, unblock
 * input, or report on a save. DebugConsoleCheats and CheatMenu combine these handlers into
 * components, one handler for each message. CheatsOnConsoleSystem listens for state changes and
 * adds or removes such components and the arena's buttons. A new request needs a handler in the
 * list of the component that shall take its reply.
 */
#pragma once
// The client's side of the requests with which developers change records (data/messages/cheats.h): it takes the
// replies. Only a few replies change something at once; the rest takes effect when the game reloads.

#include "content/types/states.h"
#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "data/messages/cheats.h"
#include "data/messages/player.h"
#include "devtools/developer_mode.h"
#include "engine/base/math.h"
#include "engine/draw/text_style.h"
#include "navigation/state_handlers.h"
#include "online/server_wait.h"

namespace game {

// ---- Replies that need no action, or only unblock input ----

template <class M>
class TakesReply : public IMessageHandler<M, MsgSender::Server> {
    // The reply's content is ignored; the handler exists so that the message has a receiver.
    engine::Routine Handle(typename M::SMsg) override { co_return; }
};
template <class M>
class TakesReplyNextFrame : public IMessageHandler<M, MsgSender::Server> {
    // Differs from TakesReply only in that the routine ends a frame later. Whoever waits for the
    // handler goes on in the next frame.
    engine::Routine Handle(typename M::SMsg) override { co_await engine::NextFrame(); }
};
template <class M>
class EndsWait : public IMessageHandler<M, MsgSender::Server> {
    // For requests whose sender has called ServerWait::Show(), as CheatsArena does. If a reply
    // never comes, this doesn't run, so the sender needs another way to unblock input.
    engine::Routine Handle(typename M::SMsg) override {
        ServerWait::Hide();
        co_await engine::NextFrame();
    }
};

// ---- Replies that also update the client, or show something ----

class MakesShiny : public IMessageHandler<MCheatPlus, MsgSender::Server> {
    // Sets the shiny flag on the creatures that the reply lists, so the change is visible without
    // a reload.
    engine::Routine Handle(MCheatPlus::SMsg reply) override;
};
class AddsExperience : public IMessageHandler<MCheatUserAlmostLevelUp, MsgSender::Server> {
    // The reply carries the rewards of the experience, and these are applied to the client's
    // records directly.
    engine::Routine Handle(MCheatUserAlmostLevelUp::SMsg reply) override;
};

class ShowsRegion : public IMessageHandler<MPvPFindRegion, MsgSender::Server> {
    // Only CheatMenu has this handler, so the pop-up depends on the console being open.
    engine::Routine Handle(MPvPFindRegion::SMsg reply) override;
};

// Reports in the console whether the request has found the save.
void TellOfSave(bool was_found, const std::string& what_happens);
template <class M>
class TellsOfSave : public IMessageHandler<M, MsgSender::Server> {
    // Works for any message whose reply has a Success field. Loading a save has its own handler,
    // EntersSave, because success must also reload the game there.
    engine::Routine Handle(typename M::SMsg reply) override {
        TellOfSave(reply.Success, "Done.");
        co_return;
    }
};
class ListsSaves : public IMessageHandler<MCheatGetCachedSaveList, MsgSender::Server> {
    // Filters the names on the client, with the filter that the server sends back in its reply.
    engine::Routine Handle(MCheatGetCachedSaveList::SMsg reply) override;
};
class EntersSave : public IMessageHandler<MCheatLoadCachedSave, MsgSender::Server> {
    engine::Routine Handle(MCheatLoadCachedSave::SMsg reply) override;
};

// ---- Components that take the replies ----

enum class CachedSaveState { Idle, ShowingCachedSaveList, LoadingCachedSave, CachingCurrentSave, DeletingCachedSave };

// Receives replies whether or not the console is open. It registers with the console when it
// awakes and unregisters when it is destroyed. Unlike CheatMenu, it also takes the replies about
// saved states, mana stones, named creatures and the arena's trophies. CheatMenu in turn has
// handlers for quests, events and material creatures that are missing here.
class DebugConsoleCheats final
    : public ListenerHandlerComponent<
          TakesReplyNextFrame<MCheatCurrency>, TakesReplyNextFrame<MCheatRune>, TakesReply<MCheatAddManaStone>,
          TakesReplyNextFrame<MCheatMedals>, TakesReplyNextFrame<MCheatEggs>, TakesReplyNextFrame<MCheatIncubator>,
          TakesReplyNextFrame<MCheatAllMonsters>, TakesReplyNextFrame<MCheatGetMonsters>,
          TakesReplyNextFrame<MCheatMonstersMaxLevel>, TakesReplyNextFrame<MCheatMonstersMaxRarity>, MakesShiny,
          TakesReplyNextFrame<MCheatPlayerLevel>, AddsExperience, TakesReplyNextFrame<MCheatNextCavern>,
          TakesReplyNextFrame<MCheatNextChapter>, TakesReplyNextFrame<MCheatAllCaverns>,
          TakesReplyNextFrame<MCheatUnlockNode>, TakesReplyNextFrame<MCheatPendingRewards>, TakesReply<MCheatCohort>,
          TakesReplyNextFrame<MCheatResetUser>, TakesReply<MCheatResetLoginCalendars>,
          TakesReply<MCheatFinishDailySubscription>, EndsWait<MCheatPvP>, EndsWait<MCheatPvPTrophies>,
          EndsWait<MCheatAddSeasonTrophies>, EntersSave, TellsOfSave<MCheatCacheCurrentSave>, ListsSaves,
          TellsOfSave<MCheatDeleteCachedSave>, TakesReplyNextFrame<MReportProfaneName>> {
public:
    CachedSaveState CurrentCachedSaveState = CachedSaveState::Idle;

    DESCRIBE(DebugConsoleCheats, base(engine::Component))

private:
    void OnListenerAwake() override;
    void OnListenerDestroy() override;
};

// Part of the console's template: takes the replies while the console is open.
class CheatMenu final
    : public ListenerHandlerComponent<
          TakesReplyNextFrame<MCheatCurrency>, TakesReplyNextFrame<MCheatRune>, TakesReplyNextFrame<MCheatMedals>,
          TakesReplyNextFrame<MCheatEggs>, TakesReplyNextFrame<MCheatIncubator>, TakesReplyNextFrame<MCheatAllMonsters>,
          TakesReplyNextFrame<MCheatMaterialMonsters>, TakesReplyNextFrame<MCheatMonstersMaxLevel>,
          TakesReplyNextFrame<MCheatMonstersMaxRarity>, MakesShiny, TakesReplyNextFrame<MCheatPlayerLevel>,
          AddsExperience, TakesReplyNextFrame<MCheatNextCavern>, TakesReplyNextFrame<MCheatNextChapter>,
          TakesReplyNextFrame<MCheatAllCaverns>, TakesReplyNextFrame<MCheatUnlockNode>,
          TakesReplyNextFrame<MCheatPendingRewards>, TakesReply<MCheatCohort>, TakesReplyNextFrame<MCheatResetUser>,
          TakesReply<MCheatResetQuest>, TakesReply<MCheatQuestAlmostComplete>,
          TakesReply<MCheatChallengeAlmostComplete>, TakesReply<MCheatResetSeasonalEvents>,
          TakesReply<MCheatResetChallengeEvents>, TakesReply<MCheatResetLoginCalendars>, ShowsRegion> {
public:
    DESCRIBE(CheatMenu, base(engine::Component))
};

// ---- The system that creates them ----

class CheatsOnConsoleSystem final
    : public ListenerHandlerSingleton<CheatsOnConsoleSystem, IStateHandler<State::Map>, IStateHandler<State::Hub>,
                                      IStateHandler<State::Battle>, IStateHandler<State::BattlePvP>,
                                      IStateHandler<State::PvPArena>> {
public:
    void AddMenuCheats();  // no-op if these cheats exist already
    // Removes each of the two components only if it is there, so it can be called at any time.
    void RemoveMenuCheats();
    void AddBattleCheats();  // those of battle_cheats.h
    void RemoveBattleCheats();
    // Calling it with true again replaces the buttons; with false it only removes them.
    void ShowArenaCheats(bool show);  // buttons over the arena's screen, if DeveloperMode::HasButtons is set

    // The first parameter does no more than select the overload for its state. The map and the hub
    // lead to the same call, and going from one to the other adds nothing twice.
    void OnEnterState(State::Map, State::Type) override { AddMenuCheats(); }
    void OnEnterState(State::Hub, State::Type) override { AddMenuCheats(); }
    // The menu cheats stay when the player leaves the map or the hub, so replies that arrive
    // during a battle or on another screen still find their handlers.
    void OnExitState(State::Map, State::Type) override {}
    void OnExitState(State::Hub, State::Type) override {}
    // Battle cheats, by contrast, last exactly as long as the battle. The story's battles and
    // those in the arena share them, and each state must both add and remove them.
    void OnEnterState(State::Battle, State::Type) override { AddBattleCheats(); }
    void OnExitState(State::Battle, State::Type) override { RemoveBattleCheats(); }
    void OnEnterState(State::BattlePvP, State::Type) override { AddBattleCheats(); }
    void OnExitState(State::BattlePvP, State::Type) override { RemoveBattleCheats(); }
    void OnEnterState(State::PvPArena, State::Type) override { ShowArenaCheats(true); }
    // Goes through the same method as entering, which destroys the buttons before it looks at its
    // argument.
    void OnExitState(State::PvPArena, State::Type) override { ShowArenaCheats(false); }

    DESCRIBE(CheatsOnConsoleSystem)

private:
    // The copy of the buttons' template. It hangs below the system's own object rather than the
    // arena's screen, so it has to be destroyed explicitly on leaving.
    engine::Ref<engine::Object> arena_cheats_;
};

// Part of the console's template, without any effect.
class ConsoleActivationButton final : public MonoSingleton<ConsoleActivationButton> {
public:
    engine::TextStyle style;
    engine::Rect rect;

    // Starts switched off; Toggle() is what switches it on.
    void Awake() override { SetEnabled(false); }
    void Toggle() { SetEnabled(!Enabled()); }

    DESCRIBE(ConsoleActivationButton, base(engine::Component), method(Toggle))
};

}  // namespace game
