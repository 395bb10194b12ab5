/*
 * Moves creatures between the collection and the teams by drag and drop, and decides which may
 * join a team. A slot copies its template into a token with the creature's data; the token follows
 * the finger, or floats after Wait(), until Leave() flies it to a slot and destroys it. Meanwhile
 * the slot it came from fades its tile or hides its creature, which a failed deposit reverses. A
 * place that takes a token passes the creature's MUID to the team or to the screen's guest, then
 * raises an event.
 */
#include "teams/team_slots.h"

#include "core/input_gate.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_collection.h"
#include "data/records/user_data.h"
#include "data/records/user_pvp_data.h"
#include "data/rules/lookup.h"
#include "engine/anim/motion.h"
#include "engine/core/clock.h"
#include "engine/scene/template.h"
#include "engine/ui/image.h"
#include "monsters/collection/collection_guest.h"
#include "monsters/collection/monster_collection_system.h"
#include "monsters/tokens/slot_layout.h"
#include "navigation/state_manager.h"
#include "teams/stat_comparison.h"
#include "teams/team_panels.h"

namespace game {

using engine::Vec2;

REGISTER(MonsterToken)
REGISTER(TeamMemberToken)
REGISTER(TeamMemberSlot)
REGISTER(TeamMemberMonsterSlot)

namespace {

bool IsForArena() {
    return StateManager::IsState<State::TeamBuildingPvP>() || StateManager::IsState<State::PvPArena>();
}

}  // namespace

// Gives a reference to the live data. Don't keep it across a change of state, as the next call may
// mean the other set of teams.
TeamData& TeamSlots::Current() {
    if (IsForArena()) return DataLayer::Instance()->PvPData->PvPTeamData;
    return UtilityMethods::User()->UserTeamData;
}

int TeamSlots::CurrentIndex() {
    return Current().CurrentTeamIndex;
}

bool TeamSlots::IsInTeam(int muid) {
    const TeamData& teams = Current();
    // In the story every team counts. In the arena only the teams numbered below RoundsInFight()
    // are searched: with one round, a creature in team 1 counts as free.
    if (!IsForArena()) return teams.MonsterInAnyTeam(muid);
    for (int round = 0; round < DataLayer::Instance()->PvPData->RoundsInFight(); ++round)
        if (teams.MonsterInTeam(muid, round)) return true;
    return false;
}

bool TeamSlots::MayJoin(int muid, int team) {
    if (!MonsterCollection::Instance()->MonsterInCollection(muid)) return false;
    // A creature that is already in this team passes before the wider search, so it can change
    // places there. With two rounds in the arena and an owned creature 7 in team 0, MayJoin(7, 0)
    // is true and MayJoin(7, 1) is false; in the story both are true.
    return !IsForArena() || Current().MonsterInTeam(muid, team) || !IsInTeam(muid);
}

namespace {

constexpr Vec2 kAboveFinger{0, 40};  // so that the finger doesn't hide the creature

}  // namespace

// ---- Tokens ----

void MonsterToken::SetupToken() {
    if (!MonsterItem || !TokenData) return;
    MonsterItem->PopulateFromMonsterData(TokenData->MonsterData);
    MonsterItem->SetItemState(MonsterCollectionItem::eItemState::Idle);
}

void MonsterToken::ShowStats(MonsterComparisonType type) {
    if (!StatComparison || !TokenData) return;
    StatComparison->GetObject()->SetActive(true);
    StatComparison->ShowStats(TokenData->MonsterData, nullptr, type);
}

// Keeps the distance from finger to creature, in the parent's coordinates, so that the creature
// doesn't jump when touched: at (100, 50) with the finger at (90, 45), the grip is (10, 5), and
// Follow() with the same finger gives (100, 50) again.
void MonsterToken::GrabbedBy(Vec2 screen_point) {
    const auto* parent = engine::RectTransform::Of(GetObject()->Parent());
    if (parent) grip_ = GetObject()->LocalPosition().XY() - parent->LocalPoint(screen_point);
}

void MonsterToken::Follow(Vec2 screen_point) {
    const auto* parent = engine::RectTransform::Of(GetObject()->Parent());
    if (!parent) return;
    finger_ = screen_point;
    const Vec2 before = GetObject()->LocalPosition().XY(), now = parent->LocalPoint(screen_point) + grip_;
    movement_ = movement_ + (now - before);
    GetObject()->SetLocalPosition({now.x, now.y, 0});
}

void MonsterToken::Wait() {
    floating_for_ = 0;
    engine::Motion::MoveInArc(this, {}, 90, {0.34f, engine::Ease::OutBack});
}

void MonsterToken::Update() {
    // The share to close in this frame is 0.15 at 60 frames a second. After a long frame, say 0.2
    // seconds, it would be 1.8 and overshoot the target, hence the limit of 1.
    const float seconds = engine::Clock::Delta(), part = engine::Clamp01(seconds * 9);
    movement_ = engine::Lerp(movement_, Vec2(), part);
    grip_ = engine::Lerp(grip_, kAboveFinger, part);
    engine::Pose pose{.angle = std::clamp(-movement_.x * 0.12f, -14.0f, 14.0f), .scale = {1.1f, 1.1f}};
    if (floating_for_ >= 0) {
        floating_for_ += seconds;
        pose.offset.y = 12 * std::sin(floating_for_ * 3.2f);
        pose.angle = 2.5f * std::sin(floating_for_ * 2.3f);
    }
    GetObject()->SetPose(this, pose);
}

// Flies to its new place, or back to where it came from if no place has taken it.
void MonsterToken::Leave(ITokenSlot* slot) {
    const ITokenSlot* goal = slot ? slot : OriginatingSlot();
    if (!goal || !goal->GetObject()->ActiveInHierarchy() || !GetObject()->ActiveInHierarchy())
        return GetObject()->Destroy();
    if (StatComparison) StatComparison->GetObject()->SetActive(false);
    // Update() has to stop before the pose is cleared, or it would set the tilt again. Stop() then
    // ends the arc that Wait() may have begun; it comes before the new motions because they belong
    // to the same token and would end too.
    SetEnabled(false);
    GetObject()->SetPose(this, {});
    engine::Motion::Stop(this);
    engine::Motion::Scale(this, goal->GetObject()->LocalScale().XY(), kFlightSeconds);
    engine::Motion::FlyTo(this, goal->GetObject(), 0, {kFlightSeconds, engine::Ease::Out});
    GetObject()->DestroyLater(kFlightSeconds);
}

bool TeamMemberToken::CheckDepositInternal(const ITokenSlot& slot) const {
    const auto* tile = dynamic_cast<const TeamMemberMonsterSlot*>(&slot);
    const MonsterCollectionItem* item = tile ? tile->OwningMonsterCollectionItem.Get() : nullptr;
    if (!item || !item->ItemData || !TokenData) return false;
    return TeamSlots::Current().MonsterIndexInTeam(item->ItemData->MUID, TeamSlots::CurrentIndex()) != TokenData->Index;
}

void TeamMemberToken::SetBGSprite() {
    // The cast turns a negative index into a huge number, so this one comparison rejects it as
    // well.
    if (BG && TokenData && size_t(TokenData->Index) < BGSprites.size())
        BG->SetSprite(BGSprites[size_t(TokenData->Index)]);
}

// ---- Slots ----

ITokenBase* MonsterSlot::GenerateTokenInternal(engine::Vec3 worldPosition, engine::Object* parent) {
    if (!TokenTemplate) return nullptr;
    ITokenBase* token = engine::CopyAt(TokenTemplate, worldPosition, parent);
    token->SetOriginatingSlot(this);
    if (auto* monster = dynamic_cast<MonsterToken*>(token)) {
        // The data must be in place before SetupToken(). Data of another type becomes null here,
        // and SetupToken() then does nothing.
        monster->TokenData = std::dynamic_pointer_cast<MonsterTokenData>(GenerateTokenData());
        monster->SetupToken();
    }
    return token;
}

// The tile is faint while its creature is being carried.
ITokenBase* TeamMemberMonsterSlot::GenerateTokenInternal(engine::Vec3 worldPosition, engine::Object* parent) {
    ITokenBase* token = MonsterSlot::GenerateTokenInternal(worldPosition, parent);
    // Only if a token was made: otherwise no deposit would follow to make the tile solid again.
    if (token && OwningMonsterCollectionItem) OwningMonsterCollectionItem->SetAway(true);
    return token;
}
void TeamMemberMonsterSlot::HandleFailedTokenDepositInternal(const TokenEventArgs&) {
    if (OwningMonsterCollectionItem) OwningMonsterCollectionItem->SetAway(false);
}
void TeamMemberMonsterSlot::HandleSuccessfulTokenDepositInternal(const TokenEventArgs&) {
    if (OwningMonsterCollectionItem) OwningMonsterCollectionItem->SetAway(false);
}

bool TeamMemberMonsterSlot::CanGive() const {
    return OwningMonsterCollectionItem && OwningMonsterCollectionItem->CanBeCarried();
}

std::shared_ptr<TokenData> TeamMemberMonsterSlot::GenerateTokenDataInternal() const {
    return std::make_shared<MonsterTokenData>(OwningMonsterCollectionItem ? OwningMonsterCollectionItem->ItemData
                                                                          : nullptr);
}

ITokenBase* TeamMemberSlot::GenerateTokenInternal(engine::Vec3 worldPosition, engine::Object* parent) {
    ITokenBase* token = MonsterSlot::GenerateTokenInternal(worldPosition, parent);
    if (token && OwningMemberPanel) OwningMemberPanel->ShowMonsterObject(false);
    return token;
}
void TeamMemberSlot::HandleFailedTokenDepositInternal(const TokenEventArgs&) {
    if (OwningMemberPanel) OwningMemberPanel->ShowMonsterObject(true);
}

bool TeamMemberSlot::CanGive() const {
    return Enabled && TeamMemberData && !SelectedToken::Selected && MonsterCollectionSystem::Instance()->HasTeam();
}

std::shared_ptr<TokenData> TeamMemberSlot::GenerateTokenDataInternal() const {
    return std::make_shared<MonsterTokenData>(TeamMemberData);
}

void TeamMemberSlot::InitialiseSlotInternal(const std::shared_ptr<TokenData>& data) {
    if (const auto monster = std::dynamic_pointer_cast<MonsterTokenData>(data)) TeamMemberData = monster->MonsterData;
}

void TeamMemberSlot::PopulateSlotInternal(ITokenBase& token) {
    const auto* monster = dynamic_cast<MonsterToken*>(&token);
    if (!monster || !monster->TokenData || !monster->TokenData->MonsterData || !OwningMemberPanel) return;
    // Asked only for a token that really brings a creature. If the input is refused, the slot is
    // marked as not populated, and neither the team nor TeamMemberData changes.
    if (!EventSystemSingleton::PermitInput(OwningMemberPanel->GetObject()->Name())) return SetIsPopulated(false);
    const int muid = monster->TokenData->MonsterData->MUID, place = OwningMemberPanel->TeamMemberIndex;
    MonsterCollectionSystem& screen = *MonsterCollectionSystem::Instance();
    // In these states the teams are edited directly, and Current() picks the story's or the
    // arena's. Otherwise the guest, if there is one, gets the creature.
    if (StateManager::IsState<State::MonsterCollection>() || StateManager::IsState<State::TeamBuildingPvP>())
        TeamSlots::Current().AddTeamMemberToCurrentTeam(muid, place, false);
    else if (ICollectionGuest* guest = screen.Guest())
        guest->SetMonster(muid, place);
    // Comes after the team has changed, so that listeners read the new line-up.
    screen.TeamMonsterDepositedEvent.Raise({place});
    TeamMemberData = monster->TokenData->MonsterData;
}

}  // namespace game
