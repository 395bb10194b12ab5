/*
 * Builds the gifts of a league with their reward cards, and shows each gift according to the
 * player's status records. SetMilestones creates the gifts, and Set fills their cards and ensures
 * that a status record exists. Show must follow, as it reads that record and passes it to
 * SetState, which switches the look and decides whether taps reach the gift or its cards. Claiming
 * only sends a message; the gift changes its state when SetState is called again.
 */
#include "arena/trophy_road_gifts.h"

#include <algorithm>
#include <ranges>

#include "arena/own_profile.h"
#include "content/catalogue/arena.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/currency_icon_table.h"
#include "content/catalogue/items.h"
#include "content/catalogue/monsters.h"
#include "content/localisation/localise_count.h"
#include "content/types/object_type.h"
#include "content/util/time_text.h"
#include "core/base/dispatcher.h"
#include "core/optional_parts.h"
#include "data/messages/arena.h"
#include "data/rules/descriptions.h"
#include "engine/base/text.h"
#include "engine/scene/template.h"
#include "monsters/view/monster_widgets.h"
#include "online/orvane_accounts.h"
#include "online/server_wait.h"
#include "rewards/chests/chest_system.h"
#include "rewards/hud/reward_picture.h"
#include "ui/popups/tool_tip_manager.h"

namespace game {

REGISTER(TrophyRewardCard)
REGISTER(MilestoneReward)
REGISTER(ArenaMilestoneCollection)

namespace {

using Kind = ZXObjectType;

// Returns the list in the player's profile itself, so what Set adds is kept there. RewardStatus
// must exist, as it is dereferenced without a test.
std::vector<TrophyRoadRewardStatus>& Road() {
    return *OwnProfile().RewardStatus;
}

}  // namespace

// ---- The card of a reward ----

void TrophyRewardCard::PopulateRewardCard(const RewardData& r) {
    if (r.RewardType == Kind::Booster && !ContentLayer::GetDataObject<ContentBoosterData>(r.ObjectId)) return;
    // Only used for tokens. It is null if the id names no creature, and the coin then shows just
    // the rarity.
    const auto* monster = ContentLayer::GetDataObject<ContentMonsterData>(r.ObjectId);
    const bool is_token = r.RewardType == Kind::MonsterToken;
    const engine::Sprite icon = PictureOfReward(r);
    // A token is drawn by MonsterCoin and needs no icon. Any other reward without one leaves the
    // card untouched, since no field has been set yet.
    if (!is_token && !icon) return;
    RewardObjectId = r.ObjectId;
    RewardType = r.RewardType;
    Rarity = RarityOfReward(r);
    for (const auto& part : {IconSprite, BGSprite, BGBorder}) SetShown(part, !is_token);
    SetShown(MonsterCoin, is_token);
    if (is_token && MonsterCoin) {
        if (monster)
            MonsterCoin->SetMonster(*monster);
        else
            MonsterCoin->SetRarity(ContentRarity(Rarity));
    }
    SetPicture(IconSprite, icon);
    // The backgrounds and borders are indexed by rarity, so both lists need an entry for each
    // value from 0 to 4.
    SetPicture(BGSprite, ChestSystem::Instance()->CardBGs.at(size_t(Rarity)));
    SetPicture(BGBorder, ChestSystem::Instance()->CardBorders.at(size_t(Rarity)));
    const bool can_be_many =
        r.RewardType == Kind::Consumable || r.RewardType == Kind::ManaStone || r.RewardType == Kind::Rune;
    // Consumables, mana stones and runes get the short form of the number; other rewards get the
    // full number with separators.
    SetWords(Desc, can_be_many ? WriteShortly(r.Quantity) : UtilityMethods::LocaliseNumberSeperators(r.Quantity));
    SetWords(Name, CurrencyIconTable::Instance()->GetCurrencyName(r.RewardType, r.Quantity, IconItemOfReward(r)));
}

void TrophyRewardCard::OnClick() {
    const std::string words = UtilityMethods::ExplainReward(RewardType, RewardObjectId);
    if (!words.empty()) ToolTipManager::Instance()->Show(words, this, {}, false);
}

// ---- A gift ----

void MilestoneReward::Set(const ContentTrophyRoadData& milestone) {
    // Keeps a pointer to the content, not a copy, so the content must outlive the gift.
    // TrophiesRequired and GetPID read through it, so Set has to be called before them.
    _mileStoneData = &milestone;
    RewardsTransform->DestroyChildren();
    const auto rewards = milestone.Rewards.GetRewards(RewardSourceType::Arena);
    for (const RewardData& reward : rewards)
        engine::Copy(rewards.size() == 1 ? OnlyCardPrefab : RewardCardPrefab, RewardsTransform.Get())
            ->PopulateRewardCard(reward);
    // Without a record, Show would find nothing and leave the state as it was. An existing record
    // is kept, so a gift already claimed isn't reset. Adding to the list can move its entries, so
    // pointers from Find mustn't be held across this call.
    if (!TrophyRoadRewardStatus::Find(Road(), milestone.PID))
        Road().push_back({.PID = milestone.PID, .Status = "Incomplete"});
}

int MilestoneReward::TrophiesRequired() const {
    return _mileStoneData->TrophiesRequired;
}
unsigned MilestoneReward::GetPID() const {
    return _mileStoneData->PID;
}

void MilestoneReward::Show() {
    SetWords(Trophies, UtilityMethods::LocaliseNumberSeperators(TrophiesRequired()));
    if (const auto* status = TrophyRoadRewardStatus::Find(Road(), GetPID())) SetState(status->GetRewardStatus());
}

void MilestoneReward::SetState(eMilestoneRewardState state) {
    MileStoneRewardState = state;
    SetShown(IncompleteState, state == eMilestoneRewardState::Incomplete);
    SetShown(ClaimState, state == eMilestoneRewardState::Claim);
    SetShown(CompleteState, state == eMilestoneRewardState::Complete);
    SetPicture(Look, state == eMilestoneRewardState::Claim      ? OpenLook
                     : state == eMilestoneRewardState::Complete ? TakenLook
                                                                : ClosedLook);
    // While the gift can be claimed, a tap anywhere on it does so. Otherwise taps go to the cards, which explain the
    // rewards.
    ClaimButton->SetInteractable(CanBeTaken());
    RewardsTransform->Get<engine::CanvasGroup>()->SetBlocksTaps(!CanBeTaken());
}

void MilestoneReward::OnClickClaimButton() {
    // Disabled before the message is sent, so that a second tap can't send the same claim again
    // during the wait. SetState enables the button again if the gift can still be claimed.
    ClaimButton->SetInteractable(false);
    ServerWait::Show();
    MPvPClaimMilestone::CMsg claim{.MilestonePID = GetPID()};
    claim.UserID = OrvaneAccounts::UserID();
    Dispatcher::Send(std::move(claim));
}

// ---- The gifts of a league ----

void ArenaMilestoneCollection::SetMilestones(const ContentLeagueData& leagueData,
                                             engine::Object* milestoneCollectionObj) {
    LeaguePID = leagueData.PID;
    // Goes through the table backwards. MilestoneRewards is therefore ordered from the highest
    // gift down, provided that the table's own order rises with the trophies needed.
    for (const auto& [pid, milestone] : ContentLayer::GetTableContents<ContentTrophyRoadData>() | std::views::reverse) {
        const int needed = milestone->TrophiesRequired;
        // Both limits belong to the league: with 400 to 799, gifts at 400 and 799 are included,
        // and one at 800 is not.
        if (needed < leagueData.MinTrophies || needed > leagueData.MaxTrophies) continue;
        MilestoneReward* reward = engine::Copy(MilestoneRewardPrefab, milestoneCollectionObj);
        reward->Set(*milestone);
        reward->GetObject()->SetName("MilestonePID_" + engine::ToText(pid));
        MilestoneRewards.emplace_back(reward);
    }
}

void ArenaMilestoneCollection::Show() {
    for (const auto& reward : MilestoneRewards) reward->Show();
}

// A gift at exactly the player's number counts as reached: for gifts at 500, 400 and 300, a player
// with 400 trophies gets 1. As the highest come first, the result is also the index of the first
// reached gift, or the size of the list if none is reached.
int ArenaMilestoneCollection::ArrangeSiblings(int playerTrophies) const {
    return int(std::ranges::count_if(MilestoneRewards, [playerTrophies](const auto& reward) {
        return reward->TrophiesRequired() > playerTrophies;
    }));
}

}  // namespace game
