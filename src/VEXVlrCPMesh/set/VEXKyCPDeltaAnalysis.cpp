/*
 * Measures how far watched features have moved from reference copies, and shows the greatest
 * distance among them in a label. SetReference stores a copied body and a control point grid;
 * SetSpecReaction attaches a deviation operator and follows the feature. Later modifications
 * arrive in ManageSpecModification, which has Measure compare the two bodies and refresh the
 * label. _references and _watched are parallel lists, so a position must mean the same mesh in
 * both. _ShowMode gates the measuring, while _isVisible keeps what is wanted even when the
 * component is not shown.
 */
#include "VEXKyCPDeltaAnalysis.h"

#include <algorithm>

#include "VEXDlgFrame.h"
#include "VEXIKyInteractiveComponentFactory.h"
#include "VEXKyCPFormerNet.h"
#include "VEXKyCPResolution.h"
#include "VEXKyCPServices.h"
#include "VEXKyCPText.h"
#include "VEXKyClone.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyUnitServices.h"
#include "VEXTemporary.h"

namespace {

// A copy is needed because the feature's own body follows the editing. The result is null when the
// feature has no body or there is no current factory, so a reference may lack one.
VEXBody* CopyBody(const VEXISpecObject_var& feature) {
  VEXBody* body = FindBodyInSpec(feature);
  const auto factory = GetCurrentGeoFactory();
  return body && factory ? VEXKyClone(static_cast<VEXGeoFactory*>(factory), body) : nullptr;
}

} // namespace

// Holds a body to measure against and a grid to draw. The two are obtained separately, so one may
// be missing without the other: Measure skips a reference without a body, and Show makes no net
// for an empty grid.
struct VEXKyCPDeltaAnalysis::Reference {
  explicit Reference(const VEXISpecObject_var& feature) : body(CopyBody(feature), 1) {
    VEXGeometry* geometry = nullptr;
    GetGeometryFromSpec(feature, geometry);
    if (geometry)
      VEXKyCPServices::DecodeManipulatedGrid(geometry, grid);
  }
  void Show(bool isShown) {
    if (isShown && !net && grid.GetNbRows() > 0)
      net = std::make_unique<VEXKyCPFormerNet>(grid);
    if (net)
      net->SetActive(isShown);
  }
  const VEXTemporary<VEXBody> body;
  VEXMathGridOfPoints grid;
  std::unique_ptr<VEXKyCPFormerNet> net; // made when it is first shown
};

VEXKyCPDeltaAnalysis::VEXKyCPDeltaAnalysis(VEXCommand* father, const VEXString& name) : VEXClass(father, name, 0) {}

VEXKyCPDeltaAnalysis::~VEXKyCPDeltaAnalysis() { CleanDependencies(); }

HRESULT VEXKyCPDeltaAnalysis::CleanDependencies() {
  _references.RemoveAll();
  _watched.RemoveAll();
  Clean();
  return S_OK;
}

// The label

HRESULT VEXKyCPDeltaAnalysis::CreateDialogUI(VEXDialog* parent, VEXDlgFrame*& frame) {
  // A second call fails here and leaves the caller's frame pointer untouched.
  if (_label || !parent)
    return E_FAIL;
  frame = new VEXDlgFrame(parent, "DeltaFrame");
  _label = new VEXDlgLabel(frame, "DeltaLabel");
  return UpdateDialogUI(GetLargest());
}

// Maxima of 0.2, 0 and 0.7 give 0.7. With nothing watched the result is 0, which the label shows
// as a dash.
double VEXKyCPDeltaAnalysis::GetLargest() const {
  double largest = 0;
  for (const Watched& watched : _watched)
    largest = std::max(largest, watched.maximum);
  return largest;
}

HRESULT VEXKyCPDeltaAnalysis::UpdateDialogUI(double deviation) {
  if (!_label)
    return E_FAIL;
  VEXUnicodeString text = VEXKyCPText("VEXKyCPFrame.DeltaFrame.DeltaLabel.Title"), length = "-";
  // The conversion is tried for deviations above the part's resolution; smaller ones keep the
  // dash. If the conversion fails, the title stands without a value.
  if (deviation > VEXKyGetPartResolution() && FAILED(GetLengthInCurrentUnit(deviation, length, VEXKyWithUnitSuffix)))
    length = "";
  text.Append(length);
  _label->SetTitle(text);
  return S_OK;
}

// References

VEXBody* VEXKyCPDeltaAnalysis::GetReferenceBody(int position) const {
  // The body still belongs to the reference in the list, so the pointer must not be kept beyond a
  // change of that reference.
  const std::shared_ptr<Reference> reference = _references[position];
  return reference ? static_cast<VEXBody*>(reference->body) : nullptr;
}

HRESULT VEXKyCPDeltaAnalysis::SetReference(int position, const VEXISpecObject_var& feature) {
  _references.Set(position, std::make_shared<Reference>(feature));
  ShowReferences();
  return _InteractiveSet ? S_OK : E_FAIL;
}

HRESULT VEXKyCPDeltaAnalysis::RemoveReference(int position) { return _references.Remove(position); }

void VEXKyCPDeltaAnalysis::ShowReferences() const {
  for (const std::shared_ptr<Reference>& reference : _references)
    if (reference)
      reference->Show(_ShowMode && _isVisible == 1);
}

HRESULT VEXKyCPDeltaAnalysis::InsertMesh(int position) {
  // Both lists must open the gap at the same place to stay parallel: inserting at 2 moves the
  // former 2 to 3 in each.
  _references.MakeRoom(position);
  _watched.MakeRoom(position);
  return S_OK;
}

// Elements

int VEXKyCPDeltaAnalysis::Locate(const VEXISpecObject_var& feature) const {
  for (int position = 1; position <= _watched.Size(); ++position)
    if (_watched[position].feature == feature)
      return position;
  return 0;
}

// Call it once the list has dropped or replaced the entry. Before that, Locate would still find
// the feature and the reaction would stay.
void VEXKyCPDeltaAnalysis::StopFollowing(const VEXISpecObject_var& feature) {
  if (feature && !Locate(feature))
    RemoveSpecReaction(feature);
}

HRESULT VEXKyCPDeltaAnalysis::SetSpecReaction(int position, const VEXISpecObject_var& feature) {
  if (!feature)
    return E_FAIL;
  Watched watched;
  // Starts from the entry already there, so its operator is used again, and its maximum survives
  // when the same feature is set anew.
  _watched.Get(position, watched);
  const VEXISpecObject_var former = std::exchange(watched.feature, feature);
  if (!(former == feature))
    watched.maximum = 0;
  if (!watched.deviation) {
    const auto factory = VEXIKyInteractiveComponentFactory_var::Take(VEXCreateKyInteractiveComponentFactory());
    const auto part = GetCurrentGeoFactory();
    watched.deviation = VEXIKyMaxDeviationOp_var::Take(factory->CreateMaxDeviationOp(part));
  }
  _watched.Set(position, watched);
  // Comes after Set, so that a former feature which is also the new one, or is watched at another
  // position, is found and stays followed.
  StopFollowing(former);
  AddSpecReaction(feature, 3);
  return S_OK;
}

HRESULT VEXKyCPDeltaAnalysis::RemoveSpecReaction(int position) {
  // Read before the entry goes, since StopFollowing needs the feature but also a list without it.
  const VEXISpecObject_var former = _watched[position].feature;
  const HRESULT result = _watched.Remove(position);
  StopFollowing(former);
  UpdateDialogUI(GetLargest());
  return result;
}

// Measuring

void VEXKyCPDeltaAnalysis::ManageSpecModification(const VEXISpecObject_var& feature, int what) {
  // Position 0 covers both a component that is not shown and a feature that is not watched;
  // nothing is measured then, but the father is still notified. Bit 1 is tested first, so a call
  // with both bits never reaches the hiding. A forced request is used up by one measurement.
  const int position = _ShowMode ? Locate(feature) : 0;
  if (position && (what & 1)) {
    if (_isVisible == 1 || _isForced == 1) {
      Measure(position);
      _isForced = 0;
    }
  } else if (position && (what & 2) && !_isVisible) {
    HideDeviation(position);
  }
  SendNotification(GetFather(), _labelMoved);
}

void VEXKyCPDeltaAnalysis::Measure(int position) {
  const Watched watched = _watched[position];
  VEXBody* reference = GetReferenceBody(position);
  VEXBody* current = FindBodyInSpec(watched.feature);
  if (!reference || !current)
    return;
  watched.deviation->Show(0, 3, 1);
  watched.deviation->SetReference(reference);
  watched.deviation->SetCurrent(current);
  watched.deviation->SetQuality(_isFine == 1 ? 3 : 1, 1);
  double maximum = 0;
  // A failed measurement counts as no deviation, so it leaves the label's maximum alone and the
  // display is hidden below.
  if (FAILED(watched.deviation->GetMaximum(maximum)))
    maximum = 0;
  // The local entry is a copy, so the maximum has to be written to the list, and before GetLargest
  // reads it.
  _watched[position].maximum = maximum;
  UpdateDialogUI(GetLargest());
  if (maximum <= VEXKyGetPartResolution())
    watched.deviation->Hide();
}

void VEXKyCPDeltaAnalysis::HideDeviation(int position) {
  if (!_watched[position].deviation)
    return;
  _watched[position].deviation->Hide();
  // Zeroed so that a hidden element no longer counts: with maxima 0.7 and 0.2, hiding the first
  // brings the label to 0.2.
  _watched[position].maximum = 0;
  UpdateDialogUI(GetLargest());
}

HRESULT VEXKyCPDeltaAnalysis::ForceUpdate(int position, unsigned char visible) {
  const Watched watched = _watched[position];
  if (!watched.deviation)
    return E_FAIL;
  // Both flags are shared by all positions. With 1, the call below measures this element, clears
  // _isForced and leaves the deviation wanted; with 0, it measures nothing.
  _isForced = _isVisible = visible;
  ShowReferences();
  ManageSpecModification(watched.feature, 1);
  return S_OK;
}

HRESULT VEXKyCPDeltaAnalysis::SetHighQuality(unsigned char fine) {
  _isFine = fine;
  return S_OK;
}

HRESULT VEXKyCPDeltaAnalysis::SetVisibilityMode(unsigned char visible) {
  // Stored before the check, so that SetShowMode can apply it when the component is shown later.
  _isVisible = visible;
  if (_ShowMode != 1)
    return E_FAIL;
  HRESULT result = E_FAIL;
  for (int position = 1; position <= _watched.Size(); ++position)
    if (_watched[position].deviation) {
      if (visible == 1)
        ManageSpecModification(_watched[position].feature, 1);
      else
        HideDeviation(position);
      result = S_OK;
    }
  ShowReferences();
  return result;
}

HRESULT VEXKyCPDeltaAnalysis::SetShowMode(unsigned char mode) {
  // Must be set before SetVisibilityMode, which checks it. That method's result is dropped, as
  // having no element to show is no failure here.
  _ShowMode = mode;
  if (mode) {
    SetVisibilityMode(_isVisible);
    return S_OK;
  }
  for (int position = 1; position <= _watched.Size(); ++position)
    HideDeviation(position);
  ShowReferences();
  return S_OK;
}

HRESULT VEXKyCPDeltaAnalysis::GetMaxDistancePosition(int position, VEXMathPoint& point) {
  const VEXIKyMaxDeviationOp_var deviation = _watched[position].deviation;
  VEXBody* reference = GetReferenceBody(position);
  if (!deviation || _ShowMode != 1 || (_isVisible != 1 && _isForced != 1) || !reference)
    return E_FAIL;
  // Set again because SetHighQuality just stores its flag and the reference may have been replaced
  // since the last measurement. The current body remains the one Measure passed.
  deviation->SetReference(reference);
  deviation->SetQuality(_isFine == 1 ? 3 : 1, 1);
  return deviation->GetMaximumPosition(point);
}

HRESULT VEXKyCPDeltaAnalysis::GetMaxDirections(int position, VEXMathDirection& first, VEXMathDirection& second) {
  const VEXIKyMaxDeviationOp_var deviation = _watched[position].deviation;
  return deviation ? deviation->GetMaximumDirections(first, second) : E_FAIL;
}
