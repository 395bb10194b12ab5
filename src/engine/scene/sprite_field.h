#pragma once
// Sprites in data files: a short text (see draw/sprite.h and atlas.h), null or "" for none.

#include "engine/data/codec.h"
#include "engine/draw/painter.h"

namespace engine {

template <>
struct Codec<Sprite> {
    static void Read(Sprite& value, Reader& in);
    static void Write(const Sprite& value, Writer& out);
};

DESCRIBE_ENUM(AlignX, Left, Center, Right)
DESCRIBE_ENUM(AlignY, Top, Middle, Bottom)
DESCRIBE_ENUM(FillAmount::Kind, Whole, FromLeft, FromRight, FromBottom, FromTop, Radial)

}  // namespace engine
