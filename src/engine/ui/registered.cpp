// Lets scene files name the components of the interface.

#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/clear_of.h"
#include "engine/ui/deliberate.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/even_texts.h"
#include "engine/ui/event_system.h"
#include "engine/ui/flip_card.h"
#include "engine/ui/image.h"
#include "engine/ui/input_field.h"
#include "engine/ui/layout_groups.h"
#include "engine/ui/long_list.h"
#include "engine/ui/popup.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/section_tabs.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"

namespace engine {

// Hands the interface's component types to REGISTER in groups of related types, one group to a
// line. The headers above supply the types, so a new component needs both its include and its name
// in one of the lists, unless it has a REGISTER of its own, as TapToHurry does.
REGISTER(Camera, RectTransform, Canvas, CanvasGroup, Mask, EventSystem)
REGISTER(LayoutElement, SizeFitter, ClearOf, ClearOfFinger, HorizontalLayoutGroup, VerticalLayoutGroup, GridLayoutGroup)
REGISTER(Graphic, Image, Text, EvenTexts)
REGISTER(Button, FlipCard, LongList, Popup, Toggle, ToggleGroup, Slider, Scrollbar, ScrollView, SectionTabs)
REGISTER(InputField, Dropdown, Deliberate)

}  // namespace engine
