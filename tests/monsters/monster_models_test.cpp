// The models and pictures of creatures, with the content that ships.

#include "bodies/body.h"
#include "bodies/figure.h"
#include "combat/hud/combat_visual_fx_system.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/monsters.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "data/monsters/monster_factory.h"
#include "data/rules/reward_strings.h"
#include "engine/anim/particles.h"
#include "engine/anim/skeleton.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "game_test.h"

using namespace game;
using engine::Object;

namespace {

// Fixture that puts creatures on a stage of their own. Make builds the data of a creature, and
// Stand loads its model and runs the game until loading has ended, so tests can look at the result
// at once.
class MonsterModelsTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        StartGame();
        factory = MonsterFactory::Instance();
        Object* canvas = Object::Create("Stage");
        canvas->Add<engine::Canvas>()->SetSortingOrder(50);
        auto* ground = canvas->Add<engine::Image>();
        ground->SetSprite(engine::Sprite::Parse("gradient:#4b2a74..#e8846a"));
        // The gradient is a component of the canvas itself, so Places starts without children.
        // AScreenShowsOneModelAtATime relies on this when it compares the whole list of children,
        // and it later destroys Places while the background stays.
        stage = Object::Create("Places", canvas);
        stage->Add<engine::RectTransform>();
    }
    // Builds the stored record first and then the creature from it, through the factory. All
    // creatures made here share mid 5, so a test can't tell them apart by it.
    static std::shared_ptr<MonsterData> Make(unsigned species, MonsterGrade grade = MonsterGrade::D) {
        const auto stored = UtilityMethods::GenerateMonsterInitialistionData(species, 1, int(grade), false);
        stored->mid = 5;
        return MonsterFactory::Instance()->GenerateMonsterData(stored);
    }
    // Gives the model a new place and steps the game until the load is done. Places aren't removed
    // afterwards, so in a loop the earlier models remain on the stage.
    Object* Stand(std::shared_ptr<MonsterData> monster, engine::Vec2 at) {
        Object* place = Object::Create("Place", stage);
        place->Add<engine::RectTransform>()->SetAnchoredPosition(at);
        const auto model = factory->LoadMonsterModelForCombatAsync(monster, place);
        EXPECT_TRUE(RunUntil([&] { return model.IsDone(); }));
        return model.Result().Get();
    }
    MonsterFactory* factory = nullptr;
    Object* stage = nullptr;
};

}  // namespace

TEST_F(MonsterModelsTest, EveryCreatureHasAModelAndPictures) {
    int count = 0;
    for (const auto& species : ContentLayer::GetTable<ContentMonsterData>()->GetBaseDataList()) {
        const auto monster = Make(species->PID);
        // The creatures at counts 3, 10, 17 and so on become shiny. This must happen before the
        // model is loaded, because the particles that mark a shiny creature are expected on the
        // finished model.
        monster->InitData->IsShiny = count % 7 == 3;
        // Six creatures stand in a row, 170 apart, and rows are 230 apart. For count 8 the column
        // is 2 and the row is 8 / 6 = 1, which gives x = 2 * 170 - 425 = -85 and y = 620 - 230 =
        // 390.
        Object* model = Stand(monster, {float(count % 6) * 170 - 425, 620 - float(count / 6) * 230});
        ASSERT_TRUE(model);
        model->SetLocalScale({0.45f, 0.45f, 1});
        const auto* body = model->GetInChildren<bodies::Figure>();
        EXPECT_TRUE(body && !body->Creature().empty()) << species->InterfaceName;
        // The creature is painted a second time into a bare body, whose parts have areas that can
        // be measured.
        bodies::Body painted;
        bodies::FindCreature(monster->BaseData->MonsterID)(painted);
        const engine::Rect eyes = painted.Parts().at(size_t(painted.Find("Eyes"))).area;
        // Two round eyes of height 10 that just touch are 20 wide, a ratio of 2. At a width of 16
        // they would cover each other by 4, and the check fails.
        EXPECT_GT(eyes.width, 1.6f * eyes.height) << "the eyes of " << species->InterfaceName << " overlap";
        EXPECT_TRUE(model->GetInChildren<engine::Skeleton>()->Has("att_special"));
        // Compares in both directions: a shiny creature must have particles and a plain one must
        // have none.
        EXPECT_EQ(model->GetInChildren<engine::Particles>() != nullptr, *monster->InitData->IsShiny);
        for (const engine::Sprite& picture :
             {monster->Thumbnail(), monster->ElementIcon(), monster->ClassIcon(), monster->MonsterCategoryIcon(),
              monster->GradeIcon(), monster->CollectionRarityIcon(), factory->GetMonsterCardBG(*monster),
              factory->GetMonsterCollectionRarityFrame(*monster),
              factory->GetMonsterCollectionItemRarityFrame(*monster)})
            EXPECT_TRUE(picture) << species->InterfaceName;
        ++count;
    }
    engine::Loop::RunFrames(30);
    // The controller's object is a sibling of the body or of one of its ancestors, so the search
    // goes up to the parent and down again to the figure.
    for (const auto* shiny : Object::FindAll<PlusMonsterVFXController>())
        EXPECT_TRUE(shiny->GetObject()->Parent()->GetInChildren<bodies::Figure>()->gleams);
    TakePicture("creatures");
}

TEST_F(MonsterModelsTest, ClipsOnlyMoveLimbsThatExist) {
    for (const auto& species : ContentLayer::GetTable<ContentMonsterData>()->GetBaseDataList()) {
        const Object* model = Stand(Make(species->PID), {});
        auto* skeleton = model->GetInChildren<engine::Skeleton>();
        // The capture begins after the model has loaded and is renewed for the next species, so a
        // complaint is reported under the name of the right creature.
        const engine::LogCapture log;
        for (const auto& [name, clip] : engine::ClipSet::Load(skeleton->Clips())->clips) {
            // A clip has to be set and then run for one frame before it moves limbs. A limb that
            // is missing shows up as a line in the log, which is why the text is searched below.
            skeleton->Set(name);
            engine::Loop::Step();
        }
        for (const engine::LogLine& line : log.Lines())
            EXPECT_FALSE(engine::Contains(line.text, "doesn't exist")) << species->InterfaceName << ": " << line.text;
    }
}

// A blow whose event is misspelt would never land.
TEST_F(MonsterModelsTest, EachAttackLandsAllItsBlows) {
    for (const auto& species : ContentLayer::GetTable<ContentMonsterData>()->GetBaseDataList()) {
        const auto* skeleton = Stand(Make(species->PID), {})->GetInChildren<engine::Skeleton>();
        const auto clips = engine::ClipSet::Load(skeleton->Clips());
        // Counts the events of a clip that match in all three fields; a difference in one of them
        // leaves the event out.
        const auto count = [&](const std::string& clip, const std::string& call, const std::string& text, int number) {
            return std::ranges::count_if(clips->clips.at(clip).events, [&](const engine::ClipEvent& event) {
                return event.call == call && event.text == text && event.number == number;
            });
        };
        // The total of hits is taken by call alone, then compared with the hits that also carry
        // the clip's name and that total. If a clip has three hits and one of them says 2 instead
        // of 3, the second count is 2 and the check fails.
        for (const char* clip : {"att_regular", "att_critical"}) {
            const auto& events = clips->clips.at(clip).events;
            const auto blows = std::ranges::count(events, "hit", &engine::ClipEvent::call);
            EXPECT_GT(blows, 0) << species->InterfaceName << " lands no blow in " << clip;
            EXPECT_EQ(count(clip, "hit", clip, int(blows)), blows)
                << species->InterfaceName << " has a misspelt blow in " << clip;
        }
        // The special attack is marked by a single action event instead of hits, so it isn't part
        // of the loop above.
        EXPECT_EQ(count("att_special", "action", "special", 0), 1) << species->InterfaceName;
    }
}

// The steps build on one another: traits are added to the same creature from the weakest to the
// strongest, and earlier ones stay set. Their order is therefore part of the test.
TEST_F(MonsterModelsTest, ACardsBackgroundShowsTheBestTraitOfTheCreature) {
    const auto monster = Make(0, MonsterGrade::C);
    const auto background = [&] { return factory->GetMonsterCardBG(*monster); };
    EXPECT_EQ(background(), factory->GetAtlasSprite("grade_bg_c"));
    monster->InitData->BoostHealth = 0.05f;
    EXPECT_EQ(background(), factory->GetAtlasSprite("collection_boosted_bg"));
    // An override without a picture must fall back to the next best trait, here the boost, and not
    // to an empty background.
    monster->InitData->BackgroundOverride = "no_such_picture";
    EXPECT_EQ(background(), factory->GetAtlasSprite("collection_boosted_bg"));
    monster->InitData->BackgroundOverride = "background_fire";
    EXPECT_EQ(background(), factory->GetAtlasSprite("background_fire"));
    // The override is still set at this point, so the check also proves that a shiny creature's
    // frame outranks it.
    monster->InitData->IsShiny = true;
    monster->Rarity = ContentRarity::Mythical;
    EXPECT_EQ(background(), factory->GetAtlasSprite("collection_frame_item_plus_m"));

    // Values without a picture or colour of their own give an empty sprite or the default colour.
    EXPECT_FALSE(factory->GetGradeFrame(MonsterGrade::MAX, false));
    EXPECT_FALSE(factory->GetMonsterElementBackground(ElementType::Inert));
    EXPECT_EQ(MonsterFactory::GetMonsterElementColor(ElementType::Inert), engine::Color());
    EXPECT_EQ(MonsterFactory::GetMonsterElementText(ElementType::Fire, true), "<color=#FF754DFF>Fire</color>");
    EXPECT_EQ(MonsterFactory::GetMonsterCategoryText(MonsterCategory::Beast, false), "Beast");
}

TEST_F(MonsterModelsTest, ArrowsOnIconsShowWhetherAnEffectHelps) {
    // Returns the colours of the arrow on an icon: three dots above its middle, and three below.
    const auto arrow = [&](bool opponent) {
        const engine::Bitmap& icon = factory->GetModifierIcon(ModifierType::Attack, opponent).Content()->Pixels();
        std::string dots;
        // The upper row is read first, so the first three letters of the result are the dots above
        // the middle and the last three those below it.
        for (const float y : {0.64f, 0.76f})
            for (const float x : {0.58f, 0.71f, 0.84f}) {
                // Positions are fractions of the icon's size, so the test doesn't depend on its
                // resolution. In an icon of 100 by 100 the first dot is in column 58 of row 64.
                const uint32_t dot = icon.Row(int(y * float(icon.height)))[int(x * float(icon.width))];
                const int red = dot >> 16 & 255, green = dot >> 8 & 255;
                // One colour must lead by more than 60 to count. Red 100 with green 170 gives g,
                // while red 200 with green 230 gives a dot, as white or grey would.
                dots += green > red + 60 ? 'g' : red > green + 60 ? 'r' : '.';
            }
        return dots;
    };
    // Three coloured dots in the upper row are the wide base of the arrow's head, and the single
    // one below is its shaft.
    EXPECT_EQ(arrow(false), "ggg.g.") << "a stronger attack has a green arrow that points up";
    EXPECT_EQ(arrow(true), ".r.rrr") << "a weaker attack has a red arrow that points down";
}

TEST_F(MonsterModelsTest, AScreenShowsOneModelAtATime) {
    const auto monster = Make(0);
    // Stands for a model shown earlier; loading the new one must remove it.
    Object::Create("Old", stage);
    const auto loading = factory->LoadMonsterModelForUIMonsterDataAsync(
        monster, stage, {.scaleFactor = 700, .dynamicScale = true, .layer = 5, .sortingLayer = "Layer2"});
    ASSERT_TRUE(RunUntil([&] { return loading.IsDone(); }));
    engine::Loop::RunFrames(2);
    // A Ref is kept instead of a plain pointer, because it turns false once the model has been
    // destroyed, which is checked after unloading.
    const engine::Ref<Object> model = loading.Result();
    ASSERT_EQ(stage->Children(), std::vector<Object*>{model.Get()});
    // The scale should be about -700 / 372 = -1.88, so that the larger side fills the 700 asked
    // for.
    EXPECT_NEAR(model->LocalScale().x * 372, -700, 1);  // mirrored; the model's larger side is 372
    EXPECT_EQ(model->Child("Body")->Layer(), 5);
    EXPECT_EQ(factory->GetKeyForMonster(model.Get()), monster->BaseData->PrefabResourcePath);
    engine::Loop::RunFrames(30);
    TakePicture("creature_on_screen");
    factory->UnloadMonsterModel(model.Get(), true);
    EXPECT_EQ(factory->GetKeyForMonster(model.Get()), "");
    EXPECT_FALSE(model);

    // A model that has loaded after its parent was destroyed is discarded.
    const auto late = factory->LoadMonsterModelForUIMonsterDataAsync(monster, stage, {});
    // No frame runs between the request and this line, so the parent is gone before the game steps
    // on with the load.
    stage->Destroy();
    ASSERT_TRUE(RunUntil([&] { return late.IsDone(); }));
    EXPECT_FALSE(late.Result());
}

TEST_F(MonsterModelsTest, EverySpeciesExceptBossesCanBeWonSomewhere) {
    // The places where species can be won are filled in some time after the start. Without this
    // wait the loop could find empty strings for species that do have a place.
    ASSERT_TRUE(RunUntil([] { return !ContentLayer::GetDataObject<ContentMonsterData>(0)->LocationString.empty(); }));
    for (const auto& [pid, species] : ContentLayer::GetTableContents<ContentMonsterData>())
        if (!species->IsBoss)
            EXPECT_NE(species->LocationString, "") << species->InterfaceName << " is in no hatchery and no draft";
}
