#pragma once
// The main record of a player: level, progress on the map, medals, teams, and the creatures seen or owned.

#include "content/types/rollable_data.h"
#include "content/types/vocabulary.h"
#include "data/records/bit_sets.h"
#include "data/records/generic_values.h"
#include "data/records/monster_token_progression.h"
#include "data/records/player_effect_data.h"
#include "data/records/player_progress.h"
#include "data/records/team_data.h"

namespace game {

enum class Gender { Invalid = -1, Male, Female };
DESCRIBE_ENUM(Gender, Invalid, Male, Female)

struct DraftCompleteData {
    unsigned PID = 0;
    double Time = 0;  // server time
    DESCRIBE(DraftCompleteData, fields(PID, Time))
};

class UserData final : public BaseDataObject<UserData>, public ISerializedTeam, public IRollableConditionalData {
public:
    // ---- The player ----

    Property<int> uid{this, "uid"};
    Property<game::Gender> gender{this, "gender"};
    Property<unsigned> faction{this, "faction"};         // 0: none
    Property<int> starter_pid{this, "starter_pid", -1};  // the first creature that the player chose; -1: none yet
    Property<int> monster_count{this, "monster_count"};
    Property<int> egg_count{this, "egg_count"};
    Property<double> SaveCreationTime{this, "SaveCreationTime"};  // milliseconds since 1970
    // When the player began to play on each of the last two days of play; server time.
    Property<std::vector<double>> LaunchTimes{this, "LaunchTimes"};
    Property<int> save{this, "save"}, p_save{this, "p_save"};  // version of this save, now and before the last upgrade
    Property<bool, int> is_pu{this, "is_pu"}, founder{this, "founder"};  // has ever paid; played an early version
    RecordList<PlayerCohortData> CohortData;
    GenericValues GenericDataValues;

    // ---- Level ----

    Property<int> lvl{this, "lvl"};
    Property<int> xp{this, "xp"}, rxp{this, "rxp"};  // since the last level-up; needed for the next
    bool IsMaxPlayerLevel() const;

    // ---- Progress on the map ----

    Property<int> CurrentChapterIndex{this, "CurrentChapterIndex"};
    Property<int> CurrentSubchapterIndex{this, "CurrentSubchapterIndex"};
    Property<int> ccb{this, "ccb"};  // the furthest battle of the story that the player has reached

    Property<int> CurrentBattleTierID{this, "CurrentBattleTier"};  // as stored; use the next two functions
    BattleTier CurrentBattleTier() const;                          // Normal if the stored value isn't valid
    void SetCurrentBattleTier(BattleTier tier);

    // The medals by difficulty: those of the story, then those of side paths.
    TierProgressArray BattleProgressT1, BattleProgressT2, BattleProgressT3;
    TierProgressArray SidePathProgressT1, SidePathProgressT2, SidePathProgressT3;

    // A battle on a side path can be given by its PID, or by its bit: the PID minus GlobalConfig::StartingSidePathID. A
    // medal never gets worse.
    void SetBattleProgressBit(int bitToSet, BattleTier difficultyTier, bool isMainPath, MedalQuality medal);
    bool GetBattleProgressBit(int bitToGet, BattleTier difficultyTier, bool isMainPath) const;  // won, medal or not
    MedalQuality GetBattleMedalEarned(int battleID, BattleTier difficultyTier, bool isMainPath) const;
    int LastBattleBitSet = 0;                                         // the battle of the last SetBattleProgressBit()
    MedalQuality LastBattlePreviousMedal = MedalQuality::Incomplete;  // the medal that this battle had before

    Property<int> BronzeMedals{this, "BronzeMedals"}, SilverMedals{this, "SilverMedals"},
        GoldMedals{this, "GoldMedals"};
    int medals() const { return BronzeMedals + 2 * SilverMedals + 3 * GoldMedals; }
    void InferMedalCounts();

    Property<MonsterTokenProgression> MonsterTokensProgression{this, "MonsterTokensProgression"};

    // ---- Done, seen and owned ----

    Property<BitArrayWrapper> tutorialProgress{this, "tutorialProgress"};
    Property<BitArrayWrapper> challengeProgress{this, "challengeProgress"};
    Property<BitArrayWrapper> encyclopediaSeen{this, "encyclopediaSeen"};  // by PID of the creature, like the next two
    Property<BitArrayWrapper> encyclopediaOwned{this, "encyclopediaOwned"};
    Property<BitArrayWrapper> encyclopediaOwnedPlus{this, "encyclopediaOwnedPlus"};

    void SetTutorialComplete(int id);
    void SetTutorialIncomplete(int id);
    bool IsTutorialComplete(int id) const { return tutorialProgress->GetBit(id); }
    void SetChallengeComplete(int id);
    bool IsChallengeComplete(int id) const { return challengeProgress->GetBit(id); }
    void SetMonsterSeen(int pid);
    void SetMonsterOwned(int pid, bool plus);  // also marks it as seen

    // ---- Teams ----

    TeamData UserTeamData;
    Property<int> active_team{this, "active_team"};  // also sets the index in UserTeamData
    // The teams as text. To load other teams, call FromTeamString().
    Property<std::string> teams{this, "teams"};
    void SerializeTeams(bool notify) override;
    void DeserializeTeams() override;
    void FromTeamString(const std::string& data);

    Property<std::vector<unsigned>> EquippedConsumables{this, "EquippedConsumables"};

    // ---- Effects ----

    using Effects = RecordList<PlayerEffectData>;
    // If there is an effect with the same type and persistence, Resolution says whether the new one replaces it, is
    // added, or is dropped.
    void AddEffect(const PlayerEffect& effect);
    Effects& GetEffectList(PlayerEffect::EffectPersistence p);
    // These return only effects that haven't expired.
    Effects GetEffectsByType(PlayerEffect::EffectType type) const;
    Effects GetEffectsByScope(PlayerEffect::EffectScope scope) const;
    std::shared_ptr<PlayerEffectData> GetEffectByType(PlayerEffect::EffectType type) const;  // the first; null: none
    std::shared_ptr<PlayerEffectData> GetEffectByScope(PlayerEffect::EffectScope scope) const;
    void RemoveEffectsByType(PlayerEffect::EffectType type);
    void RemoveEffectsByScope(PlayerEffect::EffectScope scope);

    // ---- Factions, events, drafts ----

    Property<int> FactionTotalAdded{this, "FactionTotalAdded"};
    RecordList<PlayerFactionData> FactionPointsBySeason;
    int GetReputationContributedToSeason(const std::string& seasonID) const;
    bool HasClaimedRewardsForSeason(const std::string& seasonID) const;
    void MarkRewardsClaimedForSeason(const std::string& seasonID);

    Property<std::shared_ptr<PlayerCalendarData>> CalendarData{this, "CalendarData",
                                                               std::make_shared<PlayerCalendarData>()};
    Property<std::shared_ptr<PlayerSeasonalEventData>> SeasonalEventData{this, "SeasonalEventData",
                                                                         std::make_shared<PlayerSeasonalEventData>()};
    Property<std::vector<unsigned>> CompletedDrafts{this, "CompletedDrafts"};
    Property<std::vector<DraftCompleteData>> DraftCompleteTimes{this, "DraftCompleteTimes"};

    // Ids of messages and gifts from the developers that this player has received. The first list also has the letters
    // that characters of the game have written.
    std::vector<std::string> ClaimedDevMessages, ClaimedDevPendingRewards;

    void NotifyPropertyChanged(std::string_view propertyName) override;

    DESCRIBE(UserData, before_write(OnBeforeSerialize), after_read(OnAfterDeserialize), stored(uid, "_uid"),
             stored(monster_count, "_monster_count"), stored(egg_count, "_egg_count"),
             stored(starter_pid, "_starter_pid"), stored(gender, "_gender"), stored(faction, "_faction"),
             stored(teams, "_teams"), stored(active_team, "_active_team"),
             stored(SaveCreationTime, "_saveCreationTime"), stored(LaunchTimes, "_launchTimes"), stored(xp, "_xp"),
             stored(rxp, "_rxp"), stored(lvl, "_lvl"), stored(old_keys_, "_keys"), stored(old_key_limit_, "_key_l"),
             stored(old_key_time_, "_lsrt"), stored(CurrentChapterIndex, "_cci"),
             stored(CurrentSubchapterIndex, "_csci"), stored(ccb, "_csb"), stored(save, "_save"),
             stored(p_save, "_p_save"), stored(CurrentBattleTierID, "_battle_tier"),
             stored(BattleProgressT1.TierProgress, "_battleProgressT1Data"),
             stored(BattleProgressT1.TierQuality, "_medalQualityT1Data"),
             stored(BattleProgressT1.TierStarless, "_starlessT1Data"),
             stored(BattleProgressT2.TierProgress, "_battleProgressT2Data"),
             stored(BattleProgressT2.TierQuality, "_medalQualityT2Data"),
             stored(BattleProgressT2.TierStarless, "_starlessT2Data"),
             stored(BattleProgressT3.TierProgress, "_battleProgressT3Data"),
             stored(BattleProgressT3.TierQuality, "_medalQualityT3Data"),
             stored(BattleProgressT3.TierStarless, "_starlessT3Data"),
             stored(SidePathProgressT1.TierProgress, "_sidePathProgressT1Data"),
             stored(SidePathProgressT1.TierQuality, "_sidePathmedalT1Data"),
             stored(SidePathProgressT1.TierStarless, "_sideStarlessT1Data"),
             stored(SidePathProgressT2.TierProgress, "_sidePathProgressT2Data"),
             stored(SidePathProgressT2.TierQuality, "_sidePathmedalT2Data"),
             stored(SidePathProgressT2.TierStarless, "_sideStarlessT2Data"),
             stored(SidePathProgressT3.TierProgress, "_sidePathProgressT3Data"),
             stored(SidePathProgressT3.TierQuality, "_sidePathmedalT3Data"),
             stored(SidePathProgressT3.TierStarless, "_sideStarlessT3Data"),
             stored(tutorialProgress, "_tutorialProgressData"), stored(challengeProgress, "_challengeProgressData"),
             stored(encyclopediaSeen, "_encyclopediaSeenData"), stored(encyclopediaOwned, "_encyclopediaOwnedData"),
             stored(encyclopediaOwnedPlus, "_encyclopediaOwnedPlusData"), stored(is_pu, "_is_pu"),
             stored(founder, "_founder"), stored(persistent_effects_, "_persistentEffects"),
             stored(ClaimedDevMessages, "_claimedDevMessages"),
             stored(ClaimedDevPendingRewards, "_claimedDevPendingRewards"), stored(FactionTotalAdded, "_fta"),
             stored(FactionPointsBySeason, "_fpbs"), stored(CohortData, "_cohort_data"),
             stored(CompletedDrafts, "_CompletedDrafts"), stored(DraftCompleteTimes, "_DraftCompleteTimes"),
             stored(CalendarData, "_calendar_data"), stored(SeasonalEventData, "_seasonal_event_data"),
             stored(EquippedConsumables, "_equippedConsumables"),
             stored(MonsterTokensProgression, "_monsterTokensProgression"),
             stored(GenericDataValues, "_genericDataValues"))

private:
    void OnBeforeSerialize();
    void OnAfterDeserialize();

    Effects persistent_effects_, temporary_effects_;
    // Keys have moved to UserKeyData. These values only matter in older saves.
    [[maybe_unused]] int old_keys_ = 0, old_key_limit_ = 5;
    [[maybe_unused]] std::int64_t old_key_time_ = 0;
};

}  // namespace game
