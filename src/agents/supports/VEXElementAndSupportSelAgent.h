#pragma once

#include <memory>

#include "VEXElemAndSuppAcquType.h"
#include "VEXIKyAgentExtraFilter.h"
#include "VEXKyCircleText.h"
#include "VEXKySupportImages.h"
#include "VEXPHKUIFeatureAgent.h"

class VEXFace;
class VEXFeatAndSuppGraphicPath;
class VEXKy3DWireArcLimitsRep;
class VEXKy3DWireSurfaceRep;
class VEXKyMultiSegmentBodyRep;

/// Waits for a point with the curves that carry it, or for a curve with its surfaces. Images tell whether there is one
/// or several; a right click then offers them by name round the picked point, and the one under the mouse is seen
/// alone.
///
/// The agent can also make the curve: where a face is clicked, a line of constant parameter runs through that point.
class VEXElementAndSupportSelAgent : public VEXClass<VEXElementAndSupportSelAgent, VEXPHKUIFeatureAgent> {
public:
  /// Options are those of the search for supports, and VEXKyOffersAnotherSupport.
  VEXElementAndSupportSelAgent(const VEXString& name, VEXElemAndSuppAcquType, unsigned options, unsigned long mode,
                               std::uint64_t behaviour, unsigned long extra);
  VEXElementAndSupportSelAgent(const VEXElementAndSupportSelAgent&) = delete;
  ~VEXElementAndSupportSelAgent() override;

  HRESULT GetAgentValue(VEXPathElement*&) const; // no references added
  HRESULT GetAgentListOfValues(VEXSO*&) const;
  HRESULT SetAgentValueToSelect(VEXPathElement*, int valued); // 0: only shown, as if pointed at
  HRESULT SetAgentListOfValuesToSelect(VEXSO*, int valued);
  HRESULT SetAgentFilter(const VEXIKyAgentExtraFilter_var&);
  void SetPointAcquisition();
  void SetCurveAcquisition();
  HRESULT SetIsoparametricCurveCreationMode(unsigned char on); // the line seen beforehand follows the mouse
  HRESULT GetIsoparametricCurveCreationMode(unsigned char& on) const;
  HRESULT GetModifierKey(int& key) const;
  HRESULT GetSelection(VEXSO*&) const;               // a new set; null without a value
  unsigned char GetPointOnSpec(VEXMathPoint&) const; // where the value was picked, in the part
  void CleanUpDependencies();

  void RequestDelayedDestruction() override;
  void InitializeAcquisition() override;
  VEXStatusChangeRC Activate(VEXCommand*, VEXNotification*) override;
  VEXStatusChangeRC Desactivate(VEXCommand*, VEXNotification*) override;
  VEXStatusChangeRC Cancel(VEXCommand*, VEXNotification*) override;
  void* DecodeNotification(VEXCommand*, VEXNotification*) override;
  void PutIntoPSO() override;
  void PutIntoHSO() override;
  void RemoveFromHSO() override;
  VEXPathElement* PrecheckPath(VEXPathElement*) override;
  VEXPathElement* CheckPath(VEXPathElement*, int mode) override;
  VEXPathElement* ProcessPath(VEXPathElement*, int mode) override;

private:
  void SetTypes(std::initializer_list<const char*>);
  bool TakesOne() const { return (GetBehavior() & 0x20020000) == 0x20000; }
  bool NotGoodDimension(VEXPathElement*) const;
  bool Offers(const VEXFeatAndSuppGraphicPath&) const;
  void TellSupports(VEXFeatAndSuppGraphicPath&);

  VEXVar<VEXFeatAndSuppGraphicPath> LookAt(VEXGraphicPathElement&);

  // Values
  VEXPathElement_var WithSupports(VEXPathElement*) const; // a feature path; others stay as they are
  VEXPathElement_var ProcessExplicit(VEXPathElement* support, int mode);
  void ProcessPathForSupports(VEXSO&);
  VEXPathElement_var ImportSupport(VEXISpecImportManager&, VEXPathElement*);

  // The menu of supports
  static std::vector<VEXUnicodeString> GetTexts(const std::vector<VEXPathElement_var>& supports);
  void BuildImageMenu(VEXSO& candidates);
  void AddImageItem(VEXPathElement*, const VEXUnicodeString& text, int position, int count);
  void AddExplicitSelectionItem(int position);
  void Listen(VEXKyCircleText&, void* number);
  void RemoveImageMenu(bool keepsElement = false);
  void ForgetQuestion(); // which support is meant
  void SetMenuHidden(bool);
  void ShowGeometry(VEXPathElement*);
  void EndHoverOfItem();
  void HighlightSupportCB(VEXCommand*, VEXNotification*, void* number);
  void EndHighlightSupportCB(VEXCommand*, VEXNotification*, void* number);
  void SelectSupportCB(VEXCommand*, VEXNotification*, void* number);

  // Lines of constant parameter
  struct PickedFace;
  bool IsoDecodePickPath(VEXPathElement*, PickedFace&) const;
  bool SelectIsopar(VEXPathElement*);
  bool IsoCreatePrevisualization(const PickedFace&);
  VEXPathElement_var CreateIsopar(VEXPathElement*) const;
  void HideIsopar();

  VEXElemAndSuppAcquType _type;
  const unsigned _options;
  const std::uint64_t _givenBehaviour;
  bool _isMenuShown = false, _isExplicitRequested = false, _createsIsopar = false, _isIsoparShown = false,
       _isMoving = false, _isBesideCorner = false;
  VEXVar<VEXFeatAndSuppGraphicPath> _element;  // picked last
  VEXVar<VEXFeatAndSuppGraphicPath> _lookedAt; // the one under the moving mouse, with all its supports
  VEXIKyAgentExtraFilter_var _filter;
  VEXISO_var _interactiveSet;
  VEXPSO_var _preselectedSet;
  VEXKySupportImages _images;
  VEXVar<VEXKyMultiSegmentBodyRep> _isopar;

  VEXMathPoint _anchor; // where the element was picked, in the part
  struct Item {
    VEXPathElement_var support; // null: another one is to be picked
    std::unique_ptr<VEXKyCircleText> text;
  };
  std::vector<Item> _items;
  unsigned _answeredIn = 0; // the event that chose a text or closed the menu: what lies below is not meant
  std::vector<VEXPathElement_var> _candidates;
  Item* _hovered = nullptr;
  VEXKyLoneCandidate _alone;
  VEXVar<VEXKy3DWireSurfaceRep> _surface; // a candidate that is no feature
  VEXVar<VEXKy3DWireArcLimitsRep> _curveEnds;
};
