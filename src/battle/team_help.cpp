#include "battle/team_help.h"

#include <algorithm>
#include <iterator>
#include <tuple>

#include "battle/battle_loader.h"
#include "battle/select/company.h"
#include "content/catalogue/items.h"
#include "content/types/object_type.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/monster_data.h"
#include "data/monsters/promotion.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_data.h"
#include "data/rules/feature_controller.h"
#include "data/rules/lookup.h"
#include "data/rules/prices.h"
#include "engine/base/contains.h"
#include "meta/errands/errand.h"
#include "monsters/progression/incubator_system.h"
#include "rewards/gacha/gacha_system.h"

namespace game {
namespace {

// Uses IsPromotionNext(), so that the screen where creatures grow highlights the promotion that is advised here.
bool ShouldPromoteNext(const MonsterData& creature) {
    return !creature.IsAtMaxGrade() && UtilityMethods::IsPromotionNext(creature);
}

bool CanPromoteCreature() {
    const auto next = FindNextToLevelUp();
    return next && ShouldPromoteNext(*next);
}
bool CanLevelUpMember() {
    const auto next = FindNextMemberToLevelUp();
    return next && next->CanLevelNow();
}
bool CanReplaceMember() {
    const auto next = FindNextToLevelUp();
    return next && !engine::Contains(Fighters(), next);
}
// Whether a member of the team could gain a level if the player collected the rewards of completed quests. Achievements
// only give gems, which don't help the team.
bool DoQuestRewardsHelp() {
    std::vector<RewardData> rewards;
    for (const QuestGroupType list : {QuestGroupType::Daily, QuestGroupType::Weekly})
        for (const Errand& errand : Errand::OfList(list))
            if (errand.State() == QuestPanelState::CompleteReward)
                std::ranges::copy(errand.Rewards(), std::back_inserter(rewards));
    const auto is_enough = [&rewards](int needed, int type, unsigned pid = 0) {
        int count = DataLayer::Instance()->UserCurrencyData->GetCurrency(type, pid);
        for (const RewardData& reward : rewards)
            if (reward.RewardType == type && (pid == 0 || reward.ObjectId == pid)) count += reward.Quantity;
        return count >= needed;
    };
    return std::ranges::any_of(Fighters(), [&](const std::shared_ptr<MonsterData>& creature) {
        const auto stones = [](ElementType element) { return ContentManaStoneData::GetManaStonePID(element); };
        const auto price = UtilityMethods::GetLevelUpPrice(*creature->InitData, creature->Level + 1);
        return !creature->IsAtMaxLevelForGrade() && is_enough(price.Coins, ZXObjectType::SoftCurrency) &&
               is_enough(price.ElementStones, ZXObjectType::ManaStone, stones(creature->Element)) &&
               is_enough(price.OddStones, ZXObjectType::ManaStone, stones(ElementType::All));
    });
}
bool CanHatchForFree() {  // watching an ad doesn't count as free
    return UtilityMethods::GetMonsterCollectionSpace() > 0 &&
           (GachaSystem::HasFreeGacha() || GachaSystem::HasGachaAvailableViaTicket());
}
bool HasUseForNests() {
    return IncubatorSystem::HasEggForFreeNest() ||
           (IncubatorSystem::HasHatchableEgg() && UtilityMethods::GetMonsterCollectionSpace() > 0);
}

// Returns the suggested team for the battle that the player has just fought.
std::vector<std::shared_ptr<MonsterData>> SuggestedTeam() {
    std::vector<std::shared_ptr<MonsterData>> team;
    if (const auto& battle = BattleLoader::Instance()->BattleEntry)
        for (const int id : SuggestTeam(*battle)) team.push_back(MonsterCollection::Instance()->GetMonsterData(id));
    return team;
}
bool IsAnotherTeamSuggested() {
    const std::vector<std::shared_ptr<MonsterData>> team = Fighters(), best = SuggestedTeam();
    return best.size() == kTeamSize &&
           !std::ranges::all_of(best, [&](const auto& creature) { return engine::Contains(team, creature); });
}

// Whether switching to the suggested team, which is free, gains more strength than the next level or promotion would.
// Elements count, too: the suggested team may have a lower rating, and still win much more often.
bool IsAnotherTeamStronger() {
    const auto next = IsAnotherTeamSuggested() ? FindNextToLevelUp() : nullptr;
    if (!next) return false;
    const int growth = ShouldPromoteNext(*next) ? UtilityMethods::GetPromotionGain(*next)
                       : next->CanLevelNow()    ? UtilityMethods::GetLevelGain(*next)
                                                : 0;
    const BattleTableEntry& battle = *BattleLoader::Instance()->BattleEntry;
    const std::vector<ElementType> enemies = ElementsOfEnemies(battle);
    const std::vector<int>& team = UtilityMethods::User()->UserTeamData.GetCurrentTeamData()->Members;
    return StrengthAgainst(enemies, SuggestTeam(battle)) - StrengthAgainst(enemies, team) > float(growth);
}

// Returns the creature outside the team that can get strongest with the player's stones and coins. Null if none that is
// rarer than the team's most common member can gain a level now and get stronger than the weakest member.
std::shared_ptr<MonsterData> FindPromisingOutsideTeam(const std::vector<std::shared_ptr<MonsterData>>& team) {
    const auto rarity = [](const std::shared_ptr<MonsterData>& creature) -> ContentRarity { return creature->Rarity; };
    const auto rating = [](const std::shared_ptr<MonsterData>& creature) -> int { return creature->Rating; };
    const ContentRarity lowest = rarity(std::ranges::min(team, {}, rarity));
    std::shared_ptr<MonsterData> best;
    int best_rating = rating(std::ranges::min(team, {}, rating));
    for (const auto& creature : MonsterCollection::Instance()->GetMonstersList()) {
        if (rarity(creature) <= lowest || engine::Contains(team, creature) || !creature->CanLevelNow()) continue;
        const int levels = creature->HighestLevelNow() - creature->Level;
        const int within_reach = rating(creature) + UtilityMethods::GetLevelGain(*creature, levels);
        if (within_reach > best_rating) best = creature, best_rating = within_reach;
    }
    return best;
}

// The most helpful kind comes first. FindTeamHelp takes the first one that applies and whose screen is unlocked.
struct Kind {
    bool (*applies)();
    TeamHelp::Gain gain;
    State::Type place;
    const char *way, *advice;
};
using enum TeamHelp::Gain;
constexpr Kind kKinds[] = {
    {IsAnotherTeamStronger, Much, State::Map(), "LOC_BATTLE_OTHERS", "HINT_BATTLE_OTHERS"},
    {CanPromoteCreature, Much, State::Enhance(), "LOC_BATTLE_PROMOTE", "HINT_BATTLE_PROMOTE"},
    {CanReplaceMember, Some, State::Enhance(), "LOC_BATTLE_ENHANCE", "HINT_BATTLE_AT_HOME"},
    {CanLevelUpMember, Some, State::Enhance(), "LOC_BATTLE_ENHANCE", "HINT_BATTLE_LEVEL"},
    {DoQuestRewardsHelp, Some, State::Quest(), "LOC_BATTLE_FETCH", "HINT_BATTLE_FETCH"},
    {IsAnotherTeamSuggested, Some, State::Map(), "LOC_BATTLE_OTHERS", "HINT_BATTLE_OTHERS"},
    {CanHatchForFree, Some, State::Gacha(), "LOC_BATTLE_HATCH", "HINT_BATTLE_HATCH"},
    {HasUseForNests, Some, State::Incubation(), "LOC_BATTLE_HATCH", "HINT_BATTLE_NESTS"},
};

}  // namespace

std::shared_ptr<MonsterData> FindNextMemberToLevelUp() {
    const std::vector<std::shared_ptr<MonsterData>> team = Fighters();
    const auto next = std::ranges::min_element(team, {}, [](const std::shared_ptr<MonsterData>& creature) {
        const bool promotes = ShouldPromoteNext(*creature);
        return std::tuple(!promotes, promotes ? -creature->Rating : 0, !creature->CanLevelNow(),
                          creature->NeededToLevelUp());
    });
    return next == team.end() ? nullptr : *next;
}

std::shared_ptr<MonsterData> FindNextToLevelUp() {
    const auto member = FindNextMemberToLevelUp();
    if (!member || ShouldPromoteNext(*member) || member->CanLevelNow()) return member;
    const auto promising = FindPromisingOutsideTeam(Fighters());
    return promising ? promising : member;
}

TeamHelp FindTeamHelp() {
    TeamHelp help{.way = "LOC_BATTLE_ENHANCE", .advice = "HINT_BATTLE_LEVEL"};
    if (!FeatureController::IsPlaceOpen(State::Enhance())) return help;
    for (const Kind& kind : kKinds)
        if (FeatureController::IsPlaceOpen(kind.place) && kind.applies())
            return {kind.gain, kind.place, kind.way, kind.advice};
    help.place = State::Enhance();
    return help;
}

}  // namespace game
