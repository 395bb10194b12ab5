#include "persistence/orvane_accounts.h"

#include "engine/base/cipher.h"
#include "engine/base/not_built.h"
#include "engine/base/text.h"
#include "engine/platform/preferences.h"

namespace game {

SYSTEM(OrvaneAccounts)

namespace {

constexpr const char* kAccountKey = "fc-account";  // the preference with the guest's id

}  // namespace

std::string OrvaneAccounts::UserID() {
    return IsNull() || !Instance()->CurrentUser ? "" : Instance()->CurrentUser->UserId;
}

void OrvaneAccounts::InitialiseAccountsAsync() {
    NOT_BUILT("accounts other than a guest's");
    if (const std::string id = engine::Preferences::GetText(kAccountKey); !id.empty())
        CurrentUser = std::make_shared<User>(id);
    AccountsInitialisedWaitHandle.Set();
}

engine::Async<void> OrvaneAccounts::ShowStartupPrompt() {
    co_return;
}

engine::Async<void> OrvaneAccounts::CreateGuestAccountAsync() {
    const std::string id = engine::Replace(engine::NewGuid(), "-", "");
    engine::Preferences::SetText(kAccountKey, id);
    CurrentUser = std::make_shared<User>(id);
    co_return;
}

}  // namespace game
