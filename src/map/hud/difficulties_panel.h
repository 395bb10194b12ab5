/*
 * Splits the choice of a difficulty between tabs, which report clicks, and a panel, which acts on
 * them. An unlocked tab raises DifficultySelected with itself; the panel stores the new tier,
 * reads it back in Refresh and passes it to its tabs. Initialise must run first, since it connects
 * the panel to the tabs.
 */
#pragma once
// The tabs on the world map with which the player chooses the difficulty.

#include "content/types/vocabulary.h"
#include "engine/anim/animator.h"
#include "engine/core/event.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace game {

class DifficultyButton final : public engine::Component {
public:
    engine::Event<DifficultyButton*> DifficultySelected;
    BattleTier DifficultyTier = BattleTier::Normal;
    engine::Ref<engine::Button> ButtonComponent;
    engine::Ref<engine::Animator> ButtonAnimator;
    engine::Sprite SelectedSprite, UnselectedSprite;
    engine::Color SelectedFontColor, UnselectedFontColor;
    engine::Ref<engine::Image> BG;
    engine::Ref<engine::Text> Text;
    engine::Ref<engine::Object> DifficultyLocked;

    void OnClick();
    // Takes the tier of the whole panel, not of this tab; the tab compares it with its own and
    // can't be clicked while they match.
    void SetCurrentDifficulty(BattleTier tier);
    bool IsLocked() const;
    void ClearNotification();

    void OnEnable() override;

    DESCRIBE(DifficultyButton, base(engine::Component),
             fields(DifficultyTier, ButtonComponent, SelectedSprite, UnselectedSprite, SelectedFontColor,
                    UnselectedFontColor, BG, Text, DifficultyLocked),
             optional(ButtonAnimator), method(OnClick))

private:
    void PlayState(bool selected);
};

class DifficultiesPanel final : public engine::Component {
public:
    std::vector<engine::Ref<DifficultyButton>> Difficulties;
    // A copy of the user's tier from the last Refresh; choosing this tier again is ignored.
    BattleTier CurrentDifficultyTeir = BattleTier::Normal;

    void Initialise();
    void Refresh();

    DESCRIBE(DifficultiesPanel, base(engine::Component), fields(Difficulties))

private:
    void HandleDifficultySelected(DifficultyButton* sender);
};

}  // namespace game
