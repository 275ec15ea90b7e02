/*
 * Keeps a sorted map from ids to files and makes their contents on demand. Find first tries the
 * plain formats for the class wanted, then reads the authored file once and looks for the record
 * or part in it; ids that have no entry here go to the other store. Results and mistakes stay in
 * the entry, so later calls answer from there until Reread puts a fresh entry in its place.
 */
#include "engine/assets/asset_store.h"

#include <algorithm>

#include "engine/assets/asset_error.h"
#include "engine/assets/reader.h"
#include "engine/core/log.h"
#include "engine/core/scene_object.h"

namespace Engine {

namespace {

const Logger& Log() {
    static const Logger log = Logger::Get("Assets");
    return log;
}

// Holds the store weakly, so that a waiting reference does not keep a closed bundle open, and
// copies the reference text, whose source may be gone by the first use.
class LateAsset final : public LateTarget {
public:
    LateAsset(std::weak_ptr<AssetStore> store, std::string_view reference, const TargetClass& wanted)
        : store_(std::move(store)), reference_(reference), wanted_(wanted) {}

    Result Find() override {
        const std::shared_ptr<AssetStore> store = store_.lock();
        if (!store) return {};  // a bundle that was closed
        try {
            const Result found = store->Find(reference_, wanted_);
            if (!found.Target) Log().Error(reference_ + " is no " + std::string(wanted_.Name));
            return found;
        } catch (const AssetError&) {
            return {};  // was logged when the file was read
        }
    }

private:
    const std::weak_ptr<AssetStore> store_;
    const std::string reference_;
    const TargetClass& wanted_;
};

// "Mole.tar.xml" loses only ".xml"; the dot in "v1.2/readme" belongs to a folder, so that path is
// its own id.
std::string_view IdOf(std::string_view path) {
    const size_t dot = path.rfind('.'), folder = path.rfind('/');
    return dot != path.npos && (folder == path.npos || dot > folder) ? path.substr(0, dot) : path;
}

}  // namespace

AssetStore::AssetStore(std::shared_ptr<AssetStore> other) : other_(std::move(other)) {}
AssetStore::~AssetStore() = default;

const std::string* AssetStore::Entry::AuthoredPath() const {
    for (const std::string& path : Paths) {
        // The last two are what bundles call their records and atlases.
        for (const std::string_view ending : {".xml", ".asset", ".spriteatlas"}) {
            if (path.ends_with(ending)) return &path;
        }
    }
    return nullptr;
}

bool AssetStore::Contains(std::string_view id) const {
    return entries_.contains(IdFor(id)) || (other_ && other_->Contains(id));
}

std::vector<std::string> AssetStore::Ids(std::string_view prefix) const {
    std::vector<std::string> ids;
    // Ids with one prefix stand together in the sorted map, so the walk ends at the first that
    // differs.
    for (auto entry = entries_.lower_bound(prefix); entry != entries_.end() && entry->first.starts_with(prefix);
         ++entry) {
        ids.push_back(entry->first);
    }
    return ids;
}

const std::string& AssetStore::AddFile(const std::string& path) {
    // Mole.xml and Mole.png share one entry. Map nodes do not move, so the answered key stays
    // valid when files are added.
    const auto entry = entries_.try_emplace(std::string(IdOf(path))).first;
    entry->second.Paths.push_back(path);
    return entry->first;
}

AssetStore::AuthoredText AssetStore::ReadAuthored(std::string_view id) const {
    const auto found = entries_.find(IdFor(id));
    if (found == entries_.end()) return other_ ? other_->ReadAuthored(id) : AuthoredText();
    const std::string* path = found->second.AuthoredPath();
    return path ? AuthoredText{*path, Read(*path)} : AuthoredText();
}

// ---- What files hold ----

LateTarget::Result AssetStore::Find(std::string_view reference, const TargetClass& wanted) {
    const std::string_view name = reference.substr(0, reference.find('#'));
    const auto found = entries_.find(IdFor(name));
    // The other store gets the reference as it was given and maps names itself. An id that is
    // known here hides the other's, even when nothing of the wanted class is found.
    if (found == entries_.end()) return other_ ? other_->Find(reference, wanted) : LateTarget::Result();
    auto& [id, entry] = *found;
    if (Asset* plain = FindPlain(id, entry, wanted)) return Fitting(plain, wanted);
    if (!entry.AuthoredPath()) return {};

    if (!entry.File && entry.Mistakes.empty()) Load(id, entry);
    if (!entry.Mistakes.empty()) throw AssetError(entry.Mistakes);
    if (name.size() == reference.size()) return Fitting(entry.File->Main, wanted);

    const std::string_view part = reference.substr(name.size() + 1);
    // In "GameData/Tanks/Mole#turret" the name has 19 characters, so the part starts at 20:
    // "turret". An entry in Ids wins over what FindPart would find.
    const auto named = entry.File->Ids.find(std::string(part));
    return Fitting(named != entry.File->Ids.end() ? named->second : FindPart(entry.File->Main, part), wanted);
}

std::unique_ptr<LateTarget> AssetStore::FindLate(std::string_view reference, const TargetClass& wanted) {
    return std::make_unique<LateAsset>(weak_from_this(), reference, wanted);
}

void AssetStore::Load(const std::string& id, Entry& entry) {
    try {
        ReadAsset(*this, id, entry.File);
    } catch (const AssetError& error) {
        // Kept so that Find throws them again without another reading or logging.
        entry.Mistakes = error.Mistakes;
        for (const std::string& mistake : error.Mistakes) Log().Error(mistake);
    } catch (...) {  // such as no more descriptors: the next one who asks reads it again
        entry.File = nullptr;
        throw;
    }
}

void AssetStore::Reread(std::string_view prefix) {
    for (auto entry = entries_.lower_bound(prefix); entry != entries_.end() && entry->first.starts_with(prefix);
         ++entry) {
        Entry fresh;
        fresh.Paths = entry->second.Paths;
        // The old entry moves aside whole: records and assets that code holds by plain pointer
        // stay alive as long as the store.
        outdated_.push_back(std::exchange(entry->second, std::move(fresh)));
    }
}

std::vector<std::string> AssetStore::Check() {
    std::vector<std::string> mistakes;
    for (const auto& [id, entry] : entries_) {
        if (!entry.AuthoredPath()) continue;
        try {
            CheckFile(*this, id);
        } catch (const AssetError& error) {
            // One bad file does not keep the others from being checked.
            mistakes.insert(mistakes.end(), error.Mistakes.begin(), error.Mistakes.end());
        }
    }
    return mistakes;
}

// ---- Other formats ----

void AssetStore::ReleaseUnused() {
    for (auto& [id, entry] : entries_) {
        std::erase_if(entry.Plain, [](const auto& plain) { return !plain.second->IsReferred(); });
    }
}

std::vector<std::unique_ptr<AssetStore::Format>>& AssetStore::Formats() {
    // Never destroyed, and each format has its own allocation: entries compare formats by address,
    // which must hold while the vector grows.
    static auto& formats = *new std::vector<std::unique_ptr<Format>>;
    if (formats.empty()) {
        formats.push_back(std::make_unique<Format>(Format{
            "", &TargetClassOf<TextAsset>, [](AssetStore& store, const std::string& path) -> std::unique_ptr<Asset> {
                auto text = std::make_unique<TextAsset>();
                text->Text = store.Read(path);
                return text;
            }}));
    }
    return formats;
}

void AssetStore::AddFormat(Format format) { Formats().push_back(std::make_unique<Format>(std::move(format))); }

Asset* AssetStore::FindPlain(const std::string& id, Entry& entry, const TargetClass& wanted) {
    for (const auto& format : Formats()) {
        if (format->Class != &wanted) continue;
        for (const std::string& path : entry.Paths) {
            if (!path.ends_with(format->Ending)) continue;
            for (const auto& [known, asset] : entry.Plain) {
                if (known == format.get()) return asset.get();
            }
            // Stored only after Make has succeeded; if it throws, the next call tries again.
            std::unique_ptr<Asset> asset = format->Make(*this, path);
            asset->AssetName = id;
            return entry.Plain.emplace_back(format.get(), std::move(asset)).second.get();
        }
    }
    return nullptr;
}

}  // namespace Engine
