/*
 * Counts tokens by battle, separately for each difficulty, and converts the counts of one
 * difficulty to and from a single text.
 */
#include "data/records/monster_token_progression.h"

#include "engine/base/text.h"

namespace game {

namespace {

// By BattleTier.
constexpr MonsterTokenTierProgression MonsterTokenProgression::* kTiers[] = {
    &MonsterTokenProgression::MonsterTokenProgressionT1, &MonsterTokenProgression::MonsterTokenProgressionT2,
    &MonsterTokenProgression::MonsterTokenProgressionT3};

}  // namespace

void MonsterTokenProgression::AddMonsterToken(const MonsterTokenOnNode& grant) {
    // The cast would turn a negative tier into a huge number, so one comparison covers both ends
    // of kTiers. A grant for another tier is ignored.
    if (size_t(grant.BattleTier) >= std::size(kTiers)) return;
    (this->*kTiers[size_t(grant.BattleTier)]).MonsterTokensOnNode[grant.BattleId] += grant.Quantity;
}

int MonsterTokenProgression::GetMonsterTokenCount(BattleTier tier, int battleId) const {
    if (size_t(tier) >= std::size(kTiers)) return 0;
    const int* count = (this->*kTiers[size_t(tier)]).MonsterTokensOnNode.Find(battleId);
    return count ? *count : 0;
}

}  // namespace game

void engine::Codec<game::MonsterTokenTierProgression>::Read(game::MonsterTokenTierProgression& tier, Reader& in) {
    tier.MonsterTokensOnNode.Clear();
    for (const std::string& entry : Split(in.Text(), ';', Empty::Drop)) {
        const std::vector<std::string> sides = Split(entry, '=');
        // Both calls work on whatever Split returns: "12" would give 12 for both sides, and
        // "1=2=3" would give 1 and 3. Only the size check below rejects these.
        const auto battle = ParseNumber<int>(sides.front()), count = ParseNumber<int>(sides.back());
        if (sides.size() != 2 || !battle || !count) {
            in.Report("\"" + entry + "\" isn't a number of tokens; expected BATTLE=NUMBER");
            // A bad entry costs only itself; the rest of the text is still read.
            continue;
        }
        tier.MonsterTokensOnNode[*battle] = *count;
    }
}

void engine::Codec<game::MonsterTokenTierProgression>::Write(const game::MonsterTokenTierProgression& tier,
                                                             Writer& out) {
    std::string text;
    // The last pair gets a semicolon too. Read drops the empty piece that this leaves at the end.
    for (const auto& [battle, count] : tier.MonsterTokensOnNode) text += ToText(battle) + "=" + ToText(count) + ";";
    out.Put(text);
}
