/*
 * Translates messages into German by replacing known English phrases inside a finished text. The
 * language comes from the device's settings, and for English the text passes through unchanged.
 * Whatever has no entry in the table, such as a path between two phrases, stays as it is.
 */
#include "app/refusal.h"

#include "engine/base/text.h"
#include "engine/platform/device.h"

namespace app {
namespace {

struct Sentence {
    std::string_view english, german;
};
// The English side must match the wording of the messages letter by letter, or the phrase stays
// English: whoever rewords a message must change it here too. The last entries are the system's
// own texts for file errors. Many entries are only parts of sentences, so that they fit around
// names of files.
constexpr Sentence kSentences[] = {
    {"The game can't start.", "Das Spiel kann nicht starten."},
    {"HOME isn't set, so there is no folder for your progress. Choose one: --data FOLDER",
     "HOME ist nicht gesetzt, daher gibt es keinen Ordner für deinen Spielstand. Wähle einen: --data ORDNER"},
    {"To use another folder: --data FOLDER", "Einen anderen Ordner wählst du so: --data ORDNER"},
    {"Building or installing the game again restores its files",
     "Baue oder installiere das Spiel neu, dann sind seine Dateien wieder da"},
    {"There is no display. To run it without a window: --headless",
     "Es gibt keinen Bildschirm. Damit es ohne Fenster läuft: --headless"},
    {"The game has crashed. Your progress is saved. If the lines above name missing or damaged files, build or install "
     "the game again.",
     "Das Spiel ist abgestürzt. Dein Spielstand ist gespeichert. Wenn darüber steht, dass Dateien fehlen oder "
     "beschädigt sind, baue oder installiere das Spiel neu."},
    {"There is no published content in", "Es fehlen die Inhalte in"},
    {"a game that is already running uses this folder", "ein Spiel, das schon läuft, benutzt diesen Ordner"},
    {"the file is damaged", "die Datei ist beschädigt"},
    {"can't be written", "lässt sich nicht schreiben"},
    {"the disk is full", "hier ist kein Platz mehr"},
    {"No such file or directory", "Datei oder Ordner fehlt"},
    {"Is a directory", "das ist ein Ordner"},
    {"Not a directory", "das ist kein Ordner"},
    {"Permission denied", "der Zugriff ist nicht erlaubt"},
    {"Read-only file system", "hier lässt sich nichts schreiben"},
    {"No space left on device", "hier ist kein Platz mehr"},
};

// Returns whether the player prefers German to English.
bool ReadsGerman() {
    if (engine::Device().language == "German") return true;
    if (engine::Device().language == "English") return false;
    // The device's own language is neither of the two, so the first of them among the others
    // decides: French, German, English gives German.
    for (const std::string& language : engine::Device().other_languages)
        if (language == "German" || language == "English") return language == "German";
    return false;
}

}  // namespace

std::string InPlayersLanguage(std::string text) {
    if (!ReadsGerman()) return text;
    // Each replacement works on the result of the one before, so no English phrase should contain
    // an earlier one.
    for (const Sentence& sentence : kSentences) text = engine::Replace(text, sentence.english, sentence.german);
    return text;
}

}  // namespace app
