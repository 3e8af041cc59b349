/*
 * Picks the points of a cloud that belong to a face or surface, in one of two ways. Run fits a
 * plane to samples, draws an outline round the surface in that plane, keeps the points inside it
 * and drops those behind a gap in height. Run2 fits a plane to samples and their nearest cloud
 * points and keeps what lies in the box round them. Both store copies of the kept points in
 * _result through Keep; the bits are written by Run alone. The bag of representations exists only
 * once a box was shown, and later traps add to it.
 */
#include "VEXKyAutoTrapOper.h"

#include <array>
#include <map>
#include <memory>

#include "VEXEnvironment.h"
#include "VEXFloats.h"
#include "VEXKyOrientedBox.h"
#include "VEXKyTopologicalContext.h"
#include "VEXKyTopologyServices.h"
#include "VEXPartTolerance.h"
#include "VEXPositionPtFaceOperator.h"
#include "VEXXHContext.h"

namespace {

void AppendAlong(std::vector<float>& xyz, const VEXEdge& edge) {
  constexpr int steps = 4;
  VEXCrvParam start, end, at;
  edge.GetParams(start, end);
  for (int i = 0; i < steps && edge.GetCurve(); ++i) {
    // The ratios are 1/8, 3/8, 5/8 and 7/8, so a corner shared by two edges isn't counted twice.
    at.SetParam((i + 0.5) / steps, start, end);
    VEXAppendFloats(xyz, edge.GetCurve()->EvalPoint(at));
  }
}

VEXMathPoint PointOf(const VEXMathSetOfPointsND& points, int i) {
  return VEXMathPoint(points.GetCoord() + static_cast<std::ptrdiff_t>(i) * points.GetDimension());
}

/// Finds the first large gap among distances. Those that share a slot, as wide as the gap, lie closer.
class Gap {
public:
  explicit Gap(double width) : _width(width) {}
  void Add(double distance) {
    if (const double at = std::floor(distance / _width); !_last || at != _lastAt) { // neighbours often share theirs
      // A map never moves its entries, so this pointer stays good while further slots are added.
      _last = &_slots[at];
      _lastAt = at;
    }
    _last->least = std::min(_last->least, distance);
    _last->most = std::max(_last->most, distance);
    ++_last->number;
    ++_number;
  }
  /// Between the distances before and behind it; endless unless there are two at least on either side.
  double Find() const {
    // Slots come in rising order, so a large gap can only lie between the most of one and the
    // least of the next. Width 5 and distances 0, 1, 2, 9, 10: 9 - 2 is at least 5, three lie
    // before and two behind, and the limit is 2 + 2.5 = 4.5. Without the 10 just one lies behind,
    // and the answer is endless. The first large gap decides, even when it is turned down.
    std::size_t before = 0;
    // Endless here makes the first difference minus infinity, so no gap is seen before the first
    // slot.
    double last = endless;
    for (const auto& [at, slot] : _slots) {
      if (slot.least - last >= _width)
        return before >= 2 && before + 1 < _number ? last + _width / 2 : endless;
      before += slot.number;
      last = slot.most;
    }
    return endless;
  }

private:
  static constexpr double endless = std::numeric_limits<double>::infinity();
  struct Slot {
    double least = endless, most = 0;
    std::size_t number = 0;
  };
  const double _width;
  std::map<double, Slot> _slots;
  Slot* _last = nullptr;
  double _lastAt = 0;
  std::size_t _number = 0;
};

} // namespace

VEXKyAutoTrapOper::VEXKyAutoTrapOper(VEXFace* face, VEXMathSetOfPointsND* points, int mode)
    : _surface(face ? face->GetSurface() : nullptr), _face(face), _points(points) {
  Start(mode);
}

VEXKyAutoTrapOper::VEXKyAutoTrapOper(VEXSurface* surface, VEXMathSetOfPointsND* points, int mode)
    : _surface(surface), _points(points) {
  Start(mode);
}

VEXKyAutoTrapOper::~VEXKyAutoTrapOper() {
  // Still owned here unless GetReps has handed them over.
  if (_reps)
    _reps->Destroy();
}

void VEXKyAutoTrapOper::Start(int mode) {
  if (mode == 1)
    Run(5, 5);
  else if (mode == 2)
    Run2();
}

VEXKyAutoTrapOper::Samples VEXKyAutoTrapOper::Spread(int side) const {
  VEXSurLimits limits;
  if (_face)
    VEXXHContext::Run([&] { _face->GetLimits(limits); });
  else
    _surface->GetLimits(limits);
  Samples samples;
  // The counters are doubles to keep the division from being a whole one. Side must be 2 at least,
  // as the ratios run from 0 to 1 in side - 1 steps. Sample (i, j) lands at i * side + j, which
  // SetTrap relies on.
  for (double i = 0; i < side; ++i)
    for (double j = 0; j < side; ++j)
      samples.emplace_back().SetParam(i / (side - 1), j / (side - 1), limits);
  return samples;
}

/// Through the points of the face, with its directions along their greatest and middle spread.
bool VEXKyAutoTrapOper::FindAveragePlane(VEXMathPlane& plane) const {
  Samples samples = Spread(5);
  std::unique_ptr<VEXPositionPtFaceOperator> positions;
  if (_face && !IsABasicFace(_face)) {
    const VEXKyTopologicalContext context;
    positions.reset(VEXCreatePositionPtFaceOperator(_surface->GetContainer(), context.GetSoftwareConfiguration(),
                                                    static_cast<int>(samples.size()), samples.data(), _face));
    positions->Run();
  }
  std::vector<float> xyz;
  for (std::size_t i = 0; i < samples.size(); ++i)
    if (!positions || positions->GetLocations()[i] != 1) // not outside
      VEXAppendFloats(xyz, _surface->EvalPoint(samples[i]));
  if (positions) // those inside a narrow face may lie in one row
    for (const VEXCellIterator::Entry& border : _face->GetBorders())
      AppendAlong(xyz, *static_cast<VEXEdge*>(border.cell));
  VEXMathPlane fitted;
  if (!FitPlaneToPoints(xyz.data(), static_cast<int>(xyz.size() / 3), nullptr, 0, fitted))
    return false;
  // The fit's normal and second direction become the first and second here, which leaves the fit's
  // first direction, up to its sign, as the normal that heights are measured along.
  plane = VEXMathPlane(fitted.GetOrigin(), fitted.GetNormal(), fitted.GetSecondDirection());
  return true;
}

/// Round the borders of the surface, as the plane sees them. The trap must hold the surface itself: a curved border has
/// more corners, and the borders of a tube, a bowl or a disc don't go round it at all.
VEXKyAutoTrapOper::Trap VEXKyAutoTrapOper::SetTrap(const VEXMathPlane& plane, double offset) const {
  constexpr int last = 16; // of each row
  std::vector<VEXMathPoint2D> seen;
  for (const VEXSurParam& sample : Spread(last + 1)) {
    const VEXMathVector way = _surface->EvalPoint(sample) - plane.GetOrigin();
    seen.emplace_back(way * plane.GetFirstDirection(), way * plane.GetSecondDirection());
  }
  const auto at = [&](int i, int j) { return seen[static_cast<std::size_t>(i * (last + 1) + j)]; };
  const auto widen = [&](const VEXKyTrapOutline& outline) -> Trap {
    // The offset is a ratio: 0.05 of an outline 40 wide widens it by 2.
    return {outline, outline.Widen(outline.GetWidth() * offset)};
  };
  bool meetsU = true, meetsV = true; // itself, where one border lies on the one across
  for (int k = 0; k <= last; ++k) {
    meetsU = meetsU && at(0, k).DistanceTo(at(last, k)) < 1e-6;
    meetsV = meetsV && at(k, 0).DistanceTo(at(k, last)) < 1e-6;
  }
  // Tries a coarse outline of 16 corners first, then one of 64. The first that holds the samples
  // after widening is taken; if neither does, a round outline of what was seen is used.
  for (const int step : {4, 1}) {
    std::vector<VEXMathPoint2D> corners;
    // Walks the four borders in one turn. Each leaves out its last corner, with which the next one
    // begins: in steps of 4 the second gives (0,16), (4,16), (8,16), (12,16), and the third starts
    // at (16,16).
    for (const auto& [i, j, di, dj] : {std::array{0, 0, 0, 1}, {0, last, 1, 0}, {last, last, 0, -1}, {last, 0, -1, 0}})
      for (int k = 0; k < last; k += step)
        corners.push_back(at(i + k * di, j + k * dj));
    const Trap trap = widen(corners);
    const VEXKyPolygon polygon = trap.widened.GetPolygon();
    // Rounding could put such a corner outside its own polygon, so the outermost ring of samples
    // is not tested then.
    const int from = step == 1 && offset == 0 ? 1 : 0; // what lies on the border is a corner then
    bool isHeld = !meetsU && !meetsV;
    for (int i = from; isHeld && i <= last - from; ++i)
      for (int j = from; isHeld && j <= last - from; ++j)
        isHeld = polygon.Holds(at(i, j));
    if (isHeld)
      return trap;
  }
  return widen(VEXKyTrapOutline::Round(std::move(seen)));
}

/// Drops those behind the first large gap in their distances from the plane.
void VEXKyAutoTrapOper::DropRemote(std::vector<int>& indices, const VEXMathPlane& plane, double ratio) const {
  VEXMathBox box;
  for (const int i : indices)
    box.Add(PointOf(*_points, i));
  // Written as a negation so that a NaN ends here too. A width of zero would make Gap divide by
  // zero.
  if (!(ratio * box.GetDiagonal() > 0))
    return; // no gap is too small
  const auto getDistance = [&, origin = plane.GetOrigin(), normal = VEXMathVector(plane.GetNormal())](int i) {
    return std::abs((PointOf(*_points, i) - origin) * normal);
  };
  Gap gap(ratio * box.GetDiagonal());
  for (const int i : indices)
    gap.Add(getDistance(i));
  // The limit is worked out once, in the capture, before anything is erased. An endless one drops
  // nothing.
  std::erase_if(indices, [&, most = gap.Find()](int i) { return getDistance(i) > most; });
}

void VEXKyAutoTrapOper::Keep(const std::vector<int>& indices) {
  if (indices.empty())
    return;
  _result.emplace(3, static_cast<int>(indices.size()));
  for (const int i : indices)
    _result->AddPoint(PointOf(*_points, i));
}

HRESULT VEXKyAutoTrapOper::Run(double offsetPercentage, double remotePercentage, VEXMathPlane* plane) {
  // Cleared first, so a run that fails leaves no points of an earlier one.
  _result.reset();
  _bits.clear();
  const int number = _points ? _points->GetNumberOfPoints() : 0;
  if (number == 0)
    return E_FAIL;
  // 40 points take 2 words and 64 take 3.
  _bits.assign(static_cast<std::size_t>(number) / 32 + 1, 0);
  VEXMathPlane seen;
  if (!_surface || !FindAveragePlane(seen))
    return E_FAIL;
  // A given plane lends its directions only; the origin stays that of the average plane.
  if (plane)
    seen.SetDirections(plane->GetFirstDirection(), plane->GetSecondDirection());

  const Trap trap = SetTrap(seen, std::abs(offsetPercentage) / 100);
  const VEXKyPolygon polygon = trap.widened.GetPolygon();
  const VEXMathVector first = seen.GetFirstDirection(), second = seen.GetSecondDirection();
  std::vector<int> inner;
  inner.reserve(static_cast<std::size_t>(number));
  for (int i = 0; i < number; ++i) {
    const VEXMathVector way = PointOf(*_points, i) - seen.GetOrigin();
    if (polygon.Holds({way * first, way * second}))
      inner.push_back(i);
  }
  DropRemote(inner, seen, remotePercentage / 100);
  // Done after DropRemote, so that the bits and the result tell of the same points. Index 37 sets
  // bit 5 of word 1.
  for (const int i : inner)
    _bits[static_cast<std::size_t>(i) / 32] |= 1u << i % 32;
  Keep(inner);
  if (_reps)
    ShowTrap(seen, trap);
  return S_OK;
}

void VEXKyAutoTrapOper::Run2() {
  if (!_surface)
    return;
  _result.reset();
  const int number = _points ? _points->GetNumberOfPoints() : 0;
  if (number == 0)
    return;
  std::vector<VEXMathPointf> cloud;
  cloud.reserve(static_cast<std::size_t>(number));
  for (int i = 0; i < number; ++i)
    cloud.emplace_back(PointOf(*_points, i));
  std::vector<VEXMathPointf> samples;
  for (const VEXSurParam& at : Spread(7)) {
    samples.emplace_back(_surface->EvalPoint(at));
    int nearest = 0;
    samples.back().DistanceTo(cloud.data(), number, nearest);
    // The nearest cloud points, one for each of the 49 samples, stretch the box towards a cloud
    // that lies off the surface.
    samples.push_back(cloud[static_cast<std::size_t>(nearest)]);
  }

  VEXMathPlane plane;
  FitPlaneToPoints(&samples[0].x, static_cast<int>(samples.size()), nullptr, 0, plane);
  // Turns points into coordinates along the plane's axes, so that the slanted box can be tested by
  // plain comparisons. The list must not be empty, since its first element is addressed.
  const auto place = [&plane](const std::vector<VEXMathPointf>& points) {
    std::vector<VEXMathPointf> placed(points.size());
    ComputePlaneCoordinates(&points[0].x, static_cast<int>(points.size()), nullptr, 0, plane, &placed[0].x);
    return placed;
  };
  const float margin = static_cast<float>(VEXToleranceOf(_surface).GetResolution()); // a flat box has room for rounding
  VEXMathBox box;
  for (const VEXMathPointf& sample : place(samples))
    box.Add(sample);
  const VEXMathVector room(margin, margin, margin);
  const VEXMathPointf low(box.GetLow() - room), high(box.GetHigh() + room);
  const std::vector<VEXMathPointf> placed = place(cloud);
  std::vector<int> inner;
  for (int i = number - 1; i >= 0; --i) {
    const VEXMathPointf& p = placed[static_cast<std::size_t>(i)];
    if (p.x >= low.x && p.y >= low.y && p.z >= low.z && p.x <= high.x && p.y <= high.y && p.z <= high.z)
      inner.push_back(i);
  }
  Keep(inner);
  if (VEXGetEnv("VEXMiscPlus"))
    ShowBox(plane, low, high);
}

// The array must have room for a word per 32 points and one more. Nothing is written after a run
// without points.
void VEXKyAutoTrapOper::GetPointBits(unsigned int* bits) const { std::copy(_bits.begin(), _bits.end(), bits); }

void VEXKyAutoTrapOper::GetPoints(VEXMathSetOfPointsND& points, int append) const {
  // Without a result, replacing leaves the set with no points, while appending leaves it as it
  // was.
  if (!append)
    points.ReplacePoints(GetNumberOfPoints(), _result ? _result->GetCoord() : nullptr);
  else if (_result)
    points.AddSet(*_result);
}
