#pragma once

#include "VEX3DBagRep.h"
#include "VEXBody.h"
#include "VEXKy3DISO.h"
#include "VEXKyBaseComponent.h"

/// What is shown of each feature; a mask.
enum VEXKyDressUpType {
  VEXKyDressUpControlPoints = 1, // of its spline surfaces, without faces of its curves
  VEXKyDressUpSegments = 2       // the polynomial pieces of the whole body
};

/// Shows the control points of the features that a command works on for as long as it runs, and with them what the
/// settings for such passing displays ask for: free borders, segmentation, parameter lines. It follows the features.
class VEXKyControlPointsDisplayManager : public VEXClass<VEXKyControlPointsDisplayManager, VEXKyBaseComponent> {
public:
  explicit VEXKyControlPointsDisplayManager(VEXCommand* father);
  VEXKyControlPointsDisplayManager(const VEXKyControlPointsDisplayManager&) = delete; // both would end the display
  ~VEXKyControlPointsDisplayManager() override;
  void Init();  // nothing is seen before the user's settings have had SetControlPointShowMode(1, 1)
  void Clean(); // shows nothing any more; more than once is no harm

  void AddSpecToDisplay(const VEXISpecObject_var&);
  void RemoveSpecToDisplay(const VEXISpecObject_var&);
  void SetDressUpType(VEXKyDressUpType type) { _dressUpType = type; } // of what is built from now on

  HRESULT GetVisibilityStatus(unsigned char& visible) const override;
  void ManageDashboard(unsigned char now) override;
  void ManageSpecModification(const VEXISpecObject_var&, int what) override;

private:
  /// What is shown of a feature: one bag for each setting, within that of the feature.
  struct Shown {
    VEXVar<VEX3DBagRep> whole, controlPoints, segments, freeBorders, segmentation, isoCurves;
    VEXBody_var body; // which the reps read
  };
  Shown Build(const VEXISpecObject_var&) const;
  static void AddControlPoints(VEXBody*, VEX3DBagRep*);
  void ManageHideShow();

  VEXKy3DISO_var _displayed;
  VEXVar<VEX3DBagRep> _main;
  std::vector<Shown> _shown; // in the order of the features
  VEXKyDressUpType _dressUpType = VEXKyDressUpControlPoints;
  VEXGraphicAttributeSet _segmentLook;
};
