#pragma once

#include <array>
#include <memory>
#include <optional>

#include "VEXDynamicGP.h"
#include "VEXKyCombState.h"
#include "VEXKyToothScale.h"
#include "VEXMathBox.h"
#include "VEXMathSetOfPointsND.h"

/// The comb of an analysis along a curve: a tooth at each sample, as long as its value, with labels at those that stand
/// out. Labels and particular points are found by ComputeValuesAndText alone, so it is called after each change.
class VEXKy3DCombGP : public VEXDynamicGP {
public:
  /// The titles stand before the values in the labels.
  VEXKy3DCombGP(const VEXUnicodeString& globalMinimum, const VEXUnicodeString& globalMaximum,
                const VEXUnicodeString& localMinimum, const VEXUnicodeString& localMaximum,
                const VEXUnicodeString& inflection);
  VEXKy3DCombGP(const VEXKy3DCombGP&) = delete;

  /// The feet and the tips of the teeth, null to have none; the box of what is analysed and the extremes of the values.
  /// Colours are 0xRRGGBBAA, one a tooth; with alpha 0 a tooth is not seen. An array of them stays the caller's, who
  /// keeps it as long. The reference value of the automatic scale stays: it comes with the short Set below.
  void Set(const VEXMathSetOfPointsND* feet, const VEXMathSetOfPointsND* tips, const VEXMathBox&, double least,
           double greatest, const unsigned* colours);
  void Set(const VEXMathSetOfPointsND* feet, const VEXMathSetOfPointsND* tips, const VEXMathBox&, double least,
           double greatest, const VEXMathSetOfLongs* colours);
  void Set(const VEXMathSetOfPointsND* feet, const VEXMathSetOfPointsND* tips, const VEXMathBox& box, double least,
           double greatest, std::nullptr_t) {
    Set(feet, tips, box, least, greatest, static_cast<const unsigned*>(nullptr));
  }
  void Set(double least, double greatest, const VEXMathBox*); // the greatest is the reference value, too
  void CleanUp();                                             // no teeth, no particular points

  void SetColor(const unsigned* colours); // null: those of the palette
  void SetColor(const VEXMathSetOfLongs* colours);
  void SetGlobalColor(unsigned rgba);      // of teeth without a colour of their own
  void SetSigns(const VEXMathSetOfLongs*); // of the values; 0 hides a tooth
  void SetState(int states, int on);       // VEXKyCombState; on: these and no others, else: without these
  void SetPickMode(int pickable);
  void SetHighlightMode(unsigned mode);
  void SetThickness(int);
  void SetLogMode(int on) { _isLogarithmic = on != 0; }
  void SetAditionnalText(const VEXUnicodeString& text) { _additionalText = text; }
  void SetAbsMaxUserDist(double longest) { _values.longest = longest; } // longer teeth are left out
  void SetReferenceMaxValue(double value) { _reference = value; }
  double GetReference() const; // 0: none
  void SetResolution(double resolution) { _values.resolution = resolution; }
  void SetScale(double lengthOfOne) { _scale = lengthOfOne; }

  /// Labels one more tooth, in a colour of the palette or, with null, in that of all labels.
  void AnalysePoint(const VEXMathPoint& foot, const VEXMathPoint& tip, const unsigned* colour, int sign);
  void RemoveAnalysePoint() { _analysed.reset(); }

  void ComputeValuesAndText();
  /// The feet of the teeth that stand out, of all samples since the last CleanUp. The sets stay the comb's; null
  /// without samples.
  void GetParticularValues(VEXMathSetOfPointsND*& localMinima, VEXMathSetOfPointsND*& localMaxima,
                           VEXMathSetOfPointsND*& globalMinima, VEXMathSetOfPointsND*& globalMaxima,
                           VEXMathSetOfPointsND*& inflections);
  void TransFormToLog(float* values, int count); // in place

  void ImmediateDraw(VEXRender&, const VEXViewpoint*, const VEXViewport*) override;
  VEX3DBoundingSphere GetBoundingSphere(const VEXRender&) const; // of all that is drawn there

private:
  struct Tooth {
    VEXMathPoint foot;
    VEXMathVector way;
  };
  struct Label {
    Tooth tooth;
    VEXUnicodeString text;
  };
  struct Analysed {
    Tooth tooth;
    std::optional<unsigned> colour;
    int sign;
    VEXUnicodeString text;
  };
  class Drawing;

  bool Has(unsigned states) const { return _state & states; } // any of them
  VEXKyToothScale GetScale(const VEXRender&, const VEXMathPointf& target) const;
  std::optional<unsigned> GetColour(int tooth) const;
  bool IsVisible(int tooth) const { return GetColour(tooth).value_or(0xFF) & 0xFF; }

  void Name(const VEXKyParticularTooth&);
  VEXUnicodeString WriteLabel(const VEXUnicodeString& before, double value) const;
  VEXUnicodeString WriteValue(double value) const;
  VEXUnicodeString WriteLength(double length) const;
  VEXUnicodeString WriteCurvature(double radius) const;

  std::vector<Tooth> _teeth;
  VEXKyCombValues _values;
  const unsigned* _colours = nullptr;
  std::vector<unsigned> _ownColours; // when there are no others
  VEXMathBox _feet;
  double _longest = 0; // of the finite values
  double _boxDiagonal = 0, _scale = 1, _reference = 1;
  unsigned _state = 0;
  bool _isLogarithmic = false;
  VEXGraphicAttributeSet _teethLook, _envelopeLook, _labelLook;
  VEXUnicodeString _additionalText;

  // By kind of particular tooth
  const std::array<VEXUnicodeString, 5> _titles;
  std::array<std::unique_ptr<VEXMathSetOfPointsND>, 5> _particularPoints;
  bool _areNew = true; // the samples: their particular points are still to be found
  std::vector<Label> _labels;
  std::optional<Analysed> _analysed;
};
