#include "persistence/remote_data_saver.h"

#include <nlohmann/json.hpp>

namespace game {

SYSTEM(RemoteDataSaver)

engine::Async<void> RemoteDataSaver::SaveData(std::string type, std::string jsonData) {
    NOT_BUILT("nothing is kept");
    co_return;
}
engine::Async<void> RemoteDataSaver::SaveListChanges(std::string type, engine::Json children) {
    NOT_BUILT("nothing is kept");
    co_return;
}

}  // namespace game
