/*
 * Turns a pending reward into the texts and the picture that present it. The constructor runs
 * SetReward, which fills the icon, amount, egg flag and a title that depends on the kind of
 * reward, and then SetMessage, which fills the description. That order matters, because SetMessage
 * replaces the title for rewards of the daily subscription. TimeTillExpiry works on its own, from
 * the reward alone.
 */
#include "rewards/stashed_reward.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/currency_icon_table.h"
#include "content/catalogue/monsters.h"
#include "content/localisation/localise_count.h"
#include "content/localisation/stored_text.h"
#include "content/types/object_type.h"
#include "content/util/parsing.h"
#include "content/util/time_text.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_factory.h"
#include "data/records/pending_rewards_data.h"
#include "data/records/user_currency_data.h"
#include "data/rules/descriptions.h"
#include "online/clock/timer_manager.h"
#include "rewards/hud/reward_picture.h"

namespace game {
namespace {

using Kind = ZXObjectType;

// Used for a token whose ObjectId matches no species. The same id then yields a rarity.
int WildRarity(const RewardData& token) {
    return int(UserCurrencyData::GetWCTokenRarity(token.ObjectId));
}

}  // namespace

StashedReward::StashedReward(const PendingRewardsData& rewardData) {
    SetReward(rewardData.PendingReward);
    SetMessage(rewardData);
}

void StashedReward::SetReward(const RewardData& reward) {
    RewardValue = UtilityMethods::LocaliseNumberSeperators(reward.Quantity);
    RewardIcon = PictureOfReward(reward, reward.Quantity);
    // A NewGachaTicket counts as an egg here, yet gets its title from the default case below.
    IsRewardEgg = reward.RewardType == Kind::Egg || reward.RewardType == Kind::NewGachaTicket;
    switch (reward.RewardType) {
        case Kind::Monster:
            // A creature is shown without an amount. Its title stays empty if no species is found.
            RewardValue = "";
            if (const ContentMonsterData* species = MonsterOfReward(reward)) RewardTitle = species->InterfaceName;
            return;
        case Kind::MonsterToken: {
            const auto* species = ContentLayer::GetDataObject<ContentMonsterData>(reward.ObjectId);
            // Without a species, the text of the rarity stands in for the name. The + 1 shifts to
            // the numbering of GetMonsterRarityText, so rarity 2 asks for text 3.
            RewardTitle = Localise(
                "LOC_NAMED_MONSTER_TOKENS",
                species ? species->InterfaceName : MonsterFactory::GetMonsterRarityText(WildRarity(reward) + 1));
            return;
        }
        case Kind::Egg:
            RewardTitle = LocaliseForm("LOC_EGG", reward.Quantity);
            return;
        default:
            RewardTitle = CurrencyIconTable::Instance()->GetCurrencyName(reward.RewardType, reward.Quantity,
                                                                         IconItemOfReward(reward));
    }
}

// Shows the message that came with the reward. Without one, explains what the reward is good for.
void StashedReward::SetMessage(const PendingRewardsData& rewardData) {
    const RewardData& reward = rewardData.PendingReward;
    const std::string& message = rewardData.Message;
    Description =
        message.empty() ? UtilityMethods::ExplainReward(reward.RewardType, reward.ObjectId) : LocaliseStored(message);

    if (reward.TrackingSource != RewardSourceType::DailySubscription) return;
    RewardTitle = Localise("LOC_SHOP_DAILY_CYRSTALS_MSG_TITLE");
    const std::vector<int> days = UtilityMethods::SplitToInts(message, '/');
    // A message of "3/30" puts 3 and 30 into the text. With fewer than two numbers, the
    // description set above stays.
    if (days.size() > 1) Description = Localise("LOC_SHOP_DAILY_CYRSTALS_MSG_BODY", days[0], days[1]);
}

std::string StashedReward::TimeTillExpiry(const RewardData& reward) {
    if (reward.RemovalTotal() == 0) return {};
    // A removal time that has passed counts as zero seconds left, not as a negative span. With
    // removal at 5000 and the time at 4400, the text tells of 600 seconds.
    const double remaining = std::max(0.0, reward.RemovalTotal() - TimerManager::GetTime());
    return Localise("LOC_STASH_EXPIRE", UtilityMethods::LocaliseTimeSpanShot(engine::TimeSpan::FromSeconds(remaining)));
}

}  // namespace game
