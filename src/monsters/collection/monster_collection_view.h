#pragma once
// The view of the collection: the grid with the parts around it, the tabs, and the creature that is being carried.

#include "content/types/states.h"
#include "core/base/listeners.h"
#include "engine/anim/animator.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "monsters/collection/monster_collection_system.h"
#include "monsters/collection/monster_filter_bar.h"
#include "monsters/collection/monster_selecter.h"
#include "monsters/tokens/token.h"
#include "teams/team_slots.h"
#include "ui/scroll/conveyor_grid.h"

namespace game {

class MonsterDexContent;
class WildTokenSummonPopup;

// Scrolls the grid down to the first creature that the player hasn't looked at yet.
class ConveyorGridAutoScroller final : public engine::Component {
public:
    engine::Ref<game::ConveyorGrid> ConveyorGrid;
    engine::Ref<engine::ScrollView> ScrollView;
    float autoScrollSpeed = 1.3f;
    bool autoScroll = false;  // scrolling down right now

    void SnapToNewMonsterOwnedItem();
    int GetChildIndex(const MonsterCollectionItem& item) const;  // -1 if the tile isn't in this grid

    void Update() override;

    DESCRIBE(ConveyorGridAutoScroller, base(engine::Component), fields(ConveyorGrid, ScrollView, autoScrollSpeed))

private:
    MonsterCollectionItem* FirstNew() const;  // among the tiles on or near the screen; null if there is none
};

class MonsterCollectionGridPopulator final : public ConveyorGridPopulator {
public:
    MonsterCollectionItem::DataSource Source = MonsterCollectionItem::DataSource::Collection;
    void Populate(ConveyorListItem& item, int index) override;
    DESCRIBE(MonsterCollectionGridPopulator, base(ConveyorGridPopulator), fields(Source))
};

// The tab for the player's creatures, or the one for the register.
class CollectionStateButton final : public engine::Component {
public:
    engine::Sprite SelectedSprite, UnselectedSprite;
    engine::Color SelectedFontColor, UnselectedFontColor;
    CollectionState State = CollectionState::OwnedMonsters;
    engine::Ref<engine::Button> Button;
    engine::Ref<engine::Image> BG;
    std::vector<engine::Ref<engine::Text>> Texts;

    void UpdateUI();
    void SelectState();

    void OnStart() override;

    DESCRIBE(CollectionStateButton, base(engine::Component),
             fields(SelectedSprite, UnselectedSprite, SelectedFontColor, UnselectedFontColor, State, Button, BG, Texts),
             method(SelectState))
};

// While a creature is carried into a team, it is compared with the members. This tab chooses how: as both are now,
// at the same grade and level, or fully grown.
class ComparisonButton final : public engine::Component {
public:
    MonsterComparisonType Type = MonsterComparisonType::Current;
    engine::Ref<engine::Button> Button;
    engine::Ref<engine::Animator> Animator;
    engine::Sprite SelectedSprite, UnselectedSprite;
    engine::Color SelectedFontColor, UnselectedFontColor;
    engine::Ref<engine::Image> BG;
    engine::Ref<engine::Text> Text;

    void SetCurrentType(MonsterComparisonType type);
    void OnClick();

    void OnEnable() override;

    DESCRIBE(ComparisonButton, base(engine::Component),
             fields(Type, Button, SelectedSprite, UnselectedSprite, SelectedFontColor, UnselectedFontColor, BG, Text),
             optional(Animator), method(OnClick))
};

// Warns the player that there is no room for more creatures.
class MonsterCollectionCapacity final
    : public ListenerHandlerComponent<IStateHandler<State::MonsterCollection>, IStateHandler<State::TeamBuildingPvP>> {
public:
    engine::Ref<engine::Object> LimitWarning;
    bool showLimitWarning = false;

    void Refresh();
    void SetActive(bool active);

    int StateListenerPriority(State::MonsterCollection) const override { return 1; }
    int StateListenerPriority(State::TeamBuildingPvP) const override { return 1; }
    void OnEnterState(State::MonsterCollection, State::Type) override { Refresh(); }
    void OnEnterState(State::TeamBuildingPvP, State::Type) override { Refresh(); }
    void OnExitState(State::MonsterCollection, State::Type) override { SetActive(false); }
    void OnExitState(State::TeamBuildingPvP, State::Type) override { SetActive(false); }

    DESCRIBE(MonsterCollectionCapacity, base(engine::Component), fields(LimitWarning))
};

class MonsterCollectionView final : public engine::Component {
public:
    // The parts around the grid; each screen shows only some of them.
    engine::Ref<engine::Object> TeamAnchor, PvPAnchor, DraftsAnchor, FactionAnchor, TabsAnchor, FilterBarAnchor,
        GachaBanner;
    engine::Ref<engine::Object> Top;  // title and tabs
    engine::Ref<engine::Object> TokenRoot, ComparisonTabs, FullscreenBlocker, SortResultsEmpty;
    engine::Ref<game::ConveyorGrid> ConveyorGrid;
    engine::Ref<game::ConveyorGridAutoScroller> ConveyorGridAutoScroller;
    engine::Ref<engine::ScrollView> ScrollView;
    engine::Ref<MonsterDexContent> DexContent;
    engine::Ref<game::WildTokenSummonPopup> WildTokenSummonPopup;
    engine::Ref<MonsterSelecter> SelecterTemplate;
    engine::Ref<engine::Image> LowerFadeImage, CollectionViewBG;
    float LowerFadeTime = 0.5f, ContentAlignmentTime = 0.25f;
    engine::Ref<engine::Text> MonsterCount, MonsterDexCount, SortResultsEmptyText;
    engine::Color CollectionColor, DexColor;
    std::vector<engine::Ref<ComparisonButton>> ComparisonButtonComponents;
    engine::Ref<game::MonsterCollectionCapacity> MonsterCollectionCapacity;
    engine::Ref<game::MonsterFilterBar> MonsterFilterBar;

    void RefreshMonsterCount();
    void RefreshMonsterDexCount(int totalMonsters);
    void Open(std::initializer_list<const engine::Ref<engine::Object>*> anchors);  // hides the others
    void Close();
    void PlaceList();  // fits the list between the parts above and below it
    void Turn();       // animates the list when the player has changed the tab, the filter or the order
    void SayWhenEmpty(const std::string& key);
    void Back();         // closes what is open on the screen, or goes back
    void BGPressed();    // a tap on the background: puts the carried creature back, or closes the selecter
    void TrayPressed();  // a tap beside the places of the team: closes the selecter, but keeps a carried creature
    void GoToGacha();
    engine::Routine FadeLowerImage(float targetAlpha, bool instant);
    void Fade(float targetAlpha, bool instant = false);
    engine::Routine BringIntoSight(engine::Ref<engine::Object> tile);

    void OnEnable() override;
    void OnDisable() override;

    DESCRIBE(MonsterCollectionView, base(engine::Component),
             fields(TeamAnchor, PvPAnchor, DraftsAnchor, FactionAnchor, TabsAnchor, FilterBarAnchor, GachaBanner, Top,
                    TokenRoot, ComparisonTabs, FullscreenBlocker, SortResultsEmpty, ConveyorGrid,
                    ConveyorGridAutoScroller, ScrollView, DexContent, WildTokenSummonPopup, SelecterTemplate,
                    LowerFadeImage, CollectionViewBG, LowerFadeTime, ContentAlignmentTime, MonsterCount,
                    MonsterDexCount, SortResultsEmptyText, CollectionColor, DexColor, ComparisonButtonComponents,
                    MonsterCollectionCapacity, MonsterFilterBar),
             method(Back, BGPressed, TrayPressed, GoToGacha))

private:
    void HandleScrolled(engine::Vec2);
    void HandleTokenGenerated(const TokenEventBroadcaster::TokenEventArgs& e);
    void HandleTokenDeposited(const TokenEventBroadcaster::TokenEventArgs& e);
    engine::TaskHandle fade_;
};

}  // namespace game
