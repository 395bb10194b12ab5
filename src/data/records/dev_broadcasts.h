#pragma once
// Messages and gifts from the developers, to one player or to all. The client receives them at login and while the game
// is running. They are only copied to the player's own inbox and stash when the player opens these.

#include "content/localisation/localisation_manager.h"
#include "data/records/pending_rewards_data.h"
#include "data/records/user_message.h"
#include "loot/reward_container.h"

namespace game {

using TextByLanguage = engine::OrderedMap<Language, std::string>;

class DevUserMessageData final : public ListDataObject<DevUserMessageData> {
public:
    std::string ID;
    TextByLanguage Subject, Message;
    bool Urgent = false;       // pops up by itself, but only after it has been copied to the inbox
    double TimeStamp = 0;      // when it was sent; server time
    double ValidDuration = 0;  // seconds after TimeStamp
    bool ShowReply = false;

    std::string DBKey() const override { return ID; }
    bool FromDBDictionary(const engine::Json& dictionary, std::string_view key) override;
    std::shared_ptr<UserMessage> GetAsUserMessageData() const;  // in the player's language

    DESCRIBE(DevUserMessageData, required(ID), required(Subject), required(Message), required(Urgent),
             required(TimeStamp), required(ValidDuration), required(ShowReply))
};

class DevPendingRewardsData final : public ListDataObject<DevPendingRewardsData> {
public:
    std::string PID;
    double TimeStamp = 0, ValidDuration = 0;
    TextByLanguage Message;
    RewardType RewardStringType = RewardType::RewardString;  // how to parse RewardString
    std::string RewardString;

    std::string DBKey() const override { return PID; }
    bool FromDBDictionary(const engine::Json& dictionary, std::string_view key) override;
    RecordList<PendingRewardsData> GetPendingRewards() const;  // rolls those that depend on chance

    DESCRIBE(DevPendingRewardsData, required(PID), required(TimeStamp), required(ValidDuration), fields(Message),
             required(RewardStringType), required(RewardString))
};

}  // namespace game
