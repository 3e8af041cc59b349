#pragma once

#include <gtest/gtest.h>

#include "VEXDriver.h"
#include "VEXFrmDialog.h"
#include "VEXKyNotification.h"
#include "VEXPqxSettings.h"
#include "VEXWitness.h"

using Events = std::vector<std::string>;

/// A person before an open panel. What happens in it reaches the witness.
struct Panel : testing::Test {
  Panel() : panel(new VEXFrmDialog(nullptr, "Panel", VEXDlgDiaOK)) {
    panel->SetFather(&witness);
    panel->SetVisibility(VEXDlgShow);
  }
  ~Panel() override { VEXPqxSettings::Reset(); }

  /// The values of a notification while it is delivered, of each since the last call.
  std::vector<int> Values() { return std::exchange(_values, {}); }
  void NoteValues() {
    witness.Then([this](VEXCommand*, VEXNotification* notification) {
      if (const auto* noted = dynamic_cast<VEXKyNotification*>(notification))
        _values.push_back(noted->GetValue());
    });
  }

  VEXWitness witness;
  VEXDriver driver;
  VEXFrmDialog* panel;

private:
  std::vector<int> _values;
};

inline std::string Text(const VEXUnicodeString& text) { return text.ConvertToChar(); }
