/*
 * Builds the trophy road and keeps it up to date. Load copies the prefabs for each league, and
 * LayOut places them along a sine curve, noting in stops_ which number of trophies belongs to
 * which height. HeightOf reads that table to place the player's sign, the edge of the light and
 * the scroll target, so Load must have filled it before EnterState. Scrolling updates the league
 * plates and switches off what is out of view. When the server confirms a claim, Handle updates
 * the records and the gift, then shows the gains.
 */
#include "arena/trophy_road_view.h"

#include <algorithm>
#include <cmath>
#include <ranges>

#include "arena/own_profile.h"
#include "arena/pvp_arena_system.h"
#include "content/catalogue/arena.h"
#include "content/catalogue/content_layer.h"
#include "content/util/time_text.h"
#include "data/layer/reward_receiver.h"
#include "data/rules/arena_rules.h"
#include "engine/anim/motion.h"
#include "engine/base/noise.h"
#include "engine/scene/template.h"
#include "navigation/state_manager.h"
#include "navigation/state_root_component.h"
#include "online/server_wait.h"
#include "shop/shop_user_interface.h"
#include "tutorial/tutorial_data.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(TrophyRoadView)
SYSTEM(TrophyRoadSystem)

namespace {

// The shape of the road, as in league_art.cpp: it swings from side to side. League signs and gifts are at its bends.
constexpr float kStretch = 800, kSwing = 205, kGroundBegins = -30;
// The first stop is a quarter of a swing above kGroundBegins, and each step is half a swing, so
// the stops fall on the right and left bends in turn.
constexpr float kFirstStop = 170, kStep = kStretch / 2, kAboveLast = 1895;
constexpr float kBesideWay = 290;     // distance of the gifts from the middle of the screen
constexpr float kInSight = 260;       // objects whose position is further out of view than this are hidden
constexpr float kLookedAt = 0.45f;    // where scrolling puts its target: 0 is the lower edge, 1 the upper one
constexpr float kLastLeague = 0.88f;  // scroll position where the last league ends; only the sky is above it

// Returns how far the road is from the middle at this height. At 170 it is 205 to the right, at
// 370 it crosses the middle, and at 570 it is 205 to the left.
float WayAt(float height) {
    return kSwing * std::sin((height - kGroundBegins) / kStretch * 2 * engine::kPi);
}

}  // namespace

// ---- Building the road ----

void TrophyRoadView::Load() {
    // The panels show that the road is already built. A second run would add every league again.
    if (!_trophyRoadPanels.empty()) return;
    // One pass fills the three lists of panels, gifts and signs, so the same index means the same
    // league in each. LayOut relies on this.
    for (const auto& [pid, league] : ContentLayer::GetTableContents<ContentLeagueData>() | std::views::reverse) {
        TrophyRoadPanel* panel = engine::Copy(TrophyRoadPrefab, ProgressionTransform.Get());
        panel->GetObject()->SetName(league->LeagueName);
        panel->SetLeague(*league);
        SetArenaMilestones(*league);
        SetLeagueBrackets(*league);
        _trophyRoadPanels.emplace_back(panel);
    }
    _playerProgressionPanel = engine::Copy(PlayerProgressionPrefab, ListRoot->GetObject());
    LayOut();
}

void TrophyRoadView::SetArenaMilestones(const ContentLeagueData& league) {
    engine::Object* group = engine::Copy(EmptyGroupingPrefab, ListRoot->GetObject());
    group->SetName(league.LeagueName + "_ArenaMilestones");
    ArenaMilestonesList.emplace_back(group->Get<ArenaMilestoneCollection>())->SetMilestones(league, group);
}

void TrophyRoadView::SetLeagueBrackets(const ContentLeagueData& league) {
    LeagueBracketPanel* bracket = engine::Copy(LeagueBracketPrefab, ListRoot->GetObject());
    bracket->GetObject()->SetName(league.LeagueName);
    bracket->ShowLeague(league);
    LeagueBrackets.emplace_back(bracket);
}

// Places everything, from the bottom up. A gift that needs as many trophies as a league is beside the league's sign.
// Every other gift has a stop of its own.
void TrophyRoadView::LayOut() {
    // One step too low, because stop() climbs before it places anything. The first stop is thus at
    // kFirstStop.
    float height = kFirstStop - kStep;
    // Takes the next bend and records it. The calls must come with rising numbers of trophies,
    // since HeightOf does a binary search in stops_.
    const auto stop = [&](int trophies) {
        height += kStep;
        stops_.push_back({trophies, height});
        return engine::Vec2{WayAt(height), height};
    };
    // The lists begin with the highest league, so this runs backwards to start at the bottom.
    for (size_t i = LeagueBrackets.size(); i-- > 0;) {
        const int begins = UtilityMethods::GetLeagueData(LeagueBrackets[i]->LeaguePID)->MinTrophies;
        LeagueBrackets[i]->GetRectTransform()->SetAnchoredPosition(stop(begins));
        bool is_taken = false;  // the place beside the sign is occupied
        for (const auto& gift : ArenaMilestonesList[i]->MilestoneRewards | std::views::reverse) {
            // The exchange marks the place as taken at the first gift, whatever that gift needs.
            // In a league from 100 with gifts at 100, 100 and 150, the first is beside the sign,
            // and the other two get a post and a stop each.
            if (std::exchange(is_taken, true) || gift->TrophiesRequired() > begins) {
                AddThing(PostPrefab, stop(gift->TrophiesRequired()));
                things_.back()->GetObject()->Part<engine::Text>("Number").SetContent(
                    UtilityMethods::LocaliseNumberSeperators(gift->TrophiesRequired()));
            }
            // The gift goes to the side that the road bends away from: at the first stop the road
            // is at 205 and the gift at -290.
            const float side = WayAt(height) > 0 ? -1 : 1;
            gift->GetRectTransform()->SetAnchoredPosition({side * kBesideWay, height});
        }
    }
    // Room above the last stop. With ten stops the last one is at 3770, and the whole road is 5665
    // high.
    height += kAboveLast;
    ListRoot->SetSize({ListRoot->Size().x, height});
    // Each of these steps puts its objects behind the existing ones, so the ground has to come
    // after the scenery.
    Plant(height);
    PutGroundBelow(height);
}

void TrophyRoadView::AddThing(const engine::Ref<engine::Object>& prefab, engine::Vec2 at) {
    engine::Object* thing = engine::Copy(prefab, ListRoot->GetObject());
    // The first sibling is drawn first, so each new thing is behind those added earlier. Since
    // Plant works upwards, lower scenery covers higher scenery.
    thing->SetSiblingIndex(0);
    things_.emplace_back(thing->Get<engine::RectTransform>())->SetAnchoredPosition(at);
}

// Puts trees, rocks and lamps along both edges of the screen, the nearer ones in front of the others.
void TrophyRoadView::Plant(float height) {
    constexpr float kBetween = 135, kEdge = 488, kSky = 1240;
    if (Scenery.empty()) return;
    // Nothing is planted in the top 1240 units. A road of 5665 gets 33 objects, on alternating
    // sides.
    for (int i = 0; float(i) * kBetween < height - kSky; ++i) {
        const float at = float(i) * kBetween + 60 * engine::HashNoise(i, 1, 5);
        const bool is_right = i % 2 == 0;
        // The remainder keeps the index in range even if the noise is exactly 1.
        const size_t kind = size_t(engine::HashNoise(i, 2, 5) * float(Scenery.size())) % Scenery.size();
        AddThing(Scenery[kind], {(is_right ? 1.0f : -1.0f) * (kEdge + 30 * engine::HashNoise(i, 3, 5)), at});
    }
}

// Adds the ground behind everything else. It gets darker further up.
void TrophyRoadView::PutGroundBelow(float height) {
    // Moves these two behind the scenery before the ground goes behind them. The light mask comes
    // last and so lies directly above the ground.
    for (const auto& part : {End, engine::Ref<engine::Object>(LightMask->GetObject())}) part->SetSiblingIndex(0);
    // The curve repeats after kStretch, so each copy of the ground meets the same piece of the
    // road.
    for (float low = kGroundBegins; low < height; low += kStretch) {
        engine::Object* ground = engine::Copy(Ground, ListRoot->GetObject());
        ground->Get<engine::RectTransform>()->SetAnchoredPosition({0, low});
        // The first copy begins below zero, at -30. Clamping gives it the plain lower colour.
        ground->Get<engine::Image>()->SetColor(
            engine::Lerp(engine::Color{1, 0.89f, 0.82f}, {0.54f, 0.58f, 0.85f}, engine::Clamp01(low / height)));
        ground->SetSiblingIndex(0);
        // Each piece of ground has a light at the same height inside the mask, whose size
        // Initialize sets.
        engine::Copy(Light, LightMask->GetObject())->Get<engine::RectTransform>()->SetAnchoredPosition({0, low});
    }
}

// ---- Updating the screen ----

void TrophyRoadView::EnterState() {
    GetObject()->SetActive(true);
    Initialize();
}

void TrophyRoadView::Initialize() {
    const int trophies = OwnProfile().Trophies;
    // Show derives a panel's place from its siblings, so it can run only after Load has created
    // them all.
    for (const auto& panel : _trophyRoadPanels) panel->Show();
    for (const auto& milestones : ArenaMilestonesList) milestones->Show();
    for (const auto& bracket : LeagueBrackets)
        bracket->SetReached(UtilityMethods::GetLeagueData(bracket->LeaguePID)->MinTrophies <= trophies);
    _playerProgressionPanel->ShowPlayerProgression();
    // The light ends at the same height as the player's sign, since both use HeightOf.
    LightMask->SetSize({LightMask->Size().x, HeightOf(trophies)});
    SetPlayerProgressionPosition();
}

void TrophyRoadView::SetPlayerProgressionPosition() {
    const int trophies = OwnProfile().Trophies;
    // The league in the profile has priority. If it is unknown, the trophies decide.
    const ContentLeagueData* league = UtilityMethods::GetLeagueData(OwnProfile().CurrentLeaugePID);
    if (!league) league = UtilityMethods::GetLeagueAt(trophies);
    const auto own = std::ranges::find(ArenaMilestonesList, league ? league->PID : 0,
                                       [](const auto& milestones) { return milestones->LeaguePID; });
    // Without a group for the league, the sign stays where it is and the road doesn't scroll.
    if (own == ArenaMilestonesList.end()) return;
    engine::Object* sign = _playerProgressionPanel->GetObject();
    // The sign joins the gifts of its league, so that ArrangeSiblings can give it a place in their
    // drawing order. Its position is set afterwards, because it is relative to the new parent.
    sign->SetParent((*own)->GetObject(), engine::Keep::Local);
    sign->SetSiblingIndex((*own)->ArrangeSiblings(trophies));
    const float height = HeightOf(trophies);
    _playerProgressionPanel->GetRectTransform()->SetAnchoredPosition({WayAt(height), height});
    ScrollToPlayerProgress(trophies);
}

// Returns the height of the player's sign: halfway between the last stop that the player has reached and the next one,
// so that it covers neither.
float TrophyRoadView::HeightOf(int trophies) const {
    // With stops for 0, 50 and 100 trophies at 170, 570 and 970, a player with 60 gets 570 + 200 =
    // 770. Exactly 50 trophies already count as reaching the second stop. Below the first stop,
    // the sign is placed as if that stop had been reached.
    const auto next = std::ranges::upper_bound(stops_, trophies, {}, &Stop::trophies);
    return (next == stops_.begin() ? stops_.front().height : (next - 1)->height) + kStep / 2;
}

// ---- Scrolling ----

void TrophyRoadView::ScrollTo(float height) {
    const float room = TrophyScrollList->Viewport()->Size().y, whole = ListRoot->Size().y;
    // A road that fits on the screen can't scroll, and the division below needs a difference above
    // zero.
    if (whole <= room) return;
    // For a road of 5000 in a view of 1000, height 2450 gives (2450 - 450) / 4000 = 0.5. Targets
    // near either end are clamped, so they end up off the usual line.
    const float from = TrophyScrollList->NormalizedPosition().y,
                to = engine::Clamp01((height - room * kLookedAt) / (whole - room));
    // Momentum from the player's last swipe would otherwise work against the tween.
    TrophyScrollList->StopMovement();
    engine::Motion::Tween(this, "scroll", {0.5f, engine::Ease::InOut}, [this, from, to](float way) {
        TrophyScrollList->SetNormalizedPosition({0, engine::Lerp(from, to, way)});
        OnScrollTrophyRoad();
    });
}

void TrophyRoadView::ScrollToPlayerProgress(int trophies) {
    ScrollTo(HeightOf(trophies));
}

void TrophyRoadView::ScrollToLeaguePosition(unsigned leaguePID) {
    const auto bracket = std::ranges::find(LeagueBrackets, leaguePID, [](const auto& sign) { return sign->LeaguePID; });
    // The sign's own position is the target here, not the spot half a step above a stop that
    // HeightOf returns.
    if (bracket != LeagueBrackets.end()) ScrollTo((*bracket)->GetRectTransform()->AnchoredPosition().y);
}

void TrophyRoadView::OnScrollTrophyRoad() {
    const float position = engine::Clamp01(TrophyScrollList->NormalizedPosition().y);
    // In the sky above the last league, the position stays at that league's end, so its plate
    // doesn't vanish if its range reaches that far.
    for (const auto& panel : _trophyRoadPanels) panel->ShowScroll(std::min(position, kLastLeague));
    const float room = TrophyScrollList->Viewport()->Size().y;
    // The height at the lower edge of the view. At position 0.5, with a road of 5000 and a view of
    // 1000, it is 2000, and objects between 1740 and 3260 are shown.
    const float low = position * std::max(ListRoot->Size().y - room, 0.0f);
    const auto is_in_sight = [&](const engine::RectTransform& thing) {
        const float height = thing.AnchoredPosition().y;
        return height > low - kInSight && height < low + room + kInSight;
    };
    for (const auto& bracket : LeagueBrackets) bracket->SetContentActive(is_in_sight(*bracket->GetRectTransform()));
    for (const auto& milestones : ArenaMilestonesList)
        for (const auto& gift : milestones->MilestoneRewards)
            gift->SetContentActive(is_in_sight(*gift->GetRectTransform()));
    for (const auto& thing : things_) thing->GetObject()->SetActive(is_in_sight(*thing));
}

void TrophyRoadView::OnClickBackButton() {
    ZXAudioManager::PlayOneShot(SoundEvent::BtnAlt);
    StateManager::ReplaceState(State::PvPArena());
}

// ---- Claiming gifts ----

engine::Routine TrophyRoadView::Handle(MPvPClaimMilestone::SMsg reply) {
    // Comes before the check, so that a refused claim ends the waiting too.
    ServerWait::Hide();
    if (!reply.Success) co_return;
    // The record changes as well as the sign below, so the stored status agrees with what the
    // screen shows.
    if (auto* gift = TrophyRoadRewardStatus::Find(*OwnProfile().RewardStatus, reply.MilestonePID))
        gift->Status = "Complete";
    engine::Ref<engine::Object> from;
    for (const auto& milestones : ArenaMilestonesList)
        for (const auto& gift : milestones->MilestoneRewards) {
            if (gift->GetPID() != reply.MilestonePID) continue;
            gift->SetState(eMilestoneRewardState::Complete);
            from = gift->Rewards();
        }
    RewardReceiver::ApplyRewards(reply.Rewards);
    ZXAudioManager::PlayOneShot(SoundEvent::AchievementReward);
    ShopUserInterface::Instance()->ShowGains(reply.Rewards, from);
}

// ---- The screen ----

engine::Routine TrophyRoadSystem::LoadStateData() {
    // The member has the same name as its class, so the type needs its namespace here.
    TrophyRoadView = ScreenContent<game::TrophyRoadView>(State::TrophyRoad());
    if (TrophyRoadView) TrophyRoadView->Load();
    co_return;
}

engine::Routine TrophyRoadSystem::UnloadStateData() {
    TrophyRoadView = nullptr;
    co_return;
}

void TrophyRoadSystem::OnEnterState(State::TrophyRoad, State::Type) {
    if (TrophyRoadView) TrophyRoadView->EnterState();
}

void TrophyRoadSystem::OnExitState(State::TrophyRoad, State::Type) {
    if (TrophyRoadView) TrophyRoadView->ExitState();
    // Raised on every exit, with or without a view. The flag is set afterwards, so a listener that
    // runs during the call still sees its former value.
    PvPArenaSystem::Instance()->OnArenaButtonsTapped.Raise(TutorialCompletionType::ArenaRewardsTourComplete);
    OwnProfile().IsArenaTutorialComplete = true;
}

}  // namespace game
