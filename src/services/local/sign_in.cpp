#include "services/sign_in.h"

#include <map>
#include <nlohmann/json.hpp>

#include "engine/base/log.h"
#include "services/identity_provider.h"
#include "services/local/accounts.h"
#include "services/local/local_service.h"

namespace services {
namespace {

class LocalSignIn final : public LocalService<SignIn> {
public:
    explicit LocalSignIn(const std::string& app) : path_("apps/" + (app.empty() ? "main" : app) + "/user") {}

    std::optional<User> CurrentUser() override {
        return accounts::Find(tree::Get(path_).value_or("").get<std::string>());
    }

    Async<User> WithToken(std::string token) override {
        return Later([=, this] {
            const std::optional<User> user = accounts::FindByToken(token);
            if (!user) throw ServiceError("The sign-in token is invalid or has expired");
            return Enter(*user);
        });
    }

    Async<User> WithCredential(Credential credential) override {
        return Later([=, this] {
            if (const std::optional<User> user = accounts::FindBy(credential)) return Enter(*user);
            if (accounts::IsEmailOfAnother(credential, "")) throw ServiceError("Another user has this e-mail address");
            return Enter(accounts::Make(credential));
        });
    }

    Async<User> WithProvider(std::string provider) override {
        co_return co_await WithCredential(co_await Ask(provider));
    }

    Async<void> SignOut() override {
        return Later([this] {
            tree::Set(path_, nullptr);
            changed.Raise();
        });
    }

    Async<LinkProblem> Link(Credential credential) override {
        co_await NextTurn();
        if (InjectedFault::Of(*this).player_cancels) co_return LinkProblem::Cancelled;
        try {
            InjectedFault::Check(*this);
            co_return LinkNow(credential);
        } catch (const ServiceError& error) {
            engine::LogWarning(std::string("An account can't be linked: ") + error.what());
            co_return LinkProblem::Failure;
        }
    }

    Async<LinkProblem> LinkProvider(std::string provider) override {
        try {
            co_return co_await Link(co_await Ask(provider));
        } catch (const Cancelled&) {
            co_return LinkProblem::Cancelled;
        } catch (const ServiceError&) {
            co_return LinkProblem::Failure;
        }
    }

    Async<void> Rename(std::string name) override {
        return Later([=, this] {
            if (const std::optional<User> user = CurrentUser()) accounts::Rename(user->id, name);
        });
    }

    Async<std::string> Token() override {
        return Later([this] {
            const std::optional<User> user = CurrentUser();
            return user ? accounts::MakeToken(user->id) : "";
        });
    }

private:
    LinkProblem LinkNow(const Credential& credential) {
        std::optional<User> user = CurrentUser();
        if (!user) return LinkProblem::Failure;
        if (const std::optional<User> owner = accounts::FindBy(credential))
            return owner->id == user->id ? LinkProblem::Failure : LinkProblem::CredentialInUse;
        if (accounts::IsEmailOfAnother(credential, user->id)) return LinkProblem::EmailInUse;
        accounts::Link(*user, credential);
        return LinkProblem::None;
    }

    User Enter(const User& user) {
        tree::Set(path_, user.id);
        changed.Raise();
        return user;
    }

    static Async<Credential> Ask(std::string provider) {
        const std::optional<Credential> credential = co_await IdentityProvider::Of(provider).Authenticate();
        if (!credential) throw ServiceError("The player isn't known to this provider: " + provider);
        co_return *credential;
    }

    const std::string path_;
};

}  // namespace

SignIn& SignIn::Of(const std::string& app) {
    static std::map<std::string, LocalSignIn> apps;
    return apps.try_emplace(app, app).first->second;
}

}  // namespace services
