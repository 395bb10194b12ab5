#pragma once
// Animates changes in a column, a row or a grid: the children glide to their new places.
//
//   FadeOutRow(row);                                                    fades out, and the others close the gap
//   Rearrange(column, [&] { row->SetSiblingIndex(0); });              any other change
//
// Long lists do the same with LongList::Remove.

#include <functional>

#include "engine/core/object.h"

namespace engine {

void Rearrange(Object* group, const std::function<void()>& change);
Async<void> FadeOutRow(Ref<Object> row);  // the row is inactive in the end

// For code that moves or removes things by itself, such as LongList.
void GlideFrom(Object* thing, Vec3 place);  // from `place` to where it is now
Async<void> FadeAway(Ref<Object> thing);    // and then destroys it

}  // namespace engine
