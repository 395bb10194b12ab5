#pragma once
// The other side of the services, for the studio's servers, which run inside the game, and for tests.

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "services/sign_in.h"
#include "services/store.h"

namespace services::backend {

// What a function does when the game calls it by this name. `caller` is the user who is signed in, whatever the
// arguments say. Serving a name again replaces the function.
using Function = std::function<Async<Json>(std::string caller, Json arguments)>;
enum class Callers { Users, Anybody };  // with nobody signed in, the caller is empty
void Serve(const std::string& name, Function function, Callers callers = Callers::Users);
// For tests: whatever is served from now on is forgotten when the result goes.
std::shared_ptr<const void> ServeForAWhile();

void Sell(std::vector<Product> products);  // all that the store has

// What players see where they watch an advertisement; it says whether they have seen it to its end.
void ShowInAds(std::function<Async<bool>()> film);

// Who the player is at a company; none: he has no account there, as is the case on this machine until somebody says so.
void SetKnownPlayer(const std::string& provider, std::optional<Credential> credential);

// The player clicks on a message on the desktop, which leads there.
void ClickNotification(const std::string& intent);

}  // namespace services::backend
