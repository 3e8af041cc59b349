/*
 * Finds and makes the line of constant parameter that runs through a picked point of a face.
 * IsoDecodePickPath turns the path into a PickedFace, from which SelectIsopar draws a preview
 * during CheckPath and CreateIsopar builds features during ProcessPath, so both follow the same
 * rule for point and direction. The preview is a single picture in _isopar that is changed and
 * hidden, not made anew.
 */
#include "VEXDistanceMin.h"
#include "VEXDocument.h"
#include "VEXElementAndSupportSelAgent.h"
#include "VEXIKyFeaturesFactory.h"
#include "VEXIKyIsoparamCurve.h"
#include "VEXIKyPoint.h"
#include "VEXIPHKDirection.h"
#include "VEXIPHKFactory.h"
#include "VEXIPathAccess.h"
#include "VEXIPrtContainer.h"
#include "VEXIRSur.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyModelServices.h"
#include "VEXKyMultiSegmentBodyRep.h"
#include "VEXKyPickedPoint.h"
#include "VEXKyTopologicalContext.h"
#include "VEXKyTopologyServices.h"
#include "VEXPalette.h"
#include "VEXParameterLine.h"
#include "VEXXHContext.h"

// Lines of constant parameter where a face is pointed at.

struct VEXElementAndSupportSelAgent::PickedFace {
  VEXISpecObject_var feature;
  VEXBody_var body;
  VEXFace* face = nullptr;
  // First the picked point, then the nearest one on the surface.
  VEXMathPoint point;
  VEXMathDirection direction; // of the line
};

namespace {

constexpr int PolynomialPieces = 20; // the mode in which the line is seen
constexpr unsigned PreviewThickness = 2;

/// Of the two directions of a surface the one that runs most nearly along the closest border.
bool GetIsoparDirection(VEXFace* face, const VEXMathPoint& point, const VEXSurParam& at, VEXMathDirection& direction) {
  VEXEdge* edge = nullptr;
  VEXPointOnCurve* onEdge = nullptr;
  // The edge is written through the references; any result but 0 means there is none to go by.
  if (CreatePointOnClosestEdge(face, point, edge, onEdge) != 0)
    return false;
  const VEXTemporary<VEXPointOnCurve> closest(onEdge);
  const VEXMathVector border = closest->GetCurve()->EvalFirstDeriv(closest->GetParam());
  VEXMathVector alongU, alongV;
  face->GetSurface()->EvalFirstDeriv(at, alongU, alongV);
  const double angle = border.GetAngleTo(alongU);
  // Only the angle to U is measured. A border at 80 degrees to U lies between 45 and 135, so V is
  // taken; at 20 or 170 degrees it is U, since a border running the opposite way is just as
  // parallel.
  direction = VEXMathDirection(angle > VEXPI / 4 && angle < 3 * VEXPI / 4 ? alongV : alongU);
  return true;
}

} // namespace

bool VEXElementAndSupportSelAgent::IsoDecodePickPath(VEXPathElement* path, PickedFace& picked) const {
  // Only a path in the view whose last element is a face goes on. On false, picked may be partly
  // filled and must not be used.
  auto* inView = dynamic_cast<VEXGraphicPathElement*>(path);
  const VEXIRSur_var face(inView ? inView->GetElement(inView->GetSize()) : nullptr);
  if (!face)
    return false;
  picked.point = VEXKyGetPickedPoint(path).value_or(VEXMathPoint());
  VEXListPtrVEXFace faces;
  VEXXHContext::Run([&] { face->GetFaces(faces); });
  picked.feature = face->GetFeature();
  picked.body = VEXBody_var::Take(face->GetBody());
  // The list counts from one. With several faces it would be unclear which one is meant, so none
  // is taken.
  picked.face = faces.Size() == 1 ? faces[1] : nullptr;
  VEXSurface* surface = picked.face ? picked.face->GetSurface() : nullptr;
  if (!surface || !picked.body)
    return false;
  // Run tells whether the calculation came through, isFound whether a border gave a direction.
  // Both are needed.
  bool isFound = false;
  return VEXXHContext::Run([&] {
           const VEXKyTopologicalContext context;
           VEXSurLimits limits;
           surface->GetLimits(limits);
           const std::unique_ptr<VEXDistanceMinPtSur> nearest(VEXCreateDistanceMinLim(
               surface->GetContainer(), context.GetSoftwareConfiguration(), picked.point, surface, limits, 1, 0));
           // The picked point may lie slightly off the surface. The line and the point feature
           // both start from this corrected one, and the parameters for the direction belong to it
           // too.
           picked.point = nearest->GetMathPoint();
           isFound = GetIsoparDirection(picked.face, picked.point, nearest->GetParam(), picked.direction);
         }) &&
         isFound;
}

bool VEXElementAndSupportSelAgent::SelectIsopar(VEXPathElement* path) {
  PickedFace picked;
  if (!IsoDecodePickPath(path, picked))
    return false;
  // The images of supports belong to an element pointed at earlier.
  _images.Hide();
  return IsoCreatePrevisualization(picked);
}

/// Only the picture of the line stays.
bool VEXElementAndSupportSelAgent::IsoCreatePrevisualization(const PickedFace& picked) {
  const auto factory = GetCurrentGeoFactory();
  const VEXKyTopologicalContext context;
  VEXTemporary<VEXBody> line;
  VEXXHContext::Run([&] { // as the feature will have it
    line = context.Temporary(VEXCreateParameterLine(factory, picked.face, picked.point, picked.direction));
  });
  // Stays null when the calculation failed; CheckPath then treats the path as an ordinary pick.
  if (!line)
    return false;
  // Colour, thickness and the entry in _images are set up once, and later moves change just the
  // geometry.
  if (_isopar)
    _isopar->Modify(line);
  else {
    _isopar = new VEXKyMultiSegmentBodyRep(line, PolynomialPieces, 1);
    VEXGraphicAttributeSet look;
    look.SetColor(VEXPalette::Red);
    look.SetThickness(PreviewThickness);
    _isopar->SetGraphicAttributeSet(look);
    _images.Add(_isopar);
  }
  // HideIsopar may have hidden the picture since the last move.
  _isopar->SetShowMode(0);
  _images.Update();
  return true;
}

// The picture is kept for the next face. Before the first preview _isopar is null.
void VEXElementAndSupportSelAgent::HideIsopar() {
  _isIsoparShown = false;
  _images.SetShown(_isopar, false);
}

/// The path of a new line, or null.
VEXPathElement_var VEXElementAndSupportSelAgent::CreateIsopar(VEXPathElement* path) const {
  PickedFace picked;
  const auto factory = VEXIKyFeaturesFactory_var::Take(GetKyFeaturesFactory(nullptr));
  if (!factory || !IsoDecodePickPath(path, picked))
    return {};
  // The features build on one another: the point lies on the face, the line starts at the point,
  // and the curve refers to all three. Each failure on the way returns null.
  const VEXIKyPoint_var point = factory->CreatePointOnSurface();
  if (!point || FAILED(point->SetSupport(picked.feature)) || FAILED(point->SetCoordinates(picked.point)))
    return {};
  const VEXIPHKDirection_var direction = factory->CreateDirection();
  const VEXIPHKFactory_var shapes(GetPartContainer(nullptr));
  if (!direction || !shapes)
    return {};
  direction->SetDirection(picked.direction);
  // The line serves to give the direction, so a length from 0 to 0.01 is enough.
  const VEXISpecObject_var along =
      shapes->CreateLine(point, direction, factory->CreateReal(0), factory->CreateReal(0.01), 1, VEXISpecObject_var());
  const VEXIKyIsoparamCurve_var curve = factory->CreateIsoparamCurve();
  // Null if the curve is null, so the test below covers both before SetDefinition is called.
  const VEXISpecObject_var feature(curve);
  if (!along || !feature || FAILED(curve->SetDefinition(picked.feature, point, along)) ||
      !VEXXHContext::Run([&] { feature->Update(); }))
    return {};
  HideSpec(point); // or they would lie over the line
  HideSpec(along);
  const VEXIPathAccess_var place(feature);
  return VEXPathElement_var::Take(place ? place->GetPath() : nullptr);
}
