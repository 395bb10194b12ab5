#include "battle/results/battle_review.h"

#include "battle/team_help.h"
#include "board/core/drop_game_board.h"
#include "board/system/drop_collection_system.h"
#include "board/system/drop_danger_zone_collector.h"
#include "combat/system/tag_team_combat_system.h"
#include "content/tables/battle_table_entry.h"
#include "content/tables/combat_effects_data_table.h"
#include "content/tables/combat_modifiers_data_table.h"
#include "data/records/user_data.h"
#include "data/rules/battle_rules.h"
#include "data/rules/lookup.h"
#include "engine/scene/reference.h"

namespace game {

REGISTER(BattleReview)

namespace {

// If elements have made the enemies' attacks this much stronger, the advice is about elements. With 1.1, that is so
// after four of five defeats by teams that win far more often without elements, and after one of seven others.
constexpr float kDecisive = 1.1f;

// Returns the share of its health that a creature loses in this battle for each block in the danger zone.
float DamageOfDangerZoneBlock() {
    const TagTeamCombatSystem* battle = TagTeamCombatSystem::TypedInstance();
    const CombatEffectData* effect = CombatEffectsDataTable::GetEffectData(EffectType::DangerZone);
    if (!effect || effect->Modifiers.empty() || effect->Modifiers[0].Levels.empty()) return 0;
    const float usual = effect->Modifiers[0].Levels[0].Value * 0.01f;
    return battle && battle->BattleData ? usual * battle->BattleData->DangerZoneMultiplier() : usual;
}

}  // namespace

void BattleReview::OnStart() {
    CombatSystemBase& battle = *CombatSystemBase::Instance();
    battle.DamageTakenEvent.Add(this, &BattleReview::CountAttack);
    battle.MonsterSpecialReadyEvent.Add(this, [this] { could_use_special_ = true; });
    battle.MonsterSpecialUsedEvent.Add(this, [this] { could_use_special_ = has_kept_special_ = false; });
    DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
    if (!board) return;
    board->PlayerCollectionCompleteEvent.Add(this, [this](auto, const auto&) {
        ++moves_;
        has_kept_special_ |= could_use_special_;
    });
    if (board->DangerZone) board->DangerZone->ProcessingCollectablesEvent.Add(this, &BattleReview::CountDangerZone);
}

void BattleReview::CountAttack(TeamBase*, const CombatSystemBase::DamageTakenEventArgs& damage) {
    if (damage.Type == ElementType::None || !damage.Combatant) return;
    const float part = float(damage.Amount) / float(std::max(damage.Combatant->HealthMax(), 1));
    by_attacks_ += part;
    without_elements_ += part / ElementFactor(damage.Combatant->CombatantElement, damage.Type);
}

void BattleReview::CountDangerZone(int count) {
    if (DropCollectionSystem::TypedInstance()->IsEnemyMove) return;  // the danger zone hurts the side that moved
    by_danger_zone_ += DamageOfDangerZoneBlock() * float(count);
}

std::string BattleReview::Advice() const {
    const TagTeamCombatSystem* battle = TagTeamCombatSystem::TypedInstance();
    if (!battle || !battle->PlayerTeam || !battle->OpponentTeam) return "HINT_BATTLE_TAG";
    const auto has_special_ready = [](const engine::Ref<CombatantBase>& creature) {
        return creature && creature->SpecialIsReady();
    };
    const auto is_pattern = [](const BoardEventWrapper& event) {
        return event.Type == BoardEvent::SquareStrike || event.Type == BoardEvent::CrossCut;
    };
    const auto& rounds = battle->BattleData->Rounds;
    const bool enemies_play = !rounds.empty() && rounds.back().DoEnemyCollection;
    const bool has_just_begun = battle->CurrentRoundIndex == 0 && rounds.size() > 1;
    // The page where the player chose the battle uses the same comparison for the colour of the battle's rating.
    const BattleRatingLevel strength = UtilityMethods::CompareTeamRatingToBattleRatingExtended(
        UtilityMethods::User()->UserTeamData.GetCurrentTeamRating(), *battle->BattleData);
    const bool enemies_are_much_stronger = strength == BattleRatingLevel::Below;
    const bool enemies_are_stronger = enemies_are_much_stronger || strength == BattleRatingLevel::WithinLower;
    const TeamHelp help = FindTeamHelp();

    if (enemies_are_stronger && help.gain == TeamHelp::Gain::Much) return help.advice;
    if (by_danger_zone_ > 0.4f * by_attacks_) return "HINT_BATTLE_DANGER";
    if (enemies_are_much_stronger) return help.advice;
    if (has_kept_special_ && std::ranges::any_of(battle->PlayerTeam->Combatants, has_special_ready))
        return "HINT_BATTLE_SPECIAL";
    if (has_just_begun && enemies_are_stronger) return help.advice;
    if (by_attacks_ > kDecisive * without_elements_) return "HINT_BATTLE_ELEMENTS";
    if (moves_ > 2 && std::ranges::none_of(battle->BoardEvents, is_pattern)) return "HINT_BATTLE_PATTERNS";
    if (help.gain != TeamHelp::Gain::None && strength != BattleRatingLevel::Above)
        return enemies_are_stronger ? help.advice : "HINT_BATTLE_EQUALS";
    return enemies_play ? "HINT_BATTLE_LEFTOVERS" : "HINT_BATTLE_TAG";
}

}  // namespace game
