#pragma once

/// What a light stands in.
struct VEXKyLightManipulatorMode {
  enum Mode { AttachedToView = 0, FixedInModel = 1 };
};
