#include "Src/main-window/Backdrop.h"

#include "Src/core/N18Mode.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/shared-ui/forms/ToolIcons.h"

#include <QMouseEvent>
#include <QPainter>
#include <QVBoxLayout>

TBackdrop::TBackdrop() : imUseCentralVirelan(new QLabel)
{
    imUseCentralVirelan->setObjectName("imUseCentralVirelan");
    imUseCentralVirelan->setPixmap(ToolIcon("Transfer").pixmap(32));
    imUseCentralVirelan->setToolTip("Аптеката е част от верига");
    imUseCentralVirelan->hide();
    (new QVBoxLayout(this))->addWidget(imUseCentralVirelan, 0, Qt::AlignHCenter | Qt::AlignTop);
}

void TBackdrop::ShowPharmacy()
{
    imUseCentralVirelan->setVisible(IsVirelanMode());
    const QString Pharmacy("АПТЕКА ");
    FName = GeneralOptions->PHARMACY_NAME().trimmed().toUpper();
    if (!FName.isEmpty() && !FName.startsWith(Pharmacy) && !GeneralOptions->UseNeutralTitle())
        FName.prepend(Pharmacy);
    update();
}

void TBackdrop::LoadPicture()
{
    FPicture = AppOptions->UseBackgroundPicture() ? QPixmap(AppOptions->BackgroundPicture()) : QPixmap();
    FIsStretched = AppOptions->PictureDisplayType() == 0;
    update();
}

void TBackdrop::paintEvent(QPaintEvent*)
{
    QPainter Painter(this);
    Painter.setRenderHint(QPainter::SmoothPixmapTransform);
    if (FPicture.isNull())
        Painter.fillRect(rect(), palette().color(QPalette::Base));
    else if (FIsStretched)
        Painter.drawPixmap(rect(), FPicture);
    else
        Painter.drawPixmap(rect().center() - FPicture.rect().center(), FPicture);

    constexpr int Top = 48;
    const int Line = fontMetrics().height();
    QFont Font = font();
    Font.setPointSizeF(Font.pointSizeF() * 2);
    Font.setBold(true);
    Painter.setFont(Font);
    Painter.setPen(QColor(0, 164, 138));
    Painter.drawText(rect().adjusted(Line, Top, -Line, 0), Qt::AlignHCenter | Qt::AlignTop | Qt::TextWordWrap,
                     FName, &FNamePlace);
    if (!N18Mode)
        return;
    Painter.setFont(font());
    Painter.setPen(palette().color(QPalette::PlaceholderText));
    Painter.drawText(rect().adjusted(Line, Line, -Line, -Line), Qt::AlignRight | Qt::AlignBottom, "СУПТО");
}

void TBackdrop::mouseDoubleClickEvent(QMouseEvent* Event)
{
    if (IsVirelanMode() && (FNamePlace | imUseCentralVirelan->geometry()).contains(Event->pos()))
        emit ChainOpened();
}
