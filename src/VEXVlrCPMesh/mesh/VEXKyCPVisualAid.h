#pragma once

#include "VEX3DBagRep.h"
#include "VEXISO.h"
#include "VEXKy3DISO.h"

/// Figures that explain a mesh while it is edited. They can't be picked, and are hidden until they are switched on.
class VEXKyCPVisualAid {
public:
  VEXKyCPVisualAid();
  VEXKyCPVisualAid(const VEXKyCPVisualAid&) = delete;
  VEXKyCPVisualAid& operator=(const VEXKyCPVisualAid&) = delete;
  virtual ~VEXKyCPVisualAid() { Clean(); }
  void Clean(); // nothing is shown from now on

  HRESULT SetActive(unsigned char);
  HRESULT GetActive(unsigned char& active) const {
    active = _isActive;
    return S_OK;
  }
  // Hidden with its mesh, or suspended while that is disabled, an aid stays active.
  void Show(unsigned char mode) { _isHidden = mode != 1, Apply(); }
  void Suspend() { _isSuspended = true, Apply(); }
  void Resume() { _isSuspended = false, Apply(); }

protected:
  VEX3DBagRep* GetBag() const { return _bag; } // of all that it shows, in the part; null once cleaned
  void PlaceBag() const;                       // the part may have been moved since
  void Empty() const;

private:
  void Apply() const;

  VEXISO_var _set;
  VEXKy3DISO_var _object;
  VEX3DBagRep* _bag; // of the object
  unsigned char _isActive = 0;
  bool _isHidden = false, _isSuspended = false;
};
