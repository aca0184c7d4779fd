#pragma once

#include "Src/shared-ui/forms/TVNForm.h"

#include <QTextEdit>

// The lines of a long process, as they are written. The user may save them, and closes it when it has ended.
//
// Where its lines name what must be mended in other windows, it stays open beside them: ShowBeside.
class TNZOKUpdateProcessForm : public TTVNForm {
    Q_OBJECT
    CONTROL(QTextEdit, reLog);
    ACTION(acSaveLog, "За&пиши", "");
    ACTION(acExtra, "", "");
    ACTION(acClose, "&Затвори", "Esc");

public:
    explicit TNZOKUpdateProcessForm(const QString& Caption, QWidget* Owner = nullptr);

    QString LogFileName; // offered when the lines are saved

    void SetDarkLook();
    void AddBottomButton(const QString& Caption, const std::function<void()>& Handler); // only one

    void Run(const std::function<void()>& Process); // returns when the window is closed
    void ShowBeside();                              // returns at once; the keys stay where they were
    void TakeKeys();                                // until it is closed

    void AddLine(const QString& Text) { Add(Text, FPlain); }
    void AddWarning(const QString& Text) { Add(Text, FWarning); }
    void AddError(const QString& Text) { Add(Text, Qt::red); }
    void GoToStart() { reLog->moveCursor(QTextCursor::Start); }
    void Clear() { reLog->clear(); }
    bool IsEmpty() const { return reLog->document()->isEmpty(); }

    QByteArray ToRtf() const;

protected:
    bool CloseQuery(int&) override { return !FRunning; }

private:
    void Add(const QString& Text, QColor Colour); // bold unless the colour is the plain one
    void acSaveLogExecute();
    void acExtraExecute() { FExtra(); }
    void acCloseExecute() { CloseWith(mrOk); }

    bool FRunning = false;
    bool FIsPlaced = false;
    QColor FPlain = palette().color(QPalette::Text),
           FWarning = Qt::darkYellow; // yellow can't be read on white
    std::function<void()> FExtra;
};
