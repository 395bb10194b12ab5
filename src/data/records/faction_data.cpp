/*
 * Looks up houses and seasons by linear search, where an unknown season or house gives 0 points
 * and no win, and weighs reputation by the houses' sizes.
 */
#include "data/records/faction_data.h"

#include <algorithm>

#include "engine/base/number.h"

namespace game {
namespace {

const FactionSeason* FindSeason(const std::vector<FactionSeason>& seasons, const std::string& id) {
    const auto found = std::ranges::find(seasons, id, &FactionSeason::SeasonID);
    return found == seasons.end() ? nullptr : &*found;
}

}  // namespace

int FactionData::GetPoints(unsigned factionID, const std::string& seasonID) const {
    const FactionSeason* season = FindSeason(Seasons, seasonID);
    if (!season) return 0;
    const auto faction = std::ranges::find(season->FactionPoints, factionID, &PIDToCount::PID);
    return faction == season->FactionPoints.end() ? 0 : faction->Count;
}

bool FactionData::WonSeason(unsigned factionID, const std::string& seasonID) const {
    const FactionSeason* season = FindSeason(Seasons, seasonID);
    if (!season || season->FactionPoints.empty()) return false;
    // Compares counts, not PIDs, because after a tie several houses share the best count. max
    // needs a list that isn't empty, hence the check above.
    const auto best = std::ranges::max(season->FactionPoints, {}, &PIDToCount::Count);
    const auto faction = std::ranges::find(season->FactionPoints, factionID, &PIDToCount::PID);
    return faction != season->FactionPoints.end() && faction->Count == best.Count;
}

int FactionData::CountFor(unsigned factionID, int reputation) const {
    std::vector<PIDToCount> factions = Members;
    // Largest house first. With 300 and 200 members, a reputation of 10 stays 10 in the larger
    // house and becomes 300 / 200 * 10 = 15 in the other.
    std::ranges::stable_sort(factions, std::greater(), &PIDToCount::Count);
    if (factions.size() < 2 || factions[0].PID == factionID) return reputation;
    // At least 1, so that a house without members doesn't cause a division by zero.
    return engine::ToInt(float(factions[0].Count) / float(std::max(factions[1].Count, 1)) * float(reputation));
}

}  // namespace game
