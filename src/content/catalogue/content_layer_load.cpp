/*
 * Fills the catalogue from its content files. LoadContentData() adds a table for each file of the
 * main list and starts all their loads together; each load fetches its file, then waits for its
 * turn to fill its table. The bundle files follow one by one after that. IsInitialised is set at
 * the very end, which also releases a waiting ApplyCohortData().
 */
#include <algorithm>

#include "content/catalogue/achievements.h"
#include "content/catalogue/arena.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/drafts.h"
#include "content/catalogue/events.h"
#include "content/catalogue/factions.h"
#include "content/catalogue/gachas.h"
#include "content/catalogue/items.h"
#include "content/catalogue/letters.h"
#include "content/catalogue/monster_content_table.h"
#include "content/catalogue/monsters.h"
#include "content/catalogue/shop.h"
#include "content/catalogue/words.h"
#include "content/loader/data_loader.h"

namespace game {

namespace {

// Pairs a path with the function that adds its table. The record types differ from file to file,
// and a plain function pointer lets them share one array.
struct ContentFile {
    const char* path;
    ContentTableBase& (*add_table)(ContentLayer& layer);
};
// Pass a Table where a kind of record needs its own table class; it must derive from
// ContentTableBase.
template <class T, class Table = ContentTable<T>>
constexpr ContentFile File(const char* path) {
    // The lambda captures nothing, so it converts to a function pointer and the lists can be
    // constants.
    return {path, [](ContentLayer& layer) -> ContentTableBase& { return layer.AddTable<T, Table>(); }};
}

// Look-ups that don't know the kind of a record search the tables in this order.
constexpr ContentFile kFiles[] = {
    File<ContentCharacterData>("content/character_content_table.json"),
    File<ContentGachaData>("content/GachaContent.bde.encrypted"),
    File<ContentMonsterData, MonsterContentTable>("content/monster_content_table.json"),
    File<ContentPremiumData>("content/HardCurrencyPack.bde.encrypted"),
    File<ContentFreemiumData>("content/freemium_content_table.json"),
    File<ContentAchievementData>("content/achievement_content_table.json"),
    File<ContentTBDraftData, VisitsTable<ContentTBDraftData>>("content/Draft.bde.encrypted"),
    File<ContentTBChallengeData>("content/DraftChallenge.bde.encrypted"),
    File<ContentConsumableData>("content/consumable_content_table.json"),
    File<ContentSetData>("content/set_content_table.json"),
    File<ContentRuneData>("content/rune_content_table.json"),
    File<ContentManaStoneData>("content/manastone_content_table.json"),
    File<ContentIncubatorData>("content/incubator_content_table.json"),
    File<ContentFactionData>("content/faction_content_table.json"),
    File<ContentFactionPackData>("content/faction_pack_content_table.json"),
    File<ContentGeneratorData>("content/generator_content_table.json"),
    File<ContentPAUConversionData>("content/pau_conversion_content_table.json"),
    File<ContentRaidTicketData>("content/raid_ticket_content_table.json"),
    File<ContentLeagueData>("content/tb_leagues_content_table.json"),
    File<ContentTrophyRoadData>("content/TrophyRoad.bde.encrypted"),
    File<ContentFakePlayerPvPData>("content/tb_pvp_players_table.json"),
    File<ContentFakePlayerProfileData>("content/tb_pvp_players_profile_table.json"),
    File<ContentProfanityData>("content/tb_profanity_table.json"),
    File<ContentWhitelistProfanityData>("content/tb_profanity_whitelist_table.json"),
    File<ContentLeaderboardPlayerData>("content/tb_pvp_top_players_profile_table.json"),
    File<ContentContinentsData>("content/continents_country_code_table.json"),
    File<ContentBoosterData>("content/Booster.bde.encrypted"),
    File<ContentTokensData>("content/tb_tokens_table.json"),
    File<ContentSeasonalEventData, VisitsTable<ContentSeasonalEventData>>("content/SeasonalEvent.bde.encrypted"),
    File<ContentFullScreenPopupData>("content/FullScreenPopup.bde.encrypted"),
    File<ContentScheduledPushNotificationData>("content/ScheduledPushNotification.bde.encrypted"),
    File<ContentChallengeEventData, VisitsTable<ContentChallengeEventData>>("content/ChallengeEvent.bde.encrypted"),
    File<ContentSeasonLeaderboardData>("content/SeasonLeaderboard.bde.encrypted"),
    File<ContentShopPackData>("content/ShopPacks.bde.encrypted"),
    File<ContentSubCurrencyData>("content/SubCurrency.bde.encrypted"),
    File<ContentAdditionalProfanityData>("content/AdditionalProfanityData.bde.encrypted"),
    File<ContentPromoMonsterData>("content/PromoMonster.bde.encrypted"),
    File<ContentDailySubscriptionData>("content/DailySubscription.bde.encrypted"),
    File<ContentLetterData>("content/letters.json"),
};

// These are loaded last, since the shop's bundles look up their items in all other tables.
constexpr ContentFile kBundleFiles[] = {
    File<ContentBundleData>("content/BundleContent.bde.encrypted"),
    File<ContentPersonalizedBundleData>("content/PersonalizedBundle.bde.encrypted"),
};

}  // namespace

// Files may arrive in any order, but records are prepared in the order of the tables. So PreProcess() can look up
// records of earlier tables.
engine::Routine ContentLayer::LoadContentTable(ContentTableBase* table, std::string path) {
    // Walks the tables from the front: true if it meets this table before one that isn't loaded.
    // With A loaded and B not, B may go ahead but C must wait. So a table that never becomes
    // loaded holds back all tables after it.
    const auto is_next = [this, table] {
        for (const auto& [kind, other] : ContentTables) {
            if (other.get() == table) return true;
            if (!other->IsLoaded) return false;
        }
        return true;
    };
    co_await engine::Until([] { return DataLoader::IsLoaded; });
    // The ending of the path decides the format: JSON arrives as text, and all other files as
    // records that are already parsed.
    if (path.ends_with(".json")) {
        const std::string text = co_await DataLoader::Instance()->StreamJsonDataAsync(path);
        // The wait comes after the fetch, so that files can arrive side by side while the tables
        // are still filled one after another.
        co_await engine::Until(is_next);
        table->PopulateTableInternal(text, path);
    } else {
        const auto records = co_await DataLoader::Instance()->StreamBsonDataAsync<ContentRecords>(path);
        co_await engine::Until(is_next);
        // The records are moved into the table, as nothing here needs them afterwards.
        table->PopulateTableInternal(std::move(*records));
    }
}

engine::Routine ContentLayer::LoadContentData() {
    if (IsInitialised) co_return;
    // The table is added before its load starts, so the tables stand in the order of the list, and
    // each load finds all earlier tables when it checks its turn.
    for (const ContentFile& file : kFiles) Start(LoadContentTable(&file.add_table(*this), file.path));
    // The bundle tables aren't in the map yet. If they were added before this wait, it would never
    // end, because their loads only start after it.
    co_await engine::Until([this] {
        return std::ranges::all_of(ContentTables, [](const auto& entry) { return entry.second->IsLoaded; });
    });
    // Each file is awaited before the next table is added, so personalised bundles can rely on the
    // ordinary ones.
    for (const ContentFile& file : kBundleFiles) co_await LoadContentTable(&file.add_table(*this), file.path);
    // Only set once the bundles are in too, since others take it to mean that the whole catalogue
    // can be searched.
    IsInitialised = true;
}

}  // namespace game
