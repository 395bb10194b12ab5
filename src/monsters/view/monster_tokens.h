#pragma once
// Exchanges tokens for creatures: those of a species in its panel, wild tokens of a rarity in a pop-up of their own.

#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "data/messages/monsters.h"
#include "engine/anim/animator.h"
#include "engine/base/ordered_map.h"
#include "engine/ui/button.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "monsters/view/monster_widgets.h"

namespace game {

class ContentMonsterData;
class ContentTokensData;
class MonsterData;
struct ResourceNodeData;

// Tells the player why they can't win tokens of a creature now, or where they could do so later.
class NoResourceAvailablePopup final : public engine::Component {
public:
    void SetLocalisations(const std::string& lockedNodeText);
    // Names the battle that gives the tokens in the current difficulty, or says that there is none. Below that, names
    // the battles in the other difficulties.
    void SetLocalisations(const MonsterData& targetMonster,
                          const engine::OrderedMap<BattleTier, ResourceNodeData>& tierToNode);
    void Show();
    void Close();

    DESCRIBE(NoResourceAvailablePopup, base(engine::Component),
             fields(LockedNodeText, FirstDifficultyText, SecondDifficultyText), method(Close))

private:
    engine::Ref<engine::Text> LockedNodeText, FirstDifficultyText, SecondDifficultyText;
};

class MonsterTokenInfoPanel final
    : public ListenerHandlerSingleton<MonsterTokenInfoPanel,
                                      IMessageHandler<MSummonMonsterFromToken, MsgSender::Server>> {
public:
    engine::Ref<MonsterCoin> Coin;
    engine::Ref<engine::Button> SummonButton, GetTokensButton, InfoButton;
    engine::Ref<engine::Text> SummonLabel, ProgressText;
    engine::Ref<engine::Slider> ProgressBar;
    engine::Ref<NoResourceAvailablePopup> NoTokens;

    const ContentMonsterData* Species = nullptr;
    int monsterTokens = 0, maxTokenRequiredToSummon = 0, MonsterSummonCount = 0;

    void ShowMonsterTokenInfo(const ContentMonsterData& species);
    void SetActive(bool active) { GetObject()->SetActive(active); }
    void Refresh();
    void OnClickSummonButton();
    void OnClickGetTokenButton();  // leads to a battle that gives tokens, or says why that isn't possible
    void OnClickTokenInfoButton();

    DESCRIBE(MonsterTokenInfoPanel, base(engine::Component),
             fields(Coin, SummonButton, GetTokensButton, InfoButton, SummonLabel, ProgressText, ProgressBar),
             optional(NoTokens), method(OnClickSummonButton, OnClickGetTokenButton, OnClickTokenInfoButton))

private:
    engine::Routine Handle(MSummonMonsterFromToken::SMsg reply) override;
};

// Shows how many wild tokens of a rarity the player has.
class WildTokenSummonItem final : public engine::Component {
public:
    ContentRarity Rarity{};
    engine::Ref<MonsterCoin> Coin;
    engine::Ref<engine::Text> Count;
    engine::Ref<engine::Object> Notification;

    void Initialise(ContentRarity rarity);
    void Refresh();
    void OnTap();

    DESCRIBE(WildTokenSummonItem, base(engine::Component), fields(Coin, Count, Notification), method(OnTap))
};

class WildTokenSummonPopup final
    : public ListenerHandlerComponent<IMessageHandler<MSummonMonsterFromWildToken, MsgSender::Server>> {
public:
    ContentRarity Rarity{};
    int MonsterSummonCount = 0;
    engine::Ref<engine::Animator> Animator;
    engine::Ref<WildTokenSummonItem> Item;
    engine::Ref<engine::Text> Body, Requirement, SummonLabel;
    engine::Ref<engine::Slider> Progress;
    engine::Ref<engine::Button> SummonButton, InfoButton;

    void Show(ContentRarity rarity);
    void Refresh();
    void OnSummon();
    void OnClickTokenInfoButton();
    void Hide();
    void Close() { GetObject()->SetActive(false); }

    DESCRIBE(WildTokenSummonPopup, base(engine::Component), optional(Animator),
             fields(Item, Body, Requirement, SummonLabel, Progress, SummonButton, InfoButton),
             method(OnSummon, OnClickTokenInfoButton, Hide, Close))

private:
    engine::Routine Handle(MSummonMonsterFromWildToken::SMsg reply) override;
};

namespace MonsterTokens {

const ContentTokensData* RulesOf(ContentRarity rarity);  // null if there are none
int Held(unsigned pid);
int HeldWild(ContentRarity rarity);
// Returns how many creatures can be summoned at once, as tokens and room allow, but ten at most. If only the room is
// missing, returns 1: the button must work, since a tap on it says that there is no room.
int SummonCount(int tokens, int required);

}  // namespace MonsterTokens
}  // namespace game
