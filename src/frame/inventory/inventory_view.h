#pragma once
// The player's bag: all that he owns beside creatures. It opens over the screen from the menu at the top, and shows
// what there is at that moment.

#include "core/base/listeners.h"
#include "core/record/data_object.h"
#include "engine/scene/reference.h"
#include "frame/inventory/inventory_content.h"
#include "navigation/state_handlers.h"

namespace game {

class UserCurrencyData;

class InventoryView final
    : public ListenerHandlerSingleton<InventoryView, IStateHandler<State::All>, IDataObserver<UserCurrencyData>> {
public:
    void Show();
    void Hide();

    engine::Ref<InventoryContent> ContentComponent;  // while it is open

    void OnStart() override;
    void OnExitState(State::All, State::Type) override { Hide(); }
    void HandlePropertyChange(const PropertyChangedEventArgs<UserCurrencyData>& e) override;

    DESCRIBE(InventoryView, base(engine::Component), fields(ContentPrefabName), method(Show, Hide))

private:
    engine::Async<void> Load();
    std::string AssetName() const;

    std::string ContentPrefabName;  // the template; its last part also names its bundle
    bool is_loading_ = false, is_wanted_ = false;
};

}  // namespace game
