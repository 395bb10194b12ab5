#pragma once
// A card that shows a reward: an item with its quantity, a creature, a token, or a chest. A tap on it explains the
// reward. ChestSystem makes the cards.

#include <functional>
#include <memory>
#include <string>

#include "content/catalogue/reward_data.h"
#include "engine/anim/animator.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace game {

class Chests;
class MonsterCoin;
class MonsterCollectionItem;
class MonsterData;
class MonsterInitData;

// What a card shows about the ad or the booster that can double its reward.
enum class CardState {
    reward_card_idle,
    reward_card_boost_ready,
    reward_card_no_token,
    reward_card_boosted,
    reward_card_token_received,
    reward_card_token_not_received,
    reward_card_item_boosted
};

class ChestRewardCard final : public engine::Component {
public:
    void PopulateRewardCard(const RewardData& r, bool adEffectedRewards, bool hideQuantity);
    void PopulateMonsterRewardCard(const MonsterInitData& initData, const RewardData& r, bool adEffectedRewards);
    void ShowChest(const engine::Sprite& icon, bool showNotification);  // showNotification: grey, with a badge
    void SetReward(const RewardData& r, bool adEffected);
    void ShowAdEffect(bool enable);
    void SetState(CardState state);     // does nothing if the template has no sign for ads
    void UpdateQuantity(int quantity);  // shows the reward's quantity plus this one
    void HideQuantity();                // leaves only the name at the foot of the card
    void CentrePicture();               // for cards without a foot
    engine::Routine Deal(float delay);  // after `delay` seconds, the card appears face down and is turned over
    void ShowAtOnce();                  // without the reveal animation
    // Returns the name of an animation: "ShowCard_01" for "ShowCard_" and rarity 0.
    static std::string StateName(std::string_view prefix, int rarity);

    // ---- In a row of cards with texts of the same size ----
    float Width() const;
    float SizeForOneLine() const;                // the largest text size at which the name needs only one line
    void SetTexts(float size, int linesOfName);  // the card gets as much taller as its texts need

    void SetCanvas(engine::Ref<engine::Canvas> parentCanvas) { ParentCanvas = parentCanvas; }

    void OnClick();                                // explains the reward
    void Tap() { OnClick(); }                      // called by its button
    void OnTurned();                               // called by its animation when the face is visible
    void OnClick(std::function<void()> callback);  // replaces what a tap does

    std::string TooltipOverride;  // if not empty, shown instead of the explanation
    int Rarity = 0;               // 0 to 4; selects the reveal animation; always 0 for items
    RewardData Reward;
    std::shared_ptr<MonsterData> Monster;  // null unless the reward is a creature
    engine::Ref<Chests> ChestsRef;         // the stage on which it is dealt; null elsewhere

    // ---- Set by the template ----
    engine::Ref<engine::Image> IconSprite, BGSprite, BGBorder, Shine;
    engine::Ref<engine::Text> Desc, Name, RarityText;
    engine::Ref<engine::Object> ItemCard, AdCard, Notification, Foot;
    engine::Ref<MonsterCollectionItem> MonsterCard;
    engine::Ref<MonsterCoin> MonsterCoin;
    engine::Ref<engine::Button> RewardButton;
    engine::Ref<engine::Canvas> ParentCanvas;  // set by SetCanvas(); its camera tells tooltips where the card is

    DESCRIBE(ChestRewardCard, base(engine::Component),
             fields(IconSprite, BGSprite, BGBorder, Shine, Desc, Name, ItemCard, Notification, Foot, MonsterCard,
                    MonsterCoin, RewardButton, TooltipOverride),
             optional(RarityText, AdCard), method(Tap, OnTurned))

private:
    void PopulateMonsterTokenCard(const RewardData& r, bool adEffectedRewards, bool hideQuantity);
    void HideGround(float width);  // for tokens and chests; width: of the picture, for its place in a row
    void ShowItem(const engine::Sprite& icon, const std::string& name);
    void ShowQuantity(const std::string& quantity, bool hide);
    void ShowMonster();

    bool AddAnotherOnClickMethod = false;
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
