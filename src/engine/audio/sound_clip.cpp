#include "engine/audio/sound_clip.h"

#include <SDL.h>

#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <cstring>
#include <deque>
#include <functional>
#include <future>
#include <mutex>
#include <thread>
#include <utility>

#include "engine/audio/render.h"
#include "engine/base/contains.h"
#include "engine/base/log.h"

namespace engine {

struct SoundData::Job {
    std::packaged_task<Recording()> work;
    std::shared_future<Recording> result;
    bool is_long = false;
    std::atomic<bool> begun = false;
};

bool SoundData::IsReady() const {
    return job_ && job_->result.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

const Recording& SoundData::Get() const {
    return job_->result.get();
}

namespace {

using JobPtr = std::shared_ptr<SoundData::Job>;

constexpr float kMinMusicLength = 40;  // seconds; background noises are shorter

// The threads that make sounds. A piece of music takes a while and much memory. So only the first thread makes music,
// one piece at a time, and other sounds never have to wait for it.
class JobQueue {
public:
    JobQueue() {
        for (std::thread& thread : threads_)
            thread = std::thread([this, takes_long = &thread == threads_] { Work(takes_long); });
    }
    ~JobQueue() {
        {
            std::lock_guard lock(mutex_);
            is_closing_ = true;
        }
        news_.notify_all();
        StopRendering();  // otherwise the program would end only after the current piece of music is made
        for (std::thread& thread : threads_) thread.join();
    }

    void Add(const JobPtr& job, bool is_urgent) {
        {
            std::lock_guard lock(mutex_);
            if (job->begun) return;
            std::deque<std::weak_ptr<SoundData::Job>>& jobs = job->is_long ? long_jobs_ : jobs_;
            if (is_urgent)
                jobs.push_front(job);
            else
                jobs.push_back(job);
        }
        news_.notify_all();
    }

private:
    void Work(bool takes_long) {
        while (const JobPtr job = Next(takes_long)) job->work();
    }

    JobPtr Next(bool takes_long) {
        std::unique_lock lock(mutex_);
        for (;;) {
            news_.wait(lock, [&] { return is_closing_ || !jobs_.empty() || (takes_long && !long_jobs_.empty()); });
            if (is_closing_) return nullptr;
            auto& jobs = takes_long && !long_jobs_.empty() ? long_jobs_ : jobs_;
            const JobPtr job = jobs.front().lock();
            jobs.pop_front();
            // Skips jobs that aren't needed any more, and those that have begun: urgent ones can be in the queue twice.
            if (job && !job->begun.exchange(true)) return job;
        }
    }

    std::mutex mutex_;
    std::condition_variable news_;
    std::deque<std::weak_ptr<SoundData::Job>> jobs_, long_jobs_;
    bool is_closing_ = false;
    std::thread threads_[3];
};

// All clips whose data may be in memory, or in the making.
std::vector<SoundClip*>& ClipsInMemory() {
    static auto* made = new std::vector<SoundClip*>;
    return *made;
}

double now = 0;  // seconds since the start, added up by EvictUnheard

JobQueue& TheJobQueue() {
    static JobQueue queue;
    return queue;
}

// Reads a WAV file and converts it to the mixer's format. Empty if it can't be read.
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
    Recording recording{std::vector<StoredFrame>(size_t(converter.len_cvt) / sizeof(StoredFrame))};
    std::memcpy(recording.frames.data(), buffer.data(), recording.frames.size() * sizeof(StoredFrame));
    return recording;
}

}  // namespace

SoundClip::SoundClip(std::string name, float length, std::function<Recording()> make, std::string family)
    : name_(std::move(name)), length_(length), make_(std::move(make)), family_(std::move(family)) {}

SoundClip::~SoundClip() {
    std::erase(ClipsInMemory(), this);
}

SoundData SoundClip::Data() {
    Prepare();
    was_played_ = true;
    const SoundData data(job_);
    if (!data.IsReady()) TheJobQueue().Add(job_, true);
    return data;
}

void SoundClip::Prepare() {
    MarkInUse();
    was_played_ = false;
    if (job_) return;
    if (!Contains(ClipsInMemory(), this)) ClipsInMemory().push_back(this);
    job_ = last_job_.lock();
    if (job_) return;
    job_ = std::make_shared<SoundData::Job>();
    job_->work = std::packaged_task<Recording()>(make_);
    job_->result = job_->work.get_future().share();
    job_->is_long = length_ > kMinMusicLength;
    last_job_ = job_;
    TheJobQueue().Add(job_, false);
}

void SoundClip::ReleaseData() {
    job_ = nullptr;
}

void SoundClip::MarkInUse() {
    heard_ = now;
}

void SoundClip::EvictUnheard(float passed, size_t most_of_long, size_t most_of_others) {
    std::erase_if(ClipsInMemory(), [](const SoundClip* clip) { return clip->last_job_.expired(); });
    std::ranges::sort(ClipsInMemory(), std::greater(), &SoundClip::heard_);
    double long_ones = 0, others = 0;  // bytes
    for (SoundClip* clip : ClipsInMemory()) {
        double& all = clip->IsLong() ? long_ones : others;
        all += double(clip->length_) * (clip->IsLong() ? kLongRate : kSampleRate) * sizeof(StoredFrame);
        if (!clip->job_ || clip->heard_ == now) continue;
        const bool is_too_much = all > double(clip->IsLong() ? most_of_long : most_of_others);
        const bool is_begun = clip->job_->begun, is_being_made = is_begun && !SoundData(clip->job_).IsReady();
        // The clip was stopped before its data was made, so the data isn't needed any more.
        const bool is_unwanted = clip->was_played_ && !is_begun && clip->job_.use_count() == 1;
        if ((is_too_much && !is_being_made) || is_unwanted) clip->ReleaseData();
    }
    now += passed;
}

std::shared_ptr<SoundClip> WavClip(const std::string& name, std::string_view bytes) {
    const Recording recording = ReadWav(bytes);
    if (recording.frames.empty()) {
        LogError("Sound " + name + ": not a readable WAV file");
        return nullptr;
    }
    const float length = float(recording.frames.size()) / kSampleRate;
    return std::make_shared<SoundClip>(name, length, [bytes = std::string(bytes)] { return ReadWav(bytes); });
}

}  // namespace engine
