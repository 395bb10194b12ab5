#pragma once
// The pages of the battle selection: one for each battle that the player has reached on the main path of a chapter, or
// a single one for a battle on a side path. Only the visible page and its neighbours hold a panel with content. The
// panels move along when the player turns pages, and so does the map behind the screen.

#include "navigation/state_components.h"
#include "online/clock/every_midnight.h"
#include "ui/scroll/scroll_index_dots.h"
#include "ui/scroll/self_centering_scroll_rect.h"

namespace game {

class BattleSelectContent;
class ConsumableSelectPopup;
class RaidPopup;
struct NodeDataTableEntry;

class BattleSelectContentScroller final : public StateContentComponent<> {
public:
    // ---- Set by the template ----
    engine::Ref<engine::RectTransform> SafeZone;
    engine::Ref<game::RaidPopup> RaidPopup;
    engine::Ref<SelfCenteringScrollRect> ScrollView;
    engine::Ref<engine::RectTransform> ContentContainer;
    engine::Ref<BattleSelectContent> ContentTemplate;
    engine::Ref<engine::Object> PlaceholderTemplate, BattleSelectPanelWaitingRoom;
    engine::Ref<engine::Object> Ground, Place;           // the background of all pages, and the landscape on it
    engine::Ref<engine::Object> PrevButton, NextButton;  // don't scroll with the pages
    engine::Ref<ScrollIndexDotsController> Dots;
    engine::Ref<ConsumableSelectPopup> ItemChoice;  // shared by all pages
    int NumPanelsOnSide = 1;

    // ---- What it shows ----
    std::vector<engine::Ref<BattleSelectContent>> ReusablePanels;
    std::vector<const NodeDataTableEntry*> OrderedNodeList;  // one for each page
    std::vector<engine::Ref<engine::Object>> PlaceholderList;
    int PreviousIndex = 0, CurrentIndex = 0;
    bool IsSideNode = false;

    void Initialise();
    void Cleanup();
    void Show(int targetPID) { Start(ShowInternal(targetPID)); }
    void ShowAgain(int page);  // page: from StateManager::Page(); stands for a map node and a difficulty
    engine::Routine ShowInternal(int targetPID);
    void Hide();
    void Refresh();

    int GetPanelIndex(int targetPID) const;  // -1: there is no such page
    bool IsIndexOutOfBounds(int index) const { return index < 0 || index >= int(PlaceholderList.size()); }
    void UpdatePlaceholders(int targetPID);
    void UpdatePositionPanels(int newIndex);
    void ScrollToPreviousBattle();
    void ScrollToNextBattle();

    void Update() override;

    DESCRIBE(BattleSelectContentScroller, base(engine::Component), base(StateCameras),
             fields(SafeZone, RaidPopup, ScrollView, ContentContainer, ContentTemplate, PlaceholderTemplate,
                    BattleSelectPanelWaitingRoom, Ground, Place, PrevButton, NextButton, Dots, ItemChoice,
                    NumPanelsOnSide),
             method(ScrollToPreviousBattle, ScrollToNextBattle))

private:
    BattleSelectContent* PanelIn(const engine::Object* place) const;  // null if `place` has no panel
    void Put(BattleSelectContent& panel, int page);
    void Choose(int page);  // selects the battle on this page
    void ShowPlaceOf(const NodeDataTableEntry& node);
    void HandleIndexChanged(int index);
    void FitPages();

    EveryMidnight midnight_;
    engine::Vec2 page_size_;
    std::string place_;  // the landscape that is shown
};

}  // namespace game
