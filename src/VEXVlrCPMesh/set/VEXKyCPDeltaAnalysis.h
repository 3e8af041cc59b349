#pragma once

#include <memory>

#include "VEXDlgLabel.h"
#include "VEXIKyMaxDeviationOp.h"
#include "VEXKyBaseComponent.h"
#include "VEXKyCPPerMesh.h"
#include "VEXKyNotification.h"

class VEXDlgFrame;

/// How far elements have moved away from what they were when their editing began. Their first control points are drawn,
/// and the greatest distance is shown at its place and in a label.
///
/// Positions count from 1, the same for an element and for its reference.
class VEXKyCPDeltaAnalysis : public VEXClass<VEXKyCPDeltaAnalysis, VEXKyBaseComponent> {
public:
  VEXKyCPDeltaAnalysis(VEXCommand* father, const VEXString& name);
  VEXKyCPDeltaAnalysis(const VEXKyCPDeltaAnalysis&) = delete;
  ~VEXKyCPDeltaAnalysis() override;
  HRESULT CleanDependencies();

  HRESULT CreateDialogUI(VEXDialog* parent, VEXDlgFrame*& frame); // once
  HRESULT UpdateDialogUI(double maximumDeviation);

  /// Keeps a copy of what the element is now. Where there is no such position yet, it is the next one.
  HRESULT SetReference(int position, const VEXISpecObject_var&);
  HRESULT RemoveReference(int position);
  /// From now on the deviation follows the element.
  HRESULT SetSpecReaction(int position, const VEXISpecObject_var&);
  using VEXKyBaseComponent::RemoveSpecReaction;
  HRESULT RemoveSpecReaction(int position);
  /// Moves elements and references from this position on up by one, and leaves it empty to be set.
  HRESULT InsertMesh(int position);

  HRESULT ForceUpdate(int position, unsigned char visible); // measures now, if it is visible then
  HRESULT SetHighQuality(unsigned char);
  HRESULT SetVisibilityMode(unsigned char visible); // whether the deviation is wanted
  using VEXKyBaseComponent::SetShowMode;
  HRESULT SetShowMode(unsigned char) override; // as a whole; what is wanted stays

  // At the greatest deviation of an element
  HRESULT GetMaxDistancePosition(int position, VEXMathPoint&);
  HRESULT GetMaxDirections(int position, VEXMathDirection& first, VEXMathDirection& second);

  /// The place of the greatest deviation may have changed.
  VEXKyNotification* GetLabelPositionModifNotif() const { return _labelMoved; }

  void ManageSpecModification(const VEXISpecObject_var&, int what) override;

private:
  struct Reference;
  struct Watched {
    VEXISpecObject_var feature;
    VEXIKyMaxDeviationOp_var deviation;
    double maximum = 0; // as last shown
  };

  VEXBody* GetReferenceBody(int position) const; // null possible
  int Locate(const VEXISpecObject_var&) const;   // 0: not watched
  void StopFollowing(const VEXISpecObject_var&); // unless it is watched elsewhere too
  void Measure(int position);
  void HideDeviation(int position);
  double GetLargest() const;
  void ShowReferences() const;

  VEXKyCPPerMesh<std::shared_ptr<Reference>> _references;
  VEXKyCPPerMesh<Watched> _watched;
  VEXVar<VEXDlgLabel> _label;
  const VEXVar<VEXKyNotification> _labelMoved = VEXVar<VEXKyNotification>::Take(new VEXKyNotification);
  unsigned char _isVisible = 1, _isForced = 0, _isFine = 0;
};
