#include "core/base/singleton.h"

#include <algorithm>

#include "engine/base/log.h"

namespace game {
namespace {

std::vector<engine::Ref<MonoSingletonBase>> registry;

}  // namespace

const std::vector<engine::Ref<MonoSingletonBase>>& MonoSingletonBase::ActiveMonoSingletons() {
    return registry;
}

void MonoSingletonBase::AddSingleton(MonoSingletonBase* singleton) {
    if (std::ranges::find(registry, singleton->GetLife(), &engine::Ref<MonoSingletonBase>::GetLife) == registry.end())
        registry.emplace_back(singleton);
}

void MonoSingletonBase::ClearAllSingletons() {
    const std::vector<engine::Ref<MonoSingletonBase>> all = std::exchange(registry, {});
    for (auto singleton = all.rbegin(); singleton != all.rend(); ++singleton)
        if (*singleton && !dynamic_cast<IPersistent*>(singleton->Get())) (*singleton)->ClearInstance();
}

void MonoSingletonBase::OnDestroy() {
    OnSingletonDestroy();
    std::erase_if(registry, [this](const auto& singleton) { return singleton.GetLife() == GetLife(); });
}

void MonoSingletonBase::ReportSeveral(const engine::Object& first) {
    engine::Log(engine::LogLevel::Error, "Singleton",
                "Something went really wrong " + first.Name() +
                    " - there should never be more than 1 singleton! Reopening the scene might fix it.");
}

void MonoSingletonBase::ReportAbstract(std::string_view type) {
    engine::Log(
        engine::LogLevel::Error, "Singleton",
        std::string(type) +
            " could not be created and the singleton will not be valid, ensure a valid instance is available in "
            "the scene before using. We're you trying to create an abstract type?");
}

}  // namespace game
