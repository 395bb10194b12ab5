#include "server/cloud/factions.h"

#include <algorithm>
#include <array>
#include <nlohmann/json.hpp>

#include "content/catalogue/factions.h"
#include "data/storage/remote_data_saver.h"
#include "engine/base/number.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "online/clock/timer_manager.h"

namespace game::cloud {
namespace {

constexpr std::array kFactions = {ContentFactionData::FactionAPID, ContentFactionData::FactionBPID};
constexpr std::array kMembers = {412, 388};  // invented members of each house
constexpr float kPointsPerDay = 120;         // that a house's invented members earn together on average
constexpr float kHalfMonthBonus = 0.15f;     // share that a house earns more in half of a month, less in the other
const engine::DateTime kBegin = engine::DateTime::From(2026, 12, 1);  // invented members earn nothing before this day

// The first house earns more in the first half of each month, the second house in the second half. As this evens out,
// chance and the player decide which house wins.
std::array<int, 2> CountOthers(engine::DateTime day) {
    const int days = day.AddDays(1 - day.Day()).AddMonths(1).AddDays(-1).Day();
    engine::Random chance(day.Year() * 100 + day.Month());
    std::array<int, 2> points{};
    for (int past = 1; past <= day.Day(); ++past) {
        const float mood = 2 * past <= days ? kHalfMonthBonus : 2 * past > days + 1 ? -kHalfMonthBonus : 0;
        for (size_t faction = 0; faction < 2; ++faction)
            points[faction] +=
                engine::RoundToInt(kPointsPerDay * chance.NextFloat(0.7f, 1.3f) * (faction == 0 ? 1 + mood : 1 - mood));
    }
    return points;
}

std::string MonthID(engine::DateTime day) {
    return engine::FormatDate(day, "yyyyMMMM");
}

int CountIn(const engine::Json& record, const std::string& key) {
    return record.is_object() ? CountOf(record.value(key, engine::Json())) : 0;
}

// Adds the points that the invented members have earned in the month of `day` since they were last counted.
void AddOthers(engine::Json& changes, const engine::Json& counted, const engine::Json& seasons, engine::DateTime day) {
    const std::string month = MonthID(day);
    for (const unsigned faction : kFactions) {
        const std::string fid = engine::ToText(faction);
        const auto count_in = [&](const engine::Json& record) {
            return record.is_object() ? CountIn(record.value(month, engine::Json()), fid) : 0;
        };
        const int others = PointsOfOthers(faction, day), before = count_in(counted);
        if (others <= before) continue;
        changes["factions/others/" + month + "/" + fid] = others;
        changes["factions/seasons/" + month + "/" + fid] = count_in(seasons) + others - before;
    }
}

engine::Json FindChanges(const engine::Json& counted, const engine::Json& seasons, const engine::Json& members,
                         engine::DateTime today) {
    engine::Json changes = engine::Json::object();
    for (size_t faction = 0; faction < 2; ++faction) {
        const std::string fid = engine::ToText(kFactions[faction]);
        const int there = CountIn(members, fid);  // only real players, until the invented members have been added
        if (there < kMembers[faction]) changes["factions/members/" + fid] = there + kMembers[faction];
    }
    // Add the missing points of the previous month, and of all earlier months in which the game was played.
    const engine::DateTime this_month = today.AddDays(1 - today.Day());
    for (engine::DateTime month = kBegin, next; month < this_month; month = next) {
        next = month.AddMonths(1);
        if (next == this_month || counted.contains(MonthID(month)))
            AddOthers(changes, counted, seasons, next.AddDays(-1));
    }
    AddOthers(changes, counted, seasons, today);
    return changes;
}

}  // namespace

int CountOf(const engine::Json& count) {
    constexpr int64_t kMaxCount = 1'000'000'000;
    return count.is_number_integer() ? int(std::clamp<int64_t>(count.get<int64_t>(), 0, kMaxCount)) : 0;
}

int PointsOfOthers(unsigned faction, engine::DateTime day) {
    return CountOthers(day)[faction == kFactions[0] ? 0 : 1];
}

engine::Async<std::shared_ptr<void>> LockFactions() {
    static bool taken = false;
    co_await engine::Until([] { return !taken; });
    taken = true;
    co_return std::shared_ptr<void>(&taken, [](void*) { taken = false; });
}

engine::Async<void> UpdateFactions() {
    const engine::DateTime today = engine::DateTime::FromSeconds(TimerManager::GetTime()).Date();
    if (today < kBegin) co_return;
    const std::shared_ptr<void> turn = co_await LockFactions();
    RemoteDataSaver& records = *RemoteDataSaver::Instance();
    const engine::Json counted = (co_await records.LoadDataDictionary("factions/others")).value_or(nullptr),
                       seasons = (co_await records.LoadDataDictionary("factions/seasons")).value_or(nullptr),
                       members = (co_await records.LoadDataDictionary("factions/members")).value_or(nullptr);
    const engine::Json changes = FindChanges(counted, seasons, members, today);
    if (!changes.empty()) co_await records.SaveChanges(changes);
}

}  // namespace game::cloud
