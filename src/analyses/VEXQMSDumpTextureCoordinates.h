#pragma once

#include <vector>

class VEXCell;

/// Writes how a face was coloured into the debug dump, when that is asked for.
class VEXQMSDumpTextureCoordinates {
public:
  virtual ~VEXQMSDumpTextureCoordinates() = default;
  static int IsDumpOn(); // asked once a process
  void SetTextureCoordinates(float* textureCoordinates, const float* vertices, int count, VEXCell*); // copied
  void SetDisplayMinMaxValues(double min, double max);
  void Dump();

private:
  std::vector<float> _textureCoordinates, _vertices; // three a vertex
  VEXCell* _cell = nullptr;
  double _minimum = 0, _maximum = 0;
};
