// Helpers for the pages of the table of parts. They do what the code of a screen would do with the parts in the game.

#include "content/catalogue/content_layer.h"
#include "content/catalogue/generic_conditional.h"
#include "content/catalogue/shop.h"
#include "data/layer/data_layer.h"
#include "data/records/user_currency_data.h"
#include "engine/actor/director.h"
#include "engine/platform/device.h"
#include "engine/scene/template.h"
#include "engine/ui/layout.h"
#include "frame/confirmation_popup_level_up.h"
#include "monsters/view/monster_widgets.h"
#include "online/clock/timer_manager.h"
#include "shop/shop_content.h"
#include "start/additional_content_popup.h"
#include "teams/team_slots.h"
#include "ui/fx/fog_controller.h"
#include "ui/fx/material_lut_lookup.h"
#include "ui/hud/source_destination_reward_counter.h"
#include "ui/hud/transform_lerp.h"
#include "ui/scroll/conveyor_grid.h"

namespace game {

// Calls methods when a page is created: "PartsStart": { "calls": ["Menu.Initialise", "Grid.Initialise(200)"] }.
class PartsStart final : public engine::Component {
public:
    engine::ControlEvent<> calls;
    void OnStart() override { calls.Raise(); }

    DESCRIBE(PartsStart, base(Component), fields(calls))
};

// Writes into the text of its object: how often Count() was called, or the value that Show() was called with.
class PartsTally final : public engine::Component {
public:
    void Count() { Show(std::to_string(++count_)); }
    void Show(const std::string& value) { Get<engine::Text>()->SetContent(value); }

    DESCRIBE(PartsTally, base(Component), method(Count, Show))

private:
    int count_ = 0;
};

// Adds another copy of an object.
class PartsMore final : public engine::Component {
public:
    engine::Ref<engine::Object> Thing, Place;
    void Add() { engine::Copy(Thing, Place); }

    DESCRIBE(PartsMore, base(Component), fields(Thing, Place), method(Add))
};

// Fills a conveyor grid with two thousand numbers.
class PartsNumbers final : public ConveyorGridPopulator {
public:
    void Populate(ConveyorListItem& item, int index) override { item.Populate(index); }
    void ToTop() { Get<ConveyorGrid>()->ResetConveyor(); }
    void OnStart() override {
        engine::Layout::Update();  // the grid needs its visible size at once
        Get<ConveyorGrid>()->Initialise(2000);
    }

    DESCRIBE(PartsNumbers, base(ConveyorGridPopulator), method(ToTop))
};

// Sets the small icons that describe a creature, each from a value.
class PartsSigns final : public engine::Component {
public:
    engine::Ref<MonsterTokenBar> Wild;
    engine::Ref<MonsterStarIcon> Stars;
    engine::Ref<MonsterStatIcon> Stat;
    engine::Ref<MonsterTypeIcon> Type;
    engine::Ref<MonsterBackground> Ground;

    void ShowRarity(ContentRarity rarity) { Wild->SetRarity(rarity); }
    void ShowStars(int stars) { Stars->SetNumStars(stars); }
    void ShowStat(int stat) { Stat->SetStatIcon(MonsterStatIcon::PlaceHolderStatEnum(stat)); }
    void ShowElement(ElementType element) {
        Type->SetElementType(element);
        Ground->SetElementType(element);
    }

    DESCRIBE(PartsSigns, base(Component), fields(Wild, Stars, Stat, Type, Ground),
             method(ShowRarity, ShowStars, ShowStat, ShowElement))
};

class PartsFog final : public engine::Component {
public:
    engine::Ref<FogController> Fog;
    void Close(bool closed) { Fog->EnableFog(closed, false); }
    void OnStart() override { Fog->EnableFog(false, true); }

    DESCRIBE(PartsFog, base(Component), fields(Fog), method(Close))
};

// Tilts the device, as its gyroscope would report it.
class PartsTilt final : public engine::Component {
public:
    void Tilt(float degrees) { engine::Device().attitude = engine::Quaternion::Euler({degrees, degrees, 0}); }
    void OnDestroy() override { engine::Device().attitude = {}; }

    DESCRIBE(PartsTilt, base(Component), method(Tilt))
};

// Gives materials the colours of the evening, with half of their red and green.
class PartsEvening final : public engine::Component {
public:
    void Fall(bool dark) {
        auto* lookup = Get<MaterialLUTLookup>();
        lookup->LUT = dark ? Colors() : engine::Sprite();
        lookup->ConvertAndApply();
    }

    DESCRIBE(PartsEvening, base(Component), method(Fall))

private:
    static engine::Sprite Colors() {
        engine::Bitmap table(4, 2);  // two levels of each colour are enough, as those between them are mixed
        for (uint32_t x = 0; x < 4; ++x)
            for (uint32_t green : {0, 1})
                table.Row(int(green))[x] = 0xff000000 + x % 2 * 0x800000 + green * 0x8000 + x / 2 * 0xff;
        return engine::Sprite::Of(std::move(table), "evening");
    }
};

// Plays an animation that counts rewards from one number to another, and moves an object to its destination.
class PartsFilm final : public engine::Component {
public:
    engine::Ref<engine::Director> Film;
    engine::Ref<SourceDestinationRewardCounter> Counter;
    engine::Ref<TransformLerp> Thrower;

    void Play() {
        Counter->SetTimelineDrivenValues(300, 0, 300, 6, 3);
        Film->Play();
    }
    void Skip() { Film->Skip(); }
    void Throw() { Thrower->Start(Thrower->LerpToDestination()); }

    DESCRIBE(PartsFilm, base(Component), fields(Film, Counter, Thrower), method(Play, Skip, Throw))
};

// Shows an object while a condition holds.
class PartsRule final : public engine::Component {
public:
    std::shared_ptr<GenericConditionalBase> Rule;
    engine::Ref<engine::Object> Holds;

    void Update() override { Holds->SetActive(Rule && Rule->CheckCondition()); }

    DESCRIBE(PartsRule, base(Component), fields(Rule, Holds))
};

// Shows the places in a team, one after the other.
class PartsPlaces final : public engine::Component {
public:
    engine::Ref<TeamMemberToken> Token;

    void Next() {
        Token->TokenData = std::make_shared<IndexTokenData>(next_++ % 3);
        Token->SetBGSprite();
    }
    void OnStart() override { Next(); }

    DESCRIBE(PartsPlaces, base(Component), fields(Token), method(Next))

private:
    int next_ = 0;
};

// Adds goods that the market doesn't sell: gems, and a box that is offered for an hour.
class PartsGoods final : public engine::Component {
public:
    static constexpr unsigned kGems = 4711, kBox = 4712, kOffer = 4713;
    void Awake() override;

    DESCRIBE(PartsGoods, base(Component))
};

void PartsGoods::Awake() {
    if (ContentLayer::GetDataObject(kBox)) return;
    ContentPremiumData& gems = ContentLayer::GetTable<ContentPremiumData>()->Add(kGems);
    gems.AvailableShop = true;
    gems.InterfaceName = "Gems";
    gems.Quantity = 80;
    gems.CostString = "1 button";
    gems.OldCostString = "2 buttons";

    const double now = TimerManager::GetTime();
    ContentBundleData& box = ContentLayer::GetTable<ContentBundleData>()->Add(kBox);
    box.AvailableShop = true;
    box.InterfaceName = "Box";
    box.Rewards.Reward = "SoftCurrency,5";
    box.CostString = "1 signature";
    box._AvailableBegin = now - 60;
    box._AvailableEnd = now + 7200;
    ContentPAUConversionData& offer = ContentLayer::GetTable<ContentPAUConversionData>()->Add(kOffer);
    offer.BundlePID = kBox;
    offer.Duration = 3600;
    DataLayer::Instance()->UserCurrencyData->ConversionOffersSeen = {kOffer};
}

// Sets up a promotion banner, as the market does when it opens.
class PartsBanner final : public engine::Component {
public:
    engine::Ref<ShopPromotionBanner> Banner;
    void OnStart() override { Banner->Setup(); }
    void OnDestroy() override {
        if (Banner) Banner->Cleanup();
    }

    DESCRIBE(PartsBanner, base(Component), fields(Banner))
};

// Opens windows whose numbers normally come from the game, with made-up numbers.
class PartsWindows final : public engine::Component {
public:
    engine::Ref<AdditionalContentPopup> MoreContent;
    engine::Ref<ConfirmationPopupLevelUp> Growth;
    void AskForContent() {
        MoreContent->GetObject()->SetActive(true);
        MoreContent->Setup(1'048'577);
    }
    void AskForGrowth(int odd_stones) {
        Growth->GetObject()->SetActive(true);
        Growth->SetExtraDetails(int(ElementType::Fire), 20, 64, odd_stones, 3, 500, 123'456);
    }

    DESCRIBE(PartsWindows, base(Component), fields(MoreContent, Growth), method(AskForContent, AskForGrowth))
};

REGISTER(PartsStart, PartsTally, PartsMore, PartsNumbers, PartsSigns, PartsFog, PartsTilt, PartsEvening, PartsFilm,
         PartsRule, PartsPlaces, PartsGoods, PartsBanner, PartsWindows)

}  // namespace game
