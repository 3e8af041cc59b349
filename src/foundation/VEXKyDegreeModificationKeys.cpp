/*
 * Defines the name of a message catalogue and its keys. Static initializers in other source files
 * must not use these strings, because the order of initialization between source files is not
 * fixed.
 */
#include "VEXKyDegreeModificationKeys.h"

using Keys = VEXKyDegreeModificationKeys;

const VEXString Keys::Catalogue("VEXKyDegreeModification");
const VEXString Keys::ArcsMessage("ArcsMessage");
const VEXString Keys::DegreeMessage("DegreeMessage");
const VEXString Keys::ParametricCurveMessage("ParametricCurveMessage");
const VEXString Keys::AutoDegree("AutoDegree");
const VEXString Keys::AutoDegreeMessage("AutoDegreeMessage");
const VEXString Keys::EditOrders("EditOrders");
const VEXString Keys::LinkOrders("LinkOrders");
const VEXString Keys::Title("Title");
const VEXString Keys::TitleU("TitleU");
const VEXString Keys::TitleV("TitleV");
