#pragma once

#include <string>
#include <string_view>

#include "engine/core/text.h"

namespace Vornholt::NLS {

/// A fixed text of the user interface. It is a constant, so tables can hold it.
///
///     StaticStringResource::ExitAppHeader()               the text in the player's language
///     StaticStringResource::RegionFormat(region)          the same with its placeholders filled in
///     StaticStringResource::ExitAppHeader.ResourceId()    "ExitAppHeader.Static"
class StaticString {
public:
    constexpr StaticString(size_t row, const char* resourceId) : row_(row), resourceId_(resourceId) {}

    const std::string& operator()() const;
    template <class... Values>
    std::string operator()(const Values&... values) const {
        return Engine::FormatLocal((*this)(), values...);
    }
    constexpr const char* ResourceId() const { return resourceId_; }

private:
    size_t row_;
    const char* resourceId_;
};

namespace StaticStringResource {

enum class Row : size_t {
#define ROW(name) name,
#include "nls/static_strings.def"
#undef ROW
};

#define ROW(name) inline constexpr StaticString name{static_cast<size_t>(Row::name), #name ".Static"};
#include "nls/static_strings.def"
#undef ROW

}  // namespace StaticStringResource

}  // namespace Vornholt::NLS

namespace Vornholt {
namespace StaticStringResource = NLS::StaticStringResource;
}
