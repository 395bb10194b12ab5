#pragma once
// How long the frames of a run took, and where: a line for each, for those who look for what makes the game stutter.
//
//   ./play --frames times.csv

#include <string>
#include <vector>

namespace app {

class FrameTimes {
public:
    void Begin();  // a frame's work, once its time has come
    void Drawn();  // the world has moved on; what follows puts it on the screen
    void End(std::string screen);
    bool Save(const std::string& file) const;
    // How many, how many came late, and the slowest; and what the last screen took of a core, soon after it was opened
    // and when nobody had touched anything for a while.
    std::string Summary() const;

private:
    struct Moment {
        double clock, main, all;  // of the machine, and of the processor: the main thread's, and that of all threads
    };
    struct Frame {
        double at;  // seconds since the program was started
        double took, stepped, main, all;
        double played, spent;  // until its end, by the game's clock and by that of the processor
        std::string screen;
    };
    double ShareOfCore(double from, double to) const;
    static Moment Now();

    Moment begun_{};
    double stepped_ = 0;
    std::vector<Frame> frames_;
};

}  // namespace app
