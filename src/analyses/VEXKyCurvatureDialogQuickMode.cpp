/*
 * Handles the quick page: which page is selected, which extremes may be shown, and the two limits.
 * Each limit lives twice, in a document parameter which the user edits and in _parameters which
 * the father reads, and curvature differs in unit between the two. An edit comes in through
 * QuickAnalysisParametersModified, while a change of type goes through ManageQuickAnalysisValues,
 * which converts the limit left behind into the new one. InitialisePqxAttributes has to supply the
 * document parameters before either can pass on a limit.
 */
#include "VEXDlgFrame.h"
#include "VEXDlgTabContainer.h"
#include "VEXIPqxParamFrame.h"
#include "VEXKyCurvatureAnalysis.h"
#include "VEXKyCurvatureDialog.h"
#include "VEXKyDlgColorFrame.h"
#include "VEXKyUnitServices.h"
#include "VEXMathConstant.h"

namespace {

using Analysis = VEXKyCurvatureAnalysis;
constexpr double perMetre = 1000; // a curvature of one per millimetre
constexpr unsigned red = 0xFF0000FF;

/// From a radius to a curvature per metre, and back.
double Other(double value) {
  // A radius of 50 gives 20 per metre, and 20 gives 50 again. Zero becomes infinite instead of a
  // division by zero.
  double other = value == 0 ? VEXMathInfinite : perMetre / value;
  GetValueRoundedToDecimal(other, 3);
  return other;
}

} // namespace

// Testing _quickPage first also covers the old layout, where _tabs is null.
bool VEXKyCurvatureDialog::IsQuickPageSelected() const { return _quickPage && _tabs->GetSelectedPage() == _quickPage; }

void VEXKyCurvatureDialog::ShowQuickMode() {
  if (_tabs)
    _tabs->SetSelectedPage(_quickPage && Has(Analysis::QuickMode) ? _quickPage : _fullPage, 0);
  // Follows the choice of page, because it asks which page is selected.
  LimitExtremes();
  if (!_quickPage)
    return;
  unsigned colour = red;
  _parameters.GetQuickModeColor(colour);
  _quickColour->SetColor(colour);
}

/// Only what passes the limit is seen in the quick mode: the greatest curvatures or the least radii.
void VEXKyCurvatureDialog::LimitExtremes() {
  const bool isQuick = IsQuickPageSelected(), isCurvature = Has(Analysis::Curvature);
  const bool isRadius = !isCurvature && Has(Analysis::Radius);
  for (const auto& [flag, isHidden] : {std::pair(Analysis::MinimumValues, isQuick && isCurvature),
                                       std::pair(Analysis::MaximumValues, isQuick && isRadius)}) {
    // The tick is not restored when the extreme becomes possible again; the user has to set it
    // anew.
    if (isHidden)
      SetOption(flag, false);
    Enable(flag, !isHidden);
  }
  if (_curvatureFrame) {
    _curvatureFrame->SetVisibility(isCurvature ? VEXDlgShow : VEXDlgHide);
    _radiusFrame->SetVisibility(isCurvature ? VEXDlgHide : VEXDlgShow);
  }
}

void VEXKyCurvatureDialog::QuickAnalysisOptionsChanged(VEXCommand* changed, VEXNotification*, void*) {
  if (changed == _tabs) {
    const bool isQuick = IsQuickPageSelected();
    Put(Analysis::QuickMode, isQuick);
    LimitExtremes();
    // The quick page sends 0 and the full page 1.
    return Tell(!isQuick);
  }
  unsigned colour;
  _quickColour->GetColor(colour);
  _parameters.SetQuickModeColor(colour);
  Tell(0);
}

void VEXKyCurvatureDialog::InitialisePqxAttributes(VEXIPqxParm_var maxRadius, VEXIPqxParm_var minCurvature) {
  // The former parameters must be released first, or their changes would go on calling this
  // dialog.
  for (VEXIPqxParm* former : {static_cast<VEXIPqxParm*>(_maxRadius), static_cast<VEXIPqxParm*>(_minCurvature)})
    if (former)
      RemoveCallbacksOn(former, VEXIPqxParm::VALUE_CHANGED());
  _maxRadius = maxRadius;
  _minCurvature = minCurvature;
  // Value, range and step are set before the callback is added, so none of them is taken for an
  // edit. A null value leaves the limit as the document has it.
  const auto bind = [this](const VEXIPqxParm_var& limit, const double* value, double greatest, double step) {
    if (!limit)
      return;
    if (value)
      limit->SetStoredValue(*value);
    limit->SetRange(0, 1, greatest, 0);
    limit->SetStep(step);
    AddCallback(limit, VEXIPqxParm::VALUE_CHANGED(), &VEXKyCurvatureDialog::QuickAnalysisParametersModified);
  };
  double radius = 0, curvature = 0;
  const bool hasRadius = _parameters.GetMaxRadiusValue(radius),
             hasCurvature = _parameters.GetMinCurvatureValue(curvature);
  // _parameters holds curvature per millimetre, the limit per metre: 0.02 becomes 20.
  curvature *= perMetre;
  // Radius grows with the scale and curvature shrinks: at scale 100 the greatest radius is 1000000
  // and the greatest curvature 100.
  bind(_maxRadius, hasRadius ? &radius : nullptr, _scale * 10000, _scale * 0.1);
  bind(_minCurvature, hasCurvature ? &curvature : nullptr, 10000 / _scale, 10 / _scale);
}

VEXDlgFrame* VEXKyCurvatureDialog::MakeField(const VEXIPqxParm_var& limit, VEXDlgFrame* frame, const char* name,
                                             VEXDlgFrame* former) {
  const VEXIPqxParamFrame_var maker(limit);
  // Returning the former field keeps the caller's member valid when no new one can be made.
  if (!maker || !frame)
    return former;
  VEXDlgFrame* const field = maker->CreateEditorFrame(frame, name, VEXPqxNoRename | VEXPqxWithSpinner | VEXPqxNoLabel);
  if (former) {
    frame->ReplaceKeepAttachments(former, field);
    former->RequestDelayedDestruction();
  }
  field->SetGridConstraints(0, 0, 1, 1, 126);
  return field;
}

HRESULT VEXKyCurvatureDialog::SetMaxRadiusPqx(const VEXIPqxParm_var& limit) {
  _radiusField = MakeField(limit, _radiusFieldFrame, "MaxRadiusPqxFrame", _radiusField);
  return S_OK;
}

HRESULT VEXKyCurvatureDialog::SetMinCurvaturePqx(const VEXIPqxParm_var& limit) {
  _curvatureField = MakeField(limit, _curvatureFieldFrame, "MinCurvaturePqxFrame", _curvatureField);
  return S_OK;
}

void VEXKyCurvatureDialog::QuickAnalysisParametersModified(const char*, void*, VEXNotification*, void*, int) {
  double value = 0;
  // Only the limit of the current type is taken over; 20 per metre is stored as 0.02.
  if (Has(Analysis::Curvature) && _minCurvature) {
    if (_minCurvature->GetStoredValue(value))
      _parameters.SetMinCurvatureValue(value / perMetre);
  } else if (_maxRadius && _maxRadius->GetStoredValue(value))
    _parameters.SetMaxRadiusValue(value);
  Tell(0);
}

/// The limit stays where it is, said in the other way.
void VEXKyCurvatureDialog::ManageQuickAnalysisValues(int type) {
  if (!_curvatureFrame || (type != 0 && type != 1))
    return;
  _curvatureFrame->SetVisibility(type == 0 ? VEXDlgShow : VEXDlgHide);
  _radiusFrame->SetVisibility(type == 0 ? VEXDlgHide : VEXDlgShow);
  // type is the new choice, so from is the limit of the quantity just left.
  const VEXIPqxParm_var &from = type == 0 ? _maxRadius : _minCurvature, &to = type == 0 ? _minCurvature : _maxRadius;
  double value = 0;
  if (!from || !from->GetStoredValue(value))
    return;
  const double other = Other(value);
  // Written even when the document has no parameter for the new limit, so the father still gets
  // it.
  type == 0 ? _parameters.SetMinCurvatureValue(other / perMetre) : _parameters.SetMaxRadiusValue(other);
  if (!to)
    return;
  RemoveCallbacksOn(to, VEXIPqxParm::VALUE_CHANGED()); // the father is told once, of the choice
  to->SetStoredValue(other);
  AddCallback(to, VEXIPqxParm::VALUE_CHANGED(), &VEXKyCurvatureDialog::QuickAnalysisParametersModified);
}
