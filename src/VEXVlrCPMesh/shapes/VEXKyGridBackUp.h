#pragma once

#include <optional>
#include <vector>

#include "VEXIKyDatumFactory.h"
#include "VEXKnotVector.h"
#include "VEXKyBackUp.h"
#include "VEXMathGridOfPoints.h"

/// Keeps the control points of a feature, with knots and weights, and writes them back.
class VEXKyGridBackUp : public VEXKyBackUp {
public:
  VEXKyGridBackUp();
  void SetGrid(const VEXMathGridOfPoints&, const VEXISpecObject_var& feature);
  /// Copies what is given; the weights are those of the grid that was set before.
  void SetData(const VEXKnotVector* u, const VEXKnotVector* v, unsigned char rational, const double* weights);
  void GetGrid(VEXMathGridOfPoints&) const;
  HRESULT GetDatum(VEXISpecObject_var&) const;
  void GetData(VEXKnotVector*& u, VEXKnotVector*& v, unsigned char& rational, double*& weights); // still owned here
  void SetUndoRedoContext(unsigned char context) { _undoRedoContext = context; }
  void CleanData();

  void Refresh() override;                 // without knots, with those that the feature has
  VEXKyBackUp* Duplicate() const override; // grid and feature alone, here and below
  void Copy(const VEXKyBackUp* other) override;
  int IsEqual(const VEXKyBackUp*) const override { return -1; } // unknown
  VEXString ClassName() const override { return "VEXKyGridBackUp"; }

private:
  VEXIKyDatumFactory_var _factory;
  VEXMathGridOfPoints _grid;
  VEXISpecObject_var _feature;
  std::optional<VEXKnotVector> _knotsU, _knotsV;
  std::vector<double> _weights;
  unsigned char _rational = 0, _undoRedoContext = 1;
};
