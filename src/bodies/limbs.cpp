/*
 * LimbsOf() looks for living limbs of the same name and size, and otherwise has Make() run the
 * creature's recipe on a new body and collect one picture per part. PictureOf() shares those
 * pictures between grades, and CutOut() wraps a plain sprite when there is no recipe. The maps
 * hold weak pointers, so they keep nothing alive; that is up to the users and to the short list of
 * recent limbs.
 */
#include "bodies/limbs.h"

#include <deque>
#include <map>

#include "engine/draw/picture_cache.h"
#include "engine/scene/atlas.h"

namespace bodies {

using engine::Sprite;

namespace {

constexpr size_t kRemembered = 12;  // recently used creatures whose limbs are kept, even if nothing shows them
constexpr float kClose = 1.5f;

std::shared_ptr<const Sprite> PictureOf(const std::shared_ptr<const Body>& body, size_t part, const std::string& name,
                                        float scale) {
    // The grade isn't in the key: whatever a grade adds is a part of its own, so all grades share the other pictures.
    static std::map<std::string, std::weak_ptr<const Sprite>> known;
    const Body::Made& made = body->Parts()[part];
    const std::string key =
        "body " + name + " " + std::to_string(part) + " " + made.name + (scale == 1 ? "" : " close");
    std::weak_ptr<const Sprite>& kept = known[key];
    if (std::shared_ptr<const Sprite> picture = kept.lock()) return picture;
    // The size is rounded up to whole pixels for the cache key. The recipe's hash is part of the
    // key too, so a changed creature doesn't get its old picture from the disk.
    const Vec2 size = made.area.Size() * made.hung.detail * scale;
    const engine::PictureCache::Key wanted{key, int(std::ceil(size.x)), int(std::ceil(size.y)),
                                           FindCreature(name).content_hash};
    // Both lambdas copy `body`, which keeps it alive until the painting is done, even if the limbs
    // are dropped before.
    const auto order = engine::PaintQueue::Make(
        [=] { return engine::PictureCache::Get(wanted, [=] { return body->Paint(part, scale); }); });
    const auto picture = std::make_shared<const Sprite>(Sprite::Of(order, size, key));
    kept = picture;
    return picture;
}

// Gives the sprite a body with a single part, so that parts and pictures still match one to one.
// Its outline is a square of 560 by 560 that stands on y = 0.
std::shared_ptr<const Limbs> CutOut(const std::string& name) {
    const Sprite picture = engine::FindSprite(name);
    if (!picture) return nullptr;
    auto body = std::make_shared<Body>();
    body->Part("Body", {.at = {0, 60}});
    body->Draw({{-280, 0}, {-280, 560}, {280, 560}, {280, 0}}, Color());
    return std::make_shared<const Limbs>(Limbs{body, {std::make_shared<const Sprite>(picture)}});
}

std::shared_ptr<const Limbs> Make(const std::string& name, float scale) {
    const std::string creature = name.substr(0, name.find('+'));
    const Recipe recipe = FindCreature(creature);
    if (!recipe) return CutOut(name);
    const auto body = std::make_shared<Body>(GradeIn(name));
    recipe(*body);
    Limbs limbs{body, {}};
    for (size_t i = 0; i < body->Parts().size(); ++i) {
        const Body::Made& part = body->Parts()[i];
        const bool has = !part.steps.empty() && part.hung.grade <= body->Grade();
        // A null entry keeps the indices equal to those of Parts(). A part of grade 1, for
        // instance, gets null on a body of grade 0.
        limbs.pictures.push_back(has ? PictureOf(body, i, creature, scale) : nullptr);
    }
    return std::make_shared<const Limbs>(std::move(limbs));
}

}  // namespace

std::shared_ptr<const Limbs> LimbsOf(const std::string& name, bool close) {
    static std::map<std::string, std::weak_ptr<const Limbs>> all;
    static std::deque<std::shared_ptr<const Limbs>> last;
    if (name.empty()) return nullptr;
    std::weak_ptr<const Limbs>& known = all[name + (close ? " close" : "")];
    std::shared_ptr<const Limbs> limbs = known.lock();
    // If Make() finds nothing, `known` stays empty and the next call tries again.
    if (!limbs) known = limbs = Make(name, close ? kClose : 1);
    if (!limbs) return nullptr;
    // Moves the limbs to the newest end instead of listing them twice. The 13th entry pushes out
    // the oldest, which lives on only while somebody else holds it.
    std::erase(last, limbs);
    last.push_back(limbs);
    if (last.size() > kRemembered) last.pop_front();
    return limbs;
}

}  // namespace bodies
