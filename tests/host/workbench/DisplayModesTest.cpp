/*
 * Switches the display of control points and segment boundaries on curve and surface features and
 * counts what is then drawn. Modes are changed by events dispatched to a feature, followed by a
 * commit of the visualisation. After that the feature's representation is asked for its markers
 * and lines. Data attached to a feature can further tune what is shown, and a removed feature
 * accepts no such data.
 */
#include <gtest/gtest.h>

#include "LifeCycleObject.h"
#include "VEX3DMarkerGP.h"
#include "VEXDocument.h"
#include "VEXIKyCtrlPointsVisu.h"
#include "VEXIKyDressUpVisuTunning.h"
#include "VEXIKySegmentVisu.h"
#include "VEXIModelEvents.h"
#include "VEXIMultiVisuPersistent.h"
#include "VEXIOsmExtendable.h"
#include "VEXIPHKFactory.h"
#include "VEXSurfacicRep.h"
#include "VEXTopCreation.h"
#include "VEXVisManager.h"

namespace {

struct DisplayModes : testing::Test {
  /// Three arcs of degree 2.
  VEXISpecObject_var AddCurve() {
    // Five poles are what degree 2 with three arcs needs, 2 + 3. The middle one is lifted, so the
    // curve is not straight.
    VEXMathSetOfPoints poles(5);
    for (int i = 0; i < 5; ++i)
      poles.SetPoint(i, {10. * i, i == 2 ? 5. : 0., 0});
    VEXNurbsCurve* curve = factory->CreateNurbsCurve(VEXKnotVector(2, 0, 3), 0, poles, nullptr);
    VEXEdgeOperator edge(factory, &data, curve);
    edge.Run();
    return shapes->CreateDatum(edge.GetResult());
  }
  /// Two patches, side by side in U.
  VEXISpecObject_var AddSurface() {
    // In U, degree 2 with two arcs needs four poles, in V a single arc needs three. That makes
    // twelve control points and one boundary between the patches.
    VEXMathGridOfPoints poles(4, 3);
    for (int i = 0; i < 4; ++i)
      for (int j = 0; j < 3; ++j)
        poles(i, j) = {10. * i, 10. * j, 0};
    VEXNurbsSurface* surface = factory->CreateNurbsSurface(VEXKnotVector(2, 0, 2), VEXKnotVector(2), 0, poles, nullptr);
    VEXSurLimits limits;
    surface->GetLimits(limits);
    const std::unique_ptr<VEXTopSkin> skin(VEXCreateTopSkin(factory, &data, surface, limits));
    skin->Run();
    return shapes->CreateDatum(skin->GetResult());
  }
  static void Switch(const VEXISpecObject_var& feature, std::initializer_list<const char*> modes,
                     VEXVisuModeType type) {
    // The batch takes pointers to the events, so all of them are made first. A vector moves its
    // elements when it grows, and addresses taken during the first loop could be lost. The vector
    // also has to live until the dispatch is over.
    std::vector<VEXModifyVisuMode> events;
    for (const char* mode : modes)
      events.emplace_back(feature->GetImpl(), mode, type, nullptr);
    VEXSOVisuEvents batch;
    for (VEXModifyVisuMode& event : events)
      batch.Add(&event);
    VEXIModelEvents_var(feature)->Dispatch(batch);
    // The tests commit before they count, since the counts are to show what the events changed.
    VEXVisManager::GetVisManager()->Commit();
  }
  /// How many points of markers, and how many lines, the further modes add.
  static std::pair<int, int> CountDrawn(const VEXISpecObject_var& feature) {
    // The representation is fetched anew for each count. Markers add the number of their points to
    // the first value, and any other element in these groups adds one to the second.
    auto* rep = dynamic_cast<VEXSurfacicRep*>(VEXI3DGeoVisu_var(feature)->GiveRep());
    std::pair<int, int> drawn;
    for (int kind = 4; kind <= 7; ++kind)
      for (int i = 0; i < rep->GeomNumberOfElt(kind); ++i)
        if (const auto* markers = dynamic_cast<VEX3DMarkerGP*>(rep->GeomElt(kind, i)))
          drawn.first += markers->GetNbPoints();
        else
          ++drawn.second;
    return drawn;
  }

  // The order matters: the geometry factory and the shape factory are both taken from the
  // document, so it has to be initialised first and is released last.
  VEXDocument_var document = VEXDocument_var::Take(VEXDocument::CreatePart("Part"));
  VEXGeoFactory* factory = document->GetGeoFactory();
  VEXIPHKFactory_var shapes{document->GetPartContainer()};
  VEXTopData data;
};

constexpr const char *points = "VEXIKyCtrlPointsVisu", *segments = "VEXIKySegmentVisu";

} // namespace

TEST_F(DisplayModes, EventsSwitchThemAndTheFeatureShowsThem) {
  const VEXISpecObject_var curve = AddCurve(), surface = AddSurface();
  const VEXIMultiVisuPersistent_var modes(curve);
  EXPECT_EQ(modes->GetMode(points), VEXVisuModeOff);
  EXPECT_EQ(CountDrawn(curve), std::pair(0, 0));
  Switch(curve, {points, segments}, VEXVisuModeOn);
  EXPECT_EQ(modes->GetMode(points), VEXVisuModeOn);
  EXPECT_EQ(modes->GetMode(segments), VEXVisuModeOn);
  // Five control points, and the two places where three arcs meet.
  EXPECT_EQ(CountDrawn(curve), std::pair(5 + 2, 0)); // three arcs
  Switch(curve, {points}, VEXVisuModeOff);
  EXPECT_EQ(modes->GetMode(points), VEXVisuModeOff);
  EXPECT_EQ(CountDrawn(curve), std::pair(2, 0));
  // The events went to the curve, and the surface next to it has not changed its mode.
  EXPECT_EQ(VEXIMultiVisuPersistent_var(surface)->GetMode(segments), VEXVisuModeOff);
  Switch(surface, {points, segments}, VEXVisuModeOn);
  // Twelve control points as markers, and the one line between the patches.
  EXPECT_EQ(CountDrawn(surface), std::pair(12, 1)); // two patches
}

TEST_F(DisplayModes, DataKeptWithAFeatureTuneThem) {
  const VEXISpecObject_var surface = AddSurface();
  const VEXIOsmExtendable_var data(surface);
  // GetExtension hands over a reference, which Take receives without adding another. For an
  // unknown type the handle stays empty.
  const auto find = [&](const char* lateType) {
    return VEXIKyDressUpVisuTunning_var(
        VEXBaseUnknown_var::Take(data->GetExtension(lateType, VEXIKyDressUpVisuTunning::ClassName())));
  };
  // A type is found by its name together with its file. An empty text, a name alone, a wrong file
  // and a type that is no such extension all give nothing.
  for (const char* unknown : {"", "`VEXDressUpDataSurfaceExt", "`VEXDressUpDataSurfaceExt`@`Other.feat`",
                              "`VEXDatum`@`VEXPartStartUps.feat`"})
    EXPECT_FALSE(find(unknown)) << unknown;
  const char* type = "`VEXDressUpDataSurfaceExt`@`VEXKyDataExtensionStartUps.feat`";
  const VEXIKyDressUpVisuTunning_var tuning = find(type);
  ASSERT_TRUE(tuning);
  // Asking again gives the same object, so settings made through one handle are seen through the
  // next.
  EXPECT_TRUE(find(type) == tuning);
  EXPECT_TRUE(VEXISpecObject_var(tuning)->IsEqual(VEXISpecObject_var(find(type))));
  Switch(surface, {points}, VEXVisuModeOn);
  // The mode stays on while the data hold the points back. No event is sent here, so the commit
  // alone has to bring the change to the screen.
  tuning->SetControlPointsDrawn(0);
  VEXVisManager::GetVisManager()->Commit();
  EXPECT_EQ(CountDrawn(surface), std::pair(0, 0));
  tuning->SetControlPointsDrawn(1);
  VEXVisManager::GetVisManager()->Commit();
  EXPECT_EQ(CountDrawn(surface), std::pair(12, 0));
}

TEST_F(DisplayModes, ARemovedFeatureGetsNoNewData) {
  const VEXISpecObject_var surface = AddSurface();
  // The handle outlives the removal, so the object can still be asked, but it makes no extension
  // for a feature that is gone.
  VEXVar<LifeCycleObject>(surface)->remove();
  EXPECT_EQ(VEXIOsmExtendable_var(surface)->GetExtension("`VEXDressUpDataSurfaceExt`@`VEXKyDataExtensionStartUps.feat`",
                                                         VEXIKyDressUpVisuTunning::ClassName()),
            nullptr);
}
