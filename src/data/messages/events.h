/*
 * Declares the messages that begin, advance and end timed events, and hand out what they give.
 * Requests about the seasonal event have no fields, so the client doesn't say which event it
 * means, while calendar claims and challenge claims name theirs. Success starts as true in these
 * replies, so a handler that refuses must clear it. Reputation takes two messages:
 * MFactionAddReputation has no reply, and MFactionAddedUpdate has no request and brings the amount
 * separately.
 */
#pragma once
// Messages about seasonal and challenge events, login calendars, and the seasons of factions.

#include <memory>

#include "content/catalogue/reward_data.h"
#include "core/messages/define.h"

namespace game {

// A shared_ptr member needs only this declaration, but code that creates or reads the creature
// needs the full class. The fields below write game::MonsterData because they are themselves
// called MonsterData, and a name can't change its meaning inside a struct. The pointer is null
// until a handler fills it.
class MonsterData;
// Used by the request of MActivateCalendar alone, where the pointer also starts as null.
class PlayerActiveCalendarData;

// clang-format off

// ---- Seasonal events ----

MESSAGE(MBeginSeasonalEvent, REQUEST() REPLY(unsigned BeginingSeasonEvent = 0;))
MESSAGE(MEndSeasonalEvent, REQUEST() REPLY(unsigned EndingSeasonEvent = 0;))
MESSAGE(MBoostSeasonalEvent, REQUEST() REPLY(bool Success = true; std::string Chest; std::vector<RewardData> Rewards;))
MESSAGE(MSumonSeasonalEvent, REQUEST() REPLY(bool Success = true; std::shared_ptr<game::MonsterData> MonsterData;))
// The player has summoned the creature of the event, or sent it away.
MESSAGE(MConfirmedSeasonalEventEnd, REQUEST() REPLY(bool Success = true;))

// ---- Challenge events ----

MESSAGE(MBeginChallengeEvent, REQUEST() REPLY(unsigned BeginingSeasonEvent = 0;))
MESSAGE(MEndChallengeEvent, REQUEST() REPLY())
MESSAGE(MChallengeEventVerify, REQUEST() REPLY())
MESSAGE(MClaimChallengeEventChallenge,
    REQUEST(int ChallengePID = 0;)
    REPLY(bool Success = true; std::string Chest; std::vector<RewardData> Rewards;))
MESSAGE(MSumonChallengeEvent,
    REQUEST(bool FromLastChance = true;)
    REPLY(bool Success = true; std::shared_ptr<game::MonsterData> MonsterData; std::string Chest;
          std::vector<RewardData> Rewards;))

// ---- Login calendars ----

MESSAGE(MActivateCalendar,
    REQUEST(std::shared_ptr<PlayerActiveCalendarData> pacd;)
    REPLY(int CalendarPID = 0; bool FirstActivatedCalendar = false;))
MESSAGE(MClaimCalendarDay,
    REQUEST(int CalendarID = 0;)
    REPLY(
        int DayClaimed = 0;
        bool CalendarFinished = false;
        std::vector<RewardData> Rewards;
        std::string Chest;
        std::shared_ptr<game::MonsterData> MonsterData;
        int CalendarPID = 0;))
MESSAGE(MResetCalendar, REQUEST(int CalendarPID = 0;) REPLY())
MESSAGE(MClaimLoginReward,
    REQUEST(unsigned LoginEventTID = 0; int LoginEventRewardIdx = 0;)
    REPLY(int LastClaimedDayIndex = 0; int64_t LastClaimedTimestamp = 0; std::vector<RewardData> Results;))

// ---- Factions ----

MESSAGE(MFactionChooseFaction, REQUEST(unsigned FactionPID = 0;) REPLY(unsigned FactionPID = 0;))
MESSAGE(MFactionAddReputation, REQUEST(int Amount = 0;))
MESSAGE(MFactionAddedUpdate, REPLY(int Amount = 0; std::string Season;))  // reputation that has just been added
MESSAGE(MFactionCheckSeasonRewards,
    REQUEST()
    REPLY(std::string FactionData; bool ShowSeasonRewards = false, Won = false; std::string RewardChest, SeasonID;
          std::vector<RewardData> Rewards;))

// clang-format on

}  // namespace game
