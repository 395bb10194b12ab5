// The part of MonsterCollectionSystem that handles choosing a creature and carrying it into a team.

#include "core/input_gate.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_data.h"
#include "data/records/user_data.h"
#include "data/rules/feature_controller.h"
#include "frame/nav_bar_view.h"
#include "monsters/collection/collection_guest.h"
#include "monsters/collection/monster_collection_view.h"
#include "monsters/view/monster_collection_item.h"
#include "navigation/state_manager.h"
#include "teams/team_panels.h"
#include "ui/popups/tool_tip_manager.h"
#include "ui/zx_audio_manager.h"

namespace game {

namespace {

// Shows or hides the navigation bar, together with the back bar if the player can only go back from this screen.
void ShowBars(bool shown) {
    if (NavBarView::IsNull()) return;
    // Every state but MonsterCollection counts as having only a way back, and so does a collection
    // opened from BattleSelect. There, shown = true brings up both bars; elsewhere it brings up
    // the navigation bar alone. With false, both are hidden.
    const bool can_go_elsewhere =
        StateManager::IsState<State::MonsterCollection>() && StateManager::PreviousState() != State::BattleSelect();
    NavBarView::Instance()->ShowNavBar(shown);
    NavBarView::Instance()->ShowBackBar(shown && !can_go_elsewhere);
}

}  // namespace

void MonsterCollectionSystem::HideSelecters() {
    alignment_.Stop();  // otherwise this task could still open a selecter
    for (const auto& selecter : {Selecter, TeamMemberSelecter})
        if (selecter) selecter->ShowSelecter(false);
    // While a creature is carried, the blocker belongs to the carrying and is left for
    // HandleTokenDeposited to remove.
    if (ContentComponent && !SelectedToken::Selected) SetShown(ContentComponent->FullscreenBlocker, false);
}

void MonsterCollectionSystem::SelectMonster(MonsterCollectionItem* item) {
    MonsterCollectionView* view = ContentComponent.Get();
    if (!view || !item || !item->ItemData || SelectedToken::Selected) return;
    // Must come before the blocker is shown, because it hides the blocker again. It also stops the
    // task of an earlier choice that is still scrolling.
    HideSelecters();
    SetShown(view->FullscreenBlocker, true);
    ZXAudioManager::PlayOneShot(SoundEvent::CharacterChoose);
    struct Choice {
        // Takes references as parameters, which the coroutine keeps in its own frame across the
        // wait.
        static engine::Routine Open(engine::Ref<MonsterCollectionSystem> self,
                                    engine::Ref<MonsterCollectionItem> item) {
            co_await self->ContentComponent->BringIntoSight(item->GetObject());
            // During the scrolling the tile may have been destroyed or emptied, so it is tested
            // again.
            if (!self->Selecter || !item || !item->ItemData) co_return;
            self->Selecter->ShowSelecter(true);
            self->Selecter->SetSelectedItem(item.Get());
            self->Selecter->PlayRevealAnim();
            // Raised last, so listeners find the selecter already open and filled.
            self->MonsterSelectedEvent.Raise({*item->ItemData->MUID});
        }
    };
    alignment_ = view->Start(Choice::Open(this, item));
}

// Opens the selecter at once, without the scrolling that SelectMonster needs. Here too
// HideSelecters has to run before the blocker is shown.
void MonsterCollectionSystem::SelectTeamMember(TeamMemberPanel* panel) {
    if (!TeamMemberSelecter || !panel) return;
    HideSelecters();
    TeamMemberSelecter->ShowSelecter(true);
    TeamMemberSelecter->SelectTeamMember(panel);
    TeamMemberSelectedEvent.Raise({panel->TeamMemberIndex});
    if (ContentComponent) SetShown(ContentComponent->FullscreenBlocker, true);
    TeamMemberSelecter->PlayRevealAnim();
    ZXAudioManager::PlayOneShot(SoundEvent::CharacterChoose);
}

void MonsterCollectionSystem::UpdateSelectedOnMonsters() {
    if (!ContentComponent || !ContentComponent->ConveyorGrid) return;
    for (const auto& item : ContentComponent->ConveyorGrid->ViewableListItems()) {
        auto* tile = dynamic_cast<MonsterCollectionItem*>(item.Get());
        if (!tile || !tile->GetObject()->ActiveSelf()) continue;  // a spare tile beyond the end of the list
        tile->UpdateSelected();
        tile->UpdateLock();
    }
}

// Gives null when no team panel is loaded, so the caller has to check the result.
ITokenSlot* MonsterCollectionSystem::GetFreeTeamMemberSlot() const {
    return TeamsPanelComponent && TeamsPanelComponent->TeamPanel ? TeamsPanelComponent->TeamPanel->GetEmptySlot()
                                                                 : nullptr;
}

void MonsterCollectionSystem::OpenFor(State::Type screen, std::shared_ptr<MonsterData> monster) {
    if (!FeatureController::IsPlaceOpen(screen)) return;
    // Set before the change of state, so that the new screen can already find it on entry. If the
    // place is closed, the former Target remains.
    Target = std::move(monster);
    StateManager::ChangeState(screen);
    ZXAudioManager::PlayOneShot(SoundEvent::BtnAlt);
}

// ---- While a creature is carried ----

void MonsterCollectionSystem::HandleTokenGenerated(ITokenSlot* from) {
    auto* token = dynamic_cast<MonsterToken*>(SelectedToken::Selected.Get());
    MonsterCollectionView* view = ContentComponent.Get();
    if (!token || !view) return;
    if (view->TokenRoot) {
        // Keep::Local holds on to the local values, so the new parent would move the token on the
        // screen. Saving and restoring the world position leaves it where the player grabbed it.
        const engine::Vec3 place = token->GetObject()->Position();
        token->GetObject()->SetParent(view->TokenRoot.Get(), engine::Keep::Local);
        token->GetObject()->SetPosition(place);
    }
    HideSelecters();
    if (guest_) guest_->OnCarrying(true);
    if (StateManager::IsState<State::TeamBuildingSelect>()) return;  // drafts don't compare creatures
    SetShown(view->FullscreenBlocker, true);
    // The tabs start at Current, to match the comparison that the last line of this method shows.
    for (const auto& tab : view->ComparisonButtonComponents)
        if (tab) tab->SetCurrentType(MonsterComparisonType::Current);
    view->Fade(1);
    SetShown(view->ComparisonTabs, true);
    SetShown(view->TabsAnchor, false);
    SetShown(view->GachaBanner, false);
    SetShown(view->FilterBarAnchor, false);
    // The list must not scroll under the creature being dragged; HandleTokenDeposited frees it
    // again.
    if (view->ScrollView) view->ScrollView->SetVertical(false);
    ShowBars(false);
    UpdateComparison(MonsterComparisonType::Current);
}

// Undoes HandleTokenGenerated step by step. In a draft the bars and the fade were never changed,
// so they are left alone here.
void MonsterCollectionSystem::HandleTokenDeposited() {
    MonsterCollectionView* view = ContentComponent.Get();
    if (!view) return;
    EventSystemSingleton::AllowInput();
    if (guest_) guest_->OnCarrying(false);
    const bool is_draft = StateManager::IsState<State::TeamBuildingSelect>();
    if (!is_draft) ShowBars(true);
    SetShown(view->FullscreenBlocker, false);
    SetShown(view->ComparisonTabs, false);
    if (!is_draft) view->Fade(0);
    if (TeamsPanelComponent && TeamsPanelComponent->TeamPanel)
        for (const auto& place : TeamsPanelComponent->TeamPanel->TeamMemberPanels) {
            if (!place) continue;
            // The members' panels go back to their normal look, without the figures that
            // UpdateComparison put there.
            place->ShowEmptySlot(false);
            place->ShowMonsterObject(true);
            place->HideComparison();
        }
    if (view->ScrollView) view->ScrollView->SetVertical(true);
    if (is_draft) return;  // drafts have neither tabs nor filters
    SetShown(view->TabsAnchor, view->DexContent);
    // Only the list of owned creatures gets its filters and banner back; in other states they stay
    // hidden.
    if (State != CollectionState::OwnedMonsters) return;
    SetShown(view->FilterBarAnchor, true);
    SetShown(view->GachaBanner, StateManager::IsState<State::MonsterCollection>() && IsGachaOpen());
}

// Compares each team member with the carried creature. Does nothing unless a creature with data is
// being carried over the owned ones, so it can be called without checks.
void MonsterCollectionSystem::UpdateComparison(MonsterComparisonType comparisonType) {
    auto* token = dynamic_cast<MonsterToken*>(SelectedToken::Selected.Get());
    if (!token || !token->TokenData || !ContentComponent || State != CollectionState::OwnedMonsters) return;
    for (const auto& tab : ContentComponent->ComparisonButtonComponents)
        if (tab) tab->SetCurrentType(comparisonType);
    token->ShowStats(comparisonType);
    if (TeamsPanelComponent && TeamsPanelComponent->TeamPanel)
        for (const auto& place : TeamsPanelComponent->TeamPanel->TeamMemberPanels)
            if (place) place->ShowComparison(token->TokenData->MonsterData, comparisonType);
}

void MonsterCollectionSystem::CancelMonsterToken() {
    // Keeps its own reference, so the event below still names the token even if cancelling clears
    // the selection.
    const engine::Ref<ITokenBase> token = SelectedToken::Selected;
    if (!token) return;
    token->CancelToken();
    // The null slot says that no place has received the creature.
    TokenEventBroadcaster::Instance()->OnTokenDeposited({token.Get(), nullptr});
    // HandleTokenDeposited returns before allowing input when the screen isn't loaded, so it is
    // allowed here as well.
    EventSystemSingleton::AllowInput();
}

}  // namespace game
