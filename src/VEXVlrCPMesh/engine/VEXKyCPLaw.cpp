/*
 * Holds what the laws share: the table of weights, the reading of the chosen laws and the making
 * of their shapes. Init has to run before Compute, as it sizes the table to the grid; a derived
 * class then fills the table, and GetWeight reads it.
 */
#include "VEXKyCPLaw.h"

#include "VEXKyRWQLevelManager.h"

namespace {

/// Where the panel offers factors, its steps stand for these exponents.
double GetExponent(const VEXKyCPParameters* parameters) {
  double shape = 0;
  if (!VEXKyRWQLevelManager::GetCPADDITIONALLAWS() || !parameters || FAILED(parameters->GetLawShape(shape)))
    return 0;
  // Steps 0, 3, 6 and 9 become 2, 4, 8 and 22, while a shape of 5 stays 5. The 0 returned above is
  // thus kept apart from step 0.
  return shape == 0 ? 2 : shape == 3 ? 4 : shape == 6 ? 8 : shape == 9 ? 22 : shape;
}

} // namespace

void VEXKyCPLaw::Init(int mesh, const VEXMathGridOfPoints* grid, int row, int column) {
  _mesh = mesh, _grid = grid, _row = row, _column = column;
  // A new table for each Init keeps out the weights of an earlier mesh. Without a grid it is
  // empty.
  _weights = grid ? VEXMathGrid<double>(grid->GetNbRows(), grid->GetNbColumns()) : VEXMathGrid<double>();
}

HRESULT VEXKyCPLaw::GetWeight(int row, int column, double& weight) const {
  if (row < 0 || row >= _weights.GetNbRows() || column < 0 || column >= _weights.GetNbColumns())
    return E_FAIL;
  weight = _weights(row, column);
  return S_OK;
}

VEXKyCPLaw::Choice VEXKyCPLaw::GetChoice() const {
  Choice choice;
  int link = 0;
  _parameters->GetParameter(VEXKyCPDiffusionLawId, choice.main);
  _parameters->GetParameter(VEXKyCPCrossDiffusionLawId, choice.cross);
  _parameters->GetParameter(VEXKyCPLinkLawsId, link);
  choice.isLinked = link == 1;
  return choice;
}

HRESULT VEXKyCPLaw::SetAllTo1(const VEXKyCPMarks& marks) {
  for (int row = 0; row < marks.GetNbRows(); ++row)
    for (int column = 0; column < marks.GetNbColumns(); ++column)
      if (marks(row, column))
        SetWeight(row, column, 1);
  return S_OK;
}

VEXKyCPShape VEXKyCPLaw::GetShape(int law, bool isFixed) const {
  // In the adjusted case tension and isFixed play no part.
  return VEXKyRWQLevelManager::GetKyCPPostLawAdj() ? VEXKyCPShape::MakeAdjusted(law, GetExponent(_parameters))
                                                   : VEXKyCPShape::Make(law, _tension, isFixed);
}
