#pragma once

#include "host/visualization/Scene.h"

/// A part in a viewer, seen in every way that matters to figures of constant size: near and far, in perspective, in a
/// stretched view and moved.
class Looks : public Scene {
protected:
  /// A figure as it shows, in millimetres of the screen to the right and upwards of a point of the part.
  using Figure = std::vector<VEXMathPoint2D>;

  template <class Rep> Rep* ShowInPart(Rep* rep) {
    _part->AddChild(rep);
    return rep;
  }

  /// Calls f with a name for each look, the point being somewhere near the middle.
  template <class F> void FromEverywhere(const VEXMathPoint& point, F f) {
    // A quarter turn about Z, half as large again, and a shift.
    const VEX4x4Matrix placements[] = {{}, {VEXMathVectorf(0, 1.5f, 0), {-1.5f, 0, 0}, {0, 0, 1.5f}, {70, -30, 20}}};
    for (const VEX4x4Matrix& placement : placements)
      for (const VEXProjectionType projection : {VEXParallelProjection, VEXConicProjection})
        for (const float stretch : {1.f, 3.f, 0.4f})
          for (const float zoom : {1.f, 0.02f, 90.f}) {
            _part->SetMatrix(placement);
            _placement = placement.GetTransformation();
            _point = _placement * point;
            Camera().SetProjectionType(projection);
            Camera().SetStretchRatio(stretch);
            Camera().SetZoom(zoom);
            Camera().SetTarget(VEXMathPointf(_point + VEXMathVector(3, -2, 50) / zoom));
            viewer.Draw();
            SCOPED_TRACE(testing::Message() << "zoom " << zoom << ", stretch " << stretch << ", projection "
                                            << projection << (placement.IsIdentity() ? "" : ", moved"));
            f();
          }
  }

  /// The figures of a kind that the last drawing shows.
  std::vector<Figure> Drawn(int kind) {
    std::vector<Figure> figures;
    for (const VEXDrawnItem& item : viewer.GetDrawnItems())
      if (item.kind == kind) {
        Figure& figure = figures.emplace_back();
        for (const VEXMathPoint& pixel : item.pixels)
          figure.emplace_back((pixel.x - GetPixel().x) / 4, (GetPixel().y - pixel.y) / 4);
      }
    return figures;
  }
  Figure FirstDrawn(int kind) { return Drawn(kind).at(0); }
  std::vector<Figure> DrawnNow(int kind) {
    viewer.Draw();
    return Drawn(kind);
  }
  /// A unit direction of the part as seen, its length being 1 mm.
  VEXMathPoint2D Seen(const VEXMathDirection& inPart) {
    const VEXMathDirection inScene = _placement * VEXMathVector(inPart);
    return {inScene * Camera().GetRightDirection(), inScene * Camera().GetUpDirection()};
  }
  bool IsHit(double toTheRight, double upwards) {
    return !viewer.Pick(GetPixel().x + 4 * toTheRight, GetPixel().y - 4 * upwards).empty();
  }
  static void ExpectNear(const Figure& figure, const Figure& expected) {
    ASSERT_EQ(figure.size(), expected.size());
    for (std::size_t i = 0; i < figure.size(); ++i)
      EXPECT_LT(figure[i].DistanceTo(expected[i]), 0.1 / 4) << "corner " << i; // a tenth of a pixel
  }

private:
  VEXMathPoint2Df GetPixel() {
    VEXMathPoint2Df pixel;
    Camera().ComputePixelFromModel(_point, 800, 600, 4, pixel.x, pixel.y, Camera().GetStretchRatio());
    return pixel;
  }

  VEX3DBagRep* _part = Show(new VEX3DBagRep);
  VEXMathTransformation _placement;
  VEXMathPoint _point;
};
