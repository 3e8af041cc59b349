/*
 * Finds the face that the mouse line hits nearest to a picked point, with the parameters of the
 * hit on its surface. Without a hit, the result is a default VEXKyMouseHit.
 */
#include "VEXKyMouseHit.h"

#include <limits>
#include <memory>

#include "VEXIntersection.h"
#include "VEXTemporary.h"
#include "VEXTopologicalOperator.h"
#include "VEXXHContext.h"

namespace {

// Spares the intersection for faces whose box the line misses. An infinite face is searched
// without this test.
bool MayMeet(const VEXMathLine& mouse, const VEXCell* face) {
  if (face->IsInfinite())
    return true;
  VEXMathBox box;
  face->GetBoundingBox(box);
  return mouse.Cross(box);
}

} // namespace

VEXKyMouseHit VEXKyHitFaces(const VEXListPtrVEXCell& faces, const VEXMathLine& mouse, const VEXMathPoint& picked) {
  VEXKyMouseHit nearest;
  double least = std::numeric_limits<double>::infinity();
  const auto search = [&](VEXFace* face) {
    VEXGeoFactory* factory = face->GetContainer();
    if (!factory || !MayMeet(mouse, face))
      return;
    const VEXTemporary<VEXCurve> line(factory->CreateLine(mouse.GetOrigin(), mouse.GetDirection()));
    // This cuts the surface, which can reach beyond the face, so the position of a hit is checked
    // below.
    const std::unique_ptr<VEXIntersection> hits(CreateIntersection(factory, line, face->GetSurface()));
    for (int i = 1; i <= hits->GetNumberOfPoints(); ++i) {
      const double distance = hits->GetMathPoint(i).SquareDistanceTo(picked);
      VEXSurParam param;
      hits->GetParam(i, 2, param);
      // Squared distances order as plain ones do: 2 and 3 away compare as 4 and 9. At a tie the
      // earlier hit stays.
      if (distance >= least || VEXTopologicalOperator::CalculatePosition(param, face) == 1)
        continue;
      least = distance;
      nearest = {face, param};
    }
  };
  for (VEXCell* face : faces)
    VEXXHContext::Run([&] { search(static_cast<VEXFace*>(face)); }); // one that can't be searched is passed over
  return nearest;
}
