/*
 * Builds a single polynomial arc between two curves from the point, tangent and curvature at each
 * end. Run measures both places with Leave, scales the derivatives by the gap and the tension, and
 * turns them into control points counted inwards from each end. The setters only change the stored
 * ends, so they take effect at the next Run.
 */
#include "VEXBlendCurve.h"

#include "VEXKernel.h"
#include "VEXSplineFit.h"

namespace {

// With limits 0 and 10, a place at 2 gives -1 and one at 8 gives 1; the exact middle gives 1.
int FindWay(const VEXCurve* curve, double at) { // towards the nearer end
  VEXCrvLimits limits;
  curve->GetLimits(limits);
  return at - limits.GetLow().GetParam() < limits.GetHigh().GetParam() - at ? -1 : 1;
}

/// How a curve goes on from a place, by length.
struct Departure {
  VEXMathPoint from;
  VEXMathVector along, bend;
};

Departure Leave(const VEXCurve* curve, double at, int level) {
  VEXCrvEvalResult here;
  curve->Eval({at, 0, 0}, EvalUpToSecondDerivative, here);
  if (level == 0)
    return {here.point, {0, 0, 0}, {0, 0, 0}};
  const double speed = here.first.Norm();
  VEXCrvLimits limits;
  curve->GetLimits(limits);
  const double low = limits.GetLow().GetParam(), high = limits.GetHigh().GetParam();
  // Speed times range is a length, so the test does not depend on how the curve is parametrised.
  if (speed * (high - low) < 1e-9)
    throw VEXError("The curve has no direction where it is to be left");
  const VEXMathVector along = here.first / speed;
  // The curvature vector: the part of the second derivative across the tangent, divided by the
  // squared speed. It stays the same when the curve is run the other way, so only the tangent gets
  // a sign.
  const VEXMathVector bend = (here.second - along * (here.second * along)) / (speed * speed);
  return {here.point, along * FindWay(curve, at), bend};
}

/// How long its tangent is. The bend grows with the square of that: from a small arc a long one would lead far away.
double GetReach(double gap, const Departure& leave) {
  // With a gap of 10 and a curvature of 10 the product is 100, so the length falls to 10 * sqrt(20
  // / 100), about 4.5. The second derivative is then 10 * 20 = 200, which is 20 gaps.
  const double bend = leave.bend.Norm() * gap, most = 20; // moves a control point by the gap
  return bend > most ? gap * std::sqrt(most / bend) : gap;
}

std::vector<double> ValuesOf(const VEXMathVector& vector) { return {vector.x, vector.y, vector.z}; }

} // namespace

VEXBlendCurve::VEXBlendCurve(VEXGeoFactory* factory, VEXCurve* first, const VEXCrvParam& atFirst, VEXCurve* second,
                             const VEXCrvParam& atSecond)
    : _factory(factory), _ends{{first, atFirst.GetParam()}, {second, atSecond.GetParam()}} {}

VEXBlendCurve::End& VEXBlendCurve::At(int end) {
  if (end != 1 && end != 2)
    throw VEXError("A blend has the ends 1 and 2");
  return _ends[end - 1];
}

void VEXBlendCurve::SetOrientations(int first, int second, int) {
  _ends[0].orientation = first < 0 ? -1 : 1;
  _ends[1].orientation = second < 0 ? -1 : 1;
}

// Leave already turns the tangent by FindWay, so multiplying by it here cancels that and leaves
// the plain way. It reads the present curve and place, so SetSupport has to come first.
void VEXBlendCurve::SetWay(int end, int way) { At(end).orientation = way * FindWay(At(end).curve, At(end).at); }

void VEXBlendCurve::SetSupport(int end, VEXCurve* curve, const VEXCrvParam& at) {
  At(end).curve = curve;
  At(end).at = at.GetParam();
}

int VEXBlendCurve::Run() {
  const int levels[] = {std::clamp(_ends[0].level, 0, 2), std::clamp(_ends[1].level, 0, 2)};
  const Departure leave[] = {Leave(_ends[0].curve, _ends[0].at, levels[0]),
                             Leave(_ends[1].curve, _ends[1].at, levels[1])};
  const double gap = leave[0].from.DistanceTo(leave[1].from);
  // Just enough control points for both ends: levels 2 and 1 give degree 4 and five points, three
  // from the first end and two from the second. Two levels of 0 give a straight line.
  const int degree = levels[0] + levels[1] + 1;
  const VEXSplineKnots knots{degree, {0, 1}, {degree + 1, degree + 1}};
  std::vector<VEXMathPoint> poles(static_cast<std::size_t>(degree + 1));
  for (const int end : {0, 1}) {
    // The arc leaves the first end but arrives at the second, hence the opposite sign there. The
    // tangent grows with the length and the bend with its square, which keeps the curvature
    // whatever the tension is.
    const double length = GetReach(gap, leave[end]) * _ends[end].tension,
                 way = (end == 0 ? 1 : -1) * _ends[end].orientation * _ends[end].sense * length;
    std::vector<std::vector<double>> derivatives = {ValuesOf(leave[end].from - VEXMathPoint()),
                                                    ValuesOf(leave[end].along * way),
                                                    ValuesOf(leave[end].bend * (length * length))};
    // Drops what the level does not ask for; a point that is left over would overwrite one of the
    // other end.
    derivatives.resize(static_cast<std::size_t>(levels[end] + 1));
    auto at = end == 0 ? 0 : degree;
    // The points come from the end inwards, so they are stored upwards from 0 or downwards from
    // the last index.
    for (const std::vector<double>& pole : VEXEndPoles(knots, end == 1, derivatives)) {
      poles[static_cast<std::size_t>(at)] = {pole[0], pole[1], pole[2]};
      at += end == 0 ? 1 : -1;
    }
  }
  const VEXKnotVector arc(degree);
  const VEXMathSetOfPoints set(degree + 1, poles.data());
  if (_result)
    _result->Set(arc, 0, set, nullptr);
  else
    _result = _factory->CreateNurbsCurve(arc, 0, set, nullptr);
  return 0;
}

VEXBlendCurve* VEXPGMCreateBlendCurve(VEXGeoFactory* factory, VEXCurve* first, const VEXCrvParam& atFirst,
                                      VEXCurve* second, const VEXCrvParam& atSecond, VEXSkillValue skill) {
  return VEXReady(std::make_unique<VEXBlendCurve>(factory, first, atFirst, second, atSecond), skill);
}
