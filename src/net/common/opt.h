#pragma once

#include <functional>
#include <optional>
#include <utility>

namespace Vornholt::Common {

template <class T = void>
class Opt;

/// `Opt<>::None` is the empty value of every type.
template <>
class Opt<> {
public:
    enum Empty { None };
};

/// A value or none, for chains of look-ups. An absent reference counts as none.
template <class T>
class Opt {
public:
    Opt(Opt<>::Empty = Opt<>::None) {}
    Opt(T value) {
        if constexpr (requires { *value, !value; }) {
            if (!value) return;
        }
        value_ = std::move(value);
    }
    static Opt Create(T value) { return Opt(std::move(value)); }

    T OrElse(T fallback) const { return value_ ? *value_ : std::move(fallback); }
    T OrElseInvoke(auto&& fallback) const { return value_ ? *value_ : fallback(); }
    auto Map(auto&& function) const -> Opt<decltype(function(std::declval<const T&>()))> {
        if (!value_) return Opt<>::None;
        return function(*value_);
    }

    bool operator==(const Opt&) const = default;
    size_t Hash() const { return value_ ? std::hash<T>()(*value_) : 0; }

private:
    std::optional<T> value_;
};

}  // namespace Vornholt::Common

template <class T>
struct std::hash<Vornholt::Common::Opt<T>> {
    size_t operator()(const Vornholt::Common::Opt<T>& value) const { return value.Hash(); }
};
