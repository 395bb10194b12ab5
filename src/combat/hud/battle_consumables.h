#pragma once
// Things that the player takes into battle and uses there; and the panel that explains what is at work on a creature.

#include <memory>
#include <string>
#include <vector>

#include "combat/hud/item_activation_fx.h"
#include "engine/core/object.h"

namespace game {

class ICombatModifierBase;
class MonsterData;
struct PlayerEffect;

class ConsumableActivationPanel final : public engine::Component {
public:
    void Initialise();
    void Teardown();
    void SetEnabled(bool enabled);
    void SetVisible(bool visible);
    DESCRIBE(ConsumableActivationPanel, base(Component))
};

class ConsumableSelectPopup final : public engine::Component {
public:
    void Initialise();
    void Teardown();
    DESCRIBE(ConsumableSelectPopup, base(Component))
};

class ConsumableModifierIconControl final : public engine::Component {
public:
    void ActivateIcon(const PlayerEffect& effect);
    void ClearAll();
    DESCRIBE(ConsumableModifierIconControl, base(Component))
};

class CurrentModifierPanel final : public engine::Component {
public:
    void PreloadDescriptionPrefabs();
    void AddModifierDescriptions(const std::vector<ICombatModifierBase*>& modifiers);
    void SetCombatant(std::shared_ptr<MonsterData> data, bool playerTeam);
    void ShowPanel(bool show);
    DESCRIBE(CurrentModifierPanel, base(Component))
};

}  // namespace game
