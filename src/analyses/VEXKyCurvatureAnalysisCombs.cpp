/*
 * Recomputes the combs of the elements in use and dresses them for display. A refresh settles the
 * projection planes unless they are kept, fills feet, tips and signs of the combs asked for, and
 * then turns the parameter flags into one state word and a scale for the combs. The steps build on
 * each other: planes come before teeth, teeth before the extremes and scales taken from them, and
 * the diagram is filled last from the finished combs.
 */
#include "VEXCurveAffineSupport.h"
#include "VEXIKyDatumFactory.h"
#include "VEXKy2DDiagram.h"
#include "VEXKyCombState.h"
#include "VEXKyCurvatureAnalysis.h"
#include "VEXKyDlgCurveDiagram.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyTopologyServices.h"
#include "VEXXHContext.h"

// Computation

void VEXKyCurvatureAnalysis::RefreshAnalysis(int number) {
  if (_count == 0)
    return;
  if (_parameters.TestChangesOnFlag(InCompassPlane))
    TakeCompassPlane();
  ChoosePlanes();
  // A number from 1 recomputes that element within its wire, -1 recomputes all wires, and a number
  // without an element recomputes nothing. Even then the combs are dressed and redrawn below,
  // which is enough when just their look has changed.
  if (const Element* one = GetElement(number))
    Compute(*GetWire(one->wire), one);
  else if (number == -1)
    for (const Wire& wire : _wires)
      Compute(wire, nullptr);
  // The diagram has to exist before UpdateCombs, which ends by filling it.
  BringDiagram();
  UpdateCombs();
  // Accepting has to follow the test on InCompassPlane above, which looks for changes still
  // pending.
  _parameters.AcceptChanges();
  AskForRedraw();
}

/// Curves in one plane share it, so that their teeth compare. What is straight within the tolerance lies in any number
/// of planes, and would lose its bend in the next best.
void VEXKyCurvatureAnalysis::ChoosePlanes() {
  if (Has(KeepsPlanes))
    return;
  double tolerance = 0.001;
  _parameters.GetTolerance(tolerance);
  VEXMathPlane shared;
  for (const auto& element : GetElements()) {
    element->isPlanar = false;
    bool hasPlane = false; // of its own
    if (Has(InOwnPlanes) && !Has(InCompassPlane)) {
      VEXCurveAffineSupport::AffineSpace space{};
      unsigned char isPlanar = 0;
      VEXMathPlane own;
      IsAPlaneCurve(element->GetCurve(), tolerance, space, isPlanar, own, _configuration);
      element->isPlanar = isPlanar;
      hasPlane = space == VEXCurveAffineSupport::Plane;
      // Two planes count as one when their normals are parallel, in either sense, and their
      // origins lie at the same height along the normal. The planes z = 0 and z = 5 give turned =
      // 1 but apart = 5, so the second replaces the shared one. The comparison is with the last
      // plane taken, not with all earlier ones.
      const double turned = std::abs(VEXMathVector(own.GetNormal()) * VEXMathVector(shared.GetNormal()));
      const double apart = std::abs((shared.GetOrigin() - own.GetOrigin()) * VEXMathVector(own.GetNormal()));
      if (hasPlane && !(std::abs(turned - 1) < VEXGetDefaultTolerance().GetResolution() && apart < 1e-6))
        shared = own;
    }
    element->GetFunctional().SetProjectionPlane(hasPlane ? &shared : GetDefaultPlane());
  }
}

/// All of a wire or one element of it, and those behind that change sides with it.
void VEXKyCurvatureAnalysis::Compute(const Wire& wire, const Element* only) {
  VEXMathVector positiveSide;
  for (Element* element : wire.elements) {
    const bool hasTurned = element->GetFunctional().GoOnFrom(positiveSide);
    // With three elements and the second asked for, the first merely hands on its side, the second
    // is computed, and the third is computed only if GoOnFrom reports a turn.
    if (!only || element == only || hasTurned)
      Compute(*element);
    positiveSide = element->GetFunctional().GetPositiveSideAtEnd();
  }
}

void VEXKyCurvatureAnalysis::Compute(Element& element) {
  VEXKyCombManager& comb = *element.comb;
  VEXMathSetOfPointsND *feet, *tips;
  VEXMathSetOfLongs* signs;
  VEXRawCollint colours;
  comb.SetColor(nullptr, 0); // its array is about to go
  comb.ResetDatas(_parameters.GetDensity());
  comb.GetData(feet, tips, signs);
  element.GetFunctional().SetSoftwareConfiguration(_configuration);
  const bool isDone = VEXXHContext::Run(
      [&] { element.GetFunctional().ComputeAnalysis(*feet, *tips, *signs, _parameters, 1, &colours); });
  if (!isDone) // such a curve has no comb, the others have theirs
    comb.ResetDatas(_parameters.GetDensity());
  // UpdateComb gives the comb a pointer into this vector, hence the detaching above before its
  // contents are replaced.
  element.quickColours.assign(colours.begin(), colours.end());
  comb.Update();
}

// How the combs look

unsigned VEXKyCurvatureAnalysis::GetCombState() const {
  constexpr unsigned least = VEXKyCombGlobalMinimum | VEXKyCombLocalMinima | VEXKyCombInflections,
                     greatest = VEXKyCombGlobalMaximum | VEXKyCombLocalMaxima | VEXKyCombInflections;
  // A row applies when any of its flags is set, so VariableAmplitude alone also brings the
  // automatic scale. The rows of full are passed over in quick mode: Radius, Teeth and QuickMode
  // together give lengths, base line and curvature unit, but no teeth.
  const struct {
    unsigned flag, state;
  } always[] = {{InViews, VEXKyCombShown},
                {RunningPoint, VEXKyCombPickable},
                {OtherQuantity, VEXKyCombAdditionalText | VEXKyCombInverseValues},
                {DiagramShown, VEXKyCombGlobalColour},
                {InCompassPlane, VEXKyCombInPlane}},
    full[] = {{Reversed, VEXKyCombReversed},
              {Teeth, VEXKyCombTeeth},
              {Envelope, VEXKyCombEnvelope},
              {AutomaticAmplitude | VariableAmplitude, VEXKyCombAutomaticScale},
              {ParticularValues, VEXKyCombGlobalExtremes | VEXKyCombLocalExtremes | VEXKyCombInflections},
              {MinimumValues, least},
              {MaximumValues, greatest}};
  unsigned state = Has(Radius) ? VEXKyCombLengths : VEXKyCombCurvatures;
  for (const auto& [flag, wanted] : always)
    if (Has(flag))
      state |= wanted;
  if (!Has(QuickMode)) {
    for (const auto& [flag, wanted] : full)
      if (Has(flag))
        state |= wanted;
    return state;
  }
  // The curve itself, painted where it passes the limit; only the worst place beyond that is named.
  state |= VEXKyCombBaseLine | VEXKyCombCurvatureUnit;
  // The worst place is the smallest radius or the greatest curvature, so with Radius set,
  // MaximumValues alone names nothing here.
  if (Has(Radius) && Has(MinimumValues | ParticularValues))
    state |= VEXKyCombGlobalMinimum | VEXKyCombLocalMinima;
  else if (!Has(Radius) && Has(MaximumValues | ParticularValues))
    state |= VEXKyCombGlobalMaximum | VEXKyCombLocalMaxima;
  return state;
}

void VEXKyCurvatureAnalysis::UpdateCombs() {
  // The points of the combs are removed below, so no selection may outlive them.
  _selected = -1;
  const unsigned state = GetCombState();
  VEXUnicodeString& shortTitle = Has(Radius) ? _shortTitleOfCurvature : _shortTitleOfRadius;
  VEXMathBox box;
  for (const auto& element : GetElements())
    if (!element->GetBox().IsEmpty())
      box.Add(element->GetBox());
  for (const auto& element : GetElements())
    UpdateComb(*element, box, state, shortTitle);
  UpdateScale();
  UpdateDiagram();
}

void VEXKyCurvatureAnalysis::UpdateComb(Element& element, const VEXMathBox& box, unsigned state,
                                        VEXUnicodeString& shortTitle) {
  VEXKyCombManager& comb = *element.comb;
  double least = 0, greatest = 1;
  element.GetFunctional().GetMinMaxExtremums(least, greatest);
  comb.RemoveAnalysePoint();
  comb.Set(least, greatest, &box);
  if (state & VEXKyCombAdditionalText)
    comb.SetAditionnalText(shortTitle);
  comb.SetThickness(Has(QuickMode) ? 6 : 1, 0);
  comb.SetGlobalColor(element.colour);
  comb.SetState(static_cast<int>(state), 1, 0);
  if (!element.quickColours.empty())
    comb.SetColor(element.quickColours.data(), 1);
}

void VEXKyCurvatureAnalysis::UpdateScale() {
  if (_count == 0)
    return;
  const double amplitude = _parameters.GetAmplitude(), automatic = _parameters.GetAutoAmplitude();
  const bool isFitted = Has(AutomaticAmplitude | VariableAmplitude);
  double scale = amplitude, reference = 0, diagonal, least, greatest;
  if (isFitted) {
    GetElements().front()->comb->ComputeScaleDatas(scale, diagonal, least, greatest);
    for (const auto& element : GetElements())
      reference = std::max(reference, element->GetFunctional().GetGreatestLength());
  } else if (amplitude < 0) {
    // A negative amplitude is stored back with its sign turned and the panel is told; the combs
    // get the absolute value in this same pass.
    _parameters.SetAmplitude(-amplitude);
    TellDialog();
  }
  for (const auto& element : GetElements()) {
    VEXKyCombManager& comb = *element->comb;
    const double own = Has(VariableAmplitude) ? element->GetFunctional().GetGreatestLength() : reference;
    comb.SetScale(std::abs(scale), 0);
    // Greatest lengths of 40 and 10 with an automatic amplitude of 2 give both combs the reference
    // 40 / 2 = 20, so they compare. With VariableAmplitude each uses its own length, giving 20 and
    // 5. Without fitting the reference is 0.
    comb.SetReferenceMaxValue(isFitted ? own / automatic : own);
    comb.SetLogMode(Has(Logarithmic), 1);
  }
}
