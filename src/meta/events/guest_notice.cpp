// The panel of the news about the guest of a seasonal event: that it has come or, in the last two days, that it will
// leave.

#include "content/catalogue/content_layer.h"
#include "content/catalogue/creatures.h"
#include "content/catalogue/events.h"
#include "content/localisation/localise.h"
#include "data/monsters/monster_factory.h"
#include "data/rules/lookup.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "frame/landing/landing_view_panel.h"

namespace game {

class GuestNotice final : public LandingViewPanel {
public:
    bool IsSelfValid() const override { return CurrentSeason() && CurrentSeason()->Available(); }

    void Initialise() override {
        LandingViewPanel::Initialise();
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
    static const ContentSeasonalEventData* CurrentSeason() {
        return ContentLayer::GetDataObject<ContentSeasonalEventData>(UtilityMethods::ActiveSeasonalEvent());
    }

    DESCRIBE(GuestNotice, base(LandingViewPanel))
};
REGISTER(GuestNotice)

}  // namespace game
