/*
 * Registers the record types of the content catalogue, which all come in through one header.
 */
#include "content/content_records.h"

namespace game {

REGISTER(ContentMonsterData, ContentTBDraftData, ContentFactionData, ContentAchievementData, ContentGachaData,
         ContentBoosterData, ContentRuneData, ContentLeagueData, ContentTrophyRoadData, ContentSeasonLeaderboardData)

}  // namespace game
