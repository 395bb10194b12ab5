/*
 * Supports records that report changes to their owner, can be written as database rows, and can be
 * kept alive until the frame ends.
 */
#include "core/record/data_object.h"

#include <nlohmann/json.hpp>

#include "engine/core/loop.h"

namespace game {

void PropertyBase::Notify() {
    owner_->NotifyPropertyChanged(name_);
}

engine::Json IRootDataObject::ToDBDictionary() const {
    return nullptr;
}

engine::Json DataObject::ToDBDictionary() const {
    const engine::ValueType* type = RowType();
    // The cast gives the address of the complete object, which can differ from this when a class
    // has several bases.
    return type ? engine::formats::WriteRow(dynamic_cast<const void*>(this), *type) : nullptr;
}

void DataObject::KeepUntilFrameEnds(std::shared_ptr<const DataObject> record) {
    static std::vector<std::shared_ptr<const DataObject>> kept;
    // Being static, this registers the clearing only once, at the first call.
    static const bool cleared = (engine::Loop::On(engine::Phase::EndOfFrame, [] { kept.clear(); }), true);
    (void)cleared;
    kept.push_back(std::move(record));
}

size_t DataTypeWrappers::NextNumber() {
    static size_t next = 0;
    return next++;
}

}  // namespace game
