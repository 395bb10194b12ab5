#pragma once
// Records how long each frame of a run took, and on which screen, to find out what makes the game stutter.

#include <string>
#include <vector>

namespace app {

class FrameTimes {
public:
    void Begin();    // call it when a frame begins, after waiting for its time
    void Stepped();  // call it after the game's step, before the picture is drawn and shown
    void End(std::string screen);
    bool Save(const std::string& file) const;
    // Returns the number of frames, the number of late ones, and the slowest one; and how much of a core the last
    // screen took, soon after it was opened and in the last seconds of the run.
    std::string Summary() const;

private:
    struct Moment {
        double clock, main, all;  // real time, and processor time of the main thread and of all threads
    };
    struct Frame {
        double at;  // seconds since the program was started
        double took, stepped, main, all;
        double played, spent;  // at the frame's end: Clock::RealNow(), and the processor time of all threads
        std::string screen;
    };
    double ShareOfCore(double from, double to) const;
    static Moment Now();

    Moment begun_{};
    double stepped_ = 0;
    std::vector<Frame> frames_;
};

}  // namespace app
