// What the player sees and hears of a move: its patterns, its cascade, and the damage of the next attack.

#include "battle/battle_sound.h"
#include "board/core/drop_game_board.h"
#include "board/fx/pattern_highlights.h"
#include "board/match/acting_combatant.h"
#include "board/match/cascade_multiplier_fx.h"
#include "board/system/drop_collection_system.h"
#include "bodies/figure.h"
#include "combat/hud/flying_numbers.h"
#include "combat/system/combat_system_base.h"
#include "content/config/client_config.h"
#include "content/global.h"
#include "content/localisation/localisation_manager.h"
#include "content/localisation/localise_count.h"
#include "engine/base/number.h"
#include "engine/base/text.h"
#include "engine/scene/reference.h"

namespace game {

REGISTER(CascadeMultiplierFX)

namespace {

constexpr const char* kDamageIcon = "<size=5.5><sprite name=damage_icon>";

int Combo() {
    const DropCollectionSystem* system = DropCollectionSystem::TypedInstance();
    return system ? system->BoardComboCount : 0;
}

std::string Localised(const char* id) {
    return LocalisationManager::Convert()->LocaliseTextFromId(id).value_or("");
}

void Pulse(const engine::Ref<engine::Animator>& animator) {
    animator->GetObject()->SetActive(true);
    animator->Trigger("Pulse");
}

// Returns the strength of the attack, before the enemy's element and abilities change it. A big hit is three blows,
// each of them rounded.
int AnnouncedBlow(const CombatantBase& combatant) {
    constexpr int kBlows = 3;
    const bool is_big = !CombatSystemBase::IsNull() &&
                        combatant.BlockModifiersCollected >= CombatSystemBase::Instance()->BlockModifiersForBigHit;
    const int blows = is_big ? kBlows : 1;
    // An attack of 100 as a big hit is 3 * 33 = 99, not 100.
    return blows * engine::RoundToInt(combatant.CalculateFinalAttack() / float(blows));
}

}  // namespace

// ---- Squares and crosses ----

engine::Routine DropGameBoard::ShowPatterns() {
    // Takes the list and leaves it empty, so a pattern is shown once, and patterns found during
    // the waits belong to the next call.
    const std::vector<BlockPatternOrigin> patterns = std::exchange(SpecialPatternOrigins, {});
    if (patterns.empty()) co_return;
    if (Blocker) {
        Blocker->GetObject()->SetActive(true);
        Blocker->SetEnabled(true);
        // Waits until the board is dimmed before the first highlight.
        co_await LerpBlockerAlpha(0, 0.75f);
    }
    float pace = 1;
    for (const auto& [position, type] : patterns) {
        const bool is_square = type == BlockPatternType::Square;
        const engine::Ref<ShapeHighlightController> highlight = is_square ? SquareHighlight : CrossHighlight;
        if (highlight) {
            highlight->GetObject()->SetActive(true);
            highlight->GetObject()->SetPosition(position);
        }
        if (specialFlyingText && is_square) specialFlyingText->PlaySquareStrikeFX(position);
        if (specialFlyingText && !is_square) specialFlyingText->PlayCrossCutFX(position);
        PlayBattleSound(is_square ? SoundEvent::ShapeSquare : SoundEvent::ShapeCross);
        // Waits for the highlight to end, because the next pattern may reuse the same object and
        // move it.
        if (highlight) co_await highlight->Start(highlight->PlayHighlight(pace));
        pace += 0.5f;  // a great move can have six patterns: the later ones are shown faster
        if (highlight) highlight->GetObject()->SetActive(false);
    }
    // Not awaited, so the collecting goes on while the blocker fades out.
    if (Blocker) Start(LerpBlockerAlpha(0.75f, 0));
}

// ---- Each match step ----

void DropGameBoard::MatchFeedBack(const std::vector<GameBoardTile*>& candidates) {
    if (candidates.empty()) return;  // blocks have moved, but nothing matches
    // Combo 1 plays the first sound in the list. From a combo equal to the length of the list on,
    // CascadeX5 plays instead.
    if (const int combo = Combo(); combo > 0)
        PlayBattleSound(size_t(combo) < CascadeSounds.size() ? CascadeSounds[size_t(combo - 1)]
                                                             : SoundEvent::CascadeX5);
    if (candidates.size() >= 4 || Combo() > 1) bodies::Figure::Notice(GetAverageBlockLocation(candidates));
    const DropCollectionSystem* system = DropCollectionSystem::TypedInstance();
    if (!flyingText || candidates.size() < 4 || (system && system->IsEnemyMove)) return;
    // Larger matches get a higher index: 4 or 5 tiles give 0, 6 give 1, and from 16 on it stays at
    // 6.
    flyingText->PlayFlyingText(GetAverageBlockLocation(candidates), std::min(int(candidates.size()) / 2 - 2, 6));
}

void DropGameBoard::UpdateCascadeMultiplier() {
    if (!ComboCounterText || !CascadeMultiplierAnimator || Combo() <= 1) return;
    // The routine that hides the texts may still run from the move before and would clear them
    // during this one.
    FeedBackShowRoutine.Stop();
    CascadeMultiplierAnimator->GetObject()->SetActive(true);
    // The previous value is the combo count less one, so the pulse starts at a combo of 3.
    if (GetPreviousCascadeMultiplier() > 1) CascadeMultiplierAnimator->Trigger("Pulse");
    if (CascadeFX) CascadeFX->UpdateMultiplierText();
}

void CascadeMultiplierFX::UpdateMultiplierText() {
    const int combo = Combo();
    const std::vector<float>& multipliers = Global::CConfig->CascadeMultipliers;
    if (combo < 1 || multipliers.empty()) return;
    // Combo 1 uses the first multiplier, and combos beyond the list use the last. With five
    // multipliers, a combo of 7 gives level 4.
    const int level = std::min(int(multipliers.size()), combo) - 1;
    // A multiplier of 1.5 becomes 150.
    const std::string percent = engine::FormatNumber(multipliers[size_t(level)] * 100, "0.#");
    if (ComboCounterText) ComboCounterText->SetContent(engine::FormatNumber(combo, "0.#") + Localised("COMBAT_COMBO"));
    // Falls back to the bare number when the localised text can't be formatted.
    if (CascadeMultiplierText)
        CascadeMultiplierText->SetContent(engine::Format(Localised("COMBAT_ATTACK"), percent).value_or(percent));
    if (MultColors.empty()) return;
    // The colour list may be shorter than the multipliers, so the level is capped again.
    const engine::Color colour = MultColors[size_t(std::min(level, int(MultColors.size()) - 1))];
    if (ComboCounterText) ComboCounterText->SetOutlineColor(colour);
    if (CascadeMultiplierText) CascadeMultiplierText->SetOutlineColor(colour);
    if (RingMeshColor) RingMeshColor->SetColor(colour);
}

// ---- Damage of the next attack ----

void DropGameBoard::SetDamageModAlignment() {
    if (!DamagePercentageAnimator || !PlayerDamagePercentHolder || !EnemyDamagePercentHolder) return;
    const DropCollectionSystem* system = DropCollectionSystem::TypedInstance();
    engine::Object* object = DamagePercentageAnimator->GetObject();
    // The damage number moves to the side of whoever acts. The new parent comes first, because the
    // position below is relative to it.
    object->SetParent(system && system->IsEnemyMove ? EnemyDamagePercentHolder : PlayerDamagePercentHolder,
                      engine::Keep::Local);
    constexpr float kBelowTheKeepers = -0.55f;  // in the arena, the names of the players are above the fight
    object->SetLocalPosition({0, Global::BattleMode == BattleModeType::PvP ? kBelowTheKeepers : 0, 0});
}

// Both callers check the text and the animator first. Here only the shadow may be missing.
void DropGameBoard::ShowDamage(const std::string& text) {
    DamagePercentageText->SetContent(text);
    if (DamagePercentageTextShadow) DamagePercentageTextShadow->SetContent(text);
    Pulse(DamagePercentageAnimator);
}

// Shows by how many percent the matches so far strengthen the next attack, if the combo count is above 1.
void DropGameBoard::UpdateDamageMultiplier() {
    const CombatantBase* combatant = ActingCombatant();
    // An Attack of 0 or less would make the division below meaningless.
    if (!DamagePercentageText || !DamagePercentageAnimator || Combo() <= 1 || !combatant || combatant->Attack <= 0)
        return;
    // The cascade multiplies the effects but not the boosts. With effects of 50, a cascade of 1.5,
    // boosts of 25 and an Attack of 200, this is (75 + 25) / 200, shown as +50%.
    const float more = (CombatEffectSum * GetCascadeMultiplier() + BoostSum) / float(combatant->Attack);
    ShowDamage("+" + WriteCount(engine::RoundToInt(more * 100)) + "% " + kDamageIcon);
}

void DropGameBoard::UpdateDamageMultiplierWithAttack() {
    const CombatantBase* combatant = ActingCombatant();
    // A sum below 1 means that the matches added no attack damage, so no number is shown.
    if (!DamagePercentageText || !DamagePercentageAnimator || !combatant || CombatEffectSum < 1) return;
    ShowDamage(WriteCount(AnnouncedBlow(*combatant)) + " " + kDamageIcon);
}

engine::Routine DropGameBoard::HideFeedBackText() {
    const bool has_combo = ComboCounterText && CascadeMultiplierAnimator;
    const bool has_damage = DamagePercentageText && DamagePercentageAnimator;
    if (!has_combo && !has_damage) co_return;
    // The strength of the whole attack replaces the percentage before the texts leave.
    UpdateDamageMultiplierWithAttack();
    co_await engine::Seconds(DamageNumberDisplayTime);
    // Checked again after each wait, because the objects can go while the routine sleeps.
    if (ComboCounterText && CascadeMultiplierAnimator) CascadeMultiplierAnimator->Trigger("Exit");
    if (DamagePercentageText && DamagePercentageAnimator) DamagePercentageAnimator->Trigger("Exit");
    // Gives the Exit animations time to play before the texts are emptied and the objects switched
    // off.
    co_await engine::Seconds(DamageNumberDisplayTime);
    if (DamagePercentageText) DamagePercentageText->SetContent("");
    if (ComboCounterText) ComboCounterText->SetContent("");
    if (DamagePercentageAnimator) DamagePercentageAnimator->GetObject()->SetActive(false);
    if (CascadeMultiplierAnimator) CascadeMultiplierAnimator->GetObject()->SetActive(false);
}

}  // namespace game
