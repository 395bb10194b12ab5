/*
 * Looks up the data for a part of a chapter, and swaps the landscape on a stage once the new one
 * has loaded.
 */
#include "battle/battle_place.h"

#include "content/loader/data_loader.h"
#include "content/tables/chapters_data_table.h"
#include "content/tables/subchapters_data_table.h"
#include "engine/scene/template.h"

namespace game {

const SubchapterData* FindPartOfChapter(int act, int chapter, int part) {
    const ChapterData* data = ChaptersDataTable::Instance()->GetCavernData(act, chapter);
    // Parts count from 1, the list from 0: with three parts, part 3 reads index 2, while 0 and 4
    // give null.
    if (!data || part < 1 || part > int(data->SubchapterPIDs.size())) return nullptr;
    return SubchaptersDataTable::Instance()->GetValue(data->SubchapterPIDs[size_t(part - 1)]);
}

engine::Routine ShowPlace(engine::Ref<engine::Object> stage, std::string asset, std::string bundle) {
    const engine::Ref<engine::Object> place =
        co_await DataLoader::LoadAsync<engine::Object>(asset, bundle, AssetBundleLoadType::Cached);
    // The stage may have gone during loading, so it is checked only now.
    if (!place || !stage) co_return;
    stage->DestroyChildren();
    engine::Copy(place, stage)->SetActive(true);
}

}  // namespace game
