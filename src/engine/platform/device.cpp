/*
 * Keeps one shared set of facts about the machine and passes the game's requests on to SDL.
 * ReadDevice and SetScreen fill the object that Device returns; the sleep, address and clipboard
 * functions read has_window from it. Without a window these don't reach the desktop: addresses and
 * copied texts then stay in the two strings below, where LastOpenedAddress and Clipboard find
 * them.
 */
#include "engine/platform/device.h"

#include <SDL.h>

#include <algorithm>
#include <fstream>

#include "engine/base/log.h"
#include "engine/platform/locale.h"

namespace engine {
namespace {

struct Language {
    std::string_view code, name;
};
constexpr Language kLanguages[] = {
    {"en", "English"},    {"fr", "French"}, {"de", "German"},  {"it", "Italian"}, {"es", "Spanish"},
    {"pt", "Portuguese"}, {"nl", "Dutch"},  {"pl", "Polish"},  {"ru", "Russian"}, {"tr", "Turkish"},
    {"ja", "Japanese"},   {"ko", "Korean"}, {"zh", "Chinese"},
};

std::string opened_address;
std::string clipboard;

std::string NameOf(const Locale& locale) {
    const auto* known = std::ranges::find(kLanguages, locale.language, &Language::code);
    return known == std::end(kLanguages) ? locale.language : std::string(known->name);
}

// Builds the whole list first, then moves its front into language. With the locales de, sv and fr,
// language becomes "German" and other_languages holds "sv" and "French". An empty list gets
// "English" first, because front and erase need an element.
void ReadLanguages(DeviceFacts& facts) {
    facts.other_languages.clear();
    for (const Locale& locale : PreferredLocales()) facts.other_languages.push_back(NameOf(locale));
    if (facts.other_languages.empty()) facts.other_languages.push_back("English");
    facts.language = facts.other_languages.front();
    facts.other_languages.erase(facts.other_languages.begin());
}

}  // namespace

DeviceFacts& Device() {
    static DeviceFacts facts{.app_version = APP_VERSION};
    return facts;
}

void ReadDevice() {
    DeviceFacts& facts = Device();
    facts.memory_megabytes = SDL_GetSystemRAM();
    ReadLanguages(facts);
    std::ifstream product("/sys/devices/virtual/dmi/id/product_name");
    if (std::string model; std::getline(product, model) && !model.empty()) facts.model = model;
}

void SetScreen(Vec2 size, float pixels_per_inch) {
    Device().screen_size = size;
    Device().safe_area = {0, 0, size.x, size.y};
    Device().pixels_per_inch = pixels_per_inch;
}

void SetSleepTimeout(int timeout) {
    if (!Device().has_window) return;
    timeout == kNeverSleep ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
}

bool OpenAddress(const std::string& address) {
    // Recorded before the window check and before SDL is asked, so an address that SDL refuses is
    // remembered too.
    opened_address = address;
    if (!Device().has_window) return true;
    if (SDL_OpenURL(address.c_str()) == 0) return true;
    LogWarning("Cannot open " + address + ": " + SDL_GetError());
    return false;
}

const std::string& LastOpenedAddress() {
    return opened_address;
}

void SetClipboard(const std::string& text) {
    clipboard = text;
    if (Device().has_window && SDL_SetClipboardText(text.c_str()) != 0)
        LogWarning(std::string("A text can't be copied to the clipboard: ") + SDL_GetError());
}

std::string Clipboard() {
    if (!Device().has_window) return clipboard;
    // SDL allocates this text, so it is copied and then released with SDL_free. A null becomes an
    // empty text.
    char* text = SDL_GetClipboardText();
    const std::string result = text ? text : "";
    SDL_free(text);
    return result;
}

}  // namespace engine
