/*
 * Spans a surface between two wires, leaving each one by position alone or also with the tangent
 * or the curvature of its support. For a place along the borders, a Bezier line across the gap is
 * built from the end conditions on both sides, and a spline surface is fitted through these lines.
 * Run settles the directions of the wires first, prepares how they leave their supports, then
 * fits, checks the deviation and notes the border edges as origin of the new face.
 */
#include "VEXTopBlend.h"

#include <map>

#include "VEXBorderWay.h"
#include "VEXKernelBridge.h"
#include "VEXPointSurface.h"
#include "VEXWholeSkin.h"

namespace {

const VEXDomain* FindWire(const VEXBody* body) {
  for (int i = 1; i <= body->GetNumberOfDomains(); ++i)
    if (body->GetDomain(i)->GetDimension() == 1)
      return body->GetDomain(i);
  throw VEXError("A border of a blend is a wire");
}

/// The control points of a line across the blend.
class Lines {
public:
  // Keeps pointers to the arrays of the caller, which must outlive this object. The degree leaves
  // just enough poles for both ends: levels 2 and 1 give degree 4 with five poles, three set by
  // the first border and two by the second.
  Lines(const VEXBorderWay ways[2], const int levels[2], VEXLaw* const tensions[2], VEXLaw* const pushes[2])
      : _ways(ways), _levels(levels), _tensions(tensions), _pushes(pushes), _degree(levels[0] + levels[1] + 1) {}

  gp_Pnt At(double along, double across) const {
    // The fit may ask for many points on one line, so its poles are made once for each exact value
    // of along.
    auto [line, isNew] = _known.try_emplace(along);
    if (isNew)
      line->second = Make(along);
    std::vector<VEXMathPoint> poles = line->second;
    // De Casteljau's scheme: each round replaces neighbouring poles by the point between them at
    // the ratio across, until one is left.
    for (std::size_t n = poles.size(); n > 1; --n)
      for (std::size_t i = 0; i + 1 < n; ++i)
        poles[i] = poles[i] + (poles[i + 1] - poles[i]) * across;
    return VEXToKernel(poles[0]);
  }
  int GetDegree() const { return _degree; }

private:
  std::vector<VEXMathPoint> Make(double along) const {
    const double gap = _ways[0].GetPoint(along).DistanceTo(_ways[1].GetPoint(along));
    const VEXSplineKnots knots{_degree, {0, 1}, {_degree + 1, _degree + 1}};
    std::vector<VEXMathPoint> poles(static_cast<std::size_t>(_degree + 1));
    for (const int end : {0, 1}) {
      const VEXMathPoint from = _ways[end].GetPoint(along);
      std::vector<std::vector<double>> derivatives = {{from.x, from.y, from.z}};
      if (_levels[end] > 0) {
        const VEXDeparture leave = _ways[end].Leave(along);
        // Lengths are scaled by the local gap, so the same tension gives a similar shape where the
        // borders are near and where they are far apart. Without a law it is 1.
        const double length = gap * (_tensions[end] ? _tensions[end]->Eval(along) : 1);
        // The line arrives at the second border, so its derivative there points against the
        // direction in which that border is left.
        const VEXMathVector first = leave.away * (end == 0 ? length : -length);
        // Bending along the normal is curvature times speed squared, hence the same sign at both
        // ends. The push acts along the tangent and does not alter the curvature; without a law it
        // is 0.
        const VEXMathVector second = leave.normal * (leave.curvature * length * length) +
                                     leave.away * (gap * (_pushes[end] ? _pushes[end]->Eval(along) : 0));
        derivatives.push_back({first.x, first.y, first.z});
        if (_levels[end] > 1)
          derivatives.push_back({second.x, second.y, second.z});
      }
      // Poles come from the end inwards, so the second border fills the array backwards from its
      // last place.
      int at = end == 0 ? 0 : _degree;
      for (const std::vector<double>& pole : VEXEndPoles(knots, end == 1, derivatives)) {
        poles[static_cast<std::size_t>(at)] = {pole[0], pole[1], pole[2]};
        at += end == 0 ? 1 : -1;
      }
    }
    return poles;
  }

  const VEXBorderWay* _ways;
  const int* _levels;
  VEXLaw* const *_tensions, *const *_pushes;
  int _degree;
  mutable std::map<double, std::vector<VEXMathPoint>> _known;
};

} // namespace

VEXTopBlend::VEXTopBlend(VEXGeoFactory* factory, VEXTopData* data, VEXBody* first, VEXBody* second, VEXBody* support1,
                         VEXBody* support2)
    : VEXTopOperator(factory, data), _borders{{first, support1}, {second, support2}}, _tolerance(factory->GetResolution()) {}

VEXTopBlend::Border& VEXTopBlend::At(int border) {
  if (border != 1 && border != 2)
    throw VEXError("A blend has the borders 1 and 2");
  return _borders[border - 1];
}

// Compares the ways between the ends. With borders from (0,0) to (10,0) and from (10,5) to (0,5),
// the crossed pairs add up to 10 and the straight ones to about 22.4, so the second is turned.
bool VEXTopBlend::IsSecondTurned() const {
  const VEXBorderWay first(FindWire(_borders[0].wire), false), second(FindWire(_borders[1].wire), false);
  const auto way = [&](double a, double b) { return first.GetPoint(a).DistanceTo(second.GetPoint(b)); };
  return way(0, 1) + way(1, 0) < way(0, 0) + way(1, 1);
}

int VEXTopBlend::GetOrientation(int border) {
  At(border);
  return border == 2 && IsSecondTurned() ? -1 : 1;
}

void VEXTopBlend::SetOrientation(int border, int orientation) { At(border).orientation = orientation < 0 ? -1 : 1; }

// An orientation of 0 means that none was given, and the one found from the geometry holds.
// SetOrientation stores 1 or -1 and cannot bring back 0.
int VEXTopBlend::GetDirection(int border) {
  const int given = At(border).orientation;
  return given != 0 ? given : GetOrientation(border);
}

int VEXTopBlend::Run() {
  _made = {};
  SetResult(nullptr);
  VEXBorderWay ways[] = {{FindWire(_borders[0].wire), _byLength, GetDirection(1) < 0},
                         {FindWire(_borders[1].wire), _byLength, GetDirection(2) < 0}};
  const int levels[] = {std::clamp(_borders[0].level, 0, 2), std::clamp(_borders[1].level, 0, 2)};
  VEXLaw* const tensions[] = {_borders[0].tension, _borders[1].tension};
  VEXLaw* const pushes[] = {_borders[0].push, _borders[1].push};
  VEXPointSurface::Range along{0, 1};
  for (const int i : {0, 1}) {
    if (levels[i] > 0) {
      ways[i].LeaveSupport(_borders[i].support);
      ways[i].LeaveTowards(ways[1 - i]);
    }
    const std::vector<VEXFitBreak> breaks = ways[i].GetBreaks();
    // Both borders share the parameter along, so a break in either one is a break of the whole
    // surface.
    along.breaks.insert(along.breaks.end(), breaks.begin(), breaks.end());
  }
  const Lines lines(ways, levels, tensions, pushes);
  const auto points = [&lines](double u, double v) { return lines.At(u, v); };
  // The fit aims at a tenth of the tolerance, while the check below accepts the full tolerance,
  // and no less than the resolution of the factory.
  const VEXFittedSurface fit =
      VEXFitSurface(new VEXPointSurface(points, along, {0, 1}), 5, lines.GetDegree(), _tolerance / 10, 100, 1);
  if (fit.deviation > std::max(_tolerance, GetFactory()->GetResolution()))
    throw VEXError("The blend cannot be made exactly enough");
  SetResult(VEXMakeWholeSkin(GetFactory(), fit.surface));
  std::vector<VEXCell*> from;
  for (const Border& border : _borders) {
    VEXListPtrVEXCell edges;
    border.wire->GetAllCells(edges, 1);
    from.insert(from.end(), edges.begin(), edges.end());
  }
  VEXNoteSpannedFace(_made, from, Result());
  return 0;
}

VEXTopBlend* VEXCreateTopBlend(VEXGeoFactory* factory, VEXTopData* data, VEXBody* first, VEXBody* second,
                               VEXBody* support1, VEXBody* support2) {
  return new VEXTopBlend(factory, data, first, second, support1, support2);
}
