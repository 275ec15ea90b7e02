#include "engine/device/picture_file.h"

#include <png.h>

#include <stdexcept>

namespace Engine {

namespace {

/// The library's description of a file, with room that is given back.
struct File {
    File() {
        Image.version = PNG_IMAGE_VERSION;
        Image.format = PNG_FORMAT_RGBA;
    }
    ~File() { png_image_free(&Image); }
    void Check(int succeeded) const {
        if (!succeeded) throw std::runtime_error("A picture cannot be read or written: " + std::string(Image.message));
    }

    png_image Image{};
};

}  // namespace

Picture ReadPicture(std::string_view bytes) {
    File file;
    file.Check(png_image_begin_read_from_memory(&file.Image, bytes.data(), bytes.size()));
    file.Image.format = PNG_FORMAT_RGBA;
    if (file.Image.width > 8192 || file.Image.height > 8192) throw std::runtime_error("A picture is too large");
    Picture picture{int(file.Image.width), int(file.Image.height), {}};
    picture.Pixels.resize(size_t(picture.Width) * size_t(picture.Height));
    // A negative row length: the first row of the file is the last in memory.
    file.Check(png_image_finish_read(&file.Image, nullptr, picture.Pixels.data(), -4 * picture.Width, nullptr));
    return picture;
}

void WritePicture(const Picture& picture, const std::string& path) {
    File file;
    file.Image.width = png_uint_32(picture.Width);
    file.Image.height = png_uint_32(picture.Height);
    file.Check(
        png_image_write_to_file(&file.Image, path.c_str(), 0, picture.Pixels.data(), -4 * picture.Width, nullptr));
}

}  // namespace Engine
