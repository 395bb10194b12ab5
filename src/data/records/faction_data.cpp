#include "data/records/faction_data.h"

#include <algorithm>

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
    const auto house = std::ranges::find(season->FactionPoints, factionID, &PIDToCount::PID);
    return house == season->FactionPoints.end() ? 0 : house->Count;
}

bool FactionData::WonSeason(unsigned factionID, const std::string& seasonID) const {
    const FactionSeason* season = FindSeason(Seasons, seasonID);
    if (!season || season->FactionPoints.empty()) return false;
    const auto best = std::ranges::max(season->FactionPoints, {}, &PIDToCount::Count);
    const auto house = std::ranges::find(season->FactionPoints, factionID, &PIDToCount::PID);
    return house != season->FactionPoints.end() && house->Count == best.Count;
}

}  // namespace game
