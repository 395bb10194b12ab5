/*
 * Stores one bit per battle in growing sets, and combines three such sets into medals.
 * SetBattleMedal splits a medal into its bits, and GetHighestMedalQuality puts them together again
 * for the counts and upgrades. The codecs at the end pack a set into 32-bit words and back.
 */
#include "data/records/bit_sets.h"

#include <algorithm>
#include <array>

#include "content/util/extension_methods.h"

namespace game {
namespace {

struct MedalBits {
    bool progress, quality, starless;
};
// Indexed by MedalQuality. The first two columns are its binary digits: 3 is stored as {1, 1, 0}
// and read back as 1 + 2 * 1.
constexpr std::array<MedalBits, 5> kMedalBits = {{{0, 0, 0}, {1, 0, 0}, {0, 1, 0}, {1, 1, 0}, {1, 1, 1}}};

void Write(BitArrayWrapper& bits, int id, bool value) {
    value ? bits.SetBit(id) : bits.ClearBit(id);
}

}  // namespace

bool BitArrayWrapper::GetBit(int bitToGet) const {
    return ExtensionMethods::GetBitSafe(Array, bitToGet);
}
void BitArrayWrapper::SetBit(int bitToSet) {
    ExtensionMethods::SetBitSafe(Array, bitToSet);
}
void BitArrayWrapper::ClearBit(int bitToSet) {
    SetBit(bitToSet);  // grows the set if necessary
    if (bitToSet >= 0) Array[size_t(bitToSet)] = false;
}

// Replaces the old medal, even by a lower one. All three sets are written, so that no bit of the
// old medal remains.
void TierProgressArray::SetBattleMedal(int battleID, MedalQuality medalQuality) {
    // The cast makes a negative value huge, so this one test covers both ends.
    if (size_t(medalQuality) >= kMedalBits.size()) return;
    const MedalBits& medal = kMedalBits[size_t(medalQuality)];
    Write(TierProgress, battleID, medal.progress);
    Write(TierQuality, battleID, medal.quality);
    Write(TierStarless, battleID, medal.starless);
}

MedalQuality TierProgressArray::GetHighestMedalQuality(int battleID) const {
    if (TierStarless.GetBit(battleID)) return MedalQuality::CompletedStarless;
    return MedalQuality(TierProgress.GetBit(battleID) + 2 * TierQuality.GetBit(battleID));
}

// Adds to what the caller passes in, so the counts must start at 0 for a plain total.
void TierProgressArray::GetMedalCount(int& bronze, int& silver, int& gold) const {
    for (int id = 0; id < int(TierProgress.Array.size()); ++id) {
        const MedalQuality medal = GetHighestMedalQuality(id);
        bronze += medal == MedalQuality::Bronze;
        silver += medal == MedalQuality::Silver;
        gold += medal == MedalQuality::Gold;
    }
}

void TierProgressArray::UpgradeAllToGold() {
    for (int id = 0; id < int(TierProgress.Array.size()); ++id)
        if (IsBattleComplete(id)) SetBattleMedal(id, MedalQuality::Gold);
}

int TierProgressArray::GetHighestSetBit() const {
    using ExtensionMethods::GetHighestSetBit;
    return std::max({GetHighestSetBit(TierProgress.Array), GetHighestSetBit(TierQuality.Array),
                     GetHighestSetBit(TierStarless.Array)});
}

}  // namespace game

void engine::Codec<game::BitArrayWrapper>::Read(game::BitArrayWrapper& bits, Reader& in) {
    std::vector<int32_t> words;
    Codec<std::vector<int32_t>>::Read(words, in);
    // The size comes back as a multiple of 32: a set of 33 bits is written as two words and read
    // as 64 bits.
    bits.Array.assign(words.size() * 32, false);
    for (size_t i = 0; i < bits.Array.size(); ++i) bits.Array[i] = uint32_t(words[i / 32]) >> (i % 32) & 1;
}

void engine::Codec<game::BitArrayWrapper>::Write(const game::BitArrayWrapper& bits, Writer& out) {
    std::vector<uint32_t> words((bits.Array.size() + 31) / 32);
    // The lowest bit comes first, as in Read: bit 37 is bit 5 of word 1. The unsigned type keeps
    // the shift to bit 31 well defined.
    for (size_t i = 0; i < bits.Array.size(); ++i) words[i / 32] |= uint32_t(bits.Array[i]) << (i % 32);
    Codec<std::vector<int32_t>>::Write({words.begin(), words.end()}, out);
}
