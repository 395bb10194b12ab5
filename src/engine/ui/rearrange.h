#pragma once
// What stands in a column, a row or a grid changes softly: whatever else is there glides to its new place.
//
//   LeaveRow(row);                                                    fades, and the others close the gap
//   Rearrange(column, [&] { row->SetSiblingIndex(0); });              any other change
//
// Long lists do the same with LongList::Remove.

#include <functional>

#include "engine/core/object.h"

namespace engine {

void Rearrange(Object* group, const std::function<void()>& change);
Async<void> LeaveRow(Ref<Object> row);  // hidden in the end

// What both are made of.
void GlideFrom(Object* thing, Vec3 place);  // from there to where it is
Async<void> FadeAway(Ref<Object> thing);    // and it is gone

}  // namespace engine
