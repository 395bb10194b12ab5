#include "engine/ui/section_tabs.h"

#include <algorithm>
#include <utility>

#include "engine/core/clock.h"

namespace engine {

void SectionTabs::OnEnable() {
    auto* group = Get<ToggleGroup>();
    if (!group || !scroll) return;
    opened_ = Clock::Frame();
    group->Chosen.Add(this, &SectionTabs::Lead);
    scroll->Changed.Add(this, &SectionTabs::Follow);
}

void SectionTabs::OnDisable() {
    if (auto* group = Get<ToggleGroup>()) group->Chosen.Remove(this, &SectionTabs::Lead);
    if (scroll) scroll->Changed.Remove(this, &SectionTabs::Follow);
}

void SectionTabs::Lead(int tab) {
    if (tab < 0 || size_t(tab) >= sections.size() || !sections[size_t(tab)]) return;
    if (!sections[size_t(tab)]->ActiveInHierarchy()) return;
    if (opened_ == Clock::Frame()) return;  // on opening, the screen decides where the column starts
    leads_ = true;
    scroll->ScrollTo(sections[size_t(tab)], 0.4f);
}

// Hides the tabs of hidden sections. If the player stops the column on its way to a section, selects the tab of the
// place where it stopped.
void SectionTabs::Update() {
    const std::vector<Object*>& tabs = GetObject()->Children();
    for (size_t i = 0; i < std::min(sections.size(), tabs.size()); ++i)
        if (sections[i]) tabs[i]->SetActive(sections[i]->ActiveSelf());
    const bool was_moving = std::exchange(moves_, scroll && scroll->IsOnItsWay());
    if (!was_moving || moves_ || !std::exchange(leads_, false)) return;
    Follow(scroll->NormalizedPosition());
}

// Selects the tab of the lowest section that begins in the upper quarter of the window or above it. At the very end of
// the column, selects the last tab.
void SectionTabs::Follow(Vec2 position) {
    if (scroll->IsOnItsWay()) return;
    if (std::exchange(leads_, false)) return;  // the column has just arrived at the chosen section
    const RectTransform* window = scroll->Viewport();
    const float edge = window->Area().Top() - window->Size().y * 0.25f;
    int current = -1;
    for (size_t i = 0; i < sections.size(); ++i) {
        const RectTransform* section = RectTransform::Of(sections[i].Get());
        if (!section || !section->GetObject()->ActiveInHierarchy()) continue;
        const Matrix seen = window->GetObject()->WorldMatrix().Inverse() * section->GetObject()->WorldMatrix();
        const bool is_there = (seen * Vec3(0, section->Area().Top())).y >= edge;
        if (current < 0 || is_there || position.y <= 0) current = int(i);
    }
    if (auto* group = Get<ToggleGroup>(); group && current >= 0 && group->Choice() != current)
        group->ChooseQuietly(current);
}

}  // namespace engine
