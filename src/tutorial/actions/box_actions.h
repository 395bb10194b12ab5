#pragma once
// What brings the box of a speaker, moves it and takes it away, and what changes his face.

#include <string>

#include "content/types/sound_event.h"
#include "engine/core/life.h"
#include "tutorial/dialogue/statement_action_base.h"

namespace game {

class StatementBox;

// Brings the box, with the speaker in it. Over when both have arrived.
class CreateStatementBoxAction final : public StatementActionBase {
public:
    using StatementActionBase::StatementActionBase;
    engine::Routine PerformAction() override;
};

class HideStatementBoxAction final : public StatementActionBase {
public:
    // At the end of a statement its box only makes way: it goes with a movement, not from one picture to the next.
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

// Those that move the box. These are the names in its animations.
class IAnimationStateAction : public StatementActionBase {
public:
    using StatementActionBase::StatementActionBase;

    static constexpr const char *StillState = "dialogue_still", *SafeToDeleteState = "safe_to_delete";
    static constexpr const char *ShakeTrigger = "shake", *CloseTrigger = "close", *MoveUpTrigger = "move_up",
                                *MoveUpLeftTrigger = "move_up_left";

protected:
    StatementBox* AnimatedBox() const;  // null without an animator
    void ReleasePrevious() const;       // the box before this one may go now
    void BeginClosing(StatementBox& box) const;
    // Until it has gone off the screen; then it is destroyed.
    static engine::Routine DestroyWhenClosed(StatementBase* statement, engine::Ref<StatementBox> box);
};

class ShakeAction final : public IAnimationStateAction {
public:
    using IAnimationStateAction::IAnimationStateAction;
    engine::Routine PerformAction() override;
};

// The next one speaks while this box still leaves.
class CloseAction final : public IAnimationStateAction {
public:
    using IAnimationStateAction::IAnimationStateAction;
    engine::Routine PerformAction() override;
};

// The dialogue is over when this box has left.
class BlockingCloseAction final : public IAnimationStateAction {
public:
    using IAnimationStateAction::IAnimationStateAction;
    engine::Routine PerformAction() override;
};

// The box stays until the next statement takes it away.
class DeferredCloseAction final : public IAnimationStateAction {
public:
    using IAnimationStateAction::IAnimationStateAction;
    engine::Routine PerformAction() override;

private:
    static engine::Routine CloseWhenReady(StatementBase* statement, engine::Ref<StatementBox> box);
};

// Makes room for the next box below.
class MoveUpAction final : public IAnimationStateAction {
public:
    using IAnimationStateAction::IAnimationStateAction;
    engine::Routine PerformAction() override;
};

// ---- What else goes with the words ----

// "<sound=GemInvalid>"
class SoundAction final : public StatementActionBase {
public:
    SoundAction(StatementBase* statement, std::string_view tag)
        : StatementActionBase(statement), Ev(ActionUtilities::ActionStringToEnum(tag, SoundEvent::Invalid)) {}
    engine::Routine PerformAction() override;

    const SoundEvent Ev;
};

// "<sound_start=MusEggLoop>" until "<sound_stop=MusEggLoop>".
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

// The next picture behind the conversation.
class CinematicNextAction final : public StatementActionBase {
public:
    using StatementActionBase::StatementActionBase;
    engine::Routine PerformAction() override;
};

// Everything may be touched again.
class AllowInputAction final : public StatementActionBase {
public:
    using StatementActionBase::StatementActionBase;
    engine::Routine PerformAction() override;
};

}  // namespace game
