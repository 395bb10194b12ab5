#pragma once
// Signs players in. A user signs in with a token from the studio's servers, or with a credential, which proves that
// they have an account at an identity provider. Several credentials can be linked to the same user.

#include <optional>
#include <string>
#include <vector>

#include "engine/core/event.h"
#include "engine/data/describe.h"
#include "services/service.h"

namespace services {

// A player's account at an identity provider.
struct Credential {
    std::string provider;  // see IdentityProvider
    std::string account;   // the player's id at the provider
    std::string name, email;

    DESCRIBE(Credential, fields(provider, account, name, email))
};

struct User {
    std::string id, name;
    std::vector<Credential> providers;  // in the order in which they were linked

    DESCRIBE(User, fields(id, name, providers))
};

enum class LinkProblem { None, Failure, CredentialInUse, EmailInUse, Cancelled };

class SignIn : public Service {
public:
    // Each app has its own signed-in user. With a second app, the game can look at another account without signing out.
    static SignIn& Of(const std::string& app = "");

    virtual std::optional<User> CurrentUser() = 0;  // users stay signed in after a restart
    engine::Event<> changed;                        // raised when a user has signed in or out

    virtual Async<User> WithToken(std::string token) = 0;
    // Creates a user if the credential is new. Fails if another user has its e-mail address.
    virtual Async<User> WithCredential(Credential credential) = 0;
    virtual Async<User> WithProvider(std::string provider) = 0;  // the provider asks the player first
    virtual Async<void> SignOut() = 0;

    virtual Async<LinkProblem> Link(Credential credential) = 0;
    virtual Async<LinkProblem> LinkProvider(std::string provider) = 0;
    virtual Async<void> Rename(std::string name) = 0;

    virtual Async<std::string> Token() = 0;  // lets another app sign in as this user; empty if nobody is signed in
};

}  // namespace services
