/*
 * Holds the data of the comb and finds what its labels say. Set turns feet and tips into teeth and
 * their lengths, and the setters change looks, states and limits. ComputeValuesAndText then
 * searches the values for teeth that stand out, and Name turns each visible one into a particular
 * point, a label or both. These results do not follow later changes until it is called again; the
 * analysed tooth is kept apart from the others and has its own text.
 */
#include "VEXKy3DCombGP.h"

#include "VEXGeoFactory.h"
#include "VEXKyDocumentServices.h"
#include "VEXPalette.h"

// The parameters start with the global extremes, but _titles starts with the local ones: Name
// indexes it by kind, in the same order as its table of states and _particularPoints.
VEXKy3DCombGP::VEXKy3DCombGP(const VEXUnicodeString& globalMinimum, const VEXUnicodeString& globalMaximum,
                             const VEXUnicodeString& localMinimum, const VEXUnicodeString& localMaximum,
                             const VEXUnicodeString& inflection)
    : _titles{localMinimum, localMaximum, globalMinimum, globalMaximum, inflection} {
  const auto part = GetCurrentGeoFactory();
  _values.resolution = part ? part->GetResolution() : VEXGetDefaultTolerance().GetResolution();
  _labelLook.SetColor(VEXPalette::Amber);
  _labelLook.SetNoPick(1);
}

// Null feet or tips empty the comb. If the sets differ in size, the surplus points are ignored.
void VEXKy3DCombGP::Set(const VEXMathSetOfPointsND* feet, const VEXMathSetOfPointsND* tips, const VEXMathBox& box,
                        double least, double greatest, const unsigned* colours) {
  if (!feet || !tips)
    return CleanUp();
  _teeth.clear();
  _values.lengths.clear();
  _labels.clear();
  _feet = {};
  _longest = 0;
  for (int i = 0; i < std::min(feet->GetNumberOfPoints(), tips->GetNumberOfPoints()); ++i) {
    VEXMathPoint foot, tip;
    feet->GetPoint(i, foot);
    tips->GetPoint(i, tip);
    _teeth.push_back({foot, tip - foot});
    _feet.Add(foot);
    const double length = _teeth.back().way.Norm();
    const bool isInfinite = VEXKyCombValues::IsInfinite(length);
    // Infinite lengths are all stored as one value and kept out of _longest, which has to stay
    // finite to serve as the reference.
    _values.lengths.push_back(isInfinite ? VEXMathInfinite : length);
    if (!isInfinite)
      _longest = std::max(_longest, length);
  }
  // Closed means that the first and last foot coincide within the tolerance; two teeth or fewer
  // never count as closed.
  _values.isClosed = _teeth.size() > 2 && _teeth.front().foot.DistanceTo(_teeth.back().foot) <=
                                              VEXGetDefaultTolerance().GetLengthTolerance();
  // Existing sets are kept, so the particular points of several calls of Set add up until CleanUp.
  for (auto& points : _particularPoints)
    if (!points)
      points = std::make_unique<VEXMathSetOfPointsND>(3);
  _areNew = true;
  _values.least = least;
  _values.greatest = greatest;
  _boxDiagonal = box.GetDiagonal();
  SetColor(colours);
}

void VEXKy3DCombGP::Set(const VEXMathSetOfPointsND* feet, const VEXMathSetOfPointsND* tips, const VEXMathBox& box,
                        double least, double greatest, const VEXMathSetOfLongs* colours) {
  Set(feet, tips, box, least, greatest, static_cast<const unsigned*>(nullptr));
  SetColor(colours);
}

void VEXKy3DCombGP::Set(double least, double greatest, const VEXMathBox* box) {
  _values.least = least;
  _values.greatest = greatest;
  // A greatest value below the resolution becomes a reference of 0, which switches the automatic
  // scale off: with a resolution of 0.001, 0.0004 counts as 0.
  _reference = std::abs(greatest) < _values.resolution ? 0 : greatest;
  if (box)
    _boxDiagonal = box->GetDiagonal();
}

/// A radius is infinite at a straight place; then the longest of the others counts.
double VEXKy3DCombGP::GetReference() const {
  return VEXKyCombValues::IsInfinite(_reference) ? _longest : std::abs(_reference);
}

// The analysed tooth stays; RemoveAnalysePoint takes it away.
void VEXKy3DCombGP::CleanUp() {
  _teeth.clear();
  _values.lengths.clear();
  _values.signs.clear();
  _ownColours.clear();
  _labels.clear();
  for (auto& points : _particularPoints)
    points.reset();
}

void VEXKy3DCombGP::SetColor(const unsigned* colours) {
  _colours = colours;
  _ownColours.clear();
  _teethLook.SetColor(colours ? VEXPalette::ByParts : VEXPalette::Crimson);
  _envelopeLook.SetColor(colours ? VEXPalette::ByParts : VEXPalette::Teal);
}

// These colours are copied, so the set may go afterwards. Null changes nothing here, while a null
// array goes back to the palette.
void VEXKy3DCombGP::SetColor(const VEXMathSetOfLongs* colours) {
  if (!colours)
    return;
  _colours = nullptr;
  _ownColours.assign(colours->GetLongArray(), colours->GetLongArray() + colours->GetNumberOfLongs());
  _teethLook.SetColor(VEXPalette::ByParts);
  _envelopeLook.SetColor(VEXPalette::ByParts);
}

void VEXKy3DCombGP::SetGlobalColor(unsigned rgba) {
  for (VEXGraphicAttributeSet* look : {&_teethLook, &_envelopeLook}) {
    look->SetColorRGBA(rgba >> 24, rgba >> 16 & 255, rgba >> 8 & 255, rgba & 255);
    look->SetColor(VEXPalette::ByParts);
  }
}

// The caller's array comes first and is read without a check, so it needs an entry for each tooth.
// The comb's own colours may be fewer: teeth beyond them have none and take the general look.
std::optional<unsigned> VEXKy3DCombGP::GetColour(int tooth) const {
  if (_colours)
    return _colours[tooth];
  return static_cast<std::size_t>(tooth) < _ownColours.size() ? std::optional(_ownColours[tooth]) : std::nullopt;
}

void VEXKy3DCombGP::SetSigns(const VEXMathSetOfLongs* signs) {
  _values.signs.clear();
  if (signs)
    _values.signs.assign(signs->GetLongArray(), signs->GetLongArray() + signs->GetNumberOfLongs());
}

// Switching on replaces the whole state, switching off removes bits: from 0101, on with 0010 gives
// 0010, while off with 0001 gives 0100. The pick mode follows each time, so a separate SetPickMode
// lasts only until the next call.
void VEXKy3DCombGP::SetState(int states, int on) {
  _state = on ? states : _state & ~states;
  SetPickMode(Has(VEXKyCombPickable));
}

void VEXKy3DCombGP::SetPickMode(int pickable) {
  _teethLook.SetNoPick(!pickable);
  _envelopeLook.SetNoPick(!pickable);
}

void VEXKy3DCombGP::SetHighlightMode(unsigned mode) {
  _teethLook.SetHighlight(mode & 1);
  _envelopeLook.SetHighlight(mode & 1);
}

void VEXKy3DCombGP::SetThickness(int thickness) {
  _teethLook.SetThickness(thickness);
  _envelopeLook.SetThickness(thickness);
}

// Also finds all labels again, but adds no particular points twice, as _areNew is off after the
// first search.
void VEXKy3DCombGP::AnalysePoint(const VEXMathPoint& foot, const VEXMathPoint& tip, const unsigned* colour, int sign) {
  _analysed = {{foot, tip - foot}, colour ? std::optional(*colour) : std::nullopt, sign, {}};
  ComputeValuesAndText();
}

void VEXKy3DCombGP::ComputeValuesAndText() {
  constexpr unsigned anyLabel = VEXKyCombGlobalExtremes | VEXKyCombLocalExtremes | VEXKyCombGlobalMinimum |
                                VEXKyCombGlobalMaximum | VEXKyCombLocalMinima | VEXKyCombLocalMaxima;
  _labels.clear();
  if (!_teeth.empty() && Has(anyLabel)) {
    _values.smallIsNothing = Has(VEXKyCombSmallIsNothing) && !_isLogarithmic;
    for (const VEXKyParticularTooth& found : VEXKyFindParticularTeeth(_values))
      if (IsVisible(found.tooth))
        Name(found);
    _areNew = false;
  }
  if (_analysed) {
    const double length = _analysed->tooth.way.Norm();
    // The way has only a length, so the sign has to be brought along; what is below the resolution
    // is written as 0.
    _analysed->text = WriteLabel("", length < _values.resolution ? 0 : _analysed->sign * length);
  }
}

void VEXKy3DCombGP::Name(const VEXKyParticularTooth& found) {
  // Which states ask for it, by kind
  constexpr unsigned wanted[] = {VEXKyCombLocalExtremes | VEXKyCombLocalMinima,
                                 VEXKyCombLocalExtremes | VEXKyCombLocalMaxima,
                                 VEXKyCombGlobalExtremes | VEXKyCombGlobalMinimum,
                                 VEXKyCombGlobalExtremes | VEXKyCombGlobalMaximum, VEXKyCombInflections};
  // A tooth with the only value is gathered as a global maximum. Its label takes the title of the
  // minimum if that state is on, or else that of the maximum.
  const VEXKyParticularKind kind = found.kind == VEXKyOnlyValue ? VEXKyGlobalMaximum : found.kind;
  const bool isGlobal = kind == VEXKyGlobalMinimum || kind == VEXKyGlobalMaximum;
  const Tooth& tooth = _teeth[found.tooth];
  // Global extremes are gathered even if no state asks for their labels; the other kinds only if
  // one does.
  if (_areNew && (isGlobal || Has(wanted[kind])))
    _particularPoints[kind]->AddPoint(tooth.foot);
  const auto titled = found.kind == VEXKyOnlyValue && Has(VEXKyCombGlobalMinimum) ? VEXKyGlobalMinimum : kind;
  if (!Has(wanted[titled]))
    return;
  const double value = _values.GetValue(found.tooth);
  // An inflection shows its title alone. With a resolution of 0.01, a value of 0.004 is written as
  // "< 0.01", but an exact 0 as "=" and the value.
  if (kind == VEXKyInflection)
    _labels.push_back({tooth, _titles[kind]});
  else if (value != 0 && std::abs(value) < _values.resolution)
    _labels.push_back({tooth, WriteLabel(_titles[titled] + " < ", _values.resolution)});
  else
    _labels.push_back({tooth, WriteLabel(_titles[titled] + "=", value)});
}

// The pointers are valid until the next CleanUp, which Set also calls when feet or tips are null.
void VEXKy3DCombGP::GetParticularValues(VEXMathSetOfPointsND*& localMinima, VEXMathSetOfPointsND*& localMaxima,
                                        VEXMathSetOfPointsND*& globalMinima, VEXMathSetOfPointsND*& globalMaxima,
                                        VEXMathSetOfPointsND*& inflections) {
  localMinima = _particularPoints[VEXKyLocalMinimum].get();
  localMaxima = _particularPoints[VEXKyLocalMaximum].get();
  globalMinima = _particularPoints[VEXKyGlobalMinimum].get();
  globalMaxima = _particularPoints[VEXKyGlobalMaximum].get();
  inflections = _particularPoints[VEXKyInflection].get();
}
