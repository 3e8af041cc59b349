/*
 * Construction copies the caller's variables and notes their addresses; Apply writes the copies
 * back, so the variables must outlive the last Apply.
 */
#include "VEXKyBufferOfGeometry.h"

VEXKyBufferOfGeometry::VEXKyBufferOfGeometry(VEXGeometry* geometry, int* integer)
    : _geometry(geometry), _shape(geometry), _integer(integer) {}

VEXKyBufferOfGeometry::VEXKyBufferOfGeometry(VEXMathAxis* axis, VEXSurParam* param) : _axis(axis), _param(param) {}

VEXKyBufferOfGeometry::~VEXKyBufferOfGeometry() = default;

void VEXKyBufferOfGeometry::Apply() {
  _axis.Restore();
  _param.Restore();
  _shape.PutBackInto(_geometry);
  _integer.Restore();
}
