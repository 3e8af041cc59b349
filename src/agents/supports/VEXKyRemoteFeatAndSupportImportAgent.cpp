/*
 * Gives the value made by the base class a knowledge of its supports. ProcessPath wraps that value
 * in a path that can look them up and takes hold of the wrapper's set. It then searches a second
 * time from the original pick, has those supports imported or featurized one by one, and puts them
 * into the wrapper's set. Since that set is shared and not copied, the value returned knows them.
 */
#include "VEXKyRemoteFeatAndSupportImportAgent.h"

#include "VEXFeatAndSuppGraphicPath.h"
#include "VEXFeatAndSuppPath.h"
#include "VEXIFeaturize.h"
#include "VEXIMfBiDimResult.h"
#include "VEXIMfMonoDimResult.h"
#include "VEXISpecImportManager.h"

// Dimension 0 looks for the curves of a point, and other values for the surfaces of a curve.
VEXKyRemoteFeatAndSupportImportAgent::VEXKyRemoteFeatAndSupportImportAgent(
    VEXGeoFactory* factory, const VEXString& name, int dimension, unsigned, const char* typeName,
    std::uint64_t behaviour, unsigned long filterFlags, const VEXBaseUnknown_var& filter, unsigned long extraFlags)
    : VEXKyRemoteAcquImportAgent(factory, name, dimension, typeName, behaviour, filterFlags, filter, extraFlags),
      _type(dimension ? VEXCurveOnSurfaces : VEXPointOnCurves) {}

VEXPathElement* VEXKyRemoteFeatAndSupportImportAgent::ProcessPath(VEXPathElement* path, int mode) {
  auto value = VEXPathElement_var::Take(VEXKyRemoteAcquImportAgent::ProcessPath(path, mode));
  VEXSO_var its;
  // The graphic form is tried first, so that a pick in a view keeps its place in the wrapper.
  if (auto* graphic = dynamic_cast<VEXFeatureGraphicPath*>(static_cast<VEXPathElement*>(value))) {
    const auto wrapped =
        VEXVar<VEXFeatAndSuppGraphicPath>::Take(new VEXFeatAndSuppGraphicPath(*graphic, _type, _supportFlag));
    wrapped->GetAllSupports(*its.Out());
    value = wrapped;
  } else if (auto* plain = dynamic_cast<VEXFeaturePath*>(static_cast<VEXPathElement*>(value))) {
    const auto wrapped = VEXVar<VEXFeatAndSuppPath>::Take(new VEXFeatAndSuppPath(*plain, _type, _supportFlag));
    wrapped->GetAllSupports(*its.Out());
    value = wrapped;
  }
  // Without a wrapper there is no set to fill, so the second search is skipped. This also keeps a
  // pick that led to no value away from FindSupports, which dereferences it.
  if (const auto supports = VEXSO_var::Take(its ? FindSupports(path) : nullptr)) {
    // This must come before the supports are handed on, as it works on the found set in place.
    ProcessPathForSupports(*supports);
    its->AddSO(supports, 1);
  }
  return value.Give();
}

/// What carries the element where it was picked.
VEXSO* VEXKyRemoteFeatAndSupportImportAgent::FindSupports(VEXPathElement* picked) {
  // The wrappers below live for one statement only. The set outlives them through the reference
  // given here, which the caller has to release.
  VEXSO* supports = nullptr;
  if (auto* graphic = dynamic_cast<VEXGraphicPathElement*>(picked))
    VEXVar<VEXFeatAndSuppGraphicPath>::Take(new VEXFeatAndSuppGraphicPath(*graphic, GetFeaturizationMode(),
                                                                          VEXMathTransformation(), GetPathOption(),
                                                                          GetPathOptionInt(), _type, _supportFlag))
        ->GetAllSupports(supports);
  else
    VEXVar<VEXFeatAndSuppPath>::Take(new VEXFeatAndSuppPath(*picked, GetFeaturizationMode(), GetPathTransformation(),
                                                            GetPathOption(), GetPathOptionInt(), _type, _supportFlag))
        ->GetAllSupports(supports);
  return supports;
}

void VEXKyRemoteFeatAndSupportImportAgent::ProcessPathForSupports(VEXSO& supports) {
  const VEXISpecImportManager_var manager = GetImportManager();
  // Without a manager the supports stay as they were found.
  if (!manager)
    return;
  // The new paths are gathered apart, because the loop is still walking the set they are meant
  // for.
  const auto broughtOver = VEXSO_var::Take(new VEXSO);
  for (const VEXPathElement_var& support : supports.GetElements())
    broughtOver->AddElement(VEXPathElement_var::Take(BringOver(*manager, *support)));
  supports.AddSO(broughtOver, 1);
}

/// A new path in the edited part; null when there is none.
VEXPathElement* VEXKyRemoteFeatAndSupportImportAgent::BringOver(VEXISpecImportManager& manager,
                                                                VEXPathElement& support) {
  // A result other than 0 means the support must be imported, and the number then serves as the
  // mode of the new path.
  if (const int way = manager.NeedsImport(&support, GetSelectionContext())) {
    // A support is one dimension above what it carries: a surface for a curve, a curve for a
    // point.
    const char* type = _type == VEXCurveOnSurfaces ? VEXIMfBiDimResult::ClassName() : VEXIMfMonoDimResult::ClassName();
    const auto imported =
        VEXPathElement_var::Take(manager.ImportResult(&support, GetSelectionContext(), type, 0, "", -1));
    return imported ? new VEXFeaturePath(*imported, static_cast<unsigned long>(way), GetPathTransformation(), 0, 0)
                    : nullptr;
  }
  const unsigned long mode = GetFeaturizationMode();
  // Nothing is to be made of the support, so it is returned itself. The added reference matches
  // the Take in the caller, which would otherwise release a path it doesn't own.
  if (!mode || (mode & MfNoFeaturization))
    return VEXPathElement_var(&support).Give();
  const auto feature = VEXPathElement_var::Take(manager.Featurize(&support, mode, {}, {}, {}));
  if (!feature)
    return nullptr;
  // This becomes the option of the new path. It is set only if the two paths differ and Compare
  // answers with something other than 0.
  const bool isOther = !(*feature == support) && manager.Compare(&support, feature);
  return new VEXFeaturePath(*feature, mode, GetPathTransformation(), isOther, 0);
}
