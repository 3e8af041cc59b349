/*
 * Checks paths, which run from the top element down to the leaf and count their elements from 1.
 * The first test builds one by hand, cuts it, changes it and walks it. The others get theirs from
 * clicks, from picks or from the selector, where a click on a plate gives part, plate and face.
 * They also check that paths are compared by their elements, whichever view they came from.
 */
#include "Office.h"
#include "VEXGraphicElementIntersection.h"
#include "VEXMakePickedObject.h"

using office::Part;
using office::Plate;
using office::Product;

namespace {
// Copies into plain pointers so that a whole path can be compared at once. They hold no
// references, so the elements must be kept alive elsewhere.
std::vector<VEXBaseUnknown*> ElementsOf(const VEXPathElement& path) {
  return {path.GetElements().begin(), path.GetElements().end()};
}
} // namespace

using PathTest = Office;

TEST_F(PathTest, AnswersWithTheElementNearestTheLeafAndIsCutBelowIt) {
  VEXPathElement path(left);
  path.AddFather(model->part);
  path.AddFather(model->part); // it is the top already
  path.AddChild(left->face);
  ASSERT_EQ(path.GetSize(), 3);
  EXPECT_EQ(VEXVar<Plate>(&path), left);
  // The search goes from the leaf upwards: the face has no such interface, so the plate answers
  // before the part is reached.
  EXPECT_EQ(VEXIPathAccess_var(&path)->GetImpl(), left) << "the part has one too";
  EXPECT_EQ(VEXVar<VEXPathElement>(&path), &path);
  EXPECT_FALSE(VEXVar<Product>(&path));
  // The cut is a new path that the caller owns, running from the top to the element that answered.
  // The path it came from keeps its face, and a class that no element answers to gives null.
  const auto cut = VEXPathElement_var::Take(path.GetSubPath("VEXIPathAccess"));
  EXPECT_EQ(ElementsOf(*cut), (std::vector<VEXBaseUnknown*>{model->part, left}));
  EXPECT_EQ(path.GetSubPath("office::Product"), nullptr);

  const auto product = VEXVar<Product>::Take(new Product);
  path.AddFather(product, left);
  // The elements around the gap close up, which leaves product, plate and face.
  path.RemoveElement(model->part);
  EXPECT_EQ(ElementsOf(path), (std::vector<VEXBaseUnknown*>{product, left, left->face}));
  std::vector<VEXBaseUnknown*> walked;
  path.InitToLeafElement();
  // The first call gives the leaf itself, and null after the top ends the loop.
  while (VEXBaseUnknown* element = path.NextFatherElement())
    walked.push_back(element);
  // Unlike InitToLeafElement, this start already returns the leaf, so the next call gives its
  // father.
  EXPECT_EQ(path.InitToLeafObject(), left->face);
  EXPECT_EQ(path.NextFatherObject(), left);
  EXPECT_EQ(walked, (std::vector<VEXBaseUnknown*>{left->face, left, product}));
}

TEST_F(PathTest, TwoViewsLeadToOneFace) {
  VEXFrmWindow* second = OpenWindow(editor);
  // The plate's middle moves to pixel 400, 300 in this view, so the click at 410, 310 below hits
  // it 10 pixels off in each direction.
  second->GetViewer()->GetMain3DViewpoint()->SetTarget({-20, 0, 0}); // the plate stands in the middle
  Click(window, 310, 290);
  const VEXPathElement_var first = editor->GetCSO()->GetElement(1);
  ASSERT_TRUE(first);
  EXPECT_EQ(ElementsOf(*first), (std::vector<VEXBaseUnknown*>{model->part, left, left->face}));
  Click(second, 410, 310);
  ASSERT_EQ(editor->GetCSO()->GetSize(), 1);
  const VEXPathElement_var other = editor->GetCSO()->GetElement(1);
  // Two path objects with the same elements: different by address, equal by content.
  EXPECT_NE(static_cast<VEXPathElement*>(first), static_cast<VEXPathElement*>(other));
  EXPECT_TRUE(*first == *other);
  EXPECT_TRUE(editor->GetCSO()->IsMember(first));
  // The set holds the other object, yet removing the first one empties it, because members are
  // matched by their elements.
  editor->GetCSO()->RemoveElement(first);
  EXPECT_EQ(editor->GetCSO()->GetSize(), 0);
}

TEST_F(PathTest, PickedPointsAreThoseOfTheSceneAndOutliveCutting) {
  {
    // The block ends the scope before the click, so the shift is in place when the pick is made.
    const VEXEventScope act;
    editor->SetModelTransformation(VEXMathTransformation(VEXMathVector(100, 0, 0)));
  }
  // The shift takes the plate from -20 to 80 mm, which is 320 pixels to the right of the middle,
  // at 720.
  Click(window, 400 + 4 * 80, 300); // the left plate, 20 to the left of the part's origin
  const VEXPathElement_var path = editor->GetCSO()->GetElement(1);
  ASSERT_TRUE(path);
  EXPECT_EQ(path->GetSize(), 3) << "the point is no element";
  const auto cut = VEXPathElement_var::Take(path->GetSubPath("office::Plate"));
  EXPECT_EQ(cut->GetSize(), 2);
  for (const VEXPathElement_var& one : {path, cut}) {
    const VEXGraphicElementIntersection_var hit(one);
    ASSERT_TRUE(hit);
    // The point is given where the plate is shown, at 80, and not at the -20 of its own place. The
    // cut path must still know it.
    EXPECT_NEAR(hit->GetIntersectionPoint().x, 80, 1e-3);
  }
}

TEST_F(PathTest, APartInAProductIsReachedThroughIt) {
  const auto product = VEXVar<Product>::Take(new Product);
  const VEXVar<Part> shown = model->part;
  const std::vector<VEXBaseUnknown*> expected{product, shown, left};
  // Makes the path anew at each call, since the active object changes between the two.
  const auto pathOfLeft = [&] {
    return VEXPathElement_var::Take(VEXSelector::MakePath(*editor, *VEXIPathAccess_var(left)));
  };
  shown->product = product;
  editor->SetActiveObject(shown); // model, product, part; the plate's own path starts at the part
  // The active path meets the plate's own path at the part. The joined path drops the model and
  // reads product, part, plate.
  EXPECT_EQ(editor->GetUIActivePath().GetSize(), 3);
  EXPECT_EQ(ElementsOf(*pathOfLeft()), expected);
  editor->SetActiveObject(product); // no common element
  // The active path now ends at the product and the plate's own begins at the part, yet the answer
  // is the same.
  EXPECT_EQ(ElementsOf(*pathOfLeft()), expected);
}

TEST_F(PathTest, SendersAnswerForWhatIsUnderThePointer) {
  const auto another = model->Add({-20, 0, -30}); // behind the left one
  const VEXI3DGeoVisu_var visu(model);
  // The model's bag was filled before this plate was added, so its representation has to be put in
  // by hand.
  static_cast<VEX3DBagRep*>(visu->GetRep())->AddChild(VEXI3DGeoVisu_var(another)->GiveRep());
  const std::vector<VEXPick> picks = window->GetViewer()->GetCore()->Pick(320, 300);
  const auto all = VEXSO_var::Take(dynamic_cast<VEXSO*>(VEXMakePickedObject("VEXSO", picks)));
  ASSERT_TRUE(all);
  ASSERT_EQ(all->GetSize(), 2);
  // Nearest first. The second element is the plate, between its part and its face.
  EXPECT_EQ(all->GetElement(1)->GetElement(2), left);
  EXPECT_EQ(all->GetElement(2)->GetElement(2), another);
  const auto nearest = VEXBaseUnknown_var::Take(VEXMakePickedObject("VEXPathElement", picks));
  EXPECT_EQ(VEXVar<Plate>(nearest), left);
  // Without picks there is nothing to make, and below, a class that cannot be made from picks
  // gives null as well.
  EXPECT_EQ(VEXMakePickedObject("VEXPathElement", {}), nullptr);
  EXPECT_EQ(VEXMakePickedObject("VEXMouseEvent", picks), nullptr);
}

TEST_F(PathTest, AClassIsFoundByItsNameBeforeAnybodyHasUsedIt) {
  // Local to this test, so no other code can have asked for the class by name before the search
  // does.
  struct Unheard : VEXClass<Unheard, VEXBaseUnknown> {};
  const auto object = VEXVar<Unheard>::Take(new Unheard);
  const VEXPathElement path(object);
  std::string name = vex_class::NameOf(typeid(Unheard));
  EXPECT_EQ(path.SearchObject(name.c_str()), object);
  EXPECT_TRUE(VEXPathElement_var::Take(path.GetSubPath(name.c_str())));
}
