/*
 * Declares one singleton that answers the developers' requests, with an overload of Serve for each
 * kind of message. CheatHandler receives a request, finds the player's records, calls the matching
 * overload, stores the changes and then sends the reply. An overload therefore only edits the
 * loaded records and returns; if it throws, the changes are rolled back and no reply goes out. The
 * overloads are grouped by the source file that implements them.
 */
#pragma once
// Requests from developers. Most of them change the player's records.
//
//   Dispatcher::Send(MCheatPlayerLevel::CMsg{.UserID = OrvaneAccounts::UserID(), .Levels = 5});
//
// The client sees most changes only after a reload, which the developers' console triggers: see devtools/console/.

#include "server/cheats/cheat_handler.h"

namespace game {

// Turns a list of message types into one CheatHandler base for each, so that a single object T can
// serve them all. Registration goes through CheatHandler::Register, which skips a message that the
// server doesn't handle.
template <class T, class... M>
using CheatClass = ListenerHandlerSingleton<T, CheatHandler<M>...>;

// To add a cheat, put its message in this list and declare a Serve for it below. Both are needed:
// Serve is pure virtual in CheatHandler, so a message without an overload leaves the class
// abstract, and an overload without its message has nothing to override. The player is the one
// named by the request's UserID, or the current user if that is empty or the message has no such
// field.
class DevServerCheats final
    : public CheatClass<DevServerCheats, MCheatRune, MCheatCurrency, MCheatAddManaStone, MCheatMedals, MCheatEggs,
                        MCheatIncubator, MCheatPlayerLevel, MCheatUserAlmostLevelUp, MCheatPendingRewards, MCheatCohort,
                        MCheatFinishDailySubscription, MCheatAllMonsters, MCheatGetMonsters, MCheatMaterialMonsters,
                        MCheatMonstersMaxLevel, MCheatMonstersMaxRarity, MCheatPlus, MCheatNextCavern,
                        MCheatNextChapter, MCheatAllCaverns, MCheatUnlockNode, MCheatSkipBattle, MCheatPvP,
                        MCheatPvPTrophies, MCheatAddSeasonTrophies, MCheatAddFakeSeasonPlayers, MCheatResetQuest,
                        MCheatQuestAlmostComplete, MCheatChallengeAlmostComplete, MCheatResetSeasonalEvents,
                        MCheatResetChallengeEvents, MCheatResetLoginCalendars, MCheatResetUser, MCheatCacheCurrentSave,
                        MCheatGetCachedSaveList, MCheatLoadCachedSave, MCheatDeleteCachedSave, MPvPFindRegion> {
public:
    DESCRIBE(DevServerCheats)

private:
    // things.cpp
    CheatReply<MCheatRune> Serve(MCheatRune::CMsg request, PlayerRecords player) override;
    CheatReply<MCheatCurrency> Serve(MCheatCurrency::CMsg request, PlayerRecords player) override;
    CheatReply<MCheatAddManaStone> Serve(MCheatAddManaStone::CMsg request, PlayerRecords player) override;
    CheatReply<MCheatMedals> Serve(MCheatMedals::CMsg request, PlayerRecords player) override;
    CheatReply<MCheatEggs> Serve(MCheatEggs::CMsg request, PlayerRecords player) override;
    CheatReply<MCheatIncubator> Serve(MCheatIncubator::CMsg request, PlayerRecords player) override;
    // Levels are given as a number in the request, as in the example at the top.
    CheatReply<MCheatPlayerLevel> Serve(MCheatPlayerLevel::CMsg request, PlayerRecords player) override;
    CheatReply<MCheatUserAlmostLevelUp> Serve(MCheatUserAlmostLevelUp::CMsg request, PlayerRecords player) override;
    CheatReply<MCheatPendingRewards> Serve(MCheatPendingRewards::CMsg request, PlayerRecords player) override;
    CheatReply<MCheatCohort> Serve(MCheatCohort::CMsg request, PlayerRecords player) override;
    CheatReply<MCheatFinishDailySubscription> Serve(MCheatFinishDailySubscription::CMsg request,
                                                    PlayerRecords player) override;

    // monsters.cpp
    CheatReply<MCheatAllMonsters> Serve(MCheatAllMonsters::CMsg request, PlayerRecords player) override;
    CheatReply<MCheatGetMonsters> Serve(MCheatGetMonsters::CMsg request, PlayerRecords player) override;
    CheatReply<MCheatMaterialMonsters> Serve(MCheatMaterialMonsters::CMsg request, PlayerRecords player) override;
    CheatReply<MCheatMonstersMaxLevel> Serve(MCheatMonstersMaxLevel::CMsg request, PlayerRecords player) override;
    CheatReply<MCheatMonstersMaxRarity> Serve(MCheatMonstersMaxRarity::CMsg request, PlayerRecords player) override;
    CheatReply<MCheatPlus> Serve(MCheatPlus::CMsg request, PlayerRecords player) override;

    // progress.cpp
    CheatReply<MCheatNextCavern> Serve(MCheatNextCavern::CMsg request, PlayerRecords player) override;
    CheatReply<MCheatNextChapter> Serve(MCheatNextChapter::CMsg request, PlayerRecords player) override;
    CheatReply<MCheatAllCaverns> Serve(MCheatAllCaverns::CMsg request, PlayerRecords player) override;
    CheatReply<MCheatUnlockNode> Serve(MCheatUnlockNode::CMsg request, PlayerRecords player) override;
    CheatReply<MCheatSkipBattle> Serve(MCheatSkipBattle::CMsg request, PlayerRecords player) override;

    // trophies.cpp
    CheatReply<MCheatPvP> Serve(MCheatPvP::CMsg request, PlayerRecords player) override;
    CheatReply<MCheatPvPTrophies> Serve(MCheatPvPTrophies::CMsg request, PlayerRecords player) override;
    CheatReply<MCheatAddSeasonTrophies> Serve(MCheatAddSeasonTrophies::CMsg request, PlayerRecords player) override;
    CheatReply<MCheatAddFakeSeasonPlayers> Serve(MCheatAddFakeSeasonPlayers::CMsg request,
                                                 PlayerRecords player) override;

    // fresh_starts.cpp
    CheatReply<MCheatResetQuest> Serve(MCheatResetQuest::CMsg request, PlayerRecords player) override;
    // Leaves each suitable quest one step short of its goal. The changed quests go to the client
    // in a message of their own, ahead of the reply.
    CheatReply<MCheatQuestAlmostComplete> Serve(MCheatQuestAlmostComplete::CMsg request, PlayerRecords player) override;
    // The request chooses between one step short and fully complete. It affects only tasks of the
    // event that the player is taking part in.
    CheatReply<MCheatChallengeAlmostComplete> Serve(MCheatChallengeAlmostComplete::CMsg request,
                                                    PlayerRecords player) override;
    // Clears the season in the player's record and in the client's copy, so this change doesn't
    // have to wait for a reload.
    CheatReply<MCheatResetSeasonalEvents> Serve(MCheatResetSeasonalEvents::CMsg request, PlayerRecords player) override;
    // Clears both sides in the same way, including the player's current challenge event and its
    // quests.
    CheatReply<MCheatResetChallengeEvents> Serve(MCheatResetChallengeEvents::CMsg request,
                                                 PlayerRecords player) override;
    // Replaces the calendars in the server's record only. The client's copy is left alone.
    CheatReply<MCheatResetLoginCalendars> Serve(MCheatResetLoginCalendars::CMsg request, PlayerRecords player) override;
    // Only marks the first tutorial as incomplete. The records themselves are replaced at the next
    // start, not by this call.
    CheatReply<MCheatResetUser> Serve(MCheatResetUser::CMsg request, PlayerRecords player) override;

    // saves.cpp: named copies of all records, stored in the cloud
    static engine::Async<void> AsyncSendCacheCurrentSave(std::string userID, std::string saveID,
                                                         std::function<void(bool)> cacheSaveCallback);
    // The list of saves arrives as a single string. Like the other three helpers, this takes its
    // arguments by value: a coroutine can outlive the call that started it, and references to the
    // caller's strings could then dangle.
    static engine::Async<void> AsyncSendGetCachedSaveList(std::string userID,
                                                          std::function<void(std::string)> saveListCallback);
    // A save is identified by the user and the save's id together. The result goes to the
    // callback, since the task itself returns nothing.
    static engine::Async<void> AsyncSendLoadCachedSave(std::string userID, std::string saveID,
                                                       std::function<void(bool)> loadSaveCallback);
    static engine::Async<void> AsyncSendDeleteCachedSave(std::string userID, std::string saveID,
                                                         std::function<void(bool)> saveDeleteCallback);
    CheatReply<MCheatCacheCurrentSave> Serve(MCheatCacheCurrentSave::CMsg request, PlayerRecords player) override;
    CheatReply<MCheatGetCachedSaveList> Serve(MCheatGetCachedSaveList::CMsg request, PlayerRecords player) override;
    CheatReply<MCheatLoadCachedSave> Serve(MCheatLoadCachedSave::CMsg request, PlayerRecords player) override;
    CheatReply<MCheatDeleteCachedSave> Serve(MCheatDeleteCachedSave::CMsg request, PlayerRecords player) override;
    // This isn't a change to the records, but it is served here too, so a failure is logged and
    // shown to the developer instead of ending the game.
    CheatReply<MPvPFindRegion> Serve(MPvPFindRegion::CMsg request, PlayerRecords player) override;
};

}  // namespace game
