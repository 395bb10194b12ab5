#include "content/tables/credits_table.h"

namespace game {

SYSTEM(CreditsTable)

engine::Routine CreditsTable::Load() {
    if (!Credits.empty()) co_return;
    const std::string path = "client/credits_data.json";
    if (auto list = engine::FromJson<CreditsList>(co_await ReadTableFile(path), path))
        Credits = std::move(list->CreditsData);
    IsLoaded = true;
}

}  // namespace game
