#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/asset.h"
#include "engine/core/ref.h"
#include "engine/core/type.h"

namespace Engine {

struct LoadedFile;

/// A file as it is: translations, legal texts, lists that another format describes.
struct TextAsset final : Asset {
    std::string Text;
};

/// A collection of files, each known by its id: its path without ending. What a file holds is made when code first///
/// asks for it, and is the same object from then on.
///
/// Ids come from everywhere, also from other machines: they are looked up among the files found at start and never
/// become a path.
class AssetStore : public std::enable_shared_from_this<AssetStore> {
public:
    virtual ~AssetStore();

    bool Contains(std::string_view id) const;
    /// In alphabetical order, those that begin with the prefix.
    std::vector<std::string> Ids(std::string_view prefix = {}) const;

    /// "GameData/Tanks/Mole", or "GameData/Tanks/Mole#turret" for a part of it: the record or template, or the first
    /// component of the class wanted. Nothing when there is none of that class; throws an `AssetError` when the file
    /// holds mistakes.
    LateTarget::Result Find(std::string_view reference, const TargetClass& wanted);
    /// Like `Find`, but loads at the first use; mistakes are logged then.
    std::unique_ptr<LateTarget> FindLate(std::string_view reference, const TargetClass& wanted);

    /// Forgets the texts, pictures and sounds that no `Ref` leads to. Records stay: they are small, and the game keeps
    /// plain pointers to them.
    void ReleaseUnused();

    /// For tools that show what an author has just changed: files whose ids begin with the prefix are read anew when
    /// they are next asked for. What was made of them before stays, for those who have it.
    void Reread(std::string_view prefix);

    /// Reads every file, follows every reference and tells all mistakes.
    std::vector<std::string> Check();

    struct AuthoredText {
        std::string Path, Text;
    };
    /// Empty when there is no authored file of that id.
    AuthoredText ReadAuthored(std::string_view id) const;
    /// The bytes of any file of this store, by its path.
    virtual std::string Read(const std::string& path) const = 0;

    /// Makes assets of class T from files with an ending such as ".png"; a file has to be read only when it is needed.
    template <class T>
    static void AddFormat(std::string ending,
                          std::unique_ptr<Asset> (*make)(AssetStore& store, const std::string& path)) {
        AddFormat({std::move(ending), &TargetClassOf<T>, make});
    }

protected:
    /// What is not found here is looked up in the other store, if there is one.
    explicit AssetStore(std::shared_ptr<AssetStore> other = nullptr);

    /// Answers its id.
    const std::string& AddFile(const std::string& path);
    /// The id that a name stands for.
    virtual std::string IdFor(std::string_view name) const { return std::string(name); }

private:
    struct Format {
        std::string Ending;
        const TargetClass* Class;
        std::unique_ptr<Asset> (*Make)(AssetStore& store, const std::string& path);
    };
    /// All files of one id: they differ in their endings.
    struct Entry {
        std::vector<std::string> Paths;
        std::unique_ptr<LoadedFile> File;
        std::vector<std::string> Mistakes;
        std::vector<std::pair<const Format*, std::unique_ptr<Asset>>> Plain;

        /// Null when none of them is an authored one.
        const std::string* AuthoredPath() const;
    };
    using Entries = std::map<std::string, Entry, std::less<>>;

    static void AddFormat(Format format);
    static std::vector<std::unique_ptr<Format>>& Formats();
    Asset* FindPlain(const std::string& id, Entry& entry, const TargetClass& wanted);
    void Load(const std::string& id, Entry& entry);

    const std::shared_ptr<AssetStore> other_;
    Entries entries_;
    std::vector<Entry> outdated_;
};

}  // namespace Engine
