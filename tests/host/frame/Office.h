/*
 * Sets up a small model in an open editor and window for the tests that derive from Office. Tests
 * send mouse events through the static helpers, then read the outcome from the editor's sets or
 * from the items the viewer has drawn. Model, part and plates are held by counted references, and
 * the fixture closes the editor before its members go.
 */
#pragma once

#include <gtest/gtest.h>

#include <algorithm>

#include "../visualization/Scene.h"
#include "VEXApplicationFrame.h"
#include "VEXExtIVisu.h"
#include "VEXFrmEditor.h"
#include "VEXISubElements.h"
#include "VEXMouseEvent.h"
#include "VEXSelector.h"

struct VEXCell : VEXClass<VEXCell, VEXBaseUnknown> {};

/// A model as documents have them: a part, perhaps in a product, with plates of one face each.
namespace office {

struct Product : VEXClass<Product, VEXBaseUnknown> {};
struct Part : VEXClass<Part, VEXBaseUnknown> {
  VEXVar<Product> product;
};
struct Plate : VEXClass<Plate, VEXBaseUnknown> {
  // References run from plate to part to product and never back, so they form no cycle.
  VEXVar<Part> part;
  VEXMathPointf place;
  VEXVar<VEXCell> face = VEXVar<VEXCell>::Take(new VEXCell);
};
struct Model : VEXClass<Model, VEXBaseUnknown> {
  VEXVar<Part> part = VEXVar<Part>::Take(new Part);
  std::vector<VEXVar<Plate>> plates;
  Plate* Add(const VEXMathPointf& place) {
    plates.push_back(VEXVar<Plate>::Take(new Plate));
    plates.back()->part = part;
    plates.back()->place = place;
    // The pointer is borrowed from the vector. It stays good when the vector grows, because the
    // holders move and the plates do not.
    return plates.back();
  }
};

} // namespace office

/// The application with one model open in one view of 800 × 600 pixels, four to a millimetre.
class Office : public testing::Test {
protected:
  ~Office() override { editor->Close(); }

  VEXFrmWindow* OpenWindow(VEXFrmEditor* on) {
    const VEXEventScope act;
    return new VEXFrmWindow(on, "Window", 800, 600);
  }
  static void Move(VEXFrmWindow* in, float x, float y, unsigned keys = 0) {
    in->GetViewer()->UserMouse(VEXMouseMove, x, y, keys);
  }
  static void Click(VEXFrmWindow* in, float x, float y, unsigned keys = 0) {
    // The move comes first so that the pointer has met the object before the press. The release at
    // the same spot keeps this a click and not a drag.
    for (const int act : {VEXMouseMove, VEXMousePress, VEXMouseRelease})
      in->GetViewer()->UserMouse(act, x, y, keys);
  }
  static int CountHighlighted(VEXFrmWindow* in) {
    const std::vector<VEXDrawnItem>& items = in->GetViewer()->GetCore()->GetDrawnItems();
    // Counts drawn items and not members of sets, so a face that is both hovered and selected
    // counts once.
    return static_cast<int>(std::count_if(items.begin(), items.end(),
                                          [](const VEXDrawnItem& item) { return item.attributes.IsHighlight() != 0; }));
  }

  // The members below are built in this order and depend on it: the plates need the model, the
  // editor its part, and the window the editor.
  VEXApplicationFrame frame{1000, 700};
  VEXVar<office::Model> model = VEXVar<office::Model>::Take(new office::Model);
  // The middle of the view is pixel 400, 300, so 20 mm to the left is 80 pixels, which puts the
  // plate's middle at 320.
  office::Plate* left = model->Add({-20, 0, 0}); // pixels 300 to 340 by 280 to 320
  office::Plate* right = model->Add({20, 0, 0}); // pixels 460 to 500
  VEXFrmEditor_var editor = VEXFrmEditor_var::Take(new VEXFrmEditor(model, model->part));
  VEXFrmWindow* window = OpenWindow(editor);
};
