#pragma once

#include "VEXBody.h"
#include "VEXKyColouredBagRep.h"

/// Shows how a body is cut into polynomial pieces: its spline faces into patches, without faces its edges into arcs,
/// without edges its points. The modes are those of the reps for surfaces and curves, and 0x200 outlines the limits of
/// each face, 0x400 does so in place of the patches; more than 500 pieces of geometry are always shown that way.
class VEXKyMultiSegmentBodyRep : public VEXKyColouredBagRep {
public:
  VEXKyMultiSegmentBodyRep(VEXBody*, int mode, int build); // build 0 waits for the next change
  void Modify(VEXBody*);
  void SetMode(int);
  /// The first text stands at the edge of this number, from 1, or at the only one; faces have both. They stay the
  /// caller's.
  void SetCustomTextRep(int shiftInMillimetres, int index, VEXUnicodeString* text1, int position2,
                        VEXUnicodeString* text2);

private:
  void CreateReps();
  void AddFaces(const VEXListPtrVEXCell&);
  void AddEdges(const VEXListPtrVEXCell&);
  void AddVertices(const VEXListPtrVEXCell&);
  void KeepSimple(std::size_t pieces);

  VEXBody* _body;
  int _mode;
  int _shift = 5, _index = 1, _position2 = 2;
  VEXUnicodeString *_text1 = nullptr, *_text2 = nullptr;
};
