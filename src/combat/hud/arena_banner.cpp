/*
 * Announces an arena round and, after it, shows who has won and the score. SetRoundNumber fills
 * the round banner and hands the round to the two team displays, which read the player's team from
 * DataLayer and the opponent's from PvPBattleData. PlayRoundBanner sets BannerPlaying, and
 * PlayBannerExitAnimation waits until the exit clip clears it through BannerAnimationComplete. The
 * status display works apart from this: its caller passes in names, avatars, score and win counts.
 */
#include "combat/hud/arena_banner.h"

#include "arena/pvp_arena_system.h"
#include "battle/battle_sound.h"
#include "content/localisation/localise.h"
#include "data/layer/data_layer.h"
#include "data/layer/pvp_battle_data.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/monster_factory.h"
#include "data/records/user_pvp_data.h"
#include "engine/base/text.h"
#include "engine/draw/markup.h"
#include "engine/scene/reference.h"
#include "monsters/view/monster_collection_item.h"

namespace game {

REGISTER(BannerArenaTeams)
REGISTER(PvPRoundsBanner)
REGISTER(PvPRoundStatus)

// ---- A team ----

void BannerArenaTeams::ShowMonsters(int battleRound, bool isPlayer) {
    if (isPlayer)
        ShowPlayerMonsters(battleRound);
    else
        ShowOpponentMonsters(battleRound);
}

void BannerArenaTeams::ShowPlayerMonsters(int battleRound) {
    // Rounds count from 1 and teams from 0, so round 2 reads team 1. If the result is null, the
    // tiles stay as they are.
    const UserTeamData* team = DataLayer::Instance()->PvPData->PvPTeamData.GetTeamData(battleRound - 1);
    if (!team) return;
    for (size_t i = 0; i < std::min(TeamMonsters.size(), team->Members.size()); ++i) {
        const auto monster = MonsterCollection::Instance()->GetMonsterData(team->Members[i]);
        if (monster) TeamMonsters[i]->PopulateFromMonsterData(monster);
        // A member without data hides its tile. A tile hidden in one round is shown again here
        // when a later round has data for it.
        TeamMonsters[i]->GetObject()->SetActive(monster != nullptr);
    }
}

void BannerArenaTeams::ShowOpponentMonsters(int battleRound) {
    const std::vector<Team>& teams = PvPBattleData::Instance()->Teams;
    // Without the lower bound, round 0 would pass the second test and then index with -1 cast to a
    // huge number.
    if (battleRound < 1 || size_t(battleRound) > teams.size()) return;
    const auto& monsters = teams[size_t(battleRound - 1)].MonsterDataList;
    for (size_t i = 0; i < std::min(TeamMonsters.size(), monsters.size()); ++i)
        if (const auto monster = MonsterFactory::Instance()->GenerateMonsterData(monsters[i]))
            TeamMonsters[i]->PopulateFromMonsterData(monster);
}

// ---- The banner ----

namespace {

// States that the exit clip has to call BannerAnimationComplete. Without this call, BannerPlaying
// stays true and PlayBannerExitAnimation keeps waiting.
const engine::Expects<PvPRoundsBanner> kArenaExpects{{"round_transition_exit", {"BannerAnimationComplete"}}};

}  // namespace

void PvPRoundsBanner::SetRoundNumber(int currentRound, int maxRounds) {
    // Round 1 gives index 0. Round 0 wraps to a huge index, which the size check rejects, so the
    // previous sprite stays.
    const size_t digit = size_t(currentRound - 1);
    if (RoundNumber && digit < RoundNumberSprites.size()) RoundNumber->SetSprite(RoundNumberSprites[digit]);
    if (MaxRoundsText) MaxRoundsText->SetContent("/" + engine::ToText(maxRounds));
    if (PlayerTeams) PlayerTeams->ShowMonsters(currentRound, true);
    if (OpponentTeams) OpponentTeams->ShowMonsters(currentRound, false);
}

// Ignores its arguments, as the content comes from SetRoundNumber. It ends without waiting for the
// clip.
engine::Routine PvPRoundsBanner::PlayRoundBanner(bool, std::string, bool) {
    GetObject()->SetActive(true);
    BannerPlaying = true;
    PlayRounds();
    co_return;
}

void PvPRoundsBanner::PlayRounds() {
    if (BannerAnimator) BannerAnimator->Play("round_transition_team");
    PlayBattleSound(SoundEvent::RoundBannerBoss);
}

engine::Routine PvPRoundsBanner::PlayBannerExitAnimation() {
    // If no banner is playing, there is nothing to wait for.
    if (!BannerPlaying) co_return;
    engine::Play(BannerAnimator, "round_transition_exit", this);
    while (BannerPlaying) co_await engine::NextFrame();
}

void PvPRoundsBanner::BannerAnimationComplete() {
    BannerPlaying = false;
    GetObject()->SetActive(false);
}

// ---- Who has won ----

namespace {

void Introduce(const std::string& avatar, const std::string& name, const engine::Ref<engine::Image>& image,
               const engine::Ref<engine::Text>& text) {
    if (text) text->SetContent(engine::Verbatim(name));
    if (image) image->SetSprite(PvPArenaSystem::Instance()->GetAvatarSprite(avatar));
}

}  // namespace

void PvPRoundStatus::SetPlayerAvatar(const std::string& avatarName, const std::string& playerName) {
    Introduce(avatarName, playerName, PlayerAvatar, PlayerName);
}

void PvPRoundStatus::SetEnemyAvatar(const std::string& avatarName, const std::string& playerName) {
    Introduce(avatarName, playerName, EnemyAvatar, EnemyName);
}

void PvPRoundStatus::SetScore(int round, int playerWins, int enemyWins, bool isPlayersRound) {
    if (Title)
        Title->SetContent(StringUtil::BuildStringFormat(
            Localise(isPlayersRound ? "LOC_ARENA_ROUND_WON" : "LOC_ARENA_ROUND_LOST"), round));
    if (Score) Score->SetContent(engine::ToText(playerWins) + " : " + engine::ToText(enemyWins));
    if (Next)
        Next->SetContent(Localise(playerWins == enemyWins ? "LOC_ARENA_ROUND_EVEN"
                                  : isPlayersRound        ? "LOC_ARENA_ROUND_AHEAD"
                                                          : "LOC_ARENA_ROUND_BEHIND"));
}

// Lights a single mark, so marks of earlier wins depend on earlier calls. With three marks, wins 1
// and 2 light marks 0 and 1, and win 3 returns early. The size becomes an int before the
// subtraction, so an empty list gives -1 and does not wrap.
void PvPRoundStatus::ShowWin(const std::vector<engine::Ref<engine::Object>>& marks, int winCount, const char* state) {
    if (winCount < 1 || winCount > int(marks.size()) - 1) return;
    marks[size_t(winCount - 1)]->SetActive(true);
    PlayBattleSound(SoundEvent::RoundPoint);
    if (StatusAnimator) StatusAnimator->Play(state);
}

}  // namespace game
