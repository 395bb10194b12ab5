#pragma once
// Shows what the player has just received: coins and gems fly to their counters, and a row for each thing says how many
// have been added. From any screen:
//
//   ShopUserInterface::Instance()->ShowRewardPanels(rewards);
//   co_await ShopUserInterface::Instance()->ShowCurrencyParticles(rewards, chest);

#include "content/catalogue/reward_data.h"
#include "engine/anim/animator.h"
#include "engine/core/sequence.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace game {

class MonsterCoin;
class MonsterInitData;
class TimelineSourceDestinationParticleCounter;
enum class SoundEvent;

class HubRewardPanel final : public engine::Component {
public:
    unsigned RewardObjectID = 0;
    bool IsFlaggedForDeletion = false;

    bool Fill(const RewardData& reward, bool only_increment);  // false for a creature without a picture
    void Show();
    void HandleHide() { IsFlaggedForDeletion = true; }  // called by its animation when it has faded out

    DESCRIBE(HubRewardPanel, base(engine::Component), fields(Animator, RewardIcon, QuantityText),
             optional(MonsterCoin, MonsterCoinObject), method(HandleHide))

private:
    engine::Ref<engine::Animator> Animator;
    engine::Ref<engine::Image> RewardIcon;
    engine::Ref<engine::Text> QuantityText;
    engine::Ref<game::MonsterCoin> MonsterCoin;
    engine::Ref<engine::Object> MonsterCoinObject;
};

class CurrencyFlyUp final : public engine::Component {
public:
    using Place = engine::Ref<engine::Object>;     // where the coins or gems start
    using SourceText = engine::Ref<engine::Text>;  // a number at the start that counts down; may be null

    // Prepares coins and gems; Activate starts them. Those that are still flying aren't disturbed.
    void InitialseCurrencyRewards(const std::vector<RewardData>& rewards, Place softCurrencyStart,
                                  SourceText scSourceText, Place hardCurrencyStart, SourceText hcSourceText,
                                  int scGained, int hcGained, SoundEvent soundEffects);
    void InitSoftCurrency(const std::vector<RewardData>& rewards, Place start, SourceText sourceText,
                          int currencyGained);
    void InitHardCurrency(const std::vector<RewardData>& rewards, Place start, SourceText sourceText,
                          int currencyGained);
    engine::Routine Activate();  // a tap ends the flight at once

    void InitialiseWildManaStoneRewards(const std::vector<RewardData>& rewards, int wildManaStoneGained,
                                        SoundEvent soundEffects);
    engine::Routine ActivateWildManaStoneParticle();

    // displayHeight: share of the screen's height. onlyDisplayIncrement: shows "+3" instead of the new total.
    void DisplayRewardPanels(std::vector<RewardData> mergedRewards, float displayHeight, bool onlyDisplayIncrement,
                             float showDelay);
    // Returns null if the text contains no creature.
    static std::shared_ptr<MonsterInitData> MonsterInitFromRewardMeta(const std::string& metaData);

    void OnDisable() override;

    DESCRIBE(CurrencyFlyUp, base(engine::Component),
             fields(SoftCurPart, HardCurPart, WildManaStonePart, SafeRect, RewardContainer, RewardPanelTemplate))

private:
    using Counter = engine::Ref<TimelineSourceDestinationParticleCounter>;
    void Prepare(const Counter& counter, int gained, int held, int pieces);
    void Depart(const Counter& counter, const std::vector<RewardData>& rewards, int kind, const Place& start,
                const SourceText& sourceText);
    engine::Routine Fly(std::vector<Counter> counters);
    engine::Routine Show(std::vector<Counter> counters);
    void Land(const std::vector<Counter>& counters);
    engine::Routine ShowPanels(std::vector<RewardData> rewards, float height, bool only_increment, float delay);

    Counter SoftCurPart, HardCurPart, WildManaStonePart;
    SoundEvent SoundEffects{};
    engine::Ref<engine::RectTransform> SafeRect, RewardContainer;
    engine::Ref<HubRewardPanel> RewardPanelTemplate;
    std::vector<engine::Ref<HubRewardPanel>> RewardPanels;
    engine::Sequence show_;
    bool blocks_input_ = false;
};

}  // namespace game
