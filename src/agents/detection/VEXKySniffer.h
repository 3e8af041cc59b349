#pragma once

#include "VEX3DBagRep.h"
#include "VEXKyAutoDetectionOper.h"
#include "VEXKyShownFigure.h"

class VEXMmuPartAgent;
class VEXPathElement;

/// Finds the point that a person means on what lies under the mouse, as far as its owner allows, and marks it in the
/// view. One decoding for each event: then show or hide the marks.
class VEXKySniffer {
public:
  VEXKySniffer() = default;
  VEXKySniffer(const VEXKySniffer&) = delete; // both would show the same marks
  VEXKySniffer& operator=(const VEXKySniffer&) = delete;
  ~VEXKySniffer();

  /// The mouse line and the point are in the edited part. Kept is 1 when the mouse may have left the element. With an
  /// import agent the element may come from another part.
  ///
  /// 0 found; 1 no factory, path or position; 2 faces, 3 edges, 4 vertices are not allowed; 6 another kind of cell;
  /// 7 no geometry; 100 the path cannot be read.
  int Decode(VEXGeoFactory*, VEXPathElement*, const VEXMathLine& mouse, const VEXMathPoint& point, int kept,
             VEXMmuPartAgent* importAgent);
  /// The marks of the last decoding, with one more figure if there is one, which is taken over. 1: nothing to show.
  int DisplaySniffer(VEX3DRep* extra = nullptr);
  void HideSniffer();
  void Reset(); // forgets what was found and hides the marks

  VEXKyAutoDetectionOper* GetResult() { return &_operator; }
  void FreezeIsoparOrientation(int frozen) { _operator.FreezeIsoparOrientation(frozen); }

  void SetAuthorizedDimension(unsigned bits) { _authorizedDimension = bits; }          // 2 vertices, 4 edges, 8 faces
  void SetAuthorizedRemoteModes(unsigned bits) { _authorizedRemoteModes = bits; }      // where on the element
  void SetAuthorizedNeighborModes(unsigned bits) { _authorizedNeighborModes = bits; }  // how related to the support
  void SetDashboardReaction(unsigned char reaction) { _dashboardReaction = reaction; } // 0: the snap setting is ignored
  void SetOnTheFlyMode(int mode) { _onTheFlyMode = mode != 0; }                        // 1: wires are parameter lines
  void SetDimensionAcquisition(int dimension); // 0 points, 1 wires; forgets what was found
  void SetVisibility(int visible) { _shown.SetVisible(visible != 0); }

private:
  struct Picked {
    VEXBody_var body;
    VEXCell_var cell;
    VEXGeometry_var geometry; // without a cell
  };
  void FillOptions(unsigned options[5], int kept) const;
  int DecodeCell(const Picked&, const VEXMathLine& mouse, const VEXMathPoint& point, unsigned* options);
  HRESULT ImportForDecode(VEXPathElement*, VEXMmuPartAgent*, VEXBody_var&, VEXCell_var&);
  void Forget();

  // The marks.
  bool Draw(VEX3DBagRep&); // false: an edge cannot be read
  void DrawWay(VEX3DBagRep&) const;
  bool DrawWires(VEX3DBagRep&) const;
  void DrawNet(VEX3DBagRep&);
  void DrawPatchBorder(VEX3DBagRep&) const;

  VEXGeoFactory_var _factory; // of the last decoding
  unsigned _authorizedDimension = ~0u;
  int _dimensionAcquisition = 0;
  unsigned _authorizedRemoteModes = ~0u, _authorizedNeighborModes = ~0u;
  int _onTheFlyMode = 1;
  unsigned char _dashboardReaction = 1;
  VEXKyAutoDetectionOper _operator;
  VEXBody_var _importedBody; // the result may stand on it
  VEXKyShownFigure _shown;
  struct Net { // of control points, drawn once for all moves on an element
    VEXGeometry_var of;
    std::uint64_t at = 0;      // the change count
    VEXVar<VEX3DBagRep> lines; // the net lives in it
  } _net;
};
