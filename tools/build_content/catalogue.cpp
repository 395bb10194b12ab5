/*
 * Ties the files that the game asks for to the readable sources they are made from, in constant
 * arrays that the functions at the end hand out as spans. Nothing here reads or writes a file: the
 * code that walks the spans takes the coding and shape from each row and does the work. Of<T>()
 * gets a row's shape from the game's own record type, which is why so many of the game's headers
 * are needed. Tables, single objects and grouped tables have separate arrays, since their rows
 * must say different things. Two further lists name what has no source yet, one by the game's path
 * and the other by the source.
 */
#include "catalogue.h"

#include "content/catalogue/achievements.h"
#include "content/catalogue/arena.h"
#include "content/catalogue/drafts.h"
#include "content/catalogue/events.h"
#include "content/catalogue/factions.h"
#include "content/catalogue/gachas.h"
#include "content/catalogue/items.h"
#include "content/catalogue/letters.h"
#include "content/catalogue/monsters.h"
#include "content/catalogue/shop.h"
#include "content/catalogue/words.h"
#include "content/config/client_config.h"
#include "content/config/global_config.h"
#include "content/config/server_config.h"
#include "content/global.h"
#include "content/localisation/localisation_image_manager.h"
#include "content/tables/challenges_data_table.h"
#include "content/tables/chapters_data_table.h"
#include "content/tables/combat_modifiers_data_table.h"
#include "content/tables/credits_table.h"
#include "content/tables/drop_collection_config_data_table.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "content/tables/opponent_collector_config.h"
#include "content/tables/player_effects_data_table.h"
#include "content/tables/player_levels_data_table.h"
#include "content/tables/quest_objective_data_table.h"
#include "content/tables/subchapters_data_table.h"
#include "data/records/cohort_data.h"
#include "meta/calendars/login_calendar_data_table.h"
#include "start/priority_bundle_downloader.h"
#include "tutorial/tutorial_data.h"

namespace builder {
namespace {

// These two keep the rows below short. The coding isn't derived from the path, so a new row must
// state both in agreement: here, paths that end in ".bde.encrypted" go with Binary, and paths of
// tables and objects that end in ".json" go with Text.
constexpr auto Text = Coding::Text;
constexpr auto Binary = Coding::Binary;

// First the tables of the game's catalogue ("content/..."). Two records must not have the same number, not even in
// different tables of the catalogue.
constexpr TableFile kTables[] = {
    {"content/character_content_table.json", "characters.json", Text, Of<game::ContentCharacterData>()},
    {"content/GachaContent.bde.encrypted", "shop/hatcheries.json", Binary, Of<game::ContentGachaData>()},
    {"content/monster_content_table.json", "creatures.json", Text, Of<game::ContentMonsterData>()},
    {"content/HardCurrencyPack.bde.encrypted", "shop/gem_packs.json", Binary, Of<game::ContentPremiumData>()},
    {"content/freemium_content_table.json", "shop/coin_packs.json", Text, Of<game::ContentFreemiumData>()},
    {"content/achievement_content_table.json", "player/achievements.json", Text, Of<game::ContentAchievementData>()},
    {"content/Draft.bde.encrypted", "drafts/drafts.json", Binary, Of<game::ContentTBDraftData>()},
    {"content/DraftChallenge.bde.encrypted", "drafts/challenges.json", Binary, Of<game::ContentTBChallengeData>()},
    {"content/consumable_content_table.json", "items/consumables.json", Text, Of<game::ContentConsumableData>()},
    {"content/set_content_table.json", "shop/sets.json", Text, Of<game::ContentSetData>()},
    {"content/rune_content_table.json", "items/runes.json", Text, Of<game::ContentRuneData>()},
    {"content/manastone_content_table.json", "items/mana_stones.json", Text, Of<game::ContentManaStoneData>()},
    {"content/incubator_content_table.json", "items/incubators.json", Text, Of<game::ContentIncubatorData>()},
    {"content/faction_content_table.json", "factions.json", Text, Of<game::ContentFactionData>()},
    {"content/faction_pack_content_table.json", "shop/faction_packs.json", Text, Of<game::ContentFactionPackData>()},
    {"content/generator_content_table.json", "map/generators.json", Text, Of<game::ContentGeneratorData>()},
    {"content/pau_conversion_content_table.json", "shop/first_purchases.json", Text,
     Of<game::ContentPAUConversionData>()},
    {"content/raid_ticket_content_table.json", "shop/raid_tickets.json", Text, Of<game::ContentRaidTicketData>()},
    {"content/tb_leagues_content_table.json", "arena/leagues.json", Text, Of<game::ContentLeagueData>()},
    {"content/TrophyRoad.bde.encrypted", "arena/trophy_road.json", Binary, Of<game::ContentTrophyRoadData>()},
    {"content/tb_pvp_players_table.json", "arena/opponents.json", Text, Of<game::ContentFakePlayerPvPData>()},
    {"content/tb_pvp_players_profile_table.json", "arena/opponent_names.json", Text,
     Of<game::ContentFakePlayerProfileData>()},
    {"content/tb_profanity_table.json", "words/banned.json", Text, Of<game::ContentProfanityData>()},
    {"content/tb_profanity_whitelist_table.json", "words/allowed.json", Text,
     Of<game::ContentWhitelistProfanityData>()},
    {"content/tb_pvp_top_players_profile_table.json", "arena/top_players.json", Text,
     Of<game::ContentLeaderboardPlayerData>()},
    {"content/continents_country_code_table.json", "arena/continents.json", Text, Of<game::ContentContinentsData>()},
    {"content/Booster.bde.encrypted", "items/boosters.json", Binary, Of<game::ContentBoosterData>()},
    {"content/tb_tokens_table.json", "items/tokens.json", Text, Of<game::ContentTokensData>()},
    {"content/SeasonalEvent.bde.encrypted", "events/seasons.json", Binary, Of<game::ContentSeasonalEventData>()},
    {"content/FullScreenPopup.bde.encrypted", "events/popups.json", Binary, Of<game::ContentFullScreenPopupData>()},
    {"content/ScheduledPushNotification.bde.encrypted", "events/notifications.json", Binary,
     Of<game::ContentScheduledPushNotificationData>()},
    {"content/ChallengeEvent.bde.encrypted", "events/challenges.json", Binary, Of<game::ContentChallengeEventData>()},
    {"content/SeasonLeaderboard.bde.encrypted", "arena/season_rewards.json", Binary,
     Of<game::ContentSeasonLeaderboardData>()},
    {"content/ShopPacks.bde.encrypted", "shop/packs.json", Binary, Of<game::ContentShopPackData>()},
    {"content/SubCurrency.bde.encrypted", "items/eggs_and_tickets.json", Binary, Of<game::ContentSubCurrencyData>()},
    {"content/AdditionalProfanityData.bde.encrypted", "words/more_banned.json", Binary,
     Of<game::ContentAdditionalProfanityData>()},
    {"content/PromoMonster.bde.encrypted", "shop/banners.json", Binary, Of<game::ContentPromoMonsterData>()},
    {"content/DailySubscription.bde.encrypted", "shop/subscriptions.json", Binary,
     Of<game::ContentDailySubscriptionData>()},
    {"content/BundleContent.bde.encrypted", "shop/bundles.json", Binary, Of<game::ContentBundleData>()},
    {"content/PersonalizedBundle.bde.encrypted", "shop/personal_bundles.json", Binary,
     Of<game::ContentPersonalizedBundleData>()},
    {"content/letters.json", "letters.json", Text, Of<game::ContentLetterData>()},

    {"config/chapters.json", "map/chapters.json", Text, Of<game::ChapterData>()},
    {"config/subchapters.json", "map/subchapters.json", Text, Of<game::SubchapterData>()},
    {"config/player_levels.json", "player/levels.json", Text, Of<game::PlayerLevelsDataTableEntry>()},
    {"config/player_effects.json", "player/effects.json", Text, Of<game::PlayerEffect>(), false},
    {"config/collections/drop_collection_configs.json", "board/boards.json", Text,
     Of<game::DropCollectionConfigTableEntry>()},
    {"config/opponent_collector_config.json", "board/opponents.json", Text, Of<game::OpponentCollectorConfigEntry>()},
    {"config/cohorts.json", "player/cohorts.json", Text, Of<game::CohortRawData>(), false},
    {"config/combat_modifiers.json", "combat/modifiers.json", Text, Of<game::CombatModifiersDataTableEntry>()},
    {"config/challenges/battle_challenges.json", "battle_challenges.json", Text, Of<game::ChallengeTableEntry>()},
    {"config/priority_bundles.json", "bundles_ahead.json", Text, Of<game::PriorityBundleGroup>(), false},
};

using LocalisedImages = engine::OrderedMap<std::string, game::LocalisationImageDataEntry>;

// The fourth member must be spelled out even where it equals the default, because the shape comes
// after it. Credits and tutorials don't use "{}": without credits.json, the game gets
// {"CreditsData":[]}, an object that still has its list, only with nothing in it. The shape of
// texts_in_pictures.json is a map, so the members of that object are entries under freely chosen
// names, not the fixed fields of a configuration.
constexpr ObjectFile kObjects[] = {
    {"config/ClientConfig.bde.encrypted", "config/client.json", Binary, "{}", Of<game::ClientConfig>()},
    {"config/GlobalConfig.bde.encrypted", "config/global.json", Binary, "{}", Of<game::GlobalConfig>()},
    {"config/global_server_config.json", "config/server.json", Text, "{}", Of<game::ServerConfig>()},
    {"config/MonsterUpgradeConfig.bde.encrypted", "config/creature_upgrades.json", Binary, "{}",
     Of<game::MonsterUpgradeConfig>()},
    {"client/LocalisationImage.bde.encrypted", "texts_in_pictures.json", Binary, "{}", Of<LocalisedImages>()},
    {"client/credits_data.json", "credits.json", Text, R"({"CreditsData":[]})", Of<game::CreditsList>()},
    {"client/tutorial_data.json", "story/tutorials.json", Text, R"({"Tutorials":[]})", Of<game::TutorialsData>()},
};

// Each row has two shapes: the first is for the group itself, the second for its "Content". Quests
// name the list "objectives", so a group of quests is identified by the PIDs of its objectives.
// Calendars leave the name empty with {}, so there the PID of the group counts. Swapping the
// shapes would still compile, as both members have the same type.
constexpr GroupedFile kGroups[] = {
    {"quests/quests.manifest.encrypted", "quests.json", "objectives", Of<game::QuestObjectiveGroupMeta>(),
     Of<game::QuestObjectiveGroup>()},
    {"calendars/calendar.manifest.encrypted",
     "calendars.json",
     {},
     Of<game::LoginCalendarMeta>(),
     Of<game::LoginCalendarEntry>()},
};

// These are paths that the game asks for, not sources. Once one of them gets a source and a row in
// an array above, take it out of this list, or the same path is listed twice with different
// content.
constexpr std::string_view kEmptyLists[] = {
    "config/bundles/android/internal_assetbundle_info.json",
    "roll/mystery_box_tables.json",
    "roll/roll_table_battle_rewards.json",
    "roll/roll_table_dailybonus_monsters.json",
    "roll/roll_table_monster_pools.json",
    "roll/roll_table_quests.json",
};

// These are sources, spelled exactly as in the second column of kTables, where all six have a row.
// Until such a source is written, the game gets an empty table for it: for "shop/sets.json", that
// is an empty "content/set_content_table.json". Take a name out as soon as its file exists, so
// that the file counts as required from then on.
constexpr std::string_view kUnwrittenFiles[] = {"arena/top_players.json",    "bundles_ahead.json",
                                                "shop/gem_packs.json",       "shop/sets.json",
                                                "shop/first_purchases.json", "words/more_banned.json"};

}  // namespace

// The span refers to the constant array itself, so it stays valid as long as the program runs, and
// callers needn't copy it. Rows come in the order in which they are written above. Three of them
// end in false, since their records have no PID: player/effects.json, player/cohorts.json and
// bundles_ahead.json.
std::span<const TableFile> TableFiles() {
    return kTables;
}
// The size of the span comes from the array, so a new row in kObjects needs no change here. The
// same goes for the other functions.
std::span<const ObjectFile> ObjectFiles() {
    return kObjects;
}
// Kept apart from TableFiles(), because one row here leads to several files: the one at its path,
// and one for the "Content" of each group.
std::span<const GroupedFile> GroupedFiles() {
    return kGroups;
}
// Callers get only paths, with neither shape nor coding, since an empty list has no rows to
// convert.
std::span<const std::string_view> EmptyLists() {
    return kEmptyLists;
}
// Compare these with the source of a row, not with its path. A name that matches no source has no
// effect on the rows above.
std::span<const std::string_view> Unwritten() {
    return kUnwrittenFiles;
}

}  // namespace builder
