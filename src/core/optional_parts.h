#pragma once
// Functions for the parts of a screen that a template may omit. They do nothing for missing parts.

#include <string>
#include <type_traits>

#include "engine/core/object.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace game {

template <class T>
void SetShown(const engine::Ref<T>& part, bool shown) {
    if (!part) return;
    if constexpr (std::is_same_v<T, engine::Object>)
        part->SetActive(shown);
    else
        part->GetObject()->SetActive(shown);
}

inline void SetWords(const engine::Ref<engine::Text>& part, std::string words) {
    if (part) part->SetContent(std::move(words));
}

inline void SetPicture(const engine::Ref<engine::Image>& part, engine::Sprite picture) {
    if (part) part->SetSprite(std::move(picture));
}

}  // namespace game
