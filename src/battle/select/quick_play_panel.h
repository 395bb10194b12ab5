#pragma once
// A panel of the news screen that starts the next story battle directly. It names the team, and can show the cost.

#include "core/record/data_object.h"
#include "engine/anim/animator.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "frame/landing/landing_view_panel.h"

namespace game {

class UserData;

class QuickPlayPanel final : public LandingViewPanel, public IDataObserver<UserData> {
public:
    engine::Ref<engine::Object> CostPanel;
    engine::Ref<engine::Text> CostText, TeamText;
    engine::Ref<engine::Animator> PanelAnimator;
    engine::Ref<engine::Image> Mesh;                // background
    std::vector<engine::Sprite> GenderedMaterials;  // for the background, by the player's gender

    engine::TaskHandle QuickBattleTask;  // waits until a battle can be started
    bool RestartQuickBattleTask = false;

    void Initialise() override;
    void OnEnterLanding() override;
    void OnExitLanding() override;
    int GetQuickBattleCost() const;
    void UpdateCostText();
    void UpdateTeamText();
    void UpdateGenderedBG();
    engine::Routine LoadQuickBattleButton();
    void Play();

    void HandlePropertyChange(const PropertyChangedEventArgs<UserData>& e) override;

    DESCRIBE(QuickPlayPanel, base(LandingViewPanel), fields(TeamText, GenderedMaterials),
             optional(CostPanel, CostText, PanelAnimator, Mesh))

private:
    void SetInteractable(bool interactable);
};

}  // namespace game
