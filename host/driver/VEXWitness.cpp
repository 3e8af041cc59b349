/*
 * Writes down each notification before the callback looks at it, and passes none further up.
 */
#include "VEXWitness.h"

VEXNotifPropagationMode VEXWitness::AnalyseNotification(VEXCommand* sender, VEXNotification* notification) {
  _heard.push_back(std::string(sender ? sender->GetName().ConvertToChar() : "") + " " + notification->IsA());
  if (_look)
    _look(sender, notification);
  return VEXNotifDontTransmit;
}
