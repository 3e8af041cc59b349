/*
 * Turns the display values of a variant into repository attributes and back. One table lists each
 * suffix with its kind, element and group; Writer and Reader go through it in order and choose by
 * kind how a value is converted. An attribute's name is the variant's name followed directly by
 * the suffix. Write covers the whole table, while Read can be limited to groups. GetKeys and
 * FindVariants use the same suffixes, one to list the names a variant occupies, the other to
 * recover variant names from stored keys.
 */
#include "VEXKyDressUpKeys.h"

#include <cmath>
#include <map>
#include <string>

namespace {

using Values = VEXKyDressUpValues;
using namespace VEXKyDressUpKeys;

// The kinds up to LineType make up an element's look. Read tests for them by comparing with
// LineType, so another kind of look belongs before it.
enum Kind { ColourKey, PointType, LineType, FlagKey, GroupFlag, IsoCurves, Orders, ViewMode };

struct Key {
  const char* suffix;
  Kind kind;
  Values::Type element;
  Group group;
  // Set for IsoCurves and Orders, which need it; null in the other rows, which stand for one key
  // each.
  const char* second = nullptr; // of a pair of numbers
};

// The order matters for reading, because the look runs on from row to row. The curve segmentation,
// for example, has no line type key, so it takes over the one read from CPCLnTp. Moving a row can
// change the look of the elements after it.
constexpr Key AllKeys[] = {
    {"CPCClr", ColourKey, Values::CurveControlPoints, OfCurves},
    {"CPCPntTp", PointType, Values::CurveControlPoints, OfCurves},
    {"CPCLnTp", LineType, Values::CurveControlPoints, OfCurves},
    {"SCClr", ColourKey, Values::CurveSegmentation, OfCurves},
    {"SCPntTp", PointType, Values::CurveSegmentation, OfCurves},
    {"CChk", GroupFlag, Values::Curves, OfCurves},
    {"CPCChk", FlagKey, Values::CurveControlPoints, OfCurves},
    {"SCChk", FlagKey, Values::CurveSegmentation, OfCurves},
    {"DisplayCPAsBezierCChk", FlagKey, Values::CurveBezierPoints, OfCurves},
    {"DisplayFreeBordersCChk", FlagKey, Values::CurveFreeBorders, OfCurves},
    {"CPSClr", ColourKey, Values::SurfaceControlPoints, OfSurfaces},
    {"CPSPntTp", PointType, Values::SurfaceControlPoints, OfSurfaces},
    {"CPSLnTp", LineType, Values::SurfaceControlPoints, OfSurfaces},
    {"SSClr", ColourKey, Values::SurfaceSegmentation, OfSurfaces},
    {"SSLnTp", LineType, Values::SurfaceSegmentation, OfSurfaces},
    {"ISClr", ColourKey, Values::SurfaceIsoCurves, OfSurfaces},
    {"ISLnTp", LineType, Values::SurfaceIsoCurves, OfSurfaces},
    {"ISNbU", IsoCurves, Values::SurfaceIsoCurves, OfSurfaces, "ISNbV"},
    {"OSMd0", Orders, Values::SurfaceOrders, OfSurfaces, "OSMd1"},
    {"SChk", GroupFlag, Values::Surfaces, OfSurfaces},
    {"CPSChk", FlagKey, Values::SurfaceControlPoints, OfSurfaces},
    {"DCPSChk", FlagKey, Values::SurfaceControlPointOption, OfSurfaces},
    {"SSChk", FlagKey, Values::SurfaceSegmentation, OfSurfaces},
    {"ISChk", FlagKey, Values::SurfaceIsoCurves, OfSurfaces},
    {"DisplayCPAsBezierSChk", FlagKey, Values::SurfaceBezierPoints, OfSurfaces},
    {"DisplayFreeBordersSChk", FlagKey, Values::SurfaceFreeBorders, OfSurfaces},
    {"CPFClr", ColourKey, Values::FaceControlPoints, OfFaces},
    {"CPFPntTp", PointType, Values::FaceControlPoints, OfFaces},
    {"CPFLnTp", LineType, Values::FaceControlPoints, OfFaces},
    {"SFClr", ColourKey, Values::FaceSegmentation, OfFaces},
    {"SFLnTp", LineType, Values::FaceSegmentation, OfFaces},
    {"IFClr", ColourKey, Values::FaceIsoCurves, OfFaces},
    {"IFLnTp", LineType, Values::FaceIsoCurves, OfFaces},
    {"IFNbU", IsoCurves, Values::FaceIsoCurves, OfFaces, "IFNbV"},
    {"OFMd0", Orders, Values::FaceOrders, OfFaces, "OFMd1"},
    {"FChk", GroupFlag, Values::Faces, OfFaces},
    {"CPFChk", FlagKey, Values::FaceControlPoints, OfFaces},
    {"SFChk", FlagKey, Values::FaceSegmentation, OfFaces},
    {"IFChk", FlagKey, Values::FaceIsoCurves, OfFaces},
    {"DisplayCPAsBezierFChk", FlagKey, Values::FaceBezierPoints, OfFaces},
    {"DisplayFreeBordersFChk", FlagKey, Values::FaceFreeBorders, OfFaces},
    {"PointsVisibilityMode", ViewMode, Values::PointsMode, OfViews},
    {"WiresVisibilityMode", ViewMode, Values::WiresMode, OfViews},
    {"AxesVisibilityMode", ViewMode, Values::AxesMode, OfViews},
    {"RenderStyleMode", ViewMode, Values::RenderStyle, OfViews},
};

// Types outside 1 to 9 become 0, both when writing and when reading: 9 stays 9, while 10 and -1
// give 0.
int KnownPointType(int type) { return type >= 1 && type <= 9 ? type : 0; }

// Holds the repository and the values by reference, so both must outlive it; the variant's name is
// its own copy.
class Writer {
public:
  Writer(VEXSysSettingRepository& repository, std::string variant, const Values& values)
      : _repository(repository), _variant(std::move(variant)), _values(values) {}

  void Write(const Key& key) {
    VEXVisPropertiesValues look;
    _values.GetVisProperties(key.element, look);
    unsigned char on = 0;
    int first = 0, second = 0;
    switch (key.kind) {
    case ColourKey: {
      unsigned r = 0, g = 0, b = 0;
      look.GetColor(r, g, b);
      const int rgb[] = {static_cast<int>(r), static_cast<int>(g), static_cast<int>(b)};
      // The three parts share one attribute, and the reader accepts a colour only if all three
      // come back.
      _repository.WriteAttr((_variant + key.suffix).c_str(), rgb, 3);
      break;
    }
    case PointType: {
      unsigned type = 0;
      look.GetSymbolType(type);
      Put(key.suffix, KnownPointType(static_cast<int>(type)));
      break;
    }
    case LineType: {
      unsigned type = 0;
      look.GetLineType(type);
      Put(key.suffix, static_cast<int>(type));
      break;
    }
    case FlagKey:
    case GroupFlag:
      _values.GetEnabled(key.element, on);
      Put(key.suffix, on ? 1 : 0);
      break;
    case IsoCurves:
      _values.GetNumberOfIsocurves(key.element, first, second);
      // Stored as double, so 5 becomes 5.0. Reader checks these keys as double before it takes
      // them as int, so the type must stay the same on both sides.
      Put(key.suffix, static_cast<double>(first));
      Put(key.second, static_cast<double>(second));
      break;
    case Orders:
      _values.GetOrderMode(key.element, first, second);
      Put(key.suffix, first);
      Put(key.second, second);
      break;
    case ViewMode:
      _values.GetViewMode(key.element, first);
      if (first) // 0 leaves the stored one in place
        Put(key.suffix, first);
    }
  }

private:
  template <class T> void Put(const char* suffix, T value) {
    _repository.WriteAttr((_variant + suffix).c_str(), &value);
  }
  VEXSysSettingRepository& _repository;
  std::string _variant;
  const Values& _values;
};

// One object serves one pass over the table. Used again, it would start with the look left by the
// last pass.
class Reader {
public:
  Reader(VEXSysSettingRepository& repository, std::string variant, Values& values)
      : _repository(repository), _variant(std::move(variant)), _values(values) {}

  void Read(const Key& key) {
    int value = 0, second = 0;
    switch (key.kind) {
    case ColourKey: {
      int rgb[3];
      if (_repository.ReadAttr((_variant + key.suffix).c_str(), rgb, 3) == 3)
        _look.SetColor(static_cast<unsigned>(rgb[0]), static_cast<unsigned>(rgb[1]), static_cast<unsigned>(rgb[2]), 0);
      break;
    }
    case PointType:
      if (Get(key.suffix, value))
        _look.SetSymbolType(static_cast<unsigned>(KnownPointType(value)));
      break;
    case LineType:
      if (Get(key.suffix, value))
        _look.SetLineType(static_cast<unsigned>(value), 0);
      break;
    case FlagKey:
      // Writer stores 1 or 0; another number counts as off.
      if (Get(key.suffix, value))
        _values.SetEnabled(key.element, value == 1);
      break;
    case GroupFlag: // callers keep their own
      break;
    case IsoCurves: // stored as broken numbers, which lose their decimals
      // Each key is read twice, as double to rule out a missing value or NaN, then as int for use.
      // If either half fails, the pair is left alone, so U and V change together.
      if (IsNumber(key.suffix) && IsNumber(key.second) && Get(key.suffix, value) && Get(key.second, second))
        _values.SetNumberOfIsocurves(key.element, value, second);
      break;
    case Orders:
      if (Get(key.suffix, value) && Get(key.second, second))
        _values.SetOrderMode(key.element, value, second);
      break;
    case ViewMode:
      Get(key.suffix, value);
      _values.SetViewMode(key.element, value);
    }
    if (key.kind <= LineType)
      _values.SetVisProperties(key.element, _look);
  }

private:
  template <class T> bool Get(const char* suffix, T& value) {
    return _repository.ReadAttr((_variant + suffix).c_str(), &value) == 1;
  }
  bool IsNumber(const char* suffix) {
    double value = 0;
    return Get(suffix, value) && !std::isnan(value);
  }

  VEXSysSettingRepository& _repository;
  std::string _variant;
  Values& _values;
  VEXVisPropertiesValues _look; // goes on from element to element
};

} // namespace

std::vector<std::string> VEXKyDressUpKeys::GetKeys(const VEXUnicodeString& variant) {
  std::vector<std::string> keys;
  for (const Key& key : AllKeys)
    for (const char* suffix : {key.suffix, key.second})
      if (suffix)
        keys.push_back(std::string(variant.ConvertToChar()) + suffix);
  return keys;
}

// Cuts each known suffix off each stored key and counts how often the same name remains. The names
// come out sorted, since they are collected in a map, and not in the order in which they were
// stored.
std::vector<VEXUnicodeString> VEXKyDressUpKeys::FindVariants(const VEXSysSettingRepository& repository) {
  const std::vector<std::string> suffixes = GetKeys("");
  std::map<std::string, std::size_t> keysOf;
  for (const std::string& key : repository.GetKeys())
    for (const std::string& suffix : suffixes)
      if (key.ends_with(suffix))
        ++keysOf[key.substr(0, key.size() - suffix.size())];
  std::vector<VEXUnicodeString> variants;
  for (const auto& [name, number] : keysOf)
    if (!name.empty() && number > suffixes.size() / 2)
      variants.emplace_back(name.c_str());
  return variants;
}

void VEXKyDressUpKeys::Write(VEXSysSettingRepository& repository, const VEXUnicodeString& variant,
                             const Values& values) {
  Writer writer(repository, variant.ConvertToChar(), values);
  for (const Key& key : AllKeys)
    writer.Write(key);
}

void VEXKyDressUpKeys::Read(VEXSysSettingRepository& repository, const VEXUnicodeString& variant, unsigned groups,
                            Values& values) {
  Reader reader(repository, variant.ConvertToChar(), values);
  for (const Key& key : AllKeys)
    if (key.group & groups)
      reader.Read(key);
}
