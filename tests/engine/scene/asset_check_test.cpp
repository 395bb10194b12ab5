/*
 * Writes a package full of small faults and checks that CheckAssets lists them all in one run
 * instead of stopping at the first. Gate supplies the faults that only a component can have: an
 * empty reference and a method that no animation calls.
 */
#include "engine/scene/asset_check.h"

#include "engine/anim/animator.h"
#include "engine/scene/reference.h"
#include "scene_test.h"

using namespace engine;

namespace {

struct Gate final : Component {
    Ref<Animator> animator;
    void OnOpened() {}
    // Declares that the clip "open" has to call OnOpened. The test's gate.json has such a clip
    // without any events, which makes this a fault.
    static inline const Expects<Gate> expects{{"open", {"OnOpened"}}};
    DESCRIBE(Gate, base(Component), fields(animator), method(OnOpened))
};
REGISTER(Gate)

}  // namespace

using AssetCheckTest = SceneTest;

TEST_F(AssetCheckTest, ReportsAllFaultsAtOnce) {
    Write("scenes/castle.json", R"([{"name": "Gate", "Gate": {}, "Animator": {"clips": "gate"}}])");
    Write("templates/door.json", R"({"Knob": {}})");
    // "shut" uses the move "slam", which the empty moves.json below doesn't define.
    Write("animations/gate.json", R"({"clips": {"open": {"length": 1}, "shut": {"moves": ["slam"]}}})");
    Write("animations/moves.json", "{}");
    // The only clip in knight.json is "hit", so "snore" can't be the first.
    Write("templates/knight.json", R"({"Skeleton": {"clips": "knight", "first": "snore"}})");
    Write("animations/knight.json", R"({"clips": {"hit": {"events": [{"at": 0, "call": "fx", "text": "clang"}]}}})");
    Write("tables/prices.json", "{]");
    Write("images/moat.png", "no picture");
    // Lies outside the asset folders and must not add a fault.
    Write("notes.txt", "not an asset");
    const std::vector<std::string> faults = CheckAssets();
    const auto has = [&](std::string_view part) {
        return std::ranges::any_of(faults, [&](const std::string& fault) { return fault.find(part) != fault.npos; });
    };
    for (const char* part :
         {"scenes/castle.json: Gate: nothing calls 'OnOpened'",
          "scenes/castle.json: Gate: Gate: \"animator\" is missing",
          "templates/door.json: door: there is no component 'Knob'",
          "gate/shut: uses the clip 'slam', which doesn't exist", "tables/prices.json: parse error", "moat.png",
          "'knight' has no clip 'snore' to start with", "hit: there is no effect 'clang'"})
        EXPECT_TRUE(has(part)) << part;
    // One fault for each part above, so nothing is reported twice or without cause.
    EXPECT_EQ(faults.size(), 8);
}
