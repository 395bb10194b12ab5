#pragma once
// The screen after a defeat in the story: what the battle could have given, some advice, and the choice to revive the
// team or to leave. A variant of it, SurrenderScreen, opens when the player wants to give up, also in the arena.

#include <string>
#include <vector>

#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace game {

struct BattleTableEntry;
class ChestRewardCard;
class TeamOption;

class DefeatScreen : public engine::Component {
public:
    engine::Ref<engine::Text> HintText, Title;
    engine::Ref<engine::Text> ReviveAmount;  // price of a revival; null on the SurrenderScreen
    engine::Ref<engine::Image> ChestImage;
    engine::Ref<engine::Object> RewardsPanel;
    engine::Ref<engine::Object> EnhanceWay;  // button for raising creatures; hidden while none of the team can grow
    engine::Ref<engine::Object> TeamWay;     // button for choosing another team; hidden until that is open
    engine::Ref<engine::Object> EasierWay;   // button for an earlier battle
    std::vector<engine::Ref<engine::Object>> Choices;  // buttons that appear once the player has stopped tapping
    engine::Ref<engine::Canvas> ParentCanvas;
    std::vector<engine::Ref<TeamOption>> TeamMonsters;
    std::vector<engine::Ref<ChestRewardCard>> Cards;
    bool Populated = false;

    // Fills the screen; later calls in the same battle do nothing.
    void Initialise(const std::string& commonRewardsTableName, const std::string& chestName,
                    const BattleTableEntry& battleData);
    void OnClickChest();

    void OnEnable() override;

    DESCRIBE(DefeatScreen, base(Component),
             fields(HintText, Title, ReviveAmount, ChestImage, RewardsPanel, EnhanceWay, TeamWay, EasierWay, Choices,
                    TeamMonsters),
             optional(ParentCanvas), method(OnClickChest))

private:
    void ShowPossibleRewards(const std::string& table);
    void ShowChest(const std::string& name);
    void ShowTeam();
    void RemoveUselessWays(const BattleTableEntry& lost);
};

class SurrenderScreen final : public DefeatScreen {
public:
    bool IsSurrenderPressed = false;  // the player has given up

    DESCRIBE(SurrenderScreen, base(DefeatScreen),
             optional(Choices, EasierWay, EnhanceWay, TeamWay, HintText, ReviveAmount, TeamMonsters, Title))
};

}  // namespace game
