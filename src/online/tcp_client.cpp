/*
 * Fetches the game server's address at the start: OnStart passes the server from the build
 * settings to LookUp, which awaits one text of the form domain|port and puts its two parts into
 * the public fields.
 */
#include "online/tcp_client.h"

#include "content/config/build_settings.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "services/network.h"

namespace game {

SYSTEM(TCPClient)

namespace {

constexpr int kLookupPort = 4443;

}  // namespace

void TCPClient::OnStart() {
    if (const std::string& server = BuildSettings::Current().LookupServer; !server.empty()) LookUp(server, kLookupPort);
}

engine::Async<void> TCPClient::LookUp(std::string server, int port) {
    const engine::Ref<TCPClient> self = this;
    try {
        const std::string answer = co_await services::Network::Instance().Receive(server, port);
        const std::vector<std::string> parts = engine::Split(answer, '|', engine::Empty::Drop);
        // The component may be gone once the reply arrives, so self is tested before a field is
        // written. Split drops empty parts, so "host|" has one part and is ignored.
        if (!self || parts.size() != 2) co_return;
        ConnectionDomain = parts[0];
        const std::optional<int> number = engine::ParseNumber<int>(parts[1]);
        if (!number || *number < 1 || *number > 65'535) throw services::ServiceError(parts[1] + " isn't a port");
        ConnectionPort = *number;
    } catch (const services::ServiceError& error) {
        engine::LogWarning(std::string("The address of the game server can't be looked up: ") + error.what());
    }
}

}  // namespace game
