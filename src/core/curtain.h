#pragma once
// The common part of the curtains that cover a change of screens. StartIntro turns input off, and the end of StartOutro
// turns it on again. In between, everything behind the curtain may change.
//
//   co_await ScreenTransition::Instance()->StartIntro();     // the screen is covered now
//   ...
//   co_await ScreenTransition::Instance()->StartOutro();

#include "engine/anim/animator.h"
#include "engine/core/event.h"

namespace game {

class Curtain {
public:
    virtual ~Curtain() = default;
    engine::Routine StartIntro();  // completes at once if a transition is already active
    engine::Routine StartOutro();
    bool IsTransitionActive() const { return is_active_; }  // from the start of the intro to the end of the outro
    bool Intro() const { return intro_; }
    bool Outro() const { return outro_; }
    static bool IsAnyDown() { return down_ && down_->is_active_; }

    engine::Event<> ScreenIntroBeginEvent, ScreenIntroCompleteEvent, ScreenOutroCompleteEvent;

    // ---- Called by the animation ----
    void ScreenIntroComplete();
    void ScreenOutroComplete();

protected:
    virtual void ShowPictures() {}  // called before the curtain closes
    virtual void OnIntro() {}       // called when the curtain starts to close
    virtual void OnOutro() {}       // called when the curtain starts to open
    virtual void OnOpen() {}        // called when the curtain is completely open
    void Destroyed();               // call this in OnSingletonDestroy

private:
    engine::Ref<engine::Animator> AnimatorComponent;
    bool is_active_ = false, intro_ = false, outro_ = false;

    static inline engine::Ref<Curtain> down_;

    DESCRIBE(Curtain, fields(AnimatorComponent), method(ScreenIntroComplete, ScreenOutroComplete))
};

}  // namespace game
