#pragma once
// Keeps the records of all players, as the server writes them.

#include "core/base/singleton.h"
#include "engine/base/not_built.h"

namespace game {

class RemoteDataSaver final : public MonoSingleton<RemoteDataSaver> {
public:
    void Initialise() { NOT_BUILT("nothing is kept"); }

    DESCRIBE(RemoteDataSaver)
};

}  // namespace game
