#pragma once

#include "VEXTopCutting.h"
#include "VEXTopOperator.h"

/// Edits of living bodies.
class VEXTopologicalOperator : public VEXTopOperator {
public:
  VEXTopologicalOperator(VEXGeoFactory* factory, VEXTopData* data, VEXBody* body = nullptr)
      : VEXTopOperator(factory, data), _body(body) {}

  void RemoveBody(VEXBody*);
  void ResetBoxes(VEXBody* = nullptr); // all cells follow their geometry now

  static int CalculatePosition(const VEXSurParam&, VEXFace*,
                               VEXCell** border = nullptr); // -1 inside, 0 on the border, 1 outside

  /// Cuts at the border of a face. Answers the number of parts, in curve order, with a position code for each; the
  /// arrays are new[], the caller's. Where the cell stood, its parts stand; those of an edge that stood nowhere are the
  /// caller's to destroy.
  int SplitWire(VEXWire*, VEXFace*, VEXCell**& parts, short*& codes);
  int SplitEdge(VEXEdge*, VEXFace*, VEXEdge**& parts, short*& codes, VEXLoop* = nullptr, int = 1);
  /// Cuts a face along edges that lie on it; the parts share nothing along the cut. Answers how many there are.
  int DisconnectFace(VEXFace*, VEXBody* wire);

  /// Cuts an edge at a parameter: its parts, from its start on, take its place. One only when nothing lies on the other
  /// side.
  void SplitEdge(VEXEdge*, const VEXCrvParam&, VEXListPtrVEXEdge&);
  VEXEdge* FullDuplicateCell(VEXEdge*); // with its own vertices, on the same curve; the caller's to remove
  void DestroyEdge(VEXEdge*);           // takes it out of all that holds it
  void RecalculateTouched(VEXFace*);    // the face and its borders follow what was changed round them, now

  /// Whether each wire of a cut runs from border to border of the shells it lies on, or closes; ends may meet another
  /// one.
  int BodyDisconnectable(VEXBody*, VEXBody* cut);
  int ShellDisconnectable(VEXShell*, VEXWire*, int& start, int& end); // 0: that end stops inside
  /// Wires of the active cuts of a body that lie on one of its domains, put into another body.
  void CreateWiresFromCuttings(VEXBody*, VEXDomain*, VEXBody* into, int = 1);

private:
  VEXBody* _body;
};

/// Whether an edge is no longer than a tolerance, or stays within it.
int IsEdgeDegenerate(VEXSoftwareConfiguration*, VEXEdge*, double tolerance);
