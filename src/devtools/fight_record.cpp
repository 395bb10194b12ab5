/*
 * Turns a fight into a line of numbers and back. Begin takes the battle and the team from the
 * player's current data, Write prints them, and Read parses the same order of fields, so the two
 * formats must change together.
 */
#include "devtools/fight_record.h"

#include "battle/battle_loader.h"
#include "content/tables/battle_table_entry.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/monster_data.h"
#include "data/records/user_data.h"

namespace game {

// Leaves number, is_won and evening at their defaults; the caller has to fill them in.
FightRecord FightRecord::Begin() {
    const UserData& user = *DataLayer::Instance()->UserGameData;
    FightRecord fight = {.tier = int(user.CurrentBattleTier()),
                         .battle = BattleLoader::Instance()->BattleEntry->PID,
                         .strength = user.UserTeamData.GetCurrentTeamRating()};
    auto place = fight.team.begin();
    for (const int id : user.UserTeamData.GetCurrentTeamData()->Members) {
        const auto monster = id < 0 ? nullptr : MonsterCollection::Instance()->GetMonsterData(id);
        // Skipped members leave no gap: ids -1, 7, 9 fill the first two places, and the third
        // stays Unset. Members beyond the third are dropped.
        if (!monster || place == fight.team.end()) continue;
        const MonsterInitData& own = *monster->InitData;
        *place++ = {.species = monster->TID,
                    .level = monster->Level,
                    .grade = monster->Grade,
                    .boost = (own.BoostAttack + own.BoostHealth + own.BoostAbility) / 3,
                    .runes = {own.rune_1, own.rune_2, own.rune_3}};
    }
    return fight;
}

void FightRecord::Write(FILE* table) const {
    std::fprintf(table, "%d %d %d %d %d %d", tier, battle, number, is_won, evening, strength);
    // Empty places are written too, because Read expects three monsters. The boost is rounded to
    // three decimals, so 0.12345 comes back as 0.123.
    for (const StandaloneBattle::Monster& monster : team)
        std::fprintf(table, "  %u %d %d %.3f %u %u %u", monster.species, monster.level, int(monster.grade),
                     monster.boost, monster.runes[0], monster.runes[1], monster.runes[2]);
}

std::optional<FightRecord> FightRecord::Read(const char* line) {
    FightRecord fight;
    int is_won = 0, length = 0;
    // The %n stores how many characters were read but doesn't count as a field, hence 6 and not 7.
    if (std::sscanf(line, "%d %d %d %d %d %d%n", &fight.tier, &fight.battle, &fight.number, &is_won, &fight.evening,
                    &fight.strength, &length) != 6)
        return {};
    fight.is_won = is_won;
    for (StandaloneBattle::Monster& monster : fight.team) {
        int grade = 0, more = 0;
        // Moves on by what the previous scan consumed, so each monster is read from where the last
        // one ended.
        line += length;
        // One incomplete monster makes the whole line invalid. Text after the third is ignored,
        // which lets callers of Write add their own.
        if (std::sscanf(line, "%u %d %d %f %u %u %u%n", &monster.species, &monster.level, &grade, &monster.boost,
                        &monster.runes[0], &monster.runes[1], &monster.runes[2], &more) != 7)
            return {};
        monster.grade = MonsterGrade(grade);
        length = more;
    }
    return fight;
}

}  // namespace game
