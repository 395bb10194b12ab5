// Sorts the player's creatures into three lists for the current task: those that can be sent, those that could be once
// they have grown, and all others.

#include <algorithm>

#include "content/catalogue/drafts.h"
#include "content/catalogue/monsters.h"
#include "data/layer/data_layer.h"
#include "data/monsters/promotion.h"
#include "engine/base/contains.h"
#include "teams/drafts/draft_rules.h"
#include "teams/team_building_system_select.h"

namespace game {
namespace {

using Monster = TeamBuildingSystemSelect::Monster;
using Monsters = TeamBuildingSystemSelect::Monsters;

// Moves the creatures that `which` picks to the end of another list, and keeps their order.
void MoveBetween(Monsters& from, Monsters& to, auto which) {
    // The partition puts the creatures that stay in front and returns the range of the others,
    // hence the negation. If `which` picks B and D from A, B, C, D, the list becomes A, C, B, D,
    // and B, D is the range that is moved.
    const auto moved = std::ranges::stable_partition(from, [&](const Monster& monster) { return !which(*monster); });
    to.insert(to.end(), moved.begin(), moved.end());
    from.erase(moved.begin(), moved.end());
}

Monster MonsterAt(const Monsters& list, int index) {
    // The sign is checked before the cast, which would turn a negative index into a huge one.
    // Outside the list the result is null.
    return index >= 0 && size_t(index) < list.size() ? list[size_t(index)] : nullptr;
}

}  // namespace

void TeamBuildingSystemSelect::CalculateMonsterLists() {
    using enum StatParamKind;
    using Criterion = Stats::ParamBase;
    using Rules = TeamBuildingSystemUtils;
    const std::vector<Criterion>& criteria = CurrentChallenge->_Parameters;
    // Every creature starts as ready, and the steps below only take some out of this list. So each
    // one ends up in exactly one of the three, placed by the first step that picks it.
    ReadyMonsters = DataLayer::Instance()->PlayerMonsters.List();
    CompatibleMonsters.clear();
    IncompatibleMonsters.clear();

    MoveBetween(ReadyMonsters, IncompatibleMonsters,
                [](const MonsterData& monster) { return UtilityMethods::GetStayReason(monster) != StayReason::None; });
    for (const Criterion& criterion : criteria) {
        constexpr StatParamKind kExcluding[] = {Element, Class, Grade, Rarity, Category};
        // A threshold of 0 turns a criterion of these kinds round: creatures that meet it are not
        // allowed. With Element and a threshold of 0, those that count for that element are moved
        // away.
        if (criterion.ParamThreshold != 0 || !engine::Contains(kExcluding, criterion.Kind)) continue;
        MoveBetween(ReadyMonsters, IncompatibleMonsters,
                    [&](const MonsterData& monster) { return Rules::Counts(criterion, *monster.InitData); });
    }

    // Returns the criteria of this kind if they ask for the whole team, so that creatures that meet none of them don't
    // fit. Otherwise returns an empty list.
    const auto of_kind = [&](StatParamKind kind) {
        std::vector<Criterion> same;
        std::ranges::copy_if(criteria, std::back_inserter(same),
                             [&](const Criterion& each) { return each.Kind == kind; });
        int wanted = 0;
        for (const Criterion& each : same) wanted += each.ParamThreshold;
        // Say the task needs 5 creatures. Thresholds of 3 and 2 add up to 5, so every place is
        // bound and others don't fit. With 2 and 2 the sum is 4, one place is free for any
        // creature, and nobody is sorted out.
        return wanted >= CurrentChallenge->MonstersRequired ? same : std::vector<Criterion>();
    };
    const auto is_meant = [](const std::vector<Criterion>& same, const MonsterData& monster) {
        return std::ranges::any_of(same, [&](const Criterion& each) { return Rules::Counts(each, *monster.InitData); });
    };
    // Creatures that miss a criterion of these kinds count as unfit, not as ones that could still
    // grow into the task.
    for (const StatParamKind kind : {Element, Category, PID, Rarity, Class}) {
        const auto same = of_kind(kind);
        if (same.empty()) continue;
        MoveBetween(ReadyMonsters, IncompatibleMonsters,
                    [&](const MonsterData& monster) { return !is_meant(same, monster); });
    }
    if (const auto grades = of_kind(Grade); !grades.empty()) {
        const auto highest = std::ranges::max(grades, {}, &Criterion::Value).Value;
        // Growing can't help a creature that is already above the highest grade asked for. If that
        // is 4, one of grade 5 that meets no criterion is unfit, while one of grade 3 goes to
        // CompatibleMonsters in the next step. This step has to come first, or the next one would
        // take both.
        MoveBetween(ReadyMonsters, IncompatibleMonsters, [&](const MonsterData& monster) {
            return !is_meant(grades, monster) && int(*monster.Grade) > highest;
        });
        MoveBetween(ReadyMonsters, CompatibleMonsters,
                    [&](const MonsterData& monster) { return !is_meant(grades, monster); });
    }
    // Here there is no upper limit: whoever misses the level or rating counts as able to reach it.
    for (const StatParamKind kind : {Level, Rating})
        if (const auto same = of_kind(kind); !same.empty())
            MoveBetween(ReadyMonsters, CompatibleMonsters,
                        [&](const MonsterData& monster) { return !is_meant(same, monster); });

    for (Monsters* list : {&ReadyMonsters, &CompatibleMonsters, &IncompatibleMonsters})
        std::ranges::stable_sort(*list, {}, [](const Monster& monster) {
            // Sorts by number and then by level, both rising: (7, 12) comes before (7, 30), and
            // that before (9, 1). Equal pairs keep the order in which they came into the list.
            return std::pair(monster->BaseData->MonsterNum, *monster->Level);
        });
}

Monster TeamBuildingSystemSelect::GetReadyMonster(int index) const {
    return MonsterAt(ReadyMonsters, index);
}
Monster TeamBuildingSystemSelect::GetCompatibleMonster(int index) const {
    return MonsterAt(CompatibleMonsters, index);
}
Monster TeamBuildingSystemSelect::GetIncompatibleMonster(int index) const {
    return MonsterAt(IncompatibleMonsters, index);
}

}  // namespace game
