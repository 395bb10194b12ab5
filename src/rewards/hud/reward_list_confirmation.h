#pragma once
// A question to the player about several rewards, which are shown as cards.

#include <functional>
#include <memory>
#include <vector>

#include "content/catalogue/reward_data.h"
#include "content/localisation/text_localiser.h"
#include "core/base/listeners.h"
#include "engine/scene/reference.h"

namespace game {

class RollableObjectBase;

class RewardListConfirmation final : public ListenerHandlerComponent<> {
public:
    using Callback = std::function<void()>;
    // If titleLocString or msgLocString is empty, that text stays as it is.
    void Populate(bool showOnPopulated, const std::vector<RewardData>& rewards, Callback confirmCallback,
                  Callback cancelCallback, const std::string& titleLocString, const std::string& msgLocString);
    void Populate(bool showOnPopulated, const std::vector<std::shared_ptr<RollableObjectBase>>& rollables,
                  Callback confirmCallback, Callback cancelCallback, const std::string& titleLocString,
                  const std::string& msgLocString);
    void Confirm();
    void Cancel();

    DESCRIBE(RewardListConfirmation, base(engine::Component), fields(TitleTextLocaliser, MsgTextLocaliser, ItemsRoot),
             method(Confirm, Cancel))

private:
    void Answer(const Callback& callback);

    engine::Ref<TextLocaliser> TitleTextLocaliser, MsgTextLocaliser;
    engine::Ref<engine::Object> ItemsRoot;
    Callback ConfirmCallback, CancelCallback;
};

}  // namespace game
