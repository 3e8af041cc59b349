/*
 * Checks editors together with their windows, viewers, commands and the compass, using the frame,
 * window, editor and model that Office provides. Many tests subscribe a Listener and look at the
 * state from inside the event, since the order in which an editor is taken apart matters to those
 * who hear of it. The compass tests drag in pixels and compare the resulting axis in model units.
 * Sniff hooks into those drags through a dictionary entry and acts only while its static switch is
 * on.
 */
#include "Office.h"
#include "VEXCallbackManager.h"
#include "VEXFillDictionary.h"
#include "VEXI3DCompassSniff.h"

namespace {

/// Writes down what it hears, and how things stand then.
struct Listener : VEXClass<Listener, VEXEventSubscriber> {
  // The note is stored before subscribing, so an event finds it in place. There is room for one
  // note: a second call would replace it for the first subscription too, which is why the tests
  // use a listener for each event.
  void Hear(VEXBaseUnknown* publisher, const char* event, std::function<void(VEXNotification*)> note) {
    _note = std::move(note);
    AddCallback(publisher, event, &Listener::Call);
  }

private:
  void Call(const char*, void*, VEXNotification* notification, void*, int) { _note(notification); }
  std::function<void(VEXNotification*)> _note;
};

/// Snaps the compass to the plates.
struct Sniff : VEXClass<Sniff, VEXI3DCompassSniff> {
  static constexpr const char* Extends = "VEXKyDRQ_Move";
  HRESULT Start() override { return ++starts, S_OK; }
  HRESULT SniffLine(VEXPathElement*, const VEXMathDirection*, VEXMathAxis*, void*) override { return E_NOTIMPL; }
  HRESULT Reset() override { return S_OK; }
  // Leaves the flag untouched while switched off, so the caller's own value stands.
  HRESULT IsActive(int* flag) override {
    if (isActive)
      *flag = 1;
    return S_OK;
  }
  // Without an element under the mouse it leaves both the axis and changed alone, and the ordinary
  // drag applies.
  HRESULT SniffManipulation(VEXPathElement* under, const VEXMathDirection* sight, const VEXMathAxis* eye,
                            const int* mode, VEXMathAxis* compass, int* changed, void*) override {
    if (!under)
      return S_OK;
    // Follows the line of sight to the plane z = 0. From an eye at height 100 looking along (0, 0,
    // -1), the factor is -100 / -1 = 100.
    const VEXMathPoint at = eye->GetOrigin() + *sight * (-eye->GetOrigin().z / sight->z);
    // The mode is written into z, so the test can read from the compass which mode was handed
    // over.
    compass->SetOrigin({at.x, at.y, static_cast<double>(*mode)});
    *changed = 1;
    return S_OK;
  }
  HRESULT End() override { return ++ends, S_OK; }
  // Static, because the tests hold no Sniff object and still need to switch it and read its
  // counts.
  static inline bool isActive = false;
  static inline int starts = 0, ends = 0;
};
const VEXFillDictionary sniffs(Sniff::MetaObject(), VEXI3DCompassSniff::MetaObject());

} // namespace

struct VEXKyDRQ_Move : VEXClass<VEXKyDRQ_Move, VEXBaseUnknown> {
  static VEXBaseUnknown* CreateItself() { return new VEXKyDRQ_Move; }
};
static const VEXMetaClass* const known = VEXKyDRQ_Move::MetaObject();

using EditorTest = Office;

TEST_F(EditorTest, TheCurrentEditorIsThatOfTheCurrentWindow) {
  const auto other = VEXVar<office::Model>::Take(new office::Model);
  const auto second = VEXFrmEditor_var::Take(new VEXFrmEditor(other, other->part));
  // A new editor becomes the current one before it has a window.
  EXPECT_EQ(VEXFrmEditor::GetCurrentEditor(), second);
  VEXFrmWindow* window2 = OpenWindow(second);
  std::vector<VEXViewer*> activated;
  Listener listener;
  listener.Hear(frame.GetLayout(), VEXFrmLayout::WINDOW_ACTIVATED,
                [&](VEXNotification*) { activated.push_back(VEXViewer::GetCurrentViewer()); });
  frame.GetLayout()->Activate(window);
  // Activating the active window again is not published: three calls leave two entries in
  // activated.
  frame.GetLayout()->Activate(window);
  EXPECT_EQ(VEXFrmEditor::GetCurrentEditor(), editor);
  frame.GetLayout()->Activate(window2);
  EXPECT_EQ(VEXFrmEditor::GetCurrentEditor(), second);
  EXPECT_EQ(activated, (std::vector{window->GetViewer(), window2->GetViewer()}));
  window2->UserClose();
  EXPECT_EQ(VEXFrmEditor::GetCurrentEditor(), editor);
  EXPECT_EQ(VEXViewer::GetCurrentViewer(), window->GetViewer());
  // Its window is gone and it is no longer current, so closing it leaves the current editor as it
  // is.
  second->Close();
  EXPECT_EQ(VEXFrmEditor::GetCurrentEditor(), editor);
}

TEST_F(EditorTest, ItsEndIsToldWhileItsViewsAreWhole) {
  VEXFrmWindow* second = OpenWindow(editor);
  std::vector<std::string> told;
  Listener closing, ending, activating;
  closing.Hear(frame.GetLayout(), VEXFrmEditor::EDITOR_CLOSE_ENDED, [&](VEXNotification* notification) {
    const auto* closed = dynamic_cast<VEXFrmEditorNotification*>(notification);
    ASSERT_TRUE(closed);
    EXPECT_EQ(closed->GetEditor(), editor);
    // By the time the end is told, the editor is no longer current, but both its views still
    // exist. A listener may still look at them.
    EXPECT_EQ(VEXFrmEditor::GetCurrentEditor(), nullptr);
    EXPECT_EQ(VEXViewer::GetViewers().size(), 2u);
    told.push_back("editor");
  });
  ending.Hear(second->GetViewer(), VEXViewer::VIEWER_DESTROYED, [&](VEXNotification*) {
    EXPECT_EQ(VEXViewer::GetCurrentViewer(), nullptr);
    // The view still has its support while its end is announced.
    EXPECT_TRUE(second->GetViewer()->GetSupport());
    told.push_back("viewer");
  });
  activating.Hear(frame.GetLayout(), VEXFrmLayout::WINDOW_ACTIVATED,
                  [&](VEXNotification*) { told.push_back("activated"); });
  editor->Close();
  // The second call has no effect; the list below holds the end of the editor once.
  editor->Close();
  EXPECT_EQ(told, (std::vector<std::string>{"editor", "activated", "viewer"}));
  EXPECT_TRUE(VEXViewer::GetViewers().empty());
  EXPECT_FALSE(editor->Get3DCompass());
}

TEST_F(EditorTest, ItsEndCancelsTheCommandsThatWereStartedInItAlone) {
  struct Telling : VEXClass<Telling, VEXCommand> {
    Telling(std::string& told, char letter) : _told(told), _letter(letter) {}
    VEXStatusChangeRC Activate(VEXCommand*, VEXNotification*) override { return Tell('+'); }
    VEXStatusChangeRC Cancel(VEXCommand*, VEXNotification*) override { return Tell('-'); }

  private:
    VEXStatusChangeRC Tell(char what) {
      _told += {_letter, what, ' '};
      return VEXStatusChangeRCCompleted;
    }
    std::string& _told;
    char _letter;
  };
  std::string told;
  frame.UserStart(new Telling(told, 'a'));
  const auto other = VEXVar<office::Model>::Take(new office::Model);
  // The command a was started in the fixture's editor, so opening and closing another editor
  // leaves it running.
  VEXFrmEditor_var::Take(new VEXFrmEditor(other, other->part))->Close();
  EXPECT_EQ(std::exchange(told, ""), "a+ ");
  const auto second = VEXFrmEditor_var::Take(new VEXFrmEditor(other, other->part));
  // Started while second is current, b belongs to that editor. Closing it cancels b, and a becomes
  // active again.
  frame.UserStart(new Telling(told, 'b'));
  second->Close();
  EXPECT_EQ(std::exchange(told, ""), "b+ b- a+ ") << "the former one comes back";
  editor->Close();
  EXPECT_EQ(told, "a- ");
}

TEST_F(EditorTest, WhoHearsOfItsEndMayKeepIt) {
  const auto other = VEXVar<office::Model>::Take(new office::Model);
  auto dropped = VEXFrmEditor_var::Take(new VEXFrmEditor(other, other->part));
  VEXFrmEditor_var kept;
  Listener listener;
  listener.Hear(frame.GetLayout(), VEXFrmEditor::EDITOR_CLOSE_ENDED, [&](VEXNotification* notification) {
    kept = dynamic_cast<VEXFrmEditorNotification*>(notification)->GetEditor();
  });
  // Drops the test's handle without calling Close(), and the end is told all the same. The
  // listener takes a new handle during the event, and the editor must still be usable through it.
  dropped = nullptr;
  ASSERT_TRUE(kept);
  EXPECT_EQ(kept->GetDocument(), other);
}

TEST_F(EditorTest, ADocumentOpenedAgainStandsAtItsPlace) {
  // At 4 pixels to a millimetre this shift is 400 pixels. Had the new editor inherited it, the
  // click below would miss the plate at -20 mm.
  editor->SetModelTransformation(VEXMathTransformation(VEXMathVector(100, 0, 0)));
  editor->Close();
  editor = VEXFrmEditor_var::Take(new VEXFrmEditor(model, model->part));
  window = OpenWindow(editor);
  Click(window, 320, 300);
  EXPECT_EQ(editor->GetCSO()->GetSize(), 1);
}

TEST_F(EditorTest, AWindowClosedAsAPanelEndsWithItsView) {
  // Closing through the base type must have the same effect as closing the window itself,
  // including the end of its viewer.
  VEXDlgWindow* panel = window;
  EXPECT_TRUE(panel->UserClose());
  EXPECT_TRUE(VEXViewer::GetViewers().empty());
}

TEST_F(EditorTest, AViewIsAsLargeAsItsWindow) {
  // One size is larger in both directions than the other, so the view has to shrink as well as
  // take a size.
  for (const auto& [width, height] : {std::pair{1000, 900}, {400, 300}}) {
    window->UserResize(width, height);
    float across = 0, down = 0;
    window->GetViewer()->GetGraphicSize(across, down);
    EXPECT_EQ(across, width);
    EXPECT_EQ(down, height);
  }
}

TEST_F(EditorTest, TheMainWindowMayBeClosed) {
  ASSERT_TRUE(frame.GetMainWindow());
  EXPECT_EQ(frame.GetMainWindow()->GetViewer(), nullptr);
  auto* panel = new VEXDlgWindow(frame.GetMainWindow(), "Panel");
  EXPECT_TRUE(panel->IsReachable());
  // The frame then gives null for its main window, while the editor in the other window stays
  // current.
  frame.GetMainWindow()->UserClose();
  EXPECT_EQ(frame.GetMainWindow(), nullptr);
  EXPECT_EQ(VEXFrmEditor::GetCurrentEditor(), editor);
}

TEST_F(EditorTest, TheApplicationKnowsItsWorkbenchAndWhetherItIsBusy) {
  EXPECT_EQ(frame.GetCurrentWorkbench()->GetName(), "VEXKyDRQ");
  {
    const VEXEventScope act;
    // The busy state lasts until the event scope ends, and nobody has to reset it.
    frame.SetBusyCursor();
    EXPECT_TRUE(frame.IsBusy());
  }
  EXPECT_FALSE(frame.IsBusy());
  auto* onGeometry = dynamic_cast<VEXCheckHeader*>(VEXCommandHeader::Find("TrapSelectionOnGeometry"));
  ASSERT_TRUE(onGeometry);
  // The header is a switch: the first press turns it on, the second off.
  for (const int state : {1, 0}) {
    frame.UserPress("TrapSelectionOnGeometry");
    EXPECT_EQ(onGeometry->GetState(), state);
  }
}

TEST_F(EditorTest, TheCompassHasThreePlanes) {
  const VEXI3DCompass_var compass = editor->Get3DCompass();
  const VEXMathDirection first(0, 1, 0), second(0, 0, 1), third(1, 0, 0);
  const VEXMathPoint origin(1, 2, 3);
  compass->SetLook(7);
  // Placed before the listeners subscribe, so it doesn't count among the moves.
  compass->SetPosition({origin, first, second, third});
  int moves = 0, others = 0;
  Listener moved, looked;
  moved.Hear(compass->GetPublisher(), compass->GetEventName(8), [&](VEXNotification*) { ++moves; });
  looked.Hear(compass->GetPublisher(), compass->GetEventName(2), [&](VEXNotification*) { ++others; });
  // Each plane is spanned by two directions and has the remaining one as its normal, in cyclic
  // order: index 1 gives second and third with first as normal.
  const VEXMathDirection planes[][3] = {{first, second, third}, {second, third, first}, {third, first, second}};
  for (const int index : {1, 2, 0}) {
    compass->SetPlaneIndex(index);
    // The index counts from 0, the privileged plane from 1.
    EXPECT_EQ(compass->GetPrivilegedPlane(), index + 1);
    VEXMathPlane plane;
    compass->GetPlane(plane);
    EXPECT_EQ(plane.GetFirstDirection(), planes[index][0]);
    EXPECT_EQ(plane.GetSecondDirection(), planes[index][1]);
    EXPECT_EQ(plane.GetNormal(), planes[index][2]);
    EXPECT_EQ(plane.GetOrigin(), origin);
  }
  EXPECT_EQ(moves, 3);
  EXPECT_EQ(others, 0);
  EXPECT_EQ(compass->GetLook(), 7);
}

TEST_F(EditorTest, AHandDragsTheCompassInTheScene) {
  const double turned = std::sqrt(0.5);
  const struct {
    int mode;
    VEXMathPoint2Df from, to;
    VEXMathAxis expected;
  } cases[] = {
      // The part is shown a quarter turned, but that is nothing to the compass; 40 pixels are 10 mm.
      {2, {400, 300}, {440, 260}, {{10, 0, 0}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1}}},
      {3, {400, 300}, {440, 260}, {{0, 10, 0}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1}}},
      {4, {400, 300}, {440, 260}, VEXMathOIJK}, // it points at the eye
      {5, {400, 300}, {440, 260}, {{10, 10, 0}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1}}},
      {6, {400, 300}, {440, 260}, {{0, 10, 0}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1}}}, // seen from its edge
      {11, {440, 300}, {428.284271f, 271.715729f}, {{}, {turned, turned, 0}, {-turned, turned, 0}, {0, 0, 1}}},
      {9, {400, 260}, {400, 260 - 10 * 3.14159265f}, {{}, {1, 0, 0}, {0, turned, -turned}, {0, turned, turned}}},
      {12, {400, 300}, {440, 260}, VEXMathOIJK},
  };
  editor->SetModelTransformation(VEXMathTransformation(VEXMathLine({}, VEXMathDirection(0, 0, 1)), 90));
  const VEXI3DCompass_var compass = editor->Get3DCompass();
  for (const auto& [mode, from, to, expected] : cases)
    for (const int moves : {1, 20}) {
      compass->SetPosition(VEXMathOIJK);
      compass->UserDrag(mode, from, to, moves);
      VEXMathAxis axis;
      compass->GetPosition(axis);
      EXPECT_LT(axis.GetOrigin().DistanceTo(expected.GetOrigin()), 1e-4) << mode;
      EXPECT_LT((axis.GetFirstDirection() - expected.GetFirstDirection()).Norm(), 1e-4) << mode;
      EXPECT_LT((axis.GetSecondDirection() - expected.GetSecondDirection()).Norm(), 1e-4) << mode;
      EXPECT_LT((axis.GetThirdDirection() - expected.GetThirdDirection()).Norm(), 1e-4) << mode;
    }
}

TEST_F(EditorTest, ADragOfTheCompassEndsWithItsView) {
  const VEXI3DCompass_var compass = editor->Get3DCompass();
  int moves = 0;
  Listener moved;
  moved.Hear(compass->GetPublisher(), compass->GetEventName(8), [&](VEXNotification*) {
    ++moves;
    VEXDlgWindow* panel = window;
    // Closes the window in the middle of the drag. The count of 1 shows that no further move is
    // published afterwards.
    panel->UserClose();
  });
  compass->UserDrag(2, {400, 300}, {440, 300});
  EXPECT_EQ(moves, 1);
}

TEST_F(EditorTest, TheCompassSnapsToWhatLiesUnderTheMouse) {
  const VEXI3DCompass_var compass = editor->Get3DCompass();
  const struct {
    int mode;
    VEXMathPoint2Df to;
    VEXMathPoint expected;
  } cases[] = {{2, {480, 300}, {20, 0, 2}}, {12, {320, 300}, {-20, 0, 12}}, {2, {440, 300}, {10, 0, 0}}};
  Sniff::isActive = true;
  for (const auto& [mode, to, expected] : cases) {
    compass->SetPosition(VEXMathOIJK);
    compass->UserDrag(mode, {400, 300}, to);
    VEXMathAxis axis;
    compass->GetPosition(axis);
    EXPECT_LT(axis.GetOrigin().DistanceTo(expected), 1e-4) << mode;
  }
  // The switch is static and outlives the test, so it must be off again before other tests drag
  // the compass.
  Sniff::isActive = false;
  // Both counts run over the whole process, so this covers drags from earlier tests too: each
  // start has had its end.
  EXPECT_EQ(Sniff::starts, Sniff::ends);
}

TEST_F(EditorTest, ACommandGivesTheActiveObjectBack) {
  const auto held = VEXBaseUnknown_var::Take(editor->GetEditorObject());
  EXPECT_EQ(held, model->part);
  editor->SetActiveObject(left);
  // With 0 the object is given back but left stays active; with 1 it also becomes the active
  // object again. The last element of the path, counted from 1, is the active one.
  editor->GiveBackEditorObject(held, 0);
  EXPECT_EQ(editor->GetUIActivePath().GetElement(editor->GetUIActivePath().GetSize()), left);
  editor->GiveBackEditorObject(held, 1);
  EXPECT_EQ(editor->GetUIActivePath().GetElement(editor->GetUIActivePath().GetSize()), model->part);
}
