/*
 * Shows a copy of a loaded asset under this component's object, and keeps the asset's name both to
 * hand it back later and to recognise a load that is no longer wanted.
 */
#include "meta/events/asset_place.h"

#include "content/loader/data_loader.h"
#include "content/util/object_extensions.h"
#include "engine/scene/template.h"

using engine::Object;
using engine::Ref;

namespace game {

REGISTER(AssetPlace)

engine::Async<Ref<Object>> AssetPlace::Show(std::string name) {
    Clear();
    name_ = name;
    const Ref<AssetPlace> self = this;
    const Ref<Object> original = co_await DataLoader::LoadAsync<Object>(name, name, AssetBundleLoadType::Cached);
    if (!original) co_return nullptr;
    // During the wait this component may have been destroyed, cleared or given another name, or a
    // second call for the same name may have finished first. This load is then handed back at
    // once.
    if (!self || self->instance_ || self->name_ != name) {
        DataLoader::ReturnAsset(name, true, true, false);
        co_return nullptr;
    }
    self->instance_ = engine::Copy(original, self->GetObject());
    ExtensionMethods::LocaliseAllTexts(self->instance_.Get());
    co_return self->instance_;
}

void AssetPlace::Clear() {
    if (instance_) instance_->Destroy();
    Return();
}

void AssetPlace::Return() {
    // The exchange makes a second call harmless: after Clear, OnDestroy finds no instance and
    // returns nothing twice.
    if (std::exchange(instance_, nullptr)) DataLoader::ReturnAsset(name_, true, true, false);
    name_.clear();
}

}  // namespace game
