/*
 * Clicks in an 800 by 600 window and checks which cell the click selects. A click goes through the
 * viewer's mouse entry, and the outcome is read back from the editor's CSO as a path. One test
 * compares that path with the one an access to the same cell gives; the other checks that the
 * choice between two coinciding patches survives a removal and its undo.
 */
#include "FeatureTest.h"

#include "LifeCycleObject.h"
#include "VEXApplicationFrame.h"
#include "VEXBRepDecode.h"
#include "VEXDiaNoEngine.h"
#include "VEXEventScope.h"
#include "VEXFrmEditor.h"
#include "VEXIPathAccess.h"
#include "VEXIREdge.h"
#include "VEXMouseEvent.h"

namespace {

/// Patches from 0 to 10 cover the pixels 400 to 440 by 260 to 300.
class PickingTest : public FeatureTest {
protected:
  PickingTest() {
    const VEXEventScope act;
    window = new VEXFrmWindow(editor, "Part", 800, 600);
  }
  ~PickingTest() override { editor->Close(); }
  // Gives null unless exactly one element is selected, so a miss and a multiple selection look
  // alike to the caller.
  VEXPathElement_var Click(float x, float y) {
    for (const int act : {VEXMouseMove, VEXMousePress, VEXMouseRelease})
      window->GetViewer()->UserMouse(act, x, y, 0);
    return editor->GetCSO()->GetSize() == 1 ? editor->GetCSO()->GetElement(1) : nullptr;
  }
  VEXApplicationFrame frame{1000, 700};
  VEXFrmEditor_var editor = VEXFrmEditor_var::Take(new VEXFrmEditor(document, VEXBaseUnknown_var(document->GetPart())));
  VEXFrmWindow* window;
};

} // namespace

TEST_F(PickingTest, APickedCellHasThePathOfItsAccess) {
  const VEXISpecObject_var feature = shapes->CreateDatum(Skin(Patch()));
  // With 4 pixels to a unit, (420, 280) is the middle of the patch and (420, 260) the middle of a
  // border. Dimension 2 reads entry 0, dimension 1 entry 1.
  const VEXMathPoint2Df inside[] = {{420, 280}, {420, 260}}; // the face, an edge
  for (const int dimension : {2, 1}) {
    const VEXMathPoint2Df& at = inside[2 - dimension];
    const VEXPathElement_var picked = Click(at.x, at.y);
    ASSERT_TRUE(picked);
    EXPECT_EQ(picked->GetSize(), 3);
    const VEXCell_var cell(picked);
    ASSERT_TRUE(cell);
    EXPECT_EQ(cell->GetDimension(), dimension);
    EXPECT_EQ(static_cast<bool>(VEXIREdge_var(picked)), dimension == 1);
    const VEXIPathAccess_var access(VEXBRepDecode(cell, VEXIGeometricalElement_var(feature)));
    EXPECT_TRUE(*picked == *VEXPathElement_var::Take(access->GetPath()));
  }
}

TEST_F(PickingTest, OfTwoPatchesAtOnePlaceTheSameOneIsPickedAfterTheOtherCameBack) {
  const VEXISpecObject_var older = shapes->CreateDatum(Skin(Patch())), newer = shapes->CreateDatum(Skin(Patch()));
  const VEXPathElement_var picked = Click(420, 280);
  ASSERT_TRUE(picked);
  {
    const VEXEventScope act;
    // The removal needs a transaction, as UserUndo below has to bring the older patch back.
    VEXDiaNoEngine::NewTransaction();
    LifeCycleObject_var(older)->remove();
  }
  Click(420, 280);
  VEXDiaNoEngine::GetNoEngine()->UserUndo();
  const VEXPathElement_var again = Click(420, 280);
  ASSERT_TRUE(again);
  EXPECT_TRUE(*again == *picked);
}
