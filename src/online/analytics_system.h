/*
 * Declares the calls through which game code reports battles, creatures, purchases and progress,
 * most of them static so that callers need no instance. An event's details travel as a list of
 * name and Value pairs. The singleton also listens for soft and hard currency rewards and observes
 * UserData, so it is told of such changes without an explicit call. A separate component, with its
 * own start routine, takes purchases only.
 */
#pragma once
// Records what players do, for the developers; services/analytics.h says where the data goes. If it leaves the device,
// only the live game records anything. ClientConfig::TrackingPriority selects the events and currencies.
//
//   AnalyticsSystem::TrackTutorialStep("CharacterSelect", {{"Gender", "Female"}});

#include <concepts>
#include <string>
#include <utility>
#include <variant>
#include <vector>

#include "content/catalogue/reward_data.h"
#include "content/types/analytics_event_type.h"
#include "content/types/vocabulary.h"
#include "core/base/listeners.h"
#include "core/record/data_object.h"
#include "data/layer/reward_receiver.h"
#include "engine/scene/reference.h"

namespace game {

// Declarations are enough here, because these types appear only as references or template
// arguments. A source file that reads their members has to include the definitions.
class ContentBundleData;
class ContentPAUConversionData;
class UserData;
struct NodeDataTableEntry;

// Each field has a default, so a caller sets only what applies. A field left out can't be told
// from a real zero or false.
struct BattleReport {
    int battlePID = 0;
    BattleTier difficultyTier = BattleTier::Normal;
    bool win = false, firstTime = false;
    int reviveCount = 0;
    int teamRating = 0, blocksSwapped = 0, battleRating = 0;
    bool usedKey = false;
};
struct ArenaBattleReport {
    std::string LeagueName;
    int TeamRating = 0, OpponentRating = 0;
    bool Victory = false;
    int RoundsWon = 0, RoundsLost = 0, BattlesDoneToday = 0, PlayerLevel = 0;
    std::string SeasonLeaderboardName, Region;
};

class AnalyticsSystem final
    : public ListenerHandlerSingleton<AnalyticsSystem, IRewardHandler<RewardSoftCurrency, RewardHardCurrency>>,
      public IDataObserver<UserData> {
public:
    engine::Routine Initialise();
    bool AnalyticsEnabled = false;

    // ---- Events, and their parameters: numbers and texts ----
    class Value {
    public:
        // Takes all integer types. Without it, an int would fit both the double and the bool
        // constructor equally well and not compile. Value(5) holds the integer 5, and a char is
        // stored as its number too.
        template <std::integral T>
        Value(T number) : value_(std::int64_t(number)) {}
        Value(double number) : value_(number) {}
        // A bool is integral as well, but a plain constructor wins over an equally good template,
        // so Value(true) holds the text "True" and not 1.
        Value(bool yes) : value_(std::string(yes ? "True" : "False")) {}
        Value(std::string text) : value_(std::move(text)) {}
        Value(std::string_view text) : value_(std::string(text)) {}
        // Needed for literals: without it, a pointer would rather convert to bool than to a
        // string, and "Female" would be stored as "True". The pointer must not be null.
        Value(const char* text) : value_(std::string(text)) {}
        // The reference points into this Value, so it must not outlive it.
        const std::variant<std::int64_t, double, std::string>& Get() const { return value_; }

    private:
        std::variant<std::int64_t, double, std::string> value_;
    };
    using Parameters = std::vector<std::pair<std::string, Value>>;
    // The parameters are a vector, not a map: they keep the caller's order, and a repeated name is
    // not merged.
    void EventCustomMultipleParameters(AnalyticsEventType eventType, const Parameters& parameters) const;
    void EventCustomSingleParameter(AnalyticsEventType eventType, const std::string& parameterName, Value value) const;
    static bool IsEventTrackingAllowed(AnalyticsEventType eventType);
    static bool IsCurrencyTrackingAllowed(const std::string& objectType);  // the name of a ZXObjectType

    // ---- Battles ----
    static void TrackBattle(const BattleReport& report);
    static void TrackArenaBattle(const ArenaBattleReport& report);
    static void TrackBattleRaided(int battlePID, BattleTier difficulty, bool usedKey);

    // ---- Creatures ----
    static void TrackGacha(unsigned pid, int rerolls);
    static void TrackUpgrade(unsigned monsterTID, MonsterGrade grade);
    static void TrackRuneEquip(unsigned monsterTID, unsigned rune, bool equipped);
    static void TrackDonation(DonationOption option, int runesDestroyed, int monstersDonated);
    static void TrackHatchingSkip(int hcCost, int minutesRemaining, const std::string& eggRarity);

    // ---- Items and purchases ----
    static void TrackItemChanged(const RewardData& reward);  // received or spent
    static void TrackItemReceived(const RewardData& reward);
    static void TrackItemSpent(const RewardData& reward);
    static void TrackItemExpired(const RewardData& reward);
    static void TrackBooster(unsigned pid);
    // Tracks a purchase in the device's store.
    static void TrackPremiumPurchase(const std::string& productID, unsigned pid, const std::string& currency,
                                     int costCents);
    static void TrackPlayerConverted(const ContentPAUConversionData& offer, const ContentBundleData& bundle);
    static void TrackGainCurrency(const std::string& lootType, int quantity, RewardSourceType source,
                                  const std::string& sourceData);
    static void TrackSpendCurrency(const std::string& lootType, int quantity, RewardSourceType source,
                                   const std::string& sourceData);

    // ---- Progress ----
    static void TrackTutorialStep(const std::string& name, const Parameters& parameters = {});
    static void TrackNodeUnlock(const NodeDataTableEntry& node);
    static void TrackRateApp(const std::string& exitPoint);  // how the player has left the rating dialogs
    static void TrackAppLaunched();
    // Unlike the other Track methods, this one needs the instance.
    void TrackPlayerLevelUp();

    // Called for the reward types listed in the base class.
    void OnRewardReceived(const RewardData& reward) override;
    void HandlePropertyChange(const PropertyChangedEventArgs<UserData>& e) override;

    DESCRIBE(AnalyticsSystem)
};

// A second service, which only gets purchases. It can't start before the environment is known (see MayRecord).
class AuxAnalyticsManager final : public engine::Component {
public:
    static void ReportPurchase(const std::string& productID, const std::string& currency, int costCents);

    // The service starts in a routine, so Awake() doesn't wait for it to be ready.
    void Awake() override { Start(StartService()); }

    DESCRIBE(AuxAnalyticsManager, base(engine::Component), optional(Service))

private:
    engine::Routine StartService();

    engine::Ref<engine::Object> Service;
    // Static, so it is shared by all instances and outlasts each of them.
    static inline bool is_started_ = false;
};

}  // namespace game
