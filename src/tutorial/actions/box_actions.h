#pragma once
// Actions that create, move and close the box of a speaker, or change the speaker's face.

#include <string>

#include "content/types/sound_event.h"
#include "engine/core/life.h"
#include "tutorial/dialogue/statement_action_base.h"

namespace game {

class StatementBox;

// Creates the box with the speaker in it, and returns when both are in place.
class CreateStatementBoxAction final : public StatementActionBase {
public:
    using StatementActionBase::StatementActionBase;
    engine::Routine PerformAction() override;
};

class HideStatementBoxAction final : public StatementActionBase {
public:
    // staysInSight: doesn't hide the box, because a CloseAction follows, whose animation takes it off the screen.
    explicit HideStatementBoxAction(StatementBase* statement, bool staysInSight = false)
        : StatementActionBase(statement), StaysInSight(staysInSight) {}
    engine::Routine PerformAction() override;

    const bool StaysInSight;
};

class ShowStatementBoxAction final : public StatementActionBase {
public:
    using StatementActionBase::StatementActionBase;
    engine::Routine PerformAction() override;
};

// "<emotion=startled>"
class ChangeEmotionAction final : public StatementActionBase {
public:
    ChangeEmotionAction(StatementBase* statement, std::string_view tag)
        : StatementActionBase(statement), EmotionName(ActionUtilities::ActionStringToString(tag, "default")) {}
    engine::Routine PerformAction() override;

    const std::string EmotionName;
};

// Base of the actions that animate the box. The constants are names in its animator.
class IAnimationStateAction : public StatementActionBase {
public:
    using StatementActionBase::StatementActionBase;

    static constexpr const char *StillState = "dialogue_still", *SafeToDeleteState = "safe_to_delete";
    static constexpr const char *ShakeTrigger = "shake", *CloseTrigger = "close", *MoveUpTrigger = "move_up",
                                *MoveUpLeftTrigger = "move_up_left";

protected:
    StatementBox* AnimatedBox() const;  // null without an animator
    void ReleasePrevious() const;       // lets the previous box close
    void BeginClosing(StatementBox& box) const;
    // Waits until the box has left the screen, and then destroys it.
    static engine::Routine DestroyWhenClosed(StatementBase* statement, engine::Ref<StatementBox> box);
};

class ShakeAction final : public IAnimationStateAction {
public:
    using IAnimationStateAction::IAnimationStateAction;
    engine::Routine PerformAction() override;
};

// Closes the box. The next statement starts while it is still leaving the screen.
class CloseAction final : public IAnimationStateAction {
public:
    using IAnimationStateAction::IAnimationStateAction;
    engine::Routine PerformAction() override;
};

// Closes the last box. The dialogue ends when it has left the screen.
class BlockingCloseAction final : public IAnimationStateAction {
public:
    using IAnimationStateAction::IAnimationStateAction;
    engine::Routine PerformAction() override;
};

// Keeps the box on the screen until the next statement closes or moves its own box.
class DeferredCloseAction final : public IAnimationStateAction {
public:
    using IAnimationStateAction::IAnimationStateAction;
    engine::Routine PerformAction() override;

private:
    static engine::Routine CloseWhenReady(StatementBase* statement, engine::Ref<StatementBox> box);
};

// Moves the box up, to make room for the next one below it.
class MoveUpAction final : public IAnimationStateAction {
public:
    using IAnimationStateAction::IAnimationStateAction;
    engine::Routine PerformAction() override;
};

// ---- Sounds, pictures and touches ----

// "<sound=GemInvalid>"
class SoundAction final : public StatementActionBase {
public:
    SoundAction(StatementBase* statement, std::string_view tag)
        : StatementActionBase(statement), Ev(ActionUtilities::ActionStringToEnum(tag, SoundEvent::Invalid)) {}
    engine::Routine PerformAction() override;

    const SoundEvent Ev;
};

// "<sound_start=MusEggLoop>" repeats the sound until "<sound_stop=MusEggLoop>".
class SoundLoopAction final : public StatementActionBase {
public:
    SoundLoopAction(StatementBase* statement, std::string_view tag)
        : StatementActionBase(statement),
          IsStart(tag.starts_with("<sound_start=")),
          Ev(ActionUtilities::ActionStringToEnum(tag, SoundEvent::Invalid)) {}
    engine::Routine PerformAction() override;

    const bool IsStart;
    const SoundEvent Ev;
};

// "<cinematic_next>": shows the next picture behind the dialogue.
class CinematicNextAction final : public StatementActionBase {
public:
    using StatementActionBase::StatementActionBase;
    engine::Routine PerformAction() override;
};

// "<allow_input>": ends EventSystemSingleton::LimitInput().
class AllowInputAction final : public StatementActionBase {
public:
    using StatementActionBase::StatementActionBase;
    engine::Routine PerformAction() override;
};

}  // namespace game
