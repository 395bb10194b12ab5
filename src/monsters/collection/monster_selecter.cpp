/*
 * Runs the pop-over with buttons that opens at a creature, either a tile in a grid or a member of
 * a team. Both ways in follow the same steps: bind the buttons to the creature, let Offer show
 * those that fit, then let Place put the panel beside it. Offer has to come before Place, because
 * the visible buttons decide the panel's size. Which buttons fit depends on the current state, the
 * team and, for drafts, the source of the tile.
 */
#include "monsters/collection/monster_selecter.h"

#include <algorithm>

#include "content/catalogue/monsters.h"
#include "content/localisation/localise.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "core/optional_parts.h"
#include "data/rules/feature_controller.h"
#include "engine/ui/layout.h"
#include "monsters/upgrade/upgrade_system.h"
#include "navigation/busy.h"
#include "navigation/state_manager.h"
#include "teams/team_panels.h"

namespace game {

using engine::Vec2;
using DataSource = MonsterCollectionItem::DataSource;

REGISTER(MonsterSelecter)

namespace {

template <class T>
void Bind(const engine::Ref<engine::Button>& button, T* to, void (T::*call)()) {
    if (!button) return;
    // The same buttons serve one creature after another; without this, a tap would also act on
    // those selected earlier.
    button->Clicked.RemoveAll();
    button->Clicked.Add(to, [to, call] { (to->*call)(); });
}

}  // namespace

void MonsterSelecter::ShowSelecter(bool show) {
    SetShown(Root, show);
    // The highlight is removed while item_ still points to the tile; after that the tile is
    // forgotten.
    if (!show && item_) item_->Highlight(false);
    if (!show) item_ = nullptr;
}

void MonsterSelecter::PlayRevealAnim() {
    if (Animator) Animator->Trigger("Selected");
}

void MonsterSelecter::SetSelectedItem(MonsterCollectionItem* item) {
    // An empty tile changes nothing, so the buttons stay bound as they were.
    if (!item || !item->ItemData) return;
    Bind(UseButton, item, &MonsterCollectionItem::UseMonster);
    Bind(InfoButton, item, &MonsterCollectionItem::ShowMonsterInfo);
    Bind(EnhanceButton, item, &MonsterCollectionItem::Enhance);
    Bind(UpgradeButton, item, &MonsterCollectionItem::Upgrade);
    Bind(UnlockButton, item, &MonsterCollectionItem::Unlock);
    Offer(ChoicesFor(*item), *item->ItemData);
    Place(*item->GetObject());
    item_ = item;
    item->Highlight(true);
}

void MonsterSelecter::SelectTeamMember(TeamMemberPanel* panel) {
    if (!panel || !panel->MemberMonsterData) return;
    Bind(UseButton, panel, &TeamMemberPanel::UseMonster);
    Bind(InfoButton, panel, &TeamMemberPanel::ShowMonsterInfo);
    Bind(EnhanceButton, panel, &TeamMemberPanel::Enhance);
    Bind(UpgradeButton, panel, &TeamMemberPanel::Upgrade);
    // During a tutorial, enhancing and upgrading a member is offered only on the collection
    // screen.
    const bool growth = StateManager::IsState<State::MonsterCollection>() || !IsTutorialRunning();
    Offer({.swap = true, .growth = growth}, *panel->MemberMonsterData);
    Place(*panel->GetObject());
}

// ---- Which buttons are shown ----

MonsterSelecter::Choices MonsterSelecter::ChoicesFor(const MonsterCollectionItem& item) {
    const MonsterData& monster = *item.ItemData;
    const TeamData& teams = TeamSlots::Current();
    const bool is_in_team = TeamSlots::IsInTeam(monster.MUID);
    if (StateManager::IsState<State::MonsterCollection>()) {
        // From three members on, the team counts as full. A creature already in a team gets the
        // button, then labelled for swapping, only in that case; one outside gets it regardless.
        const bool is_full = teams.GetTeamMembers(teams.CurrentTeamIndex).size() > 2;
        return {.use = !is_in_team || is_full, .swap = is_in_team};
    }
    if (StateManager::IsState<State::TeamBuildingPvP>())
        return {.use = TeamSlots::MayJoin(monster.MUID) && (!is_in_team || !monster.BaseData->IsConsumable),
                .growth = !IsTutorialRunning()};
    if (StateManager::IsState<State::TeamBuildingSelect>()) return ChoicesForDraft(item);
    return {.growth = false};
}

// Drafts accept neither locked creatures nor the player's first one, whose id is 0.
MonsterSelecter::Choices MonsterSelecter::ChoicesForDraft(const MonsterCollectionItem& item) {
    const bool is_locked = item.ItemData->InitData->IsLocked, is_first = *item.ItemData->MUID == 0;
    const bool is_ready = item.Source == DataSource::DraftsReady,
               is_compatible = item.Source == DataSource::DraftsCompatible;
    // A compatible creature can be improved and given runes but not used. A locked one offers
    // unlocking in place of use, except for the first creature, which gets neither.
    return {.use = !is_compatible && !is_locked && !is_first,
            .growth = is_ready || is_compatible,
            .runes = is_compatible,
            .unlock = is_locked && !is_first};
}

void MonsterSelecter::Offer(const Choices& choices, const MonsterData& monster) {
    // At the highest grade a creature can still qualify through a boost, so the upgrade table is
    // asked only then.
    const bool can_upgrade = FeatureController::IsPlaceOpen(State::Upgrade()) &&
                             (!monster.IsAtMaxGrade() ||
                              MonsterUpgradeDataTable::Instance()->CanBeBoosted(*monster.InitData, monster.Rarity));
    SetShown(UseButton, choices.use);
    if (ContextText) ContextText->SetContent(Localise(choices.swap ? SwapLocalisedID : UseLocalisedID));
    SetShown(EnhanceButton, choices.growth && FeatureController::IsPlaceOpen(State::Enhance()));
    SetShown(UpgradeButton, choices.growth && can_upgrade);
    SetShown(UnlockButton, choices.unlock);

    const bool can_level = monster.CanLevelNow();
    SetShown(EnhanceNotification, can_level);
    // The hint about runes gives way to the one about levels, so the two never show together.
    SetShown(EnhanceRuneNotification, choices.runes && !can_level && monster.WantsRune());
    SetShown(UpgradeNotification, UpgradeSystem::Instance()->CanRiseNow(monster));
}

// Places the pop-over below the creature, or above it if there is no room below.
void MonsterSelecter::Place(const engine::Object& monster) {
    const auto* screen = engine::RectTransform::Of(GetObject()->Parent());
    const auto* tile = engine::RectTransform::Of(&monster);
    auto* panel = Root ? Root->Get<engine::RectTransform>() : nullptr;
    if (!screen || !tile || !panel) return;
    // Offer has just shown and hidden buttons, so the layout is brought up to date before the size
    // is read.
    engine::Layout::RebuildNow(panel);
    const engine::Rect area = tile->Area(), room = screen->Area();
    const Vec2 low = screen->LocalPoint(tile->ScreenPoint({area.x, area.y})),
               high = screen->LocalPoint(tile->ScreenPoint({area.x + area.width, area.Top()}));
    const Vec2 size = panel->Size();
    constexpr float kGap = 14, kNavigation = 190;
    // The panel goes below only if its lower edge stays more than 190 above the bottom of the
    // room. With the bottom at -640, a panel 160 high and a tile ending at -200, the edge lies at
    // -374, above -450, so it fits. A tile ending at -300 gives -474, and the panel goes above.
    const bool below = low.y - kGap - size.y > room.y + kNavigation;
    // This is how far the panel's middle may move from the centre: with a room of 720 and a panel
    // of 400 it is 146, so a tile at 250 gets its panel at 146. A panel too wide for the room
    // gives 0 and stays centred; a negative value would turn the bounds of std::clamp round, which
    // it doesn't allow.
    const float side = std::max((room.width - size.x) / 2 - kGap, 0.0f);
    GetObject()->SetLocalPosition({std::clamp((low.x + high.x) / 2, -side, side),
                                   below ? low.y - kGap - size.y / 2 : high.y + kGap + size.y / 2, 0});
}

}  // namespace game
