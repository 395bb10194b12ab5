/*
 * Holds the client, global and server configurations, which begin with defaults and are replaced
 * as their files arrive. Each load assigns the shared pointer only after reading has succeeded, so
 * code that copied the old pointer still has a complete configuration.
 */
#include "content/global.h"

#include "content/config/client_config.h"
#include "content/config/global_config.h"
#include "content/config/server_config.h"
#include "content/loader/data_loader.h"

namespace game {

SYSTEM(Global)

std::shared_ptr<ClientConfig> Global::CConfig = std::make_shared<ClientConfig>();
std::shared_ptr<GlobalConfig> Global::GConfig = std::make_shared<GlobalConfig>();
std::shared_ptr<ServerConfig> Global::SConfig = std::make_shared<ServerConfig>();

namespace {

// These pointers are static, so values loaded before a reload would otherwise carry over into the
// next run.
const bool reset = engine::Loop::OnReload([] {
    Global::CConfig = std::make_shared<ClientConfig>();
    Global::GConfig = std::make_shared<GlobalConfig>();
    Global::SConfig = std::make_shared<ServerConfig>();
});

}  // namespace

engine::Async<void> Global::LoadCConfig() {
    CConfig = co_await DataLoader::Instance()->StreamBsonDataAsync<ClientConfig>("config/ClientConfig.bde.encrypted");
}
engine::Async<void> Global::LoadGConfig() {
    GConfig = co_await DataLoader::Instance()->StreamBsonDataAsync<GlobalConfig>("config/GlobalConfig.bde.encrypted");
}
engine::Async<void> Global::LoadSConfig() {
    constexpr const char* kFile = "config/global_server_config.json";
    const std::string text = co_await DataLoader::Instance()->StreamJsonDataAsync(kFile);
    // Merges into a new object with defaults, so damaged JSON can't leave SConfig half changed.
    const auto config = std::make_shared<ServerConfig>();
    if (!engine::MergeJson(*config, text, kFile)) DataLoader::Fail(std::string(kFile) + ": damaged");
    SConfig = config;
}

}  // namespace game
