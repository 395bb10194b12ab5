#include "arena/trophy_road_view.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "arena/pvp_arena_system.h"
#include "content/catalogue/arena.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/currency_icon_table.h"
#include "content/localisation/localise.h"
#include "core/state/state_manager.h"
#include "data/layer/data_layer.h"
#include "data/records/user_pvp_data.h"
#include "data/rules/arena_rules.h"
#include "data/rules/descriptions.h"
#include "data/util/time_text.h"
#include "engine/anim/motion.h"
#include "engine/base/noise.h"
#include "engine/base/text.h"
#include "engine/draw/markup.h"
#include "engine/scene/template.h"
#include "persistence/orvane_accounts.h"
#include "persistence/server_wait.h"
#include "rewards/hud/presents.h"
#include "rewards/reward_receiver.h"
#include "tutorial/tutorial_data.h"
#include "ui/frame/tool_tip_manager.h"
#include "ui/optional_parts.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(TrophyRoadView)
REGISTER(MilestoneReward)
REGISTER(LeagueBracketPanel)
REGISTER(TrophyRoadPanel)
REGISTER(PlayerProgressionPanel)

namespace {

// The way as it is painted: it swings from side to side, and each stop stands in a bend.
constexpr float kStretch = 800, kSwing = 205, kGroundBegins = -100;
constexpr float kFirstStop = 100, kStep = kStretch / 2, kAboveLast = 520;
constexpr float kBesideWay = 290;  // of the gifts, from the middle
constexpr float kInSight = 260;    // a thing reaches so far beyond its middle

float WayAt(float height) {
    return kSwing * std::sin((height - kGroundBegins) / kStretch * 2 * engine::kPi);
}

UserPvPData& Walker() {
    return *DataLayer::Instance()->PvPData;
}

TrophyRoadRewardStatus* StatusOf(unsigned pid) {
    auto& road = *Walker().RewardStatus;
    const auto found = std::ranges::find(road, pid, &TrophyRoadRewardStatus::PID);
    return found == road.end() ? nullptr : &*found;
}

}  // namespace

// ---- A gift ----

void MilestoneReward::Set(const ContentTrophyRoadData& milestone) {
    _mileStoneData = &milestone;
    GetObject()->SetName("MilestonePID_" + engine::ToText(milestone.PID));
    SetWords(Trophies, UtilityMethods::LocaliseNumberSeperators(milestone.TrophiesRequired));
    const auto rewards = milestone.Rewards.GetRewards(RewardSourceType::Arena);
    const bool are_several = rewards.size() > 1;
    SetShown(RewardCard, !are_several);
    SetShown(RewardName, !are_several);
    SetShown(RewardsTransform, are_several);
    if (are_several) {
        RewardsTransform->Show(rewards);
    } else if (!rewards.empty()) {
        const RewardData& gift = rewards.front();
        ShowPresent(*RewardCard, gift);
        SetWords(RewardName,
                 CurrencyIconTable::Instance()->GetCurrencyName(gift.RewardType, gift.Quantity, gift.ObjectId));
    }
    if (!StatusOf(milestone.PID)) Walker().RewardStatus->push_back({.PID = milestone.PID, .Status = "Incomplete"});
}

engine::Ref<engine::Object> MilestoneReward::Gift() const {
    return RewardCard->ActiveSelf() ? RewardCard : engine::Ref<engine::Object>(RewardsTransform->GetObject());
}

unsigned MilestoneReward::GetPID() const {
    return _mileStoneData->PID;
}

void MilestoneReward::Show() {
    if (const TrophyRoadRewardStatus* status = StatusOf(GetPID())) SetState(status->GetRewardStatus());
}

void MilestoneReward::SetState(eMilestoneRewardState state) {
    MileStoneRewardState = state;
    SetShown(IncompleteState, state == eMilestoneRewardState::Incomplete);
    SetShown(ClaimState, state == eMilestoneRewardState::Claim);
    SetShown(CompleteState, state == eMilestoneRewardState::Complete);
    SetPicture(Look, state == eMilestoneRewardState::Claim      ? OpenLook
                     : state == eMilestoneRewardState::Complete ? TakenLook
                                                                : ClosedLook);
}

void MilestoneReward::OnClickClaimButton() {
    if (!CanBeTaken()) {  // then one may still ask what it is
        const auto rewards = _mileStoneData->Rewards.GetRewards(RewardSourceType::Arena);
        if (!rewards.empty())
            ToolTipManager::Instance()->Show(
                UtilityMethods::GetRewardDescription(rewards.front().RewardType, rewards.front().ObjectId),
                Gift()->Get<engine::RectTransform>(), {}, false);
        return;
    }
    ServerWait::Show();
    MPvPClaimMilestone::CMsg claim{.MilestonePID = GetPID()};
    claim.UserID = OrvaneAccounts::UserID();
    Dispatcher::Send(std::move(claim));
}

// ---- A league ----

void LeagueBracketPanel::ShowLeague(const ContentLeagueData& league) {
    LeaguePID = league.PID;
    SetWords(LeagueName, Localise(league.LeagueName));
    SetPicture(LeagueImage, PvPArenaSystem::Instance()->GetArenaSprite(league.LeagueName));
}

void LeagueBracketPanel::SetReached(bool reached) {
    constexpr engine::Color kFar{0.72f, 0.74f, 0.88f};
    SetShown(Light, reached);
    if (LeagueImage) LeagueImage->SetColor(reached ? engine::Color() : kFar);
}

void TrophyRoadPanel::SetLeague(const ContentLeagueData& league) {
    _leagueData = &league;
    SetPicture(LeagueIcon, PvPArenaSystem::Instance()->GetArenaSprite(league.LeagueName));
    SetShown(LeagueProgressSlider, league.GetLeagueCategory() != LeagueCategory::Champion);
    SetLookedAt(false);
}

void TrophyRoadPanel::Show() {
    if (!LeagueProgressSlider) return;
    const int length = std::max(_leagueData->MaxTrophies - _leagueData->MinTrophies, 1);
    LeagueProgressSlider->SetValue(
        engine::Clamp01(float(Walker().Trophies - _leagueData->MinTrophies) / float(length)));
}

void TrophyRoadPanel::SetLookedAt(bool looked_at) {
    SetShown(GlobalScrobleSliderHandler, looked_at);
}

// The player's own league leads to himself.
void TrophyRoadPanel::OnClickLeagueIcon() {
    ZXAudioManager::PlayOneShot(SoundEvent::BtnAlt);
    auto* road = GetObject()->GetInParents<TrophyRoadView>();
    if (!road) return;
    if (_leagueData->PID == Walker().CurrentLeaugePID)
        road->ScrollToPlayerProgress();
    else
        road->ScrollToLeaguePosition(_leagueData->PID);
}

// ---- The player ----

void PlayerProgressionPanel::ShowPlayerProgression() {
    const PvPArenaSystem& arena = *PvPArenaSystem::Instance();
    const UserPvPData& player = Walker();
    SetPicture(Avatar, arena.GetAvatarIconSprite(std::string(engine::EnumName(player.GetAvatar()))));
    SetWords(Trophies, UtilityMethods::LocaliseNumberSeperators(player.Trophies));
    SetWords(Name, engine::Verbatim(*player.Name));
    const engine::Sprite region = arena.GetRegionSprite(*player.Region);
    SetPicture(Region, region);
    SetShown(Region, bool(region));
}

void PlayerProgressionPanel::ShowAnimation() {
    ProgressionAnimator->Play("milestone_panel_expand");
}

void PlayerProgressionPanel::HideAnimation() {
    ProgressionAnimator->Play("milestone_panel_collapse");
}

void PlayerProgressionPanel::OnClickAvatar() {
    if (ProgressionAnimator->IsIn("milestone_panel_expand"))
        HideAnimation();
    else
        ShowAnimation();
}

// ---- The road, as it is built once ----

engine::Object* TrophyRoadView::Place(const engine::Ref<engine::Object>& made_from, engine::Vec2 at) {
    engine::Object* made = engine::Copy(made_from, ListRoot->GetObject());
    made->Get<engine::RectTransform>()->SetAnchoredPosition(at);
    return made;
}

void TrophyRoadView::Load() {
    struct Here {
        const ContentLeagueData* league = nullptr;
        const ContentTrophyRoadData* milestone = nullptr;
    };
    std::map<int, Here> along;
    for (const auto& [pid, league] : ContentLayer::GetTableContents<ContentLeagueData>())
        along[league->MinTrophies].league = league;
    for (const auto& [pid, milestone] : ContentLayer::GetTableContents<ContentTrophyRoadData>())
        along[milestone->TrophiesRequired].milestone = milestone;

    const float height = kFirstStop + kStep * float(along.size() - 1) + kAboveLast;
    ListRoot->SetSize({ListRoot->Size().x, height});
    Plant(height);
    for (const auto& [trophies, here] : along) {
        const engine::Vec2 at{0, kFirstStop + kStep * float(stops_.size())};
        const float way = WayAt(at.y);
        stops_.push_back({trophies, at.y});
        engine::Object* stop = Place(here.league ? LeagueBracketPrefab : PostPrefab, {way, at.y});
        things_.push_back({stop, at.y});
        if (here.league) {
            LeagueBrackets.emplace_back(stop->Get<LeagueBracketPanel>())->ShowLeague(*here.league);
            _trophyRoadPanels
                .emplace_back(engine::Copy(TrophyRoadPrefab, ProgressionTransform.Get())->Get<TrophyRoadPanel>())
                ->SetLeague(*here.league);
        } else {
            stop->Part<engine::Text>("Number").SetContent(engine::ToText(trophies));
        }
        if (!here.milestone) continue;
        engine::Object* gift = Place(MilestonePrefab, {way > 0 ? -kBesideWay : kBesideWay, at.y});
        things_.push_back({gift, at.y});
        Milestones.emplace_back(gift->Get<MilestoneReward>())->Set(*here.milestone);
    }
    PlayerProgression->GetObject()->SetSiblingIndex(int(ListRoot->GetObject()->Children().size()));
}

// The ground is darker further up; trees and lamps stand along its edges.
void TrophyRoadView::Plant(float height) {
    int piece = 0;
    for (float low = kGroundBegins; low < height; low += kStretch, ++piece) {
        const float up = engine::Clamp01(low / height);
        engine::Object* ground = engine::Copy(Ground, ListRoot->GetObject());
        ground->Get<engine::RectTransform>()->SetAnchoredPosition({0, low});
        ground->Get<engine::Image>()->SetColor(engine::Lerp(engine::Color{1, 0.89f, 0.82f}, {0.54f, 0.58f, 0.85f}, up));
        ground->SetSiblingIndex(piece);
        engine::Copy(Light, LightMask->GetObject())->Get<engine::RectTransform>()->SetAnchoredPosition({0, low});
    }
    constexpr float kBetween = 135, kEdge = 488;
    for (int i = 0; float(i) * kBetween < height; ++i) {
        if (Scenery.empty()) return;
        const float at = float(i) * kBetween + 60 * engine::HashNoise(i, 1, 5);
        const bool is_right = i % 2 == 0;
        const size_t kind = size_t(engine::HashNoise(i, 2, 5) * float(Scenery.size())) % Scenery.size();
        things_.push_back(
            {Place(Scenery[kind], {(is_right ? 1.0f : -1.0f) * (kEdge + 30 * engine::HashNoise(i, 3, 5)), at}), at});
    }
}

// ---- Shown ----

void TrophyRoadView::OnEnable() {
    const int trophies = Walker().Trophies;
    for (const auto& panel : _trophyRoadPanels) panel->Show();
    for (const auto& milestone : Milestones) milestone->Show();
    for (const auto& bracket : LeagueBrackets) {
        const ContentLeagueData* league = UtilityMethods::GetLeagueData(bracket->LeaguePID);
        bracket->SetReached(league && league->MinTrophies <= trophies);
    }
    const float height = HeightOf(trophies);
    PlayerProgression->Get<engine::RectTransform>()->SetAnchoredPosition({WayAt(height), height});
    LightMask->SetSize({LightMask->Size().x, height});
    PlayerProgression->ShowPlayerProgression();
    takes_all_ = false;
    ShowClaimAll();
    ScrollToPlayerProgress();
}

void TrophyRoadView::OnExitState(State::TrophyRoad, State::Type) {
    Walker().IsArenaTutorialComplete = true;
    PvPArenaSystem::Instance()->OnArenaButtonsTapped.Raise(TutorialCompletionType::ArenaRewardsTourComplete);
}

// Between two stops he is as far as his trophies are.
float TrophyRoadView::HeightOf(int trophies) const {
    const auto next = std::ranges::upper_bound(stops_, trophies, {}, &Stop::trophies);
    if (next == stops_.begin()) return stops_.front().height;
    if (next == stops_.end()) return stops_.back().height + kStep / 4;
    const Stop& before = *(next - 1);
    // He stands beside a sign, not on it.
    constexpr float kBeside = 0.28f;
    const float part = float(trophies - before.trophies) / float(next->trophies - before.trophies);
    return engine::Lerp(before.height, next->height, engine::Lerp(kBeside, 1 - kBeside, part));
}

// ---- Scrolling ----

void TrophyRoadView::ScrollTo(float height) {
    const float room = TrophyScrollList->Viewport()->Size().y, whole = ListRoot->Size().y;
    if (whole <= room) return;
    const float from = TrophyScrollList->NormalizedPosition().y,
                to = engine::Clamp01((height - room * 0.45f) / (whole - room));
    TrophyScrollList->StopMovement();
    engine::Motion::Tween(this, "scroll", {0.5f, engine::Ease::InOut}, [this, from, to](float way) {
        TrophyScrollList->SetNormalizedPosition({0, engine::Lerp(from, to, way)});
        OnScrollTrophyRoad();
    });
}

void TrophyRoadView::ScrollToPlayerProgress() {
    ScrollTo(HeightOf(Walker().Trophies));
}

void TrophyRoadView::ScrollToLeaguePosition(unsigned leaguePID) {
    if (const ContentLeagueData* league = UtilityMethods::GetLeagueData(leaguePID)) {
        const auto stop = std::ranges::find(stops_, league->MinTrophies, &Stop::trophies);
        if (stop != stops_.end()) ScrollTo(stop->height);
    }
}

void TrophyRoadView::OnScrollTrophyRoad() {
    const float room = TrophyScrollList->Viewport()->Size().y;
    const float low = TrophyScrollList->NormalizedPosition().y * std::max(ListRoot->Size().y - room, 0.0f);
    for (const Thing& thing : things_)
        thing.object->SetActive(thing.height > low - kInSight && thing.height < low + room + kInSight);
    // The league that the middle of the screen belongs to.
    size_t looked_at = 0;
    for (size_t i = 0; i < LeagueBrackets.size(); ++i) {
        const float height = LeagueBrackets[i]->Get<engine::RectTransform>()->AnchoredPosition().y;
        if (height < low + room * 0.5f) looked_at = i;
    }
    for (size_t i = 0; i < _trophyRoadPanels.size(); ++i) _trophyRoadPanels[i]->SetLookedAt(i == looked_at);
}

void TrophyRoadView::OnClickBackButton() {
    ZXAudioManager::PlayOneShot(SoundEvent::BtnAlt);
    StateManager::ChangeState<State::PvPArena>();
}

// ---- Taking ----

void TrophyRoadView::ShowClaimAll() {
    const auto count = std::ranges::count_if(Milestones, [](const auto& one) { return one->CanBeTaken(); });
    SetShown(ClaimAll, count > 1);
    if (ClaimAll && count > 1) ClaimAll->Part<engine::Text>("Badge/Label").SetContent(engine::ToText(int(count)));
}

void TrophyRoadView::OnClickClaimAllButton() {
    const auto next = std::ranges::find_if(Milestones, [](const auto& one) { return one->CanBeTaken(); });
    takes_all_ = next != Milestones.end();
    if (takes_all_) (*next)->OnClickClaimButton();
}

engine::Routine TrophyRoadView::Handle(MPvPClaimMilestone::SMsg reply) {
    ServerWait::Hide();
    if (!reply.Success) co_return;
    if (TrophyRoadRewardStatus* status = StatusOf(reply.MilestonePID)) status->Status = "Complete";
    const auto milestone =
        std::ranges::find(Milestones, reply.MilestonePID, [](const auto& one) { return one->GetPID(); });
    if (milestone != Milestones.end()) (*milestone)->SetState(eMilestoneRewardState::Complete);
    RewardReceiver::ApplyRewards(reply.Rewards);
    ZXAudioManager::PlayOneShot(SoundEvent::AchievementReward);
    if (milestone != Milestones.end())
        for (const RewardData& reward : reply.Rewards) FlyHome(reward, (*milestone)->Gift());
    ShowClaimAll();
    if (takes_all_) OnClickClaimAllButton();
}

}  // namespace game
