#pragma once
// Lets the player choose one of several panels. The button that confirms the choice appears after the first tap.

#include <vector>

#include "engine/core/event.h"
#include "engine/scene/reference.h"

namespace game {

class SelectionPanel final : public engine::Component {
public:
    int Index = 0;  // position in SelectionPanelManager::SelectionPanels
    engine::Event<SelectionPanel*> SelectedEvent;

    bool Active() const { return is_active_; }
    void OnClick();  // called by the panel's button
    void Select(bool GainSelection);

private:
    // ActiveObject is shown while the panel is selected, DefaultObject while it isn't.
    engine::Ref<engine::Object> ActiveObject, DefaultObject;
    bool is_active_ = false;

    DESCRIBE(SelectionPanel, base(engine::Component), fields(ActiveObject), optional(DefaultObject), method(OnClick))
};

class SelectionPanelManager final : public engine::Component {
public:
    std::vector<engine::Ref<SelectionPanel>> SelectionPanels;
    engine::Ref<engine::Object> ConfirmButton;

    SelectionPanel* SelectedPanel() const { return selected_; }  // null before the first choice
    void ShowSelection() { GetObject()->SetActive(true); }
    void HideSelection() { GetObject()->SetActive(false); }

private:
    void OnStart() override;
    void OnSelectionMade(SelectionPanel* Panel);

    engine::Ref<SelectionPanel> selected_;

    DESCRIBE(SelectionPanelManager, base(engine::Component), fields(ConfirmButton), optional(SelectionPanels))
};

}  // namespace game
