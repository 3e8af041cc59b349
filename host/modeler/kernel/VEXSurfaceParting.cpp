/*
 * Parts a spline surface in two along a chain of curves in its parameter plane. SurfaceCut puts
 * the curves in order and reads them as a function: for a parameter along the cut it gives the
 * other one, where the cut passes. If that is constant, the surface is cut at this parameter or,
 * on a border, left whole. Otherwise FitSide maps a rectangle onto the region between cut and
 * border, once for each side, and has a new spline fitted there. The sides are called low and high
 * by the parameter across the cut.
 */
#include "VEXSurfaceParting.h"

#include <Geom2dAdaptor_Curve.hxx>
#include <GeomAdaptor_Surface.hxx>
#include <TColStd_Array1OfReal.hxx>

#include <algorithm>
#include <optional>
#include <unordered_map>

#include "VEXKernelGuard.h"
#include "VEXReparametrized.h"
#include "VEXSplineCut.h"

namespace {

constexpr double rangePrecision = 1e-9; // of a range

/// A cut that runs from one border of the surface to the opposite one, as a function: where it crosses each line.
/// `along` is the parameter in which it runs.
class SurfaceCut {
public:
  SurfaceCut(const std::vector<Handle(Geom2d_Curve)>& curves, const double u[2], const double v[2]) {
    std::vector<Part> parts;
    for (const Handle(Geom2d_Curve) & curve : curves)
      parts.push_back({curve, curve->FirstParameter(), curve->LastParameter()});
    Chain(parts);
    const gp_Pnt2d from = parts.front().At(0), to = parts.back().At(1);
    // Compares the reach of the cut as shares of the two ranges, multiplied out. With a U range of
    // 10 and a V range of 1, a cut that goes 4 along U and 0.9 along V sets 4 against 9 and so
    // runs along V.
    _isAlongU = std::abs(to.X() - from.X()) * (v[1] - v[0]) >= std::abs(to.Y() - from.Y()) * (u[1] - u[0]);
    // Follow works on its own copy of the parts, so the second try starts from the same chain.
    if (!Follow(parts, u, v)) {
      _isAlongU = !_isAlongU;
      if (!Follow(parts, u, v))
        throw VEXError("This cut runs to and fro, so it does not part the surface");
    }
  }

  bool IsAlongU() const { return _isAlongU; }

  /// The other parameter, where the cut passes. A fit asks for the same places again and again.
  double GetAcross(double along) const {
    // This fills a cache in a const method, so one cut must not be asked from several threads at
    // once.
    const auto [known, isNew] = _known.try_emplace(along);
    if (isNew)
      known->second = FindAcross(along);
    return known->second;
  }

  /// Constant all the way, or nothing.
  std::optional<double> GetLine() const {
    // Each starts at the opposite border, so that the first sample sets both.
    double least = _across[1], most = _across[0];
    for (int i = 0; i <= 50; ++i) {
      const double here = GetAcross(_along[0] + (_along[1] - _along[0]) * i / 50);
      least = std::min(least, here);
      most = std::max(most, here);
    }
    return most - least <= rangePrecision * (_across[1] - _across[0]) ? std::optional((least + most) / 2)
                                                                      : std::nullopt;
  }

  /// Where it is less than smooth, inside the surface. A fit runs over the many knots of a curve that was laid there.
  std::vector<VEXFitBreak> GetBreaks() const {
    std::vector<VEXFitBreak> breaks;
    for (const Part& part : _parts) {
      const Geom2dAdaptor_Curve curve(part.curve);
      // Where the curve is not C1 only continuity 0 is promised, and where it is not C2 only 1.
      for (const auto& [shape, continuity] : {std::pair(GeomAbs_C1, 0), {GeomAbs_C2, 1}}) {
        TColStd_Array1OfReal bounds(1, curve.NbIntervals(shape) + 1);
        curve.Intervals(bounds, shape);
        // A reversed part has from above to, hence the least and the greatest of them.
        for (const double t : bounds)
          if (t > std::min(part.from, part.to) && t < std::max(part.from, part.to))
            breaks.push_back({Turn(part.curve->Value(t)).X(), continuity});
      }
      breaks.push_back({Turn(part.At(0)).X(), 1});
    }
    breaks.push_back({_end.X(), 1});
    for (const int i : {0, 1}) { // where the prolonged cut comes to a border at its side
      const gp_Pnt2d& from = i == 0 ? _start : _end;
      // Beyond its ends the cut runs straight on until Clamp holds it at a border, which makes a
      // corner. From an end at (0.9, 0.95) with slope 1, the border at 1 is met at 0.95.
      for (const double border : _across)
        if (_slopes[i] != 0)
          breaks.push_back({from.X() + (border - from.Y()) / _slopes[i], 0});
      // An end that already lies on a border may have its corner right there.
      if (from.Y() <= _across[0] + rangePrecision * (_across[1] - _across[0]) ||
          from.Y() >= _across[1] - rangePrecision * (_across[1] - _across[0]))
        breaks.push_back({from.X(), 0});
    }
    return breaks;
  }

private:
  struct Part {
    Handle(Geom2d_Curve) curve;
    double from, to;
    gp_Pnt2d At(double ratio) const { return curve->Value(from + ratio * (to - from)); }
    // Only the ends change places; the curve behind the handle may be shared and stays as it is.
    void Reverse() { std::swap(from, to); }
  };

  /// One after the other, each running on from the one before.
  static void Chain(std::vector<Part>& parts) {
    // Grows from the first curve: each round takes the part with an end nearest to either end of
    // the chain and turns it round if that fits better. There must be at least one part.
    std::vector<Part> chain = {parts.front()};
    parts.erase(parts.begin());
    while (!parts.empty()) {
      struct Joint {
        double distance;
        std::size_t part;
        bool atEnd, reversed;
      } best{1e300, 0, true, false};
      for (std::size_t i = 0; i < parts.size(); ++i)
        for (const bool atEnd : {true, false})
          for (const bool reversed : {false, true}) {
            // A part joins the chain's end with its own start, and the chain's start with its own
            // end; reversed swaps the two.
            const double distance =
                (atEnd ? chain.back().At(1) : chain.front().At(0)).Distance(parts[i].At(reversed == atEnd ? 1 : 0));
            if (distance < best.distance)
              best = {distance, i, atEnd, reversed};
          }
      Part next = parts[best.part];
      parts.erase(parts.begin() + static_cast<std::ptrdiff_t>(best.part));
      if (best.reversed)
        next.Reverse();
      chain.insert(best.atEnd ? chain.end() : chain.begin(), next);
    }
    parts = std::move(chain);
  }

  double FindAcross(double along) const {
    if (along <= _start.X())
      return Clamp(_start.Y() + (along - _start.X()) * _slopes[0]);
    if (along >= _end.X())
      return Clamp(_end.Y() + (along - _end.X()) * _slopes[1]);
    // The search leaves out the last part, which is therefore the answer when no earlier one
    // reaches this far.
    const auto part =
        std::find_if(_parts.begin(), _parts.end() - 1, [&](const Part& one) { return Turn(one.At(1)).X() >= along; });
    double low = 0, high = 1, ratio = 0.5;
    for (int i = 0; i < 60 && high - low > 1e-15; ++i) { // it rises
      const double here = Turn(part->At(ratio)).X();
      (here < along ? low : high) = ratio;
      // By the chord, kept off the ends
      const double a = Turn(part->At(low)).X(), b = Turn(part->At(high)).X();
      // If X goes from 0 to 2 between low and high and 0.5 is sought, the next try is a quarter of
      // the way. A chord alone may creep up from one side while the other end stays put; a try at
      // least a hundredth inside lets that end jump close as well. Where X does not grow, the
      // bracket is halved.
      ratio = b > a ? std::clamp(low + (along - a) / (b - a) * (high - low), low + 0.01 * (high - low),
                                 high - 0.01 * (high - low))
                    : (low + high) / 2;
    }
    return Clamp(Turn(part->At(ratio)).Y());
  }

  // Afterwards X is along the cut and Y across it, whichever way the cut runs.
  gp_Pnt2d Turn(const gp_Pnt2d& p) const { return _isAlongU ? p : gp_Pnt2d(p.Y(), p.X()); }
  double Clamp(double across) const { return std::clamp(across, _across[0], _across[1]); }

  /// False when the cut turns back in this parameter.
  bool Follow(std::vector<Part> parts, const double u[2], const double v[2]) {
    // Needs _isAlongU to be set, since Turn reads it too. A failed call leaves members of the
    // wrong direction behind, which the constructor overwrites with its second try or gives up by
    // throwing.
    for (int i = 0; i < 2; ++i)
      _along[i] = (_isAlongU ? u : v)[i], _across[i] = (_isAlongU ? v : u)[i];
    if (Turn(parts.front().At(0)).X() > Turn(parts.back().At(1)).X()) {
      std::reverse(parts.begin(), parts.end());
      for (Part& part : parts)
        part.Reverse();
    }
    _parts = std::move(parts);
    double last = Turn(_parts.front().At(0)).X();
    const double near = rangePrecision * (_along[1] - _along[0]);
    for (const Part& part : _parts)
      for (int i = 1; i <= 100; ++i) {
        const double here = Turn(part.At(i / 100.0)).X();
        if (here < last - near)
          return false;
        // Holds the farthest place so far, so that many steps back, each smaller than near, still
        // add up to a refusal.
        last = std::max(last, here);
      }
    _start = Turn(_parts.front().At(0));
    _end = Turn(_parts.back().At(1));
    const auto slope = [&](const Part& part, double at) {
      // Steps inwards from either end, by a ten-thousandth of the part. If X does not move there,
      // the slope is 0 and the cut is prolonged level.
      const double step = at == 0 ? 1e-4 : -1e-4;
      const gp_Vec2d way(Turn(part.At(at)), Turn(part.At(at + step)));
      return way.X() != 0 ? way.Y() / way.X() : 0;
    };
    _slopes[0] = slope(_parts.front(), 0);
    _slopes[1] = slope(_parts.back(), 1);
    // A cut that stands still in this parameter never turns back, so the loop lets it pass; it is
    // refused here.
    return _end.X() > _start.X() + near;
  }

  std::vector<Part> _parts;
  bool _isAlongU = true;
  double _along[2], _across[2], _slopes[2];
  gp_Pnt2d _start, _end; // along and across
  mutable std::unordered_map<double, double> _known;
};

/// A side of the surface, from a border to the cut, on straight lines of its parameters.
Handle(Geom_BSplineSurface) FitSide(const Handle(Geom_BSplineSurface) & surface, const SurfaceCut& cut, bool isHigh,
                                    double tolerance, double useless, int extraDegree, double& deviation) {
  const bool isAlongU = cut.IsAlongU();
  double u[2], v[2];
  surface->Bounds(u[0], u[1], v[0], v[1]);
  const double *along = isAlongU ? u : v, *across = isAlongU ? v : u, width = across[1] - across[0],
               border = across[isHigh];
  double sum = 0;
  bool isEmpty = true;
  for (int i = 0; i <= 50; ++i) {
    const double here = cut.GetAcross(along[0] + (along[1] - along[0]) * i / 50);
    sum += here / 51;
    isEmpty &= std::abs(here - border) <= 1e-7 * width;
  }
  // The cut lies on this side's border all the way, so there is nothing to fit: the side is null
  // and deviation stays as it was.
  if (isEmpty)
    return {};
  // The parameters of the part end about where those of the surface do.
  const double middle = std::clamp(sum, across[0] + 0.01 * width, across[1] - 0.01 * width);
  // Stretches the rectangle from middle to border onto the region from the cut to the border. With
  // middle 0.4, border 1 and the cut at 0.5, a parameter of 0.7 is halfway and lands on 0.75. The
  // ratio can be formed because middle keeps a hundredth of the width away from the border.
  const auto place = [&](double atU, double atV) {
    const double here = isAlongU ? atU : atV, ratio = ((isAlongU ? atV : atU) - middle) / (border - middle);
    const double from = cut.GetAcross(here), there = from + ratio * (border - from);
    return isAlongU ? gp_Pnt2d(here, there) : gp_Pnt2d(there, here);
  };
  // The mapping leaves the parameter along the cut unchanged, so breaks of the cut and of the
  // surface hold in the new parameters as they are.
  VEXPointSurface::Range rangeAlong{along[0], along[1], cut.GetBreaks()};
  const VEXPointSurface::Range rangeAcross{std::min(middle, border), std::max(middle, border)};
  const GeomAdaptor_Surface whole(surface);
  for (const auto& [shape, continuity] : {std::pair(GeomAbs_C1, 0), {GeomAbs_C2, 1}, {GeomAbs_C3, 2}}) {
    TColStd_Array1OfReal bounds(1, (isAlongU ? whole.NbUIntervals(shape) : whole.NbVIntervals(shape)) + 1);
    isAlongU ? whole.UIntervals(bounds, shape) : whole.VIntervals(bounds, shape);
    for (const double t : bounds)
      rangeAlong.breaks.push_back({t, continuity});
  }
  const VEXFittedSurface fit = VEXReparametrized(surface, place, isAlongU ? rangeAlong : rangeAcross,
                                                 isAlongU ? rangeAcross : rangeAlong, tolerance, useless, extraDegree);
  // Both sides report into the same number, which keeps the greater one.
  deviation = std::max(deviation, fit.deviation);
  return fit.surface;
}

} // namespace

VEXPartedSurface VEXPartSurface(const Handle(Geom_BSplineSurface) & surface,
                                const std::vector<Handle(Geom2d_Curve)>& curves, double tolerance, double useless,
                                int extraDegree) {
  if (curves.empty())
    throw VEXError("A surface is parted along a curve");
  return VEXGuard([&] {
    double u[2], v[2];
    surface->Bounds(u[0], u[1], v[0], v[1]);
    const SurfaceCut cut(curves, u, v);
    VEXPartedSurface parted;
    if (const std::optional<double> line = cut.GetLine()) {
      // The range across the cut: one that runs along U is a line of constant v.
      const double *range = cut.IsAlongU() ? v : u, near = 1e-7 * (range[1] - range[0]);
      // A cut on the low border leaves the whole surface to the high side, and the other way
      // round; the remaining side stays null. The copy keeps the result independent of the input.
      if (*line <= range[0] + near || *line >= range[1] - near) {
        (*line <= range[0] + near ? parted.high : parted.low) = Handle(Geom_BSplineSurface)::DownCast(surface->Copy());
        return parted;
      }
      // The low side comes first. Nothing is fitted here, so deviation is not touched.
      const std::vector<Handle(Geom_BSplineSurface)> sides = VEXCutApart(surface, {*line}, !cut.IsAlongU());
      parted.low = sides[0];
      parted.high = sides[1];
      return parted;
    }
    parted.low = FitSide(surface, cut, false, tolerance, useless, extraDegree, parted.deviation);
    parted.high = FitSide(surface, cut, true, tolerance, useless, extraDegree, parted.deviation);
    return parted;
  });
}
