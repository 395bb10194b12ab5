/*
 * Fills the trophy road's signs from league data and the player's profile. The view gives a
 * TrophyRoadPanel its league with SetLeague, and this has to come first: Show, ShowScroll and the
 * taps work with the league or the slider range that it stores. Show then fills in the player's
 * trophies, and ShowScroll moves the plate's handle while the road scrolls. Taps on a league look
 * for the TrophyRoadView among the parents and let it do the scrolling.
 */
#include "arena/trophy_road_panels.h"

#include <algorithm>

#include "arena/own_profile.h"
#include "arena/pvp_arena_system.h"
#include "arena/trophy_road_view.h"
#include "content/catalogue/arena.h"
#include "content/localisation/localise.h"
#include "content/util/time_text.h"
#include "core/optional_parts.h"
#include "data/rules/arena_rules.h"
#include "engine/draw/markup.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(LeagueBracketPanel)
REGISTER(TrophyRoadPanel)
REGISTER(PlayerProgressionPanel)

namespace {

constexpr engine::Color kFarAway{0.72f, 0.74f, 0.88f};  // tint of leagues that the player hasn't reached

engine::Sprite OwnAvatarIcon() {
    return PvPArenaSystem::Instance()->GetAvatarIconSprite(std::string(engine::EnumName(OwnProfile().GetAvatar())));
}

}  // namespace

// ---- The beginning of a league ----

void LeagueBracketPanel::ShowLeague(const ContentLeagueData& league) {
    // The view finds a sign by this id when it lays out the road, lights the signs and scrolls to
    // a league.
    LeaguePID = league.PID;
    SetWords(LeagueName, Localise(league.LeagueName));
    SetWords(Trophies, UtilityMethods::LocaliseNumberSeperators(league.MinTrophies));
    SetPicture(LeagueImage, PvPArenaSystem::Instance()->GetArenaSprite(league.LeagueName));
}

void LeagueBracketPanel::SetReached(bool reached) {
    SetShown(Light, reached);
    if (LeagueImage) LeagueImage->SetColor(reached ? engine::Color() : kFarAway);
}

// ---- The row of leagues ----

void TrophyRoadPanel::SetLeague(const ContentLeagueData& league) {
    // Only the address is kept, so the league data must outlive the panel.
    _leagueData = &league;
    LeagueProgressSlider->SetValue(0);
    SetShown(LeagueProgressHandler, false);
    // The league's share of the whole scroll way. ShowScroll compares the scroll position with
    // these two limits.
    GlobalScrobleSlider->SetRange(league.MinSliderValue, league.MaxSliderValue);
    SetShown(GlobalScrobleSliderHandler, false);
    SetShown(Plate, false);
    const bool has_end = league.GetLeagueCategory() != LeagueCategory::Champion;
    SetShown(LeagueProgressObject, has_end);
    SetShown(GlobalLeagueProgressObject, has_end);
}

void TrophyRoadPanel::Show() {
    const int trophies = OwnProfile().Trophies, min = _leagueData->MinTrophies, max = _leagueData->MaxTrophies;
    // The largest int means that the league has no upper limit: its text is then the minimum with
    // a "+" instead of a range.
    const bool has_end = max != std::numeric_limits<int>::max();
    const bool is_here = UtilityMethods::GetLeagueAt(trophies) == _leagueData;
    SetWords(LeagueName, Localise(_leagueData->LeagueName));
    SetWords(LeagueTrophies, UtilityMethods::LocaliseNumberSeperators(min) +
                                 (has_end ? " – " + UtilityMethods::LocaliseNumberSeperators(max) : "+"));
    SetPicture(LeagueIcon, PvPArenaSystem::Instance()->GetArenaSprite(_leagueData->LeagueName));
    if (LeagueIcon) LeagueIcon->SetColor(trophies >= min ? engine::Color() : kFarAway);
    SetPicture(AvatarIcon, OwnAvatarIcon());
    SetWords(CurrentTrophiesCount, UtilityMethods::LocaliseNumberSeperators(trophies));
    SetShown(LeagueProgressSlider, has_end);
    SetShown(LeagueProgressHandler, is_here);
    // With a league from 1000 to 1500, 1200 trophies give 200 / 500 = 0.4. Players below or above
    // the league get 0 or 1, and the divisor is at least 1 even if both limits are equal.
    LeagueProgressSlider->SetValue(engine::Clamp01(float(trophies - min) / float(std::max(max - min, 1))));
    // The highest league was created first, but the row begins with the lowest one, on the left.
    const auto& row = GetObject()->Parent()->Children();
    // Of five leagues, each is 0.2 wide: the first child begins at 0.8 and the last one at 0. All
    // panels must exist by now, because the number of children sets the width.
    const float width = 1 / float(row.size()), left = float(int(row.size()) - 1 - GetObject()->SiblingIndex()) * width;
    Place->SetAnchors({left, Place->AnchorMin().y}, {left + width, Place->AnchorMax().y});
}

void TrophyRoadPanel::ShowScroll(float position) {
    const bool is_here = GlobalScrobleSlider->Min() <= position && position <= GlobalScrobleSlider->Max();
    SetShown(GlobalScrobleSliderHandler, is_here);
    SetShown(Plate, is_here);
    if (is_here) GlobalScrobleSlider->SetValue(position);
}

void TrophyRoadPanel::OnClickLeagueProgressionButton() {
    ZXAudioManager::PlayOneShot(SoundEvent::BtnAlt);
    if (auto* road = GetObject()->GetInParents<TrophyRoadView>()) road->ScrollToPlayerProgress(OwnProfile().Trophies);
}

void TrophyRoadPanel::OnClickLeagueIcon() {
    ZXAudioManager::PlayOneShot(SoundEvent::BtnAlt);
    if (auto* road = GetObject()->GetInParents<TrophyRoadView>()) road->ScrollToLeaguePosition(_leagueData->PID);
}

// ---- The player ----

void PlayerProgressionPanel::ShowPlayerProgression() {
    const UserPvPData& player = OwnProfile();
    SetPicture(Avatar, OwnAvatarIcon());
    SetWords(Trophies, UtilityMethods::LocaliseNumberSeperators(player.Trophies));
    SetWords(Name, engine::Verbatim(*player.Name));
    const engine::Sprite region = PvPArenaSystem::Instance()->GetRegionSprite(player.Region);
    SetPicture(Region, region);
    // Without a sprite for the region, the image is hidden.
    SetShown(Region, bool(region));
}

void PlayerProgressionPanel::ShowAnimation() {
    ProgressionAnimator->Play("milestone_panel_expand");
}

void PlayerProgressionPanel::HideAnimation() {
    ProgressionAnimator->Play("milestone_panel_collapse");
}

void PlayerProgressionPanel::OnClickAvatar() {
    // The animator's state is the only record of whether the plate is open. In any state but the
    // expanding one, a tap opens it.
    if (ProgressionAnimator->IsIn("milestone_panel_expand"))
        HideAnimation();
    else
        ShowAnimation();
}

}  // namespace game
