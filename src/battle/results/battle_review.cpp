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

// Returns the share of a creature's health that each block costs when it falls off the board in this battle.
float HurtOfABlock() {
    const TagTeamCombatSystem* battle = TagTeamCombatSystem::TypedInstance();
    const CombatEffectData* effect = CombatEffectsDataTable::GetEffectData(EffectType::DangerZone);
    if (!effect || effect->Modifiers.empty() || effect->Modifiers[0].Levels.empty()) return 0;
    const float usual = effect->Modifiers[0].Levels[0].Value * 0.01f;
    return battle && battle->BattleData ? usual * battle->BattleData->DangerZoneMultiplier() : usual;
}

}  // namespace

void BattleReview::OnStart() {
    CombatSystemBase& battle = *CombatSystemBase::Instance();
    battle.DamageTakenEvent.Add(this, &BattleReview::CountBlow);
    battle.MonsterSpecialReadyEvent.Add(this, [this] { could_use_special_ = true; });
    battle.MonsterSpecialUsedEvent.Add(this, [this] { could_use_special_ = has_kept_special_ = false; });
    DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
    if (!board) return;
    board->PlayerCollectionCompleteEvent.Add(this, [this](auto, const auto&) {
        ++moves_;
        has_kept_special_ |= could_use_special_;
    });
    if (board->DangerZone) board->DangerZone->ProcessingCollectablesEvent.Add(this, &BattleReview::CountFallenBlocks);
}

void BattleReview::CountBlow(TeamBase*, const CombatSystemBase::DamageTakenEventArgs& damage) {
    if (damage.Type == ElementType::None || !damage.Combatant) return;
    const float part = float(damage.Amount) / float(std::max(damage.Combatant->HealthMax(), 1));
    by_blows_ += part;
    if (ElementFactor(damage.Combatant->CombatantElement, damage.Type) > 1) by_feared_ones_ += part;
}

void BattleReview::CountFallenBlocks(int count) {
    if (DropCollectionSystem::TypedInstance()->IsEnemyMove) return;  // blocks that fall off hurt the side that moved
    by_fallen_blocks_ += HurtOfABlock() * float(count);
}

std::string BattleReview::Advice() const {
    const TagTeamCombatSystem* battle = TagTeamCombatSystem::TypedInstance();
    if (!battle || !battle->PlayerTeam || !battle->OpponentTeam) return "HINT_BATTLE_TAG";
    const auto had_its_special_ready = [](const engine::Ref<CombatantBase>& one) {
        return one && one->SpecialIsReady();
    };
    const auto is_pattern = [](const BoardEventWrapper& event) {
        return event.Type == BoardEvent::SquareStrike || event.Type == BoardEvent::CrossCut;
    };
    const auto& rounds = battle->BattleData->Rounds;
    const bool they_play = !rounds.empty() && rounds.back().DoEnemyCollection;
    const bool has_just_begun = battle->CurrentRoundIndex == 0 && rounds.size() > 1;
    // The same comparison sets the colour of the battle's rating on the page where the player chose the battle.
    const BattleRatingLevel strength = UtilityMethods::CompareTeamRatingToBattleRatingExtended(
        UtilityMethods::User()->UserTeamData.GetCurrentTeamRating(), *battle->BattleData);
    const bool are_much_stronger = strength == BattleRatingLevel::Below;
    const bool are_stronger = are_much_stronger || strength == BattleRatingLevel::WithinLower;
    const TeamHelp help = FindTeamHelp();

    if (are_stronger && help.gain == TeamHelp::Gain::Much) return help.advice;
    if (by_fallen_blocks_ > 0.4f * by_blows_) return "HINT_BATTLE_DANGER";
    if (are_much_stronger) return help.advice;
    if (has_kept_special_ && std::ranges::any_of(battle->PlayerTeam->Combatants, had_its_special_ready))
        return "HINT_BATTLE_SPECIAL";
    if (has_just_begun && are_stronger) return help.advice;
    if (by_feared_ones_ > 0.5f * by_blows_) return "HINT_BATTLE_ELEMENTS";
    if (moves_ > 2 && std::ranges::none_of(battle->BoardEvents, is_pattern)) return "HINT_BATTLE_PATTERNS";
    if (help.gain != TeamHelp::Gain::None && strength != BattleRatingLevel::Above)
        return are_stronger ? help.advice : "HINT_BATTLE_EQUALS";
    return they_play ? "HINT_BATTLE_LEFTOVERS" : "HINT_BATTLE_TAG";
}

}  // namespace game
