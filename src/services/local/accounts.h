#pragma once
// The stored accounts of all users, with the credentials that are linked to them.

#include <optional>
#include <string>

#include "services/sign_in.h"

namespace services::accounts {

std::optional<User> Find(const std::string& user_id);
std::optional<User> FindBy(const Credential& credential);
bool IsEmailOfAnother(const Credential& credential, const std::string& user_id);

User Make(const Credential& credential);  // creates a user and stores it
void Link(User& user, const Credential& credential);
void Rename(const std::string& user_id, const std::string& name);

// Tokens prove who a user is. They are valid until the program ends.
std::string MakeToken(const std::string& user_id);
std::optional<User> FindByToken(const std::string& token);

}  // namespace services::accounts
