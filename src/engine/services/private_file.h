#pragma once

#include <string>
#include <string_view>

namespace Engine {

/// Writes a file that only its owner can read, and makes missing folders. However the process ends, the file holds the
/// old text or the new one, whole. False when it failed; `errno` tells why.
bool ReplacePrivateFile(const std::string& path, std::string_view text);

}  // namespace Engine
