#pragma once

#include "VEXCellHistory.h"
#include "VEXPieceToKeep.h"
#include "VEXTopOperator.h"

/// Cuts several shells along wires that lie on them. Faces hang together in a piece as long as the wires do not part
/// them.
class VEXTrimMultiShell : public VEXTopOperator {
public:
  VEXTrimMultiShell(VEXGeoFactory*, VEXTopData*, const VEXListPtrVEXBody& wires, const VEXListPtrVEXBody& shells);
  ~VEXTrimMultiShell() override;
  void SetPiecesToKeep(const VEXListPtrVEXPieceToKeep&); // copies them; without any, all pieces stay
  void SetOption(int) {}
  int Run() override;

  using VEXTopOperator::GetResult; // what is kept, in one body
  /// All pieces of a shell, from 1, as new bodies, each with a record that says where it lies. The records go with the
  /// operator.
  void GetResult(int shell, VEXListPtrVEXBody&, VEXListPtrVEXPieceToKeep&);

protected:
  void Report(VEXHDKJournalList* journal) override { _made.Write(journal); }

private:
  struct Shell;
  void Part(const VEXBody*, int number, Shell&) const;
  VEXListPtrVEXCell FindCuts(const VEXBody*) const;
  std::vector<VEXBody_var> _wires, _bodies;
  std::vector<VEXPieceToKeep> _toKeep;
  std::vector<std::unique_ptr<Shell>> _shells;
  VEXCellHistory _made;
};

VEXTrimMultiShell* VEXPGMCreateTrimMultiShellByWires(VEXGeoFactory*, VEXTopData*, VEXListPtrVEXBody& wires,
                                                     VEXListPtrVEXBody& shells);
