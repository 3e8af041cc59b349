#pragma once

/// What became of an element.
enum VEXKyUndoRedoType { VEXKyCreation = 0, VEXKyDeletion = 1, VEXKyModification = 2 };
