#include "Src/nzok-prescriptions/blanks/BlankTemplatesForm.h"

#include "Platform/values/Errors.h"
#include "Src/nzok-prescriptions/blanks/Blanks.h"

#include <QScreen>
#include <QScrollBar>

void EditBlankTemplates(QWidget* Owner)
{
    TNZOKBlanksConfigGeneralOptionsFrm(Owner).ShowModal();
}

TNZOKBlanksConfigGeneralOptionsFrm::TNZOKBlanksConfigGeneralOptionsFrm(QWidget* Owner)
    : TTVNForm("Шаблони за печат на бланки по НЗОК", Owner)
{
    acAddBlankFrame->setToolTip("Добавяне на шаблон");
    FStack->setContentsMargins({});
    sbNZOKBlanks->setWidget(FStack->parentWidget());
    sbNZOKBlanks->setWidgetResizable(true);
    sbNZOKBlanks->setFrameShape(QFrame::NoFrame);
    sbNZOKBlanks->setFocusPolicy(Qt::NoFocus);
    sbNZOKBlanks->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    Lay({{sbNZOKBlanks}, {acAddBlankFrame, acConfirm, acCancel}});
    layout()->setSizeConstraint(QLayout::SetFixedSize);
    FormStore.StoredProps = sfpLeft | sfpTop;

    FLoaded.Load();
    for (const TNZOKBlankItem& Template : FLoaded)
        AddFrame(Template);
    FitToFrames();
    if (!FFrames.isEmpty())
        FFrames.first()->setFocus();
}

TNZOKBlanksConfigGeneralOptionsFrm::TFrame&
TNZOKBlanksConfigGeneralOptionsFrm::AddFrame(const TNZOKBlankItem& Template)
{
    auto* Frame = new TFrame(Template);
    Frame->setObjectName(QString("Frm%1").arg(FFramesMade++));
    Frame->IsNameTaken = [this, Frame](const QString& Name) {
        return std::ranges::any_of(FFrames, [&](const TFrame* Other) {
            return Other != Frame && Other->Template().DisplayName.compare(Name, Qt::CaseInsensitive) == 0;
        });
    };
    Frame->OnRemove = [this, Frame] {
        FFrames.removeOne(Frame);
        Frame->hide(); // the frame's own button is still at work, so the frame is deleted with the window
        FitToFrames();
    };
    FFrames << Frame;
    FStack->addWidget(Frame);
    Frame->show();
    return *Frame;
}

// Shows up to four templates at once. With more of them the list scrolls.
void TNZOKBlanksConfigGeneralOptionsFrm::FitToFrames()
{
    if (FFrames.isEmpty())
        return sbNZOKBlanks->setFixedHeight(1);
    const QSize One = FFrames.first()->sizeHint();
    const int Seen = std::min(int(FFrames.size()), 4);
    sbNZOKBlanks->setFixedSize(One.width() + sbNZOKBlanks->verticalScrollBar()->sizeHint().width(),
                               Seen * One.height() + (Seen - 1) * FStack->spacing());
}

// Moves the window up when its buttons would leave the screen: it grows downwards.
void TNZOKBlanksConfigGeneralOptionsFrm::resizeEvent(QResizeEvent* Event)
{
    TTVNForm::resizeEvent(Event);
    const int Below = geometry().bottom() - screen()->availableGeometry().bottom();
    if (isVisible() && Below > 0)
        move(x(), std::max(screen()->availableGeometry().top(), y() - Below));
}

void TNZOKBlanksConfigGeneralOptionsFrm::acAddBlankFrameExecute()
{
    TFrame& Frame = AddFrame({});
    FitToFrames();
    sbNZOKBlanks->widget()->resize(sbNZOKBlanks->viewport()->width(), FStack->sizeHint().height());
    FStack->activate();
    sbNZOKBlanks->ensureWidgetVisible(&Frame);
    Frame.setFocus();
}

void TNZOKBlanksConfigGeneralOptionsFrm::acConfirmExecute()
{
    if (FFrames.isEmpty())
        throw EError("Не можете да изтриете всички шаблони!\r\nТрябва да има поне 1!");
    TNZOKBlanksList Templates;
    for (TFrame* Frame : FFrames) {
        sbNZOKBlanks->ensureWidgetVisible(Frame);
        Frame->Check();
        Templates << Frame->Template();
    }
    Templates.SaveAll(FLoaded);
    CloseWith(mrOk);
}
