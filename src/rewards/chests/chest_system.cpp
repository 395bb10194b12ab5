/*
 * Makes reward cards from templates and runs the show in which chests open one after another.
 * ShowRewardsForSets queues a show, and OpenSets waits for the one before it, because they share
 * one stage, chests_. Initialise loads the stage's template, Open puts a copy of it under Root,
 * and OpenSet takes each set through landing and opening. CleanUp destroys the copy, which turns
 * chests_ null; the routines check for that after each wait to learn that the show is over.
 */
#include "rewards/chests/chest_system.h"

#include <algorithm>

#include "content/loader/data_loader.h"
#include "content/types/object_type.h"
#include "core/input_gate.h"
#include "data/layer/reward_receiver.h"
#include "data/monsters/monster_collection.h"
#include "engine/base/text.h"
#include "engine/ui/canvas.h"
#include "frame/pop_up_handler.h"
#include "loot/loot_extensions.h"
#include "monsters/view/monster_info_panel.h"
#include "rewards/chests/chest_reward_card.h"
#include "rewards/chests/chests.h"

namespace game {

using engine::Ref;
using engine::Routine;

SYSTEM(ChestSystem)

namespace {

using Kind = ZXObjectType;

// Waits until a task has ended or was stopped. A caller that awaited the task itself would be stopped with it.
auto UntilEnded(engine::TaskHandle task) {
    return engine::Until([task] { return !task; });
}

// Has to agree with ChestRewardCard::PopulateRewardCard. A kind listed here without a face there
// would produce a card left as in the template, and a kind missing here gets no card at all.
// Creatures are handled before this is asked.
bool HasCard(int kind) {
    switch (kind) {
        case Kind::SoftCurrency:
        case Kind::HardCurrency:
        case Kind::PlayerSP:
        case Kind::Consumable:
        case Kind::ManaStone:
        case Kind::Rune:
        case Kind::FactionRep:
        case Kind::FactionToken:
        case Kind::MonsterToken:
        case Kind::Key:
        case Kind::RaidTicket:
        case Kind::SeasonalSummon:
        case Kind::SeasonalBoost:
        case Kind::Booster:
        case Kind::Egg:
        case Kind::NewGachaTicket:
            return true;
        default:
            return false;
    }
}

}  // namespace

// ---- Cards ----

ChestRewardCard* ChestSystem::MakeCard(CardType variant, engine::Object* parent) {
    const Ref<ChestRewardCard>& original = variant == CardType::ChestWithAds ? RewardCardVariantTemplate
                                           : variant == CardType::Chest      ? RewardCardTemplateChest
                                                                             : RewardCardTemplate;
    return engine::Copy(original, parent);
}

ChestSystem::Cards ChestSystem::GenerateCardsFromRewards(const std::vector<RewardData>& rewards, engine::Object* parent,
                                                         CardOptions options) {
    Cards cards;
    // A card that couldn't be made is left out, so the result can be shorter than expected.
    const auto add = [&](auto fill) {
        ChestRewardCard* card = MakeCard(options.Variant, parent);
        if (!card) return;
        fill(*card);
        cards.emplace_back(card);
    };
    for (const RewardData& reward : rewards) {
        if (reward.RewardType == Kind::Monster) {
            RecordList<MonsterInitData> monsters = GetMonstersOfReward(reward);  // one reward can contain several
            // Cards and rewards don't match by index: a reward with three creatures gives three
            // cards, each holding the whole reward. One whose creatures can't be found still gets
            // a card, left as in the template.
            if (monsters.empty()) add([](ChestRewardCard&) {});
            for (const auto& monster : monsters)
                add([&](ChestRewardCard& card) {
                    card.PopulateMonsterRewardCard(*monster, reward, options.AdEffected);
                });
        } else if (HasCard(reward.RewardType)) {
            add([&](ChestRewardCard& card) {
                card.PopulateRewardCard(reward, options.AdEffected, options.HideQuantity);
            });
        }
    }
    // Comes after filling, because the clip depends on the card's Rarity.
    if (options.NonChestReveal)
        for (const Ref<ChestRewardCard>& card : cards) card->ShowAtOnce();
    return cards;
}

std::vector<RewardData> ChestSystem::GetRewardsFromRollable(
    const std::vector<std::shared_ptr<RollableObjectBase>>& rollables, bool purgeDuplicates) {
    std::string chest;
    std::vector<RewardData> rewards;
    for (RewardData& reward : ExtensionMethods::ToRewards(rollables, chest, RewardSourceType::Invalid)) {
        // Only kind and object count as the same; the quantity is ignored. When duplicates are
        // purged, the first one stays and later ones are dropped, not added: 10 and then 20 of one
        // rune leave 10.
        const bool is_there = std::ranges::any_of(rewards, [&](const RewardData& other) {
            return other.RewardType == reward.RewardType && other.ObjectId == reward.ObjectId;
        });
        if (!purgeDuplicates || !is_there) rewards.push_back(std::move(reward));
    }
    return rewards;
}

ChestSystem::Cards ChestSystem::GenerateCardsFromRollables(
    const std::vector<std::shared_ptr<RollableObjectBase>>& rollables, engine::Object* parent, CardOptions options,
    bool purgeDuplicates) {
    return GenerateCardsFromRewards(GetRewardsFromRollable(rollables, purgeDuplicates), parent, options);
}

void ChestSystem::PutInOrder(Cards& cards) {
    // Tokens come first, then soft currency, then the rest. The sort is stable, so rune, soft
    // currency, token, egg becomes token, soft currency, rune, egg. Cards must be filled before
    // this, since it reads their Reward.
    std::ranges::stable_sort(cards, {}, [](const Ref<ChestRewardCard>& card) {
        const int kind = card->Reward.RewardType;
        return kind == Kind::MonsterToken ? 0 : kind == Kind::SoftCurrency ? 1 : 2;
    });
}

ChestRewardCard* ChestSystem::GenerateChestCard(const std::string& chestName, engine::Object* parent,
                                                bool showNotification) {
    ChestRewardCard* card = MakeCard(CardType::Generic, parent);
    if (!card) return nullptr;
    card->ShowChest(GetChestIcon(chestName), showNotification);
    card->ShowAtOnce();
    return card;
}

engine::Sprite ChestSystem::GetChestIcon(const std::string& chestTemplateName) const {
    // Upper and lower case don't matter, and the first match wins. The empty sprite for an unknown
    // name makes the card hide its picture.
    const std::string name = engine::ToLower(chestTemplateName);
    const auto found = std::ranges::find_if(
        ChestIcons, [&](const ChestIcon& icon) { return engine::ToLower(icon.ChestName) == name; });
    return found == ChestIcons.end() ? engine::Sprite() : found->Icon;
}

// ---- The show ----

void ChestSystem::Initialise() {
    // The flag is set before loading begins, so further calls, one for each show, don't start it
    // again.
    if (!std::exchange(is_loading_, true)) loading_ = LoadStage();
}

engine::Async<void> ChestSystem::LoadStage() {
    // The system may be destroyed while the stage loads, so its members are used only after this
    // reference has been checked.
    const Ref<ChestSystem> self = this;
    const Ref<engine::Object> stage =
        co_await DataLoader::LoadAsync<engine::Object>("Chest", "Chest", AssetBundleLoadType::Cached);
    if (!self) co_return;
    self->ToInstantiate = stage;
    self->initialised_ = true;
}

engine::Async<void> ChestSystem::ShowRewards(std::string chest, std::vector<RewardData> rewards) {
    return ShowRewardsForSets({{.ChestTemplate = std::move(chest), .Rewards = std::move(rewards)}});
}

engine::Async<void> ChestSystem::ShowRewardsForSets(std::vector<SetData> sets, std::function<void()> callback) {
    const engine::Completion<void> seen;
    // Each show leaves its own completion for the next one to wait for: of three shows A, B and C,
    // B waits for A and C for B. The swap happens before the routine starts, so a show can't wait
    // for itself.
    const engine::Async<void> before = std::exchange(running_, seen.Get());
    Start(OpenSets(std::move(sets), std::move(callback), before, seen));
    return seen.Get();
}

Routine ChestSystem::OpenSets(std::vector<SetData> sets, std::function<void()> callback, engine::Async<void> before,
                              engine::Completion<void> seen) {
    // The parameters are taken by value because the routine goes on after its caller has returned.
    co_await before;  // wait for the previous show
    // The previous show leaves its stage standing if its last set has no AutoCleanUp.
    CleanUp();
    // Merged kind by kind before any card is made, so that repeated stones, runes or tokens of one
    // object share a card.
    for (SetData& set : sets)
        for (const int kind : {Kind::ManaStone, Kind::Rune, Kind::MonsterToken})
            set.Rewards = RewardReceiver::MergeRewardsByObjectID(std::move(set.Rewards), kind);
    EventSystemSingleton::LimitInput({});
    Initialise();
    co_await engine::Until([this] { return loading_.IsDone(); });  // without the stage, nothing is shown
    EventSystemSingleton::AllowInput();
    // CleanUp needs these to return the chests' assets. They are stored only after the CleanUp
    // above, which would have emptied them.
    Sets = sets;
    if (ToInstantiate && Root) {
        Open();
        for (size_t i = 0; i < sets.size() && chests_; ++i) {
            co_await UntilEnded(Start(OpenSet(sets[i])));
            if (chests_ && !chests_->Finished) CleanUp();  // the show has failed; the reason is in the log
            // Clears the stage for the next chest but keeps it. The last set is left to the check
            // after the loop, which removes the stage altogether.
            if (chests_ && sets[i].AutoCleanUp && i + 1 < sets.size()) chests_->CleanUp();
        }
    }
    if (sets.empty() || sets.back().AutoCleanUp) CleanUp();
    if (callback) callback();
    // Reached even if there was no stage to show; otherwise the caller and every later show would
    // wait forever. The callback has run by then, so it comes before the next show.
    seen.Complete();
}

void ChestSystem::Open() {
    Root->SetActive(true);
    // The chest is drawn below characters who talk about it. If it was bought in a pop-up, it must be drawn above that,
    // because the pop-up closes only after the show.
    const bool is_bought = !PopUpHandler::IsNull() && PopUpHandler::Instance()->HasActivePopup();
    if (auto* canvas = Canvas->Get<engine::Canvas>()) canvas->SetSortingLayer(is_bought ? "Foreground" : "Layer3");
    info_ = engine::Copy(MonsterInfoTemplate, Canvas.Get());
    engine::Object* stage = engine::Copy(ToInstantiate, Root.Get());
    stage->SetSiblingIndex(0);
    chests_ = stage->Get<Chests>();
    if (info_) info_->Hidden.Add(chests_.Get(), &Chests::OnHideInfo);
}

Routine ChestSystem::OpenSet(SetData set) {
    const Ref<Chests> stage = chests_;  // null after CleanUp(), for instance when the player has left the screen
    stage->KeysUsed = set.KeysUsed;
    // Each step is started on the stage itself and can be stopped along with it. UntilEnded
    // returns in that case too, hence the check of the stage after each step.
    co_await UntilEnded(stage->Start(stage->SetChest(set.ChestTemplate, set.ShowAdditonalBanner)));
    if (!stage) co_return;
    stage->AddRewards(set.Rewards, set.AdEffectedSet, CardType::Chest);
    co_await UntilEnded(stage->Start(stage->DropChest()));
    if (!stage) co_return;
    co_await UntilEnded(stage->Start(stage->OpenChest(set.AutoCleanUp)));
    // OpenChest can end before the player is done, so the set lasts until the stage reports
    // Finished or is gone.
    co_await engine::Until([stage] { return !stage || stage->Finished; });
}

void ChestSystem::CleanUp() {
    // Without a stage there is nothing to do, so repeated calls have no effect.
    if (!chests_) return;
    chests_->CleanUp();
    chests_->GetObject()->Destroy();
    if (info_) info_->GetObject()->Destroy();
    if (Root) Root->SetActive(false);
    // The list is emptied as it is read, so no asset is returned twice for the same set. Two sets
    // with the same chest return it once each.
    for (const SetData& set : std::exchange(Sets, {})) DataLoader::ReturnAsset(set.ChestTemplate, true, true, false);
}

MonsterInfoPanel* ChestSystem::MonsterInfo() const {
    return info_;
}
Chests* ChestSystem::ChestsRef() const {
    return chests_;
}

}  // namespace game
