#pragma once
// A place for an object that the content names, such as the background of a guest's screen. The object is loaded from
// the asset bundle of the same name.

#include "engine/core/object.h"

namespace game {

class AssetPlace final : public engine::Component {
public:
    // Replaces the current object. Returns the new one. Returns null if there is no such asset, if it is no longer
    // wanted once it is loaded, or if another call has shown it first.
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
