#pragma once

#include <BRepAlgoAPI_Splitter.hxx>

#include <map>
#include <set>
#include <vector>

#include "VEXCellHistory.h"

/// A face that is cut, in its place, along the edges of a wire. The pieces share nothing along the cut; the neighbours
/// go on sharing their borders with them.
class VEXFaceDisconnection {
public:
  VEXFaceDisconnection(VEXGeoFactory*, VEXFace*, VEXBody* wire);

  /// How many pieces there are; 1 where the cut separates nothing and the face stays as it is.
  int Run(VEXHDKJournalList*);

private:
  void Split();
  void FindSources();
  std::vector<VEXCell_var> Part(const VEXCell* face);
  TopoDS_Shape TakeOwnEdges(const TopoDS_Shape& piece);
  void AddSource(VEXCell* edge, bool cuts);
  void AddCopy(const TopoDS_Shape& of, const TopoDS_Shape& copy);
  void NoteSources(VEXCellHistory&, VEXCell* face) const;

  VEXGeoFactory* _factory;
  VEXFace* _face;
  std::vector<VEXCell_var> _faces; // this one, then its neighbours
  VEXListPtrVEXCell _edges;        // that cut
  BRepAlgoAPI_Splitter _splitter;
  std::map<const void*, std::vector<std::pair<VEXHDKJournal::Type, VEXCell*>>> _sources; // of edges
  std::set<const void*> _cut;                                                            // the edges along it
  std::set<const void*> _taken; // those of them that a piece has already
};
