/*
 * Measures how far a final body lies from the initial geometry and shows the result in the
 * interactive set. Run first covers the body with points, in Discretise, then projects these onto
 * the initial geometry, in Measure, and at last draws either the worst place or the deviation from
 * a reference. Narrow faces get a second, denser set of points, measured after the first. The
 * display lives as long as _display, so a new run or a removal takes the old figure out of the
 * set.
 */
#include "VEXKyMaxDistanceComp.h"

#include <algorithm>

#include "VEX3DBagRep.h"
#include "VEX3DLineRep.h"
#include "VEXFaceMesh.h"
#include "VEXFrmEditor.h"
#include "VEXKy3DAnnotationTextRep.h"
#include "VEXKyDiscretiseOper.h"
#include "VEXKyDistanceOper.h"
#include "VEXKyFixedCursorRep.h"
#include "VEXKyLibraryName.h"
#include "VEXKyUnitServices.h"
#include "VEXMsgCatalog.h"
#include "VEXPalette.h"
#include "VEXTopMeasures.h"
#include "VEXXHContext.h"

namespace {

VEXUnicodeString Write(const VEXUnicodeString& label, double length) {
  VEXUnicodeString text = label, value;
  GetLengthInCurrentUnit(length, value, VEXKyWithoutUnitSuffix);
  text.Append(value);
  return text;
}

} // namespace

VEXKyMaxDistanceComp::Display::Display(VEXISO* set, VEXRep* rep)
    : set(set), object(VEXKy3DISO_var::Take(new VEXKy3DISO(rep))) {
  set->AddElement(object);
}
VEXKyMaxDistanceComp::Display::~Display() { set->RemoveElement(object); }
void VEXKyMaxDistanceComp::Display::Update() const { set->UpdateElement(object); }

VEXKyMaxDistanceComp::VEXKyMaxDistanceComp(VEXGeometry* initial, VEXBody* final) : _final(final) {
  SetInitialSurface(initial);
  // Without an editor _set stays empty, and Run measures but draws nothing.
  if (const VEXFrmEditor* editor = VEXFrmEditor::GetCurrentEditor())
    _set = editor->GetISO();
  _label = VEXMsgCatalog::BuildMessage("VEXKyContinuityModification", "MaxDeviationText.Title", "Max=");
}

void VEXKyMaxDistanceComp::SetInitialSurface(VEXGeometry* initial) {
  _initial.RemoveAll();
  _initial.Append(initial);
}

void VEXKyMaxDistanceComp::GetMaxDirections(VEXMathDirection& toPoint, VEXMathDirection& perpendicular) const {
  toPoint = _toPoint;
  perpendicular = _perpendicular;
}

// Measuring

double VEXKyMaxDistanceComp::FindStep(VEXKyQualityOptions quality, double diagonal) const {
  // A diagonal of 300 gives a step of 20 when coarse, else 6. The finest quality takes a hundredth
  // of the first edge instead, if the first domain begins with an edge that has a curve.
  double step = diagonal / (quality == VEXKyCoarseQuality ? 15 : 50);
  const VEXDomain* first = _final->GetDomain(1);
  if (const auto* edge = dynamic_cast<VEXEdge*>(first ? first->GetCell(1) : nullptr);
      quality >= VEXKyFinestQuality && edge && edge->GetCurve())
    step = edge->GetLength() / 100;
  // Mode 0 imposes the size even if it is coarser; other modes only let it make the step smaller.
  if (_size > 0)
    return _sizeMode == 0 ? _size : std::min(_size, step);
  return step;
}

namespace {

/// So that an area takes no more than about so many points.
double FindStepFor(double area, double mostPoints) { return std::sqrt(area / mostPoints); }

/// Whether a face is so wide that the step puts points between its borders, by the mesh that it has from that step: an
/// exact area takes many times as long.
bool IsClearlyWide(const VEXFace* face, const VEXTessSettings& settings) {
  const auto mesh = VEXMeshOf(face, {settings.GetSag(), settings.GetMaxAngle(), settings.GetStep()});
  double area = 0, length = 0;
  for (const auto& [a, b, c] : mesh->triangles)
    area += ((mesh->points[b] - mesh->points[a]) ^ (mesh->points[c] - mesh->points[a])).Norm() / 2;
  for (const VEXFaceMesh::Border& border : mesh->borders)
    for (std::size_t i = 1; i < border.points.size(); ++i)
      length += mesh->points[border.points[i]].DistanceTo(mesh->points[border.points[i - 1]]);
  // Twice the area over the border length is about the width of a strip: 10 by 100 gives 2000 /
  // 220, or 9.1. With a step of 5 that is above 7.5 and clearly wide. The factor 1.5 leaves room
  // for the mesh being inexact; closer cases go on to the exact measures.
  return 2 * area > 1.5 * settings.GetStep() * length;
}

/// Once more, where the step leaves them with points on their borders only. A few rows between these will do.
void AddNarrowFaces(const VEXBody* body, const VEXTessSettings& settings, double leastStep,
                    VEXKyDiscretiseOper& discretise) {
  VEXListPtrVEXCell faces;
  body->GetAllCells(faces, 2);
  // A context for each face, so that a failure costs only the points of that one.
  for (VEXCell* cell : faces)
    VEXXHContext::Run([&] {
      auto* face = static_cast<VEXFace*>(cell);
      if (IsClearlyWide(face, settings))
        return;
      const VEXMassProperties3D properties(face);
      const double area = properties.GetArea(), width = 2 * area / properties.GetLength();
      // A strip of 3 by 300 has area 900, border 606 and width 2.97, so its step is 0.99; the
      // limit by area, 0.42, and leastStep only matter when they are larger. A step no finer than
      // the first would add nothing.
      const double step = std::max({width / 3, FindStepFor(area, 5000), leastStep});
      if (width >= settings.GetStep() || step >= settings.GetStep())
        return;
      VEXTessSettings finer(settings.GetSag(), step, settings.GetMaxAngle());
      discretise.AddElement(nullptr, &finer, face);
    });
}

} // namespace

bool VEXKyMaxDistanceComp::Discretise(VEXKyQualityOptions quality, double& step) {
  _points.reset();
  _pointsWithin.reset();
  VEXMathBox box;
  if (!_final || !VEXXHContext::Run([&] { _final->GetBoundingBox(box); }))
    return false;
  constexpr double longest = 1000, mostPoints = 50000;
  double diagonal = box.GetDiagonal();
  // Kept before the diagonal is cut to 1000, since the limit by area below depends on the true
  // size.
  const bool isHuge = diagonal > longest;
  if (quality != VEXKyCoarseQuality)
    diagonal = std::min(diagonal, longest);
  const VEXGeoFactory* factory = _final->GetContainer();
  const double least = factory ? factory->GetResolution() : 0.001;
  step = std::max(FindStep(quality, diagonal), least);
  // For a diagonal of 5000 the fine step is 1000 / 50 = 20; an area of 50000000 raises it to 31.6,
  // for about 50000 points. If the area can't be had, the step stays.
  if (isHuge && _size <= 0)
    VEXXHContext::Run([&] { step = std::max(step, FindStepFor(VEXMassProperties3D(_final).GetArea(), mostPoints)); });
  // With a sag as long as the diagonal, the step and the angle decide how dense the points are.
  VEXTessSettings settings(std::max(least, diagonal), step, VEXPI / 16, 0, 2, 3, VEXKyLibraryName);
  VEXKyDiscretiseOper discretise;
  discretise.AddElement(_final, &settings, 0);
  if (const VEXMathSetOfPointsND* points = discretise.GetSetOfPoints())
    _points = std::make_unique<VEXMathSetOfPointsND>(*points);
  VEXKyDiscretiseOper within;
  // An exactly imposed size is kept for narrow faces too, so they get no finer points.
  if (_size <= 0 || _sizeMode != 0)
    AddNarrowFaces(_final, settings, least, within);
  if (const VEXMathSetOfPointsND* points = within.GetSetOfPoints())
    _pointsWithin = std::make_unique<VEXMathSetOfPointsND>(*points);
  if (!_points) // a thin solid may have none on its borders
    _points = std::move(_pointsWithin);
  return _points != nullptr;
}

bool VEXKyMaxDistanceComp::Measure(double step) {
  VEXGeometry* first = _initial.Size() > 0 ? _initial[1] : nullptr;
  return first && VEXXHContext::Run([&] {
           VEXMathSetOfPointsND points = *_points;
           const VEXKyDistanceOper distance(first->GetContainer(), _initial, &points, step, _nearEnough);
           // Throwing makes the context report failure; the distances are not yet touched, so the
           // former ones stay.
           if (!distance.GetProjectionPoints() || distance.GetDistanceMax() < 0)
             throw VEXError("There is no distance to this geometry");
           _min = distance.GetDistanceMin();
           TakeGreatest(distance);
           if (!_pointsWithin)
             return;
           VEXMathSetOfPointsND more = *_pointsWithin;
           // For the greatest distance, points no farther than the first maximum can't change the
           // result. A deviation needs the smallest distance as well, so nothing may be passed
           // over.
           const double nearEnough = _type == VEXKyGreatestDistance ? std::max(_max, _nearEnough) : 0;
           const VEXKyDistanceOper within(first->GetContainer(), _initial, &more, step, nearEnough);
           // The first pass stands by itself if the second yields no distance.
           if (!within.GetProjectionPoints() || within.GetDistanceMax() < 0)
             return;
           _min = std::min(_min, within.GetDistanceMin());
           if (within.GetDistanceMax() > _max)
             TakeGreatest(within);
         });
}

void VEXKyMaxDistanceComp::TakeGreatest(const VEXKyDistanceOper& distance) {
  _max = distance.GetDistanceMax();
  _worst = distance.GetPointMax();
  _foot = distance.GetProjectionPoint(distance.GetIndexMax());
}

void VEXKyMaxDistanceComp::Run(VEXKyQualityOptions quality) {
  // The old figure goes even if nothing is measured afterwards.
  _display.reset();
  double step = 0;
  _hasMeasured = !_isHidden && Discretise(quality, step) && Measure(step);
  if (!_hasMeasured)
    return;
  _toPoint = VEXMathDirection(_worst - _foot);
  VEXMathVector perpendicular = _toPoint ^ VEXMathVector(1, 0, 0);
  // The product with X vanishes when _toPoint lies along X; Y then serves, and (1, 0, 0) gives (0,
  // 0, 1).
  if (perpendicular.Norm() <= 1e-6)
    perpendicular = _toPoint ^ VEXMathVector(0, 1, 0);
  _perpendicular = VEXMathDirection(perpendicular);
  if (_set)
    _display = std::make_unique<Display>(_set, _type == VEXKyGreatestDistance ? DrawWorstPlace() : DrawDeviation());
}

// Showing

/// The view is that of the scene, the distance that of the part, which may be shown moved.
VEXRep* VEXKyMaxDistanceComp::Gather(std::initializer_list<VEXRep*> reps) const {
  auto* bag = new VEX3DBagRep;
  bag->SetPickMode(1);
  bag->SetInheritanceMode(VEXRep::Colour); // another one reaches all
  for (VEXRep* rep : reps)
    bag->AddChild(rep);
  // The current editor may be another one than at construction; its transformation counts only if
  // it owns this set.
  if (const VEXFrmEditor* editor = VEXFrmEditor::GetCurrentEditor(); editor && editor->GetISO() == _set)
    bag->SetMatrix(VEX4x4Matrix(editor->GetModelTransformation()));
  return bag;
}

VEXRep* VEXKyMaxDistanceComp::DrawWorstPlace() const {
  auto* line = new VEX3DLineRep(VEXMathPointf(_worst), VEXMathPointf(_foot));
  const VEXUnicodeString text = Write(_label, _max);
  auto* cursor = new VEXKyFixedCursorRep(_worst, _perpendicular, _toPoint, 0, &text, 5, 40);
  VEXRep* figure = Gather({line, cursor});
  figure->SetColor(VEXPalette::Crimson);
  return figure;
}

VEXRep* VEXKyMaxDistanceComp::DrawDeviation() const {
  // Both ends count: for reference 2, maximum 2.5 and minimum 1.2 the deviation is 0.8, from the
  // minimum.
  const double deviation = std::max(std::abs(_max - _reference), std::abs(_min - _reference));
  const VEXMathDirection* noShift = nullptr;
  auto* label = new VEXKy3DAnnotationTextRep(_anchor, Write("Dev=", deviation), VEXMiddleLeft, noShift, 0, 1, 0);
  VEXRep* figure = Gather({label});
  if (deviation > _critical)
    figure->SetColor(VEXPalette::Red);
  return figure;
}

void VEXKyMaxDistanceComp::Show(unsigned char runAgain) {
  // Cleared before Run, which measures nothing while hidden.
  _isHidden = 0;
  if (runAgain)
    return Run(VEXKyFineQuality);
  if (!_display)
    return;
  _display->object->GetRep()->SetShowMode(0);
  _display->Update();
}

void VEXKyMaxDistanceComp::Hide(unsigned char remove) {
  _isHidden = 1;
  // Removal drops the figure but not the distances; showing it again then takes a new run.
  if (remove)
    _display.reset();
  if (!_display)
    return;
  _display->object->GetRep()->SetShowMode(1);
  _display->Update();
}

void VEXKyMaxDistanceComp::SetColor(unsigned int colour) {
  if (!_display)
    return;
  VEXRep* rep = _display->object->GetRep();
  // Colours the present figure only; the next run draws a new one with its own colour.
  rep->SetColor(colour);
  _display->Update();
}
