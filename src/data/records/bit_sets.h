#pragma once
// What the player has done, as flags by id: tutorials, creatures seen, medals of battles. The sets grow as needed, and
// files hold them as lists of 32-bit words, the lowest bit first.

#include <vector>

#include "engine/data/describe.h"

namespace game {

struct BitArrayWrapper {
    std::vector<bool> Array;

    bool GetBit(int bitToGet) const;  // false beyond the end
    void SetBit(int bitToSet);
    void ClearBit(int bitToSet);
};

// From worst to best. CompletedStarless is for battles that give no medals.
DESCRIBED_ENUM(MedalQuality, Incomplete, Bronze, Silver, Gold, CompletedStarless)

// The medals of all battles of one difficulty on one path of the map. Each medal takes three bits, one in each set.
struct TierProgressArray {
    BitArrayWrapper TierProgress, TierQuality, TierStarless;

    void SetBattleMedal(int battleID, MedalQuality medalQuality);
    MedalQuality GetHighestMedalQuality(int battleID) const;
    bool IsBattleComplete(int battleID) const { return TierProgress.GetBit(battleID) || TierQuality.GetBit(battleID); }
    void GetMedalCount(int& bronze, int& silver, int& gold) const;  // adds to the arguments
    void UpgradeAllToGold();                                        // for every battle that is complete
    int GetHighestSetBit() const;                                   // the last battle that is complete; -1: none
};

}  // namespace game

template <>
struct engine::Codec<game::BitArrayWrapper> {
    static void Read(game::BitArrayWrapper& bits, Reader& in);
    static void Write(const game::BitArrayWrapper& bits, Writer& out);
};
