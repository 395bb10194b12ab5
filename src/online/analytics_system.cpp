/*
 * Sends events about play, purchases and progress to the analytics service. Most of them go
 * through Track(), which drops them unless Initialise() has switched recording on, then through
 * EventCustomMultipleParameters(), which asks the client config whether the event is wanted, and
 * end in Send(), which builds the JSON. Currency, tutorial and node events have names that aren't
 * plain enum names, so their methods make the checks themselves and call Send() directly.
 * Initialise() needs the player's data to be loaded, and observes it from then on to report new
 * levels. AuxAnalyticsManager has its own start and its own flag.
 */
#include "online/analytics_system.h"

#include <algorithm>
#include <cstdlib>
#include <nlohmann/json.hpp>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/items.h"
#include "content/catalogue/shop.h"
#include "content/config/client_config.h"
#include "content/global.h"
#include "content/localisation/localisation_manager.h"
#include "content/tables/nodes_data_table.h"
#include "content/types/object_type.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_data.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_key_data.h"
#include "data/records/user_pvp_data.h"
#include "engine/base/text.h"
#include "online/orvane_accounts.h"
#include "online/server_connector.h"
#include "services/analytics.h"

namespace game {

SYSTEM(AnalyticsSystem)
REGISTER(AuxAnalyticsManager)

namespace {

using Event = AnalyticsEventType;
using Parameters = AnalyticsSystem::Parameters;

// The names of RewardSourceType, in the order of its values.
constexpr const char* kSources[] = {"Invalid",
                                    "Shop",
                                    "Collection",
                                    "Gacha",
                                    "CurrencyConversion",
                                    "LevelUp",
                                    "Battle",
                                    "LoginEvent",
                                    "Achievement",
                                    "Fusion",
                                    "Evolution",
                                    "Challenge",
                                    "Revive",
                                    "DailyBonus",
                                    "Quest",
                                    "Set",
                                    "Cheats",
                                    "System",
                                    "MonsterLevelUp",
                                    "MonsterUpgrade",
                                    "MonsterConversion",
                                    "MonsterEquip",
                                    "MonsterIncubate",
                                    "Crafting",
                                    "MonsterEnlist",
                                    "ResourceGenerator",
                                    "FactionSeason",
                                    "Founder",
                                    "TeamBuilding",
                                    "Bundle",
                                    "BattleAd",
                                    "Raid",
                                    "DailyShop",
                                    "Stash",
                                    "Arena",
                                    "CalendarLogin",
                                    "TeamBuildingChallenge",
                                    "TeamBuildingDraft",
                                    "EggShop",
                                    "MonsterSummon",
                                    "DailyQuest",
                                    "WeeklyQuest",
                                    "SeasonalEvent",
                                    "WelcomeBack",
                                    "Booster",
                                    "BoosterBundle",
                                    "ChallengeEvent",
                                    "SeasonalLeaderboard",
                                    "PendingDailySeasonReward",
                                    "DailySeasonRewardOnEndTime",
                                    "SellEgg",
                                    "KeyRegenerate",
                                    "WildMonsterSummon",
                                    "EnablePushNotification",
                                    "DailySubscription",
                                    "RerollPlayer"};
// This only catches a wrong number of names, not a wrong order. A new source needs its name at the
// same position as in the enum, and if it becomes the last value, it has to replace RerollPlayer
// here.
static_assert(std::size(kSources) == size_t(RewardSourceType::RerollPlayer) + 1);

std::string NameOf(RewardSourceType source) {
    // The conversion to size_t turns a negative value into a huge one, so a single comparison
    // covers both ends of the range.
    return size_t(source) < std::size(kSources) ? kSources[size_t(source)] : "";  // an edited record may have any value
}

services::Analytics& Service() {
    return services::Analytics::Instance();
}

// Only the live game may send data about how it is played. In other environments, the data has to stay on the device.
bool MayRecord() {
    // Without a server connector nothing may be recorded, not even by a service that keeps its
    // data on the device.
    return !ServerConnector::IsNull() &&
           (ServerConnector::Env() == OrvaneEnvironment::LIVE || Service().StaysOnDevice());
}

// Returns the system, or null while nothing may be recorded.
const AnalyticsSystem* Recorder() {
    // Initialise() sets AnalyticsEnabled only after MayRecord() has agreed, so callers of this
    // function needn't ask MayRecord() again.
    const AnalyticsSystem* system = AnalyticsSystem::IsNull() ? nullptr : AnalyticsSystem::Instance();
    return system && system->AnalyticsEnabled ? system : nullptr;
}

void Send(const std::string& event, const Parameters& parameters) {
    // An event without parameters is logged with a null value, not with an empty object.
    services::Json all = parameters.empty() ? services::Json() : services::Json::object();
    // std::visit passes on each value in its own type, so numbers and booleans stay what they are
    // in the JSON instead of becoming text. If a name occurs twice, the later value wins.
    for (const auto& [name, value] : parameters)
        std::visit([&, &name = name](const auto& plain) { all[name] = plain; }, value.Get());
    Service().Log(event, std::move(all));
}

// Can be called at any time, even before the system exists. An event that comes too early is
// dropped, not kept for later.
void Track(Event event, const Parameters& parameters) {
    if (const AnalyticsSystem* system = Recorder()) system->EventCustomMultipleParameters(event, parameters);
}

void TrackItem(Event event, const RewardData& reward) {
    const std::string type(ZXObjectType::ToString(reward.RewardType));
    // Items pass two filters: the type's name is looked up among the tracked currencies here, and
    // Track() then checks the event itself. The quantity loses its sign because the event already
    // tells the direction: -3 becomes ItemSpent with a Quantity of 3.
    if (AnalyticsSystem::IsCurrencyTrackingAllowed(type))
        Track(event, {{"PID", reward.ObjectId},
                      {"Type", type},
                      {"Quantity", std::abs(reward.Quantity)},
                      {"Source", NameOf(reward.TrackingSource)},
                      {"SourceData", reward.TrackingSourceData}});
}

// Checks nothing itself: callers must have asked Recorder() and the config first.
void TrackCurrency(const char* event, const std::string& lootType, int quantity, RewardSourceType source,
                   const std::string& sourceData) {
    // Without source data, the name of the source fills in. For Shop and an empty text, ItemName,
    // source and sourceData are all "Shop".
    const std::string from = NameOf(source), detail = sourceData.empty() ? from : sourceData;
    Send(event, {{"CurrencyName", lootType},
                 {"Value", std::abs(quantity)},
                 {"ItemName", detail},
                 {"source", from},
                 {"sourceData", detail}});
}

int ManaStones(const UserCurrencyData& purse, const std::string& element) {
    // The purse counts stones by their PID, so the table is searched for the first stone of this
    // element. An element without a stone gives 0.
    for (const auto& [pid, stone] : ContentLayer::GetTableContents<ContentManaStoneData>())
        if (stone->Type == element) return purse.GetCurrency(ZXObjectType::ManaStone, pid);
    return 0;
}

}  // namespace

// ---- Start ----

engine::Routine AnalyticsSystem::Initialise() {
    // If recording isn't allowed, this leaves before the user's id is passed on and before
    // anything is observed. AnalyticsEnabled isn't set, so later events are dropped without an
    // error.
    if (!MayRecord()) co_return;
    const UserData& user = *DataLayer::Instance()->UserGameData;
    const std::string id = OrvaneAccounts::UserID();
    Service().SetUser(id);
    Service().SetUserProperty("Level", engine::ToText(int(user.lvl)));
    Service().SetUserProperty("AccountId", id);
    // The return inside the loop ends the search at the first group with this name. If the config
    // names no cohort, or the player isn't in it, the property isn't set at all.
    const auto set_cohort = [&](const std::string& cohort, const char* property) {
        for (const auto& group : user.CohortData)
            if (!cohort.empty() && *group->CohortName == cohort)
                return Service().SetUserProperty(property, group->CohortValue);
    };
    set_cohort(Global::CConfig->TrackedCohort1, "Cohort1");
    set_cohort(Global::CConfig->TrackedCohort2, "Cohort2");
    DataLayer::Instance()->RegisterDataTypeObserver<UserData>(this);
    // Must come before TrackAppLaunched(), which asks Recorder() and would otherwise send nothing.
    AnalyticsEnabled = true;
    TrackAppLaunched();
}

bool AnalyticsSystem::IsEventTrackingAllowed(Event eventType) {
    // An event that the config doesn't list counts as switched off, so a new event type also needs
    // an entry there before it is sent.
    const bool* allowed = Global::CConfig->TrackingPriority.ActiveEvents.Find(eventType);
    return allowed && *allowed;
}

bool AnalyticsSystem::IsCurrencyTrackingAllowed(const std::string& objectType) {
    // The default is the opposite of the one for events: a type that the config doesn't list is
    // tracked, and only an explicit false stops it.
    const bool* allowed = Global::CConfig->TrackingPriority.TrackedCurrencies.Find(objectType);
    return !allowed || *allowed;
}

void AnalyticsSystem::EventCustomMultipleParameters(Event eventType, const Parameters& parameters) const {
    // The enum value's name is the event's name in the recorded data, so renaming a value starts a
    // new event there. AnalyticsEnabled is checked here again because this method can also be
    // called without Track().
    if (AnalyticsEnabled && IsEventTrackingAllowed(eventType))
        Send(std::string(engine::EnumName(eventType)), parameters);
}

void AnalyticsSystem::EventCustomSingleParameter(Event eventType, const std::string& parameterName, Value value) const {
    constexpr size_t kLongestName = 40, kLongestText = 100;
    // Only texts are shortened; numbers and booleans pass unchanged. substr() makes a new string
    // before the assignment replaces the one that `text` points to. These limits hold for this
    // method alone: EventCustomMultipleParameters() shortens nothing.
    if (const auto* text = std::get_if<std::string>(&value.Get())) value = text->substr(0, kLongestText);
    EventCustomMultipleParameters(eventType, {{parameterName.substr(0, kLongestName), std::move(value)}});
}

// ---- Battles ----

void AnalyticsSystem::TrackBattle(const BattleReport& report) {
    // The tier is sent as a number here, while TrackBattleRaided() sends its name, and the
    // battle's id is called BattleID here but BattlePID there. Anything that compares the two
    // events has to allow for that.
    Track(Event::BattleFinish, {{"BattleID", report.battlePID},
                                {"DifficultyTier", int(report.difficultyTier)},
                                {"RevivesUsed", report.reviveCount},
                                {"Won", report.win},
                                {"PreviouslyWon", !report.firstTime},
                                {"TeamRating", report.teamRating},
                                {"BattleRating", report.battleRating},
                                {"UsedKey", report.usedKey}});
}

void AnalyticsSystem::TrackArenaBattle(const ArenaBattleReport& report) {
    // RoundsWon is a text with both results: two rounds won and one lost give "2 - 1".
    Track(Event::ArenaBattleFinish,
          {{"LeagueName", report.LeagueName},
           {"TeamRating", report.TeamRating},
           {"OpponentRating", report.OpponentRating},
           {"Victory", report.Victory},
           {"RoundsWon", engine::ToText(report.RoundsWon) + " - " + engine::ToText(report.RoundsLost)},
           {"BattlesDoneToday", report.BattlesDoneToday},
           {"PlayerLevel", report.PlayerLevel},
           {"SeasonLeaderboardName", report.SeasonLeaderboardName},
           {"Region", report.Region}});
}

void AnalyticsSystem::TrackBattleRaided(int battlePID, BattleTier difficulty, bool usedKey) {
    Track(Event::BattleRaided, {{"BattlePID", engine::ToText(battlePID)},
                                {"BattleDifficulty", engine::EnumName(difficulty)},
                                {"UsedKey", usedKey}});
}

// ---- Creatures ----

void AnalyticsSystem::TrackGacha(unsigned pid, int rerolls) {
    Track(Event::GachaRoll, {{"PID", pid}, {"RerollCount", rerolls}});
}

void AnalyticsSystem::TrackUpgrade(unsigned monsterTID, MonsterGrade grade) {
    Track(Event::MonsterUpgrade, {{"MonsterPID", monsterTID}, {"NewGrade", engine::EnumName(grade)}});
}

void AnalyticsSystem::TrackRuneEquip(unsigned monsterTID, unsigned rune, bool equipped) {
    Track(Event::RuneEquip, {{"RuneID", rune}, {"MonsterPID", monsterTID}, {"Equipped", equipped}});
}

// The cost comes before the minutes. Both are plain ints, so the compiler doesn't notice if a
// caller swaps them.
void AnalyticsSystem::TrackHatchingSkip(int hcCost, int minutesRemaining, const std::string& eggRarity) {
    Track(Event::HatcherySkip, {{"MinutesRemaining", minutesRemaining}, {"HCCost", hcCost}, {"EggRarity", eggRarity}});
}

void AnalyticsSystem::TrackDonation(DonationOption option, int runesDestroyed, int monstersDonated) {
    Track(Event::MonsterDonate, {{"DonateOption", engine::EnumName(option)},
                                 {"RunesDestroyed", runesDestroyed},
                                 {"MonstersDonated", monstersDonated}});
}

// ---- Items and purchases ----

void AnalyticsSystem::TrackItemChanged(const RewardData& reward) {
    // The sign picks the event: 5 is reported as received, -2 as spent. 0 goes to
    // TrackItemSpent(), which ignores it, so a change of nothing leaves no event.
    reward.Quantity < 1 ? TrackItemSpent(reward) : TrackItemReceived(reward);
}
void AnalyticsSystem::TrackItemReceived(const RewardData& reward) {
    if (reward.Quantity >= 0) TrackItem(Event::ItemReceived, reward);
}
void AnalyticsSystem::TrackItemSpent(const RewardData& reward) {
    if (reward.Quantity < 0) TrackItem(Event::ItemSpent, reward);
}
void AnalyticsSystem::TrackItemExpired(const RewardData& reward) {
    // The quantity must be negative, as for spending; a positive one is ignored.
    // TrackItemChanged() can't tell expiry from spending, so code that removes expired items has
    // to call this method directly.
    if (reward.Quantity < 0) TrackItem(Event::ItemExpired, reward);
}

void AnalyticsSystem::TrackBooster(unsigned pid) {
    Track(Event::Booster, {{"BoosterPID", pid}});
}

void AnalyticsSystem::TrackPremiumPurchase(const std::string& productID, unsigned pid, const std::string& currency,
                                           int costCents) {
    Track(Event::PremiumPurchase, {{"ProductID", productID},
                                   {"ContentPID", engine::ToText(pid)},
                                   {"CurrencyCode", currency},
                                   {"CostCents", engine::ToText(costCents)}});
    // This stands outside Track(), so neither AnalyticsEnabled nor the config's entry for
    // PremiumPurchase affects it. Whether the purchase is reported depends on is_started_ alone.
    AuxAnalyticsManager::ReportPurchase(productID, currency, costCents);
}

void AnalyticsSystem::TrackPlayerConverted(const ContentPAUConversionData& offer, const ContentBundleData& bundle) {
    Track(Event::PlayerConverted, {{"BundlePID", engine::ToText(bundle.PID)},
                                   {"ConversionPID", engine::ToText(offer.PID)},
                                   {"ConversionCondition", engine::EnumName(offer._Condition)},
                                   {"ConversionThreshold", engine::ToText(offer.Threshold)},
                                   {"ConversionNPAU", offer.NPAU}});
}

void AnalyticsSystem::TrackGainCurrency(const std::string& lootType, int quantity, RewardSourceType source,
                                        const std::string& sourceData) {
    // Currency events have a switch of their own in the config. The lists of active events and
    // tracked currencies play no part here. Recorder() is asked first, so the config isn't read
    // while recording is off.
    if (Recorder() && Global::CConfig->TrackingPriority.TrackCurrencyRecieved)
        TrackCurrency("EarnCurrency", lootType, quantity, source, sourceData);
}
void AnalyticsSystem::TrackSpendCurrency(const std::string& lootType, int quantity, RewardSourceType source,
                                         const std::string& sourceData) {
    if (Recorder() && Global::CConfig->TrackingPriority.TrackCurrencySpent)
        TrackCurrency("SpendCurrency", lootType, quantity, source, sourceData);
}

void AnalyticsSystem::OnRewardReceived(const RewardData& reward) {
    // Every type other than SoftCurrency is reported as hard currency, so only rewards of these
    // two types belong here. 50 soft currency becomes EarnCurrency with RewardSoftCurrency and 50;
    // -50 becomes SpendCurrency, also with 50, because TrackCurrency() drops the sign. The choice
    // below works only while both methods are static and take the same parameters.
    const char* kind = reward.RewardType == ZXObjectType::SoftCurrency ? "RewardSoftCurrency" : "RewardHardCurrency";
    (reward.Quantity > 0 ? TrackGainCurrency : TrackSpendCurrency)(kind, reward.Quantity, reward.TrackingSource,
                                                                   reward.TrackingSourceData);
}

// ---- Progress ----

void AnalyticsSystem::TrackTutorialStep(const std::string& name, const Parameters& parameters) {
    // Track() would send the bare enum name, but here each step is an event of its own: a step
    // called "Intro" is sent as "Tutorial_Intro". One config entry, Tutorial, switches all steps
    // on or off.
    if (Recorder() && IsEventTrackingAllowed(Event::Tutorial)) Send("Tutorial_" + name, parameters);
}

void AnalyticsSystem::TrackNodeUnlock(const NodeDataTableEntry& node) {
    // The node is part of the event's name, not a parameter: node 12 gives "NodeUnlock_12".
    if (Recorder() && IsEventTrackingAllowed(Event::NodeUnlock)) Send("NodeUnlock_" + engine::ToText(node.PID), {});
}

void AnalyticsSystem::TrackRateApp(const std::string& exitPoint) {
    Track(Event::RateApp, {{"ExitPoint", exitPoint}});
}

void AnalyticsSystem::TrackAppLaunched() {
    // Leaves before the player's records are read, since they are needed only if the event can be
    // sent.
    if (!Recorder()) return;
    const DataLayer& data = *DataLayer::Instance();
    const UserCurrencyData& purse = *data.UserCurrencyData;
    // The purse and the user's data must be loaded by now. The key data may still be absent, which
    // counts as 0 keys; absent PvP data gives an empty name further down.
    Parameters launch = {{"HardCurrency", int(purse.HardCurrency)},
                         {"SoftCurrency", int(purse.SoftCurrency)},
                         {"MonsterCount", int(data.UserGameData->monster_count)},
                         {"Keys", data.UserKeyData ? int(data.UserKeyData->keys) : 0}};
    for (const char* element : {"Fire", "Water", "Earth", "Light", "Dark"})
        launch.emplace_back(std::string("ManaStone_") + element, ManaStones(purse, element));
    // The wild stone has the type "All" in the content, so its parameter's name can't be built
    // from the type as in the loop above.
    launch.emplace_back("ManaStone_Wild", ManaStones(purse, "All"));
    launch.emplace_back("Language", engine::EnumName(LocalisationManager::Instance()->CurrentLanguage));
    launch.emplace_back("PvPName", data.PvPData ? std::string(data.PvPData->Name) : "");
    Track(Event::OnLaunch, launch);
}

void AnalyticsSystem::HandlePropertyChange(const PropertyChangedEventArgs<UserData>& e) {
    // The observer is registered for the type UserData, not for one object, so the address is
    // compared to ignore any other record. The text must match the field's name: if `lvl` is
    // renamed, level-ups are no longer reported and the compiler says nothing.
    if (e.Property == "lvl" && &e.Data == DataLayer::Instance()->UserGameData.get() && AnalyticsEnabled)
        TrackPlayerLevelUp();
}

void AnalyticsSystem::TrackPlayerLevelUp() {
    const DataLayer& data = *DataLayer::Instance();
    const UserData& user = *data.UserGameData;
    const UserCurrencyData& purse = *data.UserCurrencyData;
    Parameters level = {{"BronzeMedalCount", int(user.BronzeMedals)}, {"SilverMedalCount", int(user.SilverMedals)},
                        {"GoldMedalCount", int(user.GoldMedals)},     {"HardCurrency", int(purse.HardCurrency)},
                        {"SoftCurrency", int(purse.SoftCurrency)},    {"MonsterCount", int(user.monster_count)}};
    // Only the first team is reported, and at most three of its members. The player may have no
    // such team; the loop tests the pointer before it reads the size.
    const UserTeamData* team = user.UserTeamData.GetTeamData(0);
    for (size_t place = 0; team && place < std::min<size_t>(3, team->Members.size()); ++place) {
        const auto monster = data.PlayerMonsters.Find(team->Members[place]);
        // A place whose creature isn't found is left out, but the others keep their numbers: if
        // only places 0 and 2 are filled, the event has Monster0 and Monster2.
        if (!monster) continue;
        const std::string name = "Monster" + engine::ToText(place);
        level.emplace_back(name + "_PID", unsigned(monster->TID));
        level.emplace_back(name + "_Rarity", engine::EnumName(ContentRarity(monster->Rarity)));
        level.emplace_back(name + "_Level", int(monster->Level));
        level.emplace_back(name + "_Grade", engine::EnumName(MonsterGrade(monster->Grade)));
    }
    EventCustomMultipleParameters(Event::PlayerLevelUp, level);
    // Replaces the level that Initialise() has set. This happens even if the config has switched
    // the PlayerLevelUp event off, so the property stays up to date.
    Service().SetUserProperty("Level", engine::ToText(int(user.lvl)));
}

// ---- The second service ----

engine::Routine AuxAnalyticsManager::StartService() {
    // MayRecord() says no while there is no connector, so asking it earlier would end this routine
    // for good with is_started_ still false.
    co_await engine::Until([] { return !ServerConnector::IsNull() && ServerConnector::Instance()->Initialised; });
    if (!MayRecord()) co_return;
    // This is the class's own member, which hides the function Service() above. It may be null,
    // and the routine then still sets is_started_.
    if (Service) Service->SetActive(true);
    co_await engine::NextFrame();
    // Set one frame after the activation, so no purchase is reported in the same frame in which
    // the service is switched on.
    is_started_ = true;
}

void AuxAnalyticsManager::ReportPurchase(const std::string& productID, const std::string& currency, int costCents) {
    // Purchases made before the start has finished are dropped, not kept. The price is sent as a
    // number here, but as text in the PremiumPurchase event.
    if (is_started_) Send("Purchase", {{"ProductID", productID}, {"Currency", currency}, {"Cents", costCents}});
}

}  // namespace game
