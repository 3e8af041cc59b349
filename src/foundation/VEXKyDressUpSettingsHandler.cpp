/*
 * Keeps named sets of display values in two repositories, one for default variants and one for the
 * user's. Each holds a list of names, the number of names, and the values under keys made from
 * each name. Setting values lists a new name before its keys are written, getting them requires a
 * listed name, and deleting removes both. GetSettingsHandler creates the single handler on demand,
 * and its constructor sees to the default variants. Commit, rollback and save act on a whole
 * repository, not on one variant.
 */
#include "VEXKyDressUpSettingsHandler.h"

#include <algorithm>
#include <set>
#include <utility>

#include "VEXFreshStart.h"
#include "VEXKyDressUpKeys.h"
#include "VEXKyRWQLevelManager.h"

namespace {

VEXKyDressUpSettingsHandler* theHandler = nullptr;
bool isStoreFresh = false; // it has lost the variants that the workbench brings
const VEXFreshStart freshStore([] { isStoreFresh = true; });

constexpr const char* CurvesName = "Curves";
constexpr const char* SurfacesName = "Surfaces";
constexpr const char* FacesName = "Faces";
constexpr const char* AllName = "AllDressUpVariants";

bool HasVariantOfAll() { return VEXKyRWQLevelManager::GetNQRK9R19DressUpNewDefaultVariant(); }

} // namespace

VEXKyDressUpSettingsHandler* VEXKyDressUpSettingsHandler::GetSettingsHandler() {
  // The mark is cleared in any case, but only an existing handler has to create the variants
  // again; a new one does so in its constructor.
  const bool isMissing = std::exchange(isStoreFresh, false) && theHandler;
  if (!theHandler)
    theHandler = new VEXKyDressUpSettingsHandler;
  if (isMissing)
    theHandler->CreateDefaultVariants();
  return theHandler;
}

VEXKyDressUpSettingsHandler::VEXKyDressUpSettingsHandler()
    : _defaults(VEXSysSettingRepository::GetRepository("DressUpDefaultVariantsSettings")),
      _own(VEXSettingRepository::GetRepository("DressUpUserVariantsSettings")) {
  // Must be set before the variants are created, which compares the stored names with this number.
  if (HasVariantOfAll())
    _numberOfDefaultVariants = 4;
  CreateDefaultVariants();
}

VEXKyDressUpSettingsHandler::~VEXKyDressUpSettingsHandler() {
  if (_defaults)
    _defaults->Release();
  if (_own)
    _own->Release();
  theHandler = nullptr;
}

VEXKyDressUpSettingsHandler::Names VEXKyDressUpSettingsHandler::GetDefaultNames() const {
  Names names;
  // Names are added until the number is reached, so AllName, the last, appears only when there are
  // four.
  for (const char* name : {CurvesName, SurfacesName, FacesName, AllName})
    if (names.Size() < _numberOfDefaultVariants)
      names.Append(name);
  return names;
}

/// As many names as there should be are left alone, whatever they are.
void VEXKyDressUpSettingsHandler::CreateDefaultVariants() {
  Names names;
  if (FAILED(GetVariantNames(DefaultVariants, names)) || names.Size() == _numberOfDefaultVariants)
    return;
  for (const VEXUnicodeString& name : names)
    DeleteVariant(DefaultVariants, name);
  const Names created = GetDefaultNames();
  // With the names listed first, SetDressUpValues finds each one and goes straight to writing its
  // values.
  if (FAILED(SetVariantNames(DefaultVariants, created)))
    return;
  // Stops at the first failure, and then the repository is not saved.
  if (std::all_of(created.begin(), created.end(), [this](const VEXUnicodeString& name) {
        return SUCCEEDED(WriteDefaultVariant(name.ConvertToChar()));
      }))
    SaveVariants(DefaultVariants);
}

HRESULT VEXKyDressUpSettingsHandler::WriteDefaultVariant(const char* name) {
  const VEXUnicodeString variant(name);
  VEXKyDressUpValues values;
  values.Reset();
  // Each variant switches on the control points of its own kind of element, and AllName those of
  // all three.
  if (variant == CurvesName || variant == AllName)
    values.SetEnabled(VEXKyDressUpValues::CurveControlPoints, 1);
  if (variant == SurfacesName || variant == AllName)
    values.SetEnabled(VEXKyDressUpValues::SurfaceControlPoints, 1);
  if (variant == FacesName || variant == AllName)
    values.SetEnabled(VEXKyDressUpValues::FaceControlPoints, 1);
  return SetDressUpValues(DefaultVariants, variant, values);
}

VEXSysSettingRepository* VEXKyDressUpSettingsHandler::RepositoryOf(Type type) const {
  // Null for an unknown type, so callers test the type or the pointer before using it.
  return type == DefaultVariants ? _defaults : type == UserVariants ? _own : nullptr;
}

namespace {
bool IsKnown(VEXKyDressUpSettingsHandler::Type type) {
  return type == VEXKyDressUpSettingsHandler::DefaultVariants || type == VEXKyDressUpSettingsHandler::UserVariants;
}
/// The names and their number are stored apart, and either may be damaged. What can be read of the other, or of the
/// variants themselves, then tells which there are.
std::vector<VEXUnicodeString> ReadNames(VEXSysSettingRepository& repository) {
  int count = 0;
  repository.ReadAttr("VariantsCount", &count);
  VEXSettingInfo info;
  repository.GetInfo("VariantsNames", info);
  std::vector<VEXUnicodeString> names(static_cast<std::size_t>(info.count));
  if (info.count && repository.ReadAttr("VariantsNames", names.data(), info.count) == info.count) {
    // With a count of 2 and four names, the first two stay, and the other two only if FindVariants
    // finds enough keys for them. A count of 0, or one not below the number of names, leaves the
    // list whole.
    if (count > 0 && count < info.count) { // those that another application has added at the same time have values
      const std::vector<VEXUnicodeString> valued = VEXKyDressUpKeys::FindVariants(repository);
      names.erase(std::remove_if(names.begin() + count, names.end(),
                                 [&](const VEXUnicodeString& name) {
                                   return std::find(valued.begin(), valued.end(), name) == valued.end();
                                 }),
                  names.end());
    }
    return names;
  }
  // Unreadable names are recovered only if a positive count tells that there were some.
  if (count <= 0)
    return {};
  names = VEXKyDressUpKeys::FindVariants(repository);
  // GetDressUpValues needs AllName behind the variants it is put together from, but FindVariants
  // sorts by name and would place it before Curves, Faces and Surfaces.
  std::stable_partition(names.begin(), names.end(), [](const VEXUnicodeString& name) { return !(name == AllName); });
  return names;
}
} // namespace

HRESULT VEXKyDressUpSettingsHandler::GetVariantNames(Type type, Names& names) {
  if (!IsKnown(type))
    return S_OK;
  VEXSysSettingRepository* repository = RepositoryOf(type);
  if (!repository)
    return E_FAIL;
  const std::vector<VEXUnicodeString> stored = ReadNames(*repository);
  // An empty list leaves the caller's names as they were, so callers here pass in an empty object.
  if (stored.empty())
    return S_OK;
  names.RemoveAll();
  for (const VEXUnicodeString& name : stored)
    names.Append(name);
  return S_OK;
}

HRESULT VEXKyDressUpSettingsHandler::SetVariantNames(Type type, const Names& names) {
  if (!IsKnown(type))
    return S_OK;
  VEXSysSettingRepository* repository = RepositoryOf(type);
  if (!repository)
    return E_FAIL;
  const int count = names.Size();
  // Without names the attribute is deleted, but the count of 0 is still written, so ReadNames does
  // not go looking for variants.
  if (count)
    repository->WriteAttr("VariantsNames", std::vector<VEXUnicodeString>(names.begin(), names.end()).data(), count);
  else
    repository->DeleteAttr("VariantsNames");
  repository->WriteAttr("VariantsCount", &count);
  return S_OK;
}

/// Names and suffixes are joined without a mark between them, so two variants can mean the same key.
bool VEXKyDressUpSettingsHandler::IsInTheWay(const Names& listed, const VEXUnicodeString& added) {
  // A and ACP exclude each other, for example: A with CPCChk and ACP with CChk both give ACPCChk.
  // Writing one would change a value of the other.
  const std::vector<std::string> keys = VEXKyDressUpKeys::GetKeys(added);
  const std::set<std::string> wanted(keys.begin(), keys.end());
  for (const VEXUnicodeString& name : listed)
    for (const std::string& key : VEXKyDressUpKeys::GetKeys(name))
      if (wanted.contains(key))
        return true;
  return false;
}

HRESULT VEXKyDressUpSettingsHandler::SetDressUpValues(Type type, const VEXUnicodeString& variant,
                                                      const VEXKyDressUpValues& values) {
  if (variant.IsEmpty())
    return E_FAIL;
  if (!IsKnown(type))
    return S_OK;
  Names names;
  if (const HRESULT read = GetVariantNames(type, names); FAILED(read))
    return read;
  // A listed variant is overwritten without further checks. A new one is refused if it shares a
  // key with a listed one, before anything is stored.
  if (!names.Locate(variant)) {
    if (IsInTheWay(names, variant))
      return E_FAIL;
    names.Append(variant);
    if (const HRESULT written = SetVariantNames(type, names); FAILED(written))
      return written;
  }
  // The pointer is not null here, since GetVariantNames fails without a repository.
  VEXKyDressUpKeys::Write(*RepositoryOf(type), variant, values);
  return S_OK;
}

HRESULT VEXKyDressUpSettingsHandler::GetDressUpValues(Type type, const VEXUnicodeString& variant,
                                                      VEXKyDressUpValues& values) {
  if (variant.IsEmpty())
    return E_FAIL;
  if (!IsKnown(type))
    return S_OK;
  Names names;
  if (FAILED(GetVariantNames(type, names)) || !names.Locate(variant))
    return E_FAIL;
  if (HasVariantOfAll() && variant == AllName) { // what the others, which stand before it, have
    HRESULT last = S_OK;
    // With the four default names this makes three calls. Each reads only the groups of its own
    // variant, so the results add up in values instead of replacing each other. The result
    // returned is that of the last call.
    for (int i = 1; i < names.Size(); ++i)
      last = GetDressUpValuesForAll(type, names[i], values);
    return last;
  }
  VEXKyDressUpKeys::Read(*RepositoryOf(type), variant, VEXKyDressUpKeys::All, values);
  return S_OK;
}

HRESULT VEXKyDressUpSettingsHandler::GetDressUpValuesForAll(Type type, const VEXUnicodeString& variant,
                                                            VEXKyDressUpValues& values) {
  if (variant.IsEmpty())
    return E_FAIL;
  if (!HasVariantOfAll() || !IsKnown(type))
    return S_OK;
  VEXSysSettingRepository* repository = RepositoryOf(type);
  if (!repository)
    return E_FAIL;
  using namespace VEXKyDressUpKeys;
  // The view modes are read with the surfaces alone, so the other two variants do not touch them.
  // Another name changes nothing and still gives S_OK.
  if (variant == CurvesName)
    Read(*repository, variant, OfCurves, values);
  else if (variant == SurfacesName)
    Read(*repository, variant, OfSurfaces | OfViews, values);
  else if (variant == FacesName)
    Read(*repository, variant, OfFaces, values);
  return S_OK;
}

HRESULT VEXKyDressUpSettingsHandler::DeleteVariant(Type type, const VEXUnicodeString& variant) {
  if (variant.IsEmpty())
    return E_FAIL;
  if (!IsKnown(type))
    return S_OK;
  VEXSysSettingRepository* repository = RepositoryOf(type);
  if (!repository)
    return E_FAIL;
  Names names;
  HRESULT result = GetVariantNames(type, names);
  if (SUCCEEDED(result)) {
    if (!names.Locate(variant))
      return S_OK;
    // The name leaves the list before the keys go, so that no listed variant is without its
    // values.
    names.RemoveValue(variant);
    result = SetVariantNames(type, names);
  }
  for (const std::string& key : VEXKyDressUpKeys::GetKeys(variant))
    repository->DeleteAttr(key.c_str());
  return result;
}

HRESULT VEXKyDressUpSettingsHandler::ResetVariants(Type type) {
  VEXSysSettingRepository* repository = RepositoryOf(type);
  if (!repository)
    return E_FAIL;
  const int done = repository->ResetToAdminValues();
  if (type == UserVariants)
    return done == 1 ? S_OK : E_FAIL;
  SetVariantNames(type, GetDefaultNames()); // with a name missing, all would be made anew at the next start
  // AllName, where it is listed, gets no keys here, because GetDressUpValues puts it together from
  // these three.
  WriteDefaultVariant(CurvesName);
  WriteDefaultVariant(SurfacesName);
  return WriteDefaultVariant(FacesName);
}

HRESULT VEXKyDressUpSettingsHandler::CommitVariants(Type type) {
  // The repository's calls report success differently: 1 for Commit, 0 for Rollback and
  // SaveRepository. An unknown type gives E_FAIL in all three methods, as RepositoryOf returns
  // null.
  return RepositoryOf(type) && RepositoryOf(type)->Commit() == 1 ? S_OK : E_FAIL;
}

HRESULT VEXKyDressUpSettingsHandler::RollbackVariants(Type type) {
  return RepositoryOf(type) && RepositoryOf(type)->Rollback() == 0 ? S_OK : E_FAIL;
}

HRESULT VEXKyDressUpSettingsHandler::SaveVariants(Type type) {
  return RepositoryOf(type) && RepositoryOf(type)->SaveRepository() == 0 ? S_OK : E_FAIL;
}
