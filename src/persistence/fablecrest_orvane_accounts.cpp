/*
 * Makes this game's class the one that is built when OrvaneAccounts is asked for, and turns the
 * server's environment into the ending of some cloud function names.
 */
#include "persistence/fablecrest_orvane_accounts.h"

#include "persistence/server_connector.h"

using engine::Async;

namespace game {

REGISTER(FablecrestOrvaneAccounts)

// Whoever asks for accounts gets those of this game.
const SystemKind& SystemKindOf(const MonoSingleton<OrvaneAccounts>*) {
    static const SystemKind kind = [] {
        SystemKind kind = MakeSystemKind<OrvaneAccounts>();
        // OrvaneAccounts is abstract, so the factory has to name the derived class.
        kind.make = []() -> std::unique_ptr<engine::Component> { return std::make_unique<FablecrestOrvaneAccounts>(); };
        return kind;
    }();
    return kind;
}

Async<void> FablecrestOrvaneAccounts::ShowStartupPrompt() {
    co_return;
}

std::string FablecrestOrvaneAccounts::Players() {
    switch (ServerConnector::Env()) {
        case OrvaneEnvironment::LIVE:
            return "Live";
        case OrvaneEnvironment::QA:
            return "QA";
        // DEV ends up here, as would an environment added later without a case of its own.
        default:
            return "Dev";
    }
}

}  // namespace game
