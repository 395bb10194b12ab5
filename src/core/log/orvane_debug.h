#pragma once
// The log of the game: each line tells by its channel, in the channel's colour, whom it is about.
//
//   OrvaneDebug::LogWarning("No offer has this id", OrvaneDebug::Channel::Shop);

#include <string>

#include "engine/base/ordered_map.h"
#include "engine/data/enums.h"

namespace game::OrvaneDebug {

DESCRIBED_ENUM(Channel, General, Network, Singleton, Loot, Shop, State, Time, UI, Audio, Async, Collections,
               AssetProcessing, Authentication, DataBase, Ads)

void Initialise();  // colours, and all channels on; harmless when repeated

void Log(const std::string& message, Channel channel);
void LogWarning(const std::string& message, Channel channel);
void LogError(const std::string& message, Channel channel);

// For tools that show the log. What is written doesn't depend on it.
void MuteChannel(Channel channel);
void EnableChannel(Channel channel);
inline engine::OrderedMap<Channel, bool> ChannelsEnabled;

}  // namespace game::OrvaneDebug
