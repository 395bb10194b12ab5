#include "app/bad_news.h"

#include <SDL.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>

#include "engine/base/text.h"
#include "engine/platform/device.h"

namespace app {
namespace {

struct Sentence {
    std::string_view english, german;
};
constexpr Sentence kSentences[] = {
    {"The game can't start.", "Das Spiel kann nicht starten."},
    {"HOME isn't set, so there is no folder for your progress. Choose one: --data FOLDER",
     "HOME ist nicht gesetzt, daher gibt es keinen Ordner für deinen Spielstand. Wähl einen: --data ORDNER"},
    {"No temporary folder can be created", "Es lässt sich kein temporärer Ordner anlegen"},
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
    for (const std::string& language : engine::Device().other_languages)
        if (language == "German" || language == "English") return language == "German";
    return false;
}

// Translates the sentences above; the rest stays English.
std::string InPlayersLanguage(std::string text) {
    if (!ReadsGerman()) return text;
    for (const Sentence& sentence : kSentences) text = engine::Replace(text, sentence.english, sentence.german);
    return text;
}

// ---- Crashes ----

constexpr int kCrashes[] = {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT};

std::string notice;  // prepared in advance, because a signal handler can't allocate memory
struct sigaction previous[NSIG];

// When this returns, the same fault occurs again, and the previous handler ends the program: that of the system or of a
// sanitizer.
void Announce(int signal, siginfo_t* info, void*) {
    [[maybe_unused]] const ssize_t written = write(STDERR_FILENO, notice.data(), notice.size());
    sigaction(signal, &previous[signal], nullptr);
    if (info->si_code <= 0) raise(signal);  // sent by a program, e.g. by kill, so it wouldn't occur again
}

}  // namespace

int Refuse(const Options& options, const std::string& reason) {
    const std::string text = InPlayersLanguage("The game can't start. " + reason);
    std::fprintf(stderr, "%s\n", text.c_str());
    if (!options.headless && options.seconds == 0 && !isatty(STDERR_FILENO))
        SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, "Duskmere", text.c_str(), nullptr);
    return 1;
}

void AnnounceCrashes() {
    notice = InPlayersLanguage(
        "The game has crashed. Your progress is saved. If the lines above name missing or damaged files, build or "
        "install the game again.\n");
    struct sigaction action = {};
    action.sa_sigaction = Announce;
    // Sanitizers report a stack overflow from a stack of their own.
    action.sa_flags = SA_SIGINFO | SA_ONSTACK;
    for (const int signal : kCrashes) sigaction(signal, &action, &previous[signal]);
}

}  // namespace app
