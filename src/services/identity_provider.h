#pragma once
// Companies where players have an account already: the game service of the device, and others whose button stands on
// the account screen. Each asks the player who he is there.

#include <optional>
#include <string>

#include "services/sign_in.h"

namespace services {

// Their names, also in a user's list of providers.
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

    // Whether this device can ask there at all. On a machine of nobody's but the player's it can't.
    virtual bool IsAvailable() const = 0;
    // Always answers. None: he isn't known there.
    virtual Async<std::optional<Credential>> Authenticate() = 0;
    virtual bool IsAuthenticated() const = 0;
    virtual void SignOut() = 0;
};

}  // namespace services
