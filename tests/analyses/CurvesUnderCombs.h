#pragma once

#include <gtest/gtest.h>

#include "VEXDriver.h"
#include "VEXEdge.h"
#include "VEXIDescendants.h"
#include "VEXKy2DDiagram.h"
#include "VEXKyCurvatureAnalysis.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyTopologyServices.h"
#include "VEXPoint.h"

/// Curves of a part, an analysis of them and what a person sees of that: a pixel is a tenth of a millimetre.
class CurvesUnderCombs : public testing::Test {
protected:
  using Flag = VEXKyCurvatureAnalysis::Flag;
  using Points = std::vector<VEXMathPoint>;
  struct Tooth {
    VEXMathPoint foot, tip;
    double GetLength() const { return foot.DistanceTo(tip); }
  };

  CurvesUnderCombs() { See(0.1); }
  ~CurvesUnderCombs() override {
    if (analysis)
      analysis->RequestDelayedDestruction();
  }
  void See(double pixel, const VEXMathPoint& centre = {}) {
    hand.Scale(_pixel = pixel);
    hand.Centre(_centre = centre);
  }

  VEXISpecObject_var Take(const VEXISpecObject_var& feature) {
    VEXListPtrVEXCell cells;
    features.Append(feature);
    bodies.Append(FindBodyInSpec(feature));
    bodies[bodies.Size()]->GetAllCells(cells, 1);
    for (VEXCell* cell : cells)
      edges.Append(static_cast<VEXEdge*>(cell));
    return feature;
  }
  VEXISpecObject_var Draw(const Points& poles) { return Take(hand.AddCurve(poles)); }
  VEXISpecObject_var DrawCircle(const VEXMathPoint& centre, double radius) {
    return Take(hand.Add(hand.Factory()->CreateCircle(VEXMathPlane(centre, VEXMathI, VEXMathJ), radius)));
  }

  /// Of everything drawn, without a panel; the combs show themselves unless something else is wished.
  void Analyse(unsigned flags, int density = 51, double amplitude = 100, unsigned shown = Flag::InViews) {
    VEXKyCurvatureParameters wanted(flags | Flag::Teeth | shown, density, amplitude, VEXMathPlane());
    analysis = new VEXKyCurvatureAnalysis(&wanted, 1, 0, 1, 0, hand.Editor(), 1);
    AddEdges();
  }
  /// With a tooth that follows the mouse.
  void ShowRunningPoint() { analysis->SetVisibility(1, 1); }
  void AddEdges(VEXListPtrVEXMathPlane* planes = nullptr) {
    analysis->SetElementsToBeAnalyzed(&bodies, &features);
    analysis->AddCurves(&edges, planes);
    if (isPointed)
      ShowRunningPoint();
    analysis->RefreshAnalysis(-1);
  }

  VEXKy2DDiagram* GetDiagram() {
    for (VEXCommand* child : analysis->GetCommandList())
      if (auto* diagram = dynamic_cast<VEXKy2DDiagram*>(child); diagram && !diagram->IsEnding())
        return diagram;
    return nullptr;
  }
  /// Of a curve of the diagram.
  std::vector<float> GetValues(int curve) {
    const VEXKy2DDiagramCurveData* data = GetDiagram()->GetData(curve);
    std::vector<float> values;
    for (int i = 0; data && i < data->GetNumberOfPoints(); ++i)
      values.push_back(data->GetPoints()[2 * i + 1]);
    return values;
  }

  /// In the plane of the screen.
  VEXMathPoint ToPart(const VEXMathPoint& pixel) const {
    return _centre + VEXMathVector((pixel.x - 400) * _pixel, (300 - pixel.y) * _pixel, 0);
  }
  std::vector<Tooth> SeenTeeth() {
    std::vector<Tooth> teeth;
    hand.View()->Draw();
    for (const VEXDrawnItem& item : hand.View()->GetCore()->GetDrawnItems())
      for (std::size_t i = 1; item.kind == VEXDrawnItem::Lines && i < item.pixels.size(); i += 2)
        teeth.push_back({ToPart(item.pixels[i - 1]), ToPart(item.pixels[i])});
    return teeth;
  }
  /// The longest tooth of those that stand between two X.
  double GetLongest(double from = -1e9, double to = 1e9) {
    double longest = 0;
    for (const Tooth& tooth : SeenTeeth())
      if (tooth.foot.x >= from && tooth.foot.x <= to)
        longest = std::max(longest, tooth.GetLength());
    return longest;
  }
  std::vector<std::string> SeenTexts() {
    std::vector<std::string> texts;
    hand.View()->Draw();
    for (const VEXDrawnItem& item : hand.View()->GetCore()->GetDrawnItems())
      if (item.kind == VEXDrawnItem::Writing)
        texts.push_back(item.text.ConvertToChar());
    return texts;
  }

  /// Points that were left in the part since the last time.
  Points NewPoints() {
    Points points;
    const VEXIDescendants_var tree(hand.Document()->GetPart());
    for (int i = _known + 1; i <= tree->GetNumberOfChildren(); ++i)
      if (VEXPoint* point = GetPointFromBody(FindBodyInSpec(tree->GetChild(i))))
        points.push_back(point->GetMathPoint());
    _known = tree->GetNumberOfChildren();
    return points;
  }
  Points Choose(const char* item, const VEXMathPoint& onComb) {
    NewPoints();
    hand.Move(onComb);
    hand.RightClick(VEXSpot(onComb));
    hand.Choose(item);
    return NewPoints();
  }

  VEXDriver hand;
  VEXListPtrVEXBody bodies;
  VEXListValVEXISpecObject_var features;
  VEXListPtrVEXEdge edges;
  VEXKyCurvatureAnalysis* analysis = nullptr;
  bool isPointed = false; // from the start

private:
  double _pixel = 0.1;
  VEXMathPoint _centre;
  int _known = 0;
};
