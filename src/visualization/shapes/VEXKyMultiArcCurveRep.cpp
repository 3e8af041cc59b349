/*
 * Draws a curve with ticks or markers where its arcs begin and end, and optionally the line, a
 * description and the caller's text. A change of curve, edge or mode runs CreateReps, which
 * destroys all children and builds them anew from _mode, within the limits that GetShown finds.
 * AddFreeText can also replace the text alone. _freeText and _markers point to children and are
 * reset when those are destroyed.
 */
#include "VEXKyMultiArcCurveRep.h"

#include "VEXKy3DAnnotationTextRep.h"
#include "VEXKy3DLineRep.h"
#include "VEXKy3DPolylineRep.h"
#include "VEXKy3DWireArcLimitsRep.h"
#include "VEXKyArcLimits.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyTopologyServices.h"
#include "VEXMathBox.h"
#include "VEXNurbs.h"
#include "VEXPalette.h"
#include "VEXXHContext.h"

namespace {
enum Mode { Information = 0x8, Markers = 0x10, WithoutLine = 0x20, FreeText = 0x80, FreeTextOnly = 0x100 };

/// Towards the centre of curvature, or as near to X as it goes where the curve is straight.
VEXMathDirection GetWayAcross(const VEXMathVector& along, const VEXMathVector& bend) {
  // The double product leaves the part of bend perpendicular to along, times the squared length of
  // along: (2, 0, 0) and (1, 3, 0) give (0, 12, 0).
  const VEXMathVector towardsCentre = (along ^ bend) ^ along, x = VEXMathI;
  if (towardsCentre.SquareNorm() > 0)
    return towardsCentre;
  // The product with X vanishes for a line along X, so Y is taken there.
  return along.IsParallel(x) ? VEXMathVector(VEXMathJ) : (along ^ x) ^ along;
}

} // namespace

VEXKyMultiArcCurveRep::VEXKyMultiArcCurveRep(const VEXCurve* curve, int mode) : _mode(mode) {
  SetInheritanceMode(Colour | Thickness);
  SetColor(VEXPalette::Red);
  Modify(curve);
}

void VEXKyMultiArcCurveRep::Modify(const VEXCurve* curve) {
  _curve = const_cast<VEXCurve*>(curve); // reps that draw curves take them so, and change nothing
  CreateReps();
}

void VEXKyMultiArcCurveRep::Modify(const VEXEdge* edge) { Modify(GetFirstCurve(const_cast<VEXEdge*>(edge)), edge); }

void VEXKyMultiArcCurveRep::Modify(const VEXCurve* curve, const VEXEdge* edge) {
  // Set before the curve, because Modify rebuilds at once and GetShown reads the edge.
  _edge = const_cast<VEXEdge*>(edge);
  Modify(curve);
}

void VEXKyMultiArcCurveRep::SetMode(int mode) {
  _mode = mode;
  CreateReps();
}

void VEXKyMultiArcCurveRep::SetCustomTextRep(int shift, int position, VEXUnicodeString* text) {
  // Kept even while the mode shows no text, so that a later SetMode can bring it out. Only the
  // pointer is stored, so the string has to live as long as it may be shown.
  _shift = shift, _position = position, _text = text;
  AddFreeText();
}

VEXCrvLimits VEXKyMultiArcCurveRep::GetShown() const {
  VEXCrvLimits limits;
  _curve->GetLimits(limits);
  VEXCurve* curve = _curve;
  VEXCrvParam start, end;
  // The limits of the edge count only when GetLimitsOfEdge succeeds; otherwise the whole curve is
  // shown.
  return _edge && GetLimitsOfEdge(_edge, curve, start, end) ? VEXCrvLimits(start, end) : limits;
}

void VEXKyMultiArcCurveRep::CreateReps() {
  // The loop ends only because Destroy takes the child out of this bag.
  while (GetNbChildren() > 0)
    GetChild(GetNbChildren() - 1)->Destroy();
  // Both pointed to children that are gone now; AddFreeText would otherwise destroy the text a
  // second time.
  _freeText = _markers = nullptr;
  if (!_curve)
    return;
  const VEXCrvLimits shown = GetShown();
  if (!(_mode & FreeTextOnly)) {
    if (_mode & Information)
      AddInformation(shown);
    if (_mode & Markers) {
      // IsColoured compares with _markers, which is therefore assigned before the colour is passed
      // on.
      AddUnpickable(_markers = new VEXKy3DWireArcLimitsRep(_curve, &shown));
      PassColourOn();
    } else
      AddTicks(shown);
    if (!(_mode & WithoutLine)) {
      auto* line = new VEXKy3DPolylineRep(_curve, shown, 100, 0);
      line->SetThickness(2);
      AddUnpickable(line);
    }
  }
  AddFreeText();
}

void VEXKyMultiArcCurveRep::AddUnpickable(VEXRep* rep) {
  rep->SetPickMode(1);
  AddChild(rep);
}

void VEXKyMultiArcCurveRep::AddInformation(const VEXCrvLimits& shown) {
  const VEXKnotVector* knots = _curve->GetKnotVector();
  if (!knots)
    return;
  VEXUnicodeString text = _words.Describe("N", "_N: ", *knots);
  if (knots->GetNumberOfArcs() > 0 && dynamic_cast<VEXPNurbs*>(_curve))
    text = text + _words.Get("P", " (p)");
  VEXCrvParam middle;
  // Half way through what is shown, which need not be the middle of the curve.
  middle.SetParam(0.5, shown);
  const VEXMathDirection* none = nullptr;
  auto* words = new VEXKy3DAnnotationTextRep(_curve->EvalPoint(middle), text, VEXBottomCenter, none, 0, 0, 0);
  words->SetColor(VEXPalette::Words);
  AddUnpickable(words);
}

void VEXKyMultiArcCurveRep::AddTicks(const VEXCrvLimits& shown) {
  const auto part = GetCurrentGeoFactory();
  const VEXTolerance& tolerance = part ? part->GetToleranceObject() : VEXGetDefaultTolerance();
  const double scale = 6 * tolerance.GetResolution() * tolerance.GetScaleFactor();
  const std::vector<double> ends = VEXKyGetArcEnds(*_curve, shown);
  for (std::size_t i = 0; i < ends.size(); ++i) {
    // With ends 0, 1 and 3, the ticks at 0 and 1 both measure the arc from 0 to 1, and the tick at
    // 3 the arc from 1 to 3.
    const std::size_t arc = i == 0 ? 1 : i; // which ends there; the first one begins
    AddTick(_curve->CreateParam(ends[i]), {_curve->CreateParam(ends[arc - 1]), _curve->CreateParam(ends[arc])}, scale);
  }
}

void VEXKyMultiArcCurveRep::AddTick(const VEXCrvParam& at, const VEXCrvLimits& arc, double scale) {
  VEXCrvEvalResult place;
  double length = 3;
  VEXXHContext::Run([&] {
    _curve->Eval(at, EvalUpToSecondDerivative, place);
    VEXMathBox box;
    _curve->GetBoundingBox(arc, box);
    // A scaled diagonal of 0.2 becomes 0.5, and one of 8 becomes 3.
    length = std::clamp(box.GetDiagonal() * scale, 0.5, 3.0); // seen, and no longer than a mark
  });
  const VEXMathDirection across = GetWayAcross(place.first, place.second);
  // Two lines from the same point, one to each side, so the whole tick is twice as long as length.
  for (const VEXMathDirection& way : {across, -across})
    AddUnpickable(new VEXKy3DLineRep(place.point, way, static_cast<float>(length)));
}

void VEXKyMultiArcCurveRep::AddFreeText() {
  if (_freeText)
    _freeText->Destroy();
  _freeText = nullptr;
  // FreeTextOnly does not imply FreeText: the text by itself needs both bits, 0x180.
  if (!_curve || !_text || !(_mode & FreeText))
    return;
  const bool isPart = _edge && !IsABasicEdge(_edge); // then its very ends
  VEXCrvLimits limits;
  _curve->GetLimits(limits);
  const double inset = isPart ? 0 : 0.05;
  VEXCrvParam at;
  // Positions 1 and 2 lie at 0.05 and 0.95 of a whole curve, but at 0 and 1 of a part.
  at.SetParam(_position == 1 ? inset : _position == 2 ? 1 - inset : 0.5, isPart ? GetShown() : limits);
  VEXCrvEvalResult place;
  _curve->Eval(at, EvalUpToSecondDerivative, place);
  // Perpendicular to the plane in which the curve bends at this point.
  const VEXMathDirection aside = place.first ^ place.second;
  _freeText = new VEXKy3DAnnotationTextRep(place.point, *_text, VEXMiddleRight, &aside, _shift, 1, 0);
  _freeText->SetColor(VEXPalette::Words);
  // Added without AddUnpickable, unlike the other children, so its pick mode is left alone.
  AddChild(_freeText);
}
