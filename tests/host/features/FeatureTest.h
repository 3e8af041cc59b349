/*
 * Gives each feature test a fresh part document, helpers that make a small sheet and a feature on
 * an input, and a subscriber that records updates. The factories come out of the document, so
 * document has to be declared before them. Make does not build the feature; a test calls Update or
 * changes the input for that.
 */
#pragma once

#include <gtest/gtest.h>

#include "VEXCallbackManager.h"
#include "VEXDocument.h"
#include "VEXIPHKFactory.h"
#include "VEXISpecAttrAccess.h"
#include "VEXTopCreation.h"

inline VEXSpecObject* Own(const VEXISpecObject_var& feature) { return static_cast<VEXSpecObject*>(feature->GetImpl()); }

/// Writes down who publishes a new stamp, and what the feature is at that moment.
class Listener : public VEXClass<Listener, VEXEventSubscriber> {
public:
  void Hear(VEXSpecObject* feature) { AddCallback(feature, VEXISpecObject::UPDATE_STAMP_MODIFIED(), &Listener::Note); }
  struct Event {
    VEXSpecObject* feature;
    VEXBody* body;
    int stamp;
  };
  std::vector<Event> events;

private:
  // Body and stamp are read at once, during the callback, because a later update would replace
  // them.
  void Note(const char*, void* publisher, VEXNotification*, void*, int) {
    auto* feature = dynamic_cast<VEXSpecObject*>(static_cast<VEXBaseUnknown*>(publisher));
    events.push_back({feature, feature->GetBody(), feature->GetUpdateStamp()});
  }
};

class FeatureTest : public testing::Test {
protected:
  VEXDocument_var document = VEXDocument_var::Take(VEXDocument::CreatePart("Part"));
  VEXGeoFactory* factory = document->GetGeoFactory();
  VEXIPHKFactory_var shapes{document->GetPartContainer()};
  VEXTopData data;

  VEXNurbsSurface* Patch() {
    VEXMathGridOfPoints poles(2, 2);
    for (int i = 0; i < 2; ++i)
      for (int j = 0; j < 2; ++j)
        poles.SetPoint(i, j, VEXMathPoint(10 * i, 10 * j, 0));
    const VEXKnotVector knots(1);
    return factory->CreateNurbsSurface(knots, knots, 0, poles, nullptr);
  }
  VEXBody* Skin(VEXSurface* surface) {
    VEXSurLimits limits;
    surface->GetLimits(limits);
    const std::unique_ptr<VEXTopSkin> skin(VEXCreateTopSkin(factory, &data, surface, limits));
    skin->Run();
    return skin->GetResult();
  }
  // The type must have been declared, for the result of Find is dereferenced, and it must have an
  // attribute named Input.
  VEXSpecObject_var Make(const char* type, const VEXISpecObject_var& input) {
    const VEXSpecObject_var made = document->GetPartContainer()->Create(*VEXStartUp::Find(type), type);
    const VEXISpecAttrAccess_var attributes(made);
    attributes->SetSpecObject(attributes->GetKey("Input"), input);
    return made;
  }
};
