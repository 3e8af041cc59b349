#pragma once

#include "VEXIKyDatumFactory.h"
#include "VEXKyBaseComponent.h"
#include "VEXKySetOfCPs.h"
#include "VEXSurface.h"

class VEXKyCPDialog;

/// Lets people edit the control points of one element, in a window of its own: a feature, or a bare surface, for which
/// it keeps a datum. The father writes what changes into the feature, or has Update write it into the datum.
class VEXKyCP : public VEXClass<VEXKyCP, VEXKyBaseComponent> {
public:
  VEXKyCP(VEXCommand* father, const VEXString& name, std::uint64_t dialogStyle, unsigned char orderManipulation,
          unsigned char continuityManipulation, unsigned char orderUndoStacking);
  VEXKyCP(const VEXKyCP&) = delete; // both would end the set and the window
  ~VEXKyCP() override;
  HRESULT CleanDependencies();

  HRESULT SetSelection(const VEXISpecObject_var&); // in place of what was edited; a datum of a surface goes
  HRESULT SetSelection(VEXSurface*);               // the datum of a surface before it stays in the part
  HRESULT GetSelection(VEXISpecObject_var&) const;
  /// Brings the datum up to date, with apply 1 to what the hand has made of its control points.
  HRESULT Update(unsigned char apply);
  HRESULT GetModifiedFeature(VEXISpecObject_var&, VEXMathGridOfPoints&) const; // both untouched when none is modified

  /// Of the four borders: 0 free, 1 point, 2 tangent, 3 curvature.
  HRESULT SetContinuityLevels(short first, short second, short third, short fourth);
  HRESULT SetSymmetryPlane(const VEXISpecObject_var&);
  void UpdateSpecBezierModification(const VEXISpecObject_var&);
  HRESULT SaveSettings();

  using VEXKyBaseComponent::SetShowMode;
  HRESULT SetShowMode(unsigned char) override; // with the window
  HRESULT Enable(VEXCommand*, VEXNotification*) override;
  HRESULT Disable(VEXCommand*, VEXNotification*) override;

  // What the father hears
  VEXNotification* GetBeginModifyNotification() const { return _begin; }
  VEXNotification* GetModifyNotification() const { return _modify; }
  VEXNotification* GetEndModifyNotification() const { return _end; }
  VEXNotification* GetOrderModifyNotification() const { return _order; }
  VEXNotification* GetDiaOKNotification() const { return _ok; }
  VEXNotification* GetDiaCANCELNotification() const { return _cancel; }

  void BeginModifyCB(VEXCommand*, VEXNotification*, void*) { Tell(_begin); }
  void ModifyCB(VEXCommand*, VEXNotification*, void*) { Tell(_modify); }
  void EndModifyCB(VEXCommand*, VEXNotification*, void*) { Tell(_end); }
  void OrderModifyCB(VEXCommand*, VEXNotification*, void*) { Tell(_order); }
  void OKCB(VEXCommand*, VEXNotification*, void*) { Tell(_ok); }
  void CANCELCB(VEXCommand*, VEXNotification*, void*) { Tell(_cancel); }

private:
  void Tell(VEXNotification* event) { SendNotification(GetFather(), event); }
  void Edit(const VEXISpecObject_var&);
  HRESULT CreateDatum(VEXBody*, VEXISpecObject_var& datum) const;

  VEXVar<VEXKySetOfCPs> _set;
  VEXVar<VEXKyCPDialog> _dialog;
  unsigned char _dialogShown = 1; // whenever the component is enabled
  VEXIKyDatumFactory_var _datumFactory;
  VEXISpecObject_var _datum, _element;
  const VEXNotification_var _begin, _modify, _end, _order, _ok, _cancel;
};
