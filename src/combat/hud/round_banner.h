#pragma once
// Announces the rounds of a battle. In the story, it can also introduce a person as the opponent. At present, no battle
// names one.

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
    virtual engine::Routine PlayBannerExitAnimation() = 0;  // ends when the banner has gone
};

// A person whom the banner can introduce.
struct BattleTrainerData {
    std::string DataName;
    engine::Sprite TrainerSprite;
    std::string LocalizationKey;  // key of the name's text
    DESCRIBE(BattleTrainerData, fields(DataName, TrainerSprite, LocalizationKey))
};

class RoundsBanner final : public engine::Component, public IRoundBanner {
public:
    engine::Ref<engine::Animator> BannerAnimator;
    engine::Ref<engine::Text> RoundsIndicator, MaxRoundsText, PlayerText, EnemyText, BannerText;
    engine::Ref<engine::Image> PlayerImage, EnemyImage, RoundNumber;
    engine::Ref<engine::Object> Count;               // "2/3"; hidden if there is only one round
    engine::Ref<engine::Object> Pips;                // one light for each round
    std::vector<engine::Sprite> RoundNumberSprites;  // index 0 shows a 1
    std::vector<BattleTrainerData> TrainerData;
    bool BannerPlaying = false;
    bool IsAI = false;  // the opponent is a person: introduces both sides

    void SetRoundNumber(int currentRound, int maxRounds) override;
    engine::Routine PlayRoundBanner(bool isAI, std::string EnemyName, bool isBossBattle) override;
    engine::Routine PlayBannerExitAnimation() override;
    void PlayRounds();
    void PlayAIRounds();
    void BannerAnimationComplete();  // called at the end of the exit clips

    DESCRIBE(RoundsBanner, base(Component),
             fields(BannerAnimator, MaxRoundsText, PlayerText, EnemyText, BannerText, PlayerImage, EnemyImage,
                    RoundNumber, Count, RoundNumberSprites, TrainerData),
             optional(RoundsIndicator, Pips), method(BannerAnimationComplete))

private:
    const BattleTrainerData* FindTrainer(const std::string& name) const;
    bool has_one_round_ = false;
};

}  // namespace game
