#pragma once

namespace game {

// Marks the fights that the cheats of developers work on: see devtools/battle_cheats.h.
struct IBattleCheats {
    virtual ~IBattleCheats() = default;
};

}  // namespace game
