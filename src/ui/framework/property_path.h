#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "ui/framework/bound.h"

namespace Engine {
struct Field;
}

namespace Vornholt::UI {

/// Names joined by dots, looked up on the actual class of each object on the way. After a list may stand an index or
/// "Count". A name that leads nowhere throws.
class PropertyPath {
public:
    explicit PropertyPath(std::string_view text) : text_(text) {}

    /// The value is absent when an object on the way is, or an index lies beyond its list.
    void Read(const BindingSource& source, const std::function<void(const BoundValue&)>& use) const;
    /// Nothing happens without a source. For `bool`, `int32_t`, `float`, `std::string` and `Vector2`. True for a plain
    /// member, whose object does not hear of the change; a setter does.
    template <class T>
    bool Write(const BindingSource& source, const T& value) const;

private:
    using Use = std::function<void(const BoundValue&)>;

    void Follow(const BoundValue& value, std::string_view rest, const Use& use) const;
    void Follow(const Engine::RecordView& record, std::string_view rest, const Use& use) const;
    const Engine::Field& FieldOf(const Engine::RecordView& record, std::string_view name) const;
    bool Write(const BindingSource& source, const std::function<void(const Engine::ValueType&, void*)>& assign) const;
    [[noreturn]] void Fail(std::string_view what, std::string_view className) const;

    std::string text_;
};

}  // namespace Vornholt::UI
