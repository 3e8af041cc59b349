#pragma once

#include "VEXISpecObject.h"
#include "VEXNotification.h"

/// Which command is to start on top of the running one: the creation of a kind of feature, or the edition of one.
class VEXGuiCommandStackInfo {
public:
  enum { Creation = 0, Edition = 1 };
  VEXGuiCommandStackInfo(int mode, const VEXISpecObject_var& feature, const VEXUnicodeString& startUp,
                         const VEXUnicodeString& stackItem)
      : _mode(mode), _feature(feature), _startUp(startUp), _stackItem(stackItem) {}

  int GetCreationMode() const { return _mode; }
  const VEXISpecObject_var& GetFeature() const { return _feature; }
  void SetFeature(const VEXISpecObject_var& feature) { _feature = feature; }
  const VEXUnicodeString& GetStartUp() const { return _startUp; }
  void SetStartUp(const VEXUnicodeString& startUp) { _startUp = startUp; }
  const VEXUnicodeString& GetStackItem() const { return _stackItem; }
  void SetStackItem(const VEXUnicodeString& stackItem) { _stackItem = stackItem; }

private:
  int _mode;
  VEXISpecObject_var _feature;
  VEXUnicodeString _startUp, _stackItem;
};

/// Asks for such a command. The info stays its maker's.
class VEXGuiCommandStackNotification : public VEXClass<VEXGuiCommandStackNotification, VEXNotification> {
public:
  explicit VEXGuiCommandStackNotification(VEXGuiCommandStackInfo* info, int deletion = 0)
      : VEXClass(deletion), _info(info) {}
  VEXGuiCommandStackInfo* GetInfo() const { return _info; } // null possible

private:
  VEXGuiCommandStackInfo* _info;
};
