#pragma once
// One reward on a card: a thing with its number, a creature, a token, or a chest. Tapped, it says what it is. Cards
// come from ChestSystem.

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

class ChestRewardCard final : public engine::Component {
public:
    void PopulateRewardCard(const RewardData& r, bool adEffectedRewards, bool hideQuantity);
    void PopulateMonsterRewardCard(const MonsterInitData& initData, const RewardData& r, bool adEffectedRewards);
    void ShowChest(const engine::Sprite& icon, bool showNotification);  // a chest itself; grey with the sign
    void SetReward(const RewardData& r, bool adEffected);
    void ShowAdEffect(bool enable);
    void SetState(CardState state);     // where its template has a sign for films
    void UpdateQuantity(int quantity);  // so many more than the reward has
    void HideQuantity();                // where nobody knows yet how many it will be
    void Stretch(float by);             // in its height: the foot has room for more words
    engine::Routine Deal(float delay);  // hidden until then; comes face down, and is turned over
    void ShowAtOnce();                  // without a feast
    static std::string StateName(std::string_view prefix,
                                 int rarity);  // of its animation: "ShowCard_01" is the plainest
    void SetCanvas(engine::Ref<engine::Canvas> parentCanvas) { ParentCanvas = parentCanvas; }

    void OnClick();                             // says what it is
    void Tap() { OnClick(); }                   // the button's call
    void AddReason(const std::string& reason);  // why there is more of it than usual: said, too, and marked
    void ForgetReasons();
    void OnTurned();                               // its animation's: now one sees what it is
    void OnClick(std::function<void()> callback);  // whoever taps it gets this instead

    std::string TooltipOverride;           // said instead, when there is something
    int Rarity = 0;                        // how grandly it is revealed: 0 to 4
    RewardData Reward;                     // what it shows
    std::shared_ptr<MonsterData> Monster;  // null for all but creatures
    engine::Ref<Chests> ChestsRef;         // while it lies on that stage

    // ---- Its parts ----
    engine::Ref<engine::Image> IconSprite, BGSprite, BGBorder, Shine;
    engine::Ref<engine::Text> Desc, Name, RarityText;
    engine::Ref<engine::Object> ItemCard, AdCard, Notification, ReasonMark, Foot;
    engine::Ref<MonsterCollectionItem> MonsterCard;
    engine::Ref<MonsterCoin> MonsterCoin;
    engine::Ref<engine::Button> RewardButton;
    engine::Ref<engine::Canvas> ParentCanvas;  // tool tips keep to it

    DESCRIBE(ChestRewardCard, base(engine::Component),
             fields(IconSprite, BGSprite, BGBorder, Shine, Desc, Name, RarityText, ItemCard, AdCard, Notification,
                    ReasonMark, Foot, MonsterCard, MonsterCoin, RewardButton, TooltipOverride),
             method(Tap, OnTurned))

private:
    void PopulateMonsterTokenCard(const RewardData& r, bool adEffectedRewards, bool hideQuantity);
    void ShowGround(bool shown);  // tokens and chests lie on no card
    void ShowItem(const engine::Sprite& icon, const std::string& name);
    void ShowQuantity(const std::string& quantity, bool hide);
    void ShowCreature();

    bool AddAnotherOnClickMethod = false;
    std::string reasons_;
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
