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

template <class Class, class Interface, VEXFillDictionary::Creator create> VEXFillDictionary Bind() {
  return {Class::MetaObject(), Interface::MetaObject(), create};
}

/// A class that arrives brings the creator of its adapter and is bound by its line here.
const VEXKyBinding bindings[] = {
    {"VEXElementAndSupportSelAgent", "VEXIKyFeatureAndSupportAgent",
     Bind<VEXElementAndSupportSelAgent, VEXIKyFeatureAndSupportAgent,
          TIEVEXIKyFeatureAndSupportAgent<VEXElementAndSupportSelAgent>::Create>},
    {"VEXKy3DCompassSniff", "VEXI3DCompassSniff", Bind<VEXKy3DCompassSniff, VEXI3DCompassSniff, nullptr>},
    {"VEXKyEmptyAgent", "VEXIKyBaseClassAgent",
     Bind<VEXKyEmptyAgent, VEXIKyBaseClassAgent, TIEVEXIKyBaseClassAgent<VEXKyEmptyAgent>::Create>},
    {"VEXKyFeatureImportAgent", "VEXIKyBaseClassAgent",
     Bind<VEXKyFeatureImportAgent, VEXIKyBaseClassAgent, TIEVEXIKyBaseClassAgent<VEXKyFeatureImportAgent>::Create>},
    {"VEXKyStackBaseStateCommandExt", "VEXIKyStackBaseStateCommand",
     Bind<VEXKyStackBaseStateCommandExt, VEXIKyStackBaseStateCommand,
          TIEVEXIKyStackBaseStateCommand<VEXKyStackBaseStateCommandExt>::Create>},
    {"VEXKyStackBaseStateCommandExt", "VEXIKyStackCommand",
     Bind<VEXKyStackBaseStateCommandExt, VEXIKyStackCommand,
          TIEVEXIKyStackCommand<VEXKyStackBaseStateCommandExt>::Create>},
    {"VEXKyWireAndSupportFeatureAgent", "VEXIKyBaseClassAgent",
     Bind<VEXKyWireAndSupportFeatureAgent, VEXIKyBaseClassAgent,
          TIEVEXIKyBaseClassAgent<VEXKyWireAndSupportFeatureAgent>::Create>},
    {"VEXKyOrderManipulator", "VEXIKyBaseComponentManipulator",
     Bind<VEXKyOrderManipulator, VEXIKyBaseComponentManipulator,
          TIEVEXIKyBaseComponentManipulator<VEXKyOrderManipulator>::Create>},
    {"VEXKyOrderManipulator", "VEXIKyInteractor",
     Bind<VEXKyOrderManipulator, VEXIKyInteractor, TIEVEXIKyInteractor<VEXKyOrderManipulator>::Create>},
    {"VEXKySetOfCPs", "VEXIKyBaseComponentManipulator",
     Bind<VEXKySetOfCPs, VEXIKyBaseComponentManipulator, TIEVEXIKyBaseComponentManipulator<VEXKySetOfCPs>::Create>},
    {"VEXKySetOfCPs", "VEXIKyInteractor",
     Bind<VEXKySetOfCPs, VEXIKyInteractor, TIEVEXIKyInteractor<VEXKySetOfCPs>::Create>},
    {"ClassObjectVEXKyCPMeshRefreshFactoryImpl", "IClassFactory",
     Bind<ClassObjectVEXKyCPMeshRefreshFactoryImpl, IClassFactory,
          CreateTIEIClassFactoryClassObjectVEXKyCPMeshRefreshFactoryImpl>},
    {"ClassObjectVEXKyInteractiveFactoryImpl", "IClassFactory",
     Bind<ClassObjectVEXKyInteractiveFactoryImpl, IClassFactory,
          CreateTIEIClassFactoryClassObjectVEXKyInteractiveFactoryImpl>},
    {"ClassObjectVEXKyUnitManagementServicesImpl", "IClassFactory",
     Bind<ClassObjectVEXKyUnitManagementServicesImpl, IClassFactory,
          CreateTIEIClassFactoryClassObjectVEXKyUnitManagementServicesImpl>},
    {"VEXKy3DTextOption", "VEXIKyBaseComponentManipulator",
     Bind<VEXKy3DTextOption, VEXIKyBaseComponentManipulator,
          TIEVEXIKyBaseComponentManipulator<VEXKy3DTextOption>::Create>},
    {"VEXKy3DTextOption", "VEXIKyInteractor",
     Bind<VEXKy3DTextOption, VEXIKyInteractor, TIEVEXIKyInteractor<VEXKy3DTextOption>::Create>},
    {"VEXKyCPMeshRefreshFactoryImpl", "VEXIKyCPMeshRefreshFactory",
     Bind<VEXKyCPMeshRefreshFactoryImpl, VEXIKyCPMeshRefreshFactory,
          TIEVEXIKyCPMeshRefreshFactory<VEXKyCPMeshRefreshFactoryImpl>::Create>},
    {"VEXKyCurvatureAnalysis", "VEXIKyCurvatureAnalysis",
     Bind<VEXKyCurvatureAnalysis, VEXIKyCurvatureAnalysis, TIEVEXIKyCurvatureAnalysis<VEXKyCurvatureAnalysis>::Create>},
    {"VEXKyCurvatureAnalysisVisu", "VEXI2DGeoVisu",
     Bind<VEXKyCurvatureAnalysisVisu, VEXI2DGeoVisu, VEXVisuAdapter<VEXI2DGeoVisu>::Create>},
    {"VEXKyCurvatureAnalysisVisu", "VEXI3DGeoVisu",
     Bind<VEXKyCurvatureAnalysisVisu, VEXI3DGeoVisu, VEXVisuAdapter<VEXI3DGeoVisu>::Create>},
    {"VEXKyDistanceManipulator", "VEXIKyBaseComponentManipulator",
     Bind<VEXKyDistanceManipulator, VEXIKyBaseComponentManipulator,
          TIEVEXIKyBaseComponentManipulator<VEXKyDistanceManipulator>::Create>},
    {"VEXKyDistanceManipulator", "VEXIKyInteractor",
     Bind<VEXKyDistanceManipulator, VEXIKyInteractor, TIEVEXIKyInteractor<VEXKyDistanceManipulator>::Create>},
    {"VEXKyFlipArrow", "VEXIKyInteractor",
     Bind<VEXKyFlipArrow, VEXIKyInteractor, TIEVEXIKyInteractor<VEXKyFlipArrow>::Create>},
    {"VEXKyInteractiveFactoryImpl", "VEXIKy3DRepFactory",
     Bind<VEXKyInteractiveFactoryImpl, VEXIKy3DRepFactory, TIEVEXIKy3DRepFactory<VEXKyInteractiveFactoryImpl>::Create>},
    {"VEXKyInteractiveFactoryImpl", "VEXIKyInteractiveFactory",
     Bind<VEXKyInteractiveFactoryImpl, VEXIKyInteractiveFactory,
          TIEVEXIKyInteractiveFactory<VEXKyInteractiveFactoryImpl>::Create>},
    {"VEXKyPTOnSpec", "VEXIKyInteractor",
     Bind<VEXKyPTOnSpec, VEXIKyInteractor, TIEVEXIKyInteractor<VEXKyPTOnSpec>::Create>},
    {"VEXKyPointTranslator", "VEXIKyBaseComponentManipulator",
     Bind<VEXKyPointTranslator, VEXIKyBaseComponentManipulator,
          TIEVEXIKyBaseComponentManipulator<VEXKyPointTranslator>::Create>},
    {"VEXKyPointTranslator", "VEXIKyInteractor",
     Bind<VEXKyPointTranslator, VEXIKyInteractor, TIEVEXIKyInteractor<VEXKyPointTranslator>::Create>},
    {"VEXKySetOfPTs", "VEXIKySelManipulator",
     Bind<VEXKySetOfPTs, VEXIKySelManipulator, TIEVEXIKySelManipulator<VEXKySetOfPTs>::Create>},
    {"VEXKySnapVisuExt", "VEXIKySnapVisu",
     Bind<VEXKySnapVisuExt, VEXIKySnapVisu, TIEVEXIKySnapVisu<VEXKySnapVisuExt>::Create>},
    {"VEXKyTangencyManagement", "VEXIKyBaseComponentManipulator",
     Bind<VEXKyTangencyManagement, VEXIKyBaseComponentManipulator,
          TIEVEXIKyBaseComponentManipulator<VEXKyTangencyManagement>::Create>},
    {"VEXKyTangencyManagement", "VEXIKyInteractor",
     Bind<VEXKyTangencyManagement, VEXIKyInteractor, TIEVEXIKyInteractor<VEXKyTangencyManagement>::Create>},
    {"VEXKyCloudProjectionImpl", "VEXIKyCloudProjection",
     Bind<VEXKyCloudProjectionImpl, VEXIKyCloudProjection, CreateBOAVEXIKyCloudProjectionVEXKyCloudProjectionImpl>},
    {"VEXFeatAndSuppGraphicPath", "VEXIKySupportPathAccess",
     Bind<VEXFeatAndSuppGraphicPath, VEXIKySupportPathAccess,
          TIEVEXIKySupportPathAccess<VEXFeatAndSuppGraphicPath>::Create>},
    {"VEXFeatAndSuppGraphicPath", "VEXIKySupportSelection",
     Bind<VEXFeatAndSuppGraphicPath, VEXIKySupportSelection,
          TIEVEXIKySupportSelection<VEXFeatAndSuppGraphicPath>::Create>},
    {"VEXFeatAndSuppPath", "VEXIKySupportPathAccess",
     Bind<VEXFeatAndSuppPath, VEXIKySupportPathAccess, TIEVEXIKySupportPathAccess<VEXFeatAndSuppPath>::Create>},
    {"VEXFeatAndSuppPath", "VEXIKySupportSelection",
     Bind<VEXFeatAndSuppPath, VEXIKySupportSelection, TIEVEXIKySupportSelection<VEXFeatAndSuppPath>::Create>},
    {"VEXKy3DCurveCtxMenu", "VEXIPHKCtxItem", Bind<VEXKy3DCurveCtxMenu, VEXIPHKCtxItem, nullptr>},
    {"VEXKy3DCurveCtxMenuInstance", "VEXICreateInstance",
     Bind<VEXKy3DCurveCtxMenuInstance, VEXICreateInstance, nullptr>},
    {"VEXKyAutoDetectResult", "VEXIKySupportPathAccess",
     Bind<VEXKyAutoDetectResult, VEXIKySupportPathAccess, TIEVEXIKySupportPathAccess<VEXKyAutoDetectResult>::Create>},
    {"VEXKyCompassDirectionCtxMenu", "VEXIPHKCtxItem", Bind<VEXKyCompassDirectionCtxMenu, VEXIPHKCtxItem, nullptr>},
    {"VEXKyCompassDirectionCtxMenuInstance", "VEXICreateInstance",
     Bind<VEXKyCompassDirectionCtxMenuInstance, VEXICreateInstance, nullptr>},
    {"VEXKyExt3DVisuISO", "VEXI3DGeoVisu",
     Bind<VEXKyExt3DVisuISO, VEXI3DGeoVisu, VEXVisuAdapter<VEXI3DGeoVisu>::Create>},
    {"VEXKyGlobalUserSettings", "VEXIKyVorlineSettings",
     Bind<VEXKyGlobalUserSettings, VEXIKyVorlineSettings, CreateTIEVEXIKyVorlineSettingsVEXKyGlobalUserSettings>},
    {"VEXKyIsoparamCurveCtxMenu", "VEXIPHKCtxItem", Bind<VEXKyIsoparamCurveCtxMenu, VEXIPHKCtxItem, nullptr>},
    {"VEXKyIsoparamCurveCtxMenuInstance", "VEXICreateInstance",
     Bind<VEXKyIsoparamCurveCtxMenuInstance, VEXICreateInstance, nullptr>},
    {"VEXKyUnitManagementServicesImpl", "VEXIKyUnitManagementServices",
     Bind<VEXKyUnitManagementServicesImpl, VEXIKyUnitManagementServices,
          CreateTIEVEXIKyUnitManagementServicesVEXKyUnitManagementServicesImpl>},
};

const VEXFillDictionary controlPointServices(IID_VEXIKyCPServices, VEXIKyCPServices::MetaObject());
const VEXFillDictionary cloudProjection(IID_VEXIKyCloudProjection, VEXIKyCloudProjection::MetaObject());
const VEXFillDictionary cloudProjectionByName("VEXKyCloudProjectionImpl",
                                              [](void*) { return fctCreateVEXKyCloudProjectionImpl(); });
const VEXFillDictionary curvatureAnalysisByName("VEXKyCurvatureAnalysis", [](void* definition) -> VEXBaseUnknown* {
  return fctCreateVEXKyCurvatureAnalysis(static_cast<VEXKyCurvatureAnalysisConstrucDef*>(definition));
});

const bool areBound = [] {
  for (const VEXKyBinding& binding : bindings)
    if (binding.bind)
      binding.bind();
  return true;
}();

} // namespace

std::span<const VEXKyBinding> VEXKyGetBindings() { return bindings; }
