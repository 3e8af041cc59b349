#pragma once

#include "VEXString.h"

/// The catalogue of the menus in which orders are chosen, and its keys.
struct VEXKyDegreeModificationKeys {
  static const VEXString Catalogue;
  static const VEXString ArcsMessage, DegreeMessage, ParametricCurveMessage; // what stands behind the numbers
  static const VEXString AutoDegree, AutoDegreeMessage, EditOrders, LinkOrders;
  static const VEXString Title, TitleU, TitleV; // what stands before them
};
