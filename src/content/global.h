#pragma once
// The configurations that are in force, and a few constants of the whole game.
//
//   if (userData.lvl >= Global::GConfig->MaxPlayerLevel) ...
//
// A configuration has the values of its constructor until its file is loaded. Loading replaces the whole object. Who
// reads one includes its header, in content/config/.

#include <memory>

#include "core/base/singleton.h"

namespace game {

struct ClientConfig;
struct GlobalConfig;
struct ServerConfig;

enum class BattleModeType { Regular, PvP };

class Global final : public MonoSingleton<Global> {
public:
    static std::shared_ptr<ClientConfig> CConfig;
    static std::shared_ptr<GlobalConfig> GConfig;
    static std::shared_ptr<ServerConfig> SConfig;

    // Each ends when its configuration is in force. One that can't be read fails, and the old one stays.
    engine::Async<void> LoadCConfig();
    engine::Async<void> LoadGConfig();
    engine::Async<void> LoadSConfig();

    static constexpr float NetworkTimeOut = 30;  // seconds to wait for a reply of the server

    static inline BattleModeType BattleMode = BattleModeType::Regular;  // of the battle that is being entered

    // Where in the filter word of a creature its attributes stand: elements first, then these.
    static constexpr int CategoryBitsStart = 6;
    static constexpr int RarityBitsStart = CategoryBitsStart + 4;
    static constexpr int NonConsumableBit = RarityBitsStart + 6;
    static constexpr int TeamBit = NonConsumableBit + 1;
    static constexpr int EnlistedBit = TeamBit + 1;
    static constexpr int ClassBitsStart = EnlistedBit + 1;
    static constexpr int GradeBitsStart = ClassBitsStart + 4;
    static constexpr int PvPTeamBit = GradeBitsStart + 10;

    DESCRIBE(Global)
};

}  // namespace game
