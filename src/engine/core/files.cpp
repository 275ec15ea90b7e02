#include "engine/core/files.h"

#include <cerrno>
#include <fstream>
#include <system_error>

namespace Engine {

std::optional<std::string> TryReadFile(const std::filesystem::path& path) {
    std::ifstream file(path, std::ios::binary);
    std::string bytes;
    // In blocks, since a pipe or a file below /proc does not tell its size.
    for (char block[16 * 1024]; file;) {
        file.read(block, sizeof block);
        bytes.append(block, static_cast<size_t>(file.gcount()));
    }
    if (file.bad() || !file.eof()) return std::nullopt;
    return bytes;
}

std::string ReadFile(const std::filesystem::path& path) {
    if (auto bytes = TryReadFile(path)) return std::move(*bytes);
    const int reason = errno;
    throw std::system_error(reason, std::generic_category(), path.string() + " cannot be read");
}

}  // namespace Engine
