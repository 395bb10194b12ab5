#pragma once
// Announces the rounds of a battle; in the story also who has come to fight, if it is another Keeper.

#include <string>
#include <vector>

#include "engine/anim/animator.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace game {

class IRoundBanner {
public:
    virtual ~IRoundBanner() = default;
    virtual void SetRoundNumber(int currentRound, int maxRounds) = 0;  // from 1
    virtual engine::Routine PlayRoundBanner(bool isAI, std::string EnemyName, bool isBossBattle) = 0;
    virtual engine::Routine PlayBannerExitAnimation() = 0;  // ends when it has gone
};

// Somebody who fights, as the banner knows him.
struct BattleTrainerData {
    std::string DataName;
    engine::Sprite TrainerSprite;
    std::string LocalizationKey;  // of his name
    DESCRIBE(BattleTrainerData, fields(DataName, TrainerSprite, LocalizationKey))
};

class RoundsBanner final : public engine::Component, public IRoundBanner {
public:
    engine::Ref<engine::Animator> BannerAnimator;
    engine::Ref<engine::Text> RoundsIndicator, MaxRoundsText, PlayerText, EnemyText, BannerText;
    engine::Ref<engine::Image> PlayerImage, EnemyImage, RoundNumber;
    engine::Ref<engine::Object> Count;               // "2 of 3"; hidden when there is only one
    engine::Ref<engine::Object> Pips;                // a light for each round
    std::vector<engine::Sprite> RoundNumberSprites;  // the first one is a 1
    std::vector<BattleTrainerData> TrainerData;
    bool BannerPlaying = false;
    bool IsAI = false;  // against another Keeper: it shows both players

    void SetRoundNumber(int currentRound, int maxRounds) override;
    engine::Routine PlayRoundBanner(bool isAI, std::string EnemyName, bool isBossBattle) override;
    engine::Routine PlayBannerExitAnimation() override;
    void PlayRounds();
    void PlayAIRounds();
    void BannerAnimationComplete();  // called by the clips that end it

    DESCRIBE(RoundsBanner, base(Component),
             fields(BannerAnimator, RoundsIndicator, MaxRoundsText, PlayerText, EnemyText, BannerText, PlayerImage,
                    EnemyImage, RoundNumber, Count, Pips, RoundNumberSprites, TrainerData),
             method(BannerAnimationComplete))

private:
    const BattleTrainerData* FindTrainer(const std::string& name) const;
    bool has_one_round_ = false;
};

}  // namespace game
