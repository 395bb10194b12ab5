#pragma once
// The current configurations, and a few constants of the whole game.
//
//   if (userData.lvl >= Global::GConfig->MaxPlayerLevel) ...
//
// A configuration has default values until its file is loaded; loading replaces the whole object. To read its fields,
// include its header in content/config/.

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

    // Each loads a configuration, which replaces the current one. If loading fails, the current one stays.
    engine::Async<void> LoadCConfig();
    engine::Async<void> LoadGConfig();
    engine::Async<void> LoadSConfig();

    static constexpr float NetworkTimeOut = 30;  // seconds to wait for a reply of the server

    static inline BattleModeType BattleMode = BattleModeType::Regular;  // of the battle being prepared or fought

    // Positions in the FilterBits of a creature, see data/rules/filter_bits.h. The bits for elements begin at 0.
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
