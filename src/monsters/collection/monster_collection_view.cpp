/*
 * Drives the screen that shows the player's creatures in a grid, with its tabs, counters and
 * warnings. The shared state lives in MonsterCollectionSystem, reached through Screen(): the
 * classes here pass taps and token events on to it and bring the widgets in line with its State.
 * SelectedToken::Selected is the other shared state: while it is set, a creature is being carried,
 * so tabs refuse to change and scrolling leaves the selecter alone. Fading and scrolling to a tile
 * are routines that run over several frames.
 */
#include "monsters/collection/monster_collection_view.h"

#include <algorithm>

#include "content/config/global_config.h"
#include "content/global.h"
#include "content/localisation/localise.h"
#include "core/optional_parts.h"
#include "data/monsters/monster_data.h"
#include "data/records/user_data.h"
#include "data/rules/lookup.h"
#include "engine/anim/motion.h"
#include "engine/base/contains.h"
#include "engine/core/clock.h"
#include "monsters/collection/collection_guest.h"
#include "monsters/view/monster_collection_item.h"
#include "monsters/view/monster_dex.h"
#include "monsters/view/monster_tokens.h"
#include "navigation/state_manager.h"
#include "ui/zx_audio_manager.h"

namespace game {

using engine::Vec2;

REGISTER(MonsterCollectionGridPopulator)
REGISTER(ConveyorGridAutoScroller)
REGISTER(CollectionStateButton)
REGISTER(ComparisonButton)
REGISTER(MonsterCollectionCapacity)
REGISTER(MonsterCollectionView)

namespace {

MonsterCollectionSystem& Screen() {
    return *MonsterCollectionSystem::Instance();
}

}  // namespace

void MonsterCollectionGridPopulator::Populate(ConveyorListItem& item, int index) {
    // The grid hands over its general item type; an item that is no creature tile is left
    // untouched.
    auto* tile = dynamic_cast<MonsterCollectionItem*>(&item);
    if (!tile) return;
    tile->Source = Source;
    tile->Populate(index);
}

// ---- The view ----

void MonsterCollectionView::OnEnable() {
    TokenEventBroadcaster& events = *TokenEventBroadcaster::Instance();
    events.TokenGeneratedEvent.Add(this, &MonsterCollectionView::HandleTokenGenerated);
    events.TokenDepositedEvent.Add(this, &MonsterCollectionView::HandleTokenDeposited);
    if (ScrollView) ScrollView->Changed.Add(this, &MonsterCollectionView::HandleScrolled);
}

void MonsterCollectionView::OnDisable() {
    // This comes before the check of the broadcaster, whose early return would otherwise leave the
    // scroll listener attached.
    if (ScrollView) ScrollView->Changed.Remove(this, &MonsterCollectionView::HandleScrolled);
    // The broadcaster may already be gone when the view is disabled, so it is tested before
    // Instance() is used.
    if (TokenEventBroadcaster::IsNull()) return;
    TokenEventBroadcaster::Instance()->TokenGeneratedEvent.RemoveAll(this);
    TokenEventBroadcaster::Instance()->TokenDepositedEvent.RemoveAll(this);
}

// Hides the selecter, which would otherwise stay behind when its tile scrolls away.
void MonsterCollectionView::HandleScrolled(Vec2) {
    // Only a drag by the player counts, so scrolling done by code, as in BringIntoSight, keeps the
    // selecter open.
    if (ScrollView->IsDragging() && !SelectedToken::Selected) Screen().HideSelecters();
}

void MonsterCollectionView::HandleTokenGenerated(const TokenEventBroadcaster::TokenEventArgs& e) {
    Screen().HandleTokenGenerated(e.Slot);
}
void MonsterCollectionView::HandleTokenDeposited(const TokenEventBroadcaster::TokenEventArgs&) {
    Screen().HandleTokenDeposited();
}

void MonsterCollectionView::RefreshMonsterCount() {
    if (MonsterCount)
        MonsterCount->SetContent(StringUtil::BuildStringFormat("{0}/{1}", *UtilityMethods::User()->monster_count,
                                                               Global::GConfig->MonsterStorageLimit));
}

void MonsterCollectionView::RefreshMonsterDexCount(int totalMonsters) {
    if (MonsterDexCount)
        MonsterDexCount->SetContent(
            StringUtil::BuildStringFormat("{0}/{1}", Screen().GetOwnedMonsterDexCount(), totalMonsters));
}

void MonsterCollectionView::Open(std::initializer_list<const engine::Ref<engine::Object>*> anchors) {
    // Anchors are recognised by their address, not by the object they refer to, so callers must
    // pass pointers to this view's own fields; a pointer to a copy would match nothing.
    const auto is_wanted = [&](const engine::Ref<engine::Object>& anchor) {
        return engine::Contains(anchors, &anchor);
    };
    // Each of the seven anchors is set on every call, so nothing stays behind from the screen
    // before. Open({&TabsAnchor, &FilterBarAnchor}) shows these two and hides the other five. The
    // tabs also need DexContent, since without it there is no register to switch to.
    for (const engine::Ref<engine::Object>* anchor :
         {&TeamAnchor, &PvPAnchor, &DraftsAnchor, &FactionAnchor, &TabsAnchor, &FilterBarAnchor, &GachaBanner})
        SetShown(*anchor, is_wanted(*anchor) && (anchor != &TabsAnchor || DexContent));
    GetObject()->SetActive(true);
    Screen().ResetContentRect();
}

void MonsterCollectionView::Close() {
    SetShown(FullscreenBlocker, false);
    if (WildTokenSummonPopup) WildTokenSummonPopup->Close();
    // Fade starts nothing on an inactive object, so this has to come before the view is switched
    // off.
    Fade(0, true);
    GetObject()->SetActive(false);
}

void MonsterCollectionView::PlaceList() {
    const auto height = [](const engine::Ref<engine::Object>& anchor) {
        // A hidden or absent part takes no room and counts as 0. The result therefore depends on
        // which anchors are active, and the list has to be placed again after they change.
        const auto* rect = anchor && anchor->ActiveSelf() ? engine::RectTransform::Of(anchor.Get()) : nullptr;
        return rect ? rect->Size().y : 0;
    };
    auto* list = ScrollView ? ScrollView->GetRect() : nullptr;
    if (!list) return;
    // The four lower parts share one place, so the tallest visible one decides. With a filter bar
    // of 80 and a team part of 200, the list ends 200 above the bottom and 80 below the top.
    const float above = height(FilterBarAnchor),
                below = std::max({height(TeamAnchor), height(PvPAnchor), height(DraftsAnchor), height(FactionAnchor)});
    list->SetOffsets({0, below}, {0, -above});
}

void MonsterCollectionView::Turn() {
    const bool is_register = Screen().State == CollectionState::MonsterDex;
    // The register has a scroll view of its own; without DexContent the ordinary grid is animated
    // instead.
    const auto* list = is_register && DexContent ? DexContent->Get<engine::ScrollView>() : ScrollView.Get();
    engine::Motion::Arrive(list, {.from = {0, -40}, .seconds = 0.26f});
}

void MonsterCollectionView::SayWhenEmpty(const std::string& key) {
    if (SortResultsEmptyText) SortResultsEmptyText->SetContent(Localise(key));
}

void MonsterCollectionView::Back() {
    // One step is undone at a time: first a carried creature or whatever the blocker covers, then
    // the guest's own step. The screen is left only if there is no guest or its OnBack returns
    // false.
    if (SelectedToken::Selected || (FullscreenBlocker && FullscreenBlocker->ActiveSelf())) return BGPressed();
    ICollectionGuest* guest = Screen().Guest();
    if (!guest || !guest->OnBack()) StateManager::ChangeState<State::Previous>();
}

void MonsterCollectionView::BGPressed() {
    if (SelectedToken::Selected) return Screen().CancelMonsterToken();
    Screen().HideSelecters();
}

void MonsterCollectionView::TrayPressed() {
    if (!SelectedToken::Selected) Screen().HideSelecters();
}

void MonsterCollectionView::GoToGacha() {
    Screen().GoToGacha();
}

void MonsterCollectionView::Fade(float targetAlpha, bool instant) {
    // The running fade is stopped first, as two routines would otherwise write different alphas to
    // the same image. On an inactive view it is stopped without a successor.
    fade_.Stop();
    if (GetObject()->ActiveInHierarchy()) fade_ = Start(FadeLowerImage(targetAlpha, instant));
}

engine::Routine MonsterCollectionView::FadeLowerImage(float targetAlpha, bool instant) {
    if (!LowerFadeImage) co_return;
    const auto set = [this](float alpha) { LowerFadeImage->SetColor(LowerFadeImage->Color().WithAlpha(alpha)); };
    // The fade starts at the opposite end, not at the present alpha, so it is meant for targets 0
    // and 1. For target 1 and a LowerFadeTime of 0.5, alpha is 0.5 after a quarter of a second. An
    // image already at its target skips the loop, and the last call sets the exact value that the
    // loop stops short of.
    const float start = 1 - targetAlpha;
    if (!instant && std::abs(LowerFadeImage->Color().a - targetAlpha) > 1e-4f)
        for (float t = 0; t < 1; t += engine::Clock::Delta() / LowerFadeTime) {
            set(engine::Lerp(start, targetAlpha, t));
            co_await engine::NextFrame();
        }
    set(targetAlpha);
}

// Scrolls until the whole tile is visible, with a small margin.
engine::Routine MonsterCollectionView::BringIntoSight(engine::Ref<engine::Object> tile) {
    const auto* rect = engine::RectTransform::Of(tile.Get());
    auto* list = tile ? tile->GetInParents<engine::ScrollView>() : nullptr;  // of the collection or of its guest
    if (!rect || !list || !list->Content()) co_return;
    constexpr float kMargin = 20;
    const engine::RectTransform& window = *list->Viewport();
    // The lower and upper edges of the tile are taken to the screen and from there into the
    // viewport, so that they can be compared with its area. The tile is measured only here, before
    // the first wait.
    const Vec2 low = window.LocalPoint(rect->OnScreen() * Vec2{0, rect->Area().y}),
               high = window.LocalPoint(rect->OnScreen() * Vec2{0, rect->Area().y + rect->Area().height});
    const engine::Rect area = window.Area();
    // A positive distance moves the content up, a negative one down. With a window from -300 to
    // 300 and a tile from -350 to -250, the distance is -280 + 350 = 70, which leaves the tile 20
    // above the lower edge. If a tile sticks out at both ends, the second test wins and its top is
    // shown.
    float distance = 0;
    if (low.y < area.y + kMargin) distance = area.y + kMargin - low.y;
    if (high.y > area.y + area.height - kMargin) distance = area.y + area.height - kMargin - high.y;
    const engine::Ref<engine::RectTransform> content = list->Content();
    const Vec2 from = content->AnchoredPosition();
    // Momentum left over from a swipe would otherwise work against the positions set below.
    list->StopMovement();
    for (float t = 0; std::abs(distance) > 0.01f && t < 1; t += engine::Clock::Delta() / ContentAlignmentTime) {
        // Each position is worked out from the starting point, so rounding doesn't add up over the
        // frames.
        content->SetAnchoredPosition(from + Vec2{0, distance * t});
        co_await engine::NextFrame();
    }
    content->SetAnchoredPosition(from + Vec2{0, distance});
    // A caller that waits for this routine goes on no earlier than the frame after the final
    // position was set, even if nothing had to move.
    co_await engine::NextFrame();
}

// ---- Scrolling to new creatures ----

MonsterCollectionItem* ConveyorGridAutoScroller::FirstNew() const {
    if (!ConveyorGrid) return nullptr;
    for (const auto& cell : ConveyorGrid->ViewableListItems()) {
        auto* tile = dynamic_cast<MonsterCollectionItem*>(cell.Get());
        // Cells without data are passed over.
        if (tile && tile->ItemData && tile->ItemData->New) return tile;
    }
    return nullptr;
}

int ConveyorGridAutoScroller::GetChildIndex(const MonsterCollectionItem& item) const {
    const bool is_there = ConveyorGrid && item.GetObject()->Parent() == ConveyorGrid->GetObject();
    return is_there ? item.GetObject()->SiblingIndex() : -1;
}

void ConveyorGridAutoScroller::SnapToNewMonsterOwnedItem() {
    // Scrolling starts only if a new creature exists and none is among the loaded tiles. As the
    // flag is assigned either way, a call can also end a scroll that is running.
    autoScroll = Screen().IsNewMonsterOwned() && !FirstNew();
}

void ConveyorGridAutoScroller::Update() {
    if (!autoScroll || !ScrollView) return;
    constexpr float kEndTolerance = 0.02f;
    const Vec2 place = ScrollView->NormalizedPosition();
    // Each frame covers a share of the remaining way: at speed 1.3 and a frame of 0.1 seconds, y
    // goes from 1 to 0.87. The steps shrink towards the end, so kEndTolerance decides when the
    // bottom is reached. The clamp keeps a very long frame from overshooting 0.
    const float y = engine::Lerp(place.y, 0.0f, engine::Clamp01(autoScrollSpeed * engine::Clock::Delta()));
    ScrollView->SetNormalizedPosition({place.x, y});
    if (FirstNew() || y <= kEndTolerance) autoScroll = false;
}

// ---- Tabs ----

void CollectionStateButton::OnStart() {
    Screen().CollectionStateChangedEvent.Add(this, &CollectionStateButton::UpdateUI);
    // The event reports only later changes, so the first look has to be set here.
    UpdateUI();
}

void CollectionStateButton::UpdateUI() {
    const bool selected = Screen().State == State;
    if (BG) BG->SetSprite(selected ? SelectedSprite : UnselectedSprite);
    for (const auto& text : Texts)
        if (text) text->SetColor(selected ? SelectedFontColor : UnselectedFontColor);
    // The chosen tab can't be tapped again.
    if (Button) Button->SetInteractable(!selected);
}

void CollectionStateButton::SelectState() {
    if (SelectedToken::Selected) return;
    // The state has to change before Turn, which reads it to decide which list to animate.
    Screen().SetState(State, true);
    Screen().ScrollToTop();
    if (MonsterCollectionView* view = Screen().ContentComponent.Get()) {
        if (State == CollectionState::MonsterDex && view->DexContent) view->DexContent->SnapToFirstSummonable();
        view->Turn();
    }
    ZXAudioManager::PlayOneShot(SoundEvent::BtnTab);
}

void ComparisonButton::OnEnable() {
    // The animation starts with the Current tab expanded, whatever was chosen before the tabs were
    // hidden; SetCurrentType changes it afterwards.
    if (Animator) Animator->Play(Type == MonsterComparisonType::Current ? "TabExpand" : "TabDefault");
}

void ComparisonButton::SetCurrentType(MonsterComparisonType type) {
    const bool selected = type == Type;
    if (BG) BG->SetSprite(selected ? SelectedSprite : UnselectedSprite);
    if (Text) Text->SetColor(selected ? SelectedFontColor : UnselectedFontColor);
    if (Button) Button->SetInteractable(!selected);
    if (Animator) Animator->Play(selected ? "TabExpand" : "TabDefault");
}

void ComparisonButton::OnClick() {
    if (SelectedToken::Selected) Screen().UpdateComparison(Type);
    ZXAudioManager::PlayOneShot(SoundEvent::BtnTab);
}

// ---- The warning about missing room ----

void MonsterCollectionCapacity::Refresh() {
    // If a change to some other screen is already under way, the warning is left as it is.
    if (StateManager::NextState() != State::MonsterCollection() &&
        StateManager::NextState() != State::TeamBuildingPvP())
        return;
    // Reaching the limit is enough: with a limit of 100, the warning appears at 100 creatures and
    // not at 99.
    showLimitWarning = UtilityMethods::User()->monster_count >= Global::GConfig->MonsterStorageLimit;
    SetActive(true);
}

void MonsterCollectionCapacity::SetActive(bool active) {
    SetShown(LimitWarning, active && showLimitWarning);
}

}  // namespace game
