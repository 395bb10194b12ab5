#pragma once
// The controls around a battle: the button of the specials, whose turn it is, who fell, which element beats which, and
// the switch by which the game plays on its own.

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

// Shows whose special is ready, and lets the player use his.
class BattleSpecials final : public engine::Component {
public:
    using SpecialType = game::SpecialType;
    engine::Ref<engine::Image> SpecialBGImage, SpecialImage, SpecialIcon;
    engine::Ref<engine::Button> SpecialButton;
    engine::Sprite MaleSpecialImage, FemaleSpecialImage;
    engine::Sprite MonsterSpecialIcon, FriendlingSpecialIcon, ProtagonistSpecialIcon, OpponentSpecialIcon;
    engine::Ref<engine::Animator> SpecialAnimator;
    engine::Ref<engine::Image> Charge;  // how far the creature on the field is: a ring that closes

    SpecialType CurrentType = SpecialType::Invalid;
    bool CanActivateSpecial() const;
    // The protagonist's needs no combatant.
    void SetSpecial(SpecialType type, CombatantBase* combatant, bool opponent, bool interactable);
    void SetButtonInteractable(bool interactable);  // only with one that is ready
    void SetButtonVisible(bool visible);
    void Activate();
    void ActivateFx();  // the player may act again
    void DeactivateFx();
    bool TellWhatIsMissing() const;  // after a tap in vain. False: nothing is, it rests for another reason

    void Update() override;

    DESCRIBE(BattleSpecials, base(Component),
             fields(SpecialBGImage, SpecialImage, SpecialIcon, SpecialButton, MaleSpecialImage, FemaleSpecialImage,
                    MonsterSpecialIcon, FriendlingSpecialIcon, ProtagonistSpecialIcon, OpponentSpecialIcon,
                    SpecialAnimator, Charge))

private:
    bool IsReady() const;
    static float ChargeOf(const CombatantBase& combatant);  // from 0 to 1
    void Trigger(const char* trigger);

    const char* CurrentReadySpecial = nullptr;  // the animator's trigger; none before the first one
    engine::Ref<CombatantBase> combatant_;
};

class TurnIndicator final : public engine::Component {
public:
    engine::Ref<engine::Animator> TurnAnimator;
    void SetPlayerTurn();
    void SetEnemyTurn(bool enemyTurn);
    void SetEnemyTurn(float time);  // the enemy's turn, for so many seconds
    void DisableTurn();
    void PlayEnemyTurnFeedBack();  // the player tapped the board meanwhile
    void Vanish();                 // it is nobody's turn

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

// All by element: light, dark, fire, earth, water.
class ElementGuide final : public engine::Component {
public:
    std::vector<engine::Ref<engine::Image>> ElementIcons, ElementArrows, ElementArrowGlows;
    std::vector<engine::Ref<engine::Object>> RingFX, Glows;
    void InitElementGuide(ElementType first, ElementType second);  // lights up who of the two hits the other hard

    DESCRIBE(ElementGuide, base(Component), fields(ElementIcons, ElementArrows, ElementArrowGlows, RingFX, Glows))

private:
    void Check(ElementType element, ElementType other);
};

// Beside what rests while the player holds a block, or his team plays by itself: a tap says why. The ring of a special
// also rests until it is full.
class RestsWhileHolding final : public engine::Component, public engine::IClickHandler {
public:
    void OnClick(const engine::PointerEventData& event) override;

    DESCRIBE(RestsWhileHolding, base(Component))
};

class AutoPlayButton final : public engine::Component {
public:
    engine::Ref<engine::Toggle> AutoPlayToggle;
    void Interactable(bool interactable);
    void ToggleAutoPlay();  // as the toggle says
    void TellWhoPlays();    // to whoever wants to play meanwhile; once a fight
    void OnDisable() override;

    DESCRIBE(AutoPlayButton, base(Component), fields(AutoPlayToggle), method(ToggleAutoPlay))

private:
    double told_at_ = -1;  // real time
};

}  // namespace game
