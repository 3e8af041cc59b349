#pragma once

#include "VEXFillDictionary.h"
#include "VEXI2DGeoVisu.h"
#include "VEXI3DGeoVisu.h"
#include "VEXRep.h"

/// Base of the data extensions that show objects. It keeps the rep; who builds it also ends it. The object that is
/// shown is GetImpl().
class VEXExtIVisu : public VEXClass<VEXExtIVisu, VEXBaseUnknown> {
public:
  virtual VEXRep* BuildRep() { return nullptr; }
  virtual VEXRep* GiveRep();
  /// Hides and shows the rep as the object's visual properties say; anything else makes it anew.
  virtual int ModifyRep(const VEXNotification&);
  virtual void UnreferenceRep() { _rep = nullptr; }
  virtual VEXRep* GetRep() { return _rep; }

protected:
  VEXRep* _rep = nullptr;

private:
  void FollowShow();
};

/// Answers VEXI3DGeoVisu or VEXI2DGeoVisu for such an extension.
template <class Interface> class VEXVisuAdapter : public VEXTIE<Interface, VEXExtIVisu> {
public:
  using VEXTIE<Interface, VEXExtIVisu>::VEXTIE;
  static VEXBaseUnknown* Create(VEXBaseUnknown* extension) { return new VEXVisuAdapter(extension); }

  VEXRep* GiveRep() override { return this->Self()->GiveRep(); }
  int ModifyRep(const VEXNotification& event) override { return this->Self()->ModifyRep(event); }
  void UnreferenceRep() override { this->Self()->UnreferenceRep(); }
  VEXRep* GetRep() override { return this->Self()->GetRep(); }
};
