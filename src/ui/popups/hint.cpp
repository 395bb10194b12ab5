/*
 * Shows a short text through the single Hint, with the fading left to FadingMessage. A
 * HintComponent passes its key there when its button is tapped.
 */
#include "ui/popups/hint.h"

#include <algorithm>

#include "content/localisation/localise.h"
#include "engine/ui/layout.h"

namespace game {

SYSTEM(Hint)
REGISTER(HintComponent)

void Hint::Show(const std::string& message) {
    Hint* self = Instance();
    if (!self) return;
    if (self->Message) {
        self->Message->SetContent(LocaliseOr(message, message));
        // Measured after the new text is set: one 500 units wide gets 500, one of 1200 gets 880.
        if (auto* layout = self->Message->Get<engine::LayoutElement>())
            layout->SetPreferredWidth(std::min(self->Message->PreferredSize().x, self->MaxWidth));
    }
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
