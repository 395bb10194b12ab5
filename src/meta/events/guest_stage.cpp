/*
 * Makes guests from a species and puts their animated models on a screen. Show replaces the
 * current creature and waits for the model; Clear gives the model back and removes its place.
 * Introduce fills in the name, element and rarity first and then waits for the stage, so the words
 * don't depend on the model's loading time.
 */
#include "meta/events/guest_stage.h"

#include "content/catalogue/content_layer.h"
#include "content/catalogue/monsters.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/monster_factory.h"
#include "data/rules/reward_strings.h"
#include "engine/ui/rect_transform.h"
#include "monsters/view/monster_info_panel.h"
#include "monsters/view/monster_widgets.h"
#include "ui/zx_audio_manager.h"

using engine::Object;
using engine::Ref;

namespace game {

REGISTER(GuestStage)

std::shared_ptr<MonsterData> GuestStage::Make(unsigned species, float boost) {
    if (!ContentLayer::GetDataObject<ContentMonsterData>(species)) return nullptr;
    const auto guest = UtilityMethods::GenerateMonsterInitialistionData(species, 1, 0, false);
    // The boosts must be set before GenerateMonsterData builds the creature from this record.
    guest->BoostHealth = boost;
    guest->BoostAttack = boost;
    return MonsterFactory::Instance()->GenerateMonsterData(guest);
}

engine::Async<void> GuestStage::Show(std::shared_ptr<const MonsterData> monster) {
    // Comes before the null check, so showing null empties the stage.
    Clear();
    if (!monster) co_return;
    // Each creature gets a place of its own, which is destroyed when another creature is shown. So a model that arrives
    // too late isn't shown.
    place_ = Object::Create("Place", GetObject());
    place_->Add<engine::RectTransform>();
    // A local reference, because `place_` may already point to the place of a later creature after
    // the wait. It becomes null when its own place is destroyed, and the late model is then not
    // recorded.
    const Ref<Object> place = place_;
    const Ref<Object> model = co_await MonsterFactory::LoadMonsterModelForUIMonsterDataAsync(
        monster, place, {.scaleFactor = size, .dynamicScale = true});
    if (place) model_ = model;
}

void GuestStage::Clear() {
    // The model goes back to the factory before its parent is destroyed. The factory itself may
    // already be gone.
    if (model_ && !MonsterFactory::IsNull()) MonsterFactory::Instance()->UnloadMonsterModel(model_.Get(), true);
    if (place_) place_->Destroy();
    model_ = place_ = nullptr;
}

engine::Async<void> Introduce(std::shared_ptr<MonsterData> guest, GuestPlate plate) {
    // The guest must not be null here, unlike in ShowGuestInfo.
    SetWords(plate.name, guest->BaseData->InterfaceName);
    SetPicture(plate.element, MonsterFactory::Instance()->GetMonsterElementIcon(guest->Element));
    if (plate.rarity) plate.rarity->Setup(int(*guest->Rarity));
    if (plate.stage) co_await plate.stage->Show(guest);
}

void ShowGuestInfo(std::shared_ptr<MonsterData> guest) {
    MonsterInfoPanel* panel = GlobalMonsterInfo::Panel();
    if (!guest || !panel) return;
    // Noted only once it is certain that the panel can open, and before `guest` is moved away.
    NoteMonsterSeen(guest->TID);
    panel->Show(std::move(guest), MonsterInfoPanel::InfoState::MonsterCollection, InfoRuneSlot::SlotMode::FakeMonster,
                false, nullptr);
    ZXAudioManager::PlayOneShot(SoundEvent::BtnAlt);
}

}  // namespace game
