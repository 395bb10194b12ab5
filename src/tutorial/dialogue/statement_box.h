#pragma once
// The box of a statement, with the text and the speaker. The templates are in assets/templates/dialogue/.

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

// For speakers on the left, everything but the texts is mirrored.
class StatementBox : public engine::Component {
public:
    engine::Event<> InputReceivedEvent;
    void InputReceived();  // a tap or the back key; ignored if it came too soon to be meant for this text

    // Setting the side also puts the box on the screen, in front of the boxes that are there.
    virtual StatementOrientation Orientation() const { return orientation_; }
    virtual void SetOrientation(StatementOrientation value);

    void SetAwaitsTap(bool awaits);  // shows or hides MoreSign; `true` also enables the button
    void Shake();
    void Hide() { SetShown(false); }  // its object stays active, and the dialogue continues
    void Show() { SetShown(true); }
    bool IsShown() const { return !BackgroundImage || BackgroundImage->Enabled(); }

    engine::Ref<engine::CanvasGroup> CanvasGroup;
    engine::Ref<engine::Text> TextComponent, NameText;
    engine::Ref<engine::Button> ButtonComponent;
    engine::Ref<engine::Animator> AnimatorComponent;
    engine::Ref<engine::Object> CharacterTransform;  // the parent of the speaker's figure
    engine::Ref<engine::Image> BackgroundImage, NameBG, GradientBG;
    engine::Ref<engine::Object> MoreSign;  // "tap to continue"
    engine::Ref<Character> CharacterComponent;

    void Update() override;

    DESCRIBE(StatementBox, base(Component),
             fields(CanvasGroup, TextComponent, NameText, ButtonComponent, AnimatorComponent, CharacterTransform,
                    BackgroundImage, NameBG, MoreSign),
             optional(GradientBG), method(InputReceived))

protected:
    bool TakePlace(StatementOrientation value);  // false if it has no text, or there is no DialogueSystem

private:
    void SetShown(bool shown);
    bool IsSaid() const;  // all text in the box is typed, and visible

    StatementOrientation orientation_ = StatementOrientation::Right;
    double said_at_ = 0, pressed_at_ = 0;  // real time when the text was complete, and when the press began
};

// A box of which only one part is mirrored.
class StatementBoxAnchored final : public StatementBox {
public:
    void SetOrientation(StatementOrientation value) override;

    engine::Ref<engine::Object> OrientationFlipContent;

    DESCRIBE(StatementBoxAnchored, base(StatementBox), fields(OrientationFlipContent))
};

// Holds a box that is in a scene from the start, and moves it to the other boxes.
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
