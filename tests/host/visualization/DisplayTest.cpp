/*
 * Follows a model object from a change to what the viewer shows. A change is sent as an event
 * through the object's own extension, the manager brings its rep up to date, and the next look at
 * the viewer must agree. Thing has no display code itself: the extensions named in the bindings
 * supply its rep, events and properties. It counts how often its rep is built, so the tests can
 * tell a needed rebuild from a wasted one.
 */
#include "Scene.h"
#include "VEXCallbackManager.h"
#include "VEXExtIVisu.h"
#include "VEXModelEvents.h"
#include "VEXModelNotifications.h"
#include "VEXMuiExternalServices.h"
#include "VEXVisManager.h"
#include "VEXVisProperties.h"

namespace {

/// An object of a model: a point, if it has one.
struct Thing : VEXClass<Thing, VEXBaseUnknown> {
  bool visible = true;
  int built = 0;
};

struct ThingVisu : VEXClass<ThingVisu, VEXExtIVisu> {
  static constexpr const char* Extends = "Thing";
  // BuildRep may return null for an object with nothing to show, so there may be no rep to
  // destroy.
  ~ThingVisu() override {
    if (_rep)
      _rep->Destroy();
  }
  VEXRep* BuildRep() override {
    auto* thing = static_cast<Thing*>(GetImpl());
    ++thing->built;
    return thing->visible ? new VEX3DPointRep({}) : nullptr;
  }
};
struct ThingEvents : VEXClass<ThingEvents, VEXModelEvents> {
  static constexpr const char* Extends = "Thing";
};
struct ThingProperties : VEXClass<ThingProperties, VEXVisProperties> {
  static constexpr const char* Extends = "Thing";
};

// Pairs each extension with the interface through which the tests reach it. The visual one also
// names the function that creates its adapter.
const VEXFillDictionary bindings[] = {
    {ThingVisu::MetaObject(), VEXI3DGeoVisu::MetaObject(), &VEXVisuAdapter<VEXI3DGeoVisu>::Create},
    {ThingEvents::MetaObject(), VEXIModelEvents::MetaObject()},
    {ThingProperties::MetaObject(), VEXIVisProperties::MetaObject()}};

class DisplayTest : public Scene {
protected:
  // Runs while both sides still exist: thing is a member and viewer belongs to the base class,
  // which is destroyed later. It also runs after tests that attached nothing or have already
  // detached.
  ~DisplayTest() override { VEXVisManager::GetVisManager()->Detach(thing, &viewer); }
  // Announces a change without making one. A test that wants a different picture sets the fields
  // of thing first.
  void Change() {
    VEXModify change(thing, VEXBaseUnknown::ClassId());
    VEXIModelEvents_var(thing)->Dispatch(change);
  }
  void SetShow(VEXShowAttribut show) {
    VEXVisPropertiesValues values;
    values.SetShow(show);
    // The value is stored before the event goes out, so that whoever reacts to the event finds the
    // new state. A failure here leaves this method but not the calling test.
    ASSERT_EQ(VEXIVisProperties_var(thing)->SetPropertiesAtt(values, VEXIVisProperties::Show), S_OK);
    VEXModifyShowAttribut change(thing, show, show == VEXShown ? VEXHidden : VEXShown);
    VEXIModelEvents_var(thing)->Dispatch(change);
  }

  VEXVar<Thing> thing = VEXVar<Thing>::Take(new Thing);
};

TEST_F(DisplayTest, TenChangesCostOneNewRepInTheSamePlace) {
  const VEXI3DGeoVisu_var visu(thing);
  auto* bag = Show(new VEX3DBagRep);
  bag->AddChild(visu->GiveRep());
  bag->AddChild(new VEX3DPointRep({1, 0, 0}));
  // Kept for comparing addresses after the rebuild. It is not used as a rep again once the changes
  // have been worked off.
  VEXRep* old = visu->GetRep();
  old->SetHighlightMode(1);
  for (int i = 0; i < 10; ++i)
    Change();
  viewer.Pick(0, 0);
  // One build for the first rep and one for the ten changes together make 2. The new rep takes
  // over the old one's place in the bag and its highlighting.
  EXPECT_EQ(thing->built, 2);
  EXPECT_NE(visu->GetRep(), old);
  EXPECT_EQ(bag->GetChild(0), visu->GetRep());
  EXPECT_EQ(bag->GetNbChildren(), 2);
  EXPECT_TRUE(visu->GetRep()->IsHighlighted());
}

TEST_F(DisplayTest, AnObjectIsHiddenAndShownAsItsPropertiesSay) {
  SetShow(VEXHidden);
  // The object is hidden before it is attached, so Attach itself must respect the stored property,
  // as no event follows it.
  VEXVisManager::GetVisManager()->Attach(thing, &viewer);
  EXPECT_TRUE(viewer.GetDrawnItems().empty());
  SetShow(VEXShown);
  EXPECT_EQ(viewer.GetDrawnItems().size(), 1u);
  SetShow(VEXHidden);
  EXPECT_TRUE(viewer.GetDrawnItems().empty());
  // Hiding and showing reuse the rep, so three switches add no build to the first.
  EXPECT_EQ(thing->built, 1);
}

TEST_F(DisplayTest, WhatIsSetForATimeMasksWhatIsStored) {
  const VEXIVisProperties_var properties(thing);
  const auto isHidden = [&] {
    VEXVisPropertiesValues values;
    VEXShowAttribut show;
    properties->GetPropertiesAtt(values, VEXIVisProperties::Show);
    values.GetShowAttr(show);
    return show == VEXHidden;
  };
  VEXVisManager::GetVisManager()->Attach(thing, &viewer);
  EXPECT_EQ(viewer.GetDrawnItems().size(), 1u);
  VEXVisPropertiesValues hidden;
  hidden.SetShow(VEXHidden);
  // The temporary value is returned by GetPropertiesAtt as well, not just used for drawing. The
  // stored one stays underneath and is back after the reset.
  VEXMuiExternalServices::SetTemporaryVisProperties(thing, hidden, VEXIVisProperties::Show);
  EXPECT_TRUE(isHidden());
  EXPECT_TRUE(viewer.GetDrawnItems().empty()); // though nothing was published
  VEXMuiExternalServices::ResetAllTemporaryVisProperties(thing);
  EXPECT_FALSE(isHidden());
  EXPECT_EQ(viewer.GetDrawnItems().size(), 1u);
}

TEST_F(DisplayTest, ABatchCountsAsEachOfItsEvents) {
  VEXVisManager::GetVisManager()->Attach(thing, &viewer);
  VEXModifyUpdate change(thing, VEXBaseUnknown::ClassId());
  VEXSOVisuEvents batch;
  batch.Add(&change);
  VEXIModelEvents_var(thing)->Dispatch(batch);
  // Called for its effect and not its result: the rebuild may wait until somebody asks for the
  // picture. Attaching costs one build and the event in the batch another.
  viewer.GetDrawnItems();
  EXPECT_EQ(thing->built, 2);
}

TEST_F(DisplayTest, AnObjectIsSeenOnceItHasSomethingToShow) {
  thing->visible = false;
  // BuildRep returns null here, so the manager must remember an object without a rep, or the later
  // change would have nothing to update.
  VEXVisManager::GetVisManager()->Attach(thing, &viewer);
  EXPECT_TRUE(viewer.GetDrawnItems().empty());
  thing->visible = true;
  Change();
  EXPECT_EQ(viewer.GetDrawnItems().size(), 1u);
  thing->visible = false;
  Change();
  EXPECT_TRUE(viewer.GetDrawnItems().empty());
}

TEST_F(DisplayTest, AViewerMayEndBeforeWhatItShows) {
  {
    // Ends with the block while thing is still attached to it. The Change that follows must not
    // reach for the destroyed viewer.
    VEXVizViewer brief(100, 100);
    VEXVisManager::GetVisManager()->Attach(thing, &brief);
    EXPECT_EQ(brief.GetDrawnItems().size(), 1u);
  }
  Change();
  // With 1 the object is drawn over the scene, and Detach gets the same 1 to take it away from
  // there.
  VEXVisManager::GetVisManager()->Attach(thing, &viewer, 1);
  EXPECT_TRUE(viewer.GetDrawnItems().at(0).overScene);
  VEXVisManager::GetVisManager()->Detach(thing, &viewer, 1);
  EXPECT_TRUE(viewer.GetDrawnItems().empty());
}

TEST_F(DisplayTest, ListenersHearAModelEventAtOnce) {
  struct Listener : VEXEventSubscriber {
    VEXBaseUnknown* heard = nullptr;
    void Hear(const char*, void*, VEXNotification* event, void*, int) {
      // The cast is unchecked. It holds because the listener is registered for VEXModify events
      // alone.
      heard = static_cast<VEXModelEntityNotification*>(event)->GetObject();
    }
  } listener;
  listener.AddCallback(thing, VEXModify::ClassName(), &Listener::Hear);
  Change();
  // Nothing is drawn in between, so the callback must have run within Dispatch itself.
  EXPECT_EQ(listener.heard, thing);
}

TEST_F(DisplayTest, SurfacesHaveTheColourOfTheirObjectUntilTheyGetOne) {
  const VEXIVisProperties_var properties(thing);
  VEXVisPropertiesValues values;
  const auto redOf = [&](int geometry) {
    VEXVisPropertiesValues read;
    // Starts at 0, which none of the checks expects, so a read that sets nothing is noticed.
    unsigned r = 0, g, b;
    EXPECT_EQ(properties->GetPropertiesAtt(read, VEXIVisProperties::Colour, geometry), S_OK);
    read.GetColor(r, g, b);
    return r;
  };
  values.SetColor(200, 0, 0);
  properties->SetPropertiesAtt(values, VEXIVisProperties::Colour);
  EXPECT_EQ(redOf(VEXIVisProperties::Surfaces), 200u);
  values.SetColor(7, 0, 0);
  properties->SetPropertiesAtt(values, VEXIVisProperties::Colour, VEXIVisProperties::Surfaces);
  // Surfaces now have a colour of their own, 7, while Lines still fall back to the 200 of the
  // whole object.
  EXPECT_EQ(redOf(VEXIVisProperties::Surfaces), 7u);
  EXPECT_EQ(redOf(VEXIVisProperties::Lines), 200u);
  EXPECT_EQ(properties->GetPropertiesAtt(values, 99), E_INVALIDARG);
}

} // namespace
