#pragma once
// The pages of the choice: one for each battle of the chapter that the player has reached, in the order of the way.
// Only the page in sight and its neighbours are real; they move on with him, and the map follows behind the screen.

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
    // ---- Of the template ----
    engine::Ref<engine::RectTransform> SafeZone;
    engine::Ref<game::RaidPopup> RaidPopup;
    engine::Ref<SelfCenteringScrollRect> ScrollView;
    engine::Ref<engine::RectTransform> ContentContainer;
    engine::Ref<BattleSelectContent> ContentTemplate;
    engine::Ref<engine::Object> PlaceholderTemplate, BattleSelectPanelWaitingRoom;
    engine::Ref<engine::Object> Ground, Place;           // on which they lie, and the land of their battle on it
    engine::Ref<engine::Object> PrevButton, NextButton;  // they stay while the pages slide
    engine::Ref<ScrollIndexDotsController> Dots;
    engine::Ref<ConsumableSelectPopup> ItemChoice;  // of all pages
    int NumPanelsOnSide = 1;

    // ---- What it shows ----
    std::vector<engine::Ref<BattleSelectContent>> ReusablePanels;
    std::vector<const NodeDataTableEntry*> OrderedNodeList;  // a page each
    std::vector<engine::Ref<engine::Object>> PlaceholderList;
    int PreviousIndex = 0, CurrentIndex = 0;
    bool IsSideNode = false;

    void Initialise();
    void Cleanup();
    void Show(int targetPID) { Start(ShowInternal(targetPID)); }
    void ShowAgain(int page);  // as the StateManager knows it: a battle of one of the roads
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
    BattleSelectContent* PanelIn(const engine::Object* place) const;  // null: none
    void Put(BattleSelectContent& panel, int page);
    void Choose(int page);  // what is on it is what will be fought
    void ShowPlaceOf(const NodeDataTableEntry& node);
    void HandleIndexChanged(int index);
    void FitPages();

    EveryMidnight midnight_;
    engine::Vec2 page_size_;
    std::string place_;  // the asset that is shown
};

}  // namespace game
