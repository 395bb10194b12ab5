#pragma once
// An entry in the list of friendlings: a creature that offers its ability for one battle.

#include <memory>

#include "combat/team/friendling_option_data.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace game {

class ContentMonsterData;
class ModifierDescription;
class TeamOption;

class FriendlingOption final : public engine::Component {
public:
    // ---- Set by the template ----
    bool ShowLeaderAbility = true;
    std::vector<engine::Ref<engine::Button>> SelectButtons;
    engine::Ref<engine::Object> Selected;
    engine::Ref<engine::Text> NameText, SpecialText, LevelText;
    engine::Ref<TeamOption> Friendling;
    engine::Ref<engine::Image> SelectedImage;
    engine::Ref<ModifierDescription> ModDescriptionTemplate;
    int ModDescriptionPreloadCount = 5;
    engine::Ref<engine::Object> SpecialModsRoot;

    // ---- The creature ----
    unsigned PID = 0;
    int Level = 0, Rarity = 0;
    int AbilityLevel = 0;  // grade of the player's leader, on which the strength of the ability depends
    const ContentMonsterData* MonsterData = nullptr;  // null until Populate

    void Populate(const ContentMonsterData& monster);
    void Select(bool selected);
    FriendlingOptionData GetFriendlingData() const { return {.PID = PID, .Level = Level, .Rarity = Rarity}; }
    engine::Routine SetupSpecialAbility(const ContentMonsterData* monster);  // shows one line for each modifier
    void PreloadModDescriptionTemplates();

    void OnDestroy() override;

    DESCRIBE(FriendlingOption, base(engine::Component),
             fields(ShowLeaderAbility, SelectButtons, Selected, NameText, LevelText, Friendling, ModDescriptionTemplate,
                    ModDescriptionPreloadCount, SpecialModsRoot),
             optional(SpecialText, SelectedImage))

private:
    std::vector<engine::Ref<ModifierDescription>> SpecialModDescriptions;
    engine::TaskHandle ability_;
};

}  // namespace game
