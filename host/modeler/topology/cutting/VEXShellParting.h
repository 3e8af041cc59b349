#pragma once

#include <TopTools_ListOfShape.hxx>
#include <TopoDS_Edge.hxx>
#include <TopoDS_Face.hxx>

#include <set>

#include "VEXCellHistory.h"

class BRepAlgoAPI_Splitter;

/// A shell that is cut along edges on its faces. The faces share nothing along the cut: neither edges nor, where it
/// goes on from border to border, vertices. Everywhere else neighbours go on sharing their borders. A cut that
/// separates nothing leaves a face whole.
class VEXShellParting {
public:
  VEXShellParting(VEXGeoFactory*, const VEXDomain* shell, const VEXListPtrVEXCell& cuts);

  struct Piece {
    VEXFace_var from;
    TopoDS_Face face; // as it stands in the shell
  };
  const std::vector<Piece>& GetPieces() const { return _pieces; } // in the order of the faces
  std::vector<std::vector<Piece>> GetGroups() const;              // of those that still hang together
  bool IsBorderOfCut(const TopoDS_Shape& edge) const { return _cut.contains(edge.TShape().get()); }

  /// A new body of some of the pieces; what its cells come from is noted.
  VEXBody* MakeBody(const std::vector<Piece>&, VEXCellHistory&) const;

private:
  struct Source {
    VEXHDKJournal::Type type;
    VEXCell_var cell;
  };
  struct CutPart {
    VEXCell* cell; // of the cut
    TopoDS_Edge edge;
  };
  void Split(const std::vector<VEXFace*>& faces, const VEXListPtrVEXCell& cuts);
  bool Divide(BRepAlgoAPI_Splitter&, std::vector<CutPart>& cuts);
  TopTools_ListOfShape DivideFace(const TopoDS_Face&, BRepAlgoAPI_Splitter&, std::vector<CutPart>& cuts);
  void FindSources(BRepAlgoAPI_Splitter&, const std::vector<VEXFace*>& faces, const std::vector<CutPart>& cuts);
  void Separate();
  void Renew(const std::map<std::pair<const void*, const void*>, TopoDS_Shape>& vertices);

  VEXGeoFactory* _factory;
  std::vector<Piece> _pieces;
  std::set<const void*> _cut;                          // the edges on either side of it
  std::map<const void*, std::vector<Source>> _sources; // of edges
};
