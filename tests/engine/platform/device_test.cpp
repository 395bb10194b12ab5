/*
 * Checks what the engine knows about the machine it runs on, from the clipboard to the language.
 * ReadDevice fills the Device() facts that the whole process shares, so the tests that call it
 * copy these facts first and put them back at the end. The language test does the same with four
 * environment variables.
 */
#include "engine/platform/device.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <map>

#include "engine/platform/locale.h"

using namespace engine;

TEST(Device, RemembersTheAddressAndTheClipboardWithoutAWindow) {
    EXPECT_TRUE(OpenAddress("https://example.org/help"));
    EXPECT_EQ(LastOpenedAddress(), "https://example.org/help");
    SetClipboard("ABC-123");
    EXPECT_EQ(Clipboard(), "ABC-123");
}

TEST(Device, ReadsMemoryLanguageAndModelOfThisMachine) {
    const DeviceFacts before = Device();
    ReadDevice();
    EXPECT_GT(Device().memory_megabytes, 100);
    EXPECT_NE(Device().language, "");
    EXPECT_NE(Device().model, "");
    Device() = before;
}

TEST(Device, UsesTheLanguageThatTheUserPrefers) {
    const DeviceFacts before = Device();
    // The keys compare as pointers, which works because both loops take them from the same names
    // array.
    std::map<const char*, std::string> kept;
    const auto set = [](const char* name, const std::string& value) {
        value.empty() ? unsetenv(name) : setenv(name, value.c_str(), 1);
    };
    const char* const names[] = {"LANGUAGE", "LC_ALL", "LC_MESSAGES", "LANG"};
    // An unset variable is kept as "", which set() turns into unsetenv.
    for (const char* name : names) kept[name] = std::getenv(name) ? std::getenv(name) : "";
    struct Case {
        std::string settings[4], language, next;
    };
    // Settings stand in the order of names. LC_ALL=it_IT beats fr_FR and de_DE. LANGUAGE "nds:de"
    // gives nds with German next, but plain "C" in LC_ALL switches LANGUAGE off, while "C.UTF-8"
    // doesn't.
    for (const Case& each :
         {Case{{"", "", "", "de_CH.UTF-8"}, "German", ""}, Case{{"", "", "fr_FR", "de_DE"}, "French", ""},
          Case{{"", "it_IT", "fr_FR", "de_DE"}, "Italian", ""},
          Case{{"nds:de", "", "", "en_US.UTF-8"}, "nds", "German"}, Case{{"de", "C.UTF-8", "", ""}, "German", ""},
          Case{{"de", "C", "", "de_DE"}, "English", ""}, Case{{"", "", "", ""}, "English", ""}}) {
        for (int i = 0; i < 4; ++i) set(names[i], each.settings[i]);
        ReadDevice();
        EXPECT_EQ(Device().language, each.language);
        EXPECT_EQ(Device().other_languages.empty() ? "" : Device().other_languages.front(), each.next);
    }
    set("LANGUAGE", "de");
    set("LANG", "de_CH.UTF-8@euro");
    // LC_ALL and LC_MESSAGES are still unset from the last case. Encoding and modifier are cut
    // off, so "de_CH.UTF-8@euro" becomes de and CH.
    EXPECT_EQ(PreferredLocales(), (std::vector<Locale>{{"de", ""}, {"de", "CH"}}));
    for (const char* name : names) set(name, kept[name]);
    Device() = before;
}
