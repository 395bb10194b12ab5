/*
 * Makes the choices of a player who looks after their creatures: whom to feed, whom to promote,
 * where to hatch and who fights. It keeps no state of its own, but reads the player's records anew
 * on each call. The functions that find something only return their choice, and the caller acts on
 * it. Promote sends a request to the server, while ChooseStrikers and FormArenaTeams write the
 * teams into the records. Creatures of the current team generally come first, then the strongest
 * of the others.
 */
#include "devtools/team_care.h"

#include <algorithm>
#include <numeric>
#include <tuple>

#include "battle/select/company.h"
#include "combat/team/combatant_base.h"
#include "content/catalogue/items.h"
#include "content/tables/battle_table_entry.h"
#include "content/tables/battles_data_table.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "content/types/object_type.h"
#include "core/base/dispatcher.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/monster_data.h"
#include "data/monsters/promotion.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_data.h"
#include "data/records/user_pvp_data.h"
#include "data/rules/prices.h"
#include "engine/base/contains.h"
#include "monsters/upgrade/upgrade_system.h"
#include "online/orvane_accounts.h"
#include "rewards/gacha/gacha_system.h"

namespace game::team_care {
namespace {

constexpr size_t kMonstersCaredFor = 8;    // the strongest ones, whether in the team or not
constexpr int kReservedGems = 250;         // a player who saves keeps them for another nest
constexpr size_t kMinSpareMonsters = 100;  // needed before trying for a boost, which may fail
constexpr int kEggsHatchedAtOnce = 5;      // at a hatchery

const MonsterUpgradeDataTable& Growth() {
    return *MonsterUpgradeDataTable::Instance();
}

bool CanFeed(const MonsterData& monster) {
    return monster.CanLevelUp() && DataLayer::Instance()->UserCurrencyData->SoftCurrency >=
                                       Growth().CalculateLevelUpSCCost(monster.Level, monster.Rarity);
}

// Returns the strongest creatures that can still grow.
std::vector<std::shared_ptr<MonsterData>> BestFriends() {
    // Fully grown creatures are removed before the list is cut, so they don't take places from
    // those that can still grow.
    auto friends = MonsterCollection::Instance()->GetMonstersList();
    std::erase_if(friends, [](const auto& monster) { return monster->IsAtMaxLevel(); });
    std::ranges::stable_sort(friends, std::greater(), [](const auto& monster) { return *monster->Rating; });
    friends.resize(std::min(friends.size(), kMonstersCaredFor));
    return friends;
}

// Returns whether a creature of the team is on the highest level of its grade, and this hatchery has creatures that
// could help to promote it.
bool HatchesHelpers(const ContentGachaData& gacha) {
    // Such a creature is held back by its grade alone: it can't gain a level now, but could after
    // a promotion.
    return std::ranges::any_of(Fighters(), [&](const auto& monster) {
        return monster->IsAtMaxLevelForGrade() && !monster->IsAtMaxLevel() &&
               engine::Contains(gacha.IncludedElements, *monster->Element);
    });
}

// Promotes the creature. Returns false if there aren't enough helpers that the player can give up.
bool Rise(const MonsterData& monster) {
    auto helpers = UpgradeSystem::Instance()->GetUpgradeMaterials(&monster);
    // Helpers are used up, so those with any reason to stay are removed. The sort below then gives
    // away the weakest first.
    std::erase_if(helpers,
                  [](const auto& helper) { return UtilityMethods::GetStayReason(*helper) != StayReason::None; });
    std::ranges::stable_sort(helpers, {}, [](const auto& helper) { return *helper->Rating; });
    const UpgradeData& step = Growth().ConfigData.UpgradeDataByGrade.at(monster.Grade);
    // A step that costs 3 helpers of a certain kind needs just these 3. If any kind will do, 100
    // must be there, though no more than the cost is taken.
    const size_t needed = size_t(step.CostAmount);
    // At its best grade, a creature can only try for a boost. Any creatures can help, but it succeeds only by chance.
    if (helpers.size() < (step.CostType == UpgradeCostType::Any ? kMinSpareMonsters : needed)) return false;
    std::vector<int> chosen;
    for (size_t i = 0; i < needed; ++i) chosen.push_back(helpers[i]->MUID);
    // This only sends the request, so true means that a promotion was asked for, not that it has
    // succeeded.
    Dispatcher::Send(MUpgrade::CMsg{
        .UserID = OrvaneAccounts::UserID(), .MonsterID = monster.MUID, .MaterialMIDs = std::move(chosen)});
    return true;
}

}  // namespace

// ---- Food ----

std::shared_ptr<MonsterData> FindHungry(bool saves) {
    // Tries the fighters in their order, then the strongest creatures. On the way it notes what
    // the fighters lack, so that the others don't use it up.
    const auto needs_odd_stones = [](const MonsterData& monster) {
        return Growth().IsWildManastoneLevel(monster.Level, monster.Rarity);
    };
    bool lacks_coins = false, lacks_odd_stones = false;
    for (const auto& monster : Fighters()) {
        if (CanFeed(*monster)) return monster;
        // CanFeed has just failed. If the creature could level up all the same, coins are the only
        // thing missing.
        lacks_coins |= monster->CanLevelUp();
        lacks_odd_stones |= !monster->IsAtMaxLevelForGrade() && needs_odd_stones(*monster);
    }
    // A player who saves keeps the coins for that fighter instead of feeding someone else.
    if (saves && lacks_coins) return nullptr;
    const auto others = BestFriends();
    const auto hungry = std::ranges::find_if(others, [&](const auto& monster) {
        // If a fighter needs odd stones, no other creature may be fed at a level that takes them.
        return CanFeed(*monster) && !(lacks_odd_stones && needs_odd_stones(*monster));
    });
    return hungry == others.end() ? nullptr : *hungry;
}

// Covers every shortage that LacksOddStones doesn't, so the two are never true together.
bool LacksStones(const MonsterData& monster) {
    return !monster.IsAtMaxLevelForGrade() && !monster.IsAtMaxLevel() && monster.NeededToLevelUp() > 0 &&
           !LacksOddStones(monster);
}

bool LacksOddStones(const MonsterData& monster) {
    // The odd stones must be what is missing if the elemental ones suffice. At a level that takes
    // both, with an elemental cost of 30, owning 40 means that odd stones are lacking; owning 20
    // makes it a case for LacksStones.
    const int own = GetCount(DataLayer::Instance()->UserCurrencyData->SubData,
                             ContentManaStoneData::GetManaStonePID(monster.Element));
    return Growth().IsWildManastoneLevel(monster.Level, monster.Rarity) && monster.NeededToLevelUp() > 0 &&
           own >= Growth().CalculateLevelUpManaStoneCost(monster.Level, monster.Rarity, LevelUpCostType::Elemental);
}

bool BringsWhatIsMissing(int battle) {
    const auto entry = BattlesDataTable::Instance()->GetEntry(battle);
    if (!entry) return false;
    const std::vector<ElementType> enemies = ElementsOfEnemies(*entry);
    return std::ranges::any_of(Fighters(), [&](const auto& monster) {
        // At least half of the enemies must have the creature's element: 2 of 4 will do (4 >= 4),
        // but 2 of 5 won't (4 >= 5).
        return LacksStones(*monster) && std::ranges::count(enemies, *monster->Element) * 2 >= int(enemies.size());
    });
}

// ---- Grades ----

std::shared_ptr<MonsterData> FindFirstStep(const MonsterData& target) {
    // Looks for a creature that can be promoted now, to become a helper for the target later. If a
    // candidate lacks helpers itself, the search goes on with that candidate as the target, down
    // to one that has them. Returns null if no chain leads to the target, or if its step doesn't
    // ask for the same element.
    const UpgradeData& step = Growth().ConfigData.UpgradeDataByGrade.at(target.Grade);
    if (step.CostType != UpgradeCostType::SameElement) return nullptr;
    auto candidates = MonsterCollection::Instance()->GetMonstersList();
    // Drops creatures of another element, rarer ones than the target, those that already have the
    // needed grade or can never reach it, and those that have to stay.
    std::erase_if(candidates, [&](const auto& monster) {
        return monster->Element != target.Element || monster->Rarity > *target.Rarity ||
               monster->Grade >= step.CostGrade ||
               Growth().GetMaximumGradeForRatity(monster->Rarity) < step.CostGrade ||
               UtilityMethods::GetStayReason(*monster) != StayReason::None;
    });
    // The highest grade needs the fewest steps. Among creatures of one grade and rarity, trying the weakest is enough:
    // the same helpers suit all of them.
    std::ranges::stable_sort(candidates, {}, [](const auto& monster) {
        // The minus sign puts the highest grade first; within it come the least rare, then the
        // weakest.
        return std::tuple(-int(*monster->Grade), *monster->Rarity, *monster->Rating);
    });
    // Points into the candidates, so the list must not change during the loop. Comparing with the
    // last one tried is enough, because the sort puts equal grades and rarities side by side.
    const std::shared_ptr<MonsterData>* tried = nullptr;
    for (const auto& monster : candidates) {
        if (tried && (*tried)->Grade == monster->Grade && (*tried)->Rarity == monster->Rarity) continue;
        tried = &monster;
        if (UtilityMethods::HasHelpers(*monster, Helpers::Spare)) return monster;
        if (const auto first = FindFirstStep(*monster)) return first;
    }
    return nullptr;
}

// Sends at most one request per call, since any_of stops at the first success. Call it again later
// for the next step.
bool Promote() {
    if (Dispatcher::Instance()->IsServerBusy()) return false;  // the previous promotion may still be pending
    const UpgradeSystem& upgrades = *UpgradeSystem::Instance();
    // Fighters come before the others. A creature may appear twice, which just means a second look
    // at it.
    std::vector<std::shared_ptr<MonsterData>> all = Fighters();
    std::ranges::copy(BestFriends(), std::back_inserter(all));
    return std::ranges::any_of(all, [&](const auto& monster) {
        if (upgrades.IsUpgradable(monster.get()) && Rise(*monster)) return true;
        // Helpers are raised only for a creature that is stuck at its grade and can still grow
        // beyond it.
        if (!monster->IsAtMaxLevelForGrade() || monster->IsAtMaxLevel()) return false;
        const auto helper = FindFirstStep(*monster);
        return helper && Rise(*helper);
    });
}

// ---- New creatures ----

const ContentGachaData* FindGacha(bool saves) {
    if (UtilityMethods::GetMonsterCollectionSpace() == 0) return nullptr;  // the barn is full
    const UserCurrencyData& purse = *DataLayer::Instance()->UserCurrencyData;
    const ContentGachaData* best = nullptr;
    for (const ContentGachaData* gacha : GachaSystem::GetAvailableGachas()) {
        if (gacha->Type == GachaType::Elemental && gacha != GachaSystem::CurrenctElementalGacha()) continue;
        const auto& price = gacha->StandardRoll.StandardCost;
        // A player who saves never pays with coins, and with gems only from 250 upwards: a purse
        // of 249 makes any price in gems too dear.
        const bool is_too_dear =
            saves && (price.CostType == ZXObjectType::SoftCurrency ||
                      (price.CostType == ZXObjectType::HardCurrency && purse.HardCurrency < kReservedGems));
        const bool is_free = GachaSystem::Instance()->FreeSpinsAvailable(gacha) > 0,
                   can_pay =
                       is_free || (!is_too_dear && purse.HasSufficientCurrency(price.CostType, price.CostValue, 0));
        // The first hatchery that the player can afford is taken, and a later one replaces it only
        // if it is better. Among several better ones, the last wins.
        const bool is_better = gacha->Type == GachaType::Premium ||
                               (gacha->Type == GachaType::Elemental && (is_free || HatchesHelpers(*gacha)));
        if (can_pay && (!best || is_better)) best = gacha;
    }
    return best;
}

// A cost type of 0 means that no ticket exists for the basket. Otherwise it names the kind of
// ticket to count.
bool CanHatchBasket(const ContentGachaData& gacha) {
    const auto& price = gacha.MultiRoll.TicketCost;
    return price.CostType != 0 && UtilityMethods::GetMonsterCollectionSpace() >= kEggsHatchedAtOnce &&
           GachaSystem::Purse().GetCurrency(ZXObjectType::NewGachaTicket, price.CostType) >= price.CostValue;
}

// ---- Choosing a team ----

bool ChooseStrikers(const BattleTableEntry& battle) {
    // Each enemy adds the ratio of the two element factors between it and the creature. With
    // ratios of 3 and 1, attack 100 and health 200, the strength is 4 * 100 * 200 = 80000.
    const std::vector<ElementType> enemies = ElementsOfEnemies(battle);
    const auto strength = [&](const std::shared_ptr<MonsterData>& monster) {
        float sum = 0;
        for (const ElementType enemy : enemies)
            sum += ElementFactor(enemy, monster->Element) / ElementFactor(monster->Element, enemy);
        return sum * float(*monster->Attack) * float(*monster->Health);
    };
    auto monsters = MonsterCollection::Instance()->GetMonstersList();
    // With too few creatures for a full team, the present one stays.
    if (monsters.size() < kTeamSize) return false;
    std::ranges::stable_sort(monsters, std::greater(), strength);
    TeamData& teams = DataLayer::Instance()->UserGameData->UserTeamData;
    std::vector<int> chosen;
    for (size_t i = 0; i < kTeamSize; ++i) chosen.push_back(monsters[i]->MUID);
    // The order of the members doesn't count. So true means that other creatures now form the
    // team.
    if (std::ranges::is_permutation(teams.GetCurrentTeamData()->Members, chosen)) return false;
    for (int place = 0; place < kTeamSize; ++place)
        teams.AddTeamMemberToCurrentTeam(chosen[size_t(place)], place, false);
    return true;
}

void FormArenaTeams() {
    auto monsters = MonsterCollection::Instance()->GetMonstersList();
    std::ranges::stable_sort(monsters, std::greater(), [](const auto& monster) { return *monster->Rating; });
    UserPvPData& player = *DataLayer::Instance()->PvPData;
    const size_t places = size_t(kTeamSize * player.RoundsInFight());
    monsters.resize(std::min(monsters.size(), places));
    player.PvPTeamData.ResetTeamData();
    // Fills one team after the other, the strongest first: with teams of 3, place 4 is position 1
    // of team 1, counted from 0. If creatures run out, the remaining places stay as the reset left
    // them.
    for (int place = 0; place < int(monsters.size()); ++place)
        player.PvPTeamData.AddTeamMember(monsters[size_t(place)]->MUID, place / kTeamSize, place % kTeamSize, false);
}

int Strength() {
    std::vector<int> ratings;
    for (const auto& monster : MonsterCollection::Instance()->GetMonstersList()) ratings.push_back(*monster->Rating);
    std::ranges::sort(ratings, std::greater());
    // Cuts the list to the best, or fills it with zeros: with teams of 3, ratings of 50 and 40
    // become 50, 40, 0 and add up to 90.
    ratings.resize(kTeamSize);
    return std::reduce(ratings.begin(), ratings.end());
}

}  // namespace game::team_care
