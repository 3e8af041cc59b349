/*
 * Draws a grid of control points as short grey dotted strokes leading from the points towards
 * their neighbours. The constructor of Crosses works out starts and directions once; DrawShading
 * gives them their length for the view at hand.
 */
#include "VEXKyCPFormerNet.h"

#include <array>

#include "VEXKy3DGridRep.h"
#include "VEXKyLightOff.h"
#include "VEXKyScreenFrame.h"
#include "VEXLineType.h"
#include "VEXPalette.h"

namespace {

constexpr float crossArea = 10, crossLength = 5;

/// Nobody changes or picks these crosses, so all are drawn at once: a hand that drags waits for it.
class Crosses : public VEXClass<Crosses, VEXKy3DGridRep> {
public:
  explicit Crosses(const VEXMathGridOfPoints& grid) : VEXClass(grid, crossArea) {
    // Neighbours outside the grid are left out, as are those at the same place, which give no
    // direction. In a 4 by 4 grid of distinct points a corner gets two branches and an inner point
    // four, 48 in all.
    for (int i = 0; i < grid.GetNbRows(); ++i)
      for (int j = 0; j < grid.GetNbColumns(); ++j)
        for (const auto& [row, column] : {std::pair(i - 1, j), {i + 1, j}, {i, j - 1}, {i, j + 1}})
          if (VEXMathPoint next; grid.GetPoint(row, column, next) && next != grid(i, j))
            _branches.push_back({VEXMathPointf(grid(i, j)), VEXMathVectorf(VEXMathDirection(next - grid(i, j)))});
  }
  void DrawShading(VEXRender& render, int second) override {
    const auto* view = dynamic_cast<const VEX3DViewpoint*>(render.GetViewpoint());
    // One frame can serve all branches in a parallel projection; other views go to the base class.
    // The test for emptiness protects front() below.
    if (!view || view->GetProjectionType() != VEXParallelProjection || _branches.empty())
      return VEXClass::DrawShading(render, second);
    const VEXKyLightOff lightOff(render);
    const VEXKyScreenFrame frame(render, *view, _branches.front().from); // the same everywhere
    std::array<VEXMathPointf, 1024> ends; // a part at a time, since large blocks of memory take long to get
    std::size_t n = 0;
    for (const Branch& branch : _branches) {
      ends[n++] = branch.from;
      ends[n++] = branch.from + frame.LayDown(branch.way * (crossLength * frame.millimetre));
      // Ends come in pairs and 1024 is even, so the array fills exactly. With 600 branches, 1024
      // ends are drawn first and the remaining 176 at the last branch.
      if (n == ends.size() || &branch == &_branches.back())
        render.DrawLines(&ends[0].x, static_cast<int>(std::exchange(n, 0)));
    }
  }

private:
  struct Branch {
    VEXMathPointf from;
    VEXMathVectorf way;
  };
  std::vector<Branch> _branches;
};

} // namespace

VEXKyCPFormerNet::VEXKyCPFormerNet(const VEXMathGridOfPoints& grid) {
  auto* crosses = new Crosses(grid);
  crosses->SetColor(VEXPalette::Grey);
  crosses->SetLineType(VEXLineType::Dotted);
  GetBag()->AddChild(crosses);
  PlaceBag();
}
