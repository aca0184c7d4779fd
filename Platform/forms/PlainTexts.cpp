#include "Platform/forms/PlainTexts.h"

#include <QApplication>
#include <QHelpEvent>
#include <QLabel>
#include <QToolTip>

namespace {

class TPlainTexts : public QObject {
public:
    using QObject::QObject;

protected:
    bool eventFilter(QObject* Target, QEvent* Event) override
    {
        if (Event->type() == QEvent::Polish) // before a widget is measured or shown
            ShowAsWritten(qobject_cast<QLabel*>(Target));
        return Event->type() == QEvent::ToolTip &&
               ShowHint(qobject_cast<QWidget*>(Target), *static_cast<QHelpEvent*>(Event));
    }

private:
    static void ShowAsWritten(QLabel* Label)
    {
        const bool IsHint = Label && Label->inherits("QTipLabel");
        if (Label && !IsHint && Label->textFormat() == Qt::AutoText)
            Label->setTextFormat(Qt::PlainText);
    }

    // Hints wrap their lines only when they are HTML.
    static bool ShowHint(QWidget* Widget, const QHelpEvent& Asked)
    {
        const QString Hint = Widget ? Widget->toolTip() : QString();
        if (!Hint.contains('<') || Hint.startsWith("<p>"))
            return false;
        QToolTip::showText(Asked.globalPos(), "<p>" + Hint.toHtmlEscaped().replace('\n', "<br>"), Widget);
        return true;
    }
};

} // namespace

void ShowTextsAsWritten()
{
    qApp->installEventFilter(new TPlainTexts(qApp));
}

QString AsCaption(QString Name)
{
    return Name.replace('&', "&&");
}
