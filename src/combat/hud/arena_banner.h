#pragma once
// The banners of an arena battle: one announces a round and its two teams, the other says who has won the round.

#include "combat/hud/round_banner.h"

namespace game {

class MonsterCollectionItem;

// The team of one player in a round.
class BannerArenaTeams final : public engine::Component {
public:
    std::vector<engine::Ref<MonsterCollectionItem>> TeamMonsters;  // one tile for each member
    void ShowMonsters(int battleRound, bool isPlayer);             // the first round is 1, also below
    void ShowPlayerMonsters(int battleRound);
    void ShowOpponentMonsters(int battleRound);

    DESCRIBE(BannerArenaTeams, base(Component), fields(TeamMonsters))
};

class PvPRoundsBanner final : public engine::Component, public IRoundBanner {
public:
    engine::Ref<engine::Animator> BannerAnimator;
    engine::Ref<engine::Image> RoundNumber;
    engine::Ref<engine::Text> MaxRoundsText;
    bool BannerPlaying = false;
    std::vector<engine::Sprite> RoundNumberSprites;  // index 0 shows a 1
    engine::Ref<BannerArenaTeams> PlayerTeams, OpponentTeams;

    void SetRoundNumber(int currentRound, int maxRounds) override;
    engine::Routine PlayRoundBanner(bool isAI, std::string EnemyName, bool isBossBattle) override;
    engine::Routine PlayBannerExitAnimation() override;
    void PlayRounds();
    void BannerAnimationComplete();  // called at the end of the exit clip

    DESCRIBE(PvPRoundsBanner, base(Component),
             fields(BannerAnimator, RoundNumber, MaxRoundsText, RoundNumberSprites, PlayerTeams, OpponentTeams),
             method(BannerAnimationComplete))
};

// Shows after a round who has won it, and the score.
class PvPRoundStatus final : public engine::Component {
public:
    engine::Ref<engine::Animator> StatusAnimator;
    engine::Ref<engine::Image> PlayerAvatar, EnemyAvatar;
    engine::Ref<engine::Text> PlayerName, EnemyName;
    std::vector<engine::Ref<engine::Object>> PlayerRoundWins, EnemyRoundWins;  // marks in the order of the wins
    engine::Ref<engine::Text> Title, Score, Next;  // who won the round, the score, and who is ahead

    void SetPlayerAvatar(const std::string& avatarName, const std::string& playerName);
    void SetEnemyAvatar(const std::string& avatarName, const std::string& playerName);
    void SetScore(int round, int playerWins, int enemyWins, bool isPlayersRound);  // rounds from 1
    // `winCount` is at least 1. For the win that ends the battle, these show nothing.
    void ShowPlayerWinStatus(int winCount) { ShowWin(PlayerRoundWins, winCount, "round_status_win"); }
    void ShowEnemyWinStatus(int winCount) { ShowWin(EnemyRoundWins, winCount, "round_status_lose"); }

    DESCRIBE(PvPRoundStatus, base(Component),
             fields(StatusAnimator, PlayerAvatar, EnemyAvatar, PlayerName, EnemyName, PlayerRoundWins, EnemyRoundWins,
                    Title, Score, Next))

private:
    void ShowWin(const std::vector<engine::Ref<engine::Object>>& marks, int winCount, const char* state);
};

}  // namespace game
