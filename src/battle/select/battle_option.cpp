/*
 * Fills a battle button for one battle at one difficulty and decides whether it can be pressed.
 * SetData stores the difficulty and the main path flag before it calls SetStars and SetState,
 * since these read both fields when they ask the player's data for medals and progress. A button
 * opens only if its difficulty is open and the battle before it is complete.
 */
#include "battle/select/battle_option.h"

#include "content/localisation/localise.h"
#include "content/util/extension_methods.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"

namespace game {

REGISTER(BattleOption)

namespace {

// CompletedTiers is static and outlives the buttons, so without this the tiers of the previous
// session would still be there after a reload.
const bool reset = engine::Loop::OnReload([] { BattleOption::CompletedTiers.clear(); });

}  // namespace

void BattleOption::SetData(int battleIndex, BattleTier difficultyTier, std::shared_ptr<BattleTableEntry> battle,
                           const std::string&) {
    DifficultyTier = difficultyTier;
    IsMainPathBattle = ExtensionMethods::IsMainNode(battle->BattleType);
    BattleEntry = std::move(battle);
    SetShown(CheatSkipButton, false);
    GetObject()->SetActive(true);
    if (Unlocked) Unlocked->SetName("Battle" + engine::ToText(battleIndex + 1));
    if (BattleIndex) BattleIndex->SetContent(engine::ToText(battleIndex + 1));
    if (BattleDifficulty) BattleDifficulty->SetContent(Localise(ForTier(DifficultyLocStrings, difficultyTier)));
    SetStars(*BattleEntry);
    SetState(*BattleEntry, battleIndex, BattleEntry->PID);
}

void BattleOption::SetStars(const BattleTableEntry& battle) {
    const MedalQuality medal =
        DataLayer::Instance()->UserGameData->GetBattleMedalEarned(battle.PID, DifficultyTier, IsMainPathBattle);
    // Shows at most one medal: a value of 2 shows index 1 alone.
    for (size_t i = 0; i < MedalQualities.size(); ++i) SetShown(MedalQualities[i], int(i) + 1 == int(medal));
    if (medal <= MedalQuality::Gold) SetShown(CompletedStar, medal != MedalQuality::Incomplete);
}

void BattleOption::SetState(const BattleTableEntry& battle, int battleIndex, int) {
    // A difficulty of value 2 needs CompletedTiers[1]. A list that is too short counts as not
    // completed.
    const size_t below = size_t(std::max(int(DifficultyTier) - 1, 0));
    const bool tier_is_open =
        DifficultyTier == BattleTier::Normal || (below < CompletedTiers.size() && CompletedTiers[below]);
    const bool is_open = tier_is_open && (battleIndex == 0 || IsPreviousBattleComplete(battle)) &&
                         battle.BattleType != BattleType::Invalid;
    SetShown(Unlocked, is_open);
    SetShown(Locked, !is_open);
    if (OptionButton) OptionButton->SetInteractable(is_open);
}

bool BattleOption::IsPreviousBattleComplete(const BattleTableEntry& battle) const {
    return DataLayer::Instance()->UserGameData->GetBattleProgressBit(battle.PID - 1, DifficultyTier, IsMainPathBattle);
}

void BattleOption::HighlightBattle(bool active) {
    SetShown(ActiveOptionHighligh, active);
}

}  // namespace game
