#pragma once
// Picks the best of a server's addresses, by how fast they answer now, and how reliably they have answered in the last
// days. This history is stored on the device, in IPRouter.json. The game doesn't use this class at present.
//
//   const std::string address = co_await IPRouter::Instance()->IPAddressRouter("play.example");

#include <vector>

#include "core/base/singleton.h"
#include "engine/data/describe.h"

namespace game {

// The results for an address on one day.
struct IPAddressConnectData {
    std::vector<int> connectSpeeds;  // milliseconds; -1: no answer
    int day = 0;                     // days since 1970
    double score = 0;

    double SuccessRate() const;
    void SetScore(int today);

    DESCRIBE(IPAddressConnectData, fields(connectSpeeds, day, score))
};

struct IPAddressHistoryData {
    std::string ip;
    std::vector<IPAddressConnectData> historydata;  // of the latest seven days with results, the newest first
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
    // Returns the best known address, after a few seconds at most. It can be from an earlier look-up, even of another
    // name. Empty if the name can't be resolved.
    engine::Async<std::string> IPAddressRouter(std::string domainOrIP);
    // Returns the next best of all known addresses, and an empty text after the last one. Then it starts again.
    std::string GetAnotherIP();

    struct IPAddressPing {
        std::string ip;
        int currentSpeed = -1;  // milliseconds; -1: no answer

        double Score() const;
    };
    // Sorts all known addresses by these results and by the history.
    void SelectFastIP(const std::vector<IPAddressPing>& results);

    void Awake() override;

    DESCRIBE(IPRouter)

private:
    static engine::Async<IPAddressPing> Ping(std::string ip);

    IPAddressHistory history;
    std::vector<std::string> evaluetedIPs;  // the best first
    size_t used_ = 0;                       // how many of them GetAnotherIP() has returned
};

}  // namespace game
