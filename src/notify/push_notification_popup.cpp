/*
 * Puts the question about reminders to the player and handles the server's reply to a yes. Show()
 * withdraws the consent until there is an answer. Later() closes the prompt and sets the earliest
 * time for the next one, while Allow() turns reminders on and requests the reward, with the prompt
 * still open. The reply reaches PushNotificationMsgListener, which closes the prompt and pays out.
 * Both classes share is_answered: Allow() clears it, the reply sets it, and WaitForReward()
 * watches it.
 */
#include "notify/push_notification_popup.h"

#include "content/config/client_config.h"
#include "content/global.h"
#include "content/localisation/localise.h"
#include "content/types/object_type.h"
#include "content/types/sound_event.h"
#include "data/layer/reward_receiver.h"
#include "data/records/user_data.h"
#include "data/rules/lookup.h"
#include "data/rules/reward_strings.h"
#include "frame/pop_up_handler.h"
#include "notify/push_notification_stat_listener.h"
#include "notify/push_notification_system.h"
#include "online/clock/timer_manager.h"
#include "online/orvane_accounts.h"
#include "online/server_wait.h"
#include "rewards/hud/currency_fly_up.h"

namespace game {

REGISTER(PushNotificationPopup)
REGISTER(PushNotificationMsgListener)

namespace {

bool is_answered = true;  // false from Allow() until the server replies

// Notes that the player has agreed to get messages from the developers.
void AcceptDeveloperMessages() {
    // Initialises directly, without the battle or lesson that CheckInitialization() requires.
    RemoteNotificationSystem::Instance()->Initialise();
    PushNotificationStatListener::Instance()->ShownNotificaionPopUpOnTutorial = false;
}

}  // namespace

bool PushNotificationPopup::IsOpen() {
    const auto* prompt = engine::Object::FindFirst<PushNotificationPopup>();
    // The component can be in the scene while the prompt is closed, so finding it isn't enough.
    return prompt && PopUpHandler::Instance()->IsOpen(*prompt);
}

void PushNotificationPopup::Show() {
    // The text type is good for one showing: reading it also resets it, so that the next question
    // is the general one again unless the caller sets the type anew.
    const bool is_about_delivery = std::exchange(TextType, eTextType::Default) == eTextType::DailySubscription;
    if (DefaultText) DefaultText->SetActive(!is_about_delivery);
    if (DailySubscriptionText) DailySubscriptionText->SetActive(is_about_delivery);
    PushNotificationSystem::Instance()->ActiveAllPushNotifications(false);  // until the player agrees
    PushNotificationSystem::Instance()->SetNotificationAllowStatus(false);

    // Only the first consent is rewarded. The player's record knows of it even if the game ended right after the
    // payment.
    std::vector<RewardData> rewards;
    if (!UtilityMethods::User()->GenericDataValues.Find("NotificationReward"))
        rewards = UtilityMethods::GetRewardsFromString(Global::CConfig->PushNotificationReward,
                                                       RewardSourceType::EnablePushNotification);
    if (!rewardText) return;
    rewardText->GetObject()->SetActive(!rewards.empty());
    // The text names only the quantity of the first reward: with rewards of 50 and 10, it says 50.
    if (!rewards.empty()) rewardText->SetContent(Localise("LOC_PN_MODAL_REWARD", rewards[0].Quantity));
}

void PushNotificationPopup::Allow() {
    // Comes before the request, so that this moment counts as used even if the server never
    // replies.
    PushNotificationStatListener::Instance()->OnAnswered();
    ServerWait::Show();
    PushNotificationSystem::Instance()->SetNotificationsEnabled(true);  // the main switch may have been off
    PushNotificationSystem::Instance()->SetNotificationAllowStatus(true);
    PushNotificationSystem::Instance()->ActiveAllPushNotifications(true);
    // Has to be false before the wait starts. Otherwise WaitForReward() would find the true from
    // the start of the game or an earlier reply, and end at once.
    is_answered = false;
    Dispatcher::Send(MUserPushNotificationReward::CMsg{.UserID = OrvaneAccounts::UserID()});
    Start(WaitForReward());
}

engine::Routine PushNotificationPopup::WaitForReward() {
    WaitForServerResponse reply([] { return is_answered; }, "MUserPushNotificationReward", Global::NetworkTimeOut);
    co_await reply;
    // After a reply, the handler has already hidden the waiting screen. After a timeout the prompt
    // stays open, so the player can answer again; the consent from Allow() remains in force.
    if (reply.TimedOut) ServerWait::Hide();
}

void PushNotificationPopup::Later() {
    PushNotificationStatListener::Instance()->OnAnswered();
    PopUpHandler::Instance()->RemovePopUp(*this);
    PopUpHandler::Instance()->OnPushNotificationsClosedEvent.Raise();
    // An answer at time 1,000,000 keeps CanShowNotificationPopup() false until 1,086,400, whatever
    // the next moment to ask is.
    PushNotificationSystem::Instance()->SetNotificationPopUpNextAppearanceTime(TimerManager::GetTime() + PopUpDayGap);
}

// ---- The reward for agreeing ----

engine::Routine PushNotificationMsgListener::Handle(MUserPushNotificationReward::SMsg reply) {
    // Ends the wait in WaitForReward(). A reply that arrives after the timeout is still handled in
    // full.
    is_answered = true;
    ServerWait::Hide();
    PushNotificationSystem::Instance()->SetNotificationRewardStatus(true);
    if (const auto* prompt = engine::Object::FindFirst<PushNotificationPopup>())
        PopUpHandler::Instance()->RemovePopUp(*prompt);
    PopUpHandler::Instance()->OnPushNotificationsClosedEvent.Raise();
    if (reply.Rewards.empty()) co_return;
    AcceptDeveloperMessages();
    co_await ApplyRewards(std::move(reply.Rewards));
}

engine::Routine PushNotificationMsgListener::Handle(MUserPushNotificationStashReward::SMsg reply) {
    // Without success the status stays as it is, so NoteConsent() sends the request again next
    // time. The consent itself holds either way.
    if (reply.Success) PushNotificationSystem::Instance()->SetNotificationRewardStatus(true);
    AcceptDeveloperMessages();
    co_return;
}

engine::Routine PushNotificationMsgListener::ApplyRewards(std::vector<RewardData> rewards) {
    // The rewards are credited before the animation starts, so the player gets them even if there
    // is no RewardsFlyUp to show them.
    RewardReceiver::ApplyRewards(rewards);
    if (!RewardsFlyUp) co_return;
    RewardsFlyUp->DisplayRewardPanels(rewards, 0.85f, true, 0.5f);
    co_await PlayParticleTransitionClaimAll(std::move(rewards), GetObject());
}

// Both parameters are taken by value, so that they live in the coroutine's own frame while it
// waits for the animation.
engine::Routine PushNotificationMsgListener::PlayParticleTransitionClaimAll(
    std::vector<RewardData> rewards, engine::Ref<engine::Object> rewardTransform) {
    // Adds up the entries of one kind: soft currency of 100 and 50 and hard currency of 5 give 150
    // coins and 5 gems. A kind that doesn't occur gives 0.
    const auto gained = [&rewards](int kind) {
        int sum = 0;
        for (const RewardData& reward : rewards) sum += reward.RewardType == kind ? reward.Quantity : 0;
        return sum;
    };
    const int coins = gained(ZXObjectType::SoftCurrency), gems = gained(ZXObjectType::HardCurrency);
    RewardsFlyUp->InitialseCurrencyRewards(rewards, rewardTransform, nullptr, rewardTransform, nullptr, coins, gems,
                                           SoundEvent::AchievementReward);
    co_await RewardsFlyUp->Start(RewardsFlyUp->Activate());
}

}  // namespace game
