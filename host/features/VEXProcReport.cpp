/*
 * Lets a feature without a build of its own take a body and a journal made elsewhere. StoreBody
 * keeps the body in the feature's nextBuild, and only the next Update hands it over together with
 * the journal; Reset drops both.
 */
#include "VEXFeatureFace.h"
#include "VEXIMfProcReport.h"
#include "VEXSoftwareConfiguration.h"

namespace {

class ReportOfFeature : public VEXFeatureFace<ReportOfFeature, VEXIMfProcReport> {
public:
  void SetSoftwareConfiguration(VEXSoftwareConfiguration* configuration) override { _configuration = configuration; }
  VEXHDKJournalList* GetJournal() override { return _journal.get(); }
  void StoreBody(VEXBody* body, int option) override {
    constexpr int AsNextResult = 7;
    if (option != AsNextResult)
      return;
    // The journal is read when the build runs, so entries written after StoreBody still count.
    Feature().nextBuild = [this, kept = VEXBody_var(body)](VEXSpecObject& feature) {
      feature.SetBody(kept, _journal.get());
      // SetBody copies the journal during a build, so it can be replaced at once and the next
      // result starts with an empty one.
      Empty();
    };
  }
  void Reset() override {
    Feature().nextBuild = nullptr;
    Empty();
  }

private:
  void Empty() { _journal = std::make_unique<VEXHDKJournalList>(); }

  VEXVar<VEXSoftwareConfiguration> _configuration;
  std::unique_ptr<VEXHDKJournalList> _journal = std::make_unique<VEXHDKJournalList>();
};

/// A feature that builds itself takes no result from others.
VEXBaseUnknown* AnswerWithoutBuild(VEXBaseUnknown* report) {
  if (static_cast<VEXSpecObject*>(report->GetImpl())->HasBuild())
    return nullptr;
  report->AddRef();
  return report;
}

const VEXFillDictionary boundReport(ReportOfFeature::MetaObject(), VEXIMfProcReport::MetaObject(), &AnswerWithoutBuild);

} // namespace
