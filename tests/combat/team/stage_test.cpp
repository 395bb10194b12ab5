// Animations of every creature on the stage of a battle.

#include <thread>

#include "bodies/body.h"
#include "bodies/figure.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/monsters.h"
#include "data/monsters/monster_data.h"
#include "data/monsters/monster_factory.h"
#include "devtools/standalone_battle.h"
#include "engine/actor/effects.h"
#include "engine/anim/skeleton.h"
#include "engine/draw/paint_queue.h"
#include "engine/platform/device.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "engine/view/view.h"
#include "game_test.h"

using namespace game;
using engine::Object;
using engine::Skeleton;

#if __has_feature(address_sanitizer)
constexpr int kFramesApart = 8;  // saves minutes, because pictures take long with the sanitizer
#else
// Frames are counted down to 0, which is divisible by either distance, so the last frame of a clip
// is looked at in both cases.
constexpr int kFramesApart = 2;
#endif

// Enter puts one creature on an otherwise empty stage, and Seen measures it from the finished
// picture, so the checks rest on what is visible and not on the data of the skeleton. Positions
// count from the middle of the picture, to the right and upwards. At 10 units per pixel, the 216
// pixels of the screen cover 2160 units, twice the distance between the edges at -540 and 540.
class StageTest : public GameTest {
protected:
    static constexpr float kPlace = 240, kGround = 270, kEdge = 540, kTop = 960;  // as in the scene of a battle
    static constexpr int kUnits = 10;                                             // stage units per pixel

    void SetUp() override {
        GameTest::SetUp();
        engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
        auto* host = Object::Create("Host", *engine::Scene::Boot())->Add<engine::Canvas>();
        const engine::TaskHandle loading = host->Start(StandaloneBattle::LoadContent(StandaloneBattle::Look::Full));
        ASSERT_TRUE(RunUntil([&] { return !loading; }));
        engine::SetScreen({216, 384}, 100);
        stage = Object::Create("Stage", host->GetObject());
        stage->Add<engine::RectTransform>();
        stage->SetLocalScale({0.5f, 0.5f, 1});  // so that pictures also show what is beyond its edges
    }

    // The returned skeleton lives below the stage, and the next call destroys it together with its
    // place.
    Skeleton* Enter(const ContentMonsterData& species, bool is_left) {
        stage->DestroyChildren();
        Object* place = Object::Create("Place", stage);
        place->Add<engine::RectTransform>()->SetAnchoredPosition({is_left ? -kPlace : kPlace, kGround});
        auto stored = std::make_shared<MonsterInitData>();
        stored->tid = species.PID;
        stored->lvl = stored->grd = 1;
        const auto model = MonsterFactory::Instance()->LoadMonsterModelForCombatAsync(
            MonsterFactory::Instance()->GenerateMonsterData(stored), place);
        EXPECT_TRUE(RunUntil([&] { return model.IsDone(); }));
        // The shadow and the effects would leave visible pixels, too, and Seen would take them for
        // parts of the creature.
        model.Result()->Child("Shadow")->SetActive(false);
        auto* skeleton = model.Result()->GetInChildren<Skeleton>();
        skeleton->Get<engine::ActorEffects>()->SetEnabled(false);
        skeleton->SetMirrored(is_left);
        return skeleton;
    }

    // Returns the area where anything is visible, in stage units; empty if there is nothing.
    static engine::Rect Seen() {
        while (engine::PaintQueue::Unfinished() > 0) std::this_thread::yield();
        const engine::Bitmap picture = engine::View::Picture();
        int left = picture.width, right = 0, top = picture.height, bottom = 0;
        // The pixel in the top left corner serves as the colour of the background, so nothing may
        // cover that corner.
        for (int y = 0; y < picture.height; ++y)
            for (int x = 0; x < picture.width; ++x)
                if (picture.Row(y)[x] != picture.Row(0)[0])
                    left = std::min(left, x), right = std::max(right, x + 1), top = std::min(top, y), bottom = y + 1;
        if (right == 0) return {};
        // Rows count downwards but stage units upwards, so y comes from the bottom row. With a
        // height of 384 and bottom = 165, y is (192 - 165) * 10 = 270, exactly on the ground.
        return {float((left - picture.width / 2) * kUnits), float((picture.height / 2 - bottom) * kUnits),
                float((right - left) * kUnits), float((bottom - top) * kUnits)};
    }

    Object* stage = nullptr;
};

TEST_F(StageTest, CreaturesStayOnTheStageWithTheirFeetOnTheGround) {
    bool is_left = false;
    for (const auto& [pid, species] : ContentLayer::GetTableContents<ContentMonsterData>()) {
        Skeleton* creature = Enter(*species, is_left = !is_left);
        bodies::Body body;
        bodies::FindCreature(creature->Get<bodies::Figure>()->Creature())(body);
        for (const char* clip : {"idle", "wounded", "hit", "att_regular", "att_critical", "att_special", "going_ko",
                                 "going_victorious", "victorious"}) {
            SCOPED_TRACE(species->MonsterID + " " + clip);
            // Each clip starts from a short idle phase, or it would begin in the pose that the
            // clip before it left behind, such as a defeated one.
            creature->Set("idle", true);
            engine::Loop::RunFrames(10);
            creature->Set(clip);
            // If nothing is ever seen, feet stays at 960 and at_last at 0, and both checks against
            // the ground fail.
            float left = 0, right = 0, top = 0, feet = kTop;
            engine::Rect at_last;
            // A clip of half a second gives frames from 11 down to 0, which is 12 steps of 1/20
            // second, so its end is passed for certain.
            for (int frames = int(creature->Length(clip) * 20) + 1; frames >= 0; --frames) {
                engine::Loop::Step(1 / 20.0);
                if (frames % kFramesApart != 0) continue;
                const engine::Rect seen = Seen();
                if (seen.width <= 0) continue;
                left = std::min(left, seen.x), right = std::max(right, seen.x + seen.width);
                top = std::max(top, seen.y + seen.height), feet = std::min(feet, seen.y);
                // What remains of a creature that is fading out doesn't count as its last
                // position.
                if (creature->Get<engine::Graphic>()->Color().a > 0.5f) at_last = seen;
            }
            // A limb that is inactive after the clip must be one that its body hangs up as hidden.
            // Parts without an object of that name are skipped.
            for (const bodies::Body::Made& part : body.Parts()) {
                const Object* limb = creature->GetObject()->Child(part.name);
                EXPECT_TRUE(!limb || limb->ActiveSelf() || part.hung.hidden)
                    << part.name << " only belongs to a strike, and must be hidden otherwise";
            }
            EXPECT_GE(left, -kEdge);
            EXPECT_LE(right, kEdge);
            EXPECT_LE(top, kTop);
            // This is the lowest point of the whole clip, so a jump is fine as long as the
            // creature also touches the ground. The tolerance of 30 units is 3 pixels.
            EXPECT_NEAR(feet, kGround, 30);
            EXPECT_NEAR(at_last.y, kGround, 30) << "the creature must not float after its last movement";
            EXPECT_NEAR(at_last.Center().x, is_left ? -kPlace : kPlace, 100)
                << "the creature must end at its own place, also when it is defeated";
        }
    }
}

// A part can have variants for some faces: "BeakOpen" replaces "Beak" when its owner laughs.
TEST(FacesTest, EachFaceHasExactlyOneVariantOfEachPart) {
    int variants = 0;
    for (const std::string& owner : bodies::AllCreatures()) {
        bodies::Body body;
        bodies::FindCreature(owner)(body);
        for (const bodies::Body::Made& part : body.Parts()) {
            // The capital letter after the common beginning separates "BeakOpen", a variant of
            // "Beak", from an unrelated name like "Beaker". A part is no variant of itself,
            // because the name must be longer.
            const auto is_variant = [&part](const bodies::Body::Made& other) {
                return other.hung.faces != bodies::kAnyFace && other.name.size() > part.name.size() &&
                       other.name.starts_with(part.name) && std::isupper(other.name[part.name.size()]);
            };
            if (std::ranges::none_of(body.Parts(), is_variant)) continue;
            ++variants;
            using enum bodies::Face;
            for (const bodies::Face face : {Calm, Fierce, Hurt, Glad, Asleep}) {
                // The faces of a part are a set of bits, so one variant can serve several faces. A
                // count of 0 would leave a gap in the face, and 2 would draw both variants.
                const auto is_visible = [&](const bodies::Body::Made& other) {
                    return (&other == &part || is_variant(other)) && (other.hung.faces & bodies::In(face));
                };
                EXPECT_EQ(std::ranges::count_if(body.Parts(), is_visible), 1)
                    << owner << ", " << part.name << ", face " << int(face);
            }
        }
    }
    // Without this, the test would also pass if no part had any variant.
    EXPECT_GT(variants, 0);
}

// A creature is moved up if a part with a rim reaches below the ground. So lights must have no rim.
TEST(HighGradesTest, AurasAndHalosHaveNoRim) {
    int lights = 0;
    for (const std::string& creature : bodies::AllCreatures()) {
        bodies::Body body(2);
        bodies::FindCreature(creature)(body);
        for (const bodies::Body::Made& part : body.Parts())
            if (part.name == "Aura" || part.name == "Halo") {
                EXPECT_TRUE(part.rim.empty()) << creature;
                ++lights;
            }
    }
    EXPECT_GT(lights, 0);
}

// Both bodies get the same aura, but only one gets a solid part as well. The pictures of the
// lights must still agree in every pixel.
TEST(HighGradesTest, CreatureCastsNoShadowOnTheLightBehindIt) {
    bodies::Body light(2), creature(2);
    for (bodies::Body* body : {&light, &creature}) body->Aura(engine::Rgb(0xffd040));
    creature.Part("Body", {});
    creature.Stuff(bodies::Ball({0, 290}, 150, 250), {});
    for (const char* part : {"Aura", "Halo"})
        EXPECT_EQ(creature.Paint(size_t(creature.Find(part))).pixels, light.Paint(size_t(light.Find(part))).pixels)
            << part;
}
