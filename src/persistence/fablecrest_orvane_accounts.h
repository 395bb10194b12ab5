/*
 * Hands out cloud functions by name: the getters pass a fixed name, or one with the environment's
 * ending, to GetFunction of the base class, which joins it to ProjectFunctions. That pointer is
 * null until StartServices has run, so the getters are of use after InitialiseAccountsAsync has
 * finished. Where a name depends on the environment, that is read at the time of the call.
 */
#pragma once
// The accounts of this game: what they ask the player, and which functions of the cloud the game has.

#include "persistence/orvane_accounts.h"

namespace game {

// SystemKindOf in the source file builds this class for whoever asks for OrvaneAccounts, which is
// why the base's Instance() can be cast to it.
class FablecrestOrvaneAccounts final : public OrvaneAccounts {
public:
    static FablecrestOrvaneAccounts* TypedInstance() {
        // Null while there are no accounts, and also when the running ones are of another class.
        return IsNull() ? nullptr : dynamic_cast<FablecrestOrvaneAccounts*>(Instance());
    }

    engine::Async<void> ShowStartupPrompt() override;

    // ---- Functions of the cloud ----
    // Those with a "Dev" are for all players but those of the live game.

    CloudFunction GetUserFeedbackFunction() const { return GetFunction("sendUserFeedback"); }
    CloudFunction GetRegionFunction() const { return GetFunction("getRegion"); }
    CloudFunction GetReportProfaneNameFunction() const { return GetFunction("reportProfaneName"); }

    CloudFunction GetCacheUserSaveFunction() const { return GetFunction("cacheUserSave"); }
    CloudFunction GetLoadCachedSaveFunction() const { return GetFunction("loadCachedSave"); }
    CloudFunction GetDeleteCachedSaveFunction() const { return GetFunction("deleteCachedSave"); }
    CloudFunction GetCachedSaveListFunction() const { return GetFunction("getCachedSaveList"); }

    // The getter doesn't look at the environment: whoever calls it picks between the plain
    // function and its Dev twin.
    CloudFunction GetPvPPlayerFunction() const { return GetFunction("getPvPPlayerList"); }
    CloudFunction GetPvPPlayerDevFunction() const { return GetFunction("getPvPPlayerDev"); }
    CloudFunction GetSeasonalLeaderboardFunction() const { return GetFunction("getSeasonalTopPlayers"); }
    CloudFunction GetSeasonalLeaderboardDevFunction() const { return GetFunction("getSeasonalTopPlayersDev"); }
    CloudFunction GetGlobalLeaderboardFunction() const { return GetFunction("getGlobalTopPlayers"); }
    CloudFunction GetGlobalLeaderboardDevFunction() const { return GetFunction("getGlobalTopPlayersDev"); }
    CloudFunction GetRegionalLeaderboardFunction() const { return GetFunction("getRegionalTopPlayers"); }
    CloudFunction GetRegionalLeaderboardDevFunction() const { return GetFunction("getRegionalTopPlayersDev"); }
    CloudFunction GetResetUserLeaderboardRanksFunction() const { return GetFunction("resetUserLeaderboardDailyRanks"); }
    CloudFunction GetUpdateGlobalLeaderboardFunction() const {
        return GetFunction("saveUserSeasonTrophiesInGlobalLeaderboard");
    }
    // Despite their Set, these three return a function like the getters above and change nothing
    // themselves.
    CloudFunction SetFakeSeasonLeaderboardFunction() const { return GetFunction("addFakeSeasonTopPlayers"); }
    CloudFunction SetFakeGlobalLeaderboardFunction() const { return GetFunction("addFakeGlobalTopPlayers"); }
    CloudFunction SetFakeRegionLeaderboardFunction() const { return GetFunction("addFakeRegionTopPlayers"); }

    // Unlike with the leaderboards, the ending is chosen here, and the live game has one too: QA
    // gives "addFactionReputationQA", LIVE "addFactionReputationLive".
    CloudFunction GetFactionAddPointsFunction() const { return GetFunction("addFactionReputation" + Players()); }
    CloudFunction GetFactionAddMemberFunction() const { return GetFunction("addFactionMember" + Players()); }

    DESCRIBE(FablecrestOrvaneAccounts, base(OrvaneAccounts))

private:
    static std::string Players();  // "Live", "QA" or "Dev"
};

}  // namespace game
