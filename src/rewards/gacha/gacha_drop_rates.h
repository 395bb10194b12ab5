#pragma once
// Shows how likely creatures are to hatch: a line for each rarity, from the loot table of a hatchery.

#include <array>

#include "content/catalogue/gachas.h"
#include "engine/scene/reference.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace game {

class RollableTable;

using RarityShares = std::array<float, 5>;  // by ContentRarity; their sum is 1, or 0 if unknown

RarityShares GetRarityShares(const std::string& gacha_table);
RarityShares GetRarityShares(const RollableTable* table);  // table: may be null
int DrawRarity(const RarityShares& shares);                // by chance, for eggs that are only decoration

class GachaDropRate final : public engine::Component {
public:
    void SetDropRate(int dropRate);  // percent; hidden below 1
    void SetShare(float share);      // 0 to 1; less than a percent is shown in words

    DESCRIBE(GachaDropRate, base(engine::Component), fields(DropRate))

private:
    engine::Ref<engine::Text> DropRate;
};

// Fills a line for each rarity. If the shares are unknown, the lines stay as they are.
void ShowShares(const RarityShares& shares, const std::vector<engine::Ref<GachaDropRate>>& lines);

class GachaInfoItem final : public engine::Component {
public:
    const ContentGachaData* CurrentGachaData = nullptr;

    void Initialise(const ContentGachaData* gachaData, const engine::Sprite& background, bool showBanner);
    void ShowBanner(bool show);

    DESCRIBE(GachaInfoItem, base(engine::Component), fields(Rarities, GachaTitle),
             optional(BannerMask, GachaBackground))

private:
    std::vector<engine::Ref<GachaDropRate>> Rarities;  // by ContentRarity
    engine::Ref<engine::Object> BannerMask;
    engine::Ref<engine::Text> GachaTitle;
    engine::Ref<engine::Image> GachaBackground;
};

// A list with the drop rates of several hatcheries, for the market.
class GachaDropRatePanel final : public engine::Component {
public:
    void RegisterGachaBundle(const ContentGachaData& gachaData, const engine::Sprite& background, bool showBanner);
    void Show(const std::vector<unsigned>& toShow);
    void Show(unsigned toShow);  // opens the panel with this hatchery alone
    void ResetScroll();
    void ClearDropRates();
    void OnBackButtonPressed();
    void CloseSelf() { GetObject()->SetActive(false); }

    DESCRIBE(GachaDropRatePanel, base(engine::Component), fields(ScrollContent, InfoItemTemplate),
             method(OnBackButtonPressed, CloseSelf))

private:
    engine::Ref<engine::Object> ScrollContent;
    engine::Ref<GachaInfoItem> InfoItemTemplate;
    engine::OrderedMap<unsigned, engine::Ref<GachaInfoItem>> RegisteredBundles;
};

}  // namespace game
