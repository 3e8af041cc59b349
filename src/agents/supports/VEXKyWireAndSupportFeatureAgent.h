#pragma once

#include "VEXISpecImportManager.h"
#include "VEXMathPoint.h"
#include "VEXStateCommand.h"
#include "VEXXSO.h"

class VEXKyCircleTextMenu;
class VEXKyFeatureImportAgent;
class VEXKyRemoteAndDirectWireAgent;

/// Gets a wire together with the surface that carries it. Where several do, a right click offers them round the mouse;
/// another one can be picked.
class VEXKyWireAndSupportFeatureAgent : public VEXClass<VEXKyWireAndSupportFeatureAgent, VEXStateCommand> {
public:
  /// Options are those of the search for supports, and 8: another surface can be picked.
  VEXKyWireAndSupportFeatureAgent(const VEXString& name, unsigned long featurizationMode, std::uint64_t,
                                  unsigned options);
  ~VEXKyWireAndSupportFeatureAgent() override;

  VEXPathElement* GetEdge() const { return _wire; } // no references added; null until it is valued
  VEXPathElement* GetSupport() const { return _support; }
  HRESULT GetSelection(VEXSO*&) const; // a new set with the wire
  HRESULT GetModifierKey(int& key) const;

  void BuildGraph() override;
  VEXStatusChangeRC Activate(VEXCommand*, VEXNotification*) override;
  VEXStatusChangeRC Desactivate(VEXCommand*, VEXNotification*) override;
  VEXStatusChangeRC Cancel(VEXCommand*, VEXNotification*) override;
  void InitializeAcquisition() override;
  void CleanUpDependencies();

private:
  unsigned char AcceptValue(void*);
  unsigned char RequestAmbiguityRaising(void*);
  unsigned char ReturnToElementSelection(void*);
  unsigned char GoBackToAmbiguityRaising(void*);
  unsigned char SupportSelectedInMenu(void*);
  unsigned char RequestExplicitSupportSelection(void*);
  unsigned char ReturnToAmbiguityRaising(void*);
  unsigned char CancelAmbiguityRaising(void*);
  unsigned char ExplicitSupportSelected(void*);
  unsigned char IsWireGone(void*);
  unsigned char IsSupportSelected(void*);
  unsigned char IsExplicitSelectionRequest(void*);

  void TakeSupport(VEXPathElement*);
  VEXPathElement_var ProcessPath(VEXPathElement*);
  void SetHighlighted(VEXPathElement*, bool on);
  void DropValues();

  const unsigned long _mode;
  const unsigned _options;
  VEXVar<VEXKyRemoteAndDirectWireAgent> _remoteWire;
  VEXVar<VEXKyCircleTextMenu> _menu;
  VEXDialogState* _choosing = nullptr; // the state in which the menu is open
  VEXDialogAgent_var _clickNotifier;
  VEXVar<VEXKyFeatureImportAgent> _explicitSelect;
  VEXPathElement_var _wire, _support;
  VEXHSO_var _highlighted;
  VEXPathElement _activePath;
  VEXISpecImportManager_var _importManager;
};
