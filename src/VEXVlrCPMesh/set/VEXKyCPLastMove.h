#pragma once

#include "VEXKyEditedMeshes.h"
#include "VEXKyTangencyManagement.h"

class VEXKySetOfCPs;

/// The last move of control points, kept from its beginning. Each step of a drag makes the whole way anew from there,
/// so it doesn't count how often the mouse has told its place. Another law or tension can bend it later, until
/// something else has changed the control points. A handle in the view offers the tension.
class VEXKyCPLastMove {
public:
  VEXKyCPLastMove(VEXKySetOfCPs& father, VEXKyEditedMeshes& edited) : _father(father), _edited(edited) {}

  /// Of the mesh at the position, which goes through the hand. All control points are as they are now.
  void Begin(int position, bool isBezier);
  void End();
  bool IsDragged() const { return _isDragged && FindMesh() > 0; }
  void Add(const VEXMathVector& way, unsigned char snapMode);
  void Forget(); // a drag goes on from how the control points are now

  /// All of it, as the engine is set now, and shows it. False: all meshes look as before.
  bool Make();
  bool CanBendAnew() const { return _isRemembered && _isMade; }

  void TakeTensionOfLaw(); // also into the handle, if the law has one
  void TakeTensionOfHandle();
  void OfferTension(); // unless the law has none
  void PlaceTension();
  void EndTension();
  void HoldTension(bool isHeld) { _isTensionHeld = isHeld; } // by a hand

private:
  void StartFromPresent();
  void DropStart();
  /// Patches of the mesh under the hand stay joined smoothly: what must go along with the selected points does.
  void MoveBezierNeighbours(int position, VEXMathGridOfPoints&) const;
  int FindMesh() const; // under the hand; 0: it has gone
  int GetLaw() const;   // that counts there

  VEXKySetOfCPs& _father;
  VEXKyEditedMeshes& _edited;
  VEXMathVector _way;
  unsigned char _snapMode = 0; // of its last step
  bool _isDragged = false, _isBezier = false, _isRemembered = false, _isMade = false;
  VEXVar<VEXKyTangencyManagement> _tension;
  bool _isTensionHeld = false;
};
