#include "catalogue.h"

namespace builder {
namespace {

constexpr auto Text = Coding::Text;
constexpr auto Binary = Coding::Binary;

// The catalogue of things ("content/...") first: no two of its records have the same number.
constexpr TableFile kTables[] = {
    {"content/character_content_table.json", "characters.json"},
    {"content/GachaContent.bde.encrypted", "shop/hatcheries.json", Binary},
    {"content/monster_content_table.json", "creatures.json"},
    {"content/HardCurrencyPack.bde.encrypted", "shop/gem_packs.json", Binary},
    {"content/freemium_content_table.json", "shop/coin_packs.json"},
    {"content/achievement_content_table.json", "player/achievements.json"},
    {"content/Draft.bde.encrypted", "drafts/drafts.json", Binary},
    {"content/DraftChallenge.bde.encrypted", "drafts/challenges.json", Binary},
    {"content/consumable_content_table.json", "items/consumables.json"},
    {"content/set_content_table.json", "shop/sets.json"},
    {"content/rune_content_table.json", "items/runes.json"},
    {"content/manastone_content_table.json", "items/mana_stones.json"},
    {"content/incubator_content_table.json", "items/incubators.json"},
    {"content/faction_content_table.json", "factions.json"},
    {"content/faction_pack_content_table.json", "shop/faction_packs.json"},
    {"content/generator_content_table.json", "map/generators.json"},
    {"content/pau_conversion_content_table.json", "shop/first_purchases.json"},
    {"content/raid_ticket_content_table.json", "shop/raid_tickets.json"},
    {"content/tb_leagues_content_table.json", "arena/leagues.json"},
    {"content/TrophyRoad.bde.encrypted", "arena/trophy_road.json", Binary},
    {"content/tb_pvp_players_table.json", "arena/opponents.json"},
    {"content/tb_pvp_players_profile_table.json", "arena/opponent_names.json"},
    {"content/tb_profanity_table.json", "words/banned.json"},
    {"content/tb_profanity_whitelist_table.json", "words/allowed.json"},
    {"content/tb_pvp_top_players_profile_table.json", "arena/top_players.json"},
    {"content/continents_country_code_table.json", "arena/continents.json"},
    {"content/Booster.bde.encrypted", "items/boosters.json", Binary},
    {"content/tb_tokens_table.json", "items/tokens.json"},
    {"content/SeasonalEvent.bde.encrypted", "events/seasons.json", Binary},
    {"content/FullScreenPopup.bde.encrypted", "events/popups.json", Binary},
    {"content/ScheduledPushNotification.bde.encrypted", "events/notifications.json", Binary},
    {"content/ChallengeEvent.bde.encrypted", "events/challenges.json", Binary},
    {"content/SeasonLeaderboard.bde.encrypted", "arena/season_rewards.json", Binary},
    {"content/ShopPacks.bde.encrypted", "shop/packs.json", Binary},
    {"content/SubCurrency.bde.encrypted", "items/eggs_and_tickets.json", Binary},
    {"content/AdditionalProfanityData.bde.encrypted", "words/more_banned.json", Binary},
    {"content/PromoMonster.bde.encrypted", "shop/banners.json", Binary},
    {"content/DailySubscription.bde.encrypted", "shop/subscriptions.json", Binary},
    {"content/BundleContent.bde.encrypted", "shop/bundles.json", Binary},
    {"content/PersonalizedBundle.bde.encrypted", "shop/personal_bundles.json", Binary},

    {"config/chapters.json", "map/chapters.json"},
    {"config/subchapters.json", "map/subchapters.json"},
    {"config/player_levels.json", "player/levels.json"},
    {"config/player_effects.json", "player/effects.json", Text, AsWritten(), false},
    {"config/collections/drop_collection_configs.json", "board/boards.json"},
    {"config/opponent_collector_config.json", "board/opponents.json"},
    {"config/combat_modifiers.json", "combat/modifiers.json"},
};

constexpr ObjectFile kObjects[] = {
    {"config/ClientConfig.bde.encrypted", "config/client.json", Binary},
    {"config/GlobalConfig.bde.encrypted", "config/global.json", Binary},
    {"config/global_server_config.json", "config/server.json"},
    {"config/MonsterUpgradeConfig.bde.encrypted", "config/creature_upgrades.json", Binary},
    {"client/LocalisationImage.bde.encrypted", "texts_in_pictures.json", Binary},
    {"client/credits_data.json", "credits.json", Text, R"({"CreditsData":[]})"},
    {"client/dialogue.json", "story/dialogue.json", Text, R"({"Dialogues":[]})"},
    {"client/tutorial_data.json", "story/tutorials.json", Text, R"({"Tutorials":[]})"},
    {"client/audio_table.json", "sound/events.json", Text, R"({"Table":[]})"},
    {"client/channel_table.json", "sound/channels.json", Text, R"({"Table":[]})"},
    {"config/combat_effects.json", "combat/effects.json", Text, R"({"Effects":[]})"},
    {"config/combat_effects_special.json", "combat/specials.json", Text, R"({"Effects":[]})"},
    {"config/combat_effects_leader.json", "combat/leaders.json", Text, R"({"Effects":[]})"},
    {"config/combat_effects_consumable.json", "combat/consumables.json", Text, R"({"Effects":[]})"},
    {"config/combat_effects_rune.json", "combat/runes.json", Text, R"({"Effects":[]})"},
    {"quests/quests.manifest.encrypted", "quests.json", Binary},
    {"calendars/calendar.manifest.encrypted", "calendars.json", Binary},
};

constexpr std::string_view kEmptyLists[] = {
    "config/bundles/android/assetbundle_info.json",
    "config/bundles/android/internal_assetbundle_info.json",
    "config/priority_bundles.json",
    "config/cohorts.json",
    "config/challenges/battle_challenges.manifest",
    "config/fixed_drop_spawn_tables/fixed_drop_spawn_tables.manifest",
    "roll/friendlings/roll_table_friendlings.manifest",
    "roll/mystery_box_tables.json",
    "roll/roll_table_battle_rewards.json",
    "roll/roll_table_dailybonus_monsters.json",
    "roll/roll_table_founder_rewards.json",
    "roll/roll_table_monster_pools.json",
    "roll/roll_table_quests.json",
    "roll/roll_table_season_rewards.json",
    "roll/roll_table_sets.json",
    "roll/roll_table_team_building_rewards.json",
};

}  // namespace

std::span<const TableFile> TableFiles() {
    return kTables;
}
std::span<const ObjectFile> ObjectFiles() {
    return kObjects;
}
std::span<const std::string_view> EmptyLists() {
    return kEmptyLists;
}

}  // namespace builder
