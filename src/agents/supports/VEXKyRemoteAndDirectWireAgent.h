#pragma once

#include "VEXKyOnTheFlyFeatureAgent.h"
#include "VEXKySupportImages.h"

class VEXKyAutoDetective;
class VEXKyRaiseAmbiguityRequestNotif;

/// Takes a wire with the surface that carries it: one that is picked, or the border of a face next to the mouse. An
/// image beside the mouse tells whether a picked wire has one support or several; with several a right click asks the
/// command to let people choose.
class VEXKyRemoteAndDirectWireAgent
    : public VEXClass<VEXKyRemoteAndDirectWireAgent, VEXKyOnTheFlyFeatureAgent, VEXKyFeatureImportAgent> {
public:
  /// Options are those of the search for supports, and 8: a right click asks for a sole support too.
  VEXKyRemoteAndDirectWireAgent(const VEXString& name, unsigned options);
  ~VEXKyRemoteAndDirectWireAgent() override;
  void CleanUpDependencies();

  void* DecodeNotification(VEXCommand* sender, VEXNotification*) override;
  VEXPathElement* CheckPath(VEXPathElement*, int mode) override;
  VEXPathElement* ProcessPath(VEXPathElement* detected, int) override { return VEXPathElement_var(detected).Give(); }
  void PutIntoPSO() override;
  VEXStatusChangeRC Desactivate(VEXCommand*, VEXNotification*) override;
  void InitializeAcquisition() override;

  void GetAllSupports(VEXSO*&) const; // of the wire picked last, with a reference; null possible
  VEXMathPoint GetMousePosition() const { return _onTheFlyPoint; }
  VEXPathElement* GetDefaultSupportValue() const; // the value's first support; no reference added, null possible

private:
  static unsigned char IsMonoDim(VEXPathElement*);
  VEXPathElement_var TakeWire(VEXPathElement&);
  VEXPathElement_var DetectWire(VEXPathElement&);
  VEXPathElement_var MakeResult(VEXPathElement& wire, VEXPathElement* support) const;
  void HideFeedback();

  const unsigned _options;
  VEXVar<VEXKyAutoDetective> _detective;
  VEXSO_var _supports;
  VEXPathElement_var _lookedAt;              // the wire under the moving mouse, whose supports these are
  VEXKyRaiseAmbiguityRequestNotif* _request; // null after the clean-up
  VEXKySupportImages _images;
  bool _isMoving = false;
  bool _asksForChoice = false; // over the wire under the mouse
};
