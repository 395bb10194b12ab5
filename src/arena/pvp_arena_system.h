#pragma once
// The arena between its screens: it opens and closes the first one, asks for a season, keeps those who were found, says
// what became of the last fight, and has the pictures of leagues, flags and Keepers.

#include "content/types/states.h"
#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "data/layer/data_layer.h"
#include "data/messages/arena.h"
#include "data/records/player_request_response.h"
#include "engine/core/event.h"
#include "engine/draw/sprite.h"
#include "navigation/state_handlers.h"

namespace game {

class ArenaView;
class ContentLeagueData;
enum class TutorialCompletionType;

class PvPArenaSystem final
    : public ListenerHandlerSingleton<PvPArenaSystem, IMessageHandler<MAssignSeason, MsgSender::Server>,
                                      IMessageHandler<MPvPBattleResult, MsgSender::Server>,
                                      IStateHandler<State::PvPArena>, IStateDataHandler<State::PvPArena>> {
public:
    void Initialise();

    engine::Ref<game::ArenaView> ArenaView;                // while the screen is loaded
    const ContentLeagueData* CurrentLeagueData = nullptr;  // the one that was shown last

    engine::Event<TutorialCompletionType> OnArenaButtonsTapped;  // for tutorials

    bool SearchesOnEnter = false;  // whoever has just fought wants to meet the next one

    // Of the player's teams that fight in his league.
    static int GetTeamRating();

    // ---- Who was found ----
    std::vector<PlayerRequestResponse> RequestedPlayers;      // the first one is the next to show
    std::vector<std::string> AlreadyPlayedOrSeenFakePlayers;  // lately, the last one at the end: not offered again yet
    void RememberPlayer(const std::string& name);             // whom he has fought, or sent away
    std::optional<PlayerRequestResponse> GetRequestedPlayer(bool removePlayer);
    void RemoveRequestedPlayer(const PlayerRequestResponse& player);
    void ClearRequestedPlayers() { RequestedPlayers.clear(); }

    // ---- By the names that records hold; none where there is no such picture or badge ----
    engine::Sprite GetRegionSprite(const std::string& region) const;
    engine::Sprite GetFlagSprite(const std::string& flag) const;
    engine::Sprite GetArenaSprite(const std::string& arenaName) const;  // a league's sign
    engine::Sprite GetAvatarSprite(const std::string& avatarName) const;
    engine::Sprite GetAvatarIconSprite(const std::string& avatarName) const;   // a small one
    const engine::Object* GetArenaPrefab(const std::string& arenaName) const;  // a league's sign that glitters; copy it

    engine::Routine LoadStateData() override;
    engine::Routine UnloadStateData() override;
    void OnEnterState(State::PvPArena, State::Type previousState) override;
    void OnExitState(State::PvPArena, State::Type nextState) override;

    DESCRIBE(PvPArenaSystem)

private:
    void OnSingletonDestroy() override;
    engine::Routine SearchWhenFree();
    engine::Routine AssignSeason();
    engine::Routine TellOfLastFight();
    engine::Routine Handle(MAssignSeason::SMsg reply) override;
    engine::Routine Handle(MPvPBattleResult::SMsg reply) override;
    void HandleGlobalSeasonChanged(const DataLayer::LeaderboardSeasonArgs&);
    void HandleGlobalDayChanged(const DataLayer::LeaderboardDayArgs&);

    engine::TaskHandle assigning_;
};

// Hangs up a copy of it where another one may hang. Null takes that down.
void HangBadge(const engine::Ref<engine::Object>& place, const engine::Object* badge);

}  // namespace game
