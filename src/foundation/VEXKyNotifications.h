/*
 * Gives each event of the library its own class, so that a receiver can tell events apart by class
 * name and needs no event codes. The classes fall into two groups: some build on VEXKyNotification
 * and bring a number and a pointer along, the others build straight on VEXNotification and say
 * nothing beyond their name. Naming and kind tests come from either VEXClass or the light template
 * below, which works from the type of the class itself. A sender fills in the number, pointer or
 * state before it sends, and a receiver checks the class before it reads them.
 */
#pragma once

#include <cstring>

#include "VEXKyNotification.h"

/// Base of the notifications that have no descriptor of their own. They know their own name and what VEXNotification
/// answers, but none of the classes between.
template <class Self, class Base = VEXNotification> class VEXKyLightNotification : public Base {
public:
  // The name is worked out from the type on the first call and then kept in a static string, one
  // for each Self. The pointer handed out therefore stays valid until the program ends, and
  // callers must not free it.
  static const char* ClassName() {
    static const std::string name = vex_class::NameOf(typeid(Self));
    return name.c_str();
  }
  // Virtual, so a receiver that holds only a base pointer still gets the name of the class that
  // was sent.
  const char* IsA() const override { return ClassName(); }
  // A null name gives 0 before strcmp can touch it. The call to VEXNotification is qualified and
  // so skips Base: VEXKyCompassResetNotif matches "VEXKyCompassResetNotif" by the comparison, but
  // "VEXKyNotification" is not looked for, although that is its C++ base. Test for the concrete
  // class before reading the number or pointer.
  int IsAKindOf(const char* name) const override {
    return name && (std::strcmp(name, ClassName()) == 0 || VEXNotification::IsAKindOf(name));
  }
};

// Events that carry a number and a pointer

class VEXKy3DTextOptionContext : public VEXClass<VEXKy3DTextOptionContext, VEXKyNotification> {};
// The second template argument is what brings in GetValue and GetData. Left out, the class would
// fall back to VEXNotification and lose both.
class VEXKyColorScaleContextualNotif
    : public VEXKyLightNotification<VEXKyColorScaleContextualNotif, VEXKyNotification> {};
class VEXKyColorScaleModifyNotification
    : public VEXKyLightNotification<VEXKyColorScaleModifyNotification, VEXKyNotification> {};
class VEXKyCompassResetNotif : public VEXKyLightNotification<VEXKyCompassResetNotif, VEXKyNotification> {};
class VEXKyCstHighlightModifiedNotif
    : public VEXKyLightNotification<VEXKyCstHighlightModifiedNotif, VEXKyNotification> {};
class VEXKyDashboardButtonsNotif : public VEXKyLightNotification<VEXKyDashboardButtonsNotif, VEXKyNotification> {};
// Built on VEXClass and not on the light template, so the shortened kind test above does not apply
// to it.
class VEXKyGlobalFeatureRefreshNotif : public VEXClass<VEXKyGlobalFeatureRefreshNotif, VEXKyNotification> {};
class VEXKyImageContextNotif : public VEXClass<VEXKyImageContextNotif, VEXKyNotification> {};
class VEXKyMappingTypeChangeNotif : public VEXKyLightNotification<VEXKyMappingTypeChangeNotif, VEXKyNotification> {};
class VEXKyMirrorAnalysisOptNotif : public VEXKyLightNotification<VEXKyMirrorAnalysisOptNotif, VEXKyNotification> {};
class VEXKyModifyBy3DManipNotif : public VEXKyLightNotification<VEXKyModifyBy3DManipNotif, VEXKyNotification> {};
class VEXKyOppoContModifNotification : public VEXClass<VEXKyOppoContModifNotification, VEXKyNotification> {};
class VEXKyOptionAnalysisChangeNotif
    : public VEXKyLightNotification<VEXKyOptionAnalysisChangeNotif, VEXKyNotification> {};
class VEXKyQuickCompassNotif : public VEXKyLightNotification<VEXKyQuickCompassNotif, VEXKyNotification> {};
class VEXKySetCompassOrientNotif : public VEXKyLightNotification<VEXKySetCompassOrientNotif, VEXKyNotification> {};
class VEXKySwitchSetCompassNotif : public VEXKyLightNotification<VEXKySwitchSetCompassNotif, VEXKyNotification> {};
class VEXKyZebraParamChangeNotif : public VEXKyLightNotification<VEXKyZebraParamChangeNotif, VEXKyNotification> {};

/// The check button that links the orders was pressed.
class VEXKyLinkOrderChkBNotification : public VEXClass<VEXKyLinkOrderChkBNotification, VEXKyNotification> {
public:
  // The state is kept apart from the inherited number: after SetChkBState(1), GetValue still
  // returns 0 unless SetValue was called too.
  void SetChkBState(const int& state) { _state = state; } // 1: linked
  void GetChkBState(int& state) const { state = _state; }

private:
  // Reads as not linked until a sender sets it.
  int _state = 0;
};

// Events that are told by their class alone

class VEXKy3DTextOptionModified : public VEXKyLightNotification<VEXKy3DTextOptionModified> {};
class VEXKy3DTextOptionPreactivated : public VEXKyLightNotification<VEXKy3DTextOptionPreactivated> {};
class VEXKy3DTextOptionSelected : public VEXKyLightNotification<VEXKy3DTextOptionSelected> {};
class VEXKyAngleModification : public VEXKyLightNotification<VEXKyAngleModification> {};
class VEXKyApproxModifyNotification : public VEXKyLightNotification<VEXKyApproxModifyNotification> {};
// Names the default base explicitly, which makes it no different from its neighbours.
class VEXKyArrowActivateNotification : public VEXKyLightNotification<VEXKyArrowActivateNotification, VEXNotification> {
};
class VEXKyArrowEditNotification : public VEXKyLightNotification<VEXKyArrowEditNotification> {};
class VEXKyArrowItemSelectedNotification : public VEXKyLightNotification<VEXKyArrowItemSelectedNotification> {};
// Names are compared whole, so a receiver waiting for VEXKyAngleModification does not get a match
// from this class or from VEXKyEndAngleModification. Each has to be tested for separately.
class VEXKyBeginAngleModification : public VEXKyLightNotification<VEXKyBeginAngleModification> {};
class VEXKyBeginTensionModification : public VEXKyLightNotification<VEXKyBeginTensionModification> {};
class VEXKyCheckBodyModifyNotification : public VEXKyLightNotification<VEXKyCheckBodyModifyNotification> {};
class VEXKyCompassNotification : public VEXKyLightNotification<VEXKyCompassNotification> {};
class VEXKyConcatenateModifyNotification : public VEXKyLightNotification<VEXKyConcatenateModifyNotification> {};
class VEXKyDressUpPropertiesNotif : public VEXKyLightNotification<VEXKyDressUpPropertiesNotif> {};
class VEXKyDressUpTypeNotif : public VEXKyLightNotification<VEXKyDressUpTypeNotif> {};
class VEXKyDynPlaneModification : public VEXKyLightNotification<VEXKyDynPlaneModification> {};
class VEXKyEndAngleModification : public VEXKyLightNotification<VEXKyEndAngleModification> {};
class VEXKyEndTensionModification : public VEXKyLightNotification<VEXKyEndTensionModification> {};
class VEXKyImageActivateNotif : public VEXKyLightNotification<VEXKyImageActivateNotif> {};
class VEXKyImageEditNotif : public VEXKyLightNotification<VEXKyImageEditNotif> {};
class VEXKyImageEndPreactivateNotif : public VEXKyLightNotification<VEXKyImageEndPreactivateNotif> {};
class VEXKyImageItemSelectedNotif : public VEXKyLightNotification<VEXKyImageItemSelectedNotif> {};
class VEXKyImagePreactivateNotif : public VEXKyLightNotification<VEXKyImagePreactivateNotif> {};
class VEXKyInvertDirNotification : public VEXKyLightNotification<VEXKyInvertDirNotification> {};
class VEXKyTensionModification : public VEXKyLightNotification<VEXKyTensionModification> {};
