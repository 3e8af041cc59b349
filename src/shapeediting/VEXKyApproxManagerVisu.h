#pragma once

#include "VEXKyApproxManager.h"
#include "VEXKyNotification.h"

class VEXKy3DTextOption;

/// A text at an element that is converted. It tells how that went; whoever clicks it or chooses its menu item wants the
/// panel, and the father is told.
class VEXKyApproxManagerVisu : public VEXClass<VEXKyApproxManagerVisu, VEXCommand> {
public:
  VEXKyApproxManagerVisu(VEXCommand* father, VEXBody*);
  ~VEXKyApproxManagerVisu() override;
  void CleanDependencies();
  void RemoveVisu();

  void SetShortText(const VEXUnicodeString&); // empty: the usual one, which tells what is done
  void SetTextColor(unsigned int);
  void SetVisibility(VEXKyApproxManager::VEXKyShowMode);
  VEXNotification* GetEditNotif() const { return _edited; }
  void TextOptionModified(VEXCommand*, VEXNotification*, void*); // tells the father

  static VEXUnicodeString Read(const char* key, const char* usual); // what these texts may say, from their catalogue

private:
  void CreateVisu();

  VEXVar<VEXKy3DTextOption> _text; // null where there is nothing to stand at
  VEXBody_var _body;
  VEXUnicodeString _usualText = " ";
  const VEXNotification_var _edited = VEXNotification_var::Take(new VEXKyNotification);
};
