#pragma once
// What the screens of the arena have in common: it opens and closes the main screen, requests a season, keeps the
// opponents that were found, reports the result of an interrupted battle, and has the pictures of leagues, flags and
// avatars.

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

    engine::Ref<game::ArenaView> ArenaView;                // null unless the screen is loaded
    const ContentLeagueData* CurrentLeagueData = nullptr;  // the league that was shown last; not read at present

    engine::Event<TutorialCompletionType> OnArenaButtonsTapped;  // for tutorials

    // Returns the rating of the player's teams, as far as they fight in the current league.
    static int GetTeamRating();

    // ---- Opponents ----
    std::vector<PlayerRequestResponse> RequestedPlayers;      // found by the search; the first one is shown next
    std::vector<std::string> AlreadyPlayedOrSeenFakePlayers;  // names of opponents that aren't offered again yet
    void RememberPlayer(const std::string& name);             // so that this opponent isn't offered again soon
    std::optional<PlayerRequestResponse> GetRequestedPlayer(bool removePlayer);
    void RemoveRequestedPlayer(const PlayerRequestResponse& player);
    void ClearRequestedPlayers() { RequestedPlayers.clear(); }

    // ---- Pictures, by the names in the records. Empty or null if there is none ----
    engine::Sprite GetRegionSprite(const std::string& region) const;
    engine::Sprite GetFlagSprite(const std::string& flag) const;
    engine::Sprite GetArenaSprite(const std::string& arenaName) const;  // a league's sign
    engine::Sprite GetAvatarSprite(const std::string& avatarName) const;
    engine::Sprite GetAvatarIconSprite(const std::string& avatarName) const;   // a small one
    const engine::Object* GetArenaPrefab(const std::string& arenaName) const;  // a league's sign as an object to copy

    engine::Routine LoadStateData() override;
    engine::Routine UnloadStateData() override;
    void OnEnterState(State::PvPArena, State::Type previousState) override;
    void OnExitState(State::PvPArena, State::Type nextState) override;

    DESCRIBE(PvPArenaSystem)

private:
    void OnSingletonDestroy() override;
    engine::Routine AssignSeason();
    engine::Routine TellOfLastFight();
    engine::Routine Handle(MAssignSeason::SMsg reply) override;
    engine::Routine Handle(MPvPBattleResult::SMsg reply) override;
    void HandleGlobalSeasonChanged(const DataLayer::LeaderboardSeasonArgs&);
    void HandleGlobalDayChanged(const DataLayer::LeaderboardDayArgs&);

    engine::TaskHandle assigning_;
};

// Replaces the badge in this place with a copy of `badge`. Null only removes the old one.
void HangBadge(const engine::Ref<engine::Object>& place, const engine::Object* badge);

}  // namespace game
