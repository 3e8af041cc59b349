#pragma once

#include "VEXTopOperator.h"

/// What the converters of edges and of faces into splines have in common. Without a tolerance the result is exact where
/// there is an exact form of the same pace; with one it is polynomial, unless it has only to be cut back. Nothing
/// results when the tolerance cannot be held. A setting answers 0 when it is taken.
class VEXTopNurbsConversion : public VEXTopOperator {
public:
  int SetTolerance(double tolerance);
  int SetContinuity(int); // 0 to 2 derivatives run through the joints that are made
  int SetOption(int) { return 0; }
  int GetReport(int& exact) const; // 1 when all of the result is

protected:
  struct Bounds { // 0: none
    int degree = 0, arcs = 0;
    int GetDegree() const { return degree > 0 ? degree : usualDegree; }
    int GetArcs(int usual) const { return arcs > 0 ? arcs : usual; }
    int Allow(int itsDegree, int itsArcs) const {
      return (degree == 0 || itsDegree <= degree) && (arcs == 0 || itsArcs <= arcs);
    }
  };
  static int Bound(int& bound, int value); // 0 when it is one

  VEXTopNurbsConversion(VEXGeoFactory*, VEXTopData*, VEXBody*);
  bool IsListed(const VEXCell*) const;
  bool IsPolynomialWanted() const { return _tolerance > 0; }
  double GetTolerance() const { return _tolerance > 0 ? _tolerance : GetFactory()->GetResolution(); }
  void Report(VEXHDKJournalList*) override;
  void Note(VEXCell* from, VEXCell* to) { _made.emplace_back(from, to); }
  void Start();
  void TakeAlone() { _alone = true; } // the result is the only listed cell

  static constexpr int usualDegree = 5;
  VEXBody_var _body;
  std::vector<VEXCell_var> _cells; // none: all
  int _continuity = 2;
  bool _exact = true, _alone = false;

private:
  double _tolerance = 0;
  std::vector<std::pair<VEXCell_var, VEXCell_var>> _made;
};
