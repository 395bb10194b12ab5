#include "content/tables/table_file.h"

namespace game {

std::string ManifestFileHashInfo::PageName() const {
    const std::string name = Filename.substr(Filename.rfind('/') + 1);
    return name.substr(0, name.rfind('.'));
}

engine::Async<std::string> ReadTableFile(std::string path) {
    NOT_BUILT("files of the tables");
    co_return "";
}

engine::Async<std::string> ReadPackagedTableFile(std::string path) {
    NOT_BUILT("files of the tables");
    co_return "";
}

}  // namespace game
