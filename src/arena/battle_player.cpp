/*
 * Writes a player's profile onto a card, taken either from the player's own data or from the
 * stored opponent. Both ways use the same setters, which skip a text or image that the card
 * doesn't have. The teams are added separately, with one call of SetRound for each round.
 */
#include "arena/battle_player.h"

#include "arena/own_profile.h"
#include "arena/pvp_arena_system.h"
#include "content/util/time_text.h"
#include "data/layer/pvp_battle_data.h"
#include "engine/draw/markup.h"
#include "engine/scene/reference.h"

namespace game {

REGISTER(BattlePlayer)

void BattlePlayer::ShowSelf() {
    const UserPvPData& player = OwnProfile();
    SetName(player.Name);
    SetRegion(player.Region);
    SetTeamRating(PvPArenaSystem::GetTeamRating());
    SetTrophies(player.Trophies);
    SetAvatar(std::string(engine::EnumName(player.GetAvatar())));
}

void BattlePlayer::ShowOpponent() {
    const PvPBattleData& opponent = *PvPBattleData::Instance();
    SetName(opponent.PlayerName);
    SetRegion(opponent.PlayerRegion);
    SetTeamRating(opponent.GetTeamRating());
    SetTrophies(opponent.Trophies);
    SetAvatar(opponent.PlayerAvatar);
}

void BattlePlayer::SetName(const std::string& name) {
    if (Name) Name->SetContent(engine::Verbatim(name));
}

void BattlePlayer::SetTrophies(int trophies) {
    if (Trophies) Trophies->SetContent(UtilityMethods::LocaliseNumberSeperators(trophies));
}

void BattlePlayer::SetTeamRating(int rating) {
    if (TeamRating) TeamRating->SetContent(UtilityMethods::LocaliseNumberSeperators(rating));
}

void BattlePlayer::SetRegion(const std::string& region) {
    if (!RegionFlag) return;
    RegionFlag->SetSprite(PvPArenaSystem::Instance()->GetRegionSprite(region));
    // Without a sprite for the region the image is switched off, so no blank flag appears.
    RegionFlag->SetEnabled(bool(RegionFlag->Sprite()));
}

void BattlePlayer::SetAvatar(const std::string& avatar) {
    if (AvatarImage) AvatarImage->SetSprite(PvPArenaSystem::Instance()->GetAvatarSprite(avatar));
}

void BattlePlayer::SetRound(int round, bool isPlayer) {
    // Rounds count from 1: with three entries, round 3 uses index 2 and round 4 is ignored. A card
    // without entries ignores them all.
    if (round < 1 || round > int(Rounds.size())) return;
    Rounds[size_t(round - 1)]->GetObject()->SetActive(true);
    Rounds[size_t(round - 1)]->ShowMonsters(round, isPlayer);
}

void BattlePlayer::ClearImages() {
    for (const auto& image : {AvatarImage, RegionFlag})
        if (image) image->SetSprite({});
}

}  // namespace game
