/*
 * Passes the game's messages to the engine's log, tagged with the name of their channel. The three
 * Log functions differ only in the level they hand to Write. Initialise ties a colour to the same
 * names, so the tag is what connects a line to its colour.
 */
#include "core/log/orvane_debug.h"

#include "engine/base/log.h"
#include "engine/base/log_color.h"

namespace game {
namespace {

// Red, green and blue from 0 to 1. Collections and Ads have no entry, so Initialise sets no colour
// for them.
constexpr std::pair<OrvaneDebug::Channel, engine::Color> kColors[] = {
    {OrvaneDebug::Channel::General, {0.75f, 0.75f, 0.75f}},
    {OrvaneDebug::Channel::Network, {0, 1, 1}},
    {OrvaneDebug::Channel::Singleton, {0.56f, 0.43f, 0.78f}},
    {OrvaneDebug::Channel::Loot, {1, 0.518f, 0}},
    {OrvaneDebug::Channel::State, {0.2588f, 0.957f, 0.537f}},
    {OrvaneDebug::Channel::Time, {0.0745f, 0.49f, 0}},
    {OrvaneDebug::Channel::UI, {0, 0.55f, 0.55f}},
    {OrvaneDebug::Channel::Audio, {1, 0.1418f, 0.898f}},
    {OrvaneDebug::Channel::Shop, {1, 0, 0}},
    {OrvaneDebug::Channel::AssetProcessing, {0, 0, 1}},
    {OrvaneDebug::Channel::Authentication, {0, 1, 1}},
    {OrvaneDebug::Channel::DataBase, {0, 1, 1}},
    {OrvaneDebug::Channel::Async, {0, 1, 1}},
};

void Write(engine::LogLevel level, const std::string& message, OrvaneDebug::Channel channel) {
    engine::Log(level, engine::EnumName(channel), message);
}

}  // namespace

void OrvaneDebug::Initialise() {
    // Calling this again also undoes every earlier MuteChannel.
    ChannelsEnabled.Clear();
    for (const auto& [channel, color] : kColors) engine::SetLogColor(engine::EnumName(channel), color);
    // Goes through the enum and not the colour table, so channels without a colour are enabled
    // too.
    for (const Channel channel : engine::EnumValues<Channel>()) ChannelsEnabled[channel] = true;
}

void OrvaneDebug::Log(const std::string& message, Channel channel) {
    Write(engine::LogLevel::Info, message, channel);
}
void OrvaneDebug::LogWarning(const std::string& message, Channel channel) {
    Write(engine::LogLevel::Warning, message, channel);
}
void OrvaneDebug::LogError(const std::string& message, Channel channel) {
    Write(engine::LogLevel::Error, message, channel);
}

void OrvaneDebug::MuteChannel(Channel channel) {
    ChannelsEnabled[channel] = false;
}
void OrvaneDebug::EnableChannel(Channel channel) {
    ChannelsEnabled[channel] = true;
}

}  // namespace game
