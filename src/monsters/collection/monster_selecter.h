#pragma once
// The pop-over beside a tapped creature. Its buttons are the things that can be done with it on the current screen.

#include "engine/anim/animator.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "monsters/view/monster_collection_item.h"

namespace game {

class TeamMemberPanel;

class MonsterSelecter final : public engine::Component {
public:
    engine::Ref<engine::Object> Root;
    engine::Ref<engine::Animator> Animator;
    engine::Ref<engine::Button> UseButton, InfoButton, EnhanceButton, UpgradeButton, UnlockButton;
    engine::Ref<engine::Object> EnhanceNotification, EnhanceRuneNotification, UpgradeNotification;
    engine::Ref<engine::Text> ContextText;  // the label of UseButton
    std::string UseLocalisedID = "SEL_USE", SwapLocalisedID = "SEL_SWAP";

    void ShowSelecter(bool show);
    void SetSelectedItem(MonsterCollectionItem* item);
    void SelectTeamMember(TeamMemberPanel* panel);
    void PlayRevealAnim();
    bool IsShown() const { return Root && Root->ActiveSelf(); }

    DESCRIBE(MonsterSelecter, base(engine::Component),
             fields(Root, Animator, UseButton, InfoButton, EnhanceButton, UpgradeButton, UnlockButton,
                    EnhanceNotification, EnhanceRuneNotification, UpgradeNotification, ContextText))

private:
    // Which buttons are shown. InfoButton always is.
    struct Choices {
        bool use = true;
        bool swap = false;   // the label of UseButton is "swap"
        bool growth = true;  // EnhanceButton and UpgradeButton
        bool runes = true;   // EnhanceButton may hint that there is room for a rune
        bool unlock = false;
    };
    static Choices ChoicesFor(const MonsterCollectionItem& item);
    static Choices ChoicesForDraft(const MonsterCollectionItem& item);
    void Offer(const Choices& choices, const MonsterData& monster);
    void Place(const engine::Object& monster);

    engine::Ref<MonsterCollectionItem> item_;  // the highlighted tile, if any
};

}  // namespace game
