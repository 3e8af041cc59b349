#pragma once

#include "VEXOsmSetOfVEXISpecObject.h"

class VEXDocument;
class VEXSpecObject;

/// Tells the world that features have new results.
struct VEXFeatureAnnouncement {
  /// The update-stamp event first, then what shows the feature is brought up to date.
  static void Send(VEXSpecObject&);
  static void MembersChanged(VEXDocument&); // what shows the document gains or loses features

  /// As long as it stands, who has something to tell is only written down.
  class Hold {
  public:
    explicit Hold(VEXOsmSetOfVEXISpecObject& waiting);
    ~Hold();
    Hold(const Hold&) = delete;
    Hold& operator=(const Hold&) = delete;

  private:
    VEXOsmSetOfVEXISpecObject* _outer;
  };
  static bool KeepBack(VEXSpecObject&); // false: nothing is held back
};
