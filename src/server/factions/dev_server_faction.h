#pragma once
// The two houses, as the cloud counts them: members, and points of each season.

#include "data/messages/events.h"
#include "data/records/faction_data.h"
#include "server/core/request_handler.h"

namespace game {

class DevServerFaction final
    : public ServerClass<DevServerFaction, MFactionChooseFaction, MFactionCheckSeasonRewards, MFactionAddReputation> {
public:
    // The latest seasons first. None before anybody has won points in the present one.
    static engine::Async<std::shared_ptr<FactionData>> GetFactionData();
    static engine::Async<void> AddFactionMember(unsigned faction);
    // To the player's house, and to what he has done for it this season. The smaller house gets more for the same.
    // Who holds records of the player has asked for the standings before: the cloud may take its time.
    static engine::Async<void> AddFactionReputation(PlayerRecords player, int amount,
                                                    std::shared_ptr<FactionData> standings = nullptr);
    // What the houses haven't heard of yet, because the game ended too early. Before anybody asks who has won.
    static engine::Async<void> ReportWhatIsLeft(std::string userID);

    DESCRIBE(DevServerFaction)

private:
    Reply<MFactionChooseFaction> Serve(MFactionChooseFaction::CMsg request, PlayerRecords player) override;
    Reply<MFactionCheckSeasonRewards> Serve(MFactionCheckSeasonRewards::CMsg request, PlayerRecords player) override;
    Reply<MFactionAddReputation> Serve(MFactionAddReputation::CMsg request, PlayerRecords player) override;
};

}  // namespace game
