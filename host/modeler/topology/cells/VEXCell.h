#pragma once

#include <optional>
#include <vector>

#include "VEXGeoFactory.h"

class VEXBody;
class VEXCell;
class VEXDomain;
class VEXEdge;
class VEXFace;
class VEXLoop;
class VEXVertex;
using VEXCell_var = VEXVar<VEXCell>;
using VEXListPtrVEXCell = VEXListPtr<VEXCell>;
using VEXListPtrVEXEdge = VEXListPtr<VEXEdge>;
using VEXListPtrVEXFace = VEXListPtr<VEXFace>;
using VEXListPtrVEXVertex = VEXListPtr<VEXVertex>;
using VEXListValVEXCell_var = VEXListVal<VEXCell_var>;

/// Walks cells; the caller deletes it.
class VEXCellIterator {
public:
  struct Entry {
    VEXCell* cell;
    VEXLoop* loop;
  };
  explicit VEXCellIterator(std::vector<Entry> cells) : _cells(std::move(cells)) {}
  VEXCell* Next(VEXLoop** loop = nullptr); // null at the end
  void Reset(VEXCell* after = nullptr);

private:
  std::vector<Entry> _cells;
  std::size_t _next = 0;
};

/// A piece of topology: a vertex, an edge, a face, a volume. Cells are shared by domains and bodies; a cell has a fixed
/// sense against its own geometry, orientation belongs to the domain that holds it.
class VEXCell : public VEXClass<VEXCell, VEXGeometry> {
public:
  static constexpr unsigned TypeCode = 0x08010004;

  virtual int GetDimension() const = 0;
  virtual VEXGeometry* GetGeometry(short* sense = nullptr) const = 0; // null possible
  int GetState() const { return GetContainer() ? 0 : 1; }             // 1: removed
  virtual int IsInfinite() const { return 0; }
  int IsExact() const { return _exact; }
  void SetExact(int exact) { _exact = exact; }

  VEXCellIterator* CreateBoundaryIterator() const;
  void GetUsers(const VEXBody*, VEXListPtrVEXCell&) const;        // one dimension up; null body: everywhere
  void GetSupportCells(const VEXBody*, VEXListPtrVEXCell&) const; // lowest cells of the body that carry it
  int BelongsTo(const VEXBody*) const;                            // as a cell or as a border
  int BelongsTo(const VEXDomain*) const;
  void GetCommonBorder(const VEXCell*, VEXListPtrVEXCell&) const;
  virtual void GetCentre(VEXMathPoint&) const = 0; // a point inside the face, on the edge

  // For the modeler.
  virtual std::vector<VEXCellIterator::Entry> GetBorders() const { return {}; } // each once
  const VEXKernelRef& GetShape() const { return _shape; } // written from the cell, and its name in the kernel
  void SetShape(const VEXKernelRef& shape) { _shape = shape; }
  std::uint64_t& ShapeSeen() const { return _shapeSeen; } // the change count at which the shape was written
  double GetTolerance() const { return _tolerance; }      // of the shape at least
  void SetTolerance(double tolerance) { _tolerance = tolerance; }
  const std::vector<VEXDomain*>& GetDomains() const { return _domains; }
  std::vector<VEXCell*> GetUserCells() const;
  void LoseUser(int mode, VEXHDKJournalList*); // the journal is told when that was the last one

protected:
  friend class VEXDomain;
  std::vector<VEXDomain*> _domains; // that list it
  VEXKernelRef _shape;

private:
  int _exact = 0;
  mutable std::uint64_t _shapeSeen = 0;
  double _tolerance = 1e-7;
};

class VEXVertex : public VEXClass<VEXVertex, VEXCell> {
public:
  static constexpr unsigned TypeCode = 0x08010005;
  explicit VEXVertex(VEXPoint* point = nullptr) : _own(point) {}

  int GetDimension() const override { return 0; }
  VEXGeometry* GetGeometry(short* sense = nullptr) const override; // the point that gathers all its points
  VEXPoint* GetPoint() const;
  VEXMathPoint GetMathPoint() const;
  // End 1 start, -1 end.
  VEXPointOnEdgeCurve* GetPointOnEdge(const VEXEdge*, short end) const;
  void SetPointOnEdge(VEXEdge*, short end, VEXCurve*, const VEXCrvParam&);
  VEXCurve* GetParam(const VEXEdge*, VEXCrvParam&, short end = 2) const; // 2: whichever it is
  short GetSide(const VEXEdge*) const;
  void GetCentre(VEXMathPoint& point) const override { point = GetMathPoint(); }
  void GetBoundingBox(VEXMathBox& box) const override { box = VEXMathBox(GetMathPoint(), GetMathPoint()); }
  std::uint64_t GetChangeCount() const override;
  void NeedOwnPoint(); // of a vertex that stands alone

protected:
  unsigned GetTypeCode() const override { return TypeCode; }
  void Enter() override;
  void Leave(int mode, VEXHDKJournalList*) override;

private:
  friend class VEXEdge;
  friend class VEXCell;
  VEXPoint_var _own;
  mutable VEXVar<VEXMacroPoint> _gathered;
  std::vector<VEXEdge*> _edges;
};
using VEXVertex_var = VEXVar<VEXVertex>;

class VEXEdge : public VEXClass<VEXEdge, VEXCell> {
public:
  static constexpr unsigned TypeCode = 0x08011005;
  /// The vertices at the low and the high parameter of its geometry.
  VEXEdge(VEXVertex* atLow, VEXVertex* atHigh, double low, double high, short sense = 1);
  ~VEXEdge() override;

  int GetDimension() const override { return 1; }
  VEXGeometry* GetGeometry(short* sense = nullptr) const override { return GetCurve(sense); }
  VEXEdgeCurve* GetCurve(short* sense = nullptr) const; // null possible
  VEXVertex* GetStartVertex() const { return _sense > 0 ? _ends[0].vertex : _ends[1].vertex; }
  VEXVertex* GetEndVertex() const { return _sense > 0 ? _ends[1].vertex : _ends[0].vertex; }
  void GetParams(VEXCrvParam& start, VEXCrvParam& end) const; // the larger one first when the sense is -1
  double GetLength() const;
  VEXMathVector GetTangent(const VEXCrvParam&) const; // along its own direction
  short GetSide(const VEXFace*) const; // its orientation in the face's loop; 0 when it is no border of it
  VEXPCurve* GetPCurve(const VEXFace*, short side = 0, VEXCrvParam* start = nullptr, VEXCrvParam* end = nullptr) const;
  void SetPCurve(VEXFace*, VEXPCurve*, short side);
  void SetCurve(VEXCurve*, short sense, VEXVertex*, VEXVertex*);
  void GetBox(const VEXFace*, VEXSurLimits&) const;
  int GetContinuity(const VEXEdge*, const VEXVertex*, double angle) const; // 0 apart, 1 met, 2 tangent

  void GetCentre(VEXMathPoint&) const override;
  void GetBoundingBox(VEXMathBox&) const override;
  std::uint64_t GetChangeCount() const override;
  std::vector<VEXCellIterator::Entry> GetBorders() const override;

  // For the modeler.
  void SetSense(short sense) { _sense = sense; }
  short GetSense() const { return _sense; }
  /// The curves that it has from now on. Across a seam there are two on one surface, be it the border of one face or of
  /// two: some are passed backwards, against the edge's geometry, by the face that they belong to.
  void SetMembers(const VEXListPtrVEXCurve&, std::vector<const VEXCurve*> passedBackwards = {});
  bool IsPassedBackwards(const VEXCurve* member) const;
  VEXPCurve* FindCurve(const VEXSurface*, bool isPassedForwards) const; // null possible
  void SetRange(double low, double high);

protected:
  unsigned GetTypeCode() const override { return TypeCode; }
  void Enter() override;
  void Leave(int mode, VEXHDKJournalList*) override;

private:
  friend class VEXVertex;
  struct End {
    VEXVertex_var vertex;
    double param = 0;
    mutable VEXVar<VEXPointOnEdgeCurve> point;
    mutable std::uint64_t pointAt = 0;
  };
  const End& GetEnd(short end) const { return _ends[(end > 0) == (_sense > 0) ? 0 : 1]; }
  void SetEnds(VEXVertex* atLow, VEXVertex* atHigh);
  void FollowKnots() const;

  End _ends[2];
  short _sense;
  mutable VEXVar<VEXSimCurve> _curve;
  std::vector<const VEXCurve*> _passedBackwards;
  mutable std::optional<std::pair<double, double>> _knots; // the first and the last when its parameters were given
};
using VEXEdge_var = VEXVar<VEXEdge>;

class VEXFace : public VEXClass<VEXFace, VEXCell> {
public:
  static constexpr unsigned TypeCode = 0x08012005;
  explicit VEXFace(VEXSurface*, short sense = 1);
  ~VEXFace() override;

  int GetDimension() const override { return 2; }
  VEXGeometry* GetGeometry(short* sense = nullptr) const override { return GetSurface(sense); }
  VEXSurface* GetSurface(short* sense = nullptr) const;
  void SetSurface(VEXSurface*, short sense);
  void GetLimits(VEXSurLimits&) const; // its own parameter box; may throw
  int IsInfinite() const override { return _loops.empty(); }

  int GetNumberOfDomains() const { return static_cast<int>(_loops.size()); }
  VEXLoop* GetDomain(int i) const; // from 1, the outer one first
  void AddDomain(VEXDomain*, int = 1);
  void RemoveDomain(VEXDomain*, int = 1);
  VEXEdge* GetNextEdge(const VEXEdge*) const; // round its loop
  VEXEdge* GetPreviousEdge(const VEXEdge*) const;
  VEXFace* GetNeighbour(const VEXEdge*, const VEXBody*) const;
  double GetAngle(const VEXFace*, const VEXEdge*, const VEXCrvParam&) const; // radians, 0 tangent
  int EvalNormal(const VEXSurParam&, VEXMathDirection&) const;               // 1 done; the sense is applied

  void GetCentre(VEXMathPoint&) const override;
  void GetBoundingBox(VEXMathBox&) const override;
  std::uint64_t GetChangeCount() const override;
  std::vector<VEXCellIterator::Entry> GetBorders() const override;

protected:
  unsigned GetTypeCode() const override { return TypeCode; }
  void Enter() override;
  void Leave(int mode, VEXHDKJournalList*) override;

private:
  VEXEdge* Step(const VEXEdge*, int by) const;
  VEXSurface_var _surface;
  short _sense;
  std::vector<VEXVar<VEXLoop>> _loops;
};
using VEXFace_var = VEXVar<VEXFace>;

/// What faces enclose.
class VEXVolume : public VEXClass<VEXVolume, VEXCell> {
public:
  static constexpr unsigned TypeCode = 0x08013005;
  explicit VEXVolume(std::vector<VEXVar<VEXDomain>> shells);
  ~VEXVolume() override;
  int GetDimension() const override { return 3; }
  VEXGeometry* GetGeometry(short* = nullptr) const override { return nullptr; }
  const std::vector<VEXVar<VEXDomain>>& GetShells() const { return _shells; }
  void GetCentre(VEXMathPoint&) const override;
  void GetBoundingBox(VEXMathBox&) const override;
  std::uint64_t GetChangeCount() const override;
  std::vector<VEXCellIterator::Entry> GetBorders() const override;

protected:
  unsigned GetTypeCode() const override { return TypeCode; }
  void Enter() override;
  void Leave(int mode, VEXHDKJournalList*) override;

private:
  std::vector<VEXVar<VEXDomain>> _shells;
};
