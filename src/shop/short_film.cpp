#include "shop/short_film.h"

#include "engine/scene/reference.h"
#include "engine/scene/template.h"

namespace game {

REGISTER(ShortFilm)

namespace {

constexpr const char* kFilm = "short_film";  // assets/templates/short_film.json

const engine::Expects<ShortFilm> expects{{"show", {"End"}}};

}  // namespace

engine::Async<bool> ShortFilm::Show() {
    const engine::Ref<ShortFilm> film = engine::Copy(engine::Template::Load(kFilm))->Get<ShortFilm>();
    engine::Play(film->animator, "show", film.Get());
    co_await engine::Until([film] { return !film || film->was_seen_; });
    if (!film) co_return false;  // the film was destroyed with its scene
    const bool was_seen = *film->was_seen_;
    film->GetObject()->Destroy();
    co_return was_seen;
}

void ShortFilm::End() {
    if (!was_seen_) was_seen_ = true;
}

void ShortFilm::Leave() {
    if (!was_seen_) was_seen_ = false;
}

}  // namespace game
