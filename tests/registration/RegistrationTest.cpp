/*
 * Checks the registration of classes against a table and then uses what is registered as a client
 * would. The table walk compares bindings, metaclasses and interface answers row by row. The other
 * tests go through an interface adapter, through class objects and the factories they give, and
 * through the levels of versioned algorithms. ClassObject is the shared way from a class id to a
 * factory; what a factory makes comes back as a void pointer, which a smart pointer takes over so
 * that its reference is released.
 */
#include <gtest/gtest.h>

#include "VEX3DRep.h"
#include "VEXDialogAgent.h"
#include "VEXDriver.h"
#include "VEXIKy3DRepFactory.h"
#include "VEXIKyCPMeshRefreshFactory.h"
#include "VEXIKyCPServices.h"
#include "VEXIKyFeatureAndSupportAgent.h"
#include "VEXIKyInteractiveFactory.h"
#include "VEXIKyUnitManagementServices.h"
#include "VEXIKyVorlineSettings.h"
#include "VEXKyBindings.h"
#include "VEXKyClassObjects.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyDashboardSettings.h"
#include "VEXKySoftwareModifications.h"

namespace {
using enum VEXClassKind;

/// Every class that answers an interface, in the order of registration. The base is the one that the descriptor names.
const struct {
  // A class has one row for each interface it answers, so its name can repeat: VEXKySetOfCPs
  // stands here twice, with the same base both times.
  const char* className;
  VEXClassKind kind;
  // An empty extended marks an implementation, while the data and code extensions name the class
  // they add to. An empty base stands for a metaclass without one, as with the three ClassObject
  // rows.
  const char *base, *extended, *interfaceName;
} expected[] = {
    {"VEXElementAndSupportSelAgent", Implementation, "VEXPHKUIFeatureAgent", "", "VEXIKyFeatureAndSupportAgent"},
    {"VEXKy3DCompassSniff", DataExtension, "VEXBaseUnknown", "VEXKyDRQ_Move", "VEXI3DCompassSniff"},
    {"VEXKyEmptyAgent", Implementation, "VEXPathElementAgent", "", "VEXIKyBaseClassAgent"},
    {"VEXKyFeatureImportAgent", Implementation, "VEXMmuPartAgent", "", "VEXIKyBaseClassAgent"},
    {"VEXKyStackBaseStateCommandExt", DataExtension, "VEXBaseUnknown", "VEXKyBaseStateCommand",
     "VEXIKyStackBaseStateCommand"},
    {"VEXKyStackBaseStateCommandExt", DataExtension, "VEXBaseUnknown", "VEXKyBaseStateCommand", "VEXIKyStackCommand"},
    {"VEXKyWireAndSupportFeatureAgent", Implementation, "VEXStateCommand", "", "VEXIKyBaseClassAgent"},
    {"VEXKyOrderManipulator", Implementation, "VEXKyBaseComponent", "", "VEXIKyBaseComponentManipulator"},
    {"VEXKyOrderManipulator", Implementation, "VEXKyBaseComponent", "", "VEXIKyInteractor"},
    {"VEXKySetOfCPs", Implementation, "VEXKyBaseComponent", "", "VEXIKyBaseComponentManipulator"},
    {"VEXKySetOfCPs", Implementation, "VEXKyBaseComponent", "", "VEXIKyInteractor"},
    {"ClassObjectVEXKyCPMeshRefreshFactoryImpl", Implementation, "", "", "IClassFactory"},
    {"ClassObjectVEXKyInteractiveFactoryImpl", Implementation, "", "", "IClassFactory"},
    {"ClassObjectVEXKyUnitManagementServicesImpl", Implementation, "", "", "IClassFactory"},
    {"VEXKy3DTextOption", Implementation, "VEXKyBaseComponent", "", "VEXIKyBaseComponentManipulator"},
    {"VEXKy3DTextOption", Implementation, "VEXKyBaseComponent", "", "VEXIKyInteractor"},
    {"VEXKyCPMeshRefreshFactoryImpl", Implementation, "VEXBaseUnknown", "", "VEXIKyCPMeshRefreshFactory"},
    {"VEXKyCurvatureAnalysis", Implementation, "VEXCommand", "", "VEXIKyCurvatureAnalysis"},
    {"VEXKyCurvatureAnalysisVisu", DataExtension, "VEXExtIVisu", "VEXKyCurvatureAnalysis", "VEXI2DGeoVisu"},
    {"VEXKyCurvatureAnalysisVisu", DataExtension, "VEXExtIVisu", "VEXKyCurvatureAnalysis", "VEXI3DGeoVisu"},
    {"VEXKyDistanceManipulator", Implementation, "VEXKyPointTranslator", "", "VEXIKyBaseComponentManipulator"},
    {"VEXKyDistanceManipulator", Implementation, "VEXKyPointTranslator", "", "VEXIKyInteractor"},
    {"VEXKyFlipArrow", Implementation, "VEXCommand", "", "VEXIKyInteractor"},
    {"VEXKyInteractiveFactoryImpl", Implementation, "VEXBaseUnknown", "", "VEXIKy3DRepFactory"},
    {"VEXKyInteractiveFactoryImpl", Implementation, "VEXBaseUnknown", "", "VEXIKyInteractiveFactory"},
    {"VEXKyPTOnSpec", Implementation, "VEXKyPT", "", "VEXIKyInteractor"},
    {"VEXKyPointTranslator", Implementation, "VEXCommand", "", "VEXIKyBaseComponentManipulator"},
    {"VEXKyPointTranslator", Implementation, "VEXCommand", "", "VEXIKyInteractor"},
    {"VEXKySetOfPTs", Implementation, "VEXKySnapVisuExt", "", "VEXIKySelManipulator"},
    {"VEXKySnapVisuExt", Implementation, "VEXKyBaseComponent", "", "VEXIKySnapVisu"},
    {"VEXKyTangencyManagement", Implementation, "VEXKyBaseComponent", "", "VEXIKyBaseComponentManipulator"},
    {"VEXKyTangencyManagement", Implementation, "VEXKyBaseComponent", "", "VEXIKyInteractor"},
    {"VEXKyCloudProjectionImpl", Implementation, "VEXIKyCloudProjection", "", "VEXIKyCloudProjection"},
    {"VEXFeatAndSuppGraphicPath", Implementation, "VEXFeatureGraphicPath", "", "VEXIKySupportPathAccess"},
    {"VEXFeatAndSuppGraphicPath", Implementation, "VEXFeatureGraphicPath", "", "VEXIKySupportSelection"},
    {"VEXFeatAndSuppPath", Implementation, "VEXFeaturePath", "", "VEXIKySupportPathAccess"},
    {"VEXFeatAndSuppPath", Implementation, "VEXFeaturePath", "", "VEXIKySupportSelection"},
    {"VEXKy3DCurveCtxMenu", Implementation, "VEXBaseUnknown", "", "VEXIPHKCtxItem"},
    {"VEXKy3DCurveCtxMenuInstance", CodeExtension, "VEXBaseUnknown", "VEXKy3DCurveCtxMenu", "VEXICreateInstance"},
    {"VEXKyAutoDetectResult", Implementation, "VEXFeaturePath", "", "VEXIKySupportPathAccess"},
    {"VEXKyCompassDirectionCtxMenu", Implementation, "VEXBaseUnknown", "", "VEXIPHKCtxItem"},
    {"VEXKyCompassDirectionCtxMenuInstance", CodeExtension, "VEXBaseUnknown", "VEXKyCompassDirectionCtxMenu",
     "VEXICreateInstance"},
    {"VEXKyExt3DVisuISO", DataExtension, "VEXBaseUnknown", "VEXKy3DISO", "VEXI3DGeoVisu"},
    {"VEXKyGlobalUserSettings", Implementation, "VEXCallbackManager", "", "VEXIKyVorlineSettings"},
    {"VEXKyIsoparamCurveCtxMenu", Implementation, "VEXBaseUnknown", "", "VEXIPHKCtxItem"},
    {"VEXKyIsoparamCurveCtxMenuInstance", CodeExtension, "VEXBaseUnknown", "VEXKyIsoparamCurveCtxMenu",
     "VEXICreateInstance"},
    {"VEXKyUnitManagementServicesImpl", Implementation, "VEXBaseUnknown", "", "VEXIKyUnitManagementServices"},
};

// Shared by the test that makes the service and the one wrong id derived from it, so both speak of
// the same class.
constexpr GUID UnitServices = VEXGuid("{601DA5D3-915B-433D-9D5D-4BDC56BA052C}");

// Asks the library's entry point for the factory of a class. The caller has to test the result
// before use, because a failed request yields an empty pointer.
VEXVar<IClassFactory> ClassObject(const GUID& classId) {
  void* out = nullptr;
  const HRESULT result = VEXDllGetClassObject(classId, IClassFactory::Id, &out);
  // Result code and pointer have to agree: a success without an object, or a failure that still
  // hands one out, is an error. EXPECT is used since the fatal ASSERT macros compile only in
  // functions that return void.
  EXPECT_EQ(SUCCEEDED(result), out != nullptr);
  // Take adopts the reference that the entry point has handed out, without adding another. The
  // void pointer is cast to VEXBaseUnknown before the narrower interface, so that the adjustment
  // between the two is made.
  return VEXVar<IClassFactory>::Take(static_cast<IClassFactory*>(static_cast<VEXBaseUnknown*>(out)));
}
} // namespace

TEST(RegistrationTest, ClassesAreBoundInOrderAndNoneIsForgotten) {
  const std::span<const VEXKyBinding> bindings = VEXKyGetBindings();
  // Fatal, because the loop below indexes the table with the positions of the bindings and would
  // read past its end if there were more of them.
  ASSERT_EQ(bindings.size(), std::size(expected));
  for (std::size_t i = 0; i < bindings.size(); ++i) {
    const auto& row = expected[i];
    SCOPED_TRACE(std::string(row.className) + " " + row.interfaceName);
    EXPECT_STREQ(bindings[i].className, row.className);
    EXPECT_STREQ(bindings[i].interfaceName, row.interfaceName);
    const VEXMetaClass* cls = VEXMetaClass::Find(row.className);
    // Also fatal: the checks after it call through this pointer.
    ASSERT_NE(cls, nullptr);
    EXPECT_EQ(cls->GetKind(), row.kind);
    // A null base is turned into an empty string, which is how the table writes it.
    EXPECT_STREQ(cls->GetBase() ? cls->GetBase()->GetName() : "", row.base);
    EXPECT_STREQ(cls->GetExtendedClass(), row.extended);
    // An extension answers on behalf of the class it extends. For VEXKy3DCompassSniff the question
    // is therefore put to VEXKyDRQ_Move; for VEXKyEmptyAgent, which extends nothing, to the class
    // itself.
    EXPECT_TRUE(VEXIsBound(*row.extended ? row.extended : row.className, row.interfaceName));
  }
}

TEST(RegistrationTest, InterfacesAreAnsweredThroughTheirAdapters) {
  VEXKyDashboardSettings* settings = VEXKyDashboardSettings::GetKyDashboardSettings();
  // The settings object is asked for the interface here; an empty result would mean that the
  // adapter isn't found.
  const VEXIKyVorlineSettings_var answered(settings);
  ASSERT_TRUE(answered);
  EXPECT_EQ(answered->SetOrderShowStatus(0, 1), S_OK);
  // Written through the interface but read from the settings object itself, which shows that the
  // adapter passes the call on to that object.
  EXPECT_EQ(settings->GetOrderShowMode(), 0);
  void* services = nullptr;
  EXPECT_EQ(VEXInstantiateComponent("VEXKyServicesImpl", IID_VEXIKyCPServices, &services), S_OK);
  // The temporary takes over the new component's reference and gives it back at the end of the
  // statement. Without it the component would leak.
  VEXIKyCPServices_var::Take(static_cast<VEXIKyCPServices*>(static_cast<VEXBaseUnknown*>(services)));
}

TEST(RegistrationTest, ClassObjectsMakeServices) {
  const VEXVar<IClassFactory> factory = ClassObject(UnitServices);
  ASSERT_TRUE(factory);
  void* out = nullptr;
  // Any outer object that isn't null asks for aggregation, so the factory itself will do as one.
  EXPECT_EQ(factory->CreateInstance(factory, VEXIKyUnitManagementServices::ClassId(), &out), CLASS_E_NOAGGREGATION);
  // The class exists but doesn't answer this interface, which has to be told apart from the
  // refused aggregation above.
  EXPECT_EQ(factory->CreateInstance(nullptr, VEXIKyVorlineSettings::ClassId(), &out), E_NOINTERFACE);
  // Fatal, as the service is called below through the pointer received here.
  ASSERT_EQ(factory->CreateInstance(nullptr, VEXIKyUnitManagementServices::ClassId(), &out), S_OK);
  const auto services = VEXIKyUnitManagementServices_var::Take(
      static_cast<VEXIKyUnitManagementServices*>(static_cast<VEXBaseUnknown*>(out)));
  double length = 0;
  EXPECT_EQ(services->GetLengthInCurrentUnit(25.0, length), S_OK);
  EXPECT_EQ(factory->LockServer(1), S_OK);

  GUID other = UnitServices;
  // Changes the lowest bit of the last byte, from 2C to 2D. An id that differs in a single bit
  // must not be taken for the registered one, so the whole id has to be compared.
  other.Data4[7] ^= 1;
  EXPECT_EQ(VEXDllGetClassObject(other, IClassFactory::Id, &out), E_NOTIMPL);
}

TEST(RegistrationTest, InteractivePiecesAreMadeForLibrariesThatOnlyKnowTheirInterfaces) {
  // Makes an object from the text of a class id and an interface id, and returns it as the base
  // interface. Callers then ask that for the interfaces they need.
  const auto make = [](const char* classId, const GUID& interfaceId) {
    void* out = nullptr;
    const VEXVar<IClassFactory> factory = ClassObject(VEXGuid(classId));
    // The && keeps CreateInstance from being called through an empty factory. On either failure
    // out stays null and the result is empty.
    EXPECT_TRUE(factory && factory->CreateInstance(nullptr, interfaceId, &out) == S_OK);
    return VEXBaseUnknown_var::Take(static_cast<VEXBaseUnknown*>(out));
  };
  // Declared before the pieces, so it is destroyed after them: locals go in reverse order.
  VEXDriver hand;
  const VEXBaseUnknown_var pieces = make("{B4912455-81DD-4117-8DA3-237EA8EE0DE8}", VEXIKyInteractiveFactory::ClassId());
  // One object answers both the agent factory and, further down, the factory of 3D
  // representations; both are reached from the same reference.
  const VEXIKyInteractiveFactory_var agents(pieces);
  const struct {
    const char* type;
    HRESULT result;
  } cases[] = {{"VEXCurve", S_OK}, {"VEXVertex", S_OK}, {"VEXEdge", E_FAIL}, {nullptr, E_FAIL}};
  for (const auto& c : cases) {
    VEXDialogAgent_var agent;
    // The selection type decides the result: curves and vertices are accepted, while an edge or a
    // null name gives E_FAIL.
    EXPECT_EQ(agents->CreateFeatureAndSupportsSelectionAgent(*agent.Out(), "Agent", 1, c.type, 0x820000, 0, {}, 0),
              c.result);
    // An agent must exist exactly when the call succeeded. The comparison also covers the failing
    // types, for which the empty agent has to stay empty.
    EXPECT_EQ(VEXIKyFeatureAndSupportAgent_var(agent) != nullptr, c.result == S_OK);
  }
  const VEXISpecObject_var curve = hand.AddCurve({{0, 0, 0}, {9, 0, 0}});
  VEX3DRep* rep = nullptr;
  // No body, no representation: the null is reported as a failure. The same arguments with the
  // body of the curve succeed next.
  EXPECT_EQ(VEXIKy3DRepFactory_var(pieces)->Create3DRepOnBody(rep, nullptr, 0, 0, 1, 0), E_FAIL);
  ASSERT_EQ(VEXIKy3DRepFactory_var(pieces)->Create3DRepOnBody(rep, FindBodyInSpec(curve), 0, 0, 1, 0), S_OK);
  // The representation came as a plain pointer, so it is given up by hand here.
  rep->Destroy();

  const VEXIKyCPMeshRefreshFactory_var refresh(
      make("{BEA13C8E-F527-4FC1-BA48-0B1EEF821399}", VEXIKyCPMeshRefreshFactory::ClassId()));
  EXPECT_EQ(refresh->RefreshVisu(curve), S_OK);
  // An empty object is refused and not ignored, so a caller can tell it from a refresh that was
  // done.
  EXPECT_EQ(refresh->RefreshVisu({}), E_FAIL);
}

TEST(RegistrationTest, VersionedAlgorithmsAreToldApart) {
  const struct {
    // A reference, so the loop works on the registered modification objects themselves and not on
    // copies.
    const VEXSoftwareModification& modification;
    int level;
  } cases[] = {{ModifCloudCuttingPlanes, 1},   {ModifCrvCreation, 5}, {ModifControlPointsFromVectors, 1},
               {ModifDeassembleBody, 1},       {ModifGeomFilter, 1},  {ModifIsoparamTempSolution, 0},
               {ModifIsoparamCurve, 21},       {ModifOneBorder, 2},   {ModifOneVertex, 1},
               {ModifSurfConnectionLength, 1}, {ModifSurfCurvMap, 1}, {ModifExtractEdge, 1},
               {ModifExtractFace, 2},          {ModifUntrim, 18}};
  for (const auto& a : cases) {
    // Fresh for each algorithm, so that no level can depend on one asked for earlier.
    VEXSoftwareConfiguration configuration;
    EXPECT_EQ(VEXKyGetLevel(&configuration, a.modification), a.level);
    // Compares each of the 14 modifications with all of them, 196 pairs. The addresses are equal
    // only where an entry meets itself, so two entries sharing an id fail here even if their
    // levels differ.
    for (const auto& b : cases)
      EXPECT_EQ(a.modification.GetId() == b.modification.GetId(), &a == &b);
  }
}
