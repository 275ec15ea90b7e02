/*
 * Plays clips through the engine's sound device without loudspeakers and measures the samples that
 * come out. Some tests pull the mix themselves: they start a source, call `Step` so that the
 * device learns of it, and take a stretch of sound with `Sound::Capture`, which need not keep pace
 * with the clock. The others reopen the device on a file or a pipe through SDL's disk driver, so
 * that its own thread does the writing. `Peaks` then boils the interleaved samples down to a few
 * numbers to compare.
 */
#include "engine/device/sound.h"

#include <SDL2/SDL.h>
#include <fcntl.h>
#include <gmock/gmock.h>
#include <sys/ioctl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <csignal>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <thread>

#include "engine/assets/resources.h"
#include "engine/audio/audio_source.h"
#include "engine/core/scene_object.h"
#include "engine/test_world.h"

namespace Engine {

class SoundTest : public TestWorld {
protected:
    SoundTest() {
        setenv("SDL_AUDIODRIVER", "dummy", 1);
        Sound::Open();
        Sound::Capture(0);  // from here on the device's thread takes nothing away
        SceneObject::Create("Ear")->AddComponent<AudioListener>();
    }
    ~SoundTest() override { Sound::Close(); }

    /// What would go to the loudspeakers goes to this file.
    static void OpenFile(const std::string& path) {
        // SDL reads these variables while it opens audio, so the dummy device from the constructor
        // has to be closed first and `Open` has to come last.
        Sound::Close();
        setenv("SDL_AUDIODRIVER", "disk", 1);
        setenv("SDL_DISKAUDIOFILE", path.c_str(), 1);
        // The disk driver waits this many milliseconds after a buffer in place of the buffer's
        // playing time.
        setenv("SDL_DISKAUDIODELAY", "5", 1);
        Sound::Open();
    }
    /// It goes to a pipe, whose end for reading this returns. The device hangs when the pipe is full, and fails when
    /// that end is closed.
    static int OpenPipe(const std::string& path) {
        // `mkfifo` fails where the name is taken, as by the pipe of an earlier run.
        std::filesystem::remove(path);
        mkfifo(path.c_str(), S_IRUSR | S_IWUSR);
        signal(SIGPIPE, SIG_IGN);  // or the failure would end the program
        // The reader comes first and does not block: a blocking open would wait for a writer,
        // which appears only with `OpenFile` below.
        const int end = open(path.c_str(), O_RDONLY | O_NONBLOCK | O_CLOEXEC);
        OpenFile(path);
        return end;
    }

    // Grows over several calls of `Add`. The frames (100, -50) and (-300, 20) give Left 300, Right
    // 50 and Difference 320.
    struct Peaks {
        int Left = 0, Right = 0, Difference = 0;

        void Add(const std::vector<int16_t>& samples) {
            // Comparing `i + 1` skips an odd sample at the end and keeps an empty vector from
            // wrapping around, as `size() - 1` would.
            for (size_t i = 0; i + 1 < samples.size(); i += 2) {
                Left = std::max(Left, std::abs(samples[i]));
                Right = std::max(Right, std::abs(samples[i + 1]));
                Difference = std::max(Difference, std::abs(samples[i] - samples[i + 1]));
            }
        }
    };
    // Only prepares the source; the caller starts it. A pan of -1 is the left side and 1 the
    // right.
    static AudioSource* AddSource(Ref<AudioClip> clip, float pan) {
        auto* source = SceneObject::Create("Source")->AddComponent<AudioSource>();
        source->Clip = std::move(clip);
        source->StereoPan = pan;
        return source;
    }
    /// A hundredth of a second at this strength, and half a second of silence.
    static std::string Shot(int16_t strength) {
        std::vector<int16_t> samples(Sound::Rate / 2);
        std::fill_n(samples.begin(), Sound::Rate / 100, strength);
        // The header is borrowed from an existing clip, so the samples must suit that clip's
        // format. Its last four bytes, 40 to 43, hold the length of the data and are overwritten
        // with the new one.
        constexpr size_t head = 44;
        std::string wave = Resources::Load<AudioClip>("Sounds/Battle/Engine")->Encoded.substr(0, head);
        const auto size = uint32_t(samples.size() * sizeof samples[0]);
        std::memcpy(&wave[head - sizeof size], &size, sizeof size);
        return wave.append(reinterpret_cast<const char*>(samples.data()), size);
    }
    /// Until something comes from the right, however long the machine takes to decode it.
    static Peaks WaitForSound() {
        // Only the right side ends the loop, so the caller must have started something that is
        // heard there. The peaks include all that was captured on the way.
        Peaks heard;
        while (heard.Right <= 100) {
            Step();
            heard.Add(Sound::Capture(1 / 32.));
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return heard;
    }
};

TEST_F(SoundTest, TheDevicePlaysAClipOnItsSide) {
    const std::string path = testing::TempDir() + "/sound.raw";
    OpenFile(path);

    const AudioSource* source = AddSource(Resources::Load<AudioClip>("Sounds/Interface/Click"), 1);
    source->PlayOneShot(source->Clip);
    Step();
    std::vector<int16_t> samples(Sound::Rate);  // half a second
    // Counted from the size after the step, so the file has to grow by another half second once
    // the clip has been handed over.
    const auto end = std::filesystem::file_size(path) + samples.size() * sizeof samples[0];
    while (std::filesystem::file_size(path) < end) std::this_thread::sleep_for(std::chrono::milliseconds(5));
    // Closed before reading, so that the size is final. It may exceed what was waited for, hence
    // the new size of the vector.
    Sound::Close();

    samples.resize(std::filesystem::file_size(path) / sizeof samples[0]);
    std::ifstream(path, std::ios::binary)
        .read(reinterpret_cast<char*>(samples.data()), std::streamsize(samples.size() * sizeof samples[0]));
    Peaks heard;
    heard.Add(samples);
    EXPECT_GT(heard.Right, 1000);
    EXPECT_LT(heard.Left, 10);
}

TEST_F(SoundTest, ALostDeviceIsReplaced) {
    const std::string path = testing::TempDir() + "/lost_device.raw";
    // The name is freed before the reading end closes. The device then fails to write, and when it
    // is opened again under the same name the disk driver makes an ordinary file there. That file
    // is the proof of a replacement, for which the loop waits about a minute.
    const int end = OpenPipe(path);
    std::filesystem::remove(path);
    close(end);
    for (int i = 0; i < 6000 && !std::filesystem::exists(path); ++i) {
        SDL_PumpEvents();  // as an open window does
        Step();
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    EXPECT_TRUE(std::filesystem::exists(path));
}

TEST_F(SoundTest, ADeviceThatHangsIsLeftToItself) {
    // This style starts the program afresh for the child; a plain fork would not carry the
    // device's thread over.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto close = [] {
        // If `Close` hangs, the alarm kills the child, and the test fails instead of standing
        // still.
        alarm(60);
        const int end = OpenPipe(testing::TempDir() + "/hanging_device");
        // Waits until the pipe holds as many bytes as it can, for only then is the device stuck in
        // its write.
        for (int held = 0; held < fcntl(end, F_GETPIPE_SZ); ioctl(end, FIONREAD, &held))
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        Sound::Close();
        _exit(0);  // `exit` would wait for the pipe, to which the device still writes
    };
    EXPECT_EXIT(close(), testing::ExitedWithCode(0), "");
}

TEST_F(SoundTest, AShotIsHeardFromItsFirstMomentAndOnlyOnce) {
    AudioClip shot("Shot", Shot(10000));
    AddSource(&shot, 0)->Play();
    int loud = 0;
    // Five captures make three seconds, six times the length of the clip, so that a second playing
    // would be counted too.
    for (int i = 0; i < 5; ++i) {
        Step();  // a moment passes before the device learns of it
        for (const int16_t sample : Sound::Capture(0.6)) loud += sample > 5000;  // faster than the clock
    }
    // Each loud moment counts once for either side. At a rate of 48000 that would be 2 * 480 =
    // 960; a lost beginning or a repetition changes the sum.
    EXPECT_EQ(loud, 2 * Sound::Rate / 100);
}

/// Sets the volume of its sound as effects do.
struct SilentEffect final : Component {
    // Needs an AudioSource on the same object before it starts.
    void OnStart() override { Object()->GetComponent<AudioSource>()->Volume = 0; }
    static void Fields(auto&&) {}
};

/// Shoots within a frame, when other objects have started already.
struct SilentGun final : Component {
    AudioClip Clip{"Shot", {}};
    void OnFrame() override {
        auto* source = SceneObject::Create("Shot")->AddComponent<AudioSource>();
        source->Clip = &Clip;
        // Playing begins before the effect exists, so for a moment the source is started with its
        // volume not yet set. That is the gap the test listens to.
        source->Play();
        source->Object()->AddComponent<SilentEffect>();
    }
    static void Fields(auto&&) {}
};

TEST_F(SoundTest, AnEffectIsNotHeardBeforeItHasSetItsVolume) {
    SceneObject::Create("Gun")->AddComponent<SilentGun>()->Clip = AudioClip("Shot", Shot(10000));
    for (int i = 0; i < 5; ++i) {
        Step();
        EXPECT_THAT(Sound::Capture(1 / 32.), testing::Each(0));
    }
}

TEST_F(SoundTest, MusicIsDecodedInTheBackgroundAndFadesOutWithItsScene) {
    AudioSource* music = AddSource(Resources::Load<AudioClip>("Sounds/Music/Calm"), 0);
    music->Loop = true;
    music->Play();
    EXPECT_GT(WaitForSound().Left, 100);
    // Lets the music play on for a second before its object is destroyed.
    Sound::Capture(1);
    Destroy(music->Object());
    Step(2);
    Peaks soon, later;
    // The fade has to be audible in the first quarter of a second and over after two and a
    // quarter, when the samples must be exactly zero.
    soon.Add(Sound::Capture(0.25));
    Sound::Capture(2);
    later.Add(Sound::Capture(0.25));
    EXPECT_GT(soon.Left, 1000);
    EXPECT_EQ(later.Left, 0);
}

TEST_F(SoundTest, LoopsBeginInStepThoughOneIsDecodedLater) {
    std::string sound = Resources::Load<AudioClip>("Sounds/Battle/Engine")->Encoded;
    constexpr size_t head = 44;
    const std::string second = sound.substr(head);
    // The sound becomes four times as long, and the length in the header must follow, without
    // counting the header itself.
    for (int i = 0; i < 3; ++i) sound += second;
    const auto size = uint32_t(sound.size() - head);
    std::memcpy(&sound[head - sizeof size], &size, sizeof size);

    AudioClip early("Early", sound), late("Late", sound);
    AudioSource *left = AddSource(&early, -1), *right = AddSource(&late, 1);
    left->Loop = right->Loop = true;
    // Both are due at the same moment: after 31 steps of 1/32 second the left one has 1/32 left to
    // wait, which is the delay the right one gets. The right one has had no such time to be
    // decoded.
    left->PlayDelayed(1);
    for (int i = 0; i < 31; ++i) {
        Step();
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
    right->PlayDelayed(1 / 32.f);
    const Peaks heard = WaitForSound();
    EXPECT_GT(heard.Left, 100);
    // Both sides play equal data, so a shift between the loops would show as a difference.
    EXPECT_LE(heard.Difference, 1) << "but for rounding";
}

TEST_F(SoundTest, ManyShotsAtOnceDoNotClip) {
    const AudioSource* source = AddSource(Resources::Load<AudioClip>("Sounds/Battle/Shot"), 0);
    for (int i = 0; i < 20; ++i) source->PlayOneShot(source->Clip);
    Step();
    Peaks heard;
    heard.Add(Sound::Capture(0.5));
    // Twenty shots in one frame must stay loud and yet keep below 32767, the limit at which a
    // clipped sum would lie.
    EXPECT_GT(heard.Right, 20000);
    EXPECT_LT(heard.Right, 32767);
}

}  // namespace Engine
