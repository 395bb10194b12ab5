#pragma once
// The controls and banners around a battle: the special's button, whose turn it is, who fell, which round it is.

#include <functional>
#include <string>

#include "combat/hud/reward_drawer.h"
#include "combat/vocabulary.h"
#include "engine/ui/button.h"

namespace game {

class CombatantBase;

class BattleSpecials final : public engine::Component {
public:
    using SpecialType = game::SpecialType;
    engine::Ref<engine::Button> SpecialButton;
    SpecialType CurrentType = SpecialType::Inactive;
    bool CanActivateSpecial() const;
    void SetSpecial(SpecialType type, CombatantBase* combatant, bool opponent, bool interactable);
    void SetButtonVisible(bool visible);
    void Activate();
    void ActivateFx();
    void DeactivateFx();
    DESCRIBE(BattleSpecials, base(Component), fields(SpecialButton))
};

class TurnIndicator final : public engine::Component {
public:
    void SetPlayerTurn();
    void SetEnemyTurn(bool enemyTurn);
    void SetEnemyTurn(float time);  // for so many seconds
    void PlayEnemyTurnFeedBack();
    DESCRIBE(TurnIndicator, base(Component))
};

class KnockedOutBanner final : public engine::Component {
public:
    bool Showing = false;
    void ShowKOBanner(const std::string& MonsterName);
    void HideKOBanner();
    DESCRIBE(KnockedOutBanner, base(Component))
};

class IRoundBanner {
public:
    virtual ~IRoundBanner() = default;
    virtual void SetRoundNumber(int currentRound, int maxRounds) = 0;
    virtual engine::Routine PlayRoundBanner(bool isAI, std::string EnemyName, bool isBossBattle) = 0;
    virtual engine::Routine PlayBannerExitAnimation() = 0;
};

class AutoPlayButton final : public engine::Component {
public:
    void Interactable(bool interactable);
    void ToggleAutoPlay();
    DESCRIBE(AutoPlayButton, base(Component), method(ToggleAutoPlay))
};

class CombatReviver final : public engine::Component {
public:
    engine::Routine DoRevive(std::function<void()> SuccessCallback);  // called only when it was granted
    DESCRIBE(CombatReviver, base(Component))
};

}  // namespace game
