#include "shop/short_film.h"

#include <algorithm>
#include <filesystem>

#include "bodies/figure.h"
#include "engine/platform/files.h"
#include "engine/platform/preferences.h"
#include "engine/scene/reference.h"
#include "engine/scene/template.h"
#include "engine/ui/image.h"

namespace game {

REGISTER(ShortFilm)

namespace {

constexpr const char* kFirstFilm = "templates/films/ferry.json";  // for new players
constexpr const char* kNextFilmPreference = "NextFilm";           // the film's file

const engine::Expects<ShortFilm> expects{{"show", {"End"}}};

// Returns the files of all films, beginning with the next one. They take turns in the order of their names.
std::vector<std::string> Programme() {
    std::vector<std::string> films = engine::Package().List("templates/films");
    std::ranges::rotate(films,
                        std::ranges::lower_bound(films, engine::Preferences::GetText(kNextFilmPreference, kFirstFilm)));
    return films;
}

}  // namespace

engine::Async<bool> ShortFilm::Show() {
    const std::vector<std::string> films = Programme();
    const std::string name = std::filesystem::path(films.front()).stem();
    const engine::Ref<ShortFilm> film = engine::Copy(engine::Template::Load("films/" + name))->Get<ShortFilm>();
    engine::Play(film->animator, "show", film.Get());
    co_await engine::Until([film] { return !film || film->was_seen_; });
    if (!film) co_return false;  // the film was destroyed with its scene
    const bool was_seen = *film->was_seen_;
    if (was_seen) engine::Preferences::SetText(kNextFilmPreference, films[1 % films.size()]);
    film->GetObject()->Destroy();
    co_return was_seen;
}

// Has the pictures of all scenes painted in time, and keeps them: pictures that aren't drawn for a while may be freed.
void ShortFilm::Update() {
    for (const auto* image : GetObject()->GetAllInChildren<engine::Image>(true))
        if (const auto* picture = image->Sprite().Content()) picture->IsReady();
    for (const auto* figure : GetObject()->GetAllInChildren<bodies::Figure>(true)) figure->IsPainted(figure->face);
}

void ShortFilm::End() {
    if (!was_seen_) was_seen_ = true;
}

void ShortFilm::Leave() {
    if (!was_seen_) was_seen_ = false;
}

}  // namespace game
