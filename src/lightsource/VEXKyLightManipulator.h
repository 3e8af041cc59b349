#pragma once

#include "VEXCommand.h"
#include "VEXMathVector.h"

/// Lets people turn a light. Its father hears of each change of the direction and when one is over.
class VEXKyLightManipulator : public VEXClass<VEXKyLightManipulator, VEXCommand> {
public:
  VEXKyLightManipulator(VEXCommand* father, const VEXString& name);
  VEXKyLightManipulator(const VEXKyLightManipulator&) = delete;
  ~VEXKyLightManipulator() override { ReleaseNotifications(); }

  virtual void SetShowMode(unsigned char shown) = 0;
  virtual unsigned char GetShowMode() = 0;

  VEXMathDirectionf GetDirection() const { return _direction; } // in the scene, towards the light
  VEXNotification* GetDirectionModifiedNotif() const { return _modified; }
  VEXNotification* GetDirectionEndModifiedNotif() const { return _endModified; }
  void ReleaseNotifications(); // once

protected:
  void Tell(VEXNotification*); // its father

  VEXMathDirectionf _direction;

private:
  VEXNotification *_modified, *_endModified;
};
