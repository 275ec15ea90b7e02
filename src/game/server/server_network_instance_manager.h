#pragma once

#include <algorithm>
#include <cstdint>
#include <map>
#include <memory>
#include <vector>

#include "game/core/objects/i_map_object.h"

namespace Vornholt::Game::Server {

class ServerMapObject;
struct IServerMapService;
struct ServerMapClient;
struct ServerMapPlayer;

/// The objects of one kind as they were when the list was asked for, in order of id. It costs no copy, keeps its
/// objects alive, and may be walked while objects come and go: so one of them may have been destroyed meanwhile.
template <class T>
class ObjectList {
public:
    using Objects = std::vector<std::shared_ptr<T>>;

    explicit ObjectList(std::shared_ptr<const Objects> objects) : objects_(std::move(objects)) {}

    auto begin() const { return objects_->begin(); }
    auto end() const { return objects_->end(); }
    size_t size() const { return objects_->size(); }
    bool empty() const { return objects_->empty(); }
    const std::shared_ptr<T>& operator[](size_t index) const { return objects_->at(index); }

private:
    std::shared_ptr<const Objects> objects_;
};

/// The registry of a match: owns its map objects, numbers them from 1, and keeps a list for each kind that is asked
/// for.
class ServerNetworkInstanceManager {
public:
    /// The object learns its id through `OnNetworkInstanceInitialized`, and is in all lists by then.
    void AddNetworkInstance(const std::shared_ptr<ServerMapObject>& instance, IServerMapService& service,
                            ServerMapPlayer* owner);
    /// Does nothing for an id that is not registered.
    void RemoveNetworkInstance(int32_t instanceId);
    /// Tells the client about every object.
    void ReconnectNetworkInstances(ServerMapClient& client) const;
    /// At the end of the match.
    void RemoveAll();

    std::shared_ptr<ServerMapObject> Find(int32_t instanceId) const;

    /// T is any class or interface of map objects.
    template <class T>
    ObjectList<T> All() const {
        static const size_t index = NewKindIndex();
        if (index >= kinds_.size() || !kinds_[index]) AddKind(index, std::make_unique<KindOf<T>>());
        return ObjectList<T>(static_cast<const KindOf<T>&>(*kinds_[index]).Objects);
    }

private:
    struct Kind {
        virtual ~Kind() = default;
        virtual void Offer(int32_t instanceId, const std::shared_ptr<Core::IMapObject>& object) = 0;
        virtual void Remove(int32_t instanceId) = 0;
    };

    template <class T>
    struct KindOf final : Kind {
        using List = typename ObjectList<T>::Objects;

        void Offer(int32_t instanceId, const std::shared_ptr<Core::IMapObject>& object) override {
            auto member = std::dynamic_pointer_cast<T>(object);
            if (!member) return;
            Change().push_back(std::move(member));
            Ids.push_back(instanceId);
        }
        void Remove(int32_t instanceId) override {
            const auto found = std::lower_bound(Ids.begin(), Ids.end(), instanceId);
            if (found == Ids.end() || *found != instanceId) return;
            List& list = Change();
            list.erase(list.begin() + (found - Ids.begin()));
            Ids.erase(found);
        }
        /// A copy when an `ObjectList` holds the present list.
        List& Change() {
            if (Objects.use_count() > 1) Objects = std::make_shared<List>(*Objects);
            return *Objects;
        }

        std::shared_ptr<List> Objects = std::make_shared<List>();
        std::vector<int32_t> Ids;
    };

    static size_t NewKindIndex();
    void AddKind(size_t index, std::unique_ptr<Kind> kind) const;

    struct Entry {
        std::shared_ptr<ServerMapObject> Object;
        bool Leaving = false;  // inside its `OnNetworkInstanceRemoved`
    };
    std::map<int32_t, Entry> networkInstances_;
    int32_t serverInstanceId_ = 0;
    mutable std::vector<std::unique_ptr<Kind>> kinds_;
};

}  // namespace Vornholt::Game::Server
