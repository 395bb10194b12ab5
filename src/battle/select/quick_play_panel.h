#pragma once
// The panel of the news that leads straight into the next battle of the story: with which team, and for how much.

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
    engine::Ref<engine::Image> Mesh;                // its background,
    std::vector<engine::Sprite> GenderedMaterials;  // one for each kind of player

    engine::TaskHandle QuickBattleTask;  // while it waits until one can fight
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

    DESCRIBE(QuickPlayPanel, base(LandingViewPanel),
             fields(CostPanel, CostText, TeamText, PanelAnimator, Mesh, GenderedMaterials))

private:
    void SetInteractable(bool interactable);
};

}  // namespace game
