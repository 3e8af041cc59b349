#pragma once

#include <optional>

#include "VEXBody.h"
#include "VEXMathPlane.h"

/// The flat faces of a body. A plane that lies hardly beside one would cut the body at this face and beside it at once.
class VEXFlatFaces {
public:
  explicit VEXFlatFaces(const VEXBody*);

  struct Nearest {
    VEXMathPlane plane;
    double distance; // the greatest between the two planes anywhere in the body
  };
  /// The face that a plane runs beside, no farther off than this.
  std::optional<Nearest> Find(const VEXMathPlane&, double near) const;

private:
  std::vector<VEXMathPlane> _planes;
  std::vector<VEXMathPoint> _corners; // of the body's box
};
