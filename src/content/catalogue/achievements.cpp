#include "content/catalogue/achievements.h"

#include "data/util/reward_text.h"
#include "data/util/time_text.h"
#include "engine/base/text.h"

namespace game {

REGISTER(ContentAchievementData, ContentQuestData)

namespace {

// "Hatch {0} eggs."
void Fill(std::string& description, const std::string& number) {
    description = engine::Format(description, number).value_or(description);
}

}  // namespace

void ContentAchievementData::OnPreProcess() {
    Localise(InterfaceDescription);
    Fill(InterfaceDescription, UtilityMethods::LocaliseNumberSeperators(Threshold));
    _StatType = engine::ParseEnum(Stat, StatType::Invalid);
    _Rewards = UtilityMethods::GetRewardsFromString(Rewards, RewardSourceType::Achievement, InterfaceName);
    _Parameters = Stats::GetParamsFromString(Parameters);
    _Prerequisites = Stats::GetParamsFromString(Prerequisites);
}

void ContentQuestData::OnPreProcess() {
    Localise(InterfaceDescription);
    Fill(InterfaceDescription, engine::ToText(Threshold));
    _StatType = engine::ParseEnum(Stat, StatType::Invalid);
    _QuestType = engine::ParseEnum(Type, QuestGroupType::Daily);
    _Rewards = UtilityMethods::GetRewardsFromString(Rewards, RewardSourceType::Quest, "Quest_" + engine::ToText(PID));
    _Parameters = Stats::GetParamsFromString(Parameters);
}

}  // namespace game
