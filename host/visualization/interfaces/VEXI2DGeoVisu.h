#pragma once

#include "VEXClass.h"

class VEXNotification;
class VEXRep;

/// Gives the rep that shows an object in a flat view.
class VEXI2DGeoVisu : public VEXClass<VEXI2DGeoVisu, VEXBaseUnknown> {
public:
  virtual VEXRep* GiveRep() = 0;                     // made when there is none; null: nothing to see
  virtual int ModifyRep(const VEXNotification&) = 0; // 1: the rep is right again; 0: it has to be made anew
  virtual void UnreferenceRep() = 0;                 // forgets it
  virtual VEXRep* GetRep() = 0;                      // the present one; null possible
};

using VEXI2DGeoVisu_var = VEXVar<VEXI2DGeoVisu>;
