#pragma once
// Parses the records in replies from the server. Only for src/data/layer/.

#include "core/record/serialisable_data_list.h"
#include "data/layer/data_layer.h"

namespace game {

// Shows an error to the player, then throws, so that the handler ends before it has changed anything. The server itself
// has written these texts, so one that can't be parsed is damaged.
[[noreturn]] void ReportDamage(std::string_view record);

template <class R>
std::shared_ptr<R> ReadRecord(const std::string& text) {
    if (auto record = RecordFromJson<R>(text)) return record;
    ReportDamage(engine::TypeOf<R>().Name());
}

// Returns an empty list for an empty text.
template <class R>
RecordList<R> ReadList(const std::string& text) {
    if (text.empty()) return {};
    const std::string_view name = engine::TypeOf<R>().Name();
    if (auto list = RecordFromJson<SerialisableDataList<R>>(text, name)) return std::move(list->DataList);
    ReportDamage(name);
}

template <class K>
bool IsLoaded() {
    return DataLayer::Instance()->DataLoadFinished<K>();
}

template <class K>
void DataLayer::Received(bool is_complete) {
    Load<K>().DataRecieved = true;
    if (is_complete) Load<K>().Finished = true;
}

}  // namespace game
