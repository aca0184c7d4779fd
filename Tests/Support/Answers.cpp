#include "Tests/Support/Answers.h"

#include "Platform/forms/FileDialogs.h"
#include "Platform/forms/HeldTimers.h"
#include "Platform/values/Errors.h"

#include <QAbstractButton>
#include <QLabel>
#include <QTest>

#include <gtest/gtest.h>

namespace {

QString TextOf(const TForm& Form)
{
    QStringList Texts;
    for (const QLabel* Label : Form.findChildren<QLabel*>())
        if (!Label->text().isEmpty())
            Texts += Label->text();
    return Texts.join('\n');
}

} // namespace

TAnswers::TAnswers()
{
    TForm::BeforeModal = [this](TForm& Form) { return Answer(Form); };
    AnswerFileDialog = [this](const QString& Title, const QString&) {
        FSeen += Title;
        EXPECT_FALSE(FPaths.empty()) << "nobody expected this file dialog: " << qPrintable(Title);
        if (FPaths.empty())
            return QStringList();
        const QStringList Paths = FPaths.front();
        FPaths.pop_front();
        return Paths;
    };
}

TAnswers::~TAnswers()
{
    TForm::BeforeModal = [](TForm&) { return false; };
    AnswerFileDialog = {};
    EXPECT_TRUE(FAnswers.empty()) << FAnswers.size() << " windows were expected and never came";
    EXPECT_TRUE(FPaths.empty()) << FPaths.size() << " file dialogs were expected and never came";
}

void TAnswers::Click(const QString& Name, const QString& Words)
{
    Do([this, Name, Words](TForm& Form) {
        EXPECT_TRUE(FSeen.last().contains(Words))
            << "expected: " << qPrintable(Words) << "\ncame: " << qPrintable(FSeen.last());
        if (auto* Action = Form.findChild<TAction*>(Name))
            return Action->Execute();
        auto* Button = Form.findChild<QAbstractButton*>(Name);
        ASSERT_TRUE(Button) << "no button " << qPrintable(Name) << " in: " << qPrintable(TextOf(Form));
        Button->click();
    });
}

void TAnswers::CloseWith(int Result)
{
    Do([Result](TForm& Form) { Form.CloseWith(Result); });
}

void TAnswers::Do(std::function<void(TForm& Form)> Work)
{
    FAnswers.push_back(std::move(Work));
}

void TAnswers::DoOtherwise(std::function<void(TForm& Form)> Work)
{
    FOtherwise = std::move(Work);
}

void TAnswers::Choose(const QStringList& Paths)
{
    FPaths.push_back(Paths);
}

bool TAnswers::Answer(TForm& Form)
{
    FSeen += TextOf(Form).remove(QChar(0x200B)); // marks where a long path may be wrapped
    if (FAnswers.empty() && !FOtherwise) {
        ADD_FAILURE() << "nobody expected this window: "
                      << qPrintable(Form.windowTitle() + ": " + FSeen.last());
        Form.close();
        return true;
    }
    const bool HoldsLocks =
        THeldTimers::AreAnyHeld() && !FSeen.last().startsWith("Връзката към базата данни е прекъсната");
    EXPECT_FALSE(HoldsLocks) << "others wait for this answer: " << qPrintable(FSeen.last());
    Form.activateWindow();
    EXPECT_TRUE(QTest::qWaitFor(
        [&] { return QGuiApplication::focusWindow() == Form.windowHandle(); })); // keys need the focus
    if (FAnswers.empty()) {
        FOtherwise(Form);
        return true;
    }
    const auto Work = std::move(FAnswers.front());
    FAnswers.pop_front();
    Work(Form);
    return true;
}
