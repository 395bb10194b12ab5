/*
 * Keeps the list of lit badges and passes changes on to the buttons registered for each type.
 * Checks run at the start, by timer, on entering a screen and after a stash is claimed; they end
 * in Notify() or Clear(), which update ActiveNotifyTypes and then the buttons. Leaving a screen
 * hides the buttons' badges but keeps the list, from which the next screen shows them again. A
 * banner waits in a single slot until ShowQueued() takes it.
 */
#include "notify/ig_notification_system.h"

#include <algorithm>

#include "data/layer/data_layer.h"
#include "data/layer/stash.h"
#include "data/records/dev_broadcasts.h"
#include "data/records/pending_rewards_data.h"
#include "data/records/user_data.h"
#include "data/records/user_message.h"
#include "data/rules/lookup.h"
#include "engine/base/contains.h"
#include "engine/platform/preferences.h"
#include "monsters/collection/monster_collection_system.h"
#include "monsters/crafting/crafting_system.h"
#include "monsters/progression/incubator_system.h"
#include "navigation/busy.h"
#include "navigation/state_manager.h"
#include "notify/ig_notification_badge.h"
#include "notify/message_system.h"
#include "rewards/gacha/gacha_system.h"
#include "shop/shop_user_interface.h"
#include "ui/popups/information_pop_up.h"

namespace game {

SYSTEM(IGNotificationSystem)

// ---- Reasons for badges ----

void IGNotificationSystem::Initialise() {
    // Each routine waits for its own data, so this can run before any has arrived.
    Start(RegisterAchievementAndQuestListener());
    Start(RegisterDailyBonusListener());
    Start(RegisterStashedRewardListener());
    Start(RegisterMessageListener());
    Start(RegisterIncubationListener());
    constexpr double kBadgeCheckInterval = 60;  // seconds
    // The 0 makes the timer repeat. It ticks on every screen, and CheckTimedBadges() itself
    // ignores those without a navigation bar.
    TimerManager::AddTimer(kBadgeCheckInterval, 0, this, &IGNotificationSystem::CheckTimedBadges);
    StashClaimed.Add(this, &IGNotificationSystem::CheckPossessions);
}

engine::Routine IGNotificationSystem::RegisterMessageListener() {
    co_await engine::Until(&MessageSystem::HasPostArrived);
    const DataLayer& data = *DataLayer::Instance();
    // Looks once, after the post has arrived. A player's message counts only while unread, but a
    // developers' message counts as long as it exists.
    const bool has_unread = std::ranges::any_of(data.Messages, [](const auto& entry) { return !entry.second->Read; });
    if (has_unread || data.DevMessages.Count() > 0) Notify(IGNType::NewMessage);
}

engine::Routine IGNotificationSystem::RegisterStashedRewardListener() {
    co_await engine::Until([] {
        return !DataLayer::IsNull() && DataLayer::Instance()->DataLoadFinished<PendingRewardsData>() &&
               DataLayer::Instance()->DataLoadFinished<DevPendingRewardsData>();
    });
    constexpr double kStashCheckInterval = 5;  // seconds
    // Drops an earlier timer, so that starting the routine again doesn't leave two running.
    ClearTimer();
    StashRewardsTimeHandler =
        TimerManager::AddTimer(kStashCheckInterval, 0, this, &IGNotificationSystem::CheckStashRewards);
}

void IGNotificationSystem::CheckStashRewards() {
    // On other screens the timer keeps running, and the check is simply made again 5 seconds
    // later.
    if (!StateManager::IsState<State::Map>() && !StateManager::IsState<State::Hub>()) return;
    const DataLayer& data = *DataLayer::Instance();
    const bool waits = std::ranges::any_of(data.PendingRewards, [](const auto& entry) {
        return entry.second->IsExpired() && !entry.second->IsToBeRemoved();
    });
    if (!waits && data.DevPendingRewards.Count() == 0) return;
    Notify(IGNType::StashedReward);
    // The badge is in the list now, so polling stops until RegisterStashedRewardListener() is
    // started again.
    ClearTimer();
}

void IGNotificationSystem::CheckLevelDifficulty() {
    const auto user = UtilityMethods::User();
    // A difficulty is new while the level is reached and its preference is still 0. The preference
    // is only read here, so the badge is lit again on each visit until something sets it. If both
    // difficulties are new, only the extreme one is announced.
    const auto is_new = [&](int level, const char* seen) {
        return user && user->lvl >= level && engine::Preferences::GetInt(seen) == 0;
    };
    if (is_new(FeatureController::ExtremeModeUnlockLevel, "ExtremeDifficultyUnlocked"))
        Notify(IGNType::ExtremeDifficultyUnlocked);
    else if (is_new(FeatureController::HardModeUnlockLevel, "HardDifficultyUnlocked"))
        Notify(IGNType::HardDifficultyUnlocked);
}

void IGNotificationSystem::CheckFreeGachaAvailable() {
    if (!FeatureController::IsFeatureUnlocked(Feature::Shop)) return;
    // The count is also the number on the badge: 2 free ones light it with a 2, and 0 clears it.
    // While the shop is locked, the badge isn't touched.
    const int free = GachaSystem::Instance()->FreeGachasAvailable();
    SetBadge(IGNType::FreeGachaAvailable, free > 0, free);
}

// Lights the badge while the market is open and has something new, or a free item that the player hasn't taken today.
void IGNotificationSystem::CheckNewShopItems() {
    const ShopUserInterface& shop = *ShopUserInterface::Instance();
    const bool is_open = FeatureController::IsFeatureUnlocked(Feature::Shop);
    SetBadge(IGNType::NewShopItem, is_open && (shop.HasNewItem() || shop.HasPresent()));
}

void IGNotificationSystem::CheckIncubateableEggs() {
    // Only lights the badge; OnExitNavBarState() clears it.
    if (IncubatorSystem::HasEggForFreeIncubator()) Notify(IGNType::CanIncubateEgg);
}

void IGNotificationSystem::CheckCraftingAvailable() {
    if (!FeatureController::IsFeatureUnlocked(Feature::Crafting)) return;
    SetBadge(IGNType::CraftRuneAvailable, CraftingSystem::Instance()->HasEnoughRuneToCraft());
}

// The stash timer may still be running here, as it otherwise stops only after finding a reward.
void IGNotificationSystem::OnSingletonDestroy() {
    ListenerHandlerSingleton::OnSingletonDestroy();
    ClearTimer();
}

// ---- Lighting and clearing badges ----

void SetBadge(IGNType badge, bool lit, int number) {
    IGNotificationSystem& badges = *IGNotificationSystem::Instance();
    // Passes no header, so a banner that is waiting stays queued. The all-zero colour gives the
    // default red.
    if (lit)
        badges.Notify(badge, {}, {}, {0, 0, 0, 0}, number);
    else
        badges.Clear(badge);
}

// The pointer leads into ActiveNotifyTypes, so the next Notify() or Clear() can invalidate it. Use
// it at once.
const IGNData* IGNotificationSystem::GetData(IGNType type) const {
    const auto found = std::ranges::find(ActiveNotifyTypes, type, &IGNData::Type);
    return found == ActiveNotifyTypes.end() ? nullptr : &*found;
}

void IGNotificationSystem::Notify(IGNType type, const std::string& bannerHeader, const std::string& bannerMessage,
                                  engine::Color bgColor, int number) {
    // Raised on every call, even if the badge is lit already, and before the list changes: a
    // handler that calls GetData() still sees the old entry.
    NotificationActivated.Raise(type);
    const IGNData data{type, number, bgColor};
    // There is one entry for each type, and the latest number and colour win.
    const auto found = std::ranges::find(ActiveNotifyTypes, type, &IGNData::Type);
    if (found == ActiveNotifyTypes.end())
        ActiveNotifyTypes.push_back(data);
    else
        *found = data;
    // There is room for one banner. A newer one replaces it, while a call without a header leaves
    // it alone.
    if (!bannerHeader.empty()) QueuedBannerInfo = Banner{bannerHeader, bannerMessage};
    Show(data);
}

void IGNotificationSystem::Clear(IGNType type) {
    NotificationDeactivated.Raise(type);
    // The entry goes first, so that the loop at the end can't show it again. That loop offers all
    // remaining badges to their buttons: if one of priority 5 is cleared, a lit one of priority 2
    // on the same button reappears.
    std::erase_if(ActiveNotifyTypes, [type](const IGNData& data) { return data.Type == type; });
    bool was_seen = false;
    if (const auto* listeners = Listeners.Find(type))
        for (const auto& listener : std::vector(*listeners)) {
            if (!listener) continue;
            was_seen |= listener->IsNotificationObjectActive();
            listener->Hide();
        }
    // The badge may have hidden a less important one on the same button.
    if (was_seen)
        for (const IGNData& data : std::vector(ActiveNotifyTypes)) Show(data);
}

// Each button decides for itself whether it shows the badge. If none is registered, the entry just
// stays in the list, and a button that awakes later picks it up.
void IGNotificationSystem::Show(const IGNData& data) const {
    if (const auto* listeners = Listeners.Find(data.Type))
        for (const auto& listener : std::vector(*listeners))
            if (listener) listener->Show(StateManager::CurrentState(), data.Number, data.BgColor);
}

void IGNotificationSystem::ShowQueued() {
    // Empties the slot before anything else, so a banner appears at most once. During a tutorial
    // it is dropped, not postponed.
    const std::optional<Banner> banner = std::exchange(QueuedBannerInfo, std::nullopt);
    if (banner && !IsTutorialRunning())
        InformationPopUp::ShowInfoPopUp(banner->header, banner->message, InformationType::Positive, false);
}

// ---- Buttons that show badges ----

void IGNotificationSystem::RegisterListener(IGNotificationComponent* component) {
    // Type is the key here and in DeregisterListener(), so it must not change while the button is
    // registered. Registering twice has no effect.
    auto& listeners = Listeners[component->Type];
    if (!engine::Contains(listeners, component, &engine::Ref<IGNotificationComponent>::Get))
        listeners.emplace_back(component);
}

void IGNotificationSystem::DeregisterListener(IGNotificationComponent* component) {
    // Also sweeps out references to buttons that no longer exist.
    if (auto* listeners = Listeners.Find(component->Type))
        std::erase_if(*listeners, [component](const auto& listener) { return !listener || listener == component; });
}

// ---- Screens ----

namespace {

bool HasNavBar(State::Type state) {
    static constexpr State::Type kStates[] = {State::Map(),     State::Hub(),      State::MonsterCollection(),
                                              State::Shop(),    State::WorldMap(), State::Quest(),
                                              State::PvPArena()};
    return engine::Contains(kStates, state);
}

}  // namespace

void IGNotificationSystem::OnEnterState(State::All, State::Type) {
    // Shows what is lit already, before the checks below add to it. Visiting the collection or the
    // incubation screen counts as having seen its badge.
    for (const IGNData& data : std::vector(ActiveNotifyTypes)) Show(data);
    const State::Type state = StateManager::CurrentState();
    if (state == State::MonsterCollection()) Clear(IGNType::NewMonsterAvailable);
    if (state == State::Incubation()) Clear(IGNType::IncubationFinished);
    if (HasNavBar(state)) OnEnterNavBarState();
}

void IGNotificationSystem::OnExitState(State::All, State::Type) {
    // Hides the badges without clearing them, so OnEnterState() can bring them back.
    for (const auto& [type, listeners] : Listeners)
        for (const auto& listener : listeners)
            if (listener) listener->Hide();
    // CurrentState() has to be the screen that is being left. The badges are hidden by now, so
    // Clear() finds none visible and doesn't show others on the way out.
    if (HasNavBar(StateManager::CurrentState())) OnExitNavBarState();
    if (StateManager::IsState<State::Incubation>()) Start(RegisterIncubationListener());
}

void IGNotificationSystem::OnEnterNavBarState() {
    CheckPossessions();
    CheckLevelDifficulty();
    ShowQueued();
}

// Also called when the player has claimed pending rewards, for example in the inbox or in Lost Property.
void IGNotificationSystem::CheckPossessions() {
    // StashClaimed can call this on any screen.
    if (!HasNavBar(StateManager::CurrentState())) return;
    // CheckUpgradeableMonsters() can only light this badge, so it is cleared first to drop an
    // outdated one.
    Clear(IGNType::MonsterUpgradeable);
    CheckUpgradeableMonsters();
    CheckCanLevelUpMonsters();
    CheckIncubateableEggs();
    MonsterCollectionSystem::Instance()->CheckMonsterDexHatchAvailable();
    if (StateManager::IsState<State::Hub>()) CheckCraftingAvailable();
    CheckTimedBadges();
}

// Also called every minute, for players who leave the game open overnight.
void IGNotificationSystem::CheckTimedBadges() {
    const State::Type state = StateManager::CurrentState();
    // Needed although CheckPossessions() tests the same, because the timer calls this directly.
    if (!HasNavBar(state)) return;
    CheckNewShopItems();
    CheckPlayActiveArenaSeason();
    CheckShopSaleItems();
    CheckForDailyBonus();
    if (state == State::Map() || state == State::Hub()) CheckFreeGachaAvailable();
}

void IGNotificationSystem::OnExitNavBarState() {
    // The checks for these four only light them. Clearing them here makes the next screen with a
    // navigation bar decide afresh.
    for (const IGNType type : {IGNType::MonsterUpgradeable, IGNType::CanIncubateEgg, IGNType::PlayArenaSeason,
                               IGNType::PendingPvPSeasonRewards})
        Clear(type);
}

}  // namespace game
