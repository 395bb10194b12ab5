#pragma once
// The server's side of the two houses. The cloud counts their members, and their points in each season.

#include "data/messages/events.h"
#include "data/records/faction_data.h"
#include "server/core/request_handler.h"

namespace game {

class DevServerFaction final
    : public ServerClass<DevServerFaction, MFactionChooseFaction, MFactionCheckSeasonRewards, MFactionAddReputation> {
public:
    // The seasons in the result begin with the latest. There are none if no house has points in the current season.
    static engine::Async<std::shared_ptr<FactionData>> GetFactionData();
    static engine::Async<void> AddFactionMember(unsigned faction);
    // Adds points to the player's house and contribution. The smaller house gets more for the same amount. If you load
    // records of the player before this call, fetch `standings` first: otherwise all requests wait for the cloud.
    static engine::Async<void> AddFactionReputation(PlayerRecords player, int amount,
                                                    std::shared_ptr<FactionData> standings = nullptr);
    // Reports to the cloud what was still unreported when the game was closed. Call it before the winner is determined.
    static engine::Async<void> ReportWhatIsLeft(std::string userID);

    DESCRIBE(DevServerFaction)

private:
    Reply<MFactionChooseFaction> Serve(MFactionChooseFaction::CMsg request, PlayerRecords player) override;
    Reply<MFactionCheckSeasonRewards> Serve(MFactionCheckSeasonRewards::CMsg request, PlayerRecords player) override;
    Reply<MFactionAddReputation> Serve(MFactionAddReputation::CMsg request, PlayerRecords player) override;
};

}  // namespace game
