#pragma once

#include "VEXClass.h"
#include "VEXKyDressUpValues.h"
#include "VEXRawColl.h"
#include "VEXSettingRepository.h"

/// Keeps the variants in which editing aids are drawn: the ones that the workbench brings and the user's own. One
/// object serves the process while somebody holds it.
class VEXKyDressUpSettingsHandler : public VEXClass<VEXKyDressUpSettingsHandler, VEXBaseUnknown> {
public:
  enum VEXKyDressUpVariantsType : int { DefaultVariants, UserVariants };
  using Type = VEXKyDressUpVariantsType;
  using Names = VEXListValVEXUnicodeString;

  static VEXKyDressUpSettingsHandler* GetSettingsHandler();

  HRESULT GetVariantNames(Type, Names&);
  HRESULT GetDressUpValues(Type, const VEXUnicodeString& variant, VEXKyDressUpValues&);
  /// Reads what a default variant gives to the one that shows all.
  HRESULT GetDressUpValuesForAll(Type, const VEXUnicodeString& variant, VEXKyDressUpValues&);
  /// A new name enters the list. One whose keys are those of another variant is refused.
  HRESULT SetDressUpValues(Type, const VEXUnicodeString& variant, const VEXKyDressUpValues&);
  HRESULT DeleteVariant(Type, const VEXUnicodeString& variant);
  HRESULT ResetVariants(Type);
  HRESULT CommitVariants(Type);
  HRESULT RollbackVariants(Type);
  HRESULT SaveVariants(Type);

protected:
  VEXKyDressUpSettingsHandler();
  ~VEXKyDressUpSettingsHandler() override;

private:
  VEXSysSettingRepository* RepositoryOf(Type) const;
  HRESULT SetVariantNames(Type, const Names&);
  Names GetDefaultNames() const;
  HRESULT WriteDefaultVariant(const char* name);
  void CreateDefaultVariants();
  static bool IsInTheWay(const Names& listed, const VEXUnicodeString& added);

  int _numberOfDefaultVariants = 3;
  VEXSysSettingRepository* _defaults = nullptr;
  VEXSettingRepository* _own = nullptr;
};
