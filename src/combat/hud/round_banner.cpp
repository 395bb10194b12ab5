/*
 * Fills in the round and the opponent, plays an entry clip, and later an exit clip whose end
 * switches the object off. SetRoundNumber() should come before PlayRoundBanner(), which picks its
 * title by whether there is only one round. BannerPlaying links the two routines: the first sets
 * it, BannerAnimationComplete() clears it, and the exit routine waits for that.
 */
#include "combat/hud/round_banner.h"

#include <algorithm>

#include "battle/battle_sound.h"
#include "content/catalogue/factions.h"
#include "content/localisation/localise.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/rules/descriptions.h"
#include "engine/base/text.h"
#include "engine/scene/reference.h"

namespace game {

REGISTER(RoundsBanner)

namespace {

// Both exit clips have to call this method, or PlayBannerExitAnimation() would wait forever.
const engine::Expects<RoundsBanner> kRoundsExpect{{"rounds_banner_exit", {"BannerAnimationComplete"}},
                                                  {"ai_rounds_banner_exit", {"BannerAnimationComplete"}}};

// Resolves the two keys that stand for the head of a house: that of the player's own house, or that of the other one.
std::string TrainerOf(const std::string& key) {
    const unsigned faction = DataLayer::Instance()->UserGameData->faction;
    const bool own = key == "vs_ai_faction_leader", other = key == "vs_ai_opp_faction_leader";
    if (!own && !other) return key;
    // The other house is found by swapping the ID to compare with: a player of FactionBPID gets
    // "vs_ai_jasper" for the own key and "vs_ai_mercury" for the other.
    const unsigned of_mercury = own ? ContentFactionData::FactionAPID : ContentFactionData::FactionBPID;
    return faction == of_mercury ? "vs_ai_mercury" : "vs_ai_jasper";
}

void Introduce(const BattleTrainerData* trainer, const std::string& name, const engine::Ref<engine::Text>& text,
               const engine::Ref<engine::Image>& image) {
    if (text) text->SetContent(engine::ToUpper(name));
    // Without a trainer the sprite is cleared, so no portrait from an earlier battle remains.
    if (image) image->SetSprite(trainer ? trainer->TrainerSprite : engine::Sprite());
}

}  // namespace

void RoundsBanner::SetRoundNumber(int currentRound, int maxRounds) {
    // Round 0 wraps around to a huge index, fails the range check below and leaves the sprite
    // unchanged.
    const size_t digit = size_t(currentRound - 1);
    if (RoundNumber && digit < RoundNumberSprites.size()) RoundNumber->SetSprite(RoundNumberSprites[digit]);
    if (RoundsIndicator)
        RoundsIndicator->SetContent(StringUtil::BuildStringFormat("{0} / {1}", currentRound, maxRounds));
    if (MaxRoundsText) MaxRoundsText->SetContent("/" + engine::ToText(maxRounds));
    has_one_round_ = maxRounds == 1;
    SetShown(Count, !has_one_round_);
    if (!Pips) return;
    int round = 0;
    for (engine::Object* pip : Pips->Children()) {
        // With 3 rounds, the second being played, and 5 pips, the first three are shown and two of
        // them lit. Each pip needs a first child, which is its light.
        pip->SetActive(++round <= maxRounds);
        pip->Children().at(0)->SetActive(round <= currentRound);
    }
}

const BattleTrainerData* RoundsBanner::FindTrainer(const std::string& name) const {
    const auto trainer = std::ranges::find(TrainerData, name, &BattleTrainerData::DataName);
    // Points into TrainerData, so it holds only until that vector changes.
    return trainer == TrainerData.end() ? nullptr : &*trainer;
}

engine::Routine RoundsBanner::PlayRoundBanner(bool isAI, std::string EnemyName, bool isBossBattle) {
    // A name without an entry gives null, and the plain banner is played even if isAI is true.
    const BattleTrainerData* enemy = isAI ? FindTrainer(TrainerOf(EnemyName)) : nullptr;
    GetObject()->SetActive(true);
    IsAI = enemy != nullptr;  // wild creatures aren't introduced
    BannerPlaying = true;
    if (BannerText)
        BannerText->SetContent(Localise(isBossBattle     ? "COMBAT_BOSS_BATTLE"
                                        : has_one_round_ ? "LOC_COMBAT_ONE_ROUND"
                                                         : "LOC_COMBAT_ROUNDS"));
    if (enemy) {
        const std::string player = UtilityMethods::GetPlayerName(DataLayer::Instance()->UserGameData->gender);
        Introduce(FindTrainer(player), player, PlayerText, PlayerImage);
        Introduce(enemy, Localise(enemy->LocalizationKey), EnemyText, EnemyImage);
        PlayAIRounds();
    } else {
        PlayRounds();
    }
    // Gives the entry clip time to be seen. The banner stays up afterwards until the exit is
    // played.
    co_await engine::Seconds(1.5f);
}

void RoundsBanner::PlayRounds() {
    if (BannerAnimator) BannerAnimator->Play("rounds_banner_active");
    PlayBattleSound(SoundEvent::RoundBanner);
}

void RoundsBanner::PlayAIRounds() {
    if (BannerAnimator) BannerAnimator->Play("ai_rounds_banner_active");
    PlayBattleSound(SoundEvent::RoundBannerBoss);
}

engine::Routine RoundsBanner::PlayBannerExitAnimation() {
    // Ends at once if no banner is up, so callers needn't check.
    if (!BannerPlaying) co_return;
    engine::Play(BannerAnimator, IsAI ? "ai_rounds_banner_exit" : "rounds_banner_exit", this);
    while (BannerPlaying) co_await engine::NextFrame();
}

void RoundsBanner::BannerAnimationComplete() {
    BannerPlaying = false;
    GetObject()->SetActive(false);
}

}  // namespace game
