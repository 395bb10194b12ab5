#include "services/functions.h"

#include <algorithm>
#include <map>
#include <nlohmann/json.hpp>

#include "engine/base/date.h"
#include "engine/base/log.h"
#include "engine/platform/locale.h"
#include "services/backend.h"
#include "services/identity_provider.h"
#include "services/local/accounts.h"
#include "services/local/local_service.h"
#include "services/local/tree.h"

namespace services {
namespace {

using backend::Callers;

// ---- Functions that the studio's servers have for every game ----

// Returns a token for a guest, who is identified by a random number from their device.
Async<Json> GuestToken(std::string caller, Json arguments) {
    const Credential guest{.provider = kBackend, .account = arguments.at("in").get<std::string>()};
    if (guest.account.empty()) throw ServiceError("The guest's account number is missing");
    const std::optional<User> user = accounts::FindBy(guest);
    co_return accounts::MakeToken(user ? user->id : accounts::Make(guest).id);
}

Async<Json> CurrentUserToken(std::string caller, Json arguments) {
    co_return accounts::MakeToken(caller);
}

// Returns the game's time, which never goes back and is never behind the device's clock.
// - If the device's clock is put back, the game's time continues from where it was. So players don't have to wait if
//   their device once showed next year, or if two systems on it disagree about the hour.
// - But until the device reaches its latest time again, each of its hours counts only once. So switching it between two
//   times gains nothing.
// - Correcting a clock that was behind counts as a day at most, unless the device is then ahead of the game.
// - If the game's time is ahead of the device, closing the game for more than a day makes this lead smaller.
// - A running game also counts the time itself, and passes it as "least". The result is never below that.
Async<Json> Time(std::string caller, Json arguments) {
    constexpr std::int64_t kSecond = 1000, kDay = 24 * 60 * 60 * kSecond;
    const std::int64_t device = (engine::UtcNow() - engine::kUnixEpoch).ticks / (engine::kTicksPerSecond / kSecond);
    Json last = tree::Get("clock").value_or(Json::object());
    if (last.is_number()) last = {{"time", last}};  // the format of older versions
    const std::int64_t told = last.value("time", device);
    std::int64_t time = told;
    if (arguments.contains("least")) time = std::max(told, arguments["least"].get<std::int64_t>());
    // The device's latest time ever, its earliest since the clock was put back, and the game's time at that moment.
    std::int64_t latest = last.value("latest", time);
    std::int64_t earliest = last.value("earliest", last.value("device", latest));
    std::int64_t back = last.value("back", latest);
    if (device < latest) {
        earliest = std::min(earliest, device);
        const std::int64_t passed = back + device - earliest - time;
        // If a clock that was behind is corrected, but is still below `latest`, the jump counts as a day at most.
        earliest += std::max<std::int64_t>(passed - kDay, 0);
        time = std::max(time, back + device - earliest);
    } else {
        const bool is_put_right = earliest < latest;
        time = std::max({device, time, told + (is_put_right ? 0 : std::min(device - latest, kDay))});
        latest = earliest = device;
        back = time;
    }
    try {
        tree::Set("clock", {{"time", time}, {"latest", latest}, {"earliest", earliest}, {"back", back}});
    } catch (const ServiceError& error) {
        // The caller still gets the time.
        engine::LogWarning(std::string("The game's time can't be saved: ") + error.what());
    }
    co_return time;
}

// Returns the country in the settings of this machine, such as "DE", or an empty text if there is none.
Async<Json> Region(std::string caller, Json arguments) {
    const std::vector<engine::Locale> locales = engine::PreferredLocales();
    const auto found = std::ranges::find_if(locales, [](const auto& each) { return !each.country.empty(); });
    co_return found == locales.end() ? "" : found->country;
}

// ---- Calls ----

struct Served {
    backend::Function function;
    Callers callers = Callers::Users;
};

std::map<std::string, Served>& AllServed() {
    static std::map<std::string, Served> all = {
        {"requestGuestToken", {GuestToken, Callers::Anybody}},
        {"requestCurrentUserToken", {CurrentUserToken}},
        {"requestTime", {Time, Callers::Anybody}},
        {"getRegion", {Region}},
    };
    return all;
}

class LocalFunctions final : public LocalService<Functions> {
public:
    explicit LocalFunctions(const std::string& app) : users_(SignIn::Of(app)) {}

    Async<Json> Call(std::string name, Json arguments) override {
        co_await NextTurn();
        InjectedFault::Check(*this);
        const auto found = AllServed().find(name);
        if (found == AllServed().end()) throw ServiceError("There is no function " + name);
        const Served served = found->second;
        const std::string caller = CheckCaller(name, served.callers, arguments);
        co_return co_await served.function(caller, arguments);
    }

private:
    // Some calls also name the player in their arguments. That must be the caller.
    std::string CheckCaller(const std::string& name, Callers callers, const Json& arguments) {
        const std::optional<User> user = users_.CurrentUser();
        if (!user && callers == Callers::Users) throw ServiceError(name + " needs a user who is signed in");
        const std::string caller = user ? user->id : "";
        for (const char* key : {"uid", "userId"})
            if (arguments.contains(key) && arguments[key] != caller)
                throw ServiceError(name + " was called in the name of another user");
        return caller;
    }

    SignIn& users_;
};

}  // namespace

Functions& Functions::Of(const std::string& app) {
    static std::map<std::string, LocalFunctions> apps;
    return apps.try_emplace(app, app).first->second;
}

void backend::Serve(const std::string& name, Function function, Callers callers) {
    AllServed()[name] = {std::move(function), callers};
}

std::shared_ptr<const void> backend::ScopedFunctions() {
    return {nullptr, [before = AllServed()](const void*) { AllServed() = before; }};
}

}  // namespace services
