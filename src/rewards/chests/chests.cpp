/*
 * Plays the show of one chest as a chain of coroutines. SetChest and AddRewards prepare it,
 * DropChest and OpenChest play it, ExitChest takes it off the stage, and CleanUp makes the stage
 * ready for the next one. The tap handlers don't drive the coroutines directly: they set flags
 * such as CanOpenChest and SkipCards, which the coroutines poll, and hurry whatever animation
 * show_ holds. A chest without a model runs through the same steps, because the waits on its
 * animations let a null Chest pass.
 */
#include "rewards/chests/chests.h"

#include <algorithm>

#include "content/loader/data_loader.h"
#include "content/localisation/localise.h"
#include "content/types/object_type.h"
#include "content/types/states.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/records/user_booster_data.h"
#include "data/records/user_data.h"
#include "data/records/user_key_data.h"
#include "engine/base/text.h"
#include "engine/core/clock.h"
#include "engine/draw/paint_queue.h"
#include "engine/ui/image.h"
#include "navigation/state_manager.h"
#include "rewards/chests/chest_reward_card.h"
#include "ui/popups/tool_tip_manager.h"
#include "ui/zx_audio_manager.h"

namespace game {

using engine::NextFrame;
using engine::Ref;
using engine::Routine;
using engine::Vec2;
using engine::Vec3;

REGISTER(Chests)

namespace {

// Fall, Burst and Exit send these triggers, and a coroutine then waits for the chest's Dropped,
// Opened or Exited. Tremble, Squeeze and ResetChest are sent without such a wait and aren't
// listed.
const engine::Expects<Chest> chest_expects{
    {"DropChest", {"PlayDropAudio", "OnDropped"}}, {"Open", {"PlayOpenAudio", "OnOpened"}}, {"Exit", {"OnExited"}}};

constexpr double kTapHintDelay = 3;    // seconds
constexpr double kPaintTimeout = 0.6;  // seconds, for the pictures of a chest
constexpr int kMinGrandRarity = 2;     // cards from this rarity on are revealed in the middle of the stage

bool IsInShop() {
    return StateManager::IsState<State::Shop>();
}

struct Banner {
    RewardSourceType source;
    const char* text;
};
// A source that isn't in this table gets an empty text, and its banner is made invisible.
constexpr Banner kBanners[] = {
    {RewardSourceType::LevelUp, "LOC_REWARD_LEVEL"},
    {RewardSourceType::Battle, "LOC_REWARD_BATTLE"},
    {RewardSourceType::SeasonalLeaderboard, "LOC_ARENA_SEASON_SEASON_REWARD_B"},
    {RewardSourceType::PendingDailySeasonReward, "LOC_ARENA_SEASON_DAILY_REWARD_D_2"},
};

}  // namespace

// ---- Preparing a chest ----

Routine Chests::SetChest(std::string chest, bool showAdditonalBanner) {
    ShowAdditionalBanner = showAdditonalBanner;
    const Ref<engine::Object> model =
        co_await DataLoader::LoadAsync<engine::Object>(chest, chest, AssetBundleLoadType::Cached);
    // Read once, so that ShowsLock gives DropChest and Burst the same answer even if the booster
    // ends between them.
    IsBoosterActivated = DataLayer::Instance()->UserBoosterData->IsBoosterActivated(BoosterType::EndlessKeys);
    SetShown(InfiniteKeys, KeysUsed == 0);
    if (KeyCount) KeyCount->GetObject()->SetActive(KeysUsed > 0);
    SetShown(BgArenaSeason, false);
    if (!model) co_return;  // without a model there are only the cards
    // The pictures of a chest and its key may not be painted yet, or may have been freed to save memory; IsReady() has
    // these painted again. Wait a little, so that the chest isn't half painted when it lands.
    for (const engine::Object* object : {model.Get(), GetObject()})
        for (const engine::Image* image : object->GetAllInChildren<engine::Image>(true))
            if (const auto* picture = image->Sprite().Content()) picture->IsReady();
    // The wait covers the whole paint queue, not only the pictures of this chest. After the
    // timeout the chest is shown anyway, so slow painting can delay the show but not block it.
    co_await engine::UntilOrTimeout(kPaintTimeout, [] { return engine::PaintQueue::Unfinished() == 0; });
    engine::Object* object = engine::Copy(model, RewardsChestPosition.Get());
    object->SetName(chest);
    object->SetActive(true);
    ChestAnimator = object->Get<engine::Animator>();
    Chest = object->Get<game::Chest>();
}

void Chests::AddRewards(const std::vector<RewardData>& rewards, bool adEffectedRewards, ChestSystem::CardType variant) {
    CalculateRewardText(rewards);
    // A reward can give several cards or none, so OpenChest counts these cards and not the
    // rewards.
    Rewards = ChestSystem::Instance()->GenerateCardsFromRewards(rewards, IconsTransform.Get(),
                                                                {.AdEffected = adEffectedRewards, .Variant = variant});
    for (const Ref<ChestRewardCard>& card : Rewards) {
        card->ChestsRef = this;
        // The cards exist before the chest lands. Scale zero hides them until RevealCard sets it
        // to 1 or MoveCard grows them on the way to their places.
        card->GetObject()->SetLocalScale({0, 0, 0});
    }
}

void Chests::CalculateRewardText(const std::vector<RewardData>& rewards) {
    // An earlier chest without a text may have left the banner invisible.
    if (BannerCanvasGroup) BannerCanvasGroup->SetAlpha(1);
    // The first reward speaks for the whole chest.
    RewardSource = rewards.empty() ? RewardSourceType::Invalid : rewards.front().TrackingSource;
    if (RewardSource == RewardSourceType::Invalid) return;
    const auto banner = std::ranges::find(kBanners, RewardSource, &Banner::source);
    const bool has_text = banner != std::end(kBanners);
    if (InfoText) InfoText->SetContent(has_text ? Localise(banner->text) : "");
    // Above two rows of cards there is no room for the new level.
    const bool shows_level = RewardSource == RewardSourceType::LevelUp && Places(rewards.size()).back().at.y == 0;
    // A single row lies at y 0, while the last of two rows lies half a step below it, which is how
    // Places tells whether there is room. The rewards can't be empty at this point, since that
    // would have given Invalid above, so back() has an element.
    const int level = DataLayer::Instance()->UserGameData->lvl;
    SetWords(NewLevel, shows_level ? Localise("LV_MEMBER_PANEL", level) : "");
    if (!has_text && BannerCanvasGroup) BannerCanvasGroup->SetAlpha(0);
}

// Whether a key turns in the lock: the player has spent keys on this chest, or got it in a battle while a booster made
// keys endless. Other chests need no key.
bool Chests::ShowsLock() const {
    // RewardSource comes from AddRewards and IsBoosterActivated from SetChest, so both must have
    // run before DropChest asks.
    const bool is_of_battle = RewardSource == RewardSourceType::Raid || RewardSource == RewardSourceType::Battle;
    return KeysUsed > 0 || (is_of_battle && IsBoosterActivated);
}

// Example: a player with 4 keys spends 1 on a chest that holds 2, so the data already says 5.
// DropChest shows 5 - 2 + 1 = 4, and Burst then shows 5 - 2 + 0 = 3. The 2 new keys stay out of
// the number until their cards have been seen.
void Chests::ShowKeys(int more) {
    if (!KeyCount) return;
    int inside = 0;  // keys in this chest: the player owns them already, but hasn't seen them yet
    for (const Ref<ChestRewardCard>& card : Rewards)
        if (card && card->Reward.RewardType == ZXObjectType::Key) inside += card->Reward.Quantity;
    KeyCount->SetContent(engine::ToText(DataLayer::Instance()->UserKeyData->keys - inside + more));
}

// Starts the animation and doesn't wait for it. Fall and Burst call engine::Play themselves
// because they have to await it.
void Chests::PlayOnChest(const char* trigger) {
    if (ChestAnimator) engine::Play(ChestAnimator, trigger, Chest.Get());
}

// ---- Landing ----

Routine Chests::DropChest() {
    if (KeyAnim) KeyAnim->GetObject()->SetActive(ShowsLock());
    ShowKeys(KeysUsed);  // the number before any is used
    if (IsInShop()) {
        // Burst, OpenChest and EndMusic touch the music only if this is set, so chests opened
        // outside the market leave the current music alone.
        has_music_ = true;
        ZXAudioManager::Stop(SoundEvent::MusShop, 1);
        ZXAudioManager::PlayLooping(SoundEvent::MusChestIntroLoop);
    } else if (StateManager::IsState<State::PvPArena>()) {
        SetShown(BgArenaSeason, true);
    }
    if (ChestBannerAnimator) ChestBannerAnimator->Trigger("PlayIn");
    // Exit moved this parent off the screen together with the cards of the previous chest. Without
    // the reset the new cards would be dealt out there.
    IconsTransform->SetPosition(CardsBasePos->Position());
    SetShown(Ground, true);
    // Runs through show_ so that a tap can hurry it. The wait below is for the landing itself,
    // which may come before the animation ends.
    show_ = engine::Sequence(this, Fall());
    co_await engine::Until([this] { return !Chest || Chest->Dropped; });
    SetShown(OpenChestButton, true);
}

Routine Chests::Fall() {
    if (ChestAnimator) co_await engine::Play(ChestAnimator, "DropChest", Chest.Get());
}

void Chests::ShowTapHint() {
    if (TapToOpenText) TapToOpenText->SetEnabled(true);
}

void Chests::DoOpenChest() {
    CanOpenChest = true;
    // GoOn looks at this button first, so it must be hidden for the next tap to hurry the opening.
    SetShown(OpenChestButton, false);
}

// ---- Opening ----

Routine Chests::OpenChest(bool autoExit) {
    CanOpenChest = false;
    AutoExit = autoExit;
    hint_timer_ = TimerManager::AddTimer(kTapHintDelay, 0, this, &Chests::ShowTapHint);
    co_await engine::Until([this] { return CanOpenChest; });
    // After a quick tap the timer is still running, and the hint would otherwise appear over the
    // open chest.
    TimerManager::ClearTimer(hint_timer_);
    if (TapToOpenText) TapToOpenText->SetEnabled(false);
    show_ = engine::Sequence(this, Burst());
    co_await engine::Until([this] { return !Chest || Chest->Opened; });
    if (has_music_) StartOpeningMusic();
    SetShown(SkipButton, true);
    SortCards();
    // Must come after SortCards, because places[i] belongs to Rewards[i] in the sorted order.
    const std::vector<Place> places = Places(Rewards.size());
    for (size_t i = 0; i < Rewards.size(); ++i) {
        // Checked again for each card, since the tap that skips can come at any time during the
        // loop.
        if (!SkipCards) {
            show_ = engine::Sequence(this, RevealCard(Rewards[i]));
            co_await show_;
        } else {
            co_await ShowCard(Rewards[i]);
        }
        // Not awaited: the card flies to its place while the next one is being revealed.
        Start(MoveCard(Rewards[i], places[i]));
        if (!SkipCards) co_await engine::Seconds(CardInterval);
    }
    ReadyToExit = true;
    CardsReady = false;
    SetShown(SkipButton, false);
    SetShown(ContinueButton, true);
    // Reset for the next chest, whose cards should be revealed one by one again.
    SkipCards = false;
}

Routine Chests::Burst() {
    if (has_music_) {
        ZXAudioManager::Stop(SoundEvent::MusChestIntroLoop, 1);
        ZXAudioManager::PlayOneShot(SoundEvent::MusChestOpenSeq);
    }
    if (ShowsLock()) {
        if (KeyAnim) KeyAnim->Trigger("UseKeyAnim");
        ShowKeys(0);
        ZXAudioManager::PlayOneShot(SoundEvent::ChestKeyUsed);
    }
    // The luck banner takes the place of the first banner. Exit makes the same choice when it
    // sends the banner away.
    if (ShowAdditionalBanner) {
        if (ChestBannerAnimator) ChestBannerAnimator->Trigger("PlayOut");
        if (LuckBannerAnimator) LuckBannerAnimator->Trigger("PlayIn");
        ZXAudioManager::PlayOneShot(SoundEvent::ChestLucky);
    }
    CardsReady = true;
    // Awaited last, so the key, the banners and the sounds start together with the lid.
    if (ChestAnimator) co_await engine::Play(ChestAnimator, "Open", Chest.Get());
}

void Chests::StartOpeningMusic() {
    ZXAudioManager::Stop(SoundEvent::MusChestOpenSeq, 1);
    ZXAudioManager::PlayOneShot(SoundEvent::MusEggExplode);
    ZXAudioManager::PlayLooping(SoundEvent::EggLoopRarity1);
    // The second loop joins the first after 4 seconds and doesn't replace it, so EndMusic has to
    // stop both. It also clears this timer, or the loop could start after the chest has gone.
    ChestOpenMusicTimer = TimerManager::AddTimer(4, 1, this, [this] {
        ChestOpenMusicTimer = {};
        ZXAudioManager::PlayLooping(SoundEvent::MusEggLoop);
    });
}

// Stops the chest's own music. If the player is still in the market, the market's music starts again.
void Chests::EndMusic() {
    // Exit and CleanUp both call this. The exchange lets only the first call through, so the
    // market's music isn't started twice.
    if (!std::exchange(has_music_, false)) return;
    TimerManager::ClearTimer(std::exchange(ChestOpenMusicTimer, {}));
    for (const SoundEvent loop : {SoundEvent::MusChestIntroLoop, SoundEvent::MusEggLoop, SoundEvent::EggLoopRarity1})
        ZXAudioManager::Stop(loop, 1);
    if (IsInShop()) ZXAudioManager::PlayLooping(SoundEvent::MusShop);
}

// ---- The cards ----

void Chests::SortCards() {
    // Stable, so cards of equal rarity keep the order of the rewards: rarities 2, 0, 1, 0 become
    // 0, 0, 1, 2. The loop below then sends each card in turn to the end of the children, which
    // gives them the same order.
    std::ranges::stable_sort(Rewards, {}, [](const Ref<ChestRewardCard>& card) { return card->Rarity; });
    for (const Ref<ChestRewardCard>& card : Rewards)
        card->GetObject()->SetSiblingIndex(int(IconsTransform->Children().size()));
}

std::vector<Chests::Place> Chests::Places(size_t count) const {
    std::vector<Place> places;
    // Still one entry for each card, since OpenChest indexes the result without checking its size.
    if (count == 0 || CardPatterns.empty()) return std::vector<Place>(count);
    const CardPattern& pattern = CardPatterns[std::min(count, CardPatterns.size()) - 1];
    // If there are more cards than in any pattern, the rows of the last pattern get longer.
    int rows = int(pattern.Rows.size()), planned = 0;
    for (const int row : pattern.Rows) planned += row;
    // Extra cards for each row, rounded up. Example: 11 cards with a last pattern of 4 and 4 give
    // more = (3 + 1) / 2 = 2, so the rows hold 6 and 5, and the scale shrinks by 4 / 6 to keep the
    // width about the same. A pattern needs at least one row, and a first row above zero, because
    // both are divisors.
    const int more = (std::max(int(count) - planned, 0) + rows - 1) / rows;
    const float scale = pattern.Scale * float(pattern.Rows[0]) / float(pattern.Rows[0] + more);
    const Vec2 step = CardStep * scale;
    for (int row = 0; row < rows; ++row) {
        // The last row takes what is left and is centred by its own count: 3 cards lie at -1, 0
        // and 1 steps, 2 cards at -0.5 and 0.5.
        const int in_row = std::min(pattern.Rows[size_t(row)] + more, int(count - places.size()));
        for (int i = 0; i < in_row; ++i)
            places.push_back(
                {{(float(i) - float(in_row - 1) / 2) * step.x, (float(rows - 1) / 2 - float(row)) * step.y}, scale});
    }
    return places;
}

// Reveals a single card: it comes out of the chest and is turned over.
Routine Chests::RevealCard(Ref<ChestRewardCard> card) {
    PlayOnChest(card->Rarity >= kMinGrandRarity ? "Tremble" : "Squeeze");
    engine::Object* object = card->GetObject();
    object->SetPosition((card->Rarity >= kMinGrandRarity ? RareCardPos : CardsBasePos)->Position());
    object->SetLocalScale({1, 1, 1});
    auto* animator = card->Get<engine::Animator>();
    if (!animator) co_return;
    animator->SetEnabled(true);
    co_await engine::Play(animator, ChestRewardCard::StateName("ShowCard_", card->Rarity), card.Get());
    // The card may have been destroyed during the animation. OpenChest awaits this method before
    // it starts MoveCard, so the animator is off when MoveCard begins to set position and scale.
    if (card) card->Get<engine::Animator>()->SetEnabled(false);
}

// Shows a card without the animation that reveals it, because the player has skipped that. The animator stays enabled:
// it still has to fade the card in.
Routine Chests::ShowCard(Ref<ChestRewardCard> card) {
    card->ShowAtOnce();
    // One frame for each card instead of an animation and a pause, so ten skipped cards take about
    // ten frames.
    co_await NextFrame();
}

Routine Chests::MoveCard(Ref<ChestRewardCard> card, Place place) {
    const Vec3 from = card->GetObject()->Position(), from_scale = card->GetObject()->LocalScale();
    const Vec3 to = CardsArea->WorldMatrix() * Vec3(place.at), to_scale(place.scale, place.scale, 1);
    // With a CardSpeed of 3 and 60 frames a second, t grows by 0.05 a frame and the flight takes a
    // third of a second. The lerps are unclamped, so a curve may carry the card past its place and
    // back.
    for (float t = 0; t <= 1; t += engine::Clock::Delta() * CardSpeed) {
        card->GetObject()->SetPosition(LerpUnclamped(from, to, MoveSpeed.At(t)));
        card->GetObject()->SetLocalScale(LerpUnclamped(from_scale, to_scale, ScaleSpeed.At(t)));
        co_await NextFrame();
        // CleanUp can destroy the card in mid-flight.
        if (!card) co_return;
    }
    // The loop rarely ends at exactly t = 1, so the final place is set outright.
    card->GetObject()->SetPosition(to);
    card->GetObject()->SetLocalScale(to_scale);
}

// ---- Leaving ----

void Chests::CallExit() {
    if (!ReadyToExit) return;
    ToolTipManager::Instance()->CloseIfShowing();  // otherwise the tooltip would cover the next chest
    // With AutoExit off, the first tap only reports that the player is finished and leaves the
    // chest on the stage. It also turns AutoExit on, so a further tap makes the chest leave.
    if (AutoExit)
        ExitChest();
    else
        Finished = AutoExit = true;
}

engine::TaskHandle Chests::ExitChest() {
    // A second call during the exit gets the handle of the one that is running, so the cards don't
    // fly off twice.
    if (!exit_) exit_ = Start(Exit());
    return exit_;
}

Routine Chests::Exit() {
    SetShown(ContinueButton, false);
    // ExitChest may be called while cards are still being dealt.
    co_await engine::Until([this] { return ReadyToExit; });
    // Moves the parent, so all cards leave together. Unlike in MoveCard, the curve is clamped and
    // can't overshoot.
    for (float t = 0; t <= 1; t += engine::Clock::Delta() * CardSpeed) {
        IconsTransform->SetPosition(
            Lerp(CardsBasePos->Position(), CardsExitPos->Position(), engine::Clamp01(CardExitSpeed.At(t))));
        co_await NextFrame();
    }
    if (const auto& banner = ShowAdditionalBanner ? LuckBannerAnimator : ChestBannerAnimator)
        banner->Trigger("PlayOut");
    EndMusic();
    PlayOnChest("Exit");
    co_await engine::Until([this] { return !Chest || Chest->Exited; });
    Finished = true;
}

// KeysUsed isn't reset, so it has to be set for each chest before SetChest reads it.
void Chests::CleanUp() {
    EndMusic();
    IconsTransform->DestroyChildren();
    Rewards.clear();
    if (ChestAnimator) ChestAnimator->GetObject()->Destroy();
    ChestAnimator = nullptr;
    Chest = nullptr;
    SetShown(ContinueButton, false);
    ReadyToExit = Finished = false;
}

void Chests::SetChestForRewardsView() {
    if (!Chest) return;
    engine::Object* model = Chest->GetObject();
    model->SetParent(RewardsChestPosition.Get());
    // Scale and position are relative to the parent, so they are set after it has changed.
    model->SetLocalScale({1, 1, 1});
    model->SetLocalPosition({});
    PlayOnChest("ResetChest");
}

// ---- Taps ----

void Chests::ClickedSkipButton() {
    // The flag takes care of the remaining cards, and Hurry of the one being revealed.
    SkipCards = true;
    show_.Hurry();
}

// The visible button tells which step the show is at: DropChest shows the first, and OpenChest the
// second and then the third. Between them only an animation is running, so a tap hurries it.
void Chests::GoOn() {
    if (OpenChestButton && OpenChestButton->ActiveSelf())
        DoOpenChest();
    else if (SkipButton && SkipButton->ActiveSelf())
        ClickedSkipButton();
    else if (ContinueButton && ContinueButton->ActiveSelf())
        CallExit();
    else
        show_.Hurry();
}

void Chests::OnShowInfo() {
    if (RewardsChestCanvasGroup) RewardsChestCanvasGroup->SetAlpha(0);
}
void Chests::OnHideInfo() {
    if (RewardsChestCanvasGroup) RewardsChestCanvasGroup->SetAlpha(1);
}

}  // namespace game
