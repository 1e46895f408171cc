/*
 * Converts between PNG data in memory and pictures with four bytes per pixel, using libpng's
 * simplified interface. Both directions pass the same negative row step, so that a decoded picture
 * is encoded the same way up.
 */
#include "engine/graphics/Png.hpp"

#include <png.h>

namespace engine {

namespace {

// The step in bytes from one row to the next. It is negative, because rows go upwards here and downwards in the file.
png_int_32 upward(int width) { return -width * 4; }

}  // namespace

std::optional<Picture> decodePng(std::span<const std::uint8_t> png) {
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  if (!png_image_begin_read_from_memory(&image, png.data(), png.size())) return std::nullopt;
  constexpr png_uint_32 largest = 16384;
  // Checked before the pixels are allocated, as the size comes from the data. Leaving here needs
  // an explicit free, while `png_image_finish_read` frees the image itself.
  if (image.width == 0 || image.height == 0 || image.width > largest || image.height > largest) {
    png_image_free(&image);
    return std::nullopt;
  }
  image.format = PNG_FORMAT_RGBA;
  Picture picture{static_cast<int>(image.width), static_cast<int>(image.height), {}};
  picture.pixels.resize(static_cast<std::size_t>(image.width) * image.height);
  if (!png_image_finish_read(&image, nullptr, picture.pixels.data(), upward(picture.width), nullptr))
    return std::nullopt;
  return picture;
}

std::vector<std::uint8_t> encodePng(const Picture& picture) {
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  image.width = static_cast<png_uint_32>(picture.width);
  image.height = static_cast<png_uint_32>(picture.height);
  image.format = PNG_FORMAT_RGBA;
  // This is an upper bound for the encoded size. Writing replaces it with the real size, to which
  // the buffer is then cut.
  png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
  std::vector<std::uint8_t> png(size);
  if (!png_image_write_to_memory(&image, png.data(), &size, 0, picture.pixels.data(), upward(picture.width), nullptr))
    return {};
  png.resize(size);
  return png;
}

}  // namespace engine
