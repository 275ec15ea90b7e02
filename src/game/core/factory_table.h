#pragma once

#include <functional>
#include <stdexcept>
#include <string>
#include <typeindex>
#include <unordered_map>

namespace Vornholt::Game::Core {

/// Lets a record make its object of a higher layer: that layer fills in a constructor per record class.
///
///     // in game/core
///     using ServerObjects = FactoryTable<MapObjectSpecification, std::shared_ptr<ServerMapObject>,
///     IServerMapService&>;
///     // in game/server, beside the class
///     const ServerObjects::Entry<TankSpecification> entry = [](const TankSpecification& tank, IServerMapService& map)
///     {…};
///     // anywhere
///     auto object = ServerObjects::Create(specification, map);
template <class Record, class Product, class... Args>
class FactoryTable {
public:
    template <class T>
    struct Entry {
        template <class Make>
        Entry(Make make) {
            Table()[typeid(T)] = [make](const Record& record, Args... args) -> Product {
                return make(static_cast<const T&>(record), std::forward<Args>(args)...);
            };
        }
    };

    static Product Create(const Record& record, Args... args) {
        const auto found = Table().find(typeid(record));
        if (found == Table().end())
            throw std::logic_error(std::string("Nothing makes objects of ") + typeid(record).name());
        return found->second(record, std::forward<Args>(args)...);
    }

private:
    static auto& Table() {
        static std::unordered_map<std::type_index, std::function<Product(const Record&, Args...)>> table;
        return table;
    }
};

}  // namespace Vornholt::Game::Core
