#pragma once
// Include this in components whose fields are set in scene files. Numbers, texts, lists and described types come with
// DESCRIBE. This header adds, among others:
//
//   Ref<Panel> panel;                     "Shop/Panel", "template:cards/gold"        see reference.h
//   BoundCalls opened;                    "Panel.Show(gold)"                         see bound_call.h
//   Sprite icon;                          "emoji:🪙", "icons/coin"                   see draw/sprite.h and atlas.h
//   std::shared_ptr<SoundClip> sound;     "ui/press"                                 a name, see audio/sound_table.h
//   Curve height;                         [[0, 0], [0.5, 3], [1, 0]]                 see data/curve_fields.h
//   ColorGradient glow;                   ["#ffcc00", "#ff000000"]

#include <memory>

#include "engine/data/curve_fields.h"
#include "engine/data/describe.h"
#include "engine/scene/bound_call.h"
#include "engine/scene/reference.h"
#include "engine/scene/sprite_field.h"

namespace engine {

class SoundClip;

template <>
struct Codec<std::shared_ptr<SoundClip>> {
    static void Read(std::shared_ptr<SoundClip>& clip, Reader& in);
    static void Write(const std::shared_ptr<SoundClip>& clip, Writer& out);
};

}  // namespace engine
