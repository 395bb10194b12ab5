#pragma once
// What can hatch, and how likely: a line for each rarity, as the loot table of a hatchery has it.

#include <array>

#include "content/catalogue/gachas.h"
#include "engine/scene/reference.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace game {

class RollableTable;

using RarityShares = std::array<float, 5>;  // of the whole, which is 1; all 0 when nobody can tell

RarityShares GetRarityShares(const std::string& gacha_table);
RarityShares GetRarityShares(const RollableTable* table);  // of an egg, for example; it can be null
int DrawRarity(const RarityShares& shares);                // for the eggs that roll past; nothing depends on it

class GachaDropRate final : public engine::Component {
public:
    void SetDropRate(int dropRate);  // percent; below 1 it doesn't show
    void SetShare(float share);      // of the whole; one of less than a percent is said to be so

    DESCRIBE(GachaDropRate, base(engine::Component), fields(DropRate))

private:
    engine::Ref<engine::Text> DropRate;
};

// A line for each rarity. When nobody can tell its share, the lines stay as they are.
void ShowShares(const RarityShares& shares, const std::vector<engine::Ref<GachaDropRate>>& lines);

class GachaInfoItem final : public engine::Component {
public:
    const ContentGachaData* CurrentGachaData = nullptr;

    void Initialise(const ContentGachaData* gachaData, const engine::Sprite& background, bool showBanner);
    void ShowBanner(bool show);

    DESCRIBE(GachaInfoItem, base(engine::Component), fields(Rarities, BannerMask, GachaTitle, GachaBackground))

private:
    std::vector<engine::Ref<GachaDropRate>> Rarities;  // by ContentRarity
    engine::Ref<engine::Object> BannerMask;
    engine::Ref<engine::Text> GachaTitle;
    engine::Ref<engine::Image> GachaBackground;
};

// In the shop: those of all hatcheries from which it sells something.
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
