// How a battle ends for the player: the rewards, the report to the server, and the choices after a defeat.

#include "battle/battle_challenge.h"
#include "battle/battle_loader.h"
#include "battle/results/defeat_screen.h"
#include "battle/results/post_battle_screen.h"
#include "battle/select/battle_select_view.h"
#include "battle/select/company.h"
#include "combat/hud/battle_controls.h"
#include "combat/system/tag_team_combat_system.h"
#include "content/config/client_config.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "content/tables/battles_data_table.h"
#include "content/tables/nodes_data_table.h"
#include "content/types/object_type.h"
#include "content/util/extension_methods.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_collection.h"
#include "data/records/user_currency_data.h"
#include "data/rules/feature_controller.h"
#include "data/rules/loot_rewards.h"
#include "engine/base/number.h"
#include "engine/scene/reference.h"
#include "frame/pop_up_handler.h"
#include "loot/loot_extensions.h"
#include "loot/rollable_managers.h"
#include "loot/rollable_metas.h"
#include "map/farming.h"
#include "map/map_manager.h"
#include "monsters/progression/enhance_system.h"
#include "online/orvane_accounts.h"
#include "shop/missing_money.h"
#include "ui/zx_audio_manager.h"

namespace game {

namespace {

const UserData& Player() {
    return *DataLayer::Instance()->UserGameData;
}

bool IsToken(const RewardData& reward) {
    return reward.RewardType == ZXObjectType::MonsterToken;
}

// Returns the value that all members share, or `none` if they differ or the team isn't full.
template <class V>
V CommonValue(const std::vector<std::shared_ptr<MonsterData>>& members, V (*of)(const MonsterData&), V none) {
    if (members.size() != kTeamSize) return none;
    // The first pass tests members[0] itself, so the comparison can't reach through a null pointer
    // there. Three members of one element give that element; a single different or null one gives
    // `none`.
    for (const auto& member : members)
        if (!member || of(*member) != of(*members[0])) return none;
    return of(*members[0]);
}

}  // namespace

// Progress is looked up by tier and by path, so a win on one tier doesn't count as a win on
// another.
bool TagTeamCombatSystem::WasWonBefore(BattleTier tier) const {
    return Player().GetBattleProgressBit(BattleData->PID, tier, IsMainPathBattle);
}

// ---- Rewards ----

// Rolls the same rewards as the server will, with the same seed. That only works if all draws come in the same order.
engine::Routine TagTeamCombatSystem::Handle(MBattleRewardSeed::SMsg reply) {
    // The seed can arrive before the battle or the reward tables are ready. Nothing may be rolled
    // until all three are there.
    while (!BattleData || !BattlesDataTable::Instance()->IsInitialised ||
           !BattleRewardsRollableManager::Instance()->IsInitialised)
        co_await engine::NextFrame();
    engine::Random chance(reply.RandomSeed);
    const BattleTier tier = BattleLoader::Instance()->DifficultyTier;
    // Emptied first, since the lists are appended to below and a second reply would otherwise
    // double them.
    for (std::vector<RewardData>* rewards : {&BattleRewards, &CommonRewards, &LevelUpRewards}) rewards->clear();

    const std::string pid = engine::ToText(BattleData->PID);
    if (!Player().IsMaxPlayerLevel()) {
        const GlobalConfig& config = *Global::GConfig;
        int xp = BattleData->XP;
        // Repeated wins give less, but not below the minimum: with a modifier of 0.25 and a
        // minimum of 10, a battle worth 100 gives 25, and one worth 20 gives 10 instead of 5. No
        // random number is drawn for this.
        if (WasWonBefore(tier))
            xp = std::max(config.MinXPForCompletedBattles,
                          engine::ToInt(config.XPModifierForCompletedBattles * float(xp)));
        LevelUpRewards.push_back({.RewardType = ZXObjectType::PlayerXP,
                                  .Quantity = xp,
                                  .TrackingSource = RewardSourceType::Battle,
                                  .TrackingSourceData = pid});
    }
    const DataLayer& records = *DataLayer::Instance();
    // Both rolls share one generator through this pointer. It refers to a local of the routine, so
    // these arguments mustn't be kept beyond it.
    const RollArguments how = {.rewardSource = RewardSourceType::Battle,
                               .rewardSourceData = pid,
                               .rng = &chance,
                               .valueData = {BattleData},
                               .conditionData = {records.UserGameData, BattleData, records.UserCurrencyData}};
    // The chest is rolled before the common rewards. Swapping them would hand each roll the
    // other's random numbers, and the results would no longer match the server's.
    RollChest(how);
    CommonRewardTableName = ForTier(BattleData->CommonRewards, tier);
    if (!CommonRewardTableName.empty())
        for (RewardData& reward : UtilityMethods::GetRewardsFromBattleRollableTable(CommonRewardTableName, how).Rewards)
            CommonRewards.push_back(std::move(reward));
    // Comes after the last draw and takes no generator, so it can't shift the sequence.
    LimitMonsterTokens();
    // Set last: whoever sees this flag finds all the reward lists complete.
    BattleRewardSeedReceived = true;
}

void TagTeamCombatSystem::RollChest(const RollArguments& how) {
    const BattleTier tier = BattleLoader::Instance()->DifficultyTier;
    FirstTimeBattle = !WasWonBefore(DifficultyTier);
    const std::string first = ForTier(BattleData->FirstTimeRewards, tier);
    // A first win on a tier without a table of its own for first wins falls through to the
    // secondary rewards.
    if (FirstTimeBattle && !first.empty()) {
        RolledRewards rolled = UtilityMethods::GetRewardsFromBattleRollableTable(first, how);
        RewardChest = rolled.Chest;
        BattleRewards = std::move(rolled.Rewards);
        return;
    }
    const std::string name = ForTier(BattleData->SecondaryRewards, tier);
    const auto table = name.empty() ? nullptr : BattleRewardsRollableManager::Instance()->GetTable(name);
    // No table means no chest contents: BattleRewards stays empty, as Handle() left it.
    if (!table) return;
    // Roll() receives only a count, the generator and a flag, so the data that values and
    // conditions depend on has to be placed in the group beforehand.
    if (table->OwningGroup) {
        for (const auto& datum : how.valueData) table->OwningGroup->SetValueData(datum);
        for (const auto& datum : how.conditionData) table->OwningGroup->SetConditionalData(datum);
    }
    const Rollables rolled = table->Roll(1, how.rng, true);
    BattleRewards = ExtensionMethods::ToRewards(rolled, RewardChest, how.rewardSource, how.rewardSourceData);
    LuckyChestRoll = std::ranges::any_of(
        rolled, [](const auto& object) { return object->template GetMeta<LuckyChestRollableMetaData>() != nullptr; });
}

// Removes the creature token from the rewards if the battle has no more of these tokens to give. If it has some, but
// none was rolled, an entry with an amount of 0 lets the results screen offer a token for watching an ad.
void TagTeamCombatSystem::LimitMonsterTokens() {
    // A battle that gave no common rewards at all gets no offer of a token either.
    if (CommonRewards.empty()) return;
    const BattleTier tier = BattleLoader::Instance()->DifficultyTier;
    const auto is_left = [&](const RewardData& token) {
        return UtilityMethods::HasTokensLeft(Player(), tier, BattleData->PID, token.ObjectId);
    };
    const auto token = std::ranges::find_if(CommonRewards, IsToken);
    if (token != CommonRewards.end()) {
        // Erasing invalidates the iterator, so the method returns right after it. Only the first
        // token in the list is looked at.
        if (!is_left(*token)) CommonRewards.erase(token);
        return;
    }
    const auto table = BattleRewardsRollableManager::Instance()->GetTable(CommonRewardTableName);
    if (!table) return;
    if (table->OwningGroup) table->OwningGroup->SetValueData(BattleData);
    // Takes the chest name of this trial listing, so that RewardChest keeps the one that was
    // really rolled.
    std::string chest;
    const std::vector<RewardData> all =
        ExtensionMethods::ToRewards(table->DropAll(), chest, RewardSourceType::Battle, "");
    // DropAll() lists what the table could give, not what was won. Only the ID of the token is
    // taken over from it.
    const auto possible = std::ranges::find_if(all, IsToken);
    if (possible != all.end() && is_left(*possible))
        CommonRewards.push_back({.RewardType = ZXObjectType::MonsterToken, .ObjectId = possible->ObjectId});
}

// ---- Report to the server ----

MedalQuality TagTeamCombatSystem::Medal() const {
    // Tested first, because such a battle gets the same medal however many creatures are left
    // standing.
    if (BattlesDataTable::Instance()->IsSingleCompleteBattle(BattleData->PID)) return MedalQuality::CompletedStarless;
    // Counts the creatures still standing: 3 give gold, 2 silver, and any other number bronze.
    switch (PlayerTeam->GetActiveCombatantCount()) {
        case 3:
            return MedalQuality::Gold;
        case 2:
            return MedalQuality::Silver;
        default:
            return MedalQuality::Bronze;
    }
}

void TagTeamCombatSystem::SendBattleResults() {
    if (PostBattleScreen) PostBattleScreen->ShowSkip(false);
    const BattleLoader& loader = *BattleLoader::Instance();
    // Designated initialisers must keep the order in which the members are declared. The key is
    // reported only if there is a chest as well.
    MBattleResult::CMsg result = {
        .BattleID = BattleData->PID,
        .NextBattleID = BattleData->NextBattleID,
        .DifficultyTier = DifficultyTier,
        .FriendlingElement = PlayerTeam->FriendlingElement,
        .BoardEvents = BoardEvents,
        .DamageTracked = ScopedDamageTotals,
        .RewardBonus = Player().GetEffectByType(PlayerEffect::EffectType::Battle_RewardBoost) != nullptr,
        .MonstersDefeated = OpponentMonsterPIDs,
        .MedalAchieved = Medal(),
        .UserDisplayedRating = BattleData->UserDisplayedRating,
        .Key = !RewardChest.empty() && loader.Key,
        .AppliedBoostersInBattle = loader.AppliedBoosters};
    result.UserID = OrvaneAccounts::UserID();
    std::vector<std::shared_ptr<MonsterData>> members;
    for (const engine::Ref<CombatantBase>& combatant : PlayerTeam->Combatants) {
        const int id = combatant->MonsterData->MUID;
        // Looked up in the collection by ID. An entry that comes back null is harmless below,
        // where CommonValue() answers with None for the whole team.
        members.push_back(MonsterCollection::Instance()->GetMonsterData(id));
        // The separator is chosen before the text is appended, so the first ID gets none: 12, 7
        // and 30 become "12|7|30".
        result.MonsterUIDs += (result.MonsterUIDs.empty() ? "" : "|") + engine::ToText(id);
    }
    // The type is given explicitly because a lambda converts to a function pointer only if the
    // compiler needn't deduce V from it.
    result.TeamElement = CommonValue<ElementType>(
        members, [](const MonsterData& member) -> ElementType { return member.Element; }, ElementType::None);
    result.TeamCategory = CommonValue<MonsterCategory>(
        members, [](const MonsterData& member) -> MonsterCategory { return member.Category; }, MonsterCategory::None);
    const int fallen = int(PlayerTeam->Combatants.size()) - PlayerTeam->GetActiveCombatantCount();
    for (BattleChallengeBase* challenge : CombatChallenges) {
        // Has to come before IsComplete is read, since some challenges can only be decided once
        // the number of fallen creatures is known.
        challenge->JudgeVictory(fallen);
        if (challenge->IsComplete) result.CompleteChallengeIDs.push_back(challenge->ID);
    }
    // Two parallel lists: the same index in both belongs to one type of block, so they must be
    // filled together.
    for (const auto& [type, count] : BlocksDestroyed) {
        result.BlocksDestroyedTypes.push_back(type);
        result.BlocksDestroyedValues.push_back(count);
    }
    Dispatcher::Send(std::move(result));
}

// Shorter than the report of a victory: it has no medal, team or challenges, so the challenges
// aren't judged here.
void CombatSystemBase::SendDefeatMessage() {
    MBattleDefeat::CMsg defeat = {.FriendlingElement = PlayerTeam->FriendlingElement,
                                  .BoardEvents = BoardEvents,
                                  .DamageTracked = ScopedDamageTotals};
    defeat.UserID = OrvaneAccounts::UserID();
    for (const auto& [type, count] : BlocksDestroyed) {
        defeat.BlocksDestroyedTypes.push_back(type);
        defeat.BlocksDestroyedValues.push_back(count);
    }
    Dispatcher::Send(std::move(defeat));
}

// ---- Victory ----

void TagTeamCombatSystem::SetupPostBattleScreen() {
    // Needs the results of Handle(), so it should run only after BattleRewardSeedReceived is set.
    // The screen gets the chest by name; what is inside, BattleRewards, isn't passed on.
    HideGameHelp();
    if (Specials) Specials->SetButtonVisible(false);
    if (PostBattleScreen)
        PostBattleScreen->Initialise(LevelUpRewards, RewardChest, CommonRewards, LuckyChestRoll, BattleData,
                                     DifficultyTier);
}

void TagTeamCombatSystem::ShowVictoryScreen() {
    TypedCombatFlow->HideAllTagTabs();
    if (FeatureController::IsFeatureUnlocked(Feature::Consumables))
        DataLayer::Instance()->AddPAUConversionData(PAUConversionCondition::NoBattleConsumablesAfterXBattles,
                                                    PurchasedConsumable ? 0 : 1, !PurchasedConsumable);
    // The battle may guarantee a minimum: one creature standing and a minimum of 2 give 2. The
    // screen counts from 0, so it receives 1.
    const int medal = std::max(PlayerTeam->GetActiveCombatantCount(), int(BattleData->MinimumMedalQuality()));
    if (PostBattleScreen) PostBattleScreen->ShowResults(medal - 1);
}

// ---- Defeat ----

void TagTeamCombatSystem::ShowDefeatScreen() {
    HideGameHelp();
    if (OptionButtons) OptionButtons->SetActive(false);
    CombatSystemBase::ShowDefeatScreen();
    ZXAudioManager::PlayMusicAfterDefeat();
    if (!DefeatScreenComponent) return;
    // One fighter that can grow is enough to offer this way out. The pointer to the member
    // function also works through the shared pointers of the team.
    SetShown(DefeatScreenComponent->EnhanceWay, std::ranges::any_of(Fighters(), &MonsterData::CanGrowNow));
    SetShown(DefeatScreenComponent->TeamWay, FeatureController::IsPlaceOpen(State::MonsterCollection()));
}

void TagTeamCombatSystem::HideDefeatScreen() {
    CombatSystemBase::HideDefeatScreen();
    // Restored to what the battle allows at the moment, not simply switched on.
    if (OptionButtons) OptionButtons->SetActive(CanShowOptionButtons);
}

// Records the choice, and marks it as made only when nothing is left to settle. If the player
// wants to revive but lacks the money, an offer opens and ReviveDecisionMade stays false; a
// successful purchase then calls this again through `again`.
void CombatSystemBase::ReviveDecision(bool revive) {
    if (!TypedCombatFlow) return;
    // Drops the listener of an earlier attempt first, so that a late purchase can't overturn a
    // newer decision.
    ForgetConversion();
    TypedCombatFlow->Revive = revive;
    const PriceTag price{ZXObjectType::HardCurrency, Global::GConfig->ReviveCost};
    const auto again = [this] { ReviveDecision(true); };
    // The order of the tests matters: giving up, or having no pop-up handler, settles the matter
    // without an offer.
    TypedCombatFlow->ReviveDecisionMade =
        !revive || PopUpHandler::IsNull() || !OfferMissingCurrency(price, this, again);
}

void CombatSystemBase::ForgetConversion() {
    if (!PopUpHandler::IsNull()) PopUpHandler::Instance()->OnCurrencyConversionSuccessEvent.RemoveAll(this);
}

void CombatSystemBase::Leave(State::Type state) {
    // The exit has to be stored before the decision, because the decision is what lets the flow
    // move on.
    if (TypedCombatFlow) TypedCombatFlow->LoseExitState = state;
    ReviveDecision(false);
}

void CombatSystemBase::LoseExitMap() {
    Leave(State::Map());
}

void CombatSystemBase::LoseExitTeam() {
    Leave(State::MonsterCollection());
}

void TagTeamCombatSystem::LoseExitCurrentNode() {
    // The target is set before leaving, so the map already has it when it opens.
    MapManager::Instance()->SetTargetNode(NodesDataTable::Instance()->GetNodePIDForBattle(BattleData->PID), true);
    Leave(State::Map());
}

// Counts back from the lost battle or, on a side path, from the latest battle on the main path. Players who have won
// the first battles aren't sent back to them, nor ahead to one that they haven't reached.
int TagTeamCombatSystem::EasierNode() const {
    constexpr int kLastOfFirstBattles = 6;
    const NodesDataTable& nodes = *NodesDataTable::Instance();
    const int place = ExtensionMethods::IsMainNode(BattleData->BattleType)
                          ? nodes.GetNodePIDForBattle(BattleData->PID)
                          : NodesDataTable::GetLatestNodePID(Player().CurrentBattleTier());
    const bool is_beginner = !Player().GetBattleProgressBit(kLastOfFirstBattles, BattleTier::Normal, true);
    // Keeps the target from going below battle 7 for experienced players, but not beyond their
    // place. With a redirect of 5, place 20 leads to 15, place 8 to 7 instead of 3, and place 3
    // stays 3. A beginner at place 4 gets 0 instead of -1.
    const int first = is_beginner ? 0 : std::min(kLastOfFirstBattles + 1, place);
    const int target = std::max(place - Global::CConfig->LoseNodeRedirectCount, first);
    const NodeDataTableEntry* node = nodes.GetValue(target);
    // A boss is no easier battle, so the node before it is taken. If node 0 were a boss, this
    // would give -1, which LoseExitNode() reads as having no target.
    return node && node->NodeType == BattleType::Boss ? target - 1 : target;
}

void CombatSystemBase::LoseExitNode() {
    if (const int target = EasierNode(); target != -1) {
        // The selection view and the map are given the same node, and the view also the tier that
        // was just lost, so that the easier battle opens on it.
        BattleSelectView::Instance()->NodeRedirectPID = target;
        BattleSelectView::Instance()->NodeRedirectDifficulty = DifficultyTier;
        MapManager::Instance()->SetTargetNode(target, false);
    }
    Leave(State::Map());
}

void CombatSystemBase::LoseExitEnhance() {
    // Kept in a local because the iterator found below points into it.
    const auto team = Fighters();
    const auto next = std::ranges::min_element(team, {}, [](const std::shared_ptr<MonsterData>& monster) {
        // false sorts before true, so creatures that can grow now come first, and among them the
        // one that needs least. If A can't grow and needs 10, while B and C can and need 50 and
        // 30, C is chosen.
        return std::pair(!monster->CanGrowNow(), monster->NeededToLevelUp());
    });
    // An empty team has no minimum; the screen then opens without a chosen creature.
    if (next != team.end()) EnhanceSystem::Instance()->SetTargetMonster(*next, true);
    Leave(State::Enhance());
}

}  // namespace game
