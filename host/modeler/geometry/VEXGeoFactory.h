/*
 * Declares the factory that creates geometry, owns a reference to each member and finds objects by
 * their kernel object. Creators return raw pointers that the factory's hold keeps good; a caller
 * who needs an object beyond Remove takes a reference of its own. Membership is changed by the
 * geometry itself, through Join and DepartIfUnused, while the factory sets and clears the hold.
 * The home record is shared with every adopted object and tells them whether the factory still
 * exists.
 */
#pragma once

#include <map>
#include <unordered_map>
#include <unordered_set>

#include "VEXEdgeCurve.h"
#include "VEXLaw.h"
#include "VEXLine.h"
#include "VEXNurbs.h"
#include "VEXPlane.h"
#include "VEXPoint.h"

class VEXBody;
class VEXFrFCompositeCurve;
class VEXFrFNurbsBipar;
class VEXFrFNurbsMultiForm;

/// The container and creator of the geometry of a part. What it creates is held until Remove.
class VEXGeoFactory : public VEXClass<VEXGeoFactory, VEXBaseUnknown> {
public:
  VEXGeoFactory();
  // Members find their way back through a home that names one factory, so a copy would list
  // objects that do not belong to it.
  VEXGeoFactory(const VEXGeoFactory&) = delete;
  VEXGeoFactory& operator=(const VEXGeoFactory&) = delete;
  ~VEXGeoFactory() override;

  double GetResolution(int kind = 0) const { return _tolerance.GetResolution(kind); }
  const VEXTolerance& GetToleranceObject() const { return _tolerance; }
  double GetInfinite() const { return _tolerance.GetModelSize(); }
  double GetScaleFactor() const { return _tolerance.GetScaleFactor(); }
  // The whole tolerance is replaced. Objects already made ask their home each time, so their model
  // size follows at once.
  void SetScaleFactor(double scale) { _tolerance = VEXTolerance(scale); } // below 0.9: a small-scale document

  /// Ends the hold. Mode 1 also ends it for what only this object used. Null, removed or foreign: nothing.
  void Remove(VEXGeometry*, int mode = 0, VEXHDKJournalList* = nullptr);
  // This is the live set, which changes as objects join and leave; copy it before a loop that
  // creates or removes geometry.
  const std::unordered_set<VEXGeometry*>& GetMembers() const { return _members; }
  int GetNumberOfObjects() const { return static_cast<int>(_members.size()); }

  VEXCartesianPoint* CreatePoint(const VEXMathPoint&);
  VEXPointOnSurface* CreatePointOnSurface(VEXSurface*, const VEXSurParam&);
  VEXPointOnCurve* CreatePointOnCurve(VEXCurve*,
                                      const VEXCrvParam&); // on an edge curve one with a point on each member
  VEXLine* CreateLine(const VEXMathPoint&, const VEXMathDirection&);
  VEXLine* CreateLine(const VEXMathPoint& p, const VEXMathPoint& q);
  VEXCurve* CreateCircle(const VEXMathPlane&, double radius);
  VEXPlane* CreatePlane(const VEXMathPlane&);
  VEXPLine* CreatePLine(VEXSurface*, const VEXSurParam&, const VEXSurParam&);
  VEXPCircle* CreatePCircle(VEXSurface*, const VEXSurParam& centre, double radius);
  // The angle is in radians, not 0 and at most one full turn; its sign gives the sense about the
  // axis.
  VEXRevolution* CreateRevolution(VEXCurve*, const VEXMathLine&, double angle);
  VEXNurbsCurve* CreateNurbsCurve(const VEXKnotVector&, int rational, const VEXMathSetOfPoints&, const double* weights,
                                  int = 1);
  VEXNurbsCurve* CreateNurbsCurve(const VEXNurbsCurve* like);
  VEXNurbsCurve* CreateNurbsCurve(const VEXFrFNurbsMultiForm*);
  VEXPNurbs* CreatePNurbs(const VEXKnotVector&, int rational, const double* uv, const double* weights, VEXSurface*,
                          int = 1);
  VEXPNurbs* CreatePNurbs(const VEXPNurbs* like);
  VEXPNurbs* CreatePNurbs(const VEXFrFNurbsMultiForm*, VEXSurface*);
  VEXNurbsSurface* CreateNurbsSurface(const VEXKnotVector& u, const VEXKnotVector& v, int rational,
                                      const VEXMathGridOfPoints&, const double* weights, int = 1);
  VEXNurbsSurface* CreateNurbsSurface(const VEXNurbsSurface* like);
  VEXNurbsSurface* CreateNurbsSurface(const VEXFrFNurbsBipar*);
  VEXLaw* CreateLaw(double t0, double v0, double t1, double v1);
  VEXLaw* CreateLaw(double start, double value, double end);                  // constant
  VEXFrFCompositeCurve* CreateCompositeCurve(VEXCurve*, const VEXCrvLimits&); // a part of a curve

  VEXBody* CreateBody(int freeze = 1, const char* name = "Unknown", int = 0, int = 0); // defined with the bodies

  // For the modeler: objects made elsewhere come in, and stand for a kernel object.
  template <class T> T* Hold(T* object) {
    HoldObject(object);
    return object;
  }
  // Gives a home without holding. A null kernel leaves any earlier kernel entry as it was.
  void Adopt(VEXGeometry*, const void* kernel = nullptr, const void* on = nullptr);
  // Null when nothing is registered for the pair. No reference is added, and the object found need
  // not be a member.
  VEXGeometry* FindByKernel(const void* kernel, const void* on = nullptr) const;

private:
  // Join and DepartIfUnused edit the member set, and the destructor of a geometry calls Forget.
  friend class VEXGeometry;
  using Key = std::pair<const void*, const void*>;
  template <class T, class... A> T* Make(A&&... arguments);
  void HoldObject(VEXGeometry*);
  void Forget(VEXGeometry*);

  VEXTolerance _tolerance;
  std::shared_ptr<VEXGeometry::Home> _home;
  // Each member carries one reference, added by Join and given back when it leaves or the factory
  // ends.
  std::unordered_set<VEXGeometry*> _members;
  std::map<Key, VEXGeometry*> _byKernel;
  // The way back from object to key, so Forget need not search the map above.
  std::unordered_map<VEXGeometry*, Key> _keys;
};

using VEXGeoFactory_var = VEXVar<VEXGeoFactory>;
