#include "engine/device/sound.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <cstring>
#include <fstream>
#include <thread>

#include "engine/assets/resources.h"
#include "engine/audio/audio_source.h"
#include "engine/core/scene_object.h"
#include "engine/test_world.h"

namespace Engine {

/// What would go to the loudspeakers goes to a file.
class SoundTest : public TestWorld {
protected:
    SoundTest() {
        setenv("SDL_AUDIODRIVER", "disk", 1);
        setenv("SDL_DISKAUDIOFILE", file_.c_str(), 1);
        setenv("SDL_DISKAUDIODELAY", "5", 1);
        Sound::Open();
        SceneObject::Create("Ear")->AddComponent<AudioListener>();
    }
    ~SoundTest() override { Sound::Close(); }

    struct Peaks {
        int Left = 0, Right = 0, Difference = 0;
    };
    Peaks Hear() const {
        std::ifstream file(file_, std::ios::binary);
        Peaks peaks;
        int16_t frame[2];
        while (file.read(reinterpret_cast<char*>(frame), sizeof frame)) {
            peaks.Left = std::max(peaks.Left, std::abs(int(frame[0])));
            peaks.Right = std::max(peaks.Right, std::abs(int(frame[1])));
            peaks.Difference = std::max(peaks.Difference, std::abs(frame[0] - frame[1]));
        }
        return peaks;
    }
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
        constexpr size_t head = 44;
        std::string wave = Resources::Load<AudioClip>("Sounds/Battle/Engine")->Encoded.substr(0, head);
        const auto size = uint32_t(samples.size() * sizeof samples[0]);
        std::memcpy(&wave[head - sizeof size], &size, sizeof size);
        return wave.append(reinterpret_cast<const char*>(samples.data()), size);
    }
    /// Until something comes from the right.
    void Wait(int steps = 0) {
        for (int wait = 0; wait < 200 && Hear().Right == 0; ++wait) {
            Step(steps);
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        }
    }

    std::string file_ = testing::TempDir() + "/sound.raw";
};

TEST_F(SoundTest, PlaysAClipOnItsSide) {
    const AudioSource* source = AddSource(Resources::Load<AudioClip>("Sounds/Interface/Click"), 1);
    source->PlayOneShot(source->Clip);
    Step();
    Wait();
    EXPECT_GT(Hear().Right, 1000);
    EXPECT_LT(Hear().Left, 10);
}

TEST_F(SoundTest, AShotIsHeardFromItsFirstMomentAndOnlyOnce) {
    AudioClip shot("Shot", Shot(10000));
    AddSource(&shot, 0)->Play();
    int loud = 0;
    for (int i = 0; i < 5; ++i) {
        Step();  // a moment passes before the device learns of it
        for (const int16_t sample : Sound::Capture(0.6)) loud += sample > 5000;  // faster than the clock
    }
    EXPECT_EQ(loud, 2 * Sound::Rate / 100);
}

/// Sets the volume of its sound as effects do.
struct SilentEffect final : Component {
    void OnStart() override { Object()->GetComponent<AudioSource>()->Volume = 0; }
    static void Fields(auto&&) {}
};

/// Shoots within a frame, when other objects have started already.
struct SilentGun final : Component {
    AudioClip Clip{"Shot", {}};
    void OnFrame() override {
        auto* source = SceneObject::Create("Shot")->AddComponent<AudioSource>();
        source->Clip = &Clip;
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

TEST_F(SoundTest, MusicIsDecodedInTheBackground) {
    AddSource(Resources::Load<AudioClip>("Sounds/Music/Calm"), 0)->Play();
    Wait(1);
    EXPECT_TRUE(Hear().Left > 100 && Hear().Right > 100);
}

TEST_F(SoundTest, LoopsBeginInStepThoughOneIsDecodedLater) {
    std::string sound = Resources::Load<AudioClip>("Sounds/Battle/Engine")->Encoded;
    constexpr size_t head = 44;
    const std::string second = sound.substr(head);
    for (int i = 0; i < 3; ++i) sound += second;
    const auto size = uint32_t(sound.size() - head);
    std::memcpy(&sound[head - sizeof size], &size, sizeof size);

    AudioClip early("Early", sound), late("Late", sound);
    AudioSource *left = AddSource(&early, -1), *right = AddSource(&late, 1);
    left->Loop = right->Loop = true;
    left->PlayDelayed(1);
    for (int i = 0; i < 31; ++i) {
        Step();
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
    right->PlayDelayed(1 / 32.f);
    Wait(1);
    EXPECT_GT(Hear().Left, 100);
    EXPECT_LE(Hear().Difference, 1) << "but for rounding";
}

TEST_F(SoundTest, ManyShotsAtOnceDoNotClip) {
    const AudioSource* source = AddSource(Resources::Load<AudioClip>("Sounds/Battle/Shot"), 0);
    for (int i = 0; i < 20; ++i) source->PlayOneShot(source->Clip);
    Step();
    Wait();
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
    EXPECT_GT(Hear().Right, 20000);
    EXPECT_LT(Hear().Right, 32767);
}

}  // namespace Engine
