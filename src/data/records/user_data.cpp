/*
 * Keeps the parts of the player's record in step as it changes. After loading,
 * OnAfterDeserialize() recounts the medals from the progress arrays and builds the teams from
 * their text; before saving, OnBeforeSerialize() turns the teams back into text. Functions about
 * battles use FindPath() and BitOfBattle() to get from a tier, a path and a battle number to an
 * array and a bit. Effects live in a persistent and a temporary list, and only the persistent one
 * is saved; lookups search both and leave out what has expired.
 */
#include "data/records/user_data.h"

#include "content/config/global_config.h"
#include "content/global.h"
#include "core/base/dispatcher.h"
#include "data/messages/battles.h"
#include "online/clock/timer_manager.h"
#include "online/orvane_accounts.h"

namespace game {
namespace {

// The medals of one path and difficulty, and the name that observers get when they change.
struct Path {
    TierProgressArray UserData::* progress;
    const char* name;
};
// Both tables are indexed by the value of BattleTier, so their rows must stay in the order of that
// enum.
constexpr Path kStory[] = {{&UserData::BattleProgressT1, "BattleProgressT1"},
                           {&UserData::BattleProgressT2, "BattleProgressT2"},
                           {&UserData::BattleProgressT3, "BattleProgressT3"}};
constexpr Path kSidePaths[] = {{&UserData::SidePathProgressT1, "SidePathProgressT1"},
                               {&UserData::SidePathProgressT2, "SidePathProgressT2"},
                               {&UserData::SidePathProgressT3, "SidePathProgressT3"}};

const Path* FindPath(BattleTier tier, bool is_main_path) {
    // The cast makes a negative tier a huge number, so this one comparison rejects values on both
    // sides of the range. Callers use the null result as their test for a valid tier.
    if (size_t(tier) >= std::size(kStory)) return nullptr;
    return &(is_main_path ? kStory : kSidePaths)[size_t(tier)];
}

int BitOfBattle(int battle, bool is_main_path) {
    const int first = Global::GConfig->StartingSidePathID;
    // If side paths start at 1000, battle 1007 gives bit 7, and 7 stays 7 because it is below 1000
    // and so is a bit already.
    return is_main_path || battle < first ? battle : battle - first;
}

}  // namespace

bool UserData::IsMaxPlayerLevel() const {
    return lvl >= Global::GConfig->MaxPlayerLevel;
}

// Also updates the index of the current team, and notifies observers of `medals` when a count of medals has changed.
void UserData::NotifyPropertyChanged(std::string_view propertyName) {
    // The index is set before the base class tells observers, so they find UserTeamData already on
    // the new team.
    if (propertyName == "active_team") UserTeamData.CurrentTeamIndex = active_team;
    BaseDataObject::NotifyPropertyChanged(propertyName);
    // Calls the base class directly, since `medals` is computed from the three counts and has no
    // Property that could announce it.
    if (propertyName.ends_with("Medals")) BaseDataObject::NotifyPropertyChanged("medals");
}

// If there are no teams, keep the text: it belongs to teams that are still to be loaded.
void UserData::OnBeforeSerialize() {
    if (!UserTeamData.Teams.empty()) SerializeTeams(false);
}

void UserData::OnAfterDeserialize() {
    // The three medal counts aren't saved, so they have to be rebuilt from the progress arrays
    // after each load.
    InferMedalCounts();
    DeserializeTeams();
}

// ---- Progress on the map ----

BattleTier UserData::CurrentBattleTier() const {
    const auto tier = BattleTier(*CurrentBattleTierID);
    return FindPath(tier, true) ? tier : BattleTier::Normal;
}

void UserData::SetCurrentBattleTier(BattleTier tier) {
    // A tier without a row in the tables is ignored, and the old one stays.
    if (FindPath(tier, true)) CurrentBattleTierID = int(tier);
}

void UserData::SetBattleProgressBit(int bitToSet, BattleTier difficultyTier, bool isMainPath, MedalQuality medal) {
    // Must be read before the new medal is stored. This and LastBattleBitSet are updated even if
    // the medal turns out to be no improvement.
    LastBattlePreviousMedal = GetBattleMedalEarned(bitToSet, difficultyTier, isMainPath);
    LastBattleBitSet = BitOfBattle(bitToSet, isMainPath);
    const Path* path = FindPath(difficultyTier, isMainPath);
    // Relies on MedalQuality being ordered from worst to best. If a battle with a silver medal is
    // won again with bronze, nothing is stored and observers of the path aren't told.
    if (path && LastBattlePreviousMedal < medal) {
        (this->*path->progress).SetBattleMedal(LastBattleBitSet, medal);
        NotifyPropertyChanged(path->name);
    }
    InferMedalCounts();
}

bool UserData::GetBattleProgressBit(int bitToGet, BattleTier difficultyTier, bool isMainPath) const {
    const Path* path = FindPath(difficultyTier, isMainPath);
    return path && (this->*path->progress).IsBattleComplete(BitOfBattle(bitToGet, isMainPath));
}

MedalQuality UserData::GetBattleMedalEarned(int battleID, BattleTier difficultyTier, bool isMainPath) const {
    const Path* path = FindPath(difficultyTier, isMainPath);
    if (!path) return MedalQuality::Incomplete;
    return (this->*path->progress).GetHighestMedalQuality(BitOfBattle(battleID, isMainPath));
}

void UserData::InferMedalCounts() {
    int bronze = 0, silver = 0, gold = 0;
    // The list holds pointers to the first rows, as arrays in braces decay, so the length in the
    // inner loop has to come from kStory. The counters are passed by reference and collect the sum
    // over six arrays.
    for (const auto& paths : {kStory, kSidePaths})
        for (size_t tier = 0; tier < std::size(kStory); ++tier)
            (this->*paths[tier].progress).GetMedalCount(bronze, silver, gold);
    BronzeMedals = bronze;
    SilverMedals = silver;
    GoldMedals = gold;
}

// ---- Done, seen and owned ----

void UserData::SetTutorialComplete(int id) {
    tutorialProgress->SetBit(id);
    // The bit changes inside the property's value, without an assignment to the property, so
    // observers are told by an explicit call.
    tutorialProgress.Notify();
}

void UserData::SetTutorialIncomplete(int id) {
    tutorialProgress->ClearBit(id);
    tutorialProgress.Notify();
}

void UserData::SetChallengeComplete(int id) {
    challengeProgress->SetBit(id);
    challengeProgress.Notify();
}

void UserData::SetMonsterSeen(int pid) {
    encyclopediaSeen->SetBit(pid);
    encyclopediaSeen.Notify();
}

void UserData::SetMonsterOwned(int pid, bool plus) {
    encyclopediaSeen->SetBit(pid);
    encyclopediaOwned->SetBit(pid);
    if (plus) encyclopediaOwnedPlus->SetBit(pid);
    encyclopediaOwned.Notify();
}

// ---- Teams ----

void UserData::SerializeTeams(bool notify) {
    // The silent form is for saving and loading, where the text only catches up with UserTeamData.
    // The other form also sends the new text out as a message.
    if (!notify) return teams.SetSilently(UserTeamData.ToText());
    teams = UserTeamData.ToText();
    Dispatcher::Send(MTeamUpdate::CMsg{.UserID = OrvaneAccounts::UserID(), .Teams = teams});
}

void UserData::DeserializeTeams() {
    // Loading may not have gone through NotifyPropertyChanged(), so the index is copied here as
    // well.
    UserTeamData.CurrentTeamIndex = active_team;
    UserTeamData.AddTeams(*teams);
    if (UserTeamData.MakeThree({0, -1, -1})) SerializeTeams(false);  // a new player has the first creature only
}

void UserData::FromTeamString(const std::string& data) {
    // Clear first, or the teams from before would remain beside the new ones.
    UserTeamData.Teams.clear();
    UserTeamData.AddTeams(data);
    teams.SetSilently(data);
}

// ---- Effects ----

namespace {

using Effect = std::shared_ptr<PlayerEffectData>;

// With an old value of 1.5, ReplaceIfGreater accepts 2 but not 1.5, while ReplaceIfGreaterOrEqual
// accepts both. Rules without a case here replace whatever the values are; Stack doesn't get this
// far, as AddEffect() handles it.
bool MayReplace(PlayerEffect::EffectMultipleResolution rule, float value, float old) {
    using enum PlayerEffect::EffectMultipleResolution;
    switch (rule) {
        case ReplaceIfGreater:
            return value > old;
        case ReplaceIfGreaterOrEqual:
            return value >= old;
        case ReplaceIfLesser:
            return value < old;
        case ReplaceIfLesserOrEqual:
            return value <= old;
        default:
            return true;
    }
}

// Returns a test for effects of a type or scope. An effect that the table doesn't know never matches.
template <class Key>
auto EffectWith(Key PlayerEffect::* member, Key key) {
    // Captures by value, because the test outlives this call and its parameters.
    return [=](const Effect& effect) {
        const PlayerEffect* definition = effect->PlayerEffect();
        return definition && definition->*member == key;
    };
}

}  // namespace

void UserData::AddEffect(const PlayerEffect& effect) {
    // Only the list for the new effect's persistence is searched, so a persistent and a temporary
    // effect of one type can exist side by side.
    Effects& effects = GetEffectList(effect.Persistence);
    const auto old = std::ranges::find_if(effects, EffectWith(&PlayerEffect::Type, effect.Type));
    if (old != effects.end() && effect.Resolution != PlayerEffect::EffectMultipleResolution::Stack) {
        if (!MayReplace(effect.Resolution, effect.Value, (*old)->Value)) return;
        effects.erase(old);
    }
    effects.push_back(std::make_shared<PlayerEffectData>(effect));
}

UserData::Effects& UserData::GetEffectList(PlayerEffect::EffectPersistence p) {
    // Whatever isn't Persistent goes to the temporary list, which is lost when the record is saved
    // and loaded.
    return p == PlayerEffect::EffectPersistence::Persistent ? persistent_effects_ : temporary_effects_;
}

template <class Match>
static UserData::Effects ActiveEffects(std::initializer_list<const UserData::Effects*> lists, Match matches) {
    // The time is read once, so that all effects are judged at the same moment.
    const double now = TimerManager::GetTime();
    UserData::Effects found;
    for (const UserData::Effects* effects : lists)
        for (const Effect& effect : *effects)
            if (matches(effect) && (effect->ExpiryTime == 0 || effect->ExpiryTime > now)) found.push_back(effect);
    return found;
}

UserData::Effects UserData::GetEffectsByType(PlayerEffect::EffectType type) const {
    return ActiveEffects({&persistent_effects_, &temporary_effects_}, EffectWith(&PlayerEffect::Type, type));
}

UserData::Effects UserData::GetEffectsByScope(PlayerEffect::EffectScope scope) const {
    return ActiveEffects({&persistent_effects_, &temporary_effects_}, EffectWith(&PlayerEffect::Scope, scope));
}

Effect UserData::GetEffectByType(PlayerEffect::EffectType type) const {
    const Effects effects = GetEffectsByType(type);
    // Persistent effects are listed first, so one of those wins over a temporary effect of the
    // same type.
    return effects.empty() ? nullptr : effects.front();
}

Effect UserData::GetEffectByScope(PlayerEffect::EffectScope scope) const {
    const Effects effects = GetEffectsByScope(scope);
    return effects.empty() ? nullptr : effects.front();
}

void UserData::RemoveEffectsByType(PlayerEffect::EffectType type) {
    // Unlike the lookups, this doesn't look at the expiry time, so expired effects go too.
    for (Effects* effects : {&persistent_effects_, &temporary_effects_})
        std::erase_if(*effects, EffectWith(&PlayerEffect::Type, type));
}

void UserData::RemoveEffectsByScope(PlayerEffect::EffectScope scope) {
    for (Effects* effects : {&persistent_effects_, &temporary_effects_})
        std::erase_if(*effects, EffectWith(&PlayerEffect::Scope, scope));
}

// ---- Factions ----

static PlayerFactionData* FindSeason(const UserData& user, const std::string& season) {
    const auto found =
        std::ranges::find_if(user.FactionPointsBySeason, [&](const auto& points) { return points->Season == season; });
    return found == user.FactionPointsBySeason.end() ? nullptr : found->get();
}

int UserData::GetReputationContributedToSeason(const std::string& seasonID) const {
    const PlayerFactionData* season = FindSeason(*this, seasonID);
    return season ? *season->PointsAdded : 0;
}

bool UserData::HasClaimedRewardsForSeason(const std::string& seasonID) const {
    const PlayerFactionData* season = FindSeason(*this, seasonID);
    return season && season->RewardsClaimed;
}

void UserData::MarkRewardsClaimedForSeason(const std::string& seasonID) {
    // Without a record for the season this does nothing; it doesn't create one.
    if (PlayerFactionData* season = FindSeason(*this, seasonID)) season->RewardsClaimed = true;
}

}  // namespace game
