/*
 * Clones a single cell into a body of its own; the edge and face variants only narrow the type of
 * the input. Run collects pairs of source and copy, and Report, which the base calls when a result
 * is first taken with a journal, writes them as creations.
 */
#pragma once

#include "VEXTopOperator.h"

/// A clone of one cell in a new body. Run answers 1 when it is done.
class VEXTopExtract : public VEXTopOperator {
public:
  VEXTopExtract(VEXGeoFactory* factory, VEXTopData* data, VEXCell* cell, int freeze)
      : VEXTopOperator(factory, data, freeze), _cell(cell) {}
  int Run() override;

protected:
  void Report(VEXHDKJournalList*) override;

private:
  VEXCell_var _cell;
  std::vector<std::pair<VEXGeometry_var, VEXGeometry_var>> _made;
};

class VEXTopExtractEdge : public VEXTopExtract {
public:
  VEXTopExtractEdge(VEXGeoFactory* factory, VEXTopData* data, VEXEdge* edge, int freeze = 0)
      : VEXTopExtract(factory, data, edge, freeze) {}
};

class VEXTopExtractFace : public VEXTopExtract {
public:
  VEXTopExtractFace(VEXGeoFactory* factory, VEXTopData* data, VEXFace* face, int freeze = 0)
      : VEXTopExtract(factory, data, face, freeze) {}
};
