#pragma once
// The world map: which chapter is shown, and how far the player has come on it.

#include "core/base/singleton.h"
#include "engine/base/not_built.h"

namespace game {

// One chapter of the map, as it is shown.
class ChapterMap final : public engine::Component {
public:
    bool IsNodePassRunning() const { return false; }    // a node celebrates that it was won
    bool IsNodeUnlockRunning() const { return false; }  // a node opens

private:
    DESCRIBE(ChapterMap, base(engine::Component))
};

class MapManager final : public MonoSingleton<MapManager> {
public:
    const ChapterMap* LoadedChapter() const {  // null while none is shown
        NOT_BUILT("the map");
        return nullptr;
    }

    DESCRIBE(MapManager)
};

}  // namespace game
