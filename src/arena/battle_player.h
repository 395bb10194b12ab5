#pragma once
// The card of a player in the arena, with their profile and their teams.

#include <string>
#include <vector>

#include "combat/hud/arena_banner.h"

namespace game {

class BattlePlayer final : public engine::Component {
public:
    engine::Ref<engine::Image> AvatarImage, RegionFlag;
    engine::Ref<engine::Text> Name, TeamRating, Trophies;
    std::vector<engine::Ref<BannerArenaTeams>> Rounds;

    void ShowSelf();      // the player's own profile, without the teams
    void ShowOpponent();  // the current opponent's profile, without the teams

    void SetName(const std::string& name);
    void SetTrophies(int trophies);
    void SetTeamRating(int rating);
    void SetRegion(const std::string& region);
    void SetAvatar(const std::string& avatar);
    void SetRound(int round, bool isPlayer);  // shows the team of a round; the first one is 1
    void ClearImages();

    DESCRIBE(BattlePlayer, base(Component), fields(AvatarImage, RegionFlag, Name, TeamRating, Trophies),
             optional(Rounds))
};

}  // namespace game
