// What the builder publishes, as the game reads it.
#include "build.h"
#include "catalogue.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/creatures.h"
#include "content/loader/published_content.h"
#include "engine/base/log.h"

using namespace game;

namespace {

// Other threads read the files meanwhile.
void WaitFor(const bool& flag) {
    // Sleeps between the steps to give those threads time. 100000 rounds of 50 microseconds make
    // at least 5 seconds before it gives up. flag is a reference, so each round sees what the last
    // step changed.
    for (int i = 0; i < 100000 && !flag; ++i) {
        engine::Loop::Step();
        std::this_thread::sleep_for(std::chrono::microseconds(50));
    }
    ASSERT_TRUE(flag);
}

}  // namespace

TEST(LoadedContent, HasEveryRowOfTheCatalogue) {
    std::string name = (std::filesystem::temp_directory_path() / "content-XXXXXX").string();
    engine::Folder folder(mkdtemp(name.data()));
    const engine::Folder sources(std::string(ASSETS_FOLDER) + "/content", true);
    ASSERT_TRUE(builder::Build(sources, *builder::LoadKeys(folder, "keys.json"), folder));
    ASSERT_TRUE(OpenContent(name));
    engine::TemporaryData player;
    engine::LogCapture log;

    PublishedContent::Start();
    ContentLayer& content = *ContentLayer::Instance();
    content.Start(content.LoadContentData());
    // Start must only begin the work: the monsters arrive later, while WaitFor steps the loop. If
    // this were true already, the load would have held up the caller.
    EXPECT_FALSE(ContentLayer::GetTable<ContentMonsterData>()->IsLoaded);
    WaitFor(content.IsInitialised);

    size_t expected = 0, loaded = 0;
    for (const builder::TableFile& table : builder::TableFiles()) {
        if (!table.path.starts_with("content/")) continue;
        const auto rows = engine::ParseAsset(sources.Read(table.source).bytes, table.source);
        // The defaults under "*" aren't a record, so a file with 11 entries including them adds
        // 10.
        if (rows) expected += rows->size() - rows->contains("*");
    }
    for (const auto& [type, table] : content.ContentTables) loaded += table->GetBaseDataList().size();
    EXPECT_EQ(content.ContentTables.Size(), 40);
    EXPECT_EQ(loaded, expected);
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 0);

    // The loop is restarted before the files that its loads read are deleted.
    engine::Loop::Restart();
    std::filesystem::remove_all(name);
}
