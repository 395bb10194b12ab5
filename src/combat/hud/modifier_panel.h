#pragma once
// The panel that describes a creature during a fight, and the modifiers that act on it.

#include <memory>
#include <string>
#include <vector>

#include "combat/effects/combat_modifier.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace game {

class MonsterData;
class ToolTipComponent;

// A line that describes a modifier, with icons in the text. If it is a button, a tap explains these icons.
class ModifierDescription final : public engine::Component {
public:
    engine::Ref<engine::Text> Text, Sentence;  // Sentence says the same without icons; it may be null
    engine::Ref<engine::Canvas> ParentCanvas;
    engine::Ref<engine::CanvasGroup> CanvasGroup;
    std::string IconDescriptionString;  // text of the tool tip
    float LoackedAlpha = 0.4f;
    bool IsLocked = false;
    std::string LockedTooltip = "#Im Locked";
    std::vector<std::string> IgnoredSprites = {"BULLET", "ARROW"};

    void SetText(const std::string& text);
    void SetIconDescriptionString();
    void SetLocked(bool locked, const std::string& tooltip);
    void SetColor(engine::Color color);
    void SetParentCanvas(engine::Ref<engine::Canvas> canvas) { ParentCanvas = canvas; }
    void ShowModIconDescriptions();

    DESCRIBE(ModifierDescription, base(Component), fields(Text, Sentence, LoackedAlpha, LockedTooltip, IgnoredSprites),
             optional(ParentCanvas, CanvasGroup), method(ShowModIconDescriptions))
};

class CombatantInfoPanel final : public engine::Component {
public:
    engine::Ref<engine::Text> Name, EnemyTeamName, GradeText, CurrentLevelText, ElementTypeText, ClassText,
        CategoryText, RarityText, Rating;
    engine::Color PlayerTeamColor, EnemyTeamColor;
    engine::Ref<engine::Image> Portrait, GradeIcon, ElementIcon, ClassIcon, CategoryIcon;
    engine::Ref<engine::Object> RarityIcon;  // has a child for each star
    engine::Ref<ToolTipComponent> ClassToolTip, ElementToolTip, CategoryToolTip, RarityToolTip;

    void SetCombatant(const MonsterData& monster, bool playerTeam);

    DESCRIBE(CombatantInfoPanel, base(Component),
             fields(Name, EnemyTeamName, GradeText, CurrentLevelText, ElementTypeText, ClassText, CategoryText,
                    RarityText, Rating, PlayerTeamColor, EnemyTeamColor, Portrait, GradeIcon, ElementIcon, ClassIcon,
                    CategoryIcon, RarityIcon, ClassToolTip, ElementToolTip, CategoryToolTip, RarityToolTip))
};

class CurrentModifierPanel final : public engine::Component {
public:
    engine::Ref<CombatantInfoPanel> CombatantInfo;
    engine::Ref<ModifierDescription> DescriptionPrefab;
    engine::Ref<engine::Object> ContentTransform;  // parent of the lines
    int PreloadCount = 5;
    engine::Ref<engine::Canvas> ParentCanvas;
    engine::Ref<engine::Object> TitleText;  // hidden when there are no lines
    engine::Ref<engine::Object> Nothing;    // shown when there are no lines

    void ShowPanel(bool show);
    void PreloadDescriptionPrefabs();
    void AddModifierDescriptions(const std::vector<ICombatModifierBase*>& modifiers);
    void SetCombatant(std::shared_ptr<MonsterData> data, bool playerTeam);

    DESCRIBE(CurrentModifierPanel, base(Component),
             fields(CombatantInfo, DescriptionPrefab, ContentTransform, PreloadCount, TitleText, Nothing),
             optional(ParentCanvas), method(ShowPanel))

private:
    ModifierDescription* AddLine();
    std::vector<engine::Ref<ModifierDescription>> Descriptions;
};

}  // namespace game
