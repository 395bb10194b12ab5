#pragma once
// Connections to other machines. The game can be played without them. Calls may complete in any order.

#include <string>
#include <vector>

#include "services/service.h"

namespace services {

class Network : public Service {
public:
    static Network& Instance();

    // Returns the IP addresses of a host. The host may also be an IP address.
    virtual Async<std::vector<std::string>> Resolve(std::string host) = 0;

    // Returns the milliseconds until the machine responds, at least 1. Fails if that takes more than two seconds.
    virtual Async<int> Ping(std::string address) = 0;

    // Connects to a host and returns the text that it sends. The text's bytes must follow its length, which is sent in
    // groups of 7 bits, the lowest first. The eighth bit of each byte says whether another group follows.
    virtual Async<std::string> Receive(std::string host, int port) = 0;
};

}  // namespace services
