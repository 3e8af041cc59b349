/*
 * Checks which events reach a subscriber that listens at a part, at a single feature or at a
 * feature's delete event, and how features share a prototype. Ear adds a callback for each Listen
 * and appends the class name of what arrives to one string, so a comparison covers both the kinds
 * and their order.
 */
#include "FeatureTest.h"

#include "LifeCycleObject.h"
#include "VEXFeatureNotifications.h"
#include "VEXIModelEvents.h"
#include "VEXISpecEvents.h"
#include "VEXInterfaceEvents.h"

namespace {

const VEXStartUp& plain = VEXStartUp::Declare("TestPlain", "Test.feat").Attribute("Input", 23, 1);

/// Writes down the classes of what it hears.
class Ear : public VEXClass<Ear, VEXEventSubscriber> {
public:
  void Listen(VEXBaseUnknown* to, const char* event) { AddCallback(to, event, &Ear::Note); }
  std::string heard;

private:
  void Note(const char*, void*, VEXNotification* event, void*, int) {
    heard += std::string(event ? event->IsA() : "nothing") + " ";
  }
};

} // namespace

TEST_F(FeatureTest, OneSubscriptionHearsAllThatHappensBelowTheFather) {
  const VEXISpecObject_var sheet = shapes->CreateDatum(Skin(Patch()));
  const VEXSpecObject_var user = Make("TestPlain", sheet);
  Ear ofPart, ofUser;
  const auto listen = [](Ear& ear, const VEXISpecObject_var& to) {
    ear.Listen(VEXIModelEvents_var(to)->GetDispatcher(), VEXNotificationDispatcher::GetConnexion());
  };
  listen(ofPart, document->GetPart());
  listen(ofUser, user);
  const VEXISpecAttrAccess_var attributes(user);
  attributes->SetSpecObject(attributes->GetKey("Input"), sheet);
  VEXModify modify(sheet, VEXISpecObject::ClassId());
  VEXIModelEvents_var(sheet)->Dispatch(modify);
  // Setting Input is published by user and heard at both places. The dispatch from sheet passes
  // user by, for sheet is the input of user and not below it, but it still reaches the part.
  EXPECT_EQ(ofPart.heard, "VEXModifyAttribut VEXModify ");
  EXPECT_EQ(ofUser.heard, "VEXModifyAttribut ");
}

TEST_F(FeatureTest, TheEndOfAFeatureIsHeardWhereItsEventsAreNamed) {
  const VEXSpecObject_var feature = Make("TestPlain", {});
  Ear ear;
  ear.Listen(VEXInterfaceEvents_var(feature), VEXISpecEvents_var(feature)->GetDeleteEvent());
  LifeCycleObject_var(feature)->remove();
  // The callback comes without a notification here, so Note takes its null branch.
  EXPECT_EQ(ear.heard, "nothing ");
}

TEST_F(FeatureTest, FeaturesOfATypeReferToOnePrototypeThatRefersToNone) {
  const auto prototype = [](VEXISpecObject* of) { return VEXISpecObject_var::Take(of->GetReferenceObject()); };
  const VEXISpecObject_var first = prototype(Make("TestPlain", {}));
  ASSERT_TRUE(first);
  EXPECT_EQ(first, prototype(Make("TestPlain", {})));
  EXPECT_FALSE(prototype(first));
  EXPECT_FALSE(first->GetContainer());
}
