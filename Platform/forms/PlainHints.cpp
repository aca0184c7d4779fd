#include "Platform/forms/PlainHints.h"

#include <QApplication>
#include <QHelpEvent>
#include <QToolTip>
#include <QWidget>

namespace {

class TPlainHints : public QObject {
public:
    using QObject::QObject;

protected:
    bool eventFilter(QObject* Target, QEvent* Event) override
    {
        auto* Widget = Event->type() == QEvent::ToolTip ? qobject_cast<QWidget*>(Target) : nullptr;
        const QString Hint = Widget ? Widget->toolTip() : QString();
        if (!Hint.contains('<') || Hint.startsWith("<p>"))
            return false;
        QToolTip::showText(static_cast<QHelpEvent*>(Event)->globalPos(),
                           "<p>" + Hint.toHtmlEscaped().replace('\n', "<br>"), Widget);
        return true;
    }
};

} // namespace

void ShowHintsAsPlainText()
{
    static auto* const Filter = new TPlainHints(qApp);
    qApp->installEventFilter(Filter);
}
