#pragma once
// Records a run for developers: pictures, how long each frame took, and the music.
//
//   ./play --film moves.png --screenshot end.png --frames times.csv --music heard.csv

#include <deque>

#include "app/frame_times.h"
#include "app/music_log.h"
#include "app/options.h"
#include "app/window.h"

namespace app {

class Recorder {
public:
    Recorder(const Options& options, Window& window) : options_(options), window_(window) {}
    void BeginFrame() { times_.Begin(); }  // after waiting for the frame's time
    void EndStep() { times_.Stepped(); }   // before the window shows the frame
    void EndFrame();
    bool Save();  // writes the files that the options name; false if one can't be written

private:
    void AddToFilm();
    bool SaveFilm() const;

    const Options& options_;
    Window& window_;
    FrameTimes times_;
    MusicLog music_;
    std::deque<engine::Bitmap> film_;  // the last pictures, the oldest first
    double next_picture_ = 0;
};

}  // namespace app
