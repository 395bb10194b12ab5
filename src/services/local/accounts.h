#pragma once
// The register of all users: who they are, and by which credentials they are known.

#include <optional>
#include <string>

#include "services/sign_in.h"

namespace services::accounts {

std::optional<User> Find(const std::string& user_id);
std::optional<User> FindBy(const Credential& credential);
bool IsEmailOfAnother(const Credential& credential, const std::string& user_id);

User Make(const Credential& credential);  // a new user
void Link(User& user, const Credential& credential);
void Rename(const std::string& user_id, const std::string& name);

// Words that prove who somebody is, good until the program ends.
std::string MakeToken(const std::string& user_id);
std::optional<User> FindByToken(const std::string& token);

}  // namespace services::accounts
