#pragma once

#include "VEXKyPointTranslator.h"

/// The two ends of a range on a curve feature, dragged by hand. Ratios are parts of the curve's length from its start.
/// An end that would cross the other one, or what has to stay inside the range, goes back where it was. Where the other
/// one rests at the seam of a closed curve, the hand can draw an end past it: they change their roles.
class VEXKyLimitPoints : public VEXCommand {
public:
  VEXKyLimitPoints(VEXCommand* father, const VEXISpecObject_var& support);
  ~VEXKyLimitPoints() override;
  void CleanDependencies(); // nothing happens any more

  void SetSupport(const VEXISpecObject_var&);                              // all of it is the range then
  void SetLimits(double low, double high);                                 // what lies between stays inside the range
  void SetPosition(const VEXMathPoint& first, const VEXMathPoint& second); // in any order, as the next
  void SetPosition(double first, double second);
  void GetPosition(VEXMathPoint& first, VEXMathPoint& second) const { first = _first.point, second = _second.point; }
  void SetShowMode(int visible); // an end that cannot move stays hidden
  VEXKyNotification* GetLPModifNotif() const { return _modified; }
  VEXNotifPropagationMode AnalyseNotification(VEXCommand* sender, VEXNotification*) override;

private:
  struct End {
    VEXVar<VEXKyPointTranslator> translator;
    VEXMathPoint point;
    double ratio = 0;
    bool canMove = false;

    double GetRatio() const; // where the hand has it
    void Accept();
    void PutBack();
    void Show(bool shown) const;
  };
  VEXBody_var GetWire() const;
  void ModifyManipulators();
  void ModifyTranslatorCB(VEXCommand*, VEXNotification*, void*);
  void ChooseEnd(const VEXCommand* translator);

  VEXISpecObject_var _support;
  VEXGeoFactory_var _factory; // null once it is cleaned
  End _first, _second;
  double _lowLimit = 1, _highLimit = 0; // the first end stays below, the second above
  double _way = 0;                      // of the hand from the seam, with all its turns
  bool _isShown = true, _isClosed = false;
  const VEXVar<VEXKyNotification> _modified = VEXVar<VEXKyNotification>::Take(new VEXKyNotification);
};
