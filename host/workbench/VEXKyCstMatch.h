#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string_view>

#include "VEXBody.h"
#include "VEXFeatureFace.h"
#include "VEXIKyCstMatch.h"
#include "VEXIMfBRep.h"
#include "VEXKyCstMatchedShape.h"
#include "VEXSurfaceSide.h"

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
  void GetPartly(int&) override;
  void GetPartlyParameters(double&, double&) override;
  void GetBasicSurface(unsigned char&) override;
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
  VEXEdge* FindStraightOn(const VEXListPtrVEXEdge&) const;
  /// Several where an opening has cut it.
  template <class Cell> std::vector<VEXVar<Cell>> FindPieces(const char* attribute) const {
    VEXListValVEXCell_var cells;
    if (const VEXIMfBRep_var element(Read(attribute)); element)
      element->GetCells(VEXISpecObject_var(), cells);
    std::vector<VEXVar<Cell>> pieces(cells.begin(), cells.end());
    std::erase(pieces, nullptr);
    return pieces;
  }
  template <class Cell> VEXVar<Cell> Find(const char* attribute) const { // null: it is gone, or of another kind
    const std::vector<VEXVar<Cell>> pieces = FindPieces<Cell>(attribute);
    return pieces.empty() ? VEXVar<Cell>() : pieces.front();
  }
  template <class Cell, class Carrier> struct Carried {
    VEXVar<Cell> cell;
    VEXVar<Carrier> by; // null possible
  };
  template <class Cell, class Carrier>
  Carried<Cell, Carrier> FindCarried(const char* attribute, const char* support) const;
  VEXGeoFactory& Factory() const;
  struct Border { // a side of a surface, of which an element is a piece at least
    VEXSurface* surface;
    VEXSurfaceSide side;
    VEXPLine* CreateLine(VEXGeoFactory&, VEXSurface* on) const; // from corner to corner
    double GetSpan() const;                                     // between these
  };
  std::optional<Border> FindBorder(const char* element) const; // none: no side of a surface
  std::optional<Border> LookForBorder(const char* element) const;
  VEXNurbsSurface* FindSurface() const;               // whose side is matched
  VEXNurbsCurve* FindCurve() const;                   // whose end is
  VEXGeometry* FindSource() const;                    // one of these
  int GetLevel() const;                               // of the highest continuity
  VEXSpecObject* GetOwner(const char* element) const; // null possible
  bool IsInPart(const char* element) const;
  [[noreturn]] void RefuseTarget(const char* reason) const;
  bool IsBelowInactiveNode() const;
  bool IsPassedOver() const; // by updates, for a while
  using Matches = std::vector<const VEXKyCstMatch*>;
  Matches FindMatches() const; // all that hold the feature of the source, or follow it
  Matches GetHolders(const Matches& all, const VEXGeometry* source) const;
  bool IsLedBy(const VEXSpecObject*) const;
  bool IsAcross(const VEXKyCstMatch&, const char* element) const;
  int GetLevelAcross(const Matches& all, const Matches& holders, int kept) const;
  bool IsOnBorderOf(const VEXKyCstMatch&) const;
  bool IsShared(const VEXCell* border) const;
  bool HasNeighboursThere() const;
  bool LeavesNeighbours(const VEXNurbsSurface& made) const;
  bool IsReplacedBy(const VEXKyCstMatch*) const;

  void SeeWhatIsMeant();
  void SeeSenseOfPart() const;
  std::function<void()> KeepShape() const;
  void RecordShape();
  VEXKyCstMatchSeen See() const;
  void MatchSource(const Matches& all);
  template <class Nurbs> class Turn;
  template <class Nurbs> void MatchUntilItRests(Nurbs& source, const Matches& all);
  std::unique_ptr<VEXAnalyticMatchSurface> MakeMatch(VEXNurbsSurface* trial, const Matches& all, const Matches& holders,
                                                     int mostLevel) const;
  VEXAnalyticMatchSurface* MakeMatch(VEXPLine* border) const; // with the target
  std::unique_ptr<VEXAnalyticMatchSurface> KeepTarget(VEXNurbsSurface* trial, VEXNurbsSurface* as, int mostLevel) const;
  struct Stretch {
    VEXVar<VEXCurve> curve; // null: it is no edge
    VEXCrvLimits limits;
    double GetSpan() const;
    double GetRatio(const VEXCrvParam&) const; // 0 at its low end, 1 at the high one
  };
  Stretch FindBetweenPieces(const char* element) const;
  struct Part { // of the target, told by ratios of its range, so that it stays whatever becomes of that
    double from = 0, to = 1;
    bool isReversed = false; // against the side of the source
  };
  Stretch FindTarget() const { return FindTarget(_part); }
  Stretch FindTarget(const std::optional<Part>&) const; // none: all of it
  std::optional<Part> FindPartBeside(const Border& source) const;
  bool IsPieceMeant(const char* element, double span) const;
  void MatchEnd(VEXNurbsCurve* trial, const Matches& all, const Matches& holders, int mostLevel) const;

  using Borders = std::map<std::pair<const VEXKyCstMatch*, std::string_view>, std::optional<Border>>; // of elements
  static inline Borders* _found = nullptr; // while a constraint is updated, so that it looks for them once

  int _continuity = 0;
  static inline int _made = 0;
  const int _number = ++_made;
  bool _meansPieceOfSource = false, _meansPieceOfTarget = false; // not the side that it belongs to
  mutable std::optional<Part> _part;                             // of the target, beside which the source lies
  bool _hasSource = false;                                       // when it was last looked for
  bool _isAtWork = false;                                        // since its first update that found one
};
