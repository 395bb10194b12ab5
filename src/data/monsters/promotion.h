#pragma once
// Rules for promotions: which creatures can rise to the next grade, which ones can be given up for that (the helpers),
// and what the player gets back for these. Both the screens and the server apply them.

#include <memory>
#include <span>
#include <vector>

#include "content/types/vocabulary.h"

namespace game {

class ContentMonsterData;
class MonsterData;
class MonsterInitData;
class TeamData;
struct AutoUpgradeMonsterID;
struct RewardData;

// What the rules need to know about a creature of a known species.
struct Promotable {
    int id = 0;
    unsigned species = 0;
    ElementType element{};
    ContentRarity rarity{};
    MonsterGrade grade{};
    explicit Promotable(const MonsterData& monster);
    Promotable(const MonsterInitData& monster, const ContentMonsterData& kind);
};

// Why the player can't give up a creature.
enum class StayReason { None, First, Team, Locked };

enum class Helpers { All, Spare };  // Spare: only those that the player can give up

namespace UtilityMethods {

// Also true for a mythical creature at its best grade that lacks boosts: it doesn't rise, but can try to get one.
bool CanRise(const MonsterInitData& monster, const ContentMonsterData& kind);

// Whether `helper` is the right kind of creature for the next grade of `monster`, or for its try to get a boost. This
// doesn't check whether the player can give it up: see GetStayReason.
bool CanHelp(const Promotable& helper, const Promotable& monster);
// For the automatic upgrade, where each stage says which grade and rarity of helpers are `wanted`.
bool CanHelp(const Promotable& helper, const Promotable& monster, const AutoUpgradeMonsterID& wanted);

StayReason GetStayReason(const MonsterInitData& monster, const TeamData& story, const TeamData& arena);
StayReason GetStayReason(const MonsterData& monster);  // for a creature of the local player

// Whether the player has enough helpers for the next grade, or for the try to get a boost.
bool HasHelpers(const MonsterData& monster, Helpers which);
// Whether CanUpgrade is set, the apothecary is open to the player, and they have enough helpers that they can give up.
bool CanRiseNow(const MonsterData& monster);

// Returns the runes of the helpers, and some of the mana stones that their levels have cost.
std::vector<RewardData> GetHelperRefunds(std::span<const std::shared_ptr<MonsterInitData>> helpers);

}  // namespace UtilityMethods
}  // namespace game
