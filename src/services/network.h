#pragma once
// Addresses of other machines: which a name has, how far away they are, and what one says when it is called. The game
// itself needs none of this to play.

#include <string>
#include <vector>

#include "services/service.h"

namespace services {

class Network : public Service {
public:
    static Network& Instance();

    // The addresses of a host, as texts. That of an address is itself.
    virtual Async<std::vector<std::string>> Resolve(std::string host) = 0;

    // Milliseconds until it answers, at least 1. Fails when it doesn't within two seconds.
    virtual Async<int> Ping(std::string address) = 0;

    // Calls a host and takes the one text that it says: its length in groups of 7 bits, the lowest first, and its
    // bytes.
    virtual Async<std::string> Hear(std::string host, int port) = 0;
};

}  // namespace services
