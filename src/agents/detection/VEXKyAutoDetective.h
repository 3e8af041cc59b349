#pragma once

#include <vector>

#include "VEXKyAutoDetectHighlight.h"
#include "VEXKyPointType.h"
#include "VEXPathElement.h"

/// Turns what is picked under the mouse, and where, into what is meant there, and marks it: an existing point, a new
/// one on the element, its nearest corner or border; or the edge nearest to the mouse.
class VEXKyAutoDetective : public VEXClass<VEXKyAutoDetective, VEXBaseUnknown> {
public:
  VEXKyAutoDetective(VEXFrmEditor*, VEXKyAutoDetectAcquType);
  VEXKyAutoDetective(const VEXKyAutoDetective&) = delete;
  VEXKyAutoDetective& operator=(const VEXKyAutoDetective&) = delete;
  void CleanUpDependencies(); // the end of its marks

  void SetSnappingStyle(int style) { _style = style; } // of points: 0 none, 2 nearest corner, 4 nearest border
  /// The point is in the edited part; the transformation brings the picked feature there. No path: that of before.
  void UpdateData(VEXPathElement*, const VEXMathPoint&, const VEXMathTransformation&);
  /// New paths, each null when there is none. The point is in the feature's own space, untouched without a result.
  void GetDetectionResult(VEXPathElement*& result, VEXPathElement*& support, VEXMathPoint&);

  void DisplayResult() { _highlight->DisplayHighlights(); }
  void HideResult() { _highlight->HideHighlights(); }
  void ShowPointOnSpace(const VEXMathPoint&);

private:
  struct Foot {
    VEXEdge* edge = nullptr;
    VEXMathPoint point;
    VEXCrvParam param;
  };

  void CollectCells(VEXBaseUnknown* element);
  void AddCells(const VEXListPtrVEXCell&);
  void FindPlace(VEXPathElement*& result, VEXPathElement*& support, VEXMathPoint&);
  void FindCorner(VEXPathElement*& result, VEXPathElement*& support, VEXMathPoint&);
  void FindBorder(VEXPathElement*& result, VEXPathElement*& support, VEXMathPoint&);
  void FindWire(VEXPathElement*& result, VEXPathElement*& support, VEXMathPoint&);
  Foot FindNearestEdge() const;
  static VEXKyPointType GetSupportType(VEXBaseUnknown* element);
  static bool IsAPoint(VEXBaseUnknown* element);
  VEXPathElement* ExtractSubElement(VEXCell*, bool isAlone) const;
  VEXBaseUnknown* GetLeaf() const { return _path ? _path->GetElement(_path->GetSize()) : nullptr; }
  VEXPathElement* GetPath() const { return VEXPathElement_var(_path).Give(); }

  const VEXKyAutoDetectAcquType _type;
  int _style = 0;
  VEXPathElement_var _path;
  VEXMathPoint _picked; // in the feature's own space
  VEXMathTransformation _toPart;
  std::vector<VEXEdge_var> _edges;
  std::vector<VEXVertex_var> _vertices;
  VEXKyAutoDetectHighlight_var _highlight;
};
using VEXKyAutoDetective_var = VEXVar<VEXKyAutoDetective>;
