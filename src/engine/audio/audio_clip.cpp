#include "engine/audio/audio_clip.h"

#include <cstring>
#include <filesystem>

#include "engine/assets/asset_store.h"
#include "engine/core/field_table.h"

namespace Engine {

namespace {

static_assert(Registered<AudioClip>);
static_assert(Registered<AudioMixerGroup>);

std::unique_ptr<Asset> ReadClip(AssetStore& store, const std::string& path) {
    return std::make_unique<AudioClip>(std::filesystem::path(path).stem(), store.Read(path));
}

const bool readsSounds = [] {
    AssetStore::AddFormat<AudioClip>(".ogg", ReadClip);
    AssetStore::AddFormat<AudioClip>(".wav", ReadClip);
    return true;
}();

/// Both formats write the lowest byte first. 0 behind the end.
template <class T>
T Number(std::string_view bytes, size_t at) {
    T number = 0;
    if (at <= bytes.size() && bytes.size() - at >= sizeof number) std::memcpy(&number, &bytes[at], sizeof number);
    return number;
}

float LengthOfWave(std::string_view bytes) {
    uint32_t bytesPerSecond = 0;
    for (size_t at = 12; at + 8 <= bytes.size();) {
        const std::string_view kind = bytes.substr(at, 4);
        const uint32_t size = Number<uint32_t>(bytes, at + 4);
        if (kind == "fmt ") bytesPerSecond = Number<uint32_t>(bytes, at + 16);
        if (kind == "data") return bytesPerSecond > 0 ? float(size) / float(bytesPerSecond) : 0;
        at += 8 + size_t(size) + size % 2;
    }
    return 0;
}

float LengthOfOgg(std::string_view bytes) {
    const size_t head = bytes.find("\x01vorbis"), lastPage = bytes.rfind("OggS");
    if (head == bytes.npos || lastPage == bytes.npos) return 0;
    const uint32_t rate = Number<uint32_t>(bytes, head + 12);
    return rate > 0 ? float(double(Number<uint64_t>(bytes, lastPage + 6)) / rate) : 0;
}

}  // namespace

AudioClip::AudioClip(std::string name, std::string encoded) : Name(std::move(name)), Encoded(std::move(encoded)) {
    length_ = Encoded.starts_with("OggS") ? LengthOfOgg(Encoded) : LengthOfWave(Encoded);
}

}  // namespace Engine
