#pragma once

#include <algorithm>
#include <vector>

namespace Engine {

/// The running components of one class, in the order in which they were switched on: who draws walks these lists
/// instead of searching the scenes. T adds itself in `OnEnable` and removes itself in `OnDisable`.
template <class T>
class ActiveList {
public:
    static const std::vector<T*>& All() { return list_; }

protected:
    static void Add(T* item) { list_.push_back(item); }
    static void Remove(T* item) { std::erase(list_, item); }

private:
    static inline std::vector<T*> list_;
};

}  // namespace Engine
