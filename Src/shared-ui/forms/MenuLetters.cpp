#include "Src/shared-ui/forms/MenuLetters.h"

#include <QMenu>

namespace {

void GiveLetters(const QList<QAction*>& Lines)
{
    QString Given;
    for (const QAction* Line : Lines)
        if (const QString Text = Line->text(); Text.contains('&'))
            Given += Text.mid(Text.indexOf('&') + 1, 1).toLower();
    for (const bool OnlyFirst : {true, false})
        for (QAction* Line : Lines) {
            const QString Text = Line->text();
            for (qsizetype At = 0; At < Text.size() && !Line->text().contains('&'); ++At)
                if (const QChar Letter = Text[At].toLower(); Letter.isLetter() && !Given.contains(Letter) &&
                                                             (!OnlyFirst || At == 0 || Text[At - 1] == ' ')) {
                    Given += Letter;
                    Line->setText(QString(Text).insert(At, '&'));
                }
        }
}

} // namespace

void GiveLettersTo(QMenu& Menu)
{
    QObject::connect(&Menu, &QMenu::aboutToShow, [&Menu] { GiveLetters(Menu.actions()); });
}
