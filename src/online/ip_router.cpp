/*
 * Resolves a name, pings its addresses, and ranks them together with the addresses remembered from
 * earlier days. A ping earns up to 90 points, and the history adds points for the share of
 * answered pings, fewer for older days. IPAddressRouter() passes the results of Ping() to
 * SelectFastIP(), which ranks them, and GetAnotherIP() then walks through that list. Awake() has
 * to load the history before this, because SelectFastIP() writes the file anew from memory.
 */
#include "online/ip_router.h"

#include <algorithm>

#include "engine/base/date.h"
#include "engine/base/log.h"
#include "engine/data/formats.h"
#include "engine/platform/files.h"
#include "services/network.h"

using engine::Async;

namespace game {

SYSTEM(IPRouter)

namespace {

constexpr const char* kHistory = "IPRouter.json";
constexpr float kTimeout = 5;  // seconds, to resolve the name
constexpr size_t kMostDays = 7;
constexpr int kPingWeight = 90, kDayWeight = 10;

int Today() {
    // Whole days in UTC, so a new record begins at midnight UTC, not at the player's midnight.
    return int((engine::UtcNow() - engine::kUnixEpoch).TotalSeconds() / 86'400);
}

}  // namespace

// ---- Scores ----

double IPRouter::IPAddressPing::Score() const {
    if (currentSpeed <= 0) return 0;
    // Up to 100 ms earns the full 90 points; beyond that, points fall in proportion: 200 ms gives
    // 45.
    return currentSpeed <= 100 ? kPingWeight : kPingWeight / (float(currentSpeed) / 100);
}

double IPAddressConnectData::SuccessRate() const {
    const auto answers = std::ranges::count_if(connectSpeeds, [](int speed) { return speed > 0; });
    return connectSpeeds.empty() ? 0 : float(answers) / float(connectSpeeds.size());
}

void IPAddressConnectData::SetScore(int today) {
    // Today and yesterday both divide by 1. With two of four pings answered, a record from five
    // days ago scores 10 * 0.5 / 5 = 1.
    score = kDayWeight * SuccessRate() / std::max(1, today - day);
}

void IPAddressHistoryData::SetScore(int today) {
    score = 0;
    for (IPAddressConnectData& record : historydata) {
        record.SetScore(today);
        // Age divides a second time here, so that record adds only 1 / 5 = 0.2 to the address.
        score += record.score / std::max(1, today - record.day);
    }
}

void IPAddressHistoryData::AddHistory(int speed, int today) {
    if (historydata.empty() || historydata.front().day != today)
        historydata.insert(historydata.begin(), {.day = today});
    historydata.front().connectSpeeds.push_back(speed);
    if (historydata.size() > kMostDays) historydata.pop_back();
    SetScore(today);
}

void IPAddressHistory::AddHistory(const std::string& ip, int speed, int today) {
    auto address = std::ranges::find(ipAddresses, ip, &IPAddressHistoryData::ip);
    // The insertion invalidates iterators, so the search result is replaced by the new position.
    if (address == ipAddresses.end()) address = ipAddresses.insert(ipAddresses.begin(), {.ip = ip});
    address->AddHistory(speed, today);
}

// ---- Looking up ----

void IPRouter::Awake() {
    const engine::FileContent file = engine::PlayerData().Read(kHistory);
    if (const auto known = engine::FromJson<IPAddressHistory>(file.bytes, kHistory)) history = *known;
    // The stored scores date from the day of saving, and the records have aged since.
    for (IPAddressHistoryData& address : history.ipAddresses) address.SetScore(Today());
}

Async<IPRouter::IPAddressPing> IPRouter::Ping(std::string ip) {
    engine::LogInfo("ip:" + ip);
    IPAddressPing ping{ip};
    try {
        // If this throws, the speed stays -1, which the history counts as a failed attempt.
        ping.currentSpeed = co_await services::Network::Instance().Ping(ip);
    } catch (const services::ServiceError&) {
        // Other addresses may still answer.
    }
    co_return ping;
}

Async<std::string> IPRouter::IPAddressRouter(std::string domainOrIP) {
    const engine::Ref<IPRouter> self = this;
    std::vector<IPAddressPing> results;
    try {
        const auto addresses = services::Network::Instance().Resolve(domainOrIP);
        co_await engine::UntilOrTimeout(kTimeout, [addresses] { return addresses.IsDone(); });
        if (!addresses.IsDone()) throw services::ServiceError(domainOrIP + " isn't found in time");
        std::vector<Async<IPAddressPing>> pings;
        for (const std::string& address : addresses.Result()) pings.push_back(Ping(address));
        co_await engine::All(pings);
        for (const auto& ping : pings) results.push_back(ping.Result());
    } catch (const services::ServiceError& error) {
        engine::LogWarning(std::string("host error:") + error.what());
    }
    // The router may have been destroyed during the waits, so its members are off limits until
    // this check.
    if (!self || results.empty()) co_return "";
    SelectFastIP(results);
    co_return GetAnotherIP();
}

void IPRouter::SelectFastIP(const std::vector<IPAddressPing>& results) {
    std::vector<std::pair<std::string, double>> candidates;
    for (const IPAddressPing& ping : results) {
        // Recorded before the loop below, so that even a new address gets its history points: 200
        // ms on a first ping gives 45 + 10 = 55.
        history.AddHistory(ping.ip, ping.currentSpeed, Today());
        candidates.emplace_back(ping.ip, ping.Score());
    }
    for (const IPAddressHistoryData& address : history.ipAddresses) {
        const auto found = std::ranges::find(candidates, address.ip, &std::pair<std::string, double>::first);
        // An address that wasn't pinged this time competes with its history alone.
        if (found == candidates.end())
            candidates.emplace_back(address.ip, address.score);
        else
            found->second += address.score;
    }
    // std::sort could put addresses with equal scores into any order. These swaps always produce the same one.
    for (auto place = candidates.begin(); place != candidates.end(); ++place)
        for (auto later = place + 1; later != candidates.end(); ++later)
            if (later->second > place->second) std::swap(*place, *later);
    evaluetedIPs.clear();
    for (const auto& [ip, score] : candidates) evaluetedIPs.push_back(ip);
    used_ = 0;
    if (const auto status = engine::PlayerData().Write(kHistory, engine::ToJson(history)); !status)
        engine::LogWarning(status.text);
}

std::string IPRouter::GetAnotherIP() {
    // IPAddressRouter() has already taken the first entry. With two addresses, the next calls
    // return the second, an empty text, then the first again.
    if (used_ < evaluetedIPs.size()) return evaluetedIPs[used_++];
    used_ = 0;
    return "";
}

}  // namespace game
