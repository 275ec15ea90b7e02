#include "engine/bundles/bundle_cache.h"

#include <charconv>
#include <fstream>
#include <stdexcept>

#include "engine/core/files.h"
#include "engine/services/device.h"
#include "engine/services/http_request.h"

namespace Engine {

namespace {

constexpr std::string_view ending = ".bundle";

}  // namespace

std::optional<BundleCache> BundleCache::Find(const std::filesystem::path& folder) {
    if (!std::filesystem::is_directory(folder)) return {};
    return BundleCache(folder);
}

BundleCache BundleCache::Create(const std::filesystem::path& folder) {
    std::filesystem::create_directories(folder);
    return BundleCache(folder);
}

BundleCache& BundleCache::Current() {
    static BundleCache current(std::filesystem::path(Device::Current().PersistentDataFolder) / "bundles");
    return current;
}

void BundleCache::Clear() {
    if (!std::filesystem::is_directory(folder_)) return;
    for (const auto& file : std::filesystem::directory_iterator(folder_)) {
        if (file.path().extension() == ending) std::filesystem::remove(file);
    }
}

// A file is called "CONTENT.bundle" or "NAME-VERSION-CONTENT.bundle", where CONTENT and NAME are digests.

std::vector<uint32_t> BundleCache::Versions(std::string_view fileName) const {
    std::vector<uint32_t> versions;
    const std::string prefix = Digest::Of(fileName).ToString() + "-";
    if (!std::filesystem::is_directory(folder_)) return versions;
    for (const auto& entry : std::filesystem::directory_iterator(folder_)) {
        const std::string name = entry.path().filename().string();
        uint32_t version = 0;
        if (!name.starts_with(prefix) || !name.ends_with(ending)) continue;
        std::from_chars(name.data() + prefix.size(), name.data() + name.size(), version);
        versions.push_back(version);
    }
    return versions;
}

std::optional<std::filesystem::path> BundleCache::Find(const BundleKey& key) {
    if (!std::filesystem::is_directory(folder_)) return {};
    const std::string prefix =
        key.content_ ? key.content_->ToString() : key.name_.ToString() + "-" + std::to_string(key.version_) + "-";
    for (const auto& entry : std::filesystem::directory_iterator(folder_)) {
        const std::string name = entry.path().stem().string();
        if (entry.path().extension() != ending || !name.starts_with(prefix)) continue;
        if (name.ends_with(Digest::Of(TryReadFile(entry.path()).value_or("")).ToString())) return entry.path();
        std::filesystem::remove(entry.path());
    }
    return {};
}

std::filesystem::path BundleCache::Add(const BundleKey& key, std::string_view content) {
    const Digest digest = Digest::Of(content);
    if (key.content_ && *key.content_ != digest) throw std::runtime_error("The download is damaged: wrong hash");
    std::string name = digest.ToString();
    if (!key.content_) name = key.name_.ToString() + "-" + std::to_string(key.version_) + "-" + name;

    std::filesystem::create_directories(folder_);
    const std::filesystem::path path = folder_ / name.append(ending), unfinished = folder_ / "unfinished";
    std::ofstream file(unfinished, std::ios::binary);
    file.write(content.data(), static_cast<std::streamsize>(content.size()));
    file.close();
    if (!file) throw std::runtime_error("The download cannot be written to \"" + path.string() + "\"");
    std::filesystem::rename(unfinished, path);
    return path;
}

// ---- Downloads ----

std::shared_ptr<BundleDownload> BundleDownload::Start(const std::string& address, const BundleKey& key) {
    auto download = std::make_shared<BundleDownload>();
    StartDetached(Run(download, address, key));
    return download;
}

Routine BundleDownload::Run(std::shared_ptr<BundleDownload> download, std::string address, BundleKey key) {
    co_await NextFrame();
    try {
        std::optional<std::filesystem::path> file = BundleCache::Current().Find(key);
        if (!file) {
            HttpRequest request(address);
            while (!request.IsDone()) {
                download->Progress = request.Progress();
                co_await NextFrame();
            }
            if (!request.Succeeded()) throw std::runtime_error(request.Error());
            file = BundleCache::Current().Add(key, request.Body());
        }
        download->Bundle = Engine::Bundle::Open(*file);
        if (!download->Bundle) {
            std::filesystem::remove(*file);  // or every later attempt would find it
            throw std::runtime_error("The download is no bundle");
        }
    } catch (const std::exception& failure) {
        download->Error = failure.what();
    }
    download->Complete();
}

}  // namespace Engine
