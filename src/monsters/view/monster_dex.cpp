/*
 * Shows the register of species, and what the player knows of each. MonsterDexContent makes a
 * section for each rarity, and each section makes an item for each of its species; Refresh passes
 * down the same way, and CleanUp must come before they can be built anew. Bits in the user's
 * record and the number of tokens held decide how a species looks and what a tap does. The last
 * part belongs to MonsterCollectionSystem: it supplies the sorted list of species, counts for the
 * badge, and opens the register at a requested entry.
 */
#include "monsters/view/monster_dex.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/monsters.h"
#include "content/localisation/localise.h"
#include "content/util/time_text.h"
#include "core/optional_parts.h"
#include "data/monsters/monster_factory.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_data.h"
#include "data/rules/lookup.h"
#include "engine/base/text.h"
#include "engine/scene/template.h"
#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"
#include "monsters/collection/monster_collection_view.h"
#include "monsters/view/monster_info_panel.h"
#include "navigation/state_manager.h"
#include "notify/ig_notification_system.h"
#include "ui/monster_tile.h"
#include "ui/popups/tool_tip_manager.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(MonsterDexItem)
REGISTER(MonsterDexSection)
REGISTER(MonsterDexContent)
REGISTER(MonsterCodexItem)

namespace {

// Numbers from 0 to 4 are cast to ContentRarity below, so the enum must run without gaps from 0,
// and a new rarity means raising this.
constexpr int kRarities = 5;

// The species' PID is the number of its bit in all three sets: PID 37 is bit 37. The values are
// read once, on construction, so make a new Known after the record may have changed.
struct Known {
    bool seen, owned, owned_shiny;
    explicit Known(const ContentMonsterData& kind) {
        const UserData& user = *UtilityMethods::User();
        seen = user.encyclopediaSeen->GetBit(int(kind.PID));
        owned = user.encyclopediaOwned->GetBit(int(kind.PID));
        owned_shiny = user.encyclopediaOwnedPlus->GetBit(int(kind.PID));
    }
};

// Holding exactly the required number is enough: 50 of 50 will do, 49 won't. A rarity without
// rules can't be hatched.
bool CanHatch(const ContentMonsterData& kind) {
    const ContentTokensData* rules = MonsterTokens::RulesOf(kind.Rarity);
    return rules && MonsterTokens::Held(kind.PID) >= rules->TokenRequiredToSummon;
}

void TellWhereToFind(const ContentMonsterData& kind, const engine::Component* at) {
    ToolTipManager::Instance()->Show(Localise("TOOLTIP_GHOSTED_DEX", kind.LocationString), at, {}, false);
}

}  // namespace

// ---- One species ----

void MonsterDexItem::Initialise(const ContentMonsterData& data) {
    // Only the address is kept, so the record must outlive the item. Those from the content tables
    // are meant to be passed, not a local copy.
    DexData = &data;
    GetObject()->SetName("Monster" + std::to_string(data.PID));
    Refresh();
}

void MonsterDexItem::Refresh() {
    if (!DexData) return;
    const Known known(*DexData);
    auto* tile = Get<MonsterTile>();
    // Owned species are shown in full, without a grade, as a species has none. The others get a
    // shadow, which differs for those already seen.
    if (tile && known.owned)
        tile->ShowKind(*DexData, MonsterGrade::Unset);
    else if (tile)
        tile->ShowShadow(*DexData, known.seen);
    if (HatchNotification) HatchNotification->SetActive(CanHatch(*DexData));
    if (ShinyMark) ShinyMark->SetActive(known.owned_shiny);
    SetTokens(known.seen);
}

void MonsterDexItem::SetTokens(bool isSeen) {
    if (Tokens) Tokens->SetActive(isSeen);
    if (TokenCount) TokenCount->SetContent(UtilityMethods::LocaliseNumberSeperators(MonsterTokens::Held(DexData->PID)));
}

void MonsterDexItem::OnTap() {
    const Known known(*DexData);
    // Either bit is enough, so an owned species opens its page even if it isn't marked as seen.
    if (known.seen || known.owned) return ShowMonsterInfo();
    TellWhereToFind(*DexData, this);
}

void MonsterDexItem::ShowMonsterInfo() {
    if (MonsterInfoPanel* panel = GlobalMonsterInfo::Panel()) panel->ShowDex(*DexData);
    ZXAudioManager::PlayOneShot(SoundEvent::BtnSelect);
}

// ---- One rarity ----

void MonsterDexSection::Initialise(ContentRarity category) {
    Rarity = category;
    // The key is put together from the enum's name: a rarity named Rare would give
    // LOC_MONSTERDEX_RARE_TITLE. Renaming a value therefore needs new keys in the texts.
    if (SectionTitle)
        SectionTitle->SetContent(Localise("LOC_MONSTERDEX_" + engine::ToUpper(engine::EnumName(category)) + "_TITLE"));
    if (WildTokenItem) WildTokenItem->Initialise(category);
    // Items are added in the order of the list, by MonsterNum, and to those already there. A
    // second call without CleanUp would show each species twice.
    for (const ContentMonsterData* kind : MonsterCollectionSystem::GetEncyclopediaList()) {
        if (kind->Rarity != category) continue;
        MonsterItems.emplace_back(engine::Copy(ItemTemplate, Grid.Get()));
        MonsterItems.back()->Initialise(*kind);
    }
}

void MonsterDexSection::Refresh() {
    if (WildTokenItem) WildTokenItem->Refresh();
    for (const auto& item : MonsterItems)
        if (item) item->Refresh();
}

void MonsterDexSection::CleanUp() {
    for (const auto& item : MonsterItems)
        if (item) item->GetObject()->Destroy();
    MonsterItems.clear();
}

// ---- The whole register ----

void MonsterDexContent::Initialise() {
    // Calling this again is harmless: sections that exist are kept. To build them anew, call
    // CleanUp first.
    if (!SectionTemplate || !DexSections.empty()) return;
    // Runs from 4 down to 0, so the highest rarity comes first, both on the screen and in
    // DexSections.
    for (int rarity = kRarities - 1; rarity >= 0; --rarity) {
        DexSections.emplace_back(engine::Copy(SectionTemplate, Content ? Content.Get() : GetObject()));
        DexSections.back()->Initialise(ContentRarity(rarity));
    }
}

void MonsterDexContent::Refresh() {
    for (const auto& section : DexSections)
        if (section) section->Refresh();
}

void MonsterDexContent::CleanUp() {
    for (const auto& section : DexSections)
        if (section) section->GetObject()->Destroy();
    DexSections.clear();
}

// Gives the closest place there is: the item of the species, or else its section. A wild token has
// no item, so its PID leads to the section, which OpenMonsterDex relies on. Null comes back only
// if there are no sections yet.
engine::RectTransform* MonsterDexContent::GetMonsterDexItem(ContentRarity rarity, unsigned monsterPID) const {
    if (DexSections.empty()) return nullptr;
    const auto found =
        std::ranges::find_if(DexSections, [&](const auto& section) { return section->Rarity == rarity; });
    // An unknown rarity falls back on the first section, that of the highest rarity.
    const MonsterDexSection& section = found == DexSections.end() ? *DexSections.front() : **found;
    for (const auto& item : section.MonsterItems)
        if (item && item->DexData->PID == monsterPID) return item->Get<engine::RectTransform>();
    return section.Get<engine::RectTransform>();
}

void MonsterDexContent::SnapTo(const engine::RectTransform& item) {
    auto* scroll = Get<engine::ScrollView>();
    if (!scroll || !scroll->Content()) return;
    engine::Layout::RebuildNow(scroll->Content());  // the list may have been opened in this frame
    constexpr float kBelowTop = 60;
    const engine::RectTransform& window = *scroll->Viewport();
    const engine::Rect area = item.Area(), view = window.Area();
    // The top edge of the item, converted by way of the screen into the window's coordinates, so
    // that it can be compared with the window's own edge.
    const float top = window.LocalPoint(item.OnScreen() * engine::Vec2{0, area.y + area.height}).y;
    // Otherwise the rest of an earlier swipe would carry the list away from its new place.
    scroll->StopMovement();
    const auto content = scroll->Content();
    // Moves the content until the item's top edge is 60 below that of the window. If the window
    // reaches up to 400 and the item to -100, the content rises by 400 - 60 + 100 = 440, and the
    // item ends up at 340.
    content->SetAnchoredPosition(content->AnchoredPosition() + engine::Vec2{0, view.y + view.height - kBelowTop - top});
}

// First means first on the screen: by rarity from the highest down, then by MonsterNum. If no
// species can be hatched, the list stays where it is.
void MonsterDexContent::SnapToFirstSummonable() {
    for (const auto& section : DexSections)
        for (const auto& item : section->MonsterItems)
            if (CanHatch(*item->DexData)) return SnapTo(*item->Get<engine::RectTransform>());
}

// ---- On a plain card ----

void MonsterCodexItem::Populate(const ContentMonsterData& monsterData) {
    MonsterData = &monsterData;
    GetObject()->SetActive(true);
    const Known known(monsterData);
    MonsterFactory& factory = *MonsterFactory::Instance();
    // The background gives away the element only for owned species, while the icon below shows it
    // for every species.
    SetPicture(ElementBG,
               factory.GetMonsterCollectionItemElementSprite(known.owned ? monsterData.Element : ElementType::None));
    SetPicture(ElementImage, factory.GetMonsterElementIcon(monsterData.Element));
    SetPicture(CategoryImage, factory.GetMonsterCategoryIcon(monsterData.Category, false));
    SetPicture(MonsterImage, factory.GetMonsterSprite(monsterData));
    // Owned is tested before seen. A species that is neither is tinted black, which leaves just
    // its outline.
    if (MonsterImage)
        MonsterImage->SetColor(known.owned ? engine::Color() : known.seen ? SeenColour : engine::Color(0, 0, 0));
}

void MonsterCodexItem::OnClick() {
    if (!MonsterData) return;
    // Read afresh, so a species that became known since Populate opens its page, even if its
    // picture is still dark.
    const Known known(*MonsterData);
    if (!known.seen && !known.owned) return TellWhereToFind(*MonsterData, this);
    if (MonsterInfoPanel* panel = GlobalMonsterInfo::Panel()) panel->ShowDex(*MonsterData);
    ZXAudioManager::PlayOneShot(SoundEvent::IconUp);
}

// ---- The register's part of MonsterCollectionSystem ----

MonsterCollectionSystem::Species MonsterCollectionSystem::GetEncyclopediaList() {
    // Built and sorted anew at each call, so keep the result rather than calling in a loop. Bosses
    // are left out, and species with the same number stay in the order of the table.
    Species kinds;
    for (const auto& [pid, kind] : ContentLayer::GetTableContents<ContentMonsterData>())
        if (!kind->IsBoss) kinds.push_back(&*kind);
    std::ranges::stable_sort(kinds, {}, &ContentMonsterData::MonsterNum);
    return kinds;
}

int MonsterCollectionSystem::GetOwnedMonsterDexCount() const {
    // Counts within DexList, not in a fresh list as the functions below do, so it gives 0 until
    // DexList is filled.
    return int(std::ranges::count_if(DexList, [](const ContentMonsterData* kind) { return Known(*kind).owned; }));
}

int MonsterCollectionSystem::GetHatchAvailableMonsterDexCount() {
    const Species kinds = GetEncyclopediaList();
    auto count = std::ranges::count_if(kinds, [](const ContentMonsterData* kind) { return CanHatch(*kind); });
    // Adds at most one for each rarity, however many wild tokens there are. Three species with
    // enough tokens, and two rarities with enough wild ones, make 5.
    for (int rarity = 0; rarity < kRarities; ++rarity) {
        const ContentTokensData* rules = MonsterTokens::RulesOf(ContentRarity(rarity));
        count += rules && MonsterTokens::HeldWild(ContentRarity(rarity)) >= rules->TokenRequiredToSummon;
    }
    return int(count);
}

// Outside the collection, the badge only lights up if there are enough tokens for a species that the player has never
// owned. Otherwise it would hardly ever go out: after some weeks, there are nearly always enough for one more common
// creature.
void MonsterCollectionSystem::CheckMonsterDexHatchAvailable() const {
    constexpr engine::Color kGreen{0, 0.839f, 0.3f, 1};
    const auto is_new = [](const ContentMonsterData* kind) { return CanHatch(*kind) && !Known(*kind).owned; };
    const bool shows_badge =
        StateManager::IsState<State::MonsterCollection>() || std::ranges::any_of(GetEncyclopediaList(), is_new);
    // New species decide whether the badge lights up, but its number covers owned ones as well:
    // one new species and four owned ones that can be hatched show at least 5.
    const int count = shows_badge ? GetHatchAvailableMonsterDexCount() : 0;
    if (count > 0)
        IGNotificationSystem::Instance()->Notify(IGNType::MonsterDexTab, {}, {}, kGreen, count);
    else
        IGNotificationSystem::Instance()->Clear(IGNType::MonsterDexTab);
}

void MonsterCollectionSystem::OpenMonsterDex() {
    // Taking the PID resets it, so opening the register again later doesn't jump to the same
    // entry.
    const unsigned pid = std::exchange(InventoryItemPID, 0);
    MonsterDexContent* dex = ContentComponent ? ContentComponent->DexContent.Get() : nullptr;
    if (!dex) return;
    const auto* kind = ContentLayer::GetDataObject<ContentMonsterData>(pid);
    // A PID that isn't that of a species is taken for a wild token's, whose rarity then picks the
    // section.
    const ContentRarity rarity = kind ? kind->Rarity : UserCurrencyData::GetWCTokenRarity(pid);
    engine::RectTransform* place = dex->GetMonsterDexItem(rarity, pid);
    if (!place) return;
    // Scrolls before the tap, as the tap may show a tooltip at the item's place.
    dex->SnapTo(*place);
    if (auto* item = place->Get<MonsterDexItem>())
        item->OnTap();
    else if (auto* section = place->Get<MonsterDexSection>(); section && section->WildTokenItem)
        section->WildTokenItem->OnTap();
}

// The number is cast without a check, so callers must pass 0 to kRarities - 1.
void MonsterCollectionSystem::ShowWildTokenSummonPopup(int rarity) {
    if (ContentComponent && ContentComponent->WildTokenSummonPopup)
        ContentComponent->WildTokenSummonPopup->Show(ContentRarity(rarity));
}

}  // namespace game
