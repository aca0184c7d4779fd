#include "Src/core/windows/CaptionHighlight.h"

TCaptionHighlight::TCaptionHighlight(const QString& Text)
{
    QFont Font = font();
    Font.setBold(true);
    Font.setUnderline(true);
    setFont(Font);
    QPalette Colors = palette();
    Colors.setColor(QPalette::Window, QColor(0, 90, 76));
    Colors.setColor(QPalette::WindowText, Qt::yellow);
    setPalette(Colors);
    setAutoFillBackground(true);
    setMargin(4);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
    setText(Text);
    if (Text.isEmpty())
        hide(); // only hide: to be shown before it has a parent would make it a window
}

void TCaptionHighlight::SetText(const QString& Text)
{
    setText(Text);
    setHidden(Text.isEmpty());
}
