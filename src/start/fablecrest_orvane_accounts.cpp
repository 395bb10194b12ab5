/*
 * Lets the player link an account or move to another one. Coroutines open a pop-up and wait for a
 * signal, which the method of a button sets after storing the answer in a field. The buttons for
 * linking lead to RunLink, which judges success by the type of account reached. For an account
 * that may already have a save, CheckExistingAccountForSave looks at it under a temporary sign-in
 * and asks the player, and ContinueAs makes the switch. After a switch during play, the session
 * stays closed and the player is shown the pop-up for leaving the game.
 */
#include "start/fablecrest_orvane_accounts.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "content/config/client_config.h"
#include "content/global.h"
#include "content/localisation/localise.h"
#include "content/util/scene_helpers.h"
#include "core/input_gate.h"
#include "data/records/user_data.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "navigation/state_manager.h"
#include "online/message_popup.h"
#include "online/server_connector.h"
#include "services/identity_provider.h"
#include "start/splash_screen.h"
#include "start/terms_and_conditions.h"
#include "ui/popups/information_pop_up.h"

using engine::Async;

namespace game {

REGISTER(FablecrestOrvaneAccounts, SaveGameStats)

// Makes OrvaneAccounts::Instance() create a FablecrestOrvaneAccounts.
const SystemKind& SystemKindOf(const MonoSingleton<OrvaneAccounts>*) {
    // Everything except the factory is taken over from the base class. The object is static
    // because a reference to it is returned.
    static const SystemKind kind = [] {
        SystemKind kind = MakeSystemKind<OrvaneAccounts>();
        kind.make = []() -> std::unique_ptr<engine::Component> { return std::make_unique<FablecrestOrvaneAccounts>(); };
        return kind;
    }();
    return kind;
}

namespace {

// Returns whether a screen of the game is open, and the records of the current account are therefore in memory.
bool IsPlaying() {
    // The check for null comes first, so that the state is only asked for when there is a manager.
    return !StateManager::IsNull() && StateManager::CurrentMajorState() != State::Invalid() &&
           !StateManager::IsState<State::Loading>();
}

// The provider's key for IdentityProvider, and the name of its button below Panel/Content in the
// account options.
struct SignInOption {
    const char *provider, *button;
};
constexpr SignInOption kSignInOptions[] = {{services::kGameService, "GooglePlayButton"},
                                           {services::kGoogle, "GoogleButton"},
                                           {services::kFacebook, "FacebookButton"},
                                           {services::kApple, "AppleButton"}};

bool IsAvailable(const SignInOption& option) {
    return services::IdentityProvider::Of(option.provider).IsAvailable();
}

// Leaves the label as it is if there is no text for this id.
void Write(const engine::Ref<engine::Text>& label, const char* id, int number) {
    if (label && !LocaliseOr(id).empty()) label->SetContent(Localise(id, number));
}

}  // namespace

std::string FablecrestOrvaneAccounts::Players() {
    switch (ServerConnector::Env()) {
        case OrvaneEnvironment::LIVE:
            return "Live";
        case OrvaneEnvironment::QA:
            return "QA";
        // Any environment other than LIVE and QA counts as Dev, also one that is added later.
        default:
            return "Dev";
    }
}

// ---- Questions to the player ----

bool FablecrestOrvaneAccounts::CanSignIn() {
    return std::ranges::any_of(kSignInOptions, &IsAvailable);
}

Async<void> FablecrestOrvaneAccounts::ShowStartupPrompt() {
    // Nothing is asked if the player already has an account, or if no provider is available on
    // this device.
    if (!StartupPromptRoot || CurrentUser || !CanSignIn()) co_return;
    co_await engine::Until(
        [] { return !SplashScreen::IsIntroducing() && !engine::Object::FindFirst<TermsAndConditions>(); });
    ShowMessage(StartupPromptRoot);
    co_await StartUpPromptWaitHandle;
    ShowMessage(StartupPromptRoot, false);
}

// Returns false only if there is no pop-up to ask with. The player can't refuse here: the
// coroutine waits until the signal is set, and then returns true. The list is passed by value
// because the coroutine outlives the call.
Async<bool> FablecrestOrvaneAccounts::AskToBeginAnew(std::vector<std::string> files) {
    if (!DamagedRecordsPopup) co_return false;
    co_await engine::Until([] { return !SplashScreen::IsIntroducing(); });
    if (DamagedRecordsText)
        DamagedRecordsText->SetContent(engine::Replace(LocaliseOr("LOC_DAMAGED"), "{0}", engine::Join(files, "\n")));
    ShowMessage(DamagedRecordsPopup);
    co_await BeginAnewWaitHandle;
    ShowMessage(DamagedRecordsPopup, false);
    co_return true;
}

void FablecrestOrvaneAccounts::ShowStartUpAccountOptions() {
    // A new signal for each showing, because hiding the options sets the old one.
    AccountOptionsWaitHandle = engine::Signal();
    for (const SignInOption& option : kSignInOptions)
        if (StartupAccountOptionsRoot)
            if (engine::Object* button =
                    StartupAccountOptionsRoot->Child(std::string("Panel/Content/") + option.button))
                button->SetActive(IsAvailable(option));
    ShowMessage(StartupAccountOptionsRoot);
}
// CloseAll calls this too, so whoever waits for the options goes on after any sign-in, even a
// failed one.
void FablecrestOrvaneAccounts::HideStartUpAccountOptions() {
    AccountOptionsWaitHandle.Set();
    ShowMessage(StartupAccountOptionsRoot, false);
}

// The answer must be stored before the signal is set, since AskAndLinkApple reads it as soon as it
// resumes. The same order holds for the three methods below.
void FablecrestOrvaneAccounts::AcceptAppleDisclaimer() {
    AcceptedAppleDisclaimer = true;
    AppleDisclaimerPromptWaitHandle.Set();
}
void FablecrestOrvaneAccounts::CancelAppleDisclaimer() {
    AcceptedAppleDisclaimer = false;
    AppleDisclaimerPromptWaitHandle.Set();
}
void FablecrestOrvaneAccounts::ConfirmExisitingSave() {
    UseExisitingSave = true;
    ExisitingSavePromptWaitHandle.Set();
}
void FablecrestOrvaneAccounts::CancelExisitingSave() {
    UseExisitingSave = false;
    ExisitingSavePromptWaitHandle.Set();
}
void FablecrestOrvaneAccounts::ConfirmExitGame() {
    UtilityMethods::QuitGame();
}

void FablecrestOrvaneAccounts::ShowAccountWait() {
    if (AccountWaitText) AccountWaitText->SetContent(LocaliseOr("LOC_WAITING_TEXT"));
    ShowMessage(AccountWait);
}

// Closes the pop-ups of a sign-in, also of a failed one, so that the player can begin or continue to play.
void FablecrestOrvaneAccounts::CloseAll() {
    EventSystemSingleton::SwitchInput(true);
    ShowMessage(ExistingSavePopup, false);
    ShowMessage(AppleDisclaimerRoot, false);
    HideStartUpAccountOptions();
    HideStartupPrompt();
    ShowMessage(AccountWait, false);
}

// ---- The buttons ----

void FablecrestOrvaneAccounts::HandleGooglePlayGamesClicked(bool isStartup) {
    if (isStartup) return;
    // Renewed here and set at the end of RunLink, so that waiting for it spans the whole attempt.
    GooglePlayGamesWaitHandle = engine::Signal();
    RunLink(&OrvaneAccounts::GooglePlayLinkAsync, AccountType::Social, "LOC_SIGN_IN_FAILED_MSG");
}
void FablecrestOrvaneAccounts::HandleGoogleClicked() {
    RunLink(&OrvaneAccounts::GoogleAccountLinkAsync, AccountType::Full, "LOC_SIGN_IN_FAILED_GENERIC_MSG");
}
void FablecrestOrvaneAccounts::HandleFacebookClicked() {
    RunLink(&OrvaneAccounts::FacebookAccountLinkAsync, AccountType::Full, "LOC_SIGN_IN_FAILED_GENERIC_MSG");
}
void FablecrestOrvaneAccounts::HandleFacebookDisabledClicked() {
    HideStartUpAccountOptions();
    InformationPopUp::ShowInfoPopUp("LOC_EXT_SAVE_REMOTE_SUCCESS_TITLE", "LOC_SETTINGS_FACEBOOK_DISABLED",
                                    InformationType::Negative, false, 10);
}
void FablecrestOrvaneAccounts::HandleAppleClicked() {
    AskAndLinkApple();
}

// If the player declines, nothing is linked and the account options stay open, because only
// RunLink closes them.
Async<void> FablecrestOrvaneAccounts::AskAndLinkApple() {
    AppleDisclaimerPromptWaitHandle = engine::Signal();
    ShowMessage(AppleDisclaimerRoot);
    co_await AppleDisclaimerPromptWaitHandle;
    ShowMessage(AppleDisclaimerRoot, false);
    if (AcceptedAppleDisclaimer)
        co_await RunLink(&OrvaneAccounts::AppleAccountLinkAsync, AccountType::Full, "LOC_SIGN_IN_FAILED_GENERIC_MSG");
}

// Runs one of the linking methods of OrvaneAccounts behind the waiting pop-up. An exception is
// only logged; whether the player is told of a failure depends on the account type afterwards.
// This also catches an attempt that ended without an exception but didn't reach the wanted type.
Async<void> FablecrestOrvaneAccounts::RunLink(Link link, AccountType wanted, const char* failure) {
    ShowAccountWait();
    try {
        co_await (this->*link)();
    } catch (const std::exception& error) {
        engine::LogError(std::string("An account can't be linked: ") + error.what());
    }
    CloseAll();
    if (CurrentUserAccountType() < wanted) TellSignInFailed(failure);
    // Set for every provider and also after a failure, so that nobody waits forever.
    GooglePlayGamesWaitHandle.Set();
}

// ---- Switching to another account ----

void FablecrestOrvaneAccounts::TellSignInFailed(const char* messageId) {
    InformationPopUp::ShowInfoPopUp("LOC_SIGN_IN_FAILED_HEADER", messageId, InformationType::Negative);
}

// Looks into the account of this identity through ProjectAuthTemp(), and signs out there whatever
// happens. Exceptions reach the caller after that.
Async<void> FablecrestOrvaneAccounts::CheckExistingAccountForSave(Identity identity, bool signInIfNoSaveFound) {
    if (!ExistingSavePopup) co_return;
    // C++ allows no co_await inside a catch block, so the exception is kept until the sign-out is
    // done.
    std::exception_ptr failure;
    try {
        co_await ProjectAuthTemp().WithCredential(identity.credential);
        co_await CheckOtherAccount(identity, signInIfNoSaveFound);
    } catch (...) {
        failure = std::current_exception();
    }
    co_await ProjectAuthTemp().SignOut();
    if (failure) std::rethrow_exception(failure);
}

// Without a save, the player is either signed in to the other account at once or nothing happens,
// depending on signInIfNoSaveFound. With one, the player sees its progress and decides. Needs the
// temporary sign-in of CheckExistingAccountForSave.
Async<void> FablecrestOrvaneAccounts::CheckOtherAccount(Identity identity, bool signInIfNoSaveFound) {
    const std::string other = ProjectAuthTemp().CurrentUser().value().id;
    const std::string path = "user_data/" + other;
    const std::optional<engine::Json> save = co_await Records().Get(path);
    if (!save) {
        if (!signInIfNoSaveFound) co_return;
        co_await SignInAsOther(identity.provider);
        InformationPopUp::ShowInfoPopUp("LOC_ACCOUNT_NEW", "LOC_ACCOUNT_NEW_B", InformationType::Neutral);
        co_return;
    }
    const auto record = RecordFromJson<UserData>(save->dump(), path);
    // A save that can't be read must not pass for a missing one, or the player would be told that
    // the account is new.
    if (!record) throw std::runtime_error("The other player's record can't be read");
    if (ExistingSaveStats) ExistingSaveStats->SetData(*record);

    ExisitingSavePromptWaitHandle = engine::Signal();
    // The waiting pop-up makes room for the question.
    ShowMessage(AccountWait, false);
    ShowMessage(ExistingSavePopup);
    co_await ExisitingSavePromptWaitHandle;
    ShowMessage(ExistingSavePopup, false);
    if (UseExisitingSave) co_await ContinueAs(other, identity.provider);
}

// Switches to the other account, and checks by the user's id whether that has worked. Input is off
// meanwhile, so that the player can't act between two accounts.
Async<void> FablecrestOrvaneAccounts::ContinueAs(std::string userID, CredentialProvider provider) {
    // Noted before the sign-in, so that the steps before and after it follow the same answer.
    const bool is_playing = IsPlaying();
    EventSystemSingleton::SwitchInput(false);
    // The records in memory belong to the previous account, and must not be saved over those of the other one.
    ServerConnector::SetSessionOpen(!is_playing);
    try {
        co_await SignInAsOther(provider);
    } catch (const std::exception& error) {
        engine::LogError(std::string("Signing in to the other account has failed: ") + error.what());
    }
    EventSystemSingleton::SwitchInput(true);
    if (UserID() != userID) {
        // Still the previous account, to which the records in memory belong, so the session may be
        // open again.
        ServerConnector::SetSessionOpen(true);
        co_return;
    }
    if (provider == CredentialProvider::GooglePlay) PreventInitialSocialSignInPopup(false);
    CloseAll();
    // The session stays closed here, as the old records are still in memory. Opened after
    // CloseAll, so that it is the pop-up that remains.
    if (is_playing) ShowMessage(RemoteSaveExitGamePopup);
}

void SaveGameStats::SetData(const UserData& userData) {
    SetLevel(userData.lvl);
    SetMonsters(userData.monster_count);
    const ClientConfig& config = *Global::CConfig;
    // Nodes that were removed from the tutorial don't count for players beyond it. If the last
    // tutorial node were 10 and 3 were removed, a ccb of 9 would show 10, and a ccb of 12 would
    // show 12 + 1 - 3 = 10.
    SetBattle(userData.ccb + 1 - (userData.ccb >= config.LastTutorialNodeID ? config.NumTutorialNodesRemoved : 0));
}
void SaveGameStats::SetLevel(int level) {
    Write(Level, "LOC_EXT_SAVE_LEVEL", level);
}
void SaveGameStats::SetMonsters(int count) {
    Write(Monsters, "LOC_EXT_SAVE_MON", count);
}
void SaveGameStats::SetBattle(int battleId) {
    Write(Battle, "LOC_EXT_SAVE_BAT", battleId);
}

}  // namespace game
