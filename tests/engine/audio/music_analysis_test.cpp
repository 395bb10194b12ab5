/*
 * Checks what AnalyseMusic reports about small scores written as JSON in the tests. Read parses
 * the text, turns it into a score and has it analysed with the instruments in kPlayers. The first
 * test looks at the tune of each strain in the form; the second looks at the remarks on leaps,
 * rubs and shrill notes, which begin with the strain and the bar.
 */
#include "engine/audio/music_analysis.h"

#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

#include "engine/audio/harmony.h"
#include "engine/data/formats.h"

using namespace engine;

namespace {

// Flute and cello sound alike here, so only their names tell them apart in the results.
const Instruments kPlayers = {{"flute", {{.source = SoundOrigin::Blown}}},
                              {"cello", {{.source = SoundOrigin::Blown}}},
                              {"drum", {{.decay = 0.2f, .drop = 3}}}};

MusicAnalysis Read(const char* text) {
    return AnalyseMusic(ReadScore(*ParseJson(text), "test"), kPlayers);
}

using Remarks = std::vector<std::string>;

}  // namespace

TEST(MusicAnalysis, DescribesTheTuneOfEachStrain) {
    const MusicAnalysis music = Read(R"({
        "bpm": 60, "step": 1, "bar": 4, "form": "A B A2", "transpose": 2,
        "strains": {
            "A": {"chords": "C | G | C | G", "tune": "C4 D4 E4 G4 | A4 G4 F4 D4 | C4 D4 E4 G4 | B4 - G4 ."},
            "B": {"chords": "F | C", "answer": "C5 -- | --"},
            "A2": {"like": "A", "tune": {"instrument": "cello"}},
            "C": {"like": "B"}
        },
        "voices": {"tune": {"instrument": "flute", "length": 0.1, "loose": 0.1}, "answer": {"instrument": "flute"}}
    })");
    ASSERT_EQ(music.strains.size(), 3u);
    const StrainAnalysis& strain = music.strains[0];
    EXPECT_EQ(strain.leaders, "flute");
    // The written range C4 to B4 is moved up by the 2 semitones of "transpose".
    EXPECT_EQ(KeyName(strain.lowest) + KeyName(strain.highest), "D4C#5");
    EXPECT_EQ(strain.highest_in, std::vector{4});
    EXPECT_EQ(strain.bars, "abac");
    EXPECT_NEAR(strain.rests, 1 / 16.0f, 0.001f);
    // The 8 is two notes a bar, on the first and third steps. D4 over the chord C falls on a
    // second step and doesn't count.
    EXPECT_NEAR(strain.fits, 6 / 8.0f, 0.001f) << "A4 and F4 don't belong to the chord G";
    // Strain B has an answer but no tune, and the answer isn't taken for one: the whole strain
    // counts as rest.
    EXPECT_EQ(music.strains[1].leaders, "");
    EXPECT_EQ(music.strains[1].bars, "..");
    EXPECT_EQ(music.strains[1].rests, 1);
    EXPECT_EQ(music.strains[2].leaders, "cello");
    EXPECT_EQ(music.strains[2].bars, "abac") << "another instrument plays the same tune";
    EXPECT_EQ(music.left_out, Remarks{"C"});
    EXPECT_FALSE(music.loops);
}

TEST(MusicAnalysis, FindsLeapsDissonancesAndShrillNotes) {
    const MusicAnalysis music = Read(R"({
        "bpm": 60, "step": 1, "bar": 4,
        "strains": {
            "A": {"tune": "C4 D5 C5 . | C4 D5 F5 . | C4 A4 F4 . | C4 . D5 .", "low": "C3 .. | D3 C#4 C4 . | ... "},
            "B": {"tune": "E7 .. | C4/C#4 D4 ..", "low": "E3 .. | C4 - - .", "drum": "F7 .. | C#4 - - ."}
        },
        "voices": {"tune": {"instrument": "flute"}, "low": {"instrument": "cello"}, "drum": {"instrument": "drum"}}
    })");
    // C4 to D5 is 14 semitones, C4 to A4 only 9. In bar 4 a rest parts C4 from D5, so that isn't a
    // leap either.
    EXPECT_EQ(music.leaps, Remarks{"A 2 C4 D5"}) << "one leap is followed by a step back, another is only a sixth";
    // D5 over C#4 is 13 semitones, C#4 over C4 is 1. D4 over the held C4 is 2 apart and passes,
    // and the drum's C#4 against D4 is ignored.
    EXPECT_EQ(music.rubs, (Remarks{"A 2 tune D5, low C#4", "B 2 tune C#4, low C4"}));
    EXPECT_EQ(music.shrill, Remarks{"B 1 tune E7"}) << "drums have no pitch";
}
