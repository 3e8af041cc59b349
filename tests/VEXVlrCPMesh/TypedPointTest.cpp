/*
 * Types one coordinate into the control point panel and checks where the middle point of a net
 * ends up, on show and as written. Each case runs four times, with the mouse coming to the point
 * from another side, because the arrow it passes must not influence the result.
 */
#include "ControlPointDesk.h"

/// Whatever arrow the mouse has passed on its way to the panel.
TEST(TypedPointTest, AControlPointGoesWhereItsPanelSays) {
  enum Support { MeshLines = 1, ElementNormal = 2, ElementTangent = 4 };
  // The typed values count in the axes of the part, also for a net turned by 30 degrees: X 25
  // gives (25, 20, 0). With ElementNormal an X of 25 leaves the point at 20.
  const struct {
    Support support;
    double turned; // the net, in degrees
    const char* field;
    double value;
    VEXMathPoint expected;
  } cases[] = {{ElementNormal, 0, "ZSpinner", 5, {20, 20, 5}},    {ElementNormal, 0, "ZSpinner", -5, {20, 20, -5}},
               {ElementNormal, 0, "XSpinner", 25, {20, 20, 0}},   {MeshLines, 0, "XSpinner", 25, {25, 20, 0}},
               {MeshLines, 0, "YSpinner", 13, {20, 13, 0}},       {MeshLines, 30, "XSpinner", 25, {25, 20, 0}},
               {ElementTangent, 30, "YSpinner", 13, {20, 13, 0}}, {ElementTangent, 0, "XSpinner", 13, {13, 20, 0}}};
  for (const auto& c : cases)
    for (const VEXMathVector& mouse : {X, -X, Y, -Y}) {
      ControlPointDesk s;
      s.Set("Support", c.support);
      const double angle = c.turned * VEXDegreeToRadian;
      const VEXMathVector rows(std::cos(angle), std::sin(angle), 0), columns(-std::sin(angle), std::cos(angle), 0);
      const VEXMathPoint middle(20, 20, 0);
      // Points are 10 apart, so starting 20 back along both directions puts point (2, 2) on the
      // middle.
      const VEXISpecObject_var sheet = s.hand.AddSurface(Net(5, 5, middle - (rows + columns) * 20, rows, columns));
      s.hand.Centre(middle);
      s.Edit({sheet});
      s.hand.Move(middle + mouse * 0.8);
      s.hand.RightClick(middle + mouse * 0.8);
      s.hand.Choose("Edit");
      s.hand.Type(c.field, std::to_string(c.value).c_str());
      const VEXMathPoint at = s.Shown(sheet)(2, 2);
      EXPECT_LT(at.DistanceTo(c.expected), 1e-6)
          << c.support << c.field << c.value << ": " << at.x << ' ' << at.y << ' ' << at.z;
      EXPECT_LT(s.Written(sheet)(2, 2).DistanceTo(at), 1e-6);
      // One change where the point moves, none where the support holds it.
      EXPECT_EQ(s.changes, c.expected != middle);
    }
}
