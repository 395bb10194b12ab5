#pragma once
// Sets what the services provide to the game, such as the products of the store and the player's accounts. The studio's
// servers, which run in the same process, register their functions here.

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "services/sign_in.h"
#include "services/store.h"

namespace services::backend {

// A function on the studio's servers. `caller` is the id of the signed-in user, no matter what the arguments say.
using Function = std::function<Async<Json>(std::string caller, Json arguments)>;
enum class Callers { Users, Anybody };  // Anybody: also without a user; `caller` is then empty
// Registers the function that runs when the game calls this name, in place of an earlier one.
void Serve(const std::string& name, Function function, Callers callers = Callers::Users);
// For tests: when the returned object is destroyed, the functions are again those that are registered now.
std::shared_ptr<const void> ScopedFunctions();

void SetProducts(std::vector<Product> products);  // replaces all products of the store

// Sets what players see when they watch an ad. `film` returns whether they have watched it to the end.
void SetAdContent(std::function<Async<bool>()> film);

// Sets the player's account at an identity provider. Until this is called, the player has none.
void SetProviderAccount(const std::string& provider, std::optional<Credential> credential);

// Acts as if the player had clicked a notification with this intent.
void ClickNotification(const std::string& intent);

}  // namespace services::backend
