#pragma once
// Who can rise to the next grade, who can help with that, and what is left of the helpers. The screens offer by these
// rules, and the server refuses by them.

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

// What the rules look at. Of a creature whose species doesn't exist there is none.
struct Promotable {
    int id = 0;
    unsigned species = 0;
    ElementType element{};
    ContentRarity rarity{};
    MonsterGrade grade{};
    explicit Promotable(const MonsterData& monster);
    Promotable(const MonsterInitData& monster, const ContentMonsterData& kind);
};

// Why a creature stays with the player, whatever is offered for it.
enum class Bond { None, First, Team, Locked };

enum class Helpers { All, Spare };  // also those whom the player wants to keep, or only the others

namespace UtilityMethods {

// A mythical one at its best grade tries for a boost instead, until it has them all.
bool CanRise(const MonsterInitData& monster, const ContentMonsterData& kind);

// Whether the helper suits the next grade of the monster, or its try for a boost.
bool CanHelp(const Promotable& helper, const Promotable& monster);
// The same where a stage of the automatic upgrade names the helpers.
bool CanHelp(const Promotable& helper, const Promotable& monster, const AutoUpgradeMonsterID& wanted);

Bond GetBond(const MonsterInitData& monster, const TeamData& story, const TeamData& arena);
Bond GetBond(const MonsterData& monster);  // of the player who sits here

// Whether the player has as many as the next grade takes, or the try for a boost.
bool HasHelpers(const MonsterData& monster, Helpers who);
bool CanRiseNow(const MonsterData& monster);  // without anybody whom he wants to keep

// How much stronger it would be. By a promotion: 0 where that takes luck.
int GetPromotionGain(const MonsterData& monster);
int GetLevelGain(const MonsterData& monster, int levels = 1);
// Whether that is the next thing to do: possible now, and worth more than so many levels, if it can have some.
bool IsPromotionNext(const MonsterData& monster, int levels = 1);

// What somebody who helped wore, and part of what he had eaten.
std::vector<RewardData> GetHelperRefunds(std::span<const std::shared_ptr<MonsterInitData>> helpers);

}  // namespace UtilityMethods
}  // namespace game
