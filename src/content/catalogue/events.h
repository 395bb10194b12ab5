#pragma once
// What comes and goes: events with challenges, seasons with a creature of their own, pop-ups that fill the screen, and
// notifications while the game is closed.

#include "content/catalogue/content_table.h"
#include "content/catalogue/generic_action.h"
#include "content/catalogue/generic_conditional.h"
#include "loot/reward_container.h"

namespace game {

// A creature to be won by doing one challenge after the other.
class ContentChallengeEventData : public ContentDataObject {
public:
    struct Challenge {
        struct Task {
            int PID = 0;
            game::QuestType Type{};
            int CompletionAmount = 0;
            // What counts: battles of a tier, creatures of an element, blocks of a type.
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
        int OpensOnDay = 0;         // of the event, from 1; in place of a date
        double AvailableBegin = 0;  // the same in game time
        std::string CuteImage;
        int Cost = 0;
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
    unsigned ChallengeMonster = ~0u;  // all bits are set for none
    std::string ChallengeMonsterBackgroundOverride, EventBackground, EventGrid, NavIcon;
    std::vector<Challenge> Challenges;
    int ReturnsAfter = 0;  // days from one visit to the next; 0: it comes once

    DESCRIBE(ContentChallengeEventData, base(ContentDataObject),
             fields(ReturnsAfter, EventName, EventTitle, EventDescription, EventLastChanceDescription,
                    EventLastChanceDescriptionNone, EventEndsIn, EventChallengeLocked, Conditional, ChallengeMonster,
                    ChallengeMonsterBackgroundOverride, EventBackground, EventGrid, NavIcon, Challenges))

protected:
    void OnPreProcess() override;
};

// A season: players make its creature stronger, step by step, and summon it at the end.
class ContentSeasonalEventData : public ContentDataObject {
public:
    struct BoostIncrement {
        int Increment = 1;  // per cent
        int Cost = 1;
        RewardContainer Reward;
        DESCRIBE(ContentSeasonalEventData::BoostIncrement, fields(Increment, Cost, Reward))
    };

    std::string EventName, EventTitle, EventDescription;  // text ids
    std::string News, LeavingNews;                        // what the paper writes of him
    MultiConditional Conditional;
    unsigned SeasonalMonster = ~0u;  // all bits are set for none
    std::string SeasonalMonsterBackgroundOverride, EventBackground, NavIcon;
    int BoostCurrencyIcon = 0, SummonCurrencyIcon = 0;
    int StartingBoostIncrements = 0;
    std::vector<BoostIncrement> BoostIncrements;
    int SummonCost = 0;
    int SeasonEndCostDiscont = 0;  // taken off the cost once the season is over
    int ReturnsAfter = 0;          // days from one visit to the next; 0: it comes once
    // Where twice as many charms lie around: a part of a chapter, and an early battle for those who don't get there
    // yet.
    int CharmPlace = 0, CharmBattle = 0;

    int EvaluatedSummonCost() const { return TimeRemaining() <= 0 ? SummonCost - SeasonEndCostDiscont : SummonCost; }

    DESCRIBE(ContentSeasonalEventData, base(ContentDataObject),
             fields(EventName, EventTitle, EventDescription, News, LeavingNews, Conditional, SeasonalMonster,
                    SeasonalMonsterBackgroundOverride, BoostCurrencyIcon, SummonCurrencyIcon, EventBackground, NavIcon,
                    ReturnsAfter, CharmPlace, CharmBattle, SeasonEndCostDiscont, StartingBoostIncrements,
                    BoostIncrements, SummonCost))
};

// Guests come again and again, and the New Year's notice every year. Each time is a record with a number of its own,
// one more than that of the last, and stands behind it: there are always those of the next ten years.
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
    double TriggerTime = 0;  // without one it counts from when on the record is available
    TimeType TriggerTimeType = TimeType::Local;
    int ReturnsAfter = 0;  // days from one time to the next; 0: it comes once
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
