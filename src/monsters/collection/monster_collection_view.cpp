#include "monsters/collection/monster_collection_view.h"

#include <algorithm>

#include "content/global.h"
#include "content/localisation/localise.h"
#include "core/state/state_manager.h"
#include "data/records/user_data.h"
#include "data/rules/filter_bits.h"
#include "data/rules/lookup.h"
#include "engine/core/clock.h"
#include "monsters/monster_data.h"
#include "monsters/monster_upgrade_data_table.h"
#include "monsters/view/monster_collection_item.h"
#include "monsters/view/monster_dex.h"
#include "monsters/view/monster_tokens.h"
#include "teams/team_panels.h"
#include "ui/feature_controller.h"
#include "ui/zx_audio_manager.h"

namespace game {

using engine::Vec2;

REGISTER(MonsterCollectionGridPopulator)
REGISTER(MonsterFilterBar)
REGISTER(MonsterSelecter)
REGISTER(CollectionStateButton)
REGISTER(ComparisonButton)
REGISTER(MonsterCollectionCapacity)
REGISTER(MonsterCollectionView)

namespace {

MonsterCollectionSystem& Screen() {
    return *MonsterCollectionSystem::Instance();
}
void Show(const engine::Ref<engine::Object>& object, bool shown) {
    if (object) object->SetActive(shown);
}
void Show(const engine::Ref<engine::Button>& button, bool shown) {
    if (button) button->GetObject()->SetActive(shown);
}

}  // namespace

void MonsterCollectionGridPopulator::Populate(ConveyorListItem& item, int index) {
    auto* tile = dynamic_cast<MonsterCollectionItem*>(&item);
    if (!tile) return;
    tile->Source = MonsterCollectionItem::DataSource::Collection;
    tile->Populate(index);
}

// ---- The whole ----

void MonsterCollectionView::OnEnable() {
    TokenEventBroadcaster& events = *TokenEventBroadcaster::Instance();
    events.TokenGeneratedEvent.Add(this, &MonsterCollectionView::HandleTokenGenerated);
    events.TokenDepositedEvent.Add(this, &MonsterCollectionView::HandleTokenDeposited);
}

void MonsterCollectionView::OnDisable() {
    if (TokenEventBroadcaster::IsNull()) return;
    TokenEventBroadcaster::Instance()->TokenGeneratedEvent.RemoveAll(this);
    TokenEventBroadcaster::Instance()->TokenDepositedEvent.RemoveAll(this);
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
    const auto is_wanted = [&](const engine::Ref<engine::Object>& anchor) {
        return std::ranges::find(anchors, &anchor) != anchors.end();
    };
    for (const engine::Ref<engine::Object>* anchor :
         {&TeamAnchor, &PvPAnchor, &DraftsAnchor, &FactionAnchor, &TabsAnchor, &FilterBarAnchor, &GachaBanner})
        Show(*anchor, is_wanted(*anchor) && (anchor != &TabsAnchor || DexContent));
    GetObject()->SetActive(true);
    Screen().ResetContentRect();
}

void MonsterCollectionView::Close() {
    Show(FullscreenBlocker, false);
    Fade(0, true);
    GetObject()->SetActive(false);
}

void MonsterCollectionView::PlaceList() {
    const auto height = [](const engine::Ref<engine::Object>& anchor) {
        const auto* rect = anchor && anchor->ActiveSelf() ? engine::RectTransform::Of(anchor.Get()) : nullptr;
        return rect ? rect->Size().y : 0;
    };
    auto* list = ScrollView ? ScrollView->GetRect() : nullptr;
    if (!list) return;
    const float above = height(FilterBarAnchor),
                below = std::max({height(TeamAnchor), height(PvPAnchor), height(DraftsAnchor), height(FactionAnchor)});
    list->SetAnchoredPosition({0, (below - above) / 2});
    list->SetSizeDelta({0, -above - below});
}

void MonsterCollectionView::SayWhenEmpty(const std::string& key) {
    if (SortResultsEmptyText) SortResultsEmptyText->SetContent(Localise(key));
}

void MonsterCollectionView::Back() {
    if (SelectedToken::Selected || (FullscreenBlocker && FullscreenBlocker->ActiveSelf())) return BGPressed();
    StateManager::ChangeState<State::Previous>();
}

void MonsterCollectionView::BGPressed() {
    if (SelectedToken::Selected) return Screen().CancelMonsterToken();
    Screen().HideSelecters();
}

void MonsterCollectionView::GoToGacha() {
    Screen().GoToGacha();
}

void MonsterCollectionView::Fade(float targetAlpha, bool instant) {
    fade_.Stop();
    if (GetObject()->ActiveInHierarchy()) fade_ = Start(FadeLowerImage(targetAlpha, instant));
}

engine::Routine MonsterCollectionView::FadeLowerImage(float targetAlpha, bool instant) {
    if (!LowerFadeImage) co_return;
    const auto set = [this](float alpha) { LowerFadeImage->SetColor(LowerFadeImage->Color().WithAlpha(alpha)); };
    const float start = 1 - targetAlpha;
    if (!instant && std::abs(LowerFadeImage->Color().a - targetAlpha) > 1e-4f)
        for (float t = 0; t < 1; t += engine::Clock::Delta() / LowerFadeTime) {
            set(engine::Lerp(start, targetAlpha, t));
            co_await engine::NextFrame();
        }
    set(targetAlpha);
}

// Scrolls until all of it is in the window, with some room below for what opens there.
engine::Routine MonsterCollectionView::BringIntoSight(engine::Ref<engine::Object> tile) {
    const auto* rect = engine::RectTransform::Of(tile.Get());
    if (!rect || !ScrollView || !ScrollView->Content()) co_return;
    constexpr float kRoom = 20;
    const engine::RectTransform& window = *ScrollView->Viewport();
    const Vec2 low = window.LocalPoint(rect->OnScreen() * Vec2{0, rect->Area().y}),
               high = window.LocalPoint(rect->OnScreen() * Vec2{0, rect->Area().y + rect->Area().height});
    const engine::Rect area = window.Area();
    float way = 0;
    if (low.y < area.y + kRoom) way = area.y + kRoom - low.y;
    if (high.y > area.y + area.height - kRoom) way = area.y + area.height - kRoom - high.y;
    const engine::Ref<engine::RectTransform> content = ScrollView->Content();
    const Vec2 from = content->AnchoredPosition();
    ScrollView->StopMovement();
    for (float t = 0; std::abs(way) > 0.01f && t < 1; t += engine::Clock::Delta() / ContentAlignmentTime) {
        content->SetAnchoredPosition(from + Vec2{0, way * t});
        co_await engine::NextFrame();
    }
    content->SetAnchoredPosition(from + Vec2{0, way});
    co_await engine::NextFrame();
}

// ---- Filters ----

void MonsterFilterBar::Initialise() {
    AllElementBits = AllCategoryBits = 0;
    for (int element = 0; element <= int(ElementType::Water); ++element)
        AllElementBits |= UtilityMethods::GetElementAsFilter(ElementType(element));
    for (int category = 0; category <= int(MonsterCategory::Spirit); ++category)
        AllCategoryBits |= UtilityMethods::GetCategoryAsFilter(MonsterCategory(category));
    for (const ElementToggle& toggle : ElementToggles) {
        if (!toggle.Toggle) continue;
        toggle.Toggle->Changed.RemoveAll();
        toggle.Toggle->Changed.Add(this, [this, element = toggle.Element](bool on) { ElementToggled(element, on); });
    }
    if (SortDropdown) {
        std::vector<engine::Dropdown::Option> options;
        for (const SortingLocData& option : SortOptionData)
            options.push_back({Localise(option.LocalizationKey),
                               option.SortOrder == SortingOrder::Ascending ? AscendingSprite : DescendingSprite});
        SortDropdown->SetOptions(options);
        SortDropdown->Changed.RemoveAll();
        SortDropdown->Changed.Add(this, &MonsterFilterBar::HandleSortChanged);
    }
    Refresh(0);
}

void MonsterFilterBar::ElementToggled(ElementType monsterElement, bool isOn) {
    if (!isOn) return;
    ExclusionFilterBits =
        monsterElement == ElementType::All ? 0 : AllElementBits & ~UtilityMethods::GetElementAsFilter(monsterElement);
    CurrentFilter = monsterElement;
    ZXAudioManager::PlayOneShot(SoundEvent::IconUp);
    ConfirmChanges();
}

void MonsterFilterBar::HandleSortChanged(int selection) {
    if (selection < 0 || size_t(selection) >= SortOptionData.size()) return;
    const SortingLocData& chosen = SortOptionData[size_t(selection)];
    if (chosen.SortType == CurrentSorting && chosen.SortOrder == CurrentSortingOrder) return;
    CurrentSorting = chosen.SortType;
    CurrentSortingOrder = chosen.SortOrder;
    ConfirmChanges();
}

void MonsterFilterBar::ConfirmChanges() {
    MonsterCollectionSystem& screen = Screen();
    screen.HideSelecters();
    ExclusionFilterBits |= screen.StateFilter;
    screen.UpdateSortingAndFilter(CurrentSorting, CurrentSortingOrder, ExclusionFilterBits, true);
    screen.ScrollToTop();
}

void MonsterFilterBar::Refresh(std::uint64_t exclusionFilterBits) {
    ExclusionFilterBits = exclusionFilterBits;
    CurrentFilter = ElementType::All;
    const ElementToggle* chosen = nullptr;
    const bool excludes = exclusionFilterBits & AllElementBits;
    for (const ElementToggle& toggle : ElementToggles)
        if (!chosen && (excludes ? bool(exclusionFilterBits & UtilityMethods::GetElementAsFilter(toggle.Element))
                                 : toggle.Element == ElementType::All))
            chosen = &toggle;
    if (chosen && chosen->Toggle) {
        chosen->Toggle->SetQuietly(true);
        CurrentFilter = chosen->Element;
    }
    CurrentSorting = Screen().CurrentSorting;
    CurrentSortingOrder = Screen().CurrentSortingOrder;
    const auto option = std::ranges::find_if(SortOptionData, [this](const SortingLocData& data) {
        return data.SortType == CurrentSorting && data.SortOrder == CurrentSortingOrder;
    });
    if (option == SortOptionData.end()) return;
    if (SortDropdown) SortDropdown->SetQuietly(int(option - SortOptionData.begin()));
    RefreshElementCount();
}

// Only where creatures are upgraded: how many could be.
void MonsterFilterBar::RefreshElementCount() {
    for (const ElementToggle& toggle : ElementToggles) {
        if (!toggle.CountText) continue;
        int count = 0;
        if (StateManager::IsState<State::Upgrade>())
            for (const auto& monster : Screen().FilteredList)
                count +=
                    monster->CanUpgrade && (toggle.Element == ElementType::All || toggle.Element == *monster->Element);
        toggle.CountText->GetObject()->SetActive(count > 0);
        toggle.CountText->SetContent(std::to_string(count));
    }
}

// ---- What can be done with a creature ----

void MonsterSelecter::ShowSelecter(bool show) {
    Show(Root, show);
    if (!show && Item) Item->Highlight(false);
    if (!show) Item = nullptr;
}

void MonsterSelecter::PlayRevealAnim() {
    if (Animator) Animator->Trigger("Selected");
}

// Below it, or above it where there is no room.
void MonsterSelecter::Place(const engine::Object& over) {
    const auto* screen = engine::RectTransform::Of(GetObject()->Parent());
    const auto* tile = engine::RectTransform::Of(&over);
    auto* panel = Root ? Root->Get<engine::RectTransform>() : nullptr;
    if (!screen || !tile || !panel) return;
    engine::Layout::RebuildNow(panel);
    const engine::Rect area = tile->Area(), room = screen->Area();
    const Vec2 low = screen->LocalPoint(tile->ScreenPoint({area.x, area.y})),
               high = screen->LocalPoint(tile->ScreenPoint({area.x + area.width, area.Top()}));
    const Vec2 size = panel->Size();
    constexpr float kGap = 14, kNavigation = 190;
    const bool below = low.y - kGap - size.y > room.y + kNavigation;
    const float side = std::max((room.width - size.x) / 2 - kGap, 0.0f);
    GetObject()->SetLocalPosition({std::clamp((low.x + high.x) / 2, -side, side),
                                   below ? low.y - kGap - size.y / 2 : high.y + kGap + size.y / 2, 0});
}

void MonsterSelecter::ShowGrowth(const MonsterData& monster, const engine::Mortal* owner, std::function<void()> enhance,
                                 std::function<void()> upgrade) {
    const StateManager& screens = *StateManager::Instance();
    const bool can_enhance = screens.GetRoot(State::Enhance());
    const bool can_upgrade = screens.GetRoot(State::Upgrade()) &&
                             FeatureController::IsFeatureUnlocked(Feature::Upgrade) &&
                             (!monster.IsAtMaxGrade() ||
                              MonsterUpgradeDataTable::Instance()->CanBeBoosted(*monster.InitData, monster.Rarity));
    Show(EnhanceButton, can_enhance);
    Show(UpgradeButton, can_upgrade);
    const bool can_level = monster.CanLevelUp();
    Show(EnhanceNotification, can_level);
    Show(EnhanceRuneNotification, !can_level && monster.HasOpenRuneSlot() && monster.Level > 1 &&
                                      FeatureController::IsFeatureUnlocked(Feature::Crafting));
    Show(UpgradeNotification, monster.CanUpgrade);
    const auto bind = [owner](const engine::Ref<engine::Button>& button, std::function<void()> call) {
        if (!button) return;
        button->Clicked.RemoveAll();
        button->Clicked.Add(owner, std::move(call));
    };
    bind(EnhanceButton, std::move(enhance));
    bind(UpgradeButton, std::move(upgrade));
}

void MonsterSelecter::SetSelectedItem(MonsterCollectionItem* item) {
    for (const auto& button : {EnhanceButton, UpgradeButton, UnlockButton}) Show(button, false);
    if (!item || !item->ItemData) return;
    const MonsterData& monster = *item->ItemData;
    const auto bind = [item](const engine::Ref<engine::Button>& button, void (MonsterCollectionItem::*call)()) {
        if (!button) return;
        button->Clicked.RemoveAll();
        button->Clicked.Add(item, [item, call] { (item->*call)(); });
    };
    bind(UseButton, &MonsterCollectionItem::UseMonster);
    bind(InfoButton, &MonsterCollectionItem::ShowMonsterInfo);
    bind(UnlockButton, &MonsterCollectionItem::Unlock);
    ShowGrowth(monster, item, [item] { item->Enhance(); }, [item] { item->Upgrade(); });

    std::string use = UseLocalisedID;
    bool can_use = true;
    const TeamData& teams = TeamSlots::Current();
    if (StateManager::IsState<State::MonsterCollection>() && teams.MonsterInAnyTeam(int(*monster.MUID))) {
        use = SwapLocalisedID;
        can_use = teams.GetTeamMembers(teams.CurrentTeamIndex).size() > 2;
    }
    Show(UseButton, can_use);
    if (ContextText) ContextText->SetContent(Localise(use));
    Item = item;
    item->Highlight(true);
    Place(*item->GetObject());
}

void MonsterSelecter::SelectTeamMember(TeamMemberPanel* panel) {
    Show(UnlockButton, false);
    if (!panel || !panel->MemberMonsterData) return;
    const auto bind = [panel](const engine::Ref<engine::Button>& button, void (TeamMemberPanel::*call)()) {
        if (!button) return;
        button->Clicked.RemoveAll();
        button->Clicked.Add(panel, [panel, call] { (panel->*call)(); });
    };
    Show(UseButton, true);
    bind(UseButton, &TeamMemberPanel::UseMonster);
    bind(InfoButton, &TeamMemberPanel::ShowMonsterInfo);
    ShowGrowth(*panel->MemberMonsterData, panel, [panel] { panel->Enhance(); }, [panel] { panel->Upgrade(); });
    if (ContextText) ContextText->SetContent(Localise(SwapLocalisedID));
    Place(*panel->GetObject());
}

// ---- Tabs ----

void CollectionStateButton::OnStart() {
    Screen().CollectionStateChangedEvent.Add(this, &CollectionStateButton::UpdateUI);
    UpdateUI();
}

void CollectionStateButton::UpdateUI() {
    const bool selected = Screen().State == State;
    if (BG) BG->SetSprite(selected ? SelectedSprite : UnselectedSprite);
    for (const auto& text : Texts)
        if (text) text->SetColor(selected ? SelectedFontColor : UnselectedFontColor);
    if (Button) Button->SetInteractable(!selected);
}

void CollectionStateButton::SelectState() {
    if (SelectedToken::Selected) return;
    Screen().SetState(State, true);
    Screen().ScrollToTop();
    ZXAudioManager::PlayOneShot(SoundEvent::BtnTab);
}

void ComparisonButton::OnEnable() {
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

// ---- Room ----

void MonsterCollectionCapacity::Refresh() {
    if (StateManager::NextState() != State::MonsterCollection() &&
        StateManager::NextState() != State::TeamBuildingPvP())
        return;
    showLimitWarning = UtilityMethods::User()->monster_count >= Global::GConfig->MonsterStorageLimit;
    SetActive(true);
}

void MonsterCollectionCapacity::SetActive(bool active) {
    Show(LimitWarning, active && showLimitWarning);
}

}  // namespace game
