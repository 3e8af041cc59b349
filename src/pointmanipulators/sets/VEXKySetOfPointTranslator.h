#pragma once

#include "VEXKyPointTranslator.h"

/// Owns points that are moved by hand and passes on what they tell, with the one that did. Positions count from 1.
class VEXKySetOfPointTranslator : public VEXCommand {
public:
  explicit VEXKySetOfPointTranslator(VEXCommand* father); // the steps go by the father's name
  VEXKySetOfPointTranslator(VEXCommand* father, VEXString& settingsSuffix);
  ~VEXKySetOfPointTranslator() override { RemoveAll(); }

  /// Puts a new point at a position, or behind the last one with -1 or a position that is not there yet. Answers where
  /// it is, -1 when it was refused. It is the current one then.
  int Add(VEXMathPoint&, VEXMathDirection* d1, VEXMathDirection* d2, int position);
  int Add(VEXBody* wire, double ratio, int position);
  int Add(VEXCurve*, VEXCrvParam&, int position);
  int Add(VEXSurface*, VEXSurParam&, int position);
  int Add(VEXKyPointTranslator*, int position); // its father is this set

  void Modify(int position, VEXMathPoint&, VEXMathDirection* d1, VEXMathDirection* d2);
  void Modify(int position, VEXCrvParam&);
  void Modify(int position, VEXSurParam&);
  void ModifyCurrent(VEXMathPoint& point, VEXMathDirection* d1, VEXMathDirection* d2) {
    Modify(_current, point, d1, d2);
  }
  void ModifyCurrent(VEXCrvParam& param) { Modify(_current, param); }
  void ModifyCurrent(VEXSurParam& param) { Modify(_current, param); }

  void RemoveTranslator(int position); // the last of the others is the current one then
  void RemoveLast() { RemoveTranslator(GetNumberOfTranslator()); }
  void RemoveAll();
  void CleanDependencies();

  VEXKyPointTranslator* GetTranslator(int position) const; // null outside
  VEXKyPointTranslator* GetCurrentTranslator() const { return GetTranslator(_current); }
  int GetCurrentIndex() const { return _current; } // 0 without points
  int GetNumberOfTranslator() const { return static_cast<int>(_translators.size()); }
  int GetSensitivity() const { return _isVisible; }
  void SetCurrentState(int mask, int on); // see VEXKyPointTranslator::State
  void InvertSensitivity();               // hides all, or shows them again; nothing without points

  VEXKyBeginPointTranslatorModification* GetBeginModifyNotification() const { return _beginModify; }
  VEXKyPointTranslatorModification* GetModifyNotification() const { return _modify; }
  VEXKyEndPointTranslatorModification* GetEndModifyNotification() const { return _endModify; }
  VEXKySelectPointTranslator* GetSelectionNotification() const { return _selection; }
  VEXKyPreactivatePointTranslator* GetPreactivateNotification() const { return _preactivate; }
  VEXKyEndPreactivatePointTranslator* GetEndPreactivateNotification() const { return _endPreactivate; }
  VEXKyContextualMenuNotification* GetContextualMenuNotification() const { return _contextualMenu; }

private:
  template <class Notification> using Own = VEXVar<Notification>;
  template <class Notification> static Own<Notification> Make() { return Own<Notification>::Take(new Notification); }

  static bool IsWelcome(int position) { return position == -1 || position > 0; }
  int AddOn(VEXGeometry*, int position); // null: free
  void Relay(VEXCommand* translator, VEXNotification*, void* own);
  void TransEditedCB(VEXCommand* translator, VEXNotification*, void*);

  VEXString _settingsSuffix;
  std::vector<VEXVar<VEXKyPointTranslator>> _translators;
  int _current = 0;
  bool _isVisible = true;
  const Own<VEXKyBeginPointTranslatorModification> _beginModify = Make<VEXKyBeginPointTranslatorModification>();
  const Own<VEXKyPointTranslatorModification> _modify = Make<VEXKyPointTranslatorModification>();
  const Own<VEXKyEndPointTranslatorModification> _endModify = Make<VEXKyEndPointTranslatorModification>();
  const Own<VEXKySelectPointTranslator> _selection = Make<VEXKySelectPointTranslator>();
  const Own<VEXKyPreactivatePointTranslator> _preactivate = Make<VEXKyPreactivatePointTranslator>();
  const Own<VEXKyEndPreactivatePointTranslator> _endPreactivate = Make<VEXKyEndPreactivatePointTranslator>();
  const Own<VEXKyContextualMenuNotification> _contextualMenu = Make<VEXKyContextualMenuNotification>();
};
