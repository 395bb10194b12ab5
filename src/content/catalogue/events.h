#pragma once
// Events with challenges, seasons with a creature of their own, pop-ups that fill the screen, and reminders for certain
// times.

#include "content/catalogue/content_table.h"
#include "content/catalogue/generic_action.h"
#include "content/catalogue/generic_conditional.h"
#include "content/types/quest_type.h"
#include "loot/reward_container.h"

namespace game {

// An event whose prize is a creature. Players get it when each challenge is either completed or paid for.
class ContentChallengeEventData : public ContentDataObject {
public:
    struct Challenge {
        struct Task {
            int PID = 0;
            game::QuestType Type{};
            int CompletionAmount = 0;
            // Which battles, creatures or blocks count, depending on Type.
            game::BattleTier BattleTier{};
            game::ElementType ElementType{};
            game::BlockType BlockType{};
            std::string Description;
            MultiConditional Conditional;
            DESCRIBE(ContentChallengeEventData::Challenge::Task,
                     fields(PID, Type, CompletionAmount, BattleTier, ElementType, BlockType, Description, Conditional))
        };

        int PID = 0;
        std::string ChallengeTitle;
        std::string AvailableFrom;
        int OpensOnDay = 0;         // day of the event, from 1; used if AvailableFrom is empty
        double AvailableBegin = 0;  // when it opens; server time
        std::string CuteImage;
        int Cost = 0;  // gems, for players who want the creature without completing this challenge
        RewardContainer ChallengeReward;
        std::vector<Task> Tasks;

        bool Available() const;

        DESCRIBE(ContentChallengeEventData::Challenge, fields(PID, ChallengeTitle, AvailableFrom, OpensOnDay,
                                                              AvailableBegin, CuteImage, Cost, ChallengeReward, Tasks))
    };

    // Text ids.
    std::string EventName, EventTitle, EventDescription;
    std::string EventLastChanceDescription, EventLastChanceDescriptionNone, EventEndsIn, EventChallengeLocked;

    MultiConditional Conditional;
    unsigned ChallengeMonster = ~0u;  // ~0: none
    std::string ChallengeMonsterBackgroundOverride, EventBackground, EventGrid, NavIcon;
    std::vector<Challenge> Challenges;
    int ReturnsAfter = 0;  // days from the start of the event until it starts again; 0: never

    DESCRIBE(ContentChallengeEventData, base(ContentDataObject),
             fields(ReturnsAfter, EventName, EventTitle, EventDescription, EventLastChanceDescription,
                    EventLastChanceDescriptionNone, EventEndsIn, EventChallengeLocked, Conditional, ChallengeMonster,
                    ChallengeMonsterBackgroundOverride, EventBackground, EventGrid, NavIcon, Challenges))

protected:
    void OnPreProcess() override;
};

// A season. Players make its creature stronger, step by step, and can summon it.
class ContentSeasonalEventData : public ContentDataObject {
public:
    struct BoostIncrement {
        int Increment = 1;  // per cent
        int Cost = 1;
        RewardContainer Reward;
        DESCRIBE(ContentSeasonalEventData::BoostIncrement, fields(Increment, Cost, Reward))
    };

    std::string EventName, EventTitle, EventDescription;  // text ids
    MultiConditional Conditional;
    unsigned SeasonalMonster = ~0u;  // ~0: none
    std::string SeasonalMonsterBackgroundOverride, EventBackground, NavIcon;
    int BoostCurrencyIcon = 0, SummonCurrencyIcon = 0;
    int StartingBoostIncrements = 0;
    std::vector<BoostIncrement> BoostIncrements;
    int SummonCost = 0;
    int SeasonEndCostDiscont = 0;  // subtracted from SummonCost once the season is over
    int ReturnsAfter = 0;          // days from the start of the season until it starts again; 0: never

    int EvaluatedSummonCost() const { return TimeRemaining() <= 0 ? SummonCost - SeasonEndCostDiscont : SummonCost; }

    DESCRIBE(ContentSeasonalEventData, base(ContentDataObject),
             fields(EventName, EventTitle, EventDescription, Conditional, SeasonalMonster,
                    SeasonalMonsterBackgroundOverride, BoostCurrencyIcon, SummonCurrencyIcon, EventBackground, NavIcon,
                    ReturnsAfter, SeasonEndCostDiscont, StartingBoostIncrements, BoostIncrements, SummonCost))
};

// A table whose records can return regularly, like seasons or the New Year's notice. Each visit is a record of its
// own, with a PID one above that of the visit before. The table contains all visits of the next ten years.
template <class Record>
class VisitsTable final : public ContentTable<Record> {
    void PostLoad() override;
};

class ContentFullScreenPopupData : public ContentDataObject {
public:
    MultiConditional Conditional;
    std::string PopupPrefab;
    MultiAction OnOpenActions, OnCloseActions;

    DESCRIBE(ContentFullScreenPopupData, base(ContentDataObject),
             fields(Conditional, PopupPrefab, OnOpenActions, OnCloseActions))
};

DESCRIBED_ENUM(TimeType, UTC, Local)

class ContentScheduledPushNotificationData : public ContentDataObject {
public:
    std::string MessageID;
    double TriggerTime = 0;  // 0 in the files: as soon as the record is available
    TimeType TriggerTimeType = TimeType::Local;
    int ReturnsAfter = 0;  // days after which the notification is sent again; 0: never
    MultiConditional Conditional;
    game::PushNotificationCategory PushNotificationCategory{};

    DESCRIBE(ContentScheduledPushNotificationData, base(ContentDataObject),
             fields(MessageID, TriggerTime, TriggerTimeType, ReturnsAfter, Conditional, PushNotificationCategory))

protected:
    void OnPreProcess() override {
        if (TriggerTime == 0) TriggerTime = _AvailableBegin;
    }
};

}  // namespace game
