/*
 * Raises ClickEvent with the click's position in the content's own space, without signs, so the
 * content may extend either way from its pivot.
 */
#include "ui/scroll/scroll_content.h"

#include <cmath>

namespace game {

REGISTER(ScrollContentClickHandler, HierarchyChangeNotifier)

void ScrollContentClickHandler::OnClick(const engine::PointerEventData& event) {
    const engine::Vec2 point = GetRect()->LocalPoint(event.position);
    ClickEvent.Raise({{std::abs(point.x), std::abs(point.y)}});
}

}  // namespace game
