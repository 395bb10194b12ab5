#include "content/tables/monster_upgrade_data_table.h"

#include <algorithm>
#include <cmath>

#include "content/config/global_config.h"
#include "content/global.h"
#include "content/loader/data_loader.h"
#include "data/monsters/monster_data.h"
#include "engine/base/number.h"
#include "engine/base/random.h"

namespace game {

SYSTEM(MonsterUpgradeDataTable)

namespace {

using Cost = LevelUpCostType;
using enum ContentRarity;
using enum MonsterGrade;

struct Grades {
    ContentRarity rarity;
    MonsterGrade from, to;
};
constexpr Grades kGrades[] = {
    {Common, D, D}, {Uncommon, D, C}, {Rare, C, A_Plus}, {Legendary, C, S}, {Mythical, C, S_Plus}};

int ValueAt(const engine::OrderedMap<MonsterGrade, int>& values, MonsterGrade grade) {
    const int* value = values.Find(grade);
    return value ? *value : 0;
}

std::vector<MonsterAttribute> IncompleteBoosts(const MonsterInitData& monster, const MaximumBoostData& most) {
    std::vector<MonsterAttribute> incomplete;
    if (monster.BoostAttack < most.Attack) incomplete.push_back(MonsterAttribute::Attack);
    if (monster.BoostHealth < most.Health) incomplete.push_back(MonsterAttribute::Health);
    if (monster.BoostAbility < most.Ability) incomplete.push_back(MonsterAttribute::Ability);
    return incomplete;
}

}  // namespace

MonsterUpgradeConfig::MonsterUpgradeConfig() {
    for (const auto& [rarity, from, to] : kGrades) {
        MonsterRarityData& data = MonsterUpgradeData[rarity];
        data.MinGrade = from;
        data.MaxGrade = to;
        for (int grade = int(from); grade <= int(to); ++grade) {
            data.BaseValues[MonsterGrade(grade)] = data.TotalValues[MonsterGrade(grade)] = 10;
            data.SkinLookup[MonsterGrade(grade)] = 0;
        }
        MonsterRarityLuckyBoostChanceData[rarity] = {};
        MonsterShinyBoostByRarity[rarity] = 0.1f;
        MonsterLevelUPCosts[rarity] = {};
    }
    for (int grade = int(D); grade <= int(S_Plus); ++grade) UpgradeDataByGrade[MonsterGrade(grade)] = {};
}

engine::Routine MonsterUpgradeDataTable::LoadData() {
    ConfigData = *co_await DataLoader::Instance()->StreamBsonDataAsync<MonsterUpgradeConfig>(
        "config/MonsterUpgradeConfig.bde.encrypted");
    IsLoaded = true;
}

// ---- Levels and grades ----

MonsterGrade MonsterUpgradeDataTable::ClampGradeForRatity(MonsterGrade grade, ContentRarity rarity) const {
    return std::max(Of(rarity).MinGrade, std::min(grade, Of(rarity).MaxGrade));
}

MonsterGrade MonsterUpgradeDataTable::GetGradeForRarityLevel(ContentRarity rarity, int level) const {
    const MonsterRarityData& grades = Of(rarity);
    MonsterGrade reached = grades.MinGrade;
    for (int grade = int(grades.MinGrade); grade <= int(grades.MaxGrade); ++grade) {
        if (GetMaxLevelForGrade(MonsterGrade(grade)) > level) break;
        reached = MonsterGrade(grade);
    }
    return reached;
}

bool MonsterUpgradeDataTable::IsPlusGrade(MonsterGrade grade) {
    return grade >= D && grade <= S_Plus && int(grade) % 2 == 1;
}

// ---- Runes, abilities and skins ----

MonsterGrade MonsterUpgradeDataTable::GetGradeForAbilityUnlock(int abilityIndex) const {
    for (int grade = int(D); grade <= int(S_Plus); ++grade)
        if (GetMaxAbilitesForGrade(MonsterGrade(grade)) == abilityIndex) return MonsterGrade(grade);
    return Unset;
}

MonsterGrade MonsterUpgradeDataTable::GetRuneUnlockGrade(int runeCount) const {
    for (const auto& [grade, data] : ConfigData.UpgradeDataByGrade)
        if (data.MaxRunes == runeCount) return grade;
    return MAX;
}

int MonsterUpgradeDataTable::GetSkinIndexForGrade(MonsterGrade grade, ContentRarity rarity) const {
    return ValueAt(Of(rarity).SkinLookup, grade);
}

// ---- Strength ----

int MonsterUpgradeDataTable::GetRatingTotalForRarityGrade(ContentRarity rarity, MonsterGrade grade) const {
    return ValueAt(Of(rarity).TotalValues, grade);
}
int MonsterUpgradeDataTable::GetRatingBaseForRarityGrade(ContentRarity rarity, MonsterGrade grade) const {
    return ValueAt(Of(rarity).BaseValues, grade);
}

int MonsterUpgradeDataTable::CalculateRating(int level, ContentRarity rarity, MonsterGrade grade) const {
    const float growth = std::log(float(level + Of(rarity).LogOffest)) / std::log(float(GetMaxLevelForGrade(grade)));
    return engine::FloorToInt(growth * float(GetRatingTotalForRarityGrade(rarity, grade)) +
                              float(GetRatingBaseForRarityGrade(rarity, grade)));
}

AbilityCalculationData MonsterUpgradeDataTable::GetAbilityDataForRarity(ContentRarity rarity) const {
    const MonsterRarityData* data = ConfigData.MonsterUpgradeData.Find(rarity);
    return data ? data->AbiilityData : AbilityCalculationData();
}

// ---- Costs ----

CostByLevel MonsterLevelUPCostData::GetCostByLevel(int level, LevelUpCostType costType) const {
    if (CostsByLevel.empty()) return {};
    const CostByLevel* answer = &CostsByLevel.front();
    for (const CostByLevel& cost : CostsByLevel) {
        if (cost.MinLevel > level) break;
        const bool wild = cost.Type == Cost::Wild && costType != Cost::Elemental && cost.MinLevel == level;
        const bool elemental = cost.Type == Cost::Elemental && costType != Cost::Wild;
        if (wild || elemental) answer = &cost;
    }
    return *answer;
}

int MonsterUpgradeDataTable::CalculateLevelUpSCCost(int level, ContentRarity rarity) const {
    const MonsterLevelUPCostData& costs = ConfigData.MonsterLevelUPCosts.at(rarity);
    return costs.StartSoftCurrency + level * costs.GetCostByLevel(level, Cost::Any).SoftCurrencyCost;
}

int MonsterUpgradeDataTable::CalculateTotalLevelUpSCCost(int level, ContentRarity rarity) const {
    int total = 0;
    for (int each = 1; each <= level; ++each) total += CalculateLevelUpSCCost(each, rarity);
    return total;
}

int MonsterUpgradeDataTable::CalculateLevelUpManaStoneCost(int level, ContentRarity rarity,
                                                           LevelUpCostType costType) const {
    const MonsterLevelUPCostData& costs = ConfigData.MonsterLevelUPCosts.at(rarity);
    const CostByLevel cost = costs.GetCostByLevel(level, costType);
    if (costType != Cost::Elemental && cost.Type == Cost::Wild) return cost.ManaStonesCost;
    if (costType == Cost::Wild) return 0;
    return costs.StartManaStones + level * costs.GetCostByLevel(level, Cost::Elemental).ManaStonesCost;
}

int MonsterUpgradeDataTable::CalculateTotalLevelUpManaStoneCost(int level, ContentRarity rarity, bool refundScaled,
                                                                LevelUpCostType targetType) const {
    const MonsterLevelUPCostData& costs = ConfigData.MonsterLevelUPCosts.at(rarity);
    int total = 0;
    for (int each = 1; each <= level; ++each) {
        const CostByLevel cost = costs.GetCostByLevel(each, targetType);
        if (cost.Type != targetType) continue;
        total +=
            targetType == Cost::Elemental ? each * cost.ManaStonesCost + costs.StartManaStones : cost.ManaStonesCost;
    }
    return refundScaled ? engine::RoundToInt(float(total) * Global::GConfig->UpgradeManaStoneRefundScaler) : total;
}

bool MonsterUpgradeDataTable::IsWildManastoneLevel(int level, ContentRarity rarity) const {
    return ConfigData.MonsterLevelUPCosts.at(rarity).GetCostByLevel(level, Cost::Any).Type == Cost::Wild;
}

int MonsterUpgradeDataTable::GetSpecialAttackLevel(int level, ContentRarity rarity) const {
    return 1 + int(std::ranges::count_if(ConfigData.MonsterLevelUPCosts.at(rarity).CostsByLevel, [&](const auto& cost) {
               return cost.Type == Cost::Wild && cost.MinLevel < level;
           }));
}

int MonsterUpgradeDataTable::GetSpecialStrength(const MonsterData& monster) const {
    return int(*monster.Grade) + GetSpecialAttackLevel(monster.Level, monster.Rarity) - 1;
}

// ---- Boosts ----

float MonsterUpgradeDataTable::CalculateBoostPercentage(const MonsterData& source, const MonsterData& material) const {
    const LuckyBoostChanceData& chances = ConfigData.MonsterRarityLuckyBoostChanceData.at(material.Rarity);
    float chance = chances.BaseChance;
    if (material.Element == source.Element) chance += chances.MatchingElementChance;
    if (material.TID == source.TID) chance += chances.MatchingMonsterChance;
    return std::min(chance, 1.0f);
}

float MonsterUpgradeDataTable::CalculateBoostPercentage(
    const MonsterData& source, const std::vector<std::shared_ptr<MonsterData>>& materials) const {
    float chance = 0;
    for (const auto& material : materials)
        if (material->MUID != source.MUID) chance += CalculateBoostPercentage(source, *material);
    return std::min(chance, 1.0f);
}

bool MonsterUpgradeDataTable::IsMaxBoosts(const MonsterInitData& monster) const {
    return IncompleteBoosts(monster, ConfigData.MaxBoostData).empty();
}

bool MonsterUpgradeDataTable::CanBeBoosted(const MonsterInitData& monster, ContentRarity rarity) const {
    return rarity == Mythical && MonsterGrade(*monster.grd) == GetMaximumGradeForRatity(Mythical) &&
           !IsMaxBoosts(monster);
}

MonsterAttribute MonsterUpgradeDataTable::GetRandomIncompleteAttribute(const MonsterInitData& monster) const {
    const auto incomplete = IncompleteBoosts(monster, ConfigData.MaxBoostData);
    return incomplete.empty() ? MonsterAttribute::Max
                              : incomplete[size_t(engine::RandomInt(0, int(incomplete.size())))];
}

std::vector<ContentRarity> MonsterUpgradeDataTable::GetAutoUpgradeRarities(MonsterGrade grade) const {
    std::vector<ContentRarity> rarities;
    for (const AutoUpgradeData& stage : ConfigData.AutoUpgradeStages)
        if (stage.Target.Grade == grade) rarities.push_back(stage.Target.Rarity);
    return rarities;
}

}  // namespace game
