#pragma once

#include "VEXCldCell.h"

/// A cloud of points, made of cells that other clouds may hold too.
class VEXCldBody : public VEXClass<VEXCldBody, VEXCldGenEntity> {
public:
  static constexpr unsigned TypeCode = 0x0D000002;

  void AddCell(VEXCldCell*);                                     // twice counts once
  void Close();                                                  // all cells are there
  void Update() { Change(); }                                    // what is derived from the cloud is made anew
  void GetCells(VEXListPtrVEXCldCell&, int kind, int = 1) const; // in order; a set of another kind counts by its scans

  /// The nearest point of the cloud. 0: it has none, and nothing is written.
  int ProjectPoint(const VEXMathPoint&, VEXMathPoint& nearest, void* = nullptr, int = 1, double = 0.0) const;

  std::vector<Run> GetRuns() const override { return GetRunsOf(_cells); }
  std::uint64_t GetChangeCount() const override { return GetChangeCountWith(_cells); }

protected:
  unsigned GetTypeCode() const override { return TypeCode; }
  void Enter() override;
  void Leave(int mode, VEXHDKJournalList*) override;

private:
  friend class VEXGeoFactoryProtected;
  void Keep(VEXCldCell*); // made for this body; goes with it, added or not

  std::vector<VEXCldCell_var> _cells;
  std::vector<VEXCldCell_var> _made; // and not added yet
};
using VEXCldBody_var = VEXVar<VEXCldBody>;
using VEXListPtrVEXCldBody = VEXListPtr<VEXCldBody>;
