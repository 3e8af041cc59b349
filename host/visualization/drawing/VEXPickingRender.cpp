/*
 * Finds what lies under the pointer by sending the reps through a render that measures figures
 * instead of painting them. The Draw methods look for the spot where the mouse line meets a face
 * or passes near a line or marker, and Add makes a Hit of it from the current path, state and
 * frame. Hits rank by depth less a bonus for thin figures. TakePicks comes last: it sorts the
 * hits, puts the nearest line first, strips doubles and empties the list.
 */
#include "VEXPickingRender.h"

#include <algorithm>
#include <limits>
#include <set>
#include <tuple>

#include "VEX3DFaceGP.h"
#include "VEXManipulator.h"
#include "VEXSurfacicRep.h"

namespace {

constexpr double square = 7;      // pixels
constexpr double samePlace = 0.5; // of a pixel: nobody points more finely

/// Where a line crosses a triangle, borders included, as its parameter; infinite when it doesn't.
double Cross(const VEXMathLine& line, const VEXMathPoint& a, const VEXMathPoint& b, const VEXMathPoint& c) {
  constexpr double none = std::numeric_limits<double>::infinity(), border = 1e-9;
  const VEXMathVector ab = b - a, ac = c - a, across = line.GetStep() ^ ac;
  const double volume = ab * across;
  // Zero when the line runs parallel to the triangle or the triangle has no area.
  if (volume == 0)
    return none;
  const VEXMathVector from = line.GetOrigin() - a;
  const double u = from * across / volume;
  const VEXMathVector over = from ^ ab;
  const double v = line.GetStep() * over / volume;
  // The small border keeps a line from slipping between two triangles at their common side through
  // rounding.
  return u < -border || v < -border || u + v > 1 + border ? none : ac * over / volume;
}

} // namespace

VEXPickingRender::VEXPickingRender(float width, float height, float mmInSupportUnit, double x, double y,
                                   const VEXVueSender* without)
    : VEXClass(width, height, mmInSupportUnit), _x(x), _y(y), _without(without) {
  SetWindow(x - reach, y - reach, x + reach, y + reach);
}

bool VEXPickingRender::Hit::IsSameThingAs(const Hit& other) const {
  return pick.kind == other.pick.kind && pick.index == other.pick.index && pick.object == other.pick.object &&
         pick.reps == other.pick.reps;
}

bool VEXPickingRender::Hit::IsBetterThan(const Hit& other) const {
  // Each criterion counts only if those before it are equal, so a figure whose manipulator has a
  // target beats a nearer one without.
  if ((layer == InFront) != (other.layer == InFront))
    return layer == InFront;
  if (isHandled != other.isHandled)
    return isHandled;
  return priority != other.priority ? priority > other.priority : rank < other.rank;
}

void VEXPickingRender::Add(const VEXMathPoint& point, double advantage, double distance) {
  VEXManipulator* manipulator = VEXManipulator::Find(GetPath());
  const VEXManipulator* target = manipulator ? manipulator->GetTarget() : nullptr;
  if (_without && target == _without)
    return;
  const VEXProjector& projector = GetFrame().projector;
  const double depth = projector.ToPixel(point).z;
  const State& state = GetState();
  // The rank takes off a square of 7 pixels for each unit of advantage: with pixels of length 1 a
  // line at depth 105 ranks 98, before a face at 100.
  Hit hit{{GetPath(), state.object, state.kind, state.index, GetFrame().toScene * point, depth},
          state.layer,
          target != nullptr,
          state.attributes.GetPriority(),
          depth - advantage * square * projector.GetPixelLength(depth),
          distance};
  // Compares with the last hit alone; TakePicks drops doubles that stand further apart.
  if (_hits.empty() || !_hits.back().IsSameThingAs(hit))
    _hits.push_back(std::move(hit));
  else if (hit.IsBetterThan(_hits.back())) // of the figures that show one thing
    _hits.back() = std::move(hit);
}

/// Of the lines that are seen people mean the one next to the pointer, of those at one place the one in front. Seen are
/// those in front of the face there or, where none is, those as deep as the first one: it may belong to something that
/// hides the others.
void VEXPickingRender::PutNearestLineFirst() {
  // Only DrawPolyline and DrawLines pass a distance to Add, and a finite one marks a line here.
  const auto first =
      std::find_if(_hits.begin(), _hits.end(), [](const Hit& hit) { return std::isfinite(hit.distance); });
  if (first == _hits.end())
    return;
  const auto face =
      std::find_if(first, _hits.end(), [](const Hit& hit) { return hit.pick.kind == VEXSurfacicRep::Face; });
  // Lines have the advantage 1, so depth less rank is one square; divided by 7 it gives back the
  // length of a pixel.
  const double pixel = (first->pick.depth - first->rank) / square;
  Hit last = *first;
  // A line as deep as the face ranks one square before it, so this limit takes in the lines down
  // to the depth of the face.
  if (face != _hits.end())
    last.rank = std::max(last.rank, face->rank - square * pixel);
  last.rank += reach * pixel; // they may lie aslant
  const auto end = std::find_if(first, _hits.end(), [&](const Hit& hit) { return last.IsBetterThan(hit); });
  const auto least = std::min_element(first, end, [](const Hit& a, const Hit& b) { return a.distance < b.distance; });
  const auto nearest =
      std::find_if(first, end, [=](const Hit& hit) { return hit.distance < least->distance + samePlace; });
  // Moves the chosen line to the place of the first one; those that it passes go back by one and
  // keep their order.
  std::rotate(first, nearest, nearest + 1);
}

std::vector<VEXPick> VEXPickingRender::TakePicks() {
  std::reverse(_hits.begin(), _hits.end()); // of equal ones what was drawn later
  std::stable_sort(_hits.begin(), _hits.end(), [](const Hit& a, const Hit& b) { return a.IsBetterThan(b); });
  PutNearestLineFirst();
  std::vector<VEXPick> picks;
  std::set<std::tuple<std::vector<VEXRep*>, VEXBaseUnknown*, int, int>> known;
  // The hits are sorted, so the first of each thing is its best. Its path is copied into known
  // before the pick is moved away.
  for (Hit& hit : _hits)
    if (known.emplace(hit.pick.reps, hit.pick.object, hit.pick.kind, hit.pick.index).second)
      picks.push_back(std::move(hit.pick));
  _hits.clear();
  return picks;
}

void VEXPickingRender::DrawFace(const VEX3DFaceGP& face) {
  const VEXProjector& projector = GetFrame().projector;
  const VEXMathLine line = projector.GetMouseLine(_x, _y, 1, 2);
  const std::vector<float>& vertices = face.GetVertices();
  double nearest = std::numeric_limits<double>::infinity();
  const auto cross = [&](int a, int b, int c) {
    // Corners are places in the row of floats here, while those of DrawTriangles count points and
    // are multiplied by 3.
    const auto corner = [&](int k) { return VEXMathPoint(VEXMathPointf(&vertices[k])); };
    const double parameter = Cross(line, corner(a), corner(b), corner(c));
    if (parameter < nearest && !projector.IsBehindEye(projector.ToPixel(line.EvalPoint(parameter))))
      nearest = parameter;
  };
  // A face that isn't small comes in runs, and the box of a run spares its triangles when the line
  // misses it.
  if (face.IsSmall())
    face.ForEachTriangle(cross);
  else
    for (const VEX3DFaceGP::Run& run : face.GetRuns())
      if (line.Cross(VEXMathBox(run.low, run.high)))
        for (std::size_t i = 0; i < run.corners.size(); i += 3)
          cross(run.corners[i], run.corners[i + 1], run.corners[i + 2]);
  if (nearest < std::numeric_limits<double>::infinity())
    Add(line.EvalPoint(nearest), 0);
}

void VEXPickingRender::Try(const Corner& from, const Corner& to, Found& found) const {
  const VEXMathPoint &a = from.pixel, &b = to.pixel;
  const double reached = std::min(found.least + 1, reach); // most segments of a long chain lie far from the pointer
  if ((a.x > _x + reached && b.x > _x + reached) || (a.x < _x - reached && b.x < _x - reached) ||
      (a.y > _y + reached && b.y > _y + reached) || (a.y < _y - reached && b.y < _y - reached))
    return;
  const VEXProjector& projector = GetFrame().projector;
  if (projector.IsBehindEye(a) || projector.IsBehindEye(b))
    return;
  const double dx = b.x - a.x, dy = b.y - a.y, length = dx * dx + dy * dy;
  constexpr double endOn = 1e-2; // then its nearer end is seen
  // A segment with nearly no length on the screen would make the division useless, so the end
  // nearer to the eye is taken: 0 for a, 1 for b.
  const double onScreen =
      length > endOn ? std::clamp(((_x - a.x) * dx + (_y - a.y) * dy) / length, 0.0, 1.0) : b.z < a.z;
  const double distance = std::hypot(a.x + onScreen * dx - _x, a.y + onScreen * dy - _y);
  if (distance >= reached)
    return;
  // In perspective the middle on the screen is not the middle in space: with depths 1 and 3,
  // onScreen 0.5 gives 0.5 / (0.5 + 1.5) = 0.25 and so depth 1.5.
  const double inSpace =
      projector.IsPerspective() ? onScreen * a.z / (onScreen * a.z + (1 - onScreen) * b.z) : onScreen;
  const double depth = a.z + (b.z - a.z) * inSpace;
  found.least = std::min(found.least, distance);
  // Among spots within a pixel of the least distance the one in front wins. After distance 2 at
  // depth 50, one at 2.8 and depth 40, if within reach, replaces it, while least stays 2.
  if (depth >= found.depth && found.distance < found.least + 1)
    return;
  const VEXMathPoint start{VEXMathPointf(from.point)}, end{VEXMathPointf(to.point)};
  found = {found.least, distance, depth, start + (end - start) * inSpace};
}

VEXPickingRender::Corner VEXPickingRender::GetCorner(const float* point) const {
  return {point, GetFrame().projector.ToPixel(VEXMathPointf(point))};
}

void VEXPickingRender::DrawPolyline(const float* points, int n, int) {
  Found found;
  if (n < 2 || std::equal(points + 3, points + 3 * n, points)) // the tip of a cone is a border without length
    return;
  Corner from = GetCorner(points);
  for (int i = 1; i < n; ++i) {
    const Corner to = GetCorner(points + 3 * i);
    Try(from, to, found);
    from = to;
  }
  if (found.distance < reach)
    Add(found.point, 1, found.least);
}

void VEXPickingRender::DrawLines(const float* points, int n, int, int) {
  Found found;
  // Points come in pairs; an odd one at the end is left out.
  for (int i = 1; i < n; i += 2)
    Try(GetCorner(points + 3 * (i - 1)), GetCorner(points + 3 * i), found);
  if (found.distance < reach)
    Add(found.point, 1, found.least);
}

void VEXPickingRender::DrawMarkers(const float* points, int n, int) {
  Found found;
  // A marker is tried as a segment from a point to itself.
  for (int i = 0; i < n; ++i)
    Try(GetCorner(points + 3 * i), GetCorner(points + 3 * i), found);
  // The advantage falls from 2 at the marker towards 1 at the limit of reach, so at equal depth a
  // marker ranks before a line.
  if (found.distance < reach) // of many side by side the nearest
    Add(found.point, 2 - found.distance / reach);
}

void VEXPickingRender::DrawTriangles(const float* points, int, const std::vector<int>& corners, const unsigned*) {
  const VEXProjector& projector = GetFrame().projector;
  const VEXMathLine line = projector.GetMouseLine(_x, _y, 1, 2);
  for (std::size_t i = 0; i + 2 < corners.size(); i += 3) {
    const auto corner = [&](int k) { return VEXMathPoint(VEXMathPointf(points + 3 * corners[i + k])); };
    const double parameter = Cross(line, corner(0), corner(1), corner(2));
    if (parameter < std::numeric_limits<double>::infinity())
      return Add(line.EvalPoint(parameter), 0);
  }
}

void VEXPickingRender::Try(const Box& box, double around) {
  if (_x < box.left - around || _x > box.right + around || _y < box.top - around || _y > box.bottom + around)
    return;
  const double depth = box.position.z;
  // The mouse line that begins at the depth of the box gives the point under the pointer there,
  // which becomes the place of the hit.
  Add(GetFrame().projector.GetMouseLine(_x, _y, depth, depth + 1).GetOrigin(), 0);
}
