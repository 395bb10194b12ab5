#pragma once
// What the player did in a battle, whether won or lost. It counts for quests and achievements.

#include "data/rules/stats.h"

namespace game {

struct BattleStats {
    std::string user;
    std::vector<Stats::StatArgs> all;

    void Add(StatType type, int value, std::vector<Stats::ParamBase> details) {
        if (value != 0) all.push_back({user, type, value, std::move(details)});
    }

    // Adds what the requests for a victory and for a defeat have in common.
    template <class Request>
    void AddFight(const Request& fight) {
        Add(StatType::UseFriendling, 1, {Stats::Element(fight.FriendlingElement)});
        for (const BoardEventWrapper& event : fight.BoardEvents)
            Add(StatType::BoardEvent, event.Count, {Stats::BoardEv(event.Type)});
        for (const BattleScopeWrapper& damage : fight.DamageTracked)
            Add(StatType::ScopedDamage, damage.Value, {Stats::Scope(damage.Scope)});
        const size_t kinds = std::min(fight.BlocksDestroyedTypes.size(), fight.BlocksDestroyedValues.size());
        for (size_t i = 0; i < kinds; ++i)
            Add(StatType::DestroyBlock, fight.BlocksDestroyedValues[i], {Stats::Block(fight.BlocksDestroyedTypes[i])});
    }
};

}  // namespace game
