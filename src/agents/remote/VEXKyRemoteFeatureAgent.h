#pragma once

#include "VEXISpecObject.h"
#include "VEXKyAutoDetectAcquType.h"
#include "VEXKyAutoDetectResult.h"
#include "VEXKyAutoDetective.h"
#include "VEXKyOnTheFlyFeatureAgent.h"

class VEXViewer;

/// Takes a curve (type 0) or a face (type 1) of a feature, of all that lie under the mouse the one whose detected place
/// is nearest to the pick, or nearest to the eye, as the user wants it. Its value knows the support too.
class VEXKyRemoteFeatureAgent
    : public VEXClass<VEXKyRemoteFeatureAgent, VEXKyOnTheFlyFeatureAgent, VEXKyFeatureImportAgent> {
public:
  /// With the check only modifiable features are taken; without it, none that has no end.
  VEXKyRemoteFeatureAgent(const VEXString& name, VEXKyAutoDetectAcquType type, unsigned char flag,
                          unsigned char modifiableCheck, std::uint64_t reserved, unsigned long filterFlags,
                          unsigned long extraFlags);
  ~VEXKyRemoteFeatureAgent() override;
  HRESULT CleanDependancies();

  void* DecodeNotification(VEXCommand* sender, VEXNotification*) override;
  VEXPathElement* PrecheckPath(VEXPathElement*) override;
  VEXPathElement* ProcessPath(VEXPathElement*, int mode) override;
  void PutIntoPSO() override;
  VEXStatusChangeRC Desactivate(VEXCommand*, VEXNotification*) override;
  VEXStatusChangeRC Cancel(VEXCommand*, VEXNotification*) override;
  void InitializeAcquisition() override;
  HRESULT GetSelection(VEXSO*&) override; // E_FAIL without a value

  void HideArrow();
  void SetArrowVisibility(unsigned char visible);
  void SetCurveSubElementOnly() { _takesWiresOnly = 1; }

  // What is never taken.
  void SetSupportToAvoid(const VEXISpecObject_var&); // in place of all others; null: none
  void AddSupportToAvoid(const VEXISpecObject_var&);
  void RemoveSupportToAvoid(const VEXISpecObject_var&);
  void SetListOfSupportToAvoid(const VEXListValVEXISpecObject_var& features) { _avoided = features; }

  void SetMainCommand(VEXCommand* command) { _mainCommand = command; } // hears of each element that could be taken
  VEXNotification* GetHighlighModifiedNotif() const { return _highlightModified; }

private:
  struct Candidate {
    VEXVar<VEXKyAutoDetectResult> result;
    VEXKyAutoDetective_var detective;
    double distance;
  };
  class Ruler;
  class Wall;

  std::vector<VEXPathElement_var> FindPathsUnder(VEXCommand* sender, VEXNotification*);
  Candidate Detect(VEXPathElement*, VEXMathPoint& picked, const Ruler&);
  void Take(Candidate);
  void EndDetective();
  void EndHover();
  void EndMarks(); // arrow and cursor
  bool IsTakeable(const VEXISpecObject_var&) const;
  void ViewerCloses(const char*, void*, VEXNotification*, void*, int);

  VEXKyAutoDetective_var _detective; // of the value
  const VEXKyAutoDetectAcquType _type;
  const unsigned char _modifiableCheck;
  unsigned char _isArrowVisible = 1, _takesWiresOnly = 0;
  VEXListValVEXISpecObject_var _avoided;
  VEXNotification* _highlightModified;
  VEXCommand* _mainCommand = nullptr;
  VEXViewer* _viewer; // null once it has closed
};
using VEXKyRemoteFeatureAgent_var = VEXVar<VEXKyRemoteFeatureAgent>;
