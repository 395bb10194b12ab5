#pragma once
// Records which piece of music was heard in each second, and at which position, to judge how varied the music is.

#include <string>
#include <vector>

namespace app {

class MusicLog {
public:
    void Listen(const std::string& screen);  // call it once per frame
    bool Save(const std::string& file) const;

private:
    struct Second {
        double at = 0;  // Clock::RealNow()
        std::string screen, piece;
        float position = 0;  // seconds
    };
    std::vector<Second> seconds_;
};

}  // namespace app
