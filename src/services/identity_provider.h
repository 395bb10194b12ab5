#pragma once
// Identity providers, where players may already have an account, such as the game service of the device.

#include <optional>
#include <string>

#include "services/sign_in.h"

namespace services {

// The names of the providers, as in Credential::provider.
inline constexpr const char* kEmail = "password";
inline constexpr const char* kGameService = "gameservice";
inline constexpr const char* kGameCenter = "gamecenter";
inline constexpr const char* kGoogle = "google";
inline constexpr const char* kFacebook = "facebook";
inline constexpr const char* kApple = "apple";
inline constexpr const char* kBackend = "backend";  // the studio's own, for guests

class IdentityProvider : public Service {
public:
    static IdentityProvider& Of(const std::string& provider);

    // Whether this device can use the provider at all. By default it can't: see backend::SetProviderAccount.
    virtual bool IsAvailable() const = 0;
    // Asks the player to sign in at the provider. Returns nullopt if they have no account.
    virtual Async<std::optional<Credential>> Authenticate() = 0;
    virtual bool IsAuthenticated() const = 0;
    virtual void SignOut() = 0;
};

}  // namespace services
