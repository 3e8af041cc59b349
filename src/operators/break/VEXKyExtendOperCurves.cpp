/*
 * Changes one end of a wire by giving its last edge a longer or shorter spline, or draws a
 * straight wire along the tangent there. FindEnd picks the edge, CopyCurveOf turns its curve into
 * a new spline, ChangeCurve moves the end of that, and CreateWire makes an edge of the part that
 * counts. In a wire of several edges Replace then puts it in the place of the old edge. The work
 * is done on copies, so the input body keeps its cells.
 */
#include <algorithm>
#include <cmath>

#include "VEXCloneManager.h"
#include "VEXCrvParametricExtend.h"
#include "VEXFrFNurbsMultiForm.h"
#include "VEXHybAssemble.h"
#include "VEXKyExtendOper.h"
#include "VEXKyTopologicalContext.h"
#include "VEXKyTopologyServices.h"
#include "VEXMassProperties1D.h"
#include "VEXTopCreation.h"

/// An end of a wire, and the other end of its last edge.
struct VEXKyExtendOper::WireEnd {
  VEXEdge* edge;
  VEXCrvParam at, other;

  // This compares parameters on the curve, so it doesn't depend on the direction of the wire.
  bool IsHigh() const { return at > other; }
};

namespace {

/// Whether a parameter was made on a curve of this edge.
bool IsMadeOn(VEXEdge* edge, const VEXCrvParam& param) {
  // The number alone can't tell, as two edges may well share a range. So a parameter with the same
  // number is made on the curve and the marks are compared.
  const auto knows = [&](const VEXCurve* curve) {
    return curve->CreateParam(param.GetParam()).GetMark() == param.GetMark();
  };
  const VEXCurve* first = GetFirstCurve(edge);
  return param.IsAttached() && first && (knows(first) || knows(edge->GetCurve()));
}

/// The curve under an edge as a new spline with the same parameters, or the part that the edge covers when that is no
/// spline in space.
VEXNurbsCurve* CopyCurveOf(VEXEdge* edge, VEXGeoFactory* factory, bool& isWhole) {
  const auto* own = dynamic_cast<VEXNurbsCurve*>(GetFirstCurve(edge));
  // Tells the caller whether the copy spans the full curve, and so may reach beyond the edge, or
  // only the edge itself.
  isWhole = own != nullptr;
  VEXCurve* copy = nullptr;
  if (own) {
    VEXCrvLimits limits;
    own->GetLimits(limits);
    copy = VEXFrFNurbsMultiForm(nullptr, const_cast<VEXNurbsCurve*>(own), &limits).ConvertToNurbsCurve(factory);
  } else {
    copy = ConvertCurveIntoNurbsCurve(edge, factory, factory->GetResolution(), 1, 0, 14);
  }
  return dynamic_cast<VEXNurbsCurve*>(copy);
}

double LengthOf(VEXCurve* curve) { return VEXMassProperties1D(curve, nullptr).GetLength(); }

VEXBody* CreateWire(VEXGeoFactory* factory, VEXCurve* curve, VEXCrvLimits limits, short along) {
  const VEXKyTopologicalContext context;
  const std::unique_ptr<VEXTopWire> wire(VEXCreateTopWire(factory, context, 1, &curve, &limits, &along));
  wire->Run();
  return wire->GetResult();
}

/// A wire of several edges with another body in place of one of them.
VEXBody* Replace(VEXGeoFactory* factory, VEXBody* wire, VEXEdge* edge, VEXBody* by) {
  const VEXKyTopologicalContext context;
  VEXCloneManager copies(factory, 100);
  copies.Add(wire);
  copies.Run();
  const VEXTemporary<VEXBody> others(static_cast<VEXBody*>(copies.ReadImage(wire)), 1);
  // The edge belongs to the original wire, so its image has to be looked up in the copy.
  others->GetDomain(1)->RemoveCell(static_cast<VEXCell*>(copies.ReadImage(edge)));
  VEXListPtrVEXBody parts;
  parts.Append(others);
  parts.Append(by);
  const std::unique_ptr<VEXHybAssemble> whole(VEXCreateTopAssemble(factory, context, parts));
  whole->SetTolerance(0.1);
  whole->SetSuppressMode(1);
  whole->SetSimplifyMode(1);
  whole->Run();
  return whole->GetResult();
}

} // namespace

VEXBody* VEXKyExtendOper::ExtendWire() {
  const VEXDomain* wire = _body->GetDomain(1);
  if (!_curveParam || wire->GetDimension() != 1)
    return nullptr;
  const WireEnd end = FindEnd();
  if (_type == 0)
    return CreateTangent(end);
  if (_type != 1 && _type != 5)
    return nullptr;
  // Both ends can move only when the edge is alone; in a longer wire the other end has to go on
  // meeting its neighbour.
  const bool isAlone = wire->GetNumberOfCells() == 1, atBoth = _type == 5 && _bothSides && isAlone;
  bool isWhole = false;
  VEXTemporary<VEXNurbsCurve> curve(CopyCurveOf(end.edge, _factory, isWhole));
  if (!curve)
    return nullptr;
  // The length is taken now because ChangeCurve takes the curve over and may lengthen it in place.
  const double before = _report ? LengthOf(curve) : 0;
  const VEXTemporary<VEXNurbsCurve> changed(ChangeCurve(std::move(curve), end.IsHigh(), atBoth));
  if (!changed)
    return nullptr;
  if (_report)
    _length = Measure(changed, before);
  VEXCrvLimits limits;
  changed->GetLimits(limits);
  // For a spline from 0 to 10 with an edge from 2 to 8, an extension at the high end up to 12
  // gives an edge from 2 to 12. A copy of the edge's part alone already ends in the right place.
  if (isWhole && !atBoth) // the other end stays where it is
    limits = end.IsHigh() ? VEXCrvLimits(end.other, limits.GetHigh()) : VEXCrvLimits(limits.GetLow(), end.other);
  // Shortening can pass the other end: an edge from 6 to 10 on a spline from 0 to 10 loses 50
  // percent of the spline, which then ends at 5, and 6 to 5 leaves nothing.
  if (!(limits.GetLow() < limits.GetHigh()))
    return nullptr;
  // Two reversals cancel out (-1 times -1 is 1), so the new edge runs along the wire as the old
  // one did.
  const auto along = static_cast<short>(end.edge->GetSense() * wire->GetCellOrientation(end.edge));
  VEXTemporary<VEXBody> result(CreateWire(_factory, changed, limits, along), 1);
  return isAlone ? result.Keep() : Replace(_factory, _body, end.edge, result);
}

/// The end that the parameter points at: on the curve that it was made on, else where the number is nearer.
VEXKyExtendOper::WireEnd VEXKyExtendOper::FindEnd() const {
  const VEXDomain* wire = _body->GetDomain(1);
  const auto endOf = [wire](int cell, bool atEnd) {
    auto* edge = static_cast<VEXEdge*>(wire->GetCell(cell));
    VEXCrvParam start, end;
    edge->GetParams(start, end);
    // An edge that runs against the wire begins where the wire ends, so the wire's end is then the
    // start of the edge.
    return atEnd == (wire->GetCellOrientation(cell) > 0) ? WireEnd{edge, end, start} : WireEnd{edge, start, end};
  };
  const WireEnd first = endOf(1, false), last = endOf(wire->GetNumberOfCells(), true);
  // With a single edge, first and last are its two ends, and for a one-sided type 5 the side
  // decides instead of the parameter: 2 means the high end.
  if (first.edge == last.edge && _type == 5 && !_bothSides)
    return last.IsHigh() == (_side == 2) ? last : first;
  if (const bool onFirst = IsMadeOn(first.edge, *_curveParam); onFirst != IsMadeOn(last.edge, *_curveParam))
    return onFirst ? first : last;
  const auto distance = [this](const WireEnd& end) { return std::abs(_curveParam->GetParam() - end.at.GetParam()); };
  // Reached when the marks don't decide. With ends at 0 and 10, a parameter of 5 is as near to
  // both and the last end wins.
  return distance(last) <= distance(first) ? last : first;
}

VEXBody* VEXKyExtendOper::CreateTangent(const WireEnd& end) {
  const VEXCurve* curve = end.edge->GetCurve();
  // The derivative points to higher parameters, so it is turned round at the low end to lead out
  // of the wire. A negative value then leads back inwards.
  const VEXMathDirection away = curve->EvalFirstDeriv(end.at) * (end.IsHigh() ? 1.0 : -1.0);
  VEXMathSetOfPoints ends(2);
  ends.SetPoint(0, curve->EvalPoint(end.at));
  ends.SetPoint(1, curve->EvalPoint(end.at) + away * _value);
  const VEXTemporary<VEXCurve> segment(_factory->CreateNurbsCurve(VEXKnotVector(1), 0, ends, nullptr));
  _length = std::abs(_value);
  VEXEdge* edge = nullptr;
  return CreateEdgeFromCurve(_factory, segment, edge);
}

/// Null when the curve can't run on so far, or nothing is left of it.
VEXNurbsCurve* VEXKyExtendOper::ChangeCurve(VEXTemporary<VEXNurbsCurve> curve, bool atHigh, bool atBoth) const {
  VEXCrvLimits limits;
  curve->GetLimits(limits);
  const VEXCrvParam end = atHigh ? limits.GetHigh() : limits.GetLow();
  if (_type == 5) {
    const std::unique_ptr<VEXFrFExtrapolNurbsCrv> longer(
        VEXCreateFrFExtrapolNurbsCrv(_factory, nullptr, curve, end, atHigh ? 2 : 1, _extrapolation));
    longer->Init();
    if (atBoth)
      longer->SetBothSides();
    longer->SetLength(_extrapolation);
    longer->Run();
    return longer->GetCurve();
  }
  if (_value >= 0) {
    const std::unique_ptr<VEXCrvParametricExtend> longer(VEXPGMCreateCrvParametricExtend(curve, end, _value, 1));
    // The spline is lengthened in place and handed on; after a failure the temporary disposes of
    // it.
    return longer->Run() == 0 ? curve.Keep() : nullptr;
  }
  if (_value <= -100)
    return nullptr;
  double low, high;
  limits.GetExtremities(low, high);
  // On a range from 0 to 10 a value of -20 gives -2: the high end moves to 8, or the low end to 2.
  const double away = (high - low) * _value / 100;
  limits.SetExtremities(atHigh ? low : low - away, atHigh ? high + away : high, end);
  return static_cast<VEXNurbsCurve*>(VEXFrFNurbsMultiForm(nullptr, curve, &limits).ConvertToNurbsCurve(_factory));
}

double VEXKyExtendOper::Measure(VEXNurbsCurve* changed, double before) const {
  // Type 5 tells the length as it was asked. For type 1 both lengths are those of the whole
  // spline, so a cut from 10 to 8 tells -2.
  if (_report != 2)
    return _type == 5 ? _extrapolation : LengthOf(changed) - before;
  VEXCrvLimits limits;
  changed->GetLimits(limits);
  double low, high;
  limits.GetExtremities(low, high);
  const double at = _curveParam->GetParam();
  // With origins 0 and 10 and a curve that now runs from 0 to 12, a parameter of 10 measures from
  // 10 to 12. A parameter between the origins measures the whole curve.
  if (at >= _origin[1])
    low = std::max(low, _origin[1]);
  else if (at <= _origin[0])
    high = std::min(high, _origin[0]);
  // A curve shortened to 8 ends before the origin at 10, so nothing lies beyond and the answer is
  // 0.
  return low < high ? VEXMassProperties1D(changed, nullptr)
                          .GetLengthFromParams(changed->CreateParam(low), changed->CreateParam(high))
                    : 0;
}
