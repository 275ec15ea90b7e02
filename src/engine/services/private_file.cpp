/*
 * Writes the text to a new file beside the target, syncs it to the disk and only then renames it
 * over the target.
 */
#include "engine/services/private_file.h"

#include <fcntl.h>
#include <unistd.h>

#include <filesystem>

namespace Engine {

namespace {

bool WriteAll(int file, std::string_view text) {
    while (!text.empty()) {
        const ssize_t written = write(file, text.data(), text.size());
        if (written < 0) return false;
        // One write may take only a part of the text; the loop goes on with the rest.
        text.remove_prefix(written);
    }
    return fsync(file) == 0;
}

}  // namespace

bool ReplacePrivateFile(const std::string& path, std::string_view text) {
    std::error_code ignored;
    std::filesystem::create_directories(std::filesystem::path(path).parent_path(), ignored);
    const std::string fresh = path + ".new";
    // A file left by an interrupted run would make O_EXCL fail.
    unlink(fresh.c_str());
    const int file = open(fresh.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, S_IRUSR | S_IWUSR);
    if (file < 0) return false;
    const bool written = WriteAll(file, text);
    close(file);
    return written && rename(fresh.c_str(), path.c_str()) == 0;
}

}  // namespace Engine
