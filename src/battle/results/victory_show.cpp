// Shows the screen after a victory, from the first letter of its title until the player leaves it.

#include <algorithm>

#include "battle/battle_challenge.h"
#include "battle/battle_loader.h"
#include "battle/results/post_battle_screen.h"
#include "battle/results/result_panels.h"
#include "battle/results/victory_gains.h"
#include "battle/results/victory_medal.h"
#include "combat/system/tag_team_combat_system.h"
#include "combat/team/combatant_base.h"
#include "combat/team/player_tag_team.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "content/localisation/localise.h"
#include "content/tables/battle_table_entry.h"
#include "content/types/object_type.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_data.h"
#include "data/records/user_key_data.h"
#include "data/rules/player_levels.h"
#include "data/rules/shop_rules.h"
#include "engine/base/contains.h"
#include "engine/base/text.h"
#include "engine/ui/letters.h"
#include "navigation/busy.h"
#include "navigation/state_manager.h"
#include "rewards/chests/chest_reward_card.h"
#include "rewards/chests/chest_system.h"
#include "rewards/chests/chests.h"
#include "ui/zx_audio_manager.h"

namespace game {

using engine::Ref;
using engine::Routine;
using Kind = ZXObjectType;

namespace {

bool IsOf(const Ref<ChestRewardCard>& card, int kind) {
    return card->Reward.RewardType == kind;
}

UserData& User() {
    return *DataLayer::Instance()->UserGameData;
}

// The same reward can come twice, as for a legendary and a mythical enemy. It gets a single card with the sum.
void AddUp(std::vector<RewardData>& rewards) {
    std::vector<RewardData> sums;
    for (RewardData& reward : rewards) {
        // Quantities of 2 and 3 with the same type, object and metadata become one reward of 5, at
        // the place of the first. Different metadata keeps them apart.
        const auto same = std::ranges::find_if(sums, [&](const RewardData& sum) {
            return sum.RewardType == reward.RewardType && sum.ObjectId == reward.ObjectId &&
                   sum.RewardMetaData == reward.RewardMetaData;
        });
        if (same == sums.end())
            sums.push_back(std::move(reward));
        else
            same->Quantity += reward.Quantity;
    }
    rewards = std::move(sums);
}

}  // namespace

// ---- Before the screen is shown ----

void PostBattleScreen::Preload() {
    // Set before anything else, since the listener, the check for a ready ad and ShowAd all go by
    // this placement.
    AdPlacementId = AdPlacementID::BattleRewards;
    Ads::Instance()->RegisterAdListener(this, AdPlacementId);
}

// Hides the button and its text whatever the argument is. EndTimeline enables both again.
void PostBattleScreen::ShowSkip(bool) {
    if (SkipButton) SkipButton->SetEnabled(false);
    if (SkipButtonText) SkipButtonText->SetEnabled(false);
}

void PostBattleScreen::Initialise(std::vector<RewardData> levelUpRewards, std::string rewardChest,
                                  std::vector<RewardData> commonRewards, bool luckyChestRoll,
                                  std::shared_ptr<BattleTableEntry> battleData, BattleTier difficulty) {
    if (VictoryPortrait) {
        VictoryPortrait->SetSprite(User().gender == Gender::Female ? FemaleVictory : MaleVictory);
        // Without a sprite for this gender the image is switched off rather than drawn empty.
        VictoryPortrait->SetEnabled(bool(VictoryPortrait->Sprite()));
    }
    // ShowTeam and ShowSpoils read BattleData without a check, so it is stored before they are
    // called and must not be null.
    BattleData = std::move(battleData);
    DifficultyTier = difficulty;
    RewardChest = std::move(rewardChest);
    LuckyChestRoll = luckyChestRoll;
    Finished = AdsMessageReturned = cards_are_dealt_ = false;
    const bool is_at_top = User().IsMaxPlayerLevel();
    SetShown(PlayerFillBar, !is_at_top);
    SetShown(MaxLevelUpBanner, is_at_top);
    if (!is_at_top) InitialisePlayerXP(levelUpRewards);
    ShowTeam();

    const std::vector<unsigned>& boosters = BattleLoader::Instance()->AppliedBoosters;
    // The booster is applied before ShowSpoils stores the amounts in promised_, so CompareSpoils
    // later compares the server's rewards with boosted ones.
    if (engine::Contains(boosters, UtilityMethods::GetBoosterPID(BoosterType::DoubleManaStoneInBattle)))
        UtilityMethods::ApplyBooster(commonRewards, BoosterType::DoubleManaStoneInBattle);
    ShowSpoils(std::move(commonRewards));
    if (KeyCount)
        KeyCount->SetContent(engine::ToText(*DataLayer::Instance()->UserKeyData->keys) + "/" +
                             engine::ToText(Global::GConfig->KeyCapacity.GetValue(User())));
}

// Makes the cards for the battle's rewards, which stay hidden until they are dealt. If possible, offers an ad that
// doubles some of the rewards.
void PostBattleScreen::ShowSpoils(std::vector<RewardData> commonRewards) {
    // Kept as it came, before empty rewards are dropped and equal ones added up, because
    // CompareSpoils compares it with a list from the server that hasn't been through these steps
    // either.
    promised_ = commonRewards;
    // This can run a second time, from CompareSpoils. The exchange empties the member first, so it
    // holds no cards that are being destroyed.
    for (const Ref<ChestRewardCard>& card : std::exchange(CommonRewardCards, {})) card->GetObject()->Destroy();
    // MakeCards and MakeChestCard show the groups again for which they have a card.
    for (const auto& group : {CommonRewardsParent, ChanceRewardsParent, ChestRewardsParent}) SetShown(group, false);
    const bool ad_is_ready = Ads::Instance()->IsReady(AdPlacementId);
    const bool can_be_doubled = ad_is_ready && !BattleData->PreventAdDoubling;
    const bool is_tutorial = IsTutorialRunning();
    // An empty reward gets no card, unless it is a token that an ad may still bring.
    std::erase_if(commonRewards, [&](const RewardData& reward) {
        // A token with quantity 0 therefore stays if an ad is ready, the battle allows doubling
        // and no tutorial runs; mana stones with quantity 0 are dropped in any case.
        const bool may_come_from_ad = can_be_doubled && !is_tutorial && reward.RewardType == Kind::MonsterToken;
        return reward.Quantity == 0 && !may_come_from_ad;
    });
    AddUp(commonRewards);
    MakeCards(commonRewards, can_be_doubled);
    // Read after MakeCards but before MakeChestCard, so that a chest alone doesn't count as
    // something to double. SetSkipButtonText depends on the result.
    HasDoublableRewards = can_be_doubled && !CommonRewardCards.empty();
    SetSkipButtonText();
    const bool offers_ad = !commonRewards.empty() && can_be_doubled && !is_tutorial;
    SetShown(WatchAdButton, offers_ad);
    SetShown(RewardBoostInfo, offers_ad);
    SetShown(ContinueButton, false);  // until the timeline has ended
    MakeChestCard();
    // Comes last, because it measures the whole row, including the chest's card.
    LayOut();
}

// The row is never wider than the panel above it: many cards are scaled down, but their texts keep a readable size. All
// names have one line if the longest one fits, otherwise all have room for two.
void PostBattleScreen::LayOut() {
    constexpr float kMaxRowWidth = 982, kHeight = 290, kGap = 8;  // as in the template
    constexpr float kReadableTextSize = 30, kMinTextSize = 28;    // on the screen
    constexpr float kWithTwoLines = 0.9f;                         // the largest scale; larger cards would be too tall
    SetShown(RewardListPanel, !CommonRewardCards.empty());
    if (CommonRewardCards.empty()) return;
    // Starts one gap below zero, because there is one gap fewer than there are cards: three cards
    // of width 200 give 3 * 208 - 8 = 616.
    float width = -kGap;
    for (const Ref<ChestRewardCard>& card : CommonRewardCards) width += card->Width() + kGap;
    // A row of width 1964 gets the scale 982 / 1964 = 0.5, while a row of 616 stays at 1.
    float scale = std::min(1.0f, kMaxRowWidth / width), size = kReadableTextSize;
    // Sizes are compared as they appear on the screen. If the longest name fits on one line at
    // size 50 and the scale is 0.5, it would appear at 25; that is below 28, so all names get two
    // lines.
    for (const Ref<ChestRewardCard>& card : CommonRewardCards) size = std::min(size, card->SizeForOneLine() * scale);
    const bool has_two_lines = size < kMinTextSize;
    if (has_two_lines) {
        size = kReadableTextSize;
        scale = std::min(scale, kWithTwoLines);
    }
    for (const Ref<ChestRewardCard>& card : CommonRewardCards) {
        // The division cancels the row's scale: at 0.5, a text set to 60 appears at 30.
        card->SetTexts(size / scale, has_two_lines ? 2 : 1);
        // The cards stay at scale zero until DealCards starts their Deal, so LayOut has to run
        // before the cards are dealt.
        card->GetObject()->SetLocalScale({0, 0, 0});
    }
    if (auto* row = engine::RectTransform::Of(RewardListPanel.Get())) {
        // The row is enlarged by as much as its scale shrinks it. At 0.5 it measures 1964 by 580
        // and fills 982 by 290 in its parent.
        row->SetSizeDelta(engine::Vec2{kMaxRowWidth, kHeight} / scale);
        row->GetObject()->SetLocalScale({scale, scale, 1});
    }
}

// The cards were made when the battle was won. If the server has granted something else, they are made again.
void PostBattleScreen::CompareSpoils(std::vector<RewardData> given) {
    if (!RewardsRoot) return;
    // The server's list is filled up with the empty promise, which would otherwise count as a
    // difference and cost the token its card.
    for (const RewardData& reward : promised_)  // a token that only an ad can still bring
        if (reward.Quantity == 0 && CanGetMonsterTokenFromAd) given.push_back(reward);
    const auto is_same = [](const RewardData& one, const RewardData& other) {
        return one.RewardType == other.RewardType && one.ObjectId == other.ObjectId && one.Quantity == other.Quantity;
    };
    // Compares position by position, so another order or number of rewards also leads to new
    // cards. ShowSpoils then stores the new list as promised_.
    if (!std::ranges::equal(given, promised_, is_same)) ShowSpoils(std::move(given));
}

void PostBattleScreen::InitialisePlayerXP(const std::vector<RewardData>& rewards) {
    const auto experience = std::ranges::find(rewards, int(Kind::PlayerXP), &RewardData::RewardType);
    // Without an entry for experience the bar and the texts show a gain of 0.
    const int gained = experience == rewards.end() ? 0 : experience->Quantity;
    const UserData& user = User();
    if (PlayerFillBar)
        PlayerFillBar->Initialise(
            float(*user.xp), UtilityMethods::GetPlayerXPLevelsForXPAddition(user.lvl, user.xp, gained), float(gained));
    if (GainedXPText) GainedXPText->SetContent(Localise("RESULTS_XP_GAINED", gained));
    if (PlayerXPText) PlayerXPText->SetContent(Localise("RESULTS_TOTAL_XP", gained));
}

// Creatures that weren't defeated come first, so that each of them stands below a medal that it has earned.
void PostBattleScreen::ShowTeam() {
    std::vector<CombatantBase*> team;
    if (const auto* battle = TagTeamCombatSystem::TypedInstance(); battle && battle->PlayerTeam)
        for (const Ref<CombatantBase>& member : battle->PlayerTeam->Combatants)
            if (member && member->MonsterData) team.push_back(member.Get());
    // False sorts before true, so standing creatures come first, and the stable sort keeps the
    // team's order within both groups. If A is knocked out and B and C stand, the result is B, C,
    // A.
    std::ranges::stable_sort(team, {}, [](const CombatantBase* member) { return member->IsKnockedOut(); });
    for (size_t i = 0; i < Team.size(); ++i) {
        // Slots beyond the end of the team are hidden, which also covers a missing battle or team.
        SetShown(Team[i], i < team.size());
        if (!Team[i] || i >= team.size()) continue;
        Team[i]->Initialise(*team[i]->MonsterData, 0);
        Team[i]->SetStanding(!team[i]->IsKnockedOut());
    }
    // One medal for each creature, but never fewer than the battle grants for any victory.
    const size_t places = std::max(team.size(), size_t(std::max(int(BattleData->MinimumMedalQuality()), 1)));
    for (size_t i = 0; i < Medals.size(); ++i) SetShown(Medals[i], i < places);
}

// Shows the battle's challenge, unless the player has met it in an earlier battle.
void PostBattleScreen::ShowChallenge() {
    const auto* battle = TagTeamCombatSystem::TypedInstance();
    // Only the first challenge of the battle is shown; without one, the task is hidden.
    const BattleChallengeBase* challenge =
        battle && !battle->CombatChallenges.empty() ? battle->CombatChallenges.front() : nullptr;
    SetShown(ChallengeTask, challenge);
    if (!challenge) return;
    SetWords(ChallengeTask, challenge->Task());
    SetShown(ChallengeMet, challenge->IsComplete);
}

void PostBattleScreen::MakeCards(const std::vector<RewardData>& rewards, bool can_be_doubled) {
    CommonRewardCards = ChestSystem::Instance()->GenerateCardsFromRewards(
        rewards, RewardsRoot.Get(), {.AdEffected = can_be_doubled, .Variant = ChestSystem::CardType::ChestWithAds});
    ChestSystem::PutInOrder(CommonRewardCards);
    // The cards may be made a second time, and these references would then still point to the
    // destroyed ones.
    ManaStoneRewardCards.clear();
    MonsterTokenRewardCard = nullptr;
    for (const Ref<ChestRewardCard>& card : CommonRewardCards) {
        // Each card in turn moves behind the others, so their order on the screen follows the
        // order of the list.
        card->GetObject()->SetSiblingIndex(int(RewardsRoot->Children().size()));
        card->SetCanvas(RootCanvas);
        if (!IsOf(card, Kind::MonsterToken)) SetShown(CommonRewardsParent, true);
        if (IsOf(card, Kind::ManaStone)) ManaStoneRewardCards.push_back(card);
        if (IsOf(card, Kind::MonsterToken) && !MonsterTokenRewardCard) MonsterTokenRewardCard = card;
    }
    if (!MonsterTokenRewardCard) return;
    SetShown(ChanceRewardsParent, true);
    // The token's card moves to a group of its own but stays in CommonRewardCards, so it is still
    // measured, dealt and destroyed with the others.
    if (ChanceRewardsRoot) MonsterTokenRewardCard->GetObject()->SetParent(ChanceRewardsRoot.Get(), engine::Keep::Local);
}

bool PostBattleScreen::HasChest() const {
    // Asked anew by each caller, because the answer can change: a chest shown when the battle was
    // won no longer counts once the server has refused the victory.
    return BattleLoader::Instance()->Key && !RewardChest.empty() && !was_refused_;
}

void PostBattleScreen::MakeChestCard() {
    if (!HasChest()) return;
    SetShown(ChestRewardsParent, true);
    ChestRewardCard* card = ChestSystem::Instance()->GenerateChestCard(RewardChest, ChestRoot.Get(), false);
    if (!card) return;
    card->SetCanvas(RootCanvas);
    // At the front of the list, the chest is the first card to be dealt.
    CommonRewardCards.insert(CommonRewardCards.begin(), card);
}

// The reward for the battle's challenge is in the chest. If the chest stays closed, the reward gets a card of its own.
void PostBattleScreen::ShowChallengeReward() {
    // Only meaningful after the server's reply, which can turn the answer of HasChest; Present
    // waits for it before calling this.
    if (HasChest()) return;
    const auto cards = ChestSystem::Instance()->GenerateCardsFromRewards(
        TaskRewards, RewardsRoot.Get(), {.Variant = ChestSystem::CardType::ChestWithAds});
    if (cards.empty()) return;
    SetShown(CommonRewardsParent, true);
    for (const Ref<ChestRewardCard>& card : cards) {
        card->SetCanvas(RootCanvas);
        CommonRewardCards.push_back(card);
    }
    // The added cards make the row wider, so its scale and text sizes are worked out again.
    LayOut();
}

void PostBattleScreen::SetSkipButtonText() {
    if (!SkipButtonText) return;
    // Rewards that can still be doubled come first. Otherwise RewardsDoubledText is used only if
    // it is set and the server has answered after an ad; in the remaining cases the text just asks
    // to continue.
    const char* words = HasDoublableRewards                                 ? "RESULTS_TAP_EXIT"
                        : !AdsMessageReturned || RewardsDoubledText.empty() ? "COMBAT_TAP_TO_CONTINUE"
                                                                            : RewardsDoubledText.c_str();
    SkipButtonText->SetContent(Localise(words));
}

// ---- The timeline ----

void PostBattleScreen::ShowResults(int medalLevel) {
    Start(Present(medalLevel));
}

// Runs the whole show in order: the title, the wait for the server, the medals and cards on the
// timeline, then the way out. Skip can shorten the title and the timeline, but not the wait for
// the reply, on which medals, chest and refusal depend.
Routine PostBattleScreen::Present(int medalLevel) {
    SetShown(Root, true);
    SetShown(Won, true);
    SetShown(Refused, false);
    ZXAudioManager::PlayLooping(SoundEvent::MusVictoryPost);
    IsPostBattleScreen = true;
    ZXAudioManager::PlayOneShot(SoundEvent::VictoryBanner);
    intro_ = engine::Sequence(this, Begin());
    co_await intro_;
    while (!MBattleResultReceived) co_await engine::NextFrame();
    if (was_refused_) {
        ShowRefusal();
        co_return;
    }
    ShowChallengeReward();
    // Level 1 completes the medals 0 and 1. Levels below 0 count as 0 and those above 2 as 2, so
    // the first medal is always earned. This must be settled before the timeline plays, since
    // VictoryMedal reads IsComplete when its clip begins.
    const int last = std::clamp(medalLevel, 0, 2);
    for (int i = 0; i < int(Medals.size()); ++i)
        if (const auto& medal = Medals[size_t(i)]) medal->IsComplete = i <= last;
    ShowBoostStates();
    if (Director) co_await Director->Play();
    // If the player has skipped, EndTimeline has already run during the wait above.
    if (!Finished) EndTimeline();
}

Routine PostBattleScreen::Begin() {
    if (Title) engine::Letters::Arrive(Title);
    co_await engine::RealSeconds(1);
}

// The server has refused the victory. The screen says so, and nothing changes for the player.
void PostBattleScreen::ShowRefusal() {
    SetShown(Won, false);
    SetShown(Refused, true);
    // With both lists empty and HasChest false after a refusal, Leave has no sets to open and goes
    // straight on.
    ChestRewards.clear();
    LevelUpRewards.clear();
    HasDoublableRewards = false;
    // Must precede EndTimeline, which calls DealCards.
    cards_are_dealt_ = true;  // so that the cards stay hidden
    SetShown(WatchAdButton, false);
    SetShown(RewardBoostInfo, false);
    EndTimeline();
}

void PostBattleScreen::ShowBoostStates() {
    // The button's own state tells whether ShowSpoils has made an offer, so the conditions aren't
    // checked a second time here.
    const bool offers_ad = WatchAdButton && WatchAdButton->GetObject()->ActiveSelf();
    for (const Ref<ChestRewardCard>& card : ManaStoneRewardCards) {
        card->ShowAdEffect(offers_ad);
        const bool is_boosted = card->Reward.AppliedBoosterType == BoosterType::DoubleManaStoneInBattle;
        card->SetState(is_boosted ? CardState::reward_card_item_boosted : CardState::reward_card_boost_ready);
    }
    if (!MonsterTokenRewardCard) return;
    if (!CanGetMonsterTokenFromAd) MonsterTokenRewardCard->ShowAdEffect(false);  // the battle has dropped a token
    // An empty token card shows that there is no token yet; an ad's reply then changes this state
    // in ShowAdRewards.
    if (offers_ad && MonsterTokenRewardCard->Reward.Quantity == 0)
        MonsterTokenRewardCard->SetState(CardState::reward_card_no_token);
}

void PostBattleScreen::OutsideClip(engine::Director& director, const engine::TimelineClip& clip) {
    // The time is compared because this can also be called before the clip, when it is too early
    // to deal.
    if (director.Time() > clip.End()) DealCards();
}

void PostBattleScreen::DealCards() {
    // Both the timeline and EndTimeline lead here, and the first to come deals the cards.
    if (std::exchange(cards_are_dealt_, true)) return;
    ShowChallenge();
    // With five cards the last one starts after 4 * 0.13 = 0.52 seconds, or after 0.16 if the show
    // has already finished.
    const float apart = Finished ? 0.04f : 0.13f;  // seconds between two cards; less if the player has skipped
    float delay = 0;
    for (const Ref<ChestRewardCard>& card : CommonRewardCards) {
        card->Start(card->Deal(delay));
        delay += apart;
    }
}

void PostBattleScreen::Skip() {
    // Before the timeline plays, this is all that a skip does; the return below then leaves the
    // screen waiting for the server.
    intro_.Hurry();
    if (Finished || !Director || !Director->IsPlaying()) return;
    ZXAudioManager::Stop(SoundEvent::VictoryMedal);
    ZXAudioManager::PlayOneShot(SoundEvent::VictoryMedalSkip);
    EndTimeline();
}

void PostBattleScreen::EndTimeline() {
    // Set before the other steps: DealCards takes its pace from it, and Present must find it set
    // when the skipped timeline lets it go on.
    Finished = true;
    if (Director) Director->Skip();
    DealCards();
    if (SkipButton) SkipButton->SetEnabled(true);
    if (SkipButtonText) SkipButtonText->SetEnabled(true);
    SetSkipButtonText();
    SetShown(ContinueButton, true);
    if (!CombatSystemBase::IsNull()) CombatSystemBase::Instance()->TearDownMonsters();
}

void PostBattleScreen::GoOn() {
    // The same tap serves twice: the first cuts the show short, and the next one after its end
    // leaves the screen.
    if (Finished)
        Finish();
    else
        Skip();
}

// ---- On to the chests, and to the map ----

void PostBattleScreen::Finish() {
    // The running routine is kept in leaving_, so a second tap can't open the chests again.
    if (Finished && !leaving_) leaving_ = Start(Leave());
}

Routine PostBattleScreen::Leave() {
    const bool has_chest = HasChest();
    std::vector<SetData> sets;
    // The chest for a new level clears itself away only if another follows. The last one stays
    // until BackToState calls ExitChest.
    if (!LevelUpRewards.empty())
        sets.push_back({.ChestTemplate = "ChestBaseFounders", .Rewards = LevelUpRewards, .AutoCleanUp = has_chest});
    if (has_chest)
        sets.push_back({.ChestTemplate = RewardChest,
                        .Rewards = ChestRewards,
                        .ShowAdditonalBanner = LuckyChestRoll,
                        .KeysUsed = TookKey ? 1 : 0,
                        .AutoCleanUp = false});
    if (!sets.empty()) co_await ChestSystem::Instance()->ShowRewardsForSets(sets);
    if (CombatSystemBase* battle = CombatSystemBase::IsNull() ? nullptr : CombatSystemBase::Instance()) {
        // Set before the event is raised, so that its listeners already find the result marked as
        // seen.
        battle->IsResultSeen = true;
        battle->BattleResultShown.Raise();
    }
    Ads::Instance()->DeregisterAdListener(AdPlacementId);
    // A conversation can lead to another screen. If it only ends, the player returns to the map as always.
    co_await engine::Until([] { return !IsDialogueRunning(); });
    // If the conversation has already started a change of state, a second one to the map would
    // compete with it.
    if (!StateManager::IsChangingState()) co_await BackToState(State::Map());
}

Routine PostBattleScreen::BackToState(State::Type state, State::Type majorOverride) {
    ZXAudioManager::Stop(SoundEvent::MusVictoryPost, 2);
    // Tells OnExitState that the music has been stopped here already.
    IsPostBattleScreen = false;
    if (!CombatSystemBase::IsNull()) CombatSystemBase::Instance()->SetCombatTimeScale(1);
    CombatSystemBase::SetPitch(1);
    ZXAudioManager::PlayOneShot(SoundEvent::BtnAlt);
    User().RemoveEffectsByScope(PlayerEffect::EffectScope::Battle);
    AdRewards.clear();
    // Awaited before the change of state, so that the chest has been left by then.
    if (Chests* chests = ChestSystem::Instance()->ChestsRef()) co_await chests->ExitChest();
    StateManager::ChangeState(state, majorOverride);
}

void PostBattleScreen::OnExitState(State::Battle, State::Type) {
    // The player can leave before the server has replied. The battle and its tier are then handed
    // to TakeGainsLater, so that the gains still reach the records.
    if (BattleData && !MBattleResultReceived) TakeGainsLater({BattleData, DifficultyTier});
    if (IsPostBattleScreen) ZXAudioManager::Stop(SoundEvent::MusVictoryPost, 2);
    SetShown(Root, false);
    ChestSystem::Instance()->CleanUp();
}

void PostBattleScreen::OnListenerDestroy() {
    // Covers a screen that is destroyed without passing through Leave; the ads may already be gone
    // by then, hence the check.
    if (!Ads::IsNull()) Ads::Instance()->DeregisterAdListener(AdPlacementId);
}

}  // namespace game
