#pragma once

/// What a component publishes of its points.
enum VEXKySelManipulatorType { VEXKySelManipulatorNone, VEXKySelManipulatorPoint, VEXKySelManipulatorLine };
