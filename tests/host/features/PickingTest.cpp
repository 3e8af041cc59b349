#include "FeatureTest.h"

#include "VEXApplicationFrame.h"
#include "VEXBRepDecode.h"
#include "VEXEventScope.h"
#include "VEXFrmEditor.h"
#include "VEXIPathAccess.h"
#include "VEXIREdge.h"
#include "VEXMouseEvent.h"

using PickingTest = FeatureTest;

TEST_F(PickingTest, APickedCellHasThePathOfItsAccess) {
  VEXApplicationFrame frame(1000, 700);
  const VEXISpecObject_var feature =
      shapes->CreateDatum(Skin(Patch())); // from 0 to 10: pixels 400 to 440 by 260 to 300
  const auto editor = VEXFrmEditor_var::Take(new VEXFrmEditor(document, VEXBaseUnknown_var(document->GetPart())));
  VEXFrmWindow* window = nullptr;
  {
    const VEXEventScope act;
    window = new VEXFrmWindow(editor, "Part", 800, 600);
  }
  const VEXMathPoint2Df inside[] = {{420, 280}, {420, 260}}; // the face, an edge
  for (const int dimension : {2, 1}) {
    const VEXMathPoint2Df& at = inside[2 - dimension];
    for (const int act : {VEXMouseMove, VEXMousePress, VEXMouseRelease})
      window->GetViewer()->UserMouse(act, at.x, at.y, 0);
    ASSERT_EQ(editor->GetCSO()->GetSize(), 1);
    const VEXPathElement_var picked = editor->GetCSO()->GetElement(1);
    EXPECT_EQ(picked->GetSize(), 3);
    const VEXCell_var cell(picked);
    ASSERT_TRUE(cell);
    EXPECT_EQ(cell->GetDimension(), dimension);
    EXPECT_EQ(static_cast<bool>(VEXIREdge_var(picked)), dimension == 1);
    const VEXIPathAccess_var access(VEXBRepDecode(cell, VEXIGeometricalElement_var(feature)));
    EXPECT_TRUE(*picked == *VEXPathElement_var::Take(access->GetPath()));
  }
  editor->Close();
}
