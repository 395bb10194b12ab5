#pragma once
// Eggs can be sold, or hatched: slowly in an incubator, or immediately for gems, with or without an incubator.

#include "data/messages/monsters.h"
#include "data/records/player_incubator_data.h"
#include "server/core/request_handler.h"

namespace game {

class DevServerIncubation final
    : public ServerClass<DevServerIncubation, MBeginIncubation, MEndIncubation, MSkipIncubation,
                         MIncubationHatchery2xBooster, MSellEggs, MInstantHatching> {
public:
    // Updates all hatching times when the booster that shortens them begins, or is ended early. The arguments are the
    // seconds that the booster had left before that, and has left now.
    static engine::Async<void> UpdateHatchingTimes(PlayerRecords player, double helpBefore, double helpNow);

    DESCRIBE(DevServerIncubation)

private:
    Reply<MBeginIncubation> Serve(MBeginIncubation::CMsg request, PlayerRecords player) override;
    Reply<MEndIncubation> Serve(MEndIncubation::CMsg request, PlayerRecords player) override;
    Reply<MSkipIncubation> Serve(MSkipIncubation::CMsg request, PlayerRecords player) override;
    Reply<MIncubationHatchery2xBooster> Serve(MIncubationHatchery2xBooster::CMsg request,
                                              PlayerRecords player) override;
    Reply<MSellEggs> Serve(MSellEggs::CMsg request, PlayerRecords player) override;
    Reply<MInstantHatching> Serve(MInstantHatching::CMsg request, PlayerRecords player) override;
};

}  // namespace game
