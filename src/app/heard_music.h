#pragma once
// Which music was heard, and where in it: a line for each second, for those who look after its variety.
//
//   ./play --music heard.csv

#include <string>
#include <vector>

namespace app {

class HeardMusic {
public:
    void Listen(const std::string& screen);  // once a frame
    bool Save(const std::string& file) const;

private:
    struct Second {
        double at = 0;  // by the game's clock
        std::string screen, piece;
        float position = 0;  // seconds
    };
    std::vector<Second> seconds_;
};

}  // namespace app
