#pragma once
// What the player sees when his team has fallen: what the battle could have given, a word of advice, and the choice to
// go on or to leave. The same screen asks him when he wants to give up.

#include <string>
#include <vector>

#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace game {

struct BattleTableEntry;
class ChestRewardCard;
class TeamOption;
struct TeamHelp;

class DefeatScreen : public engine::Component {
public:
    engine::Ref<engine::Text> HintText, Title;
    engine::Ref<engine::Text> ReviveAmount;  // what going on costs; only where one can
    engine::Ref<engine::Image> ChestImage;
    engine::Ref<engine::Object> RewardsPanel;
    // Ways out of here: to what makes the team stronger, once there is such a place, and to an easier battle.
    engine::Ref<engine::Object> EnhanceWay, EasierWay;
    std::vector<engine::Ref<engine::Object>> Choices;  // what he can do now
    engine::Ref<engine::Canvas> ParentCanvas;
    std::vector<engine::Ref<TeamOption>> TeamMonsters;
    std::vector<engine::Ref<ChestRewardCard>> Cards;
    bool Populated = false;

    // Once in a battle: what it could have given.
    void Initialise(const std::string& commonRewardsTableName, const std::string& chestName,
                    const BattleTableEntry& battleData);
    void ShowHelp(const TeamHelp& help);
    void OnClickChest();

    void OnEnable() override;

    DESCRIBE(DefeatScreen, base(Component),
             fields(HintText, Title, ReviveAmount, ChestImage, RewardsPanel, EnhanceWay, EasierWay, ParentCanvas,
                    Choices, TeamMonsters),
             method(OnClickChest))

private:
    void ShowPossibleRewards(const std::string& table);
    void ShowChest(const std::string& name);
    void ShowTeam();
};

class SurrenderScreen final : public DefeatScreen {
public:
    bool IsSurrenderPressed = false;  // the player has given up; a second tap does nothing

    DESCRIBE(SurrenderScreen, base(DefeatScreen))
};

}  // namespace game
