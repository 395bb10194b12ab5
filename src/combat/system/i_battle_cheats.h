#pragma once

namespace game {

// Marks battles that developers' cheats can change: see devtools/battle_cheats.h.
struct IBattleCheats {
    virtual ~IBattleCheats() = default;
};

}  // namespace game
