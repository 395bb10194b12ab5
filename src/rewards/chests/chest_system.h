#pragma once
// Makes the cards that show rewards, and opens chests.
//
//   ChestSystem::Instance()->GenerateCardsFromRewards(rewards, row, {.NonChestReveal = true});
//   co_await ChestSystem::Instance()->ShowRewards("ChestBaseRare", rewards);      returns when the player has seen them

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "core/base/singleton.h"
#include "data/records/set_data.h"
#include "engine/scene/reference.h"
#include "engine/scene/sprite_field.h"

namespace game {

class ChestRewardCard;
class Chests;
class MonsterInfoPanel;
class RollableObjectBase;

class ChestSystem final : public MonoSingleton<ChestSystem> {
public:
    enum class CardType { Generic, Chest, ChestWithAds };  // on most screens; out of a chest; with a sign for ads
    using Cards = std::vector<engine::Ref<ChestRewardCard>>;
    struct CardOptions {
        bool AdEffected = false;      // an ad can double the rewards, which the cards may show
        bool HideQuantity = false;    // the amount isn't known yet
        bool NonChestReveal = false;  // shown at once; otherwise the caller reveals them
        CardType Variant = CardType::Generic;
    };

    // ---- Cards ----
    // Returns the cards in the order of the rewards. A reward with several creatures gets a card for each of them. Some
    // kinds of rewards have no card.
    Cards GenerateCardsFromRewards(const std::vector<RewardData>& rewards, engine::Object* parent, CardOptions options);
    // Like GenerateCardsFromRewards, for rewards from a loot table. purgeDuplicates: only one card for each item.
    Cards GenerateCardsFromRollables(const std::vector<std::shared_ptr<RollableObjectBase>>& rollables,
                                     engine::Object* parent, CardOptions options, bool purgeDuplicates);
    static std::vector<RewardData> GetRewardsFromRollable(
        const std::vector<std::shared_ptr<RollableObjectBase>>& rollables, bool purgeDuplicates);
    static void PutInOrder(Cards& cards);  // as after a battle: tokens, coins, everything else
    // Returns a card for a closed chest. showNotification: grey and with a badge, because the player has no key.
    ChestRewardCard* GenerateChestCard(const std::string& chestName, engine::Object* parent, bool showNotification);
    engine::Sprite GetChestIcon(const std::string& chestTemplateName) const;  // empty if unknown

    // ---- Opening chests, above the current screen ----
    void Initialise();
    // Shows a chest with rewards; completes when the player has seen them all. The show goes on if the caller is
    // destroyed.
    engine::Async<void> ShowRewards(std::string chest, std::vector<RewardData> rewards);
    // Shows several chests one after the other. The last one stays on the screen until CleanUp, unless it has
    // AutoCleanUp.
    engine::Async<void> ShowRewardsForSets(std::vector<SetData> sets, std::function<void()> callback = {});
    void CleanUp();

    bool Initialised() const { return initialised_; }
    MonsterInfoPanel* MonsterInfo() const;  // for the cards on the stage; null if there is no stage
    Chests* ChestsRef() const;              // the stage; null if there is none

    struct ChestIcon {
        std::string ChestName;
        engine::Sprite Icon;
        DESCRIBE(ChestSystem::ChestIcon, fields(ChestName, Icon))
    };
    std::vector<engine::Sprite> CardBGs, CardBorders;  // by rarity

    void Awake() override { ForceInitSingleton(); }

    DESCRIBE(ChestSystem, base(engine::Component),
             fields(Root, Canvas, MonsterInfoTemplate, RewardCardTemplate, RewardCardTemplateChest,
                    RewardCardVariantTemplate, CardBGs, CardBorders, ChestIcons))

private:
    engine::Routine OpenSets(std::vector<SetData> sets, std::function<void()> callback, engine::Async<void> before,
                             engine::Completion<void> seen);
    engine::Routine OpenSet(SetData set);
    ChestRewardCard* MakeCard(CardType variant, engine::Object* parent);
    void Open();
    engine::Async<void> LoadStage();

    engine::Ref<engine::Object> Root;    // parent of the stage
    engine::Ref<engine::Object> Canvas;  // parent of MonsterInfo
    engine::Ref<game::MonsterInfoPanel> MonsterInfoTemplate;
    engine::Ref<ChestRewardCard> RewardCardTemplate, RewardCardTemplateChest, RewardCardVariantTemplate;
    std::vector<ChestIcon> ChestIcons;

    engine::Ref<engine::Object> ToInstantiate;  // the stage's template
    engine::Ref<Chests> chests_;
    engine::Ref<game::MonsterInfoPanel> info_;
    std::vector<SetData> Sets;                                // of the last show
    engine::Async<void> running_ = engine::CompletedAsync();  // the latest show; the next one waits for it
    engine::Async<void> loading_;                             // of the stage's template
    bool is_loading_ = false, initialised_ = false;
};

}  // namespace game
