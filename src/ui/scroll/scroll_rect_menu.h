#pragma once
// Panels of the same width, side by side. A swipe or a button of the menu bar moves to another panel. After a drag, the
// menu moves to the nearest panel.

#include <functional>

#include "engine/ui/layout_groups.h"
#include "engine/ui/scroll_view.h"

namespace game {

class ScrollRectMenu final : public engine::ScrollView {
public:
    void Initialise();  // must be called when all panels exist

    void MoveToPanel(int panelIndex, bool isMoveImmediate);  // no-op while a move is running
    void MenuBarButtonClicked(int panelIndex) { MoveToPanel(panelIndex, false); }
    using OnPanelIndexChanged = std::function<void(int)>;  // gets the requested index, even if there is no such panel
    void RegisterPanelIndexDelegate(OnPanelIndexChanged newDelegate) { panelIndexDelegate = std::move(newDelegate); }
    int RefreshCurrentPanelId();  // returns the index of the nearest panel
    float GetScaleFactor() const;

    float HorizontalDragThreshold() const { return horizontalDragThreshold; }  // pixels; 0: drags start at once
    void SetHorizontalDragThreshold(float pixels) { horizontalDragThreshold = pixels; }
    float ContentOffset() const { return contentOffset; }  // shifts all panels
    void SetContentOffset(float units) { contentOffset = units; }

    void Awake() override;
    void OnDisable() override;
    void OnBeginDrag(const engine::PointerEventData& event) override;
    void OnDrag(const engine::PointerEventData& event) override;
    void OnEndDrag(const engine::PointerEventData& event) override;

    DESCRIBE(ScrollRectMenu, base(ScrollView),
             fields(layoutGroup, disableTouchScrolling, masterPanelWidth, PanelMoveTime, horizontalDragThreshold,
                    contentOffset),
             method(Initialise, MenuBarButtonClicked))

private:
    void HandleSwipe(engine::Vec2 way);
    engine::Routine Move(engine::Vec2 target);

    engine::Ref<engine::HorizontalLayoutGroup> layoutGroup;
    bool disableTouchScrolling = false;
    float masterPanelWidth = 1440, PanelMoveTime = 0.1f;  // units, seconds
    float horizontalDragThreshold = 0, contentOffset = 0;

    OnPanelIndexChanged panelIndexDelegate;
    float horizontalDragCounter = 0, scaledPanelWidth = 0, referencePosition = 0;
    bool isDragging = false, MovingToPanel = false;
    int numPanels = 0, currentIndex = 0;
    engine::Vec2 CurrentLimitPosition;  // the velocity of the current move
    engine::TaskHandle co;
};

}  // namespace game
