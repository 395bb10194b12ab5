/*
 * Sends a revival request and holds the routine until the reply arrives or the wait ends.
 * DoRevive() and Handle() meet only through the two flags: the first clears them and waits, the
 * second sets them.
 */
#include "combat/hud/combat_reviver.h"

#include "battle/battle_sound.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "content/util/time_text.h"
#include "data/layer/reward_receiver.h"
#include "engine/scene/reference.h"
#include "online/orvane_accounts.h"
#include "online/server_wait.h"

namespace game {

REGISTER(CombatReviver)

void CombatReviver::OnStart() {
    if (ReviveCostText)
        ReviveCostText->SetContent(UtilityMethods::LocaliseNumberSeperators(Global::GConfig->ReviveCost));
    SReviveAttemptReceived = CanRevive = false;
}

engine::Routine CombatReviver::DoRevive(std::function<void()> SuccessCallback) {
    // A true left over from an earlier revival would end the wait at once.
    SReviveAttemptReceived = CanRevive = false;
    ServerWait::Show();
    Dispatcher::Send(MReviveAttempt::CMsg{.UserID = OrvaneAccounts::UserID()});
    WaitForServerResponse answer([this] { return SReviveAttemptReceived; }, "MReviveAttempt", Global::NetworkTimeOut);
    co_await answer;
    // CanRevive tells an approval from a wait that ended without one.
    if (!CanRevive || !SuccessCallback) co_return;
    SuccessCallback();
    PlayBattleSound(SoundEvent::CurrencySpent);
}

engine::Routine CombatReviver::Handle(MReviveAttempt::SMsg reply) {
    // Applied before the flags are set, so SuccessCallback runs with the results in place.
    RewardReceiver::ApplyRewards(reply.Results);
    ServerWait::Hide();
    SReviveAttemptReceived = CanRevive = true;
    co_return;
}

}  // namespace game
