#pragma once
// Small tools for developers: statistics of the running program (F4), names for measurements, loading a bundle from
// this disk, and winning the next battle.

#include "engine/core/task.h"
#include "engine/scene/bundle.h"
#include "engine/scene/reference.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"

namespace game {

class StatDisplay final : public engine::Component {
public:
    engine::Ref<engine::Text> FPSDisplay, MemoryDisplay, UIDDisplay, VersionDisplay;  // each may be null
    float FPSFrequency = 1, MemFrequency = 30;                                        // seconds between updates

    void OnStart() override;

    DESCRIBE(StatDisplay, base(engine::Component),
             fields(FPSDisplay, MemoryDisplay, UIDDisplay, FPSFrequency, MemFrequency), optional(VersionDisplay))

private:
    engine::Routine CountFrames();
    engine::Routine MeasureMemory();
};

class ProfilingAssistant {
public:
    static std::string UniqueID(const std::string& name);  // "1_Map", then "2_Map"
    static void Profile(const std::string& id, float progress, const std::vector<std::string>& notes) {}
};

// Shows an object from a bundle that isn't published yet.
class AssetBundleTestLoader final : public engine::Component {
public:
    engine::Ref<engine::Object> LoadRoot;
    std::string StreamingAssetBundlePath;  // a folder, relative to the packaged files
    std::string AssetNameToLoad;

    void LoadAssetBundle();
    static engine::Async<std::shared_ptr<engine::Bundle>> LoadLocalBundleAsync(std::string path);

    DESCRIBE(AssetBundleTestLoader, base(engine::Component),
             fields(LoadRoot, StreamingAssetBundlePath, AssetNameToLoad), method(LoadAssetBundle))
};

// Changes only the client's records of the player: the server isn't told.
class DevUserDataAdjuster final : public engine::Component {
public:
    // Takes the battle after the last one won at normal difficulty, and wins it at all three difficulties.
    void CompleteNextBattle();

    void Awake() override;
    void OnDestroy() override;

    DESCRIBE(DevUserDataAdjuster, base(engine::Component), method(CompleteNextBattle))
};

// A number that a slider sets, and a text that shows it: see BoardBench.
class BoardDebugInterface final : public engine::Component {
public:
    engine::Ref<engine::Text> CurrentCountText;
    engine::Ref<engine::Slider> Slider;
    float CurrentCount = 0;
    DESCRIBE(BoardDebugInterface, base(engine::Component), fields(CurrentCountText, Slider, CurrentCount))
};
// Part of the scene "collectables", without any effect.
class RollablesTest final : public engine::Component {
    DESCRIBE(RollablesTest, base(engine::Component))
};

}  // namespace game
