#pragma once

#include "VEXKy3DMeshLinesRep.h"
#include "VEXKyCPContinuityModification.h"
#include "VEXKyCPHarmonizationPlanesRep.h"
#include "VEXKyCPInflexionRep.h"
#include "VEXKyCPUVIdentificator.h"
#include "VEXKyOrderManipulator.h"
#include "VEXKySetOfPTs.h"

/// The control points of a curve or surface with the lines between them. A point, a row or a column is dragged by one
/// handle; tags show the orders and continuities. For the rest see its owner, the set of control points.
///
/// What is picked is a point (row, column) or a line: (row, -1) or (-1, column). Where on the line tells its reference
/// index: k between k and k + 1, near k; -k between k and k - 1, near k.
class VEXKyCPMesh : public VEXClass<VEXKyCPMesh, VEXKySetOfPTs> {
public:
  enum LineKind { Point = 0, Row = 1, Column = 2 };

  VEXKyCPMesh(VEXCommand* father, unsigned char showOrderTags, unsigned char showContinuityTags,
              unsigned char stackTransactions, unsigned char withSnapRep);
  ~VEXKyCPMesh() override;
  void CleanDependancies() override;

  HRESULT SetSupport(const VEXISpecObject_var&);
  using VEXKySetOfPTs::SetPosition;
  HRESULT SetPosition(const VEXMathGridOfPoints&) override;

  // The tags. Continuities: -1 free, 0 point, 1 tangent, 2 curvature, 3 the next order; a curve has the first two.
  HRESULT GetOrderValues(int& u, int& v) const;
  HRESULT SetOrderValues(int u, int v);
  HRESULT GetContinuityValues(int&, int&, int&, int&) const;
  HRESULT SetContinuityValues(int, int, int, int, int silent);
  /// What was shown before a change of order that has just been undone, if the feature never had it.
  bool TakeFormerNet(VEXMathGridOfPoints& net) { return _orders && _orders->TakeFormerNet(net); }
  void SetMaximumContinuities(int, int, int, int);
  void SetMinimumContinuities(int, int, int, int);
  VEXNotification* GetOrderNotification() const { return _orders ? _orders->GetDegreeModifNotification() : nullptr; }
  VEXNotification* GetContinuityNotification() const {
    return _continuities ? _continuities->GetContinuityModifNotification() : nullptr;
  }
  VEXNotification* GetResetReferenceNotification() const { return _resetReference; }

  // What is taken
  HRESULT GetManipulatedLineKind(int& kind) const;
  HRESULT GetReferenceIndices(int& row, int& column) const;
  /// The direction that the hand follows, for all points that go along; false: it goes freely. Where two arrows are the
  /// two ways along one line, either stands for the same: the way from the point under the hand to the next one. The
  /// grid is that of the press.
  bool GetLeadingDirection(const VEXMathGridOfPoints&, VEXMathVector&, short& index) const;
  HRESULT SetManipulationFilter(int); // see VEXKyManipulationFilter

  /// From now on, whether the place where a law begins to die away is marked: the point under the hand.
  void SetMaximumLoadPointShowMode(unsigned char on) { _targetMode = on; }

  // Aids; E_FAIL once the mesh is cleaned
  HRESULT ShowInflexions(unsigned char on);
  HRESULT ShowHarmonizationPlanes(unsigned char on);
  HRESULT SetHarmonizationPlaneMode(unsigned char on, int mode);
  HRESULT SetHarmonizationPlaneIndices(unsigned char on, int row, int column, int otherRow, int otherColumn);

  HRESULT Enable(VEXCommand*, VEXNotification*) override;
  HRESULT Disable(VEXCommand*, VEXNotification*) override;
  HRESULT SetShowMode(unsigned char mode, int kinds, unsigned char apply, unsigned char) override;
  HRESULT SetShowMode(unsigned char) override;
  HRESULT RemoveDashboardReaction(int mask) override;
  HRESULT GetGridForRemoteComputation(VEXMathGridOfPoints&, VEXKyManipulationFilter&) override;

  HRESULT CreateHighlightSnapRep(VEX3DRep*&) override;
  HRESULT CreateSelectSnapRep(VEX3DRep*&) override;
  HRESULT ComputeSnap() override;
  /// While the change is told: whether each point went a way of its own.
  bool IsPuttingLine() const { return _isPuttingLine; }

  HRESULT CustomizeContextualMenu(VEXDlgContextualMenu*) override;
  HRESULT CreateMainRep(const VEXMathGridOfPoints&, VEX3DRep*&) override;
  HRESULT ModifyMainRep(const VEXMathGridOfPoints&) override;
  HRESULT ComputePTPosition(const VEXMathGridOfPoints&, int row, int column, VEXMathPoint&) override;
  HRESULT ComputePTPosition(const VEXMathPlane&, const VEXMathPoint& mouse, VEXMathPoint&, int& row,
                            int& column) override;
  HRESULT ComputeManipulationDirections(int row, int column, VEXKyPTSupportType, VEXMathVector*& directions,
                                        short& count) override;
  HRESULT UpdateColorFromSupport() override;
  /// What of the grid lies nearest to the mouse.
  virtual HRESULT ComputeClosestPoint(const VEXMathPlane&, const VEXMathPoint& mouse, const VEXMathGridOfPoints&,
                                      VEXMathPoint&, int& row, int& column, double& squareDistance,
                                      VEXKyManipulationFilter, int& referenceRow, int& referenceColumn);

protected:
  /// The points of a picked segment, the one at which it was picked first. Outside the grid E_FAIL or, when it may
  /// slide, the last segment of the line.
  HRESULT GetSegment(const VEXMathGridOfPoints&, int row, int column, VEXMathPoint& near, VEXMathPoint& far,
                     bool slides = false) const;
  VEXKy3DMeshLinesRep* GetLines(int direction) const { return _lines[direction]; }

private:
  template <class F> void ForEachTag(F) const; // that takes part
  template <class F> void ForEachAid(F) const;
  HRESULT ShowNet(unsigned char mode);
  void HighlightPicked(int row, int column, unsigned char on) const;
  void PublishPicked(const VEXMathPoint&, int row, int column);
  void ComputeSegmentDirections(int row, int column, VEXMathVector* directions, short& count) const;
  bool HasLineTowards(const VEXMathGridOfPoints&, int index) const;
  HRESULT ComputeElementDirectionsOfSegment(int row, int column, VEXKyPTSupportType, VEXMathVector* directions,
                                            short& count) const;

  bool IsLineSnapped() const;
  std::vector<VEXMathPoint> GetLineToSnap() const;
  std::vector<VEXMathPoint> GetTargetsOf(const std::vector<VEXMathPoint>& line) const; // in its order; none: nothing

  void AddOrderItems(VEXDlgContextualMenu*);
  void ModifyOrder(VEXCommand*, VEXNotification*, void* what);
  void ModifyContinuity(VEXCommand* sender, VEXNotification*, void*);
  void KeepContinuitiesAtEnds() const;
  void ForwardToFather(VEXCommand*, VEXNotification*, void*);
  void TellResetReference(VEXCommand*, VEXNotification*, void*);
  VEXBody_var GetSupportBody() const;

  VEXKy3DMeshLinesRep* _lines[2] = {}; // along V: one for each row; along U: one for each column
  int _lineKind = Point;
  bool _isPuttingLine = false;
  VEXKyManipulationFilter _filter = VEXKyPointsOnly;
  int _segmentRow, _segmentColumn; // reference indices
  VEXISpecObject_var _feature;
  VEXVar<VEXKyOrderManipulator> _orders;
  VEXVar<VEXKyCPContinuityModification> _continuities;
  const unsigned char _showOrderTags, _showContinuityTags;
  std::unique_ptr<VEXKyCPInflexionRep> _inflexions = std::make_unique<VEXKyCPInflexionRep>();
  std::unique_ptr<VEXKyCPHarmonizationPlanesRep> _planes = std::make_unique<VEXKyCPHarmonizationPlanesRep>();
  VEXVar<VEXKyCPUVIdentificator> _directions;
  VEXKyResetReferenceNotification* _resetReference = new VEXKyResetReferenceNotification;
};
