#pragma once
// How soon the next frame of the game follows, and whether the window shows it.
//
// What the game loads passes through many short waits for the next frame, so behind its name they come faster than
// pictures. Where nothing goes on and nobody has touched anything for a while, a few leaves and lights move: half of the
// pictures shows them as well, later a third and a sixth, and spares the battery.

namespace app {

class Pace {
public:
    void Watch();                               // once a frame, before it
    double Frame() const;                       // seconds until the next one
    bool IsPictureDue();                        // once a frame, after it
    int Pictures() const { return pictures_; }  // so far

private:
    double busy_at_ = 0, shown_at_ = -1;
    bool is_loading_ = false;
    int left_out_ = 0;  // since the last picture
    int pictures_ = 0;
};

}  // namespace app
