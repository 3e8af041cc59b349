#include "VEXBorderTargets.h"

#include <Adaptor3d_CurveOnSurface.hxx>

#include <algorithm>

#include "VEXBorderLine.h"
#include "VEXKernelGuard.h"

namespace {

/// Of a curve on a surface. Along a parameter the surface tells them far sooner than the curve.
std::vector<VEXFitBreak> BreaksOn(const Handle(Adaptor2d_Curve2d) & curve, const Handle(Adaptor3d_Surface) & surface) {
  const gp_Vec2d way = curve->DN(curve->FirstParameter(), 1);
  const bool isAlongU = std::abs(way.Y()) < 1e-12, isAlongV = std::abs(way.X()) < 1e-12;
  if (curve->GetType() != GeomAbs_Line || isAlongU == isAlongV)
    return VEXFitSourceOf(new Adaptor3d_CurveOnSurface(curve, surface)).breaks;
  const double start = isAlongU ? curve->Value(0).X() : curve->Value(0).Y(), speed = isAlongU ? way.X() : way.Y();
  const double low = curve->FirstParameter(), high = curve->LastParameter();
  if (surface->GetType() == GeomAbs_BSplineSurface) {
    const Handle(Geom_BSplineSurface) spline = surface->BSpline();
    const VEXSplineKnots knots = isAlongU ? VEXKnotsAcross(*spline) : VEXKnotsAlong(*spline);
    std::vector<VEXFitBreak> breaks = {{low, knots.degree}};
    const double near = 1e-9 * (high - low);
    for (std::size_t i = 0; i < knots.at.size(); ++i)
      if (const double at = (knots.at[i] - start) / speed; at > low + near && at < high - near)
        breaks.push_back({at, knots.degree - knots.times[i]});
    breaks.push_back({high, knots.degree});
    return breaks;
  }
  return VEXFitBreaksOf(low, high, [&](GeomAbs_Shape shape) {
    TColStd_Array1OfReal bounds(1, (isAlongU ? surface->NbUIntervals(shape) : surface->NbVIntervals(shape)) + 1);
    isAlongU ? surface->UIntervals(bounds, shape) : surface->VIntervals(bounds, shape);
    std::vector<double> breaks;
    for (const double at : bounds)
      breaks.push_back((at - start) / speed);
    return breaks;
  });
}

/// Of a curve on a surface that is a polynomial spline, else 0. The kernel calls a surface rational in v where its
/// weights change along u.
int DegreeOn(const Handle(Adaptor2d_Curve2d) & curve, const Handle(Adaptor3d_Surface) & surface) {
  const GeomAbs_SurfaceType type = surface->GetType();
  if (curve->GetType() != GeomAbs_Line || (type != GeomAbs_BSplineSurface && type != GeomAbs_BezierSurface))
    return 0;
  const gp_Vec2d way = curve->DN(curve->FirstParameter(), 1);
  if (std::abs(way.Y()) < 1e-12 && !surface->IsVRational())
    return surface->UDegree();
  if (std::abs(way.X()) < 1e-12 && !surface->IsURational())
    return surface->VDegree();
  return 0;
}

/// Of the border of a surface that follows a polynomial spline, or something else, which has none. A rational border
/// can't have its shape. Each knot would count more often with a higher degree: where that takes many control points,
/// more arcs take fewer.
int DegreeToFollow(int itsDegree, const Geom_BSplineSurface& surface, int arcs) {
  constexpr int cubic = 3, highest = 7, many = 10; // people edit it
  if (itsDegree == 0 || surface.IsURational())
    return arcs == 1 ? VEXUsualFitDegree : cubic;
  const int degree = std::min(itsDegree, highest);
  return (arcs - 1) * (degree - cubic) < many ? degree : cubic;
}

/// The breaks of a target curve, told along the border.
std::vector<VEXFitBreak> BreaksAlong(const Handle(Adaptor3d_Curve) & curve, std::vector<VEXFitBreak> breaks,
                                     const VEXBorderStretch& stretch) {
  const double round = stretch.ringHigh - stretch.ringLow;
  if (round > 0) { // its own ends are one place inside
    gp_Pnt point;
    gp_Vec start[2], end[2];
    curve->D2(stretch.ringLow, point, start[0], start[1]);
    curve->D2(stretch.ringHigh, point, end[0], end[1]);
    int continuity = 0;
    double same = 1e-6 * start[0].Magnitude();
    for (; continuity < 2 && (start[continuity] - end[continuity]).Magnitude() <= same; ++continuity)
      same /= round; // where it is straight, there is no second derivative to compare with
    breaks.pop_back();
    breaks.front().continuity = continuity;
    const auto [low, high] = std::minmax(stretch.targetLow, stretch.targetHigh);
    for (VEXFitBreak& one : breaks)
      one.at += one.at < low ? round : one.at > high ? -round : 0;
    breaks.push_back({low, 3});
    breaks.push_back({high, 3});
  }
  for (VEXFitBreak& one : breaks)
    one.at = stretch.low +
             (one.at - stretch.targetLow) / (stretch.targetHigh - stretch.targetLow) * (stretch.high - stretch.low);
  std::sort(breaks.begin(), breaks.end(), [](const VEXFitBreak& a, const VEXFitBreak& b) { return a.at < b.at; });
  return breaks;
}

/// Of length 1; at a pole, where a vector vanishes, null.
gp_Vec Unit(const gp_Vec& v) {
  const double length = v.Magnitude();
  return length > gp::Resolution() ? v / length : gp_Vec();
}

/// A derivative across that counts whole, or a part of it: what it is along these directions.
VEXBorderDemands Demand(const gp_Vec& value, int order, std::initializer_list<gp_Vec> directions) {
  VEXBorderDemands demands;
  for (const gp_Vec& direction : directions)
    demands.push_back({order, direction, direction * value});
  return demands;
}
VEXBorderDemands DemandPoint(const gp_Vec& point) { return Demand(point, 0, {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}}); }

/// Carries vectors from one frame of a border to another: the cross tangent and the normal take their new places.
class FrameChange {
public:
  FrameChange(const gp_Vec& cross, const gp_Vec& along, const gp_Vec& newCross, const gp_Vec& newAlong)
      : _from(cross, along), _to(newCross, newAlong) {}
  gp_Vec operator()(const gp_Vec& v) const {
    return _to.x * (v * _from.x) + _to.y * (v * _from.y) + _to.z * (v * _from.z);
  }

private:
  struct Frame {
    Frame(const gp_Vec& cross, const gp_Vec& along) : x(Unit(cross)), z(Unit(cross.Crossed(along))), y(z.Crossed(x)) {}
    gp_Vec x, z, y;
  };
  Frame _from, _to;
};

/// A surface around one of its points, and what lies on it: derivatives there of a path through its parameters.
class Surroundings {
public:
  Surroundings(const Adaptor3d_Surface& surface, const gp_Pnt2d& at, int order) {
    gp_Pnt point;
    const double u = at.X(), v = at.Y();
    if (order <= 1)
      surface.D1(u, v, point, _d[1][0], _d[0][1]);
    else if (order == 2)
      surface.D2(u, v, point, _d[1][0], _d[0][1], _d[2][0], _d[0][2], _d[1][1]);
    else
      surface.D3(u, v, point, _d[1][0], _d[0][1], _d[2][0], _d[0][2], _d[1][1], _d[3][0], _d[0][3], _d[2][1], _d[1][2]);
    _d[0][0] = gp_Vec(point.XYZ());
  }
  Surroundings(const VEXSideReader& side, double at, int order) : _d(side.Eval(at, order)) {}
  const gp_Vec& GetPoint() const { return _d[0][0]; }
  gp_Vec GetNormal() const { return Unit(_d[1][0].Crossed(_d[0][1])); }
  bool IsPole() const {
    const gp_Vec &u = _d[1][0], &v = _d[0][1];
    return u.Crossed(v).Magnitude() <= 1e-6 * std::max(u.SquareMagnitude(), v.SquareMagnitude());
  }
  void PutAt(const gp_Vec& point) { _d[0][0] = point; }

  gp_Vec Along(const gp_XY& a) const { return _d[1][0] * a.X() + _d[0][1] * a.Y(); }
  /// What the lower derivatives of a path contribute to the next one.
  gp_Vec Second(const gp_XY& a) const {
    return _d[2][0] * (a.X() * a.X()) + _d[1][1] * (2 * a.X() * a.Y()) + _d[0][2] * (a.Y() * a.Y());
  }
  /// How the part of the second one along the normal changes with the vector on which the path leads.
  gp_Vec GetBendChange(const gp_XY& a, const gp_Vec& normal) const {
    const gp_Vec &u = _d[1][0], &w = _d[0][1];
    const double alongU = 2 * normal * (_d[2][0] * a.X() + _d[1][1] * a.Y()),
                 alongW = 2 * normal * (_d[1][1] * a.X() + _d[0][2] * a.Y());
    const double uu = u * u, uw = u * w, ww = w * w, det = uu * ww - uw * uw;
    return u * ((ww * alongU - uw * alongW) / det) + w * ((uu * alongW - uw * alongU) / det);
  }
  gp_Vec Third(const gp_XY& a, const gp_XY& b) const {
    return _d[3][0] * (a.X() * a.X() * a.X()) + _d[2][1] * (3 * a.X() * a.X() * a.Y()) +
           _d[1][2] * (3 * a.X() * a.Y() * a.Y()) + _d[0][3] * (a.Y() * a.Y() * a.Y()) +
           (_d[2][0] * (a.X() * b.X()) + _d[1][1] * (a.X() * b.Y() + a.Y() * b.X()) + _d[0][2] * (a.Y() * b.Y())) * 3;
  }
  /// The parameters' way that leads nearest to a vector.
  gp_XY Solve(const gp_Vec& v) const {
    const gp_Vec &u = _d[1][0], &w = _d[0][1];
    const double uu = u * u, uw = u * w, ww = w * w, det = uu * ww - uw * uw;
    return {(ww * (u * v) - uw * (w * v)) / det, (uu * (w * v) - uw * (u * v)) / det};
  }

private:
  VEXSurfaceJet _d;
};

/// A target that is a side of a spline surface, as most are, is read far sooner.
struct TargetSide {
  bool isAlongU;
  VEXSideReader reader;
};

/// A copy to read the side of. Where another side runs on as one line with it, only rounding tells a plane, and each
/// neighbour would find another one: such a corner is exactly flat here.
Handle(Geom_BSplineSurface) FlattenCorners(const Geom_BSplineSurface& surface, const VEXSide& side) {
  const auto flat = Handle(Geom_BSplineSurface)::DownCast(surface.Copy());
  for (const bool isLast : {false, true}) {
    const auto [isHighU, isHighV] = side.isAlongU ? std::pair(isLast, side.isHigh) : std::pair(side.isHigh, isLast);
    const int u = isHighU ? surface.NbUPoles() : 1, v = isHighV ? surface.NbVPoles() : 1;
    const int nextU = isHighU ? u - 1 : 2, nextV = isHighV ? v - 1 : 2;
    const gp_Pnt& corner = surface.Pole(u, v);
    const gp_Vec byU(corner, surface.Pole(nextU, v)), byV(corner, surface.Pole(u, nextV));
    const gp_Vec &along = side.isAlongU ? byU : byV, &off = side.isAlongU ? byV : byU;
    const auto [shorter, longer] = std::minmax({along.Magnitude(), off.Magnitude()});
    if (shorter <= 1e-3 * longer || !along.IsParallel(off, 1e-3))
      continue;
    const gp_Pnt foot = corner.Translated(along * (off * along / along.SquareMagnitude()));
    side.isAlongU ? flat->SetPole(u, nextV, foot) : flat->SetPole(nextU, v, foot);
  }
  return flat;
}

std::optional<TargetSide> FindSide(const Handle(Adaptor2d_Curve2d) & curve, const Handle(Adaptor3d_Surface) & surface) {
  if (curve->GetType() != GeomAbs_Line || surface->GetType() != GeomAbs_BSplineSurface)
    return std::nullopt;
  const Handle(Geom_BSplineSurface) spline = surface->BSpline();
  if (spline->IsUPeriodic() || spline->IsVPeriodic())
    return std::nullopt;
  const gp_Pnt2d start = curve->Value(curve->FirstParameter()), end = curve->Value(curve->LastParameter());
  for (const bool isAlongU : {false, true}) {
    const VEXSplineKnots across = isAlongU ? VEXKnotsAlong(*spline) : VEXKnotsAcross(*spline);
    const double low = across.at.front(), high = across.at.back(), near = 1e-12 * (high - low);
    for (const bool isHigh : {false, true}) {
      const auto isOnSide = [&](const gp_Pnt2d& at) {
        return std::abs((isAlongU ? at.Y() : at.X()) - (isHigh ? high : low)) <= near;
      };
      if (const VEXSide side{isAlongU, isHigh}; isOnSide(start) && isOnSide(end))
        return TargetSide{isAlongU, {*FlattenCorners(*spline, side), side, 3}};
    }
  }
  return std::nullopt;
}

class OnSurface : public VEXBorderTarget {
public:
  OnSurface(const Handle(Adaptor2d_Curve2d) & curve, const Handle(Adaptor3d_Surface) & surface,
            const VEXBorderStretch& stretch, const VEXBorderSetting& setting)
      : _curve(curve), _surface(surface), _stretch(stretch), _leave(setting.leave) {
    VEXGuard([&] {
      _side = FindSide(_curve, _surface);
      _sense = FindSense(*setting.surface);
      _ownPart = FindOwnPart();
      FindTips();
    });
  }

  std::vector<VEXFitBreak> GetBreaks() const override {
    return BreaksAlong(new Adaptor3d_CurveOnSurface(_curve, _surface), BreaksOn(_curve, _surface), _stretch);
  }
  int GetDegree(const Geom_BSplineSurface& border, int arcs) const override {
    return DegreeToFollow(DegreeOn(_curve, _surface), border, arcs);
  }

  VEXBorderValues GetAcross(double at, const VEXBorderJet& own) const override {
    const int order = static_cast<int>(own.across.size()) - 1;
    gp_Vec2d along2d;
    const Surroundings around = Look(at, order, along2d);
    VEXBorderValues across = {around.GetPoint()};
    if (order == 0)
      return across;
    const gp_Vec along = around.Along(along2d.XY()) * (_stretch.targetHigh > _stretch.targetLow ? 1 : -1);
    const double ratio = _stretch.GetRatio(at), stretch = _leave.stretch(ratio);
    const gp_Vec now = own.across[1] * (_leave.inverted ? -1 : 1);
    gp_Vec cross = GetDirection(around, along2d, now) * (now.Magnitude() * stretch);
    if (const double turn = _leave.turn(ratio); turn != 0)
      cross.Rotate(gp_Ax1(gp_Pnt(around.GetPoint().XYZ()), around.GetNormal()), turn);
    // Every value across is one that a path on the target surface gives too, the nearest to what it was.
    const gp_XY first = around.Solve(cross);
    across.push_back(around.Along(first));
    if (order == 1)
      return across;
    const FrameChange carry(own.across[1], own.along, cross, along);
    // Bends fade out so smoothly that a border which follows them exactly needs few control points.
    const double way = GetWayFromTip(ratio), part = std::pow(way, 3) * (10 - 15 * way + 6 * way * way);
    const gp_Vec normal = around.GetNormal(), counting = normal * part;
    const auto bend = [&](const gp_Vec& carried, const gp_Vec& its) {
      return carried + counting * ((its - carried) * normal);
    };
    const gp_Vec second = carry(own.across[2]) * (stretch * stretch), bent = around.Second(first);
    across.push_back(bend(second, bent));
    if (order > 2)
      across.push_back(
          bend(carry(own.across[3]) * (stretch * stretch * stretch), around.Third(first, around.Solve(second - bent))));
    return across;
  }

  gp_Vec GetSide(double at) const override {
    gp_Vec2d along2d;
    const Surroundings around = Look(at, 1, along2d);
    return GetSide(around, along2d);
  }

  VEXBorderDemands GetDemands(double at, const VEXBorderJet& own, int order) const override {
    gp_Vec2d along2d;
    const Surroundings around = Look(at, order, along2d);
    VEXBorderDemands demands = DemandPoint(around.GetPoint());
    const gp_Vec normal = around.GetNormal();
    if (order > 0)
      demands.push_back({1, normal, 0});
    if (order < 2)
      return demands;
    constexpr double little = 0.07; // counts its length: the surface rather bends than slides along the target
    const gp_Vec ahead = Unit(own.across[1] - normal * (own.across[1] * normal)) * little;
    demands.push_back({1, ahead, own.across[1].Magnitude() * little});
    // Here they fade out so gradually that no drag makes a surface jump.
    const gp_Vec counting = normal * std::pow(GetWayFromTip(_stretch.GetRatio(at)), 8);
    if (counting.SquareMagnitude() == 0)
      return demands;
    const gp_XY first = around.Solve(own.across[1]);
    const gp_Vec bent = around.Second(first);
    demands.push_back({2, counting, -(bent * counting), {around.GetBendChange(first, counting) * -1}});
    if (order > 2)
      demands.push_back(DemandThird(around, own.across, counting));
    return demands;
  }

  VEXShortList<double, 4> GetErrors(double at, const VEXBorderJet& own, double range) const override {
    const int order = static_cast<int>(own.across.size()) - 1;
    gp_Vec2d along2d;
    const Surroundings around = Look(at, order, along2d);
    VEXShortList<double, 4> errors = {(own.across[0] - around.GetPoint()).Magnitude()};
    if (order == 0)
      return errors;
    const gp_Vec normal = around.GetNormal(), &cross = own.across[1];
    const double width = cross.Magnitude() * range;
    // Towards a pole the surface is too narrow for a turn or a bend to be seen.
    const auto seen = [](double error, double height) { return height > 1e-4 ? error : 0; };
    const double turn = std::asin(std::min(1.0, Unit(cross.Crossed(own.along)).Crossed(normal).Magnitude()));
    const double angle = seen(turn, turn * width);
    errors.push_back(cross * GetSide(around, along2d) < 0 ? seen(M_PI - angle, width) : angle);
    if (order == 1)
      return errors;
    if (width < 1e-4 || GetDistanceFromTip(_stretch.GetRatio(at)) < VEXBorderEnds::beside) {
      for (int unseen = 2; unseen <= order; ++unseen)
        errors.push_back(0);
      return errors;
    }
    // What no path on the target surface gives is a jump of the curvature.
    const double square = cross.SquareMagnitude();
    const gp_XY first = around.Solve(cross);
    const gp_Vec bent = around.Second(first), bend = own.across[2] - bent;
    constexpr double unseen = 0.01; // of the target's own
    const double curvature = std::max(0.0, std::abs(bend * normal) - unseen * std::abs(bent * normal)) / square;
    constexpr double usual = 30; // mm: a narrower surface turns less with the same jump
    errors.push_back(seen(curvature * std::min(1.0, width / usual), curvature * width * width));
    if (order == 2)
      return errors;
    const gp_Vec further = own.across[3] - around.Third(first, around.Solve(bend));
    const double change = std::abs(further * normal) / (square * std::sqrt(square)),
                 narrow = std::min(1.0, width / usual);
    errors.push_back(seen(change * narrow * narrow, change * width * width * width));
    return errors;
  }

private:
  static VEXBorderDemand DemandThird(const Surroundings& around, const VEXBorderValues& own, const gp_Vec& normal) {
    const auto find = [&](const gp_Vec& ahead) {
      const gp_XY first = around.Solve(ahead);
      return around.Third(first, around.Solve(own[2] - around.Second(first))) * normal;
    };
    gp_Vec change; // with the first derivative
    const double step = 1e-3 * own[1].Magnitude();
    if (step <= 1e-9) // at a pole
      return {3, normal, 0};
    for (const gp_Vec& aside : {gp_Vec(step, 0, 0), gp_Vec(0, step, 0), gp_Vec(0, 0, step)})
      change += aside * ((find(own[1] + aside) - find(own[1] - aside)) / (2 * step * step));
    const gp_Vec changeWithSecond = around.GetBendChange(around.Solve(own[1]), normal) * 1.5;
    return {
        3, normal, find(own[1]) - change * own[1] - changeWithSecond * own[2], {change * -1, changeWithSecond * -1}};
  }

  /// A pole of the target has no tangent plane: that of a place very close by counts.
  Surroundings Look(double at, int order, gp_Vec2d& along2d) const {
    gp_Pnt2d uv;
    const auto look = [&](double place) {
      _curve->D1(_stretch.GetTarget(place), uv, along2d);
      return Read(uv, order);
    };
    Surroundings around = look(at);
    if (order == 0 || !around.IsPole())
      return around;
    const double inwards = (_stretch.GetRatio(at) > 0.5 ? -1 : 1) * (_stretch.high - _stretch.low);
    const gp_Vec pole = around.GetPoint();
    around = look(at + 1e-5 * inwards);
    around.PutAt(pole);
    return around;
  }

  Surroundings Read(const gp_Pnt2d& uv, int order) const {
    return _side ? Surroundings(_side->reader, _side->isAlongU ? uv.X() : uv.Y(), order)
                 : Surroundings(*_surface, uv, order);
  }

  /// Of the lines that cross the border on the target surface, of length 1.
  gp_Vec GetLine(const Surroundings& around, const gp_Vec2d& along2d) const {
    return Unit(around.Along({-along2d.Y(), along2d.X()})) * _sense;
  }

  gp_Vec GetSide(const Surroundings& around, const gp_Vec2d& along2d) const {
    return Unit(around.GetNormal().Crossed(around.Along(along2d.XY()))) * _sense;
  }

  /// To which side of the border the surface goes on: as it does now, or away from the target.
  double FindSense(const Geom_BSplineSurface& surface) const {
    const double middle = (_stretch.low + _stretch.high) / 2;
    gp_Pnt2d uv;
    gp_Vec2d along2d;
    _curve->D1(_stretch.GetTarget(middle), uv, along2d);
    const Surroundings around(*_surface, uv, 1);
    const gp_Vec own = Unit(VEXReadBorder(surface, middle, 1).across[1]);
    const gp_XY centre((_surface->FirstUParameter() + _surface->LastUParameter()) / 2,
                       (_surface->FirstVParameter() + _surface->LastVParameter()) / 2);
    const gp_Vec side = GetSide(around, along2d);
    const double now = side * own, ahead = std::abs(now) > 0.1 ? now : side * around.Along(uv.XY() - centre);
    return (ahead < 0) != _leave.inverted ? -1 : 1;
  }

  /// How far beyond each end of the border the target would end in a point if it went on, which a ring doesn't. The
  /// border may turn on it: so its widths there and in the middle are told by the same way through its parameters.
  void FindTips() {
    gp_Vec2d way;
    const auto read = [&](double ratio) {
      gp_Pnt2d uv;
      _curve->D1(_stretch.GetTarget(_stretch.low + ratio * (_stretch.high - _stretch.low)), uv, way);
      return Read(uv, 1);
    };
    const auto getWidth = [&way](const Surroundings& around) {
      return Unit(around.Along(way.XY())).Crossed(around.Along({-way.Y(), way.X()})).Magnitude();
    };
    const Surroundings middle = read(0.5);
    if ((read(0).GetPoint() - read(1).GetPoint()).Magnitude() <= 1e-6)
      return;
    for (const int end : {0, 1}) {
      const Surroundings there = read(end);
      if (const double usual = getWidth(middle); usual > 0)
        _tips[end] = getWidth(there) / usual / 2;
    }
  }

  /// In parts of the border. A tip that is cut off is no other case.
  double GetDistanceFromTip(double ratio) const { return std::min(ratio + _tips[0], 1 - ratio + _tips[1]); }

  /// From 0 at a tip to 1 where the target's bends count as elsewhere. The slightest cone bends endlessly towards its
  /// tip, and beside that nobody sees more than position and tangency.
  double GetWayFromTip(double ratio) const {
    return std::min(GetDistanceFromTip(ratio) / VEXBorderLine::yielding, 1.0);
  }

  /// How much the way counts on which the surface goes now: where the lines lean, it would swing aside with them.
  double FindOwnPart() const {
    if (_leave.keepsDirection || _leave.planes)
      return 1;
    double lean = 0; // from the right angle to the border
    for (const double ratio : {0.0, 0.25, 0.5, 0.75, 1.0}) {
      gp_Vec2d along2d;
      const Surroundings around = Look(_stretch.low + ratio * (_stretch.high - _stretch.low), 1, along2d);
      lean = std::max(lean, std::abs(GetLine(around, along2d) * Unit(around.Along(along2d.XY()))));
    }
    constexpr double little = 0.05; // 3 degrees; from there on gradually, so that no drag makes it jump
    return std::clamp(lean / little - 1, 0.0, 1.0);
  }

  gp_Vec GetDirection(const Surroundings& around, const gp_Vec2d& along2d, const gp_Vec& own) const {
    const gp_Vec line = GetLine(around, along2d);
    if (_ownPart == 0)
      return line;
    const gp_Vec side = GetSide(around, along2d), normal = around.GetNormal(), now = Unit(own);
    gp_Vec kept = now - normal * (now * normal);
    if (_leave.planes)
      kept = normal.Crossed(gp_Vec(*_leave.planes).Crossed(now));
    if (kept * now < 0)
      kept.Reverse();
    constexpr double tooSteep = 0.02; // to tell where it goes on
    if (kept.Magnitude() <= tooSteep)
      return side;
    kept.Normalize();
    if (_leave.planes)
      return kept;
    const double back = std::clamp(0.5 - 5 * (kept * side), 0.0, 1.0); // where the surface is folded over
    const gp_Vec ahead = kept + (side - kept) * back;
    return Unit(ahead + (line - ahead) * (1 - _ownPart));
  }

  Handle(Adaptor2d_Curve2d) _curve;
  Handle(Adaptor3d_Surface) _surface;
  std::optional<TargetSide> _side;
  VEXBorderStretch _stretch;
  VEXBorderLeave _leave;
  double _sense = 1, _ownPart = 0, _tips[2] = {1, 1};
};

class InSpace : public VEXBorderTarget {
public:
  InSpace(const Handle(Adaptor3d_Curve) & curve, const VEXBorderStretch& stretch) : _curve(curve), _stretch(stretch) {}
  std::vector<VEXFitBreak> GetBreaks() const override {
    return BreaksAlong(_curve, VEXFitSourceOf(_curve).breaks, _stretch);
  }
  int GetDegree(const Geom_BSplineSurface& border, int arcs) const override {
    const GeomAbs_CurveType type = _curve->GetType();
    const bool isSpline = type == GeomAbs_BSplineCurve || type == GeomAbs_BezierCurve;
    return DegreeToFollow(isSpline && !_curve->IsRational() ? _curve->Degree() : 0, border, arcs);
  }
  int GetHighestOrder() const override { return 0; }
  VEXBorderValues GetAcross(double at, const VEXBorderJet&) const override {
    return {gp_Vec(_curve->Value(_stretch.GetTarget(at)).XYZ())};
  }
  VEXBorderDemands GetDemands(double at, const VEXBorderJet& own, int) const override {
    return DemandPoint(GetAcross(at, own).front());
  }
  VEXShortList<double, 4> GetErrors(double at, const VEXBorderJet& own, double) const override {
    return {(own.across[0] - GetAcross(at, own).front()).Magnitude()};
  }

private:
  Handle(Adaptor3d_Curve) _curve;
  VEXBorderStretch _stretch;
};

class Mirror : public VEXBorderTarget {
public:
  Mirror(const gp_Pln& plane, const VEXBorderSetting& setting)
      : _plane(plane),
        _normal(plane.Axis().Direction()), _stretch{setting.surface->VKnot(1),
                                                    setting.surface->VKnot(setting.surface->NbVKnots()), 0, 1},
        _leave(setting.leave) {
    double height = 0, farthest = 0; // of most of the surface; if all of it were on one side
    for (int i = 1; i <= setting.surface->NbUPoles(); ++i)
      for (int j = 1; j <= setting.surface->NbVPoles(); ++j) {
        const double own = gp_Vec(plane.Location(), setting.surface->Pole(i, j)) * _normal;
        height += own;
        farthest += std::abs(own);
      }
    if ((height < 0) != _leave.inverted)
      _normal.Reverse();
    if (std::abs(height) > farthest / 2)
      _side = _normal;
  }
  std::vector<VEXFitBreak> GetBreaks() const override { return {{_stretch.low, 3}, {_stretch.high, 3}}; }
  int GetDegree(const Geom_BSplineSurface& border, int arcs) const override { return DegreeToFollow(1, border, arcs); }

  VEXBorderValues GetAcross(double at, const VEXBorderJet& own) const override {
    const auto inPlane = [&](const gp_Vec& v) { return v - _normal * (v * _normal); };
    const gp_Vec fromPlane = own.across[0] - gp_Vec(_plane.Location().XYZ());
    VEXBorderValues across = {own.across[0] - _normal * (fromPlane * _normal)};
    const double stretch = _leave.stretch(_stretch.GetRatio(at));
    double power = 1;
    for (std::size_t k = 1; k < own.across.size(); ++k) {
      power *= stretch;
      if (k == 1) {
        across.push_back(_normal * (own.across[1].Magnitude() * stretch));
        continue;
      }
      const gp_Vec carried =
          FrameChange(own.across[1], own.along, across[1], inPlane(own.along))(own.across[k]) * power;
      if (k == 2) {
        across.push_back(carried);
        continue;
      }
      // By the distance from the plane, the image has the same even derivatives and the opposite odd ones.
      const double change = 3 * (across[2] * _normal) / std::max(across[1].Magnitude(), gp::Resolution());
      across.push_back(carried - inPlane(carried - across[2] * change));
    }
    return across;
  }

  gp_Vec GetSide(double) const override { return _side; }

  /// The image has the same curvature.
  VEXBorderDemands GetDemands(double, const VEXBorderJet& own, int order) const override {
    VEXBorderDemands demands = {{0, _normal, gp_Vec(_plane.Location().XYZ()) * _normal}};
    if (order == 0)
      return demands;
    // Along the border it counts little how upright lines stand: with some weights they can't, but in one point.
    constexpr double little = 0.1;
    const gp_Vec along = Unit(own.along - _normal * (own.along * _normal)); // none where the border is a point
    for (const gp_Vec inPlane : {_plane.XAxis().Direction(), _plane.YAxis().Direction()})
      demands.push_back({1, inPlane - along * ((1 - little) * (inPlane * along)), 0});
    const double speed = own.across[1] * _normal;
    if (order < 3 || std::abs(speed) <= gp::Resolution())
      return demands;
    // By the distance from the plane, the image has the opposite third derivative. How that is told by the parameter
    // changes with the lower ones.
    const double bend = 3 * (own.across[2] * _normal) / speed;
    for (const gp_Vec inPlane : {_plane.XAxis().Direction(), _plane.YAxis().Direction()}) {
      const double aside = own.across[2] * inPlane / speed;
      demands.push_back({3, inPlane, 0, {_normal * (bend * aside), inPlane * -bend - _normal * (3 * aside)}});
    }
    return demands;
  }

  VEXShortList<double, 4> GetErrors(double, const VEXBorderJet& own, double) const override {
    VEXShortList<double, 4> errors = {_plane.Distance(gp_Pnt(own.across[0].XYZ()))};
    if (own.across.size() > 1) { // the image has the same curvature
      const double turn = std::asin(std::min(1.0, std::abs(Unit(own.across[1].Crossed(own.along)) * _normal)));
      errors.push_back(own.across[1] * _side < 0 ? M_PI - turn : turn);
    }
    return errors;
  }

private:
  gp_Pln _plane;
  gp_Vec _normal; // towards the surface
  gp_Vec _side;   // the same; null where it lies on both
  VEXBorderStretch _stretch;
  VEXBorderLeave _leave;
};

} // namespace

std::unique_ptr<VEXBorderTarget> VEXTargetOnSurface(const Handle(Adaptor2d_Curve2d) & curve,
                                                    const Handle(Adaptor3d_Surface) & surface,
                                                    const VEXBorderStretch& stretch, const VEXBorderSetting& setting) {
  return std::make_unique<OnSurface>(curve, surface, stretch, setting);
}

std::unique_ptr<VEXBorderTarget> VEXTargetInSpace(const Handle(Adaptor3d_Curve) & curve,
                                                  const VEXBorderStretch& stretch) {
  return std::make_unique<InSpace>(curve, stretch);
}

std::unique_ptr<VEXBorderTarget> VEXTargetMirror(const gp_Pln& plane, const VEXBorderSetting& setting) {
  return std::make_unique<Mirror>(plane, setting);
}
