#include "content/global.h"

namespace game {
namespace {

const bool reset = engine::Loop::OnReload([] {
    Global::CConfig = std::make_shared<ClientConfig>();
    Global::GConfig = std::make_shared<GlobalConfig>();
    Global::SConfig = std::make_shared<ServerConfig>();
});

}  // namespace
}  // namespace game
