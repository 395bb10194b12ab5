#include "battle/team_help.h"

#include <algorithm>
#include <tuple>

#include "battle/battle_loader.h"
#include "battle/select/company.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/monster_data.h"
#include "data/monsters/promotion.h"
#include "data/rules/feature_controller.h"
#include "data/rules/prices.h"
#include "engine/base/contains.h"
#include "meta/errands/achievements_menu.h"
#include "monsters/progression/incubator_system.h"
#include "rewards/gacha/gacha_system.h"

namespace game {
namespace {

// Uses the same rule as the screen where creatures grow, which highlights the next thing to do.
bool RisesNext(const MonsterData& creature) {
    return !creature.IsAtMaxGrade() && UtilityMethods::IsPromotionNext(creature);
}

bool DoesSomebodyRise() {
    const auto next = FindNextToLevelUp();
    return next && RisesNext(*next);
}
bool CanSomebodyLevel() {
    const auto next = FindNextToLevelUp();
    return next && next->CanLevelNow();
}
bool CanSomebodyAtHomeLevel() {
    return CanSomebodyLevel() && !engine::Contains(Fighters(), FindNextToLevelUp());
}
bool HasEarnedSomething() {
    return AchievementsMenu::GetAchievementAndQuestNotifyCount() > 0;
}
bool CanHatchForNothing() {  // watching an ad doesn't count as free
    return UtilityMethods::GetMonsterCollectionSpace() > 0 &&
           (GachaSystem::HasFreeGacha() || GachaSystem::HasGachaAvailableViaTicket());
}
bool HasWorkInNests() {
    return IncubatorSystem::HasEggForFreeNest() ||
           (IncubatorSystem::IsAnybodyReady() && UtilityMethods::GetMonsterCollectionSpace() > 0);
}

// Returns the suggested team for the battle that the player has just fought.
std::vector<std::shared_ptr<MonsterData>> WhoSuits() {
    std::vector<std::shared_ptr<MonsterData>> team;
    if (const auto& battle = BattleLoader::Instance()->BattleEntry)
        for (const int id : SuggestTeam(*battle)) team.push_back(MonsterCollection::Instance()->GetMonsterData(id));
    return team;
}
bool SuitsSomebodyElse() {
    const std::vector<std::shared_ptr<MonsterData>> team = Fighters(), best = WhoSuits();
    return best.size() == kTeamSize &&
           !std::ranges::all_of(best, [&](const auto& one) { return engine::Contains(team, one); });
}

// Whether switching to the suggested team, which is free, gains more strength than the next level or promotion would.
bool IsAnotherTeamStronger() {
    const auto strength = [](const std::vector<std::shared_ptr<MonsterData>>& team) {
        int sum = 0;
        for (const auto& one : team) sum += one->Rating;
        return sum;
    };
    const auto next = SuitsSomebodyElse() ? FindNextToLevelUp() : nullptr;
    if (!next) return false;
    const int growth = RisesNext(*next)      ? UtilityMethods::GetPromotionGain(*next)
                       : next->CanLevelNow() ? UtilityMethods::GetLevelGain(*next)
                                             : 0;
    return strength(WhoSuits()) - strength(Fighters()) > growth;
}

// Returns the rarest, then strongest creature outside the team that can gain a level now and is rarer than the team's
// most common member. Its element isn't in the team, so no member needs the mana stones that it eats. Null: none.
std::shared_ptr<MonsterData> FindPromisingOneAtHome(const std::vector<std::shared_ptr<MonsterData>>& team) {
    const auto rarity = [](const std::shared_ptr<MonsterData>& one) -> ContentRarity { return one->Rarity; };
    const auto element = [](const std::shared_ptr<MonsterData>& one) -> ElementType { return one->Element; };
    const ContentRarity usual = rarity(std::ranges::min(team, {}, rarity));
    const auto worth = [&](const std::shared_ptr<MonsterData>& one) {
        return std::pair(rarity(one), int(one->Rating));
    };
    std::shared_ptr<MonsterData> best;
    for (const auto& one : MonsterCollection::Instance()->GetMonstersList())
        if (rarity(one) > usual && !engine::Contains(team, element(one), element) && one->CanLevelNow() &&
            (!best || worth(one) > worth(best)))
            best = one;
    return best;
}

// The most helpful kind comes first; FindTeamHelp takes the first one that is ready.
struct Kind {
    bool (*is_ready)();
    TeamHelp::Gain gain;
    State::Type place;
    const char *way, *advice;
};
using enum TeamHelp::Gain;
constexpr Kind kKinds[] = {
    {IsAnotherTeamStronger, Much, State::Map(), "LOC_BATTLE_OTHERS", "HINT_BATTLE_OTHERS"},
    {DoesSomebodyRise, Much, State::Enhance(), "LOC_BATTLE_PROMOTE", "HINT_BATTLE_PROMOTE"},
    {CanSomebodyAtHomeLevel, Some, State::Enhance(), "LOC_BATTLE_ENHANCE", "HINT_BATTLE_AT_HOME"},
    {CanSomebodyLevel, Some, State::Enhance(), "LOC_BATTLE_ENHANCE", "HINT_BATTLE_LEVEL"},
    {HasEarnedSomething, Some, State::Quest(), "LOC_BATTLE_FETCH", "HINT_BATTLE_FETCH"},
    {SuitsSomebodyElse, Some, State::Map(), "LOC_BATTLE_OTHERS", "HINT_BATTLE_OTHERS"},
    {CanHatchForNothing, Some, State::Gacha(), "LOC_BATTLE_HATCH", "HINT_BATTLE_HATCH"},
    {HasWorkInNests, Some, State::Incubation(), "LOC_BATTLE_HATCH", "HINT_BATTLE_NESTS"},
};

}  // namespace

std::shared_ptr<MonsterData> FindNextToLevelUp() {
    const std::vector<std::shared_ptr<MonsterData>> team = Fighters();
    const auto next = std::ranges::min_element(team, {}, [](const std::shared_ptr<MonsterData>& one) {
        const bool rises = RisesNext(*one);
        return std::tuple(!rises, rises ? -one->Rating : 0, !one->CanLevelNow(), one->NeededToLevelUp());
    });
    if (next == team.end()) return nullptr;
    if (RisesNext(**next) || (*next)->CanLevelNow()) return *next;
    const auto promising = FindPromisingOneAtHome(team);
    return promising ? promising : *next;
}

TeamHelp FindTeamHelp() {
    TeamHelp help{.way = "LOC_BATTLE_ENHANCE", .advice = "HINT_BATTLE_LEVEL"};
    if (!FeatureController::IsPlaceOpen(State::Enhance())) return help;
    for (const Kind& kind : kKinds)
        if (FeatureController::IsPlaceOpen(kind.place) && kind.is_ready())
            return {kind.gain, kind.place, kind.way, kind.advice};
    help.place = State::Enhance();
    return help;
}

}  // namespace game
