#pragma once
// What the curtains between screens have in common. While one is down, nothing can be touched and everything behind it
// may change.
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
    engine::Routine StartIntro();  // over at once while a transition is under way
    engine::Routine StartOutro();
    bool IsTransitionActive() const { return is_active_; }  // from the begin of the intro to the end of the outro
    bool Intro() const { return intro_; }
    bool Outro() const { return outro_; }
    static bool IsAnyDown() { return down_ && down_->is_active_; }

    engine::Event<> ScreenIntroBeginEvent, ScreenIntroCompleteEvent, ScreenOutroCompleteEvent;

    // ---- Called by the animation ----
    void ScreenIntroComplete();
    void ScreenOutroComplete();

protected:
    virtual void ShowPictures() {}  // before it falls
    virtual void OnIntro() {}       // it falls
    virtual void OnOutro() {}       // it opens
    virtual void OnOpen() {}        // nothing of it is seen any more
    void Destroyed();               // call it in OnSingletonDestroy

private:
    engine::Ref<engine::Animator> AnimatorComponent;
    bool is_active_ = false, intro_ = false, outro_ = false;

    static inline engine::Ref<Curtain> down_;

    DESCRIBE(Curtain, fields(AnimatorComponent), method(ScreenIntroComplete, ScreenOutroComplete))
};

}  // namespace game
