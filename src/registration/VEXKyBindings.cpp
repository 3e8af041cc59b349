/*
 * Registers the library's classes with the host's dictionary as the library is loaded, and keeps a
 * list of what was registered. The static array `bindings` drives this: to fill it, `Adapted` or
 * `Answers` runs once per entry, makes a dictionary entry on the way and returns the two names for
 * the list. After the array come four more dictionary entries, two for interfaces by identifier
 * and two for classes by name, which are not in the list. `VEXKyGetBindings` shows the array
 * without copying it. Taking an entry out therefore takes away the registration too, not just a
 * row of a table.
 */
#include "VEXKyBindings.h"

#include "VEXElementAndSupportSelAgent.h"
#include "VEXFeatAndSuppGraphicPath.h"
#include "VEXFeatAndSuppPath.h"
#include "VEXIKy3DRepFactory.h"
#include "VEXIKyBaseClassAgent.h"
#include "VEXIKyBaseComponentManipulator.h"
#include "VEXIKyCPMeshRefreshFactory.h"
#include "VEXIKyCPServices.h"
#include "VEXIKyFeatureAndSupportAgent.h"
#include "VEXIKyInteractiveFactory.h"
#include "VEXIKyInteractor.h"
#include "VEXIKySelManipulator.h"
#include "VEXIKySnapVisu.h"
#include "VEXIKyStackBaseStateCommand.h"
#include "VEXIKyStackCommand.h"
#include "VEXIKySupportPathAccess.h"
#include "VEXIKySupportSelection.h"
#include "VEXIKyUnitManagementServices.h"
#include "VEXIKyVorlineSettings.h"
#include "VEXKy3DCompassSniff.h"
#include "VEXKy3DTextOption.h"
#include "VEXKyAutoDetectResult.h"
#include "VEXKyClassObjects.h"
#include "VEXKyCloudProjectionImpl.h"
#include "VEXKyCtxMenuItems.h"
#include "VEXKyCurvatureAnalysis.h"
#include "VEXKyCurvatureAnalysisVisu.h"
#include "VEXKyDistanceManipulator.h"
#include "VEXKyEmptyAgent.h"
#include "VEXKyExt3DVisuISO.h"
#include "VEXKyFeatureImportAgent.h"
#include "VEXKyFlipArrow.h"
#include "VEXKyGlobalUserSettings.h"
#include "VEXKyOrderManipulator.h"
#include "VEXKyPTOnSpec.h"
#include "VEXKyPointTranslator.h"
#include "VEXKySetOfCPs.h"
#include "VEXKySetOfPTs.h"
#include "VEXKyStackBaseStateCommandExt.h"
#include "VEXKyTangencyManagement.h"
#include "VEXKyUnitManagementServicesImpl.h"
#include "VEXKyWireAndSupportFeatureAgent.h"

namespace {

/// By itself, or through what a creator makes of it.
template <class Class, class Interface> VEXKyBinding Answers(VEXFillDictionary::Creator create = nullptr) {
  // This object lives only to the end of the statement. It is made for what its constructor
  // registers, so the line must stay although nothing reads a result. Both `MetaObject()` calls
  // run first, as arguments, so a class that makes its meta object on first use, such as the class
  // objects of the factories, has it by then.
  VEXFillDictionary(Class::MetaObject(), Interface::MetaObject(), create);
  // The binding keeps these pointers and not copies, so the names must live as long as the library
  // does.
  return {Class::ClassName(), Interface::ClassName()};
}
// Takes the interface and its adapter as separate arguments, and nothing in this template compares
// them, so they have to be paired with care. For example, `Adapted<VEXKySetOfCPs,
// VEXIKyInteractor, TIEVEXIKyInteractor>` registers `TIEVEXIKyInteractor<VEXKySetOfCPs>::Create`
// for that class and that interface. A class that answers two interfaces needs two such entries.
template <class Class, class Interface, template <class> class Adapter> VEXKyBinding Adapted() {
  return Answers<Class, Interface>(Adapter<Class>::Create);
}

/// Made when the library is loaded.
const VEXKyBinding bindings[] = {
    Adapted<VEXElementAndSupportSelAgent, VEXIKyFeatureAndSupportAgent, TIEVEXIKyFeatureAndSupportAgent>(),
    Answers<VEXKy3DCompassSniff, VEXI3DCompassSniff>(),
    Adapted<VEXKyEmptyAgent, VEXIKyBaseClassAgent, TIEVEXIKyBaseClassAgent>(),
    Adapted<VEXKyFeatureImportAgent, VEXIKyBaseClassAgent, TIEVEXIKyBaseClassAgent>(),
    Adapted<VEXKyStackBaseStateCommandExt, VEXIKyStackBaseStateCommand, TIEVEXIKyStackBaseStateCommand>(),
    Adapted<VEXKyStackBaseStateCommandExt, VEXIKyStackCommand, TIEVEXIKyStackCommand>(),
    Adapted<VEXKyWireAndSupportFeatureAgent, VEXIKyBaseClassAgent, TIEVEXIKyBaseClassAgent>(),
    Adapted<VEXKyOrderManipulator, VEXIKyBaseComponentManipulator, TIEVEXIKyBaseComponentManipulator>(),
    Adapted<VEXKyOrderManipulator, VEXIKyInteractor, TIEVEXIKyInteractor>(),
    Adapted<VEXKySetOfCPs, VEXIKyBaseComponentManipulator, TIEVEXIKyBaseComponentManipulator>(),
    Adapted<VEXKySetOfCPs, VEXIKyInteractor, TIEVEXIKyInteractor>(),
    Answers<ClassObjectVEXKyCPMeshRefreshFactoryImpl, IClassFactory>(
        CreateTIEIClassFactoryClassObjectVEXKyCPMeshRefreshFactoryImpl),
    Answers<ClassObjectVEXKyInteractiveFactoryImpl, IClassFactory>(
        CreateTIEIClassFactoryClassObjectVEXKyInteractiveFactoryImpl),
    Answers<ClassObjectVEXKyUnitManagementServicesImpl, IClassFactory>(
        CreateTIEIClassFactoryClassObjectVEXKyUnitManagementServicesImpl),
    Adapted<VEXKy3DTextOption, VEXIKyBaseComponentManipulator, TIEVEXIKyBaseComponentManipulator>(),
    Adapted<VEXKy3DTextOption, VEXIKyInteractor, TIEVEXIKyInteractor>(),
    Adapted<VEXKyCPMeshRefreshFactoryImpl, VEXIKyCPMeshRefreshFactory, TIEVEXIKyCPMeshRefreshFactory>(),
    Adapted<VEXKyCurvatureAnalysis, VEXIKyCurvatureAnalysis, TIEVEXIKyCurvatureAnalysis>(),
    Answers<VEXKyCurvatureAnalysisVisu, VEXI2DGeoVisu>(VEXVisuAdapter<VEXI2DGeoVisu>::Create),
    Answers<VEXKyCurvatureAnalysisVisu, VEXI3DGeoVisu>(VEXVisuAdapter<VEXI3DGeoVisu>::Create),
    Adapted<VEXKyDistanceManipulator, VEXIKyBaseComponentManipulator, TIEVEXIKyBaseComponentManipulator>(),
    Adapted<VEXKyDistanceManipulator, VEXIKyInteractor, TIEVEXIKyInteractor>(),
    Adapted<VEXKyFlipArrow, VEXIKyInteractor, TIEVEXIKyInteractor>(),
    Adapted<VEXKyInteractiveFactoryImpl, VEXIKy3DRepFactory, TIEVEXIKy3DRepFactory>(),
    Adapted<VEXKyInteractiveFactoryImpl, VEXIKyInteractiveFactory, TIEVEXIKyInteractiveFactory>(),
    Adapted<VEXKyPTOnSpec, VEXIKyInteractor, TIEVEXIKyInteractor>(),
    Adapted<VEXKyPointTranslator, VEXIKyBaseComponentManipulator, TIEVEXIKyBaseComponentManipulator>(),
    Adapted<VEXKyPointTranslator, VEXIKyInteractor, TIEVEXIKyInteractor>(),
    Adapted<VEXKySetOfPTs, VEXIKySelManipulator, TIEVEXIKySelManipulator>(),
    Adapted<VEXKySnapVisuExt, VEXIKySnapVisu, TIEVEXIKySnapVisu>(),
    Adapted<VEXKyTangencyManagement, VEXIKyBaseComponentManipulator, TIEVEXIKyBaseComponentManipulator>(),
    Adapted<VEXKyTangencyManagement, VEXIKyInteractor, TIEVEXIKyInteractor>(),
    Answers<VEXKyCloudProjectionImpl, VEXIKyCloudProjection>(CreateBOAVEXIKyCloudProjectionVEXKyCloudProjectionImpl),
    Adapted<VEXFeatAndSuppGraphicPath, VEXIKySupportPathAccess, TIEVEXIKySupportPathAccess>(),
    Adapted<VEXFeatAndSuppGraphicPath, VEXIKySupportSelection, TIEVEXIKySupportSelection>(),
    Adapted<VEXFeatAndSuppPath, VEXIKySupportPathAccess, TIEVEXIKySupportPathAccess>(),
    Adapted<VEXFeatAndSuppPath, VEXIKySupportSelection, TIEVEXIKySupportSelection>(),
    Answers<VEXKy3DCurveCtxMenu, VEXIPHKCtxItem>(),
    Answers<VEXKy3DCurveCtxMenuInstance, VEXICreateInstance>(),
    Adapted<VEXKyAutoDetectResult, VEXIKySupportPathAccess, TIEVEXIKySupportPathAccess>(),
    Answers<VEXKyCompassDirectionCtxMenu, VEXIPHKCtxItem>(),
    Answers<VEXKyCompassDirectionCtxMenuInstance, VEXICreateInstance>(),
    Answers<VEXKyExt3DVisuISO, VEXI3DGeoVisu>(VEXVisuAdapter<VEXI3DGeoVisu>::Create),
    Answers<VEXKyGlobalUserSettings, VEXIKyVorlineSettings>(CreateTIEVEXIKyVorlineSettingsVEXKyGlobalUserSettings),
    Answers<VEXKyIsoparamCurveCtxMenu, VEXIPHKCtxItem>(),
    Answers<VEXKyIsoparamCurveCtxMenuInstance, VEXICreateInstance>(),
    Answers<VEXKyUnitManagementServicesImpl, VEXIKyUnitManagementServices>(
        CreateTIEVEXIKyUnitManagementServicesVEXKyUnitManagementServicesImpl),
};

// These objects have names and so last until the library goes, unlike the temporary in `Answers`.
// Statics of one file are made from top to bottom, so these follow the whole array.
const VEXFillDictionary controlPointServices(IID_VEXIKyCPServices, VEXIKyCPServices::MetaObject());
const VEXFillDictionary cloudProjection(IID_VEXIKyCloudProjection, VEXIKyCloudProjection::MetaObject());
// Here the class is known by its name as text. The creator ignores the pointer it gets, as this
// class is made without a definition.
const VEXFillDictionary cloudProjectionByName("VEXKyCloudProjectionImpl",
                                              [](void*) { return fctCreateVEXKyCloudProjectionImpl(); });
// The pointer must be a `VEXKyCurvatureAnalysisConstrucDef`: it arrives as `void*` and the cast
// checks nothing. The stated return type makes the lambda give back a `VEXBaseUnknown*`, whatever
// pointer the function returns.
const VEXFillDictionary curvatureAnalysisByName("VEXKyCurvatureAnalysis", [](void* definition) -> VEXBaseUnknown* {
  return fctCreateVEXKyCurvatureAnalysis(static_cast<VEXKyCurvatureAnalysisConstrucDef*>(definition));
});

} // namespace

// The span points into the static array, so it stays valid while the library is loaded. Static
// initialisers of other files must not call this: the order between files is not fixed, and the
// names could still be null.
std::span<const VEXKyBinding> VEXKyGetBindings() { return bindings; }
