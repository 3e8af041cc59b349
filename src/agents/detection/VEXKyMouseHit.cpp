/*
 * Intersects the mouse line with the surfaces of candidate faces and keeps the hit that is nearest
 * to the picked point. The candidates are a list made for one face, or one that the body keeps
 * through Derive. Their boxes let FindNearest leave out faces that the line passes by, before the
 * costlier intersection.
 */
#include "VEXKyMouseHit.h"

#include <limits>
#include <memory>

#include "VEXIntersection.h"
#include "VEXTemporary.h"
#include "VEXTopologicalOperator.h"
#include "VEXXHContext.h"

namespace {

struct Boxed {
  VEXFace* face;
  VEXMathBox box; // empty: the face has no end
};

/// Boxed once for all moves over a body that stays as it is.
struct FacesOfBody : std::vector<Boxed> {};

// The cast is unchecked, so the cell must be a face; FacesOf asks for cells of dimension 2 for
// this reason.
void Add(std::vector<Boxed>& faces, VEXCell* face) {
  VEXXHContext::Run([&] { // one that can't be searched is passed over
    Boxed boxed{static_cast<VEXFace*>(face), {}};
    if (!face->IsInfinite())
      face->GetBoundingBox(boxed.box);
    faces.push_back(boxed);
  });
}

const FacesOfBody& FacesOf(const VEXBody* body) {
  return body->Derive<FacesOfBody>([body] {
    VEXListPtrVEXCell cells;
    body->GetAllCells(cells, 2);
    auto faces = std::make_shared<FacesOfBody>();
    for (VEXCell* cell : cells)
      Add(*faces, cell);
    return faces;
  });
}

VEXKyMouseHit FindNearest(const std::vector<Boxed>& faces, const VEXMathLine& mouse, const VEXMathPoint& picked) {
  VEXKyMouseHit nearest;
  // Infinity lets the first hit on a face win, whatever its distance.
  double least = std::numeric_limits<double>::infinity();
  const auto search = [&](VEXFace* face) {
    VEXGeoFactory* factory = face->GetContainer();
    if (!factory)
      return;
    const VEXTemporary<VEXCurve> line(factory->CreateLine(mouse.GetOrigin(), mouse.GetDirection()));
    const std::unique_ptr<VEXIntersection> hits(CreateIntersection(factory, line, face->GetSurface()));
    // Points are counted from 1.
    for (int i = 1; i <= hits->GetNumberOfPoints(); ++i) {
      const double distance = hits->GetMathPoint(i).SquareDistanceTo(picked);
      VEXSurParam param;
      hits->GetParam(i, 2, param);
      // The line was cut with the whole surface, so a hit must still be tested against the face.
      // The cheap comparison comes first. On equal distances the earlier hit stays: of 4, 9 and 4
      // the first is kept.
      if (distance >= least || VEXTopologicalOperator::CalculatePosition(param, face) == 1)
        continue;
      least = distance;
      nearest = {face, param};
    }
  };
  for (const Boxed& boxed : faces)
    if (boxed.box.IsEmpty() || mouse.Cross(boxed.box))
      VEXXHContext::Run([&] { search(boxed.face); });
  return nearest;
}

} // namespace

VEXKyMouseHit VEXKyHitFace(VEXFace* face, const VEXMathLine& mouse, const VEXMathPoint& picked) {
  std::vector<Boxed> faces;
  Add(faces, face);
  return FindNearest(faces, mouse, picked);
}

VEXKyMouseHit VEXKyHitBody(const VEXBody* body, const VEXMathLine& mouse, const VEXMathPoint& picked) {
  return FindNearest(FacesOf(body), mouse, picked);
}
