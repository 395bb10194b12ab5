#pragma once
// The log of the game. The channel of each line says which part of the game wrote it.
//
//   OrvaneDebug::LogWarning("No offer has this id", OrvaneDebug::Channel::Shop);

#include <string>

#include "engine/base/ordered_map.h"
#include "engine/data/enums.h"

namespace game::OrvaneDebug {

DESCRIBED_ENUM(Channel, General, Network, Singleton, Loot, Shop, State, Time, UI, Audio, Async, Collections,
               AssetProcessing, Authentication, DataBase, Ads)

void Initialise();  // sets the colours and enables all channels; can be repeated

void Log(const std::string& message, Channel channel);
void LogWarning(const std::string& message, Channel channel);
void LogError(const std::string& message, Channel channel);

// These only change ChannelsEnabled: all channels are written anyway.
void MuteChannel(Channel channel);
void EnableChannel(Channel channel);
inline engine::OrderedMap<Channel, bool> ChannelsEnabled;

}  // namespace game::OrvaneDebug
