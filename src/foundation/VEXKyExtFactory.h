#pragma once

#include "VEXICldFactory.h"
#include "VEXIContainer.h"
#include "VEXIKyDirection.h"
#include "VEXIKyPlane.h"
#include "VEXIKyPoint.h"
#include "VEXIKyPointOnCloud.h"
#include "VEXIKyPointOnCurve.h"
#include "VEXIKyPointOnSurface.h"
#include "VEXIPHKFactory.h"
#include "VEXIPqxParmFactory.h"

class VEXCell;
class VEXDocument;

/// Base of the factories that make the smaller parts of features: parameters, points, directions, planes, elements that
/// stand for a cell. What it needs of the part is looked up for each creation; Init and Clean round several of them
/// look it up once. A creation answers null when the part lacks the factory for it.
class VEXKyExtFactory : public VEXClass<VEXKyExtFactory, VEXBaseUnknown> {
public:
  HRESULT SetDocument(VEXDocument*); // null: that of the current editor

  VEXIPqxParm_var CreateKyAngle();
  VEXIPqxParm_var CreateKyBoolean();
  VEXIPqxParm_var CreateKyInteger();
  VEXIPqxParm_var CreateKyLength();
  VEXIPqxParm_var CreateKyReal();

  VEXIKyPoint_var CreateKyPoint();
  VEXIKyDirection_var CreateKyDirection();
  VEXIKyPlane_var CreateKyPlane();
  VEXIKyPointOnCurve_var CreateKyPointOnCurve(const VEXISpecObject_var& curve, double ratio); // clamped to 0 … 1
  VEXIKyPointOnSurface_var CreateKyPointOnSurface(); // these two are without support yet
  VEXIKyPointOnCloud_var CreateKyPointOnCloud();
  VEXISpecObject_var CreateSubElement(const VEXISpecObject_var& feature, VEXCell*);

  // Names of the parameters it makes
  static const VEXUnicodeString _XName, _YName, _ZName, _RatioName, _LengthName;

protected:
  virtual void Init();
  virtual void Clean();

  HRESULT OSMKyStartUpHandler(const VEXUnicodeString& catalogue, const VEXUnicodeString& type,
                              VEXISpecObject_var& made);
  int Remove(VEXISpecObject_var&); // with what is below it; 0 done, 1 not
  /// Leaves a feature that is part of another one.
  HRESULT RemoveUnAggregatedObject(VEXISpecObject_var&);
  HRESULT SetSpecObject(const VEXISpecObject_var& feature, const char* attribute, const VEXISpecObject_var& value);
  void Update(); // those of the list

  VEXListValVEXISpecObject_var _toUpdate;

  // Between Init and Clean
  VEXIPqxParmFactory_var _parms;
  VEXIPHKFactory_var _shapes;
  VEXICldFactory_var _clouds;
  VEXIContainer_var _container;
  VEXISpecObject_var _part;

private:
  class Bracket;
  VEXIPqxParm_var Coordinate(const VEXUnicodeString& name, double value);

  VEXDocument* _document = nullptr;
  int _users = 0;
};
