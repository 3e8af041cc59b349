#pragma once

#include <optional>

#include "VEXCurve.h"
#include "VEXKyContinuityNotifications.h"
#include "VEXKyTaggedComponent.h"
#include "VEXSurface.h"

/// The place of a continuity tag. A curve or an edge has the first two, at its start and its end.
enum TypeOfBorder { VEXKyBorderLowU = 0, VEXKyBorderHighU = 1, VEXKyBorderLowV = 2, VEXKyBorderHighV = 3 };

/// Tags at the ends of a curve or the sides of a NURBS surface that show which continuity is kept there and let people
/// choose another: 0 none, 1 point, 2 tangent, 3 curvature and, if wanted, 4 G3.
class VEXKyContinuityModification : public VEXClass<VEXKyContinuityModification, VEXKyTaggedComponent> {
public:
  /// "redraw": the view shows it at once; "reverseShift": the tags stand on the inside; "automaticMaximum": no more is
  /// offered than the control points allow; "dashboard": the setting for continuities shows the tags.
  VEXKyContinuityModification(VEXGeometry*, VEXCommand* father, unsigned char redraw, unsigned char reverseShift,
                              unsigned char automaticMaximum, unsigned char dashboard, unsigned char g3);
  /// Without tags until it gets a geometry.
  VEXKyContinuityModification(const VEXCommand* father, const VEXString& name, unsigned char g3);
  VEXKyContinuityModification(const VEXKyContinuityModification&) = delete; // both would end the tags
  ~VEXKyContinuityModification() override;
  HRESULT CleanDependencies();

  /// A surface, a curve or an edge, which stays the caller's. Tags once made for a curve are no more than two.
  void SetGeometry(const VEXGeometry*, unsigned char redraw);
  void SetSurfLim(const VEXSurLimits*, unsigned char redraw); // where the tags stand; null: at the surface's own

  void SetContinuities(int, int, int, int, unsigned char redraw);
  void GetContinuities(int&, int&, int&, int&) const;
  void SetMinimumContinuities(int, int, int, int); // -1: no limit
  void SetMaximumContinuities(int, int, int, int);

  /// Other texts. When there are fewer than continuities, they are those of the last ones.
  void Set(const VEXUnicodeString* displayed, const VEXUnicodeString* items, int count, unsigned char redraw);
  void Set(TypeOfBorder, const VEXUnicodeString* displayed, const VEXUnicodeString* items, int count,
           unsigned char redraw);
  // When the setting for continuities shows the tags, this is only kept.
  void SetVisibility(int inU, int inV, unsigned char redraw) { SetVisibility(inU, inU, inV, inV, redraw); }
  void SetVisibility(int, int, int, int, unsigned char redraw);
  void SetColor(unsigned int);

  int GetBorderSender() const { return _borderSender; } // the tag that changed last
  VEXNotification* GetContinuityModifNotification() const { return _modified; }
  VEXNotification* GetContinuityPreactivateNotification() const { return _preactivated; }

protected:
  std::vector<VEXKy3DTextOption*> GetTags() const override;
  int GetIndexOffset() const { return _offset; }

private:
  struct Border {
    VEXVar<VEXKy3DTextOption> tag;
    int value = 0, minimum = -1, maximum = -1, isVisible = 1;
    VEXMathPoint position;
    VEXMathDirection shift{1, 0, 0};
  };
  VEXKyContinuityModification(VEXCommand* father, const VEXString& name, unsigned char redraw,
                              unsigned char reverseShift, unsigned char automaticMaximum, unsigned char dashboard,
                              unsigned char g3);
  void AddTag(int which);
  void Word(Border&, const VEXUnicodeString* displayed, const VEXUnicodeString* items, int count, unsigned char redraw);
  void LimitChoice(Border&) const;
  void ShowTags(unsigned char redraw);
  void Refresh(unsigned char redraw);
  void FindPlaces();
  void FindPlacesOnSurface(const VEXSurface*);
  void FindPlacesOnCurve(const VEXCurve*, const VEXCrvParam& start, const VEXCrvParam& end);
  void UpdateMaxIndex();
  void CallbackModify(VEXCommand*, VEXNotification*, void* which);
  void CallbackPreactivation(VEXCommand*, VEXNotification*, void*);

  static int _Counter;
  const unsigned char _redraw, _reverseShift, _automaticMaximum, _dashboard;
  const int _levels;
  Border _borders[4];
  Texts _items, _displayed; // of new tags
  int _offset = 0;          // the continuity of the first item
  int _borderSender = 0;
  VEXVar<VEXGeometry> _geometry;
  std::optional<VEXSurLimits> _limits;
  const VEXNotification_var _modified = VEXNotification_var::Take(new VEXKyContinuityModifNotification),
                            _preactivated = VEXNotification_var::Take(new VEXKyContinuityPreactivateNotification);
};
