#pragma once
// The root of the screen for a new player's choices (see user_selection.h). It refers to the parts of the screen.

#include "ui/controls/selection_panel.h"

namespace game {

class UserSelectionPanel final : public engine::Component {
public:
    engine::Ref<engine::Object> Loading;  // shown while the server handles the choice of a house
    engine::Ref<SelectionPanelManager> CharSelect, MonsterSelect, FactionSelect;

private:
    DESCRIBE(UserSelectionPanel, base(engine::Component), fields(Loading, CharSelect, MonsterSelect, FactionSelect))
};

}  // namespace game
