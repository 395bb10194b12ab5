#pragma once
// Picks the best of a server's addresses: those that answer soon now, and did so in the last days. What it learns stays
// on this device, in IPRouter.json.
//
//   const std::string address = co_await IPRouter::Instance()->IPAddressRouter("play.example");

#include <vector>

#include "core/base/singleton.h"
#include "engine/data/describe.h"

namespace game {

// What an address was like on one day.
struct IPAddressConnectData {
    std::vector<int> connectSpeeds;  // milliseconds; -1 where it didn't answer
    int day = 0;                     // since 1970
    double score = 0;

    double SuccessRate() const;
    void SetScore(int today);

    DESCRIBE(IPAddressConnectData, fields(connectSpeeds, day, score))
};

struct IPAddressHistoryData {
    std::string ip;
    std::vector<IPAddressConnectData> historydata;  // the latest seven days, the newest first
    double score = 0;

    void AddHistory(int speed, int today);
    void SetScore(int today);

    DESCRIBE(IPAddressHistoryData, fields(ip, historydata, score))
};

struct IPAddressHistory {
    std::vector<IPAddressHistoryData> ipAddresses;  // the newest first

    void AddHistory(const std::string& ip, int speed, int today);

    DESCRIBE(IPAddressHistory, fields(ipAddresses))
};

class IPRouter final : public MonoSingleton<IPRouter> {
public:
    // Over after some seconds at most. Empty when no address is known.
    engine::Async<std::string> IPAddressRouter(std::string domainOrIP);
    // The next best one of the last look-up. Empty after the last of them; then from the first again.
    std::string GetAnotherIP();

    struct IPAddressPing {
        std::string ip;
        int currentSpeed = -1;  // milliseconds; -1: no answer

        double Score() const;
    };
    // Settles the order: what answers now, and what is known from before.
    void SelectFastIP(const std::vector<IPAddressPing>& results);

    void Awake() override;

    DESCRIBE(IPRouter)

private:
    static engine::Async<IPAddressPing> Ping(std::string ip);

    IPAddressHistory history;
    std::vector<std::string> evaluetedIPs;  // the best first
    size_t used_ = 0;                       // how many of them were handed out
};

}  // namespace game
