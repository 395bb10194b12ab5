#pragma once
// Goals that a player works on: achievements for ever, quests for a day or a week.

#include "content/catalogue/content_data_object.h"
#include "content/catalogue/reward_data.h"
#include "data/rules/stats.h"

namespace game {

DESCRIBED_ENUM(AchievementState, Invalid, Hidden, InProgress, CompleteReward, CompleteCollected)

class ContentAchievementData : public ContentDataObject {
public:
    std::string InterfaceDescription;  // a text id; once prepared, the text with the threshold in it
    std::string Stat;                  // what is counted
    int Threshold = 0;                 // the count that completes it
    std::string Parameters;            // what counts at all: "Element|Fire"
    std::string Prerequisites;         // who sees it: "Level|5|PID|4711", from a level, after an achievement
    std::string Rewards;
    bool ExcludeFromUI = false;

    StatType _StatType = StatType::Invalid;
    std::vector<Stats::ParamBase> _Parameters, _Prerequisites;

    // Read anew each time: it depends on the player, and on tables that load beside this one.
    std::vector<RewardData> _Rewards() const;

    // For the player of this device.
    bool Visible() const;
    AchievementState CurrentState() const;

    DESCRIBE(ContentAchievementData, base(ContentDataObject),
             fields(InterfaceDescription, Stat, Threshold, Parameters, Rewards, Prerequisites, ExcludeFromUI))

protected:
    void OnPreProcess() override;
};

// The older quests. New ones are in the table of quest objectives.
class ContentQuestData : public ContentDataObject {
public:
    static constexpr unsigned DailyAllPID = 2207667186, WeeklyAllPID = 1535261480;  // for all quests of the group

    std::string InterfaceDescription, Stat, Type, Parameters, Rewards;
    int Threshold = 0;

    StatType _StatType = StatType::Invalid;
    QuestGroupType _QuestType = QuestGroupType::Daily;
    std::vector<Stats::ParamBase> _Parameters;
    std::vector<RewardData> _Rewards() const;

    DESCRIBE(ContentQuestData, base(ContentDataObject),
             fields(InterfaceDescription, Stat, Type, Threshold, Parameters, Rewards))

protected:
    void OnPreProcess() override;
};

}  // namespace game
