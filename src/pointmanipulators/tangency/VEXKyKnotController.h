#pragma once

#include "VEXBody.h"
#include "VEXGeoFactory.h"
#include "VEXKyNotification.h"
#include "VEXKyPointTranslator.h"
#include "VEXKyTangencyManip.h"

/// Two borders side by side, each with two knots that slide along it. A border that lies on a surface also has
/// tensions, across it in the surface, and curvatures, along the normal: one for each knot or one in the middle of
/// them. The father hears one notification of everything that people change, and asks what it was.
///
/// Borders count from 0, and so do the knots of each.
class VEXKyKnotController : public VEXClass<VEXKyKnotController, VEXCommand> {
public:
  /// Bits of what is shown and of what was changed.
  enum Kind : unsigned { Knot = 2, Inversion = 4, Tension = 8, Curvature = 16, AngleMode = 32 };

  VEXKyKnotController(VEXCommand* father, VEXGeoFactory*);
  ~VEXKyKnotController() override;
  void CleanDependencies(); // without knots; the borders stay

  // In this order: knots, number of tangencies, borders, and what is to be seen.
  void SetNumberOfKnots(int);                      // always two
  void SetManipStatus(unsigned kinds, int status); // status 1: one tangency for both knots
  /// The border is the first edge of a wire. Mode 2 only places anew what is shown. 0 done, 1 not.
  int UpdateSupport(int support, VEXBody* wire, unsigned mode);
  void SetTangentToBorder(unsigned char* flags); // whose tensions, made from now on, offer named angles
  void DisplayManip(unsigned kinds);
  void HideManip(unsigned kinds);

  void SetShowMode(int noShow);
  /// For each border 1: nothing, 2 or 4: tensions, 8 or 16: curvatures too.
  void ShowTensor(const int* levels);
  void DashbordDependence(int enable);
  void ResetTensions();
  /// 1: each pair of knots is brought to where the other border lies beside its own, 0: back to the ends.
  void ProjectLimits(int project);

  // 1: found
  unsigned char GetPosition(int support, int knot, VEXCrvParam&) const;
  unsigned char GetTension(int support, int index, unsigned kind, double&); // 0.2 to 5, a curvature -4 to 4
  unsigned char GetAngle(int support, int index, int& mode) const;          // 0 free, 1 tangent, 2 normal
  VEXMathPoint* GetRelativePosition(int support, double ratio);             // between the knots
  // What was changed last
  void GetSelection(int* pair) const { std::copy(_Selection, _Selection + 2, pair); } // border and knot
  unsigned GetCurrentModifiedManip() const { return _ModifiedManip; }
  static VEXKyNotification* GetModifyNotification() { return _NOTIF_coupling; }

private:
  struct KnotOnBorder {
    VEXCrvParam param;
    VEXKyPointTranslator* translator = nullptr; // while it is shown
  };
  struct Handle {
    VEXKyTangencyManip* manip = nullptr; // while it is shown
    double value = 0.5;
  };
  struct Support {
    VEXEdge_var edge;
    VEXCurve_var curve;
    VEXCrvLimits limits; // of the edge
    std::vector<KnotOnBorder> knots;
    Handle tensions[2], curvatures[2];
    double orientation = 1;
    unsigned char isTangentToBorder = 1;
    VEXMathPoint relativePoint;

    VEXCrvParam GetBetween(double ratio) const; // the knots
    void SetKnots();                            // to the ends
  };
  struct Frame { // at a place of a border that lies on a surface
    VEXMathPoint point;
    VEXMathDirection tangent, normal;
  };

  double GetTolerance() const;
  Frame GetFrame(const Support&, int index) const;
  template <class F> void ForEachHandle(F call);
  void UpdateManipulator(int support, int force, unsigned kinds);
  void UpdateKnots(int support, bool onNewEdge, bool isShown);
  void UpdateTangencies(int support, Kind, bool isShown);
  VEXKyTangencyManip* MakeTangency(int support, int index, Kind);

  void ModifyManipCB(VEXCommand* from, VEXNotification*, void* change);
  void TakeKnot(const VEXKyPointTranslator&);
  void InvertPartner(int index);

  static const VEXVar<VEXKyNotification> _NOTIF_coupling; // one for all

  VEXGeoFactory_var _Factory;
  Support _supports[2];
  VEXListValVEXUnicodeString _AngleModeTitles, _AngleModeTexts;
  unsigned _DisplayMask = 1, _ModifiedManip = 1;
  int _Selection[2] = {};
  int _KnotCount = 0, _ManipCount = 0, _ManipStatus = -1;
};
