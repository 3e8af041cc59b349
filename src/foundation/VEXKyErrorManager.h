#pragma once

#include "VEXCommand.h"
#include "VEXUnicodeString.h"

enum class MessageType : int { Error, Warning, Information };

/// What went wrong. The catalogue "VEXKyErrorMessages" has the texts under the same names.
enum class ErrorType : int {
  None = 0, // these two show nothing
  NoElement = 1,
  SeveralErrors = 2,
  DatumNotInTheActivePart = 3,
  DatumIsAResultFeature = 4,
  DatumSharedWithSeveralDocuments = 5,
  MultiFacesBodyWithSeveralGeometry = 6,
  MultiEdgesBodyWithSeveralGeometry = 7,
  EdgeOwnedByAMultiFaceBody = 8,
  NotANurbsSurface = 9,
  NotANurbsCurve = 10,
  NotANUPBSElement = 11,
  NotNUPBSElements = 12,
  NotAMonoCellElement = 13,
  NotABoundaryEdge = 14,
  OverlaidControlPoints = 15,
  ANewDatumCreatedBecauseOfNotInTheActivePart = 16,
  ANewDatumCreatedBecauseOfFeatureResult = 17,
  ANewDatumCreatedBecauseOfShared = 18,
  ANewDatumCreatedBecauseOfMultiCell = 19,
  ANewDatumCreatedBecauseOfNotNupbs = 20,
  ANewDatumCreatedBecauseOfNot3DNupbs = 21,
  ANewDatumCreated = 22,
  NewDatumsCreated = 23,
  TrimmedElementNotAllowed = 25
};

/// Shows one message in a panel and waits until it is closed. All is done when the constructor returns; the caller then
/// ends the object. Without a main window nothing is shown.
class VEXKyErrorManager : public VEXClass<VEXKyErrorManager, VEXCommand> {
public:
  VEXKyErrorManager(const VEXUnicodeString& message, MessageType);
  /// One, two or three buttons; the answer is the one pressed, from 1. The parameter, which may be null, stands within
  /// the message.
  VEXKyErrorManager(int buttons, ErrorType, const VEXUnicodeString* parameter, MessageType, int& answer);
  VEXKyErrorManager(ErrorType, const VEXUnicodeString* parameter, MessageType);

protected:
  void CreateTitle(MessageType, VEXUnicodeString& title) const;
  void CreateMessages(ErrorType, const VEXUnicodeString* parameter, VEXUnicodeString& message) const;

private:
  void ShowError(int buttons, ErrorType, const VEXUnicodeString* parameter, MessageType, int& answer) const;
};
