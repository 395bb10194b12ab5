#pragma once
// Asks whether the game may send reminders, with a reward for the first yes. If the player answers "later", the
// question doesn't come back for a day.

#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "data/messages/player.h"
#include "engine/scene/reference.h"
#include "engine/ui/text.h"

namespace game {

class CurrencyFlyUp;

enum class eTextType { Default, DailySubscription };  // what the question is about

class PushNotificationPopup final : public engine::Component {
public:
    static constexpr double PopUpDayGap = 86400;  // seconds
    static inline eTextType TextType = eTextType::Default;
    static bool IsOpen();

    void Show();
    void Allow();
    void Later();

    DESCRIBE(PushNotificationPopup, base(engine::Component), fields(rewardText, DefaultText, DailySubscriptionText),
             method(Allow, Later))

private:
    engine::Routine WaitForReward();

    engine::Ref<engine::Text> rewardText;
    engine::Ref<engine::Object> DefaultText, DailySubscriptionText;
};

// Receives the reward from the server when the player has agreed.
class PushNotificationMsgListener final
    : public ListenerHandlerComponent<IMessageHandler<MUserPushNotificationReward, MsgSender::Server>,
                                      IMessageHandler<MUserPushNotificationStashReward, MsgSender::Server>> {
public:
    engine::Routine ApplyRewards(std::vector<RewardData> rewards);
    engine::Routine PlayParticleTransitionClaimAll(std::vector<RewardData> rewards,
                                                   engine::Ref<engine::Object> rewardTransform);

    DESCRIBE(PushNotificationMsgListener, base(engine::Component), fields(RewardsFlyUp))

private:
    engine::Routine Handle(MUserPushNotificationReward::SMsg reply) override;
    engine::Routine Handle(MUserPushNotificationStashReward::SMsg reply) override;

    engine::Ref<CurrencyFlyUp> RewardsFlyUp;
};

}  // namespace game
