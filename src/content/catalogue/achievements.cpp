/*
 * Turns the text fields of achievements and quests into parsed values and finished descriptions,
 * once, when their table prepares them. What depends on the player is worked out on each call
 * instead: CurrentState() combines the player's own record with Visible(), which tests the
 * prerequisites parsed earlier.
 */
#include "content/catalogue/achievements.h"

#include <algorithm>

#include "content/localisation/localisation_manager.h"
#include "content/util/time_text.h"
#include "data/layer/data_layer.h"
#include "data/records/player_achievement_data.h"
#include "data/rules/reward_strings.h"
#include "engine/base/text.h"

namespace game {

REGISTER(ContentAchievementData, ContentQuestData)

namespace {

// Puts the number into a text such as "Hatch {0} eggs."
void Fill(std::string& description, const std::string& number) {
    // A text that can't be formatted stays as it is.
    description = engine::Format(description, number).value_or(description);
}

}  // namespace

void ContentAchievementData::OnPreProcess() {
    // If no text is found, InterfaceDescription keeps its id, and the next step works on that.
    const auto words = LocalisationManager::Convert()->LocaliseTextFromId(InterfaceDescription, Threshold);
    if (words) InterfaceDescription = *words;
    Fill(InterfaceDescription, UtilityMethods::LocaliseNumberSeperators(Threshold));
    // An unknown name gives Invalid rather than an error.
    _StatType = engine::ParseEnum(Stat, StatType::Invalid);
    _Parameters = Stats::GetParamsFromString(Parameters);
    _Prerequisites = Stats::GetParamsFromString(Prerequisites);
}

std::vector<RewardData> ContentAchievementData::_Rewards() const {
    std::string name = InterfaceName;
    Fill(name, engine::ToText(Threshold));  // all steps of an achievement have the same name
    return UtilityMethods::GetRewardsFromString(Rewards, RewardSourceType::Achievement, name);
}

// With "Level|5|PID|4711", a player of level 4 fails at the first test, and one of level 5 still
// needs a completed record of 4711. An empty list hides nothing, nor do parameters of other kinds.
// Without UserGameData, a level requirement counts as not met.
bool ContentAchievementData::Visible() const {
    if (ExcludeFromUI) return false;
    const DataLayer& player = *DataLayer::Instance();
    return std::ranges::all_of(_Prerequisites, [&](const Stats::ParamBase& param) {
        if (param.Kind == StatParamKind::Level) return player.UserGameData && player.UserGameData->lvl >= param.Value;
        if (param.Kind != StatParamKind::PID) return true;
        const auto other = player.PlayerAchievements.Find(unsigned(param.Value));
        return other && other->Complete();
    });
}

// The order matters: collected comes before reached, as a collected achievement can still have its
// full progress. Both come before Visible(), so a reached achievement shows its reward even if its
// prerequisites aren't met.
AchievementState ContentAchievementData::CurrentState() const {
    const auto own = DataLayer::Instance()->PlayerAchievements.Find(PID);
    const bool is_collected = own && own->RewardsCollected;
    const bool is_reached = own && own->Progress >= Threshold;
    if (is_collected) return AchievementState::CompleteCollected;
    if (is_reached) return AchievementState::CompleteReward;
    return Visible() ? AchievementState::InProgress : AchievementState::Hidden;
}

void ContentQuestData::OnPreProcess() {
    Localise(InterfaceDescription);
    Fill(InterfaceDescription, engine::ToText(Threshold));
    _StatType = engine::ParseEnum(Stat, StatType::Invalid);
    // Unlike an unknown Stat, an unknown Type falls back to a valid value, Daily.
    _QuestType = engine::ParseEnum(Type, QuestGroupType::Daily);
    _Parameters = Stats::GetParamsFromString(Parameters);
}

std::vector<RewardData> ContentQuestData::_Rewards() const {
    return UtilityMethods::GetRewardsFromString(Rewards, RewardSourceType::Quest, "Quest_" + engine::ToText(PID));
}

}  // namespace game
