/*
 * Starts the server, resets players, and tells the client about requests that can't be served. The
 * parts of the server register a creating function with AddClass, and Initialise calls these
 * functions between loading the settings and loading the set tables.
 */
#include "server/core/dev_server.h"

#include <map>
#include <nlohmann/json.hpp>

#include "content/global.h"
#include "core/messages/session.h"
#include "data/storage/remote_data_saver.h"
#include "loot/set_tables.h"
#include "server/cloud/new_player_record.h"
#include "server/core/request_handler.h"
#include "server/users/dev_server_users.h"

namespace game {

SYSTEM(DevServer)

namespace {

// The functions that create the parts of the server, by the name of the part.
std::map<std::string_view, void (*)()>& Classes() {
    // The map is created at the first call. So AddClass also works during static initialisation,
    // where the order between source files isn't fixed.
    static std::map<std::string_view, void (*)()> classes;
    return classes;
}

}  // namespace

void server::AddClass(std::string_view name, void (*make)()) {
    // The map keeps only a view of the name, so its text must live as long as the map, as a
    // literal does. A second function with the same name replaces the first.
    Classes()[name] = make;
}

engine::Routine DevServer::Initialise() {
    if (Initialised) co_return;
    co_await Global::Instance()->LoadGConfig();
    co_await Global::Instance()->LoadSConfig();
    // The parts are created after both settings are loaded but before the tables, so their
    // constructors can't count on the tables.
    TouchSingletons();
    co_await SetTables::Instance()->LoadTableAsync();
    Initialised = true;
}

void DevServer::TouchSingletons() {
    for (const auto& [name, make] : Classes()) make();
}

engine::Async<void> DevServer::ResetUser(std::string userID) {
    co_await ResetUserToDefault(userID);
    // The cache is cleared after the reset is done. If it were cleared before, a request in
    // between could fill it with the old records again.
    DevServerUsers::Instance()->ClearCacheForUser(userID);
}

engine::Async<void> DevServer::ResetDataForType(std::string userID, std::string type) {
    co_await RemoteDataSaver::Instance()->SaveChanges({{RemoteDataSaver::PathOf(type), NewPlayerRecord(type)}});
    DevServerUsers::Instance()->ClearCacheForUser(userID);
}

// ---- Refusals ----

void DevServer::SendDBAccessError(ErrorType error, const std::string& messageID) {
    if (!IsNull()) Dispatcher::Send(MDBAccessError::SMsg{.Error = error, .MessageID = messageID});
}

Refusal::Refusal(ErrorType error)
    : ExpectedFailure("the server refuses: " + std::string(engine::EnumName(error))), error(error) {}

void server::Refuse(std::exception_ptr reason, const std::string& messageID) {
    // Rethrowing is the way to learn the type of the exception. Only a Refusal sets the error and
    // IsOutOfDate; after any other exception, the answer keeps the defaults of the message.
    MDBAccessError::SMsg answer{.MessageID = messageID};
    try {
        std::rethrow_exception(reason);
    } catch (const Refusal& refusal) {
        answer.Error = refusal.error;
        answer.IsOutOfDate = true;
    } catch (...) {  // any other exception was logged when the handler's task failed
    }
    if (!DevServer::IsNull()) Dispatcher::Send(answer);
}

// This refers to the server's own field, which the next login changes. Copy it if the user must
// stay the same across a co_await.
const std::string& server::CurrentUser() {
    return DevServer::Instance()->ClientUserId;
}

}  // namespace game
