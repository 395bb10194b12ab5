#include "battle/team_help.h"

#include <algorithm>
#include <tuple>

#include "battle/battle_loader.h"
#include "battle/select/company.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/monster_data.h"
#include "data/monsters/promotion.h"
#include "data/records/user_data.h"
#include "data/rules/feature_controller.h"
#include "data/rules/lookup.h"
#include "data/rules/prices.h"
#include "engine/base/contains.h"
#include "meta/errands/achievements_menu.h"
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
bool CanLevelUpCreature() {
    const auto next = FindNextToLevelUp();
    return next && next->CanLevelNow();
}
bool CanLevelUpCreatureOutsideTeam() {
    return CanLevelUpCreature() && !engine::Contains(Fighters(), FindNextToLevelUp());
}
bool HasQuestRewards() {
    return AchievementsMenu::GetAchievementAndQuestNotifyCount() > 0;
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
    const std::vector<int>& team = UtilityMethods::User()->UserTeamData.GetCurrentTeamData()->Members;
    return StrengthAgainst(battle, SuggestTeam(battle)) - StrengthAgainst(battle, team) > float(growth);
}

// Returns the rarest, then strongest creature outside the team that can gain a level now and is rarer than the team's
// most common member; null if there is none. Its element isn't in the team, so no member needs mana stones of its
// element.
std::shared_ptr<MonsterData> FindPromisingOutsideTeam(const std::vector<std::shared_ptr<MonsterData>>& team) {
    const auto rarity = [](const std::shared_ptr<MonsterData>& creature) -> ContentRarity { return creature->Rarity; };
    const auto element = [](const std::shared_ptr<MonsterData>& creature) -> ElementType { return creature->Element; };
    const ContentRarity lowest = rarity(std::ranges::min(team, {}, rarity));
    const auto worth = [&](const std::shared_ptr<MonsterData>& creature) {
        return std::pair(rarity(creature), int(creature->Rating));
    };
    std::shared_ptr<MonsterData> best;
    for (const auto& creature : MonsterCollection::Instance()->GetMonstersList())
        if (rarity(creature) > lowest && !engine::Contains(team, element(creature), element) &&
            creature->CanLevelNow() && (!best || worth(creature) > worth(best)))
            best = creature;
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
    {CanLevelUpCreatureOutsideTeam, Some, State::Enhance(), "LOC_BATTLE_ENHANCE", "HINT_BATTLE_AT_HOME"},
    {CanLevelUpCreature, Some, State::Enhance(), "LOC_BATTLE_ENHANCE", "HINT_BATTLE_LEVEL"},
    {HasQuestRewards, Some, State::Quest(), "LOC_BATTLE_FETCH", "HINT_BATTLE_FETCH"},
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
