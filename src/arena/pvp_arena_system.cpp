#include "arena/pvp_arena_system.h"

#include "engine/base/text.h"
#include "engine/scene/atlas.h"

namespace game {

SYSTEM(PvPArenaSystem)

namespace {

engine::Sprite Find(const std::string& name) {
    const auto atlas = engine::SpriteAtlas::Load("arena");
    return atlas ? atlas->Get(name) : engine::Sprite();
}

}  // namespace

engine::Sprite PvPArenaSystem::GetRegionSprite(const std::string& region) const {
    const engine::Sprite sprite = Find("arena_region_" + region);
    return sprite ? sprite : GetFlagSprite(region);
}

engine::Sprite PvPArenaSystem::GetFlagSprite(const std::string& flag) const {
    return Find("arena_flag_" + engine::ToLower(flag));
}

engine::Sprite PvPArenaSystem::GetAvatarSprite(const std::string& avatarName) const {
    return Find("arena_avatar_" + engine::ToLower(avatarName));
}

engine::Sprite PvPArenaSystem::GetAvatarIconSprite(const std::string& avatarName) const {
    return Find("arena_avatar_" + engine::ToLower(avatarName) + "_icon");
}

}  // namespace game
