#include "ui/bundle_picture.h"

#include "content/loader/data_loader.h"
#include "engine/scene/atlas.h"

namespace game {

engine::Async<void> BundlePicture::Show(std::string name, std::string bundle, engine::Ref<engine::Image> on) {
    if (!on || name.empty()) co_return;
    on->SetEnabled(false);
    const int call = ++calls_;
    const auto atlas = co_await DataLoader::LoadAsync<engine::SpriteAtlas>(bundle, bundle, AssetBundleLoadType::Cached);
    if (!atlas) co_return;
    // Check the image first: if it was destroyed, this object may have been destroyed with its owner, and then calls_
    // can't be read any more.
    if (!on || calls_ != call) co_return DataLoader::ReturnAsset(bundle, true, true, false);
    Return();
    bundle_ = bundle;
    on_ = on;
    on->SetSprite(atlas->Get(name.substr(name.find('/') + 1)));
    on->SetEnabled(true);
}

void BundlePicture::Return() {
    ++calls_;
    if (on_) on_->SetSprite({});
    on_ = nullptr;
    if (const std::string bundle = std::exchange(bundle_, {}); !bundle.empty())
        DataLoader::ReturnAsset(bundle, true, true, false);
}

}  // namespace game
