/*
 * Gives the tests flat nets of control points and an engine that drags them without a window. The
 * engine keeps one parameter store, which the mover and the global part share, so a selection or
 * law set there counts for both. Meshes are added first, then links are found, and only then can a
 * linked drag run through them. The grids as added are kept, so moves can be measured.
 */
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <memory>

#include "VEXKyCPGlobal.h"
#include "VEXKyCPOper.h"

// In Net(3, 3, {20, 0, 0}, Y, X) rows follow each other along y, so point (1, 2) is at (40, 10,
// 0).
inline const VEXMathVector X(1, 0, 0), Y(0, 1, 0);

/// Control points 10 mm apart: rows follow each other along `alongRows`.
inline VEXMathGridOfPoints Net(int rows, int columns, const VEXMathPoint& first = {},
                               const VEXMathVector& alongRows = {1, 0, 0},
                               const VEXMathVector& alongColumns = {0, 1, 0}) {
  // The vectors are multiplied by 10, so {3, 0, 0} makes steps of 30 mm and a negative vector lets
  // the net run back.
  VEXMathGridOfPoints grid(rows, columns);
  for (int i = 0; i < rows; ++i)
    for (int j = 0; j < columns; ++j)
      grid(i, j) = first + alongRows * (10. * i) + alongColumns * (10. * j);
  return grid;
}

inline std::vector<int> ListOf(const VEXRawCollint& numbers) { return {numbers.begin(), numbers.end()}; }

/// The engine without panel or view. Meshes count from 1.
class Engine {
public:
  void Add(const VEXMathGridOfPoints& grid, bool isSelected = false) {
    _grids.push_back(grid);
    // Taken after the grid is stored, so the first mesh is 1; the stored grids are therefore read
    // at mesh - 1.
    const int mesh = static_cast<int>(_grids.size());
    const auto selection = VEXVar<VEXKyPTSelection>::Take(new VEXKyPTSelection);
    selection->SetNumberOfPoints(grid.GetNbRows(), grid.GetNbColumns());
    if (isSelected)
      selection->SetSelected(-1, -1, 1);
    store->SetSelection(mesh, selection);
    oper->SetGrid(mesh, grid);
    global->SetGrid(mesh, grid);
  }
  VEXVar<VEXKyPTSelection> Selection(int mesh) const {
    VEXKyPTSelection* found = nullptr;
    store->GetSelection(mesh, found);
    return VEXVar<VEXKyPTSelection>::Take(found);
  }
  // Changes the selection that the store holds, so the next drag sees it. A -1 selects along the
  // whole row or column.
  void Select(int mesh, int row, int column) { Selection(mesh)->SetSelected(row, column, 1); }
  /// "01 32": point (0, 1), then (3, 2).
  std::string Selected(int mesh) const {
    std::string text;
    for (int i = 0; i < _grids[mesh - 1].GetNbRows(); ++i)
      for (int j = 0; j < _grids[mesh - 1].GetNbColumns(); ++j)
        if (Selection(mesh)->IsSelected(i, j))
          text += (text.empty() ? "" : " ") + std::to_string(i) + std::to_string(j);
    return text;
  }
  void FindLinks() {
    // The list holds plain pointers, so it is emptied before the owners let go of the old links.
    // The new ones are then taken over, to be released with the engine.
    links.RemoveAll();
    held.clear();
    EXPECT_EQ(global->ComputeMeshLinks(links), S_OK);
    for (VEXKyCPMeshLinks* one : links)
      held.push_back(VEXKyCPMeshLinks_var::Take(one));
  }
  /// As the set of control points does it in global mode.
  void DragLinked(int mesh, int row, int column, const VEXMathVector& move) {
    store->SetParameter(VEXKyCPGlobalId, 1);
    global->SetManipulatedPoint(mesh, row, column);
    // Fills the chain and the lines that the move needs, from the links and the point set just
    // before; that order has to stay.
    global->UpdateSelectionWithGlobalOption(0, links, chain, lines);
    // 0 is a point, 1 a row and 2 a column: row 2 with column -1 gives 1.
    const int kind = row >= 0 && column >= 0 ? 0 : row < 0 ? 2 : 1;
    EXPECT_EQ(oper->SetMoveWithLinks(mesh, row, column, kind, move, links, chain, lines), S_OK);
    EXPECT_EQ(oper->Run(), S_OK);
  }
  VEXMathGridOfPoints Grid(int mesh) const {
    VEXMathGridOfPoints grid;
    EXPECT_EQ(oper->GetGrid(mesh, grid), S_OK);
    return grid;
  }
  VEXMathVector Moved(int mesh, int row, int column) const { // since it was added
    return Grid(mesh)(row, column) - _grids[mesh - 1](row, column);
  }

  // Stands before the mover and the global part because both are created from it.
  VEXKyCPParameters_var store = VEXKyCPParameters_var::Take(VEXCreateKyCPParameters());
  const std::unique_ptr<VEXKyCPOper> oper{VEXCreateKyCPOper(store)};
  const std::unique_ptr<VEXKyCPGlobal> global{VEXCreateKyCPGlobal(store)};
  VEXListPtrVEXKyCPMeshLinks links;
  std::vector<VEXKyCPMeshLinks_var> held;
  VEXRawCollint chain, lines;

private:
  std::vector<VEXMathGridOfPoints> _grids;
};

// Compares by the length of the difference, so rounding below 1e-9 is forgiven.
MATCHER_P(Moves, by, "") { return (arg - VEXMathVector(by)).Norm() < 1e-9; }
