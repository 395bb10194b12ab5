#pragma once
// Answers requests about the player: signing in, the records that the client loads at login, and the player's choices
// and settings. Each topic has its own file.

#include "core/messages/session.h"
#include "data/messages/battles.h"
#include "data/messages/first_run.h"
#include "data/messages/player.h"
#include "data/messages/records.h"
#include "data/messages/shop.h"
#include "data/storage/cached_user_data.h"
#include "server/core/request_handler.h"

namespace game {

class DevServerUsers final
    : public ServerClass<DevServerUsers, MUserLogin, MUserMigrateUserId, MUserReconnection, MUserFeedback, MUserData,
                         MUserQuests, MUserDrafts, MUserCurrency, MUserBoosterData, MUserDailySubscriptionData,
                         MUserChallengeEventData, MUserIncubators, MUserGenerators, MUserPAUConversion, MGetFactionData,
                         MUserAchievements, MUserMonsterCollection, MUserCohorts, MUserPvPData, MUserSelection,
                         MMonsterSelection, MFactionSelection, MPAUUpdate, MPAUSeen, MPAUSetUnsetSeenTime, MTeamUpdate,
                         MUserBattleTier, MWriteGenericUserData, MUserPlaysToday, MUserWelcomeBack,
                         MUserPushNotificationReward, MUserPushNotificationStashReward> {
public:
    // Returns the records of a user for PlayerRecords, or null if the user hasn't logged in.
    std::shared_ptr<CachedUserData> FindCache(const std::string& userID) const;
    void ClearCacheForUser(const std::string& userID);           // the next load fetches the records again
    engine::Signal Turn{engine::Signal::Mode::Automatic, true};  // lets one transaction at a time use the records

    DESCRIBE(DevServerUsers)

private:
    // ---- Signing in, and feedback: login.cpp ----
    Reply<MUserLogin> Serve(MUserLogin::CMsg request, PlayerRecords player) override;
    Reply<MUserMigrateUserId> Serve(MUserMigrateUserId::CMsg request, PlayerRecords player) override;
    Reply<MUserReconnection> Serve(MUserReconnection::CMsg request, PlayerRecords player) override;
    Reply<MUserFeedback> Serve(MUserFeedback::CMsg request, PlayerRecords player) override;

    // ---- The player's main record: player_record.cpp ----
    Reply<MUserData> Serve(MUserData::CMsg request, PlayerRecords player) override;
    Reply<MUserPlaysToday> Serve(MUserPlaysToday::CMsg request, PlayerRecords player) override;
    static engine::Async<void> StartAfresh(PlayerRecords player);
    static engine::Async<void> GiveFounderRewards(PlayerRecords player);

    // ---- Quests and drafts: quests_and_drafts.cpp ----
    Reply<MUserQuests> Serve(MUserQuests::CMsg request, PlayerRecords player) override;
    Reply<MUserDrafts> Serve(MUserDrafts::CMsg request, PlayerRecords player) override;

    // ---- The player's other records: record_fetches.cpp ----
    Reply<MUserCurrency> Serve(MUserCurrency::CMsg request, PlayerRecords player) override;
    Reply<MUserBoosterData> Serve(MUserBoosterData::CMsg request, PlayerRecords player) override;
    Reply<MUserDailySubscriptionData> Serve(MUserDailySubscriptionData::CMsg request, PlayerRecords player) override;
    Reply<MUserChallengeEventData> Serve(MUserChallengeEventData::CMsg request, PlayerRecords player) override;
    Reply<MUserIncubators> Serve(MUserIncubators::CMsg request, PlayerRecords player) override;
    Reply<MUserGenerators> Serve(MUserGenerators::CMsg request, PlayerRecords player) override;
    Reply<MUserPAUConversion> Serve(MUserPAUConversion::CMsg request, PlayerRecords player) override;
    Reply<MUserAchievements> Serve(MUserAchievements::CMsg request, PlayerRecords player) override;
    Reply<MUserMonsterCollection> Serve(MUserMonsterCollection::CMsg request, PlayerRecords player) override;
    Reply<MGetFactionData> Serve(MGetFactionData::CMsg request, PlayerRecords player) override;

    // ---- Groups for experiments, and the arena: cohorts.cpp, arena_profile.cpp ----
    Reply<MUserCohorts> Serve(MUserCohorts::CMsg request, PlayerRecords player) override;
    Reply<MUserPvPData> Serve(MUserPvPData::CMsg request, PlayerRecords player) override;

    // ---- The choices of a new player: first_choices.cpp ----
    Reply<MUserSelection> Serve(MUserSelection::CMsg request, PlayerRecords player) override;
    Reply<MMonsterSelection> Serve(MMonsterSelection::CMsg request, PlayerRecords player) override;
    Reply<MFactionSelection> Serve(MFactionSelection::CMsg request, PlayerRecords player) override;

    // ---- Offers that depend on what the player does: conversion_offers.cpp ----
    Reply<MPAUUpdate> Serve(MPAUUpdate::CMsg request, PlayerRecords player) override;
    Reply<MPAUSeen> Serve(MPAUSeen::CMsg request, PlayerRecords player) override;
    Reply<MPAUSetUnsetSeenTime> Serve(MPAUSetUnsetSeenTime::CMsg request, PlayerRecords player) override;

    // ---- The player's settings, and gifts: profile.cpp ----
    Reply<MTeamUpdate> Serve(MTeamUpdate::CMsg request, PlayerRecords player) override;
    Reply<MUserBattleTier> Serve(MUserBattleTier::CMsg request, PlayerRecords player) override;
    Reply<MWriteGenericUserData> Serve(MWriteGenericUserData::CMsg request, PlayerRecords player) override;
    Reply<MUserWelcomeBack> Serve(MUserWelcomeBack::CMsg request, PlayerRecords player) override;
    Reply<MUserPushNotificationReward> Serve(MUserPushNotificationReward::CMsg request, PlayerRecords player) override;
    Reply<MUserPushNotificationStashReward> Serve(MUserPushNotificationStashReward::CMsg request,
                                                  PlayerRecords player) override;

    engine::OrderedMap<std::string, std::shared_ptr<CachedUserData>> UserCache;  // by the user's id
};

}  // namespace game
