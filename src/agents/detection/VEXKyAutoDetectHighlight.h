#pragma once

#include "VEX3DBagRep.h"
#include "VEXCell.h"
#include "VEXISO.h"
#include "VEXKy3DISO.h"
#include "VEXKy3DPolylineRep.h"
#include "VEXKyAutoDetectionGP.h"

class VEXFrmEditor;

/// Marks in the views of an editor what is detected under the mouse: a point, the way that a snap went, or a whole
/// edge. Points are those of the picked feature; a transformation brings them into the edited part.
class VEXKyAutoDetectHighlight : public VEXClass<VEXKyAutoDetectHighlight, VEXBaseUnknown> {
public:
  static constexpr int OnCorner = 2, OnBorder = 4;                  // where a point snapped
  VEXKyAutoDetectHighlight(VEXKyAutoDetectAcquType, VEXFrmEditor*); // without an editor nothing is seen
  VEXKyAutoDetectHighlight(const VEXKyAutoDetectHighlight&) = delete;
  VEXKyAutoDetectHighlight& operator=(const VEXKyAutoDetectHighlight&) = delete;
  ~VEXKyAutoDetectHighlight() override { CleanUpDependencies(); }
  void CleanUpDependencies(); // the end of all marks

  void DisplayHighlights();
  void HideHighlights();

  void SetAutoDirectHighlightData(const VEXMathPoint&, unsigned char isPoint, const VEXMathTransformation&);
  void SetSnapOnVertexHighlightData(const VEXMathPoint& picked, const VEXMathPoint& detected,
                                    const VEXMathTransformation&);
  void SetSnapOnBorderHighlightData(const VEXMathPoint& picked, const VEXMathPoint& detected,
                                    const VEXMathTransformation&);
  void SetWireHighlightData(const VEXMathPoint& picked, const VEXMathPoint& detected, const VEXEdge_var&,
                            const VEXMathTransformation&);

private:
  void SetVisible(bool);
  void Update();
  void ShowEdge(const VEXMathTransformation&);

  const VEXKyAutoDetectAcquType _type;
  VEXISO_var _set;
  VEXKy3DISO_var _object; // null after the clean-up
  VEXVar<VEX3DBagRep> _bag;
  VEXKyAutoDetectionGP* _mark; // the bag's
  VEXVar<VEXKy3DPolylineRep> _line;
  VEXEdge_var _edge;
  std::uint64_t _edgeAt = 0; // its change count when it was drawn
};
using VEXKyAutoDetectHighlight_var = VEXVar<VEXKyAutoDetectHighlight>;
