#pragma once

#include <array>
#include <memory>
#include <optional>
#include <vector>

#include "VEXBody.h"
#include "VEXTemporary.h"
#include "VEXTopologicalFill.h"

/// Fills a closed contour that is picked edge by edge, at most 50 of them. Continuities are 1 met, 4 tangent. Edges
/// count from 0. Borders that lie on surfaces are to be met tangentially from the start.
class VEXKyAdvFillOperator {
public:
  explicit VEXKyAdvFillOperator(VEXGeoFactory*);
  VEXKyAdvFillOperator(const VEXKyAdvFillOperator&) = delete;
  VEXKyAdvFillOperator& operator=(const VEXKyAdvFillOperator&) = delete;
  virtual ~VEXKyAdvFillOperator();

  // The contour. Each edge is given with the body and the point where it was picked, then tested.
  void TransformToGeometry(VEXEdge_var&, VEXBody_var&, VEXMathPoint& pick);
  int IsConnexeEdge(); // 1: it goes on from the contour and now belongs to it
  int IsLoopClosed();  // 1
  /// Mode 1, for two edges: a copy of edge 0, then of edge 1, moved to where they close the contour; 2 when nothing is
  /// missing. Other modes: a curve that goes on from the neighbours of both ends. 1 done, 0 not possible.
  int CreateClosingEdge(int mode, int index);
  void UpdateContour(); // takes the last edge back

  // The surface
  int Compute(int option); // 1 and 2: through the central point, once that is known. 1 done, though perhaps not tangent
  int CancelFill();
  VEXBody* GetResultBody() const { return _result; } // the caller's

  /// Of a border that could only be met 1, though the next surface tries again what was set.
  void GetContinuity(int codes[], int n) const;
  void SetContinuity(int code, int index); // of an edge that was filled before
  void GetContinuityPositions(VEXMathPoint points[]) const;
  void SetCentralPoint(VEXMathPoint& point) { _centre = point, _isCentreKnown = true; }
  int GetCentralPoint(VEXMathPoint&);         // 1: it lies on the surface; 0: it was moved there, or there is none
  void GetNormalDirection(VEXMathDirection&); // where the surface has a corner at the central point
  double GetGapData(VEXMathPoint& middle) const { return middle = _gapPoint, _gap; } // of the edge tested last
  double GetMinimumLength() const { return 0.05 * _contour.shortest; }
  int GetSelectionValidity() const { return _isValid; } // 0: the first two edges meet twice
  double GetTolerance() const { return _tolerance; }

private:
  struct Side {
    VEXCurve_var curve;
    VEXBody_var support; // null possible
    VEXCrvParam low, high;
    std::shared_ptr<VEXTemporary<VEXCurve>> made = {}; // of a closing edge

    bool IsOnSurface() const;
    VEXCrvLimits GetLimits() const { return {std::min(low, high), std::max(low, high)}; }
    double GetLength() const;
  };
  struct Picked { // where the sides beside the contour are looked for
    VEXEdge_var edge;
    VEXBody_var body;
    VEXCrvParam start, end; // on the curve of its side
  };
  struct Contour {
    std::vector<Side> sides;
    Picked first, last;
    VEXCrvParam start, freeEnd, pick; // on the first side, on the last, and where that was picked
    double shortest = 0;
    std::optional<std::array<VEXMathVector, 2>> moves; // of the copies that close it
  };
  struct Joint { // of two curves
    VEXCrvParam first, second;
  };
  using Wires = std::vector<VEXTemporary<VEXBody>>;

  std::optional<Joint> FindNearest(const Side&, const Side&);
  int CountMeetings(const Side&, const Side&, Joint&) const;
  static bool AreAtSides(const Joint&, const Side&, const Side&);
  bool Join(Contour&, const Joint&);
  void Accept(Contour);
  void MakeWires();
  VEXTemporary<VEXBody> MakeCentre() const;
  int CloseByCopy(int index);
  int CloseByBlend();
  bool FindMoves();
  void AddClosingSide(VEXCurve*);
  bool IsFull() const { return _contour.sides.size() >= 50; }

  VEXGeoFactory_var _factory;
  double _tolerance;
  Contour _contour;
  std::vector<Contour> _before; // one for each edge that may be taken back
  std::optional<Side> _tested;
  Picked _testedPick;
  VEXCrvParam _pick;
  double _gap = 0;
  VEXMathPoint _gapPoint;
  bool _isValid = true;

  std::shared_ptr<Wires> _wires, _filledWires; // of the closed contour, and those that the fill stands on
  std::unique_ptr<VEXTopologicalFill> _fill;
  VEXBody_var _result;
  struct Continuity {
    int wanted, made = wanted;
  };
  std::vector<Continuity> _continuities;
  std::vector<VEXMathPoint> _positions;
  VEXMathPoint _centre;
  bool _isFilled = false; // the contour as it is now
  bool _isCentreKnown = false;
  VEXMathDirection _normal{1, 0, 0};
};
