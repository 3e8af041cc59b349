#pragma once

#include "VEXKy3DTextOption.h"
#include "VEXKySettingEar.h"

/// Labels a feature that was picked with its role in the command. A curve on a surface has a second tag, by which
/// people choose how it is continuous there: 0 point, 1 tangent, 2 curvature. The father is told and decides.
class VEXKyIdentificator : public VEXClass<VEXKyIdentificator, VEXCommand> {
public:
  /// Mode 2 gives the label a menu of check items; above 2 there is no label.
  VEXKyIdentificator(VEXCommand* father, const VEXISpecObject_var&, int mode);
  ~VEXKyIdentificator() override;
  void CleanDependencies();

  /// As many shown texts as there are items; without items the label keeps its own.
  void SetIdentificator(const VEXUnicodeString* shownTexts, const int* backgrounds, int shownCount,
                        const VEXUnicodeString* itemTexts, int itemCount);
  void SetIdTagPosition(const VEXMathPoint&, const VEXMathDirection&); // in the part; beside it along the direction
  void SetContTagPosition(const VEXMathPoint&, const VEXMathDirection&);
  void SetAsDominant(unsigned char);
  unsigned char IsDominant() const { return _isDominant; }
  void SetBreakOptions(int mode, VEXRawCollint& checkedItems);

  void SetContinuity(int continuity);
  int GetContinuity() const; // -1 where there is none to choose
  void SetContinuityAuthorizationMode(unsigned char authorized);
  void ImposePointContinuity(unsigned char impose);
  void SetContVisibilityMode(unsigned char visible); // as far as the settings show continuities

  void SetHighlightMode(unsigned char on); // of the label
  void SetShowModeOfLabel(unsigned char show);

  // The feature itself. What is temporary lasts until the next reset.
  void SetElementShowMode(unsigned char show, unsigned char temporary);
  void ResetTemporaryProperties();
  void AddToHSO();
  void GetSpec(VEXISpecObject_var& feature) const { feature = _feature; }

  VEXNotification* GetDominanceModifNotif() const { return _dominanceChosen; }
  VEXNotification* GetContinuityModifNotif() const { return _continuityChosen; }

private:
  void MakeLabel(int mode);
  void MakeContinuityTag();
  void OfferContinuities(int count);
  void ShowContinuity(bool);

  void ModifyDominance(VEXCommand*, VEXNotification*, void*);
  void ModifyContinuity(VEXCommand*, VEXNotification*, void*);
  void ModifyContextMenu(VEXCommand*, VEXNotification*, void*);
  void ContDisplayModified(const char*, void*, VEXNotification*, void*, int);

  static int _counter;
  const VEXISpecObject_var _feature;
  const VEXVar<VEXKyGlobalUserSettings> _settings;
  VEXKySettingEar _settingsEar;
  VEXVar<VEXKy3DTextOption> _label, _continuity; // no label in some modes
  bool _isDominant = false;
  bool _isPointImposed = false, _isContinuityOffered = false;
  const VEXNotification_var _dominanceChosen = VEXNotification_var::Take(new VEXKyImageActivateNotif),
                            _continuityChosen = VEXNotification_var::Take(new VEXKy3DTextOptionModified);
  const VEXVar<VEXKyImageContextNotif> _itemChosen = VEXVar<VEXKyImageContextNotif>::Take(new VEXKyImageContextNotif);
};
