#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/bundles/bundle.h"
#include "engine/bundles/digest.h"

namespace Engine {

/// What a downloaded bundle is kept under: the digest of its content, or a name and a version.
class BundleKey {
public:
    BundleKey(const Digest& content) : content_(content) {}
    BundleKey(std::string_view fileName, uint32_t version) : name_(Digest::Of(fileName)), version_(version) {}

private:
    friend class BundleCache;
    std::optional<Digest> content_;
    Digest name_;
    uint32_t version_ = 0;
};

/// A folder of downloaded bundles. Its files are named by digests, never by what a server calls them, and are compared
/// with the digest of their content before they are used.
class BundleCache {
public:
    /// None when there is no such folder.
    static std::optional<BundleCache> Find(const std::filesystem::path& folder);
    static BundleCache Create(const std::filesystem::path& folder);
    /// Where downloads go; at first a folder among the persistent data.
    static BundleCache& Current();
    void MakeCurrent() const { Current() = *this; }

    const std::filesystem::path& Folder() const { return folder_; }
    void Clear();
    std::vector<uint32_t> Versions(std::string_view fileName) const;

    /// None when it is not there; a damaged file is removed.
    std::optional<std::filesystem::path> Find(const BundleKey& key);
    /// Throws when the content does not match the key, or the file cannot be written.
    std::filesystem::path Add(const BundleKey& key, std::string_view content);

private:
    explicit BundleCache(std::filesystem::path folder) : folder_(std::move(folder)) {}

    std::filesystem::path folder_;
};

/// Downloads a bundle, unless the current cache has it, and opens it. `Done` comes at the start of a later frame.
class BundleDownload final : public Operation {
public:
    static std::shared_ptr<BundleDownload> Start(const std::string& address, const BundleKey& key);

    /// Empty when all went well.
    std::string Error;
    Ref<Engine::Bundle> Bundle;

private:
    static Routine Run(std::shared_ptr<BundleDownload> download, std::string address, BundleKey key);
};

}  // namespace Engine
