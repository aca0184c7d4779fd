#pragma once

#include "Src/nzok-prescriptions/blanks/BlankTemplateFrame.h"
#include "Src/shared-ui/forms/TVNForm.h"

#include <QScrollArea>

// The pharmacy's templates for the fund's blank, a frame for
// each. Confirming stores them in the order of the frames.
class TNZOKBlanksConfigGeneralOptionsFrm : public TTVNForm {
    Q_OBJECT
    CONTROL(QScrollArea, sbNZOKBlanks);
    ACTION(acAddBlankFrame, "Добави шаблон (F5)", "F5");
    ACTION(acConfirm, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    explicit TNZOKBlanksConfigGeneralOptionsFrm(QWidget* Owner = nullptr);

private:
    using TFrame = TNZOKBlanksItemConfigFrameGeneralOptions;

    void acAddBlankFrameExecute();
    void acConfirmExecute();
    void acCancelExecute() { CloseWith(mrCancel); }
    void resizeEvent(QResizeEvent* Event) override;

    TFrame& AddFrame(const TNZOKBlankItem& Template);
    void FitToFrames();

    QVBoxLayout* const FStack = new QVBoxLayout(new QWidget);
    TNZOKBlanksList FLoaded;
    QList<TFrame*> FFrames;
    int FFramesMade = 0;
};
