#pragma once
// The accounts of this game: the questions to the player about them, and the cloud functions that the game has.
//
// The pop-ups are in assets/templates/start/accounts.json. Without them the game asks nothing.

#include "engine/scene/reference.h"
#include "engine/ui/text.h"
#include "online/orvane_accounts.h"

namespace game {

class UserData;

// Shows the progress of a saved game with which the player can continue.
class SaveGameStats final : public engine::Component {
public:
    void SetData(const UserData& userData);
    void SetLevel(int level);
    void SetMonsters(int count);
    void SetBattle(int battleId);

    DESCRIBE(SaveGameStats, base(engine::Component), fields(Level, Monsters, Battle))

private:
    engine::Ref<engine::Text> Level, Monsters, Battle;
};

class FablecrestOrvaneAccounts final : public OrvaneAccounts {
public:
    static FablecrestOrvaneAccounts* TypedInstance() {
        return IsNull() ? nullptr : dynamic_cast<FablecrestOrvaneAccounts*>(Instance());
    }

    // ---- Questions to the player ----

    // Returns whether this device offers any provider to sign in with. Otherwise the player isn't asked about accounts.
    static bool CanSignIn();
    engine::Async<void> ShowStartupPrompt() override;  // asks whether the player is new
    void HideStartupPrompt() { StartUpPromptWaitHandle.Set(); }

    void ShowStartUpAccountOptions();  // asks with which provider the player has an account
    void HideStartUpAccountOptions();
    engine::Signal AccountOptionsWaitHandle;  // set when the options have closed

    // For the buttons of the pop-ups.
    void HandleGooglePlayGamesClicked(bool isStartup);
    engine::Signal GooglePlayGamesWaitHandle;  // set when the sign-in has ended
    void HandleGameCenterClicked() {}
    void HandleGoogleClicked();
    void HandleFacebookClicked();
    void HandleFacebookDisabledClicked();
    void HandleAppleClicked();

    void AcceptAppleDisclaimer();
    void CancelAppleDisclaimer();
    void ConfirmExisitingSave();
    void CancelExisitingSave();
    void ConfirmExitGame();  // quits; if the player has switched accounts, the next start uses the new one
    void ConfirmBeginAnew() { BeginAnewWaitHandle.Set(); }

    // ---- Cloud functions ----
    // Those with "Dev" in their name are for all environments except the live game.

    CloudFunction GetUserFeedbackFunction() const { return GetFunction("sendUserFeedback"); }
    CloudFunction GetRegionFunction() const { return GetFunction("getRegion"); }
    CloudFunction GetReportProfaneNameFunction() const { return GetFunction("reportProfaneName"); }

    CloudFunction GetCacheUserSaveFunction() const { return GetFunction("cacheUserSave"); }
    CloudFunction GetLoadCachedSaveFunction() const { return GetFunction("loadCachedSave"); }
    CloudFunction GetDeleteCachedSaveFunction() const { return GetFunction("deleteCachedSave"); }
    CloudFunction GetCachedSaveListFunction() const { return GetFunction("getCachedSaveList"); }

    CloudFunction GetPvPPlayerFunction() const { return GetFunction("getPvPPlayerList"); }
    CloudFunction GetPvPPlayerDevFunction() const { return GetFunction("getPvPPlayerDev"); }
    CloudFunction GetSeasonalLeaderboardFunction() const { return GetFunction("getSeasonalTopPlayers"); }
    CloudFunction GetSeasonalLeaderboardDevFunction() const { return GetFunction("getSeasonalTopPlayersDev"); }
    CloudFunction GetGlobalLeaderboardFunction() const { return GetFunction("getGlobalTopPlayers"); }
    CloudFunction GetGlobalLeaderboardDevFunction() const { return GetFunction("getGlobalTopPlayersDev"); }
    CloudFunction GetRegionalLeaderboardFunction() const { return GetFunction("getRegionalTopPlayers"); }
    CloudFunction GetRegionalLeaderboardDevFunction() const { return GetFunction("getRegionalTopPlayersDev"); }
    CloudFunction GetResetUserLeaderboardRanksFunction() const { return GetFunction("resetUserLeaderboardDailyRanks"); }
    CloudFunction GetUpdateGlobalLeaderboardFunction() const {
        return GetFunction("saveUserSeasonTrophiesInGlobalLeaderboard");
    }
    CloudFunction SetFakeSeasonLeaderboardFunction() const { return GetFunction("addFakeSeasonTopPlayers"); }
    CloudFunction SetFakeGlobalLeaderboardFunction() const { return GetFunction("addFakeGlobalTopPlayers"); }
    CloudFunction SetFakeRegionLeaderboardFunction() const { return GetFunction("addFakeRegionTopPlayers"); }

    CloudFunction GetFactionAddPointsFunction() const { return GetFunction("addFactionReputation" + Players()); }
    CloudFunction GetFactionAddMemberFunction() const { return GetFunction("addFactionMember" + Players()); }

private:
    static std::string Players();  // "Live", "QA" or "Dev"

    engine::Async<bool> AskToBeginAnew(std::vector<std::string> files) override;
    engine::Async<void> CheckExistingAccountForSave(Identity identity, bool signInIfNoSaveFound) override;
    void TellSignInFailed(const char* messageId) override;
    engine::Async<void> CheckOtherAccount(Identity identity, bool signInIfNoSaveFound);
    engine::Async<void> ContinueAs(std::string userID, CredentialProvider provider);

    using Link = engine::Async<void> (OrvaneAccounts::*)();
    engine::Async<void> RunLink(Link link, AccountType wanted, const char* failure);
    engine::Async<void> AskAndLinkApple();
    void ShowAccountWait();
    void CloseAll();

    engine::Ref<engine::Object> StartupPromptRoot, StartupAccountOptionsRoot, AppleDisclaimerRoot, ExistingSavePopup,
        RemoteSaveExitGamePopup, DamagedRecordsPopup, AccountWait;
    engine::Ref<engine::Text> AccountWaitText, DamagedRecordsText;
    engine::Ref<SaveGameStats> ExistingSaveStats;

    engine::Signal StartUpPromptWaitHandle, ExisitingSavePromptWaitHandle, AppleDisclaimerPromptWaitHandle,
        BeginAnewWaitHandle;
    bool UseExisitingSave = false, AcceptedAppleDisclaimer = false;

    DESCRIBE(FablecrestOrvaneAccounts, base(OrvaneAccounts),
             fields(StartupPromptRoot, StartupAccountOptionsRoot, AppleDisclaimerRoot, ExistingSavePopup,
                    RemoteSaveExitGamePopup, DamagedRecordsPopup, DamagedRecordsText, AccountWait, AccountWaitText,
                    ExistingSaveStats),
             method(HideStartupPrompt, ShowStartUpAccountOptions, HideStartUpAccountOptions,
                    HandleGooglePlayGamesClicked, HandleGameCenterClicked, HandleGoogleClicked, HandleFacebookClicked,
                    HandleFacebookDisabledClicked, HandleAppleClicked, AcceptAppleDisclaimer, CancelAppleDisclaimer,
                    ConfirmExisitingSave, CancelExisitingSave, ConfirmExitGame, ConfirmBeginAnew))
};

}  // namespace game
