#pragma once
// Fights against the teams of other players.

#include "core/base/singleton.h"
#include "engine/base/not_built.h"
#include "engine/core/event.h"
#include "engine/draw/sprite.h"

namespace game {

enum class TutorialCompletionType;

class PvPArenaSystem final : public MonoSingleton<PvPArenaSystem> {
public:
    void Initialise() { NOT_BUILT("the arena"); }

    engine::Event<TutorialCompletionType> OnArenaButtonsTapped;  // for tutorials

    // Who is not offered again until the next start.
    std::vector<std::string> AlreadyPlayedOrSeenFakePlayers;

    // By the names that records hold; none where there is no such picture.
    engine::Sprite GetRegionSprite(const std::string& region) const;
    engine::Sprite GetFlagSprite(const std::string& flag) const;
    engine::Sprite GetAvatarSprite(const std::string& avatarName) const;
    engine::Sprite GetAvatarIconSprite(const std::string& avatarName) const;  // a small one

    DESCRIBE(PvPArenaSystem)
};

}  // namespace game
