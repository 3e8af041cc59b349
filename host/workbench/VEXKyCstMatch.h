#pragma once

#include <memory>
#include <optional>

#include "VEXBody.h"
#include "VEXFeatureFace.h"
#include "VEXIKyCstMatch.h"
#include "VEXIMfBRep.h"
#include "VEXKyCstMatchedShape.h"

class VEXAnalyticMatchSurface;

/// Keeps a border of a NURBS surface on an edge, or at right angles to a plane, and an end of a NURBS curve on a
/// vertex. Each update runs all constraints of the source together, on its shape as somebody else has left it, so that
/// updates do not add up.
class VEXKyCstMatch : public VEXFeatureFace<VEXKyCstMatch, VEXIKyCstMatch> {
public:
  static constexpr const char* Extends = "KyCstMatchFeature";
  static constexpr int CstType = 20;
  static VEXStartUp& StartUp();

  void SetElements(const VEXISpecObject_var& source, const VEXISpecObject_var& target, int continuity);
  VEXISpecObject_var GetElement(int i) const; // 1 source, 2 target
  void Build();                               // moves the source; VEXError leaves it as it is

  void GetBloc(VEXBaseUnknown_var&) override;
  void GetFirstElement(VEXBaseUnknown_var&) override;
  void GetSecondElement(VEXBaseUnknown_var&) override;
  HRESULT GetSourceSide(int&) override;
  void GetSourceSupport(VEXBaseUnknown_var&) override;
  void GetAlternativeTarget(VEXBaseUnknown_var&, int) override {}
  void GetTargetSupport(VEXBaseUnknown_var&, int target) override;
  void GetPlaneTarget(unsigned char&) override;
  void GetFirstExtraElement(VEXBaseUnknown_var&) override {}
  void GetSecondExtraElement(VEXBaseUnknown_var&) override {}
  void GetSecondContinuity(int& mask) override { mask = _continuity; }
  void GetFirstContinuity(int&) override {}
  void GetPartly(int&) override {}
  void GetPartlyParameters(double&, double&) override {}
  void GetBasicSurface(unsigned char&) override {}
  void AfterApply(int) override {} // the source has been announced already
  void GetTargetElementFlag(int&) override;
  void GetGapMode(int&) override {}
  void GetFeatures(VEXListValVEXISpecObject_var&) override;

private:
  // Attributes
  static constexpr const char *First = "FirstElement", *Second = "SecondElement", *SourceSupport = "SourceSupport",
                              *TargetSupport = "TargetSupport", *Features = "Features";
  VEXISpecObject_var Read(const char* attribute) const;
  VEXISpecObject_var MakeSupport(const VEXIMfBRep_var& element);
  template <class Cell> VEXVar<Cell> Find(const char* attribute) const { // null: not one cell, or of another kind
    VEXListValVEXCell_var cells;
    if (const VEXIMfBRep_var element(Read(attribute)); element)
      element->GetCells(VEXISpecObject_var(), cells);
    return cells.Size() == 1 ? VEXVar<Cell>(cells[1]) : VEXVar<Cell>();
  }
  VEXGeoFactory& Factory() const;
  struct Border;
  std::optional<Border> FindBorder() const; // that is matched; none where it isn't one of a NURBS surface
  VEXNurbsCurve* FindCurve() const;
  VEXGeometry* FindSource() const; // one of these
  int GetLevel() const;            // of the highest continuity
  bool HasElements() const;
  bool IsBelowInactiveNode() const;
  bool IsPassedOver() const; // by updates, for a while
  using Matches = std::vector<const VEXKyCstMatch*>;
  Matches GetHolders(const VEXGeometry* source) const;
  bool IsReplacedBy(const VEXKyCstMatch*) const;

  void RecordShape();
  VEXKyCstMatchSeen See(bool isShared) const;
  void MatchSource();
  template <class Nurbs> void Rework(Nurbs* source);
  static void MatchTogether(const Matches& running, const Matches& holders, VEXNurbsSurface* trial,
                            const VEXKyCstMatch*& failed);
  static void MatchTogether(const Matches& running, const Matches& holders, VEXNurbsCurve* trial,
                            const VEXKyCstMatch*& failed);
  std::unique_ptr<VEXAnalyticMatchSurface> MakeMatch(VEXNurbsSurface* trial, const Matches& holders) const;
  void Match(VEXNurbsCurve* trial, const Matches& holders) const;

  int _continuity = 0;
  static inline int _made = 0;
  const int _number = ++_made;
  int _turn = 0; // when it was updated last; 0 never
};
