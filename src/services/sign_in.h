#pragma once
// Who plays. A user signs in with a token from the studio's servers, or with a credential: the word of a company that
// knows him. He can link more of these to his account and remains the same user.

#include <optional>
#include <string>
#include <vector>

#include "engine/core/event.h"
#include "engine/data/describe.h"
#include "services/service.h"

namespace services {

// What a company says about a player of the game.
struct Credential {
    std::string provider;  // the company: see IdentityProvider
    std::string account;   // the player's number at that company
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
    // Each app has its own user. A second one signs in beside the first, to look at another account.
    static SignIn& Of(const std::string& app = "");

    virtual std::optional<User> CurrentUser() = 0;  // also the one of the last run
    engine::Event<> changed;                        // somebody has signed in or out

    virtual Async<User> WithToken(std::string token) = 0;
    virtual Async<User> WithCredential(Credential credential) = 0;  // a new user, if it belongs to nobody
    virtual Async<User> WithProvider(std::string provider) = 0;     // which asks the player first
    virtual Async<void> SignOut() = 0;

    virtual Async<LinkProblem> Link(Credential credential) = 0;
    virtual Async<LinkProblem> LinkProvider(std::string provider) = 0;
    virtual Async<void> Rename(std::string name) = 0;

    virtual Async<std::string> Token() = 0;  // for signing in as the current user elsewhere; empty when there is none
};

}  // namespace services
