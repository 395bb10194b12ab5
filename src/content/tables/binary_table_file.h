#pragma once
// Where tables get their binary files: as table_file.h, for one object a file.

#include "data/storage/bson_file_io.h"
#include "engine/core/task.h"

namespace game {

// The object in the file; null when there is none.
engine::Async<std::shared_ptr<void>> ReadTableFile(std::string path, BsonFileIO::Parser parse);
template <class T>
engine::Async<std::shared_ptr<T>> ReadTableFileAs(std::string path) {
    co_return std::static_pointer_cast<T>(co_await ReadTableFile(path, &BsonFileIO::Parse<T>));
}

}  // namespace game
