#pragma once
// The stage on which chests are opened, one at a time: a chest lands, opens at the player's tap, and deals its cards,
// rare creatures and tokens last. Another tap hurries the current animation, and the remaining cards appear at once.
// ChestSystem creates the stage and tells it what to open.

#include "engine/anim/stage.h"
#include "engine/core/sequence.h"
#include "engine/data/curve_fields.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"
#include "online/clock/timer_manager.h"
#include "rewards/chests/chest.h"
#include "rewards/chests/chest_system.h"

namespace game {

class Chests final : public engine::Component {
public:
    engine::Routine SetChest(std::string chest, bool showAdditonalBanner);  // loads the model, if there is one
    void AddRewards(const std::vector<RewardData>& rewards, bool adEffectedRewards, ChestSystem::CardType variant);
    engine::Routine DropChest();               // completes when it has landed
    engine::Routine OpenChest(bool autoExit);  // completes when all cards are dealt
    engine::TaskHandle ExitChest();            // completes when it has left
    void CleanUp();                            // makes room for the next chest
    void SetChestForRewardsView();             // puts a moved chest back in its place

    bool Finished = false;  // the player has seen everything
    int KeysUsed = 0;       // how many keys the player has spent on the chest

    // ---- Taps ----
    void DoOpenChest();
    void ClickedSkipButton();
    void CallExit();
    void GoOn();  // opens, hurries or leaves, whichever is next
    // Called when the details of a creature open or close.
    void OnShowInfo();
    void OnHideInfo();

    std::vector<engine::Ref<ChestRewardCard>> Rewards;  // in the order in which they are dealt
    engine::Ref<game::Chest> Chest;                     // on the stage; null if it has no model

    // How many cards lie in each row, and how large they are.
    struct CardPattern {
        std::vector<int> Rows;
        float Scale = 1;
        DESCRIBE(Chests::CardPattern, fields(Rows, Scale))
    };

    DESCRIBE(Chests, base(engine::Component),
             fields(IconsTransform, RewardsChestPosition, RewardsChestCanvasGroup, CardPatterns, CardsArea, CardStep,
                    CardInterval, CardSpeed, MoveSpeed, ScaleSpeed, CardExitSpeed, CardsBasePos, CardsExitPos,
                    RareCardPos, ContinueButton, SkipButton, OpenChestButton, TapToOpenText, KeyAnim, KeyCount,
                    InfiniteKeys, BannerCanvasGroup, InfoText, ChestBannerAnimator, LuckBannerAnimator, BgArenaSeason,
                    Ground, NewLevel),
             method(DoOpenChest, ClickedSkipButton, CallExit, GoOn))

private:
    struct Place {
        engine::Vec2 at;  // in the cards' area
        float scale = 1;
    };
    void CalculateRewardText(const std::vector<RewardData>& rewards);
    bool ShowsLock() const;
    void ShowKeys(int more);
    void ShowTapHint();
    engine::Routine Fall();
    engine::Routine Burst();
    engine::Routine Exit();
    void StartOpeningMusic();
    void EndMusic();
    void SortCards();
    std::vector<Place> Places(size_t count) const;
    engine::Routine RevealCard(engine::Ref<ChestRewardCard> card);
    engine::Routine ShowCard(engine::Ref<ChestRewardCard> card);
    engine::Routine MoveCard(engine::Ref<ChestRewardCard> card, Place place);
    void PlayOnChest(const char* trigger);

    // ---- Set by the template ----
    engine::Ref<engine::Object> IconsTransform;        // parent of the cards; moves them off the screen
    engine::Ref<engine::Object> RewardsChestPosition;  // parent of the chest
    engine::Ref<engine::CanvasGroup> RewardsChestCanvasGroup, BannerCanvasGroup;
    std::vector<CardPattern> CardPatterns;  // for one card, for two, and so on; the last one also for more
    engine::Ref<engine::Object> CardsArea;  // the cards are centred on it
    engine::Vec2 CardStep{240, 304};        // from one card to the next
    float CardInterval = 0.1f;              // seconds between one card and the next
    float CardSpeed = 3;                    // a card flies for 1 / CardSpeed seconds
    engine::Curve MoveSpeed, ScaleSpeed, CardExitSpeed;
    engine::Ref<engine::Object> CardsBasePos, CardsExitPos, RareCardPos;
    engine::Ref<engine::Object> ContinueButton, SkipButton, OpenChestButton, InfiniteKeys, BgArenaSeason, Ground;
    engine::Ref<engine::Text> TapToOpenText, KeyCount, InfoText, NewLevel;
    engine::Ref<engine::Animator> KeyAnim, ChestBannerAnimator, LuckBannerAnimator;

    engine::Ref<engine::Animator> ChestAnimator;
    engine::Sequence show_;  // the animation that a tap hurries
    engine::TaskHandle exit_;
    bool SkipCards = false, CardsReady = false, CanOpenChest = false, ReadyToExit = false, AutoExit = true;
    bool ShowAdditionalBanner = false, IsBoosterActivated = false;
    bool has_music_ = false;  // the chest plays its own music instead of the market's
    RewardSourceType RewardSource = RewardSourceType::Invalid;
    TimerManager::TimerHandle ChestOpenMusicTimer, hint_timer_;
};

}  // namespace game
