#include "persistence/orvane_accounts.h"

#include <nlohmann/json.hpp>

#include "engine/base/cipher.h"
#include "engine/base/not_built.h"
#include "engine/base/text.h"
#include "engine/platform/preferences.h"
#include "services/functions.h"
#include "services/sign_in.h"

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
    if (const auto user = services::SignIn::Of().CurrentUser()) CurrentUser = std::make_shared<User>(user->id);
    AccountsInitialisedWaitHandle.Set();
}

engine::Async<void> OrvaneAccounts::ShowStartupPrompt() {
    co_return;
}

engine::Async<void> OrvaneAccounts::CreateGuestAccountAsync() {
    std::string id = engine::Preferences::GetText(kAccountKey);
    if (id.empty()) engine::Preferences::SetText(kAccountKey, id = engine::Replace(engine::NewGuid(), "-", ""));
    const auto token = co_await services::Functions::Of().Call("requestGuestToken", {{"in", id}});
    const services::User user = co_await services::SignIn::Of().WithToken(token.get<std::string>());
    CurrentUser = std::make_shared<User>(user.id);
}

}  // namespace game
