#include "app/gallery.h"

#include "engine/base/random.h"
#include "engine/scene/template.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"

using namespace engine;

namespace app {

REGISTER(Gallery)

void Gallery::OnStart() {
    Clock::SetTargetFrameRate(60);
    fox->event.Add(this, &Gallery::OnHit);
    coins->arrived.Add(this, &Gallery::OnCoin);
    for (int number = 1; number <= 100; ++number) AddRow(number);
}

void Gallery::AddRow(int number) {
    static constexpr const char* kFaces[] = {"🐉", "🦊", "🐢", "🦉", "🐙", "🦔", "🐝", "🦌", "🐸", "🦇"};
    static constexpr const char* kNotes[] = {"Sleeps through thunder", "Counts the stars", "Is owed a favour",
                                             "Hums when it rains",     "Keeps a diary",    "Has met the moon"};
    Object* added = Copy(row, rows);
    added->SetName("Row " + std::to_string(number));
    added->Part<Image>("Disc/Picture").SetSprite(Sprite::Emoji(kFaces[number % std::size(kFaces)]));
    added->Part<Text>("Name").SetContent("Creature " + std::to_string(number));
    added->Part<Text>("Note").SetContent(kNotes[number % std::size(kNotes)]);
    added->Part<Text>("Action/Label").SetContent("Pay");
    added->Part<Button>("Action").Clicked.Add(this, [this, added] { Start(Pay(added)); });
}

// ---- The stage ----

void Gallery::Attack() {
    if (!strike_) strike_ = Start(Strike());
}

Routine Gallery::Strike() {
    co_await fox->Set("att_critical");
    fox->Set("idle", true);
}

// The animation says when a blow lands.
void Gallery::OnHit(ClipEvent) {
    dragon->Set("hit");
    dragon->Queue("idle", true);
    blow->SetContent(std::to_string(SharedRandom().Next(80, 140)));
    blow->Get<Animator>()->Play("fly");
}

// ---- The list ----

Routine Gallery::Pay(Ref<Object> row) {
    coins->GetObject()->SetPosition(row->Child("Action")->Position());
    co_await coins->FlyTo(purse->GetObject());
}

void Gallery::OnCoin(Particle) {
    count->SetContent(std::to_string(++coins_));
    purse->Play("pulse");
}

// ---- The pop-up ----

void Gallery::OpenPopup() {
    popup->SetActive(true);
    popup->Part<Animator>("Panel").Play("open");
}

void Gallery::ClosePopup() {
    Start(Close());
}

Routine Gallery::Close() {
    co_await popup->Part<Animator>("Panel").Play("close");
    popup->SetActive(false);
}

}  // namespace app
