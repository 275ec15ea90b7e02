#include "engine/bundles/bundle.h"

#include <algorithm>
#include <charconv>
#include <fstream>
#include <stdexcept>
#include <unordered_map>

#include "engine/core/life_cycle.h"
#include "engine/core/log.h"
#include "engine/core/text.h"

namespace Engine {

namespace {

/// Open bundles by the file that they came from.
std::vector<std::pair<std::filesystem::path, Bundle*>>& Opened() {
    static auto& opened = *new std::vector<std::pair<std::filesystem::path, Bundle*>>;
    return opened;
}

class LateBundle final : public LateTarget {
public:
    explicit LateBundle(std::filesystem::path file) : file_(std::move(file)) {}
    Result Find() override {
        Bundle* bundle = Bundle::Open(file_);
        return {bundle, bundle};
    }

private:
    const std::filesystem::path file_;
};

}  // namespace

/// The file begins with text: "bundle NAME", then a line "SIZE PATH" for each asset, then an empty line. The contents
/// follow in the same order. It may come from anywhere, so nothing in it is trusted.
class Bundle::Store final : public AssetStore {
public:
    explicit Store(const std::filesystem::path& path)
        : AssetStore(Resources::Store().shared_from_this()), file_(path, std::ios::binary) {
        std::string line;
        if (!std::getline(file_, line) || !line.starts_with("bundle ")) throw std::runtime_error("it is no bundle");
        Name = line.substr(7);
        std::vector<uint64_t> sizes;
        while (std::getline(file_, line) && !line.empty()) {
            const size_t blank = line.find(' ');
            uint64_t size = 0;
            const auto [end, error] = std::from_chars(line.data(), line.data() + std::min(blank, line.size()), size);
            if (blank == line.npos || error != std::errc() || end != line.data() + blank) {
                throw std::runtime_error("its list of assets is damaged");
            }
            constexpr size_t maxPathLength = 255;  // every ending of a path becomes a name
            if (line.size() - blank - 1 > maxPathLength) throw std::runtime_error("a path in it is too long");
            sizes.push_back(size);
            Paths.push_back(ToLower(line.substr(blank + 1)));
        }
        if (!file_) throw std::runtime_error("it is cut off");
        uint64_t begin = static_cast<uint64_t>(file_.tellg());
        const uint64_t whole = std::filesystem::file_size(path);
        for (size_t i = 0; i < Paths.size(); ++i) {
            if (sizes[i] > whole - begin) throw std::runtime_error("it is cut off");
            if (!places_.emplace(Paths[i], Place{begin, sizes[i]}).second) {
                throw std::runtime_error("it holds two assets \"" + Paths[i] + "\"");
            }
            begin += sizes[i];
            AddNames(Paths[i]);
        }
    }

    std::string Read(const std::string& path) const override {
        const Place place = places_.at(path);
        std::string content(place.Size, '\0');
        file_.clear();
        file_.seekg(static_cast<std::streamoff>(place.Begin));
        if (!file_.read(content.data(), static_cast<std::streamsize>(place.Size))) {
            throw std::runtime_error("The bundle \"" + Name + "\" cannot be read any more");
        }
        return content;
    }

    bool Has(std::string_view name) const { return ids_.contains(ToLower(name)); }

    std::string Name;
    std::vector<std::string> Paths;

private:
    struct Place {
        uint64_t Begin, Size;
    };

    /// "a/b/c.png" is found as itself, as "b/c.png" and "c.png", and as each of them without ending.
    void AddNames(const std::string& path) {
        const std::string& id = AddFile(path);
        size_t begin = 0;
        do {
            ids_.emplace(path.substr(begin), id);
            if (begin < id.size()) ids_.emplace(id.substr(begin), id);
            begin = path.find('/', begin) + 1;
        } while (begin != 0);
    }
    std::string IdFor(std::string_view name) const override {
        const auto found = ids_.find(ToLower(name));
        return found == ids_.end() ? std::string(name) : found->second;
    }

    mutable std::ifstream file_;
    std::unordered_map<std::string, Place> places_;
    std::unordered_map<std::string, std::string> ids_;
};

Bundle::Bundle(std::shared_ptr<Store> store) : store_(std::move(store)) {}

Bundle::~Bundle() = default;

Bundle* Bundle::Open(const std::filesystem::path& file) {
    const auto path = std::filesystem::absolute(file).lexically_normal();
    const auto known = std::ranges::find(Opened(), path, [](const auto& opened) { return opened.first; });
    if (known != Opened().end()) return known->second;
    try {
        auto* bundle = new Bundle(std::make_shared<Store>(path));
        Opened().emplace_back(path, bundle);
        if (bundle->HoldsScenes()) Resources::AddScenes(bundle->store_);
        return bundle;
    } catch (const std::exception& failure) {
        static const Logger log = Logger::Get("Bundle");
        log.Error("The bundle \"" + path.string() + "\" cannot be opened: " + failure.what());
        return nullptr;
    }
}

std::shared_ptr<ResourceRequest> Bundle::OpenAsync(const std::filesystem::path& file) {
    return Resources::LoadAsync(std::make_unique<LateBundle>(file));
}

std::optional<std::filesystem::path> Bundle::PathBelow(const std::filesystem::path& folder, std::string_view name) {
    const std::filesystem::path path(name);
    if (path.empty() || path.is_absolute() || name.find_first_of(std::string_view("\\:\0", 3)) != name.npos) return {};
    for (const std::filesystem::path& part : path) {
        if (part.empty() || part == "." || part == "..") return {};
    }
    return folder / path;
}

const std::string& Bundle::Name() const { return store_->Name; }

const std::vector<std::string>& Bundle::AssetNames() const { return store_->Paths; }

bool Bundle::Contains(std::string_view name) const { return store_ && store_->Has(name); }

bool Bundle::HoldsScenes() const {
    return std::ranges::any_of(store_->Paths, [](const std::string& path) {
        return path.starts_with("scenes/") || path.find("/scenes/") != path.npos;
    });
}

AssetStore& Bundle::Assets() const { return *store_; }

void Bundle::Unload(bool withAssets) {
    if (IsExpired()) return;
    static auto& kept = *new std::vector<std::shared_ptr<Store>>;
    if (!withAssets) kept.push_back(store_);
    std::erase_if(Opened(), [this](const auto& opened) { return opened.second == this; });
    Expire();
    store_ = nullptr;
    LifeCycle::ReleaseLater(this);
}

}  // namespace Engine
