/*
 * Imitates identity providers with credentials that are set inside the program. SetProviderAccount
 * stores a credential under a provider's name, and Authenticate returns it in a later frame.
 */
#include "services/identity_provider.h"

#include <map>

#include "services/backend.h"
#include "services/local/local_service.h"

namespace services {
namespace {

class LocalProvider final : public LocalService<IdentityProvider> {
public:
    Async<std::optional<Credential>> Authenticate() override {
        return Later([this] {
            // Thrown before anything changes, so an earlier sign-in stays valid.
            if (InjectedFault::Of(*this).player_cancels) throw Cancelled();
            // Without a credential the call still succeeds, but with an empty result.
            is_authenticated_ = known_player.has_value();
            return known_player;
        });
    }
    bool IsAvailable() const override { return known_player.has_value(); }
    bool IsAuthenticated() const override { return is_authenticated_; }
    // The credential stays, so the player can authenticate again.
    void SignOut() override { is_authenticated_ = false; }

    std::optional<Credential> known_player;

private:
    bool is_authenticated_ = false;
};

LocalProvider& Provider(const std::string& name) {
    // A map doesn't move its elements, so references handed out stay valid when providers are
    // added.
    static std::map<std::string, LocalProvider> providers;
    return providers[name];
}

}  // namespace

IdentityProvider& IdentityProvider::Of(const std::string& provider) {
    return Provider(provider);
}

void backend::SetProviderAccount(const std::string& provider, std::optional<Credential> credential) {
    Provider(provider).known_player = std::move(credential);
}

}  // namespace services
