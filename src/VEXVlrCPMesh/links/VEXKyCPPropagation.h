#pragma once

#include <map>

#include "VEXKyCPJoint.h"
#include "VEXKyCPMarks.h"

/// Carries selections from one mesh into those linked to it, each at most once on a way.
class VEXKyCPPropagation {
public:
  VEXKyCPPropagation(VEXKyCPParameters& parameters, const VEXKyCPGrids& grids, const VEXListPtrVEXKyCPMeshLinks& links)
      : _parameters(parameters), _grids(grids), _joints(grids, links) {}

  bool IsBorder(int mesh, const VEXKyCPLine& line) const {
    return line.index == 0 || line.index == VEXKyCPLine::GetNumber(_grids[mesh], line.direction) - 1;
  }
  void Empty(int mesh);
  /// A point on a border is selected in all meshes that have it, and with it what else is selected on that border.
  void SpreadPoint(int mesh, int row, int column, bool emptiesFirst);
  /// All that is selected on the borders of a mesh. A border that is selected as a whole also goes on along the line.
  void SpreadBorders(int mesh);
  void SpreadPointsOn(int mesh, const VEXKyCPLine& border);

  /// The meshes that follow one through a border and then always straight on. With whole lines, those that cross the
  /// joints are selected beyond, too, or also deselected.
  enum Lines { NoLines, SelectLines, SelectAndDeselectLines };
  VEXRawCollint WalkThrough(int mesh, const VEXKyCPLine& border, Lines);
  /// Along a border that two meshes may share, to both ends: the meshes on this side and on the other, -1 where there
  /// is none. A whole line is selected in all of them.
  void WalkAlong(int mesh, const VEXKyCPLine& border, bool isWholeLine, VEXRawCollint& meshes, VEXRawCollint& others);

  void StartFrom(int mesh) { // forgets the ways gone
    _visited.RemoveAll();
    _visited.Append(mesh);
  }

private:
  struct Selected {
    VEXVar<VEXKyPTSelection> selection;
    VEXKyCPMarks marks;
  };
  struct Rail { // a border line on the way to one of its ends
    int mesh = -1;
    VEXKyCPLine line;
    bool isToEnd = false;
    explicit operator bool() const { return mesh > 0; }
  };

  Selected& At(int mesh);
  void Select(int mesh, const VEXKyCPLine&, int place);
  void SelectLine(int mesh, const VEXKyCPLine&, bool on);
  bool IsWhole(int mesh, const VEXKyCPLine&);
  VEXKyCPJoint FindNew(int mesh, const VEXKyCPLine& border) const; // to a mesh not yet visited
  void SpreadBorder(int mesh, const VEXKyCPLine& border, bool emptiesFirst);
  void SpreadCorner(int mesh, const VEXKyCPLine& border, int place, bool emptiesFirst);
  void CarryLines(int mesh, const VEXKyCPJoint&, bool deselects);
  Rail GoOn(const Rail&) const;
  Rail GetBeside(const Rail&) const;

  VEXKyCPParameters& _parameters;
  const VEXKyCPGrids& _grids;
  VEXKyCPJoints _joints;
  std::map<int, Selected> _selected;
  VEXRawCollint _visited;
};
