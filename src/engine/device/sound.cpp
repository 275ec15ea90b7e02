#include "engine/device/sound.h"

#include <SDL2/SDL.h>
#define OV_EXCLUDE_STATIC_CALLBACKS
#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <atomic>
#include <cmath>
#include <cstring>
#include <future>
#include <limits>
#include <memory>
#include <mutex>
#include <thread>
#include <unordered_map>

#include "engine/audio/audio_source.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"

namespace Engine {

namespace {

constexpr int rate = Sound::Rate;
constexpr size_t maxVoices = 48;
constexpr float longestEffect = 3;  // seconds; what is longer is music

struct Frame {
    int16_t Left, Right;
};

/// Sound as a file holds it.
struct Recording {
    SDL_AudioSpec Format{};
    std::vector<Uint8> Data;  // none when the file is damaged
};

Recording ReadWave(const std::string& encoded) {
    Recording recording;
    Uint8* data = nullptr;
    Uint32 size = 0;
    SDL_RWops* const file = SDL_RWFromConstMem(encoded.data(), int(encoded.size()));
    if (SDL_LoadWAV_RW(file, 1, &recording.Format, &data, &size)) recording.Data.assign(data, data + size);
    SDL_FreeWAV(data);
    return recording;
}

Recording ReadOgg(std::string_view encoded) {
    ov_callbacks callbacks{};
    callbacks.read_func = [](void* buffer, size_t size, size_t count, void* source) {
        auto& rest = *static_cast<std::string_view*>(source);
        const size_t taken = std::min(size * count, rest.size());
        std::memcpy(buffer, rest.data(), taken);
        rest.remove_prefix(taken);
        return taken;
    };
    OggVorbis_File file;
    if (ov_open_callbacks(&encoded, &file, nullptr, 0, callbacks) != 0) return {};
    Recording recording;
    recording.Format.freq = int(ov_info(&file, -1)->rate);
    recording.Format.format = AUDIO_S16LSB;
    recording.Format.channels = Uint8(ov_info(&file, -1)->channels);
    char piece[16384];
    constexpr int isBigEndian = 0, bytesPerSample = 2, isSigned = 1;
    for (long size; (size = ov_read(&file, piece, sizeof piece, isBigEndian, bytesPerSample, isSigned, nullptr)) > 0;)
        recording.Data.insert(recording.Data.end(), piece, piece + size);
    ov_clear(&file);
    return recording;
}

/// A decoded clip, in the format of the device.
class Samples {
public:
    explicit Samples(const std::string& encoded) {
        auto [format, data] = encoded.starts_with("OggS") ? ReadOgg(encoded) : ReadWave(encoded);
        SDL_AudioCVT conversion;
        if (data.empty() ||
            SDL_BuildAudioCVT(&conversion, format.format, format.channels, format.freq, AUDIO_S16SYS, 2, rate) < 0)
            return;
        conversion.len = int(data.size());
        data.resize(data.size() * size_t(conversion.len_mult));
        conversion.buf = data.data();
        SDL_ConvertAudio(&conversion);
        data.resize(size_t(conversion.len_cvt));
        data_ = std::move(data);
    }
    const Frame* Data() const { return reinterpret_cast<const Frame*>(data_.data()); }
    size_t Size() const { return data_.size() / sizeof(Frame); }

private:
    std::vector<Uint8> data_;
};

/// One sound on its way to the ear. The mixer's thread moves it on.
struct Voice {
    uint32_t Playback = 0;  // 0: a one-shot
    std::shared_ptr<const Samples> Sound;
    double Position = 0, Step = 1;  // in frames of the clip
    bool Loop = false;
    AudioSource::Loudness Wanted, Heard;  // changes arrive slowly, else they click
    bool IsStopped = false;

    double Left() const { return Loop ? std::numeric_limits<double>::infinity() : double(Sound->Size()) - Position; }
    /// Its source may still play by the clock when the clip has ended here, and must not begin it again.
    bool HasSource() const { return Playback != 0 && !IsStopped; }
    bool IsOver() const { return !HasSource() && (Left() <= 0 || Heard.Left + Heard.Right < 0.001f); }
    void AddTo(float* mix, size_t frames);
};

void Voice::AddTo(float* mix, size_t frames) {
    const size_t size = Sound->Size();
    const Frame* const data = Sound->Data();
    // Music whose scene has gone does not break off: it fades out within a second.
    const float change = IsStopped && float(size) > longestEffect * rate ? 5.f / rate : 1.f / 256;
    for (size_t i = 0; i < frames; ++i, Position += Step) {
        if (Position >= double(size)) {
            if (!Loop) return;
            Position = std::fmod(Position, double(size));
        }
        const size_t at = size_t(Position), next = at + 1 < size ? at + 1 : Loop ? 0 : at;
        const float share = float(Position - double(at));
        Heard.Left += (Wanted.Left - Heard.Left) * change;
        Heard.Right += (Wanted.Right - Heard.Right) * change;
        mix[2 * i] += Heard.Left * (float(data[at].Left) + float(data[next].Left - data[at].Left) * share);
        mix[2 * i + 1] += Heard.Right * (float(data[at].Right) + float(data[next].Right - data[at].Right) * share);
    }
}

/// Decoded when first heard, an effect at once and music in the background.
struct Decoded {
    Ref<AudioClip> Clip;
    std::shared_ptr<const Samples> Ready;
    std::future<std::shared_ptr<const Samples>> Coming;
};

struct SoundState {
    SDL_AudioDeviceID Device = 0;                // 0: none
    const char* Driver = nullptr;                // of the first device
    std::future<SDL_AudioDeviceID> Replacement;  // is sought for a lost device
    std::unordered_map<const void*, Decoded> Clips;
    std::mutex Mutex;  // guards what follows
    std::vector<Voice> Voices;
    std::vector<float> Mix;
    float Gain = 1;  // of the limiter
};

SoundState& TheSound() {
    static auto& state = *new SoundState;
    return state;
}

/// Turns the whole mix down at once where it would clip, and up again within a tenth of a second.
void Limit(std::vector<float>& mix, float& gain) {
    constexpr float ceiling = 32000, recovery = 10.f / rate;
    for (size_t i = 0; i + 1 < mix.size(); i += 2) {
        const float peak = std::max(std::abs(mix[i]), std::abs(mix[i + 1]));
        gain += (1 - gain) * recovery;
        if (peak * gain > ceiling) gain = ceiling / peak;
        mix[i] *= gain;
        mix[i + 1] *= gain;
    }
}

/// Beyond the cap the quietest one-shots go.
void CapVoices(std::vector<Voice>& voices) {
    const auto weight = [](const Voice& voice) {
        return std::pair(voice.Playback != 0, voice.Wanted.Left + voice.Wanted.Right);
    };
    while (voices.size() > maxVoices) {
        const auto least = std::ranges::min_element(voices, {}, weight);
        if (least->Playback != 0) return;
        voices.erase(least);
    }
}

/// On the mixer's thread.
void Mix(void*, Uint8* bytes, int length) {
    SoundState& state = TheSound();
    auto* const out = reinterpret_cast<int16_t*>(bytes);
    const size_t count = size_t(length) / sizeof(int16_t);
    const std::lock_guard lock(state.Mutex);
    state.Mix.assign(count, 0);
    for (Voice& voice : state.Voices) voice.AddTo(state.Mix.data(), count / 2);
    std::erase_if(state.Voices, [](const Voice& voice) { return voice.IsOver(); });
    Limit(state.Mix, state.Gain);
    std::ranges::transform(state.Mix, out, [](float value) { return int16_t(value); });
}

/// None while it is being decoded.
std::shared_ptr<const Samples> Decode(const Ref<AudioClip>& clip) {
    Decoded& decoded = TheSound().Clips[clip.Identity()];
    if (decoded.Ready) return decoded.Ready;
    if (decoded.Coming.valid()) {
        if (decoded.Coming.wait_for(std::chrono::seconds(0)) == std::future_status::ready) {
            decoded.Ready = decoded.Coming.get();
        }
        return decoded.Ready;
    }
    decoded.Clip = clip;
    if (clip->Length() <= longestEffect) return decoded.Ready = std::make_shared<Samples>(clip->Encoded);
    decoded.Coming = std::async(std::launch::async, [encoded = clip->Encoded] {
        return std::shared_ptr<const Samples>(std::make_shared<Samples>(encoded));
    });
    return nullptr;
}

/// 0 when there is none.
SDL_AudioDeviceID OpenDevice() {
    SDL_AudioSpec format{};
    format.freq = rate;
    format.format = AUDIO_S16SYS;
    format.channels = 2;
    format.samples = 1024;
    format.callback = Mix;
    const SDL_AudioDeviceID device = SDL_OpenAudioDevice(nullptr, 0, &format, nullptr, 0);
    if (device != 0) SDL_PauseAudioDevice(device, 0);
    return device;
}

/// The version that runs may be newer than that of the headers.
bool IsLibraryAtLeast(int minor, int patch = 0) {
    SDL_version version;
    SDL_GetVersion(&version);
    return std::pair(int(version.minor), int(version.patch)) >= std::pair(minor, patch);
}

/// Some device has been lost: the event does not tell whether it was ours.
std::atomic<bool> hasLostDevice = false;

int HearOfLostDevice(void*, SDL_Event* event) {
    if (event->type == SDL_AUDIODEVICEREMOVED && !event->adevice.iscapture) hasLostDevice = true;
    return 0;
}

/// A device is lost when it is pulled out, and when the system's sound server ends. An attempt to replace it begins
/// once a second, in the background, so that it holds up no frame.
void ReplaceLostDevice(SoundState& state) {
    if (state.Replacement.valid()) {
        if (state.Replacement.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
        state.Device = state.Replacement.get();
    } else if (state.Device == 0) {
        return;  // there has never been one
    }
    if (SDL_GetAudioDeviceStatus(state.Device) != SDL_AUDIO_STOPPED && !hasLostDevice) return;
    state.Replacement = std::async(std::launch::async, [driver = state.Driver, lost = std::exchange(state.Device, 0)] {
        std::this_thread::sleep_for(std::chrono::seconds(1));
        // Up to version 2.28 each device has its own link to the sound server, and to open the driver while the server
        // ends would abort the program. Later versions have one link, which is renewed only with the driver.
        if (!IsLibraryAtLeast(30)) {
            SDL_CloseAudioDevice(lost);
            return OpenDevice();
        }
        SDL_AudioQuit();
        hasLostDevice = false;
        // Another driver might take the sound card for itself, and the server could not have it when it comes back.
        return SDL_AudioInit(driver) == 0 ? OpenDevice() : 0;
    });
}

void Update() {
    SoundState& state = TheSound();
    ReplaceLostDevice(state);
    if (state.Device == 0) return;
    const auto& playing = AudibleWorld::Playing();
    const auto& shots = AudibleWorld::OneShots();

    // Before the lock: the mixer must not wait for it.
    bool loopsAreReady = true;
    for (const AudioSource* source : playing) loopsAreReady &= Decode(source->Clip) || !source->Loop;
    for (const AudibleWorld::OneShot& shot : shots) Decode(shot.Clip);

    const std::lock_guard lock(state.Mutex);
    for (Voice& voice : state.Voices) {
        if (!voice.HasSource()) continue;
        if (std::ranges::find(playing, voice.Playback, &AudioSource::Playback) != playing.end()) continue;
        voice.IsStopped = true;
        // The clock is ahead of the mixer: what has just ended may still sound out.
        if (voice.Left() >= rate / 5) voice.Wanted = {};
    }
    for (const AudioSource* source : playing) {
        if (!source->HasBegun()) continue;
        auto voice = std::ranges::find(state.Voices, source->Playback(), &Voice::Playback);
        if (voice == state.Voices.end()) {
            // Loops wait for each other: the halves of a piece of music must begin in the same moment of the mixer.
            if (source->Loop && !loopsAreReady) continue;
            const auto sound = Decode(source->Clip);
            if (!sound || sound->Size() == 0) continue;
            // From its first moment, however late the device learns of it: most of a shot lies there.
            voice = state.Voices.insert(voice, {source->Playback(), sound});
            if (!source->Loop) voice->Heard = source->Hear();  // a loop has no silence to begin with, and fades in
        }
        voice->Wanted = source->Hear();
        voice->Step = std::max(double(source->Pitch), 0.01);
        voice->Loop = source->Loop;
    }
    for (const AudibleWorld::OneShot& shot : shots) {
        const auto sound = Decode(shot.Clip);
        if (!sound || sound->Size() == 0) continue;
        state.Voices.push_back({0, sound, 0, std::max(double(shot.Pitch), 0.01), false, shot.Loudness, shot.Loudness});
    }
    CapVoices(state.Voices);
    std::erase_if(state.Clips, [](const auto& entry) { return entry.second.Clip == nullptr; });
}

}  // namespace

void Sound::Open() {
    SoundState& state = TheSound();
    static const bool joined = [] {
        Loop::AddStep(Loop::Stage::Draw, Update);
        return true;
    }();
    static_cast<void>(joined);
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) state.Device = OpenDevice();
    if (state.Device == 0) Logger::Get("Sound").Warn("There is no sound device: " + std::string(SDL_GetError()));
    state.Driver = SDL_GetCurrentAudioDriver();
    // From this version on the library is a layer above SDL 3, and says of a lost device that it plays.
    if (IsLibraryAtLeast(32, 50)) SDL_AddEventWatch(HearOfLostDevice, nullptr);
}

void Sound::Close() {
    SoundState& state = TheSound();
    SDL_DelEventWatch(HearOfLostDevice, nullptr);
    if (state.Device == 0 && !state.Replacement.valid()) return;
    std::packaged_task<void()> close(
        [device = std::exchange(state.Device, 0), replacement = std::move(state.Replacement)]() mutable {
            if (replacement.valid()) device = replacement.get();
            SDL_CloseAudioDevice(device);
            SDL_QuitSubSystem(SDL_INIT_AUDIO);
        });
    // A sound server that hangs must not keep the window open.
    const std::future<void> closed = close.get_future();
    std::thread(std::move(close)).detach();
    if (closed.wait_for(std::chrono::seconds(2)) != std::future_status::ready) return;
    state.Voices.clear();
    state.Clips.clear();
}

std::vector<int16_t> Sound::Capture(double seconds) {
    SDL_PauseAudioDevice(TheSound().Device, 1);
    std::vector<int16_t> samples(2 * size_t(std::lround(seconds * rate)));
    Mix(nullptr, reinterpret_cast<Uint8*>(samples.data()), int(samples.size() * sizeof(int16_t)));
    return samples;
}

}  // namespace Engine
