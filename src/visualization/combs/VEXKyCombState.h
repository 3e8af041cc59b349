#pragma once

/// What a comb shows, and of which kind its values are. States add up; further bits are the owner's.
enum VEXKyCombState : unsigned {
  VEXKyCombReversed = 0x1,    // the teeth stand on the other side
  VEXKyCombBaseMarkers = 0x2, // a point at the foot of each tooth
  VEXKyCombTeeth = 0x4,
  VEXKyCombEnvelope = 0x8,         // a line over the tips, closed by the first and the last tooth
  VEXKyCombBaseLine = 0x10,        // a line through the feet, where there is no envelope
  VEXKyCombGapsInEnvelope = 0x200, // where two tips are far apart

  // What is labelled
  VEXKyCombGlobalExtremes = 0x20,
  VEXKyCombLocalExtremes = 0x40,
  VEXKyCombInflections = 0x20000, // together with any other
  VEXKyCombGlobalMinimum = 0x2000000,
  VEXKyCombGlobalMaximum = 0x4000000,
  VEXKyCombLocalMaxima = 0x20000000,
  VEXKyCombLocalMinima = 0x40000000,

  VEXKyCombAutomaticScale = 0x80,  // by a value that is a quarter of the window long
  VEXKyCombSmallIsNothing = 0x100, // what is below the resolution
  VEXKyCombPickable = 0x4000,

  // Values are plain numbers unless they are one of these.
  VEXKyCombLengths = 0x80000,
  VEXKyCombAngles = 0x100000,
  VEXKyCombCurvatures = 0x400000,
  VEXKyCombPercent = 0x200000,         // of plain numbers
  VEXKyCombInverseValues = 0x800,      // a radius is written as its curvature, and so on
  VEXKyCombCurvatureUnit = 0x10000000, // curvatures have the user's unit for them, not one over that of lengths
  VEXKyCombAdditionalText = 0x1000,

  // What its manager does
  VEXKyCombShown = 0x2000,         // in the views of its editor
  VEXKyCombColourSet = 0x8000,     // with a set for the colours of teeth
  VEXKyCombGlobalColour = 0x10000, // that of teeth without their own
  VEXKyCombInPlane = 0x8000000     // points may be left at its inflections
};
