#pragma once
// The stage on which chests are opened, one at a time: it lands, waits for the player's tap, and deals its cards, from
// the plainest to the rarest. A tap hurries whatever happens; the cards that are still to come are then there at once.
// ChestSystem makes it and says what to open.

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
    engine::Routine SetChest(std::string chest, bool showAdditonalBanner);  // its model, if there is one
    void AddRewards(const std::vector<RewardData>& rewards, bool adEffectedRewards, ChestSystem::CardType variant);
    engine::Routine DropChest();                                         // until it has landed
    engine::Routine OpenChest(bool autoExit, bool opensItself = false);  // until every card has its place
    engine::TaskHandle ExitChest();                                      // until it has gone
    void CleanUp();                                                      // for the next one
    void SetChestForRewardsView();

    bool Finished = false;  // the player has seen it all
    int KeysUsed = 0;       // to open the chest that comes next
    bool IsRead = false;    // the player looks at single cards: a tap beside one doesn't take them all

    // ---- Taps ----
    void DoOpenChest();
    void ClickedSkipButton();
    void CallExit();
    void ClickedBeside();  // anywhere but on the button for that
    void GoOn();  // whatever comes next: open, hurry or leave
    // A creature of the cards is shown more closely.
    void OnShowInfo();
    void OnHideInfo();

    std::vector<engine::Ref<ChestRewardCard>> Rewards;  // in the order in which they are dealt
    engine::Ref<game::Chest> Chest;                     // the one that stands there; none where it has no model

    // How many cards lie in each row.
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
             method(DoOpenChest, ClickedSkipButton, CallExit, ClickedBeside, GoOn))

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
    void Wake(const char* trigger);

    // ---- Wired in its template ----
    engine::Ref<engine::Object> IconsTransform;        // the cards lie on it, and go with it
    engine::Ref<engine::Object> RewardsChestPosition;  // the chest stands there
    engine::Ref<engine::CanvasGroup> RewardsChestCanvasGroup, BannerCanvasGroup;
    std::vector<CardPattern> CardPatterns;  // for one card, two ... the last one for all above
    engine::Ref<engine::Object> CardsArea;  // its middle is that of the cards
    engine::Vec2 CardStep{240, 304};        // from one card to the next
    float CardInterval = 0.1f;              // seconds between one card and the next
    float CardSpeed = 3;                    // how much of its way one flies in a second
    engine::Curve MoveSpeed, ScaleSpeed, CardExitSpeed;
    engine::Ref<engine::Object> CardsBasePos, CardsExitPos, RareCardPos;
    engine::Ref<engine::Object> ContinueButton, SkipButton, OpenChestButton, InfiniteKeys, BgArenaSeason, Ground;
    engine::Ref<engine::Text> TapToOpenText, KeyCount, InfoText, NewLevel;
    engine::Ref<engine::Animator> KeyAnim, ChestBannerAnimator, LuckBannerAnimator;

    engine::Ref<engine::Animator> ChestAnimator;
    engine::Sequence show_;  // what a tap hurries
    engine::TaskHandle exit_;
    bool SkipCards = false, CardsReady = false, CanOpenChest = false, ReadyToExit = false, AutoExit = true;
    bool ShowAdditionalBanner = false, IsBoosterActivated = false;
    bool has_music_ = false;  // of its own, in place of the market's
    RewardSourceType RewardSource = RewardSourceType::Invalid;
    double dealt_at_ = 0;         // when the last card had come
    bool opened_itself_ = false;  // and the player hasn't tapped since
    TimerManager::TimerHandle ChestOpenMusicTimer, hint_timer_;
};

}  // namespace game
