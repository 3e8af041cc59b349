/*
 * Reads uncompressed bitmap files and keeps pixels as packed rows of bytes, red first. Decoding
 * turns each supported depth into three bytes per pixel, which the constructor then copies. The
 * format decides the stride everywhere: format 2 has three bytes per pixel, format 3 has four, so
 * format and pixels must change together.
 */
#include "VEXPixelImage.h"

#include <algorithm>
#include <fstream>
#include <iterator>

namespace {

/// The bytes of a bitmap file. What lies beyond their end reads as 0.
class Bitmap {
public:
  // A file that cannot be opened leaves no bytes, and Decode then fails on the signature.
  explicit Bitmap(const char* path) {
    std::ifstream file(path, std::ios::binary);
    _bytes.assign(std::istreambuf_iterator<char>(file), {});
  }

  /// Width, height and pixels (red, green, blue, from the top); false when this is no whole bitmap of a known kind.
  bool Decode(int& width, int& height, std::vector<unsigned char>& pixels) const {
    constexpr int largest = 1 << 14;
    // The palette follows the 14 bytes of file header and the second header, whose size stands at
    // 14: with 40 it begins at 54.
    const std::size_t start = Read(10, 4), palette = 14 + Read(14, 4);
    const int rows = static_cast<std::int32_t>(Read(22, 4)), bits = Read(28, 2), compression = Read(30, 4);
    width = static_cast<std::int32_t>(Read(18, 4));
    if (Read(0, 2) != 0x4D42 || Read(14, 4) < 40 || compression != 0 || width <= 0 || width > largest || rows == 0 ||
        rows > largest || rows < -largest || (bits != 1 && bits != 4 && bits != 8 && bits != 24 && bits != 32))
      return false;
    height = std::abs(rows);
    // Rows are padded to whole groups of 4 bytes: 5 pixels of 24 bits take 15 bytes, stored as 16.
    const std::size_t rowBytes = (std::size_t(width) * bits + 31) / 32 * 4;
    // Testing start first keeps the unsigned subtraction from wrapping.
    if (start > _bytes.size() || _bytes.size() - start < rowBytes * height)
      return false;
    pixels.resize(std::size_t(3) * width * height);
    auto out = pixels.begin();
    for (int y = 0; y < height; ++y) {
      const std::size_t row = start + rowBytes * (rows > 0 ? height - 1 - y : y); // most files begin at the bottom
      for (int x = 0; x < width; ++x) {
        const std::size_t bit = std::size_t(x) * bits;
        // Small depths hold palette indices, the leftmost pixel in the high bits. With 4 bits, x =
        // 3 starts at bit 12: byte 1, shift 0, its low half.
        const std::size_t at =
            bits >= 24 ? row + bit / 8
                       : palette + 4 * (Read(row + bit / 8, 1) >> (8 - bits - bit % 8) & ((1u << bits) - 1));
        // Colours are stored blue first, so counting down writes red first.
        for (int part = 2; part >= 0; --part)
          *out++ = static_cast<unsigned char>(Read(at + part, 1));
      }
    }
    return true;
  }

private:
  // Puts the number together from its lowest byte up, whatever the byte order of the machine.
  std::uint32_t Read(std::size_t at, int count) const {
    std::uint32_t value = 0;
    for (int i = 0; i < count && at + i < _bytes.size(); ++i)
      value |= std::uint32_t(_bytes[at + i]) << 8 * i;
    return value;
  }

  std::vector<unsigned char> _bytes;
};

} // namespace

VEXPixelImage* VEXPixelImage::CreateFromFile(const VEXString& path, int, int) {
  int width = 0, height = 0;
  std::vector<unsigned char> pixels;
  if (!Bitmap(path.ConvertToChar()).Decode(width, height, pixels))
    return nullptr;
  return new VEXPixelImage(width, height, 2, pixels.data(), 2);
}

VEXPixelImage::VEXPixelImage(int width, int height, int format, unsigned char* buffer, int ownership) {
  Modify(width, height, format, buffer, ownership);
}

void VEXPixelImage::Modify(int width, int height, int format, unsigned char* buffer, int ownership) {
  // Without a buffer the size becomes 0, so nothing is read from it below.
  _width = buffer ? std::max(width, 0) : 0;
  _height = buffer ? std::max(height, 0) : 0;
  _format = format == 3 ? 3 : 2;
  _pixels.assign(buffer, buffer + std::size_t(_format + 1) * _width * _height);
  if (ownership == 1)
    delete[] buffer;
}

int VEXPixelImage::ChangeFormat(int format) {
  if (format != 2 && format != 3)
    return 1;
  if (format == _format)
    return 0;
  std::vector<unsigned char> pixels;
  // From here the formats differ: going to 3 adds an opaque alpha, going to 2 drops it.
  for (std::size_t i = 0; i < _pixels.size(); i += _format + 1) {
    pixels.insert(pixels.end(), {_pixels[i], _pixels[i + 1], _pixels[i + 2]});
    if (format == 3)
      pixels.push_back(255);
  }
  _pixels = std::move(pixels);
  _format = format;
  return 0;
}

void VEXPixelImage::SetTransparency(unsigned char transparency) {
  // Makes sure that there is an alpha at every fourth byte, whatever the format was.
  ChangeFormat(3);
  for (std::size_t i = 3; i < _pixels.size(); i += 4)
    _pixels[i] = static_cast<unsigned char>(255 - transparency);
}

// The caller must keep x and y inside the picture; nothing is checked here.
unsigned VEXPixelImage::GetRgba(int x, int y) const {
  const std::size_t parts = _format == 3 ? 4 : 3;
  const unsigned char* pixel = &_pixels[parts * (std::size_t(y) * std::size_t(_width) + std::size_t(x))];
  return unsigned(pixel[0]) << 24 | unsigned(pixel[1]) << 16 | unsigned(pixel[2]) << 8 | (parts == 4 ? pixel[3] : 255u);
}

// With a width of 256, ratio 0.5 gives column 128, and 1 gives 256, which is clamped to 255. An
// empty picture answers 0.
unsigned VEXPixelImage::GetRgbaAlong(double ratio) const {
  return _pixels.empty()
             ? 0
             : GetRgba(std::clamp(static_cast<int>(std::clamp(ratio, 0.0, 1.0) * _width), 0, _width - 1), 0);
}
