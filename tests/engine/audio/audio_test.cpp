/*
 * Checks audio sources, a listener and the music engine in a test world where playing time follows
 * the world's steps. The fixture builds a short silent clip in memory and gives it to one source.
 * The tests then step time, move or switch objects, and read back whether the source plays and how
 * loud each ear hears it.
 */
#include <gmock/gmock.h>

#include "engine/audio/audio_source.h"
#include "engine/audio/music_engine.h"
#include "engine/core/scene_object.h"
#include "engine/test_world.h"

namespace Engine {

namespace {

template <class T>
void Append(std::string& bytes, T number) {
    bytes.append(reinterpret_cast<const char*>(&number), sizeof number);
}

/// Silence, as a file.
std::string Wave(float seconds) {
    constexpr uint32_t rate = 8000;
    // One byte for each sample, so 0.5 seconds at 8000 samples a second make 4000 bytes.
    const auto size = uint32_t(seconds * rate);
    std::string bytes = "RIFF____WAVEfmt ";
    Append<uint32_t>(bytes, 16);
    // The type of the loop variable decides how many bytes Append writes, so 16-bit and 32-bit
    // fields need separate loops.
    for (const uint16_t value : {1, 1}) Append(bytes, value);
    for (const uint32_t value : {rate, rate}) Append(bytes, value);
    for (const uint16_t value : {1, 8}) Append(bytes, value);
    bytes += "data";
    Append(bytes, size);
    // Unsigned 8-bit samples rest at 0x80, not at 0.
    return bytes + std::string(size, '\x80');
}

}  // namespace

class AudioTest : public TestWorld {
protected:
    AudioTest() {
        source_ = SceneObject::Create("Source")->AddComponent<AudioSource>();
        // The component has already woken without a clip here, so nothing plays until a test asks
        // for it.
        source_->Clip = &clip_;
    }

    AudioClip clip_{"Click", Wave(0.5f)};
    AudioSource* source_;
};

TEST_F(AudioTest, ASourceKnowsWithoutADeviceWhenItEnds) {
    EXPECT_FLOAT_EQ(clip_.Length(), 0.5f);
    EXPECT_EQ(AudioClip("None", "no sound").Length(), 0);

    source_->Play();
    // 32 steps make a second, so the clip lasts 16: it still plays after 15 and has ended after
    // 17.
    Step(15);
    EXPECT_TRUE(source_->IsPlaying());
    Step(2);
    EXPECT_FALSE(source_->IsPlaying());

    source_->Pitch = 2;
    source_->PlayDelayed(0.5f);
    // 16 steps of waiting and 8 of sound at double pitch end at step 24, between the checks at 20
    // and 28.
    Step(20);
    EXPECT_TRUE(source_->IsPlaying()) << "it waited for 16 steps";
    Step(8);
    EXPECT_FALSE(source_->IsPlaying()) << "twice as fast";

    source_->Loop = true;
    source_->Play();
    Step(100);
    EXPECT_TRUE(source_->IsPlaying());
    source_->Object()->SetActive(false);
    EXPECT_FALSE(source_->IsPlaying());
    source_->Object()->SetActive(true);
    EXPECT_TRUE(source_->IsPlaying()) << "it plays on wake";

    auto* later = SceneObject::Create("Later")->AddComponent<AudioSource>();
    later->Clip = &clip_;
    EXPECT_FALSE(later->IsPlaying()) << "on wake it had nothing to play";
}

TEST_F(AudioTest, IsHeardFromItsPlaceInTheWorld) {
    EXPECT_EQ(source_->Hear().Left, 0) << "nobody listens";
    auto* listener = SceneObject::Create("Ear")->AddComponent<AudioListener>();
    source_->Object()->SetPosition({10, 0, 0});
    EXPECT_FLOAT_EQ(source_->Hear().Left, 1);

    source_->SpatialBlend = 1;
    source_->MinDistance = 5;
    EXPECT_NEAR(source_->Hear().Left, 0, 1e-5f);
    EXPECT_FLOAT_EQ(source_->Hear().Right, 0.5f) << "twice as far away as needed for the full volume";
    // The linear fall gives (15 - 10) / (15 - 5) = 0.5 at distance 10, and the turned listener now
    // has the source on its left.
    source_->RollOff = AudioRollOff::Linear;
    source_->MaxDistance = 15;
    listener->Object()->SetRotation(Quaternion::Euler(0, 180, 0));
    EXPECT_FLOAT_EQ(source_->Hear().Left, 0.5f);
    source_->Object()->SetPosition({0.1f, 0, 0});
    EXPECT_NEAR(source_->Hear().Left, source_->Hear().Right, 0.1f)
        << "what passes the ear does not jump to its other side";
    listener->SetEnabled(false);
    EXPECT_EQ(source_->Hear().Left, 0);
}

TEST_F(AudioTest, MusicMixesTwoLoopsByIntensity) {
    MusicEngine::Current().AddIntensity(0.5f);
    EXPECT_EQ(MusicEngine::Current().Intensity(), 0.5f) << "also without music";

    auto* music = SceneObject::Create("Music")->AddComponent<MusicEngine>();
    music->Tense = source_;
    ASSERT_EQ(&MusicEngine::Current(), music);
    // Intensity is capped at 1, and the hold keeps it there for the five seconds in which the
    // loop's volume rises.
    music->AddIntensity(2);
    music->HoldIntensity(true);
    Step(5 * 32);
    EXPECT_EQ(music->Intensity(), 1);
    EXPECT_EQ(source_->Volume, 1);
    music->HoldIntensity(false);
    Step(32);
    EXPECT_LT(music->Intensity(), 1);
}

}  // namespace Engine
