/*
 * Runs the exchange in which creatures leave the player for points and tokens, and settles
 * finished months with the server. Entering the screen clears the selection, starts a timer and
 * asks the server about rewards, unless some are already waiting to be shown. Taps set a flag on
 * the creatures themselves, and the projection is worked out from the creatures it is given.
 * Donations go out as a message, and the player's data change when the reply is handled.
 * PendingRewards carries a month's result from the reply to the screen, so it can outlast a visit
 * that ended too early.
 */
#include "meta/factions/conversion_system.h"

#include <algorithm>
#include <tuple>

#include "content/catalogue/factions.h"
#include "content/catalogue/monsters.h"
#include "data/layer/data_layer.h"
#include "data/layer/reward_receiver.h"
#include "data/layer/stash.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/promotion.h"
#include "data/records/faction_data.h"
#include "data/rules/feature_controller.h"
#include "data/rules/prices.h"
#include "data/rules/stats.h"
#include "engine/data/formats.h"
#include "engine/ui/deliberate.h"
#include "frame/auto_open_state_system.h"
#include "frame/nav_bar_view.h"
#include "meta/factions/conversion_content.h"
#include "monsters/collection/monster_collection_view.h"
#include "monsters/upgrade/moving_out.h"
#include "navigation/state_manager.h"
#include "online/analytics_system.h"
#include "online/orvane_accounts.h"
#include "online/server_wait.h"
#include "ui/popups/information_pop_up.h"
#include "ui/popups/tool_tip_manager.h"
#include "ui/zx_audio_manager.h"

using engine::Routine;

namespace game {

SYSTEM(ConversionSystem)

namespace {

// Dereferences the record without a check, so the player's data must be loaded before any method
// here uses it.
UserData& User() {
    return *DataLayer::Instance()->UserGameData;
}

// Compares start times, so neither the current month nor a later one counts as over. If the
// current month starts at 200, one that starts at 100 is over, while 200 < 200 is false.
bool IsOver(const std::string& season) {
    return ContentFactionData::GetSeasonStartTime(season) <
           ContentFactionData::GetSeasonStartTime(ContentFactionData::GetCurrentSeasonID());
}

}  // namespace

// ---- The screen ----

Routine ConversionSystem::LoadStateData() {
    // Content is looked up inside the collection's own content, so the search has to wait until
    // that system is initialised. If the collection has no content component, Content stays as it
    // was, which is why the methods below test it before use.
    MonsterCollectionSystem& collection = *MonsterCollectionSystem::Instance();  // its screen contains this one
    co_await engine::Until([&collection] { return collection.Initialised; });
    if (collection.ContentComponent)
        Content = collection.ContentComponent->GetObject()->GetInChildren<ConversionContent>(true);
    MonsterCollection::Instance()->JoinedEvent.Add(this, [this] {  // a new creature can move in, too
        if (Content && StateManager::IsState<State::Conversion>()) Content->ShowCandidates();
    });
    StashClaimed.Add(this, [this] {  // the claimed rewards may include tokens
        if (Content && StateManager::IsState<State::Conversion>()) Content->UpdateProjection();
    });
    // Loading finishes only after the server has answered, so a reward from last month is already
    // in PendingRewards when the screen opens.
    co_await Start(CheckSeasonRewards());
}

Routine ConversionSystem::UnloadStateData() {
    // The collection may be gone before this system is, hence the test. Both listeners capture
    // this and use Content, so they are removed before Content is cleared.
    if (!MonsterCollection::IsNull()) MonsterCollection::Instance()->JoinedEvent.RemoveAll(this);
    StashClaimed.RemoveAll(this);
    Content = nullptr;
    co_return;
}

void ConversionSystem::OnEnterState(State::Conversion, State::Type) {
    // The selection is stored on the creatures and not on the screen, so it is cleared before Open
    // to keep marks from elsewhere out of the projection.
    Deselect();
    if (!Content) return;
    Content->Open();
    // Both values are set before the timer starts. Otherwise the first CountDown would compare
    // with the initial 0 or with an earlier visit, and take that for a new day.
    shown_season_ = ContentFactionData::GetCurrentSeasonID();
    shown_day_ = TimerManager::StartOfDay();
    SeasonTimerHandle = TimerManager::AddTimer(1, 0, this, &ConversionSystem::CountDown);
    if (PendingRewards.Show)
        ShowPendingReward();
    else
        Start(CheckSeasonRewardsThenShow());  // the points may have changed since the screen was loaded
}

void ConversionSystem::OnExitState(State::Conversion, State::Type) {
    TimerManager::ClearTimer(SeasonTimerHandle);
    Deselect();
    if (Content) Content->Close();
}

// Updates the timer on each call, but goes further only when the day has changed. The month is
// compared only then, so a new month is noticed together with its first day.
void ConversionSystem::CountDown() {
    if (!Content) return;
    Content->UpdateSeasonTimer();
    const double day = TimerManager::StartOfDay();
    // Stores the new day and compares the old one in a single step, so that a change is acted on
    // once.
    if (std::exchange(shown_day_, day) == day) return;
    const std::string season = ContentFactionData::GetCurrentSeasonID();
    // The notice appears only for a new month, whereas the check below runs on each new day. From
    // the 14th to the 15th there is a check without a notice.
    if (std::exchange(shown_season_, season) != season)
        InformationPopUp::ShowInfoPopUp("LOC_HOUSES", "LOC_HOUSES_NEXT_QUESTION", InformationType::Neutral, false);
    Start(CheckSeasonRewardsThenShow());
}

// The player may leave the screen during the wait, so the state is tested again afterwards. In
// that case PendingRewards is left untouched, and OnEnterState shows it on the next visit.
Routine ConversionSystem::CheckSeasonRewardsThenShow() {
    co_await CheckSeasonRewards();
    if (!Content || !StateManager::IsState<State::Conversion>()) co_return;
    Content->Refresh();
    if (PendingRewards.Show) ShowPendingReward();
}

void ConversionSystem::Deselect() {
    // Goes through all the player's creatures and not just the candidates, because a marked one
    // may have stopped being a candidate since, for example by joining a team.
    for (const auto& monster : DataLayer::Instance()->PlayerMonsters.List()) monster->SelectedForConversion = false;
}

// ---- Creatures that can move in ----

ConversionSystem::Monsters ConversionSystem::GetCandidates() {
    Monsters all;
    for (const auto& monster : DataLayer::Instance()->PlayerMonsters.List()) {
        const StayReason reason = UtilityMethods::GetStayReason(*monster);
        // Locked creatures are listed although they can't go. A tap on one makes ToggleMonster
        // show the reason.
        if (reason == StayReason::None || reason == StayReason::Locked) all.push_back(monster);
    }
    // Tuples compare from left to right and false sorts before true, so an unlocked creature of
    // rarity 5 still precedes a locked one of rarity 1. Among unlocked ones, rarity 2, grade 3,
    // level 1 comes before rarity 2, grade 3, level 8. Equal ones keep the order of the player's
    // list, so the tiles don't jump about.
    std::ranges::stable_sort(all, {}, [](const auto& monster) {
        return std::tuple(bool(monster->InitData->IsLocked), int(*monster->Rarity), int(*monster->Grade),
                          int(*monster->Level));
    });
    return all;
}

ConversionSystem::Monsters ConversionSystem::GetSelected() {
    Monsters selected;
    std::ranges::copy_if(DataLayer::Instance()->PlayerMonsters.List(), std::back_inserter(selected),
                         [](const auto& monster) { return monster->SelectedForConversion; });
    return selected;
}

// GetCandidates leaves out First and Team, but MoveOutButton asks about creatures that never went
// through that list, so they need their texts here.
const char* ConversionSystem::WhyNot(const MonsterData& monster) {
    switch (UtilityMethods::GetStayReason(monster)) {
        case StayReason::First:
            return "LOC_DONATE_LOCKED_BODY_STARTER";
        case StayReason::Team:
            return "LOC_DONATE_LOCKED_BODY_TEAM";
        case StayReason::Locked:
            return "LOC_DONATE_LOCKED_BODY";
        default:
            return nullptr;
    }
}

void ConversionSystem::ToggleMonster(MonsterData& monster, const engine::Component* tile) {
    // A double tap is ignored before anything else, so it neither changes the mark nor plays a
    // sound.
    if (engine::Input::IsDoubleTap()) return;
    if (const char* reason = WhyNot(monster)) {
        ZXAudioManager::PlayOneShot(SoundEvent::TapInvalid);
        return ToolTipManager::Instance()->Show(reason, tile);
    }
    monster.SelectedForConversion = !monster.SelectedForConversion;
    ZXAudioManager::PlayOneShot(monster.SelectedForConversion ? SoundEvent::IconUp : SoundEvent::IconDown);
    if (Content) Content->UpdateProjection();
}

// Without a house, both sums stay 0. Tokens are simply added up, but reputation goes through
// CountFor once, as a total: values of 10 and 20 are passed on as 30, not one by one.
ConversionSystem::Projection ConversionSystem::Project(const Monsters& monsters) {
    Projection sum;
    if (User().faction == 0) return sum;
    for (const auto& monster : monsters) {
        sum.Reputation += UtilityMethods::GetMonsterReputationValue(*monster->InitData);
        sum.Tokens += UtilityMethods::GetTokensFromReputation(*monster->InitData);
    }
    sum.Reputation = DataLayer::Instance()->FactionData->CountFor(User().faction, sum.Reputation);
    return sum;
}

// Does nothing when the collection has no content or its content has no such pop-up. No donation
// is sent from here; that takes a call of Donate.
void ConversionSystem::AskToDonate(const Monsters& monsters) {
    const auto& collection = MonsterCollectionSystem::Instance()->ContentComponent;
    auto* question = collection ? collection->GetObject()->GetInChildren<FactionDonationConfirm>(true) : nullptr;
    if (question) question->Show(monsters);
}

// An empty list returns before the wait is shown, since no reply would come to hide it again. The
// handler is registered before the message is sent, so the reply finds it in place.
void ConversionSystem::Donate(const Monsters& monsters, DonationOption option) {
    std::vector<int> ids;
    for (const auto& monster : monsters) ids.push_back(monster->MUID);
    if (ids.empty()) return;
    IMessageHandler<MConvertMonsters, MsgSender::Server>::Register(this);
    ServerWait::Show();
    Dispatcher::Send(
        MConvertMonsters::CMsg{.UserID = OrvaneAccounts::UserID(), .MonsterIDs = std::move(ids), .Option = option});
}

Routine ConversionSystem::Handle(MConvertMonsters::SMsg reply) {
    RewardReceiver::ApplyRewards(reply.Results);
    // The server decides who has left: the IDs come from the reply and not from the request, and
    // the counts for analytics and statistics are taken from it too.
    for (const int id : reply.RemovedMonsterIDs) MonsterCollection::Instance()->RemoveMonsterData(id);
    AnalyticsSystem::TrackDonation(reply.Option, reply.RunesDestroyed, int(reply.RemovedMonsterIDs.size()));
    ZXAudioManager::PlayOneShot(SoundEvent::DonateSuccess);
    ServerWait::Hide();
    Stats::LogStat(OrvaneAccounts::UserID(), StatType::FactionDonate, int(reply.RemovedMonsterIDs.size()));
    // A donation can also start from a creature's details, outside this screen. Then the
    // collection's list is what has to be brought up to date.
    if (StateManager::IsState<State::Conversion>()) {
        if (Content) Content->ShowMovedIn();
    } else {
        MonsterCollectionSystem::Instance()->ScrollToTop();
        MonsterCollectionSystem::Instance()->UpdateFilteredList();
    }
    SayRunesStayed(reply.Results);
    co_return;
}

// ---- The end of a month ----

bool ConversionSystem::HasSeasonEndedWithParticipation() const {
    const UserData& user = User();
    const std::string last = ContentFactionData::GetPreviousSeasonID();
    return user.faction != 0 &&
           std::ranges::any_of(DataLayer::Instance()->FactionData->Seasons,
                               [&](const FactionSeason& season) { return season.SeasonID == last; }) &&
           user.GetReputationContributedToSeason(last) > 0 && !user.HasClaimedRewardsForSeason(last);
}

void ConversionSystem::ShowConversionState() {
    StateManager::ChangeState<State::Conversion>();
}

bool ConversionSystem::AutoOpen() {
    if (!HasSeasonEndedWithParticipation() || !FeatureController::IsPlaceOpen(State::Conversion())) return false;
    ShowConversionState();
    return true;
}

Routine ConversionSystem::CheckSeasonRewards() {
    // A result that hasn't been shown yet is kept. Another request would replace it with an empty
    // one.
    if (PendingRewards.Show) co_return;
    PendingRewards = {};
    // Set before sending. If it came after, a reply handled in between would clear the flag too
    // early and the wait below would not end.
    WaitingForSeasonRewards = true;
    Dispatcher::Send(MFactionCheckSeasonRewards::CMsg{.UserID = OrvaneAccounts::UserID()});
    co_await engine::Until([this] { return !WaitingForSeasonRewards; });
}

// A single reply settles all past months that are still listed. It contains the rewards of last month; those of earlier
// months are in the stash.
Routine ConversionSystem::Handle(MFactionCheckSeasonRewards::SMsg reply) {
    // If the text can't be parsed, the old standings stay. The replacement comes before the loop,
    // so the marks are set for the seasons of the new list.
    if (auto standings = engine::FromJson<FactionData>(reply.FactionData))
        DataLayer::Instance()->FactionData = std::move(standings);
    for (const FactionSeason& season : DataLayer::Instance()->FactionData->Seasons)
        if (IsOver(season.SeasonID)) User().MarkRewardsClaimedForSeason(season.SeasonID);
    // The server has just reported these points to the cloud.
    for (const auto& season : User().FactionPointsBySeason) season->PointsUnreported = 0;
    if (reply.ShowSeasonRewards) {
        // The rewards are credited here, at once. PendingRewards is only what the screen will
        // show, so nothing is lost if the player never looks at it.
        RewardReceiver::ApplyRewards(reply.Rewards);
        PendingRewards = {.Show = true,
                          .Won = reply.Won,
                          .Chest = reply.RewardChest.empty() ? "ChestBaseCommon" : reply.RewardChest,
                          .SeasonID = ContentFactionData::GetPreviousSeasonID(),
                          .Rewards = reply.Rewards};
    }
    // Cleared last, because the waiting routine reads PendingRewards as soon as it goes on.
    WaitingForSeasonRewards = false;
    co_return;
}

void ConversionSystem::ShowPendingReward() {
    // Taking the data out resets Show, so the result appears once and CheckSeasonRewards may ask
    // the server again.
    PendingSeasonRewards season = std::exchange(PendingRewards, {});
    AutoOpenStateSystem::Instance()->FinishCurrentOpenedScreen(this, false);
    if (Content) Content->ShowSeasonEnd(std::move(season));
}

// Books the points the server has counted. A push of 30 raises a total of 100 to 130, and the
// record of its season by 30 as well. The screen is refreshed only if it is open, both before and
// after the standings are fetched, as the player may leave meanwhile.
Routine ConversionSystem::Handle(MFactionAddedUpdate::SMsg push) {
    UserData& user = User();
    user.FactionTotalAdded += push.Amount;
    auto season = std::ranges::find_if(user.FactionPointsBySeason,
                                       [&](const auto& record) { return *record->Season == push.Season; });
    if (season == user.FactionPointsBySeason.end()) {
        // Inserting can invalidate the old iterator, so the returned one, which points to the new
        // record, is used from here on.
        season = user.FactionPointsBySeason.insert(season, std::make_shared<PlayerFactionData>());
        (*season)->Season = push.Season;
    }
    (*season)->PointsAdded += push.Amount;
    if (!StateManager::IsState<State::Conversion>()) co_return;
    co_await DataLayer::Instance()->RefreshFactionData();  // the house has got the new points
    if (!Content || !StateManager::IsState<State::Conversion>()) co_return;
    Content->UpdateFaction();
    Content->UpdateProjection();  // no longer asks the player to take part
}

Routine ConversionSystem::Handle(MFactionChooseFaction::SMsg reply) {
    // The house is set from the reply, not when the player chooses. Until then it may be 0, which
    // the rest of the code treats as having no house.
    User().faction = reply.FactionPID;
    co_return;
}

}  // namespace game
