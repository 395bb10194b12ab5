/*
 * Loads the bag's template on demand, copies it below this object, and destroys the copy when the
 * bag closes. Show() records that the bag is wanted and starts Load() unless a copy exists or is
 * on its way; Hide() withdraws the wish, so a load still under way drops its result. A loaded
 * asset is given back under the name it was loaded with, either by Load() if no content comes of
 * it or by Hide().
 */
#include "frame/inventory/inventory_view.h"

#include "content/loader/data_loader.h"
#include "content/util/object_extensions.h"
#include "engine/scene/template.h"
#include "engine/ui/popup.h"

namespace game {

SYSTEM(InventoryView)

std::string InventoryView::AssetName() const {
    // "a/b/Bag.prefab" gives "Bag". Without a slash, npos + 1 wraps to 0 and the whole name is
    // kept; without a dot, nothing is cut off.
    const std::string file = ContentPrefabName.substr(ContentPrefabName.rfind('/') + 1);
    return file.substr(0, file.rfind('.'));
}

void InventoryView::Show() {
    is_wanted_ = true;
    if (!ContentComponent && !is_loading_ && !ContentPrefabName.empty()) Load();
}

engine::Async<void> InventoryView::Load() {
    // This object can be destroyed during the wait, so self is tested before members are used.
    const engine::Ref<InventoryView> self = this;
    const std::string name = AssetName();
    is_loading_ = true;
    const engine::Ref<engine::Object> original =
        co_await DataLoader::LoadAsync<engine::Object>(name, name, AssetBundleLoadType::Cached);
    if (self) is_loading_ = false;
    if (!original) co_return;
    // The player may have closed the bag before it was loaded.
    engine::Object* copy = self && is_wanted_ ? engine::Copy(original, self->GetObject()) : nullptr;
    InventoryContent* content = copy ? copy->Get<InventoryContent>() : nullptr;
    if (!content) {
        if (copy) copy->Destroy();
        DataLoader::ReturnAsset(name, true, true, false);
        co_return;
    }
    ExtensionMethods::LocaliseAllTexts(copy);
    ContentComponent = content;
    content->Initialise();
    copy->SetActive(true);
}

void InventoryView::Hide() {
    is_wanted_ = false;
    if (!ContentComponent) return;
    engine::Object* content = ContentComponent->GetObject();
    // Cleared at once, so that a Show() during the closing loads a new copy instead of counting on
    // the one that is going away.
    ContentComponent = nullptr;
    const std::string name = AssetName();
    const auto leave = [content = engine::Ref(content), name] {
        if (content) content->Destroy();
        DataLoader::ReturnAsset(name, true, true, false);
    };
    auto* popup = content->Get<engine::Popup>();
    if (!popup || !popup->IsActiveAndEnabled()) return leave();
    popup->Closed.Add(this, leave);
    popup->Close();
}

}  // namespace game
