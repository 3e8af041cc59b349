#include "VEX3DBagRep.h"
#include "VEXKy3DPixelImage.h"
#include "VEXKy3DPointRep.h"
#include "VEXKy3DPolylineRep.h"
#include "VEXKyBodyAcqu.h"
#include "VEXKyScreenCircle.h"
#include "VEXKyTopologyServices.h"
#include "VEXLineType.h"
#include "VEXPalette.h"

namespace {

constexpr double Apart = 0.1;

void Add(VEX3DBagRep& bag, VEX3DRep* figure, unsigned colour) {
  figure->SetColor(colour);
  figure->SetPickMode(1);
  bag.AddChild(figure);
}

} // namespace

void VEXKyBodyAcqu::Image::Show(VEXKy3DPixelImage* image, const VEXUnicodeString& text) {
  End();
  shown = VEXVar<VEXKy3DPixelImage>(image);
  image->SetText(text, VEXKyRightCentre, 0);
  image->SetShowMode(VEXKy3DPixelImage::Shown);
  image->SetPickMode(VEXKy3DPixelImage::Unpickable);
}

void VEXKyBodyAcqu::Image::End() {
  if (const VEXVar<VEXKy3DPixelImage> gone = std::exchange(shown, VEXVar<VEXKy3DPixelImage>())) {
    gone->CleanDependencies();
    gone->RequestDelayedDestruction();
  }
}

void VEXKyBodyAcqu::HideSolution() {
  _message.End();
  _label.End();
  _solution.Hide();
}

void VEXKyBodyAcqu::ShowSolution() {
  HideSolution();
  if (VEX3DRep* chain = BuildResultRep(GetCurrentBody(), 0))
    _solution.Show(chain);
}

VEX3DRep* VEXKyBodyAcqu::BuildResultRep(VEXBody* body, int highlighted) {
  const VEXDomain* domain = body ? body->GetDomain(1) : nullptr;
  if (!domain || domain->GetDimension() > 1)
    return nullptr;
  HideSolution();
  auto* bag = new VEX3DBagRep;
  if (domain->GetDimension() == 0 ? DrawPoint(*bag, body, highlighted) : DrawWire(*bag, body, highlighted))
    return bag;
  bag->Destroy();
  return nullptr;
}

bool VEXKyBodyAcqu::DrawPoint(VEX3DBagRep& bag, VEXBody* body, int highlighted) {
  const VEXPoint* vertex = GetPointFromBody(body);
  if (!vertex)
    return false;
  const VEXMathPoint point = vertex->GetMathPoint();
  Add(bag, _isCrossing ? VEXKyMakeScreenCircle(point) : new VEXKy3DPointRep(point, VEXSymbolType(7), 5),
      highlighted ? VEXPalette::Teal : VEXPalette::Crimson);
  VEXMathPoint element = point;
  if (const VEXKyAutoDetectionOper* found = GetResult(); found && found->HasASolution())
    found->GetPosition(element, 2);
  const bool isProjected = element.DistanceTo(point) > Apart;
  if (isProjected) {
    const VEXMathPoint ends[] = {point, element};
    auto* link = new VEXKy3DPolylineRep(ends, 2, 0);
    link->SetLineType(VEXLineType::Dotted);
    Add(bag, link, VEXPalette::Crimson);
  }
  if (!highlighted && _hasLabel && (_isCrossing || isProjected)) {
    const VEXMathPoint at = _isCrossing ? _labelPoint : point + (element - point) / 2;
    _label.Show(new VEXKy3DPixelImage(this, at, 5, 5, VEXKyPresetInformation, 0),
                _isCrossing ? "Intersection" : "Projection");
  }
  return true;
}

bool VEXKyBodyAcqu::DrawWire(VEX3DBagRep& bag, VEXBody* body, int highlighted) {
  VEXListPtrVEXCell edges;
  body->GetAllCells(edges, 1);
  for (VEXCell* edge : edges) {
    VEXCurve* curve = nullptr;
    VEXCrvParam start, end;
    if (!GetLimitsOfEdge(static_cast<VEXEdge*>(edge), curve, start, end))
      return false;
    auto* line = new VEXKy3DPolylineRep(curve, VEXCrvLimits(start, end), 50, 0);
    line->SetThickness(highlighted ? 4 : 3);
    Add(bag, line, highlighted ? VEXPalette::Teal : VEXPalette::Crimson);
  }
  return true;
}

/// What a click would give, with the places where it was trimmed.
VEX3DRep* VEXKyBodyAcqu::BuildAdditionnalRep(VEXBody* body) {
  auto* bag = new VEX3DBagRep;
  for (int i = 0; i < _numberOfMeetings; ++i)
    bag->AddChild(VEXKyMakeScreenCircle(_meetings[i]));
  if (VEX3DRep* result = BuildResultRep(body, 1))
    bag->AddChild(result);
  _isPreviewed = true;
  const VEXDomain* domain = body->GetDomain(1);
  if (_isOnSupport && domain && domain->GetDimension() == 1 && !_messageText.IsEmpty()) {
    VEXMathPoint middle;
    VEXMathDirection direction;
    EstimateWireMiddle(body, middle, direction);
    _message.Show(new VEXKy3DPixelImage(this, middle, 5, -5, VEXKyPresetTip, 0), _messageText);
  }
  return bag;
}
