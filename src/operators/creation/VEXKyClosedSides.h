#pragma once

#include <vector>

class VEXFace;
class VEXNurbsSurface;

/// The opposite sides of a surface along which its face meets itself. They are to stay together when it is deformed.
class VEXKyClosedSides {
public:
  VEXKyClosedSides(const VEXFace*, VEXNurbsSurface*, double resolution); // a null surface has none

  bool AreTorn() const; // too far to be closed again
  void Close();

private:
  VEXNurbsSurface* _surface;
  double _resolution;
  std::vector<bool> _closed; // true: across U
};
