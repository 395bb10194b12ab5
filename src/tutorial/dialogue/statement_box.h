#pragma once
// The box in which somebody speaks: his words, his name, himself behind it. Its templates are in
// assets/templates/dialogue/. For speakers on the left it is mirrored, all but the words.

#include "engine/anim/animator.h"
#include "engine/core/event.h"
#include "engine/scene/reference.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "tutorial/dialogue/dialogue.h"

namespace game {

class Character;

class StatementBox : public engine::Component {
public:
    engine::Event<> InputReceivedEvent;
    void InputReceived();  // a tap, or the back key. One that was on its way before the words were seen isn't for them

    // Taking a side also puts the box in its place on the screen, before those that are there.
    virtual StatementOrientation Orientation() const { return orientation_; }
    virtual void SetOrientation(StatementOrientation value);

    void SetAwaitsTap(bool awaits);  // and says so
    void Shake();
    void Hide() { SetShown(false); }  // the box is only hidden
    void Show() { SetShown(true); }
    bool IsShown() const { return !BackgroundImage || BackgroundImage->Enabled(); }

    engine::Ref<engine::CanvasGroup> CanvasGroup;
    engine::Ref<engine::Text> TextComponent, NameText;
    engine::Ref<engine::Button> ButtonComponent;
    engine::Ref<engine::Animator> AnimatorComponent;
    engine::Ref<engine::Object> CharacterTransform;  // where the speaker stands
    engine::Ref<engine::Image> BackgroundImage, NameBG, GradientBG;
    engine::Ref<engine::Object> MoreSign;  // "tap to go on"
    engine::Ref<Character> CharacterComponent;

    void Update() override;

    DESCRIBE(StatementBox, base(Component),
             fields(CanvasGroup, TextComponent, NameText, ButtonComponent, AnimatorComponent, CharacterTransform,
                    BackgroundImage, NameBG, GradientBG, MoreSign),
             method(InputReceived))

protected:
    bool TakePlace(StatementOrientation value);  // false where there is nothing to stand on

private:
    void SetShown(bool shown);
    bool IsSaid() const;  // all its words are there, and in sight

    StatementOrientation orientation_ = StatementOrientation::Right;
    double said_at_ = 0, pressed_at_ = 0;  // real time: the end of its words, and the last press
};

// A box of which only a part changes sides.
class StatementBoxAnchored final : public StatementBox {
public:
    void SetOrientation(StatementOrientation value) override;

    engine::Ref<engine::Object> OrientationFlipContent;

    DESCRIBE(StatementBoxAnchored, base(StatementBox), fields(OrientationFlipContent))
};

// A box that stands in a scene from the start. It goes to the others by itself.
class StatementBoxContainer final : public engine::Component {
public:
    void OnStart() override;
    void Show() { SetShown(true); }
    void Hide() { SetShown(false); }

    engine::Ref<game::StatementBox> StatementBox;

    DESCRIBE(StatementBoxContainer, base(Component), fields(StatementBox), method(Show, Hide))

private:
    void SetShown(bool shown);
};

}  // namespace game
