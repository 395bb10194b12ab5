#pragma once
// Decides how soon the next frame of the game follows, and whether the window shows it.
//
// Loading often waits for the next frame, so while the name of the game appears, frames follow each other faster than
// the window shows them. When nothing happens and the player hasn't touched anything for a while, only a few leaves and
// lights move. Then it is enough to show every second frame, later every third and every sixth, which saves the
// battery.

namespace app {

class FramePacer {
public:
    double Wait(bool fast);                     // until the next frame; returns the seconds since the last one
    void Watch();                               // call it once per frame, before the frame; Wait() does
    double Frame() const;                       // seconds until the next frame
    bool IsPictureDue();                        // call it once per frame, after the frame
    int Pictures() const { return pictures_; }  // shown so far

private:
    static double Now();                 // seconds since the machine started, including those that it slept
    double due_ = Now(), last_ = Now();  // when the last frame was due, and when it began
    double busy_at_ = 0, shown_at_ = -1;
    bool is_loading_ = false;
    int skipped_ = 0;  // frames since the last one that was shown
    int pictures_ = 0;
};

}  // namespace app
