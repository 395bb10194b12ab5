/*
 * Builds both pages of the bag from the content tables and the player's records, switches between
 * them and reacts to taps. Initialise() creates the sections, and AddItem() puts items in them and
 * connects each to HandleItemTapped(). An item keeps its type, PID and quantity, from which a tap
 * finds out what to do. A token leads out of the bag to the monster collection, while other items
 * fill the one shared InfoPopup, with texts chosen by Describe().
 */
#include "frame/inventory/inventory_content.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/currency_icon_table.h"
#include "content/catalogue/events.h"
#include "content/catalogue/items.h"
#include "content/catalogue/monsters.h"
#include "content/localisation/localise.h"
#include "content/types/object_type.h"
#include "content/util/time_text.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_factory.h"
#include "data/monsters/rune_effect.h"
#include "data/records/user_booster_data.h"
#include "data/records/user_currency_data.h"
#include "data/rules/descriptions.h"
#include "engine/base/text.h"
#include "engine/scene/template.h"
#include "frame/inventory/inventory_view.h"
#include "frame/nav_bar_view.h"
#include "meta/events/seasonal_event_system.h"
#include "monsters/collection/monster_collection_system.h"
#include "navigation/state_manager.h"
#include "ui/popups/tool_tip_manager.h"

using engine::Object;
using engine::Sprite;
using Type = game::ZXObjectType;

namespace game {

REGISTER(InventoryContent)

namespace {

// Callers here pass 1 as `amount`, except for boosters, which pass their own type in its place.
Sprite IconOf(int type, int amount, unsigned pid) {
    return CurrencyIconTable::Instance()->GetCurrencyIcon(type, amount, pid);
}

// The text id is built from the name of the type: a type named Egg would give TOOLTIP_REWARD_EGG.
std::string Tooltip(int type) {
    return LocaliseOr("TOOLTIP_REWARD_" + engine::ToUpper(Type::ToString(type)));
}

}  // namespace

// ---- Creating the pages ----

void InventoryContent::Initialise() {
    AddCurrencies();
    AddItems();
    // One section for each rarity from 0 up to and including Mythical. Without the table of
    // monsters, the page of tokens gets no sections.
    if (ContentLayer::GetTable<ContentMonsterData>())
        for (int rarity = 0; rarity <= int(ContentRarity::Mythical); ++rarity) AddTokens(ContentRarity(rarity));
    // Sets the roots and the tabs too, so that they agree with CurrentPage from the start.
    SetPage(InventoryPage::PageGeneral);
}

// Looks the type up by its name. A type without an entry gets an empty title, but its section is
// created all the same.
std::string InventoryContent::TitleOf(int type) const {
    const auto found = std::ranges::find(Titles, Type::ToString(type), &CategoryTitle::RewardType);
    return found != Titles.end() ? LocaliseOr(found->Title) : "";
}

// Puts the banner and the content on the page as two separate objects, and tells the section which
// content is its own. Callers get the content, because the items belong in it, and must check it
// for null.
InventorySectionContent* InventoryContent::AddSection(const engine::Ref<Object>& page, const std::string& title) const {
    InventorySection* section = engine::Copy(SectionPrefab, page);
    InventorySectionContent* content = engine::Copy(SectionContentPrefab, page);
    if (!section || !content) return nullptr;
    SetWords(section->BannerText, title);
    section->Initialise(content);
    return content;
}

// `icon` is only for display, while `amount`, `type` and `pid` are kept in the item for a later
// tap. Each item hides SectionEmptyObject, so that object is left alone only in a section that
// gets no items.
InventoryItem* InventoryContent::AddItem(const InventorySectionContent& section,
                                         const engine::Ref<InventoryItem>& original, const Sprite& icon, int amount,
                                         int type, unsigned pid) {
    InventoryItem* item = engine::Copy(original, section.SectionContent);
    if (!item) return nullptr;
    if (item->Icon) item->Icon->SetSprite(icon);
    item->Initialise(amount, type, pid);
    item->InventoryItemTapped.Add(this, &InventoryContent::HandleItemTapped);
    if (section.SectionEmptyObject) section.SectionEmptyObject->SetActive(false);
    return item;
}

// Shows these currencies even at an amount of 0, unlike the other sections. The faction's token
// needs a faction, and the two seasonal currencies need an active season.
void InventoryContent::AddCurrencies() {
    InventorySectionContent* section = AddSection(GeneralContent, TitleOf(Type::SoftCurrency));
    if (!section) return;
    const DataLayer& records = *DataLayer::Instance();
    const unsigned faction = records.UserGameData->faction;
    const ContentSeasonalEventData* season = SeasonalEventSystem::Instance()->ActiveSeasonalEventData;
    // `pid` only chooses the icon. The amount is read under PID 0 and the item gets PID 0 too,
    // which is why Describe() has to ask the season for its icon again.
    const auto add = [&](int type, unsigned pid) {
        const int amount = records.UserCurrencyData->GetCurrency(type, 0);
        AddItem(*section, GeneralItemPrefab, IconOf(type, 1, pid), amount, type, 0);
    };
    add(Type::SoftCurrency, 0);
    add(Type::HardCurrency, 0);
    if (faction) add(Type::FactionToken, faction);
    add(Type::RaidTicket, 0);
    if (season) add(Type::SeasonalSummon, unsigned(season->SummonCurrencyIcon));
    if (season) add(Type::SeasonalBoost, unsigned(season->BoostCurrencyIcon));
}

// `count` and `picture` take a row of the table T and return the quantity and the icon, so each
// kind can have its own source for them. Without the table there is no section; with a table but
// nothing held, there is a section without items. A count of 3 gives one item with the quantity 3,
// and a count of 0 gives none.
template <class T, class Count, class Picture>
void InventoryContent::AddSectionOf(int type, Count count, Picture picture) {
    if (!ContentLayer::GetTable<T>()) return;
    InventorySectionContent* section = AddSection(GeneralContent, TitleOf(type));
    if (!section) return;
    for (const auto& [pid, row] : ContentLayer::GetTableContents<T>())
        if (const int amount = count(*row); amount >= 1)
            AddItem(*section, GeneralItemPrefab, picture(*row), amount, type, pid);
}

void InventoryContent::AddItems() {
    const DataLayer& records = *DataLayer::Instance();
    // The returned function outlives the parameter `type`, so it must hold a copy. `records`
    // refers to the DataLayer itself, so a reference to it is enough.
    const auto held = [&](int type) {
        return [&records, type](const ContentDataObject& row) {
            return records.UserCurrencyData->GetCurrency(type, row.PID);
        };
    };
    const auto picture = [](int type) {
        return [type](const ContentDataObject& row) { return IconOf(type, 1, row.PID); };
    };
    // Eggs and tickets share one table. A row of another kind counts as 0, so AddSectionOf()
    // leaves it out: an egg doesn't get into the section of tickets, however many the player has.
    const auto of_kind = [&](int type, SubCurrencyType kind) {
        return [&records, type, kind](const ContentSubCurrencyData& row) {
            return row.SubCurrencyType == kind ? records.UserCurrencyData->GetCurrency(type, row.PID) : 0;
        };
    };
    const auto sub_picture = [](const ContentSubCurrencyData& row) {
        return UtilityMethods::GetSubCurrencyIcon(row.PID);
    };

    // The order of these calls is the order in which the sections are created, with the list of
    // all provisions directly after the player's own.
    AddSectionOf<ContentConsumableData>(Type::Consumable, held(Type::Consumable), picture(Type::Consumable));
    AddEncyclopedia();
    AddSectionOf<ContentManaStoneData>(Type::ManaStone, held(Type::ManaStone), picture(Type::ManaStone));
    // Boosters are counted in a record of their own. If it is missing, the count is 0 and the
    // section stays without items.
    AddSectionOf<ContentBoosterData>(
        Type::Booster,
        [&](const ContentBoosterData& row) {
            return records.UserBoosterData ? records.UserBoosterData->GetBoosterCount(row.PID) : 0;
        },
        [](const ContentBoosterData& row) { return IconOf(Type::Booster, int(row.Type), row.PID); });
    AddSectionOf<ContentRuneData>(Type::Rune, held(Type::Rune), picture(Type::Rune));
    AddSectionOf<ContentSubCurrencyData>(Type::Egg, of_kind(Type::Egg, SubCurrencyType::Egg), sub_picture);
    AddSectionOf<ContentSubCurrencyData>(Type::NewGachaTicket,
                                         of_kind(Type::NewGachaTicket, SubCurrencyType::GachaTicket), sub_picture);
}

// Adds a list of all provisions, unless the player has some of each. A tap on one that the player has shows what it
// does.
void InventoryContent::AddEncyclopedia() {
    const auto& provisions = ContentLayer::GetTableContents<ContentConsumableData>();
    const UserCurrencyData& purse = *DataLayer::Instance()->UserCurrencyData;
    // This is also true for an empty table, so no list is created then.
    if (std::ranges::all_of(provisions,
                            [&](const auto& row) { return purse.GetCurrency(Type::Consumable, row.first); }))
        return;
    ItemEncyclopedia* all = engine::Copy(EncyclopediaPrefab, GeneralContent);
    if (!all) return;
    for (const auto& [pid, row] : provisions) {
        // The list knows an entry by its combat effect, not by its PID, so Add() and UnlockItem()
        // must get the same effect.
        const ItemEncyclopediaItem* item = all->Add(row->AssociatedCombatEffect, IconOf(Type::Consumable, 1, pid));
        if (!item || purse.GetCurrency(Type::Consumable, pid) < 1) continue;
        all->UnlockItem(row->AssociatedCombatEffect);
        // A name "Soup" with the description "Heals." becomes "Soup. Heals."
        if (auto* tip = item->GetObject()->Get<ToolTipComponent>())
            tip->MessageKey = row->InterfaceName + ". " + row->InterfaceDescription;
    }
}

// Rarities start at 0, but the numbers for texts and sprites start at 1: rarity 0 uses
// GetMonsterRarityText(1) and the sprite rarity_1. The section is created even if the player has
// no tokens of this rarity.
void InventoryContent::AddTokens(ContentRarity rarity) {
    InventorySectionContent* section = AddSection(TokenContent, MonsterFactory::GetMonsterRarityText(int(rarity) + 1));
    if (!section) return;
    MonsterFactory& pictures = *MonsterFactory::Instance();
    // Leaves out tokens that the player doesn't have. The frame and the background depend only on
    // the rarity, so they are the same throughout the section.
    const auto add = [&](unsigned pid, const Sprite& icon) {
        const int amount = DataLayer::Instance()->UserCurrencyData->GetCurrency(Type::MonsterToken, pid);
        if (amount < 1) return;
        InventoryItem* item = AddItem(*section, TokenItemPrefab, icon, amount, Type::MonsterToken, pid);
        if (!item) return;
        if (item->Rarity) item->Rarity->SetSprite(pictures.GetTokenFrameByRarity(rarity));
        if (item->Background) item->Background->SetSprite(pictures.GetTokenBGByRarity(rarity));
    };
    // Comes before the tokens of the monsters, and has a sprite of the rarity in place of a
    // monster's picture.
    add(UserCurrencyData::GetWCTokenPID(rarity), pictures.GetAtlasSprite("rarity_" + engine::ToText(int(rarity) + 1)));
    for (const auto& [pid, monster] : ContentLayer::GetTableContents<ContentMonsterData>())
        if (monster->Rarity == rarity) add(pid, pictures.GetMonsterSprite(*monster));
}

// ---- Tabs and taps ----

void InventoryContent::SetPage(InventoryPage newPage) {
    if (TokenRoot) TokenRoot->SetActive(newPage == InventoryPage::PageTokens);
    if (GeneralRoot) GeneralRoot->SetActive(newPage == InventoryPage::PageGeneral);
    CurrentPage = newPage;
    for (const engine::Ref<InventoryTab>& tab : InventoryTabs)
        if (tab) tab->UpdateState(CurrentPage);
}

void InventoryContent::CloseInventory() {
    InventoryView::Instance()->Hide();
}

void InventoryContent::HandleItemTapped(InventoryItem* item) {
    if (!item) return;
    if (item->RewardType == Type::MonsterToken) {
        // Copied first, so that nothing below depends on the item once the bag has closed.
        const unsigned monster = item->PID;
        if (NavBarView* bars = NavBarView::Existing()) bars->HideMenuList();
        CloseInventory();
        MonsterCollectionSystem& collection = *MonsterCollectionSystem::Instance();
        // Set ahead of both ways to open the collection, so that the PID is in place when the
        // screen starts.
        collection.InventoryItemPID = monster;
        // If the collection is already the current state, the dex is opened directly instead of by
        // a change of state. IsFromBag is set only when the player comes from another screen.
        if (StateManager::IsState<State::MonsterCollection>()) {
            collection.SetState(CollectionState::MonsterDex, false);
            return collection.OpenMonsterDex();
        }
        collection.IsFromBag = true;
        return StateManager::ChangeState<State::MonsterCollection>();
    }
    if (!InfoPopup) return;
    if (InfoPopup->General) {
        InfoPopup->General->GetObject()->SetActive(true);
        // Takes the picture from the tapped item, so that it needn't be chosen again by type.
        if (InfoPopup->General->Icon && item->Icon) InfoPopup->General->Icon->SetSprite(item->Icon->Sprite());
    }
    if (InfoPopup->Monster) InfoPopup->Monster->GetObject()->SetActive(false);
    // The pop-up gives the exact quantity, while the item in the bag shows the short form from
    // WriteShortly().
    SetWords(InfoPopup->Amount, UtilityMethods::LocaliseNumberSeperators(item->Quantity));
    SetWords(InfoPopup->Type, TitleOf(item->RewardType));
    Describe(*item);
    InfoPopup->Show();
}

// If an item has no data object, the pop-up may still show texts of the previous item.
void InventoryContent::Describe(const InventoryItem& item) const {
    const unsigned pid = item.PID;
    const int type = item.RewardType;
    const auto say = [&](const std::string& name, const std::string& description) {
        SetWords(InfoPopup->Name, name);
        SetWords(InfoPopup->Description, description);
    };
    // The descriptions speak of a single ticket or token, but of stones in the plural, however many the player has.
    const auto name_for = [&](int count) { return CurrencyIconTable::Instance()->GetCurrencyName(type, count, pid); };
    switch (type) {
        case Type::SoftCurrency:
        case Type::HardCurrency:
            return say("", Tooltip(type));  // begins with the name
        case Type::FactionToken:
        case Type::RaidTicket:
            return say(name_for(1), Tooltip(type));
        case Type::Consumable:
            if (const auto* row = ContentLayer::GetDataObject<ContentConsumableData>(pid))
                say(row->InterfaceName, row->InterfaceDescription);
            return;
        case Type::ManaStone:
            // The text id ends with the type of the stone: one named Fire would give
            // TOOLTIP_REWARD_MANASTONE_FIRE.
            if (const auto* row = ContentLayer::GetDataObject<ContentManaStoneData>(pid))
                say(name_for(2),
                    LocaliseOr("TOOLTIP_REWARD_MANASTONE_" + engine::ToUpper(engine::EnumName(row->_Type))));
            return;
        case Type::Rune:
            if (const auto* row = ContentLayer::GetDataObject<ContentRuneData>(pid))
                say(row->InterfaceName,
                    UtilityMethods::DescribeRune(*row) + "\n" + UtilityMethods::DescribeRuneAffinity(*row));
            return;
        case Type::SeasonalSummon:
        case Type::SeasonalBoost:
            // The item's PID is 0 here, so the name comes from the season's icon number, as the
            // icon did in AddCurrencies(). That name goes into the description, and the line for
            // the name stays empty. If the season has ended, no text is written.
            if (const auto* season = SeasonalEventSystem::Instance()->ActiveSeasonalEventData) {
                const bool summons = type == Type::SeasonalSummon;
                const int icon = summons ? season->SummonCurrencyIcon : season->BoostCurrencyIcon;
                say("", Localise(summons ? "LOC_MONTHEVENT_CURRENCY_GEM_INFO" : "LOC_MONTHEVENT_CURRENCY_STONE_INFO",
                                 CurrencyIconTable::Instance()->GetCurrencyName(type, 1, unsigned(icon))));
            }
            return;
        case Type::Booster:
            if (const auto* row = ContentLayer::GetDataObject<ContentBoosterData>(pid)) {
                // One id serves both texts: a type named Xp would give LOC_BOOSTER_XP for the name
                // and LOC_BOOSTER_XP_DESC for the description.
                const std::string id = "LOC_BOOSTER_" + engine::ToUpper(engine::EnumName(row->Type));
                say(LocaliseOr(id), LocaliseOr(id + "_DESC"));
            }
            return;
        case Type::NewGachaTicket:
            // The tooltip needs only the PID, so it is written even if there is no row for the
            // name.
            if (const auto* row = ContentLayer::GetDataObject<ContentSubCurrencyData>(pid))
                SetWords(InfoPopup->Name, row->InterfaceName);
            return SetWords(InfoPopup->Description, UtilityMethods::GetGachaTicketTooltip(pid));
        default:
            // Eggs arrive here, as they have no case of their own. The row is looked up by PID
            // alone, and the description depends only on the type.
            if (const ContentDataObject* row = ContentLayer::GetDataObject(pid))
                SetWords(InfoPopup->Name, row->InterfaceName);
            SetWords(InfoPopup->Description, Tooltip(type));
    }
}

}  // namespace game
