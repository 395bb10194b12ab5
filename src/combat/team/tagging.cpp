// How members of a team take over from each other.

#include "board/system/drop_collection_system.h"
#include "combat/hud/battle_controls.h"
#include "combat/hud/combat_tag_tab.h"
#include "combat/system/combat_system_base.h"
#include "combat/system/tag_team_combat_flow.h"
#include "combat/team/tag_team.h"
#include "content/util/extension_methods.h"
#include "engine/scene/reference.h"
#include "engine/scene/template.h"

namespace game {

namespace {

// A missing tab counts as being at rest, so that the loops that wait for tabs end when one is
// destroyed.
bool IsMoving(const engine::Ref<CombatTagTab>& tab) {
    return tab && tab->AnimState != TagTabState::Idle;
}

}  // namespace

// ---- Tabs ----

void TagTeam::AssignTagTabToCombatant(CombatTagTab* tagTabBottom, CombatantBase* combatant) {
    if (!tagTabBottom || !combatant) return;
    // Tab and creature refer to each other, and both links are set here. The elemental mark needs
    // the opponent, so the opponent must be known before a tab is assigned, or the mark is left as
    // it was.
    tagTabBottom->SetCombatant(combatant);
    combatant->SetCombatantTagTab(tagTabBottom);
    if (combatant->Opponent)
        tagTabBottom->EnableElementalAdvantage(
            ExtensionMethods::IsWeakerElement(combatant->CombatantElement, combatant->Opponent->CombatantElement));
}

void TagTeam::CreateTagTabs() {
    if (!TagTabBottomPrefab || !TagTabsBottomAnchor) return;
    const float width = UICanvasTransform ? UICanvasTransform->Size().x : 0;
    // At least two places are reckoned with, so the only tab in a team of two doesn't grow to fill
    // the whole half of the screen.
    const int places = std::max(int(Combatants.size()) - 1, 2);
    // The tabs share half of the canvas. With a width of 1200, four members and a spacing of 10,
    // there are three places of 200, which leaves 180 for each tab.
    const float tab_width = width * 0.5f / float(places) - 2 * TagTabBottomSpacing;
    const std::string side(engine::EnumName(Orientation));
    int number = 0;
    for (const engine::Ref<CombatantBase>& member : Combatants) {
        if (!member || member == CurrentCombatant) continue;
        CombatTagTab* tab = engine::Copy(TagTabBottomPrefab, TagTabsBottomAnchor.Get());
        tab->GetObject()->SetName(side + "Tab" + std::to_string(number));
        if (tab->Button) tab->Button->GetObject()->SetName(side + "TabButton" + std::to_string(number));
        if (auto* rect = engine::RectTransform::Of(tab->GetObject())) {
            // Tabs are only made smaller, never larger: one that is 240 wide gets a scale of 0.75
            // to fit into 180. The lower limit of 1 prevents a division by zero.
            const float scale = std::clamp(tab_width / std::max(rect->Size().x, 1.0f), 0.0f, 1.0f);
            tab->GetObject()->SetLocalScale({scale, scale, 1});
            // Counts the tabs made so far, not the place in the team, so the creature on the field
            // leaves no gap. With the numbers above, the second tab is moved by 190, and the right
            // team builds its row in the opposite direction.
            const float way = (tab_width + TagTabBottomSpacing) * float(number);
            const bool to_right = Orientation == CombatOrientation::Left;
            rect->SetAnchoredPosition(rect->AnchoredPosition() + engine::Vec2{to_right ? way : -way, 0});
        }
        AssignTagTabToCombatant(tab, member);
        tab->Disable();  // until tagging is enabled
        ++number;
    }
}

// ---- The other team ----

void TagTeam::MarkAdvantages() {
    TagTeamCombatFlow::MarkAdvantages(this, OpposingTeam());
}

void TagTeam::SetOpposingTeam(TeamBase* team) {
    TeamBase::SetOpposingTeam(team);
    // With null the link between the teams is cleared, but the creature on the field keeps its
    // opponent.
    if (!team) return;
    if (CurrentCombatant) CurrentCombatant->SetOpponent(team->CurrentCombatant);
    MarkAdvantages();
}

void TagTeam::OpposingTeamTagOccured(TagTeam*, const TeamTagEventArgs& e) {
    if (!e.TaggingTeam || !CurrentCombatant) return;
    // Takes the creature that is now on the field, not the one that was asked for, because the
    // event is also raised after a switch that was refused.
    CurrentCombatant->SetOpponent(e.TaggingTeam->CurrentCombatant);
    MarkAdvantages();
}

// ---- Switching ----

void TagTeam::TagMember(int combatantIndex, bool friendlingTag) {
    if (combatantIndex >= 0 && combatantIndex < int(Combatants.size()))
        TagMember(Combatants[size_t(combatantIndex)], friendlingTag);
}

void TagTeam::TagMember(CombatantBase* combatant, bool friendlingTag) {
    Start(TagTeamMember(combatant, friendlingTag));
}

engine::Routine TagTeam::TagTeamMember(CombatantBase* combatant, bool friendlingTag) {
    if (TagInProgress || switching_) co_return;  // EnableTagging resets the first flag even during a switch
    TagInProgress = true;
    // Held as a reference that can be checked again, because the creature may be destroyed while
    // the switch is waiting.
    const engine::Ref<CombatantBase> next = combatant;
    const engine::Ref<BattleSpecials> special =
        CombatSystemBase::IsNull() ? nullptr : CombatSystemBase::Instance()->Specials.Get();
    if (special) special->SetButtonVisible(false);
    co_await SwitchTeamMemberCoroutine(next, friendlingTag);
    if (special) special->SetButtonVisible(true);
    // A fallen creature must remain replaceable, even if this switch was refused.
    if (CurrentCombatant && CurrentCombatant->IsKnockedOut()) TagInProgress = false;
    // Raised even if the switch was refused, so a listener must look at CurrentCombatant to learn
    // who is in front.
    TeamTaggedEvent.Raise(this, {this, next, friendlingTag});
}

engine::Routine TagTeam::SwitchTeamMemberCoroutine(CombatantBase* taggingInCombatant, bool friendlingTag) {
    const engine::Ref<CombatantBase> in = taggingInCombatant, out = CurrentCombatant;
    // A living creature that can't tag holds its place, but a fallen one may be replaced
    // regardless. Nothing has been changed yet at this point, so a refusal needs no cleanup.
    if (!in || !out || in == out || in->IsKnockedOut() || (!out->CanTag && !out->IsKnockedOut())) co_return;
    switching_ = true;
    coming_ = in;
    IGameController* input =
        CollectionSystemBase::IsNull() ? nullptr : CollectionSystemBase::Instance()->InputController.Get();
    // Read before the input is turned off, since the end of the switch must know whether the
    // player was allowed to move.
    const bool was_open = input && input->IsEnabled();
    if (input) CollectionSystemBase::Instance()->DisableUserInteraction();
    while (out && out->IsGoingKO) co_await engine::NextFrame();
    if (!in || !out) {  // the battle was left
        switching_ = false;
        co_return;
    }

    const engine::Ref<CombatTagTab> bench = in->TagTab, front = PrimaryTagTab;
    // Both tabs slide out while the creature leaves. Their contents are exchanged only when all of
    // this is over, so the change isn't seen.
    SlideTab(bench, &CombatTagTab::TransitionOut);
    SlideTab(front, &CombatTagTab::TransitionOut);
    co_await out->ExitCombatCoroutine();
    while (bench && (IsMoving(bench) || IsMoving(front))) co_await engine::NextFrame();
    if (!in || !out) {  // the battle was left
        switching_ = false;
        co_return;
    }

    // The newcomer takes over the opponent before the other creature loses it further down. In
    // between, both tabs are assigned, and each needs its creature's opponent for the elemental
    // mark.
    in->SetOpponent(out->Opponent);
    AssignTagTabToCombatant(bench, out);
    // If there is no front tab, the next call does nothing, and the newcomer would keep pointing
    // to the tab that now belongs to the creature it replaced.
    in->TagTab = nullptr;
    AssignTagTabToCombatant(front, in);
    out->SetOpponent(nullptr);
    out->InBattle = false;
    SlideTab(bench, &CombatTagTab::TransitionIn);
    SlideTab(front, &CombatTagTab::TransitionIn);
    CurrentCombatant = in;
    // Set before the creature enters, so that damage and healing during its entrance are shown
    // over the field and not on a tab.
    in->InBattle = true;
    co_await in->EnterCombatCoroutine();
    while (bench && (IsMoving(bench) || IsMoving(front))) co_await engine::NextFrame();
    TagInProgress = switching_ = false;
    // Don't give the player an extra move: their input stays off if it was off before, as in the enemy's turn, or if
    // blocks are still falling.
    const DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
    // Without a board there are no falling blocks to wait for, so the move counts as awaited.
    const bool is_awaited = !board || board->IsMoveAwaited();
    if (was_open && is_awaited && !friendlingTag && !CollectionSystemBase::IsNull())
        CollectionSystemBase::Instance()->EnableUserInteraction();
}

void TagTeam::EnableTagging(bool playTransitionInAnimation) {
    // This flag may be cleared while a switch is running, but switching_ still keeps a second one
    // from starting.
    TagInProgress = false;
    TaggingEnabled = true;
    if (!playTransitionInAnimation) return;
    for (const engine::Ref<CombatantBase>& member : Combatants)
        if (member) SlideTab(member->TagTab, &CombatTagTab::TransitionIn);
}

void TagTeam::DisableTagging() {
    // New tabs go out, but the tab of the creature on the field stays visible. A switch that is
    // already running isn't stopped.
    TaggingEnabled = false;
    for (const engine::Ref<CombatantBase>& member : Combatants)
        if (member && member != CurrentCombatant) SlideTab(member->TagTab, &CombatTagTab::TransitionOut);
}

}  // namespace game
