#pragma once
// What the makers of the game send to players: messages, and gifts with a text. Each is for one player or for all. The
// client learns of them at login and as they come, and hands them back when the player opens his inbox or his stash;
// only then they are his.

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
    bool Urgent = false;       // shown without opening the inbox
    double TimeStamp = 0;      // game time
    double ValidDuration = 0;  // seconds from there on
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
    RewardType RewardStringType = RewardType::RewardString;  // how to read the next one
    std::string RewardString;

    std::string DBKey() const override { return PID; }
    bool FromDBDictionary(const engine::Json& dictionary, std::string_view key) override;
    RecordList<PendingRewardsData> GetPendingRewards() const;  // rolled, if they are to be

    DESCRIBE(DevPendingRewardsData, required(PID), required(TimeStamp), required(ValidDuration), fields(Message),
             required(RewardStringType), required(RewardString))
};

}  // namespace game
