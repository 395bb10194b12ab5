#pragma once
// The player's bag: what they own besides creatures. It opens above the screen from the menu at the top, and shows what
// the player had at that moment.

#include "core/base/listeners.h"
#include "engine/scene/reference.h"
#include "frame/inventory/inventory_content.h"
#include "navigation/state_handlers.h"

namespace game {

class InventoryView final : public ListenerHandlerSingleton<InventoryView, IStateHandler<State::All>> {
public:
    void Show();
    void Hide();

    engine::Ref<InventoryContent> ContentComponent;  // null while the bag is closed or loading

    void OnExitState(State::All, State::Type) override { Hide(); }

    DESCRIBE(InventoryView, base(engine::Component), fields(ContentPrefabName), method(Show, Hide))

private:
    engine::Async<void> Load();
    std::string AssetName() const;

    std::string ContentPrefabName;  // name of the template and of its bundle; a folder and an extension are ignored
    bool is_loading_ = false, is_wanted_ = false;
};

}  // namespace game
