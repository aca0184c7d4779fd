#include "Src/core/windows/SplashForm.h"

#include "Library/system/FileVersion.h"

#include <QApplication>
#include <QPainter>
#include <QPainterPath>
#include <QScreen>
#include <QVBoxLayout>

namespace {

const QColor Green(0, 164, 138);

// All builds of that edition go by one number.
QString ShownVersion(const QString& Version)
{
    return Version.startsWith("2.4.") ? "2.4.0.1" : Version;
}

void PaintOwnPicture(QPainter& Painter, const QRect& Place)
{
    Painter.fillRect(Place, Green);
    Painter.setRenderHint(QPainter::Antialiasing);
    const int Arm = Place.height() / 9;
    const QPoint Middle(Place.left() + Place.width() / 5, Place.top() + Place.height() * 2 / 5);
    QPainterPath Cross;
    Cross.setFillRule(Qt::WindingFill);
    Cross.addRoundedRect(QRect(Middle - QPoint(Arm / 2, Arm * 3 / 2), QSize(Arm, Arm * 3)), 4, 4);
    Cross.addRoundedRect(QRect(Middle - QPoint(Arm * 3 / 2, Arm / 2), QSize(Arm * 3, Arm)), 4, 4);
    Painter.fillPath(Cross, Qt::white);
    QFont Font = Painter.font();
    Font.setPixelSize(Place.height() / 6);
    Font.setBold(true);
    Painter.setFont(Font);
    Painter.setPen(Qt::white);
    Painter.drawText(QRect(QPoint(Middle.x() + Arm * 3, Place.top()), QSize(Place.width(), Middle.y() * 2)),
                     Qt::AlignLeft | Qt::AlignVCenter, QApplication::applicationDisplayName());
}

} // namespace

TSplashForm::TSplashForm() : TForm(QApplication::applicationDisplayName())
{
    setWindowFlags(Qt::Dialog | Qt::FramelessWindowHint | Qt::WindowStaysOnTopHint);
    setFixedSize(480, 280);
    QPalette Colors = palette();
    Colors.setColor(QPalette::WindowText, Qt::white);
    setPalette(Colors);
    auto* Rows = new QVBoxLayout(this);
    Rows->setContentsMargins(24, 16, 24, 16);
    Rows->addStretch();
    for (QLabel* Label : {lblAppVersion, lblDBVersion, lblStatus})
        Rows->addWidget(Label);
    TDVFileVersion Version;
    if (Version.LoadFromFile(QCoreApplication::applicationFilePath()))
        SetAppVersion(ShownVersion(Version.Text + '.' + QString::number(Version.Build)));
}

void TSplashForm::LoadPartnerLogo()
{
    FPicture.load(QCoreApplication::applicationDirPath() + "/rud_logo.jpg");
    update();
}

void TSplashForm::DoAfterShow()
{
    move(screen()->availableGeometry().center() - rect().center());
    QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
}

bool TSplashForm::eventFilter(QObject* Target, QEvent* Event)
{
    const auto* Window = Event->type() == QEvent::Show ? qobject_cast<const QWidget*>(Target) : nullptr;
    if (Window && Window != this && Window->isModal() && isVisible() && !isModal())
        hide();
    return TForm::eventFilter(Target, Event);
}

void TSplashForm::ShowText(QLabel& Label, const QString& Text)
{
    Label.setText(Text);
    QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
}

void TSplashForm::paintEvent(QPaintEvent*)
{
    QPainter Painter(this);
    if (FPicture.isNull())
        PaintOwnPicture(Painter, rect());
    else
        Painter.drawPixmap(rect(), FPicture);
}

void TSplashForm::CloseIfModal()
{
    if (isModal())
        CloseWith(mrOk);
}
