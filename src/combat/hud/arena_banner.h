#pragma once
// The rounds of a battle in the arena: who meets whom in the next one, and who has won the last.

#include "combat/hud/round_banner.h"

namespace game {

class MonsterCollectionItem;

// The team of one side in a round.
class BannerArenaTeams final : public engine::Component {
public:
    std::vector<engine::Ref<MonsterCollectionItem>> TeamMonsters;  // a tile for each place
    void ShowMonsters(int battleRound, bool isPlayer);             // from 1, as below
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
    std::vector<engine::Sprite> RoundNumberSprites;  // the first one is a 1
    engine::Ref<BannerArenaTeams> PlayerTeams, OpponentTeams;

    void SetRoundNumber(int currentRound, int maxRounds) override;
    engine::Routine PlayRoundBanner(bool isAI, std::string EnemyName, bool isBossBattle) override;
    engine::Routine PlayBannerExitAnimation() override;
    void PlayRounds();
    void BannerAnimationComplete();  // called by the clip that ends it

    DESCRIBE(PvPRoundsBanner, base(Component),
             fields(BannerAnimator, RoundNumber, MaxRoundsText, RoundNumberSprites, PlayerTeams, OpponentTeams),
             method(BannerAnimationComplete))
};

// Marks a round as won, for one of the two.
class PvPRoundStatus final : public engine::Component {
public:
    engine::Ref<engine::Animator> StatusAnimator;
    engine::Ref<engine::Image> PlayerAvatar, EnemyAvatar;
    engine::Ref<engine::Text> PlayerName, EnemyName;
    std::vector<engine::Ref<engine::Object>> PlayerRoundWins, EnemyRoundWins;  // a mark for each win
    engine::Ref<engine::Text> Title, Score, Next;  // whose round it was, how it stands, and what comes of it

    void SetPlayerAvatar(const std::string& avatarName, const std::string& playerName);
    void SetEnemyAvatar(const std::string& avatarName, const std::string& playerName);
    void SetScore(int round, int playerWins, int enemyWins, bool isPlayersRound);  // rounds from 1
    // From 1. The win that ends the battle has no mark.
    void ShowPlayerWinStatus(int winCount) { ShowWin(PlayerRoundWins, winCount, "round_status_win"); }
    void ShowEnemyWinStatus(int winCount) { ShowWin(EnemyRoundWins, winCount, "round_status_lose"); }

    DESCRIBE(PvPRoundStatus, base(Component),
             fields(StatusAnimator, PlayerAvatar, EnemyAvatar, PlayerName, EnemyName, PlayerRoundWins, EnemyRoundWins,
                    Title, Score, Next))

private:
    void ShowWin(const std::vector<engine::Ref<engine::Object>>& marks, int winCount, const char* state);
};

}  // namespace game
