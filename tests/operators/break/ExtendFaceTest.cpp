/*
 * Lengthens and shortens a flat sheet at one border and compares the box, the orientation and the
 * told length of the result with values worked out by hand. The tests point at a border through a
 * parameter of the sheet's surface, run the operator and only then ask it for a body and a length.
 * Where results are removed by hand, the factory's object count has to return to its old value, so
 * a run without a result must leave nothing behind either.
 */
#include "VEXKernelBridge.h"
#include "VEXKyExtendOper.h"
#include "VEXKyTopologyServices.h"
#include "host/modeler/topology/TopOperators.h"

#include <BRepCheck_Analyzer.hxx>

namespace {

class ExtendFace : public TopOperators {
protected:
  /// 10 by 20, with u along x from 0 to 1.
  ExtendFace() {
    VEXMathGridOfPoints grid(2, 2);
    // i runs along u and x, j along v and y, so the border u = 1 lies at x = 10 and v = 1 at y =
    // 20.
    for (int i = 0; i < 2; ++i)
      for (int j = 0; j < 2; ++j)
        grid(i, j) = {10.0 * i, 20.0 * j, 0};
    surface = factory.CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(1), 0, grid, nullptr);
    VEXFace* face = nullptr;
    sheet = CreateFaceFromSurface(&factory, surface, face);
  }
  static VEXMathBox BoxOf(const VEXBody* body) {
    VEXMathBox box;
    body->GetBoundingBox(box);
    return box;
  }
  VEXNurbsSurface* surface;
  VEXBody* sheet;
};

// The caller owns the double that GetLength hands out, so it is freed here. The operator must have
// a length to tell.
double Tell(const VEXKyExtendOper& op) { return *std::unique_ptr<double>(op.GetLength()); }

} // namespace

TEST_F(ExtendFace, TheNamedBorderMovesAndNoOther) {
  const int before = factory.GetNumberOfObjects();
  // A positive value is a share of the extent across the border, a negative one a percentage to
  // take off: at u = 1, 0.5 adds 5 to the 10, and -20 takes 2 away. A v of 0.0005 still means the
  // border v = 0. The centre means no border, so shortening there leaves the sheet as it is and
  // tells 0.
  const struct {
    double u, v, value;
    VEXMathPoint low, high; // of the new box
    double length;
  } cases[] = {{1, 0.3, 0.5, {0, 0, 0}, {15, 20, 0}, 5},      {0, 0.3, 0.5, {-5, 0, 0}, {10, 20, 0}, 5},
               {0.3, 0, 0.5, {0, -10, 0}, {10, 20, 0}, 10},   {0.3, 1, 0.5, {0, 0, 0}, {10, 30, 0}, 10},
               {1, 0.3, -20, {0, 0, 0}, {8, 20, 0}, 2},       {0, 0.3, -20, {2, 0, 0}, {10, 20, 0}, 2},
               {0.3, 0.0005, -25, {0, 5, 0}, {10, 20, 0}, 5}, {0.5, 0.5, -20, {0, 0, 0}, {10, 20, 0}, 0}};
  for (const auto& c : cases) {
    VEXSurParam at = surface->CreateParam(c.u, c.v);
    VEXKyExtendOper op(&factory, sheet, nullptr, 1, c.value, &at, 1);
    op.Run();
    VEXBody* result = op.GetResult();
    ASSERT_TRUE(result);
    EXPECT_NEAR(BoxOf(result).GetLow().DistanceTo(c.low), 0, 1e-3);
    EXPECT_NEAR(BoxOf(result).GetHigh().DistanceTo(c.high), 0, 1e-3);
    EXPECT_NEAR(Tell(op), c.length, 1e-3);
    factory.Remove(result, 1);
  }
  // No body comes of taking off the whole extent or more, of growing from the centre, or of an
  // infinite value.
  for (const auto& [u, value] : {std::pair(1.0, -100.0), {0.0, -150.0}, {0.5, 0.5}, {1.0, INFINITY}}) {
    VEXSurParam at = surface->CreateParam(u, 0.5);
    VEXKyExtendOper op(&factory, sheet, nullptr, 1, value, &at, 1);
    op.Run();
    EXPECT_FALSE(op.GetResult()) << u << ' ' << value;
  }
  EXPECT_EQ(factory.GetNumberOfObjects(), before);
}

TEST_F(ExtendFace, ALengthIsToldEvenWhenItCannotBeReached) {
  VEXSurParam at = surface->CreateParam(0.5, 1);
  for (const auto& [length, both, low, high] :
       {std::tuple(3.0, 0, 0.0, 23.0), {3.0, 1, -3.0, 23.0}, {-3.0, 0, 0.0, 0.0}}) {
    // A length of -3 yields no body, yet it is told; the low and high of that row are never
    // compared.
    VEXKyExtendOper op(&factory, sheet, 5, &at, 4, length, both, 1);
    op.Run();
    EXPECT_EQ(Tell(op), length);
    ASSERT_EQ(op.GetResult() != nullptr, length > 0);
    if (op.GetResult()) {
      EXPECT_NEAR(BoxOf(op.GetResult()).GetLow().y, low, 1e-3);
      EXPECT_NEAR(BoxOf(op.GetResult()).GetHigh().y, high, 1e-3);
    }
  }
}

TEST_F(ExtendFace, ItLooksWhereTheOldOneLooked) {
  for (const bool isTurnedInShell : {false, true})
    for (const bool isTurnedOnSurface : {false, true}) {
      VEXBody* body = CreateCloneFromBody(sheet, nullptr);
      auto* shell = static_cast<VEXShell*>(body->GetDomain(1));
      auto* face = static_cast<VEXFace*>(shell->GetCell(1));
      if (isTurnedInShell)
        shell->Invert();
      // The first domain is turned along with the side of the surface, so that the border still
      // fits the face.
      if (isTurnedOnSurface)
        face->GetDomain(1)->Invert(), face->SetSurface(face->GetSurface(), -1);
      VEXSurParam at = face->GetSurface()->CreateParam(1, 0.5);
      VEXKyExtendOper op(&factory, body, nullptr, 1, 0.5, &at, 0);
      op.Run();
      const VEXBody* result = op.GetResult();
      const auto* made = static_cast<VEXFace*>(result->GetDomain(1)->GetCell(1));
      VEXMathDirection normal;
      ASSERT_TRUE(made->EvalNormal(made->GetSurface()->CreateParam(0.5, 0.5), normal));
      EXPECT_NEAR(normal.z, isTurnedOnSurface ? -1 : 1, 1e-6);
      EXPECT_EQ(result->GetDomain(1)->GetCellOrientation(1), isTurnedInShell ? -1 : 1);
      EXPECT_TRUE(BRepCheck_Analyzer(VEXShape(result)).IsValid());
    }
}

TEST_F(ExtendFace, AStripLeavesTheFaceAlongABorder) {
  VEXBody* border = nullptr;
  ASSERT_TRUE(CreateBodyFromCell(&factory, All(sheet, 1)[1], 1, border));
  const int before = factory.GetNumberOfObjects();
  for (const auto& [type, value] : {std::pair(0, 4.0), {2, 4.0}, {3, 4.0}, {4, 4.0}, {0, -4.0}}) {
    VEXSurParam at;
    VEXKyExtendOper op(&factory, border, sheet, type, value, &at, 1);
    op.Run();
    VEXBody* strip = op.GetResult();
    ASSERT_TRUE(strip) << type;
    EXPECT_NEAR(Tell(op), 4, 1e-3);
    const VEXMathBox box = BoxOf(strip);
    // Which border comes first isn't fixed here, so all four sides are tried: a strip of 4
    // outwards passes one of them by more than 3, and one of -4 stays within the sheet.
    const bool isOutside = box.GetLow().x < -3 || box.GetLow().y < -3 || box.GetHigh().x > 13 || box.GetHigh().y > 23;
    EXPECT_EQ(isOutside, value > 0);
    factory.Remove(strip, 1);
  }
  EXPECT_EQ(factory.GetNumberOfObjects(), before);
}
