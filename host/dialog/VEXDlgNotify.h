#pragma once

#include <functional>

#include "VEXDlgWindow.h"

/// What a notification panel showed, and what was pressed.
struct VEXDlgNotifyRecord {
  std::uint64_t style = 0;
  VEXUnicodeString title, message;
  int answer = 0;
};

/// A panel with a message that blocks until a button is pressed. It never waits here: a responder answers for the user.
///
/// Style: icon 0x10000000 error, 0x8000000 warning, 0x4000000 information; 0x100000 one button, 0x200000 two, 0x800000
/// three, none = one.
class VEXDlgNotify : public VEXClass<VEXDlgNotify, VEXDlgWindow> {
public:
  using VEXClass::VEXClass;

  /// The button pressed, from 1: what the responder says, 1 without one or for an answer out of range.
  int DisplayBlocked(const VEXUnicodeString& message, const VEXUnicodeString& title);
  static void SetResponder(std::function<int(const VEXDlgNotifyRecord&)>);
  static const std::vector<VEXDlgNotifyRecord>& GetRecords();
  static void ClearRecords();

  void GetSize(int& width, int& height) const override;
  void WriteSvg(std::ostream&) const override;

private:
  std::vector<std::string> GetLines() const;
  int GetButtonCount() const;

  VEXUnicodeString _message;
};
