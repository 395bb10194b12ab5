/*
 * Computes a monster's rating from its rarity and level. The constructor stores the monsters by
 * name; Of() then finds the grade that the level reaches and scales that grade's values with the
 * logarithm of the level. A rating of 0 means that the monster or the upgrade data is unknown;
 * otherwise it is at least 1.
 */
#include "ratings.h"

#include <algorithm>
#include <cmath>

#include "content/types/vocabulary.h"

namespace builder {
namespace {

using game::MonsterGrade;

int MaxLevel(const Json& upgrades, MonsterGrade grade) {
    return upgrades["UpgradeDataByGrade"].value(engine::EnumName(grade), Json::object()).value("MaxLevel", 1);
}

// Returns the highest grade of this rarity whose maximum level is reached; if none is, the lowest grade.
MonsterGrade GradeAt(const Json& upgrades, const Json& rarity, int level) {
    const auto lowest = engine::ParseEnum(rarity.value("MinGrade", ""), MonsterGrade::D);
    const auto highest = engine::ParseEnum(rarity.value("MaxGrade", ""), lowest);
    MonsterGrade reached = lowest;
    for (int grade = int(lowest); grade <= int(highest); ++grade) {
        // Stopping at the first grade out of reach relies on maximum levels that rise with the
        // grade: with 10, 20 and 30, level 25 gives the second grade.
        if (MaxLevel(upgrades, MonsterGrade(grade)) > level) break;
        reached = MonsterGrade(grade);
    }
    return reached;
}

}  // namespace

Ratings::Ratings(const Table& monsters, const Json& upgrades) : upgrades_(upgrades) {
    for (const Row& row : monsters.rows) monsters_[row.name] = row.value;
}

int Ratings::Of(const std::string& monster, int level) const {
    const auto found = monsters_.find(monster);
    if (found == monsters_.end() || !upgrades_.contains("MonsterUpgradeData")) return 0;
    const std::string rarity_name = found->second.value("RarityString", "Common");
    const Json rarity = upgrades_["MonsterUpgradeData"].value(rarity_name, Json::object());
    const MonsterGrade grade = GradeAt(upgrades_, rarity, level);
    const std::string grade_name(engine::EnumName(grade));
    const auto value = [&](const char* of) { return rarity.value(of, Json::object()).value(grade_name, 0); };
    // Level 10 with a maximum of 100 and no offset gives 0.5; with 200 in TotalValues and 50 in
    // BaseValues, the rating is 150.
    const float reached =
        std::log(float(level + rarity.value("LogOffest", 0))) / std::log(float(MaxLevel(upgrades_, grade)));
    const float rating = reached * float(value("TotalValues")) + float(value("BaseValues"));
    // A maximum level of 1 has the logarithm 0, and dividing by that gives no finite number.
    if (!std::isfinite(rating)) return 1;
    return std::max(1, int(std::floor(rating)) + found->second.value("RatingTweak", 0));
}

std::string Ratings::ElementOf(const std::string& monster) const {
    const auto found = monsters_.find(monster);
    return found == monsters_.end() ? "" : found->second.value("ElementType", "");
}

std::vector<std::string_view> Ratings::Monsters() const {
    // The views don't own the names, so use them only while this object exists.
    std::vector<std::string_view> names;
    for (const auto& [name, row] : monsters_) names.push_back(name);
    return names;
}

}  // namespace builder
