#pragma once
// A creature that offers to come along for one battle: an entry of the list from which the player chooses.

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
    // ---- Of the template ----
    bool ShowLeaderAbility = true;
    std::vector<engine::Ref<engine::Button>> SelectButtons;
    engine::Ref<engine::Object> Selected;
    engine::Ref<engine::Text> NameText, SpecialText, LevelText;
    engine::Ref<TeamOption> Friendling;
    engine::Ref<engine::Image> SelectedImage;
    engine::Ref<ModifierDescription> ModDescriptionTemplate;
    int ModDescriptionPreloadCount = 5;
    engine::Ref<engine::Object> SpecialModsRoot;

    // ---- Who it is ----
    unsigned PID = 0;
    int Level = 0, Rarity = 0;
    int AbilityLevel = 0;  // in the battle its ability is as strong as that of the player's leader
    const ContentMonsterData* MonsterData = nullptr;  // once it is shown

    void Populate(const ContentMonsterData& monster);
    void Select(bool selected);
    FriendlingOptionData GetFriendlingData() const { return {.PID = PID, .Level = Level, .Rarity = Rarity}; }
    engine::Routine SetupSpecialAbility(const ContentMonsterData* monster);  // what it brings, line by line
    void PreloadModDescriptionTemplates();

    void OnDestroy() override;

    DESCRIBE(FriendlingOption, base(engine::Component),
             fields(ShowLeaderAbility, SelectButtons, Selected, NameText, SpecialText, LevelText, Friendling,
                    SelectedImage, ModDescriptionTemplate, ModDescriptionPreloadCount, SpecialModsRoot))

private:
    std::vector<engine::Ref<ModifierDescription>> SpecialModDescriptions;
    engine::TaskHandle ability_;
};

}  // namespace game
