/*
 * Looks up the meta object called after the word plus ModificationEvt; its name becomes the event.
 */
#include "VEXKySetting.h"

#include "VEXNotification.h"

const char* VEXKyOwnEvent(const std::string& word) {
  return fct_RetrieveMetaObject((word + "ModificationEvt").c_str(), 1, VEXNotification::MetaObject(), "VEXNull",
                                "VorlineResources", 0)
      ->GetName();
}
