/*
 * Each read turns a standard exception from the loader into an empty string or a null pointer, so
 * a caller that awaits it needs no handler for those. The two general reads first wait for
 * DataLoader::IsLoaded, while the packaged one starts at once.
 */
#include "content/tables/table_file.h"

#include "content/loader/data_loader.h"
#include "content/tables/binary_table_file.h"

namespace game {

std::string ManifestFileHashInfo::PageName() const {
    // Without a slash, rfind returns npos, and npos + 1 wraps to 0, so "a/b.json" and "b.json"
    // both give "b".
    const std::string name = Filename.substr(Filename.rfind('/') + 1);
    return name.substr(0, name.rfind('.'));
}

engine::Async<std::string> ReadTableFile(std::string path) {
    co_await engine::Until([] { return DataLoader::IsLoaded; });
    try {
        co_return co_await DataLoader::Instance()->StreamJsonDataAsync(path);
    } catch (const std::exception&) {
    }
    co_return "";
}

engine::Async<std::shared_ptr<void>> ReadTableFile(std::string path, BsonFileIO::Parser parse) {
    co_await engine::Until([] { return DataLoader::IsLoaded; });
    try {
        co_return co_await DataLoader::Instance()->StreamBsonDataAsync(path, parse);
    } catch (const std::exception&) {
    }
    co_return nullptr;
}

engine::Async<std::string> ReadPackagedTableFile(std::string path) {
    try {
        co_return co_await DataLoader::Instance()->StreamJsonDataAsync(
            path, {.encrypted = false, .fromPersistentData = true, .ignoreCached = true});
    } catch (const std::exception&) {
    }
    co_return "";
}

}  // namespace game
