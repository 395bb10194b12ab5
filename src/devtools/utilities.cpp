/*
 * Small helpers for development: a display of frame rate and memory, unique names for profiling, a
 * trial load of an asset bundle, and a console object that completes battles. The display runs as
 * two endless routines, each with its own interval. The console object registers itself when it
 * awakes and has to unregister when it is destroyed.
 */
#include "devtools/utilities.h"

#include <malloc.h>
#include <unistd.h>

#include "content/util/helpers.h"
#include "data/layer/data_layer.h"
#include "devtools/console/debug_console.h"
#include "engine/base/log.h"
#include "engine/base/number.h"
#include "engine/core/clock.h"
#include "engine/scene/template.h"

using engine::Routine;

namespace game {

REGISTER(StatDisplay, AssetBundleTestLoader, DevUserDataAdjuster, BoardDebugInterface, RollablesTest)

// ---- Statistics ----

void StatDisplay::OnStart() {
    Start(CountFrames());
    Start(MeasureMemory());
    if (UIDDisplay)
        UIDDisplay->SetContent("uid: " + engine::ToText(UtilityMethods::To32BitFnv1aHash(
                                             engine::ToText(std::int64_t(gethostid())), false)));
}

Routine StatDisplay::CountFrames() {
    for (;;) {
        const uint32_t frames = engine::Clock::Frame();
        const double time = engine::Clock::RealNow();
        co_await engine::Seconds(FPSFrequency);
        // Divides by the time that really passed, since the wait can last longer than asked: 30
        // frames in 0.5 s show 60.
        const double passed = engine::Clock::RealNow() - time;
        if (FPSDisplay && passed > 0)
            FPSDisplay->SetContent(*engine::Format(
                "FPS: {0}", engine::RoundToInt(float(double(engine::Clock::Frame() - frames) / passed))));
    }
}

Routine StatDisplay::MeasureMemory() {
    for (;;) {
        // mallinfo2() counts in size_t, so it doesn't overflow at 2 GB as mallinfo() does.
        // `uordblks` leaves out large blocks that malloc maps separately. 3145728 bytes show as
        // 3.00.
        if (MemoryDisplay)
            MemoryDisplay->SetContent(*engine::Format("Mem: {0:0.00}", double(mallinfo2().uordblks) / (1 << 20)));
        co_await engine::Seconds(MemFrequency);
    }
}

// All callers share one counter, so equal names still differ: "load" twice gives "1_load" and
// "2_load".
std::string ProfilingAssistant::UniqueID(const std::string& name) {
    static int index = 0;
    return engine::ToText(++index) + "_" + name;
}

// ---- Bundles ----

void AssetBundleTestLoader::LoadAssetBundle() {
    engine::LogInfo("Test loading bundle");
    const auto bundle = engine::Bundle::Open(engine::Package().Root() / StreamingAssetBundlePath);
    if (!bundle) return;  // the log says why
    // While the bundle is open, its templates are found like those of the package.
    engine::Copy(engine::Template::Load(AssetNameToLoad), LoadRoot.Get());
}

// Takes the path by value because the routine goes on after a frame, when the caller's string may
// be gone. The result is null if the bundle can't be opened.
engine::Async<std::shared_ptr<engine::Bundle>> AssetBundleTestLoader::LoadLocalBundleAsync(std::string path) {
    co_await engine::NextFrame();
    co_return engine::Bundle::Open(path);
}

// ---- The player ----

void DevUserDataAdjuster::Awake() {
    DebugConsole::Instance()->Register(this);
}
void DevUserDataAdjuster::OnDestroy() {
    // The console may have been destroyed before this object.
    if (!DebugConsole::IsNull()) DebugConsole::Instance()->Unregister(this);
}

void DevUserDataAdjuster::CompleteNextBattle() {
    UserData& user = *DataLayer::Instance()->UserGameData;
    // Counts from the highest completed battle, so gaps below it stay: with 0, 1 and 4 completed,
    // the next is 5. The same number is then completed on all three tiers.
    const int next = user.BattleProgressT1.GetHighestSetBit() + 1;
    for (const BattleTier tier : {BattleTier::Normal, BattleTier::Hard, BattleTier::Extreme})
        user.SetBattleProgressBit(next, tier, true, MedalQuality::Gold);
}

}  // namespace game
