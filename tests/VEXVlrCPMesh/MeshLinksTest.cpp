/*
 * Checks when two meshes count as neighbours and how a link is stored, read and compared. The
 * first tests let the engine compute links from point positions and read them from both sides; the
 * last one fills a set of links by hand. A link is written as mesh, direction, index and
 * orientation, and "-1 0 -1 1" stands for none.
 */
#include "Nets.h"

namespace {

const VEXMathGridOfPoints base = Net(4, 4);

// Direction 1 with an index means a row, direction 2 a column. Row 3 of the 4 by 4 base is its
// border at x = 30.
struct Border {
  int direction, index;
};

std::string LinkAt(const VEXKyCPMeshLinks& links, const Border& border) {
  int mesh, direction, index, orientation;
  links.GetLink(border.direction, border.index, mesh, direction, index, orientation);
  return std::to_string(mesh) + ' ' + std::to_string(direction) + ' ' + std::to_string(index) + ' ' +
         std::to_string(orientation);
}

} // namespace

TEST(MeshLinksTest, MeshesAreLinkedWhereOneBorderAgrees) {
  // The gap of 0.0011 is just too wide to be linked, while 0.0009 in the table still counts as
  // touching.
  VEXMathGridOfPoints arch = Net(4, 4, {30, 0, 0}), almost = Net(4, 4, {30.0011, 0, 0});
  // The arch now meets the base with its first and its last row. Two borders agree, so no link is
  // made.
  for (int j = 0; j < 4; ++j)
    arch(3, j) = base(0, j); // back to the first row
  const struct {
    VEXMathGridOfPoints other;
    Border border;
    const char *link, *back;
    // Where the second mesh is asked for the link back. The pairs differ when rows meet columns:
    // column 3 of the base touches row 0 of the third net, so one reads "2 1 0 1" and the other "1
    // 2 3 1".
    Border at;
  } cases[] = {{Net(4, 4, {30, 0, 0}), {1, 3}, "2 1 0 1", "1 1 3 1", {1, 0}},
               {Net(4, 4, {30, 30, 0}, X, -Y), {1, 3}, "2 1 0 -1", "1 1 3 -1", {1, 0}},
               {Net(4, 4, {0, 30, 0}, Y, X), {2, 3}, "2 1 0 1", "1 2 3 1", {1, 0}},
               {Net(3, 4, {30.0009, 0, 0}), {1, 3}, "2 1 0 1", "1 1 3 1", {1, 0}},
               {almost, {1, 3}, "-1 0 -1 1", "-1 0 -1 1", {1, 0}},
               {arch, {1, 3}, "-1 0 -1 1", "-1 0 -1 1", {1, 0}},
               {base, {1, 3}, "-1 0 -1 1", "-1 0 -1 1", {1, 3}},
               {Net(4, 1, {30, 0, 0}, Y), {1, 3}, "-1 0 -1 1", "-1 0 -1 1", {2, 0}}};
  for (const auto& c : cases) {
    Engine engine;
    engine.Add(base);
    engine.Add(c.other);
    engine.FindLinks();
    EXPECT_EQ(LinkAt(*engine.links[1], c.border), c.link);
    EXPECT_EQ(LinkAt(*engine.links[2], c.at), c.back);
    EXPECT_EQ(engine.links[1]->IsLinkedToMesh(2), c.link[0] == '2');
  }
}

TEST(MeshLinksTest, CurvesMeetAtTheirEnds) {
  Engine engine;
  engine.Add(Net(5, 1));
  engine.Add(Net(3, 1, {40, 0, 0}, Y));
  engine.FindLinks();
  // A row of a curve is a single point: number 4 at x = 40 is where the other curve starts.
  EXPECT_EQ(LinkAt(*engine.links[1], {1, 4}), "2 1 0 1");
}

TEST(MeshLinksTest, LinksAreReadAndCompared) {
  const auto make = [](int other) {
    auto links = VEXKyCPMeshLinks_var::Take(VEXCreateKyCPMeshLinks(5));
    // Column 7 of mesh 5 meets row 3 of the other mesh, in opposite sense.
    links->AddLink(5, 2, 7, other, 1, 3, -1);
    links->AddLink(5, 3, 0, 9, 1, 3, 1); // no such direction
    return links;
  };
  const auto links = make(2);
  EXPECT_TRUE(links->IsEqual(make(2)));
  EXPECT_FALSE(links->IsEqual(make(3)));
  EXPECT_FALSE(links->IsEqual(nullptr));
  EXPECT_FALSE(links->IsLinkedToMesh(9));
  int own, index, mesh, direction, other, orientation, border;
  links->GetLinkToMesh(2, own, index, mesh, direction, other, orientation);
  EXPECT_THAT(std::vector({own, index, mesh, direction, other, orientation}), testing::ElementsAre(2, 7, 2, 1, 3, -1));
  // Nothing leads to mesh 3, so all results are set to the values for no link.
  links->GetLinkToMesh(3, own, index, mesh, direction, other, orientation);
  EXPECT_THAT(std::vector({own, index, mesh, direction, other, orientation}),
              testing::ElementsAre(0, -1, -1, 0, -1, 1));
  // Here the result has to be asked first: on failure the orientation is left over from another
  // link.
  EXPECT_FALSE(links->GetLinkToMeshInfo(3, direction, other, orientation));
  EXPECT_EQ(orientation, -1); // of the last one looked at
  // Index 99 was never stored, yet the link of direction 2 is found.
  EXPECT_EQ(LinkAt(*links, {2, 99}), "2 1 3 -1");
  EXPECT_TRUE(links->GetFirstLinkedBorder(border));
  EXPECT_EQ(border, 4);
}
