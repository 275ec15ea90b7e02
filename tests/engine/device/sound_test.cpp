#include "engine/device/sound.h"

#include <cmath>
#include <cstdlib>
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
        setenv("SDL_DISKAUDIODELAY", "1", 1);
        Sound::Open();
        SceneObject::Create("Ear")->AddComponent<AudioListener>();
    }
    ~SoundTest() override { Sound::Close(); }

    struct Peaks {
        int Left = 0, Right = 0;
    };
    Peaks Hear() const {
        std::ifstream file(file_, std::ios::binary);
        Peaks peaks;
        int16_t frame[2];
        while (file.read(reinterpret_cast<char*>(frame), sizeof frame)) {
            peaks.Left = std::max(peaks.Left, std::abs(int(frame[0])));
            peaks.Right = std::max(peaks.Right, std::abs(int(frame[1])));
        }
        return peaks;
    }

    std::string file_ = testing::TempDir() + "/sound.raw";
};

TEST_F(SoundTest, PlaysAClipOnItsSide) {
    auto* source = SceneObject::Create("Source")->AddComponent<AudioSource>();
    source->Clip = Resources::Load<AudioClip>("Sounds/Click");
    source->StereoPan = 1;
    source->PlayOneShot(source->Clip);
    Step();
    for (int wait = 0; wait < 200 && Hear().Right == 0; ++wait)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    EXPECT_GT(Hear().Right, 1000);
    EXPECT_LT(Hear().Left, 10);
}

}  // namespace Engine
