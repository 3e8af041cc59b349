#pragma once

#include "VEXCellHistory.h"
#include "VEXTopOperator.h"

struct VEXBlendSide;

/// A face between two borders that goes on as their supports do. Borders and their ends count from 1.
class VEXTopBlend : public VEXTopOperator {
public:
  VEXTopBlend(VEXGeoFactory*, VEXTopData*, VEXBody* first, VEXBody* second, VEXBody* support1, VEXBody* support2);

  /// 1: isoparametric borders, where the lines across the supports go on as they are; 0: any; 2: as the borders allow.
  void SetType(int type) { _type = type; }
  int GetType(int) const { return _type != 0 && IsIsoparametric() ? 1 : 0; } // as it will be made
  void SetOption(int) {}
  void SetLastOption(int) {}
  /// 1: the side of the blend goes on from that of the support, if there is one; else it leaves at a right angle.
  void SetBorderAngle(int border, int end, int angle);

  /// The signs that do not twist the surface: ends are paired by the least way.
  int GetOrientation(int border);
  void SetOrientation(int border, int orientation);
  int GetDirection(int border); // above 0: laws run from its first end

  void SetContinuity(int border, int level) { At(border).level = level; } // 0 met, 1 tangent, 2 curvature
  void SetTangencyMode(int /*border*/, int) {}
  void SetTangencyTension(int border, VEXLaw* law) { At(border).tension = law; } // 1: as long as the gap
  void SetCurvatureTension(int border, VEXLaw* law) { At(border).push = law; }   // 0: evenly
  void SetTolerance(double tolerance) { _tolerance = tolerance; }
  void SetCoupling(int mode) { _byLength = mode == 3; } // corner with corner; else by the parameters of each edge
  int Run() override;

protected:
  void Report(VEXHDKJournalList* journal) override { _made.Write(journal); }

private:
  struct Border {
    VEXBody_var wire, support;
    int orientation = 0; // 0: as it does not twist
    int level = 0;
    int angles[2] = {1, 1};
    VEXVar<VEXLaw> tension, push;
  };
  Border& At(int border);
  bool IsSecondTurned() const;
  VEXMathPoint FindSecondStart();
  bool IsIsoparametric() const;
  bool LeaveSupports(VEXBlendSide sides[2]);

  Border _borders[2];
  int _type = 2;
  double _tolerance;
  bool _byLength = true;
  VEXCellHistory _made;
};

VEXTopBlend* VEXCreateTopBlend(VEXGeoFactory*, VEXTopData*, VEXBody* first, VEXBody* second, VEXBody* support1,
                               VEXBody* support2);
