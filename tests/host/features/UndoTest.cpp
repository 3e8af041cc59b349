/*
 * Checks that undo and redo restore features, bodies, attributes, errors and tree order, and that
 * those who listen are told once. A test usually prepares its features outside a step, makes the
 * change inside Step(), and then drives the engine with UserUndo and UserRedo. Changes come either
 * from the features themselves or from records such as Note and PoleHeight registered with the
 * current transaction. The engine is reached through a static call and is not owned by the
 * fixture, so the fixture clears its steps at the end.
 */
#include "FeatureTest.h"

#include "LifeCycleObject.h"
#include "VEXBRepDecode.h"
#include "VEXDiaNoEngine.h"
#include "VEXError.h"
#include "VEXEventScope.h"
#include "VEXI3DGeoVisu.h"
#include "VEXIBRepAccess.h"
#include "VEXIDescendants.h"
#include "VEXIDocEvents.h"
#include "VEXIMfProcReport.h"
#include "VEXMMUpdateSettings.h"
#include "VEXSpecNotification.h"
#include "VEXSpecObjServices.h"
#include "VEXUpdateUI.h"

namespace {

class UndoTest : public FeatureTest {
protected:
  // Runs before the members of FeatureTest are destroyed, so the steps are dropped while the
  // document and the factory they refer to still exist.
  ~UndoTest() override {
    const VEXEventScope act;
    engine->Forget(nullptr); // there is no editor
  }
  // Runs act as one undoable step. The event scope opens before the transaction and closes after
  // act has returned, so checks placed behind a Step() see the state after the event has ended.
  template <class F> void Step(F act) {
    const VEXEventScope event;
    VEXDiaNoEngine::NewTransaction();
    act();
  }
  VEXISpecObject_var Datum() {
    VEXNurbsSurface* surface = Patch();
    const VEXISpecObject_var made = shapes->CreateDatum(Skin(surface));
    // The test's own hold on the surface ends here, while the skin goes on using it. Without this
    // the object count in CreationAndGeometryGoAndComeWithTheStep would not come out even.
    factory->Remove(surface);
    return made;
  }
  /// Gives a datum another body, a corner of which is 7 higher.
  void Raise(const VEXISpecObject_var& datum) {
    VEXNurbsSurface* higher = Patch();
    // Poles count from 1 in both directions, so (2, 2) is the corner at x = 10 and y = 10. The top
    // of the bounding box goes from 0 to 7. Raise() opens no step itself; the caller decides
    // whether the change can be undone.
    higher->SetOneControlPoint(2, 2, VEXMathPoint(10, 10, 7));
    Own(datum)->SetBody(Skin(higher));
    factory->Remove(higher);
  }
  static double HeightOf(VEXSpecObject* feature) {
    VEXMathBox box;
    feature->GetBody()->GetBoundingBox(box);
    return box.GetHigh().z;
  }
  // Collects the implementation pointers in tree order, so comparing two results checks both the
  // order and that the very same objects are there.
  std::vector<VEXBaseUnknown*> Children() {
    std::vector<VEXBaseUnknown*> children;
    const VEXIDescendants_var tree(document->GetPart());
    for (int i = 1; i <= tree->GetNumberOfChildren(); ++i)
      children.push_back(tree->GetChild(i)->GetImpl());
    return children;
  }
  VEXDiaNoEngine* engine = VEXDiaNoEngine::GetNoEngine();
};

/// Puts a pole of a bilinear surface up and down.
class PoleHeight : public VEXClass<PoleHeight, VEXSpecModification> {
public:
  // The constructor already lifts the pole. Creating the record is the change itself, and undo and
  // redo merely write one of two fixed heights.
  PoleHeight(VEXNurbsSurface* surface, const VEXISpecObject_var& feature) : _surface(surface), _feature(feature) {
    Lift(7);
  }
  void mRefuse(VEXOsmSetOfVEXISpecObject** touched) override { Set(0, touched); }
  void mRedo(int, VEXOsmSetOfVEXISpecObject** touched) override { Set(7, touched); }

private:
  void Lift(double height) { _surface->SetOneControlPoint(2, 2, VEXMathPoint(10, 10, height)); }
  // Adding the feature to touched tells the engine whom the record has changed, so that its
  // followers can be brought up to date.
  void Set(double height, VEXOsmSetOfVEXISpecObject** touched) {
    Lift(height);
    (*touched)->Add(_feature);
  }
  VEXNurbsSurface* _surface;
  VEXISpecObject_var _feature;
};

/// Writes what it is asked to do.
class Note : public VEXClass<Note, VEXSpecModification> {
public:
  // Keeps a reference to the text, so several records write into one string and their order can be
  // read from it: undoing b appends "-b", redoing it "+b".
  Note(std::string& text, char name, const VEXISpecObject_var& feature) : _text(text), _name(name), _feature(feature) {}
  void mRefuse(VEXOsmSetOfVEXISpecObject** touched) override { Write('-', touched); }
  void mRedo(int, VEXOsmSetOfVEXISpecObject** touched) override { Write('+', touched); }

private:
  void Write(char sign, VEXOsmSetOfVEXISpecObject** touched) {
    (_text += sign) += _name;
    Own(_feature)->GeometryChanged(); // whoever writes geometry says so
    (*touched)->Add(_feature);
  }
  std::string& _text;
  char _name;
  VEXISpecObject_var _feature;
};

/// Writes down which features undo and redo have touched.
class DocumentListener : public VEXClass<DocumentListener, VEXEventSubscriber> {
public:
  DocumentListener(VEXDocument* document, std::function<void()> onEvent) : _onEvent(std::move(onEvent)) {
    AddCallback(document, VEXIDocEvents_var(document)->GetUndoRedoEvent(), &DocumentListener::Hear);
  }
  std::vector<VEXBaseUnknown*> touched;

private:
  // Adds to touched without clearing it, so the list grows over several events. The callback runs
  // last and finds the list already filled.
  void Hear(const char*, void*, VEXNotification* notification, void*, int) {
    for (const VEXBaseUnknown_var& object : *dynamic_cast<VEXSpecNotification*>(notification)->GivePath())
      touched.push_back(object->GetImpl());
    _onEvent();
  }
  std::function<void()> _onEvent;
};

} // namespace

TEST_F(UndoTest, RecordsGoBackInReverseAndTheFeaturePublishesOnce) {
  const VEXISpecObject_var feature = Datum();
  std::string text;
  // Outside a step there is no transaction to register with.
  EXPECT_EQ(VEXSpecObjServices::GetCurrentTransaction(feature), nullptr);
  Step([&] {
    for (const char name : {'a', 'b', 'c'})
      VEXSpecObjServices::GetCurrentTransaction(feature)->Register(new Note(text, name, feature));
  });
  Listener listener;
  listener.Hear(Own(feature));
  std::size_t publishedBefore = 0;
  // Notes how many events the feature had published when the document's own event arrived. The
  // value 1 below shows that the feature speaks first.
  DocumentListener ofDocument(document, [&] { publishedBefore = listener.events.size(); });
  engine->UserUndo();
  // Registered as a, b, c, the records are taken back from the last to the first; redo runs them
  // forwards again.
  EXPECT_EQ(text, "-c-b-a");
  // Three records touched the same feature, yet it publishes once for the whole undo.
  EXPECT_EQ(listener.events.size(), 1u);
  EXPECT_EQ(publishedBefore, 1u);
  EXPECT_EQ(ofDocument.touched, std::vector<VEXBaseUnknown*>{Own(feature)});
  engine->UserRedo();
  EXPECT_EQ(text, "-c-b-a+a+b+c");
  EXPECT_EQ(listener.events.size(), 2u);
}

TEST_F(UndoTest, ARemovedFeatureComesBackToItsPlace) {
  const VEXISpecObject_var a = Datum(), b = Datum(), c = Datum(), d = Datum();
  const std::vector<VEXBaseUnknown*> before = Children();
  ASSERT_EQ(before.size(), 4u);
  const VEXBody* body = Own(c)->GetBody();
  // The third of four is taken, so a return to the end of the list would show up in the comparison
  // with before.
  Step([&] { LifeCycleObject_var(c)->remove(); });
  EXPECT_EQ(Children().size(), 3u);
  engine->UserUndo();
  EXPECT_EQ(Children(), before);
  // The feature returns with the same body object, not with a rebuilt one.
  EXPECT_EQ(Own(c)->GetBody(), body);
  EXPECT_EQ(Own(c)->GetPartContainer(), document->GetPartContainer());
  engine->UserRedo();
  EXPECT_EQ(Children().size(), 3u);
  EXPECT_EQ(Own(c)->GetPartContainer(), nullptr);
}

TEST_F(UndoTest, WhatWasDeletedOutsideAnyStepStaysGone) {
  VEXISpecObject_var made;
  Step([&] { made = Datum(); });
  // This removal belongs to no step, so the engine can't take it back. Undoing and redoing the
  // creation must not revive the feature either, and the second round shows that the first left
  // nothing behind.
  LifeCycleObject_var(made)->remove();
  for (int i = 0; i < 2; ++i) {
    engine->UserUndo();
    EXPECT_EQ(Own(made)->GetPartContainer(), nullptr);
    engine->UserRedo();
    EXPECT_EQ(Own(made)->GetPartContainer(), nullptr);
  }
}

TEST_F(UndoTest, CreationAndGeometryGoAndComeWithTheStep) {
  // Taken before anything is made, to be compared with the count after all steps are gone.
  const int count = factory->GetNumberOfObjects();
  VEXISpecObject_var made;
  Step([&] { made = Datum(); });
  VEXBody* body = Own(made)->GetBody();
  const VEXI3DGeoVisu_var shown(document);
  engine->UserUndo();
  EXPECT_TRUE(Children().empty());
  EXPECT_EQ(Own(made)->GetBody(), nullptr);
  engine->UserRedo();
  EXPECT_EQ(Children(), std::vector<VEXBaseUnknown*>{Own(made)});
  EXPECT_EQ(Own(made)->GetBody(), body);
  engine->UserUndo();
  // Lets go of the test's own handle, which could otherwise keep the undone feature and its
  // geometry beyond the step that is forgotten next.
  made = VEXISpecObject_var();
  Step([&] { Datum(); }); // what was undone is forgotten
  engine->UserUndo();
  {
    const VEXEventScope act;
    // The second datum is undone but still held for a redo. Its geometry leaves the factory when
    // the steps are forgotten.
    engine->Forget(nullptr);
  }
  EXPECT_EQ(factory->GetNumberOfObjects(), count);
}

TEST_F(UndoTest, ReplacedBodiesComeBackWithTheirNamesAndFollowersFollow) {
  const VEXISpecObject_var base = Datum();
  const VEXSpecObject_var curve = Make("TestDiagonal", base);
  curve->Update();
  VEXBody* body = Own(base)->GetBody();
  VEXListPtrVEXCell faces;
  body->GetAllCells(faces, 2);
  // The access is made once, before the body changes, and is asked again after each change. It
  // must lead to the face of whichever body the feature has at that time.
  const VEXIBRepAccess_var face(VEXBRepDecode(VEXCell_var(faces[1]), VEXIGeometricalElement_var(base)));
  const auto cellOfFace = [&]() -> VEXCell* { return VEXCell_var::Take(face->GetSelectedCell()); };
  Step([&] { Raise(base); });
  VEXBody* replaced = Own(base)->GetBody();
  // Nobody calls Update() on the curve here; it follows its base within the step.
  EXPECT_NEAR(HeightOf(curve), 7, 1e-3);
  // The second round starts from a redone state, which shows that redo leaves the step fit to be
  // undone again.
  for (int i = 0; i < 2; ++i) {
    engine->UserUndo();
    EXPECT_EQ(Own(base)->GetBody(), body);
    EXPECT_EQ(cellOfFace(), faces[1]);
    EXPECT_NEAR(HeightOf(curve), 0, 1e-3);
    engine->UserRedo();
    EXPECT_EQ(Own(base)->GetBody(), replaced);
    EXPECT_NE(cellOfFace(), faces[1]);
    EXPECT_NEAR(HeightOf(curve), 7, 1e-3);
  }
}

TEST_F(UndoTest, WhatFollowedInAStepGoesBackHoweverTheStepWentOn) {
  const VEXISpecObject_var other = Datum();
  // Each act runs in the same step, after the base was raised from 0 to 7; after is the height the
  // curve should have then. On another, flat base it is 0. A deleted curve, or one whose base is
  // deleted, keeps the body it got when it followed the raise, hence 7.
  const struct {
    const char* name;
    std::function<void(const VEXISpecObject_var& base, const VEXSpecObject_var& curve)> act;
    double after;
  } cases[] = {
      {"made anew", [](const auto&, const auto& curve) { curve->Update(); }, 7},
      {"put on another one",
       [&](const auto&, const auto& curve) {
         const VEXISpecAttrAccess_var attributes(curve);
         attributes->SetSpecObject(attributes->GetKey("Input"), other);
         curve->Update();
       },
       0},
      {"deleted", [](const auto&, const auto& curve) { LifeCycleObject_var(curve)->remove(); }, 7},
      {"left alone", [](const auto& base, const auto&) { LifeCycleObject_var(base)->remove(); }, 7},
  };
  for (const auto& [name, act, after] : cases) {
    SCOPED_TRACE(name);
    // Fresh features for each case keep one case from disturbing the next; other alone is shared
    // and stays flat.
    const VEXISpecObject_var base = Datum();
    const VEXSpecObject_var curve = Make("TestDiagonal", base);
    curve->Update();
    Step([&] {
      Raise(base);
      act(base, curve);
    });
    EXPECT_NEAR(HeightOf(curve), after, 1e-3);
    for (int i = 0; i < 2; ++i) {
      // A new listener each round starts counting at zero. However many changes the step made to
      // the curve, undo tells of it once.
      Listener listener;
      listener.Hear(curve);
      engine->UserUndo();
      EXPECT_NEAR(HeightOf(curve), 0, 1e-3);
      EXPECT_EQ(listener.events.size(), 1u);
      engine->UserRedo();
      EXPECT_NEAR(HeightOf(curve), after, 1e-3);
    }
  }
}

TEST_F(UndoTest, WhatStayedBehindAFeatureStaysThereWhenThatComesBack) {
  const VEXISpecObject_var base = Datum();
  const VEXSpecObject_var curve = Make("TestDiagonal", base);
  curve->Update();
  // With automatic update off, the base rises to 7 while the curve stays at 0. This happens
  // outside a step and so can't be undone.
  VEXMMUpdateSettings::GetUpdateSettings()->SetAutomaticUpdate(0);
  Raise(base);
  VEXMMUpdateSettings::GetUpdateSettings()->SetAutomaticUpdate(1);
  Step([&] { LifeCycleObject_var(base)->remove(); });
  // Bringing the base back must not make the curve catch up: it was behind before the removal, so
  // it stays at 0 rather than going to 7.
  engine->UserUndo();
  EXPECT_NEAR(HeightOf(curve), 0, 1e-3);
}

TEST_F(UndoTest, AnUpdateThatChangesNothingIsNoStep) {
  const VEXISpecObject_var base = Datum();
  const VEXSpecObject_var curve = Make("TestDiagonal", base), failing = Make("TestFailing", base);
  const auto update = [&] {
    // The deleter releases the update even when Run() throws, as it does in two of the three
    // calls.
    const std::unique_ptr<VEXUpdateUI, void (*)(VEXUpdateUI*)> all(VEXUpdateUI::CreateUpdateUI(),
                                                                   [](VEXUpdateUI* it) { it->Release(); });
    all->AddElement(document->GetPart());
    all->Run();
  };
  update();
  // The first run went through and this one fails. The failure is thus already in place when the
  // step repeats it, so the step changes nothing and no request is left.
  EXPECT_THROW(update(), VEXError);
  Step([&] { EXPECT_THROW(update(), VEXError); });
  EXPECT_EQ(engine->GetLastUndoRequest(), nullptr);
}

/// Whoever gives it may write into it.
TEST_F(UndoTest, AnEqualBodyThatIsGivenIsAStep) {
  const VEXISpecObject_var sheet = Datum();
  const VEXBody_var former = Own(sheet)->GetBody();
  Step([&] {
    // The new skin has the same shape as the former one but is another object. Being given is
    // enough to make a step, even without a visible difference.
    VEXIMfProcReport_var(sheet)->StoreBody(Skin(Patch()), 7);
    sheet->Update();
  });
  EXPECT_NE(Own(sheet)->GetBody(), former);
  engine->UserUndo();
  EXPECT_EQ(Own(sheet)->GetBody(), former);
}

TEST_F(UndoTest, WithoutWhatCameAndWentADeletedFeatureComesBackToItsPlace) {
  const VEXISpecObject_var a = Datum(), b = Datum(), c = Datum(), d = Datum();
  const std::vector<VEXBaseUnknown*> before = Children();
  // Read before the first of the four steps, so that Gather() below can join them from there on.
  const int first = VEXUndoRequest::GetNextNumber();
  VEXISpecObject_var passing;
  Step([&] {
    passing = Datum();
    // With p for passing and positions counted from 1, the order goes from a b c d to a p b c d,
    // then a p b d, d a p b and finally d a b.
    VEXIDescendants_var(document->GetPart())->SetPosition(passing, 2);
  });
  Step([&] { LifeCycleObject_var(c)->remove(); });
  Step([&] { VEXIDescendants_var(document->GetPart())->SetPosition(d, 1); });
  Step([&] { LifeCycleObject_var(passing)->remove(); });
  const std::vector<VEXBaseUnknown*> after = Children();
  {
    const VEXEventScope act;
    // Joined, the steps no longer show passing, which both came and went. The place of c was
    // recorded while passing stood before it, so it must be worked out anew for undo to give a b c
    // d.
    engine->Gather(first);
  }
  for (int i = 0; i < 2; ++i) {
    engine->UserUndo();
    EXPECT_EQ(Children(), before);
    engine->UserRedo();
    EXPECT_EQ(Children(), after);
  }
}

TEST_F(UndoTest, AFailedUpdateGoesBackWithTheAttributeThatCausedIt) {
  const VEXISpecObject_var base = Datum(), other = Datum();
  const VEXSpecObject_var feature = Make("TestFailing", base);
  // The first build succeeds; the one after the change of input fails.
  feature->Update();
  const VEXISpecAttrAccess_var attributes(feature);
  VEXISpecAttrKey* input = attributes->GetKey("Input");
  Step([&] {
    attributes->SetSpecObject(input, other);
    // The exception is caught inside the step, so the step ends normally and holds both the new
    // input and the failure.
    EXPECT_THROW(feature->Update(), VEXError);
  });
  EXPECT_EQ(feature->GetError(), 1);
  engine->UserUndo();
  EXPECT_EQ(feature->GetError(), 0);
  EXPECT_EQ(attributes->GetSpecObject(input), base);
  engine->UserRedo();
  // Redo restores the error together with the attribute, though the feature had been free of
  // errors in between.
  EXPECT_EQ(feature->GetError(), 1);
  EXPECT_EQ(attributes->GetSpecObject(input), other);
}

TEST_F(UndoTest, WhoFailsAgainIsToldOfBeforeThoseThatStandOnIt) {
  // Static, so that the type is declared once even if the test is repeated. The build function
  // captures this fixture and is set anew on each run.
  static VEXStartUp& higher = VEXStartUp::Declare("TestHigher", "Test.feat").Attribute("Input", 23, 1);
  higher.Build([this](VEXSpecObject& feature) {
    const double height = HeightOf(feature.GetInputs().front()) + 3;
    // With a flat base the features reach 3 and 6. With the base raised to 7, first reaches 10 and
    // second would reach 13, which is above 11 and fails.
    if (height > 11)
      throw VEXError("It is too high.");
    VEXNurbsSurface* surface = Patch();
    surface->SetOneControlPoint(2, 2, VEXMathPoint(10, 10, height));
    feature.SetBody(Skin(surface));
    factory->Remove(surface);
  });
  const VEXISpecObject_var base = Datum();
  const VEXSpecObject_var first = Make("TestHigher", base), second = Make("TestHigher", first),
                          curve = Make("TestDiagonal", second);
  for (VEXSpecObject* feature : {first, second, curve})
    feature->Update();
  Step([&] {
    // Without automatic update the test decides who is built and in which order: first succeeds,
    // second fails, and curve is not asked.
    VEXMMUpdateSettings::GetUpdateSettings()->SetAutomaticUpdate(0);
    Raise(base);
    first->Update();
    EXPECT_THROW(second->Update(), VEXError);
    VEXMMUpdateSettings::GetUpdateSettings()->SetAutomaticUpdate(1);
  });
  engine->UserUndo();
  // Listening starts after the undo, so the list holds the events of the redo alone.
  Listener listener;
  for (VEXSpecObject* feature : {first, second, curve})
    listener.Hear(feature);
  engine->UserRedo();
  EXPECT_EQ(second->GetError(), 1);
  std::vector<VEXSpecObject*> told;
  for (const Listener::Event& event : listener.events)
    told.push_back(event.feature);
  // The one that fails again still has its turn between its input and its follower; it is not put
  // off until the end.
  EXPECT_EQ(told, (std::vector<VEXSpecObject*>{first, second, curve}));
}

TEST_F(UndoTest, PolesWrittenInPlaceAreFollowedInBothDirections) {
  VEXNurbsSurface* surface = Patch();
  const VEXISpecObject_var base = shapes->CreateDatum(Skin(surface));
  factory->Remove(surface);
  const VEXSpecObject_var curve = Make("TestDiagonal", base);
  curve->Update();
  // Rounds the tops of both boxes to whole numbers, so that they can be compared exactly.
  const auto heights = [&] {
    std::vector<int> found;
    for (VEXSpecObject* feature : {Own(base), static_cast<VEXSpecObject*>(curve)}) {
      VEXMathBox box;
      feature->GetBody()->GetBoundingBox(box);
      found.push_back(static_cast<int>(std::lround(box.GetHigh().z)));
    }
    return found;
  };
  EXPECT_EQ(heights(), (std::vector{0, 0}));
  Step([&] { // without a record there is nothing to take back
    surface->SetOneControlPoint(2, 2, VEXMathPoint(10, 10, 3));
    Own(base)->GeometryChanged();
  });
  EXPECT_EQ(engine->GetLastUndoRequest(), nullptr);
  Step([&] {
    // Making the record lifts the pole to 7. GeometryChanged() follows, since the followers can't
    // notice a pole written in place.
    VEXSpecObjServices::GetCurrentTransaction(base)->Register(new PoleHeight(surface, base));
    Own(base)->GeometryChanged();
  });
  EXPECT_EQ(heights(), (std::vector{7, 7}));
  engine->UserUndo();
  // The height is 0 and not the 3 from the unrecorded change, because the record writes its fixed
  // lower height.
  EXPECT_EQ(heights(), (std::vector{0, 0}));
  engine->UserRedo();
  EXPECT_EQ(heights(), (std::vector{7, 7}));
}

TEST_F(UndoTest, JoinedStepsAreToldOnce) {
  const VEXISpecObject_var feature = Datum();
  std::string text;
  for (const char name : {'a', 'b'})
    Step([&] { VEXSpecObjServices::GetCurrentTransaction(feature)->Register(new Note(text, name, feature)); });
  VEXUndoRequest* last = engine->GetLastUndoRequest();
  // Joins the last step with the one before it: if the last has number 5, the argument is 4. One
  // undo then takes both back.
  last->AddUndoUntilNum(last->GetUndoNumber() - 1);
  Listener listener;
  listener.Hear(Own(feature));
  DocumentListener ofDocument(document, [] {});
  engine->UserUndo();
  engine->UserRedo();
  EXPECT_EQ(text, "-b-a+a+b");
  // One event for the undo and one for the redo, although two records touched the feature each
  // time.
  EXPECT_EQ(listener.events.size(), 2u);
  EXPECT_EQ(ofDocument.touched.size(), 2u);
}

TEST_F(UndoTest, JoinedStepsGoOnAfterTheyWereUndone) {
  const VEXISpecObject_var feature = Datum();
  std::string text;
  const auto note = [&](char name) {
    VEXSpecObjServices::GetCurrentTransaction(feature)->Register(new Note(text, name, feature));
  };
  for (const char name : {'a', 'b'})
    Step([&] { note(name); });
  VEXUndoRequest* joined = engine->GetLastUndoRequest();
  joined->AddUndoUntilNum(joined->GetUndoNumber() - 1);
  engine->UserUndo();
  engine->UserRedo();
  Step([&] {
    // Makes the running step go on with the joined one. The note that follows lands in it, so a
    // single undo takes back c, b and a.
    VEXDiaNoEngine::CommitTransaction(joined);
    note('c');
  });
  // Drops what the joining, undo and redo have written, leaving the last undo to be read by
  // itself.
  text.clear();
  engine->UserUndo();
  EXPECT_EQ(text, "-c-b-a");
}

TEST_F(UndoTest, ARecordThatFailsLosesNothing) {
  struct Failing : VEXClass<Failing, VEXSpecModification> {
    void mRefuse(VEXOsmSetOfVEXISpecObject**) override { throw VEXError("No."); }
    void mRedo(int, VEXOsmSetOfVEXISpecObject**) override {}
  };
  const VEXISpecObject_var feature = Datum();
  std::string text;
  Step([&] {
    VEXSpecTransaction* step = VEXSpecObjServices::GetCurrentTransaction(feature);
    step->Register(new Note(text, 'a', feature));
    step->Register(new Failing);
    step->Register(new Note(text, 'b', feature));
  });
  Listener listener;
  listener.Hear(Own(feature));
  // The throwing record lies between b and a. Undo still reaches a, publishes the feature, and
  // reports the error to the caller afterwards.
  EXPECT_THROW(engine->UserUndo(), VEXError);
  EXPECT_EQ(text, "-b-a");
  EXPECT_EQ(listener.events.size(), 1u);
  // The step remains available for redo after the failed undo, and the notes run forwards as
  // usual.
  EXPECT_TRUE(engine->UserRedo());
  EXPECT_EQ(text, "-b-a+a+b");
}
