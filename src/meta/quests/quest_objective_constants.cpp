/*
 * Holds the table that leads from a type of quest to the stat whose count moves it forward. The
 * conditions in the remarks, such as tier, group or element, are not part of the table, so whoever
 * counts has to test them separately.
 */
#include "meta/quests/quest_objective_constants.h"

namespace game {

// Battle and DefeatBattle share one stat, so a stat doesn't lead back to a single type. A new
// QuestType needs an entry here to have a stat at all.
const engine::OrderedMap<QuestType, StatType> QuestObjectiveConstants::StatMapping = {
    {QuestType::Completion, StatType::CompleteQuest},  // only quests of its own group
    {QuestType::DailySpin, StatType::DailySpin},
    {QuestType::DailyHatch, StatType::Gacha},
    {QuestType::Battle, StatType::DefeatBattle},  // only battles of its tier
    {QuestType::IncubateEgg, StatType::IncubateEgg},
    {QuestType::CraftRunes, StatType::CraftRune},
    {QuestType::EquipRunes, StatType::EquipRune},
    {QuestType::LevelUpMonsters, StatType::LevelUpMonster},
    {QuestType::CompleteDraftChallenge, StatType::CompleteTBChallenge},
    {QuestType::ArenaBattle, StatType::PlayArena},
    {QuestType::WatchAds, StatType::AddWatched},
    {QuestType::BuyDailyItem, StatType::PurchaseDailyItem},
    {QuestType::UpgradeMonsters, StatType::UpgradeMonster},
    {QuestType::UseBattleItems, StatType::UseBattleItem},
    {QuestType::PremiumHatch, StatType::PremiumHatch},
    {QuestType::HatcheryHatch, StatType::HatcheryHatch},
    {QuestType::SpecialAttacks, StatType::UseSpecial},
    {QuestType::FactionDonate, StatType::FactionDonate},
    {QuestType::DefeatMonsters, StatType::DefeatMonster},
    {QuestType::DestroyBlocks, StatType::DestroyBlock},
    {QuestType::DefeatBattle, StatType::DefeatBattle},  // of its tier; in challenge events, by a team of its element
};

}  // namespace game
