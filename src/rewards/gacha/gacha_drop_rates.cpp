/*
 * Turns the drop weights of a loot table into shares by rarity and writes them on text lines, for
 * one hatchery or for a list of several. GachaInfoItem::Initialise takes the shares from the table
 * of the standard roll and passes them through ShowShares to its GachaDropRate lines.
 * GachaDropRatePanel copies its template for each new hatchery id and keeps the copies in
 * RegisteredBundles, so a hatchery must be registered before Show can reveal it.
 */
#include "rewards/gacha/gacha_drop_rates.h"

#include <algorithm>
#include <numeric>

#include "content/localisation/localise.h"
#include "engine/base/contains.h"
#include "engine/base/random.h"
#include "engine/scene/template.h"
#include "loot/rollable_managers.h"
#include "loot/rollable_metas.h"
#include "shop/shop_user_interface.h"

namespace game {

REGISTER(GachaDropRate, GachaInfoItem, GachaDropRatePanel)

RarityShares GetRarityShares(const std::string& gacha_table) {
    return GetRarityShares(GachaRewardsRollableManager::Instance()->GetTable(gacha_table).get());
}

RarityShares GetRarityShares(const RollableTable* table) {
    RarityShares shares{};
    if (!table) return shares;
    for (const auto& rollable : table->GetRollableWithMeta<RollableObjectBase, PercentageChanceMeta>()) {
        const auto rarity = size_t(rollable->GetMeta<PercentageChanceMeta>()->Rarity);
        // A negative rarity becomes a huge size_t, so this one comparison keeps out values on both
        // sides of the array.
        if (rarity < shares.size()) shares[rarity] += rollable->DropWeight;
    }
    const float total = std::accumulate(shares.begin(), shares.end(), 0.0f);
    // Weights of 6, 3 and 1 become 0.6, 0.3 and 0.1. If nothing was added up, the shares stay 0,
    // which avoids a division by zero and tells ShowShares that they are unknown.
    if (total > 0)
        for (float& share : shares) share /= total;
    return shares;
}

int DrawRarity(const RarityShares& shares) {
    float rest = engine::RandomFloat(0, 1);
    for (size_t i = 0; i < shares.size(); ++i)
        if ((rest -= shares[i]) <= 0) return int(i);
    // Reached when the shares add up to less than the draw, through rounding or because they are
    // all 0.
    return 0;
}

void GachaDropRate::SetDropRate(int dropRate) {
    GetObject()->SetActive(dropRate > 0);
    if (DropRate) DropRate->SetContent(Localise("LOC_ITEM_PCT_OFF", dropRate));
}

void GachaDropRate::SetShare(float share) {
    SetDropRate(int(share * 100));
    if (share <= 0 || share >= 0.01f) return;
    // A share such as 0.004 is cut to 0 percent, for which SetDropRate has just hidden the line,
    // so it must be switched on again.
    GetObject()->SetActive(true);
    if (DropRate) DropRate->SetContent(Localise("LOC_GACHA_SELDOM"));
}

void ShowShares(const RarityShares& shares, const std::vector<engine::Ref<GachaDropRate>>& lines) {
    if (std::ranges::all_of(shares, [](float share) { return share == 0; })) return;
    for (size_t i = 0; i < std::min(lines.size(), shares.size()); ++i)
        if (lines[i]) lines[i]->SetShare(shares[i]);
}

// ---- One hatchery ----

void GachaInfoItem::Initialise(const ContentGachaData* gachaData, const engine::Sprite& background, bool showBanner) {
    // Compares addresses: a second call with the same record returns early and ignores a new
    // background or banner setting.
    if (!gachaData || gachaData == CurrentGachaData) return;
    CurrentGachaData = gachaData;
    if (GachaTitle) GachaTitle->SetContent(gachaData->InterfaceName);
    ShowBanner(showBanner);
    if (GachaBackground && background) GachaBackground->SetSprite(background);
    ShowShares(GetRarityShares(gachaData->StandardRoll.Reward.Reward), Rarities);
}

void GachaInfoItem::ShowBanner(bool show) {
    if (BannerMask) BannerMask->SetActive(show);
}

// ---- All hatcheries ----

void GachaDropRatePanel::RegisterGachaBundle(const ContentGachaData& gachaData, const engine::Sprite& background,
                                             bool showBanner) {
    if (RegisteredBundles.Find(gachaData.PID)) return;
    GachaInfoItem* item = engine::Copy(InfoItemTemplate, ScrollContent.Get());
    if (!item) return;
    item->Initialise(&gachaData, background, showBanner);
    RegisteredBundles[gachaData.PID] = item;
}

void GachaDropRatePanel::Show(const std::vector<unsigned>& toShow) {
    for (const auto& [pid, item] : RegisteredBundles)
        if (item) item->GetObject()->SetActive(engine::Contains(toShow, pid));
}

void GachaDropRatePanel::Show(unsigned toShow) {
    GetObject()->SetActive(true);
    Show(std::vector{toShow});
    ResetScroll();
}

void GachaDropRatePanel::ResetScroll() {
    if (ScrollContent) ScrollContent->SetLocalPosition({});
}

void GachaDropRatePanel::ClearDropRates() {
    if (ScrollContent) ScrollContent->DestroyChildren();
    // The ids must go together with the entries, or RegisterGachaBundle would take them for
    // registered and add nothing.
    RegisteredBundles.Clear();
}

void GachaDropRatePanel::OnBackButtonPressed() {
    ShopUserInterface::Instance()->ShowGachaDropRates(false);
    ResetScroll();
}

}  // namespace game
