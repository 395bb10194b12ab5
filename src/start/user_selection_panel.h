#pragma once
// The root of the screen on which a new player chooses (see user_selection.h): it names the parts.

#include "ui/controls/selection_panel.h"

namespace game {

class UserSelectionPanel final : public engine::Component {
public:
    engine::Ref<engine::Object> Loading;  // shown while the server thinks about a house
    engine::Ref<SelectionPanelManager> CharSelect, MonsterSelect, FactionSelect;

private:
    DESCRIBE(UserSelectionPanel, base(engine::Component), fields(Loading, CharSelect, MonsterSelect, FactionSelect))
};

}  // namespace game
