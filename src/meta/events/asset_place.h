#pragma once
// Where something stands that content names: the picture behind a guest, his icon. It comes from the bundle of its
// name.

#include "engine/core/object.h"

namespace game {

class AssetPlace final : public engine::Component {
public:
    // In place of what is there. Null when there is no such thing, or something else is wanted meanwhile.
    engine::Async<engine::Ref<engine::Object>> Show(std::string name);
    void Clear();
    const std::string& Shown() const { return name_; }

    void OnDestroy() override { Return(); }

    DESCRIBE(AssetPlace, base(Component))

private:
    void Return();

    std::string name_;
    engine::Ref<engine::Object> instance_;
};

}  // namespace game
