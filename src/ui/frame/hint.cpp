/*
 * Shows a message for DisplayTime, and connects a HintComponent to the Button on its own object
 * until it is destroyed.
 */
#include "ui/frame/hint.h"

#include "content/localisation/localise.h"

namespace game {

SYSTEM(Hint)
REGISTER(HintComponent)

void Hint::Show(const std::string& message) {
    Hint* self = Instance();
    if (!self) return;
    // The message serves as the key and, if nothing is found for it, as the text.
    if (self->Message) self->Message->SetContent(LocaliseOr(message, message));
    self->Appear(self->DisplayTime);
}

void HintComponent::Awake() {
    Button = Get<engine::Button>();
    if (Button) Button->Clicked.Add(this, &HintComponent::HandleClick);
}

void HintComponent::OnDestroy() {
    if (Button) Button->Clicked.Remove(this, &HintComponent::HandleClick);
}

}  // namespace game
