#pragma once

#include <optional>

#include "VEXKyIsoparamChain.h"
#include "VEXKyIsoparamDirections.h"

/// Makes a line of constant parameter on a face and carries it on over the neighbours, until no free end of it leads to
/// a face that it has not been on. It begins and ends within one run of an operator.
class VEXKyIsoparamWalk {
public:
  /// Stored lines come back with the algorithm level that they were made with.
  VEXKyIsoparamWalk(VEXGeoFactory*, VEXTopData*, VEXBody* support, int level);

  void SetTransverseCells(const VEXListPtrVEXCell& cells) { _transverseCells = cells; }
  void KeepOnlyChain() { _chain.emplace(_factory, &_silent); } // of what hangs together with the point
  void FollowOnlyFirstEdge() { _followsFirstEdge = true; }     // where several meet at the end of a piece

  /// The result is null when there is no line; it belongs to the caller.
  HRESULT BuildCurve(VEXFace* start, double u, double v, const VEXMathVector& direction, bool isTransverse,
                     VEXBody*& result);

private:
  void Propagate(VEXFace*, double u, double v, const VEXMathVector& direction, bool isTransverse);
  VEXBody* BuildCurveOnFace(VEXFace*, double u, double v, const VEXMathVector& direction, bool isTransverse);
  VEXBody* LayCurveOnFace(VEXPLine*, VEXFace*);
  std::vector<VEXVertex*> FindEnds(const VEXBody* piece, const VEXMathPoint& from);
  int CountEndsAt(const VEXMathPoint&, const VEXBody* except = nullptr) const; // of pieces
  bool ComesBack(const VEXBody* piece, const VEXMathPoint& from) const;
  VEXFace* FindNextFace(const VEXVertex* end, VEXFace* from) const;
  void MarkTouchedFaces(const VEXFace*, const VEXBody* piece);
  bool IsTransverseOn(VEXFace*) const;
  VEXBody* AssemblePieces();
  VEXBody* LayOnSupport(VEXBody*);
  HRESULT ReportCreations(const VEXBody*) const;

  VEXGeoFactory* _factory;
  VEXTopData* _data;
  VEXTopData _silent; // without journal
  VEXBody* _support;
  int _level;
  VEXKyIsoparamDirections _directions;
  VEXListPtrVEXCell _transverseCells;
  std::optional<VEXKyIsoparamChain> _chain;
  bool _followsFirstEdge = false;

  HRESULT _status = E_FAIL;
  VEXFace* _start = nullptr;
  VEXListPtrVEXFace _visited;
  std::vector<VEXBody_var> _pieces; // one for each face
};
