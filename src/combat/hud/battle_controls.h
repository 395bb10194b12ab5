#pragma once
// Controls and signs around a battle: the button for specials, whose turn it is, which creature has fallen, which
// element beats which, and the switch for auto-play.

#include <string>
#include <vector>

#include "combat/hud/combat_reviver.h"
#include "combat/hud/reward_drawer.h"
#include "combat/hud/round_banner.h"
#include "content/types/combat_words.h"
#include "content/types/vocabulary.h"
#include "engine/anim/animator.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"

namespace game {

class CombatantBase;

// Shows whose special is ready, and lets the player use it if it belongs to their side.
class BattleSpecials final : public engine::Component {
public:
    using SpecialType = game::SpecialType;
    engine::Ref<engine::Image> SpecialBGImage, SpecialImage, SpecialIcon;
    engine::Ref<engine::Button> SpecialButton;
    engine::Sprite MaleSpecialImage, FemaleSpecialImage;
    engine::Sprite MonsterSpecialIcon, FriendlingSpecialIcon, ProtagonistSpecialIcon, OpponentSpecialIcon;
    engine::Ref<engine::Animator> SpecialAnimator;
    engine::Ref<engine::Image> Charge;  // a ring that closes while the creature on the field charges its special

    SpecialType CurrentType = SpecialType::Invalid;
    bool CanActivateSpecial() const;
    // `combatant`: whose special it is; null for the protagonist's, or if nobody is on the field.
    void SetSpecial(SpecialType type, CombatantBase* combatant, bool opponent, bool interactable);
    void SetButtonInteractable(bool interactable);  // stays disabled while no special is ready
    void SetButtonVisible(bool visible);
    void Activate();
    void ActivateFx();  // to be called when the player may act again
    void DeactivateFx();

    void Update() override;

    DESCRIBE(BattleSpecials, base(Component),
             fields(SpecialImage, SpecialIcon, SpecialButton, MaleSpecialImage, FemaleSpecialImage, MonsterSpecialIcon,
                    FriendlingSpecialIcon, ProtagonistSpecialIcon, OpponentSpecialIcon, SpecialAnimator, Charge),
             optional(SpecialBGImage))

private:
    bool IsReady() const;
    static float ChargeOf(const CombatantBase& combatant);  // from 0 to 1
    void Trigger(const char* trigger);

    const char* CurrentReadySpecial = nullptr;  // trigger of the animator; null before the first SetSpecial()
    engine::Ref<CombatantBase> combatant_;
};

class TurnIndicator final : public engine::Component {
public:
    engine::Ref<engine::Animator> TurnAnimator;
    void SetPlayerTurn();
    void SetEnemyTurn(bool enemyTurn);
    void SetEnemyTurn(float time);  // `time`: seconds until the animator's flag is cleared; the sign stays
    void DisableTurn();
    void PlayEnemyTurnFeedBack();  // for a tap on the board in the enemy's turn
    void Vanish();                 // hides the indicator while it is nobody's turn

    DESCRIBE(TurnIndicator, base(Component), fields(TurnAnimator))
};

class KnockedOutBanner final : public engine::Component {
public:
    engine::Ref<engine::Text> MonsterNameUI;
    engine::Ref<engine::Animator> KOAnims;
    bool Showing = false;
    void ShowKOBanner(const std::string& MonsterName);
    void HideKOBanner();

    DESCRIBE(KnockedOutBanner, base(Component), fields(MonsterNameUI, KOAnims))
};

// Which element beats which. All lists are in the order of ElementType: light, dark, fire, earth, water.
class ElementGuide final : public engine::Component {
public:
    std::vector<engine::Ref<engine::Image>> ElementIcons, ElementArrows, ElementArrowGlows;
    std::vector<engine::Ref<engine::Object>> RingFX, Glows;
    void InitElementGuide(ElementType first, ElementType second);  // highlights the one that beats the other, or both

    DESCRIBE(ElementGuide, base(Component), fields(ElementIcons, ElementArrows, ElementArrowGlows, RingFX, Glows))

private:
    void Check(ElementType element, ElementType other);
};

class AutoPlayButton final : public engine::Component {
public:
    engine::Ref<engine::Toggle> AutoPlayToggle;
    void Interactable(bool interactable);
    void ToggleAutoPlay();  // called by the toggle; switches auto-play on or off if possible

    DESCRIBE(AutoPlayButton, base(Component), fields(AutoPlayToggle), method(ToggleAutoPlay))
};

}  // namespace game
