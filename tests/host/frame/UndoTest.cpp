/*
 * Checks how the undo engine gathers changes into steps and when it gives them up. The fixture
 * writes letters into a string, each with an undo item, so the text shows exactly what has been
 * undone or redone. WriteStep makes one step inside one event, and the tests then combine such
 * steps with commands, merged requests, closing editors and items that throw. One further test
 * sends notifications to a dialog agent without any editor.
 */
#include "Office.h"
#include "VEXDiaNoEngine.h"
#include "VEXDialogAgent.h"
#include "VEXError.h"

namespace {

struct Waiting : VEXClass<Waiting, VEXCommand> {
  using VEXClass::VEXClass;
};

/// Steps that write letters, and take them back.
class UndoTest : public Office {
protected:
  struct Letter : VEXUndoItem {
    // The constructor writes the letter itself. The copy made in Undo goes through the implicit
    // copy constructor and so writes nothing.
    Letter(std::string& text, char letter) : _text(text), _letter(letter) { _text += letter; }
    void Undo() override {
      // Holds only if items are undone in reverse order: after "ab" the b has to go first.
      ASSERT_EQ(_text.back(), _letter);
      _text.pop_back();
      VEXDiaNoEngine::GetNoEngine()->Add(std::make_unique<Letter>(*this)); // as documents do at every change
    }
    void Redo() override { _text += _letter; }
    std::string& _text;
    char _letter;
  };
  void Write(const char* letters) {
    for (; *letters; ++letters)
      engine->Add(std::make_unique<Letter>(text, *letters));
  }
  // The step closes with the scope on return. The pointer stays useful as the start of a later
  // merge.
  VEXUndoRequest* WriteStep(const char* letters) {
    const VEXEventScope act;
    VEXUndoRequest* step = VEXDiaNoEngine::NewTransaction();
    Write(letters);
    return step;
  }

  std::string text;
  VEXDiaNoEngine* engine = VEXDiaNoEngine::GetNoEngine();
};

} // namespace

// The empty step is not kept, so two undos lead from "abc" to "". After one redo gives "ab",
// writing "d" discards the "c" that still waited to be redone.
TEST_F(UndoTest, EventsAreStepsThatGoBackAndForth) {
  WriteStep("ab");
  WriteStep("");
  WriteStep("c");
  EXPECT_TRUE(engine->UserUndo());
  EXPECT_EQ(text, "ab");
  EXPECT_TRUE(engine->UserUndo());
  EXPECT_EQ(text, "");
  EXPECT_FALSE(engine->UserUndo());
  EXPECT_EQ(engine->GetLastUndoRequest(), nullptr);
  WriteStep(""); // an empty step leaves what can be done again
  EXPECT_TRUE(engine->UserRedo());
  EXPECT_EQ(text, "ab");
  WriteStep("d"); // a new one does not
  EXPECT_FALSE(engine->UserRedo());
  EXPECT_EQ(text, "abd");
}

TEST_F(UndoTest, StepsAreOpenWhileACommandWorks) {
  {
    const VEXEventScope act;
    EXPECT_EQ(VEXDiaNoEngine::GetCurrentTransaction(), nullptr);
    Write("x");
  }
  EXPECT_FALSE(engine->UserUndo());
  // The x was written with no step open, so no undo can remove it.
  text.clear();
  frame.UserStart(new Waiting);
  EXPECT_EQ(VEXDiaNoEngine::GetCurrentTransaction(), nullptr) << "no event is under way";
  {
    const VEXEventScope act;
    VEXUndoRequest* open = VEXDiaNoEngine::GetCurrentTransaction();
    ASSERT_TRUE(open);
    Write("a");
    // A running command has a step open in each event, and asking for a new one returns that same
    // step. It does not count as the last request until the event is over.
    EXPECT_EQ(VEXDiaNoEngine::NewTransaction(), open);
    EXPECT_EQ(engine->GetLastUndoRequest(), nullptr);
  }
  frame.UserCancel();
  EXPECT_TRUE(engine->UserUndo());
  EXPECT_EQ(text, "");
}

// Undo stops at the start of the running command: the inner one reaches c, the outer one b and c,
// and a is free again once both have ended.
TEST_F(UndoTest, ACommandTakesBackOnlyWhatWasDoneSinceItsStart) {
  WriteStep("a");
  frame.UserStart(new Waiting(nullptr, "Outer"));
  WriteStep("b");
  frame.UserStart(new Waiting(nullptr, "Inner"));
  WriteStep("c");
  EXPECT_TRUE(engine->UserUndo());
  EXPECT_FALSE(engine->UserUndo());
  EXPECT_TRUE(engine->UserRedo());
  frame.UserCancel(); // back in the outer one
  EXPECT_TRUE(engine->UserUndo());
  EXPECT_TRUE(engine->UserUndo());
  EXPECT_EQ(text, "a");
  EXPECT_FALSE(engine->UserUndo());
  frame.UserCancel();
  EXPECT_TRUE(engine->UserUndo());
  EXPECT_EQ(text, "");
}

TEST_F(UndoTest, StepsBecomeOne) {
  WriteStep("a");
  VEXUndoRequest* second = WriteStep("b");
  WriteStep("c");
  // Joins the given step with those after it, so b and c go back together.
  VEXDiaNoEngine::CommitTransaction(second);
  EXPECT_EQ(engine->GetLastUndoRequest(), second);
  engine->UserUndo();
  EXPECT_EQ(text, "a");
  engine->UserRedo();
  EXPECT_EQ(text, "abc");

  { // an event that joins what it does, before and after, to the last step
    const VEXEventScope act;
    VEXDiaNoEngine::NewTransaction();
    Write("d");
    // Made in the middle of the event, yet it takes in the d already written, the step "bc" named
    // by its number, and the e still to come. One undo then leads from "abcde" to "a".
    auto* whole = new VEXUndoRequest("Undo it", "Redo it", nullptr, 1);
    whole->AddUndoUntilNum(engine->GetLastUndoRequest()->GetUndoNumber());
    Write("e");
  }
  EXPECT_EQ(engine->GetLastUndoRequest()->GetUndoTitle(), "Undo it");
  engine->UserUndo();
  EXPECT_EQ(text, "a");
  engine->UserRedo();
  EXPECT_EQ(text, "abcde");
}

TEST_F(UndoTest, StepsEndWithTheirDocument) {
  WriteStep("a");
  const auto other = VEXVar<office::Model>::Take(new office::Model);
  const auto second = VEXFrmEditor_var::Take(new VEXFrmEditor(other, other->part));
  WriteStep("b");
  second->Close();
  // Closing the second editor drops the step of b without undoing it. The letter is removed by
  // hand, or undoing a would find b at the end of the text.
  text = "a";
  EXPECT_TRUE(engine->UserUndo());
  EXPECT_EQ(text, "");
}

// The button is tied to one notification object and the other sender to a class name. A HardPush
// from the button is therefore refused although it derives from Push, and a plain Push is no
// HardPush.
TEST(DialogAgentTest, IsValuedByWhatItAccepts) {
  struct Push : VEXClass<Push, VEXNotification> {};
  struct HardPush : VEXClass<HardPush, Push> {};
  VEXCommand button, other;
  VEXDialogAgent agent("Agent", 16);
  Push push;
  HardPush hardPush;
  agent.AcceptOnNotify(&button, &push);
  agent.AcceptOnNotify(&other, HardPush::ClassName());
  const struct {
    VEXCommand& sender;
    VEXNotification& notification;
    bool accepted;
  } cases[] = {{button, push, true}, {button, hardPush, false}, {other, push, false}, {other, hardPush, true}};
  for (const auto& [sender, notification, accepted] : cases) {
    // Clears what the case before left behind, so a refusal is seen as not set.
    agent.InitializeAcquisition();
    const VEXEventScope act;
    sender.SendNotification(&agent, &notification);
    EXPECT_EQ(agent.IsOutputSet(), accepted);
    EXPECT_EQ(agent.GetNotification(), accepted ? &notification : nullptr);
  }
  EXPECT_TRUE(agent.IsOutputSet());
  EXPECT_EQ(agent.GetNotification(), nullptr) << "it belongs to its sender";
  EXPECT_EQ(agent.GetEditor(), nullptr);
}

// The exception reaches the caller only after the rest of the step was undone: a is gone although
// the item after it threw. The step can then be redone as a whole.
TEST_F(UndoTest, AStepThatFailsChangesSidesAllTheSame) {
  struct Failing : VEXUndoItem {
    void Undo() override { throw VEXError("No."); }
    void Redo() override {}
  };
  {
    const VEXEventScope act;
    VEXDiaNoEngine::NewTransaction();
    Write("a");
    engine->Add(std::make_unique<Failing>());
    Write("b");
  }
  EXPECT_THROW(engine->UserUndo(), VEXError);
  EXPECT_EQ(text, "");
  EXPECT_TRUE(engine->UserRedo());
  EXPECT_EQ(text, "ab");
}
