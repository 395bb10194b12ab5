#pragma once
// Keeps the records of all players, as the server writes them.

#include "core/base/singleton.h"
#include "engine/base/not_built.h"
#include "engine/data/reader.h"

namespace game {

class RemoteDataSaver final : public MonoSingleton<RemoteDataSaver> {
public:
    void Initialise() { NOT_BUILT("nothing is kept"); }

    // The signed-in player's record of a type: all of it, or some of its children, where null removes one.
    engine::Async<void> SaveData(std::string type, std::string jsonData);
    engine::Async<void> SaveListChanges(std::string type, engine::Json children);

    DESCRIBE(RemoteDataSaver)
};

}  // namespace game
