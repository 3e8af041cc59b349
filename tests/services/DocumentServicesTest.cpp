#include <gtest/gtest.h>

#include "VEXDocument.h"
#include "VEXFrmEditor.h"
#include "VEXIKyDynAnalysisFactory.h"
#include "VEXKyDocumentServices.h"
#include "VEXPqxSettings.h"

TEST(DocumentServices, FindNothingWithoutADocument) {
  EXPECT_EQ(GetPartDocument(), nullptr);
  EXPECT_EQ(GetContainerOfDocument(nullptr), nullptr);
  EXPECT_EQ(GetGeometricalFactory(nullptr), nullptr);
  EXPECT_EQ(GetKyDatumFactory(nullptr), nullptr);
  VEXVar<VEXIKyDynAnalysisFactory> factory;
  EXPECT_EQ(GetAnalysisFactory(factory), E_FAIL);
}

TEST(DocumentServices, MeanTheOpenPartWhenNoneIsNamed) {
  const auto document = VEXVar<VEXDocument>::Take(VEXDocument::CreatePart("Part"));
  VEXFrmEditor editor(document, document->GetPart());
  EXPECT_EQ(GetPartDocument(), document);
  const auto factory = VEXVar<VEXGeoFactory>::Take(GetGeometricalFactory(nullptr));
  EXPECT_EQ(factory, document->GetGeoFactory());
}

TEST(DocumentServices, WriteCoordinatesInTheUsersUnit) {
  VEXUnicodeString text;
  GetCoordInString({1234.5, 56.789, -3}, text);
  EXPECT_STREQ(text.ConvertToChar(), "(1234.5, 56.789, -3)");
  VEXPqxSettings::SetAvailable("FACTORY", 0);
  GetCoordInString({1234.5, 56.789, -3}, text);
  EXPECT_STREQ(text.ConvertToChar(), "(1234.50, 56.79, -3.00)");
  VEXPqxSettings::Reset();
}
