/*
 * Stores each user as one row, and finds it again through two indexes that hold only user ids, by
 * credential and by e-mail address. Link writes the row together with its index entries, and Make
 * relies on it to store a new user. Lookups by credential or token first get an id, then read the
 * row with Find. Tokens are kept only in memory.
 */
#include "services/local/accounts.h"

#include <map>
#include <nlohmann/json.hpp>

#include "engine/base/cipher.h"
#include "engine/base/text.h"
#include "engine/data/formats.h"
#include "services/local/tree.h"

namespace services::accounts {
namespace {

// Paths below "accounts/": the users by their id, and the ids of users by their credentials and e-mail addresses.
std::string UserPath(const std::string& id) {
    return "users/" + id;
}
// Without the line break, provider "ab" with account "c" would get the same hash as "a" with "bc".
std::string CredentialPath(const Credential& credential) {
    return "credentials/" + engine::Sha256(credential.provider + '\n' + credential.account);
}
std::string EmailPath(const std::string& email) {
    return "emails/" + engine::Sha256(engine::ToLower(email));
}

// Returns an empty string if nothing is stored there, which the callers take as "no user".
std::string ReadId(const std::string& path) {
    return tree::Get("accounts/" + path).value_or("").get<std::string>();
}

std::map<std::string, std::string> tokens;  // the user's id by token

}  // namespace

std::optional<User> Find(const std::string& user_id) {
    if (user_id.empty()) return std::nullopt;
    const std::optional<Json> stored = tree::Get("accounts/" + UserPath(user_id));
    User user;
    // A row that FromRow rejects looks like a missing one here; FindBy turns both into an error.
    if (!stored || !engine::FromRow(user, *stored, "accounts")) return std::nullopt;
    return user;
}

std::optional<User> FindBy(const Credential& credential) {
    const std::string id = ReadId(CredentialPath(credential));
    if (id.empty()) return std::nullopt;
    std::optional<User> user = Find(id);
    // If this returned nullopt, the caller would create a new account, and the player would lose everything.
    if (!user || user->id != id) throw ServiceError("The account of this player is damaged: " + id);
    return user;
}

bool IsEmailOfAnother(const Credential& credential, const std::string& user_id) {
    if (credential.email.empty()) return false;
    const std::string owner = ReadId(EmailPath(credential.email));
    // An address that the user already owns is no conflict, so a second credential may have the
    // same one.
    return !owner.empty() && owner != user_id;
}

User Make(const Credential& credential) {
    User user{.id = engine::Replace(engine::NewGuid(), "-", ""), .name = credential.name};
    Link(user, credential);
    return user;
}

void Link(User& user, const Credential& credential) {
    user.providers.push_back(credential);
    // The row and its index entries go into one Update, because FindBy throws if an entry leads to
    // no user.
    Json changes = {{UserPath(user.id), engine::ToRow(user)}, {CredentialPath(credential), user.id}};
    if (!credential.email.empty()) changes[EmailPath(credential.email)] = user.id;
    tree::Update("accounts", changes);
}

void Rename(const std::string& user_id, const std::string& name) {
    tree::Set("accounts/" + UserPath(user_id) + "/name", name);
}

std::string MakeToken(const std::string& user_id) {
    const std::string token = engine::NewGuid();
    tokens[token] = user_id;
    return token;
}

std::optional<User> FindByToken(const std::string& token) {
    const auto found = tokens.find(token);
    return found == tokens.end() ? std::nullopt : Find(found->second);
}

}  // namespace services::accounts
