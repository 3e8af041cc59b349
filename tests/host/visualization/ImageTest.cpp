/*
 * Checks that bitmap files are read into pixels, that damaged ones give no image, and that colours
 * survive the way between HSL and RGB. A small valid bitmap is built in memory, changed at one
 * place for each kind of damage, and passed through a temporary file to the loader.
 */
#include <cstdio>
#include <filesystem>
#include <fstream>

#include <gtest/gtest.h>
#include <unistd.h>

#include "VEXColorConversion.h"
#include "VEXPixelImage.h"

namespace {

/// A bitmap of 2 × 2 pixels, from the bottom: blue and green, then red and white.
std::string TinyBitmap() {
  // The length is given because the text contains zero bytes, at which a plain literal would end.
  std::string bytes("BM\x46\0\0\0\0\0\0\0\x36\0\0\0\x28\0\0\0\2\0\0\0\2\0\0\0\1\0\x18\0", 30);
  bytes.resize(54, '\0');
  bytes += std::string("\xFF\0\0\0\xFF\0\0\0\0\0\xFF\xFF\xFF\xFF\0\0", 16);
  return bytes;
}

VEXVar<VEXPixelImage> Read(const std::string& bytes) {
  // The process number keeps test processes that run at the same time from sharing a file.
  const std::string path = std::filesystem::temp_directory_path() / ("image" + std::to_string(::getpid()) + ".bmp");
  // The unnamed stream closes at the end of this statement, so the bytes are on disk before the
  // file is read.
  std::ofstream(path, std::ios::binary) << bytes;
  const auto image = VEXVar<VEXPixelImage>::Take(VEXPixelImage::CreateFromFile(path.c_str()));
  std::remove(path.c_str());
  return image;
}

TEST(ImageTest, ABitmapIsReadFromItsTop) {
  const VEXVar<VEXPixelImage> image = Read(TinyBitmap());
  ASSERT_TRUE(image);
  int width, height;
  image->GetSize(width, height);
  EXPECT_EQ(std::pair(width, height), std::pair(2, 2));
  EXPECT_EQ(image->GetPixels(), (std::vector<unsigned char>{255, 0, 0, 255, 255, 255, 0, 0, 255, 0, 255, 0}));
  image->SetTransparency(9);
  // Transparency adds a fourth byte to each pixel, so index 7 is that of the second pixel: 255 - 9
  // = 246. ChangeFormat(2) leads back to 2 * 2 * 3 = 12 bytes.
  EXPECT_EQ(image->GetPixels()[7], 246);
  EXPECT_EQ(image->ChangeFormat(2), 0);
  EXPECT_EQ(image->GetPixels().size(), 12u);
}

TEST(ImageTest, ABrokenBitmapIsNoImage) {
  const auto with = [](std::size_t at, const std::string& bytes) {
    // Overwrites bytes in place, so the length stays right and just the named field is wrong.
    return TinyBitmap().replace(at, bytes.size(), bytes);
  };
  const std::pair<const char*, std::string> broken[] = {
      {"empty", ""},
      {"another format", with(0, "PN")},
      {"cut off", TinyBitmap().substr(0, 60)},
      {"only a header", TinyBitmap().substr(0, 30)},
      {"huge", with(18, "\xFF\xFF\xFF\x7F")},
      {"no height", with(22, std::string(4, '\0'))},
      {"pixels elsewhere", with(10, "\xFF\xFF\xFF\xFF")},
      {"compressed", with(30, "\1")},
      {"17 bits", with(28, "\x11")},
  };
  for (const auto& [what, bytes] : broken)
    EXPECT_FALSE(Read(bytes)) << what;
  EXPECT_FALSE(VEXPixelImage::CreateFromFile("/no/such/file.bmp"));
}

TEST(ImageTest, ColoursAreConvertedThereAndBack) {
  // Hue runs from 0 to 1, so 1/3 is green. A grey has no hue or saturation, and both must come
  // back as 0.
  const struct {
    float h, s, l, r, g, b;
  } cases[] = {{0, 1, 0.5f, 1, 0, 0},
               {1 / 3.f, 1, 0.5f, 0, 1, 0},
               {2 / 3.f, 1, 0.25f, 0, 0, 0.5f},
               {0, 0, 0.7f, 0.7f, 0.7f, 0.7f},
               {5 / 6.f, 0.5f, 0.5f, 0.75f, 0.25f, 0.75f},
               {0, 0, 1, 1, 1, 1}};
  for (const auto& [h, s, l, r, g, b] : cases) {
    float x, y, z;
    ConvertFloatHSLToFloatRGB(h, s, l, x, y, z);
    EXPECT_NEAR(std::abs(x - r) + std::abs(y - g) + std::abs(z - b), 0, 1e-5) << h << " " << s << " " << l;
    ConvertFloatRGBToFloatHSL(r, g, b, x, y, z);
    EXPECT_NEAR(std::abs(x - h) + std::abs(y - s) + std::abs(z - l), 0, 1e-5) << r << " " << g << " " << b;
  }
}

} // namespace
