/*
 * Checks how features are built, rebuilt, referred to, shown and removed, using small test types
 * with simple build functions. BuildDiagonal makes a wire between the corners of its input
 * surface, so a changed input shows in the body of what stands on it. The update tests change a
 * base through GeometryChanged or SetBody and then compare stamps, errors and the order that
 * Listener wrote down. Later tests follow references through a journal, or compare the factory's
 * object count after removal, for which the handles must have been let go first.
 */
#include "FeatureTest.h"

#include "../modeler/topology/Bodies.h"
#include "LifeCycleObject.h"
#include "VEX3DFaceGP.h"
#include "VEXBRepDecode.h"
#include "VEXError.h"
#include "VEXI3DGeoVisu.h"
#include "VEXIAlias.h"
#include "VEXIDescendants.h"
#include "VEXIFeaturize.h"
#include "VEXIMfBRep.h"
#include "VEXIMfBiDimResult.h"
#include "VEXIMfInfiniteResult.h"
#include "VEXIMfMonoDimResult.h"
#include "VEXIMfPoint.h"
#include "VEXIREdge.h"
#include "VEXIVisProperties.h"
#include "VEXKernelBridge.h"
#include "VEXSurfacicRep.h"
#include "VEXTopologicalOperator.h"
#include "VEXUpdateUI.h"

namespace {

/// The wire through the corners of the surface that it stands on.
void BuildDiagonal(VEXSpecObject& feature) {
  const VEXSurface* surface = VEXVar<VEXSurface>(feature.GetInputs().front());
  VEXGeoFactory* factory = feature.GetPartContainer()->GetGeoFactory();
  VEXTopData data;
  const VEXMathPoint start = surface->EvalPoint(surface->CreateParam(0, 0)),
                     end = surface->EvalPoint(surface->CreateParam(1, 1));
  VEXLine* line = factory->CreateLine(start, end);
  line->SetLimits(VEXCrvLimits(line->CreateParam(0), line->CreateParam(start.DistanceTo(end))));
  const std::unique_ptr<VEXEdgeOperator> edge(new VEXEdgeOperator(factory, &data, line));
  edge->Run();
  factory->Remove(line);
  feature.SetBody(edge->GetResult());
}
const VEXStartUp& diagonal =
    VEXStartUp::Declare("TestDiagonal", "Test.feat").Attribute("Input", 23, 1).Build(BuildDiagonal);
const VEXStartUp& failing =
    VEXStartUp::Declare("TestFailing", "Test.feat").Attribute("Input", 23, 1).Build([](VEXSpecObject& feature) {
      // The stamp is 0 during the first build and 1 after it, so the first update succeeds and
      // gives a body, and later ones throw before anything is created.
      if (feature.GetUpdateStamp() > 0)
        throw VEXError("No.");
      BuildDiagonal(feature);
    });

/// Removes one feature when another has changed.
class Remover : public VEXClass<Remover, VEXEventSubscriber> {
public:
  Remover(VEXSpecObject* changed, VEXSpecObject* removed) : _removed(removed) {
    AddCallback(changed, VEXISpecObject::UPDATE_STAMP_MODIFIED(), &Remover::Remove);
  }

private:
  void Remove(const char*, void*, VEXNotification*, void*, int) { LifeCycleObject_var(_removed)->remove(); }
  VEXISpecObject_var _removed;
};

} // namespace

TEST_F(FeatureTest, WhatStandsOnAnEditedSurfaceFollowsAfterIt) {
  VEXNurbsSurface* surface = Patch();
  const VEXISpecObject_var base = shapes->CreateDatum(Skin(surface));
  // The pointer stays in use after this: the sheet goes on standing on the surface, so moving a
  // pole below changes the base, and the curve has to follow.
  factory->Remove(surface);
  const VEXSpecObject_var curve = Make("TestDiagonal", base);
  curve->Update();
  VEXBody* before = curve->GetBody();
  Listener listener;
  listener.Hear(Own(base));
  listener.Hear(curve);
  const int stamps[] = {base->GetUpdateStamp(), curve->GetUpdateStamp()};

  surface->SetOneControlPoint(1, 1, VEXMathPoint(20, 20, 7));
  Own(base)->GeometryChanged();
  Own(base)->GeometryChanged(); // nothing new

  // The first GeometryChanged gives one event for the base and then one for the curve built on it;
  // the second finds no further change and adds none.
  ASSERT_EQ(listener.events.size(), 2u);
  EXPECT_EQ(listener.events[0].feature, Own(base));
  EXPECT_EQ(listener.events[0].stamp, stamps[0] + 1);
  EXPECT_EQ(listener.events[1].feature, curve);
  EXPECT_EQ(listener.events[1].stamp, stamps[1] + 1);
  EXPECT_NE(listener.events[1].body, before);
  VEXMathBox box;
  curve->GetBody()->GetBoundingBox(box);
  // Pole (1, 1) is the corner at which the diagonal ends, so its wire now climbs from z 0 to 7.
  EXPECT_NEAR(box.GetHigh().z, 7, 1e-3);
}

TEST_F(FeatureTest, AFailedUpdateLeavesWhatWasThere) {
  const VEXISpecObject_var base = shapes->CreateDatum(Skin(Patch()));
  const VEXSpecObject_var broken = Make("TestFailing", base);
  const VEXSpecObject_var user = Make("TestDiagonal", base);
  const VEXSpecObject_var other = document->GetPartContainer()->Create(*VEXStartUp::Find("TestDiagonal"), "");
  broken->Update();
  VEXBody* body = broken->GetBody();
  const int count = factory->GetNumberOfObjects();
  // The second build throws at stamp 1. Body, stamp and object count must be as the first build
  // left them, while the error becomes 1.
  EXPECT_THROW(broken->Update(), VEXError);
  EXPECT_EQ(broken->GetBody(), body);
  EXPECT_EQ(broken->GetUpdateStamp(), 1);
  EXPECT_EQ(broken->GetError(), 1);
  EXPECT_EQ(factory->GetNumberOfObjects(), count);

  const VEXISpecAttrAccess_var attributes(other);
  attributes->SetSpecObject(attributes->GetKey("Input"), VEXISpecObject_var(broken));
  VEXUpdateUI* update = VEXUpdateUI::CreateUpdateUI();
  for (const VEXSpecObject_var& feature : {other, broken, user}) // the user of the failed one first
    update->AddElement(VEXISpecObject_var(feature));
  // Run throws, yet not before it has gone through the rest: user, added last and standing on
  // base, reaches stamp 1, while other stays at 0 because its input failed.
  EXPECT_THROW(update->Run(), VEXError);
  update->Release();
  EXPECT_EQ(other->GetUpdateStamp(), 0);
  EXPECT_EQ(user->GetUpdateStamp(), 1);
}

TEST_F(FeatureTest, AnEditStandsWhenWhatFollowsFails) {
  VEXNurbsSurface* surface = Patch();
  const VEXISpecObject_var base = shapes->CreateDatum(Skin(surface));
  factory->Remove(surface);
  const VEXSpecObject_var broken = Make("TestFailing", base), follower = Make("TestDiagonal", base);
  broken->Update();
  follower->Update();
  surface->SetOneControlPoint(1, 1, VEXMathPoint(20, 20, 7));
  // The failure of broken does not come out of this call as an exception but stays in its error,
  // and follower is still built, to stamp 2.
  Own(base)->GeometryChanged();
  EXPECT_EQ(broken->GetError(), 1);
  EXPECT_EQ(follower->GetUpdateStamp(), 2);
  // Without the reset the next check would pass on the error left over from before.
  broken->ResetError();
  Own(base)->SetBody(Skin(Patch()));
  EXPECT_EQ(broken->GetError(), 1);
  EXPECT_EQ(follower->GetUpdateStamp(), 3);
}

TEST_F(FeatureTest, WhatStandsOnSeveralChangedFeaturesFollowsOnce) {
  VEXNurbsSurface* surface = Patch();
  const VEXISpecObject_var one = shapes->CreateDatum(Skin(surface)), other = shapes->CreateDatum(Skin(surface));
  factory->Remove(surface);
  // Make sets Input on this type although Other alone is declared here, so Input comes from
  // TestDiagonal, the type named third.
  VEXStartUp::Declare("TestOnTwo", "Test.feat", "TestDiagonal").Attribute("Other", 23, 1);
  const VEXSpecObject_var middle = Make("TestDiagonal", other);
  const VEXSpecObject_var last = Make("TestOnTwo", one); // stands on the middle one too
  last->GetAttribute("Other")->values = {VEXISpecObject_var(middle)};
  Listener listener;
  for (VEXSpecObject* feature :
       {Own(one), Own(other), static_cast<VEXSpecObject*>(middle), static_cast<VEXSpecObject*>(last)})
    listener.Hear(feature);
  surface->SetOneControlPoint(1, 1, VEXMathPoint(20, 20, 7)); // which both have
  // The change is told for one, but other stands on the same surface and changes with it. The last
  // feature depends on one directly and on other through middle, so it has to wait until middle is
  // built and is then built once.
  Own(one)->GeometryChanged();
  std::vector<VEXSpecObject*> told;
  for (const Listener::Event& event : listener.events)
    told.push_back(event.feature);
  EXPECT_EQ(told, (std::vector<VEXSpecObject*>{Own(one), Own(other), middle, last}));
}

TEST_F(FeatureTest, FeaturesInACircleAreBuiltOnce) {
  VEXStartUp::Declare("TestInCircle", "Test.feat")
      .Attribute("Input", 23, 1)
      .Attribute("Other", 23, 1)
      .Build([](VEXSpecObject&) {});
  const VEXISpecObject_var base = shapes->CreateDatum(Skin(Patch()));
  const VEXSpecObject_var first = Make("TestInCircle", base), second = Make("TestInCircle", VEXISpecObject_var(first)),
                          third = Make("TestInCircle", VEXISpecObject_var(second));
  // Closes the circle: second stands on first, third on second, and first now on third besides
  // base.
  first->GetAttribute("Other")->values = {VEXISpecObject_var(third)};
  const auto expectStamps = [&](int stamp) {
    for (const VEXSpecObject_var& feature : {first, second, third})
      EXPECT_EQ(feature->GetUpdateStamp(), stamp);
  };
  Own(base)->SetBody(Skin(Patch()));
  // The new body of base reaches first, goes round through second and third and stops there, so
  // each stamp goes from 0 to 1. Updating the part then builds each once more, to 2.
  expectStamps(1);
  VEXUpdateUI* update = VEXUpdateUI::CreateUpdateUI();
  update->AddElement(document->GetPart());
  update->Run();
  update->Release();
  expectStamps(2);
}

TEST_F(FeatureTest, WhatIsRemovedDuringAChangeIsBuiltNoMore) {
  const VEXISpecObject_var base = shapes->CreateDatum(Skin(Patch()));
  const VEXSpecObject_var first = Make("TestDiagonal", base), second = Make("TestDiagonal", base);
  first->Update();
  second->Update();
  const int stamp = second->GetUpdateStamp();
  // Both features stand on base. When first publishes its new stamp, the callback removes second,
  // whose turn has not come yet, so its stamp must stay at 1; the handle in the test still lets it
  // be read.
  const Remover remover(first, second);
  Own(base)->SetBody(Skin(Patch()));
  EXPECT_EQ(second->GetUpdateStamp(), stamp);
}

TEST_F(FeatureTest, AReferenceToADividedFaceStandsForItsParts) {
  VEXBody* box = VEXBodyOf(factory, BRepPrimAPI_MakeBox(10, 10, 10).Shape());
  const VEXISpecObject_var feature = shapes->CreateDatum(box);
  VEXListPtrVEXCell faces;
  Own(feature)->GetBody()->GetAllCells(faces, 2);
  const VEXIGeometricalElement_var element(feature);
  const VEXIBRepAccess_var cut(VEXBRepDecode(VEXCell_var(faces[1]), element));
  const VEXIBRepAccess_var neighbour(VEXBRepDecode(VEXCell_var(faces[2]), element));
  EXPECT_EQ(VEXBRepDecode(VEXCell_var(faces[1]), element), cut);
  EXPECT_FALSE(VEXIREdge_var(cut));
  EXPECT_TRUE(VEXVar<VEXPlane>(cut));
  const VEXIMfBRep_var standing(VEXIFeaturize_var(cut)->Featurize(0));

  // The other faces stay; two new ones take the place of the first.
  VEXBody* next = factory->CreateBody();
  VEXDomain* shell = next->CreateDomain(2);
  VEXHDKJournalList journal;
  VEXListPtrVEXGeometry source;
  source.Append(faces[1]);
  VEXListPtrVEXGeometry halves;
  for (int i = 0; i < 2; ++i) {
    VEXListPtrVEXCell one;
    Skin(Patch())->GetAllCells(one, 2);
    shell->AddCell(one[1]);
    halves.Append(one[1]);
  }
  // The entry leads from the first face to the two new ones. The other five faces need none, since
  // the very same cells go into the new body, as the check of neighbour shows.
  journal.Report(VEXHDKJournal::Division, source, halves);
  for (int i = 2; i <= faces.Size(); ++i)
    shell->AddCell(faces[i]);
  next->AddDomain(shell);
  Own(feature)->SetBody(next, &journal);

  VEXListPtrVEXCell now;
  cut->GetCells(now);
  EXPECT_EQ(now.Size(), 2);
  VEXListValVEXCell_var standingFor;
  standing->GetCells(VEXISpecObject_var(), standingFor);
  EXPECT_EQ(standingFor.Size(), 2);
  VEXListPtrVEXCell same;
  neighbour->GetCells(same);
  ASSERT_EQ(same.Size(), 1);
  EXPECT_EQ(same[1], faces[2]);

  // An empty journal is not the same as no journal: it says that nothing came from the old cells.
  // The new sheet lies just where the two parts lay, yet cut must not be led to it by its place.
  const VEXHDKJournalList nothing;
  Own(feature)->SetBody(Skin(Patch()), &nothing);
  now = VEXListPtrVEXCell();
  cut->GetCells(now);
  EXPECT_EQ(now.Size(), 0);
  EXPECT_FALSE(cut->IsUsable());
}

TEST_F(FeatureTest, RemovedFeaturesSayGoodbyeInTheirPlaceAndGoWithTheirGeometry) {
  const int before = factory->GetNumberOfObjects();
  const VEXIDescendants_var children(document->GetPart());
  std::vector<VEXISpecObject_var> points;
  for (int i = 0; i < 3; ++i)
    points.push_back(shapes->CreatePoint({}, {}, {}));
  EXPECT_EQ(children->GetNumberOfChildren(), 3);
  EXPECT_EQ(children->GetPosition(points[1]), 2);
  EXPECT_TRUE(VEXIMfPoint_var(points[1]));
  VEXVar<VEXI3DGeoVisu> shown(points[1]);
  EXPECT_TRUE(shown->GiveRep());
  for (const VEXISpecObject_var& point : points)
    EXPECT_EQ(LifeCycleObject_var(point)->remove(), 1);
  EXPECT_EQ(LifeCycleObject_var(points[0])->remove(), 0);
  EXPECT_FALSE(shown->GetRep());
  EXPECT_EQ(children->GetNumberOfChildren(), 0);
  EXPECT_TRUE(Own(points[1])->GetBody()); // readable still
  // Both points and shown hold on to removed features, whose geometry stays as long as they do, so
  // the count can be back at its start once these are let go.
  points.clear();
  shown = {};
  EXPECT_EQ(factory->GetNumberOfObjects(), before);
}

TEST_F(FeatureTest, AChildOfAnotherPartOutlivesItsFather) {
  const auto other = VEXDocument_var::Take(VEXDocument::CreatePart("Other"));
  const VEXISpecObject_var child = VEXIPHKFactory_var(other->GetPartContainer())->CreatePoint({}, {}, {});
  const VEXISpecObject_var father = shapes->CreatePoint({}, {}, {});
  VEXIDescendants_var(father)->Append(child);
  EXPECT_EQ(LifeCycleObject_var(father)->remove(), 1);
  // Removing the father cuts the tie but leaves the child, which belongs to the other part; the 1
  // from its own remove shows that it was still there.
  EXPECT_EQ(VEXISpecObject_var::Take(child->GetFather()), VEXISpecObject_var());
  EXPECT_EQ(LifeCycleObject_var(child)->remove(), 1);
}

TEST_F(FeatureTest, AReferenceToAnEndedFeatureLeadsNowhere) {
  const VEXISpecObject_var other = shapes->CreateDatum(Skin(Patch()));
  VEXIBRepAccess_var access;
  {
    const VEXISpecObject_var feature = shapes->CreateDatum(Skin(Patch()));
    VEXListPtrVEXCell faces;
    Own(feature)->GetBody()->GetAllCells(faces, 2);
    access = VEXBRepDecode(VEXCell_var(faces[1]), VEXIGeometricalElement_var(feature));
    EXPECT_TRUE(access->IsUsable());
    LifeCycleObject_var(feature)->remove();
  }
  EXPECT_FALSE(access->IsUsable());
  EXPECT_FALSE(access->GetFeature());
  VEXListValVEXBaseUnknown_var found;
  // The other sheet has the same shape and place as the ended one, so a search by geometry would
  // find a face; the name must find none.
  VEXBRepDecode(access->GetNamingReference(), VEXIGeometricalElement_var(other), found);
  EXPECT_EQ(found.Size(), 0);
}

TEST_F(FeatureTest, AFeatureThatOutlivesItsDocumentIsShownNoMore) {
  auto closed = VEXDocument_var::Take(VEXDocument::CreatePart("Closed"));
  const VEXISpecObject_var point = VEXIPHKFactory_var(closed->GetPartContainer())->CreatePoint({}, {}, {});
  // Giving the document its rep gives one to the point too, which GetRep then finds. Letting the
  // document go takes it away again, though the point lives on through its handle.
  EXPECT_TRUE(VEXI3DGeoVisu_var(closed)->GiveRep());
  EXPECT_TRUE(VEXI3DGeoVisu_var(point)->GetRep());
  closed = {};
  EXPECT_FALSE(VEXI3DGeoVisu_var(point)->GetRep());
}

TEST_F(FeatureTest, AChangeThatNobodySeesKeepsNothingAlive) {
  const int before = factory->GetNumberOfObjects();
  {
    const VEXISpecObject_var point = shapes->CreatePoint({}, {}, {});
    EXPECT_TRUE(VEXI3DGeoVisu_var(point)->GiveRep());
    // The point has a rep, so the update touches something shown, but nothing here draws it
    // afterwards. Whatever waits for that must not hold the point once it is removed and the
    // handle is gone.
    point->Update();
    LifeCycleObject_var(point)->remove();
  }
  EXPECT_EQ(factory->GetNumberOfObjects(), before);
}

TEST_F(FeatureTest, AFeatureIsWhatItsBodyIs) {
  const VEXISpecObject_var plane =
      shapes->CreatePlane(VEXMathPoint(1, 2, 3), VEXMathDirection(1, 0, 0), VEXMathDirection(0, 1, 0));
  EXPECT_TRUE(VEXVar<VEXPlane>(plane));
  EXPECT_TRUE(VEXIMfInfiniteResult_var(plane));
  EXPECT_TRUE(VEXIMfBiDimResult_var(plane));
  EXPECT_FALSE(VEXIMfMonoDimResult_var(plane));

  VEXCurve* circle = factory->CreateCircle(VEXMathPlane(), 5);
  VEXEdgeOperator edge(factory, &data, circle);
  edge.Run();
  const VEXISpecObject_var ring = shapes->CreateDatum(edge.GetResult());
  EXPECT_TRUE(VEXIMfMonoDimResult_var(ring));
  EXPECT_FALSE(VEXIMfBiDimResult_var(ring));
  EXPECT_TRUE(VEXVar<VEXCurve>(ring));
}

TEST_F(FeatureTest, ItsColourIsSeen) {
  const VEXISpecObject_var patch = shapes->CreateDatum(Skin(Patch()));
  const VEXIVisProperties_var properties(patch);
  VEXVisPropertiesValues values;
  values.SetColor(10, 200, 30);
  properties->SetPropertiesAtt(values, VEXIVisProperties::Colour, VEXIVisProperties::Surfaces);
  auto* rep = dynamic_cast<VEXSurfacicRep*>(VEXVar<VEXI3DGeoVisu>(patch)->GiveRep());
  ASSERT_TRUE(rep);
  unsigned r, g, b, a;
  rep->GeomFaceAttribut(0)->GetColorRGBA(r, g, b, a);
  EXPECT_EQ(g, 200u);
}

TEST_F(FeatureTest, AControlPointFarOutMakesItsSheetLargeRatherThanFine) {
  VEXMathGridOfPoints poles(4, 4);
  for (int i = 0; i < 4; ++i)
    for (int j = 0; j < 4; ++j)
      poles(i, j) = VEXMathPoint(33 * i, 33 * j, i == 1 && j == 1 ? 1e5 : 0);
  const VEXISpecObject_var sheet =
      shapes->CreateDatum(Skin(factory->CreateNurbsSurface(VEXKnotVector(3), VEXKnotVector(3), 0, poles, nullptr)));
  const auto* rep = dynamic_cast<VEXSurfacicRep*>(VEXVar<VEXI3DGeoVisu>(sheet)->GiveRep());
  // One pole at 1e5 pulls up a sheet that is 99 wide, which a fixed fineness would turn into a
  // huge mesh. At three numbers a vertex the limit of 30000 means 10000 vertices.
  EXPECT_LT(dynamic_cast<const VEX3DFaceGP*>(rep->GeomFace(0))->GetVertices().size(), 3u * 10000);
}

TEST_F(FeatureTest, ExtractsFollowTangentNeighboursOrFail) {
  VEXBody* plate = VEXBodyOf(factory, bodies::Plate(1, 1)); // a stud with a rounded edge on a box
  const VEXISpecObject_var feature = shapes->CreateDatum(plate);
  VEXListPtrVEXCell faces;
  Own(feature)->GetBody()->GetAllCells(faces, 2);
  int smooth = 0, sharp = 0;
  for (VEXCell* face : faces) {
    const VEXIFeaturize_var access(VEXBRepDecode(VEXCell_var(face), VEXIGeometricalElement_var(feature)));
    // With propagation 2 the extract takes the tangent neighbours too, and its update throws for a
    // face that has none. The handler then sets 3 on the same extract, which takes the face alone
    // and so succeeds.
    const auto extract = VEXIPHKExtractSolide_var::Take(shapes->CreateExtract(access->Featurize(0), 2));
    const VEXISpecObject_var made(extract);
    try {
      made->Update();
      VEXListPtrVEXCell found;
      Own(made)->GetBody()->GetAllCells(found, 2);
      EXPECT_EQ(found.Size(), 3); // side, rounding, top
      ++smooth;
    } catch (const VEXError&) {
      extract->SetPropagation(3);
      made->Update();
      VEXListPtrVEXCell found;
      Own(made)->GetBody()->GetAllCells(found, 2);
      EXPECT_EQ(found.Size(), 1);
      ++sharp;
    }
  }
  // The stud gives three faces that join smoothly, each of which finds the same three; the box
  // gives six with sharp edges.
  EXPECT_EQ(smooth, 3);
  EXPECT_EQ(sharp, 6);
}

TEST_F(FeatureTest, ItAnswersItsNameInTheTree) {
  const VEXISpecObject_var named = document->GetPartContainer()->Create(*VEXStartUp::Find("TestDiagonal"), "Crest");
  EXPECT_STREQ(VEXIAlias_var(named)->GetAlias().ConvertToChar(), "Crest");
}
