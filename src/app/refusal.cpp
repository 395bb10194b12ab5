#include "app/refusal.h"

#include "engine/base/text.h"
#include "engine/platform/device.h"

namespace app {
namespace {

struct Sentence {
    std::string_view english, german;
};
constexpr Sentence kSentences[] = {
    {"The game can't start.", "Das Spiel kann nicht starten."},
    {"It doesn't know where to keep your progress, as HOME isn't set. Give it --data FOLDER",
     "Es weiß nicht, wohin mit deinem Spielstand, denn HOME ist nicht gesetzt. Sag es ihm: --data ORDNER"},
    {"There is no display. To let it play unseen: --headless",
     "Es findet keinen Bildschirm. Damit es ungesehen spielt: --headless"},
    {"There is no published content in", "Es fehlen die Inhalte in"},
    {"a game that is already running uses this folder", "ein Spiel, das schon läuft, benutzt diesen Ordner"},
    {"No such file or directory", "Datei oder Ordner fehlt"},
    {"Not a directory", "das ist kein Ordner"},
    {"Permission denied", "der Zugriff ist nicht erlaubt"},
    {"Read-only file system", "hier lässt sich nichts schreiben"},
    {"No space left on device", "hier ist kein Platz mehr"},
};

// Returns whether the player prefers German to English.
bool ReadsGerman() {
    if (engine::Device().language == "German") return true;
    if (engine::Device().language == "English") return false;
    for (const std::string& language : engine::Device().other_languages)
        if (language == "German" || language == "English") return language == "German";
    return false;
}

}  // namespace

std::string InPlayersLanguage(std::string text) {
    if (!ReadsGerman()) return text;
    for (const Sentence& sentence : kSentences) text = engine::Replace(text, sentence.english, sentence.german);
    return text;
}

}  // namespace app
