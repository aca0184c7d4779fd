#pragma once

#include "Platform/forms/Form.h"
#include "Platform/values/Errors.h"

#include <QStringList>

#include <deque>

// Answers modal windows and file dialogs in the order in which they come, so that no test ever waits for a
// user. An unexpected window is closed, and fails the test.
//
//     TAnswers Answers;
//     Answers.Click("Yes");                                   // presses the button of that name
//     Answers.Click("No", "запазите промените?");             // in the window that says so, and in no other
//     Answers.Do([](TForm& Form) { ... });                    // works in the window as a user
//     Answers.Choose({"/tmp/export.csv"});                    // in a file dialog; {} gives up
//     List.acDelete->Execute();
//     EXPECT_EQ(Answers.Seen().last(), "Изтриване на групата?");
class TAnswers {
public:
    TAnswers();
    ~TAnswers(); // an answer that wasn't needed fails the test

    void Click(const QString& ButtonOrAction, const QString& Words = {});
    void CloseWith(int Result);
    void Do(std::function<void(TForm& Form)> Work);
    void DoOtherwise(std::function<void(TForm& Form)> Work); // for all windows without an answer of their own
    void Choose(const QStringList& Paths);

    // The texts of the windows and the titles of the file dialogs, in the order in which they came.
    const QStringList& Seen() const { return FSeen; }
    std::string Last() const { return FSeen.value(FSeen.size() - 1).toStdString(); }

private:
    bool Answer(TForm& Form);

    std::deque<std::function<void(TForm& Form)>> FAnswers;
    std::function<void(TForm& Form)> FOtherwise;
    std::deque<QStringList> FPaths;
    QStringList FSeen;
};

// Finds a control of a window by its name. Raises when there is none.
template <typename T>
T* Find(QWidget& Window, const QString& Name)
{
    T* Control = Window.findChild<T*>(Name);
    Check(Control, "No control " + Name + " in " + Window.objectName());
    return Control;
}
