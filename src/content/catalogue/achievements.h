#pragma once
// Achievements, which are goals that never expire, and the older format of quests.

#include "content/catalogue/content_data_object.h"
#include "content/catalogue/reward_data.h"
#include "data/rules/stats.h"

namespace game {

DESCRIBED_ENUM(AchievementState, Invalid, Hidden, InProgress, CompleteReward, CompleteCollected)

class ContentAchievementData : public ContentDataObject {
public:
    std::string InterfaceDescription;  // a text id; after PreProcess() the text itself, with the threshold in it
    std::string Stat;                  // what is counted
    int Threshold = 0;                 // the count that completes it
    std::string Parameters;            // restricts what is counted: "Element|Fire"
    std::string Prerequisites;  // what a player needs to see it: "Level|5|PID|4711" is level 5 and achievement 4711
    std::string Rewards;
    bool ExcludeFromUI = false;

    StatType _StatType = StatType::Invalid;
    std::vector<Stats::ParamBase> _Parameters, _Prerequisites;

    // Parsed on every call, since the result depends on the player, and on tables that may load after this one.
    std::vector<RewardData> _Rewards() const;

    // Both look at the local player's records.
    bool Visible() const;
    AchievementState CurrentState() const;

    DESCRIBE(ContentAchievementData, base(ContentDataObject),
             fields(InterfaceDescription, Stat, Threshold, Parameters, Rewards, Prerequisites, ExcludeFromUI))

protected:
    void OnPreProcess() override;
};

// The older format of quests. No table uses it any more: see tables/quest_objective_data_table.h.
class ContentQuestData : public ContentDataObject {
public:
    static constexpr unsigned DailyAllPID = 2207667186, WeeklyAllPID = 1535261480;  // for completing all other quests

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
