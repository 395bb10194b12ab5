/*
 * Checks that preferences keep their values and types in preferences.json, and that a file which
 * can't be used is never lost. Values are set in memory and reach the disk with Save or
 * SaveChanges; data.Open() then acts as a restart that reads the file anew. Damaged content is
 * moved aside, whereas a file that can't be read at all blocks saving.
 */
#include "engine/platform/preferences.h"

#include <thread>

#include "engine/base/log.h"
#include "engine/platform/refusals.h"
#include "engine/platform/temporary_data.h"

using namespace engine;

TEST(Preferences, SurviveARestart) {
    TemporaryData data;
    Preferences::SetInt("number", -7);
    Preferences::SetFloat("Volume_Music", 0.1f);
    // A whole number must come back as a float. If it were read as an int, GetFloat would return
    // the default.
    Preferences::SetFloat("whole", 1);
    Preferences::SetText("name", "Zoë \"the\" second\n");
    Preferences::SetText("gone", "x");
    Preferences::Delete("gone");
    Preferences::SaveChanges();
    data.Open();

    EXPECT_EQ(Preferences::GetInt("number"), -7);
    // The default of 1 differs from the stored value, so a lost entry can't pass. The comparison
    // is exact: writing 0.1f as text must not change it.
    EXPECT_EQ(Preferences::GetFloat("Volume_Music", 1), 0.1f);
    EXPECT_EQ(Preferences::GetFloat("whole"), 1);
    EXPECT_EQ(Preferences::GetText("name"), "Zoë \"the\" second\n");
    EXPECT_FALSE(Preferences::Has("gone"));
}

TEST(Preferences, ValuesOfAnotherTypeGiveTheDefault) {
    TemporaryData data;
    Preferences::SetInt("number", 7);
    EXPECT_EQ(Preferences::GetFloat("number", 0.5f), 0.5f);
    EXPECT_EQ(Preferences::GetText("number", "none"), "none");
    EXPECT_EQ(Preferences::GetInt("absent", 3), 3);
    // Setting a key again may change its type; the earlier int is gone.
    Preferences::SetText("number", "seven");
    EXPECT_EQ(Preferences::GetInt("number", 3), 3);
    EXPECT_TRUE(Preferences::Has("number"));

    // 3000000000 is above the largest int, 2147483647, and gives the default instead of wrapping
    // around. Neither it nor the list spoils the other entries.
    ASSERT_TRUE(PlayerData().Write("preferences.json", R"({"large": 3000000000, "list": [1], "good": 5})"));
    data.Open();
    EXPECT_EQ(Preferences::GetInt("large", 3), 3);
    EXPECT_EQ(Preferences::GetInt("list", 3), 3);
    EXPECT_EQ(Preferences::GetInt("good", 3), 5);
}

TEST(Preferences, DamagedFileIsRenamedAndKept) {
    // Cut off in the middle, empty, and valid JSON that isn't an object.
    for (const char* broken : {"{\"a\": 1", "", "[1]"}) {
        TemporaryData data;
        ASSERT_TRUE(PlayerData().Write("preferences.json", broken));
        LogCapture log;
        // The file is read on this first use, so the damaged one has to be written before, and the
        // log captured.
        EXPECT_FALSE(Preferences::Has("a"));
        EXPECT_TRUE(log.Has("preferences.json"));
        Preferences::SetInt("b", 2);
        EXPECT_TRUE(Preferences::Save());
        EXPECT_EQ(PlayerData().Read("preferences.broken.json").bytes, broken);
    }
}

TEST(Preferences, UnreadableFileIsNeitherReplacedNorRenamed) {
    TemporaryData data;
    // A folder in place of the file can't be read by anyone, not even root.
    std::filesystem::create_directory(data.Root() / "preferences.json");
    LogCapture log;
    EXPECT_EQ(Preferences::Check().text, (data.Root() / "preferences.json: Is a directory").string());
    Preferences::SetInt("a", 1);
    // Saving is refused because the old content is unknown and would be overwritten.
    EXPECT_FALSE(Preferences::Save());
    EXPECT_TRUE(std::filesystem::is_directory(data.Root() / "preferences.json"));
}

// Otherwise wrong file permissions would cost players their settings, and guests even their identity.
TEST(Preferences, FileWithoutReadPermissionIsLeftAlone) {
    TemporaryData data;
    // Lets the other user enter and write to the folder, so that only the file's own permissions
    // stand in the way.
    std::filesystem::permissions(data.Root(), std::filesystem::perms(0777));
    Preferences::SetInt("a", 1);
    ASSERT_TRUE(Preferences::Save());
    std::filesystem::permissions(data.Root() / "preferences.json", std::filesystem::perms(0));
    data.Open();
    {
        const WithoutRootsRights rights;
        EXPECT_EQ(Preferences::Check().problem, FileProblem::Refused);
        Preferences::SetInt("a", 2);
        EXPECT_FALSE(Preferences::Save());
    }
    std::filesystem::permissions(data.Root() / "preferences.json", std::filesystem::perms(0644));
    data.Open();
    // The value from before: the 2 set without read permission never reached the file.
    EXPECT_EQ(Preferences::GetInt("a"), 1);
}

TEST(Preferences, FailedSaveIsLoggedOnceAndCanBeRepeated) {
    TemporaryData data;
    std::filesystem::create_directory(data.Root() / "preferences.json.unfinished");  // makes the write fail
    LogCapture log;
    Preferences::SetInt("a", 1);
    // SaveChanges is called in every frame, so an error logged each time would flood the log.
    for (int frame = 0; frame < 100; ++frame) {
        Preferences::SaveChanges();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_EQ(log.Count(LogLevel::Error), 1);
    EXPECT_FALSE(Preferences::Save());

    std::filesystem::remove(data.Root() / "preferences.json.unfinished");
    // The failed attempts kept the value in memory, so it can be saved once the obstacle is gone.
    EXPECT_TRUE(Preferences::Save());
    data.Open();
    EXPECT_EQ(Preferences::GetInt("a"), 1);
}
