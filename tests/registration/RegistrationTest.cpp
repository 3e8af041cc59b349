#include <gtest/gtest.h>

#include "VEXIKyCPServices.h"
#include "VEXIKyUnitManagementServices.h"
#include "VEXIKyVorlineSettings.h"
#include "VEXKyBindings.h"
#include "VEXKyClassObjects.h"
#include "VEXKyDashboardSettings.h"

namespace {
constexpr GUID UnitServices = VEXGuid("{601DA5D3-915B-433D-9D5D-4BDC56BA052C}");

VEXVar<IClassFactory> ClassObject(const GUID& classId) {
  void* out = nullptr;
  const HRESULT result = VEXDllGetClassObject(classId, IClassFactory::Id, &out);
  EXPECT_EQ(SUCCEEDED(result), out != nullptr);
  return VEXVar<IClassFactory>::Take(static_cast<IClassFactory*>(static_cast<VEXBaseUnknown*>(out)));
}
} // namespace

TEST(RegistrationTest, ClassesAreBoundAsTheTableSaysAndNoneIsForgotten) {
  EXPECT_EQ(VEXKyGetBindings().size(), 47u);
  for (const VEXKyBinding& binding : VEXKyGetBindings()) {
    SCOPED_TRACE(std::string(binding.className) + " " + binding.interfaceName);
    const VEXMetaClass* cls = VEXMetaClass::Find(binding.className);
    if (!binding.bind) {
      EXPECT_EQ(cls, nullptr) << "is there and has no binding";
      continue;
    }
    ASSERT_NE(cls, nullptr);
    const char* extended = cls->GetExtendedClass();
    EXPECT_TRUE(VEXIsBound(*extended ? extended : binding.className, binding.interfaceName));
  }
}

TEST(RegistrationTest, InterfacesAreAnsweredThroughTheirAdapters) {
  VEXKyDashboardSettings* settings = VEXKyDashboardSettings::GetKyDashboardSettings();
  const VEXIKyVorlineSettings_var answered(settings);
  ASSERT_TRUE(answered);
  EXPECT_EQ(answered->SetOrderShowStatus(0, 1), S_OK);
  EXPECT_EQ(settings->GetOrderShowMode(), 0);
  void* services = nullptr;
  EXPECT_EQ(VEXInstantiateComponent("VEXKyServicesImpl", IID_VEXIKyCPServices, &services), S_OK);
  VEXIKyCPServices_var::Take(static_cast<VEXIKyCPServices*>(static_cast<VEXBaseUnknown*>(services)));
}

TEST(RegistrationTest, ClassObjectsMakeServices) {
  const VEXVar<IClassFactory> factory = ClassObject(UnitServices);
  ASSERT_TRUE(factory);
  void* out = nullptr;
  EXPECT_EQ(factory->CreateInstance(factory, VEXIKyUnitManagementServices::ClassId(), &out), CLASS_E_NOAGGREGATION);
  EXPECT_EQ(factory->CreateInstance(nullptr, VEXIKyVorlineSettings::ClassId(), &out), E_NOINTERFACE);
  ASSERT_EQ(factory->CreateInstance(nullptr, VEXIKyUnitManagementServices::ClassId(), &out), S_OK);
  const auto services = VEXIKyUnitManagementServices_var::Take(
      static_cast<VEXIKyUnitManagementServices*>(static_cast<VEXBaseUnknown*>(out)));
  double length = 0;
  EXPECT_EQ(services->GetLengthInCurrentUnit(25.0, length), S_OK);
  EXPECT_EQ(factory->LockServer(1), S_OK);

  GUID other = UnitServices;
  other.Data4[7] ^= 1;
  EXPECT_EQ(VEXDllGetClassObject(other, IClassFactory::Id, &out), E_NOTIMPL);
}
