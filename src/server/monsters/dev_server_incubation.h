#pragma once
// Eggs: they rest in an incubator until they hatch, for gems also sooner or without one, or they are sold.

#include "data/messages/monsters.h"
#include "data/records/player_incubator_data.h"
#include "server/core/request_handler.h"

namespace game {

class DevServerIncubation final
    : public ServerClass<DevServerIncubation, MBeginIncubation, MEndIncubation, MSkipIncubation,
                         MIncubationHatchery2xBooster, MSellEggs, MInstantHatching> {
public:
    // The player's slippers will warm his nests for so many seconds, and no longer for as many as before.
    static engine::Async<void> WarmNests(PlayerRecords player, double helpBefore, double helpNow);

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
