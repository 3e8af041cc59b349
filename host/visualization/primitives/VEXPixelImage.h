#pragma once

#include <cstdint>
#include <vector>

#include "VEXClass.h"
#include "VEXString.h"

/// A picture made of pixels, row by row from the top.
class VEXPixelImage : public VEXClass<VEXPixelImage, VEXBaseUnknown> {
public:
  static VEXPixelImage* CreateFromFile(const VEXString& path, int = 1, int = 0); // a bitmap file; null when unreadable

  /// Format 2: red, green, blue; 3: alpha as well. The pixels are copied; ownership 1 frees the buffer (made with
  /// new[]), 2 leaves it to the caller.
  VEXPixelImage(int width, int height, int format, unsigned char* buffer, int ownership = 1);
  void Modify(int width, int height, int format, unsigned char* buffer, int ownership = 1);

  int ChangeFormat(int format);        // 0 = done
  void SetTransparency(unsigned char); // of all pixels; 0: opaque
  void GetSize(int& width, int& height) const { width = _width, height = _height; }
  const std::vector<unsigned char>& GetPixels() const { return _pixels; }
  unsigned GetRgba(int x, int y) const;      // red in the top byte
  unsigned GetRgbaAlong(double ratio) const; // in the first row, 0 to 1

  // The size of a pixel on the screen.
  void SetXPixelSize(float size) { _xPixelSize = size; }
  void SetYPixelSize(float size) { _yPixelSize = size; }
  float GetXPixelSize() const { return _xPixelSize; }
  float GetYPixelSize() const { return _yPixelSize; }

private:
  int _width = 0, _height = 0, _format = 2;
  std::vector<unsigned char> _pixels;
  float _xPixelSize = 1, _yPixelSize = 1;
};
