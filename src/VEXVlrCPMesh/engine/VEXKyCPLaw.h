#pragma once

#include "VEXKyCPMarks.h"
#include "VEXKyCPWeighing.h"

/// Tells how far each selected point of a mesh follows the hand: its weight, 1 under the hand and less further off.
class VEXKyCPLaw {
public:
  explicit VEXKyCPLaw(VEXKyCPParameters* parameters) : _parameters(parameters) {}
  VEXKyCPLaw(const VEXKyCPLaw&) = delete;
  VEXKyCPLaw& operator=(const VEXKyCPLaw&) = delete;
  virtual ~VEXKyCPLaw() = default;
  virtual HRESULT Compute() = 0;

  void Init(int mesh, const VEXMathGridOfPoints*, int row, int column); // kept by the caller; -1: a whole line
  HRESULT GetWeight(int row, int column, double& weight) const;
  void SetTension(const double& tension) { _tension = tension; }

protected:
  /// The laws along the line under the hand and across it.
  struct Choice {
    int main = 0, cross = -1;
    bool isLinked = false; // the cross law counts for both
  };
  Choice GetChoice() const;
  VEXKyCPParameters* GetParameters() const { return _parameters; }
  int GetMesh() const { return _mesh; }
  const VEXMathGridOfPoints* GetGrid() const { return _grid; }
  int GetRow() const { return _row; }
  int GetColumn() const { return _column; }
  VEXKyCPShape GetShape(int law, bool isFixed) const; // fixed: whatever the tension
  void SetWeight(int row, int column, double weight) { _weights(row, column) = weight; }
  HRESULT SetAllTo1(const VEXKyCPMarks&); // rigidly

private:
  VEXKyCPParameters_var _parameters;
  int _row = 0, _column = 0, _mesh = 0;
  const VEXMathGridOfPoints* _grid = nullptr;
  VEXMathGrid<double> _weights;
  double _tension = 0.5;
};
