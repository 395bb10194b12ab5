#pragma once
// Reads the binary files of tables. Like table_file.h, but each file contains a single object.

#include "data/storage/bson_file_io.h"
#include "engine/core/task.h"

namespace game {

// Returns the object in the file, or null if the file is damaged.
engine::Async<std::shared_ptr<void>> ReadTableFile(std::string path, BsonFileIO::Parser parse);
template <class T>
engine::Async<std::shared_ptr<T>> ReadTableFileAs(std::string path) {
    co_return std::static_pointer_cast<T>(co_await ReadTableFile(path, &BsonFileIO::Parse<T>));
}

}  // namespace game
