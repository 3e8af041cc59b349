/*
 * Finds the children of a bag that a pick may hit. The first search measures them and groups them
 * into runs; later ones reuse this until Forget, which must therefore be called when children
 * change. Each search tests the runs, then the centres of the children in those that pass.
 */
#include "VEXKyRunsOfReps.h"

#include <algorithm>

#include "VEXMathBox.h"

void VEXKyRunsOfReps::Measure(const VEX3DBagRep& bag, int lengthOfRow) {
  constexpr int longest = 16;
  constexpr float ofPoint = 1.5f, partOfArea = 0.25f;
  const int count = bag.GetNbChildren();
  std::vector<VEX3DBoundingSphere> spheres(static_cast<std::size_t>(count));
  _centres.assign(spheres.size(), {});
  _aimedAt = ofPoint;
  for (int i = 0; i < count; ++i)
    if (const auto* child = dynamic_cast<const VEX3DRep*>(bag.GetChild(i))) {
      const VEX3DBoundingSphere& around = spheres[i] = child->GetBoundingElement();
      _centres[i] = around.GetCenter();
      // The smallest area decides for all: a screen radius of 4 lowers the limit from 1.5 to 1.
      _aimedAt = std::min(_aimedAt, partOfArea * around.GetScreenRadius());
    }
  for (int row = 0; row < count; row += lengthOfRow)
    for (int first = row, end; first < std::min(row + lengthOfRow, count); first = end) {
      // A run never crosses the end of a row. Rows of 40 split into 0 to 16, 16 to 32 and 32 to
      // 40, and the next run begins at 40.
      end = std::min({first + longest, row + lengthOfRow, count});
      VEXMathBox centres;
      float radius = 0, onScreen = 0;
      for (int i = first; i < end; ++i) {
        centres.Add(VEXMathPoint(_centres[i]));
        radius = std::max(radius, spheres[i].GetRadius());
        onScreen = std::max(onScreen, spheres[i].GetScreenRadius());
      }
      const VEXMathVector half = (centres.GetHigh() - centres.GetLow()) * 0.5;
      // No centre is farther from the middle of the box than half its diagonal, so adding the
      // largest radius encloses every sphere of the run.
      _runs.push_back(
          {first, end, {VEXMathPointf(centres.GetLow() + half), static_cast<float>(half.Norm()) + radius, onScreen}});
    }
}

VEXKyRunsOfReps::Found VEXKyRunsOfReps::FindUnderMouse(const VEX3DBagRep& bag, int lengthOfRow, VEXRender& render) {
  // A row length of zero would keep the loop in Measure from advancing; without a positive one
  // nothing is measured.
  if (_runs.empty() && lengthOfRow > 0)
    Measure(bag, lengthOfRow);
  std::vector<int> near, aimedAt;
  const VEXGraphicAttributeSet& look = bag.GetGraphicAttributeSet();
  for (const Run& run : _runs)
    if (render.IsVisible3D(look, run.around, nullptr))
      for (int i = run.first; i < run.end; ++i) {
        near.push_back(i);
        if (render.IsVisible3D(look, {_centres[i], 0, _aimedAt}, nullptr))
          aimedAt.push_back(i);
      }
  const bool isAimedAt = !aimedAt.empty();
  return {isAimedAt ? std::move(aimedAt) : std::move(near), isAimedAt};
}
