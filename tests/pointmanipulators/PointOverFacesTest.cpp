/*
 * Checks a point that travels over the faces of a body, passing from one face to the next where
 * they share an edge. The faces are made as separate surfaces and assembled into one body, which
 * the point is given at construction; it is then set on a face and dragged by the simulated hand.
 * Its position, the surface it stands on and the reference for relative input must all change over
 * together at an edge.
 */
#include "PointHand.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyIsoParamPointTranslator.h"
#include "VEXKyModelServices.h"
#include "VEXKyTopologyServices.h"

namespace {

/// Two faces that share the edge x = 0: a flat one to the left and one that rises to the right, z = x / 2.
struct Roof : PointHand {
  explicit Roof(const VEXMathTransformation& placement) : PointHand(placement) {
    VEXTopData data;
    VEXListPtrVEXBody parts;
    for (const int side : {0, 1}) {
      VEXMathGridOfPoints poles(2, 2);
      for (int k = 0; k < 4; ++k) {
        // The quotient k / 2 steps along X and the remainder k % 2 along Y. Side 0 runs from x =
        // -200 to 0 and side 1 from 0 to 200, so both have the same border at x = 0, z = 0.
        const double x = 200 * (side - 1 + k / 2);
        poles.SetPoint(k / 2, k % 2, VEXMathPoint(x, k % 2 ? 100 : -100, side ? x / 2 : 0));
      }
      parts.Append(FindBodyInSpec(hand.AddSurface(poles)));
    }
    // Without this the faces would belong to separate bodies, with no common edge to cross.
    GetAssembledBody(hand.Factory(), &data, parts, body, 1, 0);
    point = new VEXKyIsoParamPointTranslator(&ear, body);
    Stand();
  }
  VEXFace* GetFace(int i) const {
    VEXListPtrVEXCell faces;
    // The 2 asks for cells of dimension two, which is what makes the cast to a face valid. The
    // list counts from 1: face 1 is the flat one, face 2 the rising one.
    body->GetAllCells(faces, 2);
    return static_cast<VEXFace*>(faces[i]);
  }
  void Stand() const {
    point->SetGeometry(GetFace(1), nullptr, 1);
    // The middle of the flat face is (-100, 0, 0), where the first drag takes the point.
    point->Set(GetFace(1)->GetSurface()->CreateParam(0.5, 0.5), nullptr, nullptr, 0, 1);
  }
  VEXBody* body = nullptr;
  VEXKyIsoParamPointTranslator* point;
};

} // namespace

TEST(PointOverFacesTest, ItGoesOnOverTheEdgeOntoTheNextFace) {
  for (const VEXMathTransformation& placement : placements) {
    Roof s(placement);
    s.hand.Drag({-100, 0, 0}, {-40, 45, 0}, VEXNoKey, 10);
    ExpectAt(s.point->GetPosition(), {-40, 45, 0}, 0.05);
    // Counted while the point is on the flat face. It is put back there before the second count,
    // so that anything left in the factory by the crossings shows as a difference.
    const int objects = s.hand.Factory()->GetNumberOfObjects();
    s.hand.Drag({-40, 45, 0}, {80, 20, 40});
    EXPECT_EQ(s.point->GetGeometry(), s.GetFace(2)->GetSurface());
    ExpectAt(s.point->GetPosition(), {80, 20, 40}, 12);
    // How far it gets beyond the edge is checked loosely, but it must lie exactly on the rising
    // face, where z is half of x.
    EXPECT_NEAR(s.point->GetPosition().z, s.point->GetPosition().x / 2, 1e-3);
    s.hand.Drag(s.point->GetPosition(), {-60, 20, 0});
    ExpectAt(s.point->GetPosition(), {-60, 20, 0}, 12);
    s.Stand();
    EXPECT_EQ(s.hand.Factory()->GetNumberOfObjects(), objects) << "litter";
  }
}

TEST(PointOverFacesTest, PlacedBeforeItHasAFaceItStandsOnTheNearestOne) {
  Roof s({});
  s.point->SetGeometry(nullptr, nullptr, 1);
  s.point->Set(VEXMathPoint(-50, 10, 7), nullptr, nullptr, nullptr, nullptr, 1);
  ExpectAt(s.point->GetPosition(), {-50, 10, 0});
}

TEST(PointOverFacesTest, ItOutlivesTheBodyUnderIt) {
  PointHand s;
  VEXMathGridOfPoints poles(2, 2);
  for (int k = 0; k < 4; ++k)
    poles.SetPoint(k / 2, k % 2, VEXMathPoint(k / 2 ? 100 : -100, k % 2 ? 100 : -100, 0));
  VEXGeoFactory* factory = s.hand.Factory();
  VEXFace* face = nullptr;
  VEXBody* body = CreateFaceFromSurface(
      factory, factory->CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(1), 0, poles, nullptr), face);
  auto* point = new VEXKyIsoParamPointTranslator(&s.ear, body);
  point->SetGeometry(face, nullptr, 1);
  s.hand.Move({50, 50, 0});
  // The pointers to the body and its face must not be used from here on. The mouse is already on
  // the point, so whatever was prepared for the coming drag has to survive this as well.
  factory->Remove(body);
  s.hand.Drag(point->GetPosition(), {0, 0, 0});
  ExpectAt(point->GetPosition(), {0, 0, 0}, 0.05);
}

namespace {

/// 100 x 80 x 60, with a corner at the origin; three of its faces are seen.
struct Block : PointHand {
  explicit Block(const VEXMathTransformation& placement = {}, bool perspective = false) : PointHand(placement) {
    VEXTopData data;
    VEXListPtrVEXBody parts;
    const VEXMathVector sides[] = {{100, 0, 0}, {0, 80, 0}, {0, 0, 60}};
    for (int across = 0; across < 3; ++across)
      for (const VEXMathPoint& corner : {VEXMathO, VEXMathO + sides[across]}) {
        VEXMathGridOfPoints poles(2, 2);
        // The other two sides, taken cyclically, span each face. For across = 0 they are Y and Z,
        // giving the faces x = 0 and x = 100.
        for (int k = 0; k < 4; ++k)
          poles.SetPoint(k / 2, k % 2, corner + sides[(across + 1) % 3] * (k / 2) + sides[(across + 2) % 3] * (k % 2));
        parts.Append(FindBodyInSpec(hand.AddSurface(poles)));
      }
    VEXBody* body = nullptr;
    GetAssembledBody(hand.Factory(), &data, parts, body, 1, 0);
    point = new VEXKyIsoParamPointTranslator(&ear, body);
    // Looking towards -X, +Y and -Z shows the faces x = 100, y = 0 and z = 60.
    hand.Look(placement * VEXMathDirection(-0.6, 0.7, -0.55), placement * VEXMathK, perspective);
    hand.Scale(0.4);
    hand.Centre({50, 40, 30});
  }
  void Put(const VEXMathPoint& at) const { point->Set(at, nullptr, nullptr, nullptr, nullptr, 1); }
  VEXKyIsoParamPointTranslator* point;
};

} // namespace

TEST(PointOverFacesTest, ASharpEdgeIsPassedEitherWay) {
  // The middles of the three faces in sight. Each is paired with each, itself included, so every
  // edge between them is crossed in both directions, and a drag that leads nowhere must leave the
  // point in place.
  const VEXMathPoint middles[] = {{100, 40, 30}, {50, 0, 30}, {50, 40, 60}};
  for (const VEXMathTransformation& placement : placements)
    for (const bool perspective : {false, true})
      for (const VEXMathPoint& from : middles)
        for (const VEXMathPoint& to : middles) {
          Block s(placement, perspective);
          s.Put(from);
          ExpectAt(s.point->GetPosition(), from);
          s.hand.Drag(from, to, VEXNoKey, 40);
          ExpectAt(s.point->GetPosition(), to, 0.05);
        }
}

TEST(PointOverFacesTest, OnAnotherFaceItsReferenceIsWhereItCameOntoIt) {
  Block s;
  s.Put({30, 20, 60});
  s.point->SetState(VEXKyPointTranslator::IsAlwaysRelative | VEXKyPointTranslator::AlwaysHasLengths, 1, 1);
  VEXSurParam start;
  s.point->GetPosition(start);
  s.point->SetInitialPosition(start);
  s.hand.Drag({30, 20, 60}, {100, 40, 30}, VEXNoKey, 40);
  VEXMathPoint reference;
  s.point->GetInitialPosition(reference);
  // The way crosses the edge x = 100, z = 60. From (30, 20, 60), go t along (70, 20, -30) and s
  // along the line of sight (-0.6, 0.7, -0.55): x and z give t = 0.68 and s = -37.2, so y = 20 +
  // 13.6 - 26 = 7.6.
  EXPECT_NEAR(reference.x, 100, 1e-3);
  EXPECT_NEAR(reference.z, 60, 1e-3);
  EXPECT_NEAR(reference.y, 7.6, 0.5); // as the straight way of the hand is seen

  s.hand.RightClick(s.point->GetPosition());
  s.hand.Choose("PointTranslatorItem0");
  // U runs along Y on this face. The 10 counts from the new reference, not from the place where
  // the drag began, and z stays 30.
  s.hand.Type("SpinnerRelativeU", "10");
  ExpectAt(s.point->GetPosition(), {100, reference.y + 10, 30}, 0.05);
}
