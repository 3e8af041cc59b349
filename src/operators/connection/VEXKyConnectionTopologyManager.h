#pragma once

#include <memory>
#include <vector>

#include "VEXKyNeighbors.h"

class VEXDocument;

/// What of a single body is analysed.
enum VEXKyCCKTopoAnalType { VEXKyCCKAllConnections, VEXKyCCKNoInnerConnections, VEXKyCCKNoOuterConnections };

/// The map of connections between the bodies of a document: for each body the finders that link it with others, and
/// those of its own cells among each other. Positions run from 1.
class VEXKyConnectionTopologyManager {
public:
  VEXKyConnectionTopologyManager(VEXGeoFactory*, VEXDocument*, VEXTopData*);
  VEXKyConnectionTopologyManager(const VEXKyConnectionTopologyManager&) = delete;
  VEXKyConnectionTopologyManager& operator=(const VEXKyConnectionTopologyManager&) = delete;
  virtual ~VEXKyConnectionTopologyManager();

  // For what is found from now on
  void SetDimension(int dimension) { _dimension = static_cast<short>(dimension); } // 1 wires, 2 surfaces, 3 both; 0: as the first body
  void SetToleranceMode(int mode) { _mode = mode != 0; }
  void SetNeighborsTolerance(double tolerance) { _tolerance = tolerance; } // 0.3 unless set
  void SetIgnoreFreeEdgeMode(const unsigned char& mode) { _ignoreFreeEdges = mode; }
  void SetTopologyAnalysis(VEXKyCCKTopoAnalType analysis) { _analysis = analysis; }

  /// 1 when it is connected, or the first. One that can't be analysed isn't kept, and a panel says so.
  int AddBody(VEXBody*);
  unsigned char InsertBody(VEXBody*, int position); // before that one; passes on a VEXError, without keeping the body
  /// Against bodies that needn't be kept. S_OK when it is connected.
  HRESULT AnalyzeBody(VEXBody*&, VEXListPtrVEXBody&);
  void RemoveBody(VEXBody*);
  HRESULT ReplaceBody(int position, VEXBody* oldBody, VEXBody* newBody); // the new one has no connections yet
  HRESULT RemoveConnectionOper(int position, VEXKyConnectionOper*&);
  void Clean();

  int GetNumberOfElements() const { return static_cast<int>(_records.size()); }
  int GetNumberOfPairs() const { return static_cast<int>(_finders.size()); } // finders, each once
  int GetNumberOfAnalyses() const;                                           // what all of them have found
  void GetBody(int position, VEXBody*&) const;
  int LocateBody(VEXBody*) const; // 0: absent
  VEXKyConnectionOper* GetConnectionOper(int position) const;
  void GetNextElement(VEXBody*&); // one after the other; untouched after the last, then it begins anew
  VEXKyConnectionOper* GetNextPairRelatedToElement(int position);
  void InitInternalCounter(int position);

private:
  using Finder = std::unique_ptr<VEXKyConnectionOper>;
  VEXKyNeighbors* GetRecord(int position) const;
  VEXKyNeighbors* AddRecord(VEXBody*, int position);
  void RemoveRecord(VEXKyNeighbors*);
  void RemoveFinder(VEXKyConnectionOper*);
  bool IsComparable(const VEXBody*) const;
  bool Keep(Finder, VEXKyNeighbors*, VEXKyNeighbors* other = nullptr);
  bool ConnectWithOthers(VEXBody*, VEXKyNeighbors*);
  bool ConnectWithin(VEXBody*, VEXKyNeighbors*);

  template <class Place> Finder CreateFinder(int dimension, Place* first, Place* second) const;
  Finder FindBetween(VEXBody*, VEXBody*) const;
  void FindInside(VEXBody*, const VEXListPtrVEXCell& inner, std::vector<Finder>&) const;
  void FindOutside(VEXBody*, const VEXListPtrVEXCell& bounding, std::vector<Finder>&) const;

  std::vector<std::unique_ptr<VEXKyNeighbors>> _records;
  std::vector<Finder> _finders;
  VEXTopData* _data;
  VEXKyCCKTopoAnalType _analysis = VEXKyCCKAllConnections;
  int _nextElement = 1;
  short _dimension = 0;
  int _mode = 1;
  double _tolerance = 0.3;
  unsigned char _ignoreFreeEdges = 0;
};
