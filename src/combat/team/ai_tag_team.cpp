/*
 * Builds the enemy side of a battle, round by round, from the battle's table entry. Each row of a
 * round leads to a catalogue entry, then to generated monster data, then to a member that is added
 * in the background. Once all of them have arrived, they are sorted back into table order. The
 * file also picks out members by how their element fares against the creature on the other side,
 * and passes hits on its members to the combat system.
 */
#include "combat/team/ai_tag_team.h"

#include "combat/hud/combat_tag_tab.h"
#include "combat/system/tag_team_combat_system.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/monsters.h"
#include "content/tables/battle_table_entry.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "core/base/dispatcher.h"
#include "data/layer/data_layer.h"
#include "data/messages/player.h"
#include "data/monsters/monster_factory.h"
#include "engine/base/contains.h"
#include "engine/base/number.h"
#include "engine/scene/reference.h"
#include "online/orvane_accounts.h"

namespace game {

REGISTER(AITagTeam)

engine::Routine AITagTeam::PopulateTeam() {
    co_return;
}

// Rounds count from 0, so a battle with three rounds accepts 0 to 2. For a later round, or without
// a story battle, no member is added and Welcome isn't called.
engine::Routine AITagTeam::PopulateTeamAtRound(int round) {
    const TagTeamCombatSystem* story = TagTeamCombatSystem::TypedInstance();
    const auto battle = story ? story->BattleData : nullptr;
    if (!battle || round >= int(battle->Rounds.size())) co_return;
    const BattleTableRoundEntry& entry = battle->Rounds[size_t(round)];
    std::vector<int> seen, order;
    std::vector<engine::Async<>> coming;
    for (const BattleTableRoundEntry::MonsterData& enemy : entry.Monsters()) {
        const auto* species = ContentLayer::GetDataObject<ContentMonsterData>(unsigned(enemy.PID));
        if (!species) {
            engine::LogError("This battle has an enemy that doesn't exist: creature " + std::to_string(enemy.PID));
            continue;
        }
        // A grade set for the round takes precedence; rarity and level decide only when it is
        // Unset.
        MonsterGrade grade = entry.EnemyVisualGrade;
        if (grade == MonsterGrade::Unset)
            grade = MonsterUpgradeDataTable::Instance()->GetGradeForRarityLevel(species->Rarity, enemy.Level);
        // The strength factor for the selected tier scales the usual rating: 200 with a factor of
        // 1.5 becomes 300.
        const int usual = MonsterFactory::CalculateMonsterRating(*species, enemy.Level, grade, false),
                  rating = engine::RoundToInt(float(usual) *
                                              ForTier(battle->EnemyStrength, battle->UserSelectedTier(), 1.0f));
        // This is the sort key for SortMembers below. An enemy that fails to generate leaves an
        // entry here, which doesn't disturb the order of the others.
        order.push_back(enemy.PID);
        auto stored = std::make_shared<MonsterInitData>();
        stored->tid = unsigned(enemy.PID);
        stored->lvl = enemy.Level;
        stored->grd = int(grade);
        const auto monster = MonsterFactory::Instance()->GenerateMonsterData(stored, rating);
        if (!monster) continue;
        monster->Health = engine::RoundToInt(float(*monster->Health) *
                                             ForTier(battle->EnemyHealth, battle->UserSelectedTier(), 1.0f));
        // A level of 0 keeps the one in the generated data.
        if (const int level = ForTier(battle->AICollectionLevel, battle->UserSelectedTier()))
            monster->AICollectionLevel = level;
        if (!monster->Seen()) {
            // Two new enemies of the same kind are reported once.
            if (!engine::Contains(seen, enemy.PID)) seen.push_back(enemy.PID);
            DataLayer::Instance()->UserGameData->SetMonsterSeen(enemy.PID);
        }
        coming.push_back(AddTeamMemberAsync(monster, round, false));
    }
    // Members can finish loading in any order, so sorting has to wait until all are in the team.
    co_await engine::All(coming);
    SortMembers(
        [&](const MonsterData& monster) { return int(std::ranges::find(order, int(*monster.TID)) - order.begin()); });
    if (!seen.empty()) {
        MEncyclopediaUpdate::CMsg update = {.MonsterPIDs = std::move(seen)};
        update.UserID = OrvaneAccounts::UserID();
        Dispatcher::Send(std::move(update));
    }
    if (round == 0) Welcome();
}

// The opponent is passed as the defender here, so this tests the damage a member would do. The
// next two methods pass the member as the defender and test the damage it would take.
AITagTeam::Members AITagTeam::GetCombatantsByStrongerElement(const Members& potentialCombatants) const {
    return WithElement(potentialCombatants,
                       [this](ElementType own) { return IsElementStronger(OpposingElement(), own); });
}

AITagTeam::Members AITagTeam::GetCombatantsByNeutralElement(const Members& potentialCombatants) const {
    return WithElement(potentialCombatants,
                       [this](ElementType own) { return IsElementNeutral(own, OpposingElement()); });
}

AITagTeam::Members AITagTeam::GetCombatantsByWeakerElement(const Members& potentialCombatants) const {
    return WithElement(potentialCombatants,
                       [this](ElementType own) { return IsElementWeaker(own, OpposingElement()); });
}

// Without a combatant, the hit is still tracked and raised, with 0 as the damage of the attack so
// far.
void AITagTeam::HandleCombatantHit(CombatantBase* Combatant, int HitAmount, ElementType damageType) {
    if (CombatSystemBase::IsNull()) return;
    CombatSystemBase::Instance()->TrackDamageDealt(HitAmount, Combatant ? Combatant->DamageOfAttack : 0);
    CombatSystemBase::Instance()->OpponentDamageTakenEvent.Raise(this, {Combatant, HitAmount, damageType});
}

}  // namespace game
