/*
 * Builds the surface over the closed contour and answers questions about it. Compute turns sides,
 * wires and wanted continuities into a topological fill, runs it and notes what was reached. The
 * fill is kept afterwards, since the central point and the normal are asked of it or its result.
 * CancelFill drops it, while continuities and positions stay for the next surface.
 */
#include "VEXKyAdvFillOperator.h"
#include "VEXKyFillSpecOperator.h"
#include "VEXKyTopologicalContext.h"
#include "VEXMassProperties1D.h"
#include "VEXTopPointXYZ.h"

namespace {

VEXVertex* VertexOf(const VEXBody* point) {
  VEXListPtrVEXCell vertices;
  point->GetAllCells(vertices, 0);
  return static_cast<VEXVertex*>(vertices[1]);
}

} // namespace

VEXTemporary<VEXBody> VEXKyAdvFillOperator::MakeCentre() const {
  const VEXKyTopologicalContext context;
  const std::unique_ptr<VEXTopVertex> point(VEXCreateTopPointXYZ(_factory, context, _centre.x, _centre.y, _centre.z));
  point->SetFreezeMode(0);
  point->Run();
  return context.Temporary(point->GetResult());
}

int VEXKyAdvFillOperator::Compute(int option) {
  CancelFill();
  const std::size_t number = _contour.sides.size();
  if (!_wires || number == 0)
    return 0;
  std::vector<VEXBody*> wires, supports;
  _positions.clear();
  for (std::size_t i = 0; i < number; ++i) {
    const Side& side = _contour.sides[i];
    wires.push_back((*_wires)[i]);
    supports.push_back(side.support);
    const VEXMassProperties1D mass(side.curve, nullptr);
    // The middle is taken by length, as the middle parameter may lie well off it.
    _positions.push_back(side.curve->EvalPoint(mass.GetParamFromLength(side.low, side.GetLength() / 2)));
    // Continuities are appended just for sides not yet known, so codes set earlier survive another
    // Compute.
    if (i == _continuities.size()) { // a new edge goes on smoothly where it can
      const bool isSmooth = side.IsOnSurface() && !dynamic_cast<VEXPCircle*>(static_cast<VEXCurve*>(side.curve));
      _continuities.push_back({isSmooth ? 4 : 1});
    }
  }
  const VEXKyTopologicalContext context;
  // Shared, so that these wires outlive a change of the contour for as long as the fill stands on
  // them.
  _filledWires = _wires;
  _fill.reset(VEXCreateTopologicalFill(_factory, context, static_cast<int>(number), wires.data(), supports.data()));
  _fill->SetOption1(0);
  // The fill counts edges from 1. Codes other than 1 and 4 are not passed on.
  for (std::size_t i = 0; i < number; ++i)
    if (const int code = _continuities[i].wanted; code == 1 || code == 4)
      _fill->SetContinuity(static_cast<int>(i) + 1, code == 4);
  // Held to the end of the method, because the fill gets a vertex of this body and runs after
  // that.
  const VEXTemporary<VEXBody> centre = MakeCentre();
  if ((option == 1 || option == 2) && _isCentreKnown)
    _fill->SetPassingPoint(VertexOf(centre));
  _fill->SetOption2(0);
  _fill->Run();
  _result = _fill->GetResult();
  // An edge wanted as 4 but only met is reported as 1, while 4 stays wanted.
  for (std::size_t i = 0; i < number; ++i)
    _continuities[i].made = _fill->IsOnlyMet(static_cast<int>(i) + 1) ? 1 : _continuities[i].wanted;
  _isFilled = true;
  return 1;
}

int VEXKyAdvFillOperator::CancelFill() {
  _result = nullptr;
  // The fill goes before the wires it stands on.
  _fill.reset();
  _filledWires.reset();
  return 0;
}

void VEXKyAdvFillOperator::GetContinuity(int codes[], int n) const {
  std::transform(_continuities.begin(),
                 _continuities.begin() + std::clamp(n, 0, static_cast<int>(_continuities.size())), codes,
                 [](const Continuity& one) { return one.made; });
}

void VEXKyAdvFillOperator::SetContinuity(int code, int index) {
  // Setting a code also resets what GetContinuity reports, as made starts out equal to wanted.
  if (index >= 0 && index < static_cast<int>(_continuities.size()))
    _continuities[static_cast<std::size_t>(index)] = {code};
}

void VEXKyAdvFillOperator::GetContinuityPositions(VEXMathPoint points[]) const {
  for (std::size_t i = 0; i < _contour.sides.size(); ++i)
    points[i] = i < _positions.size() ? _positions[i] : VEXMathPoint();
}

int VEXKyAdvFillOperator::GetCentralPoint(VEXMathPoint& point) {
  int isOnSurface = 0;
  if (_fill) {
    if (!_isCentreKnown) { // from the middle of the contour
      VEXMathVector sum(0, 0, 0);
      // Middles at (0,0,0), (2,0,0), (2,2,0) and (0,2,0) give (1,1,0). If the contour has changed
      // since the fill, the centre stays unknown and is worked out again next time.
      for (const VEXMathPoint& position : _positions)
        sum = sum + (position - VEXMathPoint());
      _centre = VEXMathPoint() + sum / static_cast<double>(_positions.size());
      _isCentreKnown = _isFilled;
    }
    const VEXTemporary<VEXBody> centre = MakeCentre();
    VEXVertex* vertex = VertexOf(centre);
    _fill->GetPoint(vertex);
    isOnSurface = vertex->GetMathPoint().DistanceTo(_centre) <= _factory->GetResolution();
    if (!isOnSurface)
      _centre = vertex->GetMathPoint();
  }
  point = _centre;
  return isOnSurface;
}

void VEXKyAdvFillOperator::GetNormalDirection(VEXMathDirection& direction) {
  if (_fill)
    VEXKyFillSpecOperator(_factory, nullptr).GetNormalDirection(_normal, _result, _centre);
  direction = _normal;
}
