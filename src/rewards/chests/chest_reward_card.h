#pragma once
// One reward on a card: a thing with its number, a creature, a token, or a chest. Tapped, it says what it is. Cards
// come from ChestSystem.

#include <functional>
#include <memory>
#include <string>

#include "engine/anim/animator.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "rewards/reward_data.h"

namespace game {

class Chests;
class MonsterCoin;
class MonsterCollectionItem;
class MonsterData;
class MonsterInitData;

class ChestRewardCard final : public engine::Component {
public:
    void PopulateRewardCard(const RewardData& r, bool adEffectedRewards, bool hideQuantity);
    void PopulateMonsterRewardCard(const MonsterInitData& initData, const RewardData& r, bool adEffectedRewards);
    void SetReward(const RewardData& r, bool adEffected);
    void ShowAdEffect(bool enable);
    void UpdateQuantity(int quantity);  // so many more than the reward has
    void SetCanvas(engine::Ref<engine::Canvas> parentCanvas) { ParentCanvas = parentCanvas; }

    void OnClick();                                // says what it is
    void OnClick(std::function<void()> callback);  // this happens instead

    std::string TooltipOverride;           // said instead, when there is something
    int Rarity = 0;                        // how grandly it is revealed: 0 to 4
    RewardData Reward;                     // what it shows
    std::shared_ptr<MonsterData> Monster;  // null for all but creatures
    engine::Ref<Chests> ChestsRef;         // while it lies on that stage

    // ---- Its parts ----
    engine::Ref<engine::Image> IconSprite, BGSprite, BGBorder;
    engine::Ref<engine::Text> Desc;
    engine::Ref<engine::Object> ItemCard, AdCard, Notification;
    engine::Ref<MonsterCollectionItem> MonsterCard;
    engine::Ref<MonsterCoin> MonsterCoin;
    engine::Ref<engine::Button> RewardButton;
    engine::Ref<engine::Canvas> ParentCanvas;  // tool tips keep to it

    DESCRIBE(ChestRewardCard, base(engine::Component),
             fields(IconSprite, BGSprite, BGBorder, Desc, ItemCard, AdCard, Notification, MonsterCard, MonsterCoin,
                    RewardButton, TooltipOverride))

private:
    bool AddAnotherOnClickMethod = false;
};

// What cards do while a film can still double them.
enum class CardState {
    reward_card_idle,
    reward_card_boost_ready,
    reward_card_no_token,
    reward_card_boosted,
    reward_card_token_received,
    reward_card_token_not_received,
    reward_card_item_boosted
};

class RewardCardGenericAnimation final : public engine::Component {
public:
    engine::Ref<engine::Animator> CardAnimator;
    CardState currentState = CardState::reward_card_idle;

    void SetState(CardState state);
    void SetTrigger(const std::string& trigger);

    DESCRIBE(RewardCardGenericAnimation, base(engine::Component), fields(CardAnimator))
};

}  // namespace game
