#pragma once
// Shows the player's level and the progress towards the next one. A tap opens a tool tip with details.

#include "core/base/listeners.h"
#include "core/record/data_object.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace game {

class UserData;

class PlayerLevelBar final : public ListenerHandlerComponent<IDataObserver<UserData>> {
public:
    void UpdateLevel();
    void ShowLevelToolTip();

    void HandlePropertyChange(const PropertyChangedEventArgs<UserData>& e) override;

    DESCRIBE(PlayerLevelBar, base(engine::Component), fields(Amount, FillBar), method(ShowLevelToolTip))

private:
    void OnListenerAwake() override;

    engine::Ref<engine::Text> Amount;
    engine::Ref<engine::Image> FillBar;
};

}  // namespace game
