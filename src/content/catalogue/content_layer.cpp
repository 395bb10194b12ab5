/*
 * Finds tables by the type of their records, and records by PID. The static look-ups return null,
 * rather than fail, while the layer or a table doesn't exist. ApplyCohortData() runs over the
 * tables once loading has ended.
 */
#include "content/catalogue/content_layer.h"

namespace game {

SYSTEM(ContentLayer)

ContentTableBase* ContentLayer::FindTable(std::type_index type) {
    const auto* table = IsNull() ? nullptr : Instance()->ContentTables.Find(type);
    return table ? table->get() : nullptr;
}

const ContentDataObject* ContentLayer::GetDataObject(std::string_view type, unsigned pid) {
    // The name leads to a described type, whose id is the key of the table.
    const engine::TypeInfo* record = type.empty() ? nullptr : engine::FindType<ContentDataObject>(type);
    const ContentTableBase* table = record ? FindTable(record->Id()) : nullptr;
    return table ? table->GetObject(pid) : nullptr;
}

const ContentDataObject* ContentLayer::GetDataObject(unsigned pid) {
    if (IsNull()) return nullptr;
    // If two tables hold the same PID, the earlier table wins.
    for (const auto& [type, table] : Instance()->ContentTables)
        if (const ContentDataObject* record = table->GetObject(pid)) return record;
    return nullptr;
}

engine::Routine ContentLayer::ApplyCohortData() {
    co_await engine::Until([this] { return IsInitialised; });
    for (size_t i = 0; i < ContentTables.Size(); ++i) ContentTables.At(i).second->ApplyCohortData();
}

}  // namespace game
