#pragma once

#include <vector>

#include "VEXCell.h"
#include "VEXTopData.h"

/// Cells of a domain, each once; the caller deletes it.
class VEXCellHashTable {
public:
  explicit VEXCellHashTable(std::vector<VEXCell*> cells) : _cells(std::move(cells)) {}
  VEXCell* Next(VEXCell* after) const; // null is before the first
  int Size() const { return static_cast<int>(_cells.size()); }

private:
  std::vector<VEXCell*> _cells;
};

/// A list of cells, each with an orientation. Several bodies may hold it.
class VEXDomain : public VEXClass<VEXDomain, VEXGeometry> {
public:
  static constexpr unsigned TypeCode = 0x08100003;
  explicit VEXDomain(short dimension) : _dimension(dimension) {}
  ~VEXDomain() override;

  short GetDimension() const { return _dimension; }
  int GetNumberOfCells() const { return static_cast<int>(_cells.size()); }
  VEXCell* GetCell(int i) const;                  // from 1; null past the last
  short GetCellOrientation(int i) const;          // 1 or -1
  short GetCellOrientation(const VEXCell*) const; // 0 for a stranger
  void AddCell(VEXCell*, int = 1, short orientation = 1);
  void RemoveCell(VEXCell*);
  short GetOrientation() const { return _orientation; }
  void Invert();                                        // turns every cell orientation
  VEXCellHashTable* GetCells(int dimension = -1) const; // with borders; null when none

  void GetBoundingBox(VEXMathBox&) const override;
  std::uint64_t GetChangeCount() const override;
  const std::vector<VEXBody*>& GetBodies() const { return _bodies; }
  VEXCell* GetOwner() const { return _owner; } // the cell that this domain bounds, or null
  void SetOwner(VEXCell* owner) { _owner = owner; }
  int IsIn(const VEXBody*) const;
  std::vector<VEXCell*> Collect(int dimension) const; // -1 all; highest dimension first, each once

protected:
  unsigned GetTypeCode() const override { return TypeCode; }
  void Enter() override;
  void Leave(int mode, VEXHDKJournalList*) override;

private:
  friend class VEXBody;
  struct Entry {
    VEXCell_var cell;
    short orientation;
  };
  short _dimension, _orientation = 1;
  std::vector<Entry> _cells;
  std::vector<VEXBody*> _bodies;
  VEXCell* _owner = nullptr;
};
using VEXDomain_var = VEXVar<VEXDomain>;
using VEXListPtrVEXDomain = VEXListPtr<VEXDomain>;

class VEXVertexInVolume : public VEXClass<VEXVertexInVolume, VEXDomain> {
public:
  VEXVertexInVolume() : VEXClass(short(0)) {}
};

class VEXWire : public VEXClass<VEXWire, VEXDomain> {
public:
  static constexpr unsigned TypeCode = 0x08113005;
  VEXWire() : VEXClass(short(1)) {}
  void GetExtremities(VEXVertex*& start, VEXVertex*& end) const; // both null when closed
  int GetNumberOfVertices() const;
  VEXVertex* GetVertex(int rank) const; // from 1, along the wire
  int GetRank(const VEXVertex*) const;  // 0 for a stranger

protected:
  unsigned GetTypeCode() const override { return TypeCode; }

private:
  std::vector<VEXVertex*> Vertices() const;
};
using VEXWire_var = VEXVar<VEXWire>;
using VEXListPtrVEXWire = VEXListPtr<VEXWire>;

class VEXShell : public VEXClass<VEXShell, VEXDomain> {
public:
  VEXShell() : VEXClass(short(2)) {}
  int Locate(const VEXFace*, short& orientation) const; // 0: not in it
};

/// A closed border of a face.
class VEXLoop : public VEXClass<VEXLoop, VEXDomain> {
public:
  explicit VEXLoop(int location = 1) : VEXClass(short(1)), _location(location) {}
  int GetLocation() const { return _location; } // 1 outer
  VEXFace* GetFace() const { return static_cast<VEXFace*>(GetOwner()); }

private:
  int _location;
};

/// A body: domains of cells. Bodies share cells and domains.
class VEXBodyDuplicate;
class VEXBody : public VEXClass<VEXBody, VEXGeometry> {
public:
  static constexpr unsigned TypeCode = 0x08000004;
  VEXBody() = default;
  ~VEXBody() override;

  int GetNumberOfDomains() const { return static_cast<int>(_domains.size()); }
  VEXDomain* GetDomain(int i) const;                         // from 1; null past the last
  VEXDomain* CreateDomain(int dimension, int = 3, int = 3);  // made, not yet added
  void AddDomain(VEXDomain*, int = 3);                       // twice counts once
  void RemoveDomain(VEXDomain*);                             // it lives on
  void GetAllCells(VEXListPtrVEXCell&, int dimension) const; // each once, always in the same order
  void GetAllCells(VEXListPtrVEXCell&) const;
  int GetDimension() const; // the highest of its domains; -1 when empty
  void Complete();          // builds the kernel shape; VEXError on a fault
  VEXBodyDuplicate* CreateDuplicate(const VEXBody* source, VEXTopData*);
  /// 0 unless set: a mark of a state that callers ask for.
  int IsExact() const { return _exact; }
  void SetExact(int exact) { _exact = exact; }

  void GetBoundingBox(VEXMathBox&) const override;
  std::uint64_t GetChangeCount() const override;

  VEXVertex* AddVertex(VEXPoint*); // for the modeler: alone in a new domain

protected:
  unsigned GetTypeCode() const override { return TypeCode; }
  void Enter() override;
  void Leave(int mode, VEXHDKJournalList*) override;

private:
  std::vector<VEXDomain_var> _domains;
  std::vector<VEXDomain_var> _made; // by CreateDomain, not yet added
  int _exact = 0;
};
using VEXBody_var = VEXVar<VEXBody>;
using VEXListPtrVEXBody = VEXListPtr<VEXBody>;
using VEXListValVEXBody_var = VEXListVal<VEXBody_var>;

struct VEXTopBodyTools {
  /// Dimension 0: free ends of wires; 1: edges with one face, no seams.
  static void GetDomainBoundingCells(const VEXDomain*, int dimension, VEXListPtrVEXCell&);
  static void GetDomainBoundingCells(const VEXBody*, int dimension, VEXListPtrVEXCell&);
};
