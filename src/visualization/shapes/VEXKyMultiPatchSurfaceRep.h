#pragma once

#include "VEX3DBagRep.h"
#include "VEXAnchorPoint.h"
#include "VEXKySegmentWords.h"
#include "VEXNurbs.h"

/// Shows how a surface is cut into patches. Modes add up: 0x1 cuts in u, 0x2 in v, 0x4 in both; 0x8 tells the control
/// points, orders and patches, 0x40 does so outside the borders; 0x20 leaves the inner lines out; 0x80 adds the
/// caller's texts, 0x100 leaves the patches out, 0x400 waits with all for the next change.
class VEXKyMultiPatchSurfaceRep : public VEX3DBagRep {
public:
  VEXKyMultiPatchSurfaceRep(const VEXNurbsSurface*, int mode);
  void Modify(const VEXNurbsSurface*);
  void SetMode(int);
  /// Position 0 is the middle; 1 to 4 are the borders at low v, high u, high v and low u. The texts stay the caller's.
  void SetCustomTextRep(int shiftInMillimetres, int position1, VEXUnicodeString* text1, int position2,
                        VEXUnicodeString* text2);
  /// A thick outline, until the next change; on demand in place of all else.
  void DisplayUserSurfLimits(const VEXSurLimits*, int removeFirst);
  VEXKyMultiPatchSurfaceRep(const VEXKyMultiPatchSurfaceRep&) = delete;

private:
  void RemoveReps();
  void CreateReps();
  void AddInformation(bool ofU);
  void AddPatches();
  void AddFreeTexts();
  void AddFreeText(const VEXMathPoint&, VEXUnicodeString*, VEXAnchorPoint, const VEXMathDirection&);
  void AddUnpickable(VEXRep*);
  VEXMathPoint At(double ratioU, double ratioV) const;

  const VEXKySegmentWords _words{"VEXKyMultiPatchSurfaceRep"};
  const VEXNurbsSurface* _surface;
  int _mode;
  int _shift = 5, _position1 = 1, _position2 = 2;
  VEXUnicodeString *_text1 = nullptr, *_text2 = nullptr;
  std::vector<VEXRep*> _freeTexts;
};
