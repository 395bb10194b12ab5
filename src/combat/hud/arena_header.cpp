/*
 * Fills the header of an arena battle and handles reports of the opponent's name.
 * BattleArenaAvatar::Initialize copies the player's data from DataLayer and the opponent's from
 * PvPBattleData into two BattleArenaInfo components, then shows the header at round 1. Each
 * BattleArenaInfo keeps its own report state: a question that opens and closes, and a flag that
 * lets the name be reported once. PvPReportRaycast watches touches and closes that question when
 * one lands elsewhere.
 */
#include "combat/hud/arena_header.h"

#include <algorithm>

#include "arena/pvp_arena_system.h"
#include "battle/battle_sound.h"
#include "content/util/time_text.h"
#include "core/base/dispatcher.h"
#include "data/layer/data_layer.h"
#include "data/layer/pvp_battle_data.h"
#include "data/messages/player.h"
#include "data/records/user_pvp_data.h"
#include "engine/base/text.h"
#include "engine/draw/markup.h"
#include "engine/scene/reference.h"
#include "engine/ui/hit_test.h"
#include "engine/ui/input.h"
#include "engine/ui/pointer_events.h"
#include "online/orvane_accounts.h"

namespace game {

REGISTER(BattleRoundStatus)
REGISTER(BattleArenaInfo)
REGISTER(BattleArenaAvatar)
REGISTER(PvPReportRaycast)

// ---- One player ----

void BattleArenaInfo::SetName(const std::string& name) {
    // Kept apart from the label, whose text passes through Verbatim, so that a report sends the
    // name exactly as it was received.
    name_ = name;
    if (Name) Name->SetContent(engine::Verbatim(name));
}

void BattleArenaInfo::SetTrophies(int trophies) {
    if (Trophies) Trophies->SetContent(UtilityMethods::LocaliseNumberSeperators(trophies));
}

void BattleArenaInfo::SetRegion(const std::string& region) {
    if (!Region) return;
    Region->SetSprite(PvPArenaSystem::Instance()->GetRegionSprite(region));
    // Switches the image off if there is no sprite for the region, and on again once a later call
    // finds one.
    Region->SetEnabled(bool(Region->Sprite()));
}

void BattleArenaInfo::SetAvatar(const std::string& avatar) {
    if (AvatarIcon) AvatarIcon->SetSprite(PvPArenaSystem::Instance()->GetAvatarIconSprite(avatar));
}

void BattleArenaInfo::EnableRounds(bool active) {
    if (Rounds) Rounds->SetActive(active);
}

// Lights just the mark of this win: 2 lights index 1 and leaves index 0 alone. Call it for each
// win in turn. Counts outside the list are ignored.
void BattleArenaInfo::UpdateRoundUI(int winCount) {
    if (winCount >= 1 && winCount <= int(RoundStatus.size())) RoundStatus[size_t(winCount - 1)]->WinRound();
}

// ---- Reporting the name ----

namespace {

// Added to the report button after a report: from then on, a tap only plays the sound for invalid taps.
class ReportedAlready final : public engine::Component, public engine::IPressHandler {
public:
    // Set by ReportUser right after this component is added.
    engine::Ref<BattleArenaInfo> Info;
    void OnPress(const engine::PointerEventData&) override {}
    void OnRelease(const engine::PointerEventData&) override {
        if (Info) Info->PlayInvalidSound();
    }
    DESCRIBE(ReportedAlready, base(Component))
};

}  // namespace

void BattleArenaInfo::EnableReportButton() {
    isReportButtonEnable = !isReportButtonEnable;
    if (ReportButtonGroup) ReportButtonGroup->SetActive(isReportButtonEnable);
    PlayBattleSound(SoundEvent::IconUp);
}

// Sends at most one report for this component. The flag stays set, so further calls return at
// once, and PlayInvalidSound makes a sound from then on.
void BattleArenaInfo::ReportUser() {
    if (isEnemyNameReported) return;
    Dispatcher::Send(MReportProfaneName::CMsg{.UserID = OrvaneAccounts::UserID(), .ProfaneName = name_});
    isEnemyNameReported = true;
    PlayBattleSound(SoundEvent::BtnSelect);
    if (ReportButton) {
        ReportButton->SetInteractable(false);
        // The button no longer reacts itself, so this extra component receives the taps and
        // answers them with a sound.
        ReportButton->GetObject()->Add<ReportedAlready>()->Info = this;
    }
    DisableReportGroup();
}

void BattleArenaInfo::DisableReportGroup() {
    isReportButtonEnable = false;
    if (ReportButtonGroup) ReportButtonGroup->SetActive(false);
}

void BattleArenaInfo::PlayInvalidSound() {
    if (isEnemyNameReported) PlayBattleSound(SoundEvent::TapInvalid);
}

void PvPReportRaycast::Update() {
    // Reads the state of the object itself, not isReportButtonEnable.
    const bool open = OpponentInfo && OpponentInfo->ReportButtonGroup && OpponentInfo->ReportButtonGroup->ActiveSelf();
    if (!open || !engine::Input::IsPointerDown()) return;
    const bool on_it =
        std::ranges::any_of(engine::ElementsAt(engine::Input::PointerPosition()), [](const engine::Object* element) {
            // The elements are recognised by name. If these objects are renamed in the scene, a
            // touch on them closes the question too.
            return element->Name() == "ReportButton" || element->Name() == "PlayerReportButton";
        });
    if (!on_it) OpponentInfo->DisableReportGroup();
}

// ---- Both players ----

void BattleArenaAvatar::Initialize(bool showRounds) {
    ShowPlayerInfo();
    ShowOpponentInfo();
    // Either side may be absent from the scene; the Show methods above skip it in the same way.
    for (const auto& info : {PlayerInfo, OpponentInfo})
        if (info) info->EnableRounds(showRounds);
    if (Round) Round->SetActive(showRounds);
    SetRound(1);
    SetActive(true);
}

void BattleArenaAvatar::SetRound(int round) {
    if (RoundNumber) RoundNumber->SetContent(engine::ToText(round));
}

void BattleArenaAvatar::ShowPlayerInfo() {
    if (!PlayerInfo) return;
    const UserPvPData& player = *DataLayer::Instance()->PvPData;
    PlayerInfo->SetName(player.Name);
    PlayerInfo->SetTrophies(player.Trophies);
    PlayerInfo->SetRegion(player.Region);
    // The player's avatar is an enum value and needs its name as text, while the opponent's
    // already comes as a string.
    PlayerInfo->SetAvatar(std::string(engine::EnumName(player.GetAvatar())));
}

void BattleArenaAvatar::ShowOpponentInfo() {
    if (!OpponentInfo) return;
    const PvPBattleData& opponent = *PvPBattleData::Instance();
    OpponentInfo->SetName(opponent.PlayerName);
    OpponentInfo->SetTrophies(opponent.Trophies);
    OpponentInfo->SetRegion(opponent.PlayerRegion);
    OpponentInfo->SetAvatar(opponent.PlayerAvatar);
}

}  // namespace game
