#pragma once

#include <filesystem>
#include <optional>
#include <string>

namespace Engine {

/// All bytes of a file; none when it is missing or cannot be read to its end.
std::optional<std::string> TryReadFile(const std::filesystem::path& path);

/// All bytes of a file. Throws a `std::system_error` that names the path and the reason.
std::string ReadFile(const std::filesystem::path& path);

}  // namespace Engine
