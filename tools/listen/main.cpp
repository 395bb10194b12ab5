// Measures the sounds of the game. Can also describe its music as text, and write sounds and music as WAV files.

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <string>
#include <vector>

#include "../arguments.h"
#include "engine/audio/harmony.h"
#include "engine/audio/music_analysis.h"
#include "engine/audio/render.h"
#include "engine/audio/sound_check.h"
#include "engine/audio/sound_table.h"
#include "engine/base/text.h"
#include "engine/platform/files.h"

namespace {

// Main hands this to Arguments. The limits of -3 LUFS and 15 % stand in PrintPage as plain
// numbers, so text and code must be changed together.
constexpr char kHelp[] = R"(Measures the sounds of the game, and reports faults.

  build/listen                         all sounds, one per line
  build/listen battle                  only those with this in their name
  build/listen --read music/battle     also describes pieces of music as text, and lists possible weaknesses
  build/listen --strain B music/lake   only this strain of a piece; also with --read or --wav
  build/listen --wav FOLDER ui/press   also writes the sounds as WAV files

The columns after the length: the peak (1 is the maximum), the loudness (LUFS), and that of the loudest moment.

--read prints a table for each piece, with a line for each strain, in the order in which they are played:
  from      when it begins
  LUFS      how much louder it is than the whole piece. Below -3 it can't be heard under the effects of a fight
  tune      the instruments that play the tune: the voices whose names begin with "tune"
  range     the lowest and the highest note of the tune
  highest   the highest note, and in which bars it occurs. Best is only once, and late
  rests     share of the time without a tune. Best is at least 15 %
  fits      share of the tune's notes on strong beats that belong to the chord
  bars      a letter for each bar: the same letter for the same tune, "." for none
Below the table are the possible weaknesses. "B 3" is the third bar of strain B.
)";

// Empty members mean that nothing was asked for: without a part all sounds are taken, without a
// strain the whole sound, and without a folder no WAV files are written.
struct Wishes {
    std::string part, strain;
    std::filesystem::path folder;
    bool reads = false;
};

// Returns false if the folder can't be created, or if --wav was followed by the name of a sound instead of a folder.
bool MakeFolder(const Wishes& wishes, const std::vector<std::string>& sounds) {
    // After "--wav ui/press" the sound's name has landed in the folder and the part is still
    // empty. So if the folder occurs in the name of a sound, it was probably meant as one. Whoever
    // names a sound as well may call the folder anything.
    const std::string folder = wishes.folder.string();
    const auto is_meant = [&](const std::string& sound) { return sound.find(folder) != sound.npos; };
    // create_directories also returns false if the folder exists already, so its result is ignored
    // and is_directory decides. Both take the error code so that they don't throw.
    std::error_code error;
    if (wishes.part.empty() && std::ranges::any_of(sounds, is_meant))
        std::fprintf(stderr, "The folder is missing: --wav FOLDER %s\n", folder.c_str());
    else if (std::filesystem::create_directories(wishes.folder, error); !std::filesystem::is_directory(folder, error))
        std::fprintf(stderr, "Can't create the folder %s\n", folder.c_str());
    else
        return true;
    return false;
}

// If this fails, it removes the file and ends the program: half a file would sound like a fault in the music.
void WriteWav(const std::filesystem::path& folder, std::string name, const engine::Recording& recording) {
    // A slash would lead into a subfolder that nobody has created: "music/lake B" becomes
    // "music-lake-B.wav".
    for (char& letter : name)
        if (letter == '/' || letter == ' ') letter = '-';
    const std::filesystem::path path = folder / (name + ".wav");
    std::ofstream file(path, std::ios::binary);
    // Writes the first bytes of the number as they lie in memory. WAV wants the lowest byte first,
    // so this relies on a little-endian machine.
    const auto put = [&](uint32_t value, int size) { file.write(reinterpret_cast<const char*>(&value), size); };
    const auto size = uint32_t(recording.frames.size() * sizeof(engine::StoredFrame));
    file << "RIFF";
    // This size counts what follows it: 4 bytes for "WAVE", 24 for the format chunk and 8 for the
    // head of the data chunk make 36, and then come the samples.
    put(36 + size, 4);
    file << "WAVEfmt ";
    // The length of the chunk, 1 for plain PCM, two channels, the rate, bytes per second, bytes
    // per frame and bits per sample. Two channels of 16 bits make 4 bytes, so a rate of 48000
    // gives 192000 bytes per second. StoredFrame must keep this layout.
    put(16, 4), put(1, 2), put(2, 2), put(uint32_t(recording.rate), 4), put(uint32_t(recording.rate) * 4, 4), put(4, 2),
        put(16, 2);
    file << "data";
    put(size, 4);
    file.write(reinterpret_cast<const char*>(recording.frames.data()), size);
    // Closing writes out what is still buffered, so the test below also notices a disk that became
    // full at the very end. A file that couldn't be opened fails the same test.
    file.close();
    if (file) return;
    std::fprintf(stderr, "Can't write %s\n", path.c_str());
    std::error_code error;
    std::filesystem::remove(path, error);
    std::exit(1);
}

// ---- Music as text ----

std::string InFours(const std::string& bars) {
    // Sets the letters in groups that are easy to count: "ABACABAD" becomes "ABAC ABAD". The last
    // group may be shorter.
    std::string text;
    for (size_t i = 0; i < bars.size(); i += 4) text += (i > 0 ? " " : "") + bars.substr(i, 4);
    return text;
}

std::string HighestOf(const engine::StrainAnalysis& strain) {
    std::vector<std::string> bars;
    // The analysis lists each bar that reaches the highest note, so the text ends like "in 3,7".
    for (const int bar : strain.highest_in) bars.push_back(engine::ToText(bar));
    return engine::KeyName(strain.highest) + " in " + engine::Join(bars, ",");
}

void PrintRemarks(const char* title, const std::vector<std::string>& remarks) {
    // Keeps a line readable: of 11 remarks, 8 are printed, followed by "; and 3 more".
    constexpr size_t most = 8;
    if (remarks.empty()) return;
    const std::vector<std::string> first(remarks.begin(), remarks.begin() + long(std::min(most, remarks.size())));
    std::printf("  %s: %s", title, engine::Join(first, "; ").c_str());
    if (remarks.size() > most) std::printf("; and %zu more", remarks.size() - most);
    std::printf("\n");
}

// Prints the table of a piece, and its possible weaknesses. Returns how many strains are too soft.
int PrintPage(const engine::MusicAnalysis& music, const engine::Recording& recording, float loudness) {
    std::vector<std::string> soft, tops;
    float rests = 0, length = 0;
    std::printf("  %-7s %5s %5s  %-20s %-8s %-11s %6s %6s  %s\n", "strain", "from", "LUFS", "tune", "range", "highest",
                "rests", "fits", "bars");
    for (const engine::StrainAnalysis& strain : music.strains) {
        const bool is_led = !strain.leaders.empty();
        // The strain is cut out of the recording of the whole piece, so the recording must start
        // where the piece does. The result is relative: -4 means 4 LUFS softer than the piece.
        const float beside =
            engine::MeasureSound(engine::PartOf(recording, strain.start, strain.length), false).loudness - loudness;
        std::printf("  %-7s %2d:%02d %+5.1f  %-20s %-8s %-11s %4.0f %% %4.0f %%  %s\n", strain.name.c_str(),
                    int(strain.start) / 60, int(strain.start) % 60, double(beside),
                    is_led ? strain.leaders.c_str() : "none",
                    is_led ? (engine::KeyName(strain.lowest) + "-" + engine::KeyName(strain.highest)).c_str() : "",
                    is_led ? HighestOf(strain).c_str() : "", double(100 * strain.rests), double(100 * strain.fits),
                    InFours(strain.bars).c_str());
        // Weighted by length, as a short strain says little about the piece: 10 s with 40 % rests
        // and 30 s with none make 4 s of 40, or 10 %.
        rests += strain.rests * strain.length;
        length += strain.length;
        if (beside < -3) soft.push_back(strain.name);
        // In a strain of 8 bars, a highest note in bar 4 still counts as early, and one in bar 5
        // as late. The first bar in the list is read only for strains with a tune.
        if (is_led && (strain.highest_in.size() > 1 || strain.highest_in[0] <= int(strain.bars.size()) / 2))
            tops.push_back(strain.name + " " + HighestOf(strain));
    }
    PrintRemarks("too soft for a fight", soft);
    // Multiplying avoids a division by zero: without any strains both sides are 0 and the remark
    // is left out.
    if (rests < 0.15f * length)
        std::printf("  hardly any rests: there is a tune %.0f %% of the time\n", 100 - double(100 * rests / length));
    PrintRemarks("highest note more than once, or early", tops);
    PrintRemarks("semitones that sound together", music.rubs);
    PrintRemarks("leaps without a step back", music.leaps);
    PrintRemarks("shrill", music.shrill);
    PrintRemarks("never played, as they aren't in the form", music.left_out);
    if (!music.loops) std::printf("  is played only once: it has no \"loop\"\n");
    std::printf("\n");
    // Just the soft strains count as faults and so affect the exit code; the other remarks are for
    // the reader to judge.
    return int(soft.size());
}

engine::MusicAnalysis OnlyStrain(engine::MusicAnalysis music, const std::string& strain) {
    std::erase_if(music.strains, [&](const engine::StrainAnalysis& other) { return other.name != strain; });
    // Remarks begin with the strain's name and a space. With the space, "B 3" stays for strain B,
    // but a remark about a strain "B2" goes.
    for (std::vector<std::string>* remarks : {&music.rubs, &music.leaps, &music.shrill})
        std::erase_if(*remarks, [&](const std::string& remark) { return !remark.starts_with(strain + " "); });
    // Strains that are never played have nothing to do with the one that was asked for.
    music.left_out.clear();
    return music;
}

// ---- Sounds ----

void PrintLine(const std::string& name, const engine::SoundMeasurement& heard, const std::string& fault) {
    // The widths must match those of the heading in main, or the columns drift apart.
    std::printf("%-40s %7.2f %6.2f %7.1f %7.1f %s\n", name.c_str(), double(heard.seconds), double(heard.peak),
                double(heard.loudness), double(heard.loudest), fault.c_str());
}

// Counts the lines printed, and the faults: of sounds, strains that are too soft, and sounds that
// couldn't be found.
struct Count {
    int heard = 0, faults = 0;
};

void ListenTo(const std::string& name, engine::SoundClip& clip, const Wishes& wishes, Count& count) {
    const engine::SoundData data = clip.Data();
    const engine::SoundMeasurement heard = engine::MeasureSound(clip);
    std::string fault = engine::FaultOf(heard);
    // The second test is asked only if the first found nothing, so a sound adds at most one fault
    // here, however many it has.
    if (fault.empty()) fault = engine::FindTwinFault(name);
    count.faults += !fault.empty();

    const auto written = engine::FindWrittenSound(name);
    engine::MusicAnalysis music;
    // Without bars there is nothing to analyse. The analysis then stays empty, and --read prints
    // no table for the sound.
    if (written && written->score.bar > 0) music = engine::AnalyseMusic(written->score, *written->instruments);
    // Takes music by reference, because it may be cut down to one strain between here and the
    // call.
    const auto show = [&](const std::string& title, const engine::Recording& recording,
                          const engine::SoundMeasurement& measured) {
        ++count.heard;
        // The fault was found in the whole sound, so a line about one strain leaves that column
        // empty.
        PrintLine(title, measured, wishes.strain.empty() ? fault : "");
        // The table gets the whole recording and its loudness even if one strain is shown: strains
        // are found by their start within the piece, and compared with all of it.
        if (wishes.reads && !music.strains.empty()) count.faults += PrintPage(music, data.Get(), heard.loudness);
        if (!wishes.folder.empty()) WriteWav(wishes.folder, title, recording);
    };
    if (wishes.strain.empty()) {
        // A piece without this strain prints no line and isn't counted as heard, which lets main
        // say that nothing was found.
        show(name, data.Get(), heard);
    } else if (music = OnlyStrain(std::move(music), wishes.strain); !music.strains.empty()) {
        const engine::StrainAnalysis& first = music.strains.front();
        const engine::Recording part = engine::PartOf(data.Get(), first.start, first.length);
        show(name + " " + first.name, part, engine::MeasureSound(part, false));
    }
    // Comes last, as the table and the WAV file still read the recording.
    clip.ReleaseData();
}

}  // namespace

int main(int argc, char** argv) {
    Wishes wishes;
    Arguments words(argc, argv, kHelp);
    while (words.Next()) {
        if (words.Is("--read")) wishes.reads = true;
        if (words.Is("--strain B")) wishes.strain = words.Text();
        if (words.Is("--wav FOLDER")) wishes.folder = words.Text();
        // The first name wins: once the part is filled, later ones don't replace it.
        if (wishes.part.empty() && words.IsValue()) wishes.part = words.Text();
    }
    if (!engine::OpenPackage(ASSETS_FOLDER) || !engine::LoadSounds(engine::Package())) return 1;
    const std::vector<std::string> names = engine::SoundNames();
    // Needs the names of the sounds, so it follows their loading. It must come before the first
    // sound, since WriteWav expects the folder to exist.
    if (!wishes.folder.empty() && !MakeFolder(wishes, names)) return 2;

    Count count;
    std::printf("%-40s %7s %6s %7s %7s\n", "sound", "seconds", "peak", "LUFS", "loudest");
    for (const std::string& name : names) {
        // An empty part is found in every name, so without one nothing is skipped.
        if (name.find(wishes.part) == name.npos) continue;
        if (const auto clip = engine::FindSound(name))
            ListenTo(name, *clip, wishes, count);
        else
            ++count.faults;  // the log says what is wrong with it
    }
    // A sound that matched but couldn't be found has raised the faults, so this message appears
    // only if nothing matched, or no match had the strain or a fault.
    if (count.heard == 0 && count.faults == 0) {
        const std::string strain = wishes.strain.empty() ? "" : " with a strain " + wishes.strain;
        std::fprintf(stderr, "There is no sound \"%s\"%s\n", wishes.part.c_str(), strain.c_str());
        return 2;
    }
    // Becomes exit code 1 if there were faults and 0 if not; 2 is kept for wishes that can't be
    // met.
    return count.faults > 0;
}
