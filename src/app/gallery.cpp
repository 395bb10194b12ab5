/*
 * Runs a sample screen through callbacks: OnStart connects the signals, and taps in the list,
 * arriving coins and the fox's animation events then lead to the other methods. Attack and payment
 * are routines that wait for an animation or for flying coins. Payments and Fetch share one total,
 * coins_, which the label only displays.
 */
#include "app/gallery.h"

#include "engine/base/random.h"
#include "engine/scene/atlas.h"
#include "engine/ui/image.h"
#include "engine/ui/rearrange.h"
#include "ui/hud/fly.h"

using namespace engine;

namespace app {

REGISTER(Gallery)

void Gallery::OnStart() {
    Clock::SetTargetFrameRate(60);
    fox->event.Add(this, &Gallery::OnHit);
    coins->arrived.Add(this, &Gallery::OnCoin);
    list->WhenTapped("Action", [this](int index) { Start(Pay(index)); });
}

// A number that fits no page hides them all. The pages are switched first, because the list is
// filled only if it is active by then.
void Gallery::ShowPage(int number) {
    for (size_t i = 0; i < pages.size(); ++i) pages[i]->SetActive(int(i) == number);
    if (list->IsActiveAndEnabled()) list->Show(600, [this](Object& row, int index) { ShowRow(row, index); });
}

// ---- The list ----

void Gallery::ShowRow(Object& row, int index) {
    static constexpr const char* kFaces[] = {"hearthwyrm", "tindersnap", "grumblemoss", "whom",       "mizzle",
                                             "thistlewig", "sunbeadle",  "dawnmare",    "puddlewink", "eavesdrop"};
    static constexpr const char* kNotes[] = {"Sleeps through thunder", "Counts the stars", "Is owed a favour",
                                             "Hums when it rains",     "Keeps a diary",    "Has met the moon"};
    // The contents depend on the index alone: index 12 gives Creature 13 with face 2, grumblemoss,
    // and note 0. The pairs of face and note repeat after 30 rows.
    row.SetName("Row " + std::to_string(index + 1));
    row.Part<Image>("Picture").SetSprite(
        Sprite::Parse(std::string("painted:tile,") + kFaces[size_t(index) % std::size(kFaces)]));
    row.Part<Text>("Name").SetContent("Creature " + std::to_string(index + 1));
    row.Part<Text>("Note").SetContent(kNotes[size_t(index) % std::size(kNotes)]);
    row.Part<Text>("Action/Label").SetContent("Pay");
}

Routine Gallery::Pay(int index) {
    coins->GetObject()->SetPosition(list->RowAt(index)->Child("Action")->Position());
    co_await coins->FlyTo(purse->GetObject());
}

void Gallery::OnCoin(Particle) {
    count->SetContent(std::to_string(++coins_));
    purse->Play("pulse");
}

// ---- Rewards: coins fly, the counter counts up, and the row disappears ----

void Gallery::Fetch() {
    Object* row = GetObject()->Child("Content/Days/Column/Window/Things/Wheel");
    game::Fly({FindSprite("painted:thing,coin"), 6}, row->Child("Gift/Sign"), purse_sign);
    // The counter starts from the old total, so coins_ is raised only afterwards: with 20 coins it
    // runs from 20 to 150.
    game::CountTo(count, coins_, coins_ + 130, 1.2f);
    coins_ += 130;
    FadeOutRow(row);
}

// ---- The stage ----

void Gallery::Attack() {
    // As long as strike_ holds, another call starts no second routine that would compete for the
    // fox's animation.
    if (!strike_) strike_ = Start(Strike());
}

Routine Gallery::Strike() {
    co_await fox->Set("att_critical");
    fox->Set("idle", true);
}

// Called for every event in the animation of the attack: not only for its blows, but also for dust, impacts and rocks.
void Gallery::OnHit(ClipEvent) {
    dragon->Set("hit");
    dragon->Queue("idle", true);
    blow->SetContent(std::to_string(SharedRandom().Next(80, 140)));
    blow->Get<Animator>()->Play("fly");
}

}  // namespace app
