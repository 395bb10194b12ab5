#pragma once
// What the makers of the game send to players: messages, and gifts with a text.

#include "content/localisation/localisation_manager.h"
#include "data/records/data_object.h"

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

    DESCRIBE(DevUserMessageData, required(ID), required(Subject), required(Message), required(Urgent),
             required(TimeStamp), required(ValidDuration), required(ShowReply))
};

class DevPendingRewardsData final : public ListDataObject<DevPendingRewardsData> {
public:
    enum class RewardType { RewardString, Rollable, Rolltable };  // how to read the reward's text

    std::string PID;
    double TimeStamp = 0, ValidDuration = 0;
    TextByLanguage Message;
    RewardType RewardStringType = RewardType::RewardString;
    std::string RewardString;

    std::string DBKey() const override { return PID; }

    DESCRIBE(DevPendingRewardsData, required(PID), required(TimeStamp), required(ValidDuration), fields(Message),
             required(RewardStringType), required(RewardString))
};

}  // namespace game
