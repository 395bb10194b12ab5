#pragma once
// Where rewards become cards, on every screen that shows some, and where chests are opened.
//
//   ChestSystem::Instance()->GenerateCardsFromRewards(rewards, row, {.NonChestReveal = true});
//   co_await ChestSystem::Instance()->ShowRewards("ChestBaseRare", rewards);      until he has seen them all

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
class Surprise;

class ChestSystem final : public MonoSingleton<ChestSystem> {
public:
    enum class CardType { Generic, Chest, ChestWithAds };  // on screens; out of a chest; with a sign for films
    using Cards = std::vector<engine::Ref<ChestRewardCard>>;
    struct CardOptions {
        bool AdEffected = false;      // a film could double them: they may say so
        bool HideQuantity = false;    // the amount isn't known yet
        bool NonChestReveal = false;  // seen at once; else whoever asked for them reveals them
        CardType Variant = CardType::Generic;
    };

    // ---- Cards ----
    // One for each reward, in their order; one for each creature. Some kinds have none.
    Cards GenerateCardsFromRewards(const std::vector<RewardData>& rewards, engine::Object* parent, CardOptions options);
    // What a table can give. Without duplicates: one card for each thing.
    Cards GenerateCardsFromRollables(const std::vector<std::shared_ptr<RollableObjectBase>>& rollables,
                                     engine::Object* parent, CardOptions options, bool purgeDuplicates);
    static std::vector<RewardData> GetRewardsFromRollable(
        const std::vector<std::shared_ptr<RollableObjectBase>>& rollables, bool purgeDuplicates);
    static void PutInOrder(Cards& cards);  // of a battle: tokens of a creature, gold, all else
    // A chest itself; grey, with a sign, while the player lacks the key.
    ChestRewardCard* GenerateChestCard(const std::string& chestName, engine::Object* parent, bool showNotification);
    engine::Sprite GetChestIcon(const std::string& chestTemplateName) const;  // none for an unknown one

    // ---- Opening them, above whatever screen there is ----
    void Initialise();
    // It lands, he opens it, he has seen what is in it. The show goes on when whoever waits for it is gone.
    // For what the purse has already: a Surprise that was made when it came there, and ends when he has seen it.
    engine::Async<void> ShowRewards(std::string chest, std::vector<RewardData> rewards,
                                    std::shared_ptr<Surprise> secret = {});
    // One after the other. The last one stays where it is unless it says otherwise, until CleanUp.
    engine::Async<void> ShowRewardsForSets(std::vector<SetData> sets, std::function<void()> callback = {});
    void CleanUp();

    bool Initialised() const { return initialised_; }
    MonsterInfoPanel* MonsterInfo() const;  // that of the running show; else null
    Chests* ChestsRef() const;              // the stage of the running show; else null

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

    engine::Ref<engine::Object> Root;    // all that is shown of chests; the stage comes below it
    engine::Ref<engine::Object> Canvas;  // a closer look at a creature lies on it
    engine::Ref<game::MonsterInfoPanel> MonsterInfoTemplate;
    engine::Ref<ChestRewardCard> RewardCardTemplate, RewardCardTemplateChest, RewardCardVariantTemplate;
    std::vector<ChestIcon> ChestIcons;

    engine::Ref<engine::Object> ToInstantiate;  // the stage's template
    engine::Ref<Chests> chests_;
    engine::Ref<game::MonsterInfoPanel> info_;
    std::vector<SetData> Sets;                         // of the last show
    engine::Async<void> running_ = engine::Arrived();  // the last show that was asked for
    engine::Async<void> loading_;                      // of the stage's template
    bool is_loading_ = false, initialised_ = false;
};

}  // namespace game
