#include "engine/audio/sound_clip.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>
#include <condition_variable>
#include <cstring>
#include <deque>
#include <mutex>
#include <thread>
#include <utility>

#include "engine/base/log.h"

namespace engine {

struct SoundClip::Order {
    std::packaged_task<Recording()> work;
    std::shared_future<Recording> result;
    bool begun = false;  // under the workshop's lock
};

namespace {

using OrderPtr = std::shared_ptr<SoundClip::Order>;

// Where sounds are made. A piece of music takes a while: others must not wait for it.
class Workshop {
public:
    Workshop() {
        for (std::thread& hand : hands_) hand = std::thread([this] { Work(); });
    }
    ~Workshop() {
        {
            std::lock_guard lock(mutex_);
            is_closing_ = true;
        }
        news_.notify_all();
        for (std::thread& hand : hands_) hand.join();
    }

    void Add(OrderPtr order, bool is_urgent) {
        {
            std::lock_guard lock(mutex_);
            if (order->begun) return;
            if (is_urgent)
                orders_.push_front(std::move(order));
            else
                orders_.push_back(std::move(order));
        }
        news_.notify_one();
    }

private:
    void Work() {
        while (const OrderPtr order = Next()) order->work();
    }

    OrderPtr Next() {
        std::unique_lock lock(mutex_);
        for (;;) {
            news_.wait(lock, [this] { return is_closing_ || !orders_.empty(); });
            if (is_closing_) return nullptr;
            const OrderPtr order = std::move(orders_.front());
            orders_.pop_front();
            if (std::exchange(order->begun, true)) continue;  // urgent ones stand in the queue twice
            return order;
        }
    }

    std::mutex mutex_;
    std::condition_variable news_;
    std::deque<OrderPtr> orders_;
    bool is_closing_ = false;
    std::thread hands_[3];
};

// Those whose sound is in memory, or will be.
std::vector<SoundClip*>& Made() {
    static auto* made = new std::vector<SoundClip*>;
    return *made;
}

double now = 0;  // seconds, as the frames count them

Workshop& TheWorkshop() {
    static Workshop workshop;
    return workshop;
}

// Any WAV file in the form that the loudspeakers want; empty when it can't be read.
Recording ReadWav(std::string_view bytes) {
    SDL_AudioSpec found;
    Uint8* data = nullptr;
    Uint32 size = 0;
    if (!SDL_LoadWAV_RW(SDL_RWFromConstMem(bytes.data(), int(bytes.size())), 1, &found, &data, &size)) return {};
    const std::unique_ptr<Uint8, decltype(&SDL_FreeWAV)> owner(data, SDL_FreeWAV);

    SDL_AudioCVT converter;
    if (SDL_BuildAudioCVT(&converter, found.format, found.channels, found.freq, AUDIO_S16SYS, 2, kSampleRate) < 0)
        return {};
    std::vector<Uint8> buffer(size_t(size) * size_t(converter.len_mult));
    std::memcpy(buffer.data(), data, size);
    converter.buf = buffer.data();
    converter.len = int(size);
    if (SDL_ConvertAudio(&converter) != 0) return {};
    Recording recording(size_t(converter.len_cvt) / sizeof(StoredFrame));
    std::memcpy(recording.data(), buffer.data(), recording.size() * sizeof(StoredFrame));
    return recording;
}

}  // namespace

SoundClip::SoundClip(std::string name, float length, std::function<Recording()> make, std::string family)
    : name_(std::move(name)), length_(length), make_(std::move(make)), family_(std::move(family)) {}

std::shared_future<Recording> SoundClip::Data() {
    Prepare();
    StaysHeard();
    if (order_->result.wait_for(std::chrono::seconds(0)) != std::future_status::ready) TheWorkshop().Add(order_, true);
    return order_->result;
}

void SoundClip::Prepare() {
    if (order_) return;
    StaysHeard();
    Made().push_back(this);
    order_ = std::make_shared<Order>(Order{.work = std::packaged_task<Recording()>(make_)});
    order_->result = order_->work.get_future().share();
    TheWorkshop().Add(order_, false);
}

void SoundClip::ReleaseData() {
    if (!order_) return;
    order_ = nullptr;
    std::erase(Made(), this);
}

void SoundClip::StaysHeard() {
    heard_ = now;
}

void SoundClip::MakeRoom(float passed, size_t most_bytes) {
    const auto burden = [](const SoundClip* clip) { return clip->length_ * (now - clip->heard_); };
    const double most = double(most_bytes) / sizeof(StoredFrame) / kSampleRate;  // seconds
    double all = 0;
    for (const SoundClip* clip : Made()) all += clip->length_;
    while (all > most) {
        SoundClip* heaviest = *std::ranges::max_element(Made(), {}, burden);
        if (burden(heaviest) == 0) break;
        all -= heaviest->length_;
        heaviest->ReleaseData();
    }
    now += passed;
}

std::shared_ptr<SoundClip> WavClip(const std::string& name, std::string_view bytes) {
    const Recording recording = ReadWav(bytes);
    if (recording.empty()) {
        LogError("Sound " + name + ": not a readable WAV file");
        return nullptr;
    }
    const float length = float(recording.size()) / kSampleRate;
    return std::make_shared<SoundClip>(name, length, [bytes = std::string(bytes)] { return ReadWav(bytes); });
}

}  // namespace engine
