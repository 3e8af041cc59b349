#pragma once

#include <optional>

#include "VEXAnchorPoint.h"
#include "VEXISpecObject.h"
#include "VEXMathVector.h"
#include "VEXXSO.h"

/// Shows one of several candidates alone and highlighted, until it ends. Then all are seen as before.
class VEXKyLoneCandidate {
public:
  VEXKyLoneCandidate() = default;
  VEXKyLoneCandidate(const VEXKyLoneCandidate&) = delete;
  VEXKyLoneCandidate& operator=(const VEXKyLoneCandidate&) = delete;
  ~VEXKyLoneCandidate() { End(); }

  void Show(const std::vector<VEXPathElement_var>& candidates, VEXPathElement* one, const VEXHSO_var& highlighted);
  void End();
  bool IsShown() const { return _one; }

private:
  void Highlight(const std::vector<VEXPathElement_var>& candidates);
  void RestoreHighlight();

  VEXPathElement_var _one; // null: nothing to end
  VEXHSO_var _highlighted;
  std::vector<std::pair<VEXHSO_var, VEXPathElement_var>> _litBefore; // of the candidates, and where
  std::vector<VEXISpecObject_var> _hidden;                           // for its sake
  VEXISpecObject_var _shown;                                         // likewise; null when it was seen anyway
};

/// Where the text of a candidate stands round a point: clockwise from the upper right; straight up is free.
struct VEXKyCirclePlace {
  VEXMathDirection2D direction; // of the screen
  VEXAnchorPoint anchor;
  unsigned char withLeader;
};
std::optional<VEXKyCirclePlace> VEXKyGetCirclePlace(int position, int count); // from 0; none for an eighth candidate
