// The panel of the news about the guest of a seasonal event: that it has come or, in the last two days, that it will
// leave.

#include "content/catalogue/content_layer.h"
#include "content/catalogue/creatures.h"
#include "content/catalogue/events.h"
#include "content/localisation/localise.h"
#include "data/monsters/monster_factory.h"
#include "data/records/user_data.h"
#include "data/rules/feature_controller.h"
#include "data/rules/guests.h"
#include "data/rules/lookup.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "frame/landing/landing_view_panel.h"

namespace game {

class GuestNotice final : public LandingViewPanel {
public:
    bool IsSelfValid() const override { return CurrentSeason(); }

    void Initialise() override {
        LandingViewPanel::Initialise();
        if (!std::exchange(IsInitialised, true)) RegisterEnterExitListeners();
    }

    // The page may be days old if the game was left open, so each opening of the news updates it.
    void OnEnterLanding() override {
        const ContentSeasonalEventData* season = CurrentSeason();
        if (!season) return;
        constexpr double kLeaving = 2 * 86400;
        const bool is_leaving = season->TimeRemaining() < kLeaving;
        GetObject()->Part<engine::Text>("Title").SetContent(Localise(season->EventName));
        GetObject()->Part<engine::Text>("Words").SetContent(Localise(is_leaving ? season->LeavingNews : season->News));
        if (const auto* guest = ContentLayer::GetDataObject<ContentMonsterData>(season->SeasonalMonster))
            GetObject()->Part<engine::Image>("Picture").SetSprite(MonsterFactory::Instance()->GetMonsterHead(*guest));
    }

private:
    // Doesn't ask for the player's active event: the news may be loaded before the server has begun it.
    static const ContentSeasonalEventData* CurrentSeason() {
        if (!FeatureController::IsFeatureUnlocked(Feature::SeasonalEvents)) return nullptr;
        return UtilityMethods::GetNewSeason(UtilityMethods::User()->SeasonalEventData->CompletedSeasonEvents);
    }

    DESCRIBE(GuestNotice, base(LandingViewPanel))
};
REGISTER(GuestNotice)

}  // namespace game
