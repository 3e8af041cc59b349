/*
 * Smooths the control points of a surface or curve by a factor, from a small panel with a button
 * and a spinner. SetGeometry picks the spline, and Prepare notes its points and makes the
 * smoothing operator for it. Run applies the factor through that operator and then has KeepClosed
 * restore seams. ActionCB connects both controls to Run and tells the parent dialog.
 */
#include "VEXKySmoothOperator.h"

#include "VEXDlgPushButton.h"
#include "VEXKyCPNetData.h"
#include "VEXKyCPResolution.h"
#include "VEXKyCPSeams.h"
#include "VEXKyModelServices.h"
#include "VEXNurbs.h"
#include "VEXSettingRepository.h"
#include "VEXVertexSmoothing.h"
#include "VEXXHContext.h"

namespace {

constexpr double greatest = 1000;

// Zero is out and 1000 is in.
bool IsFactor(double value) { return value > 0 && value <= greatest; }

double ReadFactor() {
  // Zero is no valid factor, so a missing repository or setting ends at the default of 1, just
  // like a value out of range.
  double factor = 0;
  if (auto* settings = VEXSettingRepository::GetRepository("VEXKySmoothOperator"))
    settings->ReadSetting("FactorU", &factor);
  return IsFactor(factor) ? factor : 1;
}

template <class T> VEXGeometry* GetFirst(const VEXListPtrVEXGeometry& geometries) {
  for (VEXGeometry* geometry : geometries)
    if (dynamic_cast<T*>(geometry))
      return geometry;
  return nullptr;
}

/// What of it has control points, null if nothing.
VEXGeometry* FindSpline(VEXGeometry* geometry) {
  VEXListPtrVEXGeometry geometries;
  if (dynamic_cast<VEXBody*>(geometry))
    DecodeGeometryInTopology(geometry, geometries);
  else if (geometry)
    geometries.Append(geometry);
  // A body can hold surfaces and curves together, and a surface goes first.
  VEXGeometry* found = GetFirst<VEXNurbsSurface>(geometries);
  if (!found)
    found = GetFirst<VEXNurbsCurve>(geometries);
  // A curve on a surface counts only when it was given directly. Those found in a body are passed
  // over.
  return found || dynamic_cast<VEXBody*>(geometry) ? found : GetFirst<VEXPNurbs>(geometries);
}

VEXMathMxNFullMatrix AllOf(VEXGeometry* spline) {
  const auto* surface = dynamic_cast<VEXNurbsSurface*>(spline);
  // The cast to a reference throws for anything that is neither surface nor curve, so this needs a
  // spline from FindSpline.
  const VEXKnotVector* u = surface ? surface->GetKnotVectorU() : dynamic_cast<VEXCurve&>(*spline).GetKnotVector();
  VEXMathMxNFullMatrix all(u->GetNumberOfVertices(), surface ? surface->GetKnotVectorV()->GetNumberOfVertices() : 1);
  for (int i = 0; i < all.GetNbRows(); ++i)
    for (int j = 0; j < all.GetNbColumns(); ++j)
      all.Set(i, j, 1);
  return all;
}

} // namespace

VEXKySmoothOperator::VEXKySmoothOperator(VEXDialog* parent, const VEXString& name, VEXGeometry* geometry,
                                         SmoothOperatorMode mode, std::uint64_t style, unsigned char sideBySide)
    : VEXClass(parent, name, style), _mode(mode), _factor(ReadFactor()) {
  Build(sideBySide);
  SetGeometry(geometry);
}

VEXKySmoothOperator::~VEXKySmoothOperator() = default;

const char* VEXKySmoothOperator::GetResourceFilename(int level) const {
  return level <= 0 ? "VEXKySmoothOperator" : VEXDlgFrame::GetResourceFilename(level - 1);
}

void VEXKySmoothOperator::Build(unsigned char sideBySide) {
  SetDefaultOrientation(!sideBySide);
  auto* outer = new VEXDlgFrame(this, "FrameSmooth1");
  auto* inner = new VEXDlgFrame(outer, "FrameSmooth2");
  auto* button = new VEXDlgPushButton(inner, "ButtonSmooth");
  _spinner = new VEXDlgSpinner(this, "SliderSmooth");
  _spinner->SetRange(0, greatest, 1000, 0);
  _spinner->SetFormat("%2.4g");
  _spinner->SetValue(_factor, 0);
  // Side by side, frame and spinner each get a vertical line of their own and share a horizontal
  // one; one above the other, it is the reverse.
  const auto line = sideBySide ? &VEXDialog::SetVerticalAttachment : &VEXDialog::SetHorizontalAttachment,
             common = sideBySide ? &VEXDialog::SetHorizontalAttachment : &VEXDialog::SetVerticalAttachment;
  (this->*line)(0, 1, {outer});
  (this->*line)(1, 1, {_spinner});
  (this->*common)(0, 1, {outer, _spinner});
  AddAnalyseNotificationCB(button, button->GetPushBActivateNotification(), &VEXKySmoothOperator::ActionCB);
  AddAnalyseNotificationCB(_spinner, _spinner->GetSpinnerModifyNotification(), &VEXKySmoothOperator::ActionCB);
}

void VEXKySmoothOperator::SetGeometry(VEXGeometry* geometry) {
  VEXGeometry* spline = FindSpline(geometry);
  // Without a spline the former geometry stays in use.
  if (!spline)
    return;
  CleanUp();
  _geometry = spline;
  // All points may move until SetControlPointToSmooth narrows the choice, and each new geometry
  // starts over with this.
  _mayMove = AllOf(spline);
  Prepare();
}

void VEXKySmoothOperator::CleanUp() {
  // The smoothing was made on the geometry, so it goes first.
  _smoothing = nullptr;
  _mayMove.reset();
  _geometry = nullptr;
}

void VEXKySmoothOperator::SetControlPointToSmooth(const VEXMathMxNFullMatrix* mayMove) {
  if (!mayMove || !_geometry)
    return;
  _mayMove = *mayMove;
  Prepare();
}

/// The next smoothing starts from what the geometry is now. Marks that don't fit it leave nothing to smooth.
void VEXKySmoothOperator::Prepare() {
  _smoothing = nullptr;
  // These points are kept from before the smoothing, for KeepClosed to compare with.
  VEXKyCPServices::DecodeGeometryGrid(_geometry, _source);
  VEXXHContext::Run([this] {
    const auto configuration = VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration);
    if (auto* surface = dynamic_cast<VEXNurbsSurface*>(static_cast<VEXGeometry*>(_geometry)))
      _smoothing.reset(VEXPGMCreateSurVertexSmoothing(configuration, surface, _factor, *_mayMove, 1));
    else if (auto* curve = dynamic_cast<VEXCurve*>(static_cast<VEXGeometry*>(_geometry)))
      _smoothing.reset(VEXPGMCreateCrvVertexSmoothing(configuration, curve, _factor, *_mayMove));
  });
}

HRESULT VEXKySmoothOperator::Run(unsigned char reuse) {
  // With reuse the same operator runs again from the points it was prepared with. Without it the
  // present shape becomes the new start, so each run smooths further.
  if (!reuse && _smoothing)
    Prepare();
  const bool isDone = _smoothing && VEXXHContext::Run([this] {
                        // The operator may have been made with an older factor, so the present one
                        // is set for each run.
                        _smoothing->SetFactor(_factor);
                        _smoothing->Run();
                      });
  return isDone ? KeepClosed() : E_FAIL;
}

HRESULT VEXKySmoothOperator::KeepClosed() {
  VEXGeometry* const geometry = _geometry;
  VEXMathGridOfPoints grid;
  VEXKyCPServices::DecodeGeometryGrid(geometry, grid);
  // False means that the grid needed no change, and the smoothed geometry is left as it is.
  if (!VEXKyCloseSeams(grid, _source, VEXKyGetPartResolution(), VEXKyAllMovedLead))
    return S_OK;
  // Knots and weights are read back from the geometry, so that only points at the seams change.
  const VEXKyCPNetData data(geometry);
  return VEXKyCPServices::ModifyGeometry(geometry, grid, data.u.get(), data.v.get(), data.rational, data.weights.get(),
                                         1, 0);
}

void VEXKySmoothOperator::SetSmoothValue(double factor) {
  // A value out of range is ignored, and factor and spinner keep the former one.
  if (!IsFactor(factor))
    return;
  _factor = factor;
  _spinner->SetValue(factor, 0);
}

void VEXKySmoothOperator::ActionCB(VEXCommand* sender, VEXNotification*, void*) {
  _lastAction = sender == _spinner ? VEXKySmoothFactor : VEXKySmoothButton;
  if (_lastAction == VEXKySmoothFactor)
    _factor = _spinner->GetValue();
  // The spinner reuses the operator: going from 2 to 3 gives the result of 3 on the starting
  // shape, not 3 on top of 2. The button smooths what is there now.
  if (_mode == VEXKySmoothAtOnce)
    Run(_lastAction == VEXKySmoothFactor);
  // Sent in either mode and after Run, so the parent finds the geometry already smoothed if that
  // was done at once.
  SendNotification(GetParent(), GetModifyNotification());
}
