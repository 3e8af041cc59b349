#pragma once

#include "VEXCallbackManager.h"
#include "VEXString.h"

/// What stands for a command in menus and toolbars: it can be pressed, and tells who listens.
class VEXCommandHeader : public VEXClass<VEXCommandHeader, VEXCallbackManager> {
public:
  explicit VEXCommandHeader(const VEXString& name);
  explicit VEXCommandHeader(VEXCommandHeader* like) : VEXCommandHeader(like->_name) {}
  ~VEXCommandHeader() override;
  virtual VEXCommandHeader* Clone() { return new VEXCommandHeader(this); }
  static VEXCommandHeader* Find(const VEXString& name); // null when absent

  const VEXString& GetName() const { return _name; }
  virtual void StartCommand();
  virtual void StopCommand();
  virtual void CancelCommand();

  static inline const char* const COMMAND_STARTED = "VEXCommandHeader::COMMAND_STARTED";
  static inline const char* const COMMAND_CANCELLED = "VEXCommandHeader::COMMAND_CANCELLED";

private:
  VEXString _name;
};

/// A header that stays pressed: going on starts, going off stops.
class VEXCheckHeader : public VEXClass<VEXCheckHeader, VEXCommandHeader> {
public:
  explicit VEXCheckHeader(const VEXString& name) : VEXClass(name) {}
  explicit VEXCheckHeader(VEXCheckHeader* like) : VEXClass(like->GetName()), _state(like->_state) {}
  VEXCommandHeader* Clone() override { return new VEXCheckHeader(this); }

  int GetState() const { return _state; }
  void SetState(int state);
  void StartCommand() override; // whoever starts or stops it, the state follows
  void StopCommand() override;
  void CancelCommand() override;

private:
  int _state = 0;
};
